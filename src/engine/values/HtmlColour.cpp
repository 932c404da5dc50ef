/*
 * Converts colours between HTML notation and Colour. Reading brings a name or a hexadecimal form
 * to one 32-bit RGBA number, which FromBytes splits; writing leaves out alpha.
 */
#include "engine/values/HtmlColour.h"

#include <charconv>
#include <cstdio>

#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Engine {

namespace {

constexpr struct {
  std::string_view name;
  uint32_t rgb;
} kNames[] = {{"aqua", 0x00FFFF},  {"black", 0x000000},   {"blue", 0x0000FF},    {"brown", 0xA52A2A},
              {"cyan", 0x00FFFF},  {"fuchsia", 0xFF00FF}, {"gray", 0x808080},    {"green", 0x008000},
              {"grey", 0x808080},  {"lime", 0x00FF00},    {"magenta", 0xFF00FF}, {"maroon", 0x800000},
              {"navy", 0x000080},  {"olive", 0x808000},   {"orange", 0xFFA500},  {"purple", 0x800080},
              {"red", 0xFF0000},   {"silver", 0xC0C0C0},  {"teal", 0x008080},    {"white", 0xFFFFFF},
              {"yellow", 0xFFFF00}};

// Red is the top byte, alpha the lowest.
Colour FromBytes(uint32_t rgba) {
  return Colour32(rgba >> 24, rgba >> 16, rgba >> 8, rgba);
}

}  // namespace

std::optional<Colour> ReadHtmlColour(std::string_view text) {
  if (!text.starts_with('#')) {
    for (const auto& known : kNames) {
      // The table has no alpha, so full opacity is added: orange becomes 0xFFA500FF.
      if (EqualsIgnoringCase(text, known.name)) return FromBytes(known.rgb << 8 | 0xFF);
    }
    return std::nullopt;
  }
  std::string digits;
  // The sizes include the '#'. Each short digit is doubled, so "#F80" becomes "FF8800" and, with
  // the default alpha, "FF8800FF".
  const bool isShort = text.size() == 4 || text.size() == 5;
  for (const char digit : text.substr(1)) digits.append(isShort ? 2 : 1, digit);
  if (digits.size() == 6) digits += "FF";
  uint32_t rgba = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), rgba, 16);
  // The end check refuses a text such as "#12G456", where reading stops at the G.
  if (digits.size() != 8 || error != std::errc() || end != digits.data() + 8) return std::nullopt;
  return FromBytes(rgba);
}

std::string ToHtmlColour(const Colour& colour) {
  std::string text;
  for (const float part : {colour.r, colour.g, colour.b}) {
    char digits[12];
    // Two digits are a minimum: a part of 2 gives 510, written "1FE". The buffer has room for the
    // eight digits of a 32-bit number.
    std::snprintf(digits, sizeof digits, "%02X", static_cast<unsigned>(ToInteger(part * 255)));
    text += digits;
  }
  return text;
}

}  // namespace Engine
