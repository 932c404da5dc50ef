/*
 * Describes JGameStream to scripts, in three parts that fill one TypeInfo: the stream itself, the
 * writers and the readers. Where the class has several functions of one name, Pick selects each by
 * its signature, and they are registered under the same script name. Small lambdas stand in where
 * a member's own form does not suit a script. Names are texts that scripts depend on, so Lenght
 * has to keep its spelling here.
 */
#include "base/containers/JGameStream.h"
#include "engine/values/TypeInfo.h"

using Engine::Bytes;
using Engine::Pick;

namespace MavoGame {
namespace {

// The three constructors are told apart by the type of their argument. GetBuffer may yield null,
// which becomes empty Bytes, so a script cannot tell a missing buffer from an empty one. The
// lambda returns by value: what a script changes in the result does not reach the stream.
void DescribeStream(Engine::TypeInfo<JGameStream>& type) {
  type.Constructor<int32_t>()
      .Constructor<Bytes>()
      .Constructor<std::shared_ptr<Stream>>()
      .Method<&JGameStream::NewByte>("NewByte")
      .Method<&JGameStream::GetStream>("GetStream")
      .Extension<[](JGameStream& stream) { return stream.GetBuffer() ? *stream.GetBuffer() : Bytes(); }>("GetBuffer")
      .Method<&JGameStream::Close>("Close")
      .Method<&JGameStream::Seek>("Seek")
      .Method<&JGameStream::Lenght>("Lenght")
      .Method<&JGameStream::GetOffset>("GetOffset")
      .Method<&JGameStream::GetRest>("GetRest")
      .Method<&JGameStream::Reset>("Reset");
  // Read takes its argument by reference, so that what it stores there can go back to the script.
  // Write takes a copy, and has a second form that is also given a length.
  type.Extension<[](JGameStream& stream, Bytes& uDate) { return stream.Read(uDate); }>("Read")
      .Extension<[](JGameStream& stream, Bytes uDate) { stream.Write(uDate); }>("Write")
      .Extension<[](JGameStream& stream, Bytes uDate, int32_t len) { stream.Write(uDate, len); }>("Write");
}

// Writers named without Pick have a single form. A second overload in the class would make such a
// line ambiguous, and both forms would then need a Pick.
void DescribeWriters(Engine::TypeInfo<JGameStream>& type) {
  type.Method<&JGameStream::WriteByte>("WriteByte")
      .Method<&JGameStream::WriteBool>("WriteBool")
      .Method<&JGameStream::WriteUShort>("WriteUShort")
      .Method<&JGameStream::WriteInt>("WriteInt")
      .Method<&JGameStream::WriteUInt>("WriteUInt")
      .Method<&JGameStream::WriteFloat>("WriteFloat")
      .Method<&JGameStream::WriteLong>("WriteLong")
      .Method<&JGameStream::WriteULong>("WriteULong")
      .Method<&JGameStream::WriteDouble>("WriteDouble")
      .Method<&JGameStream::WriteString>("WriteString")
      .Method<&JGameStream::StringInFileSize>("StringInFileSize");
  // WriteVector2(1, 2) goes to the form with two floats, WriteVector2(v) to the one with a vector.
  type.Method<Pick<void(float, float)>(&JGameStream::WriteVector2)>("WriteVector2")
      .Method<Pick<void(Engine::Vector2)>(&JGameStream::WriteVector2)>("WriteVector2")
      .Method<Pick<void(float, float, float)>(&JGameStream::WriteVector3)>("WriteVector3")
      .Method<Pick<void(Engine::Vector3)>(&JGameStream::WriteVector3)>("WriteVector3")
      .Method<&JGameStream::WriteVector4>("WriteVector4")
      .Method<&JGameStream::WriteQuaternion>("WriteQuaternion")
      .Method<&JGameStream::WriteColor>("WriteColor")
      .Method<&JGameStream::WriteFloat4>("WriteFloat4");
}

// Without an argument a reader returns the number; with one it returns the byte count, then the number.
void DescribeReaders(Engine::TypeInfo<JGameStream>& type) {
  // ReadByte, ReadULong and ReadDouble have one form here, the others two.
  type.Method<&JGameStream::ReadByte>("ReadByte")
      .Method<Pick<bool()>(&JGameStream::ReadBool)>("ReadBool")
      .Method<Pick<int32_t(bool&)>(&JGameStream::ReadBool)>("ReadBool")
      .Method<Pick<uint16_t()>(&JGameStream::ReadUShort)>("ReadUShort")
      .Method<Pick<int32_t(uint16_t&)>(&JGameStream::ReadUShort)>("ReadUShort")
      .Method<Pick<int32_t()>(&JGameStream::ReadInt)>("ReadInt")
      .Method<Pick<int32_t(int32_t&)>(&JGameStream::ReadInt)>("ReadInt")
      .Method<Pick<uint32_t()>(&JGameStream::ReadUInt)>("ReadUInt")
      .Method<Pick<int32_t(uint32_t&)>(&JGameStream::ReadUInt)>("ReadUInt")
      .Method<Pick<float()>(&JGameStream::ReadFloat)>("ReadFloat")
      .Method<Pick<int32_t(float&)>(&JGameStream::ReadFloat)>("ReadFloat")
      .Method<Pick<int64_t()>(&JGameStream::ReadLong)>("ReadLong")
      .Method<Pick<int32_t(int64_t&)>(&JGameStream::ReadLong)>("ReadLong")
      .Method<&JGameStream::ReadULong>("ReadULong")
      .Method<&JGameStream::ReadDouble>("ReadDouble");
  // This form returns whether it succeeded, where the number readers return a byte count.
  type.Method<Pick<bool(std::string&)>(&JGameStream::ReadString)>("ReadString")
      // Reads so many bytes as a text. Call it as ReadString(nil, size): ReadString(size) is the other one.
      .Extension<[](JGameStream& stream, std::string& strOut, int32_t size) {
        // With the size alone, the number of arguments fits the form above, which would take the
        // size for its text.
        return stream.ReadString(strOut, size);
      }>("ReadString")
      .Method<Pick<int32_t(Engine::Vector2&)>(&JGameStream::ReadVector2)>("ReadVector2")
      .Method<Pick<int32_t(float&, float&)>(&JGameStream::ReadVector2)>("ReadVector2")
      .Method<Pick<int32_t(Engine::Vector3&)>(&JGameStream::ReadVector3)>("ReadVector3")
      .Method<Pick<int32_t(float&, float&, float&)>(&JGameStream::ReadVector3)>("ReadVector3")
      .Method<&JGameStream::ReadVector4>("ReadVector4")
      .Method<&JGameStream::ReadQuaternion>("ReadQuaternion")
      .Method<&JGameStream::ReadColor>("ReadColor")
      .Method<&JGameStream::ReadFloat4>("ReadFloat4");
}

}  // namespace

void JGameStream::Describe(Engine::TypeInfo<JGameStream>& type) {
  DescribeStream(type);
  DescribeWriters(type);
  DescribeReaders(type);
}

}  // namespace MavoGame
