/*
 * Checks how emoji in label texts are recognised, replaced and given pictures, and that a font
 * animation puts its label back afterwards. Positions and lengths count UTF-16 units, so an emoji
 * such as 1F600 takes two. The provider is one shared instance that remembers the text it matched
 * last and draws its pictures from an atlas.
 */
#include "engine/content/Resources.h"
#include "engine/render/Sprite.h"
#include "ui/facade/FacadeWorld.h"
#include "ui/legacy/text/DefaultEmojiProvider.h"
#include "ui/legacy/text/MyFontAnimation.h"

namespace {

using Engine::Vector3;
using Provider = DefaultEmojiProvider;

using LabelExtras = FacadeWorld;

TEST_F(LabelExtras, EmojiAreFilteredOrReplaced) {
  const std::string cases[][3] = {
      // text, filtered, with unknown ones replaced
      {"A\u2764\uFE0FB", "AB", "A\u2764B"},
      {"😀x😎\u200D\u2600\uFE0Ey", "xy", "😀x😀😀y"},
      {"1\u20E3\U00020000", "1\U00020000", "1\U00020000"},
      {"", "", ""},
  };
  // Selectors, joiners and keycap marks disappear in both columns. The heart has a picture and
  // stays, 1F60E and 2600 have none and become 1F600, and 20000 is kept because it is no emoji,
  // although it takes two units.
  for (const auto& [text, filtered, replaced] : cases) {
    EXPECT_EQ(Provider::FilterEmoji(text), filtered);
    EXPECT_EQ(Provider::instance()->ConvertNotExistEmoji2Default(text), replaced);
  }
  EXPECT_EQ(world.Run(R"(
    local P = DefaultEmojiProvider
    local answers = {P.StringContainsEmoji('1\u{20E3}', 0), P.StringContainsEmoji('1\u{20E3}', 0, 0),
                     P.StringContainsEmoji('', 0), P.IsNullOrEmpty(nil), P.IsNullOrEmpty({1}),
                     P.IsNullOrEmpty(P.instance:GetEmojisDict()), P.mainTexture ~= nil,
                     P.ConvertCharStr2Unicode('A\u{E9}\u{1F600}', 'ascii', false)}
    for index, answer in ipairs(answers) do answers[index] = tostring(answer) end
    return table.concat(answers, ' '))"),
            "true false false true false false true A E9 1F600");
}

TEST_F(LabelExtras, MatchesBelongToTheTextThatIsAskedAbout) {
  Provider& provider = *Provider::instance();
  EXPECT_EQ(provider.MatchEmoji("😀", 0, 2)->spriteName, "1f600");
  EXPECT_EQ(provider.GetMatchIndexEmojiLength(1), 2);
  provider.CheckEmojiMatches("abc😎");
  // The provider now remembers a text with an emoji at 3; neither of the next two answers may come
  // from there.
  EXPECT_TRUE(provider.MatchEmoji("😀", 0, 2));
  EXPECT_FALSE(provider.MatchEmoji("😀", 3, 2));

  auto* atlas = Engine::Resources::Load<Engine::SpriteAtlas>("Atlas/EmojiAtlas");
  Engine::Sprite* only = Engine::Sprite::Make(provider.MainTexture(), {0, 0, 32, 32});
  only->SetName("1f60e");
  atlas->SetSprites({only});
  // 1F600 has lost its picture, and with it the unknown emoji lose their replacement, so the text
  // below stays as it is.
  EXPECT_FALSE(provider.MatchEmoji("😀", 0, 2));
  EXPECT_EQ(provider.ConvertNotExistEmoji2Default("😎😁"), "😎😁");
}

TEST_F(LabelExtras, LabelsFindTheirEmoji) {
  Provider::ServeLabels();
  auto* label = root->Add<Engine::KitLabel>();
  label->SetOverflow(Engine::KitOverflow::ResizeFreely);
  label->SetUsesEmoji(true);
  label->SetText("a😀b😎");
  const auto found = label->FindEmoji();
  ASSERT_EQ(found.size(), 2);
  // The letter a is unit 0, the first emoji 1 and 2, and b is 3.
  EXPECT_EQ(found[1].unit, 4);
  EXPECT_EQ(found[1].symbol->spriteName, "default_emoji");
}

TEST_F(LabelExtras, AFontAnimationLeavesItsLabelAsItWas) {
  auto* label = root->Add<Engine::KitLabel>();
  label->SetFontSize(20);
  label->SetSize(120, 30);
  label->SetPivot(Engine::KitPivot::TopLeft);
  root->SetLocalScale({2, 2, 2});
  world.SetGlobal("label", label);
  world.Run(R"(
    animation = root:AddComponent('MyFontAnimation')
    ends = 0
    animation.animationOver = function() ends = ends + 1 end
    animation:Init(label, 16, 48, 0.5, {'a', 'b', 'c'}, 0.75)
    animation:Play()
    animation:Play())");
  EXPECT_EQ(root->LocalScale(), Vector3());
  EXPECT_EQ(label->FontSize(), 48);

  std::string shown;
  for (int frame = 0; frame < 20; ++frame) {
    world.Step(1, 0.125);
    // A letter is noted when it first shows, so frames that repeat it add nothing.
    if (!shown.ends_with(label->Text())) shown += label->Text();
  }
  EXPECT_EQ(shown, "abc");
  // Play was called twice, but there was a single run and so a single end.
  EXPECT_EQ(world.Run("return ends"), "1");
  EXPECT_FALSE(root->Get<MyFontAnimation>());
  EXPECT_EQ(label->FontSize(), 20);
  EXPECT_EQ(label->LocalSize(), Engine::Vector2(120, 30));
  EXPECT_EQ(label->Pivot(), Engine::KitPivot::TopLeft);
  EXPECT_EQ(root->LocalScale(), Vector3(2, 2, 2));
}

}  // namespace
