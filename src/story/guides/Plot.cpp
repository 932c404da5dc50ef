/*
 * Lets scripts carry out a tree's task: OnStart hands them its number, FinishPlot merely sets
 * flags, and the next OnUpdate turns these into a status.
 */
#include "story/guides/Plot.h"

#include <utility>

#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"

namespace BTGuide {
namespace {

struct PlotCallbacks {
  Plot::StepCallback _onStart, _onEnd;
};

}  // namespace

void Plot::SetEvent(StepCallback onStart, StepCallback onEnd) {
  Engine::FreshState<PlotCallbacks>() = {std::move(onStart), std::move(onEnd)};
}

void Plot::FinishPlot(bool success) {
  _finished = true;
  _succeeded = success;
}

std::string Plot::ToString() const {
  return Engine::ToText(Number()) + ":" + FriendlyName();
}

void Plot::OnStart() {
  // Cleared before the callback, since a script may call FinishPlot inside it.
  _finished = _succeeded = false;
  m_status = Engine::TaskStatus::Inactive;
  Engine::FreshState<PlotCallbacks>()._onStart(Number());
}

Engine::TaskStatus Plot::OnUpdate() {
  using enum Engine::TaskStatus;
  // Success counts only once the step is finished.
  return m_status = !_finished ? Running : _succeeded ? Success : Failure;
}

void Plot::OnEnd() {
  const StepCallback& onEnd = Engine::FreshState<PlotCallbacks>()._onEnd;
  if (onEnd.IsDead()) Engine::Log::Error("func has been disposed");
  Engine::Guarded([&] { onEnd(Number()); });
  // Reset last, so that the end callback can still read the final status.
  m_status = Engine::TaskStatus::Inactive;
}

}  // namespace BTGuide
