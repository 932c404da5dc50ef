#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

// How long a named section of the scripts took, in ticks of 100 ns.
struct TimeInfo {
  int64_t totalTime = 0;
  int64_t curTime = 0;  // when the open measurement began; 0 when none is open
  int32_t calls = 0;
  std::vector<int32_t> topCostTimeList = std::vector<int32_t>(5);  // the longest ones, the longest first

  static void Describe(Engine::TypeInfo<TimeInfo>& type);
};

// Begins or ends a measurement. Those of one name must not overlap.
void StatisticFuncTime(std::string_view name, bool isStart);
// What StatisticFuncTime has measured, by name.
Engine::Dictionary<std::string, TimeInfo>& GetFunc2TimeDic();
void PrintStatisticFuncTime();  // a report for each name, into the log

// Logs and returns the seconds since the last call; at the first one, and with `init`, those since the game's start.
// The lines count up from `index` unless that is 0, and with `init` from 0.
float ShowDeltaTime(int32_t index, bool init);
