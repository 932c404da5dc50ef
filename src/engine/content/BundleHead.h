#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

// How a bundle begins: a mark, the length of the whole bundle, its name. So it can be found out where it ends when it
// lies inside a larger file. A plain zip archive follows.
struct BundleHead {
  int64_t length = 0;
  std::string name;

  int64_t Size() const;  // of the head
  std::vector<uint8_t> Write() const;
  // From the first bytes of a bundle that has `available` of them; throws FormatError when that cannot be one.
  static BundleHead Read(const std::vector<uint8_t>& bytes, int64_t available);
  static constexpr int64_t kMostBytes = 8 + 8 + 2 + 1024;
};

// A range of a file; throws InputOutputError.
std::vector<uint8_t> ReadRange(const std::string& path, int64_t offset, int64_t length);

}  // namespace Engine
