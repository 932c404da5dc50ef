/*
 * Holds one packet in a growing buffer, for receiving, writing and reading. Recv collects the
 * header, learns the total size from it and then takes the rest, telling the caller how many bytes
 * it used so that the remainder can go to the next packet. Whatever enters the buffer passes
 * through WriteBytes, which moves the write position and extends the data; reads are checked by
 * CanRead first. Reset prepares a packet for its next use and keeps the buffer's size.
 */
#include "net/transport/NetPacket.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/Framing.h"

namespace {

void Refuse(const std::string& what) {
  Debuger::LogError(what + " failed : ou of range");
}

// Whether the range lies within a buffer of that size.
bool IsWithin(size_t size, int32_t index, int32_t length) {
  // Added in 64 bits, because the sum of two large 32-bit numbers would overflow. Length 0 at the
  // very end is within the range, so a position may stand right behind the last byte.
  return index >= 0 && length >= 0 && int64_t{index} + length <= static_cast<int64_t>(size);
}

}  // namespace

NetPacket::NetPacket() : m_buffer(kFirstSize) {}

void NetPacket::Reset() {
  // Must come before the length is cleared. Bytes behind the data are zero at all times, so
  // clearing the used part is enough, and a gap left by SetWriteIndex reads as zeros.
  std::fill_n(m_buffer.begin(), m_dataLength, uint8_t{0});
  m_planTotalSize = m_dataLength = m_writedIndex = m_readIndex = 0;
  m_complete_time = 0;
  m_completedAt = 0;
}

void NetPacket::Grow(int64_t size) {
  // Rounds up to a multiple of 64 above the size: 9000 gives 140 * 64 + 64 = 9024. The buffer
  // never shrinks.
  if (size > static_cast<int64_t>(m_buffer.size())) m_buffer.resize(size / 64 * 64 + 64);
}

// ---- Receiving ----

bool NetPacket::Recv(std::span<const uint8_t> data, int32_t index, int32_t length, int32_t& written) {
  written = 0;
  if (length <= 0 || !IsWithin(data.size(), index, length)) {
    Debuger::LogError("RecvData error : 参数异常");
    return false;
  }
  const auto take = [&](int32_t most) {
    const int32_t count = std::min(most, length - written);
    if (count <= 0) return;
    Append(data.subspan(index + written, count));
    written += count;
  };

  if (m_dataLength < kHeaderLength) {
    take(kHeaderLength - m_dataLength);
    // The header may arrive in pieces; true here means that more is to come.
    if (m_dataLength < kHeaderLength) return true;
    const auto size = ReadBigEndian<int32_t>(m_buffer.data());
    // The size counts the header too, so one that leaves no body is refused. The check stands
    // before Grow, so a damaged length can't demand more than kMostBytes.
    if (size <= kHeaderLength || size > kMostBytes) {
      Debuger::LogError("RecvData error : 解析网络包失败，包长度异常，size=" + std::to_string(size));
      return false;
    }
    m_planTotalSize = size;
    Grow(size);
  }
  // With 30 of 100 bytes present and 90 more arriving, it takes 70, and the other 20 stay with the
  // caller.
  take(m_planTotalSize - m_dataLength);
  if (IsRecvComplete()) {
    m_complete_time = Engine::Clock::UtcMilliseconds();
    m_completedAt = Engine::Clock::PreciseRealTime();
  }
  return true;
}

void NetPacket::Append(std::span<const uint8_t> received) {
  // Received bytes go behind the data, wherever the write position was.
  m_writedIndex = m_dataLength;
  WriteBytes(received);
}

// ---- Writing ----

void NetPacket::SetWriteIndex(int32_t index) {
  // Measured against the buffer, not the data, so the position may lie beyond what has been
  // written.
  if (IsWithin(m_buffer.size(), index, 0)) {
    m_writedIndex = index;
  } else {
    Debuger::LogError("set WriteIndex failed : index out of range");
  }
}

void NetPacket::WriteBytes(std::span<const uint8_t> bytes) {
  const int64_t end = m_writedIndex + static_cast<int64_t>(bytes.size());
  if (end > INT32_MAX) return Refuse("write bytes");
  // Before the copy, since growing may move the buffer.
  Grow(end);
  std::ranges::copy(bytes, m_buffer.begin() + m_writedIndex);
  m_writedIndex = static_cast<int32_t>(end);
  // Overwriting doesn't shorten the packet: 4 bytes written at position 0 of 20 leave 20, so a
  // field at the front can be filled in later.
  m_dataLength = std::max(m_dataLength, m_writedIndex);
}

void NetPacket::WriteBytes(std::span<const uint8_t> bytes, int32_t index, int32_t length) {
  if (!IsWithin(bytes.size(), index, length)) return Refuse("write bytes");
  WriteBytes(bytes.subspan(index, length));
}

void NetPacket::WriteString(std::string_view text) {
  WriteBytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

// ---- Reading ----

void NetPacket::SetReadIndex(int32_t index) {
  if (IsWithin(m_dataLength, index, 0)) {
    m_readIndex = index;
  } else {
    Debuger::LogError("set ReadIndex failed : index out of range");
  }
}

bool NetPacket::CanRead(int32_t length, const char* name) const {
  if (IsWithin(m_dataLength, m_readIndex, length)) return true;
  Refuse(std::string("read ") + name);
  return false;
}

template <class Integer>
Integer NetPacket::ReadInteger(const char* name) {
  // The 0 for a failed read looks like a 0 that was read; only the unmoved read position tells
  // them apart.
  if (!CanRead(sizeof(Integer), name)) return 0;
  const auto value = ReadBigEndian<Integer>(&m_buffer[m_readIndex]);
  m_readIndex += sizeof(Integer);
  return value;
}

uint8_t NetPacket::ReadByte() {
  return ReadInteger<uint8_t>("byte");
}

int16_t NetPacket::ReadInt16() {
  return ReadInteger<int16_t>("int16");
}

int32_t NetPacket::ReadInt32() {
  return ReadInteger<int32_t>("int32");
}

std::optional<std::string> NetPacket::ReadString(int32_t length) {
  // Length 0 gives an empty text, not nullopt; a negative length is refused.
  if (!CanRead(length, "string")) return std::nullopt;
  const auto* text = reinterpret_cast<const char*>(m_buffer.data()) + m_readIndex;
  m_readIndex += length;
  return std::string(text, length);
}

std::optional<NetPacket::Bytes> NetPacket::ReadBytes(std::optional<Bytes> buffer, int32_t index, int32_t length) {
  // `index` is a place in the caller's buffer, while the source is this packet's read position.
  // Both ranges must fit before anything is copied.
  if (!buffer || !IsWithin(buffer->size(), index, length)) {
    Refuse("read bytes");
  } else if (CanRead(length, "bytes")) {
    std::copy_n(m_buffer.begin() + m_readIndex, length, buffer->begin() + index);
    m_readIndex += length;
  }
  return buffer;
}

std::string NetPacket::Bytes2HexStr(std::span<const uint8_t> bytes, int32_t index, int32_t length) {
  constexpr char hexChars[] = "0123456789ABCDEF";
  std::string text;
  if (!IsWithin(bytes.size(), index, length)) {
    Refuse("read bytes");
    return text;
  }
  // Two digits and a space for each byte, multiplied as size_t so that a long range doesn't
  // overflow.
  text.reserve(size_t{3} * length);
  for (const uint8_t byte : bytes.subspan(index, length)) {
    // The high half comes first: 175 gives 10 and 15, hence "AF ".
    text += hexChars[byte >> 4];
    text += hexChars[byte & 15];
    text += ' ';
  }
  return text;
}
