/*
 * Sets and reads the inputs, check boxes, sliders and buttons of the older kit. Much of it is a
 * single write to a control, kept as a function so that Controls.h can bind it to a lookup by node
 * and path. The longer functions deal with listeners, which run while a value is being set and may
 * destroy the control or fail.
 */
#include "ui/facade/kit/Controls.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "engine/kit/KitPointers.h"
#include "engine/values/Numbers.h"

using Engine::KitInput;
using Engine::KitSlider;
using Engine::KitToggle;
using Engine::Node;

void UiFacade::LetInputTakeIntegers(KitInput& input) {
  input.validation = Engine::InputValidation::Integer;
}

void UiFacade::SetInputLimit(KitInput& input, int32_t limit) {
  input.characterLimit = limit;
}

void UiFacade::SelectInput(KitInput& input, bool selectsAllOnFocus) {
  Engine::KitPointers::Select(&input.GetNode());
  input.selectsAllOnFocus = selectsAllOnFocus;
}

void UiFacade::HideInputLine(KitInput& input) {
  input.hidesNativeLine = true;
}

void UiFacade::OpenInput(KitInput& input, std::string_view prefix) {
  input.SetValue(prefix);
  // Setting the value, selecting and clicking can each run listeners that destroy the input, so it
  // is asked again before every further step.
  if (!input.IsDestroyed()) Engine::KitPointers::Select(&input.GetNode());
  if (!input.IsDestroyed()) input.OnClick();
  if (!input.IsDestroyed()) input.MoveCaretToEnd();
}

void UiFacade::SetToggleGroup(KitToggle& toggle, int32_t group) {
  toggle.group = group;
}

void UiFacade::SetSliderValue(KitSlider& slider, float value) {
  slider.SetValue(std::clamp(value, 0.0f, 1.0f));
}

float UiFacade::SliderValue(KitSlider& slider) {
  return slider.Value();
}

void UiFacade::SetSliderSteps(KitSlider& slider, int32_t steps) {
  slider.SetSteps(steps);
}

void UiFacade::SetButtonTarget(Engine::KitButton& button, Node* target) {
  button.SetTarget(target);
}

void UiFacade::SetButtonTouchColour(Engine::KitButton& button, Engine::Colour colour) {
  button.hoverColour = button.pressedColour = colour;
}

void MVUI::SetInputText(std::string_view text, Node* root, std::string_view path, bool ignoreCallback, bool) {
  auto* input = Locate<KitInput>(root, path, "Text trans null", "Text lbl null");
  if (!input) return;
  if (!ignoreCallback) return input->SetValue(text);
  // With the listeners moved out, SetValue finds none to call. They are put back afterwards,
  // replacing whatever was added in between.
  Engine::Listeners<> listeners = std::exchange(input->Changed(), {});
  input->SetValue(text);
  input->Changed() = std::move(listeners);
}

void MVUI::SetInputText(int64_t value, Node* root, std::string_view path, bool ignoreCallback, bool updateNativeInput) {
  const std::string text = Engine::ToText(value);
  Debuger::LogError("SetInputText was given an integer in place of a text: " + text);
  SetInputText(text, root, path, ignoreCallback, updateNativeInput);
}

void MVUI::SetCheckBox(bool isOn, Node* root, std::string_view path, bool instant, bool ignoreGroup) {
  auto* toggle = Locate<KitToggle>(root, path, "SetCheckBox trans null", "SetCheckBox toggle null");
  if (!toggle) return;
  // Also when a listener fails.
  struct Restore {
    KitToggle& toggle;
    int32_t group;
    // Runs on each way out, also when SetOn throws. The instant flag ends as false whatever it was
    // before, the group as the number read at the start.
    ~Restore() {
      toggle.isInstant = false;
      toggle.group = group;
    }
  } const restore{*toggle, toggle->group};

  // Has to follow the saving of the group: a toggle of group 3 is switched as one of group 0 and
  // then gets its 3 back.
  if (ignoreGroup) toggle->group = 0;
  toggle->isInstant = instant;
  toggle->SetOn(isOn);
}

void MVUI::SetProgressBarValueRange(float min, float max, Node* root, std::string_view path) {
  constexpr std::string_view noSlider = "SetProgressBarValueRange slider null";
  auto* slider = Locate<KitSlider>(root, path, noSlider, noSlider);
  if (!slider) return;
  if (min > max) return ReportError("SetProgressBarValueRange: the minimum is larger than the maximum");
  // Each end is judged by itself: -0.5 and 0.8 give 0 to 0.8, and 2 and 3 give 0 to 1.
  slider->SetRange(min >= 0 && min <= 1 ? min : 0, max >= 0 && max <= 1 ? max : 1);
}

void MVUI::SetOnAllChange(Engine::Callback<void(Node*)> callback) {
  // The event belongs to the class and not to one slider, so a second call replaces the callback
  // for all of them.
  KitSlider::ChangedByPlayer().Set(std::move(callback));
}
