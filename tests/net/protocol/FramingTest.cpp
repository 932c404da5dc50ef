/*
 * Pins down the packet format in both directions: requests go through WriteMessage, FramePacket
 * and EncipherPacket, answers through PackageProtocol::decode. Answer packets are put together by
 * hand, from a body to a part to a packet, and CodesIn reduces what decode gives to a list of
 * numbers that tests can compare. The last tests cover how messages treat unknown fields and
 * default values.
 */
#include "net/protocol/Framing.h"

#include <gmock/gmock.h>
#include <algorithm>

#include "core/cipher/Deflate.h"
#include "core/cipher/Digests.h"
#include "core/cipher/Secrets.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/Messages.h"
#include "net/protocol/PackageProtocol.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

namespace {

using client_netio_protocol::ClientRequest;
using client_netio_protocol::ClientResponse;
using testing::ElementsAre;
using Bytes = std::vector<uint8_t>;

// Writes the upper half of each byte first, so 0x4c becomes "4c".
std::string Hex(std::span<const uint8_t> bytes) {
  std::string digits;
  for (const uint8_t byte : bytes) {
    for (const int half : {byte >> 4, byte & 15}) digits += "0123456789abcdef"[half];
  }
  return digits;
}

struct Protocol : testing::Test {
  // The keys of a server of which exact packets are known.
  Protocol() {
    world.Write("secrets.json",
                R"({"ciphers":{"staticFiles":"0123456789abcdefghijklmnopqrstuv","packetChecksum":"305419896"}})");
    Secrets::Load(world.folder.Path());
  }
  // The loaded secrets outlive the fixture, so the repository's own are loaded again; otherwise
  // later tests would run with the keys from above.
  ~Protocol() override { Secrets::Load(InRepository("content")); }

  GameWorld world;
};

// ---- Requests ----

TEST_F(Protocol, PacketIsKnownByteForByte) {
  ClientRequest ping;
  ping.set_common_header("{}");
  ping.set_extra_info("{}");
  client_netio_protocol::RequestData& data = *ping.add_request_list();
  data.set_service_type(client_netio_protocol::CLIENT__HEARTBEAT_REQ);
  data.set_cmd("ping_network");
  const std::string message = WriteMessage(ping);
  ASSERT_EQ(message.size(), 33u);

  const Bytes packet = FramePacket(std::span(reinterpret_cast<const uint8_t*>(message.data()), 33), 0x01020304);
  // 27 bytes of header, 16 of digest and 33 of message make 76, which is 0x4c in the first four
  // bytes. The sequence number follows at offset 9.
  EXPECT_EQ(packet.size(), 76u);
  EXPECT_EQ(Hex(std::span(packet).first(27)), "0000004c534f534f00010203045544242600000000364d61766f01");
  // The digest over the whole packet also covers the 49 bytes behind the header, which aren't
  // spelled out here.
  EXPECT_EQ(GetMd5(packet), "e96e67dae61849cbb1a1e0211e9908fc");
}

TEST_F(Protocol, EmptyMessageHasItsDigest) {
  Bytes packet = FramePacket({}, 7);
  ASSERT_EQ(packet.size(), 43u);
  // The length at offset 18 counts what comes after it: 43 bytes less 22 are 21. For the packet of
  // 76 bytes above it is 54, or 0x36.
  EXPECT_EQ(ReadBigEndian<int32_t>(&packet[18]), 21);
  // FramePacket has already enciphered the packet, and applying the cipher a second time undoes
  // it. What appears is the MD5 of empty input.
  EncipherPacket(packet);
  EXPECT_EQ(Hex(std::span(packet).subspan(27)), "d41d8cd98f00b204e9800998ecf8427e");
}

// ---- Answers ----

struct AnswerPackets : Protocol {
  static std::string Answer(int32_t code, const std::string& table = "") {
    ClientResponse response;
    response.set_ret_code(code);
    if (!table.empty()) response.add_table_dom_data()->set_dom_data(table);
    return WriteMessage(response);
  }
  // The answer behind its flags and length.
  static Bytes Part(const std::string& body, uint8_t flags = 0) {
    // One byte of flags, four of big-endian length, then the body: a body of 3 bytes gives a part
    // of 8. The length leaves out the five bytes before the body.
    Bytes part(5 + body.size());
    part[0] = flags;
    WriteBigEndian(&part[1], static_cast<int32_t>(body.size()));
    std::ranges::copy(body, part.begin() + 5);
    return part;
  }
  // Flag 1 marks a zlib body, and the length in front is that of the packed bytes.
  static Bytes Packed(const std::string& body) {
    const Bytes packed = Core::Pack({reinterpret_cast<const uint8_t*>(body.data()), body.size()}, Core::Packing::Zlib);
    return Part({packed.begin(), packed.end()}, 1);
  }
  static std::string EmptyTables(int32_t count) {
    std::string answer;
    // The 2 takes in the literal's terminating zero: 0x4a is the tag of field 9 with a length to
    // follow, and the zero is that length. Each table thus costs two bytes.
    for (; count > 0; --count) answer.append("\x4a", 2);
    return answer;
  }
  static Bytes Packet(std::initializer_list<Bytes> parts) {
    // Only the length is filled in, and it includes the header itself: one empty part gives 17 + 5
    // = 22.
    Bytes packet(17);
    for (const Bytes& part : parts) packet.insert(packet.end(), part.begin(), part.end());
    WriteBigEndian(packet.data(), static_cast<int32_t>(packet.size()));
    return packet;
  }
  static std::vector<int32_t> CodesIn(const Bytes& packet) {
    // Returns -1 for no package at all and -2 for a package without usable answers, so tests avoid
    // these two as return codes. Note the sense of m_is_invalid_pkg: it is true when the answers
    // can be used.
    const auto package = PackageProtocol::decode(packet);
    if (!package) return {-1};
    if (!package->m_is_invalid_pkg) return {-2};
    std::vector<int32_t> codes;
    for (const auto& response : package->m_response_list) codes.push_back(response->ret_code());
    return codes;
  }
};

TEST_F(AnswerPackets, AreReadInOrder) {
  EXPECT_THAT(CodesIn(Packet({})), ElementsAre());
  // Flags of 6 leave the lowest bit clear, so that body is read as it is.
  EXPECT_THAT(CodesIn(Packet({Part(Answer(5)), Packed(Answer(-6)), Part(Answer(7), 6)})), ElementsAre(5, -6, 7));
  // An empty body is an answer with default values, even when it is flagged as packed and holds no
  // zlib stream.
  EXPECT_THAT(CodesIn(Packet({Part(""), Part("", 1)})), ElementsAre(0, 0));

  // What follows the packet in a longer buffer is not its own.
  Bytes longer = Packet({Part(Answer(5))});
  longer.push_back(9);
  EXPECT_THAT(CodesIn(longer), ElementsAre(5));
}

TEST_F(AnswerPackets, AreReadWholeHoweverLong) {
  // A run of one letter packs to a small fraction of its size, so the packed length says little
  // about the room the text needs.
  const std::string table(600'000, 'x');
  const auto package = PackageProtocol::decode(Packet({Packed(Answer(0, table))}));
  EXPECT_EQ(package->m_response_list.at(0)->table_dom_data(0).dom_data(), table);
}

TEST_F(AnswerPackets, OfOneDamagedPacketAllAreDropped) {
  const Bytes good = Part(Answer(5));
  // Five bytes of flags and length, then a single byte of body: a length of 2 is already one too
  // many.
  const auto withLength = [](int32_t length) {
    Bytes part(6);
    WriteBigEndian(&part[1], length);
    return part;
  };
  // Except for the packed ones, each case sets a good answer beside the damage to show that it is
  // dropped too. INT32_MAX would overflow if it were added to a position; Bytes(4) is shorter than
  // flags and length; "\x08" is a tag without its value. The unpacked limit is 64 MiB for the
  // whole packet, so twice 40 MiB is refused.
  const std::pair<Bytes, std::string> cases[] = {
      {Packet({good, withLength(2)}), "response pacakge lenght error, datalen:2, total len:"},
      {Packet({good, withLength(-1)}), "response pacakge lenght error, datalen:-1, total len:"},
      {Packet({good, withLength(INT32_MAX)}), "response pacakge lenght error, datalen:2147483647, total len:"},
      {Packet({good, Bytes(4)}), "response pacakge lenght error, datalen:0, total len:"},
      {Packet({Part("\x08"), good}), "[decode package error]: deserialize failed,"},
      {Packet({Packed(std::string((64 << 20) + 1, ' '))}), "[uncompress package error], ret code:-1"},
      // Two answers that are small enough each; tables without a byte, which take forty times as much in memory.
      {Packet({Packed(Answer(0, std::string(40 << 20, ' '))), Packed(Answer(0, std::string(40 << 20, ' ')))}),
       "[uncompress package error], ret code:-1"},
      {Packet({Packed(EmptyTables(150'000)), Packed(EmptyTables(150'000))}), "[decode package error]: deserialize"},
  };
  for (const auto& [packet, line] : cases) {
    world.log.Clear();
    EXPECT_THAT(CodesIn(packet), ElementsAre(-2)) << line;
    EXPECT_THAT(world.log.Texts(), ElementsAre(testing::StartsWith(line)));
  }
}

TEST_F(AnswerPackets, DamagedPacketsGiveNothing) {
  Bytes cut = Packet({Part(Answer(5))});
  cut.pop_back();
  // Three packets without a usable frame or stream: one byte shorter than its header says, shorter
  // than a header, and flagged as packed without being zlib. Here decode returns no package,
  // unlike in the cases above.
  for (const Bytes& packet : {cut, Bytes(3), Packet({Part("no zlib", 1)})}) {
    world.log.Clear();
    EXPECT_THAT(CodesIn(packet), ElementsAre(-1));
    EXPECT_THAT(world.log.Texts(), ElementsAre(testing::StartsWith("[Socket]decode data error:")));
  }
}

// ---- Messages ----

TEST_F(Protocol, MessagesKeepWhatTheyDontKnow) {
  ClientResponse response;
  response.set_sid(-1);
  const std::string unknown = "\xf8\x3f\x05";  // the number 5 in field 1023
  const std::string sent = WriteMessage(response) + unknown;
  ClientResponse received;
  ASSERT_TRUE(received.ParseFromString(sent));
  EXPECT_EQ(received.sid(), -1);
  // Writing the message again must give the same bytes, so a field this build has no name for
  // passes through unharmed.
  EXPECT_EQ(received.SerializeAsString(), sent);
}

TEST_F(Protocol, OlderMessagesLeaveOutDefaults) {
  client_netio_cobra_protocol::ClientRequest request;
  const std::string empty = WriteMessage(request);
  request.set_did("");
  request.set_cid(0);
  EXPECT_EQ(WriteMessage(request), empty);
  request.set_cid(1);
  // Setting a field to its default adds nothing; the value 1 adds a byte of tag and a byte of
  // number.
  EXPECT_EQ(WriteMessage(request).size(), empty.size() + 2);
}

}  // namespace
