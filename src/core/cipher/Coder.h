#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Reads and writes compressed files, and the enciphered ones of the content package. An operation that fails tells
// `OnLogTrack`, gives false and leaves no output. It takes at most 256 MiB of decompressed bytes.
class Coder {
 public:
  using Bytes = std::vector<uint8_t>;
  using Output = std::optional<Bytes>;

  // Deciphers a static file, or enciphers one: the cipher is its own inverse.
  static Bytes SetBytes(std::span<const uint8_t> bytes);

  static Output GzipRead(std::span<const uint8_t> bytes);
  static bool GzipRead(std::span<const uint8_t> bytes, Output& output);
  static bool GzipRead(const std::string& path, Output& output);
  static bool GzipWrite(std::span<const uint8_t> bytes, const std::string& path);
  static bool GzipWrite(std::span<const uint8_t> bytes, Output& output);
  static Bytes Compress(std::span<const uint8_t> bytes);  // the same without a guard: errors reach the caller

  // The first file of an archive, whose local header must state its size.
  static bool ZipRead(std::span<const uint8_t> bytes, Output& output);
  static bool ZipRead(const std::string& path, Output& output);

  static void LogException(const std::string& error, const std::string& text);
  static Engine::Callback<void(std::string error, std::string text)> OnLogTrack;

  static void Describe(Engine::TypeInfo<Coder>& type);
};
