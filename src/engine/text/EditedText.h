#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/text/InputRules.h"

namespace Engine {

enum class Key : int32_t;

// A text that is being typed: its caret, what is selected, and what may be in it. It knows no keyboard and no screen.
//
// Positions count UTF-16 units and never lie inside a character (WholeCharacters.h). Editing methods return whether the
// text changed.
class EditedText {
 public:
  const std::u16string& Text() const { return m_text; }
  // Sets the text from code, without validation. The length limit still applies, and a single line has blanks in the
  // place of line breaks.
  // The caret keeps its position where the text is long enough.
  bool SetText(std::u16string_view text);
  // The text for display: a password is masked with stars.
  std::u16string ShownText() const;

  InputRules rules;
  InputLines lines = InputLines::Single;
  int32_t limit = 0;  // 0 is no limit

  // The selection lies between the caret and the anchor; the caret is the end that moves.
  int32_t Caret() const { return m_caret; }
  int32_t Anchor() const { return m_anchor; }
  void MoveTo(int32_t position, bool selects = false);
  void Move(int32_t characters, bool selects = false);
  void Select(int32_t anchor, int32_t caret);
  bool IsAtEnd() const { return !HasSelection() && m_caret == End(); }
  void MoveToEnd() { MoveTo(End()); }
  void SelectAll() { Select(0, End()); }
  bool HasSelection() const { return m_caret != m_anchor; }
  std::u16string_view Selection() const;

  // Replaces the selection. Characters that validation refuses are left out; tabs, and breaks in a field that takes
  // none, become blanks.
  bool Type(std::u16string_view text);
  // Deletes the selection, else what was typed last before the caret, or the character behind it.
  bool DeleteBefore();
  bool DeleteBehind();
  // Handles backspace, delete, the arrows, home and end. Other keys do nothing.
  bool Press(Key key, bool selects);

 private:
  int32_t End() const { return static_cast<int32_t>(m_text.size()); }
  int32_t Fit(int32_t position) const;
  bool DeleteSelection();
  bool Insert(char16_t unit);

  std::u16string m_text;
  int32_t m_caret = 0, m_anchor = 0;
};

}  // namespace Engine
