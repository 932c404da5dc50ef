// Which part of its text an input field shows.
#include <algorithm>

#include "engine/controls/InputField.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

const TextGenerator& InputField::LayOutAll(std::u16string_view text) {
  TextSettings settings = m_label->SettingsFor(m_label->Rect().Size());
  settings.hasHiddenLines = true;
  if (m_lines == InputLines::Single) settings.horizontal = HorizontalOverflow::Overflow;
  m_layout.Populate(text, settings);
  return m_layout;
}

// The last thing that happens is the label's change, whose listeners may set another text.
void InputField::Show() {
  if (m_label) m_label->ShowTagsAsText();
  const std::u16string text = Editing().ShownText();
  if (m_placeholder) m_placeholder->SetEnabled(text.empty());
  if (!m_label) return;
  auto end = static_cast<int32_t>(text.size());
  if (m_lines == InputLines::Single) {
    ShowCaretsPart(text, end);
  } else {
    ShowCaretsLine(text);
  }
  const auto first = static_cast<size_t>(m_firstShown);
  m_label->SetUnits(std::u16string_view(text).substr(first, static_cast<size_t>(end) - first));
}

// Shows as many characters as fit the width, scrolled just enough to keep the caret visible.
void InputField::ShowCaretsPart(std::u16string_view text, int32_t& end) {
  const std::span<const TextGenerator::Character> characters = LayOutAll(text).Characters();
  const float room = m_label->Rect().Size().x * m_label->PixelsPerUnit();
  const auto fits = [&](int32_t from, int32_t to) {
    return characters[static_cast<size_t>(to)].x - characters[static_cast<size_t>(from)].x <= room;
  };
  const int32_t caret = m_edited.Caret(), all = end;
  int32_t first = std::min(m_firstShown, caret);
  while (first > 0 && fits(first - 1, all)) --first;
  while (first < caret && !fits(first, caret)) ++first;
  // The second half of a surrogate pair has no width.
  while (first > 0 && first < all && (text[static_cast<size_t>(first)] & 0xFC00) == 0xDC00) --first;
  end = caret;
  while (end < all && fits(first, end + 1)) ++end;
  m_firstShown = first;
}

// Shows the text from the first line that keeps the caret's line visible.
void InputField::ShowCaretsLine(std::u16string_view text) {
  const TextGenerator& layout = LayOutAll(text);
  const std::span<const TextGenerator::Line> lines = layout.Lines();
  if (lines.empty() || m_label->Vertical() == VerticalOverflow::Overflow) {
    m_firstShown = 0;
    return;
  }
  const float room = m_label->Rect().Size().y * m_label->PixelsPerUnit();
  const auto fits = [&](int32_t from, int32_t to) {
    const TextGenerator::Line& last = lines[static_cast<size_t>(to)];
    return lines[static_cast<size_t>(from)].top - last.top + last.height <= room;
  };
  const int32_t caret = layout.LineOf(m_edited.Caret()), last = static_cast<int32_t>(lines.size()) - 1;
  int32_t first = std::min(layout.LineOf(m_firstShown), caret);
  while (first > 0 && fits(first - 1, last)) --first;
  while (first < caret && !fits(first, caret)) ++first;
  m_firstShown = lines[static_cast<size_t>(first)].first;
}

void InputField::MoveByLines(int32_t lines, bool selects) {
  if (!m_label) return;
  const TextGenerator& layout = LayOutAll(Editing().ShownText());
  const int32_t line = layout.LineOf(Caret()) + lines;
  int32_t unit = line < 0 ? 0 : static_cast<int32_t>(m_text.size());
  if (line >= 0 && line < static_cast<int32_t>(layout.Lines().size())) {
    const TextGenerator::Line& wanted = layout.Lines()[static_cast<size_t>(line)];
    unit = layout.UnitAt({layout.Characters()[static_cast<size_t>(Caret())].x, wanted.top - wanted.height / 2});
  }
  Select(selects ? Anchor() : unit, unit);
}

}  // namespace Engine
