/*
 * Takes the fight mode from its managers to its first stage. Init sets up the two registries and
 * the remaining managers, then starts a chain of callback-driven steps: the resource list, on one
 * route the tables, then the panels, whose progress reports lead to OnLoadingEnd. Each load
 * carries its next step as a member pointer. The callbacks hold the sequence weakly, so it must be
 * owned by a shared_ptr or they never reach it. A StartArchive event later comes in through
 * HandOnStartArchive and is turned into a stage start.
 */
#include "fightgame/client/entry/ClientInit.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/GameMistakes.h"
#include "base/runtime/GlobleConfig.h"
#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/GameClientMgr.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/GuideMgr.h"
#include "fightgame/sim/creatures/CMasterData.h"
#include "fightgame/sim/frames/Messages.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "framework/runtime/resources/ResourceKinds.h"

namespace MavoGame {
namespace {

constexpr std::string_view kLoadingCaption = "Loading data：";

// Only the newest sequence listens, however often the mode has been started.
std::weak_ptr<ClientInit>& NewestSequence() {
  struct State {
    std::weak_ptr<ClientInit> sequence;
  };
  return Engine::FreshState<State>().sequence;
}

// The bus gets a plain function, so the sequence is looked up when the event arrives; if it has
// been destroyed by then, the event is dropped.
void HandOnStartArchive(const Engine::Value& info) {
  if (const auto sequence = NewestSequence().lock()) sequence->OnStartGameArchive(info);
}

// The managers that are in neither registry's own list.
void SetUpOtherManagers() {
  // The first three are initialised here and not added to a registry by this function; the last
  // two are only handed to one.
  CMasterData::CreateInstance(false)->Init();
  GameArchiveMgr::CreateInstance(false)->Init();
  GuideMgr::CreateInstance(false)->Init();
  GameServerManager::Instance()->AddSingleton("BattleNetRunTime", BattleNetRunTime::CreateInstance(true));
  GameClientMgr::Instance()->AddSingleton("ChatMgr", ChatMgr::CreateInstance(true));
}

}  // namespace

void ClientInit::InitListener() {
  UtilFGNotifyLua::InitListener();
  FGDocmData::Init();
}

bool ClientInit::Init() {
  Client::Inst();
  GameServerManager::Instance()->InitServerLogic();
  GameClientMgr::Instance()->InitClientLogic();
  SetUpOtherManagers();
  FightScreens::Current().SetLoadingText("更新资源");
  // Set before the listener is added, so that an archive event finds this sequence and not an
  // earlier one.
  NewestSequence() = weak_from_this();
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::StartArchive, HandOnStartArchive);
  InitBaseConfig();
  return true;
}

void ClientInit::InitBaseConfig() {
  LoadResourceList(0.2f, &ClientInit::OnCsvInfoLoaded);
}

void ClientInit::OnResInfoLoaded() {
  LoadResourceList(0.4f, &ClientInit::LoadTables);
}

// Both routes begin here and differ in the step after the list: LoadTables fetches the tables
// first, OnCsvInfoLoaded goes straight to the panels.
void ClientInit::LoadResourceList(float target, Step next) {
  Engine::Log::Info("开始初始化配置");
  GlobleConfig::m_gameState = eGameState::Game;
  GlobleConfig::m_downLoadType = eDownLoadType::None;
  LoadThen(ResInfo::OfResourceList(), next);
  isFirstLoading = true;
  m_strCurInfo = kLoadingCaption;
  SetTargetPrecent(target);
}

void ClientInit::LoadThen(const ResInfo& info, Step next) {
  // If a second load is requested while the first is pending, they carry 1 and 2; when answer 1
  // arrives, m_loadNumber is 2 and the chain does not advance twice.
  const auto onLoaded = [weak = weak_from_this(), next, number = ++m_loadNumber](std::shared_ptr<Resource> resource) {
    // Read before the resource is unloaded. A list that failed to load skips the shaders, but the
    // next step still runs.
    const bool isResourceList = resource->IsLoaded() && resource->GetResInfo()->iType == ResType::ResInfosResource;
    // Unloading comes ahead of the checks, so an outdated answer still gives its resource back.
    ResourceFactory::Required().UnLoadResource(resource, true);
    const std::shared_ptr<ClientInit> self = weak.lock();
    if (!self || self->m_loadNumber != number) return;
    if (isResourceList) ShaderMgr::Required().LoadAllShader();
    (*self.*next)();
  };
  ResourceFactory::Required().LoadResource(std::make_shared<ResInfo>(info), onLoaded);
}

void ClientInit::LoadTables() {
  CsvListResource::SetCsvList(CsvMgr::Instance()->m_mapCSV);
  LoadThen(ResInfo::OfTables(), &ClientInit::OnCsvInfoLoaded);
}

void ClientInit::OnCsvInfoLoaded() {
  m_strCurInfo = kLoadingCaption;
  SetTargetPrecent(0.4f);
  FightScreens::Current().OnLoadFristUI([weak = weak_from_this()](int32_t cur, int32_t max) {
    if (const auto self = weak.lock()) self->OnInitFristUIEnd(cur, max);
  });
}

void ClientInit::OnInitFristUIEnd(int32_t cur, int32_t max) {
  m_curItemNum = cur;
  m_maxItemNum = max;
  // The panels fill the range from 0.4 to 1: 5 of 10 gives 0.5 * 0.6 + 0.4 = 0.7. Testing cur >=
  // max first also keeps a max of 0 out of the division and ends the loading at once.
  SetTargetPrecent(cur >= max ? 1 : static_cast<float>(cur) / static_cast<float>(max) * 0.6f + 0.4f);
  CheckLoadingEnd();
}

void ClientInit::CheckLoadingEnd() {
  if (targetPercent >= 1) OnLoadingEnd();
}

void ClientInit::OnLoadingEnd() {
  isFirstLoading = false;
  Client* client = Client::Inst();
  // The first match wins: an editor takes precedence over test mode, and test mode over the fight
  // scene. If none applies, loading ends without starting anything.
  if (EditClient* editor = EditClient::Instance()) {
    editor->Procedure = EditClient::ProcedureType::Loaded;
    FGLua::StartEditClient();
  } else if (client && client->isTestMode) {
    // Raised before the dispatch, so that the flag already stands when the stage starts.
    client->needPlayStartTimeline = true;
    StartGamePara::Dispatch(client->m_DefaultStageId);
  } else if (client && client->isFightScene) {
    FGLua::StartGame();
  }
}

void ClientInit::SetTargetPrecent(float value) {
  lastPercent = curPercent;
  targetPercent = value;
  passTime = 0;
}

void ClientInit::OnPreloadEnd() {
  FightScreens::Current().SetLoadingProgress(1);
  FightScreens::Current().SetLoadingText(Engine::Format("Loading data: {0}%", 100));
}

void ClientInit::OnStartGameArchive(const Engine::Value& info) {
  const GameArchiveLoadInfo archive = GameArchiveLoadInfo::From(info);
  // With a fight, the map id is passed on unchanged; without one, StartLoadRes replaces an id
  // below 1.
  archive.ContainFight ? StartGamePara::Dispatch(archive.MapId) : StartLoadRes(archive.MapId);
}

void ClientInit::StartLoadRes(int32_t mapId) {
  curPercent = 0;
  FspPlayerData message;
  // The client is asked only for an id below 1: 0 yields its default stage, while 7 stays 7 and
  // needs no client.
  message.startParam.gameParam = {
      .mapId = mapId >= 1 ? mapId : Client::Required().m_DefaultStageId, .randSeed = 1, .authId = 1, .bAidifficult = 1};
  GameServerManager::Instance()->Receive(message);
}

int32_t ClientInit::GetValidOcc(int32_t occ) {
  constexpr int32_t kFallbackHero = 3;
  if (FightTable<CsvPlayerCfg>(eAC_CsvPlayerCfg)->GetData(occ)) return occ;
  LogMistake("GetValidOcc", "occ不存在: {0}", {occ});
  return kFallbackHero;
}

}  // namespace MavoGame
