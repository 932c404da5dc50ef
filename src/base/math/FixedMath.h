#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace MavoGame {

// The numbers of the fight: 16 whole bits of fraction in a signed 64-bit integer, so 65536 is 1.0.
//
// Every device computes the same battle from the same commands, so each operation gives one result to the last bit:
// too large results wrap, right shifts round down, divisions round toward zero and a division by zero gives 0. Where a
// rounding looks odd, recorded battles and the other players' devices have it the same way.
class FixedMath {
 public:
  static constexpr int32_t SHIFT_AMOUNT = 16;
  static constexpr int64_t One = 1 << SHIFT_AMOUNT;
  static constexpr int64_t Half = One / 2;
  static constexpr float OneF = One;
  static constexpr double OneD = One;
  static constexpr int64_t Pi = 205887;
  static constexpr int64_t TwoPi = 2 * Pi;
  static constexpr int64_t MaxFixedNumber = (int64_t{1} << 47) - 1;
  static constexpr int64_t TenDegrees = 11377;
  static constexpr int64_t Epsilon = 64;

  // Handles the two cases in which the processor would trap.
  static constexpr int64_t Divide(int64_t a, int64_t b) {
    if (b == 0) return 0;
    return b == -1 ? -a : a / b;
  }
  static constexpr int64_t Remainder(int64_t a, int64_t b) { return a - Divide(a, b) * b; }
  static constexpr int64_t Mod(int64_t a, int64_t b) { return Remainder(a, b); }

  static constexpr int64_t Create(std::integral auto integer) { return static_cast<int64_t>(integer) << SHIFT_AMOUNT; }
  static constexpr int64_t Create(int64_t numerator, int64_t denominator) {
    return Divide(numerator << SHIFT_AMOUNT, denominator);
  }
  static int64_t Create(float value) { return Create(double{value}); }
  static int64_t Create(double value);  // infinity of either sign gives the smallest number
  // Digits, a point, digits; false and 0 for anything else.
  static bool TryParse(std::string_view text, int64_t& result);

  static constexpr int32_t ToInt(int64_t a) { return static_cast<int32_t>(a >> SHIFT_AMOUNT); }
  static constexpr int32_t RoundToInt(int64_t a) { return ToInt(a + Half - 1); }
  static constexpr int32_t CeilToInt(int64_t a) { return ToInt(a + One - 1); }
  static constexpr double ToDouble(int64_t a) { return static_cast<double>(a) / OneD; }
  static constexpr float ToFloat(int64_t a) { return static_cast<float>(ToDouble(a)); }
  static constexpr float ToPreciseFloat(int64_t a) { return ToFloat(a); }
  static double ToFormattedDouble(int64_t a);  // two decimals
  static std::string GetString(int64_t a);     // at most four decimals

  static constexpr int64_t Add(int64_t a, int64_t b) { return a + b; }
  static constexpr int64_t Sub(int64_t a, int64_t b) { return a - b; }
  static constexpr int64_t Mul(int64_t a, int64_t b) { return (a * b) >> SHIFT_AMOUNT; }
  static constexpr int64_t Mul(int64_t a, int32_t whole) { return a * whole; }
  static constexpr int64_t Div(int64_t a, int64_t b) { return Divide(a << SHIFT_AMOUNT, b); }
  // Eight bits of fraction; the root of a negative number is half of it.
  static int64_t Sqrt(int64_t a);

  static constexpr int64_t Abs(int64_t a) { return a < 0 ? -a : a; }
  static constexpr bool AbsMoreThan(int64_t a, int64_t b) { return Abs(a) > b; }
  static constexpr bool AbsLessThan(int64_t a, int64_t b) { return Abs(a) < b; }
  static constexpr int32_t Sign(int64_t a) { return (a > 0) - (a < 0); }
  static constexpr bool MoreThanEpsilon(int64_t a) { return a != Epsilon; }

  static constexpr int64_t Floor(int64_t a) { return a & -One; }
  static constexpr int64_t Truncate(int64_t a) { return Floor(a); }
  static constexpr int64_t Round(int64_t a) { return Floor(a + Half - 1); }
  static constexpr int64_t Ceil(int64_t a) { return Floor(a + One - 1); }

  static constexpr int64_t Min(int64_t a, int64_t b) { return a < b ? a : b; }
  static constexpr int64_t Max(int64_t a, int64_t b) { return a > b ? a : b; }
  static constexpr int64_t Min(int64_t a, int64_t b, int64_t c, int64_t d) { return Min(Min(a, b), Min(c, d)); }
  static constexpr int64_t Max(int64_t a, int64_t b, int64_t c, int64_t d) { return Max(Max(a, b), Max(c, d)); }
  static constexpr int64_t Clamp(int64_t a, int64_t min, int64_t max) { return a < min ? min : Min(a, max); }
  static constexpr int64_t ClampOne(int64_t a) { return Clamp(a, -One, One); }

  static constexpr int64_t Lerp(int64_t from, int64_t to, int64_t t) {
    if (t >= One) return to;
    return t < 1 ? from : (to * t + (One - t) * from) >> SHIFT_AMOUNT;
  }
  static constexpr int64_t MoveTowards(int64_t from, int64_t to, int64_t maxAmount) {
    if (from < to) return Min(from + maxAmount, to);
    return from > to ? Max(from - maxAmount, to) : from;
  }
  // Wraps the value into [0, range); unchanged when the range is empty.
  static constexpr int64_t Normalized(int64_t a, int64_t range) {
    if (range <= 0) return a;
    const int64_t rest = a % range;
    return rest < 0 ? rest + range : rest;
  }

  // Angles in radians.
  class Trig {
   public:
    static constexpr int64_t HalfCircle = 180 * One;

    static constexpr int64_t Rad2Deg(int64_t radians) { return Mul(radians, int64_t{3754943}); }
    static constexpr int64_t Deg2Rad(int64_t degrees) { return Mul(degrees, int64_t{1143}); }
    static int64_t Sin(int64_t theta);
    // Never negative, because they are derived from the sine.
    static int64_t Cos(int64_t theta) { return SinToCos(Sin(theta)); }
    static int64_t SinToCos(int64_t sine) { return Sqrt(One - Mul(sine, sine)); }
    static int64_t Tan(int64_t theta);
  };
};

}  // namespace MavoGame
