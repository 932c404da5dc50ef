#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/media/AudioClip.h"
#include "engine/motion/AnimatedComponent.h"

namespace Engine {

// How volume falls between the min and max distance: by half with each doubling, or linearly to silence.
enum class AudioRolloff : int32_t { Logarithmic, Linear };

// A sound that is to be heard now.
struct PlayingSound {
  Ref<AudioClip> clip;
  float volume = 1;  // as it reaches the device: 0 for a muted source, less for one far away
  int64_t id = 0;    // the same from its start to its end
  double time = 0;   // seconds into the clip
  bool loops = false;
};

// Plays a clip, and others over it. A node may have many. Sounds run on real time, whatever the game's time does, and
// end by themselves. Only an enabled source makes a sound.
class AudioSource final : public AnimatedComponent {
 public:
  static void Describe(TypeInfo<AudioSource>& type);

  Ref<AudioClip> clip;  // a newly assigned clip is silent until Play
  // The clip begins again at its end.
  bool loop = false;
  // The clip starts by itself when the source is shown.
  bool playOnAwake = true;
  // Nothing is heard; the sound goes on.
  bool mute = false;
  float volume = 1;  // from 0 to 1
  // How much the place of its node counts: at 0 the sound is the same everywhere, at 1 it fades with the distance.
  float spatialBlend = 0;
  // Only stored.
  float dopplerLevel = 1;
  float spread = 0;  // only stored
  // How the sound fades with its distance.
  AudioRolloff rolloff = AudioRolloff::Logarithmic;
  // Nearer than this the sound is at its loudest.
  float minDistance = 1;
  // Beyond this it falls no further.
  float maxDistance = 500;

  void Play();  // the clip from its beginning
  // Plays another sound over the clip, at a share of the source's volume.
  void PlayOnce(AudioClip* sound, float loudness = 1);
  // Holds the sounds where they are until GoOn or Play.
  void Pause();
  // Goes on after Pause.
  void GoOn();
  // Ends all sounds of the source.
  void Stop();
  bool IsPlaying() const;  // not while it is paused
  float Time() const;      // the position in the clip, in seconds
  void SetTime(float seconds);
  std::vector<PlayingSound> Sounds() const;

  // Those that can be heard: the sounds of a source end when it is disabled.
  static const std::vector<AudioSource*>& Enabled();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static int64_t NextVoiceId();
  struct Voice {
    Ref<AudioClip> clip;
    double start;  // the moment in real time at which it would have begun without pauses
    float loudness = 1;
    int64_t id = NextVoiceId();
  };
  double Now() const;
  float PartHeard() const;
  bool IsOver(const Voice& voice) const;
  bool IsMainOver() const;
  void Move(const FrameTimes& times) override;

  std::optional<Voice> m_main;
  std::vector<Voice> m_others;
  std::optional<double> m_pausedAt;
};

}  // namespace Engine
