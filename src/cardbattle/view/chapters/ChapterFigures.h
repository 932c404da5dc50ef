#pragma once

#include <memory>
#include <string>

#include "cardbattle/view/MessageFields.h"
#include "cardbattle/view/OwnedTweens.h"
#include "cardbattle/view/ShownThing.h"

namespace CardView {

// What stands on a chapter's path: the hero, the boss, who cheers every five seconds, and a column of light. An
// operation throws ArgumentError when its model is not there.
class ChapterFigures {
 public:
  void FindRoots(Node& scene);

  void LoadHero(const MessageFields& fields);
  void SetHeroAction(const MessageFields& fields);
  void SetHeroPos(const MessageFields& fields);
  void MoveHeroToTargetPos(const MessageFields& fields);

  void LoadMonster(const MessageFields& fields);
  void SetMonsterPos(const MessageFields& fields);
  void SetMonsterAction(const MessageFields& fields);
  void RemoveMonster(const MessageFields& fields);
  void CheerWhenDue();

  void SetEffPos(const MessageFields& fields);
  void LoadEff(const MessageFields& fields);

  void Unload();

 private:
  struct Figure {
    Ref<Node> root, model;
    std::shared_ptr<void> load;  // the one whose model is still wanted

    void Clear();
    Engine::Callback<void(Engine::Value, Node*)> Receiver(const char* name);
    Node& Required() const;
  };

  void Move(Node& model, Vector3 to, float seconds);
  void TriggerMonster(const std::string& action);
  void UnloadMonster();

  Figure m_hero, m_monster, m_light;
  std::string m_heroName;
  int32_t m_monsterType = 0;
  float m_lastMonsterTime = 0;
  OwnedTweens m_tweens;
};

}  // namespace CardView
