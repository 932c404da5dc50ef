/*
 * Converts between bytes and the URL-friendly Base64 of consent strings, and reads numbers out of
 * the bytes bit by bit. Decode supplies the bytes for a ConsentBitReader, whose reads all go
 * through ReadBit and move one shared position. Reading past the data gives zeros, so callers of
 * the fixed-length reads must check IsPastEnd afterwards; ReadFib checks it itself.
 */
#include "services/consent/Tcf.h"

#include <algorithm>
#include <utility>

#include "core/cipher/Base64.h"
#include "engine/values/Error.h"

namespace MV::Tcf {

std::string BriefBase64Converter::Encode(const std::vector<uint8_t>& value) {
  return Encode(value, 0, static_cast<int32_t>(value.size()));
}

std::string BriefBase64Converter::Encode(const std::vector<uint8_t>& value, int32_t offset, int32_t length) {
  // Added in 64 bits, since two large int32_t values would overflow.
  if (offset < 0 || length < 0 || int64_t{offset} + length > std::ssize(value)) {
    throw Engine::RangeError("The offset and length leave the bytes.");
  }
  std::string text = ToBase64(std::span(value).subspan(offset, length));
  std::ranges::replace(text, '+', '-');
  std::ranges::replace(text, '/', '_');
  std::erase(text, '=');
  return text;
}

std::vector<uint8_t> BriefBase64Converter::Decode(std::string value) {
  std::ranges::replace(value, '-', '+');
  std::ranges::replace(value, '_', '/');
  // Restores the padding that Encode removes: 14 characters get two "=", 16 get none.
  value.append((4 - value.size() % 4) % 4, '=');
  return FromBase64(value);
}

bool ConsentBitReader::ReadBit() {
  const size_t bit = m_position++;
  // Bit 10 is in byte 1 under the mask 0x80 >> 2 = 0x20. The position has moved on even past the
  // end, which is how IsPastEnd notices it.
  return bit / 8 < m_bytes.size() && (m_bytes[bit / 8] & 0x80 >> bit % 8) != 0;
}

void ConsentBitReader::ReadBits(std::vector<bool>& array, int32_t offset, int32_t length) {
  if (offset >= length) return;
  if (offset < 0 || length > std::ssize(array)) throw Engine::RangeError("The offset and length leave the array.");
  for (int32_t index = offset; index < length; ++index) array[index] = ReadBit();
}

std::vector<bool> ConsentBitReader::ReadBits(int32_t length) {
  if (length < 0) throw Engine::RangeError("length must not be negative.");
  std::vector<bool> bits(length);
  ReadBits(bits);
  return bits;
}

uint64_t ConsentBitReader::ReadNumber(int32_t length, int32_t most) {
  if (length < 1 || length > most) throw Engine::RangeError("length must be from 1 to " + std::to_string(most) + ".");
  uint64_t number = 0;
  while (length-- > 0) number = number << 1 | uint64_t{ReadBit()};
  return number;
}

int64_t ConsentBitReader::ReadLong(int32_t length) {
  // With all 64 bits read, a leading one makes the result negative.
  return static_cast<int64_t>(ReadNumber(length, 64));
}

int32_t ConsentBitReader::ReadInt(int32_t length) {
  return static_cast<int32_t>(ReadNumber(length, 32));
}

int64_t ConsentBitReader::ReadFib() {
  uint64_t sum = 0, weight = 1, weightBefore = 1;
  for (bool wasOne = false;;) {
    const bool isOne = ReadBit();
    if (IsPastEnd()) throw Engine::FormatError("The data ends inside a Fibonacci-coded integer.");
    // Two ones in a row end the number, and the second adds nothing. The bits 1011 have the
    // weights 1, 2 and 3 before the end, so they give 1 + 3 = 4.
    if (isOne && wasOne) return static_cast<int64_t>(sum);
    if (isOne) sum += weight;
    // Checked at each bit, so the unsigned sums below 2^64 cannot wrap before the error is thrown.
    if (weight > INT64_MAX || sum > INT64_MAX) throw Engine::FormatError("A Fibonacci-coded integer exceeds 64 bits.");
    weight += std::exchange(weightBefore, weight);
    wasOne = isOne;
  }
}

}  // namespace MV::Tcf
