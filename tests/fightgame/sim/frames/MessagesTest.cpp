/*
 * Checks the byte form of the messages between client and server, and that damaged input costs no
 * more than the message or command it is in. Written turns messages into bytes for one route, and
 * Parsed turns bytes back into messages. A plain message is a two-byte length that does not count
 * itself, a root of 19, a two-byte message id and the fields, with the low byte first. The later
 * tests cover full batches, enciphered messages, replay records and the answer to a joined room.
 */
#include <gmock/gmock.h>

#include "engine/values/Text.h"
#include "fightgame/sim/RecordingPorts.h"
#include "fightgame/sim/frames/SocketStreams.h"
#include "support/LogCapture.h"

namespace MavoGame {
namespace {

// Takes two digits per byte once the spaces are gone. With an odd number of digits the last one
// would become a byte of its own.
Engine::Bytes BytesOfHex(std::string_view hex) {
  const std::string digits = Engine::Replace(hex, " ", "");
  Engine::Bytes bytes;
  for (size_t at = 0; at < digits.size(); at += 2) bytes.push_back(std::stoi(digits.substr(at, 2), nullptr, 16));
  return bytes;
}

// Takes the list by value because MakeBuffer removes what it has written. The bytes are copied out
// before the stream goes, as a span owns nothing.
Engine::Bytes Written(NetMessages messages, Route route) {
  SocketOutputStream stream(route);
  const std::span<const uint8_t> bytes = stream.MakeBuffer(messages);
  return {bytes.begin(), bytes.end()};
}

// Feeds one byte at a time and asks for messages after each, so a message that is still incomplete
// has to wait without being lost or reported.
NetMessages Parsed(const Engine::Bytes& bytes, Route route = Route::ToClient, bool isEnciphered = false) {
  SocketInputStream stream(route, isEnciphered);
  NetMessages messages;
  for (const uint8_t& byte : bytes) {
    stream.Fill({&byte, 1});
    stream.GenMsg(messages);
  }
  return messages;
}

// Length 8, root 19, id 16 and room 5. The length covers 2 + 2 + 4 bytes.
constexpr std::string_view kRoomFive = "0800 1300 1000 05000000";

TEST(FrameMessages, AMoveHasItsBytes) {
  const auto move = FspPlayerMove::CreateMessage();
  move->m_thingType = THINGCLASS_ACTOR;
  move->m_thingId = 7;
  move->m_dir = {0.5, -1.0};
  // Length 0x11 is 17: root 2, id 2, thing type 1, thing id 4 and two floats of 4, here 0.5 and
  // -1. The game result written along with the move leaves no bytes.
  const Engine::Bytes bytes = BytesOfHex("1100 1300 0100 01 07000000 0000003f 000080bf");
  EXPECT_EQ(Written({move, FspGameResult::CreateMessage()}, Route::ToServer), bytes);
  EXPECT_EQ(static_cast<FspPlayerMove&>(*Parsed(bytes, Route::ToServer).at(0)).m_dir, move->m_dir);
}

TEST(FrameMessages, EachHasItsLengthAndReadsBack) {
  struct Case {
    uint32_t id;
    Route route;
    size_t length;
  };
  const Route up = Route::ToServer, down = Route::ToClient;
  // The same id can differ by route: 18 takes 12 bytes to the server and 44 to the client. The
  // check below adds 2 for the length field itself.
  for (const Case& with : {Case{1, up, 17},
                           {2, up, 34},
                           {5, up, 17},
                           {9, up, 17},
                           {10, up, 4},
                           {13, up, 5},
                           {13, down, 4},
                           {16, up, 8},
                           {17, down, 16},
                           {18, up, 12},
                           {18, down, 44},
                           {19, down, 12},
                           {23, up, 13},
                           {25, up, 20},
                           {6, down, 31},
                           {7, down, 6}}) {
    const Engine::Bytes bytes = Written({MessagesOf(with.route).CreateNetMessage(with.id)}, with.route);
    EXPECT_EQ(bytes.size(), with.length + 2) << with.id;
    EXPECT_EQ(Parsed(bytes, with.route).at(0)->GetMsgId(), with.id);
  }
}

TEST(FrameMessages, ABadOneIsSkippedWholeAndTheNextIsRead) {
  // These 23 bytes, the root, the id and a four-byte count make 31, or 0x1f. The last case counts
  // 0x7d7d7d7e entries: times 51 that is 25 × 2^32 + 26, so 32-bit arithmetic gets 57, just the
  // 0x39 the message declares.
  const std::string header = "01000000 01000000 01000000 01000000 01 0400 00000000 ";
  const std::pair<std::string, std::string> cases[] = {
      {"0000", "找不到root0对应的解析消息"},
      {"0100 13", "找不到root0对应的解析消息"},
      {"0300 1300 07", "未知的消息:19"},
      {"0400 0100 0700", "未知的消息:1"},
      {"0400 1300 1600", "未知的消息:19"},
      {"0900 1300 1000 0500000000", "消息的字节处理出现了问题FspGameCreateRoom"},
      {"0d00 1300 1300 000000000000000000", "消息的字节处理出现了问题FspPlayerReady应读取13byte，实际读取12byte"},
      {"0c00 1300 1200 0000000000000000", "消息的字节处理出现了问题FspPlayerSelect应读取12byte，实际读取44byte"},
      {"0e00 1300 0700 0200 010000 020001 0300", "消息的字节处理出现了问题FspPlayerFrame"},
      {"0900 1300 0700 ffff 0100ff", "消息的字节处理出现了问题FspPlayerFrame应读取9byte，实际读取11byte"},
      {"1f00 1300 0600 " + header + "ffffffff", "消息的字节处理出现了问题FspPlayerData"},
      // In 32 bits, 31 + 51 × this count is the length.
      {"3900 1300 0600 " + header + "7e7d7d7d" + std::string(52, '0'), "消息的字节处理出现了问题FspPlayerData"}};
  for (const auto& [hex, line] : cases) {
    const LogCapture log;
    // A good message follows each bad one. It is found only if the reader moves on by the declared
    // length, not by the number of bytes the bad message happened to read.
    const NetMessages messages = Parsed(BytesOfHex(hex + std::string(kRoomFive)));
    ASSERT_EQ(messages.size(), 1u) << hex;
    EXPECT_EQ(static_cast<FspGameCreateRoom&>(*messages[0]).m_roomId, 5);
    EXPECT_EQ(log.Texts().back(), line);
  }
}

TEST(FrameMessages, ACommandWithABadNumberIsDroppedFromItsFrame) {
  // As floats these are a NaN, infinity and -32769. The move is still read to its end, since the
  // control start behind it must be found.
  for (const std::string number : {"0000c07f", "0000807f", "000100c7"}) {
    const NetMessages messages =
        Parsed(BytesOfHex("1a00 1300 0700 0100 0300 02 0100 01 07000000 00000000" + number + "0a00"));
    EXPECT_EQ(static_cast<FspPlayerFrame&>(*messages.at(0)).m_listframe.at(0).ToString(),
              "{frameId:3, vkeys:[FspControlStart]}");
  }
}

TEST(FrameMessages, WhatDoesNotFitABatchWaitsForTheNext) {
  NetMessages list;
  for (int32_t room = 0; room < 7000; ++room) {
    const auto message = FspGameCreateRoom::CreateMessage();
    message->m_roomId = room;
    list.push_back(message);
  }
  SocketOutputStream output;
  SocketInputStream input;
  input.Fill(output.MakeBuffer(list));
  // A message takes 10 bytes, so 6553 make 65530 and one more would make 65540. The other 447 stay
  // in the list for the second call.
  EXPECT_EQ(list.size(), 7000u - 6553);
  input.Fill(output.MakeBuffer(list));
  input.GenMsg(list);
  ASSERT_EQ(list.size(), 7000u);
  EXPECT_EQ(static_cast<FspGameCreateRoom&>(*list.back()).m_roomId, 6999);
  EXPECT_EQ(input.Length(), 0);
}

TEST(FrameMessages, AnEncipheredOneIsReadWhenItsLengthsAgree) {
  // The published result for a block and a key of zeros.
  Engine::Bytes zeros(10);
  // Ten bytes are one block of eight and two more, which stay as they are.
  MEncrypter::Encrypt(zeros, {}, true);
  EXPECT_EQ(Engine::ToHexadecimal(zeros), "ab043705808c5d570000");

  Engine::Bytes body = BytesOfHex(kRoomFive.substr(4));
  MEncrypter::Encrypt(body, {1, 2, 3, 4}, true);
  // Length 0x1c is 28: 16 bytes with the four key numbers, 2 zero bytes, an inner length of 2 and
  // a body of 8.
  const std::string head = "1c00 01000000 02000000 03000000 04000000 0000 ", rest = Engine::ToHexadecimal(body);
  const LogCapture log;
  // The inner length 0xffff contradicts the outer one and the message of two bytes is too short,
  // which makes two log lines. The third has an inner length of 8 and is read.
  const NetMessages messages =
      Parsed(BytesOfHex(head + "ffff" + rest + "0200 1300" + head + "0800" + rest), Route::ToClient, true);
  ASSERT_EQ(messages.size(), 1u);
  EXPECT_EQ(static_cast<FspGameCreateRoom&>(*messages[0]).m_roomId, 5);
  EXPECT_EQ(log.Texts().size(), 2u);
}

TEST(FrameMessages, AReplayRecordReadsBackAndStopsAtAnUnknownCommand) {
  // 70000 does not fit the two bytes a frame id has in a socket message, so the replay record must
  // store it wider.
  FSPFrame frame{70000,
                 {FspGameEnd::CreateMessage(), FspPlayerSkill::CreateMessage(), FspPlayerReady::CreateMessage()}};
  JGameStream stream(100);
  frame.WriteForReplay(stream);
  stream.Seek(0);
  const LogCapture log;
  FSPFrame read;
  EXPECT_FALSE(read.ReadForReplay(stream));
  EXPECT_EQ(read.ToString(), "{frameId:70000, vkeys:[FspGameEnd,FspPlayerSkill]}");
  EXPECT_THAT(log.Texts(), testing::ElementsAre("回放数据读取出错 nMsgId:19"));
}

TEST(FrameMessages, AJoinedRoomIsAnsweredWithTheHero) {
  const LogCapture log;
  RecordingHost host;
  FspGameJoinRoom answer;
  answer.OnRecv(host, nullptr);
  EXPECT_THAT(log.Texts(), testing::ElementsAre("加入房间失败!"));
  answer.m_userId = 7;
  answer.OnRecv(host, nullptr);
  // This is one FspPlayerSelect of 12 bytes. The failed join before it must have sent nothing, or
  // more bytes would stand here.
  EXPECT_EQ(Written(host.sent, Route::ToServer), BytesOfHex("0c00 1300 1200 00000000 01000000"));
}

}  // namespace
}  // namespace MavoGame
