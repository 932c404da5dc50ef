/*
 * Turns texts into enciphered Base64 and back, in two forms. The content form is packed by
 * CryptCompressFileTool before the cipher runs; the URL form isn't packed and gets an MD5
 * signature appended instead. Decoding both begins in Decipher, which undoes the Base64 and then
 * the cipher. The calls share one cipher object keyed from Secrets, so Secrets::Load must have run
 * before the first use.
 */
#include "core/cipher/CryptCompress.h"

#include <algorithm>
#include <cstring>

#include "base/containers/StringHelper.h"
#include "core/cipher/Base64.h"
#include "core/cipher/RC4.h"
#include "core/cipher/Secrets.h"
#include "engine/device/Log.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

using Engine::BytesOf;

namespace {

constexpr std::string_view kSignature = "&md5str=";

const CryptCompressRC4& Cipher() {
  // Built on the first call and then kept, so a later Secrets::Load doesn't change the key. If Get
  // throws, the static stays uninitialised and the next call tries again.
  static const CryptCompressRC4 cipher = [] {
    CryptCompressRC4 keyed;
    keyed.Init(Secrets::Get("ciphers.text"));
    return keyed;
  }();
  return cipher;
}

std::string_view WithoutSpaceAtEnd(std::string_view text) {
  // For a text of nothing but white space the search gives npos, and npos + 1 wraps to 0, so the
  // result is empty.
  return text.substr(0, text.find_last_not_of(" \t\n\v\f\r") + 1);
}

std::vector<uint8_t> Decipher(std::string_view text) {
  std::vector<uint8_t> bytes = CryptCompress::FromBase64String(text);
  Cipher().Decode(bytes);
  return bytes;
}

}  // namespace

std::string CryptCompress::EncryptString(std::string_view text) {
  std::string output;
  EncryptContent(WithoutSpaceAtEnd(text), output);
  return output;
}

std::string CryptCompress::DecryptString(std::string_view text) {
  std::string output;
  DecryptContent(WithoutSpaceAtEnd(text), output);
  return output;
}

int32_t CryptCompress::EncryptContent(std::string_view text, std::string& output) {
  if (text.size() > CryptCompressFileTool::kMostBytes)
    throw Engine::RangeError("A text of more than 1 MiB to encipher");
  Output packed;
  if (ZipContent(text, packed) == 0) {
    output.clear();
    return 0;
  }
  Cipher().Encode(*packed);
  output = ToBase64(*packed);
  return 0;
}

int32_t CryptCompress::DecryptContent(std::string_view text, std::string& output) {
  output = text.empty() ? "" : CryptCompressFileTool::GetDecompressStr(Decipher(text));
  return Engine::UnitCount(output);
}

int32_t CryptCompress::DecryptContent(std::span<const uint8_t> text, Output& output) {
  if (text.empty()) return 0;
  return CryptCompressFileTool::GetDecompressByte(Decipher(Engine::TextOf(text)), output);
}

int32_t CryptCompress::EncryptUrl(std::string_view url, std::string& output) {
  output.clear();
  if (url.empty()) return 0;
  std::string text(url);
  text += kSignature;
  text += std::to_string(Md5(std::string(url) + Secrets::Get("ciphers.urlSignature")));
  Cipher().Encode({reinterpret_cast<uint8_t*>(text.data()), text.size()});
  output = ToBase64(BytesOf(text));
  return static_cast<int32_t>(output.size());
}

int32_t CryptCompress::DecryptUrl(std::string_view text, std::string& output) {
  output.clear();
  if (text.empty()) return 0;
  const std::vector<uint8_t> bytes = Decipher(text);
  const std::string_view url = Engine::TextOf(bytes);
  // Without a signature find gives npos, and substr then keeps the whole text.
  output = Engine::RepairText(url.substr(0, url.find(kSignature)));
  return Engine::UnitCount(output);
}

int32_t CryptCompress::ZipContent(std::string_view text, Output& output) {
  return ZipContent(BytesOf(text), output);
}

int32_t CryptCompress::ZipContent(std::span<const uint8_t> bytes, Output& output) {
  return bytes.empty() ? 0 : CryptCompressFileTool::CompressByte(bytes, output);
}

int32_t CryptCompress::UnZipContent(std::span<const uint8_t> bytes, Output& output, int32_t length) {
  return bytes.empty() ? 0 : CryptCompressFileTool::GetDecompressByte(bytes, output, length);
}

std::vector<uint8_t> CryptCompress::FromBase64String(std::string_view text) {
  std::string padded(text);
  // Base64 comes in groups of four: 6 characters get two '=', 7 get one. A remainder of 1 can't be
  // completed by padding and is passed on as it is.
  if (text.size() % 4 >= 2) padded.append(4 - text.size() % 4, '=');
  return FromBase64(padded);
}

uint64_t CryptCompress::Md5(std::string_view text) {
  if (text.empty()) return 0;
  uint64_t number;
  // Copies in the machine's byte order: on a little-endian one the first digest byte becomes the
  // lowest of the number.
  std::memcpy(&number, MavoGame::StringHelper::GetMD5(text).data(), sizeof number);
  return number;
}

void CryptCompress::PrintByte(std::string_view tag, std::span<const uint8_t> bytes, int32_t length) {
  std::string line = std::string(tag) + " len=" + std::to_string(length) + ", content = ";
  // The line states the given length but lists no more bytes than exist: length 10 with 4 bytes
  // prints four numbers.
  const size_t shown = std::clamp<int64_t>(length, 0, static_cast<int64_t>(bytes.size()));
  for (const uint8_t byte : bytes.first(shown)) line += std::to_string(byte) + " ";
  Engine::Log::Error(line);
}
