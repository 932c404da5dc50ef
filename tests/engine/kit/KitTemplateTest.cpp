/*
 * Checks that components described in a template get their values, and that the emoji atlas in the
 * repository has what the code expects. The first test reads a template from a string, with a
 * finder that stands in for stored assets; the second loads the real atlas through Resources.
 */
#include <gtest/gtest.h>

#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/kit/KitSymbol.h"
#include "engine/kit/KitTween.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "support/EngineClasses.h"
#include "support/Repository.h"
#include "support/World.h"

namespace Engine {
namespace {

// The label has no size here: its overflow makes it take the size of its text when the copy
// appears. The tween is switched off, so that it doesn't change the label's alpha by itself.
constexpr const char* kWindow = R"(<Node name="window">
  <Engine.KitPanel alpha="0.5" clipping="Soft" baseRegion="0 0 400 300" />
  <Engine.KitPlayTween includesBelow="true" />
  <Node name="title" position="0 100 0">
    <Engine.KitLabel text="[b]Shop[/b]" font="test" fontSize="20" overflow="ResizeFreely" pivot="TopCentre" colour="#FF0000FF" />
    <Engine.KitAlphaTween duration="0.5" from="0" style="PingPong" enabled="false" />
  </Node>
</Node>
)";

TEST(KitTemplate, GivesWidgetsTheirLook) {
  World world;
  EngineClasses();
  const Template* content = ReadTemplate(
      kWindow, "window.template",
      [](std::string_view path, const ClassInfo&) -> Asset* { return path == "test" ? Font::TestFont() : nullptr; });
  Node* window = Instantiate(*content);
  EXPECT_EQ(window->Get<KitPanel>()->Clipping(), KitClipping::Soft);
  EXPECT_EQ(window->Get<KitPanel>()->ViewSize(), Vector2(400, 300));
  auto* label = window->GetBelow<KitLabel>();
  EXPECT_EQ(label->RevealedText(), "Shop");
  EXPECT_EQ(label->GetColour(), Colour::Red);
  // The four letters shown are 10 wide each, and the tags take no room.
  EXPECT_EQ(label->Width(), 40) << "measured when it appears";
  // The label hangs from its pivot at the top, so its upper edge lies at the node's own height,
  // 100.
  EXPECT_EQ(KitBounds::InOwnSpace(*window).Max().y, 100);
  const auto* tween = window->GetBelow<KitAlphaTween>();
  EXPECT_EQ(tween->Style(), KitTweenStyle::PingPong);
  EXPECT_FALSE(tween->IsEnabled());
}

TEST(KitTemplate, EmojiHaveTheirAtlas) {
  World world;
  EngineClasses();
  Resources::SetFolder(InRepository("content/resources"));
  const auto* atlas = Resources::Load<SpriteAtlas>("Atlas/EmojiAtlas");
  ASSERT_NE(atlas, nullptr);
  // The sprite is named after the character's code in hexadecimal.
  EXPECT_TRUE((KitSymbol{"\u2764", "2764"}.IsValid(atlas)));
  // Depends on the stored picture itself, so replacing the atlas may change this width.
  EXPECT_EQ(atlas->Find("default_emoji")->GetTexture()->Width(), 96);
}

}  // namespace
}  // namespace Engine
