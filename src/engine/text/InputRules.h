#pragma once

#include <cstdint>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Whether a field has one line, and what the return key does in one that has several.
enum class InputLines : int32_t { Single, SeveralWithSubmit, SeveralWithLineBreaks };
// Whether the phone may correct what is typed, or the field hides it.
enum class InputKind : int32_t { Standard, Autocorrected, Password };
// Which characters a field accepts.
enum class InputValidation : int32_t { None, Integer, Decimal, Alphanumeric, Name, EmailAddress };
// The keyboard that a phone shows.
enum class InputKeyboard : int32_t { Standard, Ascii, Punctuation, Url, NumberPad, PhonePad, NamePhonePad, Email };
// A field's content type, which implies its other input rules. With Custom they are set by hand.
enum class InputContent : int32_t {
  Standard,
  Autocorrected,
  IntegerNumber,
  DecimalNumber,
  Alphanumeric,
  Name,
  EmailAddress,
  Password,
  Pin,
  Custom
};

// What may be typed into a field.
struct InputRules {
  InputKind kind = InputKind::Standard;
  InputValidation validation = InputValidation::None;
  InputKeyboard keyboard = InputKeyboard::Standard;

  static void Describe(TypeInfo<InputRules>& type);
  static InputRules Of(InputContent content);
};

// Validates a typed character, given the text before and after it. Returns the character to insert, or 0 to refuse it.
char16_t ValidateCharacter(InputValidation validation, char16_t character, std::u16string_view before,
                           std::u16string_view behind);

}  // namespace Engine
