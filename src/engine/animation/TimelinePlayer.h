#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Timeline.h"
#include "engine/motion/AnimatedComponent.h"
#include "engine/values/Listeners.h"

namespace Engine {

// The node that a track acts on.
struct TrackBinding {
  std::string track;
  Ref<Node> node;
  static void Describe(TypeInfo<TrackBinding>& type);
};

// Plays a timeline on game time. Clips and markers come in the order of their times, however long a frame is. While its
// node is hidden everything stands still.
class TimelinePlayer final : public AnimatedComponent {
 public:
  static void Describe(TypeInfo<TimelinePlayer>& type);
  void OnStart() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  // The timeline that it plays.
  Timeline* GetTimeline() const { return m_timeline; }
  void SetTimeline(Timeline* timeline);  // stops the one that plays
  // The timeline's length in seconds.
  double Duration() const { return m_timeline ? m_timeline->Duration() : 0; }

  // Without a node the track acts on nothing, but its sounds and signals act on the player's own node. Takes effect
  // from the next beginning, or at once for what is still to come.
  void Bind(std::string_view track, Node* node);
  // The node on which a track acts, or nil.
  Node* BoundTo(std::string_view track) const;

  // Plays from the current time, or resumes when paused.
  void Play();
  // Holds everything where it is until Play or Resume.
  void Pause();
  void Resume();  // only when it is paused
  void Stop();    // back to the beginning
  // It is running.
  bool IsPlaying() const { return m_phase == Phase::Playing; }
  // It was paused.
  bool IsPaused() const { return m_phase == Phase::Paused; }

  // In seconds. A jump passes no markers; clips are left and entered as the new time has it.
  double Time() const { return m_time; }
  void SetTime(double seconds);

  // Raised when it reaches its end or is stopped, but not on pause.
  Listeners<TimelinePlayer*> stopped;

 private:
  enum class Phase : uint8_t { Stopped, Playing, Paused };
  struct Run;

  void Move(const FrameTimes& times) override;
  void Begin();
  void EnterAndLeave(Run& run);
  void PlayClips(Run& run, double until);
  void Pass(Run& run, const Timeline::Moment& moment);
  void Tell(Run& run, size_t marker);
  void SetPaused(bool isPaused);
  static void TellPaused(Run& run, bool isPaused);
  void LeaveAll();

  Ref<Timeline> m_timeline;
  bool m_playsAtStart = true;
  std::vector<TrackBinding> m_bindings;

  Phase m_phase = Phase::Stopped;
  double m_time = 0;
  std::shared_ptr<Run> m_run;  // from the beginning to the stop
};

}  // namespace Engine
