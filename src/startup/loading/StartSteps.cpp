#include "startup/loading/StartSteps.h"

#include "assets/bundles/BaseBundleMgr.h"
#include "assets/resources/ResMgr.h"
#include "base/runtime/GameMistakes.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "engine/content/RenewResources.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/Client.h"
#include "framework/runtime/FightManagers.h"
#include "ui/widgets/pictures/MVUITextureIndex.h"

namespace Startup {

void LoadFightTables() {
  if (MavoGame::LoadConfigByAB()) return;
  LogMistake("The bundle \"fightgame%config%allcsvinfo.assetbundle\" is missing; the fight game has no tables.");
}

void TakeBaseContent() {
  LoadFightTables();
  BaseBundleMgr::InitData();
  // That has replaced the fonts and shaders of the last session, with which templates were made.
  Engine::RenewResources();
  Const::IS_DOWNLOAD_FINISH = true;
}

void StartFightMode(MavoGame::Client* client) {
  if (!client) return LogMistake("The first scene has no node \"FightGame\" with a MavoGame.Client.");
  client->Init();
  MavoGame::FightScreens::Current().SwitchCamera(true);
  MavoGame::FightScreens::Current().SetAudioListenerEnable(false);
}

void StartScriptHost() {
  Engine::Node* game = Engine::Scene::Find("Game");
  if (!game) throw Engine::NullReference("The first scene has no node \"Game\" for the scripts.");
  ResMgr::InitAtlas();
  MVUITextureIndex::Init();
  const auto* host = game->GetOrAdd<LuaManager>();
  // The scripts start inside a hook, which has logged their error and has not passed it on.
  if (!host || !host->HasStarted()) throw Engine::ScriptError("The scripts did not start.");
}

}  // namespace Startup
