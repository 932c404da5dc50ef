#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/text/InputRules.h"

namespace Engine {

enum class Key : int32_t;

// A text that is being typed: its caret, what is selected, and what may be in it. It knows no keyboard and no screen.
//
// Everything counts 16-bit units, and nothing ever stands inside a character of two. What changes the text or could have
// changed it returns whether it did.
class EditedText {
 public:
  const std::u16string& Text() const { return m_text; }
  // Set by the program, which may write what nobody could type. The limit holds, and a single line has no line breaks.
  // The caret stays where it is while there is text.
  bool SetText(std::u16string_view text);
  // What others may see: a password is as many stars.
  std::u16string ShownText() const;

  InputRules rules;
  InputLines lines = InputLines::Single;
  int32_t limit = 0;  // 0 is none

  // Between the two is what is selected; the caret is the end that moves.
  int32_t Caret() const { return m_caret; }
  int32_t Anchor() const { return m_anchor; }
  void MoveTo(int32_t position, bool selects = false);
  void Move(int32_t characters, bool selects = false);
  void Select(int32_t anchor, int32_t caret);
  void SelectAll() { Select(0, static_cast<int32_t>(m_text.size())); }
  bool HasSelection() const { return m_caret != m_anchor; }
  std::u16string_view Selection() const;

  // In place of the selection. Characters that may not be there are left out.
  bool Type(std::u16string_view text);
  // The selection, else the character before or behind the caret.
  bool DeleteBefore();
  bool DeleteBehind();
  // What these two, arrows, home and end do. Other keys do nothing.
  bool Press(Key key, bool selects);

 private:
  int32_t Fit(int32_t position) const;
  bool DeleteSelection();
  bool Insert(std::u16string_view character);

  std::u16string m_text;
  int32_t m_caret = 0, m_anchor = 0;
};

}  // namespace Engine
