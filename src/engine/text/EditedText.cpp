#include "engine/text/EditedText.h"

#include <algorithm>

#include "engine/device/Input.h"

namespace Engine {
namespace {

bool IsInsidePair(std::u16string_view text, size_t position) {
  return position > 0 && position < text.size() && (text[position] & 0xFC00) == 0xDC00 &&
         (text[position - 1] & 0xFC00) == 0xD800;
}

}  // namespace

int32_t EditedText::Fit(int32_t position) const {
  position = std::clamp(position, 0, static_cast<int32_t>(m_text.size()));
  return IsInsidePair(m_text, static_cast<size_t>(position)) ? position - 1 : position;
}

bool EditedText::SetText(std::u16string_view text) {
  std::u16string accepted(text);
  if (lines == InputLines::Single) std::erase_if(accepted, [](char16_t unit) { return unit == '\n' || unit == '\r'; });
  if (limit > 0 && accepted.size() > static_cast<size_t>(limit)) {
    const auto most = static_cast<size_t>(limit);
    accepted.resize(IsInsidePair(accepted, most) ? most - 1 : most);
  }
  const bool isOther = accepted != m_text;
  m_text = std::move(accepted);
  Select(m_anchor, m_caret);
  return isOther;
}

std::u16string EditedText::ShownText() const {
  return rules.kind == InputKind::Password ? std::u16string(m_text.size(), u'*') : m_text;
}

void EditedText::Select(int32_t anchor, int32_t caret) {
  m_anchor = Fit(anchor);
  m_caret = Fit(caret);
}
void EditedText::MoveTo(int32_t position, bool selects) {
  m_caret = Fit(position);
  if (!selects) m_anchor = m_caret;
}

void EditedText::Move(int32_t characters, bool selects) {
  if (HasSelection() && !selects && characters != 0) {
    // The first arrow key collapses the selection to the end that it points to.
    const auto [first, last] = std::minmax(m_anchor, m_caret);
    MoveTo(characters < 0 ? first : last);
    characters += characters < 0 ? 1 : -1;
  }
  int32_t position = m_caret;
  for (; characters < 0 && position > 0; ++characters) position = Fit(position - 1);
  for (; characters > 0 && position < static_cast<int32_t>(m_text.size()); --characters) {
    position += IsInsidePair(m_text, static_cast<size_t>(position) + 1) ? 2 : 1;
  }
  MoveTo(position, selects);
}

std::u16string_view EditedText::Selection() const {
  const auto [first, last] = std::minmax(m_anchor, m_caret);
  return std::u16string_view(m_text).substr(static_cast<size_t>(first), static_cast<size_t>(last - first));
}

bool EditedText::DeleteSelection() {
  if (!HasSelection()) return false;
  const auto [first, last] = std::minmax(m_anchor, m_caret);
  m_text.erase(static_cast<size_t>(first), static_cast<size_t>(last - first));
  MoveTo(first);
  return true;
}

bool EditedText::DeleteBefore() {
  if (!HasSelection()) Move(-1, true);
  return DeleteSelection();
}
bool EditedText::DeleteBehind() {
  if (!HasSelection()) Move(1, true);
  return DeleteSelection();
}

bool EditedText::Press(Key key, bool selects) {
  switch (key) {
    case Key::Backspace:
      return DeleteBefore();
    case Key::Delete:
      return DeleteBehind();
    case Key::Left:
      Move(-1, selects);
      break;
    case Key::Right:
      Move(1, selects);
      break;
    case Key::Home:
      MoveTo(0, selects);
      break;
    case Key::End:
      MoveTo(static_cast<int32_t>(m_text.size()), selects);
      break;
    default:
      break;
  }
  return false;
}

bool EditedText::Type(std::u16string_view text) {
  bool isChanged = DeleteSelection();
  for (size_t unit = 0; unit < text.size();) {
    const size_t length = IsInsidePair(text, unit + 1) ? 2 : 1;
    isChanged |= Insert(text.substr(unit, length));
    unit += length;
  }
  return isChanged;
}

bool EditedText::Insert(std::u16string_view character) {
  const char16_t first = character[0];
  const bool isBreak = first == '\n';
  if ((first < ' ' && !isBreak) || first == 127 || (isBreak && lines != InputLines::SeveralWithLineBreaks))
    return false;
  if (limit > 0 && m_text.size() + character.size() > static_cast<size_t>(limit)) return false;
  const auto caret = static_cast<size_t>(m_caret);
  const std::u16string_view whole = m_text;
  const char16_t valid = ValidateCharacter(rules.validation, first, whole.substr(0, caret), whole.substr(caret));
  if (valid == 0) return false;
  m_text.insert(caret, character);
  m_text[caret] = valid;
  MoveTo(m_caret + static_cast<int32_t>(character.size()));
  return true;
}

}  // namespace Engine
