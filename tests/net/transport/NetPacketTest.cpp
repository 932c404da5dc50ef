/*
 * Checks how NetPacket stores values, grows, refuses bad calls and puts itself together from
 * received pieces, all without a connection. Reading and writing move separate indexes over one
 * buffer. A refused call logs an error instead of throwing, so the tests collect the log through
 * TakeErrors after a call and compare its text.
 */
#include "net/transport/NetPacket.h"

#include <gtest/gtest.h>

#include "net/transport/Peer.h"
#include "support/World.h"

using Bytes = std::vector<uint8_t>;

namespace {

struct Packets : testing::Test {
  // Clears the log as it reads, so each case sees its own errors alone; the semicolons show
  // whether there was one or several.
  std::string TakeErrors() {
    std::string errors;
    for (const std::string& text : world.log.Texts(Engine::LogType::Error)) errors += text + ";";
    world.log.Clear();
    return errors;
  }
  World world;
  NetPacket packet;
};

TEST_F(Packets, HoldIntegersFromTheHighestByteOn) {
  packet.WriteUInt16(0xFFFE);
  // -2 is stored as FF FF FF FE, which reads back unsigned as 0xFFFFFFFE. In the same way FF FE
  // above becomes -2 as a signed 16-bit value.
  packet.WriteInt32(-2);
  packet.WriteByte(7);
  // The string goes in as its two UTF-8 bytes with no length before them, so the reader has to
  // know the count.
  packet.WriteString("é");
  EXPECT_EQ(packet.ToString(), "FF FE FF FF FF FE 07 C3 A9 ");
  EXPECT_EQ(packet.ReadInt16(), -2);
  EXPECT_EQ(packet.ReadUInt32(), 0xFFFFFFFE);
  EXPECT_EQ(packet.ReadByte(), 7);
  EXPECT_EQ(packet.ReadString(2), "é");
  EXPECT_EQ(packet.readIndex(), packet.DataLength());
}

TEST_F(Packets, GrowAndKeepWhatTheyHold) {
  EXPECT_EQ(packet.DataBuffer().size(), 8192u);
  packet.WriteByte(1);
  packet.WriteBytes(Bytes(8192, 5));
  // 8,193 bytes are needed, and the buffer grows by 64 to 8,256 rather than doubling.
  EXPECT_EQ(packet.DataBuffer().size(), 8256u);
  EXPECT_EQ(packet.DataLength(), 8193);
  EXPECT_EQ(packet.ReadByte(), 1);
  // Stepping back to overwrite a byte doesn't shorten the packet: the length stays at the furthest
  // byte written.
  packet.SetWriteIndex(0);
  packet.WriteByte(2);
  EXPECT_EQ(packet.DataLength(), 8193);

  packet.Reset();
  EXPECT_EQ(packet.DataLength(), 0);
  // Reset keeps the grown buffer but fills it with zeros.
  EXPECT_EQ(packet.DataBuffer(), Bytes(8256));
}

TEST_F(Packets, RefuseWhatLiesOutside) {
  packet.WriteInt16(1);
  packet.SetReadIndex(1);
  const Bytes five(5, 9);
  // With two bytes written and the read index at 1, a single byte is left, so reads of two or more
  // must fail. The offset INT32_MAX is there because adding the count to it would overflow 32
  // bits.
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { EXPECT_EQ(packet.ReadInt16(), 0); }, "read int16 failed : ou of range;"},
      {[&] { EXPECT_EQ(packet.ReadUInt32(), 0u); }, "read int32 failed : ou of range;"},
      {[&] { EXPECT_EQ(packet.ReadString(2), std::nullopt); }, "read string failed : ou of range;"},
      {[&] { EXPECT_EQ(packet.ReadString(-1), std::nullopt); }, "read string failed : ou of range;"},
      {[&] { EXPECT_EQ(packet.ReadBytes(five, 4, 2), five); }, "read bytes failed : ou of range;"},
      {[&] { EXPECT_EQ(packet.ReadBytes(five, -1, 1), five); }, "read bytes failed : ou of range;"},
      {[&] { EXPECT_EQ(packet.ReadBytes(five, INT32_MAX, 1), five); }, "read bytes failed : ou of range;"},
      {[&] { EXPECT_EQ(packet.ReadBytes(std::nullopt, 0, 1), std::nullopt); }, "read bytes failed : ou of range;"},
      {[&] { packet.WriteBytes(five, 4, 2); }, "write bytes failed : ou of range;"},
      {[&] { packet.WriteBytes(five, 2, -1); }, "write bytes failed : ou of range;"},
      {[&] { packet.SetReadIndex(3); }, "set ReadIndex failed : index out of range;"},
      {[&] { packet.SetWriteIndex(8193); }, "set WriteIndex failed : index out of range;"},
  };
  for (const auto& [action, error] : cases) {
    action();
    EXPECT_EQ(TakeErrors(), error);
    // A refusal moves neither index, which also lets all cases share one packet.
    EXPECT_EQ(packet.readIndex(), 1);
    EXPECT_EQ(packet.writeIndex(), 2);
  }
  // The last byte can still be read; it is the low byte of the 1 and lands at offset 4.
  EXPECT_EQ(packet.ReadBytes(five, 4, 1), (Bytes{9, 9, 9, 9, 1}));
}

TEST_F(Packets, TakeWhatBelongsToThemWhereverItIsTorn) {
  Bytes received = MakePacket(40, 7);
  received.push_back(99);  // of the next one
  // Tries every place to tear the packet; cuts 1 to 3 split the four-byte length itself.
  for (int32_t cut = 1; cut < 40; ++cut) {
    packet.Reset();
    int32_t written;
    EXPECT_TRUE(packet.Recv(received, 0, cut, written));
    EXPECT_EQ(written, cut);
    EXPECT_FALSE(packet.IsRecvComplete());
    // This piece holds one byte too many. With cut 10, 31 bytes are offered and 30 taken, which
    // tells the caller where the next packet starts.
    EXPECT_TRUE(packet.Recv(received, cut, 41 - cut, written));
    EXPECT_EQ(written, 40 - cut);
    EXPECT_TRUE(packet.IsRecvComplete());
    EXPECT_EQ(packet.Data().back(), 7);
  }
}

TEST_F(Packets, RefuseLengthsThatNoPacketHas) {
  // Both limits belong to the accepted range: 18 and 1,048,576 pass, while one less or one more
  // fails.
  const std::pair<int32_t, bool> cases[] = {{17, false}, {18, true}, {1048576, true}, {1048577, false}, {-1, false}};
  for (const auto& [size, isGood] : cases) {
    packet.Reset();
    Bytes header(17);
    // The packet itself encodes the length, whose four bytes are copied out before it is reset to
    // receive them.
    packet.WriteInt32(size);
    std::copy_n(packet.Data().begin(), 4, header.begin());
    packet.Reset();
    int32_t written;
    EXPECT_EQ(packet.Recv(header, 0, 17, written), isGood) << size;
    EXPECT_EQ(TakeErrors(),
              isGood ? "" : "RecvData error : 解析网络包失败，包长度异常，size=" + std::to_string(size) + ";");
  }
  int32_t written;
  EXPECT_FALSE(packet.Recv({}, 0, 1, written));
  EXPECT_EQ(TakeErrors(), "RecvData error : 参数异常;");
}

}  // namespace
