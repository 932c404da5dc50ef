/*
 * Parses JSON strictly, turning the offset where the parser gave up into a line number for the
 * error.
 */
#include "core/json/JsonFile.h"

#include <algorithm>

#include "core/json/Parser.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"

JSONObject ParseJsonFile(std::string_view text, const std::string& file) {
  size_t refusedAt = 0;
  if (std::optional<TinyJSON::Node> root = TinyJSON::Parser::Load(text, &refusedAt)) return std::move(*root);
  const auto line = 1 + std::ranges::count(text.substr(0, refusedAt), '\n');
  throw Engine::FormatError(file + ":" + std::to_string(line) + ": invalid JSON here or just before");
}

JSONObject ReadJsonFile(const std::string& path) {
  return ParseJsonFile(Engine::Files::ReadText(path), path);
}
