/*
 * Pins down the text helpers, composite formatting, HTML colours and date patterns with literal
 * inputs and results. Text is held as UTF-8 but measured and cut in UTF-16 units, so several cases
 * mix characters of one, two and four bytes. Bad input has different answers: text repair puts in
 * U+FFFD, format patterns throw FormatError, and the colour and date readers give an empty result.
 * The cases share no state, so their order does not matter.
 */
#include "engine/values/Text.h"

#include <gmock/gmock.h>

#include "engine/values/Characters.h"
#include "engine/values/DateTime.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/HtmlColour.h"

namespace Engine {
namespace {

using testing::ElementsAre;

TEST(Characters, BrokenSequencesReadAsOneCharacterEach) {
  EXPECT_EQ(RepairText("a\xC3\xA9\xF0\x9F\x98\x80"), "aé😀");
  // E5 90 is a proper start of a three-byte character, so both bytes together become one mark.
  EXPECT_EQ(RepairText("名\xE5\x90"), "名\xEF\xBF\xBD");          // a name cut inside a character
  EXPECT_EQ(RepairText("\x80z\xC0\xAF"), "\uFFFDz\uFFFD\uFFFD");  // a stray byte, a longer form of "/"
  // A0 may not follow ED, so no byte here continues another and each gets its own mark.
  EXPECT_EQ(RepairText("\xED\xA0\x80"), "\uFFFD\uFFFD\uFFFD");    // half a pair
  EXPECT_EQ(RepairText("\xF4\x90\x80\x80").size(), 12u);          // beyond Unicode
  // The literal is split because a hex escape takes in all hex digits after it, and "a" and "b"
  // are such digits.
  EXPECT_EQ(RepairText("\xE5"
                       "ab"),
            "\uFFFD"
            "ab");
  EXPECT_EQ(WithoutByteOrderMark("\xEF\xBB\xBF{}"), "{}");
}

TEST(Characters, CountInUnits) {
  const std::string_view text = "a😀é";
  EXPECT_EQ(UnitCount(text), 4);
  // Unit 2 lies inside the emoji's pair, so the cut falls back to the end of "a".
  EXPECT_EQ(CutToUnits(text, 2), "a");
  EXPECT_EQ(CutToUnits(text, 3), "a😀");
  EXPECT_EQ(CutToUnits(text, 99), text);
  EXPECT_EQ(CutToUnits(text, 0), "");
  // The bytes are "a" at 0, the emoji at 1 to 4 and "é" from 5. Unit 2, the second half of the
  // pair, answers with the emoji's first byte.
  EXPECT_EQ(ByteAtUnit(text, 3), 5u);
  EXPECT_EQ(ByteAtUnit(text, 2), 1u);
  EXPECT_EQ(UnitAtByte(text, 5), 3);
  EXPECT_EQ(WithoutPairs("é😀名"), "é名");
  EXPECT_EQ(ToUnits(text), u"a😀é");
  EXPECT_EQ(FromUnits(u"a😀é"), text);
  const char16_t half[] = {0xD83D, 'x'};
  EXPECT_EQ(FromUnits({half, 2}), "\uFFFDx");
}

TEST(Text, CaseOfAsciiLettersAlone) {
  EXPECT_EQ(ToLower("Boss属性表É"), "boss属性表É");
  EXPECT_EQ(ToUpper("aé"), "Aé");
  EXPECT_TRUE(EqualsIgnoringCase("Atlas/Common", "atlas/COMMON"));
  EXPECT_FALSE(EqualsIgnoringCase("a", "ab"));
}

// The pieces would outlive a text that only its own call holds.
template <class T>
concept CanBeSplit = requires(T&& text) {
  // Forwarding keeps the argument's value category, without which a temporary string would look
  // like a named one.
  Split(std::forward<T>(text), ",");
};
static_assert(CanBeSplit<const char*> && CanBeSplit<std::string&> && !CanBeSplit<std::string>);

TEST(Text, Pieces) {
  // Each separator adds a piece, so a trailing one leaves an empty piece and an empty text still
  // gives one.
  EXPECT_THAT(Split("a::b:", ":"), ElementsAre("a", "", "b", ""));
  EXPECT_THAT(Split("", ","), ElementsAre(""));
  EXPECT_EQ(Replace("a--b--", "--", "+"), "a+b+");
  EXPECT_EQ(Replace("abc", "", "+"), "abc");
  EXPECT_EQ(Trim("\t a b \r\n"), "a b");
  EXPECT_EQ(Trim("  "), "");
}

TEST(Text, PlacesAreFilledInOnePass) {
  // Eleven values make 10 the last valid place and 11 the first invalid one. The first value looks
  // like a place itself, which shows that inserted text is not filled again.
  std::vector<std::string> values(11, "-");
  values[0] = "STRING1";
  values[1] = "b";
  values[10] = "ten";
  EXPECT_EQ(FillPlaces("STRING0 of STRING1, STRING10!", values), "STRING1 of b, ten!");
  // No digits, a number past the end and one too large for an integer all stay as written.
  EXPECT_EQ(FillPlaces("STRING STRING11 STRING99999999999999999999", values),
            "STRING STRING11 STRING99999999999999999999");
  EXPECT_EQ(FillPlaces("STRING0级", {"3"}), "3级");
}

TEST(Format, PatternsOfTheGame) {
  // Halves round away from zero, 2.25 to 2.3, and a form of "#" alone writes nothing for 0.
  EXPECT_EQ(Format("{0:00}:{1:D2}|{2:0.#}|{3:#.#}", 7, 5, 2.25, 0), "07:05|2.3|");
  EXPECT_EQ(Format("{{{0}}}", "x"), "{x}");
  // Widths count UTF-16 units: "é😀" has three, so width 4 adds one space. A longer text is not
  // cut.
  EXPECT_EQ(Format("[{0,4}][{0,-4}][{1,1}]", "é😀", "long"), "[ é😀][é😀 ][long]");
  EXPECT_EQ(Format("no holes"), "no holes");
}

TEST(Format, NumbersInForms) {
  // The double 0.15 lies slightly below its decimal, so rounding must go by the decimal digits to
  // reach 0.2. A value that rounds to zero loses its minus sign, 2^53 + 1 keeps its last digit,
  // and a negative hex number is as wide as its kind: 8 digits for 32 bits, 16 for 64.
  const struct {
    Value number;
    const char *form, *text;
  } cases[] = {{0.15, "0.0", "0.2"},
               {0.15f, "0.0", "0.2"},
               {-0.04, "0.0", "0.0"},
               {-1.25, "0.0", "-1.3"},
               {99.95, "0.0", "100.0"},
               {0.5, "#.#", ".5"},
               {3.0, ".##", "3"},
               {1234567.891, "#,##0.00", "1,234,567.89"},
               {1234567, "N0", "1,234,567"},
               {999, "#,##0", "999"},
               {12.5, "N", "12.50"},
               {-7, "D3", "-007"},
               {1e-5, "0.0000", "0.0000"},
               {9e-5, "0.0000", "0.0001"},
               {1.5e15, "F1", "1500000000000000.0"},
               {9007199254740993, "0", "9007199254740993"},
               {255, "x4", "00ff"},
               {-1, "X", "FFFFFFFF"},
               {int64_t{-1}, "X2", "FFFFFFFFFFFFFFFF"},
               {std::numeric_limits<double>::infinity(), "0.0", "Infinity"},
               {"text", "0.0", "text"}};
  for (const auto& each : cases) EXPECT_EQ(FormatNumber(each.number, each.form), each.text) << each.form;
}

TEST(Format, BrokenPatternsAreErrors) {
  // There is one argument, so {1} is already out of range. The others break the braces, the index,
  // the width or the form.
  for (const char* pattern :
       {"{1}", "{", "}", "{0", "{}", "{x}", "{-1}", "{0,}", "{0,99999999}", "{0:D2222}", "{0:0%}"}) {
    EXPECT_THROW(Format(pattern, 1), FormatError) << pattern;
  }
  EXPECT_THROW(FormatNumber(1.5, "D2"), FormatError);
}

TEST(HtmlColour, ReadsDigitsAndNames) {
  // A short form doubles each digit: 8 becomes 88, which is 136.
  EXPECT_TRUE(ReadHtmlColour("#f80") == Colour(1, 136 / 255.0f, 0));
  EXPECT_TRUE(ReadHtmlColour("#F808")->a == 136 / 255.0f);
  EXPECT_TRUE(ReadHtmlColour("#00ff0080") == Colour(0, 1, 0, 128 / 255.0f));
  EXPECT_TRUE(ReadHtmlColour("Orange") == Colour(1, 165 / 255.0f, 0));
  // Accepted lengths are 3, 4, 6 and 8 digits after "#". The sign in "#-12345" fills a digit's
  // place and must not pass as part of a number.
  for (const char* text : {"", "#", "#12345", "#gg0000", "ff0000", "#-12345", "#123456789", "violet"}) {
    EXPECT_FALSE(ReadHtmlColour(text)) << text;
  }
  // Half gives 127.5 and is written as 7F, 127, whereas Colour32 makes 128 of it.
  EXPECT_EQ(ToHtmlColour({1, 0.5f, 0}), "FF7F00");
}

TEST(DateTime, PatternsBothWays) {
  const DateTime time = DateTime::FromUnixMilliseconds(1715000889007);  // 2024-05-06 13:08:09.007
  EXPECT_EQ(time.Text("MM/dd/yyyy HH:mm:ss"), "05/06/2024 13:08:09");
  EXPECT_EQ(time.Text("MMM dd,hh:mm tt"), "May 06,01:08 PM");
  EXPECT_EQ(time.Text("yyyyMMddHHmmss.fff"), "20240506130809.007");
  EXPECT_EQ(time.MonthDay() + "," + time.ShortTime(), "May 06,13:08");
  // A tick is 100 nanoseconds, so seven decimals show it fully and 7 ms reads 0070000.
  EXPECT_EQ(time.RoundTripText(), "2024-05-06T13:08:09.0070000Z");
  EXPECT_EQ(DateTime::Read(time.RoundTripText(), "yyyy-MM-ddTHH:mm:ss.fffffffZ"), time);
  EXPECT_EQ(DateTime::Read("September 30 2021 12:05 AM", "MMMM dd yyyy hh:mm tt"), DateTime::From(2021, 9, 30, 0, 5));
  // In turn: no such day, no such hour, text left over, a short year, a short month, and nothing
  // at all.
  for (const char* text : {"2024-02-30T00:00:00", "2024-02-28T24:00:00", "2024-02-28T00:00:00+", "24-02-28T00:00:00",
                           "2024-2-28T00:00:00", ""}) {
    EXPECT_EQ(DateTime::Read(text, "yyyy-MM-ddTHH:mm:ss"), std::nullopt) << text;
  }
}

TEST(DateTime, TicksAndBounds) {
  EXPECT_EQ(DateTime::FromUnixSeconds(0).Ticks(), 621355968000000000);
  EXPECT_EQ(DateTime::FromUnixSeconds(-1).Text("yyyy-MM-dd HH:mm:ss"), "1969-12-31 23:59:59");
  EXPECT_EQ(DateTime::FromUnixSeconds(-1).UnixMilliseconds(), -1000);
  // Seconds beyond the calendar stop at its first or last moment and do not overflow.
  EXPECT_EQ(DateTime::FromUnixSeconds(INT64_MAX).Text("yyyy-MM-dd HH:mm:ss"), "9999-12-31 23:59:59");
  EXPECT_EQ(DateTime::FromUnixSeconds(INT64_MIN).Text("yyyy-MM-dd"), "0001-01-01");
  // Days count from Sunday as 0, so this Thursday is 4.
  EXPECT_EQ(DateTime::From(2024, 2, 29)->DayOfWeek(), 4);
}

}  // namespace
}  // namespace Engine
