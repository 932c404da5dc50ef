/*
 * Checks arithmetic on 64-bit fixed-point numbers with 16 bits of fraction, so 65536 is one. Most
 * of the cases lie where such numbers are delicate: input out of range, division by zero, rounding
 * below zero and dropped fractions. Expected values are raw unless a function returns a plain
 * integer, a double or a text. Roots and sines are also swept over a wide range and compared with
 * exact results or with the standard library.
 */
#include "base/math/FixedMath.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using MavoGame::FixedMath;
using Trig = FixedMath::Trig;

namespace {

constexpr int64_t kLeast = std::numeric_limits<int64_t>::min();
constexpr int64_t kMost = std::numeric_limits<int64_t>::max();

TEST(FixedMath, NumbersFromOutsideEndAtTheLimits) {
  const double infinity = std::numeric_limits<double>::infinity();
  // Infinity of either sign ends at the least value, but a finite number that is too large, such
  // as 1e20f, ends at the greatest. Fractions of the raw value are cut off: -0.7 * 65536 =
  // -45875.2 gives -45875.
  EXPECT_EQ(FixedMath::Create(infinity), kLeast);
  EXPECT_EQ(FixedMath::Create(-infinity), kLeast);
  EXPECT_EQ(FixedMath::Create(static_cast<float>(infinity)), kLeast);
  EXPECT_EQ(FixedMath::Create(1e308), kLeast);  // infinite once it is scaled
  EXPECT_EQ(FixedMath::Create(1e20f), kMost);
  EXPECT_EQ(FixedMath::Create(std::nanf("")), 0);
  EXPECT_EQ(FixedMath::Create(-0.7f), -45875);
  EXPECT_EQ(FixedMath::Create(3), 196608);
  EXPECT_EQ(FixedMath::Create(1, 3), 21845);
  EXPECT_EQ(FixedMath::Create(7, 0), 0);
}

TEST(FixedMath, DivisionKnowsNoError) {
  EXPECT_EQ(FixedMath::Div(5, 0), 0);
  EXPECT_EQ(FixedMath::Div(5, -1), -(5 << 16));
  // The true quotient, 2 to the power of 63, doesn't fit into 64 bits, so the least value stays as
  // it is.
  EXPECT_EQ(FixedMath::Divide(kLeast, -1), kLeast);
  EXPECT_EQ(FixedMath::Remainder(5, 0), 5);
  EXPECT_EQ(FixedMath::Remainder(kLeast, -1), 0);
  EXPECT_EQ(FixedMath::Remainder(-7, 4), -3);
  // An int64_t factor is raw: -1 * 1 / 65536 is rounded down to -1. A plain int factor just
  // multiplies, so -3 * 2 is -6.
  EXPECT_EQ(FixedMath::Mul(-1, int64_t{1}), -1);
  EXPECT_EQ(FixedMath::Mul(-3, 2), -6);
}

TEST(FixedMath, HalvesRoundDown) {
  EXPECT_EQ(FixedMath::Round(32768), 0);
  EXPECT_EQ(FixedMath::Round(-32768), -65536);
  EXPECT_EQ(FixedMath::Round(32769), 65536);
  // Truncate goes down and not towards zero: -1.5 becomes -2.
  EXPECT_EQ(FixedMath::Truncate(-98304), -131072);
  EXPECT_EQ(FixedMath::Ceil(1), 65536);
  EXPECT_EQ(FixedMath::ToInt(-1), -1);
  EXPECT_EQ(FixedMath::RoundToInt(32768), 0);
  EXPECT_EQ(FixedMath::CeilToInt(65537), 2);
}

TEST(FixedMath, RootHasEightBitsOfFraction) {
  const struct {
    // The root of the raw number is cut to a whole number and then multiplied by 256, the root of
    // 65536: 65535 gives 255 * 256. Negative input doesn't fail.
    int64_t square, root;
  } cases[] = {{0, 0},         {1, 256},
               {2, 256},       {3, 256},
               {4, 512},       {65535, 255 * 256},
               {65536, 65536}, {kMost, 3037000499 * 256},
               {-1, 0},        {-2, 0},
               {-3, -256},     {kLeast, (kLeast / 2 + 1) << 8}};
  for (const auto& [square, root] : cases) EXPECT_EQ(FixedMath::Sqrt(square), root) << square;
  // The bound keeps root * root below 9.0e18, which still fits into int64_t. One less than a
  // square has to give the next smaller root.
  for (int64_t root = 1; root < 3000000000; root = root * 5 + 3) {
    EXPECT_EQ(FixedMath::Sqrt(root * root), root * 256);
    EXPECT_EQ(FixedMath::Sqrt(root * root - 1), (root - 1) * 256);
  }
}

TEST(FixedMath, RangesAndSteps) {
  EXPECT_EQ(FixedMath::Lerp(10, 20, 65536), 20);
  EXPECT_EQ(FixedMath::Lerp(10, 20, 0), 10);
  // The factor is raw, so 32768 is half of the way from 10 to 20.
  EXPECT_EQ(FixedMath::Lerp(10, 20, 32768), 15);
  EXPECT_EQ(FixedMath::MoveTowards(10, 0, 4), 6);
  EXPECT_EQ(FixedMath::MoveTowards(10, 12, 4), 12);
  EXPECT_EQ(FixedMath::Normalized(-1, 360), 359);
  EXPECT_EQ(FixedMath::Normalized(725, 360), 5);
  EXPECT_EQ(FixedMath::Normalized(-1, 0), -1);  // no range to move it into
  EXPECT_EQ(FixedMath::ClampOne(-70000), -65536);
  EXPECT_TRUE(FixedMath::MoreThanEpsilon(0));
  EXPECT_FALSE(FixedMath::MoreThanEpsilon(64));
}

TEST(FixedMath, SeriesSineFollowsTheCircle) {
  // Steps of 997 hit the turns at ever different places, on both sides of zero. The tolerance is
  // about 33 raw units.
  for (int64_t angle = -3 * FixedMath::TwoPi; angle < 3 * FixedMath::TwoPi; angle += 997) {
    EXPECT_NEAR(FixedMath::ToDouble(Trig::Sin(angle)), std::sin(FixedMath::ToDouble(angle)), 0.0005) << angle;
  }
  EXPECT_EQ(Trig::Cos(FixedMath::Pi), 65536);
  EXPECT_EQ(Trig::Tan(0), 0);
  EXPECT_EQ(Trig::Sin(FixedMath::TwoPi - 1), 1);  // the fifth quarter
}

TEST(FixedMath, ReadsTexts) {
  const struct {
    const char* text;
    bool isNumber;
    int64_t value;
  } cases[] = {{"1.5", true, 98304},   {"1.05", true, 65536 + 3276}, {" 2 ", true, 131072}, {"-1.5", true, -98304},
               {"-0.5", true, -32768}, {"1.2.3", false, 0},          {"1.", false, 0},      {"x", false, 0},
               {"", false, 0},         {"1.0000000000", true, 65536}};
  for (const auto& [text, isNumber, value] : cases) {
    // Starting from 7 shows that a refused text sets the result to 0.
    int64_t result = 7;
    EXPECT_EQ(FixedMath::TryParse(text, result), isNumber) << text;
    EXPECT_EQ(result, value) << text;
  }
  EXPECT_EQ(FixedMath::GetString(98304), "1.5");
  // The smallest raw step is too fine for the text and is written as 0.
  EXPECT_EQ(FixedMath::GetString(1), "0");
  EXPECT_EQ(FixedMath::ToFormattedDouble(FixedMath::Create(1.125)), 1.13);
}

}  // namespace
