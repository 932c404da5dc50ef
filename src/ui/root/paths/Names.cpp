/*
 * Writes, strips and reads the bracketed integers in front of names, and wraps a few string
 * helpers. SetParams relies on RemoveParams, so new values replace old ones.
 */
#include "ui/root/paths/Names.h"

#include "core/text/Patterns.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

std::string MVUINew::SetParams(std::string_view name, const std::vector<int32_t>& values) {
  std::string result;
  for (const int32_t value : values) result += '[' + Engine::ToText(value) + ']';
  return result + RemoveParams(name);
}

std::string MVUINew::RemoveParams(std::string_view name) {
  // The last bracket decides: in "[1][2]item" it is at 5, and "item" remains. A name such as
  // "[1]a]b" is cut down to "b".
  const size_t bracket = name.rfind(']');
  return std::string(bracket == name.npos ? name : name.substr(bracket + 1));
}

std::vector<int32_t> MVUINew::GetParams(std::string_view name) {
  std::vector<int32_t> values;
  std::string digits;
  for (const char character : name) {
    if (character == '[') {
      // Drops whatever stood outside of brackets before this one.
      digits.clear();
    } else if (character != ']') {
      digits += character;
    } else if (const std::optional<int32_t> value = Engine::ReadInt32(digits)) {
      values.push_back(*value);
    } else {
      // Also reached by "[]" and by numbers beyond 32 bits; values read so far are lost.
      throw Engine::FormatError("The parameter \"" + digits + "\" of \"" + std::string(name) + "\" is no integer.");
    }
  }
  return values;
}

std::vector<std::string> MVUINew::Matches(std::string_view text, std::string_view pattern) {
  return RegexMatches(text, pattern);
}

bool MVUINew::StringContains(std::string_view text, std::string_view part) {
  return text.find(part) != text.npos;
}

std::string MVUINew::StringReplace(std::string_view text, std::string_view what, std::string_view by) {
  return Engine::Replace(text, what, by);
}
