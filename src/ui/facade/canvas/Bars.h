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

// Sets the bar's value, in the range that SetProgressBarValueRange gave it; 0 to 1 without one. Below 0 is 0.
inline constexpr At<UiFacade::SetBarValue> SetProgressBar;
// The bar's value, in its own range.
inline constexpr At<UiFacade::BarValue> GetProgressBar;
// Sets the value of a plain slider, which need not be a progress bar. It is kept between 0 and 1.
inline constexpr At<UiFacade::SetSliderFraction> SetProgressBarUGUI;
// The value of a plain slider.
inline constexpr At<&Engine::Slider::Value> GetProgressBarUGUI;
// Lets the bar take only whole numbers from its minimum to `steps`.
inline constexpr At<UiFacade::SetBarSteps> SetProgressBarStep;
// The values at the bar's empty and full end. A minimum above the maximum changes nothing. Else a negative minimum
// counts as 0, and a negative maximum as 1.
inline constexpr At<UiFacade::SetBarRange> SetProgressBarValueRange;

// Called without arguments after each change of the value, by the player or a script. It replaces the one before; nil
// removes it.
inline constexpr At<UiFacade::ListenToBar<&MVUIProgressBar::changed>> SetProgressBarCallback;
// Called without arguments when the player lets go of the bar. It replaces the one before; nil removes it.
inline constexpr At<UiFacade::ListenToBar<&MVUIProgressBar::onSubmit>> SetProgressBarSubmitCallback;
// Called without arguments when the player presses the bar. It replaces the one before; nil removes it.
inline constexpr At<UiFacade::ListenToBar<&MVUIProgressBar::onClick>> SetProgressBarClickCallback;
// Called with the bar's node when the player, not a script, has changed any progress bar. There is one such function
// for all bars.
void SetOnAllChange(Engine::Callback<void(Engine::Node*)> callback);

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiFacade::SetSliderFraction, "", "Slider component is null"> SetProgressBarUGUI;
inline constexpr At<&Engine::Slider::Value> GetProgressBarUGUI;

}  // namespace MVUI
