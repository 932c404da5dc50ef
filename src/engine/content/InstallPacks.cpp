/*
 * Looks up pack files in folders below the one that was set, and describes each as a range over
 * the whole file.
 */
#include "engine/content/InstallPacks.h"

#include "engine/device/Files.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct InstalledPacks {
  std::string folder;
};
InstalledPacks& Packs() {
  return FreshState<InstalledPacks>();
}

}  // namespace

void InstallPacks::SetFolder(const std::string& folder) {
  Packs().folder = folder;
}

std::optional<FileRange> InstallPacks::Find(std::string_view pack, std::string_view file) {
  // Tested first, or paths would be built from an empty folder name.
  if (Packs().folder.empty()) return std::nullopt;
  const std::string path = Files::PathInside(Files::PathInside(Packs().folder, pack), file);
  if (!Files::Exists(path)) return std::nullopt;
  return FileRange{path, 0, Files::Size(path)};
}

}  // namespace Engine
