/*
 * Formats amounts as short or comma-grouped text, and holds small helpers for rounding, random
 * numbers and extremes.
 */
#include "core/text/Amounts.h"

#include <algorithm>
#include <limits>

#include "engine/values/Format.h"
#include "engine/values/Numbers.h"

using Engine::RoundHalfEven;

std::string LongValueToString(int64_t value, int32_t decimals) {
  struct Unit {
    int64_t end;
    float size;
    char letter;
  };
  // `end` is the first value too large for the unit: 1'234'567 is past the end of 'k', so it is
  // divided by 1e6f and gets 'm'.
  constexpr Unit kUnits[] = {{1'000'000, 1e3f, 'k'},
                             {1'000'000'000, 1e6f, 'm'},
                             {1'000'000'000'000, 1e9f, 'b'},
                             {1'000'000'000'000'000, 1e12f, 't'}};
  constexpr int32_t kDigitsOfFloat = 9;
  if (value < 1000) return Engine::ToText(value);
  // As a float, 999'999'999'999 equals the rounded end of 'b', so it moves on to 't' and reads
  // "1t".
  const auto number = static_cast<float>(value);
  for (const Unit& unit : kUnits) {
    // From a billion on the rounded number decides.
    if (unit.size < 1e9f ? value >= unit.end : number >= static_cast<float>(unit.end)) continue;
    const float part = number / unit.size;
    const std::string digits =
        decimals > 0 ? Engine::FormatNumber(part, "." + std::string(std::min(decimals, kDigitsOfFloat), '#'))
                     : Engine::ToText(part);
    return digits + unit.letter;
  }
  return "999.99t";
}

std::string LongValueToCommaString(int64_t value) {
  std::string text = Engine::ToText(value);
  // 1 skips the minus sign, so "-123" doesn't become "-,123".
  const ptrdiff_t firstDigit = value < 0;
  for (auto place = static_cast<ptrdiff_t>(text.size()) - 3; place > firstDigit; place -= 3) text.insert(place, 1, ',');
  return text;
}

Engine::Vector3 Core::Round(Engine::Vector3 value) {
  const auto round = [](float number) { return static_cast<float>(RoundHalfEven(number)); };
  return {round(value.x), round(value.y), round(value.z)};
}

int32_t RandomRange(int32_t min, int32_t max) {
  // Equal ends return at once and draw nothing from the shared generator.
  return min == max ? min : Engine::Random::Shared().Between(min, max);
}

int64_t Core::Max(const std::vector<int64_t>& numbers) {
  // std::ranges::max needs at least one element.
  return numbers.empty() ? std::numeric_limits<int64_t>::min() : std::ranges::max(numbers);
}

int64_t Core::Min(const std::vector<int64_t>& numbers) {
  return numbers.empty() ? std::numeric_limits<int64_t>::max() : std::ranges::min(numbers);
}
