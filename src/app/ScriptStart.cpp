#include "app/ScriptStart.h"

#include "assets/bundles/BaseBundleMgr.h"
#include "assets/resources/ResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/StoredRecords.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgManager.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "engine/device/Log.h"
#include "engine/device/Work.h"
#include "engine/scene/Scene.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientInit.h"
#include "framework/runtime/FightManagers.h"
#include "net/driver/NetSocketProtocol.h"
#include "ui/widgets/pictures/MVUITextureIndex.h"

namespace {

bool isConnecting = false;

// The game goes on with the content that the device has, whatever the server may have by now.
void TakeContentOnDevice() {
  Assets::StoredRecords::ForgetListOfOtherBuild();
  AssetUpdateManager::Init();
  AssetUpdateManager::CheckBaseFile();
  MavoGame::LoadConfigByAB();
  BaseBundleMgr::InitData();
  ResMgr::InitAtlas();
  MVUITextureIndex::Init();
  Const::IS_DOWNLOAD_FINISH = true;
}

void StartScripts() {
  Engine::Node* game = Engine::Scene::Find("Game");
  if (!game) return Engine::Log::Error("The first scene has no node \"Game\" for the scripts.");
  TakeContentOnDevice();
  MavoGame::ClientInit::InitListener();
  if (MavoGame::Client* client = MavoGame::Client::Inst()) client->Init();
  if (isConnecting) {
    UrlReplaceModel::StartReplaceUrl();
    NetSocketProtocol::Connect(Const::s_init_host, Const::s_init_port);
  }
  if (!game->Get<LuaManager>()) game->Add<LuaManager>();
}

// The host of the scripts before a restart is gone only when this frame has ended.
void OnGameLoad() {
  Engine::Post(StartScripts);
}

}  // namespace

void ScriptStart::Install(Server server) {
  isConnecting = server == Server::Connect;
  // Development builds first ask for their debug menu.
  const std::pair<const char*, BusListener> messages[] = {
      {"system:game_load", MsgManager::TableListener([](const Engine::Table&) { OnGameLoad(); })},
      {"AMeau:action_open", MsgManager::Listener(OnGameLoad)},
  };
  for (const auto& [key, listener] : messages) {
    Messenger::MarkAsPermanent(key);
    Messenger::AddListener(key, listener);
  }
}
