/*
 * String helpers that work byte by byte and keep no state. Trim and Split return views into the
 * caller's text, which must outlive them, while the others build new strings. Replace is made of
 * Split, and the case functions share two ASCII mappings.
 */
#include "engine/values/Text.h"

#include <algorithm>
#include <charconv>

namespace Engine {

namespace {

// The bytes of multi-byte UTF-8 characters lie outside A to Z, so they pass unchanged.
char Lower(char c) {
  return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
}
char Upper(char c) {
  return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
}

}  // namespace

std::string ToLower(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(), Lower);
  return lower;
}

std::string ToUpper(std::string_view text) {
  std::string upper(text);
  std::ranges::transform(upper, upper.begin(), Upper);
  return upper;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, Lower, Lower);
}

std::string_view Trim(std::string_view text, std::string_view characters) {
  const size_t first = text.find_first_not_of(characters);
  // Nothing but trimmed characters, or an empty text.
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string_view> pieces;
  size_t begin = 0;
  // An empty separator would be found at begin again and again without advancing, so the text
  // stays one piece.
  if (!separator.empty()) {
    for (size_t end; (end = text.find(separator, begin)) != std::string_view::npos; begin = end + separator.size()) {
      pieces.push_back(text.substr(begin, end - begin));
    }
  }
  // What follows the last separator, even if empty: "a,b," gives "a", "b" and "".
  pieces.push_back(text.substr(begin));
  return pieces;
}

std::string Join(std::span<const std::string> pieces, std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < pieces.size(); ++i) text.append(i ? separator : "").append(pieces[i]);
  return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view by) {
  std::string result;
  // One pass from the left, so inserted text is not searched again: "aaa" with "aa" replaced by
  // "b" gives "ba". An empty what changes nothing.
  const auto pieces = Split(text, what);
  for (size_t i = 0; i < pieces.size(); ++i) result.append(i ? by : "").append(pieces[i]);
  return result;
}

std::string ToHexadecimal(std::span<const uint8_t> bytes) {
  std::string digits;
  for (const uint8_t byte : bytes) {
    for (const int half : {byte >> 4, byte & 15}) digits += "0123456789abcdef"[half];
  }
  return digits;
}

std::string UrlDecode(std::string_view text) {
  std::string decoded;
  for (size_t at = 0; at < text.size(); ++at) {
    uint8_t byte = 0;
    const char* digits = text.data() + at + 1;
    // Both digits must exist and be consumed, so "%4" at the end and "%4x" stay literal.
    if (text[at] == '%' && at + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
      decoded += static_cast<char>(byte);
      // The loop's own step passes the third character.
      at += 2;
    } else {
      decoded += text[at];
    }
  }
  return decoded;
}

std::string FillPlaces(std::string_view label, std::span<const std::string> values) {
  constexpr std::string_view kMark = "STRING";
  std::string filled;
  while (true) {
    const size_t mark = label.find(kMark);
    if (mark == std::string_view::npos) return filled.append(label);
    const char* digits = label.data() + mark + kMark.size();
    // Stays out of range if no digits follow or the number overflows, so the placeholder is then
    // kept as text.
    size_t index = values.size();
    // Takes all the digits: STRING12 means index 12, not index 1 followed by a 2.
    const char* end = std::from_chars(digits, label.data() + label.size(), index).ptr;
    filled += label.substr(0, mark);
    // A placeholder without a value stays literal text.
    filled += index < values.size() ? std::string_view(values[index]) : std::string_view(label.data() + mark, end);
    // Only the rest of the label is searched next, and it shrinks by at least the mark each time,
    // so the loop ends.
    label.remove_prefix(end - label.data());
  }
}

}  // namespace Engine
