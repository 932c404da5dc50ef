#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/Vectors.h"
#include "story/graph/BaseEventNode.h"
#include "story/graph/Countdown.h"
#include "story/graph/StoryGraph.h"
#include "story/tutorial/SceneEventListener2.h"

class SLG_Ground;

// A story of the building tutorial.
class SLG_Graph final : public StoryGraph {
 public:
  static void Describe(Engine::TypeInfo<SLG_Graph>& type);
};

namespace Story {

// A step of the building tutorial: when its gate opens it sets up one thing for the player to do. The checks log an
// error with the step's name when they fail. The player then has nothing to do, and the step is over.
class TutorialStep : public BaseEventNode {
 public:
  bool NeedsScene() const override { return isEnter; }

  static void Describe(Engine::TypeInfo<TutorialStep>& type);

 protected:
  using BaseEventNode::BaseEventNode;
  using PopUpOfGround = Engine::Ref<Engine::Template> SLG_Ground::*;

  SceneEventListener2* RequireBuilding(int32_t id, std::string_view name = {}) const;  // also one of this frame
  // For a step that goes on with a tap on the building: why no tap can reach it, or nothing.
  static std::string MissesTapsOn(const SceneEventListener2* building);
  bool RequireBuildingTemplate(const Engine::Template* prefab, std::string_view field) const;
  bool RequirePopUp(const Engine::Template* prefab) const;
  bool RequirePopUp(PopUpOfGround popUp) const;
};

// The player taps a building and confirms; an animation plays on it, and then the step is over. Of several steps at one
// building the last has the player's taps, and the others follow.
class ConfirmedStep : public TutorialStep {
 public:
  int32_t TargetId = 0;
  float AnimationDuration = 0;

  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;
  std::string WaitsForScripts() const override;

  static void Describe(Engine::TypeInfo<ConfirmedStep>& type);

 protected:
  struct Rules {
    OperationType operation;
    PopUpOfGround popUp;
    bool confirmsOnce;  // else a second confirmation starts the animation again
    bool replacesBuilding;
  };
  explicit ConfirmedStep(const Rules& rules) : m_rules(rules) {}
  void OnAbandoned() override;

  // The animation that the building plays when the player has confirmed.
  std::string m_animation;
  Engine::Ref<Engine::Template> m_newBuilding;

 private:
  void AskPlayer();
  void OnClickBtn();
  void EndAnimation();

  const Rules m_rules;
  Engine::Ref<SceneEventListener2> eventListener;
  Countdown<float> m_countdown;
};

}  // namespace Story

// The player upgrades a building. The new one has the id that its template stores.
class SLG_UpLevelNode final : public Story::ConfirmedStep {
 public:
  SLG_UpLevelNode();
  static void Describe(Engine::TypeInfo<SLG_UpLevelNode>& type);
};

// The player taps a building and confirms a fight there.
class SLG_BattleNode final : public Story::ConfirmedStep {
 public:
  SLG_BattleNode();
  static void Describe(Engine::TypeInfo<SLG_BattleNode>& type);
};

// The player drags a new building to its place and confirms or refuses. The story goes on through the port
// "BuildSuccess" or "BuildFail"; only success sends the step's events. A step that can't show its building, or finds no
// room for it, counts as a success, because a refusal often leads back to it.
class SLG_BuildNode final : public Story::TutorialStep {
 public:
  Engine::Ref<Engine::Template> BuildPrefab;
  int32_t BuildingId = 0;
  Engine::Vector2 BuildPos;
  std::string BuildAnimation;  // only stored
  float BuildDuration = 0;     // only stored

  SLG_BuildNode();
  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;

  static void Describe(Engine::TypeInfo<SLG_BuildNode>& type);

 private:
  void OnAbandoned() override;
  void AskForPlace();
  bool HasRoom();  // false when the step has ended without it
  void LeaveGridToOthers() const;
  void OnConfirmCallBack();
  void OnRefuseCallBack();
  void OnSelectOption(std::string_view portName);

  bool m_fits = false;  // as the pop-up shows it
  Engine::Ref<Engine::Node> InstantObj, m_popUp;
  Engine::Ref<SceneEventListener2> eventlistener;
};

// The player drags the first building onto the second; after an animation a new one stands in the second one's place.
class SLG_CombineNode final : public Story::TutorialStep {
 public:
  int32_t TargetId1 = 0, TargetId2 = 0;
  std::string CombineAnimation;
  float AnimationDuration = 0;
  Engine::Ref<Engine::Template> CombineNewPrefab;
  int32_t NewBuildId = 0;

  void OnEnterConditionMet() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;
  std::string WaitsForScripts() const override;

  static void Describe(Engine::TypeInfo<SLG_CombineNode>& type);

 private:
  void OnAbandoned() override;
  bool AskPlayer();
  void OnDragBuilding(SceneEventListener2* dragged);

  Engine::Ref<SceneEventListener2> Building1, Building2;
  Story::Countdown<float> m_countdown;
};
