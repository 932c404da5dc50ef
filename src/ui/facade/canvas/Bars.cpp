/*
 * Adjusts progress bars and sliders, limiting the values from scripts before the widgets get them.
 */
#include "ui/facade/canvas/Bars.h"

#include <algorithm>

void UiFacade::SetBarValue(MVUIProgressBar& bar, float value) {
  bar.SetValue(std::max(value, 0.0f));
}

float UiFacade::BarValue(MVUIProgressBar& bar) {
  return bar.Value();
}

void UiFacade::SetSliderFraction(Engine::Slider& slider, float value) {
  slider.SetValue(std::clamp(value, 0.0f, 1.0f));
}

void UiFacade::SetBarSteps(MVUIProgressBar& bar, int32_t steps) {
  bar.SetWhole(true);
  bar.SetMost(static_cast<float>(steps));
}

void UiFacade::SetBarRange(MVUIProgressBar& bar, float min, float max) {
  // After this check a negative maximum implies a negative minimum, so (-5, -2) becomes the range
  // 0 to 1.
  if (min > max) return;
  bar.SetLeast(std::max(min, 0.0f));
  bar.SetMost(max < 0 ? 1 : max);
}

void MVUINew::SetOnAllChange(Engine::Callback<void(Engine::Node*)> callback) {
  MVUIProgressBar::onUserChangeValue().Set(std::move(callback));
}
