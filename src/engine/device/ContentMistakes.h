#pragma once

#include <string_view>

#include "engine/device/Log.h"

namespace Engine {

// Where the lines of the two functions below come from. It stands beside the other sources, because nearly every file
// includes those.
inline constexpr LogSource kContentMistake{2};

// For a mistake in a content file. Most of the log goes to a file, but these lines also reach the terminal of whoever
// has written that content, so the text names the file, or the thing in it, and says what is wrong.
inline void ReportMistake(std::string_view text) {
  Log::Write(LogType::Error, text, kContentMistake);
}
// For one that the game gets over.
inline void WarnOfMistake(std::string_view text) {
  Log::Write(LogType::Warning, text, kContentMistake);
}

}  // namespace Engine
