#pragma once

#include <map>
#include <memory>
#include <vector>

#include "cardbattle/view/ShownThing.h"
#include "engine/values/Value.h"

class RPGBattleCharacter;

namespace CardView {

// Gives the battle's units their views. The scripts have placed models at the positions; a position that they list
// several times has a model for each wave. Summons, twins, bombs and units without one load their own. What arrives
// after its unit or its battle has gone is destroyed.
class UnitBinder {
 public:
  void FindRoots(Node& manager);
  void SetCardTrans(const Engine::Table& lists);  // throws ArgumentError, and then changes nothing

  void LoadCharacter(const LogicBattleManager& battle);  // all units of the input
  void LoadSingleCharacter(LogicCharacter& unit);
  void SpawnCharacter(int32_t entityHandle, LogicCharacter& unit);
  void LoadBomb(LogicCharacter& bomb);
  void Release();

  static void ShowEnemy(RPGBattleCharacter& view);  // a boss's body waits for its entrance

 private:
  struct Model {
    Ref<Node> node;
    int32_t entityHandle = 0;
  };
  using Models = std::multimap<int32_t, Model>;  // by position

  static Models ReadModels(const Engine::Table& lists, const std::string& side);
  void BindAtPosition(LogicCharacter& unit, const Models& models, Node* root);
  void LoadOwnModel(LogicCharacter& unit, Node* root);
  RPGBattleCharacter& Bind(LogicCharacter& unit, const Model& model);
  void Keep(RPGBattleCharacter& view);
  std::weak_ptr<LogicCharacter> Watch(LogicCharacter& unit) const {
    return std::shared_ptr<LogicCharacter>(m_life, &unit);
  }

  Ref<Node> m_leftRoot, m_rightRoot, m_hudRoot;
  Models m_leftModels, m_rightModels;
  std::vector<Ref<RPGBattleCharacter>> m_views;
  std::vector<int32_t> m_bombHandles;
  std::shared_ptr<void> m_life;  // until the release
};

}  // namespace CardView
