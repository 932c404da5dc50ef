/*
 * Enciphers bytes with DES in CBC mode and writes them as Base64, and reverses this. Both
 * directions build a new FileCipher, which fetches the key through Secrets, so Secrets::Load must
 * have run. Padding fills the data to whole blocks and tells the reader how much to take off.
 */
#include "core/cipher/TextFileCipher.h"

#include <nettle/cbc.h>
#include <nettle/des.h>

#include <algorithm>
#include <cstring>

#include "core/cipher/Base64.h"
#include "core/cipher/Secrets.h"
#include "engine/values/Error.h"

namespace {

// DES in CBC mode; the key is also the initialisation vector.
struct FileCipher {
  des_ctx context;
  // nettle overwrites this with the last enciphered block, so a FileCipher serves one message.
  uint8_t link[DES_BLOCK_SIZE];

  FileCipher() {
    const std::string key = Secrets::Get("ciphers.textFiles");
    if (key.size() != DES_KEY_SIZE) throw Engine::ArgumentError("The key of text files must have 8 characters");
    // The result only reports a weak key, which doesn't matter here.
    des_set_key(&context, reinterpret_cast<const uint8_t*>(key.data()));
    std::memcpy(link, key.data(), sizeof link);
  }
  nettle_cipher_func* Function(bool encrypts) const {
    return reinterpret_cast<nettle_cipher_func*>(encrypts ? des_encrypt : des_decrypt);
  }
};

}  // namespace

std::string EncryptTextFile(std::span<const uint8_t> bytes) {
  std::vector<uint8_t> padded(bytes.begin(), bytes.end());
  // From 1 to 8 bytes, each holding their count: 13 bytes get three of value 3, and 16 get a whole
  // block of eight, so there is always a count to read back.
  const size_t padding = DES_BLOCK_SIZE - bytes.size() % DES_BLOCK_SIZE;
  padded.insert(padded.end(), padding, static_cast<uint8_t>(padding));
  FileCipher cipher;
  cbc_encrypt(&cipher.context, cipher.Function(true), DES_BLOCK_SIZE, cipher.link, padded.size(), padded.data(),
              padded.data());
  return ToBase64(padded);
}

std::vector<uint8_t> DecryptTextFile(std::string_view text) {
  std::vector<uint8_t> bytes = FromBase64(text);
  if (bytes.empty() || bytes.size() % DES_BLOCK_SIZE != 0) throw Engine::FormatError("Not an enciphered text file");
  FileCipher cipher;
  cbc_decrypt(&cipher.context, cipher.Function(false), DES_BLOCK_SIZE, cipher.link, bytes.size(), bytes.data(),
              bytes.data());
  const size_t padding = bytes.back();
  const auto isPadding = [&](uint8_t byte) { return byte == padding; };
  // The range is checked first: a count above 8 could put `bytes.end() - padding` before the start
  // of the data.
  if (padding == 0 || padding > DES_BLOCK_SIZE || !std::all_of(bytes.end() - padding, bytes.end(), isPadding)) {
    throw Engine::FormatError("A damaged enciphered text file");
  }
  bytes.resize(bytes.size() - padding);
  return bytes;
}
