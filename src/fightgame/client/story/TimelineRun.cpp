/*
 * Runs one cutscene timeline: requests its entity, times its end and steps through the events that
 * the table scripts for it. The events form a chain: HandleTimelineEvent advances curEventIndex
 * and starts m_eventTimer, which runs OnTimelineEventExcute, which calls HandleTimelineEvent
 * again. Pausing and skipping act on the state that this chain reads: isPauseTimeline,
 * curEventIndex and the player's clock. FindPlayer has to succeed before StartEvents, because
 * without a director the chain reports a mistake and stops.
 */
#include "fightgame/client/story/TimelineRun.h"

#include <cmath>

#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/render/Camera.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GuideMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "framework/config/stage/TimelineTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/stage/MaskMgr.h"

namespace MavoGame {
namespace {

// The first part of an item of EventParams.
enum class ScriptedEvent {
  // These values are compared with numbers read from EventParams, so an enumerator inserted in the
  // middle would change what existing rows do.
  Pause = 1,
  ShowChat,
  FadeInBy,  // 1 is fast, 0 slow
  Raise,
  ShowGuide,
  Jump,
  ShowGuideAtMarker,
  FadeIn,
  WaitAtSandTable,
  StartSound,
  StopSound,
  CloseChatOnFinish,
  OpenPanel,
  ClosePanel
};

// Nulls are erased here, so callers can dereference each element, and the indices of
// IndexBeforeTime and HandleTimelineEvent count the same entries. A timeline without a row gives
// an empty list.
RecordList<TLEventData> ScriptedEventsOf(int32_t timelineId) {
  const auto events = FightTable<CsvTimelineEventCfg>(eAC_CsvTimelineEventCfg)->GetData(timelineId);
  RecordList<TLEventData> list = events ? events->EventList : RecordList<TLEventData>();
  std::erase(list, nullptr);
  return list;
}

}  // namespace

// Rounds down: 90 frames are 1500 ms, 1 frame is 16 ms.
int32_t TimelineRun::Frame2MilliSecond(int32_t frames) {
  return Engine::ToInteger(std::floor(static_cast<float>(frames) / TimelineFrameRate * 1000));
}

void TimelineRun::Load(Engine::Callback<void(NewEntity&)> onLoaded) {
  const auto info = std::make_shared<EntityBaseInfo>();
  info->m_resID = row->TimelineResId;
  info->m_ilayer = std::abs(row->Layer);
  // The weak pointer keeps a pending load from prolonging the life of the run. An entityId of 0
  // means that Release came first, so the late entity is ignored.
  const auto onArrived = [weak = weak_from_this(), onLoaded](const std::shared_ptr<NewEntity>& entity) {
    const std::shared_ptr<TimelineRun> self = weak.lock();
    if (!self || self->entityId == 0) return;
    self->timeLineGo = entity->GetObject();
    onLoaded(*entity);
  };
  entityId = EntityMgr::Required().CreateEntity(eEntityType::eNone, info, onArrived);
}

void TimelineRun::Release() {
  StopEvents();
  director = nullptr;
  timeLineGo = nullptr;
  // entityId is already 0 when RemoveEntity runs, so nothing called from there finds the old id in
  // this run.
  EntityMgr::Required().RemoveEntity(std::exchange(entityId, 0), false, true);
}

Engine::TimelinePlayer* TimelineRun::FindPlayer() {
  return director = timeLineGo ? timeLineGo->GetBelow<Engine::TimelinePlayer>(true) : nullptr;
}

void TimelineRun::StartEndTimer(double startTime) {
  // A row with StartTime 60 and Duration 300 ends at frame 360, or 6000 ms. Started at 2 seconds
  // it has 4000 ms left; started with -1 it gets its whole 5000 ms.
  const int32_t milliseconds =
      startTime >= 0 ? Frame2MilliSecond(row->StartTime + row->Duration) - Engine::ToInteger(startTime * 1000)
                     : Frame2MilliSecond(row->Duration);
  // The callback holds only the row's index, so it touches nothing of this run when it fires.
  endTimer.Start(milliseconds,
                 [id = row->Index] { FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::TimelineEnd, id); });
}

void TimelineRun::StartEvents(double startTime) {
  StopEvents();
  // HandleTimelineEvent increments before it reads, so the index is set to one before the event
  // that is due; -1 leads to event 0.
  curEventIndex = startTime >= 0 ? IndexBeforeTime(startTime) : -1;
  StartHandleEvent = true;
  HandleTimelineEvent();
}

void TimelineRun::StopEvents() {
  StartHandleEvent = isPauseTimeline = false;
  m_eventTimer.Cancel();
}

void TimelineRun::RenewTimers() {
  endTimer.Renew();
  m_eventTimer.Renew();
}

// Of the event before the one whose stretch contains the time; -1 when none does.
int32_t TimelineRun::IndexBeforeTime(double seconds) const {
  // Durations add up, and an event is due at the end of its stretch. With StartTime 0 and
  // durations of 60 and 120 frames the stretches end at 1 and 3 seconds; for 2 seconds the result
  // is 0, so event 1 is scheduled next.
  int32_t frame = row->StartTime, index = -1;
  for (const std::shared_ptr<TLEventData>& event : ScriptedEventsOf(row->Index)) {
    frame += event->Duration;
    if (static_cast<float>(seconds) <= static_cast<float>(frame) / TimelineFrameRate) return index;
    ++index;
  }
  return -1;
}

// Also runs from within a scripted event. The flag then makes the HandleTimelineEvent call that
// closes OnTimelineEventExcute return early, and the chain rests until Continue.
void TimelineRun::Pause() {
  if (!director) return;
  isPauseTimeline = true;
  director->Pause();
  MaskMgr::Required().HideMask();
  endTimer.SetPaused(true);
  m_eventTimer.SetPaused(true);
}

void TimelineRun::Continue() {
  // A cutscene that still loads has an object, but must not be seen yet.
  if (!timeLineGo || !director) return;
  isPauseTimeline = false;
  timeLineGo->SetActive(true);
  if (director) director->Resume();
  endTimer.SetPaused(false);
  m_eventTimer.SetPaused(false);
  // After a pause that a scripted event caused, no event is scheduled, so the chain has to be
  // taken up here.
  HandleTimelineEvent();
}

void TimelineRun::SkipTo(float seconds) {
  if (!director) return;
  // HandleTimelineEvent does nothing while a timer is pending, so the old one has to go before the
  // chain can restart from the new index.
  m_eventTimer.Cancel();
  isPauseTimeline = false;
  curEventIndex = IndexBeforeTime(seconds);
  StartEndTimer(seconds);
  director->Pause();
  // The clock has to be moved before HandleTimelineEvent below, which reckons the next delay from
  // it. The player is tested anew before each call, in case the reference has emptied.
  if (director) director->SetTime(seconds);
  if (director) director->Play();
  HandleTimelineEvent();
}

void TimelineRun::HandleTimelineEvent() {
  if (!StartHandleEvent || isPauseTimeline || m_eventTimer.IsPending()) return;
  const RecordList<TLEventData> events = ScriptedEventsOf(row->Index);
  if (++curEventIndex >= std::ssize(events)) {
    StartHandleEvent = false;
    return;
  }
  if (!director) return Engine::ReportMistake("[TimelineManager] PlayableDirector is null");
  int32_t frame = row->StartTime;
  // The delay is the end of the event's stretch less the player's present time, so lateness of
  // earlier timers doesn't add up. With durations of 60 and 120 frames, event 1 is due at 3000 ms;
  // at 1.25 seconds on the clock the timer gets 1750 ms.
  for (int32_t index = 0; index <= curEventIndex; ++index) frame += events[index]->Duration;
  m_eventTimer.Start(Frame2MilliSecond(frame) - Engine::ToInteger(director->Time() * 1000),
                     [weak = weak_from_this(), event = *events[curEventIndex]] {
                       if (const auto self = weak.lock()) self->OnTimelineEventExcute(event);
                     });
}

// Items are split at "|" and each into type and parameter at ":", so "2:15|1:0" shows chat 15 and
// then pauses. An item without exactly two parts is skipped, and a number that can't be read
// becomes -1, which matches no type. The director is tested for each item because an earlier one
// may have cost the run its player.
void TimelineRun::OnTimelineEventExcute(const TLEventData& event) {
  for (const std::string_view item : Engine::Split(event.EventParams, "|")) {
    const std::vector<std::string_view> parts = Engine::Split(item, ":");
    if (parts.size() != 2 || !director) continue;
    const int32_t type = Engine::ReadInt32(parts[0]).value_or(-1), param = Engine::ReadInt32(parts[1]).value_or(-1);
    Engine::Guarded([&] { ExecuteEvent(type, param, event); });
  }
  HandleTimelineEvent();
}

void TimelineRun::ExecuteEvent(int32_t type, int32_t param, const TLEventData& event) {
  MaskMgr& mask = MaskMgr::Required();
  switch (static_cast<ScriptedEvent>(type)) {
    case ScriptedEvent::Pause:
      return Pause();
    case ScriptedEvent::ShowChat:
      return ChatMgr::Required().ShowChat(param, nullptr);
    case ScriptedEvent::FadeInBy:
      // Parameters other than 0 and 1 show nothing.
      if (param == 0 || param == 1) mask.ShowFadeInEffect(nullptr, param == 1 ? 0.5f : 1);
      return;
    case ScriptedEvent::Raise:
      return FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::TimelineEvent, param);
    case ScriptedEvent::ShowGuide:
      return GuideMgr::Required().ShowGuideBtn(param, {}, 0, 0);
    case ScriptedEvent::Jump:
      // The parameter is a frame: 90 sets the clock to 1.5 seconds. curEventIndex stays, so the
      // next event in the list follows, with its delay taken from the new time.
      return director->SetTime(Frame2MilliSecond(param) / 1000.0);
    case ScriptedEvent::ShowGuideAtMarker:
      return GuideMgr::Required().ShowGuideBtn(param, UiPositionOf(event), event.timelineId, event.eventId);
    case ScriptedEvent::FadeIn:
      return mask.ShowFadeInEffect(nullptr, 1);
    case ScriptedEvent::WaitAtSandTable:
      // Pause hides the mask, so the fade-out has to start after it.
      Pause();
      Stat::TrackFacebookEvent(StatEvent::CLICK_SAND_TABLE);
      mask.ShowFadeOutEffect(nullptr, 1);
      return FGLua::PauseOrResume(true, false);
    case ScriptedEvent::StartSound:
      return TimelineManager::Required().Sounds().Start(param, event.EventParams);
    case ScriptedEvent::StopSound:
      return TimelineManager::Required().Sounds().Stop(param, event.EventParams);
    case ScriptedEvent::CloseChatOnFinish:
      return ChatMgr::Required().SetCloseOnFinish(param == 1);
    case ScriptedEvent::OpenPanel:
      return FightScreens::Current().OpenPanel(param);
    case ScriptedEvent::ClosePanel:
      return FightScreens::Current().ClosePanel(param);
  }
}

Engine::Vector2 TimelineRun::UiPositionOf(const TLEventData& event) const {
  // An index of -1 stands for no marker and gives the default position. An index of 3 looks for
  // "EventPosRoot/pos3"; if that or the camera is absent, the mistake is reported and the default
  // is returned too.
  if (event.WorldPosIndex == -1) return {};
  const std::string path = "EventPosRoot/pos" + Engine::ToText(event.WorldPosIndex);
  const Engine::Node* marker = timeLineGo->Find(path);
  Engine::Camera* camera = timeLineGo->GetBelow<Engine::Camera>(true);
  if (marker && camera) return FightScreens::Current().GetUIPosByWorldPos(marker->Position(), *camera);
  Engine::ReportMistake("Timeline " + Engine::ToText(row->Index) + " lacks its camera or the marker " + path + ".");
  return {};
}

}  // namespace MavoGame
