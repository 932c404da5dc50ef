#pragma once

#include <cstdint>
#include <map>

#include "desktop/sound/Mixer.h"
#include "desktop/sound/Sounds.h"
#include "engine/media/SoundRecord.h"

namespace Desktop {

// Makes heard what the game's audio sources play. A short clip is decoded when it is first heard, and kept while it
// lives; music is decoded while it plays.
class SoundDevice {
 public:
  SoundDevice();  // throws std::runtime_error when there is no device
  ~SoundDevice();
  SoundDevice(const SoundDevice&) = delete;
  SoundDevice& operator=(const SoundDevice&) = delete;

  void FollowGame();  // after each frame
  void Silence() { m_mixer.Follow({}); }

 private:
  struct Decoded {
    Engine::Ref<Engine::AudioClip> clip;
    std::shared_ptr<Mixer::Sound> sound;  // none when the file is damaged
    bool isPlaying = false;
  };
  std::shared_ptr<Mixer::Sound> SoundOf(const Engine::PlayingSound& playing);

  Mixer m_mixer;
  uint32_t m_device = 0;
  std::map<int64_t, Decoded> m_clips;  // by their ids
  std::map<int64_t, Decoded> m_music;  // by the ids of the voices that play it
  SoundFeeder m_feeder;
};

}  // namespace Desktop
