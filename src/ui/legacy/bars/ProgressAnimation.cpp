/*
 * Moves the bar on each frame, through the full bars and then to the target, where it stops itself
 * until more is added.
 */
#include "ui/legacy/bars/ProgressAnimation.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/kit/KitSlider.h"

void ProgressAnimation::AddProgressAnimation(float target, int32_t fullBars) {
  m_end_slider = std::min(target, 1.0f);  // a bar never gets further
  m_exceed_count += fullBars;
  m_grow_done = false;
}

void ProgressAnimation::OnFrame() {
  if (!m_grow_done && m_slider) ProgressGrowUp();
}

void ProgressAnimation::ProgressGrowUp() {
  Engine::KitProgressBar& bar = *m_slider;
  bar.SetValue(bar.Value() + m_speed * Engine::Clock::Delta());
  if (m_cur_exceed_count < m_exceed_count) {
    if (bar.Value() >= 1) {
      ++m_cur_exceed_count;
      // The part beyond 1 is dropped, so one step passes one full bar at most.
      bar.SetValue(0);
    }
  } else if (bar.Value() >= m_end_slider) {
    bar.SetValue(m_end_slider);
    // Cleared before the callback, which may thus add the next animation.
    m_exceed_count = m_cur_exceed_count = 0;
    m_grow_done = true;
    onProgressAnimationFinish();
  }
  onProgressAnimationChange();
}
