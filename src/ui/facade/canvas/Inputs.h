#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/controls/EventTrigger.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/text/MVUIInputField.h"

// Canvas input fields. A callback replaces all listeners of its event, and an empty one leaves none.
namespace UiFacade {

void FocusWithText(Engine::InputField& input, std::string_view text);
void Focus(Engine::InputField& input, bool ignored);
void AcceptOnlyIntegers(Engine::InputField& input);
void HideNativeLine(Engine::InputField& input);
void SetSelectsAll(MVUIInputField& input, bool selectsAll);
void SetInteractable(Engine::InputField& input, bool isInteractable);
void ListenToEdits(Engine::InputField& input, Engine::Callback<void(std::string)> callback);
void ListenToEditEnd(Engine::InputField& input, Engine::Callback<void()> callback);
float InputTextHeight(Engine::InputField& input);
// Grows the first text of a chat's input box to `height`, and the box around it with its layout's padding.
void FitChatBox(Engine::Node& box, int32_t minHeight, int32_t height);

}  // namespace UiFacade

namespace MVUINew {

// What stands in the input field.
inline constexpr At<&Engine::InputField::GetText> GetInputText;
// Writes into an input field. With `ignoreCallback` its change callback doesn't hear of it. `updateNativeInput` has no
// effect, because the keyboard always shows the field's text.
void SetInputText(std::string_view text, Engine::Node* root, std::string_view path = {}, bool ignoreCallback = false,
                  bool updateNativeInput = false);
// Writes into an input field, also what players can't type there; the change callback hears of it.
inline constexpr At<&Engine::InputField::SetText> SetInputDefaultText;
// Writes the text into an input field and opens the keyboard behind it, so that the player goes on from there.
inline constexpr On<UiFacade::FocusWithText> InputActive;
// Opens the keyboard for an input field; false does so, too.
inline constexpr At<UiFacade::Focus> SetInputSelected;
// The most characters that the input field takes, where an emoji counts as two; 0 means any number.
inline constexpr At<&Engine::InputField::SetLimit> SetInputCharacterLimit;
// Lets players type only whole numbers into the input field.
inline constexpr At<UiFacade::AcceptOnlyIntegers> SetInputValidateInt;
// Only keeps a flag: there is no line over the keyboard that it could hide.
inline constexpr At<UiFacade::HideNativeLine, "", "SetInputHide error: no InputField {name} (Node)"> SetInputHide;
// Whether all of the text is selected when the player taps into the field.
inline constexpr At<UiFacade::SetSelectsAll, "", "SetInputAllTextOnFocus error: no MVUIInputField {name} (Node)">
    SetInputAllTextOnFocus;
// Whether players can type into the field. One that is missing logs an error.
inline constexpr At<UiFacade::SetInteractable, "InteractableInputField: trans is null, path = {path}",
                    "InteractableInputField: component is null, path = {path}">
    InteractableInputField;
// Whether players can type into the field.
inline constexpr At<UiFacade::SetInteractable> SetInputInteractable;

// Called with the new text at each change. It replaces the one before; nil removes it.
inline constexpr At<UiFacade::ListenToEdits> SetInputChangeCallback;
// Called without arguments when the player has finished typing. It replaces the one before; nil removes it.
inline constexpr At<UiFacade::ListenToEditEnd> SetInputSubmitCallback;
// Called without arguments when the player cancels on the field. It replaces the one before. A node without an input
// field logs an error and gets the callback anyway.
void SetInputCancelCallback(Engine::Callback<void()> callback, Engine::Node* root, std::string_view path = {});
// Called without arguments when the player presses the field. It replaces the one before. A node without an input field
// logs an error and gets the callback anyway.
void SetInputTouchCallback(Engine::Callback<void()> callback, Engine::Node* root, std::string_view path = {});
// Called without arguments when the field is chosen. It replaces the one before. A node without an input field logs an
// error and gets the callback anyway.
void SetInputSelectCallback(Engine::Callback<void()> callback, Engine::Node* root, std::string_view path = {});
// The entry for one kind of pointer event on the node, whose `event` takes your function. The kind is a number of
// Engine.PointerKind: 2 is a press, 3 a release, 4 a click. Asked again, it gives the same entry.
std::shared_ptr<Engine::EventTrigger::Entry> BindEventTrigger(int32_t kind, Engine::Node* node);

// The height that the field's whole text takes at the width of its label, in pixels of the screen and not in UI units.
inline constexpr At<UiFacade::InputTextHeight, "CalculateInputTextHeight: trans is null, path = {path}",
                    "CalculateInputTextHeight: input is null">
    CalculateInputTextHeight;
// Grows a chat's input box to a text of the height `height`, with the padding of its layout, but never below
// `minHeight`.
inline constexpr On<UiFacade::FitChatBox> UpdateChatInputSize;

}  // namespace MVUINew
