#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace Desktop {

// Adds the playing sounds up to one stereo stream. The game's clock is the truth: once a frame the main thread says
// what plays and where it stands, and a voice that has drifted from that jumps. Mix is called by the device's thread.
class Mixer {
 public:
  static constexpr int32_t kRate = 48000, kChannels = 2;

  // What a voice plays: frames of a left and a right sample, at that rate.
  class Sound {
   public:
    virtual ~Sound() = default;
    virtual size_t Frames() const = 0;
    // Called by the device's thread, so it never waits. Returns how many frames it had; the voice waits for the others.
    virtual size_t Read(size_t frame, std::span<float> output) = 0;
  };

  struct Voice {
    int64_t id = 0;
    std::shared_ptr<Sound> sound;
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
  std::vector<float> m_piece;  // of one voice
};

}  // namespace Desktop
