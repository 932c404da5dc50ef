#include "startup/loading/LoadingCtl.h"

#include <algorithm>
#include <utility>

#include "assets/update/AssetDownloadManager.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/account/LoginModel.h"
#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "core/bus/MsgManager.h"
#include "core/settings/Const.h"
#include "core/text/Times.h"
#include "data/servertables/BinDatabase.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/device/Guarded.h"
#include "engine/device/Work.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/Client.h"
#include "net/http/NetHttp.h"
#include "services/reports/CrashReportAgentManager.h"
#include "startup/loading/Gates.h"
#include "startup/loading/LoadingView.h"
#include "startup/loading/LoadingWatch.h"
#include "startup/loading/Marks.h"
#include "startup/loading/StartSteps.h"
#include "startup/windows/ErrorCtl.h"
#include "ui/root/windows/MVUIManager.h"

using Engine::Routine;
using Engine::Table;

namespace {

constexpr std::string_view kLoadingWindow = "Loading_uiwindow";
constexpr double kDownloadPollSeconds = 0.05;

std::string SizesInMegabytes(int64_t loaded, int64_t total) {
  constexpr float kMegabyte = 1048576;
  return Engine::Format("   {0:F2}MB/{1:F2}MB", static_cast<float>(loaded) / kMegabyte,
                        static_cast<float>(total) / kMegabyte);
}

// A finished phase is exactly at its maximum. The sequence waits for that value, and rounding could stay just below it.
float ProgressOfPhase(float minimum, float maximum, int64_t loaded, int64_t total) {
  if (loaded >= total) return maximum;
  return minimum + (maximum - minimum) / static_cast<float>(total) * static_cast<float>(loaded);
}

}  // namespace

void LoadingCtl::Init() {
  MsgManager::AddListener("system:game_load", "Loading:action_open", true);
}

void LoadingCtl::LoadMainScenFinish() {
  m_load_finish = true;
  Const::IS_IN_GAME = true;
}

void LoadingCtl::SetCrashInfo() {
  using Crashes = CrashReportAgentManager;
  const std::string user =
      Engine::Format("mv5-{0}-{1}", UrlReplaceModel::GetEnvName(), UtilUserData::NumberOnServer(BinDatabase::UserId()));
  Crashes::SetUserId(user);
  Crashes::SetCustomKey("User Id", user);
  Crashes::SetCustomKey("Server Id", Engine::ToText(BinDatabase::ServerId()));
  // The server may send any number, and a report is no reason to stop the start.
  Engine::Guarded([] { Crashes::SetCustomKey("Login Time", SecToYMDHMS(UtilUserData::LoginTime / 1000)); });
  Crashes::SetCustomKey("Meta Version", SvrMetaManager::MetaVersion());
  Crashes::SetCustomKey("Loading Times", Engine::ToText(Const::LoadingTimes));
}

void LoadingCtl::OnReload() {
  const Engine::Node* window = MVUIManager::GetWindow(kLoadingWindow);
  if (auto* controller = window ? window->Get<LoadingCtl>() : nullptr) controller->StopSequence();
}

// ---- Actions ----

Routine LoadingCtl::action_init(Table param) {
  ++Const::LoadingTimes;
  if (const Engine::Node* node = Engine::Scene::Find("FightGame")) _fightGameClient = node->Get<MavoGame::Client>();
  co_await WindowBaseCtl::action_init(param);
}

void LoadingCtl::StopSequence() {
  m_sequence.Stop();
  StopRoutines("action_check_progress");
  StopRoutines("CheckIpAvailable");
}

Routine LoadingCtl::action_open(Table param) {
  StopSequence();
  m_sequence = StartRoutine(RunSequence(param));
  co_await m_sequence;
}

Routine LoadingCtl::action_error_commit(Table) {
  MsgManager::Broadcast("Loading:action_open", Table());
  co_return;
}

// Whoever comes back from the page finds the gate's dialog again, or the game once the gate is open. A reload also
// forgets the table that has closed it.
Routine LoadingCtl::LeaveFor(Startup::Gate gate) {
  Startup::OpenUpdatePage(gate);
  MsgManager::Broadcast("system:reload");
  co_return;
}

Routine LoadingCtl::action_force_update_call_back(Table) {
  return LeaveFor(Startup::Gate::Maintenance);
}

Routine LoadingCtl::action_force_update_new_call_back(Table) {
  return LeaveFor(Startup::Gate::ForceUpdate);
}

Routine LoadingCtl::action_sub_force_update_call_back(Table) {
  return LeaveFor(Startup::Gate::SubForceUpdate);
}

Routine LoadingCtl::action_anim_event(Table) {
  m_is_animation_finish = true;
  co_return;
}

// ---- Progress ----

void LoadingCtl::ShowProgress(const Table& param, float progress, float limit) {
  AddParam(param, "progress", progress);
  AddParam(param, "max_progress", limit);
  AddParam(param, "rate", ProgressSpeed);
  RenderView(param);
}

Routine LoadingCtl::action_check_progress(Table param) {
  const float minimum = param.Get("cur_min_progress").AsFloat().value_or(0);
  const float maximum = param.Get("cur_max_progress").AsFloat().value_or(0);
  const int32_t label = param.Get("lb_id").AsInt32().value_or(0);

  bool isFinished = AssetUpdateManager::IsFinishedBaseUpdate();
  if (isFinished) {
    ShowProgress(param, maximum, maximum);
    co_await Engine::Seconds(kDownloadPollSeconds);
  }
  for (int64_t loaded = 0; !isFinished;) {
    int64_t downloaded = 0, total = 0;
    AssetUpdateManager::GetUpdateProgress(downloaded, total);
    // A transfer that starts again loses its bytes, but the bar must not go back.
    loaded = std::min(total, std::max(downloaded, loaded));
    AddParam(param, "loaded_size", loaded);
    AddParam(param, "total_size", total);
    AddParam(param, "extra_info", SizesInMegabytes(loaded, total));
    AddParam(param, "tip_label", LoginModel::GetLoginAccountLabel(label));
    const float progress = ProgressOfPhase(minimum, maximum, loaded, total);
    ShowProgress(param, progress, progress);
    isFinished = AssetUpdateManager::IsFinishedBaseUpdate();
    co_await Engine::Seconds(kDownloadPollSeconds);
  }
  m_download_finish = true;
}

void LoadingCtl::StartPhase(float from, float to) {
  constexpr int32_t kLoadingLabel = 62079;
  // The reporter of a phase that had nothing to do is still waiting, and would declare this one finished.
  StopRoutines("action_check_progress");
  m_download_finish = false;
  MsgManager::Broadcast("Loading:action_check_progress",
                        {{"cur_min_progress", from}, {"cur_max_progress", to}, {"lb_id", kLoadingLabel}});
}

// A full bar is not enough: it counts bytes that are not yet verified and saved. Content that can't be had, because
// somebody has withdrawn or moved it, is given up for a newer version, and a doubtful list of files for the package's
// own: the loading begins anew.
Routine LoadingCtl::WaitForPhase(float target) {
  for (bool isOver = false, isGivenUp = false; !isOver;) {
    const bool isStuck = !AssetUpdateManager::RefusedFiles().empty() || AssetDownloadManager::IsInOutage();
    if (!isGivenUp && (AssetUpdateManager::HasDoubts() || (isStuck && AssetUpdateManager::HasNewerMeta()))) {
      isGivenUp = true;
      Engine::Post([] { MsgManager::Broadcast("system:reload"); });  // which ends this routine
    }
    isOver = m_download_finish && AssetUpdateManager::IsFinishedBaseUpdate();
    co_await Engine::Seconds(kDownloadPollSeconds);
  }
  co_await WaitProgress(target);
}

Routine LoadingCtl::WaitProgress(float value) {
  const Engine::Ref<LoadingView> view = GetNode().Get<LoadingView>();
  while (view && view->IsActiveAndEnabled() && LoadingView::s_ProgressValue < value) co_await Engine::NextFrame();
}

// ---- Errors ----

void LoadingCtl::SetErrorWindow(int32_t ret) {
  constexpr int32_t kCheckAddress = 43000;
  if (ret == kCheckAddress) {
    StartRoutine("CheckIpAvailable", {});
    return;
  }
  m_addressPause = 0;
  std::string text = LoginModel::GetAccountErrLabel(ret);
  if (!Const::IS_RELEASE) text += ", error code:" + Engine::ToText(ret);
  StopAtDialog(text, "Loading:action_error_commit");
}

// The server goes on asking for the address while the service that tells it is down. The first time there is no pause.
Routine LoadingCtl::CheckIpAvailable() {
  constexpr double kFirstPause = 1, kLongestPause = 60;
  constexpr int32_t kWaitingForAddress = 62080;
  Startup::LoadingWatch::NoteWait("the service for the player's public address");
  co_await NetHttp::SendUrlReq();
  const double pause = std::exchange(m_addressPause, std::clamp(2 * m_addressPause, kFirstPause, kLongestPause));
  if (pause > 0) {
    if (auto* view = GetNode().Get<LoadingView>()) view->ShowWait(LoginModel::GetLoginAccountLabel(kWaitingForAddress));
    co_await Engine::Seconds(pause);
  }
  co_await action_error_commit(Table());
}

void LoadingCtl::StopAtDialog(const std::string& text, const std::string& callback) {
  m_isStopped = true;
  Startup::LoadingWatch::NoteDialog(text);  // the content may have no dialog
  ErrorCtl::Show(text, callback);
}

// The routine has logged its error. What it had started is in an unknown state, so the way on is a reload.
void LoadingCtl::StopIfFailed(const Routine& routine) {
  constexpr int32_t kNoLabel = -1;
  if (!Engine::RoutineHandle(routine.State()).HasFailed()) return;
  StopAtDialog(LoginModel::GetAccountErrLabel(kNoLabel), "Error:action_err_reload");
}

// ---- Single steps ----

void LoadingCtl::LoadConfigByAB() {
  Startup::LoadFightTables();
}

void LoadingCtl::InitFightGame() {
  Startup::StartFightMode(_fightGameClient);
}

void LoadingCtl::DestroyLogin() {
  MsgManager::Broadcast("Loading:action_close", Table());
  MVUIManager::RemoveWindow(kLoadingWindow);
}

void LoadingCtl::LoadingLog(const std::string& log) {
  Startup::MarkTrack(log);
}
