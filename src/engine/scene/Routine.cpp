/*
 * Ties C++ coroutines to RoutineRunner by way of a shared RoutineState. The promise creates the
 * state and notes in it the frame, the object and the awaited Wait; the runner reads these to
 * decide when to resume, and handles read the status.
 */
#include "engine/scene/Routine.h"

#include <utility>

#include "engine/device/Log.h"
#include "engine/scene/RoutineRunner.h"

namespace Engine {

bool RoutineHandle::IsRunning() const {
  return m_state && m_state->status == RoutineState::Status::Begun;
}
bool RoutineHandle::HasFailed() const {
  return m_state && m_state->status == RoutineState::Status::Failed;
}
void RoutineHandle::Stop() const {
  RoutineRunner::Stop(m_state);
}

bool Routine::Step() const {
  return RoutineRunner::Step(m_state);
}

RoutinePromise::RoutinePromise() : m_new(std::make_shared<RoutineState>()), m_state(m_new.get()) {
  m_state->frame = std::coroutine_handle<RoutinePromise>::from_promise(*this);
}

void RoutinePromise::SetObject(const Object& object) {
  m_state->object = const_cast<Object*>(&object);
}

Routine RoutinePromise::get_return_object() {
  // From here on the promise keeps only the raw pointer. The state owns the frame, so a shared
  // pointer inside the frame would keep both alive forever.
  return Routine(std::move(m_new));
}

void RoutinePromise::unhandled_exception() {
  try {
    throw;
  } catch (const std::exception& error) {
    m_state->status = RoutineState::Status::Failed;
    Log::Exception(error);
  }
}

RoutinePromise::Awaiter RoutinePromise::Begin(Wait wait) {
  m_state->wait = std::move(wait);
  return {*m_state};
}

void RoutinePromise::Awaiter::await_resume() const {
  // The error of a failed condition is taken out as it is thrown, so that the next wait doesn't
  // throw it again.
  if (state.waitError) std::rethrow_exception(std::exchange(state.waitError, nullptr));
}

// The routine methods of Component

RoutineHandle Component::StartRoutine(Routine routine, RoutineOptions options) {
  RoutineRunner::Start(*this, routine.State(), options == RoutineOptions::KeepWhileHidden);
  return RoutineHandle(routine.State());
}
void Component::StopRoutine(const RoutineHandle& routine) {
  routine.Stop();
}
void Component::StopRoutines(std::string_view method) {
  RoutineRunner::StopNamed(*this, method);
}
void Component::StopAllRoutines() {
  RoutineRunner::StopAll(*this);
}

}  // namespace Engine
