/*
 * Implements RC4 and a variant of it over one shared key schedule. MakeOrder turns a key into a
 * permutation of the 256 byte values, which the cipher objects keep, and Encipher XORs the data
 * with the stream drawn from it.
 */
#include "core/cipher/RC4.h"

#include <utility>

#include "engine/values/Error.h"
#include "engine/values/Text.h"

using Engine::BytesOf;

namespace {

using Order = std::array<uint8_t, 256>;

Order MakeOrder(std::span<const uint8_t> key) {
  if (key.empty()) throw Engine::ArgumentError("A cipher needs a key");
  Order order;
  for (int place = 0; place < 256; ++place) order[place] = static_cast<uint8_t>(place);
  uint8_t other = 0;
  for (int place = 0; place < 256; ++place) {
    // The sum wraps at 256 by its type, and a short key repeats: with 5 key bytes, place 7 uses
    // key[2].
    other += order[place] + key[place % key.size()];
    std::swap(order[place], order[other]);
  }
  return order;
}

// Standard RC4 adds the state byte at the current index; the variant reads the one at the index that it jumped to last.
template <bool IsVariant>
void Encipher(Order order, std::span<uint8_t> bytes) {
  // `order` is a copy, so the swaps below leave the object's table alone and the next call starts
  // afresh.
  uint8_t place = 0, other = 0;
  for (uint8_t& byte : bytes) {
    ++place;
    other += order[IsVariant ? other : place];
    std::swap(order[place], order[other]);
    byte ^= order[static_cast<uint8_t>(order[place] + order[other])];
  }
}

}  // namespace

Libraries::RC4::RC4(std::span<const uint8_t> key) : m_order(MakeOrder(key)) {}
Libraries::RC4::RC4(std::string_view key) : RC4(BytesOf(key)) {}

std::vector<uint8_t> Libraries::RC4::EncryptByte(std::span<const uint8_t> bytes) const {
  std::vector<uint8_t> result(bytes.begin(), bytes.end());
  Encipher<false>(m_order, result);
  return result;
}

void CryptCompressRC4::Init(std::string_view key) {
  // Must come before Encode: the initial table is all zeros, with which Encode changes nothing.
  m_order = MakeOrder(BytesOf(key));
}

void CryptCompressRC4::Encode(std::span<uint8_t> bytes) const {
  Encipher<true>(m_order, bytes);
}
