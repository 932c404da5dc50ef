/*
 * Drives a NetSocket, and the AsynchronousClient by itself, over real loopback connections against
 * a scripted Peer or a GameServer. The fixture's callbacks append to two vectors, and tests wait
 * by stepping the world and calling OnUpdate until those vectors show what they expect. A package
 * can only be exchanged after Connect and the kConnected status, so most of the flow is connect,
 * wait, add packages, wait for answers.
 */
#include "net/legacy/NetSocket.h"

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "core/account/UtilUserData.h"
#include "net/driver/NetSocketProtocol.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/client_netio_protocol.pb.h"
#include "net/selection/NetSelectionMgr.h"
#include "net/transport/Peer.h"
#include "server/GameServer.h"
#include "support/GameWorld.h"
#include "support/Repository.h"
#include "telemetry/Recorded.h"

using MV::NetSelection::NetSelectionMgr;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int32_t kClosed = 0, kConnecting = 1, kConnected = 2, kError = 3;

struct OlderSocket : testing::Test {
  OlderSocket() {
    socket.SetNetStatusEventCallback([this](int32_t status) { statuses.push_back(status); });
    socket.SetPackageReceiveCallback([this](int32_t seq, const std::shared_ptr<Package>& package) {
      received.emplace_back(seq, package->m_response_list.size());
    });
    socket.Init();
  }

  // The world moves one frame first, then the socket is updated. With the default of 0 seconds
  // game time stands still, so waiting in a loop doesn't bring a timed reconnect any nearer.
  void Step(double seconds = 0) {
    world.Step(1, seconds);
    socket.OnUpdate();
  }
  // Looks only at the latest status and checks before stepping, so a status that is already there
  // costs no frame. One that is overtaken by another within a single step is missed.
  bool UntilStatus(int32_t status) {
    return Until([&] {
      if (statuses.empty() || statuses.back() != status) Step();
      return !statuses.empty() && statuses.back() == status;
    });
  }
  static std::shared_ptr<Package> MakePackage(const std::string& command) {
    NetReq request(command, 2003, 0);
    return std::make_shared<Package>(request);
  }

  GameWorld world;
  std::vector<int32_t> statuses;
  std::vector<std::pair<int32_t, size_t>> received;  // numbers, and how many answers came with them
  // Declared last, so it is destroyed first, while the vectors its callbacks write to still exist.
  NetSocket socket{"old", std::make_shared<NetSocketHeartbeat>()};
};

TEST_F(OlderSocket, MakesTheServerWaitForAGameThatTakesNothing) {
  Peer peer;
  socket.Connect(false, "127.0.0.1", peer.Port());
  ASSERT_TRUE(peer.Accept());
  ASSERT_TRUE(UntilStatus(kConnected));
  // Set on the server thread and read on the test's, hence atomic.
  std::atomic<bool> isWritten = false;
  std::thread server([&] {
    // 400 packets of 100,000 bytes are 40 MB, meant to be more than the connection buffers while
    // nobody steps the socket. The writer then blocks, which the check after 300 ms relies on.
    for (int i = 0; i < 400; ++i) peer.Write(MakePacket(100'000));
    isWritten = true;
  });
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  EXPECT_FALSE(isWritten);
  // An EXPECT rather than an ASSERT: returning here would destroy a thread that was not joined,
  // which terminates the program.
  EXPECT_TRUE(Until([&] {
    Step();
    return isWritten.load();
  }));
  socket.Disconnect();  // should it still wait
  server.join();
}

TEST_F(OlderSocket, TriesTheAddressesInTurn) {
  const GameServer server(InRepository("server"));
  SetAddresses("three.example", {{"127.0.0.2"}, {"127.0.0.1"}, {"127.0.0.3"}});
  AsynchronousClient client("old");
  client.Init("three.example", server.Port());
  // Reconnect reports Connecting at once, and the outcome shows up while the world is stepped. The
  // returned text is the address tried, with " connected" added on success.
  const auto connect = [&] {
    client.Reconnect();
    EXPECT_EQ(client.Status(), SocketStatus::Connecting);
    EXPECT_TRUE(Until([&] {
      world.Step(1, 0);
      return client.Status() != SocketStatus::Connecting;
    }));
    return *UtilUserData::SoctetIp + (client.Status() == SocketStatus::Connected ? " connected" : "");
  };
  // Only the second address answers. Each Reconnect moves on by one, after a success as well as
  // after a failure, and starts over behind the third.
  for (const char* address : {"127.0.0.2", "127.0.0.1 connected", "127.0.0.3", "127.0.0.2", "127.0.0.1 connected"}) {
    EXPECT_EQ(connect(), address);
  }
  // The turn stood at the second address, so the third would be next. Going to another host and
  // back starts the list from its beginning.
  client.Init("127.0.0.1", server.Port());
  client.Init("three.example", server.Port());
  EXPECT_EQ(connect(), "127.0.0.2");
  SetAddresses("nowhere.example", {});
  client.Init("nowhere.example", server.Port());
  connect();
  EXPECT_EQ(client.Status(), SocketStatus::Error);
  EXPECT_TRUE(
      world.log.Has(Engine::LogType::Log, "old[AsynchronousSocket]dns exception!can not parse host : nowhere.example"));
}

TEST_F(OlderSocket, CarriesPackagesOneByOne) {
  GameServer server(InRepository("server"));
  server.RecordRequests();
  socket.Connect(true, "127.0.0.1", server.Port());
  socket.OnUpdate();
  // A Connect during a running one is refused with an error line and adds no status, which is why
  // exactly two statuses are expected below.
  socket.Connect(true, "127.0.0.1", server.Port());
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "old[NetSocket]No need connect, cur state is: Connecting"));
  ASSERT_TRUE(UntilStatus(kConnected));
  EXPECT_THAT(statuses, ElementsAre(kConnecting, kConnected));
  EXPECT_TRUE(NetSocketProtocol::GetWaitRequestByCommand("heart_beat"));

  const auto begin = std::chrono::steady_clock::now();
  const std::shared_ptr<Package> packages[] = {MakePackage("init"), MakePackage("login_get"), MakePackage("init")};
  socket.AddPackage(1, packages[0]);
  socket.AddPackage(2, packages[1]);
  socket.AddPackage(3, packages[2]);
  socket.RemovePackage(3);
  // Key 2 is still queued, so adding it again throws although the package is a different one.
  EXPECT_THROW(socket.AddPackage(2, packages[2]), Engine::DuplicateKey);
  ASSERT_TRUE(Until([&] {
    Step();
    return received.size() == 2;
  }));
  EXPECT_GE(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(10));
  // The receive callback reports the number inside the package's request, not the keys 1 and 2
  // that AddPackage was given.
  const auto seq = [](const auto& package) { return static_cast<int32_t>(package->m_request->seq()); };
  EXPECT_THAT(received, ElementsAre(std::pair(seq(packages[0]), 1), std::pair(seq(packages[1]), 1)));
  // Package 3 was removed before any step, so the server never hears of it.
  EXPECT_EQ(server.Received().size(), 2u);
}

TEST_F(OlderSocket, LeavesNoConnectionBehind) {
  Peer peer;
  {
    AsynchronousClient client("old");
    client.Init("127.0.0.1", peer.Port());
    client.Reconnect();
    ASSERT_TRUE(peer.Accept());
  }
  // An empty read means the other side has closed, which destroying the client must bring about.
  // The step afterwards gives anything the client had left with the world a chance to run without
  // it.
  EXPECT_THAT(peer.Read(1), IsEmpty());
  world.Step();
}

TEST_F(OlderSocket, TakesPacketsUpToTheirLimit) {
  Peer peer;
  socket.Connect(false, "127.0.0.1", peer.Port());
  ASSERT_TRUE(peer.Accept());
  ASSERT_TRUE(UntilStatus(kConnected));
  // Full of empty answers, and cut inside its header.
  const std::vector<uint8_t> largest = MakePacket(131072);
  peer.Write(std::span(largest).first(7));
  Step();
  peer.Write(std::span(largest).subspan(7));
  ASSERT_TRUE(Until([&] {
    Step();
    return !received.empty();
  }));
  // The 17 bytes of header leave 131,055 of 131,072 bytes, and an empty answer takes 5, which
  // makes 26,211 answers.
  EXPECT_THAT(received, ElementsAre(std::pair(0, 26211)));

  // Only a header is sent, claiming one byte more than the limit. The socket has to refuse it by
  // the length alone, without waiting for a body.
  std::vector<uint8_t> header(17);
  WriteBigEndian(header.data(), 131073);
  peer.Write(header);
  ASSERT_TRUE(UntilStatus(kClosed));
  EXPECT_TRUE(world.log.Has(Engine::LogType::Log,
                            "old[AsynchronousSocket]receive callback Exception!a packet of 131073 bytes"));
}

TEST_F(OlderSocket, ConnectsAgainByItself) {
  const GameServer server(InRepository("server"));
  NetSelectionMgr::m_result_obj = std::make_shared<MV::NetSelection::NetSelectionResultObj>();
  NetSelectionMgr::m_result_obj->result_list = {{"good", "127.0.0.1", server.Port()}};
  // Port 0 can't be connected to. After the failure the socket has already taken over the endpoint
  // from the selection's result list, as Port shows.
  socket.Connect(false, "127.0.0.1", 0);
  ASSERT_TRUE(UntilStatus(kError));
  EXPECT_THAT(MonitorLogText(), testing::ContainsRegex(R"(\[101\][0-9]+\|[0-9]+\|127\.0\.0\.1:0)"));
  EXPECT_EQ(NetSocket::Port(), server.Port());
  // After exactly 3 seconds it still rests in the error state; the next 0.1 seconds take it past
  // the wait and it connects.
  Step(3);
  EXPECT_EQ(statuses.back(), kError);
  Step(0.1);
  ASSERT_TRUE(UntilStatus(kConnected));

  socket.Disconnect();
  EXPECT_EQ(statuses.back(), kClosed);
  statuses.clear();
  // A Disconnect that was asked for must not be followed by a reconnect, even after ten seconds,
  // well beyond the wait above.
  for (int i = 0; i < 10; ++i) Step(1);
  EXPECT_THAT(statuses, IsEmpty());
  EXPECT_FALSE(socket.IsConnected());
}

TEST_F(OlderSocket, IsThereForScripts) {
  const GameServer server(InRepository("server"));
  world.SetGlobal("port", server.Port());
  // The callbacks use the global request, which is assigned after they are set but before Connect,
  // so it exists when they first run. Status 2 is kConnected. The result joins "true" for the
  // matching number with the return code 0.
  world.Run(
      "socket = NetSocket('lua', NetSocketHeartbeat()) socket:Init() "
      "socket:SetPackageReceiveCallback(function(seq, package) "
      "result = tostring(seq == request.m_seq_num) .. package.m_response_list[0].ret_code end) "
      "socket:SetNetStatusEventCallback(function(status) "
      "if status == 2 then socket:AddPackage(request.m_seq_num, Package(request)) end end) "
      "request = NetReq('init', 2005, 1) "
      "socket:Connect(false, '127.0.0.1', port)");
  ASSERT_TRUE(Until([&] {
    world.Step(1, 0);
    EXPECT_EQ(world.Scripts().Run("socket:OnUpdate()", "test"), "");
    return !world.Scripts().Global("result").IsNull();
  }));
  EXPECT_EQ(world.Run("return result"), "true0");
}

}  // namespace
