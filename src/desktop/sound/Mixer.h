#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace Desktop {

// Adds the playing sounds up to one stereo stream. The game's clock is the truth: once a frame the main thread says what
// plays and where it stands, and a voice that has drifted from that jumps. Mix is called by the device's thread.
class Mixer {
 public:
  static constexpr int32_t kRate = 48000, kChannels = 2;
  using Samples = std::vector<float>;  // at that rate, left and right in turn

  struct Voice {
    int64_t id = 0;
    std::shared_ptr<const Samples> samples;
    size_t frame = 0;  // the next pair of samples
    float volume = 1;
    bool loops = false;
  };

  // Voices that are no longer listed fall silent.
  void Follow(std::vector<Voice> voices);
  void Mix(std::span<float> output);

 private:
  std::mutex m_lock;  // guards the voices
  std::vector<Voice> m_voices;
};

}  // namespace Desktop
