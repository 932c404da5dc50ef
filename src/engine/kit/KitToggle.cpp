/*
 * Switches a box on and off, shows that through its mark's alpha, and lets a toggle that goes on
 * switch off its group. The list of enabled toggles is shared by all of them; SetOn walks through
 * a copy of it and tells its own listeners last.
 */
#include "engine/kit/KitToggle.h"

#include <vector>

#include "engine/kit/KitWidget.h"
#include "engine/motion/Tweens.h"

namespace Engine {
namespace {

constexpr float kFadeTime = 0.15f;
std::vector<KitToggle*> shown;

}  // namespace

KitWidget* KitToggle::Mark() const {
  return m_mark;
}
void KitToggle::SetMark(KitWidget* mark) {
  m_mark = mark;
  ShowMark(true);
}

void KitToggle::SetOn(bool isOn) {
  if (isOn == m_isOn) return;
  // Set before the others are switched off, so their listeners already find this one on.
  m_isOn = isOn;
  ShowMark(isInstant);
  if (isOn && group != 0) {
    // Their listeners may show and hide others.
    const std::vector<Ref<KitToggle>> others(shown.begin(), shown.end());
    for (const Ref<KitToggle>& other : others) {
      if (other && other != this && other->group == group) other->SetOn(false);
    }
  }
  m_changed();
}

void KitToggle::ShowMark(bool isInstant) {
  // A fade that still runs would go on overwriting the alpha set below.
  Tweens::Kill(this);
  if (!m_mark) return;
  const float alpha = m_isOn ? 1 : 0;
  if (isInstant || !IsActiveAndEnabled()) return m_mark->SetAlpha(alpha);
  KitWidget* mark = m_mark;
  Tweens::To<float>({mark, &KitWidget::Alpha}, {mark, &KitWidget::SetAlpha}, alpha, kFadeTime)
      ->SetUnscaled()
      ->SetTarget(this);
}

void KitToggle::OnClick() {
  if (IsActiveAndEnabled() && !(m_isOn && group != 0)) SetOn(!m_isOn);
}

void KitToggle::OnEnabled() {
  shown.push_back(this);
  ShowMark(true);
}
void KitToggle::OnDisabled() {
  std::erase(shown, this);
  ShowMark(true);
}

}  // namespace Engine
