#pragma once

#include <string>
#include <string_view>

#include "core/files/GuardedFiles.h"
#include "engine/values/TypeInfoFwd.h"

// The scripts' names for the guarded file work, and the enciphered text files that only they keep.
class MVFileUtil {
 public:
  using Bytes = GuardedFiles::Bytes;

  // Runs the function. When that throws, the result is -1 and the error is reported; otherwise it is 0.
  static int32_t FileAction(const std::function<void()>& action) { return GuardedFiles::FileAction(action); }
  // With all folders above it. 0, or -1 after a failure.
  static int32_t CreateDirectory(const std::string& path) { return GuardedFiles::CreateDirectory(path); }
  // Whether there is a folder at that path.
  static bool ExistDirectory(const std::string& path);
  // Whether there is a file at that path.
  static bool ExistFile(const std::string& path);
  // A missing file is no failure. 0, or -1 after a failure.
  static int32_t DeleteFile(const std::string& path) { return GuardedFiles::DeleteFile(path); }

  // Adds the text and a line end to the file, which is made when it is missing. 0, or -1 after a failure.
  static int32_t AppendString(const std::string& path, std::string_view text) {
    return GuardedFiles::AppendFile(path, text);
  }
  // Replaces the file by the text and a line end. 0, or -1 after a failure.
  static int32_t SaveString(const std::string& path, std::string_view text) {
    return GuardedFiles::SaveFile(path, text);
  }
  // 0 and the text; -1 when the file is missing or cannot be read.
  static int32_t LoadString(const std::string& path, std::string& text) { return GuardedFiles::LoadText(path, text); }
  // Replaces the file. 0, or -1 after a failure.
  static int32_t SaveBytes(const std::string& path, std::span<const uint8_t> bytes) {
    return GuardedFiles::SaveBytes(path, bytes);
  }
  // nil when the file is missing or cannot be read.
  static std::optional<Bytes> LoadBytes(const std::string& path) { return GuardedFiles::LoadFileBytes(path); }

  // Replaces the file by the enciphered text. Mind that the text comes first. 0, or -1 after a failure.
  static int32_t SaveEncryptString(std::string_view text, const std::string& path);
  // 0 and the text that SaveEncryptString has saved; -1 after a failure.
  static int32_t LoadEncryptString(const std::string& path, std::string& text);
  // The cipher of SaveEncryptString, as text.
  static std::string Encrypt(std::span<const uint8_t> bytes);
  // The reverse of Encrypt. Throws an error for what that hasn't made.
  static Bytes Decrypt(std::string_view text);

  // Reads a file that came with the app, which may lie in its archive. 0 and the text, which is "" for a missing file
  // and for one that the archive doesn't give; -1 after another failure.
  static int32_t LoadStreamingAssetsString(const std::string& path, std::string& text) {
    return GuardedFiles::LoadPackagedText(path, text);
  }
  // Reads a file that came with the app, which may lie in its archive; nil after a failure.
  static std::optional<Bytes> LoadStreamingAssetsBytes(const std::string& path) {
    return GuardedFiles::LoadObject(path);
  }

  static void Describe(Engine::TypeInfo<MVFileUtil>& type);
};
