#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/values/Error.h"

namespace Core {

// The three container formats of deflate: zlib, gzip and raw.
enum class Packing { Zlib, Gzip, Bare };

std::vector<uint8_t> Pack(std::span<const uint8_t> bytes, Packing packing);

// Thrown for a stream that is larger than its reader's limit.
struct TooManyBytes : Engine::FormatError {
  TooManyBytes() : FormatError("More packed bytes than allowed") {}
};

// The content of one stream; what follows it is ignored. Throws FormatError for a damaged or unfinished stream, and
// TooManyBytes for one with more than `most` bytes, before it takes more memory than that.
std::vector<uint8_t> Unpack(std::span<const uint8_t> bytes, Packing packing, size_t most);

// As much of a zlib stream's content as the target holds. Returns how much that is.
size_t UnpackInto(std::span<const uint8_t> bytes, std::span<uint8_t> target);

}  // namespace Core
