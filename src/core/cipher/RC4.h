#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

// Two ciphers that differ in one step and must not be taken for each other. Both restart with each call, are their own
// inverse, and may be used by several threads.

namespace Libraries {

// RC4 as published: static files and packets.
class RC4 {
 public:
  explicit RC4(std::span<const uint8_t> key);
  explicit RC4(std::string_view key);

  std::vector<uint8_t> EncryptByte(std::span<const uint8_t> bytes) const;
  std::vector<uint8_t> DecryptByte(std::span<const uint8_t> bytes) const { return EncryptByte(bytes); }

 private:
  std::array<uint8_t, 256> m_order;
};

}  // namespace Libraries

// The system's own variant: texts that are kept on the device or exchanged with the servers.
class CryptCompressRC4 {
 public:
  void Init(std::string_view key);
  void Encode(std::span<uint8_t> bytes) const;  // in place
  void Decode(std::span<uint8_t> bytes) const { Encode(bytes); }

 private:
  std::array<uint8_t, 256> m_order = {};
};
