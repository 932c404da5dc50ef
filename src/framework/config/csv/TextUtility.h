#pragma once

#include "engine/values/Format.h"

namespace MavoGame {

// The fight game's name for the engine's formatting of patterns like "{0} of {1,4:D2}". Any thread may call it.
class TextUtility {
 public:
  template <std::convertible_to<Engine::Value>... Values>
  static std::string Format(std::string_view strFormat, const Values&... args) {
    return Engine::Format(strFormat, args...);
  }
  static std::string Format(std::string_view strFormat, std::span<const Engine::Value> args) {
    return Engine::FormatValues(strFormat, args);
  }
};

}  // namespace MavoGame
