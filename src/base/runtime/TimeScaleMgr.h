#pragma once

#include "base/runtime/Singleton.h"
#include "engine/motion/Tween.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

// Slow motion and freezes: keeps the time scale that the fight has set, and tweens it over time.
class TimeScaleMgr : public ServerSingleton<TimeScaleMgr> {
 public:
  void Init() override { m_curTimeScale = 1; }
  void SetTimeScale(float timeScale);
  // Runs in real time, so that it isn't slowed by what it changes.
  Engine::TweenHandle TweenTimeScale(float endValue, float time, float delayTime, Engine::Ease ease);

  static void Describe(Engine::TypeInfo<TimeScaleMgr>& type);

 private:
  float m_curTimeScale = 0;
};

}  // namespace MavoGame
