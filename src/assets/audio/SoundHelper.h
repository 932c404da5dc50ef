#pragma once

#include <string_view>
#include <vector>

#include "engine/media/AudioSource.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Moves the volume fades of SoundManager, linearly and on real time. A fade belongs to its player, and a player has one
// running fade at most.
class SoundHelper final : public Engine::Component {
 public:
  // In place of the player's running fade. After the delay the volume moves from what it is now to `to`.
  void TweenVolume(Engine::AudioSource& source, float to, float duration, float delay = 0,
                   Engine::Callback<void()> call_func = {});
  // A fade that is made only when the delay has passed, from the volume of that moment.
  void TweenVolumeLater(Engine::AudioSource& source, float to, float duration, float delay);

  // These end running and later fades, without their completions.
  void StopTween(const Engine::AudioSource* source);
  void StopTween(std::string_view name);  // of all players of that clip

  void OnFrame() override;

  static void Describe(Engine::TypeInfo<SoundHelper>& type);

 private:
  struct Fade {
    Engine::Ref<Engine::AudioSource> source;
    float from, to, duration;
    double start;
    Engine::Callback<void()> completion;

    bool MoveTo(double time) const;  // true at its end
  };

  void Begin(Fade fade);

  std::vector<Fade> m_fades, m_laterFades;
};
