/*
 * Runs a TCPConnection against a real loopback Peer. A thread of the connection reads from the
 * socket, while packets, state changes and log lines reach the listeners when the test calls
 * Update() through Frame(). The fixture's listeners turn events into notes in the world's trace
 * and gather log lines separately, so a test can check the order of events and the reason given
 * for them. Most tests begin with Connect(), which finishes the handshake and consumes the
 * "connected" note.
 */
#include "net/transport/TCPConnection.h"

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <list>
#include <thread>

#include "engine/values/Error.h"
#include "net/transport/Peer.h"
#include "support/World.h"

using Bytes = std::vector<uint8_t>;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

struct Connections : testing::Test {
  using Connection = std::shared_ptr<TCPConnection>;

  Connections() {
    connection->onConnected = [](const Connection&) { World::Note("connected"); };
    connection->onDisconnected = [](const Connection&) { World::Note("disconnected"); };
    connection->onReceived = [](const Connection&, const std::shared_ptr<NetPacket>& packet) {
      // The note is the packet's last byte, the mark that MakePacket puts there, so traces show
      // which packet came and in what order.
      World::Note(std::to_string(packet->Data().back()));
    };
    connection->onLog = [this](const Connection&, const std::string& line) { lines.push_back(line); };
  }
  std::vector<std::string> Frame() {
    connection->Update();
    return world.TakeTrace();
  }
  // The first frame in which something happens.
  std::vector<std::string> Next() {
    std::vector<std::string> trace;
    Until([&] {
      trace = Frame();
      return !trace.empty();
    });
    // If the wait runs out, the trace is empty and the caller's matcher fails.
    return trace;
  }
  void Connect() {
    ASSERT_TRUE(connection->Connect("127.0.0.1", peer.Port()));
    ASSERT_TRUE(peer.Accept());
    ASSERT_THAT(Next(), ElementsAre("connected"));
  }

  World world;
  Peer peer;
  // The store is shared with the connection, so a test can fill it and count what is left.
  std::shared_ptr<SparePackets> spares = std::make_shared<SparePackets>();
  Connection connection = std::make_shared<TCPConnection>(3, spares);
  std::vector<std::string> lines;
};

TEST_F(Connections, DeliverFivePacketsAFrame) {
  // The thread takes a spare packet for each that comes, so their number tells how far it has read.
  for (int i = 0; i < 8; ++i) spares->Give(std::make_shared<NetPacket>());
  Connect();
  Bytes bytes;
  for (uint8_t mark = 1; mark <= 8; ++mark) {
    const Bytes packet = MakePacket(18, mark);
    bytes.insert(bytes.end(), packet.begin(), packet.end());
  }
  peer.Write(std::span(bytes).first(7 * 18 + 10));
  // Seven whole packets and ten bytes of the eighth were sent. With all eight spares taken, the
  // thread has got as far as the torn one, and the frames below needn't wait.
  ASSERT_TRUE(Until([&] { return spares->Count() == 0; }));
  EXPECT_THAT(Frame(), ElementsAre("1", "2", "3", "4", "5"));
  EXPECT_THAT(Frame(), ElementsAre("6", "7"));
  // The torn packet is held back until its other eight bytes arrive.
  EXPECT_THAT(Frame(), IsEmpty());
  peer.Write(std::span(bytes).subspan(7 * 18 + 10));
  EXPECT_THAT(Next(), ElementsAre("8"));
}

TEST_F(Connections, MakeTheServerWaitForAGameThatTakesNothing) {
  Connect();
  // 250 packets of 200,000 bytes make 50 MB, meant to be far more than the buffers on the way
  // hold. The marks stay below 256, so each fits its byte and the order can be checked.
  constexpr int kPackets = 250;
  std::atomic<bool> isWritten = false;
  // Write blocks once the buffers are full, so it needs a thread of its own while the test runs
  // frames.
  std::thread server([&] {
    for (int mark = 0; mark < kPackets; ++mark) peer.Write(MakePacket(200'000, static_cast<uint8_t>(mark)));
    isWritten = true;
  });
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  // No frame has run since the writing began, so the unread packets must have stopped the server.
  EXPECT_FALSE(isWritten);
  std::vector<std::string> marks;
  EXPECT_TRUE(Until([&] {
    for (std::string& mark : Frame()) marks.push_back(std::move(mark));
    return marks.size() == kPackets;
  }));
  connection->Disconnect();  // should it still wait
  server.join();
  for (int mark = 0; mark < kPackets; ++mark) EXPECT_EQ(marks.at(mark), std::to_string(mark));
}

TEST_F(Connections, TellOfTheirEndWhenAllIsDelivered) {
  Connect();
  for (uint8_t mark = 1; mark <= 6; ++mark) peer.Write(MakePacket(18, mark));
  peer.Hang();
  // The connection learns of the end without a frame, yet the six packets that came before it must
  // still be delivered.
  ASSERT_TRUE(Until([&] { return !connection->IsConnected(); }));
  EXPECT_THAT(Frame(), ElementsAre("1", "2", "3", "4", "5"));
  EXPECT_THAT(Frame(), ElementsAre("6"));
  // At five packets a frame the six take two frames, and the end is told in the third, once.
  EXPECT_THAT(Frame(), ElementsAre("disconnected"));
  EXPECT_THAT(Frame(), IsEmpty());
  EXPECT_THAT(lines, Contains("[NET_TRACK]: Server disconnected, Id=[3]"));
  EXPECT_EQ(lines.back(), "[NET_TRACK]: onDisconnected, Id=[3] m_statusCode=[disconnected]");
}

TEST_F(Connections, EndWithAPacketThatCanBeNone) {
  Connect();
  Bytes tooLong = MakePacket(18);
  // The length now reads 00 10 00 12, which is 18 more than the largest accepted, 1,048,576.
  tooLong[1] = 0x10;  // 1,048,594 bytes
  peer.Write(tooLong);
  EXPECT_THAT(Next(), ElementsAre("disconnected"));
  EXPECT_THAT(world.log.Texts(), Contains(HasSubstr("size=1048594")));
  // An empty read shows that the client closed its side as well.
  EXPECT_THAT(peer.Read(1), IsEmpty());
}

TEST_F(Connections, TellNobodyOfADisconnect) {
  Connect();
  peer.Write(MakePacket(18));
  // An end that the game itself asked for isn't reported, and a packet that had already been sent
  // is no longer delivered.
  connection->Disconnect();
  EXPECT_THAT(peer.Read(1), IsEmpty());  // the client has gone
  EXPECT_THAT(Frame(), IsEmpty());
  EXPECT_FALSE(connection->Send(std::make_shared<NetPacket>()));
  // Log lines reach onLog during Update, so a frame has to pass before the refusal can be seen.
  Frame();
  EXPECT_EQ(lines.back(), "[NET_TRACK]: Send failed, network not connected, Id=[3]");
  // The same object can connect again after a disconnect.
  Connect();
}

TEST_F(Connections, SendMoreThanTheSystemTakesAtOnce) {
  Connect();
  const auto packet = connection->NewPacket();
  Bytes expected;
  for (int i = 0; i < 3; ++i) {
    // The parts differ in length and content, so a lost, doubled or swapped piece would show in
    // the 12,000,003 bytes compared below.
    const Bytes part(4'000'000 + i, static_cast<uint8_t>(i));
    packet->WriteBytes(part);
    expected.insert(expected.end(), part.begin(), part.end());
    EXPECT_TRUE(connection->Send(packet));
    EXPECT_EQ(packet->DataLength(), 0);  // its bytes have gone, and it serves again
  }
  // It goes on reading while it cannot write.
  peer.Write(MakePacket(18, 5));
  // The peer has read nothing yet, so this packet arrives while the large sends are still under
  // way.
  EXPECT_THAT(Next(), ElementsAre("5"));
  EXPECT_TRUE(peer.Read(expected.size()) == expected);
  // The last Send emptied the packet, and one without bytes is refused even on a live connection.
  EXPECT_FALSE(connection->Send(packet));
}

TEST_F(Connections, LeaveKeptPacketsAlone) {
  Connect();
  std::vector<std::shared_ptr<NetPacket>> kept;
  connection->onReceived = [&](const Connection&, const std::shared_ptr<NetPacket>& packet) {
    World::Note("received");
    // Holds on to the first packet only; the others are let go once the listener returns.
    if (kept.empty()) kept.push_back(packet);
  };
  for (uint8_t mark = 1; mark <= 3; ++mark) {
    peer.Write(MakePacket(18, mark));
    Next();
  }
  EXPECT_EQ(kept[0]->Data().back(), 1);
  // The second packet went back to the store, served for the third and went back again, so there
  // is one spare. The first is still held and must not be reused.
  EXPECT_EQ(spares->Count(), 1);
}

TEST_F(Connections, TryTheOtherAddressesOfAHost) {
  // Nobody listens at the first address, and the one at the second doesn't get round to answering.
  const Peer busy("127.0.0.3", peer.Port(), 0);
  std::list<Socket> crowd;
  do {
    // Fills the listener's short queue until a connect no longer succeeds in time. The list keeps
    // the sockets open, since closing them could make room again.
    crowd.emplace_back().Open({"127.0.0.3"}, {});
  } while (crowd.back().Connect(peer.Port(), 20));
  // The name stands for three addresses in this order: one that refuses, one that stays silent and
  // the one where peer listens.
  SetAddresses("game.example", {{"127.0.0.2"}, {"127.0.0.3"}, {"127.0.0.1"}});

  connection->ConnectTimeOut = 20;
  ASSERT_TRUE(connection->Connect("game.example", peer.Port()));
  ASSERT_TRUE(peer.Accept());
  EXPECT_THAT(Next(), ElementsAre("connected"));
  std::vector<std::string> outcomes;
  for (const std::string& line : lines) {
    if (line.find("Connected=") != line.npos || line.find("Error") != line.npos) outcomes.push_back(line);
  }
  // The refusal gives the error line, the silent address gives False when ConnectTimeOut has
  // passed, and the third gives True.
  EXPECT_THAT(outcomes, ElementsAre("[NET_TRACK]: Socket[3] connect Error : Connection refused",
                                    "[NET_TRACK]: Socket[3].Connected=False", "[NET_TRACK]: Socket[3].Connected=True"));
}

TEST_F(Connections, TellOnceThatNobodyIsThere) {
  const int32_t port = Peer().Port();
  ASSERT_TRUE(connection->Connect("127.0.0.1", port));
  EXPECT_THAT(Next(), ElementsAre("disconnected"));
  // A failed connect is told once, not again in each frame.
  EXPECT_THAT(Frame(), IsEmpty());
  EXPECT_THAT(lines, Contains(StartsWith("[NET_TRACK]: Socket[3] connect Error : ")));
  EXPECT_EQ(lines.back(), "[NET_TRACK]: onDisconnected, Id=[3] m_statusCode=[connectFailed]");
}

TEST_F(Connections, RefuseWhatIsNoNewEndpoint) {
  EXPECT_FALSE(connection->Connect("", 5));
  EXPECT_FALSE(connection->Connect("127.0.0.1", 0));
  Connect();
  // Drops the lines of the successful connect, so the one left belongs to the repeated attempt,
  // which mustn't disturb the running connection.
  lines.clear();
  EXPECT_FALSE(connection->Connect("127.0.0.1", peer.Port()));
  Frame();
  EXPECT_THAT(lines, ElementsAre("[NET_TRACK]: Do not repeat connect， Id=[3], Type=[TCP], Host=[127.0.0.1], Port=[" +
                                 std::to_string(peer.Port()) + "]"));
  EXPECT_TRUE(connection->IsConnected());
}

TEST_F(Connections, EndWhenTheNetworkChanges) {
  using Engine::Reachability;
  Reachability& network = Engine::Application::current.reachability;
  network = Reachability::None;
  Connect();
  EXPECT_THAT(Frame(), IsEmpty());
  // Going from no network to some network isn't a change that ends a connection; going from one
  // network to another is.
  network = Reachability::LocalNetwork;
  EXPECT_THAT(Frame(), IsEmpty());
  network = Reachability::MobileData;
  EXPECT_THAT(Frame(), ElementsAre("disconnected"));
  Frame();
  // The line names the network in use before the change, not the new one.
  EXPECT_EQ(lines.back(), "[NET_TRACK]: onDisconnected, Id=[3] oldNetReachability=[LocalNetwork]");
}

TEST_F(Connections, SurviveWhatTheirListenersDo) {
  Connect();
  // The listener disconnects, drops the fixture's reference and throws, all from within Update.
  connection->onReceived = [&](const Connection& from, const std::shared_ptr<NetPacket>&) {
    World::Note("received");
    from->Disconnect();
    connection = nullptr;
    throw Engine::ArgumentError("broken listener");
  };
  peer.Write(MakePacket(18));
  peer.Write(MakePacket(18));
  // Keeps the object alive for the calls below, because the listener sets connection to null.
  const Connection held = connection;
  ASSERT_TRUE(Until([&] {
    held->Update();
    return !connection;
  }));
  held->Update();
  // One note for two packets: after the listener's Disconnect the second isn't delivered. The
  // exception ends up in the log and doesn't leave Update.
  EXPECT_THAT(world.TakeTrace(), ElementsAre("received"));
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), ElementsAre(HasSubstr("broken listener")));
}

}  // namespace
