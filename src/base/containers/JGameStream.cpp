/*
 * Turns numbers, vectors and texts into bytes at the present place of a stream, and back. The
 * constructors that start from bytes hand one shared array to both a MemoryStream and m_byte; a
 * stream given from outside leaves m_byte null. Nothing in the data marks where a value starts or
 * what kind it is, so a reader must make its calls in the order of the writer's.
 */
#include "base/containers/JGameStream.h"

#include <algorithm>

#include "engine/values/Characters.h"
#include "engine/values/Error.h"

namespace MavoGame {

JGameStream::JGameStream(int32_t bufferSize) : JGameStream(NewByte(bufferSize)) {}

JGameStream::JGameStream(Engine::Bytes udata) : JGameStream(std::make_shared<Engine::Bytes>(std::move(udata))) {}

// udata is copied into m_stream before it is moved into m_byte, because members are set in the
// order in which the class declares them. With the two fields swapped there, the stream would get
// a null pointer.
JGameStream::JGameStream(std::shared_ptr<Engine::Bytes> udata)
    : m_stream(std::make_shared<MemoryStream>(udata)), m_byte(std::move(udata)) {}

Engine::Bytes JGameStream::NewByte(int32_t len) {
  if (len < 0) throw Engine::RangeError();
  return Engine::Bytes(len);
}

void JGameStream::Close() {
  if (m_stream) m_stream->Close();
}

void JGameStream::Seek(int32_t iOff) {
  if (!m_stream) throw Engine::NullReference();
  // With 8 bytes, 7 is the last offset taken; 8 is ignored, so this can't move to the very end.
  if (iOff < m_stream->Length()) m_stream->SetPosition(iOff);
}

int64_t JGameStream::Lenght() const {
  if (m_stream) return m_stream->Length();
  return m_byte ? static_cast<int64_t>(m_byte->size()) : 0;
}

int32_t JGameStream::GetOffset() const {
  return m_stream ? static_cast<int32_t>(m_stream->Position()) : 0;
}

int32_t JGameStream::GetRest() const {
  return m_stream ? static_cast<int32_t>(m_stream->Length() - m_stream->Position()) : -1;
}

void JGameStream::Reset() {
  if (!m_stream) throw Engine::NullReference();
  m_stream->SetPosition(0);
  if (m_byte) std::fill(m_byte->begin(), m_byte->end(), 0);
}

int32_t JGameStream::Read(std::span<uint8_t> uDate) {
  return m_stream ? m_stream->Read(uDate) : -1;
}

void JGameStream::Write(std::span<const uint8_t> uDate) {
  if (m_stream) m_stream->Write(uDate);
}

void JGameStream::Write(std::span<const uint8_t> uDate, int32_t len) {
  if (len < 0 || static_cast<size_t>(len) > uDate.size()) throw Engine::RangeError();
  Write(uDate.first(len));
}

int32_t JGameStream::ReadBool(bool& value) {
  if (!m_stream) return -1;
  const int32_t count = m_stream->Read(m_boolBit);
  value = m_boolBit[0] != 0;
  return count;
}

int32_t JGameStream::ReadInt() {
  int32_t value = 0;
  // Without a stream the count is -1. A short read passes and returns what bytes there were.
  if (ReadInt(value) < 0) throw Engine::NullReference();
  return value;
}

void JGameStream::WriteVector2(float x, float y) {
  WriteFloat(x);
  WriteFloat(y);
}

void JGameStream::WriteVector3(float x, float y, float z) {
  WriteVector2(x, y);
  WriteFloat(z);
}

void JGameStream::WriteFloat4(float x, float y, float z, float w) {
  WriteVector3(x, y, z);
  WriteFloat(w);
}

int32_t JGameStream::ReadVector2(float& x, float& y) {
  // The count for x is dropped: with 4 bytes left, x is whole and the result is 0.
  ReadFloat(x);
  return ReadFloat(y);
}

int32_t JGameStream::ReadVector3(float& x, float& y, float& z) {
  ReadVector2(x, y);
  return ReadFloat(z);
}

int32_t JGameStream::ReadFloat4(float& x, float& y, float& z, float& w) {
  ReadVector3(x, y, z);
  return ReadFloat(w);
}

bool JGameStream::WriteString(std::string_view strOut) {
  if (!m_stream) return false;
  WriteInt(static_cast<int32_t>(strOut.size()));
  Write({reinterpret_cast<const uint8_t*>(strOut.data()), strOut.size()});
  return true;
}

bool JGameStream::ReadString(std::string& strOut) {
  if (m_stream) return ReadString(strOut, ReadInt());
  strOut.clear();
  return false;
}

bool JGameStream::ReadString(std::string& strOut, int32_t size) {
  strOut.clear();
  if (!m_stream) return false;
  // In 64 bits the difference can't overflow. With 10 bytes left, a size of 1048586 still passes
  // and 1048587 throws, before memory is taken for it.
  if (size < 0 || size - int64_t{GetRest()} > kMostPadding)
    throw Engine::RangeError("the length of a string is out of range");
  std::string bytes(size, '\0');
  m_stream->Read({reinterpret_cast<uint8_t*>(bytes.data()), bytes.size()});
  strOut = Engine::RepairText(bytes);
  return true;
}

int32_t JGameStream::StringInFileSize(std::string_view strOut) {
  // For "abc" this is 4 + 3 = 7.
  return static_cast<int32_t>(sizeof(int32_t) + strOut.size());
}

}  // namespace MavoGame
