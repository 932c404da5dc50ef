/*
 * Climbs from the executable's folder towards the root and returns the first folder that holds
 * content/secrets.json.
 */
#include "engine/device/RepositoryFolder.h"

#include <filesystem>

std::string Engine::RepositoryFolder() {
  std::error_code error;
  std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", error);
  // Skipped when the link couldn't be read.
  while (folder.has_relative_path()) {
    folder = folder.parent_path();
    if (std::filesystem::exists(folder / "content/secrets.json", error)) return folder;
  }
  return std::filesystem::current_path();
}
