/*
 * Checks how a label turns text into lines, sizes, character positions and quads, with a TrueType
 * font and with pictures of an atlas. Setters take effect at once: the tests read sizes, bounds
 * and meshes right after them, without stepping the world. Tags stay in the text and count in
 * character positions, but take no room in a line. The typewriter and the floating texts build on
 * the same label and do need steps, as they depend on time.
 */
#include "engine/content/AssetKinds.h"
#include "engine/kit/KitLabel.h"

#include <gmock/gmock.h>

#include <map>

#include "engine/canvas/MeshBuilder.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitFont.h"
#include "engine/kit/KitHudText.h"
#include "engine/kit/KitRoot.h"
#include "engine/kit/KitTypewriter.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "support/World.h"

namespace Engine {
namespace {

// At size 20 a letter of the test font is 10 wide and a line 20 high.
class KitLabelTest : public testing::Test {
 protected:
  KitLabelTest() {
    label->SetTrueTypeFont(Font::TestFont());
    label->SetFontSize(20);
  }

  // Comes before the label, whose initialiser already makes a node in it.
  World world;
  KitLabel* label = world.Make("label")->Add<KitLabel>();
};

TEST_F(KitLabelTest, FitsItsTextOrItself) {
  struct Case {
    KitOverflow overflow;
    std::string_view processed;
    int32_t width, height;
    Vector2 printed;
  };
  // A line of 60 holds six letters, so "one two" with its seven has to wrap. Two lines take 40 of
  // the 45 units, which leaves no room for a third: Cut drops it, ResizeHeight grows to 60, and
  // ResizeFreely doesn't wrap at all and takes 13 letters, or 130.
  for (const Case& each : {Case{KitOverflow::Cut, "one\ntwo", 60, 45, {30, 40}},
                           {KitOverflow::ResizeHeight, "one\ntwo\nthree", 60, 60, {50, 60}},
                           {KitOverflow::ResizeFreely, "one two three", 130, 20, {130, 20}}}) {
    label->SetOverflow(each.overflow);
    label->SetSize(60, 45);
    label->SetText("one two three");
    EXPECT_EQ(label->ProcessedText(), each.processed);
    EXPECT_EQ(label->Width(), each.width) << each.processed;
    EXPECT_EQ(label->Height(), each.height) << each.processed;
    EXPECT_EQ(label->PrintedSize(), each.printed) << each.processed;
    EXPECT_EQ(label->Text(), "one two three");
  }
  label->SetOverflow(KitOverflow::Shrink);
  label->SetSize(60, 20);
  // At size 10 a letter is 5 wide, so "one two" takes 35 and the two lines together just the 20
  // there are. The size asked for stays 20; only the layout uses a smaller one.
  EXPECT_EQ(label->ProcessedText(), "one two\nthree");
  EXPECT_LE(label->PrintedSize().y, 20);
  EXPECT_EQ(label->FontSize(), 20);

  // A word that doesn't fit at a readable size is split, and gets as large as it can.
  label->SetSize(60, 60);
  // At 14 a letter is 7 wide, so eight go in a line and four lines take 56 of the 60. At 16 only
  // seven would go in a line, and five lines would take 80.
  label->SetText(std::string(30, 'a'));
  EXPECT_EQ(label->LaidOut().Size(), 14);
  // Split after six letters it takes two lines, 40 high, which fits at the full size.
  label->SetText("aaaaaaaa");
  EXPECT_EQ(label->LaidOut().Size(), 20) << "it would fit in a line at 14";
  label->SetSize(60, 6);
  label->SetText("low");
  EXPECT_EQ(label->LaidOut().Size(), 6) << "nothing would be seen of a higher line";
}

TEST_F(KitLabelTest, BoundsFollowItsText) {
  label->SetOverflow(KitOverflow::ResizeFreely);
  label->SetText("ab");
  EXPECT_EQ(KitBounds::InOwnSpace(label->GetNode()).Size(), Vector3(20, 20, 0));
  label->SetText("abcd");
  EXPECT_EQ(KitBounds::InOwnSpace(label->GetNode()).Size(), Vector3(40, 20, 0));
  // The spacing follows each letter, the last one too: 4 times 13 is 52.
  label->SetSpacing({3, 0});
  EXPECT_EQ(KitBounds::InOwnSpace(label->GetNode()).Size(), Vector3(52, 20, 0));
}

TEST_F(KitLabelTest, FindsCharactersAndUnderlinedRuns) {
  label->SetOverflow(KitOverflow::ResizeFreely);
  label->SetPivot(KitPivot::BottomLeft);
  label->SetText("go [u]to [b]the[/b] city[/u]!");
  ASSERT_EQ(label->Width(), 150);
  struct Case {
    Vector2 point;
    int32_t character;
    std::string_view underlined;
  };
  // Characters are counted in the text with its tags: x 35 is the fourth letter shown, but "go "
  // and the tag come before it, which makes 6. The bold tags inside the run are left out of the
  // answer. Beside or above the line there is no character, hence -1.
  for (const Case& each : {Case{{5, 10}, 0, ""},
                           {{35, 10}, 6, "to the city"},
                           {{65, 10}, 12, "to the city"},
                           {{145, 10}, 28, ""},
                           {{155, 10}, -1, ""},
                           {{35, 25}, -1, ""}}) {
    EXPECT_EQ(label->CharacterAt(each.point), each.character) << each.point.x;
    EXPECT_EQ(label->UnderlinedAt(each.point), each.underlined) << each.point.x;
  }
  label->GetNode().SetLocalPosition({1000, 0});
  label->GetNode().SetLocalScale({2, 2, 2});
  // Less the position and halved by the scale this is (35, 10), a point inside the run as tested
  // above.
  EXPECT_EQ(label->UnderlinedAtWorld({1070, 20, 0}), "to the city");
}

TEST_F(KitLabelTest, DrawsAStrokeBelowUnderlinedCharacters) {
  label->SetOverflow(KitOverflow::ResizeHeight);
  label->SetPivot(KitPivot::BottomLeft);
  label->SetSize(30, 0);
  // The upper line "abc" covers y 20 to 40 and the d stands alone at 0. The space where the line
  // wraps gets no stroke, and the d's stroke takes the colour of its letter.
  label->SetText("a[u]bc <color=#FF0000>d[-][/u]");  // wraps before the d
  MeshBuilder mesh;
  label->BuildMesh(mesh);
  std::vector<std::pair<Rectangle, Colour32>> strokes;
  // Each quad has four vertices, with corners 0 and 2 opposite each other. A height of 2 tells the
  // strokes from the letters.
  for (int32_t first = 0; first < mesh.VertexCount(); first += 4) {
    const auto place = [&](int32_t corner) { return static_cast<Vector2>(mesh.Vertex(first + corner).position); };
    const Vector2 size = place(2) - place(0);
    if (size.y == 2) strokes.push_back({{place(0).x, place(0).y, size.x, size.y}, mesh.Vertex(first).colour});
  }
  const Colour32 white = Colour::White, red = Colour::Red;
  EXPECT_THAT(strokes, testing::UnorderedElementsAreArray(std::vector<std::pair<Rectangle, Colour32>>{
                           {{10, 20, 10, 2}, white}, {{20, 20, 10, 2}, white}, {{0, 0, 10, 2}, red}}));
}

TEST_F(KitLabelTest, StrokesAreWholePixelsThick) {
  auto* root = world.Make("root")->Add<KitRoot>();
  // Below a root a unit is no longer a pixel, so the thickness has to follow the screen's height.
  label->GetNode().SetParent(&root->GetNode(), false);
  label->SetText("[u]a[/u]");
  for (const int32_t height : {480, 720, 1080}) {
    Screen::current.height = height;
    MeshBuilder mesh;
    label->BuildMesh(mesh);
    // The one letter takes the first four vertices, so the next four are its stroke.
    const float thickness = mesh.Vertex(6).position.y - mesh.Vertex(4).position.y;
    const float pixels = std::abs(thickness) / root->UnitsPerPixel();
    // Compares with the nearest whole number but at least 1, so a stroke can't vanish on a low
    // screen.
    EXPECT_NEAR(pixels, std::max(std::round(pixels), 1.0f), 1e-3f) << height;
  }
}

TEST_F(KitLabelTest, ReadsOnlyTagsThatMeanSomething) {
  label->SetOverflow(KitOverflow::ResizeFreely);
  struct Case {
    std::string_view text, shown;
  };
  // A closing tag counts only while something is open: the second [/b] and the [-] without a
  // colour are shown as they stand, as is the unknown [x]. An opening tag needs no closing one.
  for (const Case& each : {Case{"<color=#FF0000>red[-] rest", "red rest"},
                           {"[b]bold[/b][/b]", "bold[/b]"},
                           {"[-] [x] a[", "[-] [x] a["},
                           {"[u]never closed", "never closed"}}) {
    label->SetText(each.text);
    EXPECT_EQ(label->RevealedText(), each.shown);
    EXPECT_EQ(label->Width(), static_cast<int32_t>(each.shown.size()) * 10) << each.text;
  }
  label->SetHasMarkup(false);
  label->SetText("[b]x[/b]");
  EXPECT_EQ(label->RevealedText(), "[b]x[/b]");
}

TEST_F(KitLabelTest, IsWrittenCharacterByCharacter) {
  label->SetText("[b]a\U0001F600[/b]bc");
  auto* writer = label->GetNode().Add<KitTypewriter>();
  writer->SetCharactersPerSecond(10);
  int finished = 0;
  writer->Finished().Add([&] { ++finished; });
  // The text is hidden as soon as the writer is added, before the first step.
  EXPECT_EQ(label->RevealedText(), "");
  // A quarter of a second at 10 a second gives two characters. The emoji counts as one and the
  // tags as none. Game time stays at 0; the writer goes by the last argument.
  world.Step(1, 0, 0.25);
  EXPECT_EQ(label->RevealedText(), "a\U0001F600");
  world.Step(1, 0, 0.25);
  EXPECT_EQ(label->RevealedText(), "a\U0001F600bc");
  EXPECT_EQ(finished, 1);
  writer->Reset();
  EXPECT_EQ(label->RevealedText(), "");
  writer->Finish();
  // The second call finds the writing done and doesn't tell of it again, so the count rises by
  // one. A revealed count of -1 stands for the whole text.
  writer->Finish();
  EXPECT_EQ(label->RevealedCount(), -1);
  EXPECT_EQ(finished, 2);
}

TEST_F(KitLabelTest, TheMeshHasTheRevealedCharactersAndTheTagsAroundThem) {
  label->SetOverflow(KitOverflow::ResizeFreely);
  label->SetText("[b]ab[/b]c[i]d[/i]");
  std::vector<int32_t> units;
  // Every character of a shown tag has a quad of its own. With 0 revealed there is the opening
  // [b], 3 quads; with 2 there are 3 + 2 + 4 = 9, as the closing tag follows its last letter at
  // once; the third brings the c and the [i], making 13.
  for (const int32_t revealed : {0, 1, 2, 3, 4}) {
    label->SetRevealedCount(revealed);
    MeshBuilder mesh;
    label->BuildMesh(mesh);
    units.push_back(mesh.VertexCount() / 4);
  }
  EXPECT_EQ(units, (std::vector<int32_t>{3, 4, 9, 13, 18}));
}

TEST_F(KitLabelTest, ShowsEmojiOfTheirSource) {
  struct Source final : KitEmojiSource {
    Texture* MainTexture() override { return nullptr; }
    std::shared_ptr<KitSymbol> MatchEmoji(const std::string&, int32_t offset, int32_t) override {
      // The emoji stands at 4 in the text, after the three characters of the tag and the a.
      return offset == 4 ? std::make_shared<KitSymbol>(KitSymbol{"\U0001F600", "1f600"}) : nullptr;
    }
  } source;
  KitEmojiSource::current = &source;
  label->SetOverflow(KitOverflow::ResizeFreely);
  label->SetPivot(KitPivot::BottomLeft);
  label->SetText("[b]a\U0001F600[/b]");
  EXPECT_TRUE(label->FindEmoji().empty());
  label->SetUsesEmoji(true);
  const auto emoji = label->FindEmoji();
  ASSERT_EQ(emoji.size(), 1u);
  EXPECT_EQ(emoji[0].symbol->spriteName, "1f600");
  // It begins after the a, 10 wide, and takes a square as large as the font size.
  EXPECT_EQ(emoji[0].place, (Rectangle{10, 0, 20, 20}));
  // The source lives only as long as this function, so it must not stay current after it.
  KitEmojiSource::current = nullptr;
}

TEST_F(KitLabelTest, WritesInPicturesOfAnAtlas) {
  auto* texture = New<Texture2D>(64, 32);
  auto* atlas = New<SpriteAtlas>();
  std::vector<Ref<Sprite>> sprites;
  for (const auto& [name, width] : std::map<std::string, float>{{"one", 8}, {"smile", 24}}) {
    sprites.emplace_back(Sprite::Make(texture, {0, 0, width, 16}));
    sprites.back()->SetName(name);
  }
  atlas->SetSprites(sprites);
  // Makes a row of three black pixels and a white one at x 4. The solid point must be the middle
  // of the white one, hence the halves below.
  for (int32_t x = 2; x < 6; ++x) texture->SetPixel(x, 3, x == 4 ? Colour::White : Colour::Black);
  const std::string text =
      "atlas Numbers\nsize 16 20 4\ncharacter 32 - 6\ncharacter 49 one 10\nsymbol :) smile\nsymbol :( frown\n";
  const std::string path = "numbers.kitfont";
  const auto find = [&](std::string_view, const ClassInfo&) -> Asset* { return atlas; };
  const AssetFinder finder = find;
  Ref<Asset> place;
  // The entry in the sixth line names a picture that the atlas lacks. That is logged with its
  // line, and the font is loaded all the same.
  auto* font = static_cast<KitFont*>(KitFont::Load({path, {text.begin(), text.end()}, finder, place}));

  EXPECT_EQ(world.log.Texts(), std::vector<std::string>{"numbers.kitfont:6: the atlas has no sprite \"frown\""});
  EXPECT_EQ(font->SolidPoint(), Vector2(4.5f / 64, 3.5f / 32)) << "lines have the colour of its letters";

  label->SetBitmapFont(font);
  EXPECT_EQ(label->TrueTypeFont(), nullptr);
  EXPECT_EQ(label->GetTexture(), texture);
  label->SetOverflow(KitOverflow::ResizeFreely);
  label->SetFontSize(32);
  label->SetText("11:)1");
  // The font is described at size 16, so at 32 all is doubled: a 1 advances by 20, the picture
  // takes 48 and a line is 40 high.
  EXPECT_EQ(label->Width(), 3 * 20 + 48);
  EXPECT_EQ(label->Height(), 40);
  label->SetPivot(KitPivot::BottomLeft);
  // The picture covers 40 to 88, so 95 lies in the last 1, which is character 4 after two digits
  // and the two characters of the symbol.
  EXPECT_EQ(label->CharacterAt({95, 10}), 4) << "the picture counts as its two characters";
  EXPECT_TRUE(font->Symbols()[0].IsValid(atlas));
  EXPECT_FALSE((KitSymbol{":(", "frown"}).IsValid(atlas));
}

TEST(KitHudText, RisesFadesAndUsesItsLabelsAgain) {
  World world;
  auto* hud = world.Make("hud")->Add<KitHudText>();
  hud->SetEffect(KitTextEffect::Outline8);
  KitLabel* label = hud->Add("-120", Colour::Red, 1);
  EXPECT_EQ(label->Effect(), KitTextEffect::Outline8);
  world.Step(1, 1);
  EXPECT_EQ(label->GetNode().LocalPosition().y, 0);
  EXPECT_EQ(label->GetNode().LocalScale().x, 1);
  // The text stood still for the first second, as long as asked for in Add; the rise shows after
  // it.
  world.Step(1, 1.5);
  EXPECT_EQ(label->GetNode().LocalPosition().y, 20);
  EXPECT_EQ(label->GetNode().LocalScale().x, 1);
  // Reaches labels that are already showing, not just later ones.
  hud->SetEffect(KitTextEffect::None);
  EXPECT_EQ(label->Effect(), KitTextEffect::None);
  world.Step(1, 2);
  EXPECT_FALSE(hud->IsShowing());
  // The first text has gone by now, so its label is taken again, with its new text, instead of
  // making another.
  EXPECT_EQ(hud->Add("+5", Colour::Green), label);
  EXPECT_TRUE(label->IsShown());
}

}  // namespace
}  // namespace Engine
