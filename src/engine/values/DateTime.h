#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// A date and time, from year 1 to 9999. It doesn't record whether it is UTC or local. Values out of range, as a broken
// server may send them, are clamped.
class DateTime {
 public:
  static constexpr int64_t kTicksPerSecond = 10'000'000;  // ticks of 100 ns
  static constexpr int64_t kTicksOf1970 = 621'355'968'000'000'000;

  DateTime() = default;
  static DateTime FromTicks(int64_t ticks);
  static DateTime FromUnixSeconds(int64_t seconds);
  static DateTime FromUnixMilliseconds(int64_t milliseconds);
  // Nothing for a day that the calendar doesn't have.
  static std::optional<DateTime> From(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  static DateTime UtcNow();
  static DateTime LocalNow();

  int64_t Ticks() const { return m_ticks; }  // of 100 ns, since the start of year 1
  int64_t UnixSeconds() const;
  int64_t UnixMilliseconds() const;

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const;
  int Minute() const;
  int Second() const;
  int DayOfWeek() const;  // 0 is Sunday

  // yyyy MMMM MMM MM dd HH hh mm ss fff tt, each letter also alone; all other characters stay. Names are English.
  std::string Text(std::string_view pattern) const;
  std::string MonthDay() const { return Text("MMMM dd"); }
  std::string ShortTime() const { return Text("HH:mm"); }
  // A UTC time in ISO 8601 at full precision: "2024-05-06T07:08:09.0000000Z".
  std::string RoundTripText() const { return Text("yyyy-MM-ddTHH:mm:ss.fffffffZ"); }
  // Parses exactly what Text writes with the pattern.
  static std::optional<DateTime> Read(std::string_view text, std::string_view pattern);

  auto operator<=>(const DateTime&) const = default;

  static void Describe(TypeInfo<DateTime>& type);

 private:
  int64_t m_ticks = 0;
};

}  // namespace Engine
