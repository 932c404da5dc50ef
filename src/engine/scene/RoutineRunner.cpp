/*
 * Drives routines from one wait to the next. Begin and GoOn resume the coroutine frame, BeginWait
 * files the routine under what it now waits for, and RunDue, RunFrameEnd, Step or the end of
 * another routine leads back to GoOn. End and Finish take a routine out: Finish destroys its frame
 * and wakes its waiters. A stop that comes while the frame executes only sets isDoomed. The three
 * lists are shared, and code run from here may change them, so loops work on copies or by index.
 */
#include "engine/scene/RoutineRunner.h"

#include <algorithm>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/scene/Moment.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

using Handle = RoutineRunner::Handle;
using Status = RoutineState::Status;

std::vector<Handle> begun;          // in the order of starting; ended ones are removed once a frame
std::vector<Handle> waiting;        // for a frame, a time or a condition; the longest waiting first
std::vector<Handle> waitingForEnd;  // for the end of the frame

// A part is a routine that this one started by awaiting it; one that it merely waits for has
// another `whole`, or none.
bool HasPart(const RoutineState& routine) {
  const Handle& part = routine.wait.routine;
  return part && part->whole == &routine;
}

// Whether its coroutine frame is executing, or that of a nested routine, which may refer into it.
bool IsBusy(const RoutineState& routine) {
  return routine.isRunning || (HasPart(routine) && IsBusy(*routine.wait.routine));
}

// The object whose method it is has been destroyed.
bool IsOrphan(const RoutineState& routine) {
  return routine.object.WasSet() && !routine.object;
}

bool IsOver(RoutineState& routine) {
  // A wait checked here is never over in the frame it began in, so even Seconds(0) costs one.
  // Finish dates a wait one frame back to get past this.
  if (Clock::FrameNumber() == routine.waitsSince) return false;
  switch (routine.wait.kind) {
    case Wait::Kind::GameTime:
      return HasCome(routine.waitEnd, Clock::PreciseTime());
    case Wait::Kind::RealTime:
      return HasCome(routine.waitEnd, Clock::AwakeTime());
    case Wait::Kind::Condition:
      try {
        return routine.wait.isOver();
      } catch (const std::exception&) {
        // Counts as over, so that the routine is resumed and await_resume can throw the error
        // inside it.
        routine.waitError = std::current_exception();
        return true;
      }
    default:
      return true;
  }
}

}  // namespace

RoutineState::~RoutineState() {
  if (frame) frame.destroy();
}

void RoutineRunner::Start(Component& component, const Handle& routine, bool isKept, std::string_view name) {
  if (!routine || routine->status != Status::New) throw ArgumentError("A routine can be started only once");
  routine->owner = &component;
  routine->name = name;
  routine->isKept = isKept;
  const bool isOnNode = component.m_node && !component.Has(Component::Ended);
  if (!isOnNode || (!isKept && !component.m_node->IsActiveInHierarchy())) {
    Log::Warning("No routine can start on \"" + std::string(component.DisplayName()) + "\": the node is not active");
    End(routine);
    return;
  }
  component.m_life |= Component::HasRoutines;
  Begin(routine);
}

bool RoutineRunner::Step(Handle routine) {
  if (routine->status == Status::New) {
    routine->isStepped = true;
    Begin(routine);
  } else if (!routine->HasEnded() && !routine->isRunning) {
    if (HasPart(*routine)) {
      Step(routine->wait.routine);  // which resumes the outer routine when it ends
    } else if (routine->wait.kind == Wait::Kind::Routine ? routine->wait.routine->HasEnded() : IsOver(*routine)) {
      GoOn(routine);
    }
  }
  return !routine->HasEnded();
}

void RoutineRunner::Begin(Handle routine) {
  if (IsOrphan(*routine)) return End(std::move(routine));
  routine->status = Status::Begun;
  begun.push_back(routine);
  GoOn(std::move(routine));
}

void RoutineRunner::GoOn(Handle routine) {
  // Cleared before resuming, since the next co_await fills it in during resume().
  routine->wait = {};
  routine->isRunning = true;
  routine->frame.resume();
  routine->isRunning = false;
  if (routine->frame.done()) {
    Finish(routine, routine->status == Status::Failed ? Status::Failed : Status::Ended, false);
    return;
  }
  // A routine that was stopped while it ran, this one or an outer one, can only be ended now.
  RoutineState* stopped = nullptr;
  // The walk goes outwards and the last hit wins, so the outermost doomed routine is ended, and
  // its parts with it.
  for (RoutineState* each = routine.get(); each; each = each->whole) {
    if (each->isDoomed) stopped = each;
  }
  if (stopped) {
    End(stopped->shared_from_this());
  } else {
    BeginWait(std::move(routine));
  }
}

void RoutineRunner::BeginWait(Handle routine) {
  routine->waitsSince = Clock::FrameNumber();
  switch (routine->wait.kind) {
    case Wait::Kind::Routine:
      return BeginWaitForRoutine(std::move(routine));
    case Wait::Kind::GameTime:
      routine->waitEnd = Clock::PreciseTime() + routine->wait.seconds;
      break;
    case Wait::Kind::RealTime:
      routine->waitEnd = Clock::AwakeTime() + routine->wait.seconds;
      break;
    default:
      break;
  }
  if (routine->isStepped) return;
  std::vector<Handle>& list = routine->wait.kind == Wait::Kind::FrameEnd ? waitingForEnd : waiting;
  list.push_back(std::move(routine));
}

void RoutineRunner::BeginWaitForRoutine(Handle routine) {
  const Handle other = routine->wait.routine;
  if (other && other->status == Status::New) {
    other->whole = routine.get();
    other->isStepped = routine->isStepped;
    // May run the part to its end. This routine is not among its waiters yet, so Finish doesn't
    // resume it and the code below must go on.
    Begin(other);
    // GoOn skips its look at outer routines when the part finishes at once, so a stop that came
    // meanwhile takes effect here.
    if (routine->isDoomed) End(routine);
    if (routine->HasEnded()) return;
  }
  if (other && !other->HasEnded()) {
    other->waiters.push_back(routine);
  } else {
    routine->wait = NextFrame();
    BeginWait(std::move(routine));
  }
}

void RoutineRunner::End(Handle routine) {
  if (routine->HasEnded()) return;
  // An executing frame must not be destroyed; GoOn ends the routine once it is suspended.
  if (IsBusy(*routine)) {
    routine->isDoomed = true;
  } else {
    Finish(std::move(routine), Status::Ended, true);
  }
}

// Routines that wait for a stopped one resume in the next routine stage, not inside the call that stopped it.
void RoutineRunner::Finish(Handle routine, Status status, bool wasStopped) {
  // Set first: ending the part wakes its waiters, and this routine, one of them, is passed over
  // only because it has ended already.
  routine->status = status;
  if (HasPart(*routine)) End(routine->wait.routine);  // the innermost first, as a stack unwinds
  // Emptied so that ~RoutineState doesn't destroy the frame a second time.
  std::exchange(routine->frame, nullptr).destroy();
  routine->wait = {};
  const RoutineState* whole = std::exchange(routine->whole, nullptr);
  for (const std::weak_ptr<RoutineState>& each : std::exchange(routine->waiters, {})) {
    Handle waiter = each.lock();
    if (!waiter || waiter->HasEnded()) continue;
    if (waiter->isStepped && waiter.get() != whole) continue;  // it is driven by hand and resumes at its next step
    if (waiter->isDoomed) {
      End(std::move(waiter));
    } else if (wasStopped) {
      waiter->wait = NextFrame();
      // Stopped in frame 100, it gets 99, so IsOver lets it resume in frame 100 if RunDue is still
      // to come, else in 101.
      waiter->waitsSince = Clock::FrameNumber() - 1;
      if (!waiter->isStepped) waiting.push_back(std::move(waiter));
    } else {
      GoOn(std::move(waiter));
    }
  }
}

void RoutineRunner::Stop(const Handle& routine) {
  // One that is new is left alone and can still be started.
  if (routine && routine->status != Status::New) End(routine);
}

template <class Test>
void RoutineRunner::StopWhere(Component& component, const Test& test) {
  if (!component.Has(Component::HasRoutines)) return;
  // Collected first, as End runs destructors, which may start routines and so change `begun`.
  // Parts have no owner; they end with their outer routine.
  std::vector<Handle> own;
  for (const Handle& routine : begun) {
    if (routine->owner == &component && test(*routine)) own.push_back(routine);
  }
  for (Handle& routine : own) End(std::move(routine));
}

void RoutineRunner::StopAll(Component& component) {
  StopWhere(component, [](const RoutineState&) { return true; });
}
void RoutineRunner::StopHidden(Component& component) {
  StopWhere(component, [](const RoutineState& routine) { return !routine.isKept; });
}
void RoutineRunner::StopNamed(Component& component, std::string_view name) {
  StopWhere(component, [&](const RoutineState& routine) { return routine.name == name; });
}

void RoutineRunner::RunDue() {
  std::erase_if(begun, [](const Handle& routine) { return routine->HasEnded(); });
  // In place, so that a frame allocates nothing. Routines that begin a wait meanwhile are appended, and not looked at.
  const size_t count = waiting.size();
  // Each handle is moved out because GoOn may append to the list and reallocate it. With A over, B
  // not and C ended, the list becomes null, B, null, then a new wait D, and the erase leaves B, D.
  // The size is checked each time since Reset may clear the list meanwhile.
  for (size_t index = 0; index < count && index < waiting.size(); ++index) {
    Handle routine = std::move(waiting[index]);
    if (!routine || routine->HasEnded()) continue;
    if (IsOrphan(*routine)) {
      End(std::move(routine));
    } else if (IsOver(*routine)) {
      GoOn(std::move(routine));
    } else {
      waiting[index] = std::move(routine);
    }
  }
  std::erase(waiting, nullptr);
}

void RoutineRunner::RunFrameEnd() {
  // The list is swapped out, so a routine that awaits EndOfFrame again waits for the end of the
  // next frame.
  for (Handle& routine : std::exchange(waitingForEnd, {})) {
    if (IsOrphan(*routine)) End(routine);
    if (!routine->HasEnded()) GoOn(std::move(routine));
  }
}

void RoutineRunner::EndOrphans() {
  std::vector<Handle> orphans;
  std::copy_if(begun.begin(), begun.end(), std::back_inserter(orphans), [](auto& each) { return IsOrphan(*each); });
  for (Handle& routine : orphans) End(std::move(routine));
}

void RoutineRunner::Reset() {
  // Destructors may start further routines, so it repeats until none are left.
  while (!begun.empty()) {
    for (Handle& routine : std::exchange(begun, {})) End(std::move(routine));
  }
  waiting.clear();
  waitingForEnd.clear();
}

int RoutineRunner::CountOf(const Component& component) {
  const auto isItsOwn = [&](const Handle& r) { return r->owner == &component && !r->HasEnded(); };
  return static_cast<int>(std::count_if(begun.begin(), begun.end(), isItsOwn));
}

}  // namespace Engine
