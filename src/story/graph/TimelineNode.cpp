#include "story/graph/TimelineNode.h"

#include <optional>

#include "engine/animation/TimelinePlayer.h"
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
  m_listeners.Add(GameEvent::TIMELINE_END, {this, &TimelineNode::OnTimelineEnd});
  m_listeners.Add(GameEvent::Timeline_Stop, {this, &TimelineNode::OnTimelineStop});
  m_listeners.Add(GameEvent::Global_Event, {this, &TimelineNode::OnGlobalEvent});
  if (!Require(TimelineInfo.TimelinePrefab, "TimelinePrefab")) return;
  TimelineGo = curGraph->LoadTimelinePrefab(*TimelineInfo.TimelinePrefab);
  director = TimelineGo ? TimelineGo->Get<Engine::TimelinePlayer>() : nullptr;
  if (Require(director, "TimelinePlayer on its TimelinePrefab")) m_countdown.Start();
}

void TimelineNode::UpdateNode(float deltaTime) {
  if (!m_countdown.isPlaying) return;
  m_countdown.Advance(deltaTime, TimelineInfo.Duration);
  TimelineInfo.progress = m_countdown.Percent(TimelineInfo.Duration);
}

void TimelineNode::OnTimelineStop(const Engine::Value& value) {
  const std::string* text = value.Find<std::string>();
  const std::optional<int32_t> index = text ? Engine::ReadInt32(*text) : std::nullopt;
  if (!index) return Engine::ReportMistake("Timeline上配置的StopTimeline数据不对 不是整数:" + value.Text());
  if (*index < 0 || *index >= std::ssize(ContinueList)) {
    return Engine::ReportMistake("Timeline上配置的StopTimeline数据超过了Graph上配置的长度:" + Engine::ToText(*index));
  }
  curNeedFinishList = {ContinueList[*index].ContinueNeedsEvents};
  if (director) director->Pause();
  m_countdown.isPlaying = false;
}

void TimelineNode::OnGlobalEvent(const Engine::Value& value) {
  if (!curNeedFinishList.Arrive(value) || !director) return;
  director->Resume();
  m_countdown.isPlaying = true;
}

void TimelineNode::OnTimelineEnd(const Engine::Value& value) {
  const Engine::Object* ended = value.AsObject();
  if (ended && TimelineGo && ended != TimelineGo.Get()) return;
  Engine::Destroy(TimelineGo);
  OnFinish();
}

void TimelineNode::Reset() {
  TimelineGo = nullptr;
  director = nullptr;
  curNeedFinishList = {};
  m_countdown.Stop();
  TimelineInfo.progress = 0;
}

void TimelineNode::OnFinish() {
  Reset();
  m_listeners.Clear();
  StoryBaseNode::OnFinish();
}
