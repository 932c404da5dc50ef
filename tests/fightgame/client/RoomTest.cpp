/*
 * Runs the fight client against a frame server or bare sockets on the local host and checks how a
 * room starts, survives a broken connection and is won or lost. The tests start a room through the
 * script function Fight.PlayRoom or drive the connection directly, then step the world until a
 * condition holds. A room's outcome comes back through the script global result, which stays nil
 * until the callback has run. The later tests replay the recorded room and compare its state hash,
 * and one makes that recording anew. RoomWait is checked by itself, with seconds passed in by
 * hand.
 */
#include <cmath>

#include "ClientWorld.h"
#include "RecordedRoom.h"
#include "engine/device/ClockControl.h"
#include "engine/device/InputControl.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/ClientStageHost.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/RecordingPorts.h"
#include "net/driver/NetSocketProtocol.h"
#include "server/FramePeer.h"
#include "server/FrameServer.h"

namespace MavoGame {
namespace {

class FightRoom : public ClientTest {
 protected:
  using NetState = BattleNetRunTime::NetState;
  static BattleNetRunTime& Connection() { return BattleNetRunTime::Required(); }
  void PlayRoom(const FrameServer& frames, int32_t room) {
    // The callback leaves its answer in a script global because it runs in some later step.
    // HasResult sees that it is no longer nil, and the tests read it as the text True or False.
    world.Run(Engine::Format("Fight.PlayRoom('localhost', {0}, {1}, 1, function(isWon) result = isWon end)",
                             frames.Port(), room));
  }
  bool HasResult() { return !world.Evaluate("return result").IsNull(); }
  // The context is asked for only while a stage runs, so this can be polled from the first step
  // after PlayRoom, when there is no stage yet.
  static bool HasControl() { return Server().IsRunning() && Server().Context()->isBeignControl; }
};

TEST_F(FightRoom, ARefusedJoinAndADeadPortAreLosses) {
  {
    // This server has no room 5, so the join is refused. The block ends the server before the next
    // expectation, which needs the connection to fail.
    const FrameServer frames({});
    PlayRoom(frames, 5);
    StepsUntil([&] { return HasResult(); });
    EXPECT_TRUE(Logged("加入房间失败!"));
    EXPECT_EQ(world.Run("return result"), "False");
  }
  EXPECT_LE(StepsUntil([] { return Connection().GetState() == NetState::ConnFail; }), 5000);
  // Nothing is expected to listen on port 1. The callback for a made connection must not run, so
  // it fails the test if it does.
  Connection().Conn("127.0.0.1", 1, [] { ADD_FAILURE(); });
  StepsUntil([] { return Connection().GetState() == NetState::ConnFail; });
  EXPECT_TRUE(Logged("战斗网络-客户端本地：连接异常:"));
}

TEST_F(FightRoom, AutoConnectTriesOnceInThreeSeconds) {
  const auto triesAt = [&](double second) {
    // Without this, the message of an earlier try would count for this one.
    world.log.Clear();
    Engine::ClockControl::SetRealTime(second);
    // While the real time goes on by 2 seconds, from 100 to 102, this clock goes back by 200. The
    // pause between tries must therefore be measured on the real clock.
    Engine::ClockControl::SetUtcMilliseconds(1'700'000'000'000 - std::llround(second * 100'000));  // it is set back
    Connection().AutoConnect();
    // If AutoConnect did not try, the state is still ConnFail from the time before and the wait
    // ends without a new log line.
    StepsUntil([] { return Connection().GetState() == NetState::ConnFail; });
    return Logged("连接异常");
  };
  Connection().Conn("127.0.0.1", 1, nullptr);
  StepsUntil([] { return Connection().GetState() == NetState::ConnFail; });
  EXPECT_TRUE(triesAt(100));
  EXPECT_FALSE(triesAt(102));
  // Three seconds after the try at 100. The call at 102 made no try and so must not have begun a
  // new pause.
  EXPECT_TRUE(triesAt(103));
}

TEST_F(FightRoom, WhatCameBeforeTheConnectionsEndIsApplied) {
  ServerSockets sockets;
  Connection().Conn("127.0.0.1", sockets.Listen(0), nullptr);
  while (sockets.Connections().empty()) sockets.Wait(1000);
  // More than the client takes in many steps, with a damaged message after each good one.
  constexpr int kAnswers = 8000;
  ServerConnection& line = sockets.Connections().front();
  // One send is 13 bytes, so the whole comes to 104000 bytes, far more than the 8192 that the last
  // expectation allows for a step. The end of the connection thus comes while many answers still
  // wait to be handled.
  for (int count = 0; count < kAnswers; ++count) line.Send(Engine::Bytes{8, 0, 19, 0, 16, 0, 1, 0, 0, 0, 1, 0, 19});
  line.endsWhenSent = true;
  int answers = 0, mostInAStep = 0, before = 0;
  Connection().OnLobbyMessage.Add([&](const std::shared_ptr<NetMessage>&) { ++answers; });
  StepsUntil([&] {
    sockets.Wait(0);
    // The exchange gives the count of the step before and stores the new one. With 630 answers
    // before and 1261 now, this step brought 631.
    mostInAStep = std::max(mostInAStep, answers - std::exchange(before, answers));
    return Connection().GetState() == NetState::ConnFail;
  });
  // The handler refers to a local counter, and the connection lives on after this test.
  Connection().OnLobbyMessage.Clear();
  EXPECT_EQ(answers, kAnswers);
  // 8192 bytes hold 630 whole sends of 13 bytes. One more may be completed whose first bytes came
  // in the step before.
  EXPECT_LE(mostInAStep, 8192 / 13 + 1);
}

TEST_F(FightRoom, CommandsThatWereNotSentDontReachTheNextConnection) {
  ServerSockets sockets;
  const int32_t port = sockets.Listen(0);
  Connection().Conn("127.0.0.1", port, nullptr);
  StepsUntil([] { return Connection().IsConnected(); });
  Connection().SendMessage(FspPlayerMove::CreateMessage());
  // No step lies between the move and this call, so the move is still waiting when the second
  // connection replaces the first.
  Connection().Conn("127.0.0.1", port, [] { Connection().SendMessage(FspGameCreateRoom::CreateMessage()); });
  NetMessages received;
  SocketInputStream input(Route::ToServer);
  StepsUntil([&] {
    sockets.Wait(0);
    // The bytes of both connections go into one input, so a move that slipped through on either
    // would be found. The exchange empties the line's buffer, so that no byte is read twice.
    for (ServerConnection& line : sockets.Connections()) input.Fill(std::exchange(line.received, {}));
    input.GenMsg(received);
    return !received.empty();
  });
  EXPECT_EQ(received[0]->GetMsgId(), FspGameCreateRoom::kId);
}

TEST_F(FightRoom, AConnectionThatIsLostWhileLoadingStillGetsTheRoomStarted) {
  FrameServer frames({.players = 1, .frameMs = 2});
  // The break comes at the first frame, when the client is still loading its map. Control must
  // come all the same.
  frames.SetDelivery(1, {.breakAtFrame = 1});
  PlayRoom(frames, 0);
  StepsUntil([] { return Server().IsRunning() && Server().Stage()->IsLoaded(); });
  StepsUntil(HasControl);
}

TEST_F(FightRoom, AReturnShowsTheGameServerWhereThePlayerIs) {
  NetSocketProtocol::HeartBeatStart();
  NetSocketHeartbeat& heartbeat = *NetSocketProtocol::m_main_heartbeat;
  heartbeat.Init(1e6f);
  heartbeat.UpdateLastSendTime(0);
  heartbeat.CanSend = true;
  const auto isSent = [&] {
    // The check is made here at each poll, so a heartbeat that has become due shows up in that
    // very step.
    heartbeat.CheckSendHeartBeat(Engine::Clock::RealTime());
    return NetSocketProtocol::GetWaitRequestByCommand("heart_beat") != nullptr;
  };
  FrameServer frames({.players = 1, .frameMs = 2});
  frames.SetDelivery(1, {.breakAtFrame = 1});
  PlayRoom(frames, 0);
  StepsUntil([] { return Server().IsRunning(); });
  // Nothing is due when the stage starts. A heartbeat that is seen later must come from what
  // happens after the connection's break.
  EXPECT_FALSE(isSent());
  StepsUntil(isSent);
}

TEST_F(FightRoom, LeavingTheVictoryScreenOfTheServersEndIsAVictory) {
  const FrameServer frames({.players = 1, .frameMs = 2});
  PlayRoom(frames, 0);
  StepsUntil(HasControl);
  // The end is raised on the host directly, as the fight itself is not played out here.
  ClientStageHost::Instance().OnGameEnd();
  StepsUntil([&] { return std::ranges::count(world.TakeTrace(), "result") > 0; });
  // The victory screen is up, but the script hears of the result only when the player leaves that
  // screen.
  EXPECT_FALSE(HasResult());
  world.Run("MavoGame.FGLua.ForceLeaveMapDestroy(true, true)");
  StepsUntil([&] { return HasResult(); });
  EXPECT_EQ(world.Run("return result"), "True");
  EXPECT_FALSE(Server().IsRunning());
}

TEST_F(FightRoom, AVictoryOfTheServerOutlivesItsConnection) {
  auto frames = std::make_unique<FrameServer>(FrameServer::Settings{.players = 1, .frameMs = 2});
  const int32_t port = frames->Port();
  PlayRoom(*frames, 0);
  StepsUntil(HasControl);
  ClientStageHost::Instance().OnGameEnd();
  // The old server must be gone before the next one is made, as both use the same port;
  // make_unique would otherwise build the second while the first still holds it.
  // ARoomThatTheServerHasForgottenIsLost takes the same course without OnGameEnd, and there the
  // result is False.
  frames.reset();
  // It has forgotten the room.
  frames = std::make_unique<FrameServer>(FrameServer::Settings{.port = port, .players = 1});
  StepsUntil([&] { return HasResult(); });
  EXPECT_EQ(world.Run("return result"), "True");
}

TEST_F(FightRoom, NothingLocalChangesARoom) {
  const FrameServer frames({.players = 1, .frameMs = 2});
  PlayRoom(frames, 0);
  StepsUntil(HasControl);
  client->TestPara = "301";
  Engine::InputControl::SetKey(Engine::Key::F10, true);
  Steps(1);
  // The hash is taken after the step that saw the key, and no step follows until it is compared. A
  // difference can then come only from the local calls between.
  const uint64_t hash = Server().StateHash();
  client->MyTestUpdate();
  world.Run(
      "MavoGame.FG_EventSystemMgr.Instance:DispatchEvent(MavoGame.FG_GameEvent.BossDead, 3) "
      "MavoGame.FGLua.BeginShot()");
  EXPECT_EQ(Server().StateHash(), hash);
}

TEST_F(FightRoom, TheRecordedOneHasOneHashOnEveryPeer) {
  const RecordedRoom room;
  StageHost noHost;
  // Players 1 and 2 are in the room and 0 is neither. Who watches, which switches are set and
  // whether a host or view listens must not change the simulation.
  for (const int64_t local : {1, 2, 0}) {
    RecordingHost host;
    RecordingStageView view;
    const StageSwitches others{false, false, true, true, true};
    EXPECT_EQ(room.Play({.localActorId = local, .switches = others}, host, view), RecordedRoom::kHash);
    EXPECT_EQ(room.Play({.localActorId = local}, noHost, StageView::None()), RecordedRoom::kHash);
    // Exactly one end of the game is raised, and it is a victory.
    EXPECT_THAT(host.Raised(FG_GameEvent::GameOver), testing::ElementsAre(testing::EndsWith(":True")));
    EXPECT_THAT(host.released, testing::IsSupersetOf({101, 102, 103, 104, 201, 203, 501, 502, 503, 504, 505, 506}));
  }
}

// No hash is expected; it is enough that each replay returns. Play limits the last frame to the
// range from 1 to 2000, so a damaged frame number cannot make it run on without end.
TEST_F(FightRoom, DamagedCopiesOfTheRecordedOneNeitherCrashNorHang) {
  const Engine::Bytes whole = RecordedRoom::Bytes();
  Engine::Random random(1);
  StageHost noHost;
  for (int32_t copy = 0; copy < 150; ++copy) {
    Engine::Bytes bytes = whole;
    // Every third copy is damaged in its start record.
    const int32_t end = copy % 3 == 0 ? 200 : static_cast<int32_t>(bytes.size());
    // Between 1 and 8 bytes are overwritten: copy 0 gets one, copy 7 eight. A place may be hit
    // twice or get its old value again.
    for (int32_t count = 1 + copy % 8; count > 0; --count) bytes[random.Below(0, end)] = random.Below(0, 256);
    // Every tenth copy is also cut short. Copy 9 is a third copy too, so it ends within its first
    // 200 bytes.
    if (copy % 10 == 9) bytes.resize(random.Below(0, end));
    RecordedRoom(bytes).Play({.localActorId = 1}, noHost, StageView::None());
  }
}

// The pilot plays player 1; player 2 walks about and shoots at the boss. Put the printed hash into RecordedRoom.h.
TEST_F(FightRoom, DISABLED_IsRecordedAnew) {
  const FrameServer frames({.robots = {2}, .frameMs = 10});
  FramePeer other(frames.Port(), 2);
  const int32_t roomId = other.Open();
  other.Join(roomId);
  other.Send<FspPlayerReady>();
  PlayRoom(frames, roomId);
  StepsUntil([] { return Server().IsRunning(); });
  PVPStartParam record = other.Await<FspPlayerData>()->startParam;
  other.Send<FspControlStart>();
  Server().OnFrameDone.Add([&](int32_t frame) {
    // Every 40 frames the direction changes, through 0, 70, 140 and 210 degrees. Frame 120 gives
    // 120 / 40 % 4 * 70 = 210.
    if (frame % 40 == 0) other.Move(2, CAlgo::DirOfAngle(frame / 40 % 4 * 70));
    const CMonster* boss = CMonsterMgr::GetBoss();
    // The shots fall halfway between two turns, at frames 20, 60, 100 and so on, and only while
    // there is a boss.
    if (frame % 40 != 20 || !boss) return;
    other.Send<FspPlayerSkill>([&](FspPlayerSkill& use) {
      use.m_senderType = THINGCLASS_ACTOR, use.m_senderId = 2, use.m_skillId = 101;
      use.m_targetType = THINGCLASS_MONSTER, use.m_targetId = boss->GetUid(), use.m_targetPos = boss->GetPos();
    });
  });
  StepsUntil([&] { return HasResult(); });
  // The handler refers to the local peer, so it must go before the peer does.
  Server().OnFrameDone.Clear();

  JGameStream stream(1 << 20);
  record.Write(stream);
  for (FSPFrame frame : Server().GetReplayFrames().Values()) {
    if (!frame.IsEmpty()) frame.WriteForReplay(stream);
  }
  // Empty frames were left out above, and RecordedRoom takes its last frame from the last record.
  // This empty one, two frames on, lets the replay run past the last command to the end of the
  // fight.
  FSPFrame{Server().Stage()->Frame() + 2, {}}.WriteForReplay(stream);
  // The buffer may be larger than what was written, so it is cut at the offset.
  Engine::Files::Write(RecordedRoom::Path(), Engine::TextOf(*stream.GetBuffer()).substr(0, stream.GetOffset()));
  StageHost noHost;
  // The hash comes from the file as it is read back, not from the live stage, so it also covers
  // the writing.
  std::cout << "kHash = 0x" << std::hex << RecordedRoom().Play({}, noHost, StageView::None()) << std::dec << "\n";
}

TEST_F(FightRoom, ARoomThatTheServerHasForgottenIsLost) {
  auto frames = std::make_unique<FrameServer>(FrameServer::Settings{.players = 1, .frameMs = 2});
  const int32_t port = frames->Port();
  PlayRoom(*frames, 0);
  StepsUntil(HasControl);
  frames.reset();
  // The same port, so that the client's return reaches a server that answers and refuses the join.
  frames = std::make_unique<FrameServer>(FrameServer::Settings{.port = port, .players = 1});
  StepsUntil([&] { return HasResult(); });
  EXPECT_EQ(world.Run("return result"), "False");
  EXPECT_TRUE(Logged("加入房间失败!"));
}

TEST(FightRoomWait, EndsAfterATimeThatAPlayerAccepts) {
  using enum RoomWait::Reason;
  // For each reason, the wait must still be going on one second before the first number and be
  // over at the second.
  for (const auto& [reason, accepted, tooLong] : {std::tuple(Answer, 20, 60), {Loading, 75, 90}, {Frames, 40, 90}}) {
    RoomWait wait;
    // Waiting for other players has no such limit: five minutes of it do not count.
    for (int32_t second = 0; second < 300; ++second) wait.Pass(Players, 1);
    EXPECT_FALSE(wait.IsTooLong());
    wait.Pass(reason, 3600);  // the device has slept
    // The hour above came in a single pass and must count for little, since up to 19 more seconds
    // of Answer are still accepted.
    for (int32_t second = 1; second < accepted; ++second) wait.Pass(reason, 1);
    EXPECT_FALSE(wait.IsTooLong()) << accepted;
    for (int32_t second = accepted; second <= tooLong; ++second) wait.Pass(reason, 1);
    EXPECT_TRUE(wait.IsTooLong()) << tooLong;
    wait.OnConnect();
    EXPECT_EQ(wait.IsInterrupted(), reason != Answer) << "as long as the new connection brings nothing";
    wait.OnMessage();
    EXPECT_FALSE(wait.IsInterrupted());
    // A message shows that frames flow again and so ends the wait for Frames. The waits for Answer
    // and Loading remain too long.
    EXPECT_EQ(wait.IsTooLong(), reason != Frames);
  }
}

}  // namespace
}  // namespace MavoGame
