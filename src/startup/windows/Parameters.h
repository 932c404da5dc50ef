#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/values/Value.h"

namespace Startup {

// Parameters come from scripts, so one of the wrong kind counts as absent.
inline std::optional<std::string> FindText(const Engine::Table& parameters, std::string_view key) {
  const std::string* text = parameters.Get(key).Find<std::string>();
  return text ? std::optional(*text) : std::nullopt;
}

inline std::string TextOrEmpty(const Engine::Table& parameters, std::string_view key) {
  return FindText(parameters, key).value_or("");
}

}  // namespace Startup
