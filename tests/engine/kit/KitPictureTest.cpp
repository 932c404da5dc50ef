/*
 * Checks what a picture takes from its atlas and which material it is drawn with. A sprite is
 * looked up by name in the atlas, and its border and size come from there. Pictures with one
 * shader share a drawn material until somebody asks one of them for its own through GetMaterial.
 */
#include "engine/kit/KitPicture.h"

#include <gtest/gtest.h>

#include "engine/content/Instantiate.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "support/World.h"

namespace Engine {
namespace {

TEST(KitPicture, ShowsAnEntryOfItsAtlas) {
  World world;
  auto* texture = New<Texture2D>(64, 64);
  auto* button = Sprite::Make(texture, {0, 0, 30, 20}, {0.5f, 0.5f}, 100, {4, 5, 6, 7});
  button->SetName("button");
  auto* atlas = New<SpriteAtlas>();
  int changes = 0;
  atlas->Changed().Add([&] { ++changes; });

  auto* sprite = world.Make("sprite")->Add<KitSprite>();
  sprite->SetAtlas(atlas);
  sprite->SetSpriteName("button");
  EXPECT_EQ(sprite->GetSprite(), nullptr);
  // The name was set while the atlas was empty. Filling the atlas is enough for the picture to
  // find its sprite, without setting the name again.
  atlas->SetSprites({button});
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(sprite->GetTexture(), texture);
  EXPECT_EQ(sprite->Border(), Vector4(4, 5, 6, 7));
  sprite->TakeNativeSize();
  EXPECT_EQ(sprite->LocalSize(), Vector2(30, 20));

  sprite->SetSize(3, 50);
  EXPECT_EQ(sprite->Width(), 3);
  // The horizontal borders are 4 and 6, so a sliced picture can't be narrower than 10. The 3 was
  // accepted before, as a simple picture has no such limit.
  sprite->SetDrawType(KitDrawType::Sliced);
  EXPECT_EQ(sprite->Width(), 10) << "the border needs room";
  sprite->SetFillAmount(1.5f);
  EXPECT_EQ(sprite->FillAmount(), 1);
}

TEST(KitPicture, OnesWithTheSameShaderHaveMaterialsOfTheirOwnForWhoeverAsks) {
  World world;
  auto* shader = New<Shader>();
  const auto make = [&] {
    auto* picture = world.Make("picture")->Add<KitTexture>();
    picture->SetShader(shader);
    return picture;
  };
  KitTexture *plain = make(), *other = make(), *coloured = make();
  EXPECT_EQ(plain->DrawnMaterial(), other->DrawnMaterial()) << "they are drawn together";
  // Asking gives this picture a material of its own, so the red doesn't reach the shared one.
  coloured->GetMaterial()->SetMainColour(Colour::Red);
  EXPECT_EQ(coloured->GetMaterial(), coloured->DrawnMaterial());
  EXPECT_FALSE(plain->DrawnMaterial()->IsSet("_Color"));

  auto* copy = Instantiate(coloured->GetNode())->Get<KitTexture>();
  EXPECT_EQ(copy->DrawnMaterial()->MainColour(), Colour::Red);
  // The copy took over the red, but its material is separate from the original's.
  copy->GetMaterial()->SetMainColour(Colour::Blue);
  EXPECT_EQ(coloured->DrawnMaterial()->MainColour(), Colour::Red);
  // Setting the shader, even the same one, drops the own material and returns to the shared one.
  coloured->SetShader(shader);
  EXPECT_EQ(coloured->DrawnMaterial(), plain->DrawnMaterial());
}

}  // namespace
}  // namespace Engine
