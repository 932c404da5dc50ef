#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// A part of a file.
struct FileRange {
  std::string path;
  int64_t offset;
  int64_t size;
};

// Packs of files that the app store installs together with the program. The system knows where each file lies; where
// there is no such system, folders stand in for it: <packs>/<pack>/<file>.
class InstallPacks {
 public:
  static void SetFolder(const std::string& folder);  // without one there are no packs
  // Nothing when the pack or the file isn't installed.
  static std::optional<FileRange> Find(std::string_view pack, std::string_view file);
};

}  // namespace Engine
