#include <algorithm>

#include "engine/text/Text.h"

#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/SizeFitter.h"
#include "engine/content/Resources.h"
#include "engine/motion/Tweens.h"
#include "engine/text/module.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Writes nothing as it was given.
class Shouting : public Text {
 public:
  static void Describe(TypeInfo<Shouting>& type) { type.Base<Text>(); }
  const std::u16string& Units() override {
    m_shown = WrittenUnits() + u"!";
    return m_shown;
  }

 private:
  std::u16string m_shown;
};

class TextComponentTest : public CanvasWorld {
 protected:
  template <class T = Text>
  T* Write(std::string_view text, Vector2 size) {
    T* shown = Show<T>("text", size);
    shown->SetFont(Font::TestFont());
    shown->SetFontSize(20);
    shown->SetText(text);
    return shown;
  }
};

TEST_F(TextComponentTest, EachUnitHasItsQuadAndPicturesFollow) {
  Text* text = Write("a<quad material=1 size=18>", {100, 20});
  EXPECT_EQ(text->PreferredWidth(), 28);
  EXPECT_EQ(text->PreferredHeight(), 20);
  text->UpdateMesh();
  const std::vector<CanvasVertex>& vertices = text->GetMesh().Vertices();
  ASSERT_EQ(vertices.size(), 108u);
  EXPECT_EQ(Vector2(vertices[0].position), Vector2(-50, 10)) << "around the pivot in the middle";
  EXPECT_EQ(Vector2(vertices[2].position), Vector2(-40, -10));
  EXPECT_EQ(vertices[105].position.x - vertices[104].position.x, 18);
  EXPECT_EQ(text->UnitAt({-41, 0}), 1);
}

TEST_F(TextComponentTest, ListenersMayChangeWhatTheyHearOf) {
  Text* text = Write("", {100, 20});
  world.Step();
  bool isAnswering = false;
  std::vector<std::string> heard;
  text->GeometryChanged().Add([&] {
    if (std::exchange(isAnswering, true)) return;
    heard.push_back(text->GetText());
    std::u16string units = text->WrittenUnits();
    std::ranges::replace(units, u' ', u'\u00A0');
    text->SetUnits(units);
    isAnswering = false;
  });
  text->SetText("a b");
  EXPECT_EQ(text->GetText(), "a\u00A0b") << "at once";
  text->SetText("a b");
  text->SetText("a\u00A0b");
  text->SetColour(Colour::Red);
  text->SetFontSize(30);
  text->Rect().SetSize({50, 60});
  EXPECT_EQ(heard, (std::vector<std::string>{"a b", "a b", "a\u00A0b", "a\u00A0b", "a\u00A0b"}));
  world.Step();
  EXPECT_EQ(text->GetMesh().VertexCount(), 12);
  EXPECT_EQ(text->GetMesh().Vertex(0).colour, Colour32(255, 0, 0, 255));
}

TEST_F(TextComponentTest, WhatIsLaidOutMayBeAnotherText) {
  auto* text = Write<Shouting>("ab", {100, 20});
  auto* fitter = text->GetNode().Add<SizeFitter>();
  fitter->SetHorizontalFit(SizeFit::Preferred);
  fitter->SetVerticalFit(SizeFit::Preferred);
  world.Step();
  EXPECT_EQ(text->GetText(), "ab!");
  EXPECT_EQ(text->WrittenUnits(), u"ab");
  EXPECT_EQ(text->Rect().Size(), Vector2(30, 20));
  EXPECT_EQ(text->GetMesh().VertexCount(), 12);
  text->SetText("abcd");
  world.Step();
  EXPECT_EQ(text->Rect().Size(), Vector2(50, 20));
}

TEST_F(TextComponentTest, IsLaidOutOnlyWhenSomethingChanged) {
  Text* text = Write("some words", {60, 40});
  world.Step();
  const int32_t layouts = text->LaidOut().Layouts();
  text->SetText("some words");
  text->Rect().SetAnchoredPosition({10, 10});
  world.Step(3);
  EXPECT_EQ(text->LaidOut().Layouts(), layouts);
}

TEST_F(TextComponentTest, FollowsTheTextureOfItsFont) {
  DescribeText(ClassRegistry::Instance());
  Resources::SetFolder("/usr/share/fonts/truetype/dejavu");
  auto* font = Resources::Load<Font>("DejaVuSans");
  ASSERT_NE(font, nullptr);
  Text* text = Write("word", {200, 40});
  text->SetFont(font);
  world.Step();
  // Another text fills the texture until it has to be rebuilt.
  const int32_t version = font->TextureVersion();
  Text* other = Write("the quick brown fox", {4000, 400});
  other->SetFont(font);
  for (int32_t size = 30; font->TextureVersion() == version; ++size) {
    other->SetFontSize(size);
    world.Step();
  }
  const auto hasPictureOfSize = [&](int32_t size) {
    Glyph glyph;
    return font->FindGlyph('w', size, FontStyle::Normal, glyph) && text->GetMesh().Vertex(0).texture == glyph.topLeft;
  };
  EXPECT_TRUE(hasPictureOfSize(19));
  SetScreen(2560, 1440);
  world.Step();
  EXPECT_TRUE(hasPictureOfSize(38)) << "on a larger screen";
  EXPECT_EQ(text->MainTexture(), font->GetTexture());
}

TEST_F(TextComponentTest, IsWrittenOutCharacterByCharacter) {
  Text* text = Write("before", {200, 40});
  const TweenHandle tween = text->WriteOut("<b>ab</b>cd", 1);
  EXPECT_EQ(text->GetText(), "");
  world.Step(2, 0.25);
  EXPECT_EQ(text->GetText(), "<b>ab</b>");
  Tweens::Kill(text);
  world.Step(4, 0.25);
  EXPECT_EQ(text->GetText(), "<b>ab</b>");
  text->WriteOut("abcd", 1);
  world.Step(5, 0.25);
  EXPECT_EQ(text->GetText(), "abcd");
}

}  // namespace
}  // namespace Engine
