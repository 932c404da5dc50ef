/*
 * Checks which part of the map a camera sees, how far it may move, and how that view is outlined
 * in the world and on the minimap. The camera fixture places two flat colliders below an eye at
 * height 30, so that each expected value follows from simple trigonometry. Tests tilt or move the
 * eye and read the results straight away, since they are computed from the current pose. The last
 * test stands apart and feeds the same four corners to both minimap components.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/device/Application.h"
#include "engine/device/Screen.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lines.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderRecord.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Numbers.h"
#include "support/GameWorld.h"
#include "worldmap/view/CameraViewportEditor.h"
#include "worldmap/view/MiniMapViewZone.h"
#include "worldmap/view/WorldMapCamera.h"

using Engine::Node;
using Engine::Vector3;

namespace {

// The camera looks straight down at (12.34, 20.05) of a map whose root stands at x = 100, and sees 4 x 2 units of it.
class MapCameraTest : public testing::Test {
 protected:
  MapCameraTest() {
    Engine::Screen::current.width = 2000;
    Engine::Screen::current.height = 1000;
    map->SetPosition({100, 0, 0});
    eye->SetLocalPosition({12.34f, 30, 20.05f});
    eye->SetLocalEuler({90, 0, 0});
    camera->isOrthographic = true;
    camera->orthographicSize = 1;
    AddSlab("cloud", 5);
    world.SetGlobal("ground", AddSlab("ground", 0));
    world.SetGlobal("view", view);
    // With all layers in the mask, only the press root tells the ground from the cloud that lies
    // above it.
    world.Run("view.PressRoot = ground view.LayerMask = -1 view:SetMaxMapCoords(1020, 480)");
  }

  // The box is 1 thick and centred half a unit below, which puts its upper face at the given
  // height. As a child of the map it moves with the root and reaches 200 units to each side.
  Node* AddSlab(const char* name, float top) {
    auto* slab = world.Make(name, map)->Add<Engine::BoxCollider>();
    slab->SetSize({400, 1, 400});
    slab->SetCentre({0, top - 0.5f, 0});
    return &slab->GetNode();
  }

  GameWorld world;
  Node *map = world.Make("map"), *eye = world.Make("eye", map);
  Engine::Camera* camera = eye->Add<Engine::Camera>();
  WorldMapCamera* view = eye->Add<WorldMapCamera>();
};

// The tolerance of 0.005 absorbs rounding in expected values given to two or three decimals.
MATCHER_P3(IsNearPoint, x, y, z, "") {
  *result_listener << arg.x << " " << arg.y << " " << arg.z;
  return Vector3::Distance(arg, Vector3(x, y, z)) < 0.005f;
}

}  // namespace

TEST_F(MapCameraTest, TheViewZoneIsWhatItSeesOfTheGroundWithAMargin) {
  // Ten map coordinates make one unit. The camera sees x from 10.34 to 14.34, or 103.4 to 143.4;
  // widened by one and rounded outwards this is 102 to 145. Likewise 190.5 to 210.5 becomes 189 to
  // 212.
  EXPECT_EQ(view->ViewZoneMapCoordsRect(), (Engine::IntRectangle{102, 189, 145 - 102, 212 - 189}));
  const Engine::Rectangle local = view->ViewZoneWorldPosRect(), global = view->WorldPosRect();
  EXPECT_THAT(Vector3(local.Min()), IsNearPoint(10.24, 18.95, 0));
  EXPECT_THAT(Vector3(local.Size()), IsNearPoint(4.1, 2.2, 0));
  EXPECT_THAT(Vector3(global.Max()), IsNearPoint(114.34, 21.05, 0));
  // The height 0 shows that the ray passed the cloud at height 5. The result is in world space,
  // hence 112.34 and not 12.34.
  EXPECT_THAT(view->GetRayCastHitPos({1000, 500}), IsNearPoint(112.34, 0, 20.05));
  // Half the seen width of 4 limits x, but along z only half the distance from the middle to the
  // edge counts: 1 / 2 = 0.5.
  EXPECT_NEAR(view->CameraConstrainOffsetXMax(), -2, 1e-3);
  EXPECT_NEAR(view->CameraConstrainOffsetZMin(), 0.5, 1e-3);
  EXPECT_NEAR(view->CameraConstrainOffsetZMax(), -0.5, 1e-3);
  // Both values lie beyond the new size and are cut to it; the text is 110 followed by 100.
  EXPECT_EQ(world.Run("view:SetMaxMapCoords(110, 100) return view.ViewZoneMapCoordsXMax .. view.ViewZoneMapCoordsYMin"),
            "110100");
}

TEST_F(MapCameraTest, TheSkyReachesToTheEdgesOfTheMap) {
  camera->isOrthographic = false;
  eye->SetLocalEuler({10, 0, 0});
  // Rays that miss the ground count as reaching the edge of the map instead of leaving the zone
  // empty.
  EXPECT_EQ(view->ViewZoneMapCoordsXMin(), 0);
  EXPECT_EQ(view->ViewZoneMapCoordsXMax(), 1020);
  EXPECT_EQ(view->ViewZoneMapCoordsYMax(), 480);
  // A miss yields the zero vector, which a caller cannot tell from a hit at the origin.
  EXPECT_EQ(view->GetRayCastHitPos({1000, 999}), Vector3());
  eye->SetLocalEuler({60, 0, 0});
  // This leads from the point looked at back to the camera: 30 / tan(60°) = 17.32 behind it.
  EXPECT_THAT(view->CameraLookingOffset(), IsNearPoint(0, 30, -17.32));
}

// Scripts keep the camera within the map by these.
TEST_F(MapCameraTest, ASideWithoutGroundDoesNotLimitTheCamera) {
  camera->isOrthographic = false;
  camera->fieldOfView = 40;
  eye->SetLocalEuler({30, 0, 0});
  // Half of the 40 degrees is 20, so the lowest ray falls at 30 + 20 = 50 degrees and the middle
  // one at 30. They meet the ground about 25.2 and 52 units ahead, which makes the limit about
  // 13.4.
  const float bottom = 30 / std::tan(50 * Engine::kRadians), middle = 30 / std::tan(30 * Engine::kRadians);
  EXPECT_NEAR(view->CameraConstrainOffsetZMin(), (middle - bottom) / 2, 1e-2);
  EXPECT_LT(view->CameraConstrainOffsetZMax(), -50);
  // The upper ray now points 15 - 20 = -5 degrees, above the horizon. Only the limit that depends
  // on it becomes 0.
  eye->SetLocalEuler({15, 0, 0});  // the top of the screen shows the sky
  EXPECT_GT(view->CameraConstrainOffsetZMin(), 20);
  EXPECT_EQ(view->CameraConstrainOffsetZMax(), 0);
  // The ground ends at x = -200, ten units from the eye. Missing it on the left clears both limits
  // of x.
  eye->SetLocalPosition({-190, 30, 20});  // the left of the screen lies beside the ground
  EXPECT_EQ(view->CameraConstrainOffsetXMin(), 0);
  EXPECT_EQ(view->CameraConstrainOffsetXMax(), 0);
  // A level or rising middle ray never meets the ground, so the offset is the height alone and no
  // tangent of 0 is divided by.
  for (const float pitch : {0.0f, -30.0f}) {
    eye->SetLocalEuler({pitch, 0, 0});
    EXPECT_EQ(view->CameraConstrainOffsetZMin(), 0);
    EXPECT_EQ(view->CameraLookingOffset(), Vector3(0, 30, 0));
  }
}

TEST_F(MapCameraTest, TheDebugOutlineLiesOnTheGroundButNotOnPhones) {
  // The component removes itself by the first step, which empties the reference. The platform has
  // to be changed before the next one is added.
  const Engine::Ref<CameraViewportEditor> onPhone = eye->Add<CameraViewportEditor>();
  world.Step();
  EXPECT_FALSE(onPhone);

  Engine::Application::current.platform = Engine::Platform::Desktop;
  eye->SetLocalEuler({60, 0, 0});
  const auto* outline = eye->Add<CameraViewportEditor>();
  Engine::RenderRecord::Begin();
  world.Step();
  // The figures fit a view angle of 60 degrees: the lower ray falls straight down over 30 units,
  // the upper one at 30 degrees over 30 / sin(30°) = 60.
  EXPECT_NEAR(outline->lowerDistance, 30, 1e-3);
  EXPECT_NEAR(outline->upperDistance, 60, 1e-3);
  const auto& lines = Engine::Lines::Drawn();
  ASSERT_EQ(lines.size(), 4u);
  // At 60 units half the height is 60 * tan(30°) = 34.641; the screen is twice as wide as high, so
  // the whole edge is 4 * 34.641 = 138.564.
  EXPECT_THAT(lines[0].to - lines[0].from, IsNearPoint(138.564, 0, 0));
  EXPECT_THAT(lines[2].to - eye->Position(), IsNearPoint(-34.641, -34.641, 0));
  // The fourth line ends where the first began, which closes the outline.
  EXPECT_EQ(lines[3].to, lines[0].from);
}

TEST(MiniMapViewZone, BothComponentsDrawTheSameFourBands) {
  GameWorld world;
  auto* renderer = world.Make("zone")->Add<Engine::MeshRenderer>();
  Node* canvas = &world.Make("canvas")->Add<Engine::Canvas>()->GetNode();
  auto* image = world.Make("image", canvas)->Add<Engine::Image>();
  image->GetNode().MakeRect().SetSize({100, 100});
  image->SetColour(Engine::Colour::Red);
  world.SetGlobal("plain", renderer->GetNode().Add<MiniMapViewZoneRenderer>());
  world.SetGlobal("ui", image->GetNode().Add<MiniMapViewZoneRenderer_UGUI>());
  world.Step();
  world.Run(R"(
    local V = Engine.Vector3
    for _, zone in ipairs({plain, ui}) do
      zone.TopLeft, zone.TopRight, zone.BotLeft, zone.BotRight = V(-10, 10, 0), V(10, 10, 0), V(-5, 0, 0), V(5, 0, 0)
      zone.LineWidth = 1
    end
    plain:Draw() plain:Draw())");
  world.Step();

  const Engine::Mesh& mesh = *renderer->SharedMesh();
  ASSERT_EQ(mesh.VertexCount(), 16);
  // The slanted side is 11.18 long for a height of 10, so a band 1 thick measures 1.118 across:
  // -10 + 1.118 = -8.882.
  EXPECT_THAT(mesh.Vertices()[1], IsNearPoint(-8.882, 10, 0));
  EXPECT_THAT(mesh.Vertices()[6], IsNearPoint(6.118, 0, 0));
  // The level bands follow the slant, which shifts x by 0.5 for each unit of height: 10 - 0.5 at
  // the top, -5 - 0.5 at the bottom.
  EXPECT_THAT(mesh.Vertices()[10], IsNearPoint(9.5, 9, 0));
  EXPECT_THAT(mesh.Vertices()[12], IsNearPoint(-5.5, 1, 0));
  EXPECT_EQ(renderer->SortingLayer(), 6);
  EXPECT_EQ(World::CountOf<Engine::Mesh>(), 1);

  const Engine::MeshBuilder& graphic = image->GetMesh();
  EXPECT_EQ(graphic.Indices(), mesh.Triangles());
  for (int32_t i = 0; i < 16; ++i) EXPECT_EQ(graphic.Vertex(i).position, mesh.Vertices()[static_cast<size_t>(i)]);
  // The interface version takes its colour from the image.
  EXPECT_EQ(graphic.Vertex(15).colour, Engine::Colour32(255, 0, 0));
}
