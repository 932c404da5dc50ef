#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/containers/Stream.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

// Numbers, vectors and strings as little-endian bytes without delimiters: the format of battle
// messages, start records and map data.
//
// Reading past the end is not an error, but for a text of an impossible length. The reader tells how many bytes there
// were. A short value keeps the upper bytes of the one of its kind read before; one of eight bytes has zeros there. A
// caller that must notice checks GetRest() first. Without a stream, writers do nothing and counting readers answer -1.
//
// Where a reader has two forms, scripts get the value alone from ReadInt(), and the count before it from ReadInt(nil).
class JGameStream {
 public:
  explicit JGameStream(std::shared_ptr<Stream> stream) : m_stream(std::move(stream)) {}
  explicit JGameStream(int32_t bufferSize);
  explicit JGameStream(Engine::Bytes udata);                   // its own copy
  explicit JGameStream(std::shared_ptr<Engine::Bytes> udata);  // the caller's array

  // So many bytes, all 0.
  static Engine::Bytes NewByte(int32_t len);
  // The stream in which it reads and writes.
  const std::shared_ptr<Stream>& GetStream() const { return m_stream; }
  // All its bytes. Nil when it was made from a stream.
  const std::shared_ptr<Engine::Bytes>& GetBuffer() const { return m_byte; }
  // Closes the file that a stream reads. One over bytes in memory can be used on.
  void Close();
  void Seek(int32_t iOff);  // an offset past the last byte changes nothing
  // How many bytes there are.
  int64_t Lenght() const;
  // Where the next byte is read or written, from 0.
  int32_t GetOffset() const;
  int32_t GetRest() const;  // -1 without a stream
  void Reset();             // rewinds and zeroes the array

  // Fills the bytes. Returns how many there were.
  int32_t Read(std::span<uint8_t> uDate);
  // Writes the bytes at the present place.
  void Write(std::span<const uint8_t> uDate);
  // Writes the first `len` bytes. Throws RangeError when there are fewer.
  void Write(std::span<const uint8_t> uDate, int32_t len);

  // Writes at the present place and moves on, as all methods here that begin with "Write".
  void WriteByte(uint8_t value) { WriteNumber(value); }
  // One byte: 1 or 0.
  void WriteBool(bool value) { WriteByte(value); }
  // Two bytes; from 0 to 65535.
  void WriteUShort(uint16_t value) { WriteNumber(value); }
  // Four bytes.
  void WriteInt(int32_t value) { WriteNumber(value); }
  // Four bytes; not below 0.
  void WriteUInt(uint32_t value) { WriteNumber(value); }
  // Four bytes.
  void WriteFloat(float value) { WriteNumber(value); }
  // Eight bytes.
  void WriteLong(int64_t value) { WriteNumber(value); }
  // Eight bytes. A script's number below 0 stands for one from 2^63 up.
  void WriteULong(uint64_t value) { WriteNumber(value); }
  // Eight bytes.
  void WriteDouble(double value) { WriteNumber(value); }

  // Reads at the present place and moves on, as all methods here that begin with "Read". Returns how many bytes there
  // were, and the value.
  int32_t ReadByte(uint8_t& value) { return ReadNumber(value, m_byteBit); }
  // One byte; all but 0 is true.
  int32_t ReadBool(bool& value);
  // Two bytes.
  int32_t ReadUShort(uint16_t& value) { return ReadNumber(value, m_shortBit); }
  // Four bytes.
  int32_t ReadInt(int32_t& value) { return ReadNumber(value, m_intBit); }
  // Four bytes.
  int32_t ReadUInt(uint32_t& value) { return ReadNumber(value, m_intBit); }
  // Four bytes.
  int32_t ReadFloat(float& value) { return ReadNumber(value, m_floatBit); }
  // Eight bytes.
  int32_t ReadLong(int64_t& value) { return ReadWide(value); }
  // Eight bytes.
  int32_t ReadDouble(double& value) { return ReadWide(value); }

  bool ReadBool() { return Result(&JGameStream::ReadBool, false); }
  uint16_t ReadUShort() { return Result(&JGameStream::ReadUShort, uint16_t{0}); }
  int32_t ReadInt();  // the one that throws NullReference without a stream
  uint32_t ReadUInt() { return Result(&JGameStream::ReadUInt, uint32_t{0}); }
  float ReadFloat() { return Result(&JGameStream::ReadFloat, 0.0f); }
  int64_t ReadLong() { return Result(&JGameStream::ReadLong, int64_t{-1}); }  // -1 without a stream
  // Eight bytes.
  uint64_t ReadULong() { return Result(&JGameStream::ReadWide<uint64_t>, uint64_t{0}); }

  // Four bytes for each of the numbers.
  void WriteVector2(float x, float y);
  void WriteVector2(Engine::Vector2 value) { WriteVector2(value.x, value.y); }
  // Four bytes for each of the numbers.
  void WriteVector3(float x, float y, float z);
  void WriteVector3(Engine::Vector3 value) { WriteVector3(value.x, value.y, value.z); }
  // Four bytes for each of the numbers.
  void WriteFloat4(float x, float y, float z, float w);
  // Four bytes for each of the numbers.
  void WriteVector4(const Engine::Vector4& value) { WriteFloat4(value.x, value.y, value.z, value.w); }
  // Four bytes for each of the numbers: x, y, z, w.
  void WriteQuaternion(const Engine::Quaternion& value) { WriteFloat4(value.x, value.y, value.z, value.w); }
  // Four bytes for each of the numbers: red, green, blue, alpha.
  void WriteColor(const Engine::Colour& value) { WriteFloat4(value.r, value.g, value.b, value.a); }

  // Reads two numbers. Returns how many bytes the last one took. Scripts get a vector from ReadVector2(), and the
  // numbers from ReadVector2(nil, nil).
  int32_t ReadVector2(float& x, float& y);
  int32_t ReadVector2(Engine::Vector2& value) { return ReadVector2(value.x, value.y); }
  // Reads three numbers. Returns how many bytes the last one took. Scripts get a vector from ReadVector3(), and the
  // numbers from ReadVector3(nil, nil, nil).
  int32_t ReadVector3(float& x, float& y, float& z);
  int32_t ReadVector3(Engine::Vector3& value) { return ReadVector3(value.x, value.y, value.z); }
  // Reads four numbers. Returns how many bytes the last one took.
  int32_t ReadFloat4(float& x, float& y, float& z, float& w);
  // Reads what WriteVector4 has written.
  void ReadVector4(Engine::Vector4& value) { ReadFloat4(value.x, value.y, value.z, value.w); }
  // Reads what WriteQuaternion has written.
  void ReadQuaternion(Engine::Quaternion& value) { ReadFloat4(value.x, value.y, value.z, value.w); }
  // Reads what WriteColor has written.
  void ReadColor(Engine::Colour& value) { ReadFloat4(value.r, value.g, value.b, value.a); }

  // Writes the length and the text in UTF-8.
  bool WriteString(std::string_view strOut);
  // Reads a text that WriteString has written.
  bool ReadString(std::string& strOut);
  bool ReadString(std::string& strOut, int32_t size);
  // How many bytes WriteString takes for the text.
  static int32_t StringInFileSize(std::string_view strOut);

  static void Describe(Engine::TypeInfo<JGameStream>& type);

 private:
  // How far a text may reach past the end, where it is filled with NUL: a wrong length must not cost gigabytes.
  static constexpr int64_t kMostPadding = 1 << 20;

  static_assert(std::endian::native == std::endian::little);
  template <class T>
  void WriteNumber(T value) {
    if (m_stream) m_stream->Write(std::bit_cast<std::array<uint8_t, sizeof(T)>>(value));
  }
  template <class T, size_t Size>
  int32_t ReadNumber(T& value, std::array<uint8_t, Size>& bytes) {
    if (!m_stream) return -1;
    const int32_t count = m_stream->Read(bytes);
    value = std::bit_cast<T>(bytes);
    return count;
  }
  // Wide numbers start from zeros, not from the bytes of the previous read.
  template <class T>
  int32_t ReadWide(T& value) {
    std::array<uint8_t, sizeof(T)> bytes{};
    return ReadNumber(value, bytes);
  }

  template <class T>
  T Result(int32_t (JGameStream::*read)(T&), std::type_identity_t<T> withoutStream) {
    (this->*read)(withoutStream);
    return withoutStream;
  }

  std::array<uint8_t, 1> m_byteBit{}, m_boolBit{};
  std::array<uint8_t, 2> m_shortBit{};
  std::array<uint8_t, 4> m_intBit{}, m_floatBit{};
  std::shared_ptr<Stream> m_stream;
  std::shared_ptr<Engine::Bytes> m_byte;
};

}  // namespace MavoGame
