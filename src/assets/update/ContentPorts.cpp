#include "assets/update/ContentPorts.h"

#include "assets/update/AssetUpdateManager.h"
#include "assets/update/Load.h"
#include "engine/values/Characters.h"
#include "engine/values/Text.h"

namespace Assets {

std::optional<std::vector<uint8_t>> ContentFiles::LoadBytes(std::string_view package, std::string_view name) {
  return Load(package, name, true).bytes();
}

std::optional<std::string> ContentFiles::LoadText(std::string_view package, std::string_view name) {
  const std::optional<std::vector<uint8_t>> bytes = LoadBytes(package, name);
  if (!bytes) return std::nullopt;
  return std::string(Engine::WithoutByteOrderMark(Engine::TextOf(*bytes)));
}

void PushedMeta::ReadAgain() {
  AssetUpdateManager::LoadMeta();
}

}  // namespace Assets
