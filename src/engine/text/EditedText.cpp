/*
 * Keeps a text, its caret and its anchor consistent while keys, typing and code change them. Press
 * turns keys into moves and deletions. Type deletes the selection, cleans the new text, cuts it
 * into whole characters and hands their units to Insert, which validates each one where the caret
 * is. Positions given from outside go through Fit, which looks at the current text, so the text
 * must be changed first.
 */
#include "engine/text/EditedText.h"

#include <algorithm>

#include "engine/device/Input.h"
#include "engine/text/WholeCharacters.h"

namespace Engine {
namespace {

// "\r\n" breaks one line.
std::u16string WithPlainBreaks(std::u16string_view text) {
  std::u16string result;
  for (size_t unit = 0; unit < text.size(); ++unit) {
    // A "\r" before "\n" is dropped, as the "\n" is copied next; a lone one becomes "\n". So
    // "a\r\nb\rc" gives "a\nb\nc".
    if (text[unit] != '\r') {
      result += text[unit];
    } else if (!text.substr(unit + 1).starts_with(u'\n')) {
      result += u'\n';
    }
  }
  return result;
}

// What a line break separates stays separated. One at the end separates nothing.
std::u16string OnOneLine(std::u16string text) {
  // If there are only line breaks, the search gives npos, and npos + 1 is 0, so everything is
  // erased.
  text.erase(text.find_last_not_of(u'\n') + 1);
  std::ranges::replace(text, u'\n', u' ');
  return text;
}

}  // namespace

int32_t EditedText::Fit(int32_t position) const {
  return BorderBefore(m_text, position);
}

bool EditedText::SetText(std::u16string_view text) {
  std::u16string accepted = lines == InputLines::Single ? OnOneLine(WithPlainBreaks(text)) : std::u16string(text);
  if (limit > 0 && accepted.size() > static_cast<size_t>(limit)) {
    // Cutting at a border may leave less than the limit, but no part of a character.
    accepted.resize(static_cast<size_t>(BorderBefore(accepted, limit)));
  }
  const bool isOther = accepted != m_text;
  m_text = std::move(accepted);
  Select(m_anchor, m_caret);
  return isOther;
}

std::u16string EditedText::ShownText() const {
  // One star for each unit, so that caret positions are the same in both texts.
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
    // Collapsing counts as one step: with 2 to 5 selected, Move(-1) ends at 2 and Move(-2) goes
    // one character further.
    characters += characters < 0 ? 1 : -1;
  }
  int32_t position = m_caret;
  for (; characters < 0 && position > 0; ++characters) position = Fit(position - 1);
  for (; characters > 0 && position < End(); --characters) position = BorderBehind(m_text, position);
  MoveTo(position, selects);
}

std::u16string_view EditedText::Selection() const {
  const auto [first, last] = std::minmax(m_anchor, m_caret);
  return std::u16string_view(m_text).substr(static_cast<size_t>(first), static_cast<size_t>(last - first));
}

bool EditedText::DeleteSelection() {
  if (!HasSelection()) return false;
  // std::minmax returns references to the two members, so `first` and `last` must be used before
  // MoveTo changes the caret and anchor.
  const auto [first, last] = std::minmax(m_anchor, m_caret);
  m_text.erase(static_cast<size_t>(first), static_cast<size_t>(last - first));
  MoveTo(first);
  return true;
}

bool EditedText::DeleteBefore() {
  if (!HasSelection()) {
    const int32_t begin = Fit(m_caret - 1);
    // Selects from the offset that LastTyped gives within the character before the caret, so the
    // start of that character may stay.
    m_anchor = begin + LastTyped(std::u16string_view(m_text).substr(begin, m_caret - begin));
  }
  return DeleteSelection();
}
bool EditedText::DeleteBehind() {
  // At the end of the text this selects nothing, and the result is false.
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
      MoveTo(End(), selects);
      break;
    default:
      break;
  }
  return false;
}

bool EditedText::Type(std::u16string_view text) {
  bool isChanged = DeleteSelection();
  std::u16string typed = WithPlainBreaks(text);
  if (lines != InputLines::SeveralWithLineBreaks) typed = OnOneLine(std::move(typed));
  std::ranges::replace(typed, u'\t', u' ');
  const std::vector<int32_t> borders = CharacterBorders(typed);
  for (size_t i = 1; i < borders.size(); ++i) {
    const auto begin = static_cast<size_t>(borders[i - 1]), length = static_cast<size_t>(borders[i]) - begin;
    // A character that is too long is skipped whole, but a shorter one after it may still fit:
    // with one unit left, an emoji of two is left out and a following letter goes in.
    if (limit > 0 && m_text.size() + length > static_cast<size_t>(limit)) continue;
    for (const char16_t unit : typed.substr(begin, length)) isChanged |= Insert(unit);
  }
  // Insert moves the caret alone; without this line the typed text would be selected.
  m_anchor = m_caret;
  return isChanged;
}

bool EditedText::Insert(char16_t unit) {
  if ((unit < ' ' && unit != '\n') || unit == 127) return false;
  const auto caret = static_cast<size_t>(m_caret);
  // These views point into m_text, so validation has to be over before the insertion.
  const std::u16string_view whole = m_text;
  const char16_t valid = ValidateCharacter(rules.validation, unit, whole.substr(0, caret), whole.substr(caret));
  if (valid == 0) return false;
  m_text.insert(caret, 1, valid);
  ++m_caret;
  return true;
}

}  // namespace Engine
