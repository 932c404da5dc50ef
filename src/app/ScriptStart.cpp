#include "app/ScriptStart.h"

#include <optional>

#include "assets/update/AssetUpdateManager.h"
#include "core/account/UrlReplaceModel.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "engine/device/Work.h"
#include "engine/scene/FreshState.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientInit.h"
#include "net/driver/NetSocketProtocol.h"
#include "startup/loading/StartSteps.h"
#include "ui/facade/canvas/Windows.h"

namespace {

std::optional<ScriptStart::Server>& InstalledShortCut() {
  struct State {
    std::optional<ScriptStart::Server> server;
  };
  return Engine::FreshState<State>().server;
}

// The game goes on with the content that the device has, whatever the server may have by now.
void TakeContentOnDevice() {
  AssetUpdateManager::Init();
  AssetUpdateManager::CheckBaseFile();
  Startup::TakeBaseContent();
}

void StartScripts() {
  TakeContentOnDevice();
  MavoGame::ClientInit::InitListener();
  Startup::StartFightMode(MavoGame::Client::Inst());
  if (InstalledShortCut() == ScriptStart::Server::Connect) {
    UrlReplaceModel::StartReplaceUrl();
    NetSocketProtocol::Connect(Const::s_init_host, Const::s_init_port);
  }
  Startup::StartScriptHost();
  // After a reload: no loading screen follows that would end it.
  MVUINew::RemoveReloadBackground();
  LuaManager::ReleaseCachedLuaEnv();
}

}  // namespace

void ScriptStart::Install(Server server) {
  InstalledShortCut() = server;
}

bool ScriptStart::IsInstalled() {
  return InstalledShortCut().has_value();
}

// The host of the scripts before a restart is gone only when this frame has ended.
void ScriptStart::Run() {
  Engine::Post(StartScripts);
}
