#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Everyday string functions, the same in every locale.
namespace Engine {

// ASCII letters only; everything else stays, so that "Boss属性表" has one lower-case form on every device.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

std::string_view Trim(std::string_view text, std::string_view characters = " \t\n\v\f\r");
// All pieces, empty ones too; a text without the separator is one piece. The pieces are views into the text.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
template <std::same_as<std::string> Temporary>
// The views into a temporary would dangle.
std::vector<std::string_view> Split(Temporary&& text, std::string_view separator) = delete;
std::string Join(std::span<const std::string> pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view by);
// Two lower-case hexadecimal digits for each byte.
std::string ToHexadecimal(std::span<const uint8_t> bytes);
// Decodes percent escapes: "a%20b" gives "a b". Invalid escapes stay as they are.
std::string UrlDecode(std::string_view text);

// Views of the same memory as bytes or as a string; nothing is copied.
inline std::span<const uint8_t> BytesOf(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}
inline std::string_view TextOf(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Substitutes the values for the placeholders STRING0, STRING1 ... of a label. A placeholder without a value stays as
// it is, and so do placeholders inside the values.
std::string FillPlaces(std::string_view label, std::span<const std::string> values);
inline std::string FillPlaces(std::string_view label, std::initializer_list<std::string> values) {
  return FillPlaces(label, std::span(values.begin(), values.size()));
}

}  // namespace Engine
