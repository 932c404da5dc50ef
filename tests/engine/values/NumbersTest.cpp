#include "engine/values/Numbers.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>

#include "engine/values/Vectors.h"

namespace Engine {
namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNan = std::numeric_limits<double>::quiet_NaN();

TEST(Numbers, FloatToIntegerNeverLeavesTheRange) {
  EXPECT_EQ(ToInteger(-2.9), -2);
  EXPECT_EQ(ToInteger(3e9), INT32_MAX);
  EXPECT_EQ(ToInteger(-3e9), INT32_MIN);
  EXPECT_EQ(ToInteger(kNan), 0);
  EXPECT_EQ(ToInteger(kInfinity), INT32_MIN);
  EXPECT_EQ(ToInteger(kInfinity, 0), 0);
  EXPECT_EQ(ToInteger(-kInfinity), INT32_MIN);
  EXPECT_EQ(ToInteger<int64_t>(9.3e18), INT64_MAX);
  EXPECT_EQ(ToInteger<int64_t>(kInfinity), INT64_MIN);
  EXPECT_EQ(ToInteger<uint8_t>(255.9), 255);
}

TEST(Numbers, Rounding) {
  const struct {
    double value, halfEven, halfAway;
  } cases[] = {
      {0.5, 0, 1},    {1.5, 2, 2},    {2.5, 2, 3},    {-0.5, 0, -1},
      {-2.5, -2, -3}, {2.4999, 2, 2}, {-1.6, -2, -2}, {4503599627370497.5, 4503599627370498, 4503599627370498}};
  for (const auto& each : cases) {
    EXPECT_EQ(RoundHalfEven(each.value), each.halfEven) << each.value;
    EXPECT_EQ(RoundHalfAway(each.value), each.halfAway) << each.value;
  }
}

TEST(Numbers, DefaultText) {
  const struct {
    double value;
    const char* text;
  } cases[] = {{0, "0"},
               {-0.0, "0"},
               {0.1, "0.1"},
               {-12.5, "-12.5"},
               {100, "100"},
               {123456789012345, "123456789012345"},
               {1e14, "100000000000000"},
               {1e15, "1E+15"},
               {1.5e-5, "1.5E-05"},
               {0.00015, "0.00015"},
               {-1.25e-300, "-1.25E-300"},
               {0.30000000000000004, "0.30000000000000004"},
               {kNan, "NaN"},
               {kInfinity, "Infinity"},
               {-kInfinity, "-Infinity"}};
  for (const auto& each : cases) EXPECT_EQ(ToText(each.value), each.text);
  EXPECT_EQ(ToText(0.1f), "0.1");
  EXPECT_EQ(ToText(16777216.0f), "16777216");
  EXPECT_EQ(ToText(3.4028235e38f), "3.4028235E+38");
  EXPECT_EQ(ToText(INT64_MIN), "-9223372036854775808");
  EXPECT_EQ(ToText(true), "True");
}

TEST(Numbers, EveryFloatReadsBackTheSame) {
  Random random(7);
  for (int i = 0; i < 20000; ++i) {
    const auto bits = static_cast<uint32_t>(random.Between(INT32_MIN, INT32_MAX));
    const float value = std::bit_cast<float>(bits);
    if (std::isnan(value)) continue;
    ASSERT_EQ(ReadFloat(ToText(value)), value) << ToText(value);
    const double wide = value * 1.1;
    ASSERT_EQ(ReadDouble(ToText(wide)), wide) << ToText(wide);
  }
}

TEST(Numbers, ReadersTakeTheWholeTextOrNothing) {
  EXPECT_EQ(ReadInt32(" \t+42\r\n"), 42);
  EXPECT_EQ(ReadInt32("-2147483648"), INT32_MIN);
  EXPECT_EQ(ReadInt64("9007199254740993"), 9007199254740993);
  for (const char* text : {"", " ", "+", "-", "+-1", "1 2", "12a", "1.0", "2147483648", "0x10"}) {
    EXPECT_EQ(ReadInt32(text), std::nullopt) << text;
  }
  EXPECT_EQ(ReadDouble(" -1.5e3 "), -1500);
  EXPECT_EQ(ReadDouble(".5"), 0.5);
  EXPECT_EQ(ReadDouble("1e-400"), 0);
  EXPECT_EQ(ReadFloat("1e-50"), 0);
  EXPECT_EQ(ReadDouble("-Infinity"), -kInfinity);
  EXPECT_TRUE(std::isnan(ReadDouble("NaN").value()));
  for (const char* text : {"", "1,5", "1e400", "inf", "nan(1)", "0x1p3", "1.5f", "+-1", "--1", "-"}) {
    EXPECT_EQ(ReadDouble(text), std::nullopt) << text;
  }
  EXPECT_EQ(ReadFloat("1e39"), std::nullopt);
  EXPECT_EQ(ReadBool(" TRUE "), true);
  EXPECT_EQ(ReadBool("False"), false);
  EXPECT_EQ(ReadBool("1"), std::nullopt);
}

TEST(Numbers, RandomStaysInItsBounds) {
  Random random(1), twin(1);
  bool sawFirst = false, sawLast = false;
  for (int i = 0; i < 1000; ++i) {
    const int32_t below = random.Below(-2, 2);
    EXPECT_EQ(below, twin.Below(-2, 2));
    EXPECT_TRUE(below >= -2 && below < 2);
    const int32_t between = random.Between(5, 7);
    EXPECT_TRUE(between >= 5 && between <= 7);
    sawFirst |= between == 5;
    sawLast |= between == 7;
    const float part = random.Between(0.5f, 0.75f);
    EXPECT_TRUE(part >= 0.5f && part <= 0.75f);
    EXPECT_LE(random.InUnitCircle().Length(), 1);
    twin = random;
  }
  EXPECT_TRUE(sawFirst && sawLast);
  EXPECT_EQ(random.Below(3, 3), 3);
}

}  // namespace
}  // namespace Engine
