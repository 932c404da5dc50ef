/*
 * Turns small scenes into vertices, indices and batches and checks those lists, without opening a
 * window or reading pixels. Canvas graphics are gathered by SceneBatches::AddOverlay, developer
 * labels by AddGui, and single renderers by a RendererBatches object that gets a camera and
 * optional draw settings. A test makes its World first, then the nodes, and steps the world where
 * the result depends on layout or time. Tests that draw repeatedly clear their BatchList or make a
 * new one before each draw, so that counts don't add up.
 */
#include "desktop/Scenes.h"
#include "desktop/drawing/GuiBatches.h"
#include "desktop/drawing/SceneBatches.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/content/Resources.h"
#include "engine/render/Gui.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "support/Repository.h"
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
  // Red and green make the first batch of two quads. The RawImage brings another texture and the
  // masked image another clip, so both stand alone. The image at x = 500 and the one with alpha 0
  // add nothing.
  EXPECT_THAT(quads, testing::ElementsAre(2, 1, 1));
  // With four vertices to a quad, the fifth is the first corner of the green image.
  EXPECT_EQ(list.Vertices()[4].position, Vector3(10, 0, 0));
}

TEST(Batches, ADeveloperLabelThatIsTooWideStaysOnOneLine) {
  World world;
  world.Step();
  Gui::Label({0, 50, 300, 300}, "FPS:60.00 T:60", {Colour::Red, 55});
  Desktop::BatchList list;
  Desktop::AddGui(list);
  ASSERT_FALSE(list.Vertices().empty());
  // A wrapped text would end to the left of its right edge at 300.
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
  // One point makes no segment. Steps of 0.1 s leave points aged 0, 0.1 and 0.2 within the 0.25 s,
  // hence two segments at most.
  EXPECT_THAT(counts, testing::ElementsAre(0, 1, 2, 2));
  trail->Clear();
  EXPECT_EQ(segmentsAfterMoveTo(4), 0u);
}

// A march across the map has a point every few millimetres.
TEST(Batches, ALongRouteIsDrawnFromItsBends) {
  World world;
  auto* camera = world.Make("camera")->Add<Camera>();
  auto* line = world.Make("route")->Add<LineRenderer>();
  const std::vector<Vector3> corners = {{-60, 0, 20}, {10, 0, 20}, {10, 0, 50.0021f}, {300, 0, 90}};
  std::vector<Vector3> points;
  for (size_t leg = 0; leg + 1 < corners.size(); ++leg) {
    const Vector3 way = corners[leg + 1] - corners[leg];
    // A leg adds its start but not its end, which the next leg or the last corner supplies, so no
    // corner is doubled.
    for (float t = 0; t < 1; t += 0.01f / way.Length()) points.push_back(corners[leg] + way * t);
  }
  points.push_back(corners.back());
  line->SetPoints(points);
  Gradient travelled;
  travelled.mode = GradientMode::Stepped;
  travelled.SetKeys({}, {{0.5f, 0.4f}, {1, 1}});
  line->SetGradient(travelled);

  Desktop::RendererBatches renderers;
  Desktop::BatchList list;
  const auto draw = [&] {
    list.Clear();
    renderers.Add(*line, *camera, nullptr, list);
    return list.Vertices();
  };
  ASSERT_GT(points.size(), 30'000u);
  EXPECT_LT(draw().size(), 100u);
  for (const Vector3 corner : corners) {
    const auto isNear = [&](const Desktop::Vertex& vertex) { return (vertex.position - corner).Length() < 1; };
    EXPECT_TRUE(std::ranges::any_of(draw(), isNear)) << corner.x;
  }
  // The colour changes within one step of its place.
  const float step = 1.01f / static_cast<float>(points.size() - 1);
  // The alpha steps from 0.5 to 1 at 0.4 of the length, far from any bend, so the simplified line
  // needs vertices on both sides of that place.
  float lastPale = 0, firstOpaque = 1;
  for (const Desktop::Vertex& vertex : draw()) {
    if (vertex.colour.a < 255) lastPale = std::max(lastPale, vertex.texture.x);
    if (vertex.colour.a == 255) firstOpaque = std::min(firstOpaque, vertex.texture.x);
  }
  EXPECT_NEAR(lastPale, 0.4f, step);
  EXPECT_NEAR(firstOpaque, 0.4f, step);

  const size_t before = draw().size();
  line->SetPoint(1000, {0, 5, 20});
  const size_t withOneMoved = draw().size();
  EXPECT_GT(withOneMoved, before);
  // Scripts may keep the list and change it later.
  std::vector<Vector3>& kept = line->SharedPoints();
  // This draw sees the list unchanged, so the write below has to be noticed without another call
  // on the line.
  draw();
  kept[2000] = {0, 5, 20};
  EXPECT_GT(draw().size(), withOneMoved);
}

TEST(Batches, APlanarShadowDoesNotDrawItsCasterAgain) {
  World world;
  Resources::SetFolder(InRepository("content/resources"));
  auto* camera = world.Make("camera")->Add<Camera>();
  auto* caster = world.Make("caster")->Add<SpriteRenderer>();
  caster->SetSprite(Sprite::Make(New<Texture2D>(2, 2), {0, 0, 2, 2}));
  caster->SetSharedMaterial(New<Material>(Shader::Find("NewP/Character_ShowSpec")));
  Desktop::RendererBatches renderers;
  const auto countFor = [&](const std::string& lightMode) {
    Desktop::BatchList list;
    DrawSettings settings;
    settings.shaderTags = {lightMode};
    renderers.Add(*caster, *camera, &settings, list);
    return list.Batches().size();
  };
  EXPECT_EQ(countFor("UniversalForward"), 1u);
  EXPECT_EQ(countFor("ShadowPlanr"), 0u);
}
