#pragma once

#include <memory>
#include <vector>

#include "base/runtime/Singleton.h"
#include "engine/scene/Ref.h"

namespace Engine {
class Node;
}

namespace MavoGame {

class CViewCardBattleField;
class CViewCreature;

// Knows which hero's node stands on which own slot of the line-up field, and what a drag of one does. The scripts own
// the line-up: they hear of taps on the bus, and add, remove and swap heroes. A swap by a drag is done when they hear
// of it.
class BattleFieldMgr : public ServerSingleton<BattleFieldMgr> {
 public:
  void Init() override { ClearBattleField(); }  // a reload ends the scripts that had set the field up
  // The field on which heroes are lined up.
  void SetBattleField(std::shared_ptr<CViewCardBattleField> field) { BattleField = std::move(field); }
  void PrepareComplete();  // from now on the field takes touches
  // Forgets the field and who stands on it.
  void ClearBattleField();

  // Notes who stands on a place of the line-up as it begins, from 1, without moving him. Throws an error, and changes
  // nothing, for a place that is taken and for a hero that has not loaded.
  void InitBattleField(CViewCreature& viewCreature, int32_t index);
  // Notes who stands on a place of the line-up, from 1, without moving him. Throws an error, and changes nothing, for a
  // place that is taken and for a hero that has not loaded.
  void OnUpHero(CViewCreature& viewCreature, int32_t index);
  // Notes that nobody stands on a place of the line-up any more. The hero himself stays where he is.
  void RemoveHero(CViewCreature& viewCreature, int32_t index);
  // Notes that the first is now on index1, the second on index2, without moving them. Null empties its slot.
  void SwapHero(Engine::Node* trans1, int32_t index1, Engine::Node* trans2, int32_t index2);

  // Tells the scripts that a place was tapped.
  void OnPosClick(int32_t index);
  // A drag of that hero's node begins.
  void OnDragBegin(Engine::Node& trans);
  void OnDrag(Engine::Node& trans, float radius);  // the hero of the slot below it stands aside
  // Ends the drag: the scripts hear of a swap when another place is within the radius.
  void OnDragEnd(Engine::Node& trans, float radius);

  struct Intersection {
    int32_t origin = 0;  // the node's own slot
    int32_t target = 0;  // the nearest other one within the radius
  };
  // The place of the node, and the nearest other one within the radius; 0 is none.
  Intersection CheckIntersect(const Engine::Node& trans, float radius) const;
  int32_t SlotOf(const Engine::Node& trans) const;  // 0 for none

  static void Describe(Engine::TypeInfo<BattleFieldMgr>& type);

  std::shared_ptr<CViewCardBattleField> BattleField;
  std::vector<Engine::Ref<Engine::Node>> InitTransList;
  int32_t CurrentIntersectIndex = 0;  // the slot whose hero stands aside
  Engine::Dictionary<int32_t, Engine::Ref<Engine::Node>> RuntimeTransDict;

 private:
  void HandleTransform(Engine::Node* trans, int32_t index);
  Engine::Node* HeroOn(int32_t slot) const;
  void PutOnSlot(Engine::Node* hero, int32_t slot) const;
};

}  // namespace MavoGame
