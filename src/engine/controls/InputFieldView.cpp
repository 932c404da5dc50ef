// Which part of its text an input field shows, and where its characters lie.
#include "engine/controls/InputField.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

const TextGenerator& InputField::LayOutAll(std::u16string_view text) {
  TextSettings settings = m_label->SettingsFor(m_label->Rect().Size());
  settings.hasHiddenLines = true;
  if (m_lines == InputLines::Single) settings.horizontal = HorizontalOverflow::Overflow;
  m_layout.Populate(m_label->FormOfTyped(text), settings);
  return m_layout;
}

// The last thing that happens is the label's change, whose listeners may set another text.
void InputField::Show() {
  if (m_label) m_label->SetHasMarkup(false);  // what a player types is text, even where it looks like a tag
  const std::u16string text = Editing().ShownText();
  if (m_placeholder) m_placeholder->SetEnabled(text.empty());
  if (!m_label) return;
  const TextGenerator& layout = LayOutAll(text);
  const Vector2 room = m_label->Rect().Size() * m_label->PixelsPerUnit();
  if (m_lines == InputLines::Single) {
    m_shown.ScrollInLine(layout, text, Caret(), room.x);
  } else if (layout.Lines().empty() || m_label->Vertical() == VerticalOverflow::Overflow) {
    m_shown = {0, static_cast<int32_t>(text.size())};
  } else {
    m_shown.ScrollByLines(layout, text, Caret(), room.y);
  }
  m_label->SetUnits(text.substr(m_shown.first, m_shown.end - m_shown.first));
}

int32_t InputField::ShownUnitAt(Vector2 point) const {
  return m_label ? CaretAt(m_label->LaidOut(), m_label->WrittenUnits(), point * m_label->PixelsPerUnit()) : 0;
}

void InputField::MoveByLines(int32_t lines, bool selects) {
  if (!m_label) return;
  const std::u16string text = Editing().ShownText();
  const TextGenerator& layout = LayOutAll(text);
  const int32_t line = layout.LineOf(Caret()) + lines;
  int32_t unit = line < 0 ? 0 : static_cast<int32_t>(m_text.size());
  if (line >= 0 && line < static_cast<int32_t>(layout.Lines().size())) {
    const TextGenerator::Line& wanted = layout.Lines()[static_cast<size_t>(line)];
    unit = CaretAt(layout, text, {layout.Characters()[static_cast<size_t>(Caret())].x, wanted.top - wanted.height / 2});
  }
  Select(selects ? Anchor() : unit, unit);
}

}  // namespace Engine
