#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>

#include "base/math/FixedMath.h"

// The number of the card battle: 16 bits of fraction in a signed 64-bit integer. All that decides a battle is one of
// these or an integer, so a battle gives the same result on every device, shown, skipped or replayed.
//
// Nothing fails: too large results wrap, multiplication rounds down, division rounds toward zero and gives 0 for a
// divisor of 0. Every single step rounds, so formulas stand as the rules have them and are never simplified.
class fp {
 public:
  static constexpr int32_t FRACTIONAL_PLACES = 16;
  static constexpr int64_t ONE = int64_t{1} << FRACTIONAL_PLACES;

  int64_t m_rawValue = 0;  // the number times 65536

  constexpr fp() = default;
  explicit constexpr fp(std::integral auto number) : m_rawValue(static_cast<int64_t>(number) << FRACTIONAL_PLACES) {}
  // Truncates toward zero. NaN gives 0, out-of-range numbers saturate, and plus infinity gives MinValue.
  explicit fp(float number);
  explicit fp(double) = delete;  // the rules know single precision only

  static constexpr fp FromRaw(int64_t raw) {
    fp number;
    number.m_rawValue = raw;
    return number;
  }

  constexpr int64_t RawLong() const { return m_rawValue; }
  constexpr int64_t AsLong() const { return m_rawValue / ONE; }  // toward zero
  constexpr int32_t AsInt() const { return static_cast<int32_t>(AsLong()); }
  constexpr float AsFloat() const { return static_cast<float>(m_rawValue) / ONE; }
  constexpr double AsDouble() const { return static_cast<double>(m_rawValue) / ONE; }
  constexpr fp AsMultiplier() const;                                 // a percentage as a factor
  constexpr fp AsPercent() const;                                    // and back
  std::string ToString() const { return std::to_string(AsLong()); }  // the whole part only

  constexpr fp operator-() const { return FromRaw(-m_rawValue); }
  constexpr fp& operator+=(fp other) { return *this = *this + other; }
  constexpr fp& operator-=(fp other) { return *this = *this - other; }
  constexpr fp& operator*=(fp other) { return *this = *this * other; }
  constexpr fp& operator/=(fp other) { return *this = *this / other; }
  friend constexpr fp operator+(fp a, fp b) { return FromRaw(a.m_rawValue + b.m_rawValue); }
  friend constexpr fp operator-(fp a, fp b) { return FromRaw(a.m_rawValue - b.m_rawValue); }
  friend constexpr fp operator*(fp a, fp b) { return FromRaw(MavoGame::FixedMath::Mul(a.m_rawValue, b.m_rawValue)); }
  friend constexpr fp operator/(fp a, fp b) { return FromRaw(MavoGame::FixedMath::Div(a.m_rawValue, b.m_rawValue)); }
  friend constexpr fp operator%(fp a, fp b) {
    return FromRaw(MavoGame::FixedMath::Remainder(a.m_rawValue, b.m_rawValue));
  }
  constexpr auto operator<=>(const fp&) const = default;

  static const fp MinValue, MaxValue;
  static const fp _0, _1, _2, _3, _4, _5, _6, _7, _8, _9, _10, _99, _100, _200, _10000;
  static const fp _0_01, _0_02, _0_03, _0_04, _0_05, _0_10, _0_20, _0_25, _0_33, _0_50, _0_75, _0_95, _1_10;
  static const fp zero, one, two, three, half, minus_one;
  static const fp pi, two_pi, half_pi, one_div_pi2;
};

inline constexpr fp fp::MinValue = FromRaw(INT64_MIN), fp::MaxValue = FromRaw(INT64_MAX);
inline constexpr fp fp::_0{0}, fp::_1{1}, fp::_2{2}, fp::_3{3}, fp::_4{4}, fp::_5{5}, fp::_6{6}, fp::_7{7}, fp::_8{8},
    fp::_9{9}, fp::_10{10}, fp::_99{99}, fp::_100{100}, fp::_200{200}, fp::_10000{10000};
// Made from one another: what each loses is part of its value, so _0_01 × _100 is a little less than 1.
inline constexpr fp fp::_0_01 = _1 / _100, fp::_0_02 = _2 * _0_01, fp::_0_03 = _3 * _0_01, fp::_0_04 = _4 * _0_01,
                    fp::_0_05 = _5 * _0_01, fp::_0_10 = _1 / _10, fp::_0_20 = _1 / _5, fp::_0_25 = _1 / _4,
                    fp::_0_33 = _1 / _3, fp::_0_50 = _1 / _2, fp::_0_75 = _0_25 * _3, fp::_0_95 = _1 - _0_05,
                    fp::_1_10 = _0_10 + _1;
inline constexpr fp fp::zero = _0, fp::one = _1, fp::two = _2, fp::three = _3, fp::half = one / two, fp::minus_one{-1};
inline constexpr fp fp::pi = FromRaw(205887), fp::two_pi = _2 * pi, fp::half_pi = pi / _2,
                    fp::one_div_pi2 = one / two_pi;

constexpr fp fp::AsMultiplier() const {
  return *this / _100;
}
constexpr fp fp::AsPercent() const {
  return *this * _100;
}

namespace fixmath {

constexpr fp Min(fp a, fp b) {
  return a < b ? a : b;
}
constexpr fp Max(fp a, fp b) {
  return a > b ? a : b;
}
fp Max(std::span<const fp> numbers);  // an empty span gives 0
constexpr fp Abs(fp value) {
  return value < fp::_0 ? -value : value;
}
// The lower bound wins when the two contradict each other.
constexpr fp Clamp(fp number, fp min, fp max) {
  return number < min ? min : Min(number, max);
}
constexpr int32_t Sign(fp value) {
  return value >= fp::_0 ? 1 : -1;
}
// As *, but a result that wraps there stays at the edge of what an int32_t holds. For amounts of HP and damage, which
// come near that: the strongest blow must not come out as a negative one.
constexpr fp Times(fp a, fp b) {
  int64_t raw = 0;
  if (!__builtin_mul_overflow(a.m_rawValue, b.m_rawValue, &raw)) return fp::FromRaw(raw >> fp::FRACTIONAL_PLACES);
  return fp((a < fp::_0) == (b < fp::_0) ? INT32_MAX : INT32_MIN);
}
// The product from left to right.
constexpr fp Times(fp first, fp second, auto... further) {
  return Times(Times(first, second), further...);
}
// Rounds toward zero, for negative numbers too.
constexpr fp Floor(fp number) {
  return fp(number.AsLong());
}
constexpr fp Ceil(fp value) {
  return value.m_rawValue % fp::ONE == 0 ? value : Floor(value) + fp::one;
}
// With 8 bits of fraction; a negative number gives 0.
fp Sqrt(fp x);

// Of an angle in radians, from a written-out table.
fp Sin(fp angle);
fp Cos(fp angle);

}  // namespace fixmath
