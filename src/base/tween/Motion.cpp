#include <algorithm>
#include <limits>

#include "base/tween/Families.h"

namespace TweenActions {

template <class Family>
void TimedMotion<Family>::Start(Engine::Node* target) {
  m_target = target;
  m_elapsed = 0;
  m_progress = 0;
  m_completed = false;
}

template <class Family>
void TimedMotion<Family>::Update(float dt) {
  if (m_completed) return;
  if (!m_isFirstTick) m_elapsed += dt;
  m_isFirstTick = false;
  // A motion without a duration ends as soon as any time has passed.
  const float time = std::clamp(m_elapsed / std::max(m_duration, std::numeric_limits<float>::denorm_min()), 0.0f, 1.0f);
  m_progress = Family::Smooth(this->smoothType, time);
  m_completed = (Family::kEndsWithSmoothedValue ? m_progress : time) >= 1;
  Show();
}

FOR_BOTH_FAMILIES(TimedMotion);

}  // namespace TweenActions
