// The six stages of LoadingCtl::action_open.

#include <memory>
#include <utility>

#include "assets/audio/SoundManager.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/AssetUpdateManager.h"
#include "base/runtime/Debuger.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "core/account/AccountLoginModel.h"
#include "core/account/LoginModel.h"
#include "core/account/UtilUserData.h"
#include "core/device/DeviceManager.h"
#include "core/device/Program.h"
#include "core/lua/LuaManager.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "data/tables/DataOp.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/device/Clock.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/sim/stage/FightStage.h"
#include "net/driver/Ask.h"
#include "net/driver/NetSocketProtocol.h"
#include "net/protocol/NetReq.h"
#include "services/ads/MaxSDKUtil.h"
#include "services/device/ProxyDeepLinkManager.h"
#include "services/purchases/IapManager.h"
#include "services/reports/CrashReportAgentManager.h"
#include "startup/loading/Gates.h"
#include "startup/loading/InitRequest.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/loading/LoadingWatch.h"
#include "startup/loading/Marks.h"
#include "startup/loading/StartSteps.h"
#include "telemetry/LoggingConfiguration.h"
#include "telemetry/MonitorLogManager.h"
#include "telemetry/ProfileMgr.h"
#include "ui/facade/canvas/Windows.h"

using Engine::Routine;
using Engine::Table;
using Startup::MarkForCrashes;
using Startup::MarkForDevice;
using Startup::MarkProgress;
using Startup::MarkTime;
using Startup::MarkTrack;

namespace {

constexpr std::string_view kLoadingMusic = "BGM_TP_Loading";

void StartReportsAndMusic() {
  LoggingConfiguration::Configure();
  if (MonitorLogManager* monitor = MonitorLogManager::Instance()) monitor->Init();
  MarkProgress(0);
  DeviceManager::SetFakeDeviceLevel();
  CrashReportAgentManager::InitWithInfo(
      {{.AgentType = ReportAgentType::FirebaseCrashlytics, .IsRelease = Const::IS_RELEASE}});
  MarkProgress(100);

  SoundManager::SetSoundSwitch(ConfigUtil::GetBoolField(ConfigType::MusicOn),
                               ConfigUtil::GetBoolField(ConfigType::SoundOn));
  SoundManager::PlayBG(kLoadingMusic);
  MarkForDevice("loading_open");
  ProfileMgr::GetInstance().SetLoadStartTime(Engine::Clock::RealTime());
  MarkTime("Start");
}

void CallMainInit() {
  const Engine::ScriptFunction mainInit = LuaManager::GetLuaFunction("MainInit");
  if (mainInit.IsEmpty()) throw Engine::ScriptError("The scripts have no function MainInit.");
  MarkForCrashes("MainInit begin ...");
  mainInit();
  MarkForCrashes("MainInit end !!!");
}

bool IsFightInControl() {
  const auto context = MavoGame::GameServerManager::Instance()->Context();
  return context && context->isBeignControl;
}

}  // namespace

Routine LoadingCtl::RunSequence(Table param) {
  m_isStopped = false;
  Startup::LoadingWatch::NoteRestart();
  // A stage begins when it is awaited.
  const Routine stages[] = {Connect(param), PassGates(), AskConsent(), UpdateContent(), StartGame(), End()};
  for (const Routine& stage : stages) {
    co_await stage;
    StopIfFailed(stage);
    if (m_isStopped) break;
  }
}

void LoadingCtl::ResetForLoading() {
  Const::IS_DOWNLOAD_FINISH = false;
  SvrMetaManager::SetMetaVersion(ConfigUtil::GetMetaVersion());
  // The downloads of a stopped sequence would be pending without counting for the new phase. One that has finished them
  // has also released the records, without which nothing can be updated.
  if (std::exchange(m_isDownloading, false) || !AssetUpdateManager::AwaitsBaseCheck()) AssetUpdateManager::UnInit();
  AssetUpdateManager::Init();
  Const::SetAppID();
  NetReq::UpdateStaticParamJson("pid", Const::APP_ID);
  m_is_animation_finish = m_load_finish = Const::IS_IN_GAME = false;
  MVUINew::RemoveReloadBackground();
}

Routine LoadingCtl::Connect(Table param) {
  ResetForLoading();
  ShowProgress(param, 0, stage_1_rate);
  StartReportsAndMusic();

  const Startup::EndPoint server = Startup::ChooseEndPoint();
  MarkProgress(200);
  MarkForDevice("check_account");
  // The heartbeat begins with the answer that sets the login time, and a refused "init" has set it too.
  UtilUserData::LoginTime = 0;
  NetSocketProtocol::Connect(server.host, server.port);
  MarkTime("NetSocketProtocol.Connect");

  Startup::LoadingWatch::NoteWait("the server's answer");
  ShowProgress(param, stage_1_rate, stage_2_rate);
  MarkForDevice("send_init_request");
  const std::shared_ptr<NetReq> request = Startup::MakeInitRequest();
  co_await Ask(request);
  const int32_t code = request->m_err_code;
  if (code != NetSocketProtocol::NET_ERR) Startup::NoteAnswer();
  MarkTime("netreq.isDone");
  if (code == 0) co_return;

  MarkTrack("Load Init error:" + Engine::ToText(code), CB_LOG_TYPE::OTHER);
  Debuger::LogError("[loading]init failed");
  m_isStopped = true;
  SetErrorWindow(code);
}

Routine LoadingCtl::PassGates() {
  MarkProgress(300);
  // From here on nothing is read or reported in the name of an account that was left.
  UtilUserData::SetUserId(BinDatabase::UserId());
  SetCrashInfo();
  if (const auto gate = Startup::FindClosedGate()) co_return StopAtDialog(gate->text, gate->callback);

  MarkTrack("Load Init over", CB_LOG_TYPE::OTHER);
  LoadingLog("Load Init Over");
  MarkTime("Maintain");
  MarkProgress(400);
}

Routine LoadingCtl::AskConsent() {
  Startup::LoadingWatch::NoteWait("the player's consent");
  DataOp::Switches services = DataOp::GetProjectSdkInitDict();
  const Routine consent = IdfaShowAndMaxInit(services["max"], services["adjust"], Startup::IsWhiteListUser());
  co_await consent;
  StopIfFailed(consent);
  if (m_isStopped) co_return;

  MarkTrack("Max sdk init over", CB_LOG_TYPE::OTHER);
  MaxSDKUtil::SetUserId(Engine::ToText(UtilUserData::NumberOnServer(BinDatabase::UserId())));
  LoadingLog("Max Sdk Init Over");
  MarkTime("Idfa & MaxSdk");
  ConfigUtil::ModifyField(ConfigType::AccUid, 0);
  Const::INIT_REQUEST_OVER = true;
}

Routine LoadingCtl::UpdateContent() {
  m_isDownloading = true;
  AssetUpdateManager::UpdateInterval = 15;
  Startup::LoadingWatch::NoteWait("the content packages");
  AssetUpdateManager::LoadMeta();
  StartPhase(stage_2_rate, stage_3_rate);
  if (!AssetUpdateManager::IsFinishedBaseUpdate()) co_await WaitForPhase(stage_3_rate);
  LoadingLog("Load Res Meta Over");
  MarkProgress(1000);

  AssetUpdateManager::InitDownLoadSize();
  Debuger::LogError("check begin time = " + Engine::ToText(Engine::Clock::RealTime()));
  AssetUpdateManager::CheckBaseFile();
  AssetUpdateManager::UpdatePkgVersion();
  Startup::LoadingWatch::NoteWait("the files that the game can't start without");
  StartPhase(stage_3_rate, stage_4_rate);
  if (!AssetUpdateManager::IsFinishedBaseUpdate()) co_await WaitForPhase(stage_4_rate);
  m_isDownloading = false;
  LoadingLog("Update Package Version Over");
  MarkProgress(1100);

  AssetUpdateManager::InitDownLoadSize();
  MarkForDevice("download_resource");
  Startup::TakeBaseContent();
  MarkTime("DownloadOver");
}

Routine LoadingCtl::StartGame() {
  MavoGame::ClientInit::InitListener();
  InitFightGame();
  MarkTime("InitFightGame");
  RPGBattleSkillShowModel::InitData();
  MarkTime("InitRpgBattle");
  MarkProgress(1200);
  IapManager::Init();
  MarkProgress(1300);
  MarkTime("InitIapManager");
  AccountLoginModel::Init();
  MarkTime("InitAccountLoginModel");

  Startup::StartScriptHost();
  LoadingLog("LuaManager Init Over");
  MarkTime("InitLuaManager");
  MarkProgress(1400);
  // Before the call, because the scripts may report the login inside it.
  LoginModel::IsFinishedLogin = false;
  CallMainInit();
  LoadingLog("Lua MainInit Over");
  MarkTime("LuaMainInit");
  Startup::LoadingWatch::NoteWait("the scripts, which have not reported a login");
  while (!LoginModel::IsFinishedLogin) co_await Engine::EndOfFrame();
  LoadingLog("Finish Login Model Over");
  MarkProgress(2300);
}

Routine LoadingCtl::EnterOpeningScene() {
  constexpr double kLimitSeconds = 30;
  const double end = Engine::Clock::AwakeTime() + kLimitSeconds;
  while (!IsFightInControl() && Engine::Clock::AwakeTime() < end) co_await Engine::NextFrame();
  if (_fightGameClient) _fightGameClient->needPlayStartTimeline = false;
  if (!IsFightInControl()) co_return Debuger::LogError("The opening stage has not started within 30 seconds.");
  MavoGame::CGlobalCommonMgr::SwitchGameScene(false, -1);
}

Routine LoadingCtl::End() {
  if (_fightGameClient && _fightGameClient->needPlayStartTimeline) co_await EnterOpeningScene();
  MavoGame::GameServerManager::Instance()->PauseOrResume(true, false);
  MarkForCrashes("PauseOrResume");
  AssetUpdateManager::UpdateInterval = 200;
  AssetUpdateClient::SetSaveDiskCout(2);
  ReleaseMemory();
  MarkForCrashes("MVUtil.ReleaseMemory");
  co_await Engine::Seconds(0.05);

  BinDatabase::SetLoginOver(true);
  ProxyDeepLinkManager::OnGameLoadFinished();
  MarkForCrashes("ProxyDeepLinkManager.OnGameLoadFinished");
  co_await Engine::Seconds(0.05);

  SoundManager::Stop(kLoadingMusic, 1);
  MarkForCrashes("SoundManager.Stop");
  // This destroys the controller. The routine runs on to its end, but must not wait again.
  DestroyLogin();
  MarkForDevice("loading_close");
  MarkForCrashes("DestroyLogin");
  MarkProgress(2400);
  ProfileMgr::GetInstance().SetLoadEndTime(Engine::Clock::RealTime());
  MarkTime("End");
  MarkForCrashes("ProfileMgr.SetLoadEndTime");
  Startup::LoadingWatch::NoteEnd();
  if (AssetUpdateManager::HasNewerMeta()) SvrMetaManager::OfferReload();  // it came during this loading
}
