/*
 * Picks the branch of a PlotCondition by a callback that all trees share, and clears the choice
 * when the task ends.
 */
#include "story/guides/PlotTasks.h"

#include <utility>

#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "story/guides/GuideCallback.h"

namespace BTGuide {
namespace {

struct BranchCheck : GuideCheck<std::shared_ptr<Plot::Condition>> {};

}  // namespace

ConditionCheck PlotCondition::OnCheck() {
  return Engine::FreshState<BranchCheck>().Get();
}

void PlotCondition::SetOnCheck(ConditionCheck check) {
  Engine::FreshState<BranchCheck>().Set(std::move(check));
}

bool PlotCondition::CanExecute() {
  // With one child, a check that says no gives index 1, and 1 < 1 runs nothing.
  _executeChildIndex = Engine::Guarded(false, [&] { return OnCheck()(Condition); }) ? 0 : 1;
  return _executeChildIndex < ChildCount() && !_isFinished;
}

void PlotCondition::OnEnd() {
  _executeChildIndex = 0;
  _isFinished = false;
}

}  // namespace BTGuide
