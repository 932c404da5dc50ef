/*
 * Moves the bytes of single fields between a record and a stream, or only counts them. The typed
 * forms end in the byte form, which keeps the count and the short flag.
 */
#include "fightgame/sim/frames/Wire.h"

#include <algorithm>
#include <utility>

#include "base/containers/JGameStream.h"

namespace MavoGame {

int64_t Wire::Rest() const {
  return m_stream ? std::max(m_stream->GetRest(), 0) : 0;
}

bool Wire::TakeBadNumber() {
  return std::exchange(m_hasBadNumber, false);
}

void Wire::Field(std::span<uint8_t> bytes) {
  m_count += std::ssize(bytes);
  if (!m_isReading) {
    if (m_stream) m_stream->Write(bytes);
    return;
  }
  // Once short, the wire stays so: a smaller field that would still fit reads 0 too.
  m_isShort = m_isShort || Rest() < std::ssize(bytes);
  if (m_isShort) {
    std::ranges::fill(bytes, 0);
  } else {
    m_stream->Read(bytes);
  }
}

void Wire::Field(float& value) {
  constexpr float kLargest = 32768;
  auto bits = std::bit_cast<uint32_t>(value);
  Field(bits);
  value = std::bit_cast<float>(bits);
  // Negated, so that NaN, which fails both comparisons, counts as bad.
  if (!(value >= -kLargest && value <= kLargest)) m_hasBadNumber = true;
}

void Wire::Field(Vector2d& vector) {
  Engine::Vector2 floats = vector.ToVector2();
  (*this)(floats.x, floats.y);
  if (m_isReading) vector = Vector2d(floats);
}

}  // namespace MavoGame
