/*
 * Gives the rules that belong to a content type, and decides whether a typed UTF-16 unit may stand
 * between the text before and behind it. ValidateCharacter chooses the check; those for numbers
 * and addresses accept or refuse, while the one for names may also return another character.
 * Nothing is remembered between calls, so the caller must pass the text as it is at that moment.
 */
#include "engine/text/InputRules.h"

#include <array>

namespace Engine {
namespace {

// The index is the value of InputContent, so the rows must keep the order of that enum. Custom
// comes after the last row and has none.
constexpr std::array<InputRules, 9> kRules = {{
    {InputKind::Standard, InputValidation::None, InputKeyboard::Standard},
    {InputKind::Autocorrected, InputValidation::None, InputKeyboard::Standard},
    {InputKind::Standard, InputValidation::Integer, InputKeyboard::NumberPad},
    {InputKind::Standard, InputValidation::Decimal, InputKeyboard::Punctuation},
    {InputKind::Standard, InputValidation::Alphanumeric, InputKeyboard::Ascii},
    {InputKind::Standard, InputValidation::Name, InputKeyboard::NamePhonePad},
    {InputKind::Standard, InputValidation::EmailAddress, InputKeyboard::Email},
    {InputKind::Password, InputValidation::None, InputKeyboard::Standard},
    {InputKind::Password, InputValidation::Integer, InputKeyboard::NumberPad},
}};

bool IsDigit(char16_t character) {
  return character >= '0' && character <= '9';
}
bool IsSmall(char16_t character) {
  return character >= 'a' && character <= 'z';
}
bool IsCapital(char16_t character) {
  return character >= 'A' && character <= 'Z';
}
bool IsAlphanumeric(char16_t character) {
  return IsDigit(character) || IsSmall(character) || IsCapital(character);
}
bool Has(std::u16string_view text, char16_t character) {
  return text.find(character) != text.npos;
}

bool IsPartOfNumber(char16_t character, std::u16string_view before, std::u16string_view behind, bool mayHavePoint) {
  // Nothing goes before a minus sign: with the caret in front of "-5", even a digit is refused.
  if (behind.starts_with(u'-')) return false;
  if (character == '-') return before.empty();
  if (character == '.') return mayHavePoint && !Has(before, '.') && !Has(behind, '.');
  return IsDigit(character);
}

// Each word begins with a capital; blanks and apostrophes stand alone between letters.
char16_t ValidateName(char16_t character, std::u16string_view before, std::u16string_view behind) {
  const auto separates = [](char16_t other) { return other == ' ' || other == '\''; };
  if (separates(character)) {
    // Looks at both sides, as the caret may be inside the text: in "Ann Lee" a second blank is
    // refused before and behind the first.
    const bool isBeside = before.empty() || separates(before.back()) || (!behind.empty() && separates(behind.front()));
    return isBeside ? 0 : character;
  }
  const bool isFirst = before.empty() || separates(before.back());
  // Only the first letter of a word is changed, and capitals are accepted anywhere, so "mcCoy"
  // becomes "McCoy".
  if (IsSmall(character)) return isFirst ? static_cast<char16_t>(character - 'a' + 'A') : character;
  return IsCapital(character) || character >= 128 ? character : 0;
}

bool IsPartOfAddress(char16_t character, std::u16string_view before, std::u16string_view behind) {
  if (character == '@') return !Has(before, '@') && !Has(behind, '@');
  if (character == '.') return !before.empty() && before.back() != '.' && !behind.starts_with(u'.');
  return IsAlphanumeric(character) || Has(u"!#$%&'*+-/=?^_`{|}~", character);
}

}  // namespace

InputRules InputRules::Of(InputContent content) {
  const auto index = static_cast<size_t>(content);
  // Custom gets the default rules, and so does a negative value, which is huge as a size_t.
  return index < kRules.size() ? kRules[index] : InputRules{};
}

char16_t ValidateCharacter(InputValidation validation, char16_t character, std::u16string_view before,
                           std::u16string_view behind) {
  bool isValid = true;
  switch (validation) {
    case InputValidation::None:
      break;
    case InputValidation::Integer:
    case InputValidation::Decimal:
      isValid = IsPartOfNumber(character, before, behind, validation == InputValidation::Decimal);
      break;
    case InputValidation::Alphanumeric:
      isValid = IsAlphanumeric(character);
      break;
    case InputValidation::Name:
      return ValidateName(character, before, behind);
    case InputValidation::EmailAddress:
      isValid = IsPartOfAddress(character, before, behind);
      break;
  }
  return isValid ? character : 0;
}

}  // namespace Engine
