/*
 * Describes the client's entry classes to the engine's type information, so that their members can
 * be reached by name at run time. Each Describe lists member pointers; where a string is given as
 * well, that string is the name. DescribeClientEntry then hands the classes to the registry.
 * Nothing here runs game logic, but a member that is renamed or dropped from a list changes what
 * can be reached by name.
 */
#include "engine/render/PipelineSettings.h"
#include "engine/scene/Node.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/CTimeEventMgr.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/GameClientMgr.h"
#include "fightgame/client/entry/JoystickComponent.h"
#include "fightgame/client/entry/ResPreloadChecker.h"
#include "fightgame/client/entry/SceneQualityMgr.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/entry/TimelineParts.h"
#include "fightgame/sim/Describing.h"
#include "framework/config/combat/SkillTables.h"
#include "framework/runtime/DescribeManager.h"

namespace MavoGame {

// m_FreeMode is described twice, under its own name and as "isFreeMode", and both lead to the same
// field. The device level and frame time are private and go out through their getters alone.
// QuitApplication is hidden but has to stay, because Quit() hands this very name to CallLater.
void Client::Describe(Engine::TypeInfo<Client>& type) {
  using T = Client;
  DescribeMembers<&T::isFightScene, &T::isTestMode, &T::test_ABTest, &T::EnableGameArchive, &T::DefaultEnterMainCity,
                  &T::isLoadingEnd, &T::needPlayStartTimeline, &T::m_DefaultStageId, &T::m_cd, &T::m_mobaCameraFov,
                  &T::m_skillStartTime, &T::m_skillEndTime, &T::CameraOffset, &T::RunOffset, &T::ShootOffset,
                  &T::RotateY, &T::CameraUseAnimator, &T::HPFollowSpeed, &T::IsOpenBlurryMask, &T::TestPara,
                  &T::TestTempPara, &T::OpenRealtimeShadow, &T::UseLocalAB, &T::m_FreeMode, &T::m_client,
                  &T::SelectCharacterIndex>(type)
      .State<&T::m_FreeMode>("isFreeMode")
      .State<&T::m_gameinit>("m_gameinit")
      .State<&T::m_uiResInit>("m_uiResInit")
      .Property<&T::DeviceLevel>("DeviceLevel")
      .Property<&T::FrameTime>("FrameTime")
      .Method<&T::QuitApplication>("QuitApplication")
      .Hidden();
  // Static functions such as Inst stand in one list with those that need an object. InitUI and
  // InitDeviceLevel are left out; Inst() runs them when it first finds the client.
  DescribeMembers<&T::Inst, &T::Init, &T::PerformanceSettings, &T::ClearGameArchive, &T::ClearLuaFG_Config_Cache,
                  &T::Quit, &T::SetRealtimeShadowFollowTarget, &T::StatVideo1Event, &T::StatVideo2Event,
                  &T::StatTimeline3Event, &T::StatAMoveToTable, &T::StatBMoveToTable, &T::StatAWareHouseTimelineEvent,
                  &T::StatBWareHouseTimelineEvent, &T::StatMotorPassEvent>(type);
}

void EditClient::Describe(Engine::TypeInfo<EditClient>& type) {
  using T = EditClient;
  // Instance is a static function but is described as a property, so it is read like a value,
  // whereas Client::Inst is listed as a function.
  DescribeMembers<&T::showCell, &T::m_EditClient, &T::m_EditorType, &T::OnMapLoaded>(type)
      .State<&T::Procedure>("Procedure")
      .Property<&T::Instance>("Instance");
}

void ClientInit::Describe(Engine::TypeInfo<ClientInit>& type) {
  using T = ClientInit;
  // The constructor without arguments lets an object be made through the description. Client and
  // EditClient have none here, being components that sit on nodes.
  DescribeMembers<&T::isFirstLoading, &T::isFirstPreload, &T::Init, &T::InitListener, &T::InitBaseConfig,
                  &T::OnResInfoLoaded, &T::OnPreloadEnd, &T::SetCurPercent, &T::GetValidOcc, &T::Update>(type)
      .Constructor<>();
}

void GameClientMgr::Describe(Engine::TypeInfo<GameClientMgr>& type) {
  using T = GameClientMgr;
  // Instance is named by hand here, while the classes described with DescribeManager in this file
  // pass no such property.
  DescribeMembers<&T::InitClientLogic, &T::Update, &T::Stop, &T::UnClientLogice>(type).Property<&T::Instance>(
      "Instance");
}

void BattleNetRunTime::Describe(Engine::TypeInfo<BattleNetRunTime>& type) {
  using T = BattleNetRunTime;
  // Reconnect stands apart from the list so that Defaults(false) follows it directly and fills
  // bShutConnect. The default in the header doesn't help, because a pointer to a function carries
  // no default arguments. Reset and FixedUpdate are not described, so the stepping of the
  // connection stays with the program.
  DescribeManager<&T::Conn, &T::Stop, &T::AutoConnect, &T::SendMessage, &T::IsConnected, &T::IsInterrupted,
                  &T::HasGivenUp, &T::GetState>(type)
      .Method<&T::Reconnect>("Reconnect")
      .Defaults(false)
      .State<&T::OnLobbyMessage>("OnLobbyMessage")
      // Has no effect.
      .Extension<[](T&) {}>("Lua_SendMessage")
      // Has no effect.
      .Extension<[](T&) {}>("RecvHeartBeatTime");
}

void CGlobalCommonMgr::Describe(Engine::TypeInfo<CGlobalCommonMgr>& type) {
  using T = CGlobalCommonMgr;
  // SwitchGameScene has to stay last: Defaults(-1) belongs to the entry before it and stands for
  // lastMapId. If GetCSVSkill were moved to the end, its skill id would get the -1 instead.
  DescribeMembers<&T::OnReload, &T::GetCSVSkill, &T::GetCSVSkillData, &T::TrygetSystemParamByInt,
                  &T::TrygetSystemParamByStr, &T::Span2Str, &T::ServerTime2Str, &T::GetTimeStringFromSeconds,
                  &T::GetTimeStringFromFrameCount, &T::SwitchGameScene>(type)
      .Defaults(-1);
}

void CTimeEvent::Describe(Engine::TypeInfo<CTimeEvent>& type) {
  using T = CTimeEvent;
  // CTimeEventMgr reads these fields anew on each update, so a change to an event got from
  // GetEvent works from the next one on. Setting m_fDueTime to 5, for instance, holds the event
  // back for five seconds.
  DescribeMembers<&T::m_uiID, &T::m_iIterations, &T::m_fInterval, &T::m_fDueTime, &T::m_fLifeTime, &T::m_fLeftLifeTime,
                  &T::m_isPaused>(type)
      .State<&T::m_kFunction>("m_kFunction")
      .State<&T::m_objArguments>("m_objArguments");
}

void CTimeEventMgr::Describe(Engine::TypeInfo<CTimeEventMgr>& type) {
  using T = CTimeEventMgr;
  // Update is left out, since a second call in a frame would count its delta twice, both for the
  // events and for the server clock. m_disTime is the one data member listed; the events
  // themselves are reached through GetEvent.
  DescribeManager<&T::m_disTime, &T::RegisterEvent, &T::ResetEvent, &T::UnRegisterEvent, &T::PauseEvent, &T::GetEvent,
                  &T::RemoveAllDelayEventList, &T::Clear, &T::UnInitModule, &T::SetServerTime,
                  &T::GetServerTickCountTime, &T::SetServerGameTime, &T::GetServerGameTime, &T::IsGameTimeDay,
                  &T::UpdateServerGameTime, &T::GetCurTime, &T::getNowTick, &T::TransformServerTimeToDateTime,
                  &T::ChangeServerTime2Data, &T::ChangeServerTime2DataSimple>(type);
}

void Stat::CreateUIDJsonParam::Describe(Engine::TypeInfo<CreateUIDJsonParam>& type) {
  using T = CreateUIDJsonParam;
  // It is plain data that can be made empty through its constructor and then filled field by
  // field.
  DescribeMembers<&T::ctime, &T::user_type, &T::device_level>(type).Constructor<>();
}

void Stat::Describe(Engine::TypeInfo<Stat>& type) {
  // The names stand without a class in front, which the language allows only for static members.
  // One that needs an object would have to be written as &Stat::Name.
  DescribeMembers<&TrackFacebookEvent, &TrackEventAlpha, &GetKey, &InitUID, &GetUID, &GetABTest, &IsRPG2Boss, &IsBTest,
                  &IsOpenBattleSuccessView, &GetRPG2MapId, &GetRPG3MapId>(type);
}

void JoystickComponent::Describe(Engine::TypeInfo<JoystickComponent>& type) {
  using T = JoystickComponent;
  // The last two are given with their names as text, so renaming either field leaves its described
  // name as it was unless the string is changed too.
  DescribeMembers<&T::JoystickScript, &T::Mask1, &T::Init, &T::ShowJoystick, &T::HideJoystick, &T::ActiveJoystick,
                  &T::DisActiveJoystick, &T::BindJoystickExecuted, &T::UnBindJoystickExecuted, &T::SetJoystickAlpha,
                  &T::FadeJoystick>(type)
      .State<&T::tapGesture>("tapGesture")
      .State<&T::JoystickExecuted>("JoystickExecuted");
}

void TimelineEventTrack::Describe(Engine::TypeInfo<TimelineEventTrack>& type) {
  // Only the base is stated, which ties the class to the engine's timeline tracks; it describes no
  // members of its own.
  type.Base<Engine::TimelineTrack>();
}

void EventPlaybelAsset::Describe(Engine::TypeInfo<EventPlaybelAsset>& type) {
  // Base() is evaluated first and returns the description that the member is then added to, so the
  // base is known before the clip's own field. The two markers below are built in the same way.
  DescribeMembers<&EventPlaybelAsset::timelineEvent>(type.Base<Engine::TimelineClip>());
}

void DestinationMarker::Describe(Engine::TypeInfo<DestinationMarker>& type) {
  DescribeMembers<&DestinationMarker::active>(type.Base<Engine::TimelineMarker>());
}

void JumpMarker::Describe(Engine::TypeInfo<JumpMarker>& type) {
  using T = JumpMarker;
  DescribeMembers<&T::destinationMarker, &T::emitOnce, &T::emitInEditor>(type.Base<Engine::TimelineMarker>());
}

void JumpReceiver::Describe(Engine::TypeInfo<JumpReceiver>& type) {
  // No members are described, but the base still has to be named for the class to count as a
  // component.
  type.Base<Engine::Component>();
}

void FG_AnimationEvent::Describe(Engine::TypeInfo<FG_AnimationEvent>& type) {
  using T = FG_AnimationEvent;
  DescribeMembers<&T::eventType, &T::DispatchAnimatorEvent, &T::SelectStageId>(type);
}

void SceneQualityMgr::Describe(Engine::TypeInfo<SceneQualityMgr>& type) {
  using T = SceneQualityMgr;
  // CreateInstance is listed among the ordinary members, although the class is described as a
  // manager.
  DescribeManager<&T::CreateInstance, &T::openPlanarShadow, &T::URPAssets, &T::SetDeviceQuality, &T::SetPlannerShadow,
                  &T::SetSwingState, &T::SetShadowSwingState, &T::SetLowState>(type);
}

void ResPreloadChecker::Describe(Engine::TypeInfo<ResPreloadChecker>& type) {
  using T = ResPreloadChecker;
  // Instance and GetInstance are both described, so either name can be used to reach the checker.
  DescribeMembers<&T::Instance, &T::GetInstance, &T::StatisticResId, &T::DisplayAllResInfo>(type);
}

void DescribeClientEntry(Engine::ClassRegistry& registry) {
  // A Describe function alone registers nothing. A class added to this list must have one, and the
  // nested Stat::CreateUIDJsonParam needs its own entry beside Stat.
  RegisterAll<Client, EditClient, ClientInit, GameClientMgr, BattleNetRunTime, CGlobalCommonMgr, CTimeEventMgr, Stat,
              Stat::CreateUIDJsonParam, JoystickComponent, TimelineEventTrack, EventPlaybelAsset, DestinationMarker,
              JumpMarker, JumpReceiver, FG_AnimationEvent, SceneQualityMgr, ResPreloadChecker>(registry);
}

}  // namespace MavoGame
