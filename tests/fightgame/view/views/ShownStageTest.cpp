/*
 * Runs whole stages with their views on screen and checks both directions of the link between
 * them. A recorded room is replayed under different local heroes, frame rates and panels, and its
 * state hash must stay the same, so nothing shown may feed back into the logic. A solo stage
 * started from a script is then watched frame by frame to see that the views follow the logic
 * smoothly and that leaving the map removes them.
 */
#include <algorithm>

#include "ViewWorld.h"
#include "engine/motion/Tweens.h"
#include "fightgame/client/RecordedRoom.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "fightgame/view/hud/tips/RotateTipModule.h"
#include "fightgame/view/hud/tips/UIPanelRotateTip.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "framework/runtime/bridge/FGLua.h"

namespace MavoGame {
namespace {

using testing::IsEmpty;

class ShownStage : public ViewTest {
 protected:
  // Like RecordedRoom::Play, but frames are shown between the logic frames.
  uint64_t WatchRecordedRoom(int64_t localHero, int framesForEach) {
    const RecordedRoom room;
    StageHost noHost;
    const auto stage = FightStage::Create(StageTables::FromRegistry(), noHost, stagePort);
    stage->Start(room.record, {.localActorId = localHero});
    stage->MapLoaded(Engine::Files::ReadBytes(
        InRepository("content/packages/fightgame/fightgame/data/sd_arena.assetbundle/sd_arena.bytes")));
    stage->Executor().SetReplayFspFrameMap(room.frames);
    stage->Executor().SetReplayLockedFrame(room.lastFrame);
    size_t mostViews = 0;
    while (stage->IsRunning() && stage->Executor().HasFrameToRun()) {
      stage->FixedUpdate();
      // Views read the logic frame from this global, so it is set before the shown frames of that
      // logic frame are stepped.
      FGLua::CurrentFrameIndex = stage->Frame();
      world.Step(framesForEach, 0.03);
      mostViews = std::max(mostViews, Views().GetList().size());
    }
    // Guards against an empty proof: the hash would also match if no views had been created.
    EXPECT_GT(mostViews, 6u);
    // The hash is taken while the stage still holds its state, before Release().
    const uint64_t hash = stage->StateHash();
    stage->Release();
    return hash;
  }
};

TEST_F(ShownStage, WhatIsShownNeverDecidesTheRecordedRoom) {
  LayoutMgr& panels = LayoutMgr::Required();
  if (!BattleControlModule::Registered()) panels.Register(std::make_shared<BattleControlModule>());
  if (!RotateTipModule::Registered()) panels.Register(std::make_shared<RotateTipModule>());
  for (int32_t index = 1; index <= eLM_PanelMask; ++index) panels.OpenPanel(static_cast<LogicModuleIndex>(index));
  StepUntil([] { return BattleControlModule::RegisteredScreen() && RotateTipModule::Registered()->m_ui; });
  EXPECT_EQ(WatchRecordedRoom(1, 2), RecordedRoom::kHash);
  EXPECT_EQ(WatchRecordedRoom(2, 1), RecordedRoom::kHash);

  panels.OnReload();
  EXPECT_EQ(WatchRecordedRoom(1, 1), RecordedRoom::kHash) << "without panels";
  // With zero shown frames the world is not stepped between logic frames, so the views exist but
  // get no update.
  EXPECT_EQ(WatchRecordedRoom(1, 0), RecordedRoom::kHash) << "when nothing ever loads";
}

TEST_F(ShownStage, ViewsKeepUpWithTheSampleStageAndNothingOfItIsLeft) {
  world.Run("Fight.PlaySolo(function(isWon) result = isWon end)");
  float worstLag = 0, longestStep = 0;
  Engine::Vector3 lastShown;
  StepUntil([&] {
    const CMasterPlayer* hero = CPlayerMgr::GetMaster();
    // The hero, its view and the view's object appear one after the other, so each is checked
    // before anything is measured.
    const auto view = hero ? std::dynamic_pointer_cast<CViewCreature>(hero->GetMtBase()) : nullptr;
    if (view && view->GetObject()) {
      const Engine::Vector3 shown = view->GetObject()->Position();
      worstLag = std::max(worstLag, Engine::Vector3::Distance(shown, hero->GetWorldPos()));
      if (FGLua::CurrentFrameIndex > 2 && FGLua::CurrentFrameIndex < 25)  // its walk to the first area
        longestStep = std::max(longestStep, Engine::Vector3::Distance(shown, lastShown));
      if (FGLua::CurrentFrameIndex > 2 && !view->m_bDead) {
        EXPECT_EQ(CameraMgr::Required().GetPos(), shown);
      }
      // Kept up outside the measured frames too, so that a step is measured from the position
      // shown just before it.
      lastShown = shown;
    }
    return !world.Evaluate("return result").IsNull();
  });
  EXPECT_EQ(world.Run("return result"), "True");
  EXPECT_LT(worstLag, 1.5f);
  // A view that jumped with the logic would show steps of 0.25 and break the upper bound. The
  // lower bound fails if the hero never walked.
  EXPECT_THAT(longestStep, testing::AllOf(testing::Gt(0.05f), testing::Lt(0.15f))) << "a logic frame's step is 0.25";

  world.Run("FGCSharpCallLua.ForceLeaveMapDestroy(true, true)");
  // Gives 4 s for whatever still runs out after the map is left. Views, entities, head bars and
  // tweens must all be gone by then.
  world.Step(16, 0.25);
  EXPECT_EQ(CViewObjectMgr::GetMtInfo(), " 数量[0]:\n");
  EXPECT_EQ(EntityMgr::Required().GetEntitysNum(), 0u) << EntityMgr::Required().GetDynamicEntityInfo();
  EXPECT_EQ(HeadModule::Registered()->m_uiHead->GetNode().Find("panel/HPRoot")->ChildCount(), 0);
  EXPECT_THAT(Engine::Tweens::Live(), IsEmpty());
}

}  // namespace
}  // namespace MavoGame
