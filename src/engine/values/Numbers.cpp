/*
 * Rounds numbers, writes and reads them as text independently of the device's locale, and draws
 * random ones. Writing takes the shortest digits that read back as the same value and lays them
 * out itself. Reading trims the text, must use up all the rest and otherwise gives nothing. The
 * random draws all build on Random::Next, which advances the state, so their order decides the
 * values.
 */
#include "engine/values/Numbers.h"

#include <locale.h>

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <type_traits>

#include "engine/values/Text.h"
#include "engine/values/Vectors.h"

namespace Engine {

double RoundHalfEven(double value) {
  const double rounded = std::round(value);
  // std::round takes halves away from zero; the even neighbour then lies one step back.
  const bool isHalf = std::abs(value - std::trunc(value)) == 0.5;
  // Halving moves the tie off the half: 2.5 gives 2 * round(1.25) = 2, and 3.5 gives 2 *
  // round(1.75) = 4.
  return isHalf ? 2 * std::round(value / 2) : rounded;
}

double RoundHalfAway(double value) {
  return std::round(value);
}

namespace {

// Positions of the decimal point from 0.0001 to 15 digits are written out, all others with an exponent.
constexpr int kLeastExponent = -5;
constexpr int kMostExponent = 15;

template <class Float>
std::string FloatToText(Float value) {
  if (value != value) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  // Negative zero also loses its sign here.
  if (value == 0) return "0";

  char buffer[32];
  const char* end = std::to_chars(buffer, buffer + sizeof buffer, std::abs(value), std::chars_format::scientific).ptr;
  const std::string_view written(buffer, end - buffer);
  const size_t mark = written.find('e');
  const int exponent = std::atoi(std::string(written.substr(mark + 1)).c_str());
  std::string digits(1, written[0]);
  // Without a fraction, as in "1e+20", the mark is at 1. "1.25e+02" gives the digits "125" and the
  // exponent 2.
  if (mark > 2) digits += written.substr(2, mark - 2);

  std::string text = value < 0 ? "-" : "";
  // 0.0001 has exponent -4 and is written out; 0.00001 becomes "1E-05", and 1e15 becomes "1E+15".
  if (exponent <= kLeastExponent || exponent >= kMostExponent) {
    text += digits[0];
    if (digits.size() > 1) text.append(".").append(digits, 1);
    const std::string size = std::to_string(std::abs(exponent));
    return text + (exponent < 0 ? "E-" : "E+") + (size.size() < 2 ? "0" : "") + size;
  }
  // 0.00123 has exponent -3 and digits "123": two zeros go between the point and the digits.
  if (exponent < 0) return text + "0." + std::string(-exponent - 1, '0') + digits;
  const size_t whole = exponent + 1;
  // 1200 has digits "12" and four whole places, so two zeros are added. 12.5 has two whole places
  // and is split after "12".
  if (digits.size() <= whole) return text + digits + std::string(whole - digits.size(), '0');
  return text + digits.substr(0, whole) + "." + digits.substr(whole);
}

// The number without white space and plus sign; empty when there is none.
std::string_view NumberIn(std::string_view text) {
  text = Trim(text);
  if (!text.starts_with('+')) return text;
  text.remove_prefix(1);
  // "+-5" would otherwise pass as -5. The empty text is refused by both readers.
  return text.starts_with('-') ? std::string_view() : text;
}

template <class Integer>
std::optional<Integer> ReadInteger(std::string_view text) {
  text = NumberIn(text);
  Integer value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Refuses an overflow, an empty text and leftovers, as in "12a" or "1.5".
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

// For what std::from_chars doesn't read: numbers out of range, and every fraction where the device's C++ library lacks
// that function. Underflow gives 0, overflow is refused.
template <class Float>
std::optional<Float> ReadByCLibrary(const std::string& text) {
  // A locale of its own keeps the decimal point a point whatever the process has set. It is
  // created once and kept.
  static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
  if (text.find_first_of("xX") != text.npos) return std::nullopt;  // the C library also reads hexadecimal numbers
  char* end = nullptr;
  Float value = 0;
  // Reading a float directly avoids rounding twice, first to double and then to float.
  if constexpr (std::is_same_v<Float, float>) {
    value = strtof_l(text.c_str(), &end, plain);
  } else {
    value = strtod_l(text.c_str(), &end, plain);
  }
  if (end != text.c_str() + text.size() || std::isinf(value)) return std::nullopt;
  return value;
}

template <class Float>
std::optional<Float> ReadFraction(std::string_view text) {
  text = NumberIn(text);
  const bool isNegative = text.starts_with('-');
  // isNegative counts as 0 or 1, so this skips just the minus.
  const std::string_view size = text.substr(isNegative);
  using Limits = std::numeric_limits<Float>;
  if (size == "Infinity") return isNegative ? -Limits::infinity() : Limits::infinity();
  if (size == "NaN") return Limits::quiet_NaN();
  // The library would read "inf" and "nan(1)" too.
  if (size.empty() || (size[0] != '.' && (size[0] < '0' || size[0] > '9'))) return std::nullopt;

  if constexpr (requires(Float value) { std::from_chars(text.data(), text.data(), value); }) {
    Float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (end != text.data() + text.size()) return std::nullopt;
    // A number out of range is still read to its end, so it passes the check above and goes on to
    // the C library: "1e-400" gives 0, "1e400" nothing.
    if (error == std::errc()) return value;
  }
  return ReadByCLibrary<Float>(std::string(text));
}

}  // namespace

// Float has its own overload because the shortest digits depend on the type: 0.1f is "0.1" here
// but "0.10000000149011612" as a double.
std::string ToText(float value) {
  return FloatToText(value);
}
std::string ToText(double value) {
  return FloatToText(value);
}
std::string ToText(int64_t value) {
  return std::to_string(value);
}

std::optional<int32_t> ReadInt32(std::string_view text) {
  return ReadInteger<int32_t>(text);
}
std::optional<int64_t> ReadInt64(std::string_view text) {
  return ReadInteger<int64_t>(text);
}
std::optional<float> ReadFloat(std::string_view text) {
  return ReadFraction<float>(text);
}
std::optional<double> ReadDouble(std::string_view text) {
  return ReadFraction<double>(text);
}

std::optional<bool> ReadBool(std::string_view text) {
  text = Trim(text);
  if (EqualsIgnoringCase(text, "true")) return true;
  if (EqualsIgnoringCase(text, "false")) return false;
  return std::nullopt;
}

uint64_t Random::Next() {
  // SplitMix: every state is a good one, 0 too.
  uint64_t mixed = m_state += 0x9E3779B97F4A7C15u;
  mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9u;
  mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
  return mixed ^ (mixed >> 31);
}

int32_t Random::Below(int32_t from, int32_t end) {
  // An empty range gives from and draws nothing. Otherwise end is above from, so end - 1 can't
  // overflow.
  return end <= from ? from : Between(from, end - 1);
}

int32_t Random::Between(int32_t from, int32_t last) {
  if (last < from) std::swap(from, last);
  // Counted in 64 bits, since the full int32_t range has 2^32 values.
  const uint64_t count = static_cast<uint64_t>(int64_t{last} - from + 1);
  // Scales the upper 32 bits to 0 up to count - 1. For 1 to 6, a draw of 0x80000000 gives 3 and so
  // the result 4.
  return static_cast<int32_t>(from + static_cast<int64_t>(((Next() >> 32) * count) >> 32));
}

float Random::Between(float from, float to) {
  // 24 bits are as many as a float holds exactly.
  const float part = static_cast<float>(Next() >> 40) / 0xFFFFFF;  // 0 to 1, both inclusive
  return from * (1 - part) + to * part;
}

Vector2 Random::InUnitCircle() {
  while (true) {
    // Points of the square outside the circle are drawn again, which keeps the rest evenly spread.
    // The number of draws therefore varies.
    const Vector2 point{Between(-1.0f, 1.0f), Between(-1.0f, 1.0f)};
    if (point.SquaredLength() <= 1) return point;
  }
}

Random& Random::Shared() {
  // Each thread has its own generator, so no lock is needed as long as the reference stays in its
  // thread.
  static thread_local Random random(static_cast<uint64_t>(std::time(nullptr)));
  return random;
}

}  // namespace Engine
