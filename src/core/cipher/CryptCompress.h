#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/cipher/CryptCompressFileTool.h"

// The cipher for texts that are kept on the device or exchanged with the servers. They know it in two forms:
//
// the content form: the text as a zlib stream, enciphered, in Base64;
// the URL form: the text with its signature appended, enciphered, in Base64.
//
// An empty text gives an empty one. Damaged input throws. Returned lengths of texts count UTF-16 units.
class CryptCompress {
 public:
  using Output = CryptCompressFileTool::Output;

  // The content form and back, without white space at the end of what is given.
  static std::string EncryptString(std::string_view text);
  static std::string DecryptString(std::string_view text);

  static int32_t EncryptContent(std::string_view text, std::string& output);  // returns 0
  static int32_t DecryptContent(std::string_view text, std::string& output);
  static int32_t DecryptContent(std::span<const uint8_t> text, Output& output);

  static int32_t EncryptUrl(std::string_view url, std::string& output);
  // The signature is taken off, not checked: texts without one are valid.
  static int32_t DecryptUrl(std::string_view text, std::string& output);

  static int32_t ZipContent(std::string_view text, Output& output);
  static int32_t ZipContent(std::span<const uint8_t> bytes, Output& output);
  static int32_t UnZipContent(std::span<const uint8_t> bytes, Output& output, int32_t length = -1);

  // Padding may be missing.
  static std::vector<uint8_t> FromBase64String(std::string_view text);
  // The first eight bytes of the digest as a number.
  static uint64_t Md5(std::string_view text);
  static void PrintByte(std::string_view tag, std::span<const uint8_t> bytes, int32_t length);
};
