/*
 * Derives game time from the server's last message plus the real time passed since, and runs
 * one-shot callbacks once that time reaches their second. The timers, the server's time and the
 * moment it was heard sit in one shared State. OnFrame paces the work: when a period is over it
 * goes through RunTimer to CheckTimer, which compares each timer with GameTime. Init has to run
 * before this, as it creates the manager and starts it.
 */
#include "core/clocks/TimerManager.h"

#include <ranges>
#include <vector>

#include "engine/device/Clock.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"

using Engine::Clock;

namespace {

struct State {
  MavoGame::BetterList<std::shared_ptr<TimerInfo>> timers;
  Engine::Ref<TimerManager> manager;
  float interval = 1;
  float frameTime = 0;     // real time when the frame began
  int64_t serverTime = 0;  // in milliseconds, as last received
  float heardAt = 0;       // in real time
};

State& GetState() {
  return Engine::FreshState<State>();
}

// Single precision, in this order, to match what other clients compute.
int64_t SecondsAt(float now) {
  const State& state = GetState();
  // The milliseconds left over from the server's time are added so that seconds turn over at the
  // right moment. With serverTime 5700, heardAt 10 and now 10.5, passed is 1.2 and the result 5 +
  // 1 = 6.
  const float passed = now + static_cast<float>(state.serverTime % 1000) * 0.001f - state.heardAt;
  return state.serverTime / 1000 + Engine::ToInteger<int64_t>(passed);
}

}  // namespace

void TimerManager::Init() {
  State& state = GetState();
  state.timers.Clear();
  state.manager = GetManagerObj()->Add<TimerManager>();
  state.manager->StartTimer();
}

void TimerManager::UnInit() {
  State& state = GetState();
  // The manager is null when Init has not run.
  if (state.manager) state.manager->StopTimer();
  state.timers.Clear();
}

// ---- Clocks ----

void TimerManager::SetGameTime(int64_t milliseconds) {
  GetState().serverTime = milliseconds;
  // Both values must change together, since every game time is the one plus the real time since
  // the other.
  GetState().heardAt = Clock::RealTime();
}

int64_t TimerManager::GameTime() {
  return SecondsAt(Clock::RealTime());
}

int64_t TimerManager::FrameGameTime() {
  // Stays the same for a whole frame, because only OnFrame moves frameTime.
  return SecondsAt(GetState().frameTime);
}

int64_t TimerManager::GameTimeMs() {
  return GetState().serverTime + Engine::ToInteger<int64_t>(DeltaTime() * 1000);
}

float TimerManager::DeltaTime() {
  return Clock::RealTime() - GetState().heardAt;
}

int64_t TimerManager::UnixTime() {
  return AccUnixTime() / 1000;
}

int64_t TimerManager::AccUnixTime() {
  return Clock::UtcMilliseconds();
}

// ---- Timers ----

void TimerManager::AddSharedTimer(std::shared_ptr<TimerInfo> timer) {
  // The old ones go first; after the Add this would remove the new timer too. Timers of type -1
  // may stand side by side.
  if (timer->m_type != -1) RemoveTimer(timer->m_type);
  GetState().timers.Add(std::move(timer));
}

std::shared_ptr<TimerInfo> TimerManager::GetTimer(int64_t type) {
  for (const auto& timer : GetState().timers) {
    if (timer->m_type == type) return timer;
  }
  return nullptr;
}

void TimerManager::RemoveTimer(int64_t type) {
  while (const auto timer = GetTimer(type)) GetState().timers.Remove(timer);
}

void TimerManager::CheckTimer() {
  auto& timers = GetState().timers;
  // A snapshot: callbacks may remove timers, and those that they add wait for the next check.
  const std::vector<std::shared_ptr<TimerInfo>> present(timers.buffer.begin(), timers.buffer.begin() + timers.size);
  // Goes from the last added to the first.
  for (const auto& timer : present | std::views::reverse) {
    // An earlier callback in this loop may have removed the timer from the list, though the
    // snapshot still holds it.
    if (GameTime() < timer->m_run_time || !timers.Contains(timer)) continue;
    // A refused timer stays in the list and is asked again at the next check.
    if (!timer->m_check_can_request.IsEmpty() && !timer->m_check_can_request(timer)) continue;
    // Removed before the call, so the callback can add a timer of the same type without touching
    // this one. Remove also fails if the check has just taken the timer out.
    if (timers.Remove(timer)) timer->m_call_back(timer->m_param);
  }
}

float TimerManager::Interval() {
  return GetState().interval;
}

void TimerManager::SetInterval(float seconds) {
  GetState().interval = seconds;
}

void TimerManager::StartTimer() {
  m_period = Interval();
  // Due at once, so the next frame already checks.
  m_nextCheck = Clock::PreciseRealTime();
  m_isRunning = true;
}

void TimerManager::OnFrame() {
  const double now = Clock::PreciseRealTime();
  // Set before the return below, so that FrameGameTime moves on even while the timers are stopped.
  GetState().frameTime = Clock::RealTime();
  if (!m_isRunning || now < m_nextCheck) return;
  // Counts from the planned time, not from now, so that late frames add no drift: a check due at
  // 10.0 that runs at 10.02 is followed by one at 11.0.
  m_nextCheck += m_period;
  // After a long stall there is one check, not one for each missed second.
  if (m_nextCheck <= now) m_nextCheck = now + m_period;
  RunTimer();
}
