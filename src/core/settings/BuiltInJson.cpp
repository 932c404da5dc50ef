/*
 * Loads a built-in text and parses it, turning a missing resource or a format error into a null
 * document.
 */
#include "core/settings/BuiltInJson.h"

#include "core/json/JsonFile.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Resources.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Error.h"

JSONObject ReadBuiltInJson(std::string_view resource) {
  auto* text = Engine::Resources::Load<Engine::TextAsset>(resource);
  if (!text) return nullptr;
  // The text is kept in a string of its own, since the resource is unloaded before parsing.
  const std::string content = text->Text();
  Engine::Resources::Unload(text);
  try {
    return ParseJsonFile(content, std::string(resource) + ".json");
  } catch (const Engine::FormatError& error) {
    Engine::ReportMistake(error.Message());
    return nullptr;
  }
}
