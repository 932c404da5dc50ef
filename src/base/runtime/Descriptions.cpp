/*
 * Lists members of the fight's managers, the log and the settings under the names by which
 * TypeInfo knows them. Each Describe fills the type object it is given, pairing a member or
 * function with a text. The compiler checks the members but not the texts, so renaming a member in
 * C++ leaves its described name as it was.
 */
#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/GlobleConfig.h"
#include "base/runtime/TimeScaleMgr.h"
#include "engine/values/TypeInfo.h"

namespace {

// The switches are atomic, so they cannot be described as fields.
template <std::atomic<bool>* Switch>
bool IsSet() {
  // The switch is a template argument, so a getter needs no parameter to know which flag it reads.
  return *Switch;
}
// The counterpart to IsSet; both are instantiated with the same switch to form one property.
template <std::atomic<bool>* Switch>
void Set(bool on) {
  *Switch = on;
}

}  // namespace

void Debuger::Describe(Engine::TypeInfo<Debuger>& type) {
  // The lambdas turn the Value into text first, since the log functions take a string_view.
  type.Method<[](const Engine::Value& message) { Debuger::Log(message.Text()); }>("Log")
      .Method<[](const Engine::Value& message) { Debuger::LogWarning(message.Text()); }>("LogWarning")
      .Method<[](const Engine::Value& message) { Debuger::LogError(message.Text()); }>("LogError")
      .Method<[](const Engine::Value& message) { Debuger::SaveLog(message.Text()); }>("SaveLog")
      .Property<&IsSet<&s_log_close>, &Set<&s_log_close>>("s_log_close")
      .Property<&IsSet<&s_logwarning_close>, &Set<&s_logwarning_close>>("s_logwarning_close")
      .Property<&IsSet<&s_logerror_close>, &Set<&s_logerror_close>>("s_logerror_close")
      .Property<&IsSet<&s_log_console>, &Set<&s_log_console>>("s_log_console");
}

namespace MavoGame {

void BaseSingleton::Describe(Engine::TypeInfo<BaseSingleton>& type) {
  type.Property<&BaseSingleton::AutoUpdate, &BaseSingleton::SetAutoUpdate>("AutoUpdate")
      .Method<&BaseSingleton::Init>("Init")
      .Method<&BaseSingleton::Update>("Update")
      .Method<&BaseSingleton::LateUpdate>("LateUpdate")
      .Method<&BaseSingleton::FixedUpdate>("FixedUpdate")
      .Method<&BaseSingleton::Destroy>("Destroy");
}

void CFrameEvent::Describe(Engine::TypeInfo<CFrameEvent>& type) {
  type.Field<&CFrameEvent::curTime>("curTime")
      .Field<&CFrameEvent::maxTime>("maxTime")
      .Field<&CFrameEvent::isPause>("isPause")
      .State<&CFrameEvent::endEvent>("endEvent");
}

void CFrameTimeMgr::Describe(Engine::TypeInfo<CFrameTimeMgr>& type) {
  // Instance gives null until CreateInstance has run. Step is not listed by itself, but the base
  // describes FixedUpdate, which calls Step while m_stepsByRegistry is on.
  type.Base<BaseSingleton>()
      .Property<&CFrameTimeMgr::Instance>("Instance")
      .Method<&CFrameTimeMgr::CreateInstance>("CreateInstance")
      .Method<&CFrameTimeMgr::RegisterEvent>("RegisterEvent")
      .Method<&CFrameTimeMgr::UnRegisterEvent>("UnRegisterEvent")
      .Method<&CFrameTimeMgr::GetEventData>("GetEventData")
      .Method<&CFrameTimeMgr::PauseEvent>("PauseEvent")
      .Method<&CFrameTimeMgr::ResumeEvent>("ResumeEvent")
      .Method<&CFrameTimeMgr::ClearAllEvents>("ClearAllEvents");
}

void TimeScaleMgr::Describe(Engine::TypeInfo<TimeScaleMgr>& type) {
  type.Base<BaseSingleton>()
      .Property<&TimeScaleMgr::Instance>("Instance")
      .Method<&TimeScaleMgr::CreateInstance>("CreateInstance")
      .Method<&TimeScaleMgr::SetTimeScale>("SetTimeScale")
      .Method<&TimeScaleMgr::TweenTimeScale>("TweenTimeScale");
}

void FG_EventSystemMgr::Describe(Engine::TypeInfo<FG_EventSystemMgr>& type) {
  // This class is no BaseSingleton, and its Instance never gives null, so there is no
  // CreateInstance to list.
  type.Property<&FG_EventSystemMgr::Instance>("Instance")
      .Method<&FG_EventSystemMgr::AddListener>("AddListener")
      .Method<&FG_EventSystemMgr::RemoveListener>("RemoveListener")
      .Method<&FG_EventSystemMgr::DispatchEvent>("DispatchEvent")
      .Method<&FG_EventSystemMgr::Reset>("Reset");
}

}  // namespace MavoGame

// Described only so that tests put the settings back; scripts don't see them.
void MavoGame::GlobleConfig::Describe(Engine::TypeInfo<GlobleConfig>& type) {
  // Not hidden, unlike the settings from m_logicState on: scripts pass this address and port to
  // BattleNetRunTime.Conn.
  type.Field<&s_frameServerIP>("s_frameServerIP");
  type.Field<&s_frameServerPort>("s_frameServerPort");
  type.Field<&m_logicState>("m_logicState").Hidden();
  type.Field<&m_gameState>("m_gameState").Hidden();
  type.Field<&m_downLoadType>("m_downLoadType").Hidden();
  type.Field<&s_fileServerIP>("s_fileServerIP").Hidden();
  type.Field<&s_fileServerPort>("s_fileServerPort").Hidden();
  // The prefix belongs to ExportDefine, which has no description of its own, and so is listed with
  // these settings.
  type.Field<&ExportDefine::m_prefix>("m_prefix").Hidden();
}
