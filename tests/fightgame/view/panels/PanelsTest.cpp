/*
 * Drives the game's panels through loading, showing, hiding, reloading and fight events, and
 * checks the outcome by visibility, logged errors, reported statistics and a trace of notes.
 * Several cases put a small noting module into the shared layout, ask for a show or a hide, and
 * step the world until the load is done. A panel arrives only while the world steps, so a request
 * made before the steps meets a panel still loading, and one made after them meets a finished one.
 * TakeTrace empties the trace, so each expectation lists just the notes since the last take. The
 * final case builds its own world because it needs another screen size and another tree of roots.
 */
#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/device/ApplicationControl.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/view/PanelWorld.h"
#include "fightgame/view/screens/EntryScreens.h"
#include "fightgame/view/screens/LoadingScreens.h"
#include "fightgame/view/screens/PlainModules.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/stage/ScriptingTables.h"
#include "framework/config/stage/TimelineTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {
namespace {

using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

// Notes each show and hide, so a case can count the transitions and not merely see the state they
// end in.
struct NotingScreen final : UIBase {
  void InitData() override { World::Note("shown"); }
  void UnInitData() override { World::Note("hidden"); }
};

struct NotingModule final : Widget {
  using Widget::Widget;
  // The comma runs GetUI first, so the screen has been asked for when "made" is noted, and "made"
  // comes before "shown" in the traces.
  void Init() override { GetUI<NotingScreen>(), World::Note("made"); }
  // Writes the time handed over with one decimal, so the trace tells how much had been gathered
  // and not only that the call came.
  void UpdateUIBySecond(float, float seconds) override { World::Note(Engine::Format("{0:0.0} s", seconds)); }
};

class FightPanels : public PanelTest {
 protected:
  // This template has a root and one empty child. A case below relies on that: the real result
  // module looks for a deeper node and must report that it is not there.
  FightPanels()
      : PanelTest({{"ui/panel_result_fail.assetbundle/panel_result_fail.template",
                    "<Node name='panel_result_fail' size='10 10'><Node name='panel'/></Node>"}}) {}

  // Registers a fresh module at the index, which displaces whichever module held it. The returned
  // pointer lets a case follow the module whatever the layout does with it later.
  static std::shared_ptr<Widget> Enter(LogicModuleIndex index) {
    auto module = std::make_shared<NotingModule>(index);
    Layout().Register(module);
    return module;
  }
  // Counts instances by name under the panel root. A panel created twice gives 2 here, where a
  // check of visibility would notice nothing.
  static int CopiesOf(std::string_view name) {
    const auto& panels = GUIMgr::m_PanelRoot->Children();
    return static_cast<int>(std::ranges::count(panels, name, &Engine::Node::Name));
  }
  // The handlers run inside this call: callers check the effects right afterwards without stepping
  // the world.
  static void Raise(FG_GameEvent event, const Engine::Value& payload) {
    FG_EventSystemMgr::Instance()->DispatchEvent(event, payload);
  }
};

TEST_F(FightPanels, TheLastWishDuringALoadIsApplied) {
  const auto shown = Enter(eLM_PanelRoom), hidden = Enter(eLM_PanelResultFail);  // the second template is active
  // None of these wishes is carried out while the load runs. Only the last one counts when it
  // ends, so the trace has one "shown" and no "hidden". The callback is set after the wishes and
  // still fires, and showing a panel that is already shown adds no note.
  for (const bool toShow : {true, false, true}) shown->SetVisible(toShow);
  shown->m_OnOpenCallBack = [] { World::Note("opened"); };
  StepUntil([&] { return shown->m_bLoaded; });
  shown->SetVisible(true);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("made", "shown", "opened"));
  EXPECT_EQ(CopiesOf("panel_room"), 1);

  // With a hide as the last wish the module is still made, but its screen is never told of a show.
  for (const bool toShow : {true, false}) hidden->SetVisible(toShow);
  StepUntil([&] { return hidden->m_bLoaded; });
  EXPECT_FALSE(hidden->IsShow());
  EXPECT_THAT(world.TakeTrace(), ElementsAre("made"));
}

TEST_F(FightPanels, OnlyAShownModuleGathersItsSecond) {
  const auto module = Enter(eLM_PanelRoom);
  // This 0.9 s passes while the panel is not open. If it were kept, the first step of 0.3 s below
  // would already complete a second. Three steps make 0.9 s and stay silent; the fourth makes 1.2
  // s and is reported with the whole sum, not with 1.
  Layout().Update(0, 0.9f);
  Open(eLM_PanelRoom);
  world.TakeTrace();
  world.Step(3, 0.3);  // the scripts step the manager
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  world.Step(1, 0.3);
  EXPECT_THAT(world.TakeTrace(), ElementsAre(testing::AnyOf("1.2 s", "1.3 s")));  // the frame of the load may count
}

TEST_F(FightPanels, AMissingTemplateOrPartIsReportedAndTheLoadingGoesOn) {
  Layout().OnReload();
  // Without this row the mask panel cannot load. The failure must still count as progress, or the
  // counter would stop at 1/2 and the first loading would never finish.
  ResourceList::Table()->m_mapIDResInfo.Remove(117);
  Texts progress;
  Layout().OnLoadFristUI([&](int32_t done, int32_t all) { progress.push_back(Engine::Format("{0}/{1}", done, all)); });
  StepUntil([&] { return progress.size() == 2; });
  EXPECT_THAT(progress, ElementsAre("1/2", "2/2"));
  EXPECT_FALSE(IsShown(eLM_PanelHead));
  // Opening the panel that failed adds a second error, for a show without a screen. Other errors
  // may stand beside the two, hence the superset.
  Layout().OpenPanel(eLM_PanelMask);
  EXPECT_THAT(Errors(),
              testing::IsSupersetOf({"UI资源加载失败:eLM_PanelMask", "VieweLM_PanelMask SetVisible失败,UI不存在"}));

  // The log is emptied because the next check demands exactly one error. It names the module's
  // screen and the full path of the node that the fixture's small template lacks.
  world.log.Clear();
  Layout().Register(std::make_shared<ResultFailModule>());
  Open(eLM_PanelResultFail);
  EXPECT_THAT(Errors(), ElementsAre("UIPanelResultFail: the template has no node \"panel/dynamic/BtnQuit\""));
}

TEST_F(FightPanels, TheFirstLoadingEndsThoughAPanelIsHiddenOrReplacedMeanwhile) {
  Layout().OnReload();
  int32_t loaded = 0;
  Layout().OnLoadFristUI([&](int32_t done, int32_t) { loaded = done; });
  // Both panels of the first loading are disturbed before they arrive: one is told to close, the
  // other gives its place to a new module. Each must still be counted, or the wait for 2 would not
  // end.
  Layout().ClosePanel(eLM_PanelMask);
  Enter(eLM_PanelHead);
  StepUntil([&] { return loaded == 2; });
  EXPECT_FALSE(IsShown(eLM_PanelMask));
}

TEST_F(FightPanels, AReloadInsideAnUpdateEndsThatPass) {
  struct ReloadingModule final : Widget {
    using Widget::Widget;
    // The reload changes the table of modules while Update is walking through it. Two such modules
    // are registered, so a single "update" proves that the pass stops after the first and does not
    // go on over the changed table.
    void UpdateUI(float, float) override { World::Note("update"), Layout().OnReload(); }
  };
  for (const auto panel : {eLM_PanelMain, eLM_PanelFight}) Layout().Register(std::make_shared<ReloadingModule>(panel));
  Layout().Update(0, 0);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("update"));
  EXPECT_EQ(world.Run("return layout.m_dicGameAllPanel.Count"), "2");
}

TEST_F(FightPanels, AReloadOrANewLoadLeavesOneInstance) {
  const std::shared_ptr<Widget> module = Enter(eLM_PanelRoom);
  module->SetVisible(true);
  // A second holder of the room's resource. It keeps the load alive when the module lets go, and
  // it is the one reference left in the count further down.
  const std::shared_ptr<Resource> resource = ResourceFactory::Required().LoadResource(109, nullptr);
  // Requests overlap here: the first is dropped by the reload, then SetVisible and LoadPrefab both
  // ask again. One "made" and one "shown" prove that neither the dropped load nor the doubled one
  // produces a panel of its own.
  module->OnReload();  // the load goes on for its other user
  module->SetVisible(true);
  module->LoadPrefab();
  StepUntil([&] { return module->IsShow(); });
  EXPECT_THAT(world.TakeTrace(), ElementsAre("made", "shown"));
  // Loading again after success must replace the instance, not add a second beside it.
  module->LoadPrefab();
  StepUntil([&] { return module->IsShow(); });
  EXPECT_EQ(CopiesOf("panel_room"), 1);

  // Displacing the module destroys its instance at once and gives back its reference, although
  // this case still holds the old module.
  Enter(eLM_PanelRoom);
  EXPECT_EQ(CopiesOf("panel_room"), 0);
  EXPECT_EQ(resource->GetRef(), 1);
  // The reload comes while the room is loading. Twenty steps leave time for the load to end, so a
  // late arrival would be found under the root. Afterwards the room is no longer registered and
  // cannot be opened, while the mask module is there again.
  Layout().OpenPanel(eLM_PanelRoom);
  Layout().OnReload();
  world.Step(20);
  EXPECT_EQ(GUIMgr::m_PanelRoot->ChildCount(), 0);
  EXPECT_FALSE(Layout().OpenPanel(eLM_PanelRoom));
  EXPECT_TRUE(Layout().GetLogicModule<MaskModule>(eLM_PanelMask));
}

TEST_F(FightPanels, TheScriptsHearOfTheResultOnceAlsoAfterAReload) {
  // Gathers what follows the prefix in each key and adds nothing for other keys. Since the results
  // are strung together, both their order and any repetition show.
  world.Run(R"(heard = ""
    MsgManager.SetMsgToLuaCbk(function(key) heard = heard .. (key:match('^user:action_rpg_(.*)') or "") end))");
  Open(eLM_PanelMain);
  UtilFGNotifyLua::FgCheckPointId = 7;
  // A payload of false means a lost fight: the main panel closes and the checkpoint stays at 7.
  Raise(FG_GameEvent::GameOver, false);
  EXPECT_FALSE(IsShown(eLM_PanelMain) || Layout().isWinGame);
  EXPECT_EQ(UtilFGNotifyLua::FgCheckPointId, 7);

  CGlobalCommonMgr::OnReload();
  // Reset drops the handlers, so Init has to subscribe again. It runs twice on purpose: a doubled
  // subscription would give "succeed" twice. The empty payload counts as a win and sets the
  // checkpoint back to 0.
  FG_EventSystemMgr::Instance()->Reset();
  client->Init();
  client->Init();
  Raise(FG_GameEvent::GameOver, {});
  EXPECT_EQ(world.Run("return heard"), "failedsucceed");
  EXPECT_EQ(UtilFGNotifyLua::FgCheckPointId, 0);
}

TEST_F(FightPanels, StageEventsCloseAndFade) {
  const Engine::Node* black = GUIMgr::ms_UIRoot->Find("VideoMask");
  // Each row holds the payload, whether the main panel closes and whether the screen turns black.
  // The number 10 closes the panel but the text "10" does not, and numbers count whether they come
  // as int, double or int64. The fading row has to be last, since nothing in the loop takes the
  // black away again.
  const std::tuple<Engine::Value, bool, bool> cases[] = {{310000, false, false},  {300011.0, false, false},
                                                         {"10", false, false},    {10, true, false},
                                                         {200010.5, true, false}, {int64_t{300010}, true, true}};
  for (const auto& [id, closes, fades] : cases) {
    Open(eLM_PanelMain);
    Raise(FG_GameEvent::EventID, id);
    EXPECT_EQ(IsShown(eLM_PanelMain), !closes) << id.Text();
    EXPECT_EQ(black->IsActive(), fades) << id.Text();
  }
}

TEST_F(FightPanels, CloseAllSparesTheNamedPanelAndTheCitys) {
  auto& resources = ResourceList::Table()->m_mapIDResInfo;
  // Gives row 115 the entry of row 117, so that the city panel has a resource to load.
  resources.Set(115, resources.At(117));
  Enter(eLM_PanelSlg);
  for (const auto panel : {eLM_PanelSlg, eLM_PanelRoom, eLM_PanelMain}) Open(panel);
  world.Run("layout:CloseAllWidget(Panel.eLM_PanelRoom)");
  EXPECT_TRUE(IsShown(eLM_PanelSlg) && IsShown(eLM_PanelRoom));
  EXPECT_FALSE(IsShown(eLM_PanelMain));

  // A panel still on its way must be closed too. If only visible panels were hidden, this one
  // would appear when its load ends.
  const auto loading = Enter(eLM_PanelResultFail);
  loading->SetVisible(true);
  world.Run("layout:CloseAllWidget(Panel.eLM_PanelRoom)");
  StepUntil([&] { return loading->m_bLoaded; });
  EXPECT_FALSE(loading->IsShow());
}

TEST_F(FightPanels, AFightBeginsBehindTheLoadingScreenAndEndsWithTheResult) {
  UIPanelResInit& loading = *UIPanelResInit::OfClient();
  // The loading screen is put up first, so that its being hidden after the start is an effect of
  // the start.
  loading.ShowPanel(true);
  StartStage();
  EXPECT_FALSE(loading.IsShow());
  EXPECT_EQ(loading.m_text->GetText(), "Loading data: 100%");
  EXPECT_TRUE(IsShown(eLM_PanelHead));
  Layout().OnGameFinish();
  StepUntil([] { return IsShown(eLM_PanelResult); });
  EXPECT_FALSE(IsShown(eLM_PanelHead));
}

TEST_F(FightPanels, InAToolSceneTheStartClosesTheLoadingPanelAndReportsNothing) {
  StartStage();
  // While an EditClient exists, the start closes both loading panels, leaves the main panel open
  // and sends no report of a finished loading.
  world.Make("editor")->Add<EditClient>();
  UIPanelResInit& loading = *UIPanelResInit::OfClient();
  for (const auto panel : {eLM_PanelLoading, eLM_PanelMain}) Open(panel);
  loading.ShowPanel(true);
  FGLua::MapId = 6;
  Layout().OnStartGame();
  EXPECT_FALSE(loading.IsShow() || IsShown(eLM_PanelLoading));
  EXPECT_TRUE(IsShown(eLM_PanelMain) && IsShown(eLM_PanelHead));
  EXPECT_THAT(statistics.all, testing::Not(HasSubstr("LOADING_END")));

  // DestroyNow acts at once, so the very next start is an ordinary one and does report. The 35
  // steps of 0.1 s give 3.5 s for the later report, which the pattern requires to follow the
  // first.
  Engine::DestroyNow(EditClient::Instance());
  Layout().OnStartGame();
  Layout().OnMap6FightOver();
  world.Step(35, 0.1);
  EXPECT_THAT(statistics.all, testing::ContainsRegex("RPG3_LOADING_END.*MOTOR_PASSBY"));
}

TEST_F(FightPanels, TheFirstTimelineEndsInAFadeAndTheLastInBlack) {
  const auto rows = FightTable<CsvTimelineCfg>(eAC_CsvTimelineCfg);
  for (const int32_t id : {1002, 1018}) {
    // Both timelines are copies of row 1. Copying is needed because each gets its own Index;
    // sharing the row would change the original.
    const auto row = std::make_shared<TimelineCsvData>(*rows->GetData(1));
    row->Index = id;
    rows->m_dicData.Set(id, row);
  }
  const TimelineManager& timelines = TimelineManager::Required();
  const Engine::Node* black = GUIMgr::ms_UIRoot->Find("VideoMask");

  world.Run("layout:PlayTimeline1()");
  EXPECT_EQ(timelines.GetCurTimelineId(), 1002);
  StepUntil([&] { return !timelines.IsPlaying(); });
  EXPECT_EQ(GameArchiveMgr::Required().CurGameArchiveNode, GameArchiveNode::Stage3_Timeline1);
  EXPECT_TRUE(black->IsActive());
  // After 1.2 s the black has faded away again, unlike after the last timeline.
  world.Step(12, 0.1);
  EXPECT_FALSE(black->IsActive());
  EXPECT_THAT(statistics.all, HasSubstr("VIDEO1_SHOT1_MASK"));

  world.Run("layout:PlayGameEndTimeline()");
  EXPECT_EQ(timelines.GetCurTimelineId(), 1018);
  StepUntil([&] { return !timelines.IsPlaying(); });
  EXPECT_THAT(statistics.all, testing::ContainsRegex("WAREHOUSE_MEETING_TALKING_END.*PLAY_END_3"));
  // The game quits between 9.5 s and 10.5 s after the end was noticed, and the screen stays black
  // until then.
  world.Step(95, 0.1);
  EXPECT_TRUE(black->IsActive());
  EXPECT_FALSE(Engine::ApplicationControl::HasQuit());
  world.Step(10, 0.1);
  EXPECT_TRUE(Engine::ApplicationControl::HasQuit());
}

TEST_F(FightPanels, OnlyAWonMapFourLeadsToTheNewHero) {
  StartStage();
  FGLua::MapId = 4;
  const auto lines = FightTable<CsvChatCfg>(eAC_CsvChatCfg);
  lines->m_dicData.Set(116, lines->GetData(1));
  Layout().OnFightGameEnd();
  EXPECT_TRUE(GameServerManager::Instance()->IsRunning());
  EXPECT_EQ(GameArchiveMgr::Required().CurGameArchiveNode, GameArchiveNode::EnterSLG2);
  // The condition itself clicks the chat on, once per check, until the talk is over and the hero
  // panel opens.
  StepUntil([] {
    ChatMgr::Required().OnClickChatPanel();
    return IsShown(eLM_PanelGetHero);
  });
  EXPECT_THAT(statistics.all, HasSubstr("RPG2_BOSS_TALKING_1"));

  // The same map with a lost fight stops the server, so the map alone does not decide.
  Layout().isWinGame = false;
  Layout().OnFightGameEnd();
  EXPECT_FALSE(GameServerManager::Instance()->IsRunning());
}

TEST_F(FightPanels, ScriptsGetModulesAndScreensAsTheirOwnClass) {
  Open(eLM_PanelRoom);
  // SetRoomId can be called only if the module arrives as its own class. Asking for it under
  // another class gives nil, not a wrongly typed object, hence "42nil".
  EXPECT_EQ(world.Run(R"(local room = layout:GetLogicModule(Panel.eLM_PanelRoom, "MavoGame.RoomModule")
    room:SetRoomId("42")
    return room.m_View:GetInputString() .. tostring(layout:GetLogicModule(Panel.eLM_PanelRoom, "MavoGame.MaskModule")))"),
            "42nil");
  EXPECT_THAT(world.ErrorOf("layout:GetLogicModule(Panel.eLM_PanelRoom):GetUI('Engine.Image')"), HasSubstr("screen"));

  world.Run("own = MavoGame.ResultModule.CreateLogicModule() own:SetVisible(true)");
  StepUntil([] { return CopiesOf("panel_result") == 1; });
  // The script's variable is the sole owner of this module. Lua lets go of it only when it
  // collects, so the collection is forced before the panel is expected to vanish.
  world.Run("own = nil collectgarbage()");
  world.Step(2);
  EXPECT_EQ(CopiesOf("panel_result"), 0);
}

TEST_F(FightPanels, ACaptionKeepsToItsOwnTimerEvent) {
  GUIMgr& roots = GUIMgr::Required();
  CFrameTimeMgr& timer = CFrameTimeMgr::Required();
  auto* line = GUIMgr::ms_UIRoot->Find("CaptionText")->Get<Engine::Text>();
  // The first caption would be due long before the second. Unless the second replaces its timer
  // event, the old event would hide the new text early. The second stays for 63 steps and goes
  // with the 64th.
  roots.ShowCaption("first", 100);
  timer.Step();
  roots.ShowCaption("second", 4000);
  for (int step = 0; step < 63; ++step) timer.Step();
  EXPECT_TRUE(line->IsEnabled());
  EXPECT_EQ(line->GetText(), "second");
  timer.Step();
  EXPECT_FALSE(line->IsEnabled());

  timer.ClearAllEvents();
  roots.ShowCaption("lost", 4000);
  // Clearing the timer removes the event that would have hidden "lost", yet the caption must not
  // stay for good. The event registered next could receive the number the caption remembers, so
  // showing "next" must not cancel it.
  timer.ClearAllEvents();
  const int32_t foreign = timer.RegisterEvent(9000, [] {});
  world.Step();
  EXPECT_FALSE(line->IsEnabled());
  roots.ShowCaption("next", 100);
  EXPECT_TRUE(timer.GetEventData(foreign));
}

TEST(FightUiRoots, MeasureTheTopRootAgainstTheScreen) {
  World world;
  Engine::Screen::current.width = 960;
  Engine::Screen::current.height = 540;
  // The nested ui_root of 10 by 10 must be passed over. The one at the top, 1920 by 1080 against a
  // screen of 960 by 540, gives the scale of 2.
  BuildNodes("<Node name='story'><Node name='stage'><Node name='ui_root' size='10 10'/></Node></Node>");
  BuildNodes("<Node name='ui_root' size='1920 1080'/>");
  GUIMgr::Prepare().Init();
  EXPECT_EQ(GUIMgr::GetScale(), Engine::Vector2(2, 2));
  EXPECT_EQ(std::ranges::count(Engine::Scene::Roots(), "_richtext_pool_", &Engine::Node::Name), 1);

  auto* camera = world.Make("camera")->Add<Engine::Camera>();
  camera->isOrthographic = true;
  // Half the visible height is 9 units, so at 16:9 half the width is 16. The point (-16, -9) is
  // therefore the lower left corner, which is (-960, -540) in a root of 1920 by 1080.
  camera->orthographicSize = 9;
  EXPECT_EQ(GUIMgr::GetUIPosByWorldPos({0, 0, 5}, *camera), Engine::Vector2());
  EXPECT_LT((GUIMgr::GetUIPosByWorldPos({-16, -9, 5}, *camera) - Engine::Vector2(-960, -540)).SquaredLength(), 0.01f);

  GUIMgr::Required().Destroy();
  world.Step();
  EXPECT_FALSE(GUIMgr::ms_UIRoot || Engine::Scene::Find("_richtext_pool_"));
}

}  // namespace
}  // namespace MavoGame
