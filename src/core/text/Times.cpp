/*
 * Turns seconds into text for durations, and Unix timestamps into date values. The duration
 * functions split their input with Duration and pad with TimeFormat, except SecToString, which
 * doesn't pad.
 */
#include "core/text/Times.h"

#include <algorithm>

#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

using Engine::ToText;

namespace {

struct Duration {
  explicit Duration(int64_t total) : seconds(std::max<int64_t>(total, 0)) {}
  int64_t Days() const { return seconds / 86400; }
  // Wraps at a day, while TotalHours doesn't: 90061 seconds give 1 here and 25 there.
  int32_t Hours() const { return static_cast<int32_t>(seconds / 3600 % 24); }
  // Its callers pass 32-bit seconds, so the cast loses nothing.
  int32_t TotalHours() const { return static_cast<int32_t>(seconds / 3600); }
  int32_t Minutes() const { return static_cast<int32_t>(seconds / 60 % 60); }
  int32_t Seconds() const { return static_cast<int32_t>(seconds % 60); }
  std::string MinutesAndSeconds() const { return TimeFormat(Minutes()) + ":" + TimeFormat(Seconds()); }

  int64_t seconds;
};

}  // namespace

std::string TimeFormat(int32_t number) {
  return (number <= 9 ? "0" : "") + ToText(number);
}

std::string SecToHMS(int32_t seconds) {
  const Duration time(seconds);
  return TimeFormat(time.TotalHours()) + ":" + time.MinutesAndSeconds();
}

std::string SecToHM(int32_t seconds) {
  const Duration time(seconds);
  return TimeFormat(time.TotalHours()) + ":" + TimeFormat(time.Minutes());
}

std::string SecToDHMS(int64_t seconds) {
  const Duration time(seconds);
  std::string text;
  if (time.Days() > 0) text = ToText(time.Days()) + "d ";
  // Without hours only minutes and seconds follow the day: 86461 gives "1d 01:01".
  if (time.Hours() > 0) text += TimeFormat(time.Hours()) + ":";
  return text + time.MinutesAndSeconds();
}

std::string SecToString(int64_t seconds) {
  // With every part 0 the loop below would leave the text empty.
  if (seconds < 1) return "0s";
  const Duration time(seconds);
  // Largest unit first, as the text is built in this order: 86401 gives "1d1s".
  const std::pair<int64_t, char> parts[] = {
      {time.Days(), 'd'}, {time.Hours(), 'h'}, {time.Minutes(), 'm'}, {time.Seconds(), 's'}};
  std::string text;
  for (const auto& [count, unit] : parts) {
    if (count > 0) text += ToText(count) + unit;
  }
  return text;
}

Engine::DateTime UnixTimeToDateTime(int64_t seconds) {
  constexpr int64_t kFirst = -62'135'596'800, kLast = 253'402'300'799;
  // Both limits themselves are still accepted.
  if (seconds < kFirst || seconds > kLast)
    throw Engine::RangeError("The timestamp is out of range: " + ToText(seconds));
  return Engine::DateTime::FromUnixSeconds(seconds);
}
