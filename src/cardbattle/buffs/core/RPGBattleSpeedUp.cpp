/*
 * Turns the frames since the start into a speed factor and reports it through ChangeCallback only
 * when it differs from the last one. The index of the passed point stays between frames and moves
 * forward, so the points must be sorted by time, and a new start has to reset it.
 */
#include "cardbattle/buffs/core/RPGBattleSpeedUp.h"

#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"

void RPGBattleSpeedUp::StartSpeedUp() {
  m_started = true;
  m_cur_cd_speed_up_index = 0;
  m_cur_cd_speed_up = 10000;
  m_start_time = mLogicBattleManager->CurrentFrame();
}

void RPGBattleSpeedUp::FrameUpdate() {
  BattleSpeedUp::FrameUpdate();
  if (!m_started || m_cd_speed_up_list.empty()) return;
  const int32_t factor = FactorAt(mLogicBattleManager->CurrentFrame() - m_start_time);
  // The battle reads the factor from here when it hears of the change.
  if (std::exchange(m_cur_cd_speed_up, factor) != factor && ChangeCallback) ChangeCallback(factor);
}

int32_t RPGBattleSpeedUp::FactorAt(int32_t elapsed) {
  const std::vector<CDSpeedUp>& points = m_cd_speed_up_list;
  size_t& index = m_cur_cd_speed_up_index;
  if (index >= points.size()) index = 0;  // there were more of them before
  while (index + 1 < points.size() && elapsed >= points[index + 1].sec) ++index;

  const CDSpeedUp& last = points[index];
  if (index + 1 == points.size()) return last.speed_up_factor;
  const CDSpeedUp& next = points[index + 1];
  const int32_t way = next.sec - last.sec;
  const int32_t rise = next.speed_up_factor - last.speed_up_factor;
  // Between the points (0, 10000) and (100, 20000), 25 frames give 10000 + 25 * 10000 / 100 =
  // 12500. Two points at the same frame must not divide by 0.
  return last.speed_up_factor + (way == 0 ? 0 : (elapsed - last.sec) * rise / way);
}
