/*
 * Drives the game's panels the way a player does: a test opens a panel through the fixture, taps
 * its buttons or calls its methods, steps the simulated world and reads back nodes, texts, logged
 * errors or recorded statistics. Loads, fades and tweens need steps to run, so an expectation
 * stands after the steps its effect takes, or StepUntil waits for it. Panels and tests meet in
 * singletons such as GameServerManager, CMasterData and CameraMgr, so a value that a panel reads
 * there must be written before the panel is opened or tapped.
 */
#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/account/LoginModel.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/device/InputControl.h"
#include "engine/device/Screen.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/sim/creatures/CMasterData.h"
#include "fightgame/view/PanelWorld.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/screens/EntryScreens.h"
#include "fightgame/view/screens/LoadingScreens.h"
#include "fightgame/view/screens/PlainModules.h"
#include "fightgame/view/widgets/UIItem.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/bridge/FGLua.h"
#include "server/FrameServer.h"
#include "ui/widgets/pointer/EventAreas.h"

namespace MavoGame {
namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;
using FightScreensShown = PanelTest;

// Asks the singleton anew at each call, so it can serve both as a check after a tap and as a
// condition inside StepUntil.
bool IsStageRunning() {
  return GameServerManager::Instance()->IsRunning();
}

// A part missing from a template would show up as a logged error, so opening each panel and
// finding the error list empty at the end is the real check.
TEST_F(FightScreensShown, EverySampleTemplateHasAllItsParts) {
  for (const auto panel :
       {eLM_PanelMain, eLM_PanelFight, eLM_PanelLoading, eLM_PanelResult, eLM_PanelRoom, eLM_PanelHeroSelect,
        eLM_PanelResultFail, eLM_PanelABTest, eLM_PanelGetHero, eLM_PanelGetReward, eLM_PanelMask}) {
    // These two hang directly under the UI root instead of the panel root that holds the others.
    const bool isOverAll = panel == eLM_PanelABTest || panel == eLM_PanelMask;
    EXPECT_EQ(Open(panel).GetNode().Parent(), isOverAll ? GUIMgr::ms_UIRoot : GUIMgr::m_PanelRoot);
  }
  UIPanelResInit::OfClient()->Init();
  // The steps give late work of the opened panels time to log its errors before the list is read.
  world.Step(50);
  EXPECT_THAT(Errors(), IsEmpty());
}

// The expected texts fit a glide that closes three eighths of the remaining gap in each step of
// 0.125 s: 0.375, then 0.609, then 0.756, cut down to whole percents. A change of the glide's
// speed or of the rounding changes all three.
TEST_F(FightScreensShown, TheLoadingBarGlidesAndNeverGoesBack) {
  UIPanelLoading& bar = Open<UIPanelLoading>(eLM_PanelLoading);
  FightScreens::Current().SetSilderProcess(1);
  for (const char* text : {"预加载数据:37%", "预加载数据:60%", "预加载数据:75%"}) {
    world.Step(1, 0.125);
    EXPECT_EQ(bar.processText->GetText(), text);
  }
  // A target below the shown value must not pull the bar back, so after one more step it still
  // stands above 0.75.
  bar.SetProSlider(0.1f);
  world.Step();
  EXPECT_GT(bar.m_sldprocess1->Value(), 0.75f);
  // A target beyond the full bar ends at 100%, not at 120%.
  bar.SetProSlider(1.2f);
  world.Step(20, 0.125);
  EXPECT_EQ(bar.processText->GetText(), "预加载数据:100%");
  Layout().ClosePanel(eLM_PanelLoading);
  // One sum checks three resets: with no negative value among them it is zero just when the
  // slider, the current and the target progress are all zero. Otherwise the next loading would
  // start from an old value.
  EXPECT_EQ(bar.m_sldprocess1->Value() + bar.CurProcess + bar.TargetProcess, 0);
}

TEST_F(FightScreensShown, TheLoadingPanelReportsInEveryFourthUpdateUntilControlBegins) {
  UIPanelLoading& bar = Open<UIPanelLoading>(eLM_PanelLoading);
  StartStage();
  // Counts the updates that report progress. The target is set to 0 before each update, so a 1
  // found afterwards was written by that very update and not left over from an earlier one.
  const auto reports = [&](GameServerState state) {
    GameServerManager::Instance()->SetGameInitState(static_cast<uint16_t>(state));
    int count = 0;
    for (int update = 0; update < 12; ++update) {
      bar.TargetProcess = 0;
      Layout().Update(0, 0);
      count += bar.TargetProcess == 1;
    }
    return count;
  };
  // Twelve updates with a report in every fourth make 3. From ControlStart on the panel stays
  // silent.
  EXPECT_EQ(reports(GameServerState::RoundBegin), 3);
  EXPECT_EQ(reports(GameServerState::ControlStart), 0);
}

TEST_F(FightScreensShown, TheLoadingScreenShowsItsMapsPicturesAndGivesThemBack) {
  UIPanelResInit& screen = *UIPanelResInit::OfClient();
  FG_EventSystemMgr::Instance()->Reset();  // as a reload does
  screen.SetMapId(1);
  screen.ShowPanel(true);
  // The background stays hidden until its picture has loaded, so an empty image is never seen
  // right after the show.
  EXPECT_FALSE(screen.BG1->GetNode().IsActive());
  StepUntil([&] { return screen.BG1->GetNode().IsActive() && screen.BG2->GetNode().IsActive(); });
  // The two names are joined, so "leftright" also proves which picture went to which side.
  EXPECT_EQ(screen.BG1->GetSprite()->Name() + screen.BG2->GetSprite()->Name(), "leftright");
  screen.ShowPanel(false);
  // The event must still reach the screen although the event system was reset above. Hiding the
  // panel comes first, and the sprites are expected to be gone once the event has been sent.
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::ExitFightGame, {});
  EXPECT_FALSE(screen.BG1->GetSprite() || screen.BG2->GetSprite());

  // Shortens the shared map row to one picture. The next show then fills BG1 alone, with the
  // sprite named in SetNewBgParam, and BG2 has to stay hidden although it was visible in the show
  // before.
  CsvMapCfg::m_dicMapInfo.At(1)->LoadingBG.resize(1);
  screen.SetNewBgParam(2, "icon_heroes", "knight", "knight");
  screen.ShowPanel(true);
  StepUntil([&] { return screen.BG1->GetNode().IsActive(); });
  EXPECT_EQ(screen.BG1->GetSprite()->Name(), "knight");
  EXPECT_FALSE(screen.BG2->GetNode().IsActive());
}

TEST_F(FightScreensShown, TheEntryMenuKeepsAnActorIdAndOpensTheOtherPanels) {
  CMasterData& player = CMasterData::Required();
  UIPanelMain& menu = Open<UIPanelMain>(eLM_PanelMain);
  EXPECT_EQ(player.GetPropNum(CREATURE_PROPID_ACTORID), 9999999);
  Tap(menu.btnOpenRoom);
  // The panel isn't expected at once after the tap, hence the wait instead of a direct check.
  StepUntil([] { return IsShown(eLM_PanelRoom); });
  Tap(Open<UIPanelRoom>(eLM_PanelRoom).BtnClose);
  Tap(menu.btnSelectHero);
  StepUntil([] { return IsShown(eLM_PanelHeroSelect); });

  // The id is set before the menu is opened again, so a menu that replaced an existing id would be
  // caught by the check after the start.
  player.SetPropNum(CREATURE_PROPID_ACTORID, 7);
  Layout().Register(std::make_shared<MainModule>());
  Tap(Open<UIPanelMain>(eLM_PanelMain).btnGameStart);
  EXPECT_EQ(player.GetPropNum(CREATURE_PROPID_ACTORID), 7);
  EXPECT_TRUE(IsStageRunning());
}

TEST_F(FightScreensShown, ARoomNumberMustBeAboveZero) {
  UIPanelRoom& room = Open<UIPanelRoom>(eLM_PanelRoom);
  // The first four inputs are refused: empty text and letters count as no number, and a negative
  // number is turned down with the same message as zero. Only 42 passes, which leaves exactly four
  // errors.
  for (const char* number : {"", "abc", "0", "-3", "42"}) {
    room.SetInputString(number);
    Tap(room.BtnEnterRoom);
  }
  EXPECT_EQ(Errors(), Texts(4, "房间Id不能为0"));
}

TEST_F(FightScreensShown, TheRoomPanelOpensJoinsAndStartsARoomWithoutDeveloperPowers) {
  // The server waits for a single player, so the room can start with this client alone, and its
  // short frames keep the waiting below brief.
  const FrameServer frames({.players = 1, .frameMs = 2});
  CMasterData::Required().SetPropNum(CREATURE_PROPID_ACTORID, 7);
  BattleNetRunTime& connection = BattleNetRunTime::Required();
  connection.Conn("localhost", frames.Port(), nullptr);
  // Creating a room needs the connection, so the panel is used only after it stands.
  StepUntil([&] { return connection.IsConnected(); });
  UIPanelRoom& room = Open<UIPanelRoom>(eLM_PanelRoom);
  Tap(room.BtnCreateRoom);
  // The number of the new room arrives later and is written into the input field, from which the
  // enter button takes it. Tapping earlier would send an empty number.
  StepUntil([&] { return !room.GetInputString().empty(); });
  Tap(room.BtnEnterRoom);
  Tap(room.BtnEnterGame);
  EXPECT_FALSE(room.IsShow());
  // The running check stands first because && then asks for the context only while a stage runs.
  StepUntil([] { return IsStageRunning() && GameServerManager::Instance()->Context()->isBeignControl; });
  EXPECT_EQ(CPlayerMgr::GetMaster()->GetDBID(), 7);

  // In a stage played through the server the developer panel stays hidden. The script therefore
  // calls the button's handler directly, to show that the handler refuses too: the level stays 1,
  // whereas the same button raises it to 2 in a solo stage.
  EXPECT_FALSE(Open<UIPanelFight>(eLM_PanelFight).m_gmPanel->IsActive());
  world.Run("layout:GetLogicModule(Panel.eLM_PanelFight):OnClickLevelBtn(nil)");
  EXPECT_EQ(CPlayerMgr::GetMaster()->GetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL), 1);
}

TEST_F(FightScreensShown, TheHeroListFoldsOnceAndEachShowSelectsTheFirstHero) {
  UIPanelHeroSelect& screen = Open<UIPanelHeroSelect>(eLM_PanelHeroSelect);
  ASSERT_EQ(screen.heroIconList.size(), 2u);  // row 5 lies behind a gap
  // Packs the chosen index and both selection marks into one text, so each check also proves that
  // the other icon lost its mark. List position 1 gives "2 False True".
  const auto selection = [&] {
    return Engine::Format("{0} {1} {2}", client->SelectCharacterIndex, screen.heroIconList[0]->iconSelect->IsActive(),
                          screen.heroIconList[1]->iconSelect->IsActive());
  };
  Tap(screen.heroIconList[1]->btnClick);
  EXPECT_EQ(selection(), "2 False True");
  // Opening the panel again must drop the choice of the second hero.
  Layout().OpenPanel(eLM_PanelHeroSelect);
  EXPECT_EQ(selection(), "1 True False");
  // An index without a hero is reported in the log.
  screen.OnSelectHero(9);
  EXPECT_THAT(Errors(), ElementsAre("HeroSelect 选中的icon对应的数据没有:9"));

  // The second tap comes while the list is still folding and must be ignored. If it counted, the
  // list would unfold again and its height would not end at 0.
  Tap(screen.BtnOpenHeroList);
  Tap(screen.BtnOpenHeroList);
  world.Step(30);
  EXPECT_EQ(screen.ScrollView->Rect()->Size(), Engine::Vector2(140, 0));
  // The arrow is turned over by a negative y scale while the list is folded.
  EXPECT_EQ(screen.ShowHeroIcon->LocalScale().y, -1);
  Tap(screen.BtnOpenHeroList);
  world.Step(30);
  EXPECT_EQ(screen.ScrollView->Rect()->Size(), Engine::Vector2(140, 600));
  Tap(screen.BtnClose);
  // Closing clears the selection, with -1 for none.
  EXPECT_EQ(screen.curSelectId, -1);
}

TEST_F(FightScreensShown, ADragTurnsThePortraitAndTheTalentButtonBringsItNear) {
  UIPanelHeroSelect& screen = Open<UIPanelHeroSelect>(eLM_PanelHeroSelect);
  Engine::Node* photo = Engine::Scene::Find("photo_100001");
  // Camera and model of the portrait arrive separately, and the drag and talent checks below need
  // both.
  StepUntil([&] { return photo->GetBelow<Engine::Camera>() && photo->Find("c_knight(Clone)"); });
  const Engine::Node& area = screen.DragEventListener->GetNode();
  const Engine::Vector2 aside{200, 0};
  world.Step();
  // The finger is lifted where the last move left it, so the release adds no turn of its own.
  TouchNode(world, Engine::TouchPhase::Began, area);
  TouchNode(world, Engine::TouchPhase::Moved, area, aside);
  TouchNode(world, Engine::TouchPhase::Ended, area, aside);
  // The turn depends on the share of the screen width that was crossed, so the local offset is
  // first converted to world units, which count as pixels here. A full width is 360 degrees
  // against the drag: from 180, a quarter of the screen to the right would give 90.
  const float screens = (area.ToWorld(aside) - area.ToWorld({})).x / static_cast<float>(Engine::Screen::current.width);
  EXPECT_NEAR(photo->Find("c_knight(Clone)")->Euler().y, 180 - 360 * screens, 0.1f);

  Tap(screen.BtnTalent);
  // Ten steps of 0.1 s let the camera finish its move, since the position is compared exactly.
  world.Step(10, 0.1);
  EXPECT_EQ(photo->GetBelow<Engine::Camera>()->GetNode().LocalPosition(), Engine::Vector3(0, 1.7f, -3.2f));
}

TEST_F(FightScreensShown, TheDeveloperKeysWorkWhileTheHeroSelectionIsShown) {
  const auto press = [&](char key) {
    // The key is held for one step and released in the next, so that each press is seen as a new
    // one. The comma keeps both actions inside the loop.
    for (const bool isHeld : {true, false}) Engine::InputControl::SetKey(Engine::Key(key), isHeld), world.Step();
  };
  UIPanelHeroSelect& screen = Open<UIPanelHeroSelect>(eLM_PanelHeroSelect);
  // The icon must have its sprite before that sprite is copied to the template, or the check after
  // 'h' would pass with nothing to remove.
  StepUntil([&] { return screen.heroIconList[0]->heroIcon->GetSprite(); });
  auto* pattern = screen.HeroIconTemplate->Get<Engine::Image>();
  pattern->SetSprite(screen.heroIconList[0]->heroIcon->GetSprite());
  press('h');
  EXPECT_FALSE(pattern->GetSprite());
  press('j');
  // The unloading behind 'j' must spare a sprite that a visible icon still uses.
  EXPECT_TRUE(screen.heroIconList[0]->heroIcon->GetSprite());
  Layout().ClosePanel(eLM_PanelHeroSelect);
  // With the panel closed the key does nothing, so the log holds just the two entries of the
  // earlier presses.
  press('h');
  EXPECT_THAT(Errors(), ElementsAre("去除引用", "UnloadUnusedAssets"));
}

TEST_F(FightScreensShown, TheDeveloperButtonsChangeASoloStage) {
  // Without a running stage the developer panel is hidden, so the screen is opened again after
  // StartStage.
  EXPECT_FALSE(Open<UIPanelFight>(eLM_PanelFight).m_gmPanel->IsActive());
  StartStage();
  UIPanelFight& screen = Open<UIPanelFight>(eLM_PanelFight);
  // Changes the panel's place among its siblings and switches the mask off, so that the taps below
  // reach the buttons.
  screen.GetNode().SetSiblingIndex(-1);
  GUIMgr::ms_UIRoot->Find("VideoMask")->SetActive(false);
  Tap(screen.m_btnLevel);
  // The level and its label are checked separately, because the label is a text that has to be
  // refreshed after the change.
  EXPECT_EQ(CPlayerMgr::GetMaster()->GetPropNum(CREATURE_PROPID_HEROCOMBAT_LEVEL), 2);
  EXPECT_EQ(UIItem::GetText(&screen.m_btnLevel->GetNode(), "Text"), "等级(2)");
  Tap(screen.m_btnCd);
  EXPECT_TRUE(client->m_cd);
  EXPECT_EQ(UIItem::GetText(&screen.m_btnCd->GetNode(), "Text"), "冷却(X)");
  Tap(screen.m_btnCall);
  EXPECT_TRUE(IsStageRunning());
}

TEST_F(FightScreensShown, TheVictoryTakesTwoTapsAndIsClosedAtEachShow) {
  // The second fight shows the same panel again and would fail if the opened box or the reward of
  // the first were still in place.
  for (int fight = 0; fight < 2; ++fight) {
    StartStage();
    world.Step(60);  // the black mask fades
    Layout().CloseAllWidget(eLM_None);
    UIPanelResult& screen = Open<UIPanelResult>(eLM_PanelResult);
    // Forgets what the fight's start recorded, so the pattern below matches only events of this
    // result screen.
    statistics.all.clear();
    for (int tap = 0; tap < 2; ++tap) Tap(screen.OpenBox);  // the second doesn't skip the reward
    EXPECT_TRUE(screen.BlurMask->IsActive() && screen.BoxRoot->Find("ItemRoot")->IsActive() && IsStageRunning());
    world.Step(50);
    // Leaving is the tap on the mask, not on the box, and it ends the stage as well as the panel.
    TapNode(world, *screen.Mask);
    EXPECT_FALSE(screen.IsShow() || IsStageRunning());
    // The pattern fixes the order too: the box is recorded before the battle is left.
    EXPECT_THAT(statistics.all, testing::ContainsRegex("RPG_OPEN_TREASURE_BOX.*RPG_QUIT_BATTLE"));
  }
}

TEST_F(FightScreensShown, TheDefeatLeadsToTheLoadingScreenAndStartsNothing) {
  StartStage();
  world.Step(60);
  Layout().CloseAllWidget(eLM_None);
  Tap(Open<UIPanelResultFail>(eLM_PanelResultFail).BtnQuit);
  // The way out takes some steps. After them the loading screen must be up with neither the defeat
  // panel nor a stage left behind it.
  world.Step(20);
  EXPECT_TRUE(UIPanelResInit::OfClient()->IsShow());
  EXPECT_FALSE(IsShown(eLM_PanelResultFail) || IsStageRunning());
}

TEST_F(FightScreensShown, RewardsRiseOneAfterAnotherAndTheirNodesAreReused) {
  UIPanelGetReward& screen = Open<UIPanelGetReward>(eLM_PanelGetReward);
  // Closing puts the nodes into the pool by reward kind, which makes the money node reachable. No
  // tween may still act on a pooled node, or it would disturb the next use.
  Layout().ClosePanel(eLM_PanelGetReward);
  const Engine::Ref<Engine::Node> money = screen.unusedGOs.At(1).at(0);
  EXPECT_THAT(Engine::Tweens::Of(money), IsEmpty());
  Layout().OpenPanel(eLM_PanelGetReward);
  const auto* group = money->Get<Engine::CanvasGroup>();
  // Adding y and alpha tests both at once: a start at -300 with alpha 0 gives -300, and a risen
  // node at -200 with alpha 1 gives -199.
  EXPECT_EQ(money->LocalPosition().y + group->Alpha(), -300);
  world.Step(25);
  EXPECT_EQ(money->LocalPosition().y + group->Alpha(), -199);
  // The second reward waits its turn: it has no node after 25 steps and has one after 38, while
  // the first is fading out.
  EXPECT_THAT(screen.usingGOs[2], IsEmpty());
  world.Step(13);
  EXPECT_NEAR(group->Alpha(), 0.5f, 0.15f);
  EXPECT_EQ(screen.usingGOs[2].size(), 1u);
  world.Step(12);
  EXPECT_FALSE(money->IsActive());

  // An unknown kind is reported and skipped without stopping the rest of the list: Money, which
  // follows it, appears on the very node used before.
  screen.ShowRewardList({static_cast<SLGRewardType>(9), SLGRewardType::Money});
  EXPECT_TRUE(money->IsActive());
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("kind 9")));
  EXPECT_EQ(screen.dynamicRoot->ChildCount(), 4);
}

TEST_F(FightScreensShown, TheNewHeroIsRevealedAtTheFirstShowAndATapLeaves) {
  LoginModel::IsFinishedLogin = true;
  // The pointer is kept because the panel switches this camera off while it is shown and must
  // switch it on again when it leaves.
  const Engine::Camera* camera = CameraMgr::CreateInstance(true)->m_cam = world.Make("camera")->Add<Engine::Camera>();
  UIPanelGetHero& screen = Open<UIPanelGetHero>(eLM_PanelGetHero);
  EXPECT_EQ(UIItem::GetText(screen.tipsRoot, ""), "Tap the screen to continue");
  // A tap before the reveal has no effect. If it closed the panel, the camera would be on again
  // and the statistics would not be empty.
  Tap(screen.clickBtn);
  for (int step = 0; step < 44; ++step) world.StepFixed();
  EXPECT_FALSE(screen.tipsRoot->IsActive() || camera->IsEnabled());
  EXPECT_EQ(statistics.all, "");
  // Four more make 48 fixed steps, by which the hint and the effect are visible and a tap is
  // accepted.
  for (int step = 0; step < 4; ++step) world.StepFixed();
  EXPECT_TRUE(screen.tipsRoot->IsActive() && screen.effctRoot->IsActive());
  Tap(screen.clickBtn);
  world.Step(55);
  EXPECT_THAT(statistics.all, HasSubstr("NEW_HERO_SHOW"));
  EXPECT_FALSE(screen.IsShow());
  EXPECT_TRUE(camera->IsEnabled());

  Layout().OpenPanel(eLM_PanelGetHero);
  // With the timed events cleared the button can only be ready if this second show doesn't wait
  // for the reveal again.
  CFrameTimeMgr::Required().ClearAllEvents();
  world.Step();
  EXPECT_TRUE(screen.clickBtn->isInteractable);
  // A reload while the panel is open must give the camera back just as a tap does.
  Layout().OnReload();
  EXPECT_TRUE(camera->IsEnabled());
}

TEST_F(FightScreensShown, TheTestRoutePickerJumpsToANodeOfTheChosenGroup) {
  GameArchiveMgr::VersionNodes.Set(1, {3, 5});
  UIPanelABTest& screen = Open<UIPanelABTest>(eLM_PanelABTest);
  // Tapping one group after the other shows that the choice moves: B ends up larger than A by 0.5,
  // and the list holds only nodes 3 and 5 of group 1.
  Tap(screen.ABtn);
  Tap(screen.BBtn);
  EXPECT_EQ(client->test_ABTest, 1);
  EXPECT_EQ(screen.BBtn->GetNode().LocalScale().x - screen.ABtn->GetNode().LocalScale().x, 0.5f);
  ASSERT_EQ(screen.grip->GetNode().ChildCount(), 2);
  // The skip button is no entry of the node list, so the handler has to refuse it and name it in
  // the error.
  screen.OnNodeClick(*screen.BtnSkip);
  EXPECT_THAT(Errors(), ElementsAre(HasSubstr("BtnSkip")));
  // Each entry's node carries its number as name, and that number becomes the target.
  TapNode(world, *screen.grip->GetNode().Find("5"));
  EXPECT_EQ(GameArchiveMgr::Required().TargetLoadGameArchiveNode(), GameArchiveNode::Stage3_Timeline4);
  EXPECT_FALSE(screen.IsShow());
}

TEST_F(FightScreensShown, SkipLeavesCutsceneAndStageForTheCitysGuide) {
  StartStage();
  TimelineManager::Required().PlayTimeLine(1, nullptr);
  UIPanelABTest& screen = Open<UIPanelABTest>(eLM_PanelABTest);
  // Collects the message keys in a global, which a later script run can read. It has to be
  // installed before the tap that sends them.
  world.Run(R"(heard = "" MsgManager.SetMsgToLuaCbk(function(key) heard = heard .. key end))");
  Tap(screen.BtnSkip);
  EXPECT_FALSE(TimelineManager::Required().IsPlaying() || IsStageRunning());
  // The city is opened before its guide is started, and the pattern fails if the two come the
  // other way round.
  EXPECT_THAT(world.Run("return heard"), testing::ContainsRegex("action_open_maincity.*action_guidetolua"));
}

}  // namespace
}  // namespace MavoGame
