#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/text/EditedText.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class KitLabel;
struct Keystroke;
enum class Key : int32_t;

// A line that the player types into. A press selects it, and while it is selected it hears the keyboard. Its label shows
// what was typed, with tags as ordinary text, or the placeholder while there is nothing.
class KitInput final : public Component {
 public:
  static void Describe(TypeInfo<KitInput>& type);

  std::string Value() const;
  // Sets the text from code, without validation; the length limit still applies.
  void SetValue(std::string_view value);
  const std::string& Placeholder() const { return m_placeholder; }
  void SetPlaceholder(std::string_view placeholder);
  KitLabel* Label() const;
  void SetLabel(KitLabel* label);

  // What the player may type, and how many units the value may have; 0 is any number.
  InputValidation validation = InputValidation::None;
  int32_t characterLimit = 0;
  bool selectsAllOnFocus = false;
  bool hidesNativeLine = false;  // the native input line that some phones show above their keyboard

  bool IsSelected() const { return m_isSelected; }
  void SetSelected(bool isSelected);
  const EditedText& Text() const { return m_text; }

  Listeners<>& Changed() { return m_changed; }
  Listeners<>& Submitted() { return m_submitted; }
  Listeners<>& Cancelled() { return m_cancelled; }  // the player has put the keyboard away
  Listeners<>& Touched() { return m_touched; }
  Listeners<>& Selected() { return m_selected; }

  void MoveCaretToEnd() { m_text.MoveToEnd(); }

  // Keyboard input.
  void Type(std::string_view text);
  void Submit();
  void Cancel();
  // The one whose keyboard is open, or null.
  static KitInput* Edited();
  static void CloseKeyboard();

  void OnPress(bool isPressed);
  void OnClick();  // opens it for typing
  void OnChosen(bool isChosen);
  void OnKeyPressed(Key key);
  void OnKeystroke(const Keystroke& keystroke);  // of those that OnKeyPressed doesn't hear of
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  EditedText& Editing();  // with the rules as they are now
  void Show();
  void Follow(bool hasChanged);

  EditedText m_text;
  std::string m_placeholder;
  Ref<KitLabel> m_label;
  bool m_isSelected = false;
  Listeners<> m_changed, m_submitted, m_cancelled, m_touched, m_selected;
};

}  // namespace Engine
