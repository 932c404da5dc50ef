/*
 * Hashes a text in one pass with nettle's SHA-256 and gives the digest as hexadecimal digits.
 */
#include "core/cipher/Sha256.h"

#include <nettle/sha2.h>

#include "engine/values/Text.h"

std::string GetSha256(std::string_view text) {
  sha256_ctx context;
  sha256_init(&context);
  sha256_update(&context, text.size(), Engine::BytesOf(text).data());
  uint8_t digest[SHA256_DIGEST_SIZE];
  sha256_digest(&context, sizeof digest, digest);
  return Engine::ToHexadecimal(digest);
}
