#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "net/protocol/Package.h"

// Turns packages into packets and back; any thread may ask. Answers lie in a packet one after the other, after a header
// of 17 bytes: a byte whose lowest bit says that the answer is compressed, four bytes of its length, the answer.
class PackageProtocol {
 public:
  // Nothing when it fails; the log says why.
  static std::optional<std::vector<uint8_t>> encode(const Package& package);
  // A package that cannot be used when an answer in it is damaged; null when the packet itself is.
  static std::shared_ptr<Package> decode(std::span<const uint8_t> data);

  // The packet lengths that the older connection accepts.
  static bool CheckDataLengthLawful(int32_t length) { return length >= 18 && length <= 131072; }
};
