/*
 * Joins an edited text to a label that shows a part of it. Node events and keystrokes change
 * m_text; Follow then refreshes the label and tells `changed` if the text differs. KitPointers
 * holds the selected node, while m_isSelected says whether this line has accepted the selection,
 * and OnChosen brings the two together.
 */
#include "engine/kit/KitInput.h"

#include "engine/device/Keystrokes.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPointers.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/Node.h"
#include "engine/text/ClipboardKeys.h"
#include "engine/values/Characters.h"

namespace Engine {

// The public fields can be set at any moment, so they are copied into the text when an edit begins
// here.
EditedText& KitInput::Editing() {
  m_text.rules.validation = validation;
  m_text.limit = characterLimit;
  return m_text;
}

std::string KitInput::Value() const {
  return FromUnits(m_text.Text());
}
void KitInput::SetValue(std::string_view value) {
  EditedText& edited = Editing();
  // Must be asked before the text is replaced. A caret at the end of "ab" then goes from 2 to 4
  // when the text becomes "abcd".
  const bool staysAtEnd = edited.IsAtEnd();
  const bool hasChanged = edited.SetText(ToUnits(value));
  if (staysAtEnd) edited.MoveToEnd();
  Follow(hasChanged);
}
void KitInput::SetPlaceholder(std::string_view placeholder) {
  m_placeholder = placeholder;
  Show();
}
KitLabel* KitInput::Label() const {
  return m_label;
}
void KitInput::SetLabel(KitLabel* label) {
  m_label = label;
  Show();
}

void KitInput::Show() {
  if (!m_label) return;
  const std::u16string text = m_text.ShownText();
  // Updates m_shown, by which the text is cut below. A line that isn't selected passes caret 0, so
  // that its beginning is seen.
  m_label->ScrollTo(text, m_isSelected ? m_text.Caret() : 0, m_shown);
  if (text.empty()) return m_label->SetText(m_placeholder);
  m_label->SetPlainText(FromUnits(text.substr(m_shown.first, m_shown.end - m_shown.first)));
}
void KitInput::Follow(bool hasChanged) {
  Show();
  if (hasChanged) m_changed();
}

void KitInput::MoveCaretToEnd() {
  m_text.MoveToEnd();
  Show();
}

void KitInput::SetSelected(bool isSelected) {
  if (isSelected) {
    KitPointers::Select(&GetNode());
    OnChosen(true);  // its node may have been selected while this was off
  } else if (m_isSelected) {
    KitPointers::Select(nullptr);
  }
}

KitInput* KitInput::Edited() {
  const Node* selected = KitPointers::Selected();
  auto* input = selected ? selected->Get<KitInput>() : nullptr;
  return input && input->IsSelected() ? input : nullptr;
}
void KitInput::CloseKeyboard() {
  if (KitInput* input = Edited()) input->SetSelected(false);
}

void KitInput::Type(std::string_view text) {
  Follow(Editing().Type(ToUnits(text)));
}
void KitInput::Submit() {
  // Closed before the listeners are told, so one that opens the line again isn't undone.
  SetSelected(false);
  m_submitted();
}
void KitInput::Cancel() {
  SetSelected(false);
  m_cancelled();
}

void KitInput::OnPress(bool isPressed) {
  if (isPressed && IsActiveAndEnabled()) m_touched();
}
void KitInput::OnClick() {
  if (IsActiveAndEnabled()) SetSelected(true);
}

void KitInput::OnChosen(bool isChosen) {
  // Repeated calls end here, so `selected` is told once for each opening. Closing passes even when
  // the component is off, which OnDisabled relies on.
  if (isChosen == m_isSelected || (isChosen && !IsActiveAndEnabled())) return;
  m_isSelected = isChosen;
  if (!isChosen) return Show();
  Pointers::Select(nullptr);  // a text field of a canvas gives the keyboard back
  if (selectsAllOnFocus) {
    m_text.SelectAll();
  } else {
    m_text.MoveToEnd();
  }
  Show();
  m_selected();
}

// Characters come through Type: only the system's keyboard knows which ones the keys make.
void KitInput::OnKeyPressed(Key key) {
  if (!m_isSelected) return;
  if (key == Key::Return) return Submit();
  if (key == Key::Escape) return Cancel();
  Follow(m_text.Press(key, Input::IsHeld(Key::Shift)));
}

void KitInput::OnKeystroke(const Keystroke& keystroke) {
  if (!keystroke.text.empty()) return Type(keystroke.text);
  if (keystroke.withControl) {
    PressWithControl(keystroke.key, Editing(), [this](std::string_view text) { Type(text); });
  }
  // A held return or escape key must not submit or cancel again with each repeat.
  const bool isEnd = keystroke.key == Key::Return || keystroke.key == Key::Escape;
  if (keystroke.isRepeat && !isEnd) OnKeyPressed(keystroke.key);
}

void KitInput::OnEnabled() {
  Show();
}
void KitInput::OnDisabled() {
  SetSelected(false);
}

}  // namespace Engine
