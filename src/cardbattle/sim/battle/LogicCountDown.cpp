/*
 * Counts battle frames up to a time limit and reports when it is reached, and keeps callbacks that
 * wait for the battle's end. StartCountDown arms the limit. From then on FrameUpdate raises the
 * count, lets the view show the remaining time and calls action_time_out in the frame that meets
 * the limit. Waiting callbacks can be removed by id until the end runs them and empties their
 * list.
 */
#include "cardbattle/sim/battle/LogicCountDown.h"

#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/BattleConst.h"

namespace {

int32_t TimeLimit() {
  return LogicBattleUtil::TimeToFrame(fp(RPGBattleConst::CountdownTime()));
}

}  // namespace

void LogicCountDown::Init(LogicBattleManager* manager) {
  *this = LogicCountDown();
  mLogicBattleManager = manager;
}

void LogicCountDown::StartCountDown() {
  m_countdown_time = TimeLimit();
  m_isStarted = true;
}

void LogicCountDown::Update(float unscaled_seconds) {
  if (m_countdown_time == -1) return;
  m_accum_time += unscaled_seconds * time_speed;
  while (m_simulation_time < m_accum_time) {
    FrameUpdate();
    m_simulation_time += 1.0f / 60;
  }
}

void LogicCountDown::FrameUpdate() {
  if (!m_isStarted || m_isPausedByPlayer || m_isPausedByFocus || mLogicBattleManager->m_battle_end) return;
  ++m_cur_frame;
  // Comes before the stop below, which sets the limit to -1 and so would make this call return
  // without telling the view.
  UpdateCountDown();
  if (m_cur_frame != m_countdown_time) return;
  StopCountDown();
  mLogicBattleManager->action_time_out();
}

// Once in a second as the player sees it.
void LogicCountDown::UpdateCountDown() {
  if (m_countdown_time == -1) return;
  if (m_cur_frame - mLastCountDownElapseFrame < 600000 / RPGBattleConst::BasicSpeedUpFactor()) return;
  mLastCountDownElapseFrame = m_cur_frame;
  // With a limit of 5400 frames, frame 600 shows (5400 - 600) / 60 = 80 seconds. The cast keeps
  // fractions of a second.
  mLogicBattleManager->View().UpdateCountDown(static_cast<float>(TimeLimit() - m_cur_frame) / 60);
}

int32_t LogicExcuteBattleEnd::WaitUnitlBattleEnd(std::function<void()> callback) {
  m_wait_end_list.push_back({++m_timer_id, std::move(callback)});
  return m_timer_id;
}

void LogicExcuteBattleEnd::RemoveWaitUnitBattleEnd(int32_t timer_id) {
  std::erase_if(m_wait_end_list, [timer_id](const LogicEndExcuteData& wait) { return wait.m_timer_id == timer_id; });
}

// Iterates over a copy: a bomb that goes off removes itself from the list.
void LogicExcuteBattleEnd::ExcuteAllWhenBattleEnd() {
  for (const LogicEndExcuteData& wait : std::exchange(m_wait_end_list, {})) {
    if (wait.m_callback) wait.m_callback();
  }
}
