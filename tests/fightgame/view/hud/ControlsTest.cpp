/*
 * Drives the fight's on-screen controls with touches, script calls and client events, and checks
 * what reaches the script handlers and what the screen shows. The stick is first tested alone with
 * hand-made pointer events; the other fixtures use the whole panel through HudTest. There
 * Note(name) makes a handler that records its call, and TakeNotes() returns the records joined by
 * semicolons and empties them, so a check covers what happened since the last one. Several flags
 * are static and shared with the client.
 */
#include "HudTest.h"
#include "city/scene/EntityData.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/physics/Collider.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/views/CViewCreature.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/EntityMgr.h"

namespace MavoGame {
namespace {

using Engine::TouchPhase;
using Engine::Vector2;
using Engine::Vector3;
using testing::ElementsAre;

// A stick with no panel around it. The children are made before the component is added, and the
// scale of 1.5 turns pixels into canvas units: 50 pixels make an offset of 75.
class FightStick : public testing::Test {
 protected:
  FightStick() {
    Engine::Node* area = world.Make("area");
    area->MakeRect();
    world.Make("Core", world.Make("JoyStick", area));
    stick = area->Add<MoveJoyStick>();
    GUIMgr::m_uiWidthScale = GUIMgr::m_uiHeightScale = 1.5f;
    world.Step();
  }
  Vector2 Base() const { return stick->JoyStick->Rect()->AnchoredPosition(); }
  Vector2 Knob() const { return stick->JoyCore->Rect()->AnchoredPosition(); }
  Engine::PointerEvent& At(Vector2 pixel) {
    // The delta needs the previous position, so it is taken before the position is replaced. The
    // same event object serves the whole test.
    event.delta = pixel - event.position;
    event.position = pixel;
    return event;
  }

  World world;
  MoveJoyStick* stick;
  Engine::PointerEvent event;
};

TEST_F(FightStick, MeasuresFromThePressAndRestsAfterTheRelease) {
  stick->isDynamicPos = stick->m_touchScale = true;
  std::vector<Vector2> reported;
  stick->SetJoyStickEvent([&](eJoyStickEvent, MoveJoyStick* self) {
    reported.push_back(self->GetOffset());
    // The stick carries on after a throwing handler: all four reports still arrive.
    throw Engine::ArgumentError("a script fails");
  });
  stick->OnPointerDown(At({100, 400}));
  // The base follows the press: 400 * 1.5 = 600 upwards, while 100 * 1.5 = 150 comes out as 300.
  // The base then lies at pixel (200, 400), and drags are measured from there.
  EXPECT_EQ(Base(), Vector2(300, 600));
  EXPECT_FLOAT_EQ(stick->JoyCore->LocalScale().x, 0.6f);
  stick->OnDrag(At({203, 403}));
  stick->OnDrag(At({320, 240}));
  EXPECT_EQ(stick->GetCurFrameOffset(), Vector2(175.5f, -244.5f));
  // A position that is not a number is dropped without a report. The knob keeps the direction of
  // the last offset (180, -240), which is 300 long, cut to a length of 150.
  stick->OnDrag(At({NAN, 0}));
  EXPECT_EQ(Knob(), Vector2(90, -120));
  EXPECT_EQ(stick->GetOffsetNormalize(), Vector2(0.6f, -0.8f));
  EXPECT_EQ(stick->GetMoveAngle(), 143);
  stick->OnPointerUp(event);
  // The second report is zero because the first drag lies just 3 pixels each way from the base.
  EXPECT_THAT(reported, ElementsAre(Vector2(), Vector2(), Vector2(180, -240), Vector2(180, -240)));
  EXPECT_THAT((std::array{Base(), Knob(), stick->GetOffset()}), ElementsAre(Vector2(300, 300), Vector2(), Vector2()));
  EXPECT_EQ(stick->JoyCore->LocalScale().x, 1);
}

TEST_F(FightStick, AReleasedPressMovesNothingUntilTheNextOne) {
  std::vector<eJoyStickEvent> events;
  stick->SetJoyStickEvent([&](eJoyStickEvent event, MoveJoyStick*) { events.push_back(event); });
  stick->OnPointerDown(At({400, 400}));
  stick->OnDrag(At({450, 400}));
  // ReleasePress() reports Up itself, so the real release that follows adds none.
  stick->ReleasePress();
  stick->OnDrag(At({480, 400}));
  EXPECT_THAT((std::array{Knob(), stick->GetOffset()}), ElementsAre(Vector2(), Vector2()));
  stick->OnPointerUp(event);
  stick->OnPointerDown(At({400, 400}));
  stick->OnDrag(At({450, 400}));
  EXPECT_EQ(stick->GetOffset(), Vector2(75, 0));
  using enum eJoyStickEvent;
  EXPECT_THAT(events, ElementsAre(Down, Drag, Up, Down, Drag));
}

TEST_F(FightStick, AnglesRunClockwiseFromUpAndAreRoundedDown) {
  // Left of up the angles are negative, and there -90 and -135 come out one lower, as -91 and
  // -136.
  const std::pair<Vector2, int32_t> cases[] = {{{0, 0}, 0},    {{0, 400}, 0},    {{1, 1}, 45},    {{6, 0}, 90},
                                               {{0, -9}, 180}, {{-300, 0}, -91}, {{-5, -5}, -136}};
  for (const auto& [offset, angle] : cases) {
    stick->SetJoyCorePosition(offset);
    EXPECT_EQ(stick->GetMoveAngle(), angle) << offset.x << " " << offset.y;
  }
}

class FightControls : public HudTest {
 protected:
  static float BarOf(const Engine::Node& node) { return node.Get<Engine::Slider>()->Value(); }
  // The names come back in the order of this list, so expected strings must follow it.
  static std::string ShownButtons() {
    return ActiveAmong(Control(""), {"JoyStickMove", "JoyStickShoot", "CrossHair", "BtnShoot", "BtnShootExplore",
                                     "BtnOperation", "BtnInteractionExplore", "BtnBagExplore", "BtnPocket", "BtnSub"});
  }
};

TEST_F(FightControls, EachButtonReachesItsHandler) {
  // Records just the press and release, so that other events of a button do not fill the notes.
  // The second accelerate event replaces the first, so "replaced" must not appear.
  world.Run(R"(
    for _, name in ipairs({ "Shoot", "Operation", "Bag", "ShootCollectBtn" }) do
      controls["OnClick" .. name .. "Handler"] = function(event)
        if event == eDragEvent.Down or event == eDragEvent.Up then Note(name)(event) end
      end
    end
    controls.OnClickMoveModeHandler, controls.OnClickPocketHandler = Note("MoveMode"), Note("Pocket")
    controls.OnBlankForceGuideClicked = Note("Guide")
    controls.m_ui:SetShootCollectBtnActive(true)
    controls.m_ui:ShowAccelerateBtn(true)
    controls.m_ui:SetClickAccelerateEvent(Note("replaced"))
    controls.m_ui:SetClickAccelerateEvent(Note("Faster")))");
  for (const char* path : {"BtnShoot", "BtnOperation", "BtnMoveMode", "BtnPocket", "BtnSub", "AccelerateBtn"}) {
    Tap(Control(path));
  }
  EXPECT_EQ(TakeNotes(),
            "Shoot Down; Shoot Up; Operation Down; Operation Up; MoveMode; Pocket; ShootCollectBtn Down; "
            "ShootCollectBtn Up; Faster");
  Controls().SetExploreMode(true);
  for (const char* path : {"BtnShootExplore", "BtnBagExplore"}) Tap(Control(path));
  // The blank guide takes the tap meant for the button below it.
  Controls().SetBlankForceGuideVisible(true);
  Tap(Control("BtnShootExplore"));
  EXPECT_EQ(TakeNotes(), "Shoot Down; Shoot Up; Bag Down; Bag Up; Guide");
}

TEST_F(FightControls, SticksAndCameraDragsReachTheirHandlers) {
  world.Run(R"(controls.OnMoveEventHanlder = function(event, delta) Note("move")(event, math.floor(delta.x + 0.5)) end
               controls.OnDragCameraHandler = Note("camera")
               controls.OnShootEventHandler = Note("too late"))");
  const auto drag = [&](Vector2 from, Vector2 by) {
    Touch(TouchPhase::Began, from);
    Touch(TouchPhase::Moved, from + by);
    Touch(TouchPhase::Ended, from + by);
    return TakeNotes();
  };
  // 96 pixels are reported as 100, as 24 pixels make 25 canvas units here.
  EXPECT_EQ(drag({200, 200}, {96, 0}), "move Down 0; move Drag 100; move Up 100");
  EXPECT_EQ(drag(Vector2(Control("JoyStickShoot").Position()), {0, 30}), "aim Down 0; aim Drag 0; aim Up 0");
  // The camera gets the drag divided by 720: 36 / 720 = 0.05 and 18 / 720 = 0.025.
  EXPECT_EQ(drag({1050, 500}, {36, 18}), "camera (0.05, 0.025)");
  // While the shoot button counts as pressed, the same drag does not turn the camera.
  BattleControlModule::isPressShooting = true;
  EXPECT_EQ(drag({1050, 500}, {36, 18}), "");
}

TEST_F(FightControls, AHeldButtonIsReleasedByATimelineOrByItsHiding) {
  // Three switches of the button give one release, not two; the timeline then releases the shoot
  // button.
  world.Run(R"(controls.OnClickShootHandler, controls.OnClickShootCollectBtnHandler = Note("shoot"), Note("collect")
               MavoGame.BattleControlModule.isPressShootAndCollet = true
               for _, active in ipairs({ false, true, false }) do controls.m_ui:SetShootCollectBtnActive(active) end
               bus:DispatchEvent(Event.PlayTimeline, 12345))");
  EXPECT_EQ(TakeNotes(), "collect Up (0, 0); shoot Up (0, 0)");
  // A new module takes the place of the old one, whose handlers then no longer answer the event.
  world.Run("layout:Register(MavoGame.BattleControlModule()) bus:DispatchEvent(Event.PlayTimeline, 12345)");
  EXPECT_EQ(TakeNotes(), "");
}

TEST_F(FightControls, AutomaticPlayHidesTheControlsAndWakesTheAi) {
  StartStage();
  world.Run("controls.UpdateMasterBattleHandler = Note('battle') controls:UpdateUI(0, 0)");
  // The handler is removed in the same call so that later frames add no notes.
  EXPECT_EQ(world.Run("controls.UpdateMasterBattleHandler = nil return notes[1]"), "battle false");
  const std::string manual = ShownButtons();
  EXPECT_EQ(manual, "JoyStickMove JoyStickShoot CrossHair BtnShoot BtnOperation BtnPocket BtnSub");
  Tap(Control("BtnAuto"));
  EXPECT_EQ(ShownButtons(), "JoyStickShoot CrossHair BtnPocket");
  EXPECT_TRUE(CPlayerMgr::GetMaster()->GetAiMaster()->IsAiMode && FightScreens::Current().IsAutoPlay());
  world.Run("notes = {} controls.UpdateMasterBattleHandler = Note('battle') controls:UpdateUI(0, 0)");
  EXPECT_EQ(TakeNotes(), "");
  Tap(Control("BtnAuto"));
  EXPECT_EQ(ShownButtons(), manual);
  EXPECT_FALSE(CPlayerMgr::GetMaster()->GetAiMaster()->IsAiMode);
}

TEST_F(FightControls, TheModesChooseTheButtons) {
  // Has no effect in the starting mode, in which the shooting stick is shown too.
  Controls().ShowCrossHair(false);
  EXPECT_TRUE(Control("CrossHair").IsActive());
  Controls().OnClickBtnMode();
  EXPECT_EQ(ShownButtons(), "JoyStickMove BtnShoot BtnOperation BtnPocket BtnSub");
  EXPECT_EQ(TextOf(Control("ModeBtn")), "模式:\n自动射击");
  EXPECT_FALSE(Client::Inst()->m_FreeMode);
  Controls().SetExploreMode(true);
  EXPECT_EQ(ShownButtons(), "JoyStickMove BtnShootExplore BtnBagExplore BtnSub");
  Controls().SetCityExploreMode();
  Controls().ToggleCityExploreButton(false);
  EXPECT_EQ(ShownButtons(), "JoyStickMove BtnInteractionExplore BtnSub");
  EXPECT_FALSE(Controls().m_JoyStickMove->isDynamicPos);
}

TEST_F(FightControls, TheShadowToggleFlipsTheFlagOnceAlsoWhenAScriptHasSetIt) {
  Tap(Control("ToggleShadow"));
  EXPECT_TRUE(Client::Inst()->OpenRealtimeShadow);
  // Now the flag is off while the toggle is still on. The tap must follow the flag, or it would
  // switch the toggle off and leave the shadow off.
  Client::Inst()->OpenRealtimeShadow = false;
  Tap(Control("ToggleShadow"));
  EXPECT_TRUE(Client::Inst()->OpenRealtimeShadow && Controls()._toggleRealtimeShadow->IsOn());
}

TEST_F(FightControls, ButtonsShowWeaponOperationAndCounts) {
  world.Run(R"(ui = controls.m_ui
               ui:SetWeapon("icon_gem", 1, 4) ui:SetOperationIcon(4) ui:SetMoveModeIcon(false) ui:SetBtnShootStatus(true)
               ui:SetPocketItem("icon_coin", 3, false) ui:SetAccelerateValue(2) controls:RefreshBulletNum(12, 20))");
  // Both shoot buttons are kept alike, so a change of mode shows the same weapon; 1 of 4 fills the
  // bar to 0.25.
  for (const char* twin : {"BtnShoot", "BtnShootExplore"}) {
    EXPECT_EQ(ActiveAmong(Control(twin), {"Punch", "Gun", "circle"}), "Gun");
    EXPECT_EQ(BarOf(At(&Control(twin), "Slider")), 0.25f);
    EXPECT_FLOAT_EQ(Control(twin).LocalScale().x, 0.8f);
  }
  EXPECT_EQ(ActiveAmong(Control("BtnInteractionExplore"), {"Interact", "KickDoor", "LittleGame"}), "KickDoor");
  EXPECT_EQ(ActiveAmong(Control("BtnMoveMode"), {"Stand", "Squat"}), "Squat");
  EXPECT_THAT((std::array{TextOf(Control("BtnPocket")), TextOf(Control("AccelerateBtn")),
                          TextOf(Control("BtnShoot/BulletNum")), TextOf(Control("JoyStickShoot"))}),
              ElementsAre("3", "x2", "12", "12"));

  // Without a weapon Punch returns, and the bar keeps 0.25 instead of taking 9 / 10.
  world.Run("ui:SetWeapon(nil, 9, 10) ui:SetPocketItem('icon_gem', 5, true)");
  EXPECT_EQ(ActiveAmong(Control(""), {"BtnShoot/Punch", "BtnShoot/Gun", "BtnPocket/itemNum"}), "BtnShoot/Punch");
  EXPECT_EQ(BarOf(Control("BtnShoot/Slider")), 0.25f);
  // A maximum of 0 empties the bar rather than dividing by it. Punch is checked by its scale here,
  // which drops to 0.
  world.Run("ui:SetWeapon(1, 3, 0)");
  EXPECT_EQ(Control("BtnShoot/Punch").LocalScale().x, 0);
  EXPECT_TRUE(Control("BtnShoot/Cleaver").IsActive());
  EXPECT_EQ(BarOf(Control("BtnShoot/Slider")), 0);
}

TEST_F(FightControls, TheInteractionButtonPopsInAfterItsDelay) {
  const Engine::Node& button = Control("BtnInteractionExplore");
  const auto* hint = Control("BtnInteractionExplore/ImageTips/TextTips").Get<Engine::Text>();
  EXPECT_FLOAT_EQ(button.Get<Engine::Image>()->GetColour().a, 0.6f);
  Controls().SetBtnOperationEnable(true);
  world.Step(9);
  EXPECT_EQ(button.LocalScale().x, 0);
  world.Step(3);
  EXPECT_THAT(hint->GetColour().a, testing::AllOf(testing::Gt(0.29f), testing::Lt(0.7f)));
  world.Step(15);
  EXPECT_THAT((std::array{button.LocalScale().x, hint->GetColour().a, button.Get<Engine::Image>()->GetColour().a}),
              testing::Each(1));
  Controls().SetBtnOperationEnable(true);
  // Stopped within the delay, the button does not appear, although 30 frames outlast the 27 of the
  // full show above.
  Controls().StopShow();
  world.Step(30);
  EXPECT_EQ(button.LocalScale().x, 0);
}

TEST_F(FightControls, TheBarAndTheBubbleStandOverTheirObject) {
  const Engine::Camera& camera = *Engine::Camera::Main();
  Engine::Node* chest = world.Make("chest");
  // The place is chosen by its screen point, so the expected spots are known: the offset (0, 20,
  // 0) is added in pixels, 500 + 20 = 520.
  chest->SetPosition(camera.ScreenToWorld({300, 500, 10}));
  world.SetGlobal("chest", chest);
  // The second slider replaces the first, whose callback is then not called.
  world.Run(R"(for _, name in ipairs({ "first", "second" }) do
                 controls.m_ui:DoInteractiveSlider(0.5, 1, Engine.Vector3(0, 20, 0), chest, Note(name))
               end
               controls.m_ui:ShowChatStr("Mine", 1, chest))");
  EXPECT_LT(Vector3::Distance(Controls().m_InteractiveRoot->Position(), {300, 520, 0}), 0.1f);
  chest->SetPosition(camera.ScreenToWorld({400, 100, 10}));
  Controls().UpdateWorkerChatTransPos();
  EXPECT_LT(Vector3::Distance(Control("ChatNode").Position(), {400, 100, 0}), 0.1f);
  world.Step(51);
  EXPECT_EQ(Controls().m_InteractiveSlider->Value(), 0.5f);
  EXPECT_EQ(TakeNotes(), "second");
}

TEST_F(FightControls, ACreatureHidesOnlyItsOwnLine) {
  const auto makeView = [this] {
    const auto info = std::make_shared<MtCreatureInfo>();
    info->resId = 100001;
    info->headType = eShowHeadType::Player_AllShow;
    const auto view = CViewObjectMgr::Required().Create<CViewCreature>();
    view->Create(info);
    StepUntil([&] { return view->GetObject() != nullptr; });
    return view;
  };
  CmdFspUIHead line(CmdFspUIHead::kChatLine), noLine(CmdFspUIHead::kChatLine);
  line.bShow = true;
  line.name = "Halt";
  const auto first = makeView(), second = makeView();
  first->DoCmd(line);
  second->DoCmd(line);
  // Both creatures share one chat node, which now holds the second one's line, so the first must
  // leave it alone.
  first->DoCmd(noLine);
  EXPECT_TRUE(Control("ChatNode").IsActive());
  second->DoCmd(noLine);
  EXPECT_FALSE(Control("ChatNode").IsActive());
}

TEST_F(FightControls, LeavingPausesARunningStageBehindTheMask) {
  world.Run("MsgManager.SetMsgToLuaCbk(function(key) Note(key)() end)");
  Controls().OnLeaveBtnClicked();
  EXPECT_FALSE(FGLua::IsPause);
  StartStage();
  Controls().OnLeaveBtnClicked();
  EXPECT_TRUE(FGLua::IsPause && LayoutMgr::Find(eLM_PanelMask)->IsShow());
  EXPECT_THAT(TakeNotes(), testing::EndsWith("user:action_on_leave_btn_clicked"));
}

TEST_F(FightControls, TheShootRayFindsOnlyTheNearestMonster) {
  const auto put = [&](const char* tag, float distance) {
    Engine::Node* body = world.Make("body", world.Make("thing"));
    // The screen's centre is (640, 360), and 96 by 48 pixels from it is where the cross hair
    // stands once it is moved to (100, 50) units.
    body->SetPosition(Engine::Camera::Main()->ScreenToWorld({640 + 96, 360 + 48, distance}));
    body->SetTag(tag);
    body->SetLayer(13);
    body->Add<Engine::BoxCollider>();
    // The collider is on the child and the entity data goes on the parent, so a hit has to be
    // traced upwards.
    return body->Parent();
  };
  const BattleControlModule& module = *BattleControlModule::Registered();
  put("Fight_Monster", 30)->Add<EntityData>()->Hid = 5;
  // The id does not fit in 32 bits, so a narrowed result would fail the check.
  EntityMgr::Instance()->m_entIdToObjId.Set(5, int64_t{1} << 40);
  EXPECT_EQ(module.GetIdByShootRay(), -1);
  Control("CrossHair").SetLocalPosition({100, 50, 0});
  EXPECT_EQ(module.GetIdByShootRay(), int64_t{1} << 40);
  // The obstacle at depth 10 stands before the monster at 30 and ends the search, although its
  // entity has a known id.
  put("Fight_Obstacle", 10)->Add<EntityData>()->Hid = 5;
  EXPECT_EQ(module.GetIdByShootRay(), -1);
}

class FightSkillHeads : public HudTest {
 protected:
  FightSkillHeads() { world.Run("controls.OnClickHeroHead = Note('cast')"); }
  static Engine::Node& Head(size_t slot) { return *Controls().m_IconList.at(slot)->trans; }
  static std::string Marks(size_t slot) { return ActiveAmong(Head(slot), {"EnergyMax", "DeadIcon"}); }
};

TEST_F(FightSkillHeads, OnlyAReadyHeadCastsAndOnlyOnce) {
  constexpr int64_t kHero = int64_t{1} << 40;
  // Filling slot 2 first grows the list to three. The hero then sits there already, so slot 0
  // stays hidden.
  Controls().SetSkillIcon(2, kHero, 1);
  Controls().SetSkillIcon(0, kHero, 1);
  ASSERT_EQ(Controls().m_IconList.size(), 3u);
  EXPECT_FALSE(Head(0).IsActive());
  // A half-full head is not ready, nor is one with a maximum of 0, be it at 0 of 0 or 5 of 0.
  for (const auto& [energy, max] : {std::pair(50, 100), std::pair(0, 0), std::pair(5, 0)}) {
    Controls().SetEnergyNum(kHero, energy, max);
    Tap(Head(2));
  }
  EXPECT_EQ(TakeNotes(), "");
  Controls().SetEnergyNum(kHero, 100, 100);
  EXPECT_EQ(Marks(2), "EnergyMax");
  EXPECT_FLOAT_EQ(Head(2).LocalScale().x, 1.2f);
  Tap(Head(2));
  EXPECT_EQ(TakeNotes(), "cast 1099511627776");
  EXPECT_EQ(Controls().GetSkillWorldPos(1), Head(2).Position());
  EXPECT_EQ(Controls().GetSkillWorldPos(2), Vector3());

  // Death outranks full energy: no cast, no ready mark and a grey icon.
  Controls().SetIconHP(kHero, 0, 100);
  Controls().SetEnergyNum(kHero, 100, 100);
  Tap(Head(2));
  EXPECT_EQ(TakeNotes() + Marks(2), "DeadIcon");
  EXPECT_EQ(Controls().m_IconList[2]->Skill_Slider->Value(), 0);
  EXPECT_EQ(Controls().m_IconList[2]->Icon->GetMaterial(), Controls().GrayMat.Get());

  for (const char* slot : {"-1", "64"})
    EXPECT_NE(world.ErrorOf(std::string("controls.m_ui:SetSkillIcon(") + slot + ", 1, 1)"), "");
  EXPECT_EQ(Controls().m_IconList.size(), 3u);
}

TEST_F(FightSkillHeads, TheAutomaticModeCastsForEveryHeroOfTheType) {
  // Heroes 10 and 11 are of type 1 and 12 is of type 2. The tap on ManualBtn runs the event that
  // opens automatic casting; the refresh before it casts nothing.
  world.Run(R"(ui = controls.m_ui
               ui:SetSkillIcon(1, 11, 1) ui:SetSkillIcon(0, 10, 1) ui:SetSkillIcon(2, 12, 2)
               ui:SetClickAutoFightEvent(function() ui:SwitchAutoUseSkill(MavoGame.AutoFightEnum.Open) end)
               ui:SwitchAutoUseSkill(MavoGame.AutoFightEnum.Close)
               controls:RefreshPlayerEnergy(11, 5, 5))");
  Tap(Control("ManualBtn"));
  EXPECT_EQ(ActiveAmong(Control(""), {"AutoFightBtn", "ManualBtn"}), "AutoFightBtn");
  world.Run("controls:RefreshPlayerEnergy(11, 5, 5) controls:RefreshPlayerEnergy(99, 5, 5) ui:SortSkillIcon({ 2, 1 })");
  // Full energy of 11 casts for its whole type in slot order, though slot 1 was filled first; the
  // unknown hero 99 does nothing.
  EXPECT_EQ(TakeNotes(), "cast 10; cast 11");
  // The types follow the given order { 2, 1 }, slots keep theirs within a type, and the root's
  // first child stays in front.
  EXPECT_THAT(Controls().m_SkillRoot->Children(), ElementsAre(testing::_, &Head(2), &Head(0), &Head(1)));
}

TEST_F(FightSkillHeads, TheNextShowReusesTheNodesAndForgetsTheHeroes) {
  Controls().SetSkillIcon(0, 10, 1);
  Controls().SetSkillIcon(1, 11, 2);
  Controls().SetIconHP(10, 0, 1);
  world.Run(R"(controls.UnInitHandler, controls.SetVisibleHandler = Note("hidden"), Note("set")
               controls.UpdateSkillHandler = function() controls.m_ui:SetSkillIcon(0, 20, 2) end
               controls:SetVisible(false) controls:SetVisible(true) controls.m_ui:UseSkillByHero(2))");
  EXPECT_EQ(TakeNotes(), "hidden; set; set; cast 20");
  EXPECT_EQ(Marks(0), "");
  EXPECT_FALSE(Head(1).IsActive());
  Controls().SetSkillIcon(0, 21, 2);
  Controls().SetIconHP(20, 0, 1);
  EXPECT_EQ(Marks(0), "") << "the slot's earlier hero is gone";
}

TEST_F(FightSkillHeads, TheWeakGuidePointsAtTheFirstFullHeadUnlessAForcedOneShows) {
  FGLua::MapId = 1;
  FGLua::IsRunning = true;
  world.Run("controls:SetVisible(false) controls:SetVisible(true)");
  Controls().SetSkillIcon(0, 10, 1);
  Controls().SetSkillIcon(1, 11, 2);
  world.Step();
  const Engine::Node& guide = Control("WeakGuide");
  EXPECT_FALSE(guide.IsActive());
  Controls().SetEnergyNum(11, 1, 1);
  EXPECT_TRUE(guide.IsActive());
  EXPECT_LT(Vector3::Distance(guide.Position(), Head(1).Position()), 0.01f);
  FightScreens::Current().OnShowForceGuide();
  // Hero 10 is now full as well, but a forced guide keeps the weak one away.
  Controls().SetEnergyNum(10, 1, 1);
  EXPECT_FALSE(guide.IsActive());
  FightScreens::Current().UseSkillByHero(1);
  FightScreens::Current().OnShowForceGuide();
  world.Run("bus:DispatchEvent(Event.ExitFightGame, nil)");
  Controls().CheckCanShowWeakGuide();
  // The end of the fight lifts the forced guide, and of the full heads the one in slot 0 comes
  // first.
  EXPECT_LT(Vector3::Distance(guide.Position(), Head(0).Position()), 0.01f);
  Controls().SwitchSkillRoot(false);
  // Disabled skills win over the request to show the root, and the guide stays hidden with it.
  Controls().SkillOperationEnable = false;
  Controls().SwitchSkillRoot(true);
  EXPECT_EQ(ActiveAmong(Control(""), {"WeakGuide", "SkillRoot"}), "");
}

class FightMiniMap : public HudTest {};

TEST_F(FightMiniMap, IconsFollowTheirEventsAndTheMapFollowsTheHero) {
  EXPECT_FALSE(Controls().isInitMiniMap);
  EXPECT_EQ(Controls().GetMapLocalPos({5, 5}), Vector3()) << "without a size";
  SetRows(eAC_CsvMapCfg, "9,1,Plain,,1000,1000,0;0,0,1,0,0,100,100,0,0,,0,0,0,0,,,0\n");
  world.SetGlobal("info", Engine::Conversion<MiniMapObjectInfo>::To({.uid = 5, .ObjectType = 1, .curPos = {100, 100}}));
  world.Run(R"(
    hero = Engine.Vector4(100, 100, 0, 1)
    controls.GetSceneIdHandler, controls.GetMasterInfoHandler = function() return 9 end, function() return hero end
    controls:SetVisible(false) controls:SetVisible(true)
    bus:DispatchEvent(Event.MiniMapInfo, info)
    bus:DispatchEvent(Event.MiniMapInfo, "no record")
    controls:OnMipMapInfo(0, 2, 5, Engine.Vector2(2, 2))
    controls:OnMipMapInfo(0, 77, 6, Engine.Vector2(2, 2)))");
  // The record adds the icon for 5; the text that is no record, the second add of 5 and the
  // unknown type 77 change nothing.
  ASSERT_EQ(Controls().instantMapIconDic.Count(), 1);
  const Engine::Ref<Engine::Node> icon = *Controls().instantMapIconDic.Find(5);
  EXPECT_EQ(icon->LocalPosition(), Vector3(500, 500, 0));
  // Code 2 moves the icon and code 1 removes it. One world unit is 5 on the map, so (20, 40)
  // becomes (100, 200), and the NaN is ignored.
  Controls().OnMiniMapInfoNew(2, 0, 5, {20, 40});
  Controls().OnMiniMapInfoNew(2, 0, 5, {NAN, 0});
  EXPECT_EQ(icon->LocalPosition(), Vector3(100, 200, 0));
  Controls().OnMiniMapInfoNew(1, 0, 5, {});

  world.Step();
  // The reference turns null once its node is destroyed, which the frame before has done.
  EXPECT_EQ(icon, nullptr);
  EXPECT_EQ(world.Run("local pos, rot = controls:GetMasterInfo() return tostring(rot)"), "(0, 1)");
  world.Run("hero = Engine.Vector4(0, 0, -1, 0)");
  world.Step();
  // The map moves under the hero: with the hero at the origin it stands at 64 - 500 = -436 on both
  // axes.
  EXPECT_EQ(Controls().MapImage->LocalPosition(), Vector3(64 - 500, 64 - 500, 0));
  EXPECT_NEAR(Controls().mainPlayerIcon->LocalEuler().z, 90, 0.01);

  StepUntil([] { return Controls().MiniMapImage->GetSprite(); });
  world.Run("bus:DispatchEvent(Event.ExitFightGame, nil)");
  EXPECT_EQ(Controls().MiniMapImage->GetSprite(), nullptr);
}

}  // namespace
}  // namespace MavoGame
