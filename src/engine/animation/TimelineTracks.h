#pragma once

#include <memory>
#include <string>

#include "engine/animation/EventCall.h"
#include "engine/animation/Timeline.h"
#include "engine/media/AudioClip.h"

namespace Engine {

// Its node is shown during the clips and hidden between them. After the run it stays as it was at its end.
class ActivationTrack final : public TimelineTrack {
 public:
  static void Describe(TypeInfo<ActivationTrack>& type);
  void OnStarted(Node* target, double time) const override;
};
// For as long as it lasts the track's node is shown.
class ActivationClip final : public TimelineClip {
 public:
  static void Describe(TypeInfo<ActivationClip>& type);
  std::unique_ptr<ClipBehaviour> MakeBehaviour() const override;
};

// The animator on its node or below plays a state at the player's pace. When the clip is over, it goes on by itself.
class AnimatorTrack final : public TimelineTrack {
 public:
  static void Describe(TypeInfo<AnimatorTrack>& type);
};
// Plays an animation on the track's animator.
class AnimatorClip final : public TimelineClip {
 public:
  static void Describe(TypeInfo<AnimatorClip>& type);
  std::unique_ptr<ClipBehaviour> MakeBehaviour() const override;

  std::string state;
  int32_t layer = 0;
};

// A sound from the source on its node, or on the player's when it has no node; a missing source is added. It pauses
// with the player and ends with its clip.
class AudioTrack final : public TimelineTrack {
 public:
  static void Describe(TypeInfo<AudioTrack>& type);
};
// Plays a sound.
class SoundClip final : public TimelineClip {
 public:
  static void Describe(TypeInfo<SoundClip>& type);
  std::unique_ptr<ClipBehaviour> MakeBehaviour() const override;

  Ref<AudioClip> sound;
  bool isLooping = false;
};

// Calls a method of its node.
class SignalTrack final : public TimelineTrack {
 public:
  static void Describe(TypeInfo<SignalTrack>& type);
};
// Calls functions when the timeline passes it.
class Signal final : public TimelineMarker, public EventCall {
 public:
  static void Describe(TypeInfo<Signal>& type);
  void OnPassed(Node& target) const override { Run(target); }
};

}  // namespace Engine
