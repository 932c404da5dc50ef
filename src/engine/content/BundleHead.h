#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

// A bundle's header: a magic number, the length of the whole bundle, and its name. The length tells where a bundle ends
// that is embedded in a larger file. A plain zip archive follows.
struct BundleHead {
  int64_t length = 0;
  std::string name;

  int64_t Size() const;  // of the head
  std::vector<uint8_t> Write() const;
  // Parses the first bytes of a bundle that has `available` bytes in all; throws FormatError for an invalid header.
  static BundleHead Read(const std::vector<uint8_t>& bytes, int64_t available);
  static constexpr int64_t kMostBytes = 8 + 8 + 2 + 1024;
};

// A range of a file; throws InputOutputError.
std::vector<uint8_t> ReadRange(const std::string& path, int64_t offset, int64_t length);

}  // namespace Engine
