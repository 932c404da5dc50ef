#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

// How long the game took to load, as the scripts have measured it. Times are seconds since the program's start.
class StatModel {
 public:
  static void SetLoadBeginTime(float seconds) { m_begin_time = seconds; }
  static void SetLoadEndTime(float seconds) { m_end_time = seconds; }
  static void SetValidLoad(bool isValid) { m_is_valid_load = isValid; }
  // In milliseconds, up to now while it is still loading. Without SetValidLoad(true), as when the player was held up,
  // it is the time from the begin to the end with the opposite sign.
  static int32_t GetLoadTotalTime();

  static void Describe(Engine::TypeInfo<StatModel>& type);

 private:
  static inline float m_begin_time = 0;
  static inline float m_end_time = 0;
  static inline bool m_is_valid_load = false;
};
