/*
 * Pins down the arithmetic of a number kept as a 64-bit integer with 16 bits of fraction, so that
 * 1 is raw 65536. The tests compare raw values, because a difference in the last bit already
 * counts as a different result. They cover the constants, the rounding of each operation, wrapping
 * at the limits, the way in from floats, and the functions built on top.
 */
#include "cardbattle/sim/core/FixedPoint.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

TEST(FixedPoint, NamedValuesAreExact) {
  // Some constants are built from others rather than from their decimals. _0_03 is 3 * 655 = 1965,
  // though 0.03 would give 1966; _0_95 is 65536 - 3275; _0_33 is a third, not 0.33. Recomputing
  // them from decimals would change results.
  struct {
    fp value;
    int64_t raw;
  } const cases[] = {
      {fp::MinValue, INT64_MIN}, {fp::MaxValue, INT64_MAX}, {fp::_0, 0},          {fp::_1, 65536},
      {fp::_10, 655360},         {fp::_99, 6488064},        {fp::_100, 6553600},  {fp::_200, 13107200},
      {fp::_10000, 655360000},   {fp::_0_01, 655},          {fp::_0_02, 1310},    {fp::_0_03, 1965},
      {fp::_0_04, 2620},         {fp::_0_05, 3275},         {fp::_0_10, 6553},    {fp::_0_20, 13107},
      {fp::_0_25, 16384},        {fp::_0_33, 21845},        {fp::_0_50, 32768},   {fp::_0_75, 49152},
      {fp::_0_95, 62261},        {fp::_1_10, 72089},        {fp::three, 196608},  {fp::half, 32768},
      {fp::minus_one, -65536},   {fp::pi, 205887},          {fp::two_pi, 411774}, {fp::half_pi, 102943},
      {fp::one_div_pi2, 10430},
  };
  for (const auto& [value, raw] : cases) EXPECT_EQ(value.m_rawValue, raw);
}

TEST(FixedPoint, EachStepRoundsItsOwnWay) {
  const fp tiny = fp::FromRaw(1);
  EXPECT_EQ((fp(3) / fp(2)).m_rawValue, 98304);
  EXPECT_EQ((fp(1) / fp(3)).m_rawValue, 21845);
  EXPECT_EQ((fp(-1) / fp(3)).m_rawValue, -21845) << "division goes toward zero";
  EXPECT_EQ((-tiny * tiny).m_rawValue, -1) << "multiplication goes down";
  EXPECT_EQ((tiny * tiny).m_rawValue, 0);
  // The loss in 0.01, 655 for 655.36, grows with the factor: 65500 is not quite 1.
  EXPECT_EQ((fp::_0_01 * fp::_100).m_rawValue, 65500);
  // A zero divisor gives quotient 0 and leaves the dividend as remainder, with no exception.
  EXPECT_EQ(fp(7) / fp::zero, fp::zero);
  EXPECT_EQ(fp(7) % fp::zero, fp(7));
  EXPECT_EQ(fp(-7) % fp(4), fp(-3));
  EXPECT_EQ(fp::FromRaw(-98304).AsInt(), -1);
  EXPECT_EQ(fp::FromRaw(196607).AsInt(), 2);
  EXPECT_EQ(fp::FromRaw(-32768).ToString(), "0");
  // Divided by 100 in one go: 2621.44 is cut to 2621, while 4 * _0_01 would be 2620.
  EXPECT_EQ(fp(4).AsMultiplier().m_rawValue, 2621);
  EXPECT_EQ(fp::_0_25.AsPercent(), fp(25));
}

TEST(FixedPoint, OverflowWrapsAndNeverTraps) {
  // The raw factors are 2^32 and 2^31; their product 2^63 wraps to negative before it is shifted
  // back.
  EXPECT_LT(fp(65536) * fp(32768), fp::zero);
  EXPECT_EQ(fp::MinValue / fp::FromRaw(-1), fp::zero) << "the shift leaves nothing of it";
  EXPECT_EQ(fp::MinValue % fp::FromRaw(-1), fp::zero);
  // Shifted up, the dividend is INT64_MIN, and dividing that by -1 overflows a plain 64-bit
  // division.
  EXPECT_EQ(fp::FromRaw(INT64_MIN >> 16) / fp::FromRaw(-1), fp::MinValue);
  EXPECT_EQ(-fp::MinValue, fp::MinValue);
  EXPECT_EQ(fp::MaxValue + fp::FromRaw(1), fp::MinValue);
}

TEST(FixedPoint, FloatsAreCutTowardZero) {
  using Limits = std::numeric_limits<float>;
  // 1e30 is still finite when scaled by 65536 and is held at the limit. 3e38 becomes infinite as a
  // float on the way and so ends like infinity, at INT64_MIN.
  struct {
    float number;
    int64_t raw;
  } const cases[] = {{0.1f, 6553},       {-0.1f, -6553},           {0.3f, 19660},
                     {1e30f, INT64_MAX}, {-1e30f, INT64_MIN},      {Limits::infinity(), INT64_MIN},
                     {3e38f, INT64_MIN}, {Limits::quiet_NaN(), 0}, {-Limits::infinity(), INT64_MIN}};
  for (const auto& [number, raw] : cases) EXPECT_EQ(fp(number).m_rawValue, raw) << number;
  EXPECT_EQ(fp::FromRaw(6553).AsFloat(), 6553 / 65536.0f);
}

TEST(FixedPoint, Functions) {
  EXPECT_EQ(fixmath::Sign(fp::zero), 1);
  // With the bounds reversed, the lower one wins.
  EXPECT_EQ(fixmath::Clamp(fp(5), fp(10), fp(0)), fp(10));
  // Cut toward zero: -1.5 gives -1. Ceil goes one up from there if there is a fraction, so the
  // same -1.5 gives 0.
  EXPECT_EQ(fixmath::Floor(fp::FromRaw(-98304)), fp(-1));
  EXPECT_EQ(fixmath::Ceil(fp::FromRaw(147456)), fp(3));
  EXPECT_EQ(fixmath::Ceil(fp::FromRaw(-98304)), fp(0));
  EXPECT_EQ(fixmath::Ceil(fp(10000)), fp(10000));
  const fp numbers[] = {fp(-3), fp(-1), fp(-2)};
  EXPECT_EQ(fixmath::Max(numbers), fp(-1));
  EXPECT_EQ(fixmath::Max(std::span<const fp>()), fp::zero);
}

TEST(FixedPoint, Roots) {
  // Results come in steps of 256: the integer root of raw 131072 is 362, and 362 * 256 = 92672,
  // where the exact root would be 92681. A negative number gives 0.
  struct {
    int64_t square, root;
  } const cases[] = {{0, 0}, {1, 256}, {4 << 16, 2 << 16}, {2 << 16, 92672}, {3 << 16, 113408}, {100 << 16, 10 << 16},
                     {-5, 0}};
  for (const auto& [square, root] : cases) EXPECT_EQ(fixmath::Sqrt(fp::FromRaw(square)).m_rawValue, root) << square;
}

TEST(FixedPoint, SineAndCosineComeFromTheTable) {
  // The table advances by about 6 raw units. The cut half_pi lands one step short of the quarter
  // turn, hence 65535 and 6.
  struct {
    fp angle;
    int64_t sine, cosine;
  } const cases[] = {
      {fp::zero, 0, 65536},      {fp::FromRaw(1), 0, 65536}, {fp::half_pi, 65535, 6}, {fp::pi, 12, -65536},
      {fp::_0_50, 31417, 57513}, {fp(1), 55144, 35410},      {fp::two_pi, 0, 65536},
  };
  for (const auto& [angle, sine, cosine] : cases) {
    EXPECT_EQ(fixmath::Sin(angle).m_rawValue, sine) << angle.m_rawValue;
    EXPECT_EQ(fixmath::Cos(angle).m_rawValue, cosine) << angle.m_rawValue;
  }
  EXPECT_EQ(fixmath::Sin(-fp::half_pi).m_rawValue, -65536);
  EXPECT_EQ(fixmath::Sin(fp::FromRaw(-1)).m_rawValue, -6);
  // Covers more than a full turn, about 7.6 radians, in both directions.
  for (int64_t raw = -500000; raw < 500000; raw += 997) {
    const double angle = fp::FromRaw(raw).AsDouble();
    EXPECT_NEAR(fixmath::Sin(fp::FromRaw(raw)).AsDouble(), std::sin(angle), 5e-4) << angle;
  }
}
