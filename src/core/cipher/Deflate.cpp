/*
 * Wraps zlib for whole buffers. Pack compresses in a single step, while Unpack and UnpackInto
 * share Inflater, which owns the zlib stream and can be read in several portions. Unpack goes on
 * reading into a growing buffer until the stream ends; UnpackInto reads once and stops when its
 * target is full, so the rest of the stream stays unexamined.
 */
#include "core/cipher/Deflate.h"

#include <zlib.h>

#include <algorithm>

namespace Core {

namespace {

// zlib selects the container format by the window bits.
int WindowBits(Packing packing) {
  return packing == Packing::Zlib ? MAX_WBITS : packing == Packing::Gzip ? MAX_WBITS + 16 : -MAX_WBITS;
}

void SetInput(z_stream& stream, std::span<const uint8_t> bytes) {
  // zlib counts the input in 32 bits, so a larger size would be cut by the cast below.
  if (bytes.size() > UINT32_MAX) throw Engine::RangeError("Too many bytes to pack or unpack");
  stream.next_in = const_cast<Bytef*>(bytes.data());
  stream.avail_in = static_cast<uInt>(bytes.size());
}

class Inflater {
 public:
  Inflater(std::span<const uint8_t> bytes, Packing packing) {
    SetInput(m_stream, bytes);
    if (inflateInit2(&m_stream, WindowBits(packing)) != Z_OK) throw std::bad_alloc();
  }
  ~Inflater() { inflateEnd(&m_stream); }
  // zlib's internal state points back to its z_stream, and a copy would also release that state
  // twice.
  Inflater(const Inflater&) = delete;
  Inflater& operator=(const Inflater&) = delete;

  bool IsAtEnd() const { return m_isAtEnd; }

  // Fills the target unless the stream ends before.
  size_t Read(std::span<uint8_t> target) {
    m_stream.next_out = target.data();
    m_stream.avail_out = static_cast<uInt>(std::min<size_t>(target.size(), UINT32_MAX));
    while (m_stream.avail_out > 0 && !m_isAtEnd) {
      const int result = inflate(&m_stream, Z_NO_FLUSH);
      m_isAtEnd = result == Z_STREAM_END;
      // Input that runs out gives Z_BUF_ERROR, usually without a message, hence the two texts.
      if (!m_isAtEnd && result != Z_OK) {
        throw Engine::FormatError(m_stream.msg ? std::string("Damaged packed bytes: ") + m_stream.msg
                                               : "Packed bytes end too early");
      }
    }
    return m_stream.next_out - target.data();
  }

 private:
  z_stream m_stream = {};
  bool m_isAtEnd = false;
};

}  // namespace

std::vector<uint8_t> Pack(std::span<const uint8_t> bytes, Packing packing) {
  z_stream stream = {};
  SetInput(stream, bytes);
  constexpr int kMemoryLevel = 8;
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, WindowBits(packing), kMemoryLevel, Z_DEFAULT_STRATEGY) !=
      Z_OK) {
    throw std::bad_alloc();
  }
  // deflateBound gives the worst-case size, so the one call with Z_FINISH completes the stream.
  std::vector<uint8_t> packed(deflateBound(&stream, bytes.size()));
  stream.next_out = packed.data();
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::vector<uint8_t> Unpack(std::span<const uint8_t> bytes, Packing packing, size_t most) {
  Inflater inflater(bytes, packing);
  std::vector<uint8_t> content;
  size_t count = 0;
  do {
    // For 100 packed bytes the buffer has 464 bytes, then 928, and so on. The cap is `most` + 1,
    // because the one extra byte reveals content above the limit.
    content.resize(std::min(std::max(2 * count, 4 * bytes.size() + 64), most + 1));
    count += inflater.Read(std::span(content).subspan(count));
    if (count > most) throw TooManyBytes();
  } while (!inflater.IsAtEnd());
  content.resize(count);
  return content;
}

size_t UnpackInto(std::span<const uint8_t> bytes, std::span<uint8_t> target) {
  return Inflater(bytes, Packing::Zlib).Read(target);
}

}  // namespace Core
