/*
 * Turns keys, pointer events and calls from code into edits of one text. Editing first brings the
 * settings and m_text into m_edited, the edit happens there, and Follow copies the result back,
 * shows it and raises `changed`. Focus comes in two steps: Activate only asks for it, and
 * TakeFocus grants it at the next keystroke, submit or late frame. At most one field is in
 * s_focused.
 */
#include "engine/controls/InputField.h"

#include <utility>

#include "engine/canvas/ScreenPoints.h"
#include "engine/device/Keystrokes.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/Node.h"
#include "engine/text/ClipboardKeys.h"
#include "engine/values/Characters.h"

namespace Engine {
namespace {

Ref<InputField> s_focused;

}  // namespace

EditedText& InputField::Editing() {
  m_edited.rules = m_content == InputContent::Custom ? m_customRules : InputRules::Of(m_content);
  m_edited.lines = m_lines;
  m_edited.limit = m_limit;
  if (m_edited.Text() != m_text) m_edited.SetText(m_text);  // a template has written it
  return m_edited;
}

// The label's listeners may have cut the text again, so that nothing has changed in the end.
void InputField::Follow(bool tells) {
  const std::u16string before = std::exchange(m_text, m_edited.Text());
  Show();
  if (tells && m_text != before) changed(GetText());
}

std::string InputField::GetText() const {
  return FromUnits(m_text);
}
void InputField::SetText(std::string_view text) {
  Write(text, true);
}
void InputField::SetTextSilently(std::string_view text) {
  Write(text, false);
}
void InputField::Write(std::string_view text, bool tells) {
  EditedText& edited = Editing();
  // Typing at the end goes on at the end, whatever code adds there or rewrites.
  const bool staysAtEnd = m_isFocused && edited.IsAtEnd();
  // Whether the caret is at the end has to be asked before this line replaces the text.
  edited.SetText(ToUnits(text));
  if (staysAtEnd) edited.MoveToEnd();
  Follow(tells);
}

void InputField::SetContent(InputContent content) {
  m_content = content;
  Show();
}
void InputField::SetCustomRules(const InputRules& rules) {
  m_customRules = rules;
  Show();
}
void InputField::SetLines(InputLines lines) {
  m_lines = lines;
  // Writing the text again puts it through the new setting. Listeners hear of it only if that
  // alters the text.
  SetText(GetText());
}
void InputField::SetLimit(int32_t limit) {
  m_limit = limit;
  SetText(GetText());
}
void InputField::SetLabel(Text* label) {
  m_label = label;
  Show();
}
void InputField::SetPlaceholder(Graphic* placeholder) {
  m_placeholder = placeholder;
  Show();
}

void InputField::Activate() {
  if (m_isFocused || !IsInteractable()) return;
  m_waitsForFocus = true;
  Pointers::Select(&GetNode());
}

void InputField::Deactivate() {
  m_waitsForFocus = false;
  // Lets `ended` be raised once per focus, even when a listener disables the field and so comes
  // back here.
  if (!std::exchange(m_isFocused, false)) return;
  // Another field may have taken the focus already, and its entry must stay.
  if (s_focused == this) s_focused = nullptr;
  m_isCaretChosen = false;
  m_edited.MoveTo(0);
  Show();
  ended(GetText());
}

InputField* InputField::Focused() {
  return s_focused;
}

void InputField::OnLateFrame() {
  if (m_isFocused && !IsInteractable()) Deactivate();
  TakeFocus();
  m_isCaretChosen = false;
}

void InputField::TakeFocus() {
  // The request is used up even if the field cannot take the focus now, so it won't grab it
  // unexpectedly later.
  if (!std::exchange(m_waitsForFocus, false) || m_isFocused || !IsInteractable()) return;
  m_isFocused = true;
  s_focused = this;
  if (!m_isCaretChosen) PlaceCaret();
  // PlaceCaret goes through Select, which sets this flag, so it is cleared afterwards.
  m_isCaretChosen = false;
}

// With five units of text this selects 0 to 5, or puts the caret at 5.
void InputField::PlaceCaret() {
  const auto end = static_cast<int32_t>(m_text.size());
  Select(selectsAllOnFocus ? 0 : end, end);
}

void InputField::OnEnabled() {
  Show();
}
void InputField::OnDisabled() {
  Deactivate();
}
void InputField::OnRectangleChanged() {
  Show();
}

void InputField::Select(int32_t anchor, int32_t caret) {
  Editing().Select(anchor, caret);
  m_isCaretChosen = true;
  Show();
}

void InputField::Type(std::string_view text) {
  if (isReadOnly) return;
  Editing().Type(ToUnits(text));
  Follow(true);
}

void InputField::Press(Key key, bool selects) {
  if (key == Key::Up || key == Key::Down) return MoveByLines(key == Key::Up ? -1 : 1, selects);
  // Read-only fields still let the caret move and select; only the deleting keys are dropped.
  if (isReadOnly && (key == Key::Backspace || key == Key::Delete)) return;
  Editing().Press(key, selects);
  Follow(true);
}

void InputField::OnKeystroke(const Keystroke& keystroke) {
  // Keys that arrive after Activate but before the late frame would be lost without this.
  TakeFocus();
  if (!m_isFocused) return;
  if (!keystroke.text.empty()) return Type(keystroke.text);
  const bool isCharacter = keystroke.key >= Key::Space && keystroke.key < Key::Delete;  // it comes as a text, too
  if (!isCharacter) return Press(keystroke.key, keystroke.withShift);
  if (keystroke.withControl) {
    // Text inserted by a shortcut takes the way through Type, so that isReadOnly holds and
    // `changed` is raised.
    PressWithControl(keystroke.key, Editing(), [this](std::string_view text) { Type(text); });
  }
}

// Submitting focuses a field that isn't focused yet, adds a line break where those are allowed,
// and otherwise submits the text.
void InputField::OnSubmit() {
  TakeFocus();
  if (!m_isFocused) return Activate();
  if (m_lines == InputLines::SeveralWithLineBreaks) return Type("\n");
  Submit();
}

void InputField::OnSelect() {
  if (activatesOnSelection) Activate();
}

void InputField::OnPointerDown(PointerEvent& event) {
  // An unfocused field that selects everything on focus ignores the position, as a caret chosen
  // here would prevent that selection.
  if (!Accepts(event) || (!m_isFocused && selectsAllOnFocus)) return;
  const int32_t unit = UnitUnder(event);
  // Shift keeps the anchor: with it at 2, pressing at unit 7 selects 2 to 7.
  Select(Input::IsHeld(Key::Shift) ? Anchor() : unit, unit);
}
void InputField::OnPointerClick(PointerEvent& event) {
  if (Accepts(event)) Activate();
}

bool InputField::Handles(PointerKind kind) const {
  // Only drags get through, so OnPointerEvent need not look at the kind.
  return kind == PointerKind::Drag && m_isFocused;
}
void InputField::OnPointerEvent(PointerKind, PointerEvent& event) {
  if (Accepts(event)) Select(Anchor(), UnitUnder(event));
}

int32_t InputField::UnitUnder(const PointerEvent& event) const {
  if (!m_label) return 0;
  const std::optional<Vector2> point = ScreenToLocal(m_label->GetNode(), event.position, event.PressCamera());
  // The label may show just a part of the text: if that begins at unit 10, its unit 3 is unit 13
  // of the whole. Without a point on the label the caret stays where it is.
  return point ? FirstShown() + ShownUnitAt(*point) : Caret();
}

}  // namespace Engine
