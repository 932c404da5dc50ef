// The sample stage with its views and screens, in the whole program.

#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <set>
#include <string>
#include <thread>

#include "app/ProgramRun.h"
#include "core/bus/MsgManager.h"
#include "core/lua/LuaManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/device/Files.h"
#include "engine/device/InputControl.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/script/ScriptState.h"
#include "engine/text/Text.h"
#include "engine/values/Text.h"
#include "fightgame/client/RecordedRoom.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "fightgame/view/hud/tips/RotateTipModule.h"
#include "fightgame/view/hud/tips/UIPanelRotateTip.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "support/Repository.h"
#include "support/StepUntil.h"
#include "support/World.h"

namespace MavoGame {
namespace {

using Engine::TouchPhase;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Each test drives the real program: Lua goes in through Run, touches through Touch, time through
// world, and the results come back from the log and the live view objects. Whatever state a test
// reaches, TearDown then fails it if an exception is in the log.
class FightOnScreen : public testing::Test {
 protected:
  FightOnScreen() {
    // The program must run before AwaitScripts, because Run needs the Lua state of LuaManager.
    StartProgram(world);
    AwaitScripts();
  }
  void TearDown() override { EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), IsEmpty()); }

  static GameServerManager& Server() { return *GameServerManager::Instance(); }
  // Run on the Lua state returns the error text, so empty means success. ASSERT_EQ leaves only
  // this function: after a script error the calling test is marked as failed but goes on.
  static void Run(std::string_view lua) { ASSERT_EQ(LuaManager::GameLua()->Run(lua, "test"), ""); }
  // Asks for null first, so it can be polled while the module is not registered yet.
  static bool ShowsControls() {
    return BattleControlModule::Registered() && BattleControlModule::Registered()->IsShow();
  }

  // The leading :: picks the free function, which this member would otherwise hide. Game time
  // moves in fixed steps, but loading takes real time, so the loop sleeps a little as long as the
  // controls are not shown. Without that the limit could be used up before the files are there.
  void StepUntil(const std::function<bool()>& condition) {
    ::StepUntil(condition, 1500, world.log, [this] {
      if (!ShowsControls()) std::this_thread::sleep_for(std::chrono::milliseconds(1));  // something loads
      world.StepFixed();
    });
  }
  // What the scripts print goes to Printed, and they cannot quit.
  void AwaitScripts() {
    world.Step(5);
    // Fight becomes a global so that later chunks find it. The new print logs only its first
    // argument, and the prefix "> " tells script output from the game's own lines. Both are lost
    // with the Lua state, which is why Reload calls this again.
    Run(R"(Fight = require("Fight")
           function print(text) Engine.Log.Info("> " .. tostring(text)) end)");
  }
  // The log is the way back from the script: its callback writes "prepared" and the loop waits for
  // that line. Clearing afterwards lets Printed start empty and keeps a second Prepare from
  // finding the old line. It also drops earlier lines that TearDown would otherwise read.
  void Prepare() {
    Run("Fight.Prepare(function() Engine.Log.Info('prepared') end)");
    StepUntil([&] { return world.log.Has(Engine::LogType::Log, "prepared"); });
    world.log.Clear();
  }
  void Reload() {
    MsgManager::Broadcast("system:reload");
    AwaitScripts();
  }
  // Gives what scripts printed since the log was last cleared, in order and without the prefix: ">
  // won" becomes "won".
  std::vector<std::string> Printed() const {
    std::vector<std::string> lines;
    for (const std::string& line : world.log.Texts()) {
      if (line.starts_with("> ")) lines.push_back(line.substr(2));
    }
    return lines;
  }
  // Plays the shipped example with its call to quit cut out, because that would end the test's own
  // program. A defeat ends the wait as well, so it shows up in the caller's expectations and not
  // as a timeout.
  void PlayTheExample() {
    Run(Engine::Replace(Engine::Files::ReadText(InRepository("content/examples/fight.lua")),
                        "Engine.Application.Quit()", ""));
    StepUntil(
        [&] { return world.log.Has(Engine::LogType::Log, "> won") || world.log.Has(Engine::LogType::Log, "> lost"); });
  }
  void StartByHand() {
    // The fixture's print is the callback for the result, so a finished fight shows up in Printed.
    Run("Fight.PlayByHand(print)");
    StepUntil(ShowsControls);
    world.Step(55);  // a black mask fades out
  }
  // The 150 frames let fading things finish, so what is found afterwards has really been left
  // behind. Of the roots below the head panel only "dynamic" may keep children. The info texts
  // name the leftovers when a check fails.
  void ExpectNothingLeft() {
    world.Step(150);
    EXPECT_THAT(CViewObjectMgr::Required().GetList(), IsEmpty()) << CViewObjectMgr::GetMtInfo();
    EXPECT_EQ(EntityMgr::Required().GetEntitysNum(), 0u) << EntityMgr::Required().GetDynamicEntityInfo();
    EXPECT_THAT(Engine::Tweens::Live(), IsEmpty());
    for (const Engine::Node* root : HeadModule::Registered()->m_uiObj->Find("panel")->Children()) {
      EXPECT_TRUE(root->Name() == "dynamic" || root->ChildCount() == 0) << root->Name();
    }
    EXPECT_EQ(BattleControlModule::RegisteredScreen()->instantMapIconDic.Count(), 0);
    EXPECT_FALSE(ShowsControls());
  }
  // One fixed step follows each phase, so the game sees Began before the next call replaces it
  // with Moved or Ended for the same finger.
  void Touch(TouchPhase phase, Engine::Vector2 pixel, int32_t finger = 0) {
    Engine::InputControl::SetTouch(finger, phase, pixel);
    world.StepFixed();
  }

  // As a member it outlives TearDown, which still reads its log.
  World world;
};

// The button is hidden by a scale of zero, not by being inactive, so the script prints
// localScale.x. Lua writes that float as "0.0".
TEST_F(FightOnScreen, ACutsceneBringsNoShootButtonBackForAHeroWhoPlaysByHimself) {
  Prepare();
  Run("Fight.PlaySolo()");
  StepUntil(ShowsControls);
  Run(R"(local controls = require("FightHud").controls
         controls:OnEventStopOperation(nil) -- as the start of a cutscene does
         print(controls.m_ui.m_BtnShoot.node.localScale.x))");
  EXPECT_THAT(Printed(), Contains("0.0"));
}

TEST_F(FightOnScreen, TheExampleWinsByStickAndButtonsAndLeavesNothingBehind) {
  Prepare();
  PlayTheExample();
  const std::vector<std::string> lines = Printed();
  EXPECT_THAT(lines, testing::IsSupersetOf({"Ogre: 3200/3200", "result: victory", "won"}));
  // The percentage must have exactly two digits: "45%" fits but "100%" does not, so a head has to
  // be seen after its monster was hurt.
  EXPECT_THAT(lines, testing::Contains(testing::ContainsRegex("^head of monster .*: [1-9][0-9]%")));
  // Three digits right before the slash mean less than 1000 hit points: "Ogre: 840/3200" fits, the
  // full "Ogre: 3200/3200" does not.
  EXPECT_THAT(lines, testing::Contains(testing::ContainsRegex("^Ogre: [0-9]{3}/3200")));
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), IsEmpty());
  ExpectNothingLeft();
}

TEST_F(FightOnScreen, AStageThatIsLeftInItsMiddleLeavesNothingEither) {
  Run("Fight.PlaySolo()");
  // Waits until the boss exists and has lost hit points, so the stage is left while a fight is
  // going on.
  StepUntil([] { return CMonsterMgr::GetBoss() && CMonsterMgr::GetBoss()->GetHPPct() < FixedMath::One; });
  world.Step(10);
  Run("FGCSharpCallLua.ForceLeaveMapDestroy(true, true)");
  ExpectNothingLeft();
}

// Each cue has a check that runs after every step until it is true once, and is then erased. The
// cues therefore need not be visible together. What is still in the map when the result is printed
// was never seen and fails by its name.
TEST_F(FightOnScreen, EachCueOfTheStageReachesTheScreen) {
  Prepare();
  // The checks capture these two pointers by reference. They stay null until the controls are
  // shown, so no check may run before they are set below.
  const UIPanelBattleControl* controls = nullptr;
  const UIPanelRotateTip* tips = nullptr;
  const auto isSeen = [](const Engine::Node* node) { return node && node->IsActiveInHierarchy(); };
  const auto hasNumber = [](const char* root) {
    const Engine::Node* numbers = HeadModule::Registered()->m_uiObj->Find("panel")->Find(root);
    return numbers && numbers->ChildCount() > 0;
  };
  // An entity without its object does not count, since nothing of it can be on the screen yet.
  const auto showsEffect = [](int32_t resId) {
    for (const auto& [handle, entity] : EntityMgr::Required().m_entityMap) {
      if (entity->GetEntityBaseInfo()->m_resID == resId && entity->m_object) return true;
    }
    return false;
  };
  // Collects the different texts of the bullet counter. Two of them are not enough, the third
  // passes, so the number has to change at least twice.
  std::set<std::string> bulletCounts;
  std::map<std::string, std::function<bool()>> unseen = {
      {"caption",
       [] { return GUIMgr::ms_UIRoot->Find("CaptionText")->Get<Engine::Text>()->GetText() == "The ogre comes"; }},
      {"projectile", [&] { return showsEffect(300002) && CMonsterMgr::GetMonster(1); }},
      {"sparks", [&] { return showsEffect(300001); }},
      {"mark of a rock", [&] { return showsEffect(300003) && tips->CastSliderGo->IsActive(); }},
      {"damage dealt", [&] { return hasNumber("HudRoot4"); }},
      {"damage taken", [&] { return hasNumber("HudRoot3"); }},
      {"healing", [&] { return hasNumber("HudRoot1"); }},
      {"flash", [&] { return isSeen(&tips->m_OnHitWarning->GetNode()); }},
      {"boss bar", [&] { return isSeen(tips->BossHPRoot) && tips->BossHPSlider->Value() < 1; }},
      {"cast bar", [&] { return isSeen(tips->CastSliderGo) && tips->CastSlider->Value() < 1; }},
      {"hit points", [&] { return controls->m_IconList.at(0)->HP_Slider->Value() < 1; }},
      {"energy", [&] { return controls->m_IconList.at(0)->Skill_Slider->Value() > 0; }},
      {"bullets", [&] { return bulletCounts.insert(controls->m_BulletNum2->GetText()), bulletCounts.size() > 2; }},
      {"minimap icon", [&] { return controls->instantMapIconDic.Count() > 0; }},
      {"cross-hair lock", [&] { return controls->LockedCreature() != nullptr; }},
      {"shooting", [] { return BattleControlModule::isPressShooting; }}};

  Run("Fight.PlaySolo(print)");
  StepUntil([] { return ShowsControls() && Server().Context()->isBeignControl; });
  controls = BattleControlModule::RegisteredScreen();
  tips = RotateTipModule::Registered()->m_ui;
  // The cues are checked before the result is asked for, so those of the last step still count.
  StepUntil([&] {
    std::erase_if(unseen, [](const auto& cue) { return cue.second(); });
    return !Printed().empty();
  });
  for (const auto& [cue, isShown] : unseen) ADD_FAILURE() << "never seen: " << cue;
}

// Leaves a stage while the stick is held, shooting combat is on and a warning, a sound and a skill
// view have just been told. The second stage must then start with the skill buttons back, the
// stick centred and no shot pressed.
TEST_F(FightOnScreen, CuesThatTheEndOfAStageCutsShortDoNotReachTheNextOne) {
  StartByHand();
  FightStage& stage = *Server().Stage();
  Touch(TouchPhase::Began, {200, 200});
  Touch(TouchPhase::Moved, {260, 200});
  CPlayerMgr::GetMaster()->EnterShootCombat(5000);
  stage.Tell(&StageView::ShowBossWarning, false);
  stage.Tell(&StageView::PlaySound, 400002, std::nullopt);
  stage.Tell(&StageView::CreateSkillView, eSkillShowType::Default);  // of a cast that is refused
  // This reference is used again in the second stage, so the test relies on the same panel serving
  // both.
  const UIPanelBattleControl& controls = *BattleControlModule::RegisteredScreen();
  // These two make sure that the cues took effect at all. Otherwise the opposite checks at the end
  // would pass without proving anything.
  ASSERT_FALSE(controls.m_SkillRoot->IsActive());
  ASSERT_GT(controls.m_JoyStickMove->GetOffset().x, 0);

  Run("FGCSharpCallLua.ForceLeaveMapDestroy(true, true)");
  // The finger goes up only when the stage has been left, so the leaving itself happens with the
  // stick held.
  Touch(TouchPhase::Ended, {260, 200});
  ExpectNothingLeft();
  StartByHand();
  EXPECT_TRUE(controls.m_SkillRoot->IsActive());
  EXPECT_EQ(controls.m_JoyStickMove->GetOffset().x, 0);
  EXPECT_FALSE(BattleControlModule::isPressShooting);
}

// The finger moves 60 pixels to the right and no further, so x must grow by more than 2 while y
// stays exactly the same.
TEST_F(FightOnScreen, TheHeroRunsBehindAFingerOnTheStickAndStopsAlsoInTheMiddleOfAnAction) {
  StartByHand();
  CPlayer& hero = *CPlayerMgr::GetMaster();
  const Engine::Vector2 start = hero.GetPos().ToVector2();
  Touch(TouchPhase::Began, {200, 200});
  Touch(TouchPhase::Moved, {260, 200});
  world.Step(25);
  EXPECT_GT(hero.GetPos().ToVector2().x, start.x + 2);
  EXPECT_EQ(hero.GetPos().ToVector2().y, start.y);

  Run("MavoGame.CPlayerMgr.GetMaster():PlayerUseSkillByIndex(3, nil)");  // a reload of 0.8 seconds
  // Makes sure that the action already holds the hero when the finger goes up. Lifted earlier, it
  // would test only the plain stop.
  StepUntil([&] { return !hero.IsCanDoAction(); });
  Touch(TouchPhase::Ended, {260, 200});
  world.Step(60);
  const Engine::Vector2 end = hero.GetPos().ToVector2();
  // Two positions ten frames apart are compared, and not the one at the lift, so the hero may take
  // a moment to stop.
  world.Step(10);
  EXPECT_EQ(hero.GetPos().ToVector2(), end);
}

TEST_F(FightOnScreen, ADefeatLeadsOutThroughItsScreen) {
  StartByHand();
  Run("for _, hero in pairs(MavoGame.CPlayerMgr.GetAllPlayers()) do hero:KillSelf() end");
  StepUntil([] { return LayoutMgr::Find(eLM_PanelResultFail)->IsShow(); });
  // The result is still held back here: the script hears of it only when the player leaves the
  // screen by its button.
  EXPECT_THAT(Printed(), IsEmpty());
  world.Step();
  const Engine::Node& button = *LayoutMgr::Find(eLM_PanelResultFail)->m_uiObj->Find("panel/dynamic/BtnQuit");
  // A canvas with a camera places its nodes in the world, so the position has to be turned into
  // pixels for a touch. Without a camera it is used as it is.
  const Engine::Camera* camera = Engine::Canvas::Of(button)->GetCamera();
  const Engine::Vector2 quit(camera ? camera->WorldToScreen(button.Position()) : button.Position());
  Touch(TouchPhase::Began, quit);
  Touch(TouchPhase::Ended, quit);
  world.Step(2);
  EXPECT_THAT(Printed(), ElementsAre("false"));
  EXPECT_FALSE(Engine::Scene::Find("panel_init"));
}

TEST_F(FightOnScreen, AfterReloadsEachPanelIsThereOnceAndTheScriptsHearOneResult) {
  Prepare();
  Run("MavoGame.LayoutMgr.Instance:OpenPanel(MavoGame.LogicModuleIndex.eLM_PanelResult)");
  Reload();  // while panels load
  Run("Fight.PlaySolo()");
  StepUntil([] { return CMonsterMgr::GetMonster(1) && CMonsterMgr::GetMonster(1)->GetHPPct() < FixedMath::One; });
  Reload();  // in the middle of the fight
  Prepare();
  // Set after the last reload and after Prepare has cleared the log, so only keys of the fight
  // that follows are counted. A listener left from an earlier session would bring the key twice.
  Run("MsgManager.SetMsgToLuaCbk(function(key) if key:find('action_rpg') then print(key) end end)");
  PlayTheExample();
  EXPECT_THAT(Printed(), testing::Contains("user:action_rpg_succeed").Times(1));

  std::map<std::string, int> panels;
  for (Engine::Node* root : Engine::Scene::Roots()) {
    for (const UIBase* screen : root->GetAllBelow<UIBase>(true)) ++panels[screen->GetNode().Name()];
  }
  // Each also passes for an empty map, so this asks first that enough different panels were found.
  EXPECT_GE(panels.size(), 6u);
  EXPECT_THAT(panels, testing::Each(testing::Pair(testing::_, 1)));
}

class RecordedRoomOnScreen : public FightOnScreen, public testing::WithParamInterface<bool> {};

// Replays the same recorded frames once without panels and once with them. Both runs must end in
// the one known hash, so nothing that the panels do may reach the state of the fight.
TEST_P(RecordedRoomOnScreen, HasItsKnownHash) {
  const bool showsPanels = GetParam();
  Prepare();
  const RecordedRoom room;
  uint64_t hash = 0;
  // The hash is overwritten after each logic frame, so the last one remains. Without panels
  // everything is closed again each frame. With them frame 1 opens each index up to eLM_PanelMask,
  // and frames 50, 100, 150 and so on click the auto button if the controls are shown.
  const auto listener = Server().OnFrameDone.Add([&](int32_t frame) {
    hash = Server().StateHash();
    LayoutMgr& layout = LayoutMgr::Required();
    if (!showsPanels) return layout.CloseAllWidget(eLM_None);
    for (int32_t panel = 0; frame == 1 && panel <= eLM_PanelMask; ++panel) layout.OpenPanel(LogicModuleIndex(panel));
    if (frame % 50 == 0 && ShowsControls()) BattleControlModule::RegisteredScreen()->OnClickBtnAuto();
  });
  Run("MavoGame.CMasterData.Instance:SetPropNum(MavoGame.CreatureProp.CREATURE_PROPID_ACTORID, 1)");
  Server().Start(room.record);
  // The frames are handed over only when the stage is loaded. The next wait then ends when the
  // executor has none left to run.
  StepUntil([] { return Server().Stage()->IsLoaded(); });
  Server().SetReplayFrames(room.frames);
  Server().SetReplayLockedFrame(room.lastFrame);
  StepUntil([] { return !Server().Stage()->Executor().HasFrameToRun(); });
  // The listener refers to local variables of this test, while the world lives on until after
  // TearDown.
  Server().OnFrameDone.Remove(listener);
  EXPECT_EQ(hash, RecordedRoom::kHash);
  EXPECT_GT(CViewObjectMgr::Required().GetList().size(), 2u);
}

INSTANTIATE_TEST_SUITE_P(Panels, RecordedRoomOnScreen, testing::Bool(),
                         [](const auto& info) { return info.param ? "All" : "None"; });

}  // namespace
}  // namespace MavoGame
