// The start of the real program against a server of the test's own.

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <functional>
#include <iostream>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "app/GameProgram.h"
#include "app/Options.h"
#include "assets/audio/SoundManager.h"
#include "assets/publish/Publisher.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/account/AccountUtil.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/Manager.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Secrets.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/content/Resources.h"
#include "engine/device/ApplicationControl.h"
#include "engine/device/Clock.h"
#include "engine/device/Files.h"
#include "engine/device/WebControl.h"
#include "engine/device/WorkControl.h"
#include "engine/scene/ObjectMemory.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "fightgame/client/entry/Client.h"
#include "net/driver/NetReqQueue.h"
#include "server/GameServer.h"
#include "services/purchases/PayHelper.h"
#include "startup/LoadingRecords.h"
#include "startup/NativeWindow.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/loading/LoadingWatch.h"
#include "support/Repository.h"
#include "support/World.h"

using Engine::Files;
using Startup::LoadingWatch;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// The common ground of these tests. A test calls Serve or ServeSample first, because they put the
// server's port into the options, and then either Start or RunProgram. After Start the test itself
// moves the program on, frame by frame, through Until and its relatives; RunProgram comes back
// only when the program has ended. The data folder lasts for the whole test, so a second Start
// finds what the first has saved.
class LoadingSequence : public testing::Test {
 protected:
  LoadingSequence() {
    Secrets::Load(InRepository("content"));
    options.content = InRepository("content");
    options.data = folder / "data";
  }
  // Ends the world while the server, the options and the folder still exist.
  ~LoadingSequence() override { End(); }

  // The sample's server, with these answers to "init".
  void Serve(const std::string& init) {
    const JSONObject answers(Files::ReadText(InRepository("server/answers.json")));
    if (!init.empty()) answers.GetField("commands").AddField("init", JSONObject(init));
    Files::CreateFolder(folder / "server");
    Files::Write(folder / "server/answers.json", answers.print());
    // Replaces a server of an earlier call. The new one has its own port, so the address in the
    // options is set again below.
    server.emplace(folder / "server");
    server->RecordRequests();
    options.server = "127.0.0.1:" + std::to_string(server->Port());
  }
  void ServeSample(const std::vector<std::string>& moreSources = {}) {
    // Has to come first: ContentUrl contains the port, which is known only once the server runs,
    // and the publisher gets that address.
    Serve("");
    Assets::Publisher publisher{
        {InRepository("content/packages"), InRepository("content/updates")}, ContentUrl(), ContentUrl()};
    publisher.sources.insert(publisher.sources.end(), moreSources.begin(), moreSources.end());
    publisher.fightFolder = InRepository("content/fight");
    publisher.Serve(folder / "server/http/content");
  }
  std::string ContentUrl() const { return "http://" + options.server + "/content"; }

  // Gives the game a copy of the content in which one file differs; without a text it is missing.
  void ChangeContent(const std::string& file, const std::optional<std::string>& text) {
    namespace fs = std::filesystem;
    // The copy is made at the first change only, so further changes add up in it and the
    // repository's content stays as it is.
    if (options.content != folder / "content") {
      fs::copy(options.content, folder / "content", fs::copy_options::recursive | fs::copy_options::copy_symlinks);
      options.content = folder / "content";
    }
    const std::string path = options.content + "/" + file;
    text ? Files::Write(path, *text) : void(fs::remove(path));
  }

  void MakeWorld() {
    // The old world has to be gone before the next one is made, also when a test starts the
    // program twice.
    End();
    world.emplace();
    HoldBehaviourRecords();
    // The program asks a local service for its network address. The fixed answer makes the tests
    // independent of one; a test can replace it after Start.
    Engine::WebControl::SetFake("http://127.0.0.1:27500/get_ip", Engine::WebAnswer{200, R"({"ip": "10.0.0.7"})"});
  }
  void Start() {
    MakeWorld();
    GameProgram::Start(options);
    Engine::ApplicationControl::SetOpener({});
  }
  void End() { world.reset(); }
  // The whole program; `errors` is its standard error.
  int RunProgram() {
    MakeWorld();
    // A fixed step, since Run drives the frames itself here and does not go through Until.
    options.step = 0.016;
    testing::internal::CaptureStderr();
    const int code = GameProgram::Run(options);
    errors = testing::internal::GetCapturedStderr();
    return code;
  }

  // Hardly any time passes while the server is working, so nothing times out on a busy machine.
  bool Until(const std::function<bool()>& condition, double step = 0.02) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(120);
    while (!condition() && std::chrono::steady_clock::now() < limit) {
      const bool isWaiting =
          NetReqQueue::HaveWaitRequest() || !NetReqQueue::Sending().empty() || AssetUpdateManager::IsBusy();
      // The pause and the step are both half a millisecond, so while a request or a download is
      // open, the game's clock cannot run ahead of real time. 2000 such frames make one second;
      // otherwise 50 frames of 0.02 do.
      if (isWaiting) std::this_thread::sleep_for(std::chrono::microseconds(500));
      world->Step(1, isWaiting ? 0.0005 : step);
    }
    if (condition()) return true;
    std::cerr << Engine::Join(world->log.Texts(), "\n") << "\n";
    return false;
  }
  // A line that is already in the log counts at once, without a frame. Before waiting for the same
  // milestone again, the log has to be cleared, as PressOk and Reload do.
  bool UntilLine(std::string_view words) {
    return Until([&] { return CountLines(words) > 0; });
  }
  bool UntilEnd() { return UntilLine("[LoadingTime]End:"); }
  bool UntilDialog() {
    const bool isOpen = Until([&] { return dialog.IsOpen(); });
    // Two more frames for the window to be ready before a test reads or touches it.
    world->Step(2);
    return isOpen;
  }
  void PressOk() {
    // Cleared before the touch, so that whatever the button starts is in the log from its first
    // line.
    world->log.Clear();
    dialog.Touch("center_btn");
    world->Step(3);
  }
  void Reload() {
    MsgManager::Broadcast("system:reload");
    // Cleared after the broadcast, so that what the old sequence still writes during it does not
    // count for the new one. The new start is logged in a later frame.
    world->log.Clear();
  }

  // Counts lines, so words that appear twice in one line count once.
  int CountLines(std::string_view words) const {
    return std::ranges::count_if(world->log.Texts(), [&](const auto& line) { return line.find(words) != line.npos; });
  }
  std::vector<std::string> Exceptions() const { return world->log.Texts(Engine::LogType::Exception); }
  // The parameters of each request with this command, in the order of arrival. One message can
  // hold several requests, so each list is searched.
  std::vector<std::string> Requests(std::string_view command) const {
    std::vector<std::string> found;
    for (const GameServer::Request& request : server->Received()) {
      for (const auto& each : request.message.request_list()) {
        if (each.cmd() == command) found.push_back(JSONObject(each.request()).GetField("param").print());
      }
    }
    return found;
  }
  // Gives the script's result as text: true becomes "True", and a global that is not set yet gives
  // an empty text, which is how tests wait for callbacks. It needs loaded scripts, as GameLua is
  // null early in a reload.
  static std::string Run(const std::string& lua) { return LuaManager::GameLua()->Load(lua, "test")().Text(); }

  // Declared first and so removed last, after the server and the world that use its files.
  TemporaryFolder folder;
  std::optional<GameServer> server;
  std::optional<World> world;
  Options options;
  std::string errors;
  // Both look their window up by name, so they can be made before there is a world and serve for
  // each one after it. Root gives null while no such window exists.
  const NativeWindow dialog{"Error"}, screen{"Loading"};
};

TEST_F(LoadingSequence, TheSampleUpdatesItsContentAndLogsIn) {
  ServeSample();
  Start();
  ASSERT_TRUE(UntilLine("[LoadingTime]Maintain:"));
  EXPECT_TRUE(screen.IsOpen() && SoundManager::IsPlaying("BGM_TP_Loading"));
  ASSERT_TRUE(UntilEnd());
  world->Step();
  EXPECT_EQ(TakeLoadingSteps(), "0 100 200 300 400 500 551 700 1000 1100 1200 1300 1400 2300 2400");
  EXPECT_EQ(CountLines("[LoadingTime]"), 13);
  EXPECT_EQ(CountLines("[Plugin System not exist.]") + CountLines("misses"), 0);
  EXPECT_THAT(Exceptions(), IsEmpty());
  EXPECT_EQ(Run("return require('sample.Greeting').words"), "Hello from the updated module");
  EXPECT_TRUE(Const::IS_IN_GAME && BinDatabase::LoginOver() && NativeWindow{"Home"}.IsOpen());
  // The loading window is not just hidden at the end but gone.
  EXPECT_EQ(screen.Root(), nullptr);

  // A second start on the same data folder. Everything has been downloaded, so the steps have 552
  // and 800 in place of 551 and 700, and no download is logged.
  Start();
  ASSERT_TRUE(UntilEnd());
  world->Step();
  EXPECT_EQ(TakeLoadingSteps(), "0 100 200 300 400 500 552 800 1000 1100 1200 1300 1400 2300 2400");
  EXPECT_EQ(CountLines("download url"), 0);
}

// These milestones are written at the error level on purpose. Any other line there means that the sample lacks
// something.
TEST_F(LoadingSequence, AHealthyStartLogsOnlyMilestonesAsErrors) {
  constexpr std::string_view kMilestones[] = {"[LoadingTime]", "check begin time", "[NET_TRACK]", "[IAP_TRACK]",
                                              "[GDPR_TRACK]", "[SDKINFO]", "[AIHelper]", "[FontMgr]", "[GetCPU]",
                                              "[BinDatabase]SyncGameTime", "MaxSDKUtil", "FirebaseUtil",
                                              "RecordBuildTime", "_userPrivacyJson", "当前配置为", "是否支持拷贝纹理",
                                              // Both are about the one setting that has no default.
                                              "Your param type no default!!!LocalHostPortString", "ERROR! OBJ IS NULL"};
  ServeSample();
  Start();
  ASSERT_TRUE(UntilEnd());
  // Ten more frames, to catch errors that are logged just after the end.
  world->Step(10);
  for (const std::string& line : world->log.Texts(Engine::LogType::Error)) {
    // Each line has to begin with one of the milestones; the same words further on in a line do
    // not excuse it.
    EXPECT_TRUE(std::ranges::any_of(kMilestones, [&](auto begin) { return line.starts_with(begin); })) << line;
  }
}

TEST_F(LoadingSequence, TheAccountGoesToTheServerAndToNoLog) {
  Serve("{}");
  Start();
  // Start has not yet run the frames in which the login is sent, so the account set here is still
  // in time for the "init" request.
  AccountUtil::UpdateAccount("a@example.com", "86420975", "17", 0);
  ASSERT_TRUE(UntilEnd());
  EXPECT_THAT(Requests("init"),
              ElementsAre(R"({"rid":"17","email":"a@example.com","passwd":"86420975","thid":"","new_game_flag":0,)"
                          R"("acc_uid":0,"new_sid":-1,"province_id":-1,"new_account_flag":true,"account_key":"",)"
                          R"("account_type":0,"login_flag":"","default_login":0})"));
  // The log has not been cleared since the start, so this covers the whole sequence.
  EXPECT_EQ(CountLines("86420975"), 0);
}

TEST_F(LoadingSequence, AfterARefusalADoubleTapRunsOneSequenceAndHeartbeatsFlow) {
  Serve(R"([{"ret_code": 10000}, {}])");
  Start();
  ASSERT_TRUE(UntilDialog());
  EXPECT_EQ(dialog.Text("error_desc"), "Network error.\nPlease try later.");
  // Two messages with no frame between them stand for the double tap. The second must not begin
  // another sequence or make another PayHelper.
  for (int i = 0; i < 2; ++i) MsgManager::Broadcast("Error:action_center_btn", Engine::Table());
  ASSERT_TRUE(UntilEnd());
  EXPECT_EQ(CountLines("MainInit begin"), 1);
  EXPECT_EQ(World::CountOf<PayHelper>(), 1);

  const size_t beats = Requests("heart_beat").size();
  // Waits for at least two more heartbeats, since a single one could have been on its way already.
  EXPECT_TRUE(Until([&] { return Requests("heart_beat").size() > beats + 1; }, 0.05));
  EXPECT_EQ(CountLines("request timeout"), 0);
  EXPECT_FALSE(dialog.IsOpen());
}

TEST_F(LoadingSequence, Code43000StartsAgainWithoutADialog) {
  Serve(R"([{"ret_code": 43000}, {"ret_code": 43000}, {}])");
  Start();
  ASSERT_TRUE(UntilEnd());
  EXPECT_EQ(Requests("init").size(), 3u);
  // No window at all, so the dialog has not been open for even a moment.
  EXPECT_EQ(dialog.Root(), nullptr);
}

TEST_F(LoadingSequence, WhileNobodyTellsTheAddressForCode43000StartsGetRarerAndTheScreenSaysWhy) {
  Serve(R"({"ret_code": 43000})");
  Start();
  // Set after Start, which has put the good answer in place.
  Engine::WebControl::SetFake("http://127.0.0.1:27500/get_ip", Engine::WebAnswer{503});
  const auto untilAsked = [&](size_t times) { return Until([&] { return Requests("init").size() == times; }); };
  ASSERT_TRUE(untilAsked(2));
  std::vector<int64_t> pauses;
  // Measures the pause before the third to the seventh request. It doubles each time from 1 to 16
  // seconds; the second request only starts the measurement. Because untilAsked compares for
  // equality, two requests arriving at once would fail the test.
  for (size_t times = 3; times < 8; ++times) {
    const double begin = Engine::Clock::AwakeTime();
    EXPECT_TRUE(Until([&] { return screen.Text("loading_lb") == "Waiting for your network address"; }));
    ASSERT_TRUE(untilAsked(times));
    pauses.push_back(std::lround(Engine::Clock::AwakeTime() - begin));
  }
  EXPECT_THAT(pauses, ElementsAre(1, 2, 4, 8, 16));
}

TEST_F(LoadingSequence, AServerThatGivesNoAnswerGetsTheDialogWithin30Seconds) {
  // A server that stays silent, one that is silent and then closes the connection, and a port at
  // which nobody listens any more.
  for (const std::string init : {R"({"silent": true})", R"({"silent": true, "then": "close"})", "{}"}) {
    End();
    Serve(init);
    // The options keep the port, so the program calls an address without a server.
    if (init == "{}") server.reset();
    Start();
    // 125 frames of 0.25 make 31.25 seconds of the game's time, just above the promised 30.
    for (int frame = 0; frame < 125 && !dialog.IsOpen(); ++frame) world->Step(1, 0.25);
    EXPECT_EQ(LoadingWatch::DialogText(), "Network error.\nPlease try later.") << init;
  }
}

TEST_F(LoadingSequence, AGateOpensItsPageAndIsAskedForAgainUntilItIsOpen) {
  const std::string closed =
      R"({"tables": [{"name": "op_new_maintain", "data": {"global": {"status": 3, "url": "https://status"}}}]})";
  Serve("[" + closed + "," + closed + ", {}]");
  Start();
  for (int visit = 0; visit < 2; ++visit) {
    ASSERT_TRUE(UntilDialog());
    EXPECT_EQ(dialog.Text("error_desc"), "Need Update!");
    EXPECT_TRUE(screen.IsOpen());
    // Taking the steps also empties the record, so the second visit shows the same four and not
    // eight.
    EXPECT_EQ(TakeLoadingSteps(), "0 100 200 300");
    PressOk();
    ASSERT_TRUE(UntilLine("[LoadingTime]Start:"));
  }
  EXPECT_THAT(Engine::ApplicationControl::OpenedAddresses(), ElementsAre("https://status", "https://status"));
  EXPECT_TRUE(UntilEnd());
}

TEST_F(LoadingSequence, AnErrorOpensADialogThatReloads) {
  Serve(R"([{"tables": [{"name": "op_new_meta", "data": {"pkg": {}}}]}, {}])");
  Start();
  // The first start fails at the meta, each further one at these scripts.
  for (const char* main : {"function Main() error('in Main') end", "function Main() end",
                           "function Main() end function MainInit() error('in MainInit') end",
                           "function Main() end MainInit = MVUtil.UpdateIsFinishedLogin"}) {
    // Each pass meets the failure that the pass before has prepared: the first that of the meta,
    // the next three those of the first three scripts. The fourth script works and is put in place
    // by the last pass, so the end is reached after the loop.
    ASSERT_TRUE(UntilDialog()) << main;
    EXPECT_EQ(dialog.Text("error_desc"), "Network Error!\nPlease try later");
    EXPECT_THAT(Exceptions(), Not(IsEmpty()));
    ChangeContent("resources/Lua/Main.lua", main);
    // The first change moves the content to a copy, while the running program still reads from the
    // old folder.
    Engine::Resources::SetFolder(options.content + "/resources");
    PressOk();
    ASSERT_TRUE(UntilLine("[LoadingTime]Start:"));
  }
  EXPECT_TRUE(UntilEnd()) << "a login inside MainInit counts";
}

TEST_F(LoadingSequence, ARestartDuringADownloadWaitsForAllOfItAgain) {
  ServeSample();
  Start();
  // Shared by the test and the fake answer, so the test can let the downloads through later. Until
  // then the fake gives nothing, and each call stays open.
  const auto isServed = std::make_shared<bool>(false);
  Engine::WebControl::SetFake(ContentUrl() + "/lua/", [=, this](const Engine::WebCall& call) {
    const std::string file = folder / ("server/http/content" + call.address.substr(ContentUrl().size()));
    const Engine::WebAnswer answer{200, std::string(Engine::TextOf(Files::ReadBytes(file)))};
    return *isServed ? std::optional(answer) : std::nullopt;
  });
  ASSERT_TRUE(UntilLine("download url"));
  MsgManager::Broadcast("Loading:action_open", Engine::Table());
  // Two such lines mean that the second sequence has reached this point while the downloads of the
  // first are still open.
  ASSERT_TRUE(Until([&] { return CountLines("[LoadingTime]Idfa") == 2; }));
  world->Step(30);
  // After 30 frames the sequence must still be waiting. Going on here would start the game without
  // the updated module.
  EXPECT_EQ(CountLines("check begin time"), 0);
  *isServed = true;
  ASSERT_TRUE(UntilEnd());
  EXPECT_EQ(Run("return require('sample.Greeting').words"), "Hello from the updated module");
}

TEST_F(LoadingSequence, APackageThatIsRefusedAgainAndAgainIsAStandstill) {
  ServeSample();
  Start();
  // Every package gets an answer of the wrong length, so it is refused and asked for again.
  Engine::WebControl::SetFake(ContentUrl() + "/lua/", Engine::WebAnswer{200, "damaged"});
  ASSERT_TRUE(Until([&] { return CountLines("asset length error") == 3; }));
  EXPECT_EQ(LoadingWatch::FindStandstill(100), std::nullopt);
  // The limit lies between 159 and 160, and the text then names the package that is being refused.
  EXPECT_EQ(LoadingWatch::FindStandstill(159), std::nullopt);
  EXPECT_EQ(LoadingWatch::FindStandstill(160), "the content packages; lua/lua.1.zip is refused");
}

TEST_F(LoadingSequence, AFileOfTheSecondPhaseIsSavedBeforeTheGameStarts) {
  Files::CreateFolder(folder / "own/notices");
  // The ending after "---" is an instruction for publishing; the player's copy is called news.txt.
  Files::Write(folder / "own/notices/news.txt---.force.option", "It comes by itself.");
  ServeSample({folder / "own"});
  Start();
  ASSERT_TRUE(UntilEnd());
  End();
  const std::string news = options.data + "/AssetBundles/Android/online/notices/news.txt";
  const std::string text = Files::ReadText(news);
  // Only this file is gone, so the next start has a single download to do. That is why one fake
  // with its text can stand for all addresses.
  Files::Delete(news);

  Start();
  const auto isServed = std::make_shared<bool>(false);
  Engine::WebControl::SetFake(ContentUrl(), [=](const Engine::WebCall&) {
    return *isServed ? std::optional(Engine::WebAnswer{200, text}) : std::nullopt;
  });
  ASSERT_TRUE(UntilLine("check begin time"));
  world->Step(30);
  // Unanswered, the download has to hold the loading back, even after 30 frames.
  EXPECT_FALSE(LoadingCtl::m_download_finish);
  *isServed = true;
  ASSERT_TRUE(UntilLine("[LoadingTime]DownloadOver:"));
  EXPECT_TRUE(Files::Exists(news));
}

TEST_F(LoadingSequence, AnOpeningStageThatNeverStartsIsGivenUp) {
  Serve("{}");
  Start();
  // Set after Start, as if a stage had been announced that then does not come. At half a second
  // per frame, the limit of 30 seconds is 60 frames away.
  MavoGame::Client::Required().needPlayStartTimeline = true;
  ASSERT_TRUE(Until([] { return LoadingWatch::HasEnded(); }, 0.5));
  EXPECT_EQ(CountLines("has not started within 30 seconds"), 1);
  EXPECT_FALSE(MavoGame::Client::Required().needPlayStartTimeline);
}

TEST_F(LoadingSequence, ADevelopmentBuildPassesTheMenuAndNamesErrorCodes) {
  Serve(R"([{"ret_code": 7}, {}])");
  ChangeContent("streaming/config/game_config.txt", CryptCompress::EncryptString("dev"));
  // Without its tables the fight game is only reported in the log once, and the loading goes on.
  ChangeContent("streaming/AssetSvr/Android/fightgame/fightgame@config@allcsvinfo.assetbundle", std::nullopt);
  Start();
  ASSERT_TRUE(UntilDialog());
  EXPECT_EQ(dialog.Text("error_desc"), "Network Error!\nPlease try later, error code:7");
  PressOk();
  ASSERT_TRUE(UntilEnd());
  EXPECT_EQ(UrlReplaceModel::BACKSTAGE_SELECT, BACKSTAGE_SELECT_TYPE::dev);
  // The menu of a development build has not been opened at any time.
  EXPECT_EQ(NativeWindow{"AMeau"}.Root(), nullptr);
  EXPECT_EQ(CountLines("the fight game has no tables"), 1);
}

// ---- The command line ----

TEST_F(LoadingSequence, AnUnattendedRunEndsAtADialog) {
  Serve(R"({"ret_code": 10000})");
  options.frames = 5000;
  EXPECT_EQ(RunProgram(), 1);
  EXPECT_THAT(errors, HasSubstr("Network error.\nPlease try later."));

  // Not at that of a sequence that a script has started.
  options.script = folder / "try.lua";
  // The script listens for the opened dialog before it starts a sequence, so it can end the run
  // itself, with 0 instead of 1.
  Files::Write(options.script, R"(MsgManager.AddListener("Error_uiwindow:view_open:end", Engine.Application.Quit)
                                  MsgManager.LuaBroadcast("system:game_load"))");
  EXPECT_EQ(RunProgram(), 0);
  EXPECT_EQ(CountLines("[loading]init failed"), 1);
}

TEST_F(LoadingSequence, AnUnattendedRunEndsAtADialogOfTheScriptsLogin) {
  Serve("{}");
  ChangeContent("resources/Lua/Main.lua", R"(function Main() end
      function MainInit() MsgManager.LuaBroadcast("Error:action_open", { content = "No login" }) end)");
  options.frames = 5000;
  EXPECT_EQ(RunProgram(), 1);
  EXPECT_THAT(errors, HasSubstr("No login"));
}

TEST_F(LoadingSequence, AScriptRunsAfterTheLoadingAndTheFramesCountFromThere) {
  Serve("{}");
  ChangeContent("resources/Config/UrlReplaceJson.json", R"({"release": {"socket_url": ")" + options.server + "\"}}");
  // With no server in the options, the address has to come from the changed content. It is cleared
  // only after it has been written there.
  options.server.clear();
  options.frames = 3;
  options.script = folder / "try.lua";
  // The script checks its own moment: the login is over, but the home window is not open yet. A
  // failed assert would make the run's code 1.
  Files::Write(options.script, R"(assert(BinDatabase.LoginOver and not MVUIManager.GetWindow("Home_uiwindow"))
                                  table.insert(OnUpdate, function() Engine.Log.Info("a script's frame") end))");
  EXPECT_EQ(RunProgram(), 0) << errors;
  EXPECT_EQ(CountLines("a script's frame"), 4) << "with the one in which everybody hears of the end";
}

TEST_F(LoadingSequence, OnlyTheLoadingWindowIsNeeded) {
  Serve("{}");
  // A window with just the two components. The lost progress bar costs one line in the log and
  // does not stop the loading.
  ChangeContent("resources/prefab/ui/ui_window/Loading_uiwindow.template",
                R"(<Node name="Loading_uiwindow" size="1334 750"><LoadingCtl/><LoadingView/></Node>)");
  ChangeContent("streaming/config/game_config.txt", CryptCompress::EncryptString("dev"));
  ChangeContent("resources/prefab/ui/ui_window/AMeau_uiwindow.template", std::nullopt);
  Start();
  EXPECT_TRUE(UntilEnd());
  EXPECT_EQ(CountLines("\"loading_progress_bar\""), 1);
  EXPECT_EQ(CountLines("window not exist! : AMeau"), 1);
  ChangeContent("resources/prefab/ui/ui_window/Loading_uiwindow.template", std::nullopt);
  EXPECT_THROW(Start(), std::runtime_error);
}

// ---- Reloads ----

class Reloads : public LoadingSequence {
 protected:
  static int CountEntries(const char* path) {
    // In /proc/self/fd this also counts the descriptor that reads the folder, which is the same
    // for both counts of a comparison.
    return std::distance(std::filesystem::directory_iterator(path), std::filesystem::directory_iterator());
  }

  // Their pool grows when it is busy, which may be later.
  static void StartAllWorkers() {
    // Ten jobs that each sleep for 50 milliseconds overlap, so the pool grows now and not between
    // two counts of the threads.
    for (int i = 0; i < 10; ++i) {
      Engine::RunOnWorker([] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); });
    }
    Engine::WorkControl::WaitForWorkers();
  }

  // Once the fight mode has loaded and the loading music has faded.
  std::map<std::string, int> CountResources() {
    Run("require('Fight').Prepare(function() isPrepared = true end)");
    EXPECT_TRUE(Until([] { return Run("return isPrepared") == "True"; }));
    const double end = Engine::Clock::PreciseRealTime() + 3;
    // Three seconds for the music to fade, and then until no request is being sent, because open
    // requests would change the counts.
    Until([&] { return Engine::Clock::PreciseRealTime() > end && NetReqQueue::Sending().empty(); });

    std::map<std::string, int> counts{{"nodes", World::NodeCount()}};
    for (Engine::Object* object : Engine::ObjectMemory::All()) {
      if (dynamic_cast<Engine::Component*>(object)) ++counts[std::string(object->Class().Name())];
    }
    // Cleared first, so that only the lines that the table prints now are counted.
    world->log.Clear();
    Messenger::PrintEventTable();
    counts["bus keys"] = CountLines("Callback");
    return counts;
  }
};

TEST_F(Reloads, TwentyLeaveNothingBehind) {
  // The answers follow the course of the test: a failure for the first start, a success after the
  // button, one after the first reload, a failure for round 0, and success from then on. The last
  // answer holds for all further requests.
  Serve(R"([{"ret_code": 1}, {}, {}, {"ret_code": 1}, {}])");
  Start();
  ASSERT_TRUE(UntilDialog());  // its window stays in the cache
  PressOk();
  ASSERT_TRUE(UntilEnd());
  Reload();
  ASSERT_TRUE(UntilEnd());
  // Counted after one reload, so that windows and modules that are kept on purpose are already
  // included.
  const auto atFirst = CountResources();
  StartAllWorkers();
  const int threads = CountEntries("/proc/self/task"), files = CountEntries("/proc/self/fd");

  std::vector<std::weak_ptr<void>> heldByOldScripts;
  // Each round but the last is interrupted by the next one, so rounds 0 to 7 stop at these moments
  // and the reload then hits a sequence at that point. Rounds 8 to 18 run to their end, which
  // leaves a finished login for the count after the loop.
  const std::string_view moments[] = {"[loading]init failed", "]NetSocketProtocol.Connect:",
                                      "]netreq.isDone:",      "cmp switch",
                                      "]Idfa & MaxSdk:",      "]DownloadOver:",
                                      "]LuaMainInit:",        "] PauseOrResume"};
  for (size_t round = 0; round < 19; ++round) {
    // At the early moments there may be no scripts yet. Where there are, the table is held by
    // their global alone once this block has ended, so the weak pointer tells whether the old
    // scripts have been freed.
    if (Engine::ScriptState* scripts = LuaManager::GameLua()) {
      const Engine::Table token;
      scripts->SetGlobal("token", token);
      heldByOldScripts.push_back(token.Storage());
    }
    // Checked once while the scripts are alive. Otherwise a pointer that expires at once would let
    // the check after the loop pass without meaning.
    ASSERT_TRUE(round > 0 || !heldByOldScripts[0].expired());
    Reload();
    ASSERT_TRUE(UntilLine("[LoadingTime]Start:"));
    // The old scripts have to be gone before the new sequence begins.
    EXPECT_EQ(LuaManager::GameLua(), nullptr) << round;
    ASSERT_TRUE(round < std::size(moments) ? UntilLine(moments[round]) : UntilEnd()) << round;
    EXPECT_THAT(Exceptions(), IsEmpty()) << round;
    // A listener that was left over would make one message count twice.
    EXPECT_EQ(CountLines("GameMain::StartNow"), 1) << round;
    EXPECT_EQ(CountLines("[LoadingTime]Start:"), 1) << round;
  }
  EXPECT_THAT(CountResources(), testing::ContainerEq(atFirst));
  // The threads and sockets of old connections end by themselves.
  EXPECT_TRUE(
      Until([&] { return CountEntries("/proc/self/task") <= threads && CountEntries("/proc/self/fd") <= files; }));
  EXPECT_TRUE(std::ranges::all_of(heldByOldScripts, &std::weak_ptr<void>::expired));

  // After twenty reloads the program must still work: a purchase is answered with code 0 and 7000
  // gems, and a solo fight is played to its end. The callbacks leave their results in globals,
  // which the test asks for after each frame.
  Run("Shop = require('SampleShop') "
      "Shop.Open(function() Shop.Buy('300gems14', 42, function(code) bought = code .. ' ' .. Shop.Gems() end) end)");
  ASSERT_TRUE(Until([] { return Run("return bought") != ""; }));
  EXPECT_EQ(Run("return bought"), "0 7000");
  Run("require('Fight').PlaySolo(function(isWon) won = isWon end)");
  ASSERT_TRUE(Until([] { return Run("return won") != ""; }, 0.063));
  EXPECT_EQ(Run("return won"), "True");
  EXPECT_THAT(Exceptions(), IsEmpty());
}

}  // namespace
