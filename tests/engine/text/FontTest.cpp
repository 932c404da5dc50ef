/*
 * Checks glyph measures, glyph pictures and the shared texture of fonts. The first tests use
 * built-in fonts; TrueTypeTest loads a real one from the system's folder, so it depends on the
 * DejaVu fonts being there. Glyphs are put into the texture when they are asked for, and a texture
 * that is full is built anew, which moves the glyphs: coordinates taken before are then stale and
 * must be fetched again.
 */
#include "engine/text/Font.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "engine/content/Resources.h"
#include "engine/render/Texture.h"
#include "engine/text/TextGenerator.h"
#include "engine/text/module.h"
#include "engine/values/ClassInfo.h"
#include "support/World.h"

namespace Engine {
namespace {

TEST(FontTest, TheTestFontHasConstantMeasures) {
  World world;
  Font& font = *Font::TestFont();
  Glyph glyph;
  ASSERT_TRUE(font.FindGlyph('g', 15, FontStyle::Bold, glyph));
  // A Latin letter is half the size wide, and 7.5 is rounded up to 8; an ideograph takes the full
  // 15. The box from -3 to 12 is as high as the line.
  EXPECT_EQ(glyph.advance, 8);
  EXPECT_EQ(glyph.minY, -3);
  EXPECT_EQ(glyph.maxY, 12);
  EXPECT_EQ(font.Advance(U'金', 15, FontStyle::Normal), 15);
  EXPECT_EQ(font.LineHeight(15), 15);
  EXPECT_EQ(font.Baseline(15), 3);
  ASSERT_TRUE(font.FindGlyph(' ', 15, FontStyle::Normal, glyph));
  EXPECT_EQ(glyph.maxX, 0);
  EXPECT_EQ(glyph.advance, 8);
}

TEST(FontTest, TextsWithoutAFontHaveAGlyphForEachCharacter) {
  World world;
  std::u16string characters;
  for (char16_t character = u'一'; character < u'一' + 300; ++character) characters.push_back(character);
  Font* font = Font::Default();
  font->Request(characters, 20, FontStyle::Normal);
  font->Request(characters, 20, FontStyle::Normal);  // the first time its texture grew
  std::vector<Vector2> places;
  for (const char16_t character : characters) {
    Glyph glyph;
    ASSERT_TRUE(font->FindGlyph(character, 20, FontStyle::Normal, glyph));
    // Two characters with the same corner would share one picture.
    EXPECT_EQ(std::ranges::count(places, glyph.bottomLeft), 0);
    places.push_back(glyph.bottomLeft);
  }
}

class TrueTypeTest : public testing::Test {
 protected:
  TrueTypeTest() {
    // The text classes must be in the registry and the folder must be set before the font is
    // loaded.
    DescribeText(ClassRegistry::Instance());
    Resources::SetFolder("/usr/share/fonts/truetype/dejavu");
    font = Resources::Load<Font>("DejaVuSans");
  }
  Texture2D& Picture() { return *static_cast<Texture2D*>(font->GetTexture()); }
  // The part of its box that a character covers.
  float Ink(const Glyph& glyph) {
    // Glyph corners are fractions of the texture, so they are scaled to pixels first. The width
    // serves for both axes, which takes the texture to be square. The sum of alpha is divided by
    // the area of the box: 1 would be a box that is filled completely.
    const auto side = static_cast<float>(Picture().Width());
    float ink = 0;
    for (float y = glyph.bottomLeft.y * side; y < glyph.topLeft.y * side; ++y) {
      for (float x = glyph.bottomLeft.x * side; x < glyph.bottomRight.x * side; ++x) {
        ink += Picture().GetPixel(static_cast<int32_t>(x), static_cast<int32_t>(y)).a;
      }
    }
    return ink / static_cast<float>((glyph.maxX - glyph.minX) * (glyph.maxY - glyph.minY));
  }

  // Stands before the font, so it is destroyed after it.
  World world;
  Ref<Font> font;
};

TEST_F(TrueTypeTest, CharactersHaveMeasuresAndPictures) {
  ASSERT_TRUE(font);
  Glyph letter, bold, bar, blank;
  ASSERT_TRUE(font->FindGlyph('l', 40, FontStyle::Normal, bar));
  ASSERT_TRUE(font->FindGlyph('g', 40, FontStyle::Normal, letter));
  ASSERT_TRUE(font->FindGlyph('g', 40, FontStyle::Bold, bold));
  ASSERT_TRUE(font->FindGlyph(' ', 40, FontStyle::Normal, blank));
  EXPECT_LT(letter.minY, 0);
  EXPECT_EQ(bar.minY, 0);
  EXPECT_GT(bar.maxY, letter.maxY);
  EXPECT_GT(bold.maxX - bold.minX, letter.maxX - letter.minX);
  EXPECT_EQ(blank.maxX, blank.minX);
  EXPECT_EQ(letter.advance, font->Advance('g', 40, FontStyle::Normal));
  // The "l" is one upright stroke that nearly fills its box, while the "g" has holes and gaps.
  EXPECT_GT(Ink(bar), 0.6f);
  EXPECT_GT(Ink(letter), 0.2f);
  EXPECT_LT(Ink(letter), 0.6f);
  EXPECT_TRUE(font->Has(U'ß'));
  EXPECT_FALSE(font->Has(U'金'));
  EXPECT_EQ(font->Advance(U'金', 40, FontStyle::Normal), 40) << "from the system's fallback; the box is narrower";
}

TEST_F(TrueTypeTest, LinesHaveASolidSpotInEachTexture) {
  ASSERT_TRUE(font);
  const auto spot = [&] {
    const Vector2 point = font->SolidPoint() * static_cast<float>(Picture().Width());
    return Picture().GetPixel(static_cast<int32_t>(point.x), static_cast<int32_t>(point.y)).a;
  };
  // A point at 0 counts as a failure here, so an unset point cannot pass by reading the corner
  // pixel.
  EXPECT_EQ(font->SolidPoint().x > 0 ? spot() : 0, 1);
  // The large letters make the texture change. The point is then asked for again, as the old one
  // may lie on something else.
  font->Request(u"ABCDEFGHIJKLMNOPQRSTUVWXYZ", 100, FontStyle::Normal);
  EXPECT_GE(font->TextureVersion(), 1);
  EXPECT_EQ(spot(), 1);
}

TEST_F(TrueTypeTest, MissingLettersComeFromTheSystemsFonts) {
  Font* serif = Resources::Load<Font>("DejaVuSerif");
  ASSERT_TRUE(font && serif);
  for (const char32_t letter : {U'ش', U'❤'}) {
    ASSERT_TRUE(font->Has(letter) && !serif->Has(letter));
    // Equal advances in both fonts show that the serif font took the letter from the other one.
    EXPECT_EQ(serif->Advance(letter, 100, FontStyle::Normal), font->Advance(letter, 100, FontStyle::Normal));
  }
}

TEST_F(TrueTypeTest, AFullTextureStartsAnewAndLayoutsFollow) {
  ASSERT_TRUE(font);
  int rebuilt = 0;
  // Counts the changes of this font alone. The listener refers to locals of the test, so it is
  // removed at the end.
  const auto listener = Font::TextureRebuilt().Add([&](Font* changed) { rebuilt += changed == font.Get(); });
  TextSettings settings;
  settings.font = font;
  settings.size = 20;
  settings.extent = {1000, 100};
  TextGenerator generator;
  generator.Populate(u"one", settings);
  const Vector2 before = generator.Vertices()[0].texture;
  font->Request(u"ABCDEFGHIJKLMNOPQRSTUVWXYZ", 100, FontStyle::Normal);
  EXPECT_GE(rebuilt, 1);
  EXPECT_EQ(font->Requests().back(), (FontRequest{u"ABCDEFGHIJKLMNOPQRSTUVWXYZ", 100, FontStyle::Normal}));
  // Text and settings are the same as before, yet the generator must not keep its old layout: the
  // first vertex has to follow the "o" to its new place.
  generator.Populate(u"one", settings);
  Glyph glyph;
  font->FindGlyph('o', 20, FontStyle::Normal, glyph);
  EXPECT_EQ(generator.Vertices()[0].texture, glyph.topLeft);
  EXPECT_FALSE(before == glyph.topLeft);
  Font::TextureRebuilt().Remove(listener);
}

TEST_F(TrueTypeTest, MoreLargeCharactersThanTheTextureHoldsComeToRest) {
  ASSERT_TRUE(font);
  constexpr int32_t kSize = Font::kLargestSize;
  std::u16string characters;
  for (char16_t letter = u'А'; letter < u'А' + 250; ++letter) characters.push_back(letter);
  Glyph sharp, coarse;
  // Measured while the texture still has room for full resolution, to compare with later.
  font->FindGlyph(U'Ж', kSize, FontStyle::Normal, sharp);
  int32_t version = 0;
  for (int attempt = 0; attempt < 4; ++attempt) {
    // Taken before each request, so after the loop it is the version before the fourth one. If it
    // is still the same, that request has not rebuilt the texture, and the characters do not push
    // each other out forever.
    version = font->TextureVersion();
    font->Request(characters, kSize, FontStyle::Normal);
  }
  EXPECT_EQ(font->TextureVersion(), version);
  font->FindGlyph(U'Ж', kSize, FontStyle::Normal, coarse);
  // The picture now has half as many pixels across as the measures say, so a box 200 wide is drawn
  // from about 100. Measures and advance stay as they were, so layouts do not shift.
  const float pixels = (coarse.topRight.x - coarse.topLeft.x) * static_cast<float>(font->GetTexture()->Width());
  EXPECT_NEAR(pixels, (coarse.maxX - coarse.minX) / 2, 2);
  EXPECT_NEAR(coarse.maxX, sharp.maxX, 4);
  EXPECT_NEAR(coarse.minY, sharp.minY, 4);
  EXPECT_EQ(coarse.advance, sharp.advance);
}

TEST_F(TrueTypeTest, DamagedFilesAreNoFonts) {
  // The stream is a temporary and closes at the end of the statement, so the text is on disk
  // before the font is loaded.
  std::ofstream(world.folder / "broken.ttf") << "not a font";
  Resources::SetFolder(world.folder.Path().string());
  EXPECT_EQ(Resources::Load<Font>("broken"), nullptr);
  EXPECT_FALSE(world.log.Lines().empty());
}

}  // namespace
}  // namespace Engine
