// Lua's error texts may be long and come from anywhere, so the two searches are written out: each looks at a character
// a few times at most.

#include <algorithm>

#include "engine/values/Text.h"
#include "services/reports/CrashReportAgentManager.h"

namespace {

constexpr std::string_view kWordCharacters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";

std::string_view WordEndingAt(std::string_view text, size_t end) {
  text = text.substr(0, end);
  return text.substr(text.find_last_not_of(kWordCharacters) + 1);
}

std::string_view DigitsAt(std::string_view text, size_t begin) {
  text.remove_prefix(begin);
  return text.substr(0, text.find_first_not_of("0123456789"));
}

std::string LuaFrame(std::string_view script, std::string_view line) {
  return "Lua.Lua_" + std::string(script) + "_Line" + std::string(line) + "()\n";
}

// The first match of (\w*)\.lua:(\d+), or the empty text.
std::string FrameOfFile(std::string_view message) {
  constexpr std::string_view kMark = ".lua:";
  for (size_t at = message.find(kMark); at != message.npos; at = message.find(kMark, at + 1)) {
    const std::string_view line = DigitsAt(message, at + kMark.size());
    if (!line.empty()) return LuaFrame(WordEndingAt(message, at), line);
  }
  return {};
}

// The first match of \[string.*/(\w+)"\]:(\d+), which reaches as far into its line as it can, or the empty text.
std::string FrameOfChunk(std::string_view message) {
  constexpr std::string_view kOpening = "[string", kMark = "\"]:";
  for (std::string_view text : Engine::Split(message, "\n")) {
    const size_t opening = text.find(kOpening);
    if (opening == text.npos) continue;
    text.remove_prefix(opening + kOpening.size());
    for (size_t at = text.rfind(kMark); at != text.npos && at > 0; at = text.rfind(kMark, at - 1)) {
      const std::string_view name = WordEndingAt(text, at), line = DigitsAt(text, at + kMark.size());
      const bool isAfterSlash = text.substr(0, at - name.size()).ends_with('/');
      if (isAfterSlash && !name.empty() && !line.empty()) return LuaFrame(name, line);
    }
  }
  return {};
}

}  // namespace

CrashReportAgentManager::CustomException::CustomException(std::string_view luaError) {
  constexpr std::string_view kNoAddress = "[0x00000] in <00000000000000000000000000000000>:0";
  const std::string text = Engine::Replace(luaError, "\r\n", "\n");
  std::vector<std::string> messageLines, stackLines;
  for (const std::string_view line : Engine::Split(text, "\n")) {
    const size_t begin = std::min(line.find_first_not_of(" \t\v\f\r"), line.size());
    if (line.substr(begin).starts_with("at ")) {
      stackLines.push_back(Engine::Replace(line, kNoAddress, ""));
    } else {
      messageLines.emplace_back(line);
    }
  }
  typeName = "CustomException";
  message = Engine::Join(messageLines, "\n");
  std::string frame = FrameOfFile(message);
  if (frame.empty()) frame = FrameOfChunk(message);
  stack = frame + Engine::Join(stackLines, "\n");
}
