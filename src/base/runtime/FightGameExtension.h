/*
 * Turns flags, numbers and arrays of numbers into text.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/values/Numbers.h"

namespace MavoGame {

// Flags and numbers as the fight's tables write them.
class FightGameExtension {
 public:
  static std::string ToIntString(bool b) { return b ? "1" : "0"; }
  static std::string ToIntString(int32_t number) { return Engine::ToText(number); }
  // The separator goes before every item but the first: 1, 2, 3 with "|" gives "1|2|3", and an
  // empty array gives an empty text.
  static std::string ToArrayString(std::span<const int32_t> array, std::string_view separator) {
    std::string text;
    for (size_t index = 0; index < array.size(); ++index) {
      if (index > 0) text += separator;
      text += Engine::ToText(array[index]);
    }
    return text;
  }
};

}  // namespace MavoGame
