#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Everyday work on texts, the same in every locale.
namespace Engine {

// ASCII letters only; everything else stays, so that "Boss属性表" has one lower-case form on every device.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

std::string_view Trim(std::string_view text, std::string_view characters = " \t\n\v\f\r");
// All pieces, empty ones too; a text without the separator is one piece. The pieces look into the text.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
template <std::same_as<std::string> Temporary>
std::vector<std::string_view> Split(Temporary&& text, std::string_view separator) = delete;  // it would end before them
std::string Join(std::span<const std::string> pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view by);
// Two small digits for each byte.
std::string ToHexadecimal(std::span<const uint8_t> bytes);
// "a%20b" is "a b". Whatever is no such code stays.
std::string UrlDecode(std::string_view text);

// The same memory, seen the other way.
inline std::span<const uint8_t> BytesOf(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}
inline std::string_view TextOf(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Puts the values in the places STRING0, STRING1 ... of a label. A place without a value stays as it is, and so does
// what the values themselves contain.
std::string FillPlaces(std::string_view label, std::span<const std::string> values);
inline std::string FillPlaces(std::string_view label, std::initializer_list<std::string> values) {
  return FillPlaces(label, std::span(values.begin(), values.size()));
}

}  // namespace Engine
