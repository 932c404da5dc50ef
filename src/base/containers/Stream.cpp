/*
 * Copies bytes between the caller's spans and a fixed array at one position that reads and writes
 * share.
 */
#include "base/containers/Stream.h"

#include <algorithm>

#include "engine/values/Error.h"

namespace MavoGame {

int32_t MemoryStream::Read(std::span<uint8_t> data) {
  // At position 8 of 10 bytes, a span of 4 gets 2.
  const auto count = static_cast<int32_t>(std::min<int64_t>(data.size(), Rest()));
  std::copy_n(m_bytes->begin() + m_position, count, data.begin());
  m_position += count;
  return count;
}

void MemoryStream::Write(std::span<const uint8_t> data) {
  const auto count = static_cast<int64_t>(data.size());
  if (count > Rest()) throw Engine::RangeError("the memory stream cannot grow");
  std::copy(data.begin(), data.end(), m_bytes->begin() + m_position);
  m_position += count;
}

void MemoryStream::SetPosition(int64_t position) {
  // Length() itself is allowed: Read returns 0 there.
  if (position < 0 || position > Length()) throw Engine::RangeError();
  m_position = position;
}

}  // namespace MavoGame
