#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <vector>

class LogicBattleManager;

namespace CardView {

// Steps the battle on the screen, and lets only one thing at a time work on it.
//
// Messages go out from inside a frame, and scripts answer at once. Their actions wait here until the frame has
// returned, so a click acts where its replay will, and a release frees nothing that is still running.
class BattleDriver {
 public:
  using Work = std::function<void()>;

  // The log gets the state's hash after every so many frames and after the last one; 0 is never.
  static void SetHashInterval(int32_t frames);

  void Run(Work work);             // now, or after what is running. An error in it is logged.
  void RunOnceStarted(Work work);  // inside Run: now, or when the first wave has started

  void Attach(LogicBattleManager* battle);  // null ends the battle's stepping
  void Start();                             // the first wave, once
  void Advance(double unscaledSeconds);     // as many frames as fit, at the battle's own speed
  void SkipNextAdvance() { m_skipsAdvance = true; }
  void RunToEnd();  // inside Run

 private:
  void Step();

  LogicBattleManager* m_battle = nullptr;
  // In single precision the step would stop moving them after six days of an on-hook battle.
  double m_simulation_time = 0, m_accum_time = 0;
  bool m_skipsAdvance = false, m_isBusy = false;
  std::deque<Work> m_waiting;
  std::vector<Work> m_waitingForStart;
};

}  // namespace CardView
