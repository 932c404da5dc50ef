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

  // Enciphers the bytes of a static file; a second call deciphers them.
  static Bytes SetBytes(std::span<const uint8_t> bytes);

  // The decompressed bytes; nil when they are damaged or no gzip.
  static Output GzipRead(std::span<const uint8_t> bytes);
  // True and the decompressed bytes; false when they are damaged or no gzip.
  static bool GzipRead(std::span<const uint8_t> bytes, Output& output);
  // True and the decompressed content of a file; false when it cannot be read.
  static bool GzipRead(const std::string& path, Output& output);
  // Compresses the bytes into a file. False after a failure.
  static bool GzipWrite(std::span<const uint8_t> bytes, const std::string& path);
  // True and the compressed bytes; false after a failure.
  static bool GzipWrite(std::span<const uint8_t> bytes, Output& output);
  // The compressed bytes, as gzip. A failure is an error.
  static Bytes Compress(std::span<const uint8_t> bytes);

  // True and the first file of the archive, whose local header must state its size; false after a failure.
  static bool ZipRead(std::span<const uint8_t> bytes, Output& output);
  // True and the first file of an archive on the disk; false after a failure.
  static bool ZipRead(const std::string& path, Output& output);

  // Tells `OnLogTrack`.
  static void LogException(const std::string& error, const std::string& text);
  static Engine::Callback<void(std::string error, std::string text)> OnLogTrack;

  static void Describe(Engine::TypeInfo<Coder>& type);
};
