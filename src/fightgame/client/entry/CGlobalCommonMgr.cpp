/*
 * Moves the game between city and fight by switching camera, audio listener and map together and
 * telling the scripts, and takes the fight down when the scripts are reloaded. The rest is
 * stateless: skill lookups go on to StageTables, settings are read from a table fetched anew for
 * each call, and the time texts share one formatter for hours, minutes and seconds.
 */
#include "fightgame/client/entry/CGlobalCommonMgr.h"

#include "assets/audio/SoundManager.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/values/DateTime.h"
#include "engine/values/Format.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/sim/stage/StageTables.h"
#include "framework/config/csv/CsvMgr.h"
#include "framework/config/stage/SystemParamCsv.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "telemetry/ProfileMgr.h"

namespace MavoGame {
namespace {

// Turns one listener on and the other off in the same call, so city and fight are never both heard
// through this switch.
void ListenInCity(bool isSLG) {
  SoundManager::SetAudioListenerEnable(isSLG);
  FightScreens::Current().SetAudioListenerEnable(!isSLG);
}

std::shared_ptr<SystemParamCsv> SystemParameters() {
  return CsvMgr::Instance()->GetCsv<SystemParamCsv>(eAC_systemparam);
}

// `seconds` is the whole span, from which minutes and seconds are cut; 3725 gives 02 and 05. The
// hours come separately because one caller wraps them at 24 and the other doesn't.
std::string ClockText(int64_t hours, int64_t seconds) {
  return Engine::Format("{0:00}:{1:00}:{2:00}", hours, seconds / 60 % 60, seconds % 60);
}

}  // namespace

// The second parameter is not read. On the way to the city the exit event is dispatched before the
// map is left; on the way to the fight only the Lua timelines are closed, if there is a manager
// for them.
void CGlobalCommonMgr::SwitchGameScene(bool isSLG, int32_t) {
  using enum EnumFGNotifyLuaAction;
  FightScreens::Current().SwitchCamera(isSLG);
  UtilFGNotifyLua::NotifyLua(EnumFGNotifyLuaKey::user, isSLG ? action_open_maincity : action_close_maincity, "");
  if (isSLG) FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::ExitFightGame, {});
  ListenInCity(isSLG);
  if (isSLG) {
    FGLua::ForceLeaveMapDestroy(true, false);
  } else if (TimelineManager* timelines = TimelineManager::Instance()) {
    timelines->CloseAllLuaTimeline();
  }
}

void CGlobalCommonMgr::OnReload() {
  // A failing script must not keep the mode from ending.
  if (TimelineManager* timelines = TimelineManager::Instance()) Engine::Guarded([&] { timelines->CloseAllTimeline(); });
  // Guarded by itself, so that a failure in the timelines above doesn't skip it. Both steps may
  // still run scripts, so the Lua side is destroyed only after them.
  Engine::Guarded([] { FGLua::ForceLeaveMapDestroy(true, false); });
  FGLua::OnLuaDestroy();
  GameServerManager::Instance()->EndSession();
  // These two outlive the reload, and would keep the old scripts alive and running.
  GameServerManager::Instance()->OnFrameDone.Clear();
  if (BattleNetRunTime* connection = BattleNetRunTime::Instance()) connection->OnLobbyMessage.Clear();
  FightScreens::Current().SwitchCamera(true);
  ListenInCity(true);
  ProfileMgr::GetInstance().OnReload();
  FightScreens::Current().OnReload();
}

std::shared_ptr<SkillCsvInfo> CGlobalCommonMgr::GetCSVSkill(int32_t nSkillID) {
  return StageTables::GetCSVSkill(nSkillID);
}

std::shared_ptr<SkillDataCsvInfo> CGlobalCommonMgr::GetCSVSkillData(int32_t dataId) {
  return StageTables::GetCSVSkillData(dataId);
}

bool CGlobalCommonMgr::TrygetSystemParamByInt(std::string_view id, int32_t& ret) {
  const auto table = SystemParameters();
  // The result tells only whether the table exists: an unknown key still returns true, with the
  // default in `ret`.
  ret = table ? table->GetSystemParamNumValue(id, 0) : 0;
  return table != nullptr;
}

bool CGlobalCommonMgr::TrygetSystemParamByStr(std::string_view id, std::string& ret) {
  const auto table = SystemParameters();
  ret = table ? table->GetSystemParamStrValue(id, "") : "";
  return table != nullptr;
}

std::string CGlobalCommonMgr::Span2Str(int64_t ticks) {
  // For 93784 seconds, days is 1, the hours are 26 % 24 = 2, and the text ends in 02:03:04. Under
  // one day the day part is left out.
  const int64_t seconds = ticks / Engine::DateTime::kTicksPerSecond, days = seconds / (24 * 3600);
  return (days >= 1 ? Engine::Format("{0}天 ", days) : "") + ClockText(seconds / 3600 % 24, seconds);
}

std::string CGlobalCommonMgr::ServerTime2Str(int64_t t) {
  const int64_t utc = Engine::DateTime::FromUnixSeconds(t).UnixSeconds();
  // The offset is asked for the given moment, not for now, so a date in summer time keeps its own
  // offset.
  return Engine::DateTime::FromUnixSeconds(utc + Engine::Clock::UtcOffsetSeconds(utc)).Text("MM/dd/yyyy HH:mm:ss");
}

std::string CGlobalCommonMgr::GetTimeStringFromSeconds(int32_t seconds) {
  // The hours are not wrapped here: 90000 seconds give "25:00:00".
  if (seconds >= 3600) return ClockText(seconds / 3600, seconds);
  return Engine::Format("{0:00}:{1:00}", seconds / 60, seconds % 60);
}

std::string CGlobalCommonMgr::GetTimeStringFromFrameCount(int32_t frameCount) {
  // Widened before the multiplication, since the milliseconds of a high frame count don't fit into
  // 32 bits. The division drops a part of a second.
  return GetTimeStringFromSeconds(static_cast<int32_t>(int64_t{frameCount} * kFrameMs / 1000));
}

}  // namespace MavoGame
