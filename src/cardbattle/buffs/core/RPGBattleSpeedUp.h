#pragma once

#include "cardbattle/sim/BattleRules.h"

// A point of the curve along which a battle speeds up.
struct CDSpeedUp {
  int32_t sec = 0;              // frames since the start, whatever its name says
  int32_t speed_up_factor = 0;  // per ten thousand
};

// Raises the speed of the whole battle with its length, interpolating linearly between points. A battle has one that
// stands still until somebody gives it points and starts it.
class RPGBattleSpeedUp : public BattleSpeedUp {
 public:
  using BattleSpeedUp::BattleSpeedUp;

  void Init(std::vector<CDSpeedUp> points) { m_cd_speed_up_list = std::move(points); }
  void StartSpeedUp() override;
  void StopSpeedUp() override { m_started = false; }
  int32_t CurrentSpeedUp() const override { return m_cur_cd_speed_up; }
  bool Started() const override { return m_started; }
  void FrameUpdate() override;

 private:
  int32_t FactorAt(int32_t elapsed);

  bool m_started = false;
  int32_t m_start_time = 0;
  std::vector<CDSpeedUp> m_cd_speed_up_list;
  size_t m_cur_cd_speed_up_index = 0;  // the point that has been passed last
  int32_t m_cur_cd_speed_up = 10000;
};
