#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class KitProgressBar;
}

// Lets a kit bar grow, in game time, through a number of full bars and on to a target: experience over several levels.
class ProgressAnimation final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ProgressAnimation>& type);

  Engine::Ref<Engine::KitProgressBar> m_slider;
  Engine::Callback<void()> onProgressAnimationChange;  // after every step, the last one too
  Engine::Callback<void()> onProgressAnimationFinish;

  // The bar ends at `target`, from 0 to 1. The full bars add to those that are still to come.
  void AddProgressAnimation(float target, int32_t fullBars);
  void SetSpeed(int32_t barsPerSecond) { m_speed = static_cast<float>(barsPerSecond); }

  void OnFrame() override;

 private:
  void ProgressGrowUp();

  int32_t m_exceed_count = 0, m_cur_exceed_count = 0;  // full bars to pass, and passed
  float m_end_slider = 1, m_speed = 1;
  bool m_grow_done = true;
};
