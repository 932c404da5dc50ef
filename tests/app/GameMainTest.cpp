
/*
 * Starts the game from its first scene in a test world and checks what a start, a pause and a
 * reload do, in a release and in development. The fixture first makes the classes known, then
 * builds the world and points paths and addresses to test values, and Open opens the scene and
 * steps once. A broadcast of "system:reload" does its work in the steps that follow, so the tests
 * step the world before they look. What happened is read from the log, the recorded load messages
 * and the global state of the engine. The last two tests need no world and check the lists of
 * steps themselves.
 */
#include <gmock/gmock.h>

#include "app/ManagerOrders.h"
#include "app/ScriptStart.h"
#include "app/SetUp.h"
#include "assets/TestContent.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/Manager.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgManager.h"
#include "core/device/DeviceManager.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Application.h"
#include "engine/device/Screen.h"
#include "engine/device/WebControl.h"
#include "engine/kit/KitEvents.h"
#include "engine/motion/Tweens.h"
#include "engine/phone/ServiceRecord.h"
#include "engine/pointer/Pointers.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneSettings.h"
#include "engine/render/Shader.h"
#include "engine/scene/FrameLoop.h"
#include "engine/script/ScriptState.h"
#include "support/GameWorld.h"
#include "support/Repository.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::LogType;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

namespace {

// All classes must be known before the world is there.
struct GameSetUpFirst {
  // GameMainTest has this as a base class because bases are built before members. A call in the
  // fixture's own constructor would come only after world.
  GameSetUpFirst() { SetUpGame(); }
};

class GameMainTest : public testing::Test, GameSetUpFirst {
 protected:
  // Runs after the world is built and before Open, since the start already uses these paths and
  // addresses.
  GameMainTest() {
    GameWorld::UseResourcesOfGame();
    Engine::Application::current.streamingAssetsPath = InRepository("content/streaming");
    Engine::WebControl::SetFake("http://127.0.0.1:27500/reports", [](const Engine::WebCall&) { return std::nullopt; });
    UrlReplaceModel::GivenAddress = "127.0.0.1:1";  // where nobody listens
  }

  // The build's environment is "online", a release.
  void Open() {
    // Notes the number of parameters of each load message, so the length of loads tells how often
    // the game went on to loading.
    MsgManager::AddListener("system:game_load", MsgManager::TableListener([this](const Engine::Table& parameters) {
                              loads.push_back(parameters.Count());
                            }));
    // A reload removes the listeners of the session before it. Without this mark the load message
    // of the second start would go unheard.
    Messenger::MarkAsPermanent("system:game_load");
    Engine::Scene::Open(*Engine::Resources::Load<Engine::Template>("FirstScene"));
    world.Step();
  }
  // Both values must be set before Open, because the start chooses between the menu and loading by
  // them. The folder does not exist, so nothing read from there can make it a release again.
  void OpenInDevelopment() {
    Engine::Application::current.streamingAssetsPath = world.folder / "nowhere";
    Const::IS_RELEASE = false;
    Open();
  }

  // What the log says of the orders that ran.
  std::vector<std::string> Orders() const {
    // Cuts a line such as "Manager::Init: one, two" at the first colon that a space follows, which
    // leaves "Manager::Init". The double colon in the name does not match.
    std::vector<std::string> orders;
    for (const std::string& line : world.log.Texts(LogType::Log)) {
      if (line.starts_with("Manager::")) orders.push_back(line.substr(0, line.find(": ")));
    }
    return orders;
  }

  GameWorld world;
  std::vector<int32_t> loads;  // how many parameters each message had
};

TEST_F(GameMainTest, WhoPausesTouchesNothingAndClearsTheBadgeWhenHeIsBack) {
  Open();
  // Made only after Open, so the calls of the start are not in it and the list must be empty while
  // the game is paused.
  Engine::ServiceRecord record;
  Engine::FrameLoop::SetPaused(true);
  world.Step();
  EXPECT_THAT(record.Take(), IsEmpty());
  EXPECT_FALSE(Engine::Pointers::HasFocus());
  Engine::FrameLoop::SetPaused(false);
  world.Step();
  EXPECT_THAT(record.Take(), ElementsAre("Notifications.resetBadge"));
  EXPECT_TRUE(Engine::Pointers::HasFocus());
}

TEST_F(GameMainTest, AReleaseGoesStraightToLoading) {
  Open();
  EXPECT_THAT(loads, ElementsAre(0));
  EXPECT_EQ(UrlReplaceModel::BACKSTAGE_SELECT, BACKSTAGE_SELECT_TYPE::online);
  ASSERT_TRUE(Engine::Camera::Main());
  // ElementsAre also fixes the order: the camera of the UI manager comes last.
  EXPECT_THAT(
      Engine::Camera::Main()->overlays,
      ElementsAre(Engine::Scene::Find("BaseCameraRoot/CameraContorl/BaseCamera/UGUICamera")->Get<Engine::Camera>(),
                  MVUIManager::uiCamera()));
  EXPECT_NE(MVUIManager::noneSprite(), nullptr);
  EXPECT_EQ(Engine::Screen::current.sleepTimeout, -1);
  EXPECT_EQ(Engine::Clock::TargetFrameRate(), 60);
  EXPECT_THAT(world.log.Texts(LogType::Exception), IsEmpty());
}

TEST_F(GameMainTest, TheSceneStartsInItsOwnColoursWithoutFog) {
  const auto colour = [] { return Engine::ShaderGlobals::Values().GetColour("_EnvirSystemColor"); };
  // Colour and fog are set wrongly before the start, so the checks pass only if the start itself
  // puts them right.
  Engine::ShaderGlobals::Values().SetColour("_EnvirSystemColor", {1, 0, 0, 1});
  Engine::SceneSettings::current.fog = true;
  Open();
  EXPECT_EQ(colour(), Engine::Colour::White);
  EXPECT_FALSE(Engine::SceneSettings::current.fog);

  // A map has brought its own fog.
  Engine::SceneSettings::current.fog = true;
  MsgManager::Broadcast("system:reload");
  world.Step(3);
  EXPECT_FALSE(Engine::SceneSettings::current.fog);
}

// A plain start sets 60 frames. That 45 is still there after the reload therefore shows that the
// flag for a rate set by hand is respected.
TEST_F(GameMainTest, TheDebugMenusFrameRateSurvivesAReload) {
  Open();
  Const::IsSetFrameRateManually = true;
  Const::FrameRate = 45;
  Engine::Clock::SetTargetFrameRate(45);
  MsgManager::Broadcast("system:reload");
  world.Step(3);
  EXPECT_EQ(Const::FrameRate, 45);
  EXPECT_EQ(Engine::Clock::TargetFrameRate(), 45);
}

TEST_F(GameMainTest, ScriptsCapThePictureByTheLevel) {
  Open();
  ASSERT_TRUE(DeviceManager::URPAssets);
  Engine::Screen::current.width = 1920;
  Engine::Screen::current.height = 1080;
  EXPECT_EQ(DeviceManager::URPAssets->CurrentWidth(), 1920);
  DeviceManager::ResetDeviceLevel(1);
  // Both sides shrink by the same factor: 1920 and 1080 become 1280 and 720, two thirds of each.
  EXPECT_EQ(DeviceManager::URPAssets->CurrentWidth(), 1280);
  EXPECT_EQ(DeviceManager::URPAssets->CurrentHeight(), 720);
}

TEST_F(GameMainTest, ADeveloperChoosesInTheMenuOnce) {
  int menus = 0;
  MsgManager::AddListener("AMeau:action_open", MsgManager::Listener([&] { ++menus; }));
  OpenInDevelopment();
  EXPECT_EQ(menus, 1);
  // While the menu is open nothing may load, so no message has come yet. After the reload one has,
  // without the menu.
  EXPECT_THAT(loads, IsEmpty());

  MsgManager::Broadcast("system:reload");
  world.Step(3);
  EXPECT_EQ(menus, 1);
  EXPECT_THAT(loads, ElementsAre(0));
}

TEST_F(GameMainTest, BothGenerationsOfLoadersWorkAgainAfterAReloadAndLeaveNoBundleOpen) {
  // These two come before Open because the start already needs the pack and the scripts.
  GooglePackConfig::UsePackIfInstalled();
  ScriptStart::Install(ScriptStart::Server::None);
  Open();
  world.Step();
  // The start opens the base bundles, and the fight game some of its own.
  const auto openBundles = [] {
    std::vector<std::string> names = TestContent::OpenBundles();
    std::erase_if(names, [](const std::string& name) { return name.starts_with("fightgame"); });
    return names;
  };
  const std::vector<std::string> atStart = openBundles();
  for (int round = 0; round < 2; ++round) {
    world.SetGlobal("root", world.Make("root"));
    // The second line already uses the card that the callback of the first one sets, so LoadPrefab
    // has to call back before it returns.
    EXPECT_EQ(world.ErrorOf(R"(
      ResMgr.LoadPrefab("UI/Sample/Card", function(_, instance) card = instance end, nil, root)
      assert(ResMgr.LoadUGUIIcon("icon_gold", card:Find("icon")))
      assert(SoundManager.PlayBG("BGM_TP_Loading") and SoundManager.Play("Click_Common"))
      assert(ResourceManager.LoadIcon(ResourceManager.LoadInstantiate("ui/sample/card", root), "icon_gold"))
      MusicManager.Init()
      assert(MusicManager.Play("a_normal_click")))"),
              "");
    // Each round opens five bundles more than the start. Only the first round is followed by a
    // reload, so if that left its bundles open the second round would not find the same count
    // again.
    EXPECT_THAT(openBundles(), SizeIs(atStart.size() + 5));
    if (round == 0) MsgManager::Broadcast("system:reload");
    world.Step(10);
  }
  // After the second round the scripts give things back themselves, with no reload to help. The
  // instances go first, then what they were made from, and the open bundles must be those of the
  // start again.
  world.Run(R"(
    Engine.Scene.DestroyNow(root)
    ResMgr.UnLoadObject("UI/Sample/Card")
    ResMgr.UnLoadIcon("icon_gold")
    SoundManager.Stop("BGM_TP_Loading")
    SoundManager.ClearAll()
    ResourceManager.UnLoad("ui/sample/card"))");
  EXPECT_THAT(openBundles(), testing::UnorderedElementsAreArray(atStart));
}

TEST_F(GameMainTest, AReloadEndsAllAndStartsAnew) {
  ScriptStart::Install(ScriptStart::Server::None);
  Open();
  world.Step();
  // These references turn false when their object is destroyed, which shows below that the old
  // manager object and the old scripts are really gone and were not taken over.
  const Engine::Ref<Engine::Node> managers = Manager::GetManagerObj();
  const Engine::Ref<LuaManager> scripts = LuaManager::Instance;
  ASSERT_TRUE(scripts);
  // Replaces the function that the end of a session calls in the scripts, so the log shows whether
  // they were told.
  scripts->GameLua()->Run("function UnInitGame() Engine.Log.Info('scripts end') end", "test");

  // A listener on a global event would outlive its session if the reload did not empty the list.
  Engine::KitEvents::Global().click.Add([](Engine::Node*) {});

  // Only the message without a table asks for it, and once is enough.
  MsgManager::Broadcast("system:reload", Engine::Table());
  world.Step(4);
  EXPECT_THAT(Orders(), ElementsAre("Manager::Init"));
  // Three messages before the next step still give one end and one start.
  for (int i = 0; i < 3; ++i) MsgManager::Broadcast("system:reload");
  world.Step(4);
  EXPECT_THAT(Orders(), ElementsAre("Manager::Init", "Manager::UnInit", "Manager::Init"));
  EXPECT_TRUE(world.log.Has(LogType::Log, "scripts end"));
  EXPECT_THAT(loads, IsEmpty());

  EXPECT_TRUE(Engine::KitEvents::Global().click.IsEmpty());
  EXPECT_FALSE(managers);
  EXPECT_FALSE(scripts);
  EXPECT_TRUE(Manager::GetManagerObj());
  EXPECT_TRUE(LuaManager::GameLua());
  for (const std::string& line : world.log.Texts(LogType::Error)) EXPECT_EQ(line.find("is exist!!"), line.npos) << line;

  // The listeners of the first start are gone: one message is one restart.
  MsgManager::Broadcast("system:reload");
  world.Step(4);
  // Three orders so far, and one more reload adds an end and a start. A listener left over would
  // add further ones.
  EXPECT_THAT(Orders(), SizeIs(5));
  EXPECT_THAT(world.log.Texts(LogType::Exception), IsEmpty());
}

TEST_F(GameMainTest, NothingOfTheLastSessionReachesTheNext) {
  ScriptStart::Install(ScriptStart::Server::None);
  Open();
  world.Step();
  // Each tick registers itself again, so a single callback that got through the reload would keep
  // logging for good. UnInitGame also stops the clock, and the next session must not inherit that.
  world.Run(R"(
    local function again(name, start)
      local function tick() Engine.Log.Info("old " .. name) start(tick) end
      start(tick)
    end
    again("tween", function(tick) Engine.Tweens.Wait(0.05):OnComplete(tick) end)
    again("event", function(tick) MavoGame.CFrameTimeMgr.CreateInstance(true):RegisterEvent(63, tick) end)
    function UnInitGame() Engine.Clock.timeScale = 0 end)");
  world.Step(20);
  // Makes sure that both loops were running before the reload. Otherwise their silence afterwards
  // would mean nothing.
  EXPECT_TRUE(world.log.Has(LogType::Log, "old tween") && world.log.Has(LogType::Log, "old event"));

  int ownTweens = 0;
  // This tween belongs to the program and not to the scripts, so the reload must let it finish,
  // exactly once.
  Engine::Tweens::Wait(0.5f)->OnComplete([&] { ++ownTweens; });
  MsgManager::Broadcast("system:reload");
  // Drops what the old loops wrote before the reload, so only later lines are searched.
  world.log.Clear();
  world.Step(50);
  EXPECT_EQ(Engine::Clock::TimeScale(), 1);
  EXPECT_EQ(ownTweens, 1);
  for (const std::string& line : world.log.Texts(LogType::Log)) EXPECT_FALSE(line.starts_with("old ")) << line;
}

TEST_F(GameMainTest, AReloadWithoutScriptsTakesOneFrame) {
  Open();
  MsgManager::Broadcast("system:reload");
  world.Step();
  // One message is from Open, the other from the reload, which a single step was enough for.
  EXPECT_THAT(loads, ElementsAre(0, 0));
}

// Managers rely on those before them, so nothing may move unseen.
TEST(ManagerOrders, AreFixed) {
  // Each expected text ends with a space because the loop below adds one after each name. A step
  // that is added, removed or moved changes the joined text and must be entered here as well.
  const std::pair<const StepList&, const char*> orders[] = {
      {ManagerOrders::kInit,
       "Manager::MakeManagerObj LogManager::Init GamePlugin::PluginRegister PluginManager::Init BinDatabase::Init "
       "Database::Init GameData::Init DocmData::Init NetHttp::Init NetSocketProtocol::Init TimerManager::Init "
       "ResourceManager::Init RpgBattleEffectPool::Init ResMgr::Init PostProcessingManager::Init DeviceManager::Init "
       "MVUIManager::Init SvrMetaManager::Init Manager::PluginRegister UrlReplaceModel::Init UDPSender::Init "
       "CrashReportAgentManager::Init CrashReportManager::Init SoundManager::Init RPGBattleMusicManager::Init "
       "ProxyDeepLinkManager::Init "},
      {ManagerOrders::kUnInit,
       "ProxyDeepLinkManager::UnInit BinDatabase::UnInit Database::UnInit MsgManager::UnInit TimerManager::UnInit "
       "UrlReplaceModel::UnInit NetSocketProtocol::UnInit MVUIManager::UnInit MVUIReward::UnInit "
       "ResourceManager::UnInit ResMgr::UnInit AssetUpdateManager::UnInit PluginManager::UnInit SoundManager::UnInit "
       "StoryGameMgr::UnInit OutBlurTex::UnInit MVUITextureIndex::UnInit LogManager::UnInit "
       "CrashReportAgentManager::UnInit CrashReportManager::UnInit Manager::DestroyManagerObj Manager::ClearPlugins "
       "Resources::ReclaimMemory "},
      {ManagerOrders::kManagerInit,
       "Manager::MakeManagerObj GamePlugin::PluginRegister PluginManager::Init TimerManager::Init "
       "ResourceManager::Init WindowManager::Init MusicManager::Init Manager::PluginRegister UrlReplaceModel::Init "
       "UDPSender::Init CrashReportAgentManager::Init CrashReportManager::Init "},
      {ManagerOrders::kManagerUnInit,
       "ResMgr::UnInitAtlas MsgManager::UnInit TimerManager::UnInit UrlReplaceModel::UnInit WindowManager::UnInit "
       "ResourceManager::UnInit AssetUpdateManager::UnInit PluginManager::UnInit Manager::DestroyManagerObj "
       "Manager::ClearPlugins Resources::UnloadUnused Resources::ReclaimMemory "},
  };
  for (const auto& [order, expected] : orders) {
    std::string names;
    for (const StepList::Step& step : order.steps) {
      const std::string name = step.name;
      // Steps without "::" in their name are left out, so they can change without touching the
      // lists.
      if (name.find("::") != name.npos) names += name + " ";
    }
    EXPECT_EQ(names, expected) << order.name;
  }
}

TEST(StepList, NamesItsStepsAndPassesErrorsOn) {
  // The steps are constants, so their functions cannot capture anything and need a static to write
  // to. It keeps its value when the test is repeated in one process, hence the clear.
  static std::string ran;
  ran.clear();
  constexpr StepList::Step kSteps[] = {
      {"one", [] { ran += "1"; }}, {"two", [] { throw std::runtime_error("broken"); }}, {"three", [] { ran += "3"; }}};
  LogCapture log;
  EXPECT_THROW((StepList{"All", kSteps}.Run()), std::runtime_error);
  EXPECT_EQ(ran, "1");
  // One line names all three steps although the second one threw, so the log tells the whole order
  // even when a run breaks off.
  EXPECT_THAT(log.Texts(), ElementsAre("All: one, two, three"));
}

}  // namespace
