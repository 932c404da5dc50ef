#include "engine/content/InstallPacks.h"

#include "engine/device/Files.h"
#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

std::string g_folder;

}  // namespace

void InstallPacks::SetFolder(const std::string& folder) {
  SceneControl::AtReset([] { g_folder.clear(); });
  g_folder = folder;
}

std::optional<FileRange> InstallPacks::Find(std::string_view pack, std::string_view file) {
  if (g_folder.empty()) return std::nullopt;
  const std::string path = Files::PathInside(Files::PathInside(g_folder, pack), file);
  if (!Files::Exists(path)) return std::nullopt;
  return FileRange{path, 0, Files::Size(path)};
}

}  // namespace Engine
