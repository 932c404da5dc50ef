#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/values/Value.h"

// Errors of Debuger that are mistakes in a content file. The terminal shows them, as it does those of
// engine/device/ContentMistakes.h.
void LogMistake(std::string_view message);

namespace MavoGame {

// The same for the fight game's log.
void LogMistake(std::string_view tag, std::string_view format, std::initializer_list<Engine::Value> args = {});

}  // namespace MavoGame
