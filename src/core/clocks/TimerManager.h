#pragma once

#include <cstdint>
#include <memory>

#include "base/containers/BetterList.h"
#include "core/bus/Manager.h"
#include "engine/values/Callback.h"
#include "engine/values/Value.h"

// A callback that is scheduled for a game time.
class TimerInfo {
 public:
  using Check = Engine::Callback<bool(std::shared_ptr<TimerInfo>)>;

  // `run_time` in seconds. With a check it also waits until the check returns true.
  TimerInfo(int64_t run_time, Engine::Callback<void(Engine::Table)> call_back, int64_t timer_type = -1,
            Check check_can_request = {})
      : m_run_time(run_time),
        m_type(timer_type),
        m_call_back(std::move(call_back)),
        m_check_can_request(std::move(check_can_request)) {}

  void AddParam(const Engine::Value& key, const Engine::Value& value) { m_param.Set(key.Text(), value); }

  int64_t m_run_time;
  int64_t m_type;  // -1 is none
  Engine::Callback<void(Engine::Table)> m_call_back;
  Engine::Table m_param;
  Check m_check_can_request;

  static void Describe(Engine::TypeInfo<TimerInfo>& type);
};

// The game's clocks, and calls that come once at a game time.
//
// Game time is the server's: what it said last, and the device's real time since then. Before that it is the time since
// the start. Timers are checked once a second of real time, so one may come up to a second late. They end with every
// teardown; the game time goes on.
//
//   TimerManager::AddTimer({TimerManager::GameTime() + 60, {this, &Shop::Refresh}});
class TimerManager : public Manager {
 public:
  static void Init();
  static void UnInit();

  // The server's time in seconds since 1970; use it for all that the server decides. Before the login it is the time
  // since the start.
  static int64_t GameTime();
  // The server's time in milliseconds.
  static int64_t GameTimeMs();
  // The server's time in seconds, read once a frame, before the scripts' Update.
  static int64_t FrameGameTime();
  static void SetGameTime(int64_t milliseconds);  // the server's current time
  // Seconds since the server's time was last set.
  static float DeltaTime();
  static int64_t UnixTime();     // the device's own clock, in seconds
  static int64_t AccUnixTime();  // the device's own clock, in milliseconds

  // A timer with a type replaces all others of that type.
  static void AddTimer(TimerInfo timer) { AddSharedTimer(std::make_shared<TimerInfo>(std::move(timer))); }
  // Calls a function once at a game time, see TimerInfo. A timer with a type replaces all others of that type.
  static void AddSharedTimer(std::shared_ptr<TimerInfo> timer);
  // The timer of that kind; nil when there is none.
  static std::shared_ptr<TimerInfo> GetTimer(int64_t type);
  // Calls off all timers of that type.
  static void RemoveTimer(int64_t type);
  // Runs the timers that are due. The program does so once a second.
  static void CheckTimer();

  // Seconds between two checks, from the next start or reload on.
  static float Interval();
  static void SetInterval(float seconds);

  void StartTimer();
  void StopTimer() { m_isRunning = false; }
  void RunTimer() { CheckTimer(); }
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<TimerManager>& type);

 private:
  bool m_isRunning = false;
  float m_period = 1;
  double m_nextCheck = 0;  // in real time
};
