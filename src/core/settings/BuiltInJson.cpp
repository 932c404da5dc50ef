#include "core/settings/BuiltInJson.h"

#include "engine/content/BasicAssets.h"
#include "engine/content/Resources.h"

JSONObject ReadBuiltInJson(std::string_view resource) {
  auto* text = Engine::Resources::Load<Engine::TextAsset>(resource);
  if (!text) return nullptr;
  const JSONObject json(text->Text());
  Engine::Resources::Unload(text);
  return json;
}
