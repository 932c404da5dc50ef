#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/text/EditedText.h"
#include "engine/text/ShownPart.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class KitLabel;
struct Keystroke;
enum class Key : int32_t;

// A line that the player types into. A press selects it, and while it is selected it hears the keyboard. Its label
// shows what was typed, with tags as ordinary text and as much of it as fits around the caret, or the placeholder while
// there is nothing.
class KitInput final : public Component {
 public:
  static void Describe(TypeInfo<KitInput>& type);

  std::string Value() const;
  // Sets the text from code, without validation; the length limit still applies.
  void SetValue(std::string_view value);
  const std::string& Placeholder() const { return m_placeholder; }
  // Shown while the line is empty.
  void SetPlaceholder(std::string_view placeholder);
  // The label that shows the text, or nil.
  KitLabel* Label() const;
  void SetLabel(KitLabel* label);

  // What the player may type.
  InputValidation validation = InputValidation::None;
  // How many UTF-16 units the text may have; 0 is any number. Most emoji have two or more.
  int32_t characterLimit = 0;
  // Typing then replaces the old text. Otherwise the caret is put at the end.
  bool selectsAllOnFocus = false;
  bool hidesNativeLine = false;  // only kept: there is no line above the keyboard that it could hide

  bool IsSelected() const { return m_isSelected; }
  // Opens the line for typing and closes it, without telling `submitted` or `cancelled`.
  void SetSelected(bool isSelected);
  const EditedText& Text() const { return m_text; }
  int32_t FirstShown() const { return m_shown.first; }

  // The text has changed, by typing or by code.
  Listeners<>& Changed() { return m_changed; }
  // The player has pressed the return key.
  Listeners<>& Submitted() { return m_submitted; }
  // The player has pressed the escape key, or a phone's back key. A tap elsewhere closes the line without telling it.
  Listeners<>& Cancelled() { return m_cancelled; }
  // A pointer has gone down on the line, which has opened it for typing by then.
  Listeners<>& Touched() { return m_touched; }
  // The line was opened for typing.
  Listeners<>& Selected() { return m_selected; }

  void MoveCaretToEnd();

  // Puts the text in the place of the selection, as if it was typed: characters that the line doesn't allow are left
  // out.
  void Type(std::string_view text);
  // Closes the line and tells `submitted`.
  void Submit();
  // Closes the line and tells `cancelled`. The text stays.
  void Cancel();
  // The one whose keyboard is open, or null.
  static KitInput* Edited();
  // Closes the line that is open, whichever that is.
  static void CloseKeyboard();

  // The node's events call it, as the other methods that begin with "On".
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
  ShownPart m_shown;
  std::string m_placeholder;
  Ref<KitLabel> m_label;
  bool m_isSelected = false;
  Listeners<> m_changed, m_submitted, m_cancelled, m_touched, m_selected;
};

}  // namespace Engine
