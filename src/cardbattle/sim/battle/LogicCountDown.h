#pragma once

#include <cstdint>
#include <functional>
#include <vector>

class LogicBattleManager;

// The battle's time limit, in frames. Every driver steps it once after each frame of the battle, so a battle times out
// at the same moment whoever runs it. The first cast of the battle arms it, the first wave's end disarms it for good.
class LogicCountDown {
 public:
  void Init(LogicBattleManager* manager);
  void StartCountDown();
  void StopCountDown() { m_countdown_time = -1; }
  void Pause() { m_isPausedByPlayer = true; }
  void Resume() { m_isPausedByPlayer = false; }
  void PauseForFocus() { m_isPausedByFocus = true; }
  void ResumeAfterFocus() { m_isPausedByFocus = false; }
  void SetTimeSpeed(float speed) { time_speed = speed; }
  int32_t CurrentFrame() const { return m_cur_frame; }

  void Update(float unscaled_seconds);  // by real time; no driver uses it
  void FrameUpdate();
  void UpdateCountDown();

 private:
  LogicBattleManager* mLogicBattleManager = nullptr;
  int32_t m_countdown_time = -1;  // -1: no limit
  float time_speed = 1;
  bool m_isStarted = false;
  bool m_isPausedByPlayer = false;
  bool m_isPausedByFocus = false;
  int32_t m_cur_frame = 0;
  float m_accum_time = 0;
  float m_simulation_time = 0;
  int32_t mLastCountDownElapseFrame = 0;
};

// What must happen once when the battle ends: a bomb goes off, a prisoner is set free.
class LogicExcuteBattleEnd {
 public:
  int32_t WaitUnitlBattleEnd(std::function<void()> callback);  // the returned ids start at 1
  void RemoveWaitUnitBattleEnd(int32_t timer_id);
  void ExcuteAllWhenBattleEnd();

 private:
  struct LogicEndExcuteData {
    int32_t m_timer_id;
    std::function<void()> m_callback;
  };
  int32_t m_timer_id = 0;
  std::vector<LogicEndExcuteData> m_wait_end_list;
};
