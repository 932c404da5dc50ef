#pragma once

#include <memory>

#include "engine/scene/Node.h"
#include "fightgame/client/story/FrameTimer.h"

namespace Engine {
class TimelinePlayer;
}

namespace MavoGame {

class NewEntity;
struct TimelineCsvData;
struct TLEventData;

// One timeline from its request to its release: its entity, its player, its end timer, and the events that the event
// table scripts for it. One event is pending at a time, on the shared frame timer; each schedules the next.
class TimelineRun : public std::enable_shared_from_this<TimelineRun> {
 public:
  static constexpr float TimelineFrameRate = 60;
  static int32_t Frame2MilliSecond(int32_t frames);

  explicit TimelineRun(std::shared_ptr<TimelineCsvData> csvData) : row(std::move(csvData)) {}

  // `onLoaded` also runs when the load has failed, but not after Release.
  void Load(Engine::Callback<void(NewEntity&)> onLoaded);
  void Release();  // removes the entity; only the end timer goes on
  Engine::TimelinePlayer* FindPlayer();

  // The timer raises TimelineEnd. A time of 0 or more is where the timeline starts, in seconds; -1 is the row's start.
  void StartEndTimer(double startTime);
  void StartEvents(double startTime);
  void StopEvents();
  void RenewTimers();

  void Pause();
  void Continue();
  void SkipTo(float seconds);

  const std::shared_ptr<TimelineCsvData> row;
  int32_t entityId = 0;
  Engine::Ref<Engine::Node> timeLineGo;
  Engine::Ref<Engine::TimelinePlayer> director;
  FrameTimer endTimer;

 private:
  int32_t IndexBeforeTime(double seconds) const;
  void HandleTimelineEvent();
  void OnTimelineEventExcute(const TLEventData& event);
  void ExecuteEvent(int32_t type, int32_t param, const TLEventData& event);
  Engine::Vector2 UiPositionOf(const TLEventData& event) const;

  FrameTimer m_eventTimer;
  int32_t curEventIndex = -1;  // the one that was scheduled last
  bool StartHandleEvent = false, isPauseTimeline = false;
};

}  // namespace MavoGame
