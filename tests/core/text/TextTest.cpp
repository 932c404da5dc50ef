/*
 * Pins down the exact strings and numbers that the text helpers answer: durations and moments,
 * amounts, bracketed parameters, patterns. The tests call free functions without a fixture. Just
 * the pattern test watches the log, because there a search that is given up shows as a log line
 * and not as an exception.
 */
#include <gmock/gmock.h>

#include "core/text/Amounts.h"
#include "core/text/Parameters.h"
#include "core/text/Patterns.h"
#include "core/text/Times.h"
#include "engine/values/Error.h"
#include "support/LogCapture.h"

using testing::ElementsAre;
using testing::IsEmpty;

// 90061 seconds are 86400 + 3600 + 60 + 1, so one number shows how a format treats a full day:
// folded into 25 hours, or split off as 1d. SecToDHMS leaves out hours of zero, even after a day.
TEST(TimesTest, DurationsReadAsTheWindowsShowThem) {
  EXPECT_EQ(SecToHMS(90061), "25:01:01");
  EXPECT_EQ(SecToHMS(360000), "100:00:00");
  EXPECT_EQ(SecToHMS(-5), "00:00:00");
  EXPECT_EQ(SecToHM(90061), "25:01");
  EXPECT_EQ(SecToDHMS(90061), "1d 01:01:01");
  EXPECT_EQ(SecToDHMS(86400), "1d 00:00");
  EXPECT_EQ(SecToDHMS(59), "00:59");
  EXPECT_EQ(SecToString(3661), "1h1m1s");
  EXPECT_EQ(SecToString(86400), "1d");
  EXPECT_EQ(SecToString(0), "0s");
}

TEST(TimesTest, MomentsAreShownAsUtc) {
  constexpr int64_t kAfternoon = 1'714'979'289;  // 6 May 2024, 07:08:09
  EXPECT_EQ(SecToYMDHMS(0), "01/01/1970 00:00:00");
  EXPECT_EQ(GetFormatTime(0), "1970-01-01 12:00 AM");
  EXPECT_EQ(SecToYMDHMS(kAfternoon), "05/06/2024 07:08:09");
  EXPECT_EQ(SecTo24HM(kAfternoon), "07:08");
  EXPECT_EQ(GetHourTime(kAfternoon), "07:08");
  EXPECT_EQ(SecTo24HMS(kAfternoon), "07:08:09");
  EXPECT_EQ(GetMonthDayTime(kAfternoon), "05-06 07:08:09");
  EXPECT_EQ(GetYearMonthDayTime(kAfternoon), "2024.05.06 07:08:09");
  EXPECT_EQ(GetMonthDayTimeTelve(kAfternoon + 43200), "May 06,07:08 PM");
  EXPECT_EQ(GetTimeString(kAfternoon + 43200), "May 06,19:08 PM");
  EXPECT_THROW(SecTo24HM(INT64_MAX), Engine::RangeError);
}

TEST(AmountsTest, LargeNumbersAreShort) {
  // The unit is chosen before rounding, so 999,999 stays in thousands and reads 1000k. With 0
  // decimals nothing is cut: 1.234567m. Beyond the last unit the text stops at 999.99t.
  const std::tuple<int64_t, int32_t, const char*> cases[] = {
      {999, 2, "999"},
      {-5000, 2, "-5000"},
      {1000, 2, "1k"},
      {1500, 2, "1.5k"},
      {999'999, 2, "1000k"},
      {1'234'567, 2, "1.23m"},
      {1'234'567, 0, "1.234567m"},
      {2'500'000'000, 1, "2.5b"},
      {7'000'000'000'000, 2, "7t"},
      {2'000'000'000'000'000, 2, "999.99t"},
  };
  for (const auto& [value, decimals, text] : cases) EXPECT_EQ(LongValueToString(value, decimals), text);

  EXPECT_EQ(LongValueToCommaString(0), "0");
  EXPECT_EQ(LongValueToCommaString(123), "123");
  EXPECT_EQ(LongValueToCommaString(-123'456), "-123,456");
  EXPECT_EQ(LongValueToCommaString(-1'234'567), "-1,234,567");
  // The lowest value has no positive counterpart in 64 bits, so negating it first would overflow.
  EXPECT_EQ(LongValueToCommaString(INT64_MIN), "-9,223,372,036,854,775,808");
}

TEST(AmountsTest, SmallHelpers) {
  EXPECT_EQ(Core::Round({2.5f, 3.5f, -2.5f}), Engine::Vector3(2, 4, -2));
  EXPECT_EQ(Core::Max({3, 9, -1}), 9);
  EXPECT_EQ(Core::Max({}), INT64_MIN);
  EXPECT_EQ(Core::Min({}), INT64_MAX);
  EXPECT_EQ(RandomRange(4, 4), 4);
  int seen = 0;
  for (int draw = 0; draw < 200; ++draw) seen |= 1 << RandomRange(1, 3);
  // Bits 1 to 3 are set and bit 0 isn't: both ends of the range can be drawn.
  EXPECT_EQ(seen, 0b1110);
}

TEST(ParametersTest, NamesCarryThem) {
  EXPECT_EQ(AddParam(7), "[7]");
  EXPECT_EQ(AddParam(nullptr), "");
  EXPECT_EQ(AddParamList({1, nullptr, "x"}), "[1][x]");
  EXPECT_THAT(GetParamList("[12][34]"), ElementsAre("12", "34"));
  EXPECT_THAT(GetParamList("item[7]"), ElementsAre("7"));
  EXPECT_THAT(GetParamList("[12][34]ok"), ElementsAre("12", "34", "34", "34"));
  // One comes from the brackets, one from the é behind them and two from the emoji: text behind a
  // parameter repeats it once per UTF-16 unit.
  EXPECT_THAT(GetParamList("[é]é😀"), ElementsAre("é", "é", "é", "é"));
  EXPECT_THAT(GetParamList("plain["), IsEmpty());
  EXPECT_EQ(GetIapInstantIdByItemName("gems[5000000000][x]"), 5'000'000'000);
  EXPECT_EQ(GetIapProjectIdByItemName("gems[5000000000][x]"), 0);
  EXPECT_EQ(GetIapProjectIdByItemName("gems[5]"), 0);
}

TEST(PatternsTest, PatternsOfScripts) {
  LogCapture log;
  EXPECT_TRUE(RegexIsMatch("mail a@b.cd now", R"(\w+@\w+\.\w{2})"));
  EXPECT_TRUE(RegexIsMatch("héros", "^h.ros$"));
  EXPECT_FALSE(RegexIsMatch("abc", "^b"));
  EXPECT_FALSE(RegexIsMatch("\xFF", "a"));
  EXPECT_THAT(log.Texts(), IsEmpty());
  EXPECT_THROW(RegexIsMatch("abc", "(a"), Engine::ArgumentError);
  // The nested repeats can split the forty letters in exponentially many ways before the b rules
  // out a match. The search is given up with the answer false and one log line.
  EXPECT_FALSE(RegexIsMatch(std::string(40, 'a') + "b", "^(a+)+$"));
  EXPECT_EQ(log.Texts().size(), 1u);
}
