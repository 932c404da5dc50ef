/*
 * Offers scripts the inputs, check boxes, sliders and buttons of the older kit as operations that
 * name a node and a path. The functions in UiFacade work on a control that has already been found;
 * the constants in MVUI wrap them, or a member function of the control, with the lookup and the
 * texts to report when it fails. Operations that need more than one lookup and one call, such as
 * SetInputText and SetCheckBox, are ordinary functions instead.
 */
#pragma once

#include <string_view>
#include <utility>

#include "engine/kit/KitButton.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitSlider.h"
#include "engine/kit/KitToggle.h"
#include "ui/root/paths/Rows.h"

// Inputs, check boxes, sliders and buttons of the older kit. A callback replaces all listeners of its event.
namespace UiFacade {

// Event is a member function that returns the listeners of one event, so a single template serves
// inputs and sliders alike. Each pair of control and event makes a function of its own, which the
// constants below can take as a template argument.
template <class Control, auto Event>
void ListenToKit(Control& control, Engine::Callback<void()> callback) {
  (control.*Event)().Set(std::move(callback));
}

// These five write fields or join several steps. Where one member function of the control is
// enough, the constants below name it directly, as SetInputDefaultText does with SetPlaceholder.
void LetInputTakeIntegers(Engine::KitInput& input);
void SetInputLimit(Engine::KitInput& input, int32_t limit);
void SelectInput(Engine::KitInput& input, bool selectsAllOnFocus);
void HideInputLine(Engine::KitInput& input);
// The prefix replaces the whole text, and the caret ends up behind it. The input may be gone on
// return if a listener destroyed it.
void OpenInput(Engine::KitInput& input, std::string_view prefix);

// SetCheckBox uses group 0 to keep a toggle apart from the others of its group.
void SetToggleGroup(Engine::KitToggle& toggle, int32_t group);

// Values outside 0 to 1 are moved to the nearer end: 1.4 sets 1 and -0.2 sets 0.
void SetSliderValue(Engine::KitSlider& slider, float value);
float SliderValue(Engine::KitSlider& slider);
void SetSliderSteps(Engine::KitSlider& slider, int32_t steps);

void SetButtonTarget(Engine::KitButton& button, Engine::Node* target);
// Gives the hovered and the pressed state the same colour and leaves the other colours alone.
void SetButtonTouchColour(Engine::KitButton& button, Engine::Colour colour);

}  // namespace UiFacade

namespace MVUI {

// The first text reports a node that wasn't found, the second a node without the control.
inline constexpr At<&Engine::KitInput::Value, "GetInputText trans null", "Input null"> GetInputText;
// `updateNativeInput` has no effect: the keyboard always shows the input's value.
void SetInputText(std::string_view text, Engine::Node* root, std::string_view path = {}, bool ignoreCallback = false,
                  bool updateNativeInput = false);
// Works, but logs an error: callers are to pass text.
void SetInputText(int64_t value, Engine::Node* root, std::string_view path = {}, bool ignoreCallback = false,
                  bool updateNativeInput = false);
inline constexpr At<&Engine::KitInput::SetPlaceholder, "Text trans null", "Text lbl null"> SetInputDefaultText;
inline constexpr At<UiFacade::LetInputTakeIntegers, "Text trans null", "Text lbl null"> SetInputValidateInt;
inline constexpr At<&Engine::KitInput::SetSelected, "Text trans null", "Text lbl null"> SetInputSelected;
inline constexpr At<UiFacade::SetInputLimit, "SetInputCharacterLimit trans null", "SetInputCharacterLimit input null">
    SetInputCharacterLimit;
// Besides setting the flag this selects the input at once, so the call moves the focus.
inline constexpr At<UiFacade::SelectInput, "SetInputAllTextOnFocus trans null", "SetInputAllTextOnFocus input null">
    SetInputAllTextOnFocus;
// Works one way only: it sets the flag, and there is no argument to clear it.
inline constexpr At<UiFacade::HideInputLine, "SetInputHide trans null"> SetInputHide;
inline constexpr On<UiFacade::OpenInput, "InputActive trans null", "InputActive input null"> InputActive;
// Takes no node, since the keyboard is closed through the class and not through one input.
inline void HideKeyboard() {
  Engine::KitInput::CloseKeyboard();
}

// The callback gets no arguments; a listener that needs the new text reads it with GetInputText.
inline constexpr At<UiFacade::ListenToKit<Engine::KitInput, &Engine::KitInput::Changed>,
                    "SetInputChangeCallback trans null", "SetInputChangeCallback input null">
    SetInputChangeCallback;
inline constexpr At<UiFacade::ListenToKit<Engine::KitInput, &Engine::KitInput::Submitted>,
                    "SetInputSubmitCallback trans null", "SetInputSubmitCallback input null">
    SetInputSubmitCallback;
inline constexpr At<UiFacade::ListenToKit<Engine::KitInput, &Engine::KitInput::Cancelled>,
                    "SetInputCancelCallback trans null", "SetInputCancelCallback input null">
    SetInputCancelCallback;
inline constexpr At<UiFacade::ListenToKit<Engine::KitInput, &Engine::KitInput::Touched>,
                    "SetInputTouchCallback trans null", "SetInputTouchCallback input null">
    SetInputTouchCallback;
inline constexpr At<UiFacade::ListenToKit<Engine::KitInput, &Engine::KitInput::Selected>,
                    "SetInputSelectCallback trans null", "SetInputSelectCallback input null">
    SetInputSelectCallback;

// With `ignoreGroup` the other toggles of its group stay as they are.
void SetCheckBox(bool isOn, Engine::Node* root, std::string_view path = {}, bool instant = false,
                 bool ignoreGroup = false);
inline constexpr At<&Engine::KitToggle::IsOn, "GetCheckBox trans null", "GetCheckBox toggle null"> GetCheckBox;
inline constexpr At<UiFacade::SetToggleGroup, "SetCheckBoxGroup trans null", "SetCheckBoxGroup toggle null">
    SetCheckBoxGroup;

inline constexpr At<UiFacade::SetSliderValue, "SetProgressBar trans null", "SetProgressBar slider null"> SetProgressBar;
inline constexpr At<UiFacade::SliderValue, "GetProgressBar trans null", "GetProgressBar slider null"> GetProgressBar;
// Both texts are the same, so the log doesn't tell a missing node from a missing slider.
// SetProgressBarCallback below does likewise.
inline constexpr At<UiFacade::SetSliderSteps, "SetProgressBarStep slider null", "SetProgressBarStep slider null">
    SetProgressBarStep;
// A minimum outside 0 to 1 is 0, such a maximum 1.
void SetProgressBarValueRange(float min, float max, Engine::Node* root, std::string_view path = {});
// As with the inputs the new value isn't passed along; GetProgressBar reads it.
inline constexpr At<UiFacade::ListenToKit<Engine::KitSlider, &Engine::KitSlider::Changed>,
                    "SetProgressBarCallback slider null", "SetProgressBarCallback slider null">
    SetProgressBarCallback;
inline constexpr At<UiFacade::ListenToKit<Engine::KitSlider, &Engine::KitSlider::Submitted>,
                    "SetProgressBarSubmitCallback trans null", "SetProgressBarSubmitCallback slider null">
    SetProgressBarSubmitCallback;
// Kept apart from the callbacks of single sliders, so setting this one doesn't replace theirs.
void SetOnAllChange(Engine::Callback<void(Engine::Node*)> callback);  // the player has changed any slider

// A button that can't be reached is reported under the name GetTrans, here and in the next
// constant, and not under that of the operation.
inline constexpr At<UiFacade::SetButtonTarget, "GetTrans trans null"> SetUIButtonTweenTarget;
inline constexpr At<UiFacade::SetButtonTouchColour, "GetTrans trans null"> SetUIButtonHoverPressedColor;

}  // namespace MVUI
