/*
 * Checks which lines the gizmo shapes draw. Shapes are created through GLRenderer, the GLCamera
 * hook draws them for the cameras, and a test reads the recorded lines of a single frame. Drawing
 * also depends on LogicBattleManager, a singleton outside the world, which the fixture therefore
 * prepares and destroys itself.
 */
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "devtools/ToolTest.h"
#include "devtools/gizmos/GizmoUtil.h"
#include "devtools/gizmos/Shapes.h"
#include "engine/render/Camera.h"
#include "engine/render/Lines.h"
#include "engine/render/RenderRecord.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"

using Engine::Vector3;
using Gizmo::GLRenderer;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

struct Gizmos : ToolTest {
  Gizmos() {
    world.UseResourcesOfGame();
    world.Make("camera")->Add<Engine::Camera>();
    // Without this flag the shapes draw nothing and Frame() comes back empty.
    LogicBattleManager::Instance()->m_has_inited = true;
  }
  // Also runs after a test that has already destroyed the instance, so a second call has to be
  // harmless.
  ~Gizmos() override { LogicBattleManager::DestroyInstance(); }

  std::vector<Engine::Lines::Line> Frame() {
    // Starts a new record, so the result holds the lines of this one step and not those of earlier
    // frames.
    Engine::RenderRecord::Begin();
    world.Step();
    return Engine::Lines::Drawn();
  }
  // The sizes reach out from the centre to both sides: with x = 10 the first corner lies at 10 - 1
  // = 9.
  static Gizmo::RectangleGizmo& Rectangle(float x) {
    auto& rectangle = GLRenderer::CreateGizmo<Gizmo::RectangleGizmo>(0);
    rectangle.Set({x, 0, 0}, 1, 2);
    return rectangle;
  }

  // A member initialiser runs before the constructor's body, so the hook exists before the first
  // camera does. The Ref turns null when the hook is destroyed.
  Engine::Ref<Gizmo::GLCamera> hook = AddTool<Gizmo::GLCamera>();
};

TEST_F(Gizmos, AnEllipseHasASegmentForEachDegree) {
  auto& ellipse = GLRenderer::CreateGizmo<Gizmo::EllipseGizmo>(0);
  struct Case {
    bool isSemi, orientRight;
    size_t segments;
    Vector3 first, quarter;
  };
  for (const Case& shape : {Case{false, false, 360, {4, 0, 0}, {0, 0, 2}}, Case{true, true, 180, {4, 0, 0}, {0, 0, 2}},
                            Case{true, false, 180, {-4, 0, 0}, {0, 0, -2}}}) {
    ellipse.Set({}, 4, 2, shape.isSemi, shape.orientRight);
    const auto lines = Frame();
    ASSERT_THAT(lines, SizeIs(shape.segments));
    EXPECT_EQ(lines[0].from, shape.first);
    EXPECT_EQ(lines[90].from, shape.quarter);
    EXPECT_EQ(lines.back().to, shape.first);
    EXPECT_EQ(lines[0].colour, Engine::Colour(1, 0.92156863f, 0.015686275f, 1));
    EXPECT_NE(lines[0].material->GetShader(), nullptr);
  }
}

// A round line adds one segment from the last point to the first: 4 points give 4 segments,
// against 3 when open. Two points stay at 1, as closing them would draw the same segment twice.
TEST_F(Gizmos, OnlyARoundLineOfThreePointsIsClosed) {
  auto& shape = Rectangle(0);
  for (const auto& [points, isRound, segments] :
       {std::tuple(4, true, 4), {4, false, 3}, {2, true, 1}, {1, true, 0}, {0, true, 0}}) {
    shape.line.resize(points);
    shape.isRound = isRound;
    EXPECT_THAT(Frame(), SizeIs(segments)) << points;
  }
}

TEST_F(Gizmos, AShapeLiesInTheBattleFieldAndNeedsABattle) {
  // The node's own position must have no effect; the place comes from Set alone.
  Rectangle(10).GetNode().SetPosition({7, 7, 7});
  // The parts need not have unit length. The first corner lies at (-1, 0, -2) from the centre and
  // turns to (-2, 0, 1), so x becomes 10 - 2 = 8.
  LogicBattleManager::Instance()->BattleFieldNormalQuaternion = {fp(0), fp(2), fp(0), fp(2)};  // a quarter turn
  EXPECT_EQ(Frame().at(0).from, Vector3(8, 0, 1));
  LogicBattleManager::Instance()->m_has_inited = false;
  EXPECT_THAT(Frame(), IsEmpty());
  LogicBattleManager::DestroyInstance();
  EXPECT_THAT(Frame(), IsEmpty());
  // Drawing without a battle must not create a manager as a side effect.
  EXPECT_EQ(LogicBattleManager::__Instance(), nullptr);
}

TEST_F(Gizmos, AHookDrawsItsLayersOnceEachForEveryCamera) {
  auto& first = Rectangle(10);
  Rectangle(20).layer = 2;
  Rectangle(30).layer = 4;
  Rectangle(40).SetEnabled(false);
  GLRenderer::Instance().Add(first);
  // Layers are bits: 3 lets 1 and 2 through and holds back 4. Two shapes of 4 lines for two
  // cameras make 16, so adding the first shape again did not double it.
  hook->CullingMask = 3;
  world.Make("second camera")->Add<Engine::Camera>();
  const auto lines = Frame();
  ASSERT_THAT(lines, SizeIs(16));
  EXPECT_EQ(lines[0].from.x, 9);
  EXPECT_EQ(lines[4].from.x, 19);
}

TEST_F(Gizmos, ScriptsCreateThemByNameWithALifetime) {
  EXPECT_THAT(world.ErrorOf("Gizmo.GLRenderer.CreateGizmo('ShowFPS', 0)"), testing::HasSubstr("not a gizmo"));
  EXPECT_EQ(Engine::Scene::Find("gizmo"), nullptr);
  world.Run(
      "Gizmo.GLRenderer.CreateGizmo('Gizmo.EllipseGizmo', 1.5) Gizmo.GLRenderer.CreateGizmo('RectangleGizmo', 0)");
  // Five steps reach 1.25 seconds, short of the lifetime of 1.5; two more reach 1.75 and end the
  // ellipse. A lifetime of 0 sets no end, so the rectangle stays.
  world.Step(5, 0.25);
  EXPECT_EQ(World::CountOf<Gizmo::BaseGizmo>(), 2);
  world.Step(2, 0.25);
  EXPECT_EQ(World::CountOf<Gizmo::BaseGizmo>(), 1);
}

TEST_F(Gizmos, TheRenderersEndTakesAllWithItAndMakesNoNewOne) {
  const int materials = World::CountOf<Engine::Material>();
  auto& parent = Rectangle(0);
  // A shape below another one goes down with its parent as well as with the renderer, and that
  // must not end it twice.
  Rectangle(1).GetNode().SetParent(&parent.GetNode());
  auto& disabled = Rectangle(2);
  disabled.SetEnabled(false);
  world.Step();
  Engine::DestroyNow(&GLRenderer::Instance().GetNode());
  EXPECT_EQ(World::CountOf<Gizmo::BaseGizmo>(), 1);
  // The disabled shape outlives the renderer. Its own end must not call a new renderer into being
  // just to sign off.
  disabled.ToDestroy();
  EXPECT_FALSE(GLRenderer::HaveInstance());
  EXPECT_EQ(hook, nullptr);
  EXPECT_TRUE(Engine::Camera::FinishedRendering().IsEmpty());
  EXPECT_EQ(World::CountOf<Engine::Material>(), materials);
}

TEST_F(Gizmos, TheTestComponentsEllipseFollowsItsNode) {
  auto* test = AddTool<GizmoTest>();
  test->range_x = 3;
  world.Step();
  test->GetNode().SetPosition({0, 1, 5});
  EXPECT_EQ(Frame().at(0).from, Vector3(3, 1, 5));
}

}  // namespace
