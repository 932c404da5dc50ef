/*
 * Ships two bundles that both hold a picture called ruby, and checks that an image gets the one
 * from the bundle it named. The helper sets the picture on a fresh image, steps the world so that
 * it can arrive, and returns the sprite. Asking for the same bundle again must give the same
 * sprite.
 */
#include "assets/TestContent.h"
#include "assets/resources/ResMgr.h"
#include "engine/render/Sprite.h"
#include "engine/values/TypeInfo.h"
#include "ui/facade/canvas/Pictures.h"

namespace {

TEST(FacadeBundleSprites, AnImageGetsThePictureOfItsBundleOrKeepsTheOldOne) {
  GameWorld world;
  TestContent content{world};
  content.Ship("ui/UI/Gems/Red.assetbundle/ruby.png", SamplePicture());
  content.Ship("ui/UI/Rings/Red.assetbundle/ruby.png", SamplePicture());
  content.Start();
  ResMgr::Init();

  const auto spriteFrom = [&](std::string_view bundle) {
    Engine::Node* node = world.Make("image");
    const auto* image = node->Add<Engine::Image>();
    MVUINew::SetUGUIImage(bundle, "ruby", node);
    // The bundle has no such picture, so ruby must stay.
    MVUI::SetUGUIImage(bundle, "none", node);
    world.Step(5);
    return image->GetSprite();
  };
  const Engine::Sprite *gem = spriteFrom("UI/Gems/Red"), *ring = spriteFrom("UI/Rings/Red");
  ASSERT_TRUE(gem && ring);
  EXPECT_EQ(gem->Name(), "ruby");
  EXPECT_NE(gem->GetTexture(), ring->GetTexture());
  EXPECT_EQ(spriteFrom("UI/Gems/Red"), gem);
}

}  // namespace
