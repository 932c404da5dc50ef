/*
 * Tests the packing of rectangles into a fixed area and the runtime atlas of sprites. The packer
 * tests insert, pack and give back areas, checking exact places first and then random sequences
 * for overlaps. The atlas tests add sprites by name and look at the fill rate, which shows whether
 * room was given back. That atlas is one shared instance, and what it accepts also depends on the
 * device's ability to copy textures.
 */
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/render/Sprite.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"
#include "ui/widgets/atlas/MVDynamicAtlas.h"

namespace {

using DynamicAtlas::IntegerRectangle;
using DynamicAtlas::MVDynamicAtlas;
using DynamicAtlas::RectanglePacker;

// A packed rectangle is appended, so the count from before is its index. If the count hasn't
// grown, the rectangle found no place.
std::string PackOne(RectanglePacker& packer, int32_t width, int32_t height) {
  const int32_t before = packer.RectangleCount();
  packer.InsertRectangle(width, height, 0);
  if (packer.PackRectangles() == before) return "dropped";
  return std::to_string(packer.GetRectangle(before).x) + " " + std::to_string(packer.GetRectangle(before).y);
}

TEST(RectanglePacker, PlacesAsFarLeftAsItFits) {
  RectanglePacker packer(256, 256, 1);
  EXPECT_EQ(PackOne(packer, 100, 50), "0 0");
  // The padding of 1 is kept between neighbours: 50 + 1 = 51 here, and 51 + 50 + 1 = 102 for the
  // next one, which goes below although there is room to the right.
  EXPECT_EQ(PackOne(packer, 100, 50), "0 51");
  EXPECT_EQ(PackOne(packer, 60, 120), "0 102");
  EXPECT_EQ(PackOne(packer, 60, 120), "61 102");
  EXPECT_EQ(PackOne(packer, 200, 200), "dropped");
  EXPECT_EQ(PackOne(packer, 0, 5), "dropped");
  // The area includes the padding: 2 x 101 x 51 + 2 x 61 x 121 = 10302 + 14762 = 25064.
  EXPECT_EQ(packer.FilledArea(), 25064);

  packer.ReturnArea(packer.GetRectangle(1));
  EXPECT_EQ(PackOne(packer, 100, 50), "0 51");
}

TEST(RectanglePacker, SortingPacksTheWidestFirst) {
  RectanglePacker packer(256, 256, 0);
  // The width also serves as the id, so the order after packing can be read from the ids.
  for (const int32_t width : {20, 90, 50}) packer.InsertRectangle(width, 10, width);
  ASSERT_EQ(packer.PackRectangles(true), 3);
  EXPECT_EQ(packer.GetRectangleId(0), 90);
  EXPECT_EQ(packer.GetRectangleId(2), 20);
}

TEST(RectanglePacker, RandomPackingAndReturningNeverOverlaps) {
  for (const int32_t padding : {0, 1, 5}) {
    // The padding is the seed, so a failure comes back at the same step.
    Engine::Random random(padding);
    RectanglePacker packer(256, 200, padding);
    int32_t placed = 0;
    for (int step = 0; step < 3000; ++step) {
      // About two steps in five give an area back, so the free space breaks up while the packer
      // keeps filling it.
      if (packer.RectangleCount() > 0 && random.Below(0, 5) < 2) {
        packer.ReturnArea(packer.GetRectangle(random.Below(0, packer.RectangleCount())));
      } else if (PackOne(packer, random.Between(1, 70), random.Between(1, 70)) != "dropped") {
        ++placed;
        const IntegerRectangle added = packer.GetRectangle(packer.RectangleCount() - 1);
        ASSERT_TRUE(added.x >= 0 && added.y >= 0 && added.right() <= 256 && added.bottom() <= 200);
        // Comparing the newest with the others is enough, since those were compared when they were
        // added.
        for (int32_t index = 0; index + 1 < packer.RectangleCount(); ++index) {
          const IntegerRectangle other = packer.GetRectangle(index);
          ASSERT_TRUE(added.x >= other.right() + padding || other.x >= added.right() + padding ||
                      added.y >= other.bottom() + padding || other.y >= added.bottom() + padding)
              << "step " << step << " with padding " << padding;
        }
      }
    }
    // A packer that dropped nearly everything would never overlap, so a fair number must have been
    // placed.
    EXPECT_GT(placed, 1000);
    while (packer.RectangleCount() > 0) packer.ReturnArea(packer.GetRectangle(0));
    EXPECT_EQ(packer.FilledArea(), 0);
  }
}

class RuntimeAtlas : public testing::Test {
 protected:
  RuntimeAtlas() { Engine::Device::current.textureCopy = Engine::TextureCopy::Basic; }

  static Engine::Sprite* MakeSprite(int32_t width, int32_t height,
                                    Engine::TextureFormat format = MVDynamicAtlas::AtlasFormat) {
    return Engine::Sprite::Make(Engine::New<Engine::Texture2D>(width, height, format), {0, 0, 1, 1});
  }

  World world;
  // Declared after `world`, so the shared instance is first asked for when the world exists.
  MVDynamicAtlas& atlas = MVDynamicAtlas::Instance();
};

TEST_F(RuntimeAtlas, PacksOnlySmallSpritesOfItsFormat) {
  Engine::Sprite* large = MakeSprite(512, 512);
  atlas.AddSprite("large", large);
  atlas.AddSprite("small", MakeSprite(511, 512));
  atlas.AddSprite("other", MakeSprite(8, 8, Engine::TextureFormat::Rgba32));
  EXPECT_EQ(atlas.GetSprite("large"), large);
  // One side below 512 is enough to be packed. The 512 x 512 sprite is handed back as it came, and
  // the one in another format isn't kept.
  EXPECT_EQ(atlas.GetSprite("small")->GetRectangle(), (Engine::Rectangle{0, 0, 511, 512}));
  EXPECT_EQ(atlas.GetSprite("small")->GetTexture()->Width(), 2048);
  EXPECT_FALSE(atlas.GetSprite("other"));

  // A small sprite in the right format is refused too when the device can't copy textures.
  Engine::Device::current.textureCopy = Engine::TextureCopy::None;
  atlas.AddSprite("uncopied", MakeSprite(8, 8));
  EXPECT_FALSE(atlas.GetSprite("uncopied"));
}

TEST_F(RuntimeAtlas, ReplacedAndDisposedSpritesGiveTheirRoomBack) {
  atlas.AddSprite("a", MakeSprite(255, 255));
  const Engine::Ref<Engine::Sprite> first = atlas.GetSprite("a");
  // A sprite of 255 and its padding take 256 x 256, 1/64 of the 2048 x 2048 texture. 70
  // replacements would overrun the 64 places if the old ones kept theirs.
  for (int i = 0; i < 70; ++i) atlas.AddSprite("a", MakeSprite(255, 255));
  world.Step();
  EXPECT_FALSE(first);
  EXPECT_EQ(atlas.GetFillRate(), 1.0f / 64);
  atlas.Dispose();
  EXPECT_EQ(atlas.GetFillRate(), 0);
  EXPECT_FALSE(atlas.GetSprite("a"));
}

TEST_F(RuntimeAtlas, EvictsTheOldestThatNoActiveNodeShows) {
  for (int i = 0; i < 45; ++i) atlas.AddSprite(std::to_string(i), MakeSprite(255, 255));
  Engine::Node* hidden = world.Make("hidden");
  hidden->SetActive(false);
  // Asking with a node registers it as a user of the sprite. Only an active node protects its
  // sprite, so "0" stays and "1" may go.
  atlas.GetSprite("0", world.Make("shown"));
  atlas.GetSprite("1", hidden);
  atlas.AddSprite("new", MakeSprite(255, 255));
  // Adding "new" evicts thirteen sprites, "1" to "13": 45 - 13 + 1 = 33. "0" is older than those
  // but is being shown.
  EXPECT_EQ(atlas.GetFillRate(), 33.0f / 64);
  EXPECT_TRUE(atlas.GetSprite("0") && atlas.GetSprite("14") && atlas.GetSprite("new"));
  EXPECT_FALSE(atlas.GetSprite("1") || atlas.GetSprite("13"));
}

}  // namespace
