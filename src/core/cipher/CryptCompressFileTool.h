#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// zlib streams of at most 1 MiB, compressed or not, for the text cipher and the packets. Any thread may call.
//
// An output is an array of the caller's, or none. It is filled where it is long enough, with a zero byte after the data
// if there is room; otherwise a new array replaces it. Lengths below 0 mean the whole input.
class CryptCompressFileTool {
 public:
  using Output = std::optional<std::vector<uint8_t>>;
  static constexpr int32_t kMostBytes = 1 << 20;

  // All return the length of the result and throw FormatError for a damaged stream or too many bytes.
  static int32_t CompressByte(std::span<const uint8_t> raw, Output& output, int32_t rawLength = -1);
  // An array of the caller's is never replaced: what it cannot hold is truncated.
  static int32_t GetDecompressByte(std::span<const uint8_t> input, Output& output, int32_t inputLength = -1);
  // Truncated to 1 MiB, without NULs at the end.
  static std::string GetDecompressStr(std::span<const uint8_t> input, int32_t inputLength = -1);
};
