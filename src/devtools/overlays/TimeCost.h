#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

// A stopwatch for scripts. Each mark is a warning with its number and the real seconds since the mark before.
class TimeCost {
 public:
  static void Describe(Engine::TypeInfo<TimeCost>& type);
  explicit TimeCost(std::string prefix);

  void LogCost(std::string_view flag);

 private:
  std::string m_prefix;
  double m_time;
  int32_t m_count = 0;
};
