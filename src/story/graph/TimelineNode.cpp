/*
 * Plays an instantiated timeline until its end event comes or its player is gone. The
 * TimelinePlayer moves the animation, while the countdown beside it only feeds the percentage, so
 * both are halted and resumed together. A stop signal copies the names of one ContinueList entry
 * into curNeedFinishList, and global events empty that list again. OnTimelineEnd destroys the
 * object before OnFinish drops the references to it.
 */
#include "story/graph/TimelineNode.h"

#include <algorithm>
#include <optional>

#include "engine/animation/TimelinePlayer.h"
#include "engine/animation/TimelineTracks.h"
#include "engine/content/Template.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "story/graph/StoryGraph.h"

Engine::Template* TimelineData::GetTimelinePrefab() const {
  return TimelinePrefab;
}

void TimelineData::SetTimelinePrefab(Engine::Template* prefab) {
  TimelinePrefab = prefab;
  const auto* player = prefab ? prefab->Root().Get<Engine::TimelinePlayer>() : nullptr;
  Duration = player ? player->Duration() : 0;
}

void TimelineNode::OnEnter() {
  StoryBaseNode::OnEnter();
  // Listening begins before the template is loaded, so an event sent during loading already finds
  // the node.
  m_listeners.Add(GameEvent::TIMELINE_END, {this, &TimelineNode::OnTimelineEnd});
  m_listeners.Add(GameEvent::Timeline_Stop, {this, &TimelineNode::OnTimelineStop});
  m_listeners.Add(GameEvent::Global_Event, {this, &TimelineNode::OnGlobalEvent});
  if (Require(TimelineInfo.TimelinePrefab, "TimelinePrefab")) {
    TimelineGo = curGraph->LoadTimelinePrefab(*TimelineInfo.TimelinePrefab);
    director = TimelineGo ? TimelineGo->Get<Engine::TimelinePlayer>() : nullptr;
    if (Require(director, "TimelinePlayer on its TimelinePrefab") &&
        Require(director->GetTimeline(), "timeline on its TimelinePrefab")) {
      return m_countdown.Start();
    }
  }
  // Reached when a requirement above fails. The empty value names no object, so the check for a
  // foreign timeline lets it pass.
  OnTimelineEnd({});
}

void TimelineNode::UpdateNode(float deltaTime) {
  if (!director) return OnTimelineEnd({});  // whoever destroyed it took its end along
  if (!m_countdown.isPlaying) return;
  // A template whose timeline doesn't start by itself.
  if (m_countdown.playingTime > 0 && !director->IsPaused()) director->Play();
  // Counted after the Play check, which holds back while playingTime is 0. Reaching Duration
  // doesn't end the node.
  m_countdown.Advance(deltaTime, TimelineInfo.Duration);
  TimelineInfo.progress = m_countdown.Percent(TimelineInfo.Duration);
}

// Reads the template and not the running copy, so it can answer before the node is entered.
std::vector<std::string> TimelineNode::EventsToSend() const {
  const Engine::Template* prefab = TimelineInfo.TimelinePrefab;
  const auto* player = prefab ? prefab->Root().Get<Engine::TimelinePlayer>() : nullptr;
  const Engine::Timeline* timeline = player ? player->GetTimeline() : nullptr;
  std::vector<std::string> events;
  if (!timeline) return events;
  for (const Engine::Timeline::PlacedMarker& placed : timeline->MakePlan().markers) {
    const auto* signal = dynamic_cast<const Engine::Signal*>(placed.marker.Get());
    if (signal && signal->method == "SendEvent") events.push_back(signal->text);
  }
  return events;
}

void TimelineNode::OnTimelineStop(const Engine::Value& value) {
  if (!TakesEvent()) return;
  const std::string* text = value.Find<std::string>();
  const std::optional<int32_t> index = text ? Engine::ReadInt32(*text) : std::nullopt;
  if (!index) return Engine::ReportMistake("Timeline上配置的StopTimeline数据不对 不是整数:" + value.Text());
  // With two entries, 0 and 1 pass; -1 and 2 are reported, and the timeline runs on.
  if (*index < 0 || *index >= std::ssize(ContinueList)) {
    return Engine::ReportMistake("Timeline上配置的StopTimeline数据超过了Graph上配置的长度:" + Engine::ToText(*index));
  }
  curNeedFinishList = {ContinueList[*index].ContinueNeedsEvents};
  // The predicate also strikes names off the list. If the entry needs A and B and only A came
  // early, A leaves both lists and the pause waits for B; had both come, there would be no pause.
  std::erase_if(m_earlyEvents, [&](const std::string& event) { return curNeedFinishList.Arrive(event); });
  if (curNeedFinishList.names.empty()) return;
  if (director) director->Pause();
  m_countdown.isPlaying = false;
}

void TimelineNode::OnGlobalEvent(const Engine::Value& value) {
  if (!curNeedFinishList.Arrive(value)) KeepForLaterPause(value);
  if (!curNeedFinishList.names.empty() || !director) return;
  director->Resume();
  m_countdown.isPlaying = true;
}

// One arrival is stored once even if two entries name it, so two pauses need two arrivals.
void TimelineNode::KeepForLaterPause(const Engine::Value& event) {
  const std::string* name = event.Find<std::string>();
  if (!name) return;
  const auto needs = [&](const TL_ContinueData& pause) {
    return std::ranges::count(pause.ContinueNeedsEvents, *name) > 0;
  };
  if (std::ranges::any_of(ContinueList, needs)) m_earlyEvents.push_back(*name);
}

void TimelineNode::OnTimelineEnd(const Engine::Value& value) {
  const Engine::Object* ended = value.AsObject();
  if (HasGone(value) || (ended && TimelineGo && ended != TimelineGo.Get())) return;
  Engine::Destroy(TimelineGo);
  OnFinish();
}

void TimelineNode::Reset() {
  TimelineGo = nullptr;
  director = nullptr;
  curNeedFinishList = {};
  m_earlyEvents.clear();
  m_countdown.Stop();
  TimelineInfo.progress = 0;
}

// State and listeners go before the base class finishes the node, because successors are entered
// while a node finishes, and their events must not reach this one.
void TimelineNode::OnFinish() {
  Reset();
  m_listeners.Clear();
  StoryBaseNode::OnFinish();
}
