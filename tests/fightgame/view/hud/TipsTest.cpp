/*
 * These tests cover the tips screen: awards, the flash on a hit, the two warnings, and the boss's
 * health and cast bars. Most go in through scripts, either by calls on the `tips` module or by
 * events on the bus, and then read the screen's nodes after a counted number of steps. Step counts
 * next to each other often mark the last frame before a change and the first one after it. Tests
 * with real monsters start a stage first, and one test runs the screens on bare nodes without the
 * fixture.
 */
#include "HudTest.h"
#include "core/account/LoginModel.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"
#include "fightgame/client/ClientNeighbours.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/view/hud/heads/FightGameConfig.h"
#include "framework/runtime/bridge/FGLua.h"

namespace MavoGame {
namespace {

using Engine::Vector2;

class FightTips : public HudTest {
 protected:
  // Stands in for the statistics service and appends each log text, so an event that is sent twice
  // shows up as a doubled string.
  struct Statistics : ClientNeighbours {
    void TrackAdjustCustomEvent(const Engine::Table& parameters) override { text += parameters.Get("GuideLog").Text(); }
    std::string text;
  };

  static Vector2 PlaceOf(const Engine::Node* node) { return node->Rect()->AnchoredPosition(); }
  // The bar's length is its right anchor: 1 is full, 0.5 is half.
  static float DelayedBossBar() { return Tips().Fill_HP2->Rect()->AnchorMax().x; }
  // The check is replaced in the script by one that agrees to any monster, so no real boss is
  // needed for the bar to open.
  void CreateBoss() {
    world.Run("tips.CheckShowBossHP = function() return true end bus:DispatchEvent(Event.CreateBoss, 3.9)");
  }
  // The start of the fight shows the controls.
  static bool HasFightStarted() { return Controls().IsShow(); }
};

// Both awards use the first slot, so the second must wait. A count gets a plus sign, while a text
// such as Key is shown as it is.
TEST_F(FightTips, AwardsWaitForTheFreeSlot) {
  const ItemTip& tip = *Tips().itemList.at(0);
  world.Run("tips:ShowGetAward('icon_gem', 3) tips:ShowGetAward('icon_coin', 'Key')");
  world.Step(4, 0.25);
  EXPECT_EQ(tip.UGUIText->GetText(), "+3");
  EXPECT_EQ(PlaceOf(tip.itemTrans), Vector2(0, 110));
  EXPECT_EQ(tip.canvasGroup->Alpha(), 1);
  // 4 + 3 steps of 0.25 make 1.75 seconds, when the first award is gone. The slot stays empty for
  // the rest of that step, and the next award takes it in the following one.
  world.Step(3, 0.25);
  EXPECT_FALSE(tip.itemTrans->IsActive());
  world.Step();
  EXPECT_TRUE(tip.itemTrans->IsActive());
  EXPECT_EQ(tip.UGUIText->GetText(), "Key");
  // A negative time can't come from play, so the script sets it to reach the error message.
  world.Run("tips.m_ui.itemList[0].curTime = -2");
  world.Step();
  EXPECT_THAT(Errors(), testing::Contains("ItemTip时间错误:-2"));
}

TEST_F(FightTips, TheFlashPulsesAndANewHitRestartsIt) {
  const Engine::Image& flash = *Tips().m_OnHitWarning;
  world.Run("tips:ShowWarning(true)");
  // 9 * 0.07 is 0.63 seconds, a point where the pulse has faded to nothing. The second hit must
  // bring it back to full at once, without waiting for a step.
  world.Step(9, 0.07);
  EXPECT_NEAR(flash.GetColour().a, 0, 0.01);
  world.Run("tips:ShowWarning(true)");
  EXPECT_EQ(flash.GetColour().a, 1);
  // The whole duration counts again from the second hit: the flash is still there after 94 steps
  // and gone after 95.
  world.Step(94);
  EXPECT_TRUE(flash.GetNode().IsActive());
  world.Step();
  EXPECT_FALSE(flash.GetNode().IsActive());
}

TEST_F(FightTips, ATapOnTheEnemyWarningStartsTheFightOnceItHasSlidIn) {
  Plugged<Statistics> statistics;
  FGLua::MapId = 5;
  // The controls are hidden first because their return is the sign that the fight has started.
  world.Run("controls:SetVisible(false) tips:ShowEnemyWarning(true)");
  // This tap comes before the banner has slid in and must have no effect, as the check after 70
  // more steps shows.
  Tap(*Tips().m_EnemyWarning);
  world.Step(70);
  EXPECT_FALSE(HasFightStarted());
  EXPECT_EQ(PlaceOf(Tips().m_Enemy_TopTips), Vector2(0, -300));
  EXPECT_EQ(Tips().m_Ememy_Mask->GetColour(), Engine::Colour(0, 0, 0, 0.4f));
  Tap(*Tips().m_EnemyWarning);
  // The second tap falls into the sliding out. The single entry in the statistics below proves
  // that it doesn't start the fight again.
  Tap(*Tips().m_EnemyWarning);
  EXPECT_FALSE(HasFightStarted());
  world.Step(30);
  EXPECT_TRUE(HasFightStarted());
  EXPECT_FALSE(Tips().EnemyWarning()->IsActive());
  EXPECT_EQ(PlaceOf(Tips().m_Enemy_BottomTips), Vector2(0, -500));
  EXPECT_EQ(statistics.text, "[NewHandTrack][RPG2_ENTER_BATTLE]");
}

TEST_F(FightTips, TheBannerGetsItsLabelsAtTheFirstShowAfterTheLogin) {
  // The mark shows whether the labels are written. It survives a show before the login and is
  // replaced at the first one after it.
  Tips().m_Enemy_BottomTips->Get<Engine::Text>()->SetText("?");
  world.Run("tips:SetVisible(false) tips:SetVisible(true)");
  EXPECT_EQ(TextOf(*Tips().m_Enemy_BottomTips), "?");
  LoginModel::IsFinishedLogin = true;
  world.Run("tips:SetVisible(false) tips:SetVisible(true)");
  EXPECT_EQ(TextOf(*Tips().m_Enemy_BottomTips), "Tap to fight");
}

TEST_F(FightTips, TheBossWarningHidesTheSkillHeadsUntilItIsTapped) {
  world.Run("controls:SetVisible(false)");
  // The order matters: only the pass with true starts the fight, and the controls aren't hidden
  // again between the two.
  for (const bool stopGame : {false, true}) {
    Tips().ShowBossWarning(stopGame);
    // Without a stopped game the warning ignores taps until ShowBossWarningTapScreen allows them.
    // With a stopped game the first tap counts.
    if (!stopGame) {
      Tap(*Tips()._bossWarning);
      EXPECT_FALSE(Controls().m_SkillRoot->IsActive());
      Tips().ShowBossWarningTapScreen();
    }
    Tap(*Tips()._bossWarning);
    // The skill heads are back right after the tap, while the warning itself still fades: about
    // half after 4 steps, gone after 6 more.
    EXPECT_TRUE(Controls().m_SkillRoot->IsActive());
    world.Step(4);
    EXPECT_NEAR(Tips()._bossWarningCanvasGroup->Alpha(), 0.5, 0.01);
    world.Step(6);
    EXPECT_FALSE(Tips()._bossWarning->IsActive());
    EXPECT_EQ(HasFightStarted(), stopGame);
  }
  // Hiding the warning gives the skill heads back too, but it isn't a tap, so the fight doesn't
  // start even with the game stopped.
  world.Run("controls:SetVisible(false) tips:ShowBossWarning(true) tips:HideBossWarning()");
  EXPECT_TRUE(Controls().m_SkillRoot->IsActive());
  world.Step(20);
  EXPECT_FALSE(HasFightStarted());
}

TEST_F(FightTips, TheDelayedBossBarTrailsByItsFramesAndKeepsItsFirstLength) {
  world.Run("tips:ShowBossHP() bus:DispatchEvent(Event.CreateBoss, 1)");
  EXPECT_FALSE(Tips().isShowBossHP) << "a wolf is no boss";
  for (int boss = 0; boss < 2; ++boss) {
    CreateBoss();
    EXPECT_EQ(PlaceOf(Tips().BossHPRoot), Vector2(0, 50));
    // Half of 12345 is 6172.5, and the text shows it cut down to 6172.
    Tips().maxBossHPNum = 12345;
    Tips().UpdateBossHP(0.5f);
    world.Step(30);
    EXPECT_EQ(Tips().HPText->GetText(), "6172/12345");
    // The delayed bar doesn't glide. It holds its old length for 30 steps and takes the new one in
    // the next.
    EXPECT_EQ(DelayedBossBar(), 1);
    world.Step();
    EXPECT_EQ(DelayedBossBar(), 0.5f);
    EXPECT_EQ(PlaceOf(Tips().BossHPRoot), Vector2(0, -130));

    Tips().ShowBossCastSlider(100);
    Tips().UpdateBossHP(0);
    // At zero health both the boss bar and a running cast are put away, though the cast was given
    // 100.
    world.Step(32);
    EXPECT_FALSE(Tips().BossHPRoot->IsActive() || Tips().CastSliderGo->IsActive());
    // The second pass runs with this value in place and still has to see 30 steps, so a change
    // after the first use has no effect.
    FightGameConfig::instance->HPDelayFrame = 5;
  }
}

TEST_F(FightTips, TheBossBarShowsTheMonsterOfTheEventsAndNoHeroOfItsUid) {
  StartStage();
  world.Run("tips.CheckShowBossHP = function() return true end");
  // The monster gets the uid of the player's own hero, so a lookup by uid that also searched the
  // heroes could find the wrong one.
  CMonster* boss = CMonsterMgr::Create(3, CPlayerMgr::GetMaster()->GetUid());
  CMonsterMgr::Add(boss->GetUid(), *boss);
  boss->SetPublicPropList();
  boss->CreateRenderInterface();
  // Takes a quarter of 3200 away and leaves 2400. The number sent with the event below must not
  // appear in the text.
  boss->HealthIncrement(-boss->GetMaxHP() / 4, boss);
  world.Run("bus:DispatchEvent(Event.BossHPChanged, 987654)");
  world.Step();
  EXPECT_EQ(Tips().BossName->GetText() + " " + Tips().BossLevel->GetText() + " " + Tips().HPText->GetText(),
            "Ogre 3 2400/3200");
}

TEST_F(FightTips, TheCastBarWaitsThroughAPauseAndEndsAtAnInterruption) {
  const auto isCasting = [] { return Tips().CastSliderGo->IsActive(); };
  world.Run("bus:DispatchEvent(Event.BossShowCast, 3)");
  // 6 * 0.25 is 1.5 seconds, half of the cast. The bar is at 0.25 there and not at 0.5, so it
  // doesn't move evenly with time.
  world.Step(6, 0.25);
  EXPECT_FLOAT_EQ(Tips().CastSlider->Value(), 0.25f);
  world.Run("bus:DispatchEvent(Event.PauseGame, true)");
  // The 10 seconds of the pause don't count. 1.5 + 1.25 leaves the cast running at 2.75, and the
  // next step ends it at 3.
  world.Step(40, 0.25);
  world.Run("bus:DispatchEvent(Event.PauseGame, false)");
  world.Step(5, 0.25);
  EXPECT_TRUE(isCasting());
  world.Step(1, 0.25);
  EXPECT_FALSE(isCasting());
  // An interruption closes the bar in the same call, with no step between.
  world.Run("bus:DispatchEvent(Event.BossShowCast, 3.5) bus:DispatchEvent(Event.BossCastInterrupt, nil)");
  EXPECT_FALSE(isCasting());
}

TEST_F(FightTips, AModuleThatHasGoneHearsNothing) {
  // A weak pointer watches the old module without keeping it alive. The script's `tips` has to be
  // cleared as well, since it holds the module too.
  const std::weak_ptr<Widget> module = RotateTipModule::Registered()->weak_from_this();
  world.Run("layout:Register(MavoGame.RotateTipModule()) tips = nil collectgarbage() collectgarbage()");
  world.Step();
  ASSERT_TRUE(module.expired());
  // Handlers left behind by the old module would run on a destroyed object here. The new module
  // must still hear the boss arrive.
  world.Run("bus:DispatchEvent(Event.CreateBoss, 3) bus:DispatchEvent(Event.PauseGame, true)");
  EXPECT_TRUE(RotateTipModule::Registered()->isBossCreate);
}

// A screen on a bare node stands for a template that lacks every part.
TEST(FightHudWithoutParts, EachPartIsReportedAndEveryOperationPassesItOver) {
  GameWorld world;
  auto* controls = world.Make("controls")->Add<UIPanelBattleControl>();
  auto* tips = world.Make("tips")->Add<UIPanelRotateTip>();
  world.SetGlobal("controls", controls);
  world.SetGlobal("tips", tips);
  world.SetGlobal("heads", world.Make("heads")->Add<UIPanelHead>());
  // Runs calls of all three screens on nodes that have no children. The assert at the end wants
  // nil from Create, not a half-built head.
  world.Run(R"(
    for _, screen in ipairs({ controls, tips, heads }) do screen:Init() screen:ShowPanel(true) end
    controls:SetSkillIcon(1, 1, 1) controls:SetCityExploreMode() controls:SetBtnOperationEnable(true)
    controls:SetWeapon("a", 1, 2) controls:SetPocketItem("a", 1, false) controls:OnClickBtnMode() controls:StopShow()
    controls:DoInteractiveSlider(1, 1, Engine.Vector3(), nil, nil) controls:OnMiniMapInfoNew(0, 1, 1, Engine.Vector2())
    tips:ShowGetAward("a", 1) tips:ShowOnHitWarning(true) tips:ShowEnemyWarning(true) tips:ShowBossWarning(true)
    tips:OnClickBossWarning() tips.isBossCreate = true tips:ShowBossHP() tips:ShowBossCastSlider(1)
    assert(heads:Create(1) == nil))");
  // Gives whatever the calls have set going time to run on the bare nodes too.
  world.Step(60);
  const std::vector<std::string> errors = world.log.Texts(Engine::LogType::Error);
  // The node is reported once, however often it is needed afterwards.
  EXPECT_THAT(errors, testing::Contains("UIPanelHead: the template has no node \"panel/HPRoot\"").Times(1));
  EXPECT_THAT(errors, testing::Each(testing::Not(testing::HasSubstr("Explore"))));
  // There is no fixture here, and so no TearDown that would look for exceptions.
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
}

TEST_F(FightTips, TheBossBarStaysWithOneBossAndSaysWhatTheStageSays) {
  StartStage();
  world.Run("tips.CheckShowBossHP = function() return true end");
  CMonster* bosses[2];
  // The loop variable is a reference to the pointer, so the array itself is filled for `hurt` to
  // use.
  for (CMonster*& boss : bosses) {
    boss = CMonsterMgr::Create(3);
    CMonsterMgr::Add(boss->GetUid(), *boss);
    boss->SetPublicPropList();
    boss->SetPropNum(CREATURE_PROPID_HPMAXCUR, 9600);
    boss->SetPropNum(CREATURE_PROPID_HPCUR, 9600);
    boss->CreateRenderInterface();
  }
  // Hurts one boss and returns what the single bar says a step later, whichever boss it belongs
  // to.
  const auto hurt = [&](int index, int32_t damage) {
    bosses[index]->HealthIncrement(-damage, bosses[index]);
    world.Step();
    return Tips().HPText->GetText();
  };
  EXPECT_EQ(hurt(0, 532), "9068/9600");
  // The second boss now has 9500, but the bar belongs to the first and keeps its 9600 - 532 =
  // 9068.
  EXPECT_EQ(hurt(1, 100), "9068/9600");
}

}  // namespace
}  // namespace MavoGame
