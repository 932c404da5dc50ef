#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Routine.h"

namespace Engine {

// One routine from the call that made it until the last handle goes. Its frame, with everything it holds, goes at its
// end.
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
  bool isKept = false;            // while the node is hidden
  bool isStepped = false;         // by somebody else, in place of the frame
  Ref<Object> object;             // whose method it is
  Component* owner = nullptr;     // who started it; none for a part of another routine
  RoutineState* whole = nullptr;  // the routine whose part this is
  std::string name;

  Wait wait;
  double waitEnd = 0;
  int32_t waitsSince = 0;  // the number of that frame
  std::exception_ptr waitError;
  std::vector<std::weak_ptr<RoutineState>> waiters;
};

// Runs all routines, each when what it waits for has come, the longest waiting first.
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
  // Before the memory of destroyed objects goes: ends the routines that are still inside their methods.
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
