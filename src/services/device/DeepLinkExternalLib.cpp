/*
 * Makes link tokens and reads them back. EncryptUrl appends the mark and the integrity number,
 * enciphers the text and encodes it as Base64; DecryptUrl goes the opposite way and returns the
 * parameters only when the number computed anew matches. Both use the same salt and key, so a
 * change to either makes earlier tokens unreadable.
 */
#include "services/device/DeepLinkExternalLib.h"

#include <algorithm>

#include "core/cipher/Base64.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Secrets.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace {

constexpr std::string_view kIntegrityMark = "&md5str=";

std::string IntegrityNumber(std::string_view parameters) {
  return std::to_string(CryptCompress::Md5(std::string(parameters) + Secrets::Get("ciphers.linkSalt")));
}

// RC4 combines the bytes with a key stream by XOR, so this one function both enciphers and
// deciphers.
void ApplyLinkCipher(std::vector<uint8_t>& bytes) {
  RC4Crypto(Secrets::Get("ciphers.link")).Encode(bytes, 0, static_cast<int32_t>(bytes.size()));
}

}  // namespace

void RC4Crypto::Encode(std::vector<uint8_t>& data, int32_t index, int32_t len) const {
  if (len <= 0) return;
  // The sum is made in 64 bits, because index 2147483647 with len 1 would overflow 32. A len of 0
  // or less has already returned, whatever the index.
  if (index < 0 || int64_t{index} + len > std::ssize(data)) throw Engine::RangeError("The range leaves the data.");
  std::ranges::copy(m_cipher.EncryptByte(std::span(data).subspan(index, len)), data.begin() + index);
}

std::string DeepLinkExternalLib::EncryptUrl(std::string_view inStr) {
  if (inStr.empty()) return "Error: inStr is null or empty";
  const std::string text = std::string(inStr).append(kIntegrityMark).append(IntegrityNumber(inStr));
  std::vector<uint8_t> bytes(text.begin(), text.end());
  ApplyLinkCipher(bytes);
  return ToBase64(bytes);
}

std::string DeepLinkExternalLib::DecryptUrl(std::string_view encryptedUrl) {
  if (encryptedUrl.empty()) return "Error: encryptedUrl is null or empty";
  std::vector<uint8_t> bytes = FromBase64String(encryptedUrl);
  ApplyLinkCipher(bytes);
  const std::string_view text = Engine::TextOf(bytes);
  // The last mark is the appended one, even if the parameters contain the same text. Without a
  // mark the parameters are the whole text and the check below fails.
  const size_t mark = text.rfind(kIntegrityMark);
  const std::string_view parameters = text.substr(0, mark);
  const bool isSound = mark != text.npos && text.substr(mark + kIntegrityMark.size()) == IntegrityNumber(parameters);
  return isSound ? std::string(parameters) : "Error: invalid token";
}

std::vector<uint8_t> DeepLinkExternalLib::FromBase64String(std::string_view rawBase64) {
  return CryptCompress::FromBase64String(rawBase64);
}
