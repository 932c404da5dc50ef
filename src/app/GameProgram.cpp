#include "app/GameProgram.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <iostream>
#include <thread>

#include "app/FolderLock.h"
#include "app/GameMain.h"
#include "app/Options.h"
#include "app/OwnFiles.h"
#include "app/RunLog.h"
#include "app/ScriptStart.h"
#include "app/SetUp.h"
#include "assets/bundles/GooglePackConfig.h"
#include "assets/update/AssetUpdateManager.h"
#include "cardbattle/view/stage/BattleDriver.h"
#include "core/account/UrlReplaceModel.h"
#include "core/cipher/Secrets.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "desktop/Session.h"
#include "engine/content/InstallPacks.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/ApplicationControl.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Discard.h"
#include "engine/device/Files.h"
#include "engine/device/RepositoryFolder.h"
#include "engine/device/WriteLimit.h"
#include "engine/phone/FriendlyServices.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "net/driver/NetReqQueue.h"
#include "net/selection/NetSelectionMgr.h"
#include "server/GameServer.h"
#include "startup/loading/LoadingWatch.h"

using Engine::Application;
using Engine::ClockControl;
using Engine::FrameLoop;
using Startup::LoadingWatch;

namespace {

void ReadContent(const Options& options) {
  Engine::ReadSystem();
  Engine::UseFriendlyServices();
  Engine::Files::CreateFolder(options.data);
  Application& application = Application::current;
  application.dataPath = std::filesystem::absolute(options.content);
  application.streamingAssetsPath = application.dataPath + "/streaming";
  application.persistentDataPath = std::filesystem::absolute(options.data);
  Engine::DeleteDiscarded();
  Secrets::Load(application.dataPath);
  Engine::Resources::SetFolder(application.dataPath + "/resources");
  Engine::InstallPacks::SetFolder(application.dataPath + "/packs");
  GooglePackConfig::UsePackIfInstalled();
}

std::string ServerAddress() {
  return Const::s_init_host + ":" + std::to_string(Const::s_init_port);
}

// Whether the run has a log file. Nobody has asked for that of the data folder, so a full disk, or a script that has
// put a folder into its place, keeps no player out of his game.
bool StartLog(const Options& options) {
  if (options.log.empty() || options.log == "-") return false;
  try {
    RunLog::WriteTo(options.log);
    return true;
  } catch (const Engine::Error& error) {
    if (options.log != options.data + "/game.log") throw;
    std::cerr << "This run has no log file: " << error.Message() << "\n";
    return false;
  }
}

// The game server that comes with the program, unless the game plays on another one.
std::unique_ptr<GameServer> StartServer(const Options& options) {
  if (options.offline) return nullptr;
  Const::SetContent();
  UrlReplaceModel::GivenAddress = options.server;
  UrlReplaceModel::StartReplaceUrl();
  if (!options.server.empty()) {
    Const::NET_SELECTION_OPEN = false;
    return nullptr;
  }
  // It serves what was published beside the game's own content, so that nobody's packages are replaced by the sample's.
  const std::string published =
      std::filesystem::weakly_canonical(options.content).parent_path() / "server/http/content";
  auto server =
      GameServer::StartFor(Const::s_init_host, Const::s_init_port, Engine::RepositoryFolder() + "/server", published);
  if (server && server->Port() != Const::s_init_port) {
    const std::string address = "127.0.0.1:" + std::to_string(server->Port());
    Secrets::MoveAddress(ServerAddress(), address);
    UrlReplaceModel::MoveAddress(ServerAddress(), address);
    Const::NET_SELECTION_OPEN = false;  // its candidates may be another game's server
  }
  return server;
}

void Announce(const Options& options, bool hasOwnServer) {
  std::cerr << "Content: " << Application::current.dataPath << "\nData: " << Application::current.persistentDataPath
            << (options.keepsToOwnFiles && Engine::CanLimitWrites() ? " (the game can write nowhere else)" : "")
            << "\nServer: " << (options.offline ? "none" : ServerAddress())
            << (hasOwnServer ? ", started with the game" : "") << "\nThe game runs; Ctrl-C ends it.\n";
}

void ChooseStart(const Options& options) {
  GameMain::HasScriptFile = !options.script.empty();
  if (options.offline) {
    ScriptStart::Install(ScriptStart::Server::None);
  } else if (!options.script.empty() && !options.server.empty()) {
    ScriptStart::Install(ScriptStart::Server::Connect);
  } else if (!Engine::Resources::Load<Engine::Template>("prefab/ui/ui_window/Loading_uiwindow")) {
    throw std::runtime_error(options.content + " has no loading window, prefab/ui/ui_window/Loading_uiwindow");
  }
}

// How much a frame counts. Frames of hours would time out every request of the loading, and those of no length would
// never end its waits.
double LengthOfStep(const Options& options) {
  return LoadingWatch::IsLoading() ? std::clamp(*options.step, 0.001, 0.1) : *options.step;
}

// Unthrottled frames are so fast that a request would time out before any server could answer. While the loading waits,
// a frame takes about as long as it counts, so that a slow disk doesn't use up the frames of the run.
void GiveServerTime(double step) {
  const bool isAsked = NetReqQueue::HaveWaitRequest() || !NetReqQueue::Sending().empty();
  const bool waitsForFrames = MavoGame::GameServerManager::Instance()->IsWaitingForFrames();
  const bool measuresServers = !MV::NetSelection::NetSelectionMgr::has_finish;
  if (!waitsForFrames && !isAsked && !measuresServers && !AssetUpdateManager::IsBusy()) return;
  const double seconds = LoadingWatch::IsLoading() ? step : 0.001;
  std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

void RunFrame(const Options& options, Desktop::Session& desktop) {
  desktop.BeforeFrame();
  if (options.step) {
    const double step = LengthOfStep(options);
    GiveServerTime(step);
    FrameLoop::Run(ClockControl::ScaledLength(step), step);
  } else {
    FrameLoop::Run();
    desktop.AfterFrame();
    ClockControl::WaitForLiveFrame();
  }
}

// Runs the file in the game's script state. False after an error.
bool RunScript(const std::string& file) {
  const std::string error = LuaManager::GameLua()->Run(Engine::Files::ReadText(file), file);
  if (!error.empty()) std::cerr << error << "\n";
  return error.empty();
}

bool AreScriptsReady() {
  return LuaManager::GameLua() && (ScriptStart::IsInstalled() || LoadingWatch::HasEnded());
}

// Nobody presses a button in a run with a number of frames or a script, and nobody looks at the loading screen. True
// when the loading stands still.
bool ReportStandstill(const Options& options) {
  if (!options.frames && options.script.empty()) return false;
  if (const auto text = LoadingWatch::DialogText()) {
    std::cerr << "The loading stopped at a dialog: " << *text << "\n";
    return true;
  }
  const std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
  const auto wait = LoadingWatch::FindStandstill(now.count());
  if (wait) std::cerr << "The loading has made no progress for a minute. It waits for " << *wait << ".\n";
  return wait.has_value();
}

}  // namespace

int GameProgram::RunFrames(const Options& options, Desktop::Session& desktop) {
  if (options.step) {
    // All clocks follow the frames, so that they agree on the length of a second.
    ClockControl::SetRealTime(0);
    ClockControl::SetUtcMilliseconds(Engine::Clock::UtcMilliseconds());
  }
  bool isScriptDue = !options.script.empty();
  bool hasFailed = false, hasPicture = options.screenshot.empty();
  bool isDrawn = false;  // all that the script file has made
  for (int frame = 0; !FrameLoop::HasEnded();) {
    // The frames of the loading sequence don't count for a script that waits for its end.
    const bool isCounted = !isScriptDue || ScriptStart::IsInstalled();
    if (s_isQuitAsked || hasFailed || (isCounted && options.frames && frame >= *options.frames)) Application::Quit();
    // One more frame follows, in which everybody hears of the end. It is no picture for anybody: the first to end are
    // the managers of what is seen.
    if (!hasPicture && isDrawn && Engine::ApplicationControl::HasQuit()) {
      desktop.SaveScreenshot(options.screenshot);
      hasPicture = true;
    }
    RunFrame(options, desktop);
    isDrawn = true;
    // A minimised game rests, as on a phone. The frame that has just run told everybody of the pause.
    while (desktop.IsAway() && !s_isQuitAsked && !Engine::ApplicationControl::HasQuit()) desktop.WaitWhileAway();
    if (isCounted) ++frame;
    hasFailed = hasFailed || ReportStandstill(options);
    if (isScriptDue && AreScriptsReady()) {
      isScriptDue = false;
      hasFailed = !RunScript(options.script);
      isDrawn = false;
    }
  }
  if (!hasPicture) desktop.SaveScreenshot(options.screenshot);
  if (isScriptDue) std::cerr << "The game ended before " << options.script << " could run.\n";
  return hasFailed || isScriptDue;
}

int GameProgram::Run(const Options& options) {
  if (options.step) Engine::Random::Shared().Seed(1);  // such a run can be repeated
  if (!options.script.empty() && !Engine::Files::Exists(options.script)) {
    throw UsageError("--script: there is no file " + options.script);
  }
  const FolderLock lock(options.data);
  const bool hasLogFile = StartLog(options);
  Desktop::Session desktop(options.window, !options.screenshot.empty());
  if (options.keepsToOwnFiles) KeepToOwnFiles(options);
  const std::unique_ptr<GameServer> server = Start(options);
  const int code = RunFrames(options, desktop);
  if (hasLogFile) std::cerr << "The log of this run is " << options.log << ".\n";
  return code;
}

std::unique_ptr<GameServer> GameProgram::Start(const Options& options) {
  SetUpGame();
  CardView::BattleDriver::SetHashInterval(options.battleHash);
  ReadContent(options);
  std::unique_ptr<GameServer> server = StartServer(options);
  ChooseStart(options);
  const auto* scene = Engine::Resources::Load<Engine::Template>("FirstScene");
  if (!scene) throw std::runtime_error(options.content + " has no first scene");
  Announce(options, server != nullptr);
  Engine::Scene::Open(*scene);
  return server;
}
