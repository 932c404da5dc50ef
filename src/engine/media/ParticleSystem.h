#pragma once

#include "engine/media/ParticleCloud.h"
#include "engine/motion/AnimatedComponent.h"

namespace Engine {

// An effect made of many small sprites. The renderer on the same node shows them.
//
// Its time begins when it starts to play. One that doesn't loop ends after its delay, its duration and the life of the
// last particle. Hiding it ends it; with `playOnAwake` it plays from the start when it is shown again, unless somebody
// started it meanwhile. Most operations also reach the active systems below its node.
class ParticleSystem final : public AnimatedComponent, public ParticleSettings {
 public:
  static void Describe(TypeInfo<ParticleSystem>& type);

  // It starts by itself when it is shown.
  bool playOnAwake = true;
  // How fast it plays; 1 is as it was made.
  float playbackSpeed = 1;
  // It goes on while the game stands still.
  bool usesUnscaledTime = false;

  // From the start, or on from where it was paused or simulated to.
  void Play(bool withChildren = true);
  // Holds the particles where they are until Play.
  void Pause(bool withChildren = true);
  // Stops emitting; existing particles live on.
  void Stop(bool withChildren = true);
  // Removes all particles at once.
  void Clear(bool withChildren = true);
  // Advances by `seconds` at once, or restarts and advances to that time, and then pauses.
  void Simulate(float seconds, bool withChildren = true, bool restart = true);

  // It is playing, and not paused or stopped.
  bool IsPlaying() const { return m_state == State::Playing; }
  // Seconds since its delay was over, growing on from pass to pass.
  float Time() const;
  const std::vector<Particle>& Particles() const { return m_cloud.Particles(); }
  // How many particles there are now.
  int32_t ParticleCount() const { return static_cast<int32_t>(Particles().size()); }

  // Makes the effect larger, with the lengths to which its renderer stretches it. Particles of the old size are
  // cleared.
  void Scale(float ratio);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  enum class State : uint8_t { Stopped, Playing, Paused };
  template <class Action>
  void ForAll(bool withChildren, const Action& act);
  void Restart();
  void Move(const FrameTimes& times) override;
  void Advance(double seconds);

  ParticleCloud m_cloud;
  double m_time = 0;  // since the start of the delay
  float m_delay = 0;
  State m_state = State::Stopped;
};

}  // namespace Engine
