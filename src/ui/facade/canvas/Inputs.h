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

inline constexpr At<&Engine::InputField::GetText> GetInputText;
// `updateNativeInput` has no effect: the keyboard always shows the field's text.
void SetInputText(std::string_view text, Engine::Node* root, std::string_view path = {}, bool ignoreCallback = false,
                  bool updateNativeInput = false);
inline constexpr At<&Engine::InputField::SetText> SetInputDefaultText;
inline constexpr On<UiFacade::FocusWithText> InputActive;
inline constexpr At<UiFacade::Focus> SetInputSelected;  // false focuses it too
inline constexpr At<&Engine::InputField::SetLimit> SetInputCharacterLimit;
inline constexpr At<UiFacade::AcceptOnlyIntegers> SetInputValidateInt;
inline constexpr At<UiFacade::HideNativeLine, "", "SetInputHide error: no InputField {name} (Node)"> SetInputHide;
inline constexpr At<UiFacade::SetSelectsAll, "", "SetInputAllTextOnFocus error: no MVUIInputField {name} (Node)">
    SetInputAllTextOnFocus;
inline constexpr At<UiFacade::SetInteractable, "InteractableInputField: trans is null, path = {path}",
                    "InteractableInputField: component is null, path = {path}">
    InteractableInputField;
inline constexpr At<UiFacade::SetInteractable> SetInputInteractable;

inline constexpr At<UiFacade::ListenToEdits> SetInputChangeCallback;
inline constexpr At<UiFacade::ListenToEditEnd> SetInputSubmitCallback;
// These three go through the node's event trigger. A node without an input field is an error line, and is bound anyway.
void SetInputCancelCallback(Engine::Callback<void()> callback, Engine::Node* root, std::string_view path = {});
void SetInputTouchCallback(Engine::Callback<void()> callback, Engine::Node* root, std::string_view path = {});
void SetInputSelectCallback(Engine::Callback<void()> callback, Engine::Node* root, std::string_view path = {});
// The last entry for a PointerKind in the node's event trigger. Both are made when they are missing.
std::shared_ptr<Engine::EventTrigger::Entry> BindEventTrigger(int32_t kind, Engine::Node* node);

inline constexpr At<UiFacade::InputTextHeight, "CalculateInputTextHeight: trans is null, path = {path}",
                    "CalculateInputTextHeight: input is null">
    CalculateInputTextHeight;
inline constexpr On<UiFacade::FitChatBox> UpdateChatInputSize;

}  // namespace MVUINew
