#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "net/protocol/BigEndian.h"

// The bytes of one packet on their way between the game and its server, with a read and a write position. Integers are
// big-endian. What lies outside is neither read nor written: an error is logged, the answer is 0 or nothing, and the
// positions stay.
class NetPacket {
 public:
  using Bytes = std::vector<uint8_t>;
  static constexpr int32_t kFirstSize = 8192;
  static constexpr int32_t kMostBytes = 1 << 20;  // of a received packet

  NetPacket();
  // Empties the packet for its next use.
  void Reset();

  // Takes as much of what was received as belongs to this packet. False when the data is not a valid packet.
  bool Recv(std::span<const uint8_t> data, int32_t index, int32_t length, int32_t& written);
  // All of the packet has arrived.
  bool IsRecvComplete() const { return m_planTotalSize > 0 && m_dataLength >= m_planTotalSize; }

  int32_t DataLength() const { return m_dataLength; }
  const Bytes& DataBuffer() const { return m_buffer; }  // the data is its first DataLength bytes
  std::span<const uint8_t> Data() const { return std::span(m_buffer).first(m_dataLength); }
  int64_t CompleteTime() const { return m_complete_time; }  // Unix milliseconds
  double CompletedAt() const { return m_completedAt; }      // the same moment in real time

  int32_t writeIndex() const { return m_writedIndex; }
  void SetWriteIndex(int32_t index);
  int32_t readIndex() const { return m_readIndex; }
  void SetReadIndex(int32_t index);

  // Writes at `writeIndex`, as all methods here that begin with "Write", and moves that on.
  void WriteByte(uint8_t value) { WriteInteger(value); }
  // Two bytes.
  void WriteInt16(int16_t value) { WriteInteger(value); }
  // Two bytes; from 0 to 65535.
  void WriteUInt16(uint16_t value) { WriteInteger(value); }
  // Four bytes.
  void WriteInt32(int32_t value) { WriteInteger(value); }
  // Four bytes; not below 0.
  void WriteUInt32(uint32_t value) { WriteInteger(value); }
  // The text in UTF-8, without its length.
  void WriteString(std::string_view text);
  // All bytes as they are.
  void WriteBytes(std::span<const uint8_t> bytes);
  // `length` of the bytes from `index` on, which counts from 0.
  void WriteBytes(std::span<const uint8_t> bytes, int32_t index, int32_t length);

  // Reads at `readIndex`, as all methods here that begin with "Read", and moves that on.
  uint8_t ReadByte();
  // Two bytes.
  int16_t ReadInt16();
  // Two bytes; from 0 to 65535.
  uint16_t ReadUInt16() { return static_cast<uint16_t>(ReadInt16()); }
  // Four bytes.
  int32_t ReadInt32();
  // Four bytes; not below 0.
  uint32_t ReadUInt32() { return static_cast<uint32_t>(ReadInt32()); }
  // A text of so many bytes of UTF-8; nil when there are fewer.
  std::optional<std::string> ReadString(int32_t length);
  // Gives the buffer back, with the bytes from `index` on replaced by those read; unchanged when there are fewer.
  std::optional<Bytes> ReadBytes(std::optional<Bytes> buffer, int32_t index, int32_t length);

  // "0A FF " for the bytes 10 and 255.
  static std::string Bytes2HexStr(std::span<const uint8_t> bytes, int32_t index, int32_t length);
  // All its bytes as two digits each, for logs: "0A FF ".
  std::string ToString() const { return Bytes2HexStr(m_buffer, 0, m_dataLength); }

  static void Describe(Engine::TypeInfo<NetPacket>& type);

 private:
  template <class Integer>
  void WriteInteger(Integer value) {
    uint8_t bytes[sizeof value];
    WriteBigEndian(bytes, value);
    WriteBytes(bytes);
  }
  template <class Integer>
  Integer ReadInteger(const char* name);
  bool CanRead(int32_t length, const char* name) const;
  void Append(std::span<const uint8_t> received);
  void Grow(int64_t size);

  Bytes m_buffer;
  int32_t m_planTotalSize = 0;  // 0 until the length field has arrived
  int32_t m_dataLength = 0;
  int32_t m_writedIndex = 0;
  int32_t m_readIndex = 0;
  int64_t m_complete_time = 0;
  double m_completedAt = 0;
};
