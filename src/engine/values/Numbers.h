#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

struct Vector2;

// Float to integer, the one way everywhere: toward zero, out-of-range values saturate, NaN gives 0.
// Plus infinity gives the smallest number, as the servers and stored battles have it; one caller wants 0.
template <class Integer = int32_t>
Integer ToInteger(double value, Integer forInfinity = std::numeric_limits<Integer>::min()) {
  using Limits = std::numeric_limits<Integer>;
  if (value != value) return 0;
  if (value > std::numeric_limits<double>::max()) return forInfinity;
  if (value <= static_cast<double>(Limits::min())) return Limits::min();
  // The largest int64 is not exact as a double; it rounds up to 2^63.
  if (value >= static_cast<double>(Limits::max())) return Limits::max();
  return static_cast<Integer>(value);
}

double RoundHalfEven(double value);
double RoundHalfAway(double value);

// The shortest text that reads back the same: 0.1, 1E+15, 1.5E-05, NaN, Infinity, -Infinity; both zeros are 0.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(int64_t value);
inline std::string ToText(int32_t value) {
  return ToText(int64_t{value});
}
inline std::string ToText(bool value) {
  return value ? "True" : "False";
}

// White space around and a sign are allowed, the whole text must be used, overflow is refused.
std::optional<int32_t> ReadInt32(std::string_view text);
std::optional<int64_t> ReadInt64(std::string_view text);
std::optional<float> ReadFloat(std::string_view text);
std::optional<double> ReadDouble(std::string_view text);
std::optional<bool> ReadBool(std::string_view text);

// Random numbers for purely cosmetic things; simulations have their own generators.
class Random {
 public:
  explicit Random(uint64_t seed = 0) : m_state(seed) {}
  // Starts the sequence that belongs to this number: the same seed gives the same numbers.
  void Seed(uint64_t seed) { m_state = seed; }
  int32_t Below(int32_t from, int32_t end);     // `end` is exclusive, unless the range is empty
  int32_t Between(int32_t from, int32_t last);  // `last` is inclusive
  float Between(float from, float to);
  // A random point within a distance of 1 from (0, 0).
  Vector2 InUnitCircle();

  // A generator for callers that need no sequence of their own; one per thread.
  static Random& Shared();

 private:
  uint64_t Next();
  uint64_t m_state;
};

}  // namespace Engine
