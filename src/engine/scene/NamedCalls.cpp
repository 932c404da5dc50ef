/*
 * Methods are found by name in the class description, called with at most one value, and, if they
 * make a routine, the routine is handed to RoutineRunner. Immediate calls go straight through
 * Invoke; later ones wait in one list that RunDue checks against two clocks. Cancelling only
 * empties an entry's component, and RunDue erases such entries at its end, so pointers to entries
 * stay valid while calls run.
 */
#include "engine/scene/NamedCalls.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Moment.h"
#include "engine/scene/Node.h"
#include "engine/scene/Routine.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/values/Call.h"
#include "engine/values/ClassInfo.h"

namespace Engine {
namespace {

struct LaterCall {
  Component* component;  // null when it is over or was cancelled
  std::string method;
  // When it is due, on the clock that isRealTime selects.
  double time;
  // Zero or less means that the call runs once.
  double period;
  bool isRealTime;
};
// In the order of scheduling. Held by pointer, so that they don't move while one of them runs.
std::vector<std::unique_ptr<LaterCall>> calls;

std::span<const MethodInfo> FormsOf(const Component& component, std::string_view method) {
  const std::span<const MethodInfo> forms = component.Class().FindMethods(method);
  if (forms.empty()) {
    throw ArgumentError("\"" + std::string(component.Class().Name()) + "\" has no method \"" + std::string(method) +
                        "\"");
  }
  return forms;
}

// The routine that the method made, or nothing.
std::shared_ptr<RoutineState> Invoke(Component& component, std::string_view method, const Value& argument) {
  const std::span<const MethodInfo> forms = FormsOf(component, method);
  const bool takesNothing = std::ranges::any_of(forms, [](const MethodInfo& form) { return form.parameters.empty(); });
  const bool takesValue = std::ranges::any_of(forms, [](const MethodInfo& form) { return !form.parameters.empty(); });
  // With forms for both cases, a null argument selects the one without parameters. If all forms
  // take a value, null is passed on as the value.
  const bool givesValue = takesValue && !(takesNothing && argument.IsNull());
  ValueCall call({&argument, givesValue ? size_t{1} : size_t{0}});
  const MethodInfo& form = forms.size() == 1 ? forms.front() : call.Choose(forms);
  call.Run(form, component.Class().fromObject(&component));
  // The routine is only made here. The callers start it, since they differ in whether it is kept
  // while hidden.
  if (!form.isRoutine) return nullptr;
  return static_cast<Routine*>(call.Results().front().Get<Record>().object.get())->State();
}

}  // namespace

bool NamedCalls::HasMethod(const Component& component, std::string_view method) {
  return !component.Class().FindMethods(method).empty();
}

void NamedCalls::CallNow(Component& component, std::string_view method, const Value& argument) {
  if (const auto routine = Invoke(component, method, argument)) RoutineRunner::Start(component, routine, false, method);
}

void NamedCalls::CallLater(Component& component, std::string_view method, double delay, double period, bool realTime) {
  // Looked up only for its exception: an unknown name fails here, at the caller, and not in a
  // later frame.
  FormsOf(component, method);
  if (component.Has(Component::Ended)) return;
  // The due time must be on the same clock that RunDue compares it with.
  const double now = realTime ? Clock::AwakeTime() : Clock::PreciseTime();
  calls.push_back(
      std::make_unique<LaterCall>(LaterCall{&component, std::string(method), now + delay, period, realTime}));
  // Lets CancelWhere skip the search for components that never scheduled anything.
  component.m_life |= Component::HasCalls;
}

template <class Test>
void NamedCalls::CancelWhere(Component& component, const Test& test) {
  if (!component.Has(Component::HasCalls)) return;
  for (const auto& call : calls) {
    // Not erased here, because the cancelling may come from a call that RunDue is running, whose
    // list points to these entries.
    if (call->component == &component && test(*call)) call->component = nullptr;
  }
}
void NamedCalls::Cancel(Component& component, std::string_view method) {
  CancelWhere(component, [&](const LaterCall& call) { return call.method == method; });
}
void NamedCalls::CancelAll(Component& component) {
  CancelWhere(component, [](const LaterCall&) { return true; });
}

void NamedCalls::RunDue() {
  if (calls.empty()) return;
  // Read once, so that all entries are measured against the same moment however long the calls
  // take.
  const double gameTime = Clock::PreciseTime(), realTime = Clock::AwakeTime();
  // Collected before anything runs: a call may schedule others, and growing `calls` would break a
  // loop over it. The entries themselves don't move.
  std::vector<LaterCall*> due;
  for (const auto& call : calls) {
    if (call->component && HasCome(call->time, call->isRealTime ? realTime : gameTime)) due.push_back(call.get());
  }
  // Calls due at the same time keep the order in which they were scheduled.
  std::ranges::stable_sort(due, {}, &LaterCall::time);

  for (LaterCall* call : due) {
    Component* component = call->component;
    // A call that ran earlier in this loop may have cancelled this one.
    if (!component) continue;
    // Counts from the due time, not from now, so delays don't add up: due at 1.0 with period 0.5
    // and run at 1.02, it is next due at 1.5. After a long frame it still runs once per RunDue and
    // catches up in the following ones.
    call->time += call->period;
    // A single call is over before it runs, so inside it IsCalling no longer counts it, and the
    // method may schedule itself anew.
    if (call->period <= 0) call->component = nullptr;
    Guarded([&] { CallNow(*component, call->method, {}); });
  }
  std::erase_if(calls, [](const auto& call) { return !call->component; });
}

// Cancelled entries don't count, even before RunDue has erased them.
int NamedCalls::CountOf(const Component& component, std::string_view method) {
  return static_cast<int>(std::ranges::count_if(calls, [&](const auto& call) {
    return call->component == &component && (method.empty() || call->method == method);
  }));
}

void NamedCalls::Reset() {
  // Frees the entries at once, so it must not be called from a scheduled call, while RunDue still
  // uses them.
  calls.clear();
}

// The call-by-name methods of Component and Node

void Component::CallLater(std::string_view method, double delay, double period, bool realTime) {
  NamedCalls::CallLater(*this, method, delay, period, realTime);
}
void Component::CancelCalls(std::string_view method) {
  NamedCalls::Cancel(*this, method);
}
void Component::CancelCalls() {
  NamedCalls::CancelAll(*this);
}
bool Component::IsCalling(std::string_view method) const {
  return NamedCalls::CountOf(*this, method) > 0;
}

// Unlike CallNow it insists on a routine, and returns a handle to the same state that the runner
// works on.
RoutineHandle Component::StartRoutine(std::string_view method, const Value& argument, RoutineOptions options) {
  const auto routine = Invoke(*this, method, argument);
  if (!routine) throw ArgumentError("\"" + std::string(method) + "\" is not a routine");
  RoutineRunner::Start(*this, routine, options == RoutineOptions::KeepWhileHidden, method);
  return RoutineHandle(routine);
}

bool Node::Send(std::string_view method, const Value& argument, bool required) {
  std::exception_ptr firstError;
  bool isHeard = false;
  // Walks a copy, since a called method may add components to this node or remove them.
  for (Component* component : std::vector(m_components)) {
    if (component->IsDestroyed() || !NamedCalls::HasMethod(*component, method)) continue;
    isHeard = true;
    try {
      NamedCalls::CallNow(*component, method, argument);
    } catch (const std::exception&) {
      // Later errors are dropped, and the remaining components are still called.
      if (!firstError) firstError = std::current_exception();
    }
  }
  if (firstError) std::rethrow_exception(firstError);
  if (required && !isHeard) {
    throw ArgumentError("No component of \"" + m_name + "\" has the method \"" + std::string(method) + "\"");
  }
  return isHeard;
}
bool Node::Send(std::string_view method) {
  return Send(method, {});
}

}  // namespace Engine
