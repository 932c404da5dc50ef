#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Engine {

// Files of the data folder that the program reads by itself: settings, records, caches, waiting reports.
//
// Downloaded scripts write in that folder, too. What one visit to a hostile server leaves there must not hold up every
// later start, so whoever reads such a file names a size that no honest one reaches. A larger one is never read, nor is
// a folder or a device in its place. Any thread may call; what fails throws like Files.
class KeptFiles {
 public:
  static constexpr int64_t kMostBytes = 4 << 20;

  // The text without its byte-order mark; nothing when there is no file. One that is too large counts as damaged: it is
  // set aside, and its text is empty.
  static std::optional<std::string> Read(const std::string& path, int64_t mostBytes = kMostBytes);
  // The same for logs, which nobody misses: one that is too large is deleted.
  static std::optional<std::string> ReadLog(const std::string& path, int64_t mostBytes);

  // For a damaged file, of which somebody may still get something out: it gets ".damaged" behind its name, in place of
  // an earlier one. A missing file is no error.
  static void SetAside(const std::string& path);
};

}  // namespace Engine
