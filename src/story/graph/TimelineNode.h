#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "story/graph/BaseEventNode.h"
#include "story/graph/Countdown.h"

namespace Engine {
class Node;
class Template;
class TimelinePlayer;
}  // namespace Engine

// A timeline of a story.
struct TimelineData {
  Engine::Ref<Engine::Template> TimelinePrefab;
  double Duration = 0;   // for the percentage alone
  int32_t progress = 0;  // percent

  Engine::Template* GetTimelinePrefab() const;
  void SetTimelinePrefab(Engine::Template* prefab);  // and the duration to that of its timeline
  int32_t Progress() const { return progress; }
  static void Describe(Engine::TypeInfo<TimelineData>& type);
};

// The events for which a timeline waits.
struct TL_ContinueData {
  std::vector<std::string> ContinueNeedsEvents;

  static void Describe(Engine::TypeInfo<TL_ContinueData>& type);
};

// Plays a timeline, and finishes at its end. A signal on the timeline may pause it by naming an entry of ContinueList;
// it goes on when that entry's events have arrived. Those that came earlier count, too, but each only for one pause.
class TimelineNode final : public StoryBaseNode {
 public:
  // The template with the timeline.
  TimelineData TimelineInfo;
  // The events for which the timeline waits where it pauses.
  std::vector<TL_ContinueData> ContinueList;

  void OnEnter() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;
  void OnFinish() override;
  std::vector<std::string> AwaitedEvents() const override { return curNeedFinishList.names; }
  std::vector<std::string> EventsToSend() const override;
  void OnGlobalEvent(const Engine::Value& value) override;
  bool NeedsScene() const override { return true; }

  static void Describe(Engine::TypeInfo<TimelineNode>& type);

 private:
  Engine::Node* Shown() const override { return TimelineGo; }
  void OnTimelineStop(const Engine::Value& value);
  void OnTimelineEnd(const Engine::Value& value);
  void KeepForLaterPause(const Engine::Value& event);

  Engine::Ref<Engine::Node> TimelineGo;
  Engine::Ref<Engine::TimelinePlayer> director;
  Story::AwaitedEvents curNeedFinishList;
  std::vector<std::string> m_earlyEvents;  // that no pause has needed yet
  Story::Countdown<double> m_countdown;
};
