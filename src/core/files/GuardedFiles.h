#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/Files.h"
#include "engine/device/KeptFiles.h"

// File work that never throws. A failure becomes a status of -1 or an empty answer; a refused access and a full disk
// are told to the player, and every failure to the crash reports. Whoever handles a failure otherwise calls
// Engine::Files.
//
// Files are replaced as a whole: after a failed write the old content is still there.
class GuardedFiles {
 public:
  using Bytes = std::vector<uint8_t>;

  // The guard: 0, or -1 when the action threw. Any thread.
  static int32_t FileAction(const std::function<void()>& action);
  // The guard's message to the player, for callers with a guard of their own. False for an error that is not about
  // files.
  static bool TellPlayer(const std::exception& error);
  static bool IsDiskFull(const std::exception& error);

  static int32_t CreateDirectory(const std::string& path);
  static int32_t DeleteFile(const std::string& path);  // a missing one is no failure
  static int32_t SaveFile(const std::string& path, std::string_view text,
                          Engine::FileReaders readers = Engine::FileReaders::Everybody);  // adds a line end
  static int32_t AppendFile(const std::string& path, std::string_view text);              // adds a line end
  static int32_t AppendFileSameLine(const std::string& path, std::string_view text);
  static int32_t SaveBytes(const std::string& path, std::span<const uint8_t> bytes);

  static int32_t LoadText(const std::string& path, std::string& text);
  // A missing file is a failure here; the next functions ignore it.
  static std::string LoadFile(const std::string& path);
  static std::optional<Bytes> LoadFileBytes(const std::string& path);

  // What the program reads by itself; nothing when there is no such file.
  static std::optional<std::string> LoadKept(const std::string& path,
                                             int64_t mostBytes = Engine::KeptFiles::kMostBytes);
  static std::optional<std::string> LoadKeptLog(const std::string& path, int64_t mostBytes);

  // These take URLs inside the app's archive too, "jar:file://...", and wait for them: 10 s for each attempt.
  static std::optional<Bytes> LoadObject(const std::string& path);
  static int32_t LoadPackagedText(const std::string& path, std::string& text);
  static std::string LoadDecryptString(const std::string& path);  // plain text, whatever the name says; one attempt
};
