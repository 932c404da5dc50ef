#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/cipher/RC4.h"
#include "engine/values/TypeInfoFwd.h"

// RC4 over a range of bytes; the others stay as they are. Every call begins the key stream anew.
class RC4Crypto {
 public:
  explicit RC4Crypto(std::string_view cryptoKey) : m_cipher(cryptoKey) {}

  // Throws RangeError for a range that leaves the data.
  void Encode(std::vector<uint8_t>& data, int32_t index, int32_t len) const;
  void Decode(std::vector<uint8_t>& data, int32_t index, int32_t len) const { Encode(data, index, len); }

  static void Describe(Engine::TypeInfo<RC4Crypto>& type);

 private:
  Libraries::RC4 m_cipher;
};

// Turns the parameter string of a link into a token and back: the string with "&md5str=" and its integrity number
// behind it, enciphered, in Base64. Empty input and a token that fails its check give a text that begins with "Error:
// ".
class DeepLinkExternalLib {
 public:
  static std::string EncryptUrl(std::string_view inStr);
  // Throws FormatError for what is no Base64. Padding may be missing.
  static std::string DecryptUrl(std::string_view encryptedUrl);
  // Throws FormatError for what is no Base64. Padding may be missing.
  static std::vector<uint8_t> FromBase64String(std::string_view rawBase64);

  static void Describe(Engine::TypeInfo<DeepLinkExternalLib>& type);
};
