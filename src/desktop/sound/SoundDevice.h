#pragma once

#include <cstdint>
#include <map>

#include "desktop/sound/Mixer.h"
#include "engine/media/AudioClip.h"

namespace Desktop {

// Makes heard what the game's audio sources play. A clip is decoded when it is first heard, and kept while it lives.
class SoundDevice {
 public:
  SoundDevice();  // throws std::runtime_error when there is no device
  ~SoundDevice();
  SoundDevice(const SoundDevice&) = delete;
  SoundDevice& operator=(const SoundDevice&) = delete;

  void FollowGame();  // after each frame
  void Silence() { m_mixer.Follow({}); }

 private:
  struct DecodedClip {
    Engine::Ref<Engine::AudioClip> clip;
    std::shared_ptr<const Mixer::Samples> samples;  // none when the file is damaged
  };
  const std::shared_ptr<const Mixer::Samples>& SamplesOf(Engine::AudioClip& clip);

  Mixer m_mixer;
  uint32_t m_device = 0;
  std::map<int32_t, DecodedClip> m_clips;  // by their ids
};

}  // namespace Desktop
