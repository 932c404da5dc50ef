#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Story {

// Brings a video of the content packages onto the device, if it isn't there. It gives up when the server refuses the
// file, or when nothing at all has arrived for some time.
class VideoFetch {
 public:
  enum class State : uint8_t { Idle, Coming, Here, Lost };

  void Begin(std::string_view path);  // Lost at once when the package doesn't list it
  void Step(float deltaTime);
  void Cancel() { m_state = State::Idle; }
  State GetState() const { return m_state; }
  std::string File() const;

 private:
  bool IsHopeless(float deltaTime);

  State m_state = State::Idle;
  std::string m_package, m_name;
  int64_t m_arrived = 0;  // bytes of all downloads
  float m_idleTime = 0;
};

}  // namespace Story
