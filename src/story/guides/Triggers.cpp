/*
 * Decides whether an announced action starts a guide, and hands the number of that guide to the
 * scripts. OnAwake copies the guide's actions, OnStart sets _canTrigger from that copy and the
 * done check, and OverrideStatus turns the outcome of the conditions into a start or a failure. A
 * condition asks its check in OnStart and repeats the stored answer in OnUpdate. The callbacks lie
 * together in one TriggerCallbacks state.
 */
#include "story/guides/Triggers.h"

#include <algorithm>
#include <utility>

#include "engine/device/Application.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "story/guides/GuideCallback.h"
#include "story/guides/Vocabularies.h"

namespace BTGuide {
namespace {

// The callback in holds is apart from the one PlotCondition uses, though both take the same
// record.
struct TriggerCallbacks {
  GuideCheck<int32_t> isDone, isInScene;
  GuideCheck<std::shared_ptr<Plot::Condition>> holds;
  GuideCheck<std::string> isShowing;
  GuideCallback<void(int32_t)> start{[](int32_t id) { Engine::Log::Error("default start: " + Engine::ToText(id)); }};
};

TriggerCallbacks& TriggerScripts() {
  return Engine::FreshState<TriggerCallbacks>();
}

}  // namespace

// ---- TriggerGuide ----

TriggerGuide::DoneCheck TriggerGuide::OnCheck() {
  return TriggerScripts().isDone.Get();
}

void TriggerGuide::SetOnCheck(DoneCheck check) {
  TriggerScripts().isDone.Set(std::move(check));
}

TriggerGuide::Starter TriggerGuide::OnStartGuide() {
  return TriggerScripts().start.Get();
}

void TriggerGuide::SetOnStartGuide(Starter starter) {
  TriggerScripts().start.Set(std::move(starter));
}

std::string TriggerGuide::ToString() const {
  return Engine::ToText(GuideId) + ":" + FriendlyName();
}

void TriggerGuide::OnAwake() {
  _setTypes = ActionTypes;
}

void TriggerGuide::OnStart() {
  _testTriggerOnce = _testTriggerOnce && Engine::Application::current.isEditor;
  // Cleared first, so that the early returns below leave the guide unable to run its conditions.
  _canTrigger = false;
  if (GuideId == kNoGuide) {
    return Engine::ReportMistake(
        Engine::Format("[TriggerGuide] Error:Invalid GuideID:{0}, {1}:{2}", GuideId, Number(), FriendlyName()));
  }
  // With _setTypes {0} and action 3 the guide is passed over but not disabled, so a later action 0
  // can still start it.
  if (_isFinished || std::ranges::find(_setTypes, TriggerActionSelector::ActionType) == _setTypes.end()) return;
  // The done check comes last, so the scripts are not asked about a guide that may repeat.
  _canTrigger = _testTriggerOnce || CanReTrigger || !OnCheck()(GuideId);
  if (_canTrigger) return;
  _isFinished = true;
  SetDisabled(true);
}

Engine::TaskStatus TriggerGuide::OverrideStatus(Engine::TaskStatus status) {
  // The exchange stands first and so uses up the test flag on each call, whatever the status is.
  const bool starts = std::exchange(_testTriggerOnce, false) || (status == Engine::TaskStatus::Success && _canTrigger);
  if (!starts) return Engine::TaskStatus::Failure;
  OnStartGuide()(GuideId);
  return Engine::TaskStatus::Success;
}

// ---- The conditions ----

void TriggerQuestion::OnStart() {
  // If Holds throws, this false remains instead of the answer from an earlier run.
  _canTrigger = false;
  _canTrigger = Holds();
}

Engine::TaskStatus TriggerQuestion::OnUpdate() {
  return _canTrigger ? Engine::TaskStatus::Success : Engine::TaskStatus::Failure;
}

ConditionCheck TriggerCondition::OnCheck() {
  return TriggerScripts().holds.Get();
}

void TriggerCondition::SetOnCheck(ConditionCheck check) {
  TriggerScripts().holds.Set(std::move(check));
}

bool TriggerCondition::Holds() const {
  return OnCheck()(Condition);
}

std::string TriggerCondition::ToString() const {
  // A null record is shown as a default one. A reversed condition with ID 5 and Num 2 ends in
  // "[5;2]" and begins with "[!]".
  const Plot::Condition condition = Condition ? *Condition : Plot::Condition();
  return Engine::Format("{0}{1}[{2};{3}]", condition.Reverse ? "[!]" : "",
                        Engine::EnumOf<Editor::Config::ConditionType>().NameOf(condition.Type), condition.ID,
                        condition.Num);
}

TriggerConditionInScene::SceneCheck TriggerConditionInScene::OnCheck() {
  return TriggerScripts().isInScene.Get();
}

void TriggerConditionInScene::SetOnCheck(SceneCheck check) {
  TriggerScripts().isInScene.Set(std::move(check));
}

bool TriggerConditionInScene::Holds() const {
  const std::vector<int32_t> scenes = TriggerScenes;  // a copy, because the check may change the field
  return scenes.empty() || std::ranges::any_of(scenes, OnCheck());
}

TriggerConditionViewShow::ViewCheck TriggerConditionViewShow::OnCheck() {
  return TriggerScripts().isShowing.Get();
}

void TriggerConditionViewShow::SetOnCheck(ViewCheck check) {
  TriggerScripts().isShowing.Set(std::move(check));
}

bool TriggerConditionViewShow::Holds() const {
  // An answer of false equals an IsShowing of false, so the condition then holds.
  return OnCheck()(ViewName) == IsShowing;
}

}  // namespace BTGuide
