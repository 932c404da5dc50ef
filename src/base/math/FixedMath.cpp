/*
 * Converts doubles and text to fixed-point numbers, rounds them for display, and computes roots
 * and sines with integers alone. Cos and Tan build on Sin and reach the cosine through Sqrt, so a
 * change to Sin or Sqrt also changes their results.
 */
#include "base/math/FixedMath.h"

#include <bit>
#include <optional>

#include "engine/values/Numbers.h"

namespace MavoGame {

int64_t FixedMath::Create(double value) {
  return Engine::ToInteger<int64_t>(value * OneD);
}

bool FixedMath::TryParse(std::string_view text, int64_t& result) {
  result = 0;
  const size_t point = text.find('.');
  const std::optional<int64_t> whole = Engine::ReadInt64(text.substr(0, point));
  if (!whole) return false;
  int64_t fraction = 0;
  if (point != std::string_view::npos) {
    const std::string_view digits = text.substr(point + 1);
    const std::optional<int64_t> parts = Engine::ReadInt64(digits);  // refuses a second point
    if (!parts) return false;
    int64_t partsOfOne = 1;
    for (size_t digit = 0; digit < digits.size(); ++digit) partsOfOne *= 10;
    // The number of digits sets the scale, so zeros after the point count: "1.25" adds 25 * 65536
    // / 100 = 16384, "1.05" adds 3276.
    fraction = Divide(*parts * One, partsOfOne);
  }
  // The sign is taken from the text because "-0" reads as plain 0; "-0.5" would otherwise come out
  // positive.
  const bool isNegative = text.substr(0, point).find('-') != std::string_view::npos;
  result = Create(*whole) + (isNegative ? -fraction : fraction);
  return true;
}

double FixedMath::ToFormattedDouble(int64_t a) {
  return Engine::RoundHalfAway(ToDouble(a) * 100) / 100;
}

std::string FixedMath::GetString(int64_t a) {
  return Engine::ToText(Engine::RoundHalfAway(ToDouble(a) * 10000) / 10000);
}

int64_t FixedMath::Sqrt(int64_t a) {
  if (a == 0) return 0;
  if (a < 0) return ((a >> 1) + 1) << 8;
  const auto square = static_cast<uint64_t>(a);
  // Newton's iteration converges to the root from any start that is not below it.
  uint64_t root = uint64_t{1} << ((std::bit_width(square) + 1) / 2);
  // For 4.0, which is 262144, the root falls from 1024 over 640 and 524 to 512.
  for (uint64_t next; (next = (square / root + root) >> 1) < root;) root = next;
  // The root of 16 fraction bits has 8, and the shift restores 16: 512 becomes 131072, which is
  // 2.0.
  return static_cast<int64_t>(root << 8);
}

int64_t FixedMath::Trig::Sin(int64_t theta) {
  constexpr int64_t kQuarter = TwoPi / 4;
  const int64_t turned = Normalized(theta, TwoPi);
  const int64_t quarter = turned / kQuarter;
  int64_t x = turned % kQuarter;
  if (quarter == 1 || quarter == 3) x = kQuarter - x;
  const int64_t square = (x * x) >> SHIFT_AMOUNT;
  const int64_t third = (x * x * x) >> SHIFT_AMOUNT;
  const int64_t fifth = (third * square) >> SHIFT_AMOUNT;
  const int64_t seventh = (fifth * square) >> SHIFT_AMOUNT;
  // The powers still carry 32 fraction bits, so each divisor includes One to bring them back to
  // 16.
  const int64_t sine = x - third / (6 * One) + fifth / (120 * One) - seventh / (5040 * One);
  // Four quarters fall two short of the circle, so there is a fifth one, and it is positive.
  return quarter == 2 || quarter == 3 ? -sine : sine;
}

int64_t FixedMath::Trig::Tan(int64_t theta) {
  const int64_t sine = Sin(theta);
  return Div(sine, SinToCos(sine));
}

}  // namespace MavoGame
