/*
 * Setting the scale stores it and passes it on to the engine's clock; a tween reads the stored
 * value and writes each step through the same setter, so the two move together.
 */
#include "base/runtime/TimeScaleMgr.h"

#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"

namespace MavoGame {

void TimeScaleMgr::SetTimeScale(float timeScale) {
  m_curTimeScale = timeScale;
  Engine::Clock::SetTimeScale(timeScale);
}

Engine::TweenHandle TimeScaleMgr::TweenTimeScale(float endValue, float time, float delayTime, Engine::Ease ease) {
  return Engine::Tweens::To<float>([this] { return m_curTimeScale; }, [this](float value) { SetTimeScale(value); },
                                   endValue, time)
      ->SetDelay(delayTime)
      ->SetEase(std::move(ease))
      ->SetUnscaled();
}

}  // namespace MavoGame
