#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphs/CompositeTask.h"
#include "story/guides/PlotTasks.h"

// The tasks that decide which guide starts. The scripts announce an action by setting TriggerActionSelector::ActionType
// and ticking the tree; the first guide that lists the action, is not done and whose conditions hold is reported to
// them. They also answer every question, through callbacks that all trees share. Nil brings a callback's default back.
namespace BTGuide {

// Its children are the guides. Each announcement is examined by one pass; one that OnStartGuide makes is lost.
class TriggerActionSelector final : public Engine::SelectorTask {
 public:
  static constexpr int32_t kNoAction = -1;
  // What the player has just done, as a number of the scripts. Set it and tick the tree.
  static inline int32_t ActionType = kNoAction;

  bool CanExecute() override { return ActionType != kNoAction && SelectorTask::CanExecute(); }
  void OnEnd() override { ActionType = kNoAction; }

  static void Describe(Engine::TypeInfo<TriggerActionSelector>& type);
};

// One guide, whose children are its conditions. When it finds its guide done it disables itself, unless it may repeat.
class TriggerGuide final : public Engine::SequenceTask {
 public:
  using DoneCheck = Engine::Callback<bool(int32_t guideId)>;
  using Starter = Engine::Callback<void(int32_t guideId)>;
  static constexpr int32_t kNoGuide = -1;

  // The guide's number.
  int32_t GuideId = kNoGuide;
  // The guide may start again when it is done.
  bool CanReTrigger = false;
  std::vector<int32_t> ActionTypes = {0};  // read once, when the tree is loaded

  static DoneCheck OnCheck();  // by default every guide is done
  static void SetOnCheck(DoneCheck check);
  // Called with the number of a guide that is to start.
  static Starter OnStartGuide();
  static void SetOnStartGuide(Starter starter);
  std::string ToString() const;

  void OnAwake() override;
  void OnStart() override;
  bool CanExecute() override { return _canTrigger && SequenceTask::CanExecute(); }
  Engine::TaskStatus OverrideStatus(Engine::TaskStatus status) override;

  static void Describe(Engine::TypeInfo<TriggerGuide>& type);

 private:
  bool _testTriggerOnce = false;  // in the editor: starts once, on the action alone
  bool _isFinished = false, _canTrigger = false;
  std::vector<int32_t> _setTypes;  // a guide lists a few actions, which a linear search finds fastest
};

// A condition that asks the scripts when it starts. A check that fails with an error counts as not holding.
class TriggerQuestion : public Engine::ConditionTask {
 public:
  void OnStart() override;
  Engine::TaskStatus OnUpdate() override;

  static void Describe(Engine::TypeInfo<TriggerQuestion>& type);

 private:
  virtual bool Holds() const = 0;

  bool _canTrigger = false;
};

// Asks whether a condition of the scripts holds.
class TriggerCondition final : public TriggerQuestion {
 public:
  // What is asked.
  std::shared_ptr<Plot::Condition> Condition = std::make_shared<Plot::Condition>();

  // Asked with the condition whether it holds.
  static ConditionCheck OnCheck();
  static void SetOnCheck(ConditionCheck check);
  std::string ToString() const;

  static void Describe(Engine::TypeInfo<TriggerCondition>& type);

 private:
  bool Holds() const override;
};

// The game is in one of the scenes. Without any it holds.
class TriggerConditionInScene final : public TriggerQuestion {
 public:
  using SceneCheck = Engine::Callback<bool(int32_t sceneType)>;

  // The scenes, by their numbers.
  std::vector<int32_t> TriggerScenes = {0};

  // Asked with a scene's number whether the game is in it.
  static SceneCheck OnCheck();
  static void SetOnCheck(SceneCheck check);

  static void Describe(Engine::TypeInfo<TriggerConditionInScene>& type);

 private:
  bool Holds() const override;
};

// A window is open or opening, or is not.
class TriggerConditionViewShow final : public TriggerQuestion {
 public:
  using ViewCheck = Engine::Callback<bool(std::string viewName)>;

  // Whether the window has to be open, or must not be.
  bool IsShowing = true;
  // The window's name.
  std::string ViewName;

  // Asked with a window's name whether it is open.
  static ViewCheck OnCheck();
  static void SetOnCheck(ViewCheck check);

  static void Describe(Engine::TypeInfo<TriggerConditionViewShow>& type);

 private:
  bool Holds() const override;
};

}  // namespace BTGuide
