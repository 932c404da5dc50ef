/*
 * Plays the tutorial's building steps on a small grid and checks which cells are held, how they
 * are shaded and which step runs next. Each test writes a graph, touches the ground or a pop-up
 * through the screen, and steps frames until animations are over. Results are read from the game
 * manager's cells, the overlay's mesh, the running nodes and the log. Cells appear as strings in
 * row order, so expected lists must follow that order too. Animation times are compared with the
 * frames spent by taps and drags, so an added touch can change a result.
 */
#include "StoryTest.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/Screen.h"
#include "engine/media/AudioSource.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/text/Text.h"
#include "story/tutorial/GlobalTouchEvent.h"
#include "story/tutorial/GroundView.h"
#include "story/tutorial/PopUps.h"
#include "story/tutorial/SLG_GameMgr.h"
#include "story/tutorial/SLG_Ground.h"
#include "story/tutorial/SceneEventListener2.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The sample's ground belongs to the scene here, not to a graph. Its house, with the id 1, covers x 1 to 2 and y 4 to
// 5.
class Tutorial : public StoryTest {
 protected:
  Tutorial() {
    // A graph with one long wait is running before the ground is made. Tests that need steps of
    // their own replace it with another Play().
    Play(Wait("idle"), "start>idle");
    Make("Ground", nullptr);
    Step();
  }

  static Engine::Node* Make(const std::string& name, Engine::Node* parent) {
    return Engine::Instantiate(*Engine::Resources::Load<Engine::Template>("Story/Village/" + name), parent);
  }
  // The farm gets its place before its first frame. Its template carries the id 2, which the
  // combining test relies on.
  SceneEventListener2& AddFarm(float x, float y) {
    auto* farm = Make("Farm", Find("buildings"))->Get<SceneEventListener2>();
    farm->SetCenterPos(x, y);
    Step();
    return *farm;
  }
  static SLG_GameMgr& Game() { return *SLG_GameMgr::GetInstance(); }
  static SceneEventListener2& Building(int32_t id) {
    return *Engine::Ref(Game().GetObjectById(id))->Get<SceneEventListener2>();
  }
  static Engine::MeshRenderer& Overlay() { return *Find("cell_root")->Get<Engine::MeshRenderer>(); }

  // Cells as "xy", row by row.
  template <class Matches>
  static std::string CellsWhere(const Matches& matches) {
    // Fits the 8 by 8 grid alone: cell 33 is x 33 % 8 = 1 and y 33 / 8 = 4, written "14". Tests
    // that resize the ground can't use it.
    Texts cells;
    for (int cell = 0; cell < 64; ++cell) {
      if (matches(cell % 8, cell / 8)) cells.push_back(Engine::Format("{0}{1}", cell % 8, cell / 8));
    }
    return Engine::Join(cells, " ");
  }
  static std::string Held() {
    return CellsWhere([](int x, int y) { return Game().GetCell(x, y) == CellType::CantBuild; });
  }
  static std::string Shaded(CellType type) {
    // The overlay has four vertices per cell, row by row, and the first one tells the type. For
    // the cell "24" that is vertex 4 * (2 + 8 * 4) = 136. This works as long as the types differ
    // in their first corner.
    const Engine::Vector2 corner = Game().GetUvsByType(static_cast<int32_t>(type))[0];
    return CellsWhere(
        [&](int x, int y) { return Overlay().OwnMesh()->TextureCoordinates()[4 * (x + 8 * y)] == corner; });
  }

  // The farm is 2 cells wide and 3 high, so its centre 5 2.5 covers x 4 to 5 and y 1 to 3. "yes"
  // and "no" wait long enough to show which port was taken.
  void PlayBuild() {
    Play(R"(<SLG_BuildNode name="build" BuildPrefab="Story/Village/Farm" BuildingId="7" BuildPos="5 2.5">)" +
             Items("SendEvents", {"built"}) + "</SLG_BuildNode>" + Wait("yes") + Wait("no"),
         "start>build build/BuildSuccess>yes build/BuildFail>no");
    Step();
  }
  void Confirm() { TapNode("Confirm(Clone)/buttons/confirm"); }

  // Can simply be appended to a list whose other cells lie in rows below 4. Where rows are shared,
  // the list has to be written out in order.
  const std::string kHouse = "14 24 15 25";
};

TEST_F(Tutorial, ABuildingIsDraggedShadedAndBuiltOnFreeCellsOnly) {
  PlayBuild();
  EXPECT_TRUE(Overlay().IsEnabled());
  // The centre snaps from 3.2, 4.2 to 3, 4.5: an even side takes the grid line below, an odd side
  // the middle of its cell. The farm then covers x 2 to 3 and y 3 to 5 and meets the house in two
  // cells.
  Drag(OnGround(5, 2.5f), OnGround(3.2f, 4.2f));
  EXPECT_EQ(Shaded(CellType::Invalid), "24 25");
  EXPECT_EQ(Shaded(CellType::Valid), "23 33 34 35");
  Confirm();
  EXPECT_EQ(Running(), "build");

  // The finger keeps its distance to the centre. It moves by -2.8, -3.3, which takes the centre
  // from 3, 4.5 to 0.2, 1.2 and snaps it to 0, 1.5. The column at x -1 is off the grid, so only
  // three cells are shaded.
  Drag(OnGround(3.5f, 3.5f), OnGround(0.7f, 0.2f));
  EXPECT_EQ(Shaded(CellType::Valid), "00 01 02");
  EXPECT_EQ(Shaded(CellType::CantBuild), kHouse);
  Confirm();
  EXPECT_EQ(Running(), "build") << "it reaches outside the grid";

  // The centre arrives at 4.6, 1.2 and snaps down to 4, 1.5. Until the confirmation the grid holds
  // the house alone, so dragging reserves nothing.
  Drag(OnGround(0, 1.5f), OnGround(4.6f, 1.2f));
  EXPECT_EQ(Held(), kHouse);
  Confirm();
  EXPECT_EQ(Running(), "yes");
  EXPECT_EQ(Building(7).CenterPos, Engine::Vector2(4, 1.5f));
  EXPECT_EQ(Held(), "30 40 31 41 32 42 " + kHouse);
  EXPECT_TRUE(WasSent("built"));
  EXPECT_FALSE(Overlay().IsEnabled());
}

TEST_F(Tutorial, TwoBuildingsThatArePlacedAtOnceDontStandInEachOther) {
  Write("Slow.template", R"(<Node name="Slow"><CommonBuildingUI BtnConfirm="yes" BtnRefuse="no" AnimationName="Close"
      AnimationDuration="0.45"/><Node name="yes" place="-500 0" size="50 50"><Image/></Node>
      <Node name="no" place="500 0" size="50 50"><Image/></Node></Node>)");
  // The second round repeats everything with a pop-up that takes 0.45 seconds to close. The farms
  // of a round are destroyed at its end, since their cells would block the next one.
  for (const bool isSlow : {false, true}) {
    SCOPED_TRACE(isSlow);
    if (isSlow) SLG_Ground::GetInstance()->CommonBuildBuildUI = Engine::Resources::Load<Engine::Template>("Slow");
    const auto build = [](const std::string& name) {
      return "<SLG_BuildNode name=\"" + name +
             R"(" BuildPrefab="Story/Village/Farm" BuildingId="7" BuildPos="5 2.5"/>)";
    };
    Play(build("one") + build("two") + Wait("after"),
         "start>one start>two one/BuildSuccess>after two/BuildSuccess>after one/BuildFail>after two/BuildFail>after");
    Step();
    const auto popUps = [] { return Engine::Scene::FindAll<CommonBuildingUI>(); };
    ASSERT_EQ(popUps().size(), 2u);
    // Both farms wait at the same place, and both confirmations come before a frame passes. The
    // first takes the cells and the other pop-up has to stay open.
    for (CommonBuildingUI* popUp : popUps()) popUp->OnClickConfirm();  // in one frame
    // One second is longer than the closing animation, so both rounds have settled here.
    Step(10);
    EXPECT_EQ(popUps().size(), 1u);
    EXPECT_TRUE(Overlay().IsEnabled());
    EXPECT_EQ(Held(), "41 51 42 52 43 53 " + kHouse);
    popUps()[0]->OnClickConfirm();
    Step(10);
    EXPECT_EQ(popUps().size(), 1u) << "the place is taken";

    // Two cells to the right the farm covers x 6 to 7 and touches the first one without sharing a
    // cell.
    Drag(OnGround(5, 2.5f), OnGround(7, 2.5f));
    popUps()[0]->OnClickConfirm();
    Step(10);
    EXPECT_EQ(Running(), "after");
    EXPECT_EQ(Held(), "41 51 61 71 42 52 62 72 43 53 63 73 " + kHouse);
    EXPECT_FALSE(Overlay().IsEnabled());
    while (Engine::Node* farm = Game().GetObjectById(7)) Engine::DestroyNow(farm);
  }
}

TEST_F(Tutorial, ALargerBuildingMovesAsideAndStepsAtOneBuildingTakeTurns) {
  Write("Castle.template", R"(<Node name="Castle"><SceneEventListener2 xSize="4" ySize="4" BuildingId="3"/></Node>)");
  // Covers x 3 to 4 and y 1 to 3. A castle of 4 by 4 at the house's centre 2, 5 would cover y 3 to
  // 6 and hit the cell "33", so it has to move up to y 4 to 7.
  AddFarm(4, 2.5f);
  Play(
      R"(<SLG_UpLevelNode name="upgrade" TargetId="1" TargetNewPrefab="Castle"/><SLG_BattleNode name="fight" TargetId="1"/>)" +
          Wait("after"),
      "start>upgrade start>fight upgrade>after fight>after");
  // Both steps wait for the same building. The first tap and confirmation serve the fight alone
  // and leave the upgrade running; the second round finishes the upgrade.
  for (const char* running : {"upgrade after", "after"}) {
    Tap(OnGround(2, 5));
    Confirm();
    Step(4);
    EXPECT_EQ(Running(), running);
  }
  EXPECT_EQ(Held(), "31 41 32 42 33 43 04 14 24 34 05 15 25 35 06 16 26 36 07 17 27 37");
}

TEST_F(Tutorial, ABuildingThatFitsNowhereHoldsNobodyUp) {
  // A second one takes the last room of the first, which still waits for its place.
  Game().SetWorldSize(2, 5);
  // A farm needs 2 by 3 cells, so a ground of 2 by 5 has room for one at most.
  const std::string farm = R"(BuildPrefab="Story/Village/Farm" BuildPos="1 1.5"/>)";
  Play(R"(<SLG_BuildNode name="first" )" + farm + R"(<SLG_BuildNode name="second" )" + farm +
           R"(<SLG_BuildNode name="third" )" + farm + Wait("after") + Wait("last"),
       "start>first start>second first/BuildSuccess>after second/BuildSuccess>after after>third "
       "third/BuildSuccess>last");
  Step();
  Confirm();
  Step(3);
  // "last" is not running, so the third step did not end through BuildSuccess. It also left no
  // pop-up behind to wait for.
  EXPECT_EQ(Running(), "after");
  EXPECT_FALSE(Find("Confirm(Clone)"));
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("finds no room on the ground for \"Farm(Clone)\"")).Times(1));
}

TEST_F(Tutorial, ABuildingBesideTheGroundMovesOntoIt) {
  // The x of 40 lies far off the 8 cells of the ground. The step reports it, yet still offers a
  // place that can be confirmed.
  Play(R"(<SLG_BuildNode name="build" BuildPrefab="Story/Village/Farm" BuildPos="40 3"/>)" + Wait("after"),
       "start>build build/BuildSuccess>after");
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("has a BuildPos beside the ground")));
  Step();
  Confirm();
  Step(3);
  EXPECT_EQ(Running(), "after");
}

TEST_F(Tutorial, ABuildingThatNoTapReachesIsNamed) {
  // Without its collider the house can't be hit by a tap, so the upgrade would wait without a sign
  // of the cause.
  Engine::DestroyNow(Find("House")->Get<Engine::BoxCollider>());
  Play(R"(<SLG_UpLevelNode name="upgrade" TargetId="1" TargetNewPrefab="Story/Village/Manor"/>)",
       "start>upgrade upgrade>end");
  // 110 frames are 11 seconds without a tap, enough for the warning to appear.
  Step(110);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning),
              testing::Contains(HasSubstr("waits for a tap on \"House\", which has no collider")));
}

TEST_F(Tutorial, ARefusedOrAbandonedBuildingGoesAndFreesNothing) {
  for (const bool skips : {false, true}) {
    PlayBuild();
    // The farm snaps to 2, 4.5 and covers x 1 to 2 and y 3 to 5, which includes all four cells of
    // the house. Giving it up must not free them.
    Drag(OnGround(5, 2.5f), OnGround(2.2f, 4.2f));
    skips ? Player().Skip() : TapNode("Confirm(Clone)/buttons/refuse");
    EXPECT_EQ(Running(), skips ? "no graph" : "no");
    EXPECT_FALSE(Find("Farm(Clone)") || Find("Confirm(Clone)") || Overlay().IsEnabled() || WasSent("built"));
    EXPECT_EQ(Held(), kHouse);
  }
}

TEST_F(Tutorial, AnUpgradeReplacesItsBuildingAndAFightLeavesIt) {
  // "lost" names an id that no building has. It reports this and passes on, so the graph still
  // reaches "after".
  Play(R"(<SLG_UpLevelNode name="upgrade" TargetId="1" AnimationDuration="0.45" TargetNewPrefab="Story/Village/Manor"/>
          <SLG_BattleNode name="fight" TargetId="1" AnimationDuration="0.45"/><SLG_BattleNode name="lost" TargetId="9"/>)" +
           Wait("after"),
       "start>upgrade upgrade>fight fight>lost lost>after");
  Tap(OnGround(2, 5));
  Tap({10, 10});
  EXPECT_FALSE(Find("Confirm(Clone)")) << "a tap on the mask refuses";
  Tap(OnGround(2, 5));
  Confirm();
  // With the frame that ended the tap, about 0.3 of the 0.45 seconds are over, so the upgrade
  // still runs.
  Step(2);
  EXPECT_EQ(Running(), "upgrade");
  Step(8);
  EXPECT_EQ(Running(), "fight");
  // The new building takes over the id of the one it replaces, so the fight finds its target under
  // the id 1.
  EXPECT_EQ(Building(1).GetNode().Name(), "Manor(Clone)");
  EXPECT_EQ(Held(), kHouse);

  Tap(OnGround(2, 5));
  Confirm();
  // The operation is cleared right after the confirmation, before the fight's 0.45 seconds are
  // over.
  EXPECT_EQ(Building(1).curOperation, OperationType::None);
  Step(10);
  EXPECT_EQ(Running(), "after");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"lost\" has no building with the id 9")));
}

TEST_F(Tutorial, ASkipClosesThePopUpThatATapHasOpened) {
  Play(R"(<SLG_BattleNode name="fight" TargetId="1"/>)", "start>fight");
  Tap(OnGround(2, 5));
  ASSERT_TRUE(Find("Confirm(Clone)"));
  Player().Skip();
  // The skipped step must also stop listening to its building, or this tap would open the pop-up
  // again.
  Tap(OnGround(2, 5));
  EXPECT_FALSE(Find("Confirm(Clone)"));
}

TEST_F(Tutorial, ACombinedBuildingFreesItsFirstPlace) {
  const SceneEventListener2& farm = AddFarm(6, 1.5f);
  Play(R"(<SLG_CombineNode name="combine" TargetId1="2" TargetId2="1" AnimationDuration="0.3"
          CombineNewPrefab="Story/Village/Manor" NewBuildId="5"/>)" +
           Wait("after"),
       "start>combine combine>after");
  // Snaps to 4, 5.5 and covers x 3 to 4, right beside the house. Without a shared cell the farm
  // returns to its place.
  Drag(OnGround(6, 1.5f), OnGround(4.2f, 5.2f));
  EXPECT_EQ(farm.CenterPos, Engine::Vector2(6, 1.5f));
  Drag(OnGround(6.9f, 1.5f), OnGround(5.8f, 3.5f));  // it has snapped away from under the finger
  EXPECT_EQ(farm.CenterPos, Engine::Vector2(6, 1.5f));
  // Snaps to 3, 5.5 and covers x 2 to 3, which meets the house in "24" and "25". That is enough to
  // combine.
  Drag(OnGround(6, 1.5f), OnGround(3.2f, 5.2f));
  // The farm's first place is free at once, while the house stays until the animation is over.
  EXPECT_EQ(Held(), kHouse);
  EXPECT_EQ(Running(), "combine");
  Step(5);
  EXPECT_EQ(Running(), "after");
  // The new building stands where the target stood, not where the farm was dropped.
  EXPECT_EQ(Building(5).CenterPos, Engine::Vector2(2, 5));
  EXPECT_FALSE(Game().GetObjectById(1) || Game().GetObjectById(2));
  EXPECT_EQ(Held(), kHouse);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(Tutorial, ADemolishedBuildingSendsItsIdAndLeavesSharedCellsHeld) {
  // Covers x 2 to 3 and y 3 to 5, so it shares the cells "24" and "25" with the house.
  AddFarm(3, 4.5f);
  world.Run(
      R"(SLG_GameMgr.GetInstance():GetObjectById(1):GetComponent("SceneEventListener2"):SetCurOperation(OperationType["拆除"]))");
  // This point lies in the cell "15", which belongs to the house alone, so the tap can't hit the
  // farm.
  Tap(OnGround(1.3f, 5.5f));
  Confirm();
  EXPECT_TRUE(WasSent("拆除:1"));
  // The shared cells stay held for the farm; only "14" and "15" become free.
  EXPECT_EQ(Held(), "23 33 24 34 25 35");
}

TEST_F(Tutorial, GuidesAndTimedScreensFollowEachOther) {
  Write("Forced.template", R"(<Node name="Forced" size="2000 2000"><Image/><SLG_ForceGuide Btn="only"/>
      <Node name="only" size="100 100"><Image/></Node></Node>)");
  const std::string popUp = R"(GuidePrefab="Story/Screens/Confirm")";
  Play(R"(<SLG_GuideNode name="guide" TargetId="1" ObjectName="House" Clip="Music/snd_RPG_battle_win" )" + popUp +
           R"(/><SLG_WeakGuideNode name="weak" TargetId="1" )" + popUp + R"(/>
       <SLG_ForceGuideNode name="forced" GuidePrefab="Forced"/>
       <SLG_LoadUINode name="timed" UIPrefab="Story/Screens/Wall" Duration="0.45"/>
       <SLG_LoadUINode name="skipped" UIPrefab="Story/Screens/Arrival" Duration="100"/>)",
       "start>guide guide>weak weak>forced forced>timed timed>skipped");
  // The pop-up belongs at the screen position of the building's own anchor, to within a pixel.
  const Engine::Vector3 target = camera->WorldToScreen(Building(1).OperationUIRoot->Position());
  EXPECT_NEAR(Find("buttons")->Position().x, target.x, 1);
  EXPECT_NEAR(Find("buttons")->Position().y, target.y, 1);
  Confirm();
  EXPECT_TRUE(Player().audio->IsPlaying());
  EXPECT_EQ(Running(), "weak");
  // These taps land away from the buttons, and they are enough to end the weak guide.
  Tap({10, 10});
  Tap({10, 10});
  EXPECT_EQ(Running(), "forced");
  TapNode("only");
  // The screen lasts 0.45 seconds: it is still there after these frames and gone one frame later,
  // when the next screen has replaced it.
  Step(3);
  EXPECT_TRUE(Find("Wall(Clone)") && !Find("Forced(Clone)"));
  Step();
  EXPECT_TRUE(!Find("Wall(Clone)") && Find("Arrival(Clone)"));
  Player().Skip();
  EXPECT_FALSE(Find("Arrival(Clone)"));
}

TEST_F(Tutorial, AForcedGuideLetsItsTapThroughToTheBuildingBehindIt) {
  // Both images cover the whole screen, so the tap reaches the house only because the hole passes
  // it on.
  Write("Forced.template", R"(<Node name="Forced" size="4000 4000"><Image/><SLG_ForceGuide Btn="hole"/>
      <Node name="hole" size="4000 4000"><Image/><UIClickListner PassEventDown="true"/></Node></Node>)");
  Play(R"(<SLG_ForceGuideNode name="forced" GuidePrefab="Forced"/>
       <SLG_UpLevelNode name="upgrade" TargetId="1" TargetNewPrefab="Story/Village/Manor"/>)",
       "start>forced start>upgrade");
  Step(2);
  Tap(OnGround(2, 5));  // the house
  // One tap does two things: it ends the guide and opens the pop-up of the upgrade behind it.
  EXPECT_EQ(Running(), "upgrade");
  EXPECT_TRUE(Find("Confirm(Clone)"));
}

TEST_F(Tutorial, TheButtonsOfAGuideStayOnTheScreen) {
  // Moves the house 30 units out of view. Its pop-up would follow it off the screen, where no tap
  // could reach the button.
  camera->GetNode().SetPosition(camera->GetNode().Position() + Engine::Vector3(30, 0, 0));
  Play(R"(<SLG_WeakGuideNode name="guide" TargetId="1" GuidePrefab="Story/Screens/Confirm"/>)",
       "start>guide guide>end");
  Confirm();
  Step();
  // The message of the finished graph shows that the tap did reach the button.
  EXPECT_EQ(completions.size(), 1u);
}

TEST_F(Tutorial, ThePopUpStaysAtItsBuildingWhenTheScreenTurns) {
  PlayBuild();
  // The pop-up was placed for the old screen size and has to be placed again for the new one.
  std::swap(Engine::Screen::current.width, Engine::Screen::current.height);
  Step(2);
  const Engine::Vector3 target = camera->WorldToScreen(Find("Farm(Clone)/OperationUIRoot")->Position());
  EXPECT_NEAR(Find("buttons")->Position().x, target.x, 1);
  EXPECT_NEAR(Find("buttons")->Position().y, target.y, 1);
}

TEST_F(Tutorial, WithoutItsBuildingOnlyTheNamingGuideShowsItsPopUp) {
  const std::string fields = R"(TargetId="9" GuidePrefab="Story/Screens/Confirm"/>)";
  Play(R"(<SLG_GuideNode name="guide" )" + fields + R"(<SLG_WeakGuideNode name="weak" )" + fields + Wait("after"),
       "start>guide guide>weak weak>after");
  // Closes the pop-up of the first guide. The weak one opens none and passes on by itself, so a
  // single confirmation leads to "after".
  Confirm();
  Step(3);
  EXPECT_EQ(Running(), "after");
  EXPECT_FALSE(Find("Confirm(Clone)"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"guide\" has no building"), HasSubstr("\"weak\" has no building")));
}

TEST_F(Tutorial, AConfirmedPlaceHoldsWhileThePopUpAnimates) {
  // The closing takes 0.95 seconds. The buttons sit 500 pixels to either side, away from the farm
  // that the test drags.
  Write("Slow.template", R"(<Node name="Slow"><CommonBuildingUI BtnConfirm="yes" BtnRefuse="no" AnimationName="Close"
      AnimationDuration="0.95"/><Node name="yes" place="-500 0" size="50 50"><Image/></Node>
      <Node name="no" place="500 0" size="50 50"><Image/></Node></Node>)");
  SLG_Ground::GetInstance()->CommonBuildBuildUI = Engine::Resources::Load<Engine::Template>("Slow");
  PlayBuild();
  TapNode("Slow(Clone)/yes");
  // The frame that ended the first tap, this drag and two more taps make 8 frames, or 0.8 seconds.
  // All of it falls into the animation and must change neither the place nor the answer.
  Drag(OnGround(5, 2.5f), OnGround(2.2f, 4.2f));
  for (const char* button : {"no", "yes"}) TapNode(std::string("Slow(Clone)/") + button);
  EXPECT_EQ(Running(), "build");
  Step(3);
  EXPECT_EQ(Running(), "yes");
  EXPECT_EQ(Building(7).CenterPos, Engine::Vector2(5, 2.5f));
}

TEST_F(Tutorial, AConfirmButtonThatIsSwitchedOffIgnoresTapsOnItsLabel) {
  PlayBuild();
  // Lets the label catch the tap in place of the button below it. The tap must not get round the
  // button's state by way of its child.
  Find("buttons/confirm/label")->Get<Engine::Text>()->SetTakesHits(true);
  Drag(OnGround(5, 2.5f), OnGround(2.2f, 4.2f));
  Confirm();
  EXPECT_EQ(Running(), "build");
  EXPECT_EQ(Held(), kHouse);
}

TEST_F(Tutorial, AStepOutlivesItsBuilding) {
  PlayBuild();
  Engine::DestroyNow(Find("Farm(Clone)"));
  // The farm is gone but its pop-up is still open. Confirming it leads to BuildFail.
  Confirm();
  EXPECT_EQ(Running(), "no");

  Play(
      R"(<SLG_UpLevelNode name="upgrade" TargetId="1" AnimationDuration="0.75" TargetNewPrefab="Story/Village/Manor"/>)" +
          Wait("after"),
      "start>upgrade upgrade>after");
  Tap(OnGround(2, 5));
  Confirm();
  // Opens a second pop-up while the first confirmation still runs its 0.75 seconds. Both have to
  // end when the house is destroyed.
  Tap(OnGround(2, 5));
  ASSERT_TRUE(Find("Confirm(Clone)"));
  // Throws away earlier errors, so that the check below sees those of the lost building alone.
  TakeErrors();
  Engine::DestroyNow(Game().GetObjectById(1));
  Step(10);
  EXPECT_EQ(Running(), "after");
  EXPECT_FALSE(Find("Confirm(Clone)"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("has no building left")));
}

TEST_F(Tutorial, ADemolitionMayEndTheStoryThatOwnsTheBuilding) {
  // The ground must belong to the graph here, so that the end of the graph takes it away.
  Engine::DestroyNow(Find("Ground(Clone)"));
  Play(R"(<LoadResNode name="ground" ResPrefab="Story/Village/Ground"/>)" + Event("gone", {"拆除:1"}),
       "start>ground ground>gone gone>end");
  Step();
  Building(1).SetCurOperation(OperationType::Demolish);
  Tap(OnGround(2, 5));
  // The confirmation sends the event "gone" waits for, which ends the graph and removes the ground
  // while the demolition is still being handled. Code after the send can't count on the building.
  Confirm();
  EXPECT_EQ(completions.size(), 1u);
  EXPECT_FALSE(Find("Ground(Clone)") || Find("Confirm(Clone)"));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(Tutorial, TheEditModeDragsAnyBuildingAndShowsSharedCells) {
  // Set before the farm arrives: buildings that come in edit mode hold no cells, as the next check
  // shows.
  Game().isEditorMode = true;
  AddFarm(6, 1.5f);
  EXPECT_EQ(Held(), kHouse);
  // No step waits for this farm, yet it can be dragged. At 3, 4.5 it stays on the house's cells
  // "24" and "25".
  Drag(OnGround(6, 1.5f), OnGround(3.2f, 4.2f));
  Game().ShowGridOnEditorMode();
  EXPECT_EQ(Shaded(CellType::Invalid), "24 25");
}

TEST_F(Tutorial, TheCameraOrbitsItsFocusAndStopsAtTheEdgeOfItsView) {
  // The ground point in the middle of a 1280 by 720 screen, which the camera turns around.
  const auto focus = [] { return *GlobalTouchEvent::ScreenToPlanePos({640, 360}); };
  const Engine::Vector3 start = focus();
  Engine::InputControl::SetKey(Engine::Key('q'), true);
  Engine::InputControl::SetKey(Engine::Key('e'), true);
  // With both keys down "q" wins and turns by 10 degrees in one second. Then "e" alone turns back
  // by 40 in four seconds.
  Step(10);
  Engine::InputControl::SetKey(Engine::Key('q'), false);
  Step(40);
  Engine::InputControl::SetKey(Engine::Key('e'), false);
  EXPECT_NEAR(camera->GetNode().Forward().x, 0, 1e-3) << "30 degrees, plus 10, minus 40";
  EXPECT_NEAR(focus().x, start.x, 1e-2);
  EXPECT_NEAR(focus().z, start.z, 1e-2);

  // Across, 980 pixels would be about 13.6 units, but the view stops at x 1. Upwards, 72 pixels
  // move the focus by one step of the camera's forward direction.
  Drag({20, 300}, {1000, 372});  // 72 pixels are one unit
  EXPECT_NEAR(focus().x, 1, 1e-2);
  EXPECT_NEAR(focus().z, start.z - camera->GetNode().Forward().z, 1e-2);

  // A camera without pitch looks along the ground and has no point on it to turn around or drag
  // by, so both functions return nothing.
  const Story::CameraPose level{{0, 5, 0}, Engine::Quaternion::FromEuler({0, 40, 0})};
  EXPECT_FALSE(Story::TurnedCamera(level, 1) || Story::DraggedCamera(level, {1, 1}, {}, {}));
}

TEST_F(Tutorial, AGroundOfABadSizeLeavesNoGrid) {
  // One value just below the smallest side and one above the largest that is accepted.
  for (const int32_t side : {0, 1001}) {
    Game().SetWorldSize(8, side);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("is refused")));
    // These calls must bear a ground without cells. No building fits on it, not even one that
    // stood there before.
    Game().StartShowGrid();
    Game().SetBuildInfo(Building(1));
    EXPECT_FALSE(Game().CheckCanBuild(Building(1)));
  }
}

TEST_F(Tutorial, APlacementSnapsByTheParityOfItsSides) {
  auto* placement = world.Make("fence")->Add<BuildingPosSetter>();
  placement->xSize = 3;
  placement->ySize = 2;
  // The side of 3 puts x in the middle of a cell, 5.3 to 5.5, and the side of 2 puts y on a line,
  // 7.8 to 7. The footprint starts half a side lower, at 5.5 - 1.5 = 4 and 7 - 1 = 6.
  placement->SetCenterPos(5.3f, 7.8f);
  EXPECT_EQ(placement->GetNode().LocalPosition(), Engine::Vector3(5.5f, 0, 7));
  EXPECT_EQ(placement->GetFootprint().x, 4);
  EXPECT_EQ(placement->GetFootprint().y, 6);
  placement->GetNode().SetLocalPosition({2.5f, 0, 3.5f});
  // Saving rounds to whole numbers, with halves going to the even neighbour: 2.5 becomes 2 and 3.5
  // becomes 4. The parity of the sides plays no part here.
  placement->SavePosData();
  EXPECT_EQ(placement->CenterPos, Engine::Vector2(2, 4));
}

}  // namespace
