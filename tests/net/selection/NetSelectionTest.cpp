/*
 * Checks how NetSelectionMgr builds a list of endpoints from a configuration, measures them, ranks
 * them and hands them out one after another. Some tests call CheckNetWorkThread directly and then
 * step the world once before they read the ranking; others start a pass through
 * CheckAndUpdateNetWorkSelection and wait for has_finish. The manager's state is static, so tests
 * set or clear the parts they depend on themselves.
 */
#include "net/selection/NetSelectionMgr.h"

#include <gmock/gmock.h>

#include <chrono>

#include "core/account/ServerState.h"
#include "core/account/UrlReplaceModel.h"
#include "core/bus/Manager.h"
#include "core/files/CrashSink.h"
#include "core/settings/Const.h"
#include "engine/device/Files.h"
#include "engine/values/Format.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "net/transport/Peer.h"
#include "net/transport/Socket.h"
#include "server/GameServer.h"
#include "support/GameWorld.h"
#include "support/HttpServer.h"
#include "support/Repository.h"
#include "telemetry/Recorded.h"

using namespace MV::NetSelection;
using testing::ElementsAre;
using testing::IsEmpty;
using Mgr = NetSelectionMgr;

namespace {

int32_t ClosedPort() {
  // Cuts the port from an address of the form host:port at its last colon.
  const std::string address = ClosedAddress();
  return std::stoi(address.substr(address.rfind(':') + 1));
}

struct Selection : testing::Test, CrashSink {
  Selection() {
    Const::IS_RELEASE = false;
    HoldBehaviourRecords();
    Manager::MakeManagerObj();
    Mgr::Init("somewhere");
  }
  // Runs before the members are destroyed, so the manager goes while the world is still there.
  ~Selection() override { Manager::DestroyManagerObj(); }
  void ReportException(const std::exception& error, std::string_view message) override {
    exceptions.push_back(std::string(message) + ": " + error.what());
  }

  struct Place {
    std::string name;
    int32_t port;
    std::string domain = "127.0.0.1";
  };
  // A configuration in which all regions have these places.
  static std::string Config(const std::vector<Place>& places, int32_t attempts = 1) {
    std::string groups, names;
    for (const Place& place : places) {
      // Both texts grow together, so one check serves for both commas: two places A and B give the
      // names "A","B".
      if (!names.empty()) groups += ',', names += ',';
      groups += Engine::Format(R"("{0}":{{"domain":"{1}","port":"{2}"}})", place.name, place.domain, place.port);
      names += '"' + place.name + '"';
    }
    // Doubled braces stand for single ones in the result. Only "default" is listed under the
    // countries, and the port is written as a text.
    return Engine::Format(
        R"({{"dev":{{"net_group":{{{0}}},"country_conf":{{"default":[{1}]}},"net_refresh":{{"interval":60,"req_count":{2}}}}}}})",
        groups, names, attempts);
  }
  static std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const NetSelectionResult& result : Mgr::GetNetSelectionResultList()) names.push_back(result.m_net_name);
    return names;
  }
  // Steps without game time, so waiting doesn't use up the interval. It returns after one step if
  // no pass is running, which MeasuresFromTimeToTime uses to show that none was begun.
  bool WaitForPass() {
    return Until([&] {
      world.Step(1, 0);
      return Mgr::has_finish;
    });
  }

  GameWorld world;
  std::vector<std::string> exceptions;
  // Declared last, so the sink is unplugged before the vector it fills is destroyed.
  ScopedPort<CrashSink> plug{this};
};

TEST_F(Selection, RanksEndpointsByTheirAnswers) {
  // The two ports answer with delays of 40 and 5 milliseconds. Over two attempts that is at least
  // 80 for A and 10 for B, so B must overtake A.
  const GameServer server(InRepository("server"), {{0, 40}, {0, 5}});
  const std::vector<Place> places = {{"A", server.Port(0)}, {"B", server.Port(1)}, {"C", ClosedPort()}};
  Mgr::InitConfig(Config(places, 2));
  Mgr::has_init_config = true;
  Mgr::InitPingPackage();
  Mgr::GeneralNetworkTestList("somewhere");
  EXPECT_THAT(Names(), ElementsAre("A", "B", "C"));

  const auto begin = std::chrono::steady_clock::now();
  // Runs the pass on the test's own thread and returns when it is over. The measured times are
  // looked at only after the step that follows.
  Mgr::CheckNetWorkThread({Mgr::m_config, Mgr::GetNetSelectionResultList()});
  EXPECT_GE(std::chrono::steady_clock::now() - begin, std::chrono::seconds(4));
  world.Step();

  EXPECT_THAT(Names(), ElementsAre("B", "A", "C"));
  const auto results = Mgr::GetNetSelectionResultList();
  EXPECT_GE(results[0].m_socket_send_time, 10);
  EXPECT_GE(results[1].m_socket_send_time, 80);
  EXPECT_GT(results[1].m_socket_connect_time, 0);
  // Nothing answered at C, so its total is 0. That means no measurement rather than the fastest
  // one, and C ranks last.
  EXPECT_EQ(results[2].total_time(), 0);
  const std::string file = Engine::Files::ReadText(world.folder / "NetSelectionResult/dev/net_selection_result.json");
  EXPECT_EQ(file, Engine::ToJson(*Mgr::m_result_obj) + "\n");
  ASSERT_EQ(HeldBehaviourRecords().size(), 1u);
  // In the record the JSON is a text within JSON; without the backslashes it equals the file,
  // apart from the newline at the file's end.
  EXPECT_THAT(Engine::Replace(HeldBehaviourRecords()[0], "\\", ""),
              testing::HasSubstr(file.substr(0, file.size() - 1)));

  // Goes through the ranking from the best and starts over after the last: B, A, C and B again.
  for (const Place& place : {places[1], places[0], places[2], places[1]}) {
    std::string host;
    int32_t port = 0;
    Mgr::GetNextEndPoint(host, port);
    EXPECT_EQ(port, place.port);
    EXPECT_EQ(host, "127.0.0.1");
    EXPECT_EQ(Mgr::CurNetName(), place.name);
  }

  // The next start begins with what this one found, as long as the endpoints are the same.
  Mgr::m_result_obj = nullptr;
  Mgr::Init("somewhere");
  EXPECT_THAT(Names(), ElementsAre("B", "A", "C"));
  Mgr::has_init_config = true;
  Mgr::GeneralNetworkTestList("somewhere");
  EXPECT_THAT(Names(), ElementsAre("B", "A", "C"));
  // C now has another port, so the saved ranking no longer fits and the order of the configuration
  // returns.
  Mgr::InitConfig(Config({{"A", places[0].port}, {"B", places[1].port}, {"C", 1}}));
  Mgr::GeneralNetworkTestList("somewhere");
  EXPECT_THAT(Names(), ElementsAre("A", "B", "C"));
}

TEST_F(Selection, FailedAttemptsLeaveTheTimesAsTheyWere) {
  SetAddresses("nowhere.example", {});
  Peer peer;
  Mgr::m_result_obj = std::make_shared<NetSelectionResultObj>();
  // The last two numbers are the times from before. They add up to 15 for closed, 3 for unknown
  // and 7 for silent, and this order must survive a pass in which nothing succeeds. The entry
  // without a port comes last although its 9 is less than 15.
  Mgr::m_result_obj->result_list = {{"closed", "127.0.0.1", ClosedPort(), 7, 8},
                                    {"unknown", "nowhere.example", 80, 1, 2},
                                    {"silent", "127.0.0.1", peer.Port(), 3, 4},
                                    {"no port", "127.0.0.1", 0, 0, 9}};
  // The pass blocks the test's thread, so the peer needs one of its own to accept the connection.
  std::thread gateway([&] {
    peer.Accept();
    peer.Hang();
  });
  Mgr::CheckNetWorkThread({Mgr::m_config, Mgr::GetNetSelectionResultList()});
  gateway.join();
  world.Step();
  EXPECT_THAT(Names(), ElementsAre("unknown", "silent", "closed", "no port"));
  EXPECT_EQ(Mgr::GetTopSelectResult().total_time(), 3);
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "[Error IPAddress]"));
}

TEST_F(Selection, MeasuresFromTimeToTime) {
  const std::string config = Config({{"A", ClosedPort()}});
  // The first pass comes within these 30 seconds. Each finished pass leaves one record, so the
  // number of records counts the passes.
  Mgr::CheckAndUpdateNetWorkSelection("somewhere", config);
  world.Step(30, 1);
  ASSERT_TRUE(WaitForPass());
  EXPECT_EQ(HeldBehaviourRecords().size(), 1u);
  Mgr::CheckAndUpdateNetWorkSelection("somewhere", config);  // which begins anew
  world.Step(1, 0);
  ASSERT_TRUE(WaitForPass());
  EXPECT_EQ(HeldBehaviourRecords().size(), 2u);
  // 59 seconds are less than the interval of 60, and the 1.5 that follow take it to 60.5, which
  // starts the third pass.
  world.Step(59, 1);
  ASSERT_TRUE(WaitForPass());
  EXPECT_EQ(HeldBehaviourRecords().size(), 2u);
  world.Step(1, 1.5);
  ASSERT_TRUE(WaitForPass());
  EXPECT_EQ(HeldBehaviourRecords().size(), 3u);
}

TEST_F(Selection, AnIntervalOfZeroDoesNotMeasureAllTheTime) {
  const std::string config = Engine::Replace(Config({{"A", ClosedPort()}}), "\"interval\":60", "\"interval\":0");
  Mgr::CheckAndUpdateNetWorkSelection("somewhere", config);
  world.Step(1, 0);
  ASSERT_TRUE(WaitForPass());
  // Nine more seconds at an interval of zero bring no second pass, so the manager must keep a
  // longer pause of its own.
  world.Step(9, 1);
  ASSERT_TRUE(WaitForPass());
  EXPECT_EQ(HeldBehaviourRecords().size(), 1u);
}

TEST_F(Selection, APassThatBreaksIsReported) {
  // The record of the ranking asks for the meta version.
  struct Broken : ServerState {
    std::string MetaVersion() override { throw Engine::InputOutputError("broken record"); }
  } broken;
  // Declared after broken, so it is unplugged before the object it points to is gone.
  const ScopedPort<ServerState> brokenPlug(&broken);
  Mgr::has_finish = false;
  // There are no endpoints to measure, so the failure can only come from the record at the end.
  // The flag, cleared by hand above, must still be set again, since waiting for a pass depends on
  // it.
  Mgr::CheckNetWorkThread({});
  world.Step();
  EXPECT_THAT(exceptions, ElementsAre("[NetSelection.CheckNetWorkThread] Error: broken record"));
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "[NetSelection.CheckNetWorkThread] Error"));
  EXPECT_TRUE(Mgr::has_finish);
}

TEST_F(Selection, ARestartEndsThePass) {
  Peer silent;
  const std::string config = Config({{"A", silent.Port()}});
  // The second round shows that a new manager can start a pass after one that was cut short.
  for (int start = 0; start < 2; ++start) {
    Mgr::CheckAndUpdateNetWorkSelection("somewhere", config);
    world.Step(1, 0);
    EXPECT_FALSE(Mgr::has_finish);
    ASSERT_TRUE(silent.Accept());
    // Some of the request has arrived, so the pass is now waiting for an answer that the peer
    // never sends.
    EXPECT_EQ(silent.Read(4).size(), 4u);
    Manager::DestroyManagerObj();
    EXPECT_TRUE(Mgr::has_finish);
    while (!silent.Read(100).empty()) continue;  // its thread hangs up
    Manager::MakeManagerObj();
  }
  // A pass that was ended early must not deliver its record later either.
  world.Step(3);
  EXPECT_THAT(HeldBehaviourRecords(), IsEmpty());
}

TEST_F(Selection, OffersWhatTheRegionHas) {
  Mgr::has_init_config = true;
  const auto offered = [&](const std::string& regions, const std::string& region) {
    // Clears the list of the call before, so each case starts without one.
    Mgr::m_result_obj = nullptr;
    Mgr::InitConfig(R"({"dev":{"net_group":{"a":{"domain":"x","port":"1"},"b":{"domain":"y","port":"2"}},)"
                    R"("country_conf":)" +
                    regions + "}}");
    Mgr::GeneralNetworkTestList(region);
    return Names();
  };
  // The order is that of the region's list, and "c", which is no known endpoint, is skipped. A
  // region that isn't listed gets the default.
  EXPECT_THAT(offered(R"({"FR":["b","c","a"],"default":["a"]})", "FR"), ElementsAre("b", "a"));
  EXPECT_THAT(offered(R"({"FR":["b"],"default":["a"]})", "DE"), ElementsAre("a"));
  EXPECT_THAT(offered(R"({"FR":["c"]})", "FR"), IsEmpty());
  std::string host = "before";
  int32_t port = 5;
  // With an empty list both outputs are overwritten, with an empty host and port 0, instead of
  // keeping what the caller had in them.
  Mgr::GetServerEndPoint(host, port);
  EXPECT_EQ(host, "");
  EXPECT_EQ(port, 0);
  EXPECT_FALSE(world.log.Has(Engine::LogType::Error, "[Error Config]"));
  // A region without a list and without a default is an error in the log, unlike a list in which
  // no name is known.
  EXPECT_THAT(offered(R"({"FR":["b"]})", "DE"), IsEmpty());
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "[Error Config]"));
}

TEST_F(Selection, DamagedConfigurationsChangeNothing) {
  Mgr::InitConfig(Config({{"A", 5}}, 3));
  // Missing domain, missing port, a port that is no number, and a refresh section with one of its
  // two values missing. The last case has a valid group in front, so applying the parts as they
  // are read would already have replaced A.
  for (const char* section : {R"({"net_group":{"b":{"port":"2"}}})", R"({"net_group":{"b":{"domain":"y"}}})",
                              R"({"net_group":{"b":{"domain":"y","port":"2x"}}})", R"({"net_refresh":{"interval":5}})",
                              R"({"net_group":{"b":{"domain":"y","port":"2"}},"net_refresh":{"req_count":5}})"}) {
    EXPECT_THROW(Mgr::InitConfig(std::string(R"({"dev":)") + section + "}"), Engine::Error) << section;
    EXPECT_EQ(Mgr::m_config.m_req_count, 3);
    EXPECT_TRUE(Mgr::m_config.net_group_dic.Find("A"));
  }
  EXPECT_THROW(Mgr::InitConfig("none"), Engine::Error);
  // An empty object isn't damaged: it resets the values to the defaults of 10 attempts and 600
  // seconds.
  Mgr::InitConfig("{}");
  EXPECT_EQ(Mgr::m_config.m_req_count, 10);
  EXPECT_EQ(Mgr::m_config.m_interval, 600);
}

TEST_F(Selection, IsThereForScripts) {
  world.SetGlobal("config", Config({{"A", 5, "x"}, {"B", 6, "y"}}));
  world.Run(
      "local mgr = MV.NetSelection.NetSelectionMgr "
      "mgr.CheckAndUpdateNetWorkSelection('somewhere', config) "
      "local top = mgr.GetTopSelectResult() "
      "mgr.m_result_obj.result_list[1].m_socket_connect_time = 2.5 "
      "local host, port = mgr.GetServerEndPoint() "
      "result = host .. port .. mgr.CurNetName .. top.m_domain .. tostring(top.is_available) .. "
      "mgr.GetNetSelectionResultList()[1].total_time .. mgr.m_config.net_group_dic['B'].port");
  // Host, port and name are written without gaps, and either endpoint is accepted there. The end
  // is the total of 2.5 followed by the port 6 of B; the list index 1 counts from zero.
  EXPECT_THAT(world.Run("return result"), testing::AnyOf("x5Axfalse2.56", "y6Bxfalse2.56"));
}

}  // namespace
