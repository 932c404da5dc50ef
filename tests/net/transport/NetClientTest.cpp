/*
 * Drives a NetClient frame by frame against a loopback Peer and compares what its callbacks note
 * in the world's trace. Frame() moves the clock, runs Update() and hands back the notes, so a test
 * reads one frame's doings at a time. Tests that depend on the network repeat frames through
 * Until, since the arrival time is unknown, while the timer tests count exact frames. The last
 * test reaches the client, packets and connections from Lua.
 */
#include "net/transport/NetClient.h"

#include <gmock/gmock.h>

#include "engine/device/ClockControl.h"
#include "net/transport/Peer.h"
#include "support/GameWorld.h"
#include "telemetry/Recorded.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Clients : testing::Test {
  std::vector<std::string> Frame(double seconds = 0.1) {
    Engine::ClockControl::BeginFrame(seconds, seconds);
    client.Update();
    return world.TakeTrace();
  }
  static Engine::Callback<void()> Noting(const char* text) {
    return [text] { World::Note(text); };
  }
  GameWorld world;
  NetClient client;
};

TEST_F(Clients, KnowTheirConnectionsByNumber) {
  std::string host = "old";
  int32_t port = 1;
  // Of the connection types only TCP is accepted here; number 1 therefore stays unknown and the
  // calls below show what an unknown number gives.
  EXPECT_FALSE(client.CreateConnection(EConnType::UDP, 1));
  EXPECT_FALSE(client.CreateConnection(EConnType::KCP, 1));
  EXPECT_FALSE(client.Connect(1, "127.0.0.1", 5));
  // A failed lookup still overwrites its outputs: "old" becomes empty and 1 becomes 0, so the
  // joined text is "0".
  EXPECT_FALSE(client.GetHostAndPort(1, host, port));
  EXPECT_EQ(host + std::to_string(port), "0");
  EXPECT_EQ(client.NewPacket(1), nullptr);

  Peer peer;
  EXPECT_TRUE(client.CreateConnection(EConnType::TCP, 4));
  // A number in use is refused, and the connection that holds it goes on serving, as the later
  // Connect shows.
  EXPECT_FALSE(client.CreateConnection(EConnType::TCP, 4));
  client.onConnected = [](int32_t id) { World::Note("connected " + std::to_string(id)); };
  client.onReceived = [](int32_t id, const std::shared_ptr<NetPacket>& packet) {
    World::Note("received " + std::to_string(id) + " " + std::to_string(packet->DataLength()));
  };
  EXPECT_TRUE(client.Connect(4, "127.0.0.1", peer.Port()));
  ASSERT_TRUE(peer.Accept());
  peer.Write(MakePacket(20));
  std::vector<std::string> trace;
  // The two notes may come in one frame or in several, so they are gathered across frames until
  // there are two.
  EXPECT_TRUE(Until([&] {
    for (std::string& text : Frame()) trace.push_back(std::move(text));
    return trace.size() == 2;
  }));
  EXPECT_THAT(trace, testing::UnorderedElementsAre("connected 4", "received 4 20"));
  EXPECT_TRUE(client.IsConnected(4));
  EXPECT_EQ(client.GetPort(4), peer.Port());
}

TEST_F(Clients, ReportWhatHappensToConnections) {
  HoldBehaviourRecords();
  // The temporary Peer closes its listener at the end of this statement, which leaves a port where
  // nobody answers.
  const int32_t port = Peer().Port();
  client.CreateConnection(EConnType::TCP, 4);
  client.onDisconnected = [](int32_t) { World::Note("disconnected"); };
  client.Connect(4, "127.0.0.1", port);
  std::vector<std::string> trace;
  EXPECT_TRUE(Until([&] {
    // The trace is replaced each frame, so the wait ends in the frame whose last note is the
    // disconnect.
    trace = Frame();
    return !trace.empty() && trace.back() == "disconnected";
  }));
  const std::string text =
      "[NET_TRACK]: NetSocketProtocol.OnDisconnected, Id=[4], Type=[TCP], Host=[127.0.0.1], Port=[" +
      std::to_string(port) + "]";
  EXPECT_THAT(HeldBehaviourRecords(), testing::Contains(HasSubstr(text)));
  EXPECT_THAT(MonitorLogText(), HasSubstr("|4|" + text));
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, text));
}

TEST_F(Clients, TrackEverFewerAttemptsWhileAServerIsAway) {
  const int32_t port = Peer().Port();
  client.CreateConnection(EConnType::TCP, 4);
  client.onDisconnected = [](int32_t) { World::Note("disconnected"); };
  // Makes one failing attempt and counts the lines it logged. The log is cleared first so that
  // earlier attempts don't count, and the extra frame lets lines that follow the callback arrive.
  const auto linesOfAttempt = [&] {
    world.log.Clear();
    client.Connect(4, "127.0.0.1", port);
    EXPECT_TRUE(Until([&] { return !Frame().empty(); }));
    Frame();
    return world.log.Texts().size();
  };
  std::vector<int> tracked;
  for (int attempt = 1; attempt <= 40; ++attempt) {
    if (linesOfAttempt() > 0) tracked.push_back(attempt);
  }
  // Only attempts whose number is a power of two are logged, so 40 failures leave six; the next
  // would be 64.
  EXPECT_THAT(tracked, ElementsAre(1, 2, 4, 8, 16, 32));

  Peer peer;
  client.Connect(4, "127.0.0.1", peer.Port());
  ASSERT_TRUE(peer.Accept());
  peer.Write(MakePacket(20));
  // Forty failures went before, so this success is attempt 41. It is logged although 41 is no
  // power of two.
  const std::string back = "[NET_TRACK]: connected at attempt 41";
  EXPECT_TRUE(Until([&] { return Frame(), world.log.Has(Engine::LogType::Error, back); }));
  // The success starts the count afresh: as a 42nd attempt this one would be silent, as the first
  // of a new series it is logged.
  EXPECT_GT(linesOfAttempt(), 0u);
}

TEST_F(Clients, WaitForTimesAndConditions) {
  bool isOpen = false;
  const Engine::Callback<bool()> condition = [&] {
    World::Note("asked");
    return isOpen;
  };
  client.WaitTime(0, Noting("next"), "");
  // The second wait with the tag "main" takes the place of this one, so "replaced" is never noted
  // and each check asks once.
  client.WaitUntil(0.2f, condition, Noting("replaced"), "main");
  client.WaitUntil(0.2f, condition, Noting("open"), "main");
  EXPECT_THAT(Frame(), ElementsAre("next"));
  // Frames last 0.1 seconds and the wait checks every 0.2, so the condition is asked in the second
  // and fourth frames. The third stays silent although isOpen is already true.
  EXPECT_THAT(Frame(), ElementsAre("asked"));
  isOpen = true;
  EXPECT_THAT(Frame(), IsEmpty());
  EXPECT_THAT(Frame(), ElementsAre("asked", "open"));
  // A wait ends once its condition has held; even a whole second later it isn't asked again.
  EXPECT_THAT(Frame(1), IsEmpty());
}

TEST_F(Clients, LetCallbacksChangeTheTimers) {
  // DisconnectAll drops the timers too, so "second" is lost although it was due in this frame. The
  // timer added afterwards still runs within the same Update.
  client.WaitTime(
      0,
      [&] {
        World::Note("first");
        client.DisconnectAll();
        client.WaitTime(0, Noting("new"), "");
      },
      "");
  client.WaitTime(0, Noting("second"), "");
  EXPECT_THAT(Frame(), ElementsAre("first", "new"));

  // An exception from one callback must not keep the later timers from running.
  client.WaitTime(
      0, [] { throw Engine::ArgumentError("broken"); }, "");
  client.WaitTime(0, Noting("after"), "");
  EXPECT_THAT(Frame(), ElementsAre("after"));
}

TEST_F(Clients, AreThereForScripts) {
  // The packet holds 4 + 15 = 19 bytes. Lua strings can't be changed in place, so ReadBytes
  // returns a new one: five bytes, 00 00 00 13 and '0', replace the dots from offset 2. Output
  // parameters such as written, host and port come back as further results.
  const std::string error = world.Scripts().Run(R"(
    local packet = NetPacket()
    packet:WriteInt32(19) packet:WriteBytes('0123456789abcde')
    local bytes = packet:ReadBytes('........', 2, 5)
    assert(bytes == '..\0\0\0\x130.', bytes)
    assert(packet:ReadString(100) == nil and packet.DataLength == 19)

    local received = NetPacket()
    packet.readIndex = 0
    local all = packet:ReadBytes(('.'):rep(19), 0, 19) .. 'next'
    local ok, written = received:Recv(all, 0, #all)
    assert(ok and written == 19 and received:IsRecvComplete())

    local client = NetClient()
    assert(client:CreateConnection(EConnType.TCP, 2) and client:NewPacket(2).DataLength == 0)
    local ok, host, port = client:GetHostAndPort(5)
    assert(ok == false and host == '' and port == 0)
    client:WaitUntil(0, function() return true end, function() called = true end, 'tag')
    client:Update()

    assert(not UDPConnection(1):IsConnected() and KCPConnection(1):NewPacket() == nil)
    assert(TCPConnection(1, nil):NewPacket().DataLength == 0)
    local connection = TCPConnection(7)
    connection.onLog = function(from, line) said = from.Id .. line end
    connection:Connect('', 1) connection:Update())",
                                                "test");
  EXPECT_EQ(error, "");
  EXPECT_EQ(world.Scripts().Global("called"), Engine::Value(true));
  // The 7 is the connection's Id, which the script puts before the line that onLog hands over.
  EXPECT_EQ(world.Run("return said"), "7[NET_TRACK]: can not connect Host=[], Port=[1]");
}

}  // namespace
