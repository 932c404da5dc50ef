#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"

namespace Engine {

class Node;
class TimelineClip;
class TimelinePlayer;

// What a clip does in one player's run. Many players may share a timeline, so the clip itself stays as it was written.
class ClipBehaviour {
 public:
  virtual ~ClipBehaviour() = default;
  virtual void OnEntered() {}
  virtual void OnPlayed(double /*seconds*/) {}  // seconds of the clip played; not called while the player is paused
  virtual void OnPaused(bool /*isPaused*/) {}
  virtual void OnLeft() {}  // at its end, by a jump, or because the player stopped
  virtual void OnUncovered() {}

  // Set before the first call.
  Ref<TimelinePlayer> player;
  Ref<Node> target;  // what the track is bound to; may be none
  // Clips of one track may overlap. Then the last one that was entered has the target, and covers the others until it
  // ends. Whoever is left while another goes on leaves the target alone.
  bool isCovered = false, othersGoOn = false;
};

// A clip on a track. A custom kind is a described class that says what it does:
//
//   class GreetingClip : public TimelineClip {
//     std::unique_ptr<ClipBehaviour> MakeBehaviour() const override { return std::make_unique<Greeting>(m_text); }
//   };
class TimelineClip : public Object {
 public:
  static void Describe(TypeInfo<TimelineClip>& type);
  virtual std::unique_ptr<ClipBehaviour> MakeBehaviour() const { return std::make_unique<ClipBehaviour>(); }

  double Start() const { return m_start; }
  double End() const { return m_start + m_duration; }
  std::string_view DisplayName() const override { return m_name; }

 private:
  std::string m_name;
  double m_start = 0, m_duration = 1;
};

// A point in time that receivers hear of when the player passes it.
class TimelineMarker : public Object {
 public:
  static void Describe(TypeInfo<TimelineMarker>& type);
  virtual bool IsEmittedOnce() const { return false; }      // at most once in a run, however often the player passes it
  virtual bool IsEmittedInEditor() const { return false; }  // also for tools that show the timeline outside of the game
  virtual void OnPassed(Node& /*target*/) const {}          // before the receivers hear of it

  const std::string& Name() const { return m_name; }
  std::string_view DisplayName() const override { return m_name; }
  double Time() const { return m_time; }

 private:
  std::string m_name;
  double m_time = 0;
};

// Implemented by components. Markers of a track reach the node that it is bound to, all others the player's own.
class TimelineReceiver {
 public:
  virtual ~TimelineReceiver() = default;
  // May set the player's time: it goes on from there in the next frame.
  virtual void OnMarker(TimelinePlayer& player, TimelineMarker& marker) = 0;
};

// A row of a timeline: the clips that drive one object.
class TimelineTrack : public Object {
 public:
  static void Describe(TypeInfo<TimelineTrack>& type);
  virtual void OnStarted(Node* /*target*/, double /*time*/) const {}  // of a run, before its clips are entered

  const std::string& Name() const { return m_name; }
  std::string_view DisplayName() const override { return m_name; }
  const std::vector<Ref<TimelineClip>>& Clips() const { return m_clips; }
  const std::vector<Ref<TimelineMarker>>& Markers() const { return m_markers; }

 private:
  friend class Timeline;
  std::string m_name;
  std::vector<Ref<TimelineClip>> m_clips;
  std::vector<Ref<TimelineMarker>> m_markers;
};

// Tracks of clips and markers that a TimelinePlayer plays. A file "NAME.timeline" names their classes:
//
//   <Timeline>
//     <ActivationTrack name="door"><ActivationClip start="1" duration="2.5"/></ActivationTrack>
//     <AnimatorTrack name="hero"><AnimatorClip start="0" duration="4" state="Walk"/></AnimatorTrack>
//     <SignalTrack name="story"><Signal time="3" method="SendEvent" text="arrived"/></SignalTrack>
//     <Signal time="4" method="Close"/>
//   </Timeline>
class Timeline : public Asset {
 public:
  static void Describe(TypeInfo<Timeline>& type);
  static Asset* Load(AssetFile file);

  double Duration() const;  // up to the end of the last clip or marker when the file says nothing
  const std::vector<Ref<TimelineTrack>>& Tracks() const { return m_tracks; }
  TimelineTrack* FindTrack(std::string_view name) const;

  // An event on the timeline that a player passes; they are sorted by time.
  struct Moment {
    enum class Kind : uint8_t { Leave, Enter, Marker };  // the order of events at the same time
    double time;
    Kind kind;
    size_t index;  // of the clip or marker
  };
  struct PlacedClip {
    Ref<TimelineClip> clip;
    Ref<TimelineTrack> track;
  };
  struct PlacedMarker {
    Ref<TimelineMarker> marker;
    Ref<TimelineTrack> track;  // none when it is the timeline's own
  };
  struct Plan {
    std::vector<PlacedClip> clips;
    std::vector<PlacedMarker> markers;
    std::vector<Moment> moments;
  };
  Plan MakePlan() const;

  void TakeContent(const Asset& original) override;

 protected:
  void AtDestruction() override;

 private:
  class Reader;
  std::vector<Object*> Parts() const;

  double m_duration = 0;
  std::vector<Ref<TimelineTrack>> m_tracks;
  std::vector<Ref<TimelineMarker>> m_markers;
};

}  // namespace Engine
