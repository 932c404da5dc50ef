/*
 * Lays out texts with TextGenerator and checks lines, characters and vertices by exact numbers.
 * The fixture holds settings that a test changes before Populate, which stores the extent and runs
 * the layout; Break also turns the resulting lines back into texts. Characters are indexed by
 * UTF-16 unit of the source, markup included, and the vertices of a unit start at four times its
 * index.
 */
#include "engine/text/TextGenerator.h"

#include <gtest/gtest.h>

#include "engine/content/Resources.h"
#include "support/Repository.h"
#include "support/World.h"

namespace Engine {
namespace {

class TextGeneratorTest : public testing::Test {
 protected:
  TextGeneratorTest() {
    settings.font = Font::TestFont();
    settings.size = 20;
  }
  void Populate(std::u16string_view text, Vector2 extent) {
    settings.extent = extent;
    generator.Populate(text, settings);
  }
  // The lines as texts, with the markup that they contain.
  std::vector<std::u16string> Break(std::u16string_view text, float width) {
    // The height passed is 0, so without overflow the lines would be cut.
    settings.vertical = VerticalOverflow::Overflow;
    Populate(text, {width, 0});
    std::vector<std::u16string> lines;
    for (size_t i = 0; i < generator.Lines().size(); ++i) {
      const auto first = static_cast<size_t>(generator.Lines()[i].first);
      const bool isLast = i + 1 == generator.Lines().size();
      // A line knows only its first unit, so it ends where the next one begins, and the last one
      // with the text.
      const size_t end = isLast ? text.size() : static_cast<size_t>(generator.Lines()[i + 1].first);
      lines.emplace_back(text.substr(first, end - first));
    }
    return lines;
  }

  World world;
  TextSettings settings;
  TextGenerator generator;
};

TEST_F(TextGeneratorTest, MeasuresWrapsCutsAndFits) {
  EXPECT_EQ(generator.PreferredWidth(u"abcdefgh", settings), 80);
  settings.extent = {60, 0};
  EXPECT_EQ(generator.PreferredHeight(u"abcdefgh", settings), 40);

  Populate(u"abcdefgh", {60, 20});
  // Six letters of 10 fill the width, and the second line has no room in a height of 20. The cut
  // "g" is still listed, at 60.
  EXPECT_EQ(generator.VisibleCount(), 6);
  EXPECT_EQ(generator.Lines().size(), 1u);
  // What was cut stands where it would go on.
  EXPECT_EQ(generator.Characters()[6].x, 60);
  EXPECT_EQ(generator.Vertices()[4 * 6].position.x, 60);

  settings.hasBestFit = true;
  settings.smallestSize = 10;
  settings.largestSize = 20;
  Populate(u"abcdefgh", {60, 20});
  // At 14 the letters are 7 wide and take 56 of 60; at 15 they round up to 8 and would need 64.
  EXPECT_EQ(generator.Size(), 14);
  EXPECT_EQ(generator.VisibleCount(), 8);
  // With no extent the smallest size, 10, is used, so eight letters of 5 make 40.
  settings.extent = {};
  EXPECT_EQ(generator.PreferredWidth(u"abcdefgh", settings), 40) << "nothing fits into nothing";
}

TEST_F(TextGeneratorTest, PicturesFollowTheSizeThatFitsBest) {
  settings.hasBestFit = true;
  settings.smallestSize = 5;
  settings.largestSize = 20;
  // At size 10 the letters take 5 each and the picture, which was made for letters of 20, takes 9.
  Populate(u"abcdef<quad material=1 size=18>gh", {49, 12});
  EXPECT_EQ(generator.Size(), 10);
  // The tag counts with all its 25 units, between 6 letters before and 2 behind.
  EXPECT_EQ(generator.VisibleCount(), 33);
  EXPECT_EQ(generator.Characters()[6].width, 9);
}

TEST_F(TextGeneratorTest, CombiningMarksAreDrawnThoughTheyTakeNoRoom) {
  Resources::SetFolder(InRepository("content/resources"));
  settings.font = Resources::Load<Font>("fonts/DejaVuSans");
  ASSERT_TRUE(settings.font);
  const std::u16string_view text = u"e\u0301x\u200Dy";
  // Set so that a mark which wrongly took the spacing would show a width of 3.
  settings.characterSpacing = 3;
  Populate(text, {200, 40});
  EXPECT_EQ(generator.Characters()[1].width, 0);
  const auto middleOf = [&](size_t unit) {
    return (generator.Vertices()[4 * unit].position.x + generator.Vertices()[4 * unit + 2].position.x) / 2;
  };
  const auto widthOf = [&](size_t unit) {
    return generator.Vertices()[4 * unit + 2].position.x - generator.Vertices()[4 * unit].position.x;
  };
  EXPECT_GT(widthOf(1), 1);
  EXPECT_NEAR(middleOf(1), middleOf(0), 2) << "the accent stands over its letter";
  EXPECT_EQ(widthOf(3), 0) << "a joiner is never seen";
  // Vietnamese stacks two, also over capitals.
  for (settings.size = 10; settings.size < 50; ++settings.size) {
    Populate(u"E\u0302\u0301", {200, 80});
    for (const size_t mark : {1, 2}) {
      // Compares the lower edge of each mark with the upper edge of the character before it, so
      // the second mark must clear the first one too.
      EXPECT_GT(generator.Vertices()[4 * mark + 2].position.y, generator.Vertices()[4 * mark - 4].position.y)
          << mark << " at size " << settings.size;
    }
    Populate(u"o\u031B", {200, 80});
    // The horn starts below the top of its letter, so it must not be lifted like the accents.
    EXPECT_LT(generator.Vertices()[4 + 2].position.y, generator.Vertices()[0].position.y) << "a horn is at the side";
  }
}

TEST_F(TextGeneratorTest, PicturesFollowAtTheEndUnlessTheTextIsCut) {
  const std::u16string_view text = u"a<quad material=1 size=18>";
  EXPECT_EQ(generator.PreferredWidth(text, settings), 28);
  Populate(text, {100, 20});
  EXPECT_EQ(generator.VisibleCount(), 26);
  // One quad for each of the 26 units and one more for the picture. The tag's own place, vertices
  // 4 to 7, is empty, and the picture begins at 104.
  ASSERT_EQ(generator.Vertices().size(), 108u);
  EXPECT_EQ(generator.Vertices()[4].position, generator.Vertices()[6].position);
  EXPECT_EQ(generator.Vertices()[104].position.x, 10);
  EXPECT_EQ(generator.Vertices()[106].position - generator.Vertices()[104].position, Vector2(18, -18));

  Populate(u"a<quad material=1 size=18>\nb", {100, 20});
  EXPECT_EQ(generator.VisibleCount(), 27);
  // The "b" is cut here, so nothing is added at the end: there are 28 units and 28 quads, and the
  // picture takes the quad of its tag's first unit.
  ASSERT_EQ(generator.Vertices().size(), 4u * 28);
  EXPECT_EQ(generator.Vertices()[6].position - generator.Vertices()[4].position, Vector2(18, -18));
}

TEST_F(TextGeneratorTest, LinesBreakWhereReadersExpectIt) {
  using Lines = std::vector<std::u16string>;
  // A width of 50 holds five letters; the blank behind "cd" hangs over the edge and does not
  // count.
  EXPECT_EQ(Break(u"ab cd ef", 50), (Lines{u"ab cd ", u"ef"}));
  EXPECT_EQ(Break(u"ab cdefghi", 50), (Lines{u"ab ", u"cdefg", u"hi"})) << "longer than a line";
  EXPECT_EQ(Break(u"ab\u00A0cd\u00A0ef", 50), (Lines{u"ab\u00A0c", u"d\u00A0ef"})) << "one long word";
  EXPECT_EQ(Break(u"获得金币", 60), (Lines{u"获得金", u"币"}));
  // The two ideographs and the number need 70, and the number is not split, so it moves down
  // whole.
  EXPECT_EQ(Break(u"获得100金币", 60), (Lines{u"获得", u"100金", u"币"}));
  // Three ideographs fill the 60 exactly, but the mark would then begin the next line, so the last
  // ideograph goes down with it.
  EXPECT_EQ(Break(u"获得金！", 60), (Lines{u"获得", u"金！"})) << "no line begins with a closing mark";
  // The opening bracket would fit into the first line but may not end it. The last ideograph of
  // the second line moves down, as the two closing marks may not begin a line.
  EXPECT_EQ(Break(u"获得「金币」。a", 60), (Lines{u"获得", u"「金", u"币」。", u"a"}));
  EXPECT_EQ(Break(u"“获得”!", 60), (Lines{u"“获", u"得”!"})) << "also not with one of Latin texts";
  EXPECT_EQ(Break(u"안\"녕\"안녕\"하\"", 50), (Lines{u"안", u"\"녕\"", u"안녕", u"\"하\""})) << "a sign for both";
  EXPECT_EQ(Break(u"네, 알겠(안)", 50), (Lines{u"네, ", u"알겠", u"(안)"}));
  EXPECT_EQ(Break(u"ab(cd).ef", 50), (Lines{u"ab(cd", u").ef"})) << "a word without ideographs";
  EXPECT_EQ(Break(u"获！得", 20), (Lines{u"获", u"！", u"得"})) << "a column";
  EXPECT_EQ(Break(u"ab<b>cd</b> ef", 50), (Lines{u"ab<b>cd</b> ", u"ef"}));
  // A break at the end opens one more line, which is empty.
  EXPECT_EQ(Break(u"a\n\nb\n", 50), (Lines{u"a\n", u"\n", u"b\n", u""}));
  EXPECT_EQ(Break(u"\U0001F600\U0001F600\U0001F600", 50), (Lines{u"\U0001F600\U0001F600", u"\U0001F600"}));
  EXPECT_EQ(Break(u"ab     ", 30), (Lines{u"ab     "})) << "blanks hang over the edge";
  // Four letters and the hyphen that is drawn at the break fill the 50 exactly. In the next case
  // five letters fill it, so the break falls back to the first soft hyphen.
  EXPECT_EQ(Break(u"ab\u00ADcd\u00ADefg", 50), (Lines{u"ab\u00ADcd\u00AD", u"efg"}));
  EXPECT_EQ(Break(u"ab\u00ADcde\u00ADfg", 50), (Lines{u"ab\u00AD", u"cde\u00ADfg"})) << "no room for a hyphen";
  EXPECT_EQ(Break(u"กา\u200Bขา\u200Bคา", 80), (Lines{u"กา\u200Bขา\u200B", u"คา"}));
  EXPECT_EQ(Break(u"", 30), (Lines{u""}));
  // A width of 0 turns wrapping off; it does not put each letter on its own line.
  EXPECT_EQ(Break(u"ab cd", 0), (Lines{u"ab cd"}));
}

TEST_F(TextGeneratorTest, FormattingIsNeverSeenButASoftHyphenWhereItsLineBreaks) {
  // Also checks that the quad is as wide as the character claims, so a hidden one is not drawn
  // either.
  const auto widthOf = [&](size_t unit) {
    const float width = generator.Characters()[unit].width;
    EXPECT_EQ(generator.Vertices()[4 * unit + 1].position.x - generator.Vertices()[4 * unit].position.x, width);
    return width;
  };
  Populate(u"a\u00ADb\uFE0F\uFEFF\u200B\u2060c", {50, 40});
  // The last entry is the end behind the text: three letters of 10 and nothing for the rest.
  EXPECT_EQ(generator.Characters().back().x, 30);
  for (const size_t hidden : {1, 3, 4, 5, 6}) EXPECT_EQ(widthOf(hidden), 0) << hidden;

  Populate(u"a\u00ADbc\u00ADdef", {50, 40});
  EXPECT_EQ(widthOf(1), 0);
  // The line breaks here, as "abc" and "def" together need 60. This soft hyphen is therefore drawn
  // with the picture of "-", while the first one, inside the line, stays hidden.
  EXPECT_EQ(widthOf(4), 10);
  Glyph hyphen;
  settings.font->FindGlyph('-', 20, FontStyle::Normal, hyphen);
  EXPECT_EQ(generator.Vertices()[4 * 4].texture, hyphen.topLeft);
}

TEST_F(TextGeneratorTest, TheBestFitSplitsOnlyWordsThatAreTooLongInAnySize) {
  settings.hasBestFit = true;
  settings.smallestSize = 10;
  settings.largestSize = 20;
  const auto sizeOf = [&](std::u16string_view text) {
    Populate(text, {60, 100});
    return generator.Size();
  };
  EXPECT_EQ(sizeOf(u"abcdefgh"), 14);
  // Even at size 10 the word needs 85 of 60, so it is split anyway and no longer holds the size
  // down: at 20 it takes three lines. In the next case the shorter word still has to stay whole,
  // which gives 14 again.
  EXPECT_EQ(sizeOf(u"abcdefghijklmnopq"), 20) << "17 letters of 5";
  EXPECT_EQ(sizeOf(u"abcdefghijklmnopq abcdefgh"), 14);
  EXPECT_EQ(sizeOf(u"abcd\u00ADefgh"), 20);
  settings.smallestSizeForWords = 16;
  // Seven letters of 8 take 56, so the word stays whole at 16; at 17 they would be 9 wide and need
  // 63. Eight letters do not fit even at 16, so that word is split and the size goes to 20.
  EXPECT_EQ(sizeOf(u"abcdefg"), 16);
  EXPECT_EQ(sizeOf(u"abcdefgh"), 20) << "8 letters of 8";
  settings.splitsWords = true;
  EXPECT_EQ(sizeOf(u"abcdefg"), 20);
}

TEST_F(TextGeneratorTest, AFirstLineIsSeenWhenItsLettersFit) {
  Resources::SetFolder(InRepository("content/resources"));
  settings.font = Resources::Load<Font>("fonts/DejaVuSans");
  ASSERT_TRUE(settings.font);
  const int32_t height = settings.GetFont().LineHeight(20);
  ASSERT_GT(height, 21);
  // The line is higher than 21, but its letters are not, so the first line is shown with its
  // break, which makes 3 units. At 19 the letters do not fit either.
  Populate(u"ab\ncd", {100, 21});
  EXPECT_EQ(generator.VisibleCount(), 3);
  Populate(u"ab\ncd", {100, 19});
  EXPECT_EQ(generator.VisibleCount(), 0);
}

TEST_F(TextGeneratorTest, SizesInTagsFollowTheBestFit) {
  settings.hasBestFit = true;
  settings.smallestSize = 8;
  settings.largestSize = 20;
  const std::u16string_view text = u"abcd<size=40>ef</size><size=10>g</size>";
  Populate(text, {45, 100});
  // Tag sizes shrink by the same share as the text, here by half: 40 becomes 20 and 10 would
  // become 5, but is held at the smallest size, 8. The line then needs 20 + 20 + 4 = 44 of 45; at
  // 11 it would be too wide.
  EXPECT_EQ(generator.Size(), 10);
  EXPECT_EQ(generator.Characters()[text.find(u"ef")].width, 10);
  EXPECT_EQ(generator.Characters()[text.find(u"g<")].width, 4) << "not below the smallest size";
  Populate(text, {1000, 100});
  EXPECT_EQ(generator.Characters()[text.find(u"ef")].width, 20);
}

TEST_F(TextGeneratorTest, MarkupChangesHowCharactersAreWritten) {
  settings.colour = {1, 1, 1, 0.5f};
  const std::u16string_view text = u"<color=#FF0000>a<color=blue><size=30>b</size></color>c</color>d<x></b><b";
  Populate(text, {1000, 30});
  // Finds the letter that stands right before a tag, so letters inside tag names are passed over.
  const auto at = [&](char16_t letter) { return text.find(std::u16string(1, letter) + u"<"); };
  const auto colour = [&](size_t unit) { return generator.Vertices()[4 * unit].colour; };
  // The alpha of the settings also applies to colours from tags, so 0.5 becomes 128 each time. A
  // closing tag brings back the colour around it.
  EXPECT_EQ(colour(at(u'a')), Colour32(255, 0, 0, 128));
  EXPECT_EQ(colour(at(u'b')), Colour32(0, 0, 255, 128));
  EXPECT_EQ(colour(text.find(u"c</color>")), Colour32(255, 0, 0, 128));
  EXPECT_EQ(colour(at(u'd')), Colour32(255, 255, 255, 128));
  EXPECT_EQ(generator.Characters()[at(u'b')].width, 15);
  EXPECT_EQ(generator.Lines()[0].height, 30);
  // Tags that mean nothing are text.
  EXPECT_EQ(generator.Characters().back().x, 10 + 15 + 10 + 10 + 10 * 9);
  settings.hasMarkup = false;
  // Without markup all eight signs are written, each 10 wide.
  EXPECT_EQ(generator.PreferredWidth(u"<b>a</b>", settings), 80);
}

TEST_F(TextGeneratorTest, PlacesTextsByAnchorAroundThePivot) {
  // With the pivot in the middle, x runs from -50 to 50 and y from -30 to 30, so a line of 20 by
  // 20 in the lower right corner starts at 30, -10. The corners go from the upper left one
  // clockwise.
  settings.pivot = {0.5f, 0.5f};
  settings.anchor = TextAnchor::LowerRight;
  Populate(u"ab", {100, 60});
  EXPECT_EQ(generator.Lines()[0].top, -10);
  const std::span<const TextVertex> corners = generator.Vertices();
  EXPECT_EQ(corners[0].position, Vector2(30, -10));
  EXPECT_EQ(corners[1].position, Vector2(40, -10));
  EXPECT_EQ(corners[2].position, Vector2(40, -30));
  EXPECT_EQ(corners[3].position, Vector2(30, -30));

  settings.anchor = TextAnchor::MiddleCentre;
  settings.lineSpacing = 1.5f;
  Populate(u"ab\ncd", {100, 60});
  // The second line starts 20 * 1.5 = 30 below the first, so both together are 50 high and the
  // middle puts the top at 25.
  EXPECT_EQ(generator.Lines()[0].top, 25);
  EXPECT_EQ(generator.Lines()[1].top, -5);
  EXPECT_EQ(generator.Characters()[0].x, -10);
}

TEST_F(TextGeneratorTest, FindsCharactersUnderPoints) {
  settings.lineSpacing = 1.5f;
  Populate(u"abc\ndef", {100, 60});
  struct Case {
    Vector2 point;
    int32_t unit;
  };
  // Lines reach from 60 to 40 and from 30 to 10, and each character is 10 wide.
  const Case cases[] = {{{4, 50}, 0},   {{6, 50}, 1},  {{99, 50}, 3}, {{6, 36}, 1}, {{6, 34}, 5},
                        {{-50, 20}, 4}, {{99, 20}, 7}, {{6, 5}, 7},   {{50, 70}, 0}};
  // The nearer edge of a character decides: 4 gives the unit before it and 6 the one behind.
  // Between the lines the border is at 35, the middle of the gap. Points beside a line go to its
  // start or end, those above the text to 0 and those below to the end, whatever their x.
  for (const Case& test : cases) {
    EXPECT_EQ(generator.UnitAt(test.point), test.unit) << test.point.x << ", " << test.point.y;
  }
  // The line break at unit 3 still belongs to the line that it ends.
  EXPECT_EQ(generator.LineOf(3), 0);
  EXPECT_EQ(generator.LineOf(7), 1);
}

TEST_F(TextGeneratorTest, CountsInPixelsAndLaysOutOnlyWhatChanged) {
  settings.pixelsPerUnit = 1.5f;
  Populate(u"abcdefgh", {60, 20});
  EXPECT_EQ(generator.VisibleCount(), 6);
  // Extents are given in units but lines are measured in pixels: 60 units are 90 pixels, the
  // letters are 15 wide, and so six fit as before.
  EXPECT_EQ(generator.Lines()[0].height, 30);
  Populate(u"abcdefgh", {60, 20});
  // The same text with the same settings keeps the first layout.
  EXPECT_EQ(generator.Layouts(), 1);
  // A changed setting forces a new layout. The line that does not fit is now listed, but its
  // letters still do not count as visible.
  settings.hasHiddenLines = true;
  Populate(u"abcdefgh", {60, 20});
  EXPECT_EQ(generator.Layouts(), 2);
  EXPECT_EQ(generator.Lines().size(), 2u);
  EXPECT_EQ(generator.VisibleCount(), 6);
  // Nothing else has changed, so the third layout comes from this call alone.
  generator.Invalidate();
  Populate(u"abcdefgh", {60, 20});
  EXPECT_EQ(generator.Layouts(), 3);
}

}  // namespace
}  // namespace Engine
