/*
 * Tests the view list and the placement of views without the full fight setup of ViewTest.
 * TracedView writes its name to the world's trace when it is stepped and the name with a tilde
 * when it is destroyed, so one comparison shows the whole order of a pass. The placement tests
 * call the prediction and interpolation functions with plain numbers and need no loaded entities.
 */
#include <gmock/gmock.h>

#include "engine/values/Error.h"
#include "fightgame/view/views/CViewObject.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/runtime/bridge/FGLua.h"
#include "support/GameWorld.h"

namespace MavoGame {
namespace {

using testing::ElementsAre;

class TracedView : public CViewBase {
 public:
  static std::shared_ptr<TracedView> Make(std::string name, std::function<bool()> step = nullptr) {
    // Create() puts the view into the list at once. Name and step are set before Make() returns,
    // so a view made during a pass is complete when that pass reaches it.
    const auto view = CViewObjectMgr::CreateInstance(true)->Create<TracedView>();
    view->m_name = std::move(name);
    view->m_step = std::move(step);
    return view;
  }

 private:
  bool OnUpdate(float, float) override {
    World::Note(m_name);
    // False marks the view as finished, and a view without a step function never finishes by
    // itself.
    return !m_step || m_step();
  }
  void OnDestroy() override {
    World::Note("~" + m_name);
    if (m_name == "failing") throw Engine::ArgumentError("at its end");
  }

  std::string m_name;
  std::function<bool()> m_step;
};

TEST(FightViewList, APassStepsNewViewsAndDestroysTheFinishedBackwards) {
  World world;
  const auto removed = TracedView::Make("removed");
  CViewObjectMgr& views = CViewObjectMgr::Required();
  TracedView::Make("maker", [&] {
    // Taking an earlier view out during the pass must not make the pass skip "staying". Remove()
    // does not destroy, so the trace has no "~removed".
    views.Remove(*removed);
    TracedView::Make("made", [] { return false; });
    return false;
  });
  // Make() has already listed this view. It appears once in the trace, so adding it again does not
  // double it.
  views.Add(TracedView::Make("staying"));
  TracedView::Make("failing", []() -> bool { throw Engine::ArgumentError("in its step"); });

  views.Update(0, 0.02f);
  EXPECT_THAT(world.TakeTrace(),
              ElementsAre("removed", "maker", "staying", "failing", "made", "~made", "~failing", "~maker"));
  // One exception comes from the step of "failing" and one from its end. Neither stops the pass,
  // and the thrown step counts as finished.
  EXPECT_EQ(world.log.Texts(Engine::LogType::Exception).size(), 2u);
  const std::shared_ptr<CViewBase> kept = views.GetList().at(0);
  views.Destroy();
  // The list has destroyed this view already. A second Destroy() leaves no second trace, and
  // Update() answers false without stepping.
  kept->Destroy();
  EXPECT_FALSE(kept->Update(0, 0));
  EXPECT_THAT(world.TakeTrace(), ElementsAre("~staying"));
  EXPECT_EQ(CViewObjectMgr::GetMtInfo(), " 数量[0]:\n");
}

TEST(FightViewList, ScriptsCreateViewsByTheirFullName) {
  GameWorld world;
  CViewObjectMgr::CreateInstance(true);
  EntityMgr::CreateInstance(true);
  world.Run("views = MavoGame.CViewObjectMgr.Instance");
  // CameraMgr is a known type but no view, so it yields nil just like an unknown name.
  EXPECT_EQ(world.Run("return views:Create('MavoGame.CameraMgr') == nil and views:Create('nothing') == nil"), "True");
  // Adding the same entity twice keeps one, as the count in the info below shows.
  world.Run("view = views:Create('MavoGame.CViewSkillSingleBullet') view:AddEnt(7) view:AddEnt(7) view:StopMove()");
  EXPECT_EQ(world.Run("return view.m_Move"), "False");
  EXPECT_EQ(CViewObjectMgr::GetMtInfo(), " 数量[1]:\n0.MavoGame.CViewSkillSingleBullet 内部ent数量：1\n空ent\n");
  for (const char* mistake : {"view:GetEnt(-1)", "view:SetPos(Engine.Vector3(1, 0, 0), -1)", "view:GetPos(0)",
                              "view:DoCmd(nil)", "view:AddMoveInfo(nil)", "views:Remove(nil)"}) {
    EXPECT_NE(world.ErrorOf(mistake), "") << mistake;
  }
}

TEST(FightPlacement, PredictionToleratesSteersOrJumps) {
  // The reported position is the origin, and 4 * 0.02 makes a plain step of 0.08. A view that is
  // 0.5 ahead moves 0.7 of that, to 0.556, and one 0.5 behind moves 1.3 of it, to -0.396. At a
  // distance of 2 it jumps to the reported position, unless frame 9 was already predicted. Without
  // speed it goes there too.
  const struct {
    float shown, speed;
    int32_t lastPredicted;
    float placed;
  } cases[] = {{0, 4, 0, 0.08f}, {0.5f, 4, 0, 0.556f}, {-0.5f, 4, 0, -0.396f},
               {2, 4, 0, 0},     {2, 4, 9, 2},         {1, 0, 0, 0}};
  for (const auto& one : cases) {
    MtBaseMoveInfo move;
    move.m_dir = {1, 0, 0};
    move.m_speed = one.speed;
    move.FrameBlockIndex = one.lastPredicted;
    EXPECT_NEAR(PredictedPosition(move, 9, {one.shown, 0, 0}, 0.02f).x, one.placed, 1e-5) << one.shown;
  }
}

TEST(FightPlacement, InterpolationStartsBeforeTheFirstReportOfTheFrame) {
  World world;
  CViewObject view;
  view.AddMoveInfo();
  FGLua::CurrentFrameIndex = 4;
  view.SetPos({2, 0, 0}, 0);
  FGLua::CurrentFrameIndex = 5;
  view.SetPos({3, 0, 0}, 0);
  view.SetPos({4, 0, 0}, 0);
  // A position that is not finite is ignored, so 4 stays the last report.
  view.SetPos({NAN, 0, 0}, 0);
  const MtBaseMoveInfo& move = *view.GetMoveInfo(0);
  // Halfway between 2, the position before frame 5, and 4, its last report, is 3. Starting from
  // the first report of the frame would give 3.5.
  EXPECT_FLOAT_EQ(InterpolatedPosition(move, 5, 0.0315f).x, 3);
  EXPECT_EQ(InterpolatedPosition(move, 5, 0.1f).x, 4);
  EXPECT_EQ(InterpolatedPosition(move, 6, 0).x, 4) << "no report in this frame";
  view.SetTeleport(true, 0);
  // At time 0 the start would be 2, but a teleport goes to the end at once.
  EXPECT_EQ(InterpolatedPosition(move, 5, 0).x, 4);
}

}  // namespace
}  // namespace MavoGame
