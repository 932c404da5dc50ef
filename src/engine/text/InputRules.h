#pragma once

#include <cstdint>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {

enum class InputLines : int32_t { Single, SeveralWithSubmit, SeveralWithLineBreaks };
enum class InputKind : int32_t { Standard, Autocorrected, Password };
enum class InputValidation : int32_t { None, Integer, Decimal, Alphanumeric, Name, EmailAddress };
enum class InputKeyboard : int32_t { Standard, Ascii, Punctuation, Url, NumberPad, PhonePad, NamePhonePad, Email };
// What a field is for, which decides the other three. A custom one has them set by hand.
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

struct InputRules {
  InputKind kind = InputKind::Standard;
  InputValidation validation = InputValidation::None;
  InputKeyboard keyboard = InputKeyboard::Standard;

  static void Describe(TypeInfo<InputRules>& type);
  static InputRules Of(InputContent content);
};

// What a typed character becomes between the texts before and behind it; 0 when it doesn't belong there.
char16_t ValidateCharacter(InputValidation validation, char16_t character, std::u16string_view before,
                           std::u16string_view behind);

}  // namespace Engine
