/*
 * Starts the game, and restarts it in place, by running fixed lists of named steps. A start goes
 * from OnStart to StartNow, which runs the start steps, adds two listeners and ends in
 * GameStartLoad, where the installed script start, the debug menu or the loading takes over. A
 * reload goes through ReloadCoroutine, which ends the scripts, to aciton_handle_reload, which
 * takes the managers down and calls OnStart again. m_isReloading is set for all of that, so that
 * two restarts can't overlap.
 */
#include "app/GameMain.h"

#include <utility>

#include "app/ScriptStart.h"
#include "app/StepList.h"
#include "assets/bundles/GoogleAssetMgr.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/FightDebuger.h"
#include "core/account/UrlReplaceModel.h"
#include "core/account/UtilUserData.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "core/device/DeviceManager.h"
#include "core/device/GameUtil.h"
#include "core/lua/LuaManager.h"
#include "core/scene/SceneColours.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/content/Instantiate.h"
#include "engine/content/RenewResources.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitEvents.h"
#include "engine/pointer/Pointers.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/Scene.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "framework/runtime/FightManagers.h"
#include "services/device/AIHelpUtil.h"
#include "services/device/NotificationUtil.h"
#include "services/purchases/IapManager.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/loading/LoadingWatch.h"
#include "telemetry/LogManager.h"
#include "ui/facade/canvas/Windows.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/older/WindowManager.h"
#include "worldmap/looks/GlobalColor.h"
#include "worldmap/map/MVMapUtil.h"

using Engine::Scene;

namespace {

void SetFrameRate() {
  if (Const::IsSetFrameRateManually) return;  // the debug menu's rate survives a reload
  // This has to come first, since the next line passes on the rate that it settles.
  Const::InitFrameRate();
  Engine::Clock::SetTargetFrameRate(Const::FrameRate);
}

void SetLogSwitches() {
  Debuger::s_log_close = Const::LOG_CLOSE;
  Debuger::s_logwarning_close = Const::LOG_CLOSE;
  Debuger::s_logerror_close = Const::LOG_CLOSE;
  // This switch has the opposite sense of the three above: with LOG_CLOSE true they become true
  // and this one false.
  MavoGame::Debuger::EnableLog = !Const::LOG_CLOSE;
}

// StartNow runs these at the first start and again after each reload, so a step added here must
// bear being repeated in one process.
constexpr StepList::Step kStartSteps[] = {
    {"Const::SetContent", Const::SetContent},
    {"ConfigUtil::Init", ConfigUtil::Init},
    {"DeviceManager::SetDeviceLevel", DeviceManager::SetDeviceLevel},
    {"Frame rate", SetFrameRate},
    {"sdk_init", [] { LogManager::CBLog(CB_LOG_TYPE::LOADING, "sdk_init", "", true, true); }},
    {"Log switches", SetLogSwitches},
    {"Manager::Init", Manager::Init},
    {"Customer support", AIHelpUtil::InitAIHelp},
};

// These run while the script state still exists, before LuaManager::UnInit.
constexpr StepList::Step kScriptEndSteps[] = {
    {"LoadingCtl::OnReload", LoadingCtl::OnReload},
    {"MVUINew::AddReloadBackground", MVUINew::AddReloadBackground},
    {"CGlobalCommonMgr::OnReload", MavoGame::CGlobalCommonMgr::OnReload},
    {"BinDatabase::UnInit", BinDatabase::UnInit},
    {"Login time", [] { UtilUserData::LoginTime = 0; }},
    // Scripts and nodes that are about to be destroyed are listening there.
    {"ModelReload::UICameraRelease", Engine::KitEvents::ClearGlobal},
};

// This is a list of its own because its place is between UnInit and LuaDispose of the scripts, and
// it is left out when there is no LuaManager.
constexpr StepList::Step kWindowEndSteps[] = {
    {"WindowManager::UnInit", WindowManager::UnInit},
};

// These run after the scripts are disposed of and right before OnStart, so what they reset is
// fresh for the start steps.
constexpr StepList::Step kEndSteps[] = {
    {"ConfigUtil::Init", ConfigUtil::Init},
    {"IapManager::UnInit", IapManager::UnInit},
    {"Manager::UnInit", Manager::UnInit},
    {"MVMapUtil::UnInit", MVMapUtil::UnInit},
    {"UtilUserData::Init", UtilUserData::Init},
    {"FG_EventSystemMgr::Reset", [] { MavoGame::FG_EventSystemMgr::Instance()->Reset(); }},
    {"ReleaseFightContent", MavoGame::ReleaseFightContent},
    {"GoogleAssetMgr::OnReload", GoogleAssetMgr::OnReload},
    {"RenewResources", Engine::RenewResources},
    {"LogManager", [] { Destroy(Scene::Find("LogManager")); }},
    {"reward_root", [] { Destroy(Scene::Find("reward_root")); }},
    // The scripts may have ended in a pause or in slow motion.
    {"Running clock", [] { Engine::Clock::SetTimeScale(1); }},
};

// Sets a flag for its own lifetime, however the routine that holds it ends.
class During {
 public:
  explicit During(bool& flag) : m_flag(flag) { m_flag = true; }
  ~During() { m_flag = false; }
  // A copy would clear the flag at its own end, while the routine is still running.
  During(const During&) = delete;
  During& operator=(const During&) = delete;

 private:
  // The flag must outlive this object, which writes to it once more at its end.
  bool& m_flag;
};

}  // namespace

void GameMain::OnCreated() {
  GameUtil::SetIsPlaying(true);
  InitSceneGlobalColor();
  GlobalColor::SetGlobalColorDefault();
  Engine::RenderPipeline::SetCurrent(Engine::Resources::Load<Engine::RenderPipeline>("Main"));
  const auto* cameras = Engine::Resources::Load<Engine::Template>("BaseCameraRoot");
  // The error is only logged: OnStart doesn't depend on the cameras and starts the managers all
  // the same.
  if (!cameras) return Engine::Log::Error("The content has no BaseCameraRoot.");
  Engine::Instantiate(*cameras)->SetName("BaseCameraRoot");
}

void GameMain::OnStart() {
  Engine::SceneSettings::current.fog = false;
  Engine::Screen::current.sleepTimeout = -1;
  // A start that is still under way is stopped first, so that no two of them run side by side.
  StopRoutines("StartNow");
  StartRoutine("StartNow", {});
}

void GameMain::OnPaused(bool isPaused) {
  Engine::Pointers::SetFocus(!isPaused);
  if (!isPaused) NotificationUtil::ResetBadgeNumber();
}

void GameMain::OnQuitting() {
  GameUtil::SetIsPlaying(false);
}

// It is a routine without any wait: the steps, the listeners and the loading follow each other
// with no frame in between.
Engine::Routine GameMain::StartNow() {
  StepList{"GameMain::StartNow", kStartSteps}.Run();
  // The managers' teardown has removed the listeners of the last start.
  MsgManager::AddListener(MsgHelper::Action("system", "reload"), this, &GameMain::Reload);
  MsgManager::AddListener(MsgHelper::Action("system", "loadingover"), this, &GameMain::OnLoadingOver);
  // This comes last, so that both listeners are in place before the loading or the scripts can
  // send their messages.
  GameStartLoad();
  co_return;
}

void GameMain::GameStartLoad() {
  if (Const::IS_RELEASE) UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::online;
  // The menu is due once. In a test build the first call finds GAME_INIT_FINISH false, sets it and
  // gets true here; the call after a reload finds it set and gets false. A release build stops at
  // the first condition and leaves the flag as it is.
  const bool isMenuDue = !Const::IS_RELEASE && !std::exchange(Const::GAME_INIT_FINISH, true);
  // An installed script start replaces the loading: neither the watch begins nor is
  // "system:game_load" sent.
  if (ScriptStart::IsInstalled()) return ScriptStart::Run();

  Startup::LoadingWatch::Begin();
  if (isMenuDue) {
    Startup::LoadingWatch::NoteWait("the debug menu");
    MsgManager::Broadcast(MsgHelper::Action("AMeau", "action_open"));
    // The debug menu sends the other message when the tester has chosen. Content without a menu loads all the same.
    if (MVUIManager::GetWindow("AMeau_uiwindow")) return;
  }
  MsgManager::Broadcast(MsgHelper::Action("system", "game_load"), Engine::Table());
}

void GameMain::Reload() {
  // A request during a restart is dropped, not kept for later.
  if (!m_isReloading) StartRoutine("ReloadCoroutine", {});
}

void GameMain::OnLoadingOver() {
  LuaManager::ReleaseCachedLuaEnv();
}

Engine::Routine GameMain::ReloadCoroutine() {
  const During reloading(m_isReloading);
  StepList{"GameMain::ReloadCoroutine", kScriptEndSteps}.Run();
  const Engine::Node* game = Scene::Find("Game");
  // Without the node or its LuaManager both blocks below are skipped, and with them the window
  // step and the wait for the next frame.
  const Engine::Ref<LuaManager> scripts = game ? game->Get<LuaManager>() : nullptr;
  if (scripts) {
    scripts->UnInit();
    StepList{"After the scripts", kWindowEndSteps}.Run();
    co_await Engine::NextFrame();
  }
  // This is asked again because a frame has passed, in which the component may have gone.
  if (scripts) {
    scripts->LuaDispose();
    Destroy(scripts);
  }
  // Waiting here keeps the guard above alive through the second half. Without the wait the flag
  // would be cleared while the managers still have to go down.
  co_await StartRoutine("aciton_handle_reload", {});
}

Engine::Routine GameMain::aciton_handle_reload() {
  // The managers stay until the end of the frame, so that its other work can still use them.
  co_await Engine::EndOfFrame();
  StepList{"GameMain::aciton_handle_reload", kEndSteps}.Run();
  OnStart();
}
