/*
 * Checks the byte layout of JGameStream, its behaviour at the end of its array and without a
 * stream at all, and then the text functions of StringHelper. A stream works on an array of fixed
 * size with one position for reading and writing, so the tests write, seek back and read. Reads
 * into a variable return the number of bytes they got, which may be fewer than the type needs.
 */
#include "base/containers/JGameStream.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/containers/StringHelper.h"
#include "engine/values/Error.h"

using Engine::Bytes;
using MavoGame::JGameStream;
using MavoGame::StringHelper;

namespace {

// Returns just the bytes up to the stream's position, without the rest of the buffer. One call may
// write at most 64 bytes.
template <class Write>
Bytes Written(const Write& write) {
  JGameStream stream(64);
  write(stream);
  return {stream.GetBuffer()->begin(), stream.GetBuffer()->begin() + stream.GetOffset()};
}

TEST(JGameStream, WritesTheLowestByteFirst) {
  // Texts carry their length in bytes, not characters, as a four-byte number in front: "é" has the
  // length 2. The float 1 is 0x3F800000, so its two zero bytes come first.
  const struct {
    Bytes written, expected;
  } cases[] = {
      {Written([](JGameStream& s) { s.WriteInt(1); }), {1, 0, 0, 0}},
      {Written([](JGameStream& s) { s.WriteUShort(0x1234); }), {0x34, 0x12}},
      {Written([](JGameStream& s) { s.WriteLong(-2); }), {0xFE, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF}},
      {Written([](JGameStream& s) { s.WriteBool(true); }), {1}},
      {Written([](JGameStream& s) { s.WriteFloat(1); }), {0, 0, 0x80, 0x3F}},
      {Written([](JGameStream& s) { s.WriteString(""); }), {0, 0, 0, 0}},
      {Written([](JGameStream& s) { s.WriteString("é"); }), {2, 0, 0, 0, 0xC3, 0xA9}},
  };
  for (const auto& [written, expected] : cases) EXPECT_EQ(written, expected);
}

TEST(JGameStream, ReadsBackWhatItWrote) {
  JGameStream stream(200);
  stream.WriteByte(200);
  stream.WriteUInt(4000000000);
  stream.WriteULong(UINT64_MAX);
  stream.WriteDouble(0.1);
  stream.WriteVector3({1, 2, 3});
  stream.WriteQuaternion({1, 2, 3, 4});
  stream.WriteString("文字");
  stream.Seek(0);
  uint8_t byte;
  double number;
  Engine::Vector3 place;
  Engine::Quaternion turn;
  std::string text;
  EXPECT_EQ(stream.ReadByte(byte), 1);
  EXPECT_EQ(byte, 200);
  EXPECT_EQ(stream.ReadUInt(), 4000000000);
  EXPECT_EQ(stream.ReadULong(), UINT64_MAX);
  EXPECT_EQ(stream.ReadDouble(number), 8);
  EXPECT_EQ(number, 0.1);
  // The count is 4, although a vector takes 12 bytes.
  EXPECT_EQ(stream.ReadVector3(place), 4);
  EXPECT_EQ(place, Engine::Vector3(1, 2, 3));
  stream.ReadQuaternion(turn);
  EXPECT_EQ(turn.w, 4);
  EXPECT_TRUE(stream.ReadString(text));
  EXPECT_EQ(text, "文字");
}

TEST(JGameStream, AShortNumberKeepsTheUpperBytesOfTheLastOne) {
  // The second read finds just 5 and 6. They replace the two low bytes of 0x04030201, which gives
  // 0x04030605.
  JGameStream stream(Bytes{1, 2, 3, 4, 5, 6});
  int32_t value;
  EXPECT_EQ(stream.ReadInt(value), 4);
  EXPECT_EQ(stream.ReadInt(value), 2);
  EXPECT_EQ(value, 0x04030605);
  int64_t wide;
  EXPECT_EQ(stream.ReadLong(wide), 0);
  EXPECT_EQ(wide, 0);
}

TEST(JGameStream, SharesTheCallersArrayAndCannotGrow) {
  const auto bytes = std::make_shared<Bytes>(Bytes{7, 7, 7, 7, 7});
  JGameStream stream(bytes);
  stream.WriteInt(1);
  EXPECT_EQ((*bytes)[0], 1);
  // Two bytes don't fit into the one that is left, and the failed write doesn't move the position.
  EXPECT_THROW(stream.WriteUShort(1), Engine::RangeError);
  EXPECT_EQ(stream.GetRest(), 1);
  // A position at the end is pulled back to the last byte, while a negative one throws.
  stream.Seek(5);
  EXPECT_EQ(stream.GetOffset(), 4);
  EXPECT_THROW(stream.Seek(-1), Engine::RangeError);
  stream.Reset();
  EXPECT_EQ(*bytes, Bytes(5));
}

TEST(JGameStream, WrongTextLengths) {
  std::string text;
  // The lengths read here are -1 and 2147483647, and both throw. A length of 3 with one byte
  // present passes, and zeros fill up the text.
  EXPECT_THROW(JGameStream(Bytes{0xFF, 0xFF, 0xFF, 0xFF}).ReadString(text), Engine::RangeError);
  EXPECT_THROW(JGameStream(Bytes{0xFF, 0xFF, 0xFF, 0x7F, 'a'}).ReadString(text), Engine::RangeError);
  EXPECT_TRUE(JGameStream(Bytes{3, 0, 0, 0, 'a'}).ReadString(text));
  EXPECT_EQ(text, std::string("a\0\0", 3));
}

TEST(JGameStream, WithoutAStream) {
  // The pointer's type picks the constructor that takes a Stream. Writes then do nothing and reads
  // into a variable report -1, but ReadInt without an argument and Reset throw.
  JGameStream stream{std::shared_ptr<MavoGame::Stream>()};
  int32_t value;
  std::string text = "old";
  stream.WriteInt(1);
  EXPECT_EQ(stream.ReadInt(value), -1);
  EXPECT_EQ(stream.ReadLong(), -1);
  EXPECT_FALSE(stream.ReadString(text));
  EXPECT_EQ(text, "");
  EXPECT_EQ(stream.GetRest(), -1);
  EXPECT_THROW(stream.ReadInt(), Engine::NullReference);
  EXPECT_THROW(stream.Reset(), Engine::NullReference);
}

TEST(StringHelper, Texts) {
  // Paths become lower case with single backslashes. One is added at the end unless the last part
  // has an extension, as in b.txt.
  for (const auto& [from, to] :
       {std::pair("A/B", "a\\b\\"), std::pair("a/b.txt", "a\\b.txt"), std::pair("A//b\\", "a\\b\\")}) {
    std::string path = from;
    StringHelper::StandardPath(path);
    EXPECT_EQ(path, to);
  }
  std::string text = "<a b>\t\"c\"\r\n";
  // Just the third switch is off, and the space is what stays.
  StringHelper::Strip(text, true, true, false, true, true, true, true);
  EXPECT_EQ(text, "a bc");
  // Two bytes make one character, the low one first, so 0xE9, 0 is é. The UTF-8 variant below ends
  // at the first zero byte.
  EXPECT_EQ(StringHelper::GetUnicodeStringByBytes(Bytes{'a', 0, 0xE9, 0}), "aé");
  EXPECT_EQ(StringHelper::GetUTF8StringByBytes(Bytes{'a', 0, 'b'}), "a");
  EXPECT_EQ(StringHelper::GetBytesByStr(" ab\n"), (Bytes{'a', 'b'}));
  Bytes small(1);
  EXPECT_THROW(StringHelper::GetBytesByBytes(small, Bytes(2)), Engine::RangeError);
  EXPECT_EQ(StringHelper::GetMD5("abc")[0], 0x90);
}

}  // namespace
