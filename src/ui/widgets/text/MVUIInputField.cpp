/*
 * Places the caret by tap and limits the number of lines of an input field. A press stores the
 * tapped position, PlaceCaret uses it while the tap flag stands, and the end of the frame clears
 * the flag. The line limit runs when the label's geometry changes and writes the cut text back to
 * the field.
 */
#include "ui/widgets/text/MVUIInputField.h"

#include "engine/canvas/ScreenPoints.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Characters.h"
#include "ui/widgets/MissingPart.h"

void MVUIInputField::OnPointerDown(Engine::PointerEvent& event) {
  InputField::OnPointerDown(event);
  if (!Label()) return;
  if (const auto point = Engine::ScreenToLocal(Label()->GetNode(), event.position, event.PressCamera())) {
    // The label may show only a part of a long text, so the index in it is shifted by the first
    // shown unit.
    m_originCaret = ShownUnitAt(*point) + FirstShown();
    m_isTapped = true;
  }
}

void MVUIInputField::OnPointerClick(Engine::PointerEvent& event) {
  InputField::OnPointerClick(event);
  m_isTapped = true;
}

void MVUIInputField::OnLateFrame() {
  InputField::OnLateFrame();
  // Cleared after the base class has done its work, so a PlaceCaret during that still sees the
  // tap.
  m_isTapped = false;
}

void MVUIInputField::PlaceCaret() {
  if (selectAllTextUponFocus) return InputField::PlaceCaret();
  const int32_t caret = m_isTapped ? m_originCaret : static_cast<int32_t>(Units().size());
  Select(caret, caret);
}

void MVUIInputMaxLine::OnCreated() {
  m_input = GetNode().Get<Engine::InputField>();
  Engine::Text* label = m_input ? m_input->Label() : nullptr;
  if (!Widgets::MissingPart().Check(label, *this, "InputField with a label")) return;
  label->GeometryChanged().AddOnce(this, &MVUIInputMaxLine::ValidateLine);
}

void MVUIInputMaxLine::ValidateLine() {
  Engine::Text* label = m_input ? m_input->Label() : nullptr;
  if (!label || MaxLine < 1) return;
  std::u16string_view text = m_input->Units();
  if (MaxLine == 1 && text.size() <= 1) return;
  Engine::TextSettings settings = label->SettingsFor(label->Rect().Size());
  settings.hasHiddenLines = true;
  m_cachedTextGenerator.Populate(label->FormOfTyped(text), settings);
  const auto lines = m_cachedTextGenerator.Lines();
  if (std::ssize(lines) <= MaxLine) return;
  // With MaxLine 2, the lines of "a\nb\nc" start at 0, 2 and 4. The cut at 4 leaves "a\nb\n", and
  // without its last break the text is "a\nb".
  text = text.substr(0, lines[MaxLine].first);
  if (text.ends_with(u'\n')) text.remove_suffix(1);
  m_input->SetTextSilently(Engine::FromUnits(text));
}
