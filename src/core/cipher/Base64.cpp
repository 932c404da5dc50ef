/*
 * Converts between bytes and Base64 text with nettle, sizing each buffer beforehand; decoding
 * starts from an upper bound and is cut to the real length.
 */
#include "core/cipher/Base64.h"

#include <nettle/base64.h>

#include "engine/values/Error.h"

std::string ToBase64(std::span<const uint8_t> bytes) {
  std::string text(BASE64_ENCODE_RAW_LENGTH(bytes.size()), '\0');
  base64_encode_raw(text.data(), bytes.size(), bytes.data());
  return text;
}

std::vector<uint8_t> FromBase64(std::string_view text) {
  base64_decode_ctx context;
  base64_decode_init(&context);
  std::vector<uint8_t> bytes(BASE64_DECODE_LENGTH(text.size()));
  size_t length = bytes.size();
  // The final step fails when the text ends within a group.
  if (!base64_decode_update(&context, &length, bytes.data(), text.size(), text.data()) ||
      !base64_decode_final(&context)) {
    throw Engine::FormatError("Not valid Base64");
  }
  bytes.resize(length);
  return bytes;
}
