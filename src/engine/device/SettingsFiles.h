#pragma once

#include <optional>
#include <string>

#include "engine/device/KeptFiles.h"

namespace Engine {

// Small files that change while the player plays, so that no frame may wait for the disk: preferences and settings.
// Only their owner can read them. The main thread calls.
//
// Save replaces the file at once but doesn't flush it, so a killed program finds it again. A worker then writes a
// flushed copy beside it, "config.json.copy", for whoever finds the file damaged after a power failure. What the disk
// refuses is tried again, ever more rarely.
class SettingsFiles {
 public:
  // Throws like Files when the disk refuses the first attempt. Until a later one succeeds, Read gives this text, and
  // further texts take its place without a word. Also throws for a text that Read would refuse; the file then stays as
  // it is.
  static void Save(const std::string& path, const std::string& text, int64_t mostBytes = KeptFiles::kMostBytes);
  // The text that was saved last, also while it isn't on the disk, as KeptFiles reads it.
  static std::optional<std::string> Read(const std::string& path, int64_t mostBytes = KeptFiles::kMostBytes);
  // The flushed copy. Nothing when there is none.
  static std::optional<std::string> ReadCopy(const std::string& path, int64_t mostBytes = KeptFiles::kMostBytes);
  // Deletes the file and its copy.
  static void Delete(const std::string& path);

  // Tries again what is due. Each frame ends with this.
  static void SaveRefused();
  // Returns when all is on the disk, or refused a last time.
  static void Finish();
};

}  // namespace Engine
