/*
 * Plays clients against a real FrameServer over local sockets, from opening and joining a room
 * through the start record to the numbered frames that carry the players' commands. FramePeer
 * sends messages by hand and Await drops whatever comes before the class asked for, so the order
 * of the awaits matters in each test. The fixture brings two players into one fight; the tests
 * without it start servers with settings of their own, mostly to try limits on rooms, connections
 * and time.
 */
#include "server/FrameServer.h"

#include <gmock/gmock.h>

#include "FramePeer.h"
#include "engine/values/Numbers.h"
#include "support/LogCapture.h"
#include "support/Repository.h"

namespace MavoGame {
namespace {

using testing::ElementsAre;

// The server stands before the peers because they need its port when they are built; they are also
// destroyed before it.
class FrameServerTest : public testing::Test {
 protected:
  // Takes both players as far as the start record. The choice of 5 goes out before the ready
  // messages, since the fight starts once both are ready. A failed ASSERT here leaves just this
  // helper, not the test that called it.
  void StartRoom() {
    const int32_t room = first.Open();
    ASSERT_TRUE(first.Join(room) && second.Join(room));
    second.Send<FspPlayerSelect>([](FspPlayerSelect& select) { select.m_OccuptionId = 5; });
    for (FramePeer* peer : {&first, &second}) peer->Send<FspPlayerReady>();
    record = first.Await<FspPlayerData>();
    ASSERT_TRUE(record && second.Await<FspPlayerData>());
  }
  // The frames with commands, until so many commands have come. Frame numbers must have no gap.
  static std::vector<FSPFrame> Commands(FramePeer& peer, size_t count, int32_t& lastFrame) {
    std::vector<FSPFrame> frames;
    // A message is read to its end even when the count is reached inside it, so more commands than
    // asked for can come back. Empty frames are left out of the result but still move `lastFrame`
    // on.
    for (size_t seen = 0; seen < count;) {
      const auto message = peer.Await<FspPlayerFrame>();
      // At the connection's end the frames so far are returned, so callers have to check how many
      // they got.
      if (!message) break;
      for (const FSPFrame& frame : message->m_listframe) {
        EXPECT_EQ(frame.frameId, ++lastFrame);
        seen += frame.vkeys.size();
        if (!frame.IsEmpty()) frames.push_back(frame);
      }
    }
    return frames;
  }

  LogCapture log;
  FrameServer server{{.mapId = 4, .seed = 9, .robots = {2}, .frameMs = 5}};
  FramePeer first{server.Port(), 7}, second{server.Port(), 1};
  std::shared_ptr<FspPlayerData> record;
  // Goes on from one Commands call to the next, so that the check for gaps spans a whole test.
  int32_t lastFrame = 0;
};

TEST_F(FrameServerTest, AFullAndReadyRoomGetsItsStartRecord) {
  StartRoom();
  const GameParam& param = record->startParam.gameParam;
  EXPECT_THAT((std::array{param.id, param.mapId, param.randSeed, int32_t{record->nGameState}}),
              ElementsAre(1, 4, 9, 4));
  std::vector<std::tuple<int64_t, int32_t, bool>> players;
  for (const PlayerData& player : record->startParam.players)
    players.emplace_back(player.userId, player.occ, player.bRobot);
  // The first player chose nothing and is listed with 1, the second with its 5; the robot follows
  // the people.
  EXPECT_THAT(players, ElementsAre(std::tuple(7, 1, false), std::tuple(1, 5, false), std::tuple(2, 2, true)));
}

TEST_F(FrameServerTest, RefusesUnknownAndStartedRoomsAndTakenIds) {
  FramePeer twin(server.Port(), 7), late(server.Port(), 8);
  // Refused because room 1 doesn't exist yet. The same call after StartRoom is refused because the
  // fight has begun.
  EXPECT_FALSE(late.Join(1));
  StartRoom();
  EXPECT_FALSE(late.Join(1));
  // Id 7 is already playing in room 1 but may enter another room; there it is taken for the next
  // connection that uses it.
  const int32_t other = twin.Open();
  EXPECT_TRUE(twin.Join(other));
  EXPECT_FALSE(FramePeer(server.Port(), 7).Join(other));
  // Commands have only 32 bits for an id, so such a player would be taken for the other.
  second.Send<FspGameJoinRoom>([&](FspGameJoinRoom& join) { join.m_roomId = other, join.m_userId = 7 + (1LL << 32); });
  // A refusal is an ordinary join answer with user id 0. Here 7 + 2^32 would shrink to 7 in 32
  // bits.
  EXPECT_EQ(second.Await<FspGameJoinRoom>()->m_userId, 0);
}

TEST_F(FrameServerTest, FramesCarryOwnCommandsAndOneControlStart) {
  StartRoom();
  first.Send<FspControlStart>();
  // Moves another player's hero, which the server must drop: the one command that arrives is the
  // move to the right. The lone control start before it doesn't arrive either, as the second
  // player hasn't sent one yet.
  first.Move(second.id, Vector2d::up);
  first.Move(first.id, Vector2d::right);
  const std::vector<FSPFrame> moves = Commands(second, 1, lastFrame);
  ASSERT_EQ(moves.size(), 1u);
  EXPECT_EQ(dynamic_cast<FspPlayerMove&>(*moves[0].vkeys.at(0)).m_dir, Vector2d::right);

  // Now both players have sent theirs. Were the repeats passed on, they would come ahead of the
  // move and fill the count of two, so the list of ids would differ.
  for (int again = 0; again < 3; ++again) second.Send<FspControlStart>();
  second.Move(second.id, {});
  std::vector<uint32_t> ids;
  for (const FSPFrame& frame : Commands(second, 2, lastFrame)) {
    for (const auto& command : frame.vkeys) ids.push_back(command->GetMsgId());
  }
  EXPECT_THAT(ids, ElementsAre(FspControlStart::kId, FspPlayerMove::kId));
}

TEST_F(FrameServerTest, APlayerMayJoinByTheServersOwnNumber) {
  FrameServer forOne({.players = 1, .frameMs = 5});
  // Too big for int32_t: the cast below gives 3,000,000,001 - 4,294,967,296 = -1,294,967,295. The
  // join therefore is sent by hand with the full number, while the move carries the negative one
  // and must still count as the player's own.
  constexpr int64_t kNumber = 3'000'000'001;
  FramePeer peer(forOne.Port(), static_cast<int32_t>(kNumber));
  peer.Send<FspGameJoinRoom>([](FspGameJoinRoom& join) { join.m_userId = kNumber; });
  EXPECT_EQ(peer.Await<FspGameJoinRoom>()->m_userId, kNumber);
  peer.Send<FspPlayerReady>();
  ASSERT_TRUE(peer.Await<FspPlayerData>());
  peer.Move(peer.id, Vector2d::up);
  peer.Send<FspControlStart>();
  const std::vector<FSPFrame> frames = Commands(peer, 1, lastFrame);
  ASSERT_FALSE(frames.empty());
  // The move was sent before the control start, and commands keep their order.
  EXPECT_EQ(frames[0].vkeys[0]->GetMsgId(), FspPlayerMove::kId);
}

TEST_F(FrameServerTest, CommandsBeyondAFrameWaitForTheNext) {
  StartRoom();
  NetMessages batch;
  // Each move has its own index as direction, so the loop below notices a lost, doubled or swapped
  // command. All 600 go out in one batch, more than one frame takes.
  for (int32_t index = 0; index < 600; ++index) {
    const auto move = FspPlayerMove::CreateMessage();
    move->m_thingType = THINGCLASS_ACTOR;
    move->m_thingId = first.id;
    move->m_dir = Vector2d(index, 0);
    batch.push_back(move);
  }
  SocketOutputStream output;
  first.SendBytes(output.MakeBuffer(batch));
  int32_t next = 0;
  for (const FSPFrame& frame : Commands(second, 600, lastFrame)) {
    for (const auto& command : frame.vkeys)
      ASSERT_EQ(dynamic_cast<FspPlayerMove&>(*command).m_dir, Vector2d(next++, 0));
  }
  EXPECT_EQ(next, 600);
}

TEST_F(FrameServerTest, OnlyAMemberWithoutConnectionComesBack) {
  StartRoom();
  const auto rejoin = [](FspPlayerReConnect& message) { message.m_nActorID = 7, message.m_nCurFrameID = 1; };
  // While the first player is still connected, a second connection with the same id gets no
  // frames; Await returns null because the server ends it.
  FramePeer impostor(server.Port(), 7);
  impostor.Send<FspPlayerReConnect>(rejoin);
  EXPECT_FALSE(impostor.Await<FspPlayerFrame>());

  // Frame 1 is sure to exist once a frame message has come, and the rejoin below names it as the
  // last one known.
  ASSERT_TRUE(second.Await<FspPlayerFrame>());
  first.socket.Close();
  second.Move(second.id, Vector2d::up);
  FramePeer back(server.Port(), 7);
  back.Send<FspPlayerReConnect>(rejoin);
  // The player claims to have frame 1, so the frames sent on return must go on with 2 and include
  // the second player's move.
  lastFrame = 1;
  EXPECT_EQ(Commands(back, 1, lastFrame).size(), 1u);
}

TEST_F(FrameServerTest, NobodyComesBackToAnOlderFight) {
  StartRoom();
  first.socket.Close();
  FramePeer again(server.Port(), 7);
  // Joining a new room ties id 7 to that room. It hasn't started, so there is nothing to come back
  // to, and the server must not fall back on the fight left before.
  ASSERT_TRUE(again.Join(again.Open()));
  FramePeer tooEarly(server.Port(), 7);
  tooEarly.Send<FspPlayerReConnect>([](FspPlayerReConnect& message) { message.m_nActorID = 7; });
  EXPECT_FALSE(tooEarly.Await<FspPlayerFrame>());
}

TEST_F(FrameServerTest, SurvivesGarbageAndAClientThatNeverReads) {
  StartRoom();
  // A fixed seed sends the same bytes in every run, so a failure can be repeated.
  Engine::Random random(3);
  // The first byte gives the length after the two length bytes: with 10 the loop fills up to 12
  // bytes. Below 4 the six starting bytes are already longer than that.
  for (int round = 0; round < 200; ++round) {
    // Mostly with a true head, so that the bodies are read.
    Engine::Bytes bytes{static_cast<uint8_t>(random.Below(0, 40)), 0, 19, 0,
                        static_cast<uint8_t>(random.Below(0, 27)), 0};
    while (bytes.size() < bytes[0] + 2u) bytes.push_back(static_cast<uint8_t>(random.Below(0, 256)));
    // The peer lives for this statement alone, so every round has a fresh connection and one
    // refused packet can't hide the next.
    FramePeer(server.Port(), 3).SendBytes(bytes);
  }
  FramePeer deaf(server.Port(), 4);
  Engine::Bytes joins;
  // One round of SendBytes is 4000 * 18 = 72,000 bytes. The peer never reads the answers, so they
  // pile up until the server gives up on it and SendBytes throws.
  for (int count = 0; count < 4000; ++count)
    joins.insert(joins.end(), {16, 0, 19, 0, 17, 0, 9, 9, 0, 0, 4, 0, 0, 0, 0, 0, 0, 0});
  EXPECT_ANY_THROW(for (int heap = 0; heap < 2000; ++heap) deaf.SendBytes(joins)) << "the server must end it";

  // The fight must have gone on for the others through all of this.
  second.Move(second.id, Vector2d::up);
  EXPECT_EQ(Commands(second, 1, lastFrame).size(), 1u);
}

TEST_F(FrameServerTest, WhatIsNoMessageEndsTheConnection) {
  StartRoom();
  // Drops what the start has logged, so that the count below concerns the zeros: at most one
  // entry, however many bytes arrive.
  log.Clear();
  const Engine::Bytes zeros(1 << 16);
  EXPECT_ANY_THROW(for (int count = 0; count < 100; ++count) first.SendBytes(zeros));
  EXPECT_LE(log.Texts().size(), 1u);
  second.Move(second.id, Vector2d::up);
  EXPECT_EQ(Commands(second, 1, lastFrame).size(), 1u);
}

TEST(FrameServer, ARoomEndsAfterItsLastConnection) {
  FrameServer server({.emptyRoomMs = 20});
  FramePeer peer(server.Port(), 1);
  const int32_t room = peer.Open();
  // Twice the time that a room may stay empty. The peer is still connected but never joined, and
  // that alone must not keep the room.
  std::this_thread::sleep_for(std::chrono::milliseconds(40));
  FramePeer(server.Port(), 2).Open();
  EXPECT_FALSE(peer.Join(room));
}

TEST(FrameServer, NobodyTakesAllRooms) {
  FrameServer server({});
  FramePeer greedy(server.Port(), 1), other(server.Port(), 2);
  int32_t room = 0;
  // Open waits for its answer, so all 1100 requests have been dealt with before the other client
  // asks for a room.
  for (int count = 0; count < 1100; ++count) room = greedy.Open();
  EXPECT_TRUE(other.Join(other.Open()));
  EXPECT_TRUE(greedy.Join(room));
}

TEST(FrameServer, ARoomWithoutPlayersEndsWithTheConnectionThatOpenedIt) {
  FrameServer server({});
  FramePeer other(server.Port(), 1);
  int32_t room = 0;
  // The first pass leaves rooms that nobody joined, the second rooms whose player has gone. Each
  // `passing` disconnects at the end of its turn, and its room must make way for later ones.
  for (const bool joins : {false, true}) {
    for (int count = 0; count < 1100; ++count) {
      FramePeer passing(server.Port(), 2);
      room = passing.Open();
      ASSERT_NE(room, 0) << count;
      EXPECT_TRUE(!joins || passing.Join(room));
    }
    other.Open();  // by then it has seen the last connection end
    EXPECT_FALSE(other.Join(room));
  }
  EXPECT_TRUE(other.Join(other.Open()));
}

TEST(FrameServer, ManyConnectionsDontKeepOthersOut) {
  FrameServer server({});
  std::vector<std::unique_ptr<FramePeer>> idle;
  // They share a user id, which doesn't matter as none of them joins a room.
  for (int count = 0; count < 400; ++count) idle.push_back(std::make_unique<FramePeer>(server.Port(), 2));
  FramePeer other(server.Port(), 1);
  EXPECT_TRUE(other.Join(other.Open()));
}

TEST(FrameServer, ReadsItsSettings) {
  // Reads the settings in the repository itself, so a change to them there needs a change here.
  const FrameServer::Settings settings = FrameServer::ReadSettings(InRepository("server"));
  EXPECT_THAT((std::array{settings.port, settings.mapId, settings.players, settings.frameMs}),
              ElementsAre(6001, 1, 2, 126));
  EXPECT_THAT(settings.robots, ElementsAre(2));
}

TEST(FrameServer, EndsARoomThatNobodyCanFinish) {
  // Why the other player doesn't come along.
  enum Why { NeverReady, NeverLoaded, LeftWhileLoading };
  for (const Why why : {NeverReady, NeverLoaded, LeftWhileLoading}) {
    const bool leaves = why == LeftWhileLoading;
    // Just one of the two limits can run out in time: when the other player leaves, it is the 100
    // ms for coming back, otherwise the 1000 ms for the start. The limit not under test is a
    // minute.
    FrameServer server({.frameMs = 5, .startMs = leaves ? 60'000 : 1000, .rejoinMs = leaves ? 100 : 60'000});
    FramePeer waiting(server.Port(), 1), other(server.Port(), 2);
    const int32_t room = waiting.Open();
    ASSERT_TRUE(waiting.Join(room) && other.Join(room));
    waiting.Send<FspPlayerReady>();
    if (why != NeverReady) {
      other.Send<FspPlayerReady>();
      ASSERT_TRUE(waiting.Await<FspPlayerData>());
      waiting.Send<FspControlStart>();
      if (leaves) other.socket.Close();
    }
    // Join has already consumed the answer to the real join, so this is a second one: the room's
    // number with user id 0 tells that the room has ended.
    const auto refusal = waiting.Await<FspGameJoinRoom>();
    ASSERT_TRUE(refusal) << why;
    EXPECT_THAT((std::array{int64_t{refusal->m_roomId}, refusal->m_userId}), ElementsAre(room, 0));
    // It has forgotten the room, and says so.
    FramePeer back(server.Port(), 1);
    back.Send<FspPlayerReConnect>([](FspPlayerReConnect& message) { message.m_nActorID = 1; });
    EXPECT_TRUE(back.Await<FspGameJoinRoom>());
  }
}

TEST(FrameServer, AFloodHoldsUpNobodyElse) {
  // Long frames let the flood pile up before it is sent on.
  FrameServer server({.frameMs = 150});
  FramePeer flooding(server.Port(), 1), other(server.Port(), 2);
  const int32_t room = flooding.Open();
  for (FramePeer* peer : {&flooding, &other}) {
    ASSERT_TRUE(peer->Join(room));
    peer->Send<FspPlayerReady>();
  }
  ASSERT_TRUE(other.Await<FspPlayerData>());
  for (int32_t count = 0; count < 4000; ++count) flooding.Move(flooding.id, {});
  int32_t before = 0;
  for (bool isSent = false;;) {
    const auto message = other.Await<FspPlayerFrame>();
    ASSERT_TRUE(message);
    for (const FSPFrame& frame : message->m_listframe) {
      for (const auto& command : frame.vkeys) {
        if (dynamic_cast<FspPlayerMove&>(*command).m_thingId == other.id) {
          // The other player's move goes out after the first flooding command was seen and must
          // arrive before 3000 of the 4000, so it doesn't wait behind the whole flood.
          EXPECT_LT(before, 3000);
          return;
        }
        ++before;
      }
    }
    // The exchange makes sure that the move is sent once, although this line runs for every
    // message.
    if (before > 0 && !std::exchange(isSent, true)) other.Move(other.id, Vector2d::up);
  }
}

TEST(FrameServer, WhoJoinsRoomZeroMeetsTheNextOne) {
  const FrameServer server({});
  std::vector<int32_t> rooms;
  // Keeps the connections open, since a room could otherwise empty before the next player asks.
  std::vector<std::unique_ptr<FramePeer>> peers;
  for (const int32_t userId : {1, 2, 3, 3, 4}) {
    FramePeer& peer = *peers.emplace_back(std::make_unique<FramePeer>(server.Port(), userId));
    peer.Send<FspGameJoinRoom>([&](FspGameJoinRoom& join) { join.m_userId = userId; });
    rooms.push_back(peer.Await<FspGameJoinRoom>()->m_roomId);
  }
  // Players 1 and 2 fill room 1, and 3 gets room 2. The second 3 can't enter there because its id
  // is taken, so it gets room 3. Player 4 then goes to room 2, the oldest with a free place.
  EXPECT_THAT(rooms, ElementsAre(1, 1, 2, 3, 2));
}

}  // namespace
}  // namespace MavoGame
