/*
 * Writes and parses the head of a bundle, and reads ranges of files. The head is the mark (8
 * bytes), the length of the whole bundle (8), the length of the name (2) and the name itself, so
 * the name starts at 18.
 */
#include "engine/content/BundleHead.h"

#include <algorithm>
#include <fstream>
#include <string_view>

#include "engine/values/Error.h"

namespace Engine {
namespace {

constexpr std::string_view kMark = "BUNDLE\x1A\x01";
constexpr size_t kNamePlace = 18;

// The lowest byte goes first: 258 in two bytes becomes 2, 1. Take reads the same order.
void Put(std::vector<uint8_t>& bytes, uint64_t number, int count) {
  for (int i = 0; i < count; ++i) bytes.push_back(static_cast<uint8_t>(number >> (8 * i)));
}
uint64_t Take(const std::vector<uint8_t>& bytes, size_t place, int count) {
  uint64_t number = 0;
  for (int i = 0; i < count; ++i) number |= uint64_t{bytes[place + i]} << (8 * i);
  return number;
}

}  // namespace

int64_t BundleHead::Size() const {
  return static_cast<int64_t>(kNamePlace + name.size());
}

std::vector<uint8_t> BundleHead::Write() const {
  std::vector<uint8_t> bytes(kMark.begin(), kMark.end());
  Put(bytes, length, 8);
  Put(bytes, name.size(), 2);
  bytes.insert(bytes.end(), name.begin(), name.end());
  return bytes;
}

BundleHead BundleHead::Read(const std::vector<uint8_t>& bytes, int64_t available) {
  if (bytes.size() < kNamePlace || !std::equal(kMark.begin(), kMark.end(), bytes.begin())) {
    throw FormatError("The file is not a bundle");
  }
  BundleHead head;
  head.length = static_cast<int64_t>(Take(bytes, kMark.size(), 8));
  const size_t nameLength = Take(bytes, kMark.size() + 8, 2);
  // The first check has ensured at least 18 bytes, so the subtraction cannot wrap. A stored length
  // with its top bit set turns negative in the cast and is refused here.
  if (nameLength > bytes.size() - kNamePlace || head.length < 0 || head.length > available) {
    throw FormatError("This bundle is cut off");
  }
  head.name.assign(bytes.begin() + kNamePlace, bytes.begin() + kNamePlace + nameLength);
  if (head.length < head.Size()) throw FormatError("This bundle has an impossible length");
  return head;
}

std::vector<uint8_t> ReadRange(const std::string& path, int64_t offset, int64_t length) {
  std::ifstream file(path, std::ios::binary);
  std::vector<uint8_t> bytes(length);
  // Reading fewer bytes than asked for also counts as failure, so a partly filled range is never
  // returned.
  if (!file.seekg(offset) || !file.read(reinterpret_cast<char*>(bytes.data()), length)) {
    throw InputOutputError("Cannot read \"" + path + "\"");
  }
  return bytes;
}

}  // namespace Engine
