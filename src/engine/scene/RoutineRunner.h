#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Routine.h"

namespace Engine {

// The state of one routine, from its creation until the last handle is dropped. The coroutine frame, with all it holds,
// is destroyed when the routine ends.
struct RoutineState : std::enable_shared_from_this<RoutineState> {
  enum class Status : uint8_t { New, Begun, Ended, Failed };

  RoutineState() = default;
  RoutineState(const RoutineState&) = delete;
  ~RoutineState();
  bool HasEnded() const { return status >= Status::Ended; }

  std::coroutine_handle<> frame;
  Status status = Status::New;
  bool isRunning = false;         // its code is being run right now
  bool isDoomed = false;          // was stopped meanwhile, and ends at its next wait
  bool isKept = false;            // keeps running while the node is inactive
  bool isStepped = false;         // driven by hand, not by the frame loop
  Ref<Object> object;             // the coroutine's `this`
  Component* owner = nullptr;     // the component that started it; null for a nested routine
  RoutineState* whole = nullptr;  // the outer routine, for a nested one
  std::string name;

  Wait wait;
  double waitEnd = 0;
  int32_t waitsSince = 0;  // the number of the frame in which the wait began
  std::exception_ptr waitError;
  std::vector<std::weak_ptr<RoutineState>> waiters;
};

// Resumes each routine when its wait is over, the longest waiting first.
class RoutineRunner {
 public:
  using Handle = std::shared_ptr<RoutineState>;

  static void Start(Component& component, const Handle& routine, bool isKept, std::string_view name = {});
  static bool Step(Handle routine);
  static void Stop(const Handle& routine);
  static void StopAll(Component& component);
  static void StopHidden(Component& component);
  static void StopNamed(Component& component, std::string_view name);

  // The stages of a frame.
  static void RunDue();
  static void RunFrameEnd();
  // Ends the routines that are still inside methods of destroyed objects, before those are freed.
  static void EndOrphans();

  static int CountOf(const Component& component);
  static void Reset();  // stops them all

 private:
  template <class Test>
  static void StopWhere(Component& component, const Test& test);
  static void Begin(Handle routine);
  static void GoOn(Handle routine);
  static void BeginWait(Handle routine);
  static void BeginWaitForRoutine(Handle routine);
  static void Finish(Handle routine, RoutineState::Status status, bool wasStopped);
  static void End(Handle routine);
};

}  // namespace Engine
