/*
 * Cleans up text, turns bytes into text and back, and makes MD5 digests. The helpers keep no
 * state. Strip and StandardPath change the caller's string in place, and GetBytesByBytes fills the
 * caller's span, while the others return new values. The MD5 overload for text passes its bytes to
 * the one for spans.
 */
#include "base/containers/StringHelper.h"

#include <nettle/md5.h>

#include <algorithm>

#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace MavoGame {

void StringHelper::Strip(std::string& strOut, bool bR, bool bT, bool bSpace, bool bN, bool bLK, bool bRK, bool bC) {
  std::string unwanted;
  for (const auto& [isUnwanted, character] :
       {std::pair(bR, '\r'), std::pair(bT, '\t'), std::pair(bSpace, ' '), std::pair(bN, '\n'), std::pair(bLK, '<'),
        std::pair(bRK, '>'), std::pair(bC, '"')}) {
    if (isUnwanted) unwanted += character;
  }
  // The unwanted characters are all ASCII, so comparing single bytes cannot damage a longer UTF-8
  // character.
  std::erase_if(strOut, [&](char character) { return unwanted.find(character) != std::string::npos; });
}

void StringHelper::StandardPath(std::string& strPath) {
  // Double slashes go first, so "A//b/C" becomes "a\b\c"; the other order would leave two
  // backslashes.
  strPath = Engine::ToLower(Engine::Replace(Engine::Replace(strPath, "//", "\\"), "/", "\\"));
  // The search skips the first character, so ".cache" still gets its backslash and "a.txt" does
  // not.
  if (!strPath.ends_with('\\') && strPath.find('.', 1) == std::string::npos) strPath += '\\';
}

std::string StringHelper::GetUnicodeStringByBytes(std::span<const uint8_t> by) {
  std::u16string units;
  for (size_t index = 0; index < by.size(); index += 2) {
    const bool isWhole = index + 1 < by.size();
    // The low byte comes first: 0x41 0x00 gives "A". An odd last byte becomes one broken
    // character.
    units += isWhole ? static_cast<char16_t>(by[index] | by[index + 1] << 8) : char16_t{Engine::kBrokenCharacter};
  }
  return Engine::FromUnits(units);
}

std::string StringHelper::GetUTF8StringByBytes(std::span<const uint8_t> byArray) {
  return Engine::RepairText(GetString({reinterpret_cast<const char*>(byArray.data()), byArray.size()}));
}

std::string StringHelper::GetString(std::string_view str) {
  return std::string(str.substr(0, str.find('\0')));
}

Engine::Bytes StringHelper::GetBytesByStr(std::string_view str) {
  const std::string_view text = Engine::Trim(str);
  return {text.begin(), text.end()};
}

void StringHelper::GetBytesByBytes(std::span<uint8_t> lastBytes, std::span<const uint8_t> preBytes) {
  if (preBytes.size() > lastBytes.size()) throw Engine::RangeError();
  // Bytes of lastBytes beyond the copied ones keep their old values.
  std::copy(preBytes.begin(), preBytes.end(), lastBytes.begin());
}

Engine::Bytes StringHelper::GetMD5(std::span<const uint8_t> bytes) {
  md5_ctx digest;
  md5_init(&digest);
  md5_update(&digest, bytes.size(), bytes.data());
  Engine::Bytes result(MD5_DIGEST_SIZE);
  md5_digest(&digest, result.size(), result.data());
  return result;
}

Engine::Bytes StringHelper::GetMD5(std::string_view str) {
  return GetMD5(std::span(reinterpret_cast<const uint8_t*>(str.data()), str.size()));
}

}  // namespace MavoGame
