#include "desktop/Scenes.h"
#include "desktop/drawing/GuiBatches.h"
#include "desktop/drawing/SceneBatches.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/render/Gui.h"
#include "engine/render/Texture.h"
#include "support/World.h"

using namespace Engine;

TEST(Batches, NeighboursWithOneTextureAndClipShareABatch) {
  World world;
  Node* canvas = MakeScreenCanvas();
  AddImage(canvas, {0, 0, 10, 10}, Colour::Red);
  AddImage(canvas, {10, 0, 10, 10}, Colour::Green);
  AddAt<RawImage>(canvas, {20, 0, 10, 10})->SetTexture(New<Texture2D>(2, 2));
  Node* masked = &AddAt<RectangleMask>(canvas, {100, 100, 50, 50})->GetNode();
  AddImage(masked, {0, 0, 10, 10}, Colour::Red);
  AddImage(masked, {500, 0, 10, 10}, Colour::Red);  // outside the mask
  AddImage(canvas, {0, 0, 10, 10}, Colour::Red)->GetNode().Add<CanvasGroup>()->SetAlpha(0);
  world.Step();

  Desktop::BatchList list;
  Desktop::SceneBatches::AddOverlay(list);
  std::vector<uint32_t> quads;
  for (const Desktop::Batch& batch : list.Batches()) quads.push_back(batch.indexCount / 6);
  EXPECT_THAT(quads, testing::ElementsAre(2, 1, 1));
  EXPECT_EQ(list.Vertices()[4].position, Vector3(10, 0, 0));
}

TEST(Batches, ADeveloperLabelThatIsTooWideStaysOnOneLine) {
  World world;
  world.Step();
  Gui::Label({0, 50, 300, 300}, "FPS:60.00 T:60", {Colour::Red, 55});
  Desktop::BatchList list;
  Desktop::AddGui(list);
  ASSERT_FALSE(list.Vertices().empty());
  EXPECT_GT(list.Vertices().back().position.x, 300);
}

TEST(Batches, ATrailFollowsItsNodeAndFadesWithTime) {
  World world;
  auto* camera = world.Make("camera")->Add<Camera>();
  auto* trail = world.Make("trail")->Add<TrailRenderer>();
  trail->time = 0.25f;
  Desktop::RendererBatches renderers;
  Desktop::BatchList list;
  const auto segmentsAfterMoveTo = [&](float x) {
    trail->GetNode().SetPosition({x, 0, 5});
    world.Step(1, 0.1);
    list.Clear();
    renderers.Add(*trail, *camera, nullptr, list);
    return list.Indices().size() / 6;
  };
  const std::vector counts = {segmentsAfterMoveTo(0), segmentsAfterMoveTo(1), segmentsAfterMoveTo(2),
                              segmentsAfterMoveTo(3)};
  EXPECT_THAT(counts, testing::ElementsAre(0, 1, 2, 2));
  trail->Clear();
  EXPECT_EQ(segmentsAfterMoveTo(4), 0u);
}
