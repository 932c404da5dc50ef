#pragma once

#include <string>
#include <string_view>

#include "core/files/GuardedFiles.h"
#include "engine/values/TypeInfoFwd.h"

// The scripts' names for the guarded file work, and the enciphered text files that only they keep.
class MVFileUtil {
 public:
  using Bytes = GuardedFiles::Bytes;

  static int32_t FileAction(const std::function<void()>& action) { return GuardedFiles::FileAction(action); }
  static int32_t CreateDirectory(const std::string& path) { return GuardedFiles::CreateDirectory(path); }
  static bool ExistDirectory(const std::string& path);
  static bool ExistFile(const std::string& path);
  static int32_t DeleteFile(const std::string& path) { return GuardedFiles::DeleteFile(path); }

  static int32_t AppendString(const std::string& path, std::string_view text) {
    return GuardedFiles::AppendFile(path, text);
  }
  static int32_t SaveString(const std::string& path, std::string_view text) {
    return GuardedFiles::SaveFile(path, text);
  }
  static int32_t LoadString(const std::string& path, std::string& text) { return GuardedFiles::LoadText(path, text); }
  static int32_t SaveBytes(const std::string& path, std::span<const uint8_t> bytes) {
    return GuardedFiles::SaveBytes(path, bytes);
  }
  static std::optional<Bytes> LoadBytes(const std::string& path) { return GuardedFiles::LoadFileBytes(path); }

  // Note the order of the arguments.
  static int32_t SaveEncryptString(std::string_view text, const std::string& path);
  static int32_t LoadEncryptString(const std::string& path, std::string& text);
  static std::string Encrypt(std::span<const uint8_t> bytes);
  static Bytes Decrypt(std::string_view text);  // these two throw

  // Files that came with the app, which may lie in its archive.
  static int32_t LoadStreamingAssetsString(const std::string& path, std::string& text) {
    return GuardedFiles::LoadPackagedText(path, text);
  }
  static std::optional<Bytes> LoadStreamingAssetsBytes(const std::string& path) {
    return GuardedFiles::LoadObject(path);
  }

  static void Describe(Engine::TypeInfo<MVFileUtil>& type);
};
