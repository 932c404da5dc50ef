#pragma once

#include <concepts>
#include <coroutine>
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Work that is spread over frames, written as one function:
//
//   Routine Chest::Open() {
//     m_lid->Open();
//     co_await Seconds(0.5);
//     WebRequest request = AskForReward();
//     co_await request;
//     ShowReward(request.Text());
//   }
//
// StartRoutine(Open()) runs it up to its first wait. Every wait costs at least one frame, but for EndOfFrame. Stopping
// a routine runs the destructors of what it holds; one that stops itself goes on to its next wait and ends there.
//
// A lambda may be a routine, too, but without captures: those are gone after the first wait. Arguments stay.
class Routine;

struct RoutineState;

// What a routine waits for. Everything that has `IsDone()` can be awaited as well, itself or through a pointer, and
// whatever has a function `Wait WaitFor(Thing)` beside its class.
struct Wait {
  enum class Kind : uint8_t { NextFrame, GameTime, RealTime, FrameEnd, Condition, Routine };

  Kind kind = Kind::NextFrame;
  double seconds = 0;
  std::function<bool()> isOver;  // polled once a frame; an error in it is thrown at the co_await
  std::shared_ptr<RoutineState> routine;
};

inline Wait NextFrame() {
  return {};
}
// Game time: 0 is the next frame; at time scale 0 any other wait never ends.
inline Wait Seconds(double seconds) {
  return {Wait::Kind::GameTime, seconds, {}, {}};
}
inline Wait RealSeconds(double seconds) {
  return {Wait::Kind::RealTime, seconds, {}, {}};
}
// After drawing, in this frame; when that is already under way, in the next one.
inline Wait EndOfFrame() {
  return {Wait::Kind::FrameEnd, 0, {}, {}};
}
inline Wait Until(std::function<bool()> condition) {
  return {Wait::Kind::Condition, 0, std::move(condition), {}};
}

// A handle to a started routine; it stays valid after the routine ends.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::shared_ptr<RoutineState> state) : m_state(std::move(state)) {}

  bool IsRunning() const;
  bool HasFailed() const;  // an error ended it
  void Stop() const;
  bool operator==(const RoutineHandle&) const = default;
  const std::shared_ptr<RoutineState>& State() const { return m_state; }

  static void Describe(TypeInfo<RoutineHandle>& type);

 private:
  std::shared_ptr<RoutineState> m_state;
};

class RoutinePromise;

class [[nodiscard]] Routine {
 public:
  using promise_type = RoutinePromise;
  explicit Routine(std::shared_ptr<RoutineState> state) : m_state(std::move(state)) {}

  // Drives the routine by hand, without a component: the first call starts it, later ones resume it when its wait is
  // over. False once it has ended.
  bool Step() const;
  const std::shared_ptr<RoutineState>& State() const { return m_state; }

  static void Describe(TypeInfo<Routine>& type);

 private:
  std::shared_ptr<RoutineState> m_state;
};

// Resumes when the other one has ended, in whatever way; at once, or in the next frame when it had ended before. One
// that was not started yet runs as a part of this one.
inline Wait WaitFor(const Routine& routine) {
  return {Wait::Kind::Routine, 0, {}, routine.State()};
}
inline Wait WaitFor(const RoutineHandle& routine) {
  return {Wait::Kind::Routine, 0, {}, routine.State()};
}
inline Wait WaitFor(Wait wait) {
  return wait;
}
template <class Thing>
requires requires(const Thing& thing) {
  thing.IsDone();
}
Wait WaitFor(const Thing& thing) {
  return Until([&thing] { return thing.IsDone(); });
}
template <class Pointer>
requires requires(const Pointer& thing) {
  thing->IsDone();
}
Wait WaitFor(const Pointer& thing) {
  return Until([thing] { return thing->IsDone(); });
}

// What the compiler needs to make a coroutine of a function that returns Routine.
class RoutinePromise {
 public:
  RoutinePromise();
  // The first object among the arguments is the coroutine's `this`: the routine must not outlive it, whoever runs it.
  template <class First, class... Rest>
  explicit RoutinePromise(First& first, Rest&... rest) : RoutinePromise() {
    static_cast<void>((BelongTo(first) || ... || BelongTo(rest)));
  }

  Routine get_return_object();
  std::suspend_always initial_suspend() const noexcept { return {}; }
  std::suspend_always final_suspend() const noexcept { return {}; }
  void return_void() const {}
  void unhandled_exception();

  struct Awaiter {
    RoutineState& state;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const;
  };
  template <class Thing>
  Awaiter await_transform(Thing&& thing) {
    return Begin(WaitFor(std::forward<Thing>(thing)));
  }

 private:
  template <class Argument>
  bool BelongTo(Argument& argument) {
    if constexpr (std::derived_from<std::remove_cvref_t<Argument>, Object>) SetObject(argument);
    return std::derived_from<std::remove_cvref_t<Argument>, Object>;
  }
  void SetObject(const Object& object);
  Awaiter Begin(Wait wait);

  std::shared_ptr<RoutineState> m_new;  // until the routine has been returned
  RoutineState* m_state;
};

}  // namespace Engine
