#pragma once

#include "ui/facade/canvas/PlainListener.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/bars/MVUIProgressBar.h"

// Progress bars and plain sliders of the canvas. A callback replaces all listeners of its event.
namespace UiFacade {

void SetBarValue(MVUIProgressBar& bar, float value);  // at least 0
float BarValue(MVUIProgressBar& bar);
void SetSliderFraction(Engine::Slider& slider, float value);  // from 0 to 1
void SetBarSteps(MVUIProgressBar& bar, int32_t steps);
// A negative minimum is 0 and a negative maximum 1. A minimum above the maximum changes nothing.
void SetBarRange(MVUIProgressBar& bar, float min, float max);
template <auto Event>
void ListenToBar(MVUIProgressBar& bar, Engine::Callback<void()> callback) {
  SetPlainListener(bar.*Event, std::move(callback));
}

}  // namespace UiFacade

namespace MVUINew {

inline constexpr At<UiFacade::SetBarValue> SetProgressBar;
inline constexpr At<UiFacade::BarValue> GetProgressBar;
inline constexpr At<UiFacade::SetSliderFraction> SetProgressBarUGUI;
inline constexpr At<&Engine::Slider::Value> GetProgressBarUGUI;
inline constexpr At<UiFacade::SetBarSteps> SetProgressBarStep;
inline constexpr At<UiFacade::SetBarRange> SetProgressBarValueRange;

inline constexpr At<UiFacade::ListenToBar<&MVUIProgressBar::changed>> SetProgressBarCallback;
inline constexpr At<UiFacade::ListenToBar<&MVUIProgressBar::onSubmit>> SetProgressBarSubmitCallback;
inline constexpr At<UiFacade::ListenToBar<&MVUIProgressBar::onClick>> SetProgressBarClickCallback;
void SetOnAllChange(Engine::Callback<void(Engine::Node*)> callback);  // the player has changed any bar

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::SetSliderFraction, "", "Slider component is null"> SetProgressBarUGUI;
inline constexpr At<&Engine::Slider::Value> GetProgressBarUGUI;

}  // namespace MVUI
