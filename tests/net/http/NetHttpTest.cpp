/*
 * Checks requests over HTTP from the queue to the callback, and the parser of their answers. Ask
 * queues a package, the world's frames send it and read the answer, and the callback collects the
 * finished package in "received". Most tests answer from a fake server whose reply is the member
 * "answer"; while that is empty, requests stay open until they time out. The last ones cover the
 * player's public address, which is fetched in the background, and the use from scripts.
 */
#include "net/http/NetHttp.h"

#include <gmock/gmock.h>

#include "core/account/UtilUserData.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/CryptCompress.h"
#include "core/cipher/Secrets.h"
#include "engine/device/WebControl.h"
#include "net/transport/Peer.h"
#include "server/GameServer.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The plain header, behind the blank that every answer begins with.
constexpr const char* kHeader = R"( {"ret_code":0,"ret_time_s":1700000000})";

// The last number in the brackets is the content's size in bytes. Section("hero", "abc") gives
// "[hero:0:5:0:3]#########abc", which is 26 bytes and may itself be the content of an outer
// section.
std::string Section(const std::string& name, const std::string& content, int enciphered = 0) {
  return "[" + name + ":0:5:" + std::to_string(enciphered) + ":" + std::to_string(content.size()) + "]#########" +
         content;
}
// The enciphered text stands in quotes, and the section's size includes them.
std::string Enciphered(const std::string& name, const std::string& content) {
  std::string text;
  CryptCompress::EncryptContent(content, text);
  return Section(name, '"' + text + '"', 1);
}

struct Http : testing::Test {
  Http() {
    // Reads the member at the time of the call, so a test can change the answer while a request is
    // open.
    Engine::WebControl::SetFake("http://server/", [this](const Engine::WebCall&) { return answer; });
    Engine::WebControl::SetFake(Secrets::Get("addresses.publicAddress"), {200, R"({"ip":"10.1.2.3"})"});
    Manager::MakeManagerObj();
    NetHttp::Init();
    NetHttp::SetPackageReceiveCallback([this](int32_t seq, const std::shared_ptr<HttpPackage>& package) {
      // The callback gets the number separately, and it has to be the package's own.
      EXPECT_EQ(seq, package->m_seq);
      received.push_back(package);
    });
  }
  ~Http() override {
    NetHttp::ClearPackage();
    // The callback refers to this fixture, so it must not outlive it.
    NetHttp::SetPackageReceiveCallback({});
    Manager::DestroyManagerObj();
  }

  static std::shared_ptr<HttpPackage> Ask(const std::string& address = "http://server/?key=5", int32_t seq = 1) {
    auto package = std::make_shared<HttpPackage>();
    package->m_url = address;
    package->m_time_out = 15;
    package->m_seq = seq;
    // The package is filled in before it is queued, because the frames take the address and time
    // limit from it.
    NetHttp::AddPackage(package);
    return package;
  }
  // "hero=abc " for each table of the answer, behind its code or error.
  std::string Read(const std::string& body) {
    answer = {200, body};
    const auto package = Ask();
    // Three frames are enough to send the request, read the fake answer and call back.
    world.Step(3);
    std::string text = package->m_error.empty() ? std::to_string(package->m_ret_code) : package->m_error;
    for (const TableDataNode& table : package->m_data_list) {
      text += " " + table.m_table_name + "=" + std::string(table.m_data.begin(), table.m_data.end());
    }
    return text;
  }

  GameWorld world;
  std::optional<Engine::WebAnswer> answer;
  std::vector<std::shared_ptr<HttpPackage>> received;
};

// The outer sections are opened in turn, and a later table replaces an earlier one of the same
// name in its place. What follows a zero byte is ignored. With an error code the tables count only
// if refresh_code is set.
TEST_F(Http, AnswersBringTables) {
  const std::string scenario = kHeader + std::string("[all:0:5:0:26]#########[hero:0:5:0:3]#########abc");
  // The header has 39 bytes, the outer section's head 23 and its content 26, which makes 88.
  ASSERT_EQ(scenario.size(), 88u);
  const std::string hero = Section("hero", "abc"), item = Section("item", "[x]"), late = Section("hero", "new");
  const std::string large(300'000, 'x');
  const std::pair<std::string, std::string> cases[] = {
      {scenario, "0 hero=abc"},
      {kHeader + Section("all", hero + item) + Section("more", late), "0 hero=new item=[x]"},
      {kHeader + Enciphered("all", hero) + Section("more", item), "0 hero=abc item=[x]"},
      {kHeader + Enciphered("all", Section("hero", large)), "0 hero=" + large},
      {kHeader + Section("all", hero) + std::string(1, '\0') + "[broken]", "0 hero=abc"},
      {kHeader, "0"},
      {R"( {"ret_code":5})", "5"},
      {R"( {"ret_code":5,"ret_time_s":1})" + Section("all", hero), "5"},
      {R"( {"ret_code":5,"refresh_code":1,"ret_time_s":1})" + Section("all", hero), "5 hero=abc"},
  };
  // Only the start of the body is shown on failure, as one of them has 300,000 characters.
  for (const auto& [body, result] : cases) EXPECT_EQ(Read(body), result) << body.substr(0, 200);
  // Every answer has to call back exactly once.
  EXPECT_EQ(received.size(), std::size(cases));
}

// Each case has a body, what Read returns and the line that must be logged. Damage to the header
// or an outer section fails the whole answer, whereas damage within a section costs only that
// section. The size 9223372036854775807 is the largest of 64 bits, so adding an offset to it would
// overflow; it has to be refused like any other that exceeds the data.
TEST_F(Http, DamagedAnswersSayWhatIsWrong) {
  const std::string good = Section("all", Section("hero", "abc"));
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"", "PARSE_NULL", "parse http data error:PARSE_NULL"},
      {R"({"ret_code":0,"ret_time_s":1})", "HEADER_NULL", "parse http data error:HEADER_NULL"},
      {" {ret_code}", "HEADER_NULL", "parse http data error:HEADER_NULL"},
      {R"( {"ret_time_s":1})", "NO_RET_CODE", "parse http data error:NO_RET_CODE"},
      {R"( {"ret_code":5,"refresh_code":1})", "NO_RET_TIME", "parse http data error:NO_RET_TIME"},
      {kHeader + std::string("[a:0:5:0]"), "PARSE_NULL", "data header error:<a:0:5:0>, start_idx=39, count=47"},
      {kHeader + std::string("[a:0:5:x:1]"), "PARSE_NULL", "string split failed: FORMAT_ERR"},
      {kHeader + std::string("[a:0:5:0:-1]#########abc"), "PARSE_NULL", "string split failed: DATA_OUT_OF_INDEX"},
      {kHeader + std::string("[a:0:5:0:4]#########abc"), "PARSE_NULL", "string split failed: DATA_OUT_OF_INDEX"},
      {kHeader + std::string("[a:0:5:0:9223372036854775807]#########abc"), "PARSE_NULL",
       "string split failed: DATA_OUT_OF_INDEX"},
      {kHeader + std::string("[a:0:5:1:1]#########abc"), "PARSE_NULL", "string split failed: DATA_OUT_OF_INDEX"},
      // Sections inside may be damaged: the others count.
      {kHeader + Section("bad", "[x:0:5:0:9]") + good, "0 hero=abc",
       "DataManager string split failed: [bad]  DATA_OUT_OF_INDEX"},
      {kHeader + Section("bad", "\"####\"", 1) + good, "0 hero=abc", "decrypt failed: [bad]  -1"},
  };
  std::vector<std::string> uploads;
  MsgManager::AddListener("system:action_send_operate_log", [&](const Engine::Table& parameters) {
    uploads.push_back(parameters.Get("log_content").Text());
  });
  for (const auto& [body, result, line] : cases) {
    // A line of an earlier case must not pass for this one's.
    world.log.Clear();
    EXPECT_EQ(Read(body), result) << body;
    EXPECT_TRUE(world.log.Has(Engine::LogType::Error, line)) << line;
  }
  // Only the failed decryption is uploaded. Its length is 4 and not 6, as the quotes are taken off
  // first.
  EXPECT_THAT(uploads, ElementsAre("[decrypt content error], code:0, refresh_code:0, seq:1, data_len:4, ret:-1"));
}

// Every kind of failure has to reach the callback: a timeout, an HTTP error, an address that is no
// web address, and an empty one.
TEST_F(Http, RequestsThatFailEndAll) {
  const auto late = Ask("http://server/?key=5", 1);
  world.Step(1, 0);
  // Exactly 15 seconds have passed, which is still within the limit.
  world.Step(15, 1);
  EXPECT_THAT(received, IsEmpty());
  world.Step(1, 0.5);  // now it is noticed
  EXPECT_THAT(received, IsEmpty());
  // The package is handed over one frame after the timeout is noticed, so its cost is 16 seconds
  // although the limit is 15.
  world.Step(1, 0.5);
  EXPECT_THAT(received, ElementsAre(late));
  EXPECT_TRUE(late->m_is_time_out);
  EXPECT_EQ(late->m_ret_code, 10000);
  EXPECT_EQ(late->m_time_cost, 16);
  // What follows the question mark is hidden in the log, since parameters can be private.
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "16:[Net error]: http://server/?*** , err=  , time_out= True"));

  answer = {500, "broken"};
  const std::string file = "file://" + (world.folder / "secret").string();
  // The file holds a valid header, so the request can only fail because of its address and not
  // because of its content.
  world.Write("secret", kHeader);
  const std::shared_ptr<HttpPackage> others[] = {Ask("http://server/", 2), Ask(file, 3), Ask("", 4)};
  world.Step(5);
  EXPECT_EQ(received.size(), 4u);
  EXPECT_EQ(others[0]->m_ret_code, 10000);
  EXPECT_EQ(others[1]->m_ret_code, 10000);
  EXPECT_EQ(others[2]->m_error, "request url empty.");
  // These failures carry an error text and must not be taken for timeouts.
  for (const auto& package : others) EXPECT_FALSE(package->m_error.empty() || package->m_is_time_out);
}

// The frame of 18 seconds exceeds the limit of 15, but an answer found in the next frame still
// wins over the timeout.
TEST_F(Http, AnAnswerThatHasComeWhileTheGameStoodStillCounts) {
  const auto package = Ask();
  world.Step(1, 0);
  world.Step(1, 18);  // the network's thread stood still, too, and reads the answer after this frame
  answer = {200, kHeader};
  world.Step(1, 0.02);
  EXPECT_THAT(received, ElementsAre(package));
  EXPECT_EQ(package->m_ret_code, 0);
}

// Three are queued and two frames pass, so two are back. ClearPackage drops the third before it is
// delivered.
TEST_F(Http, OneLeavesEachFrame) {
  answer = {200, kHeader};
  for (int32_t seq = 1; seq <= 3; ++seq) Ask("http://server/", seq);
  world.Step(2);
  EXPECT_EQ(received.size(), 2u);
  NetHttp::ClearPackage();
  // Without an answer this request is still open when it is cleared. The answer that comes
  // afterwards must not call back, so the count stays at 2.
  answer.reset();
  Ask();
  world.Step();
  NetHttp::ClearPackage();
  answer = {200, kHeader};
  world.Step(3);
  EXPECT_EQ(received.size(), 2u);
}

// Uses a real connection instead of the fake. The body of "/get_ip" lacks the expected header, so
// HEADER_NULL shows that it has arrived and been parsed.
TEST_F(Http, GoesOverTheNet) {
  const GameServer server(InRepository("server"));
  const auto package = Ask("http://127.0.0.1:" + std::to_string(server.Port()) + "/get_ip");
  ASSERT_TRUE(Until([&] {
    world.Step(1, 0);
    return !received.empty();
  }));
  EXPECT_EQ(package->m_error, "HEADER_NULL");  // it came, and is no answer to a request
  EXPECT_EQ(package->m_ret_code, 10000);
}

TEST_F(Http, KnowsThePlayersAddress) {
  world.Step(3);
  // Empties the stored address, so that the next fetch can be seen.
  EXPECT_EQ(std::exchange(UtilUserData::ip, ""), "10.1.2.3");
  // The address is fetched again about every 300 seconds: after 298 it is still empty, and three
  // more bring it back.
  world.Step(298, 1);
  EXPECT_EQ(UtilUserData::ip, "");
  world.Step(3, 1);
  EXPECT_EQ(UtilUserData::ip, "10.1.2.3");
}

// A lasting outage must not fill the log. The first failure is logged, 3000 further seconds add
// nothing, and the return of the service adds one line.
TEST_F(Http, LogsAnOutageOfTheAddressServiceOnce) {
  const auto lines = [&] { return world.log.Texts().size(); };
  const std::string service = Secrets::Get("addresses.publicAddress");
  Engine::WebControl::SetFake(service, {0, "refused"});
  world.Step(2, 1);
  const size_t before = lines();
  EXPECT_GT(before, 0u);
  world.Step(3000, 1);
  EXPECT_EQ(lines(), before);
  Engine::WebControl::SetFake(service, {200, R"({"ip":"10.1.2.3"})"});
  world.Step(601, 1);
  EXPECT_EQ(lines(), before + 1);
}

// Runs the same path from a script. "result" and "split" are globals there, so the later calls of
// Run can read them. The script's callback replaces the fixture's.
TEST_F(Http, IsThereForScripts) {
  answer = {200, kHeader + Section("all", Section("hero", "abc"))};
  world.Run(
      "NetHttp.SetPackageReceiveCallback(function(seq, package) "
      "result = package.m_ret_code .. package.m_data_list[0].m_table_name end) "
      "local package = HttpPackage(NetReq('init', 2005, 1)) "
      "package.m_url = 'http://server/' NetHttp.AddPackage(package) "
      "local code, map = NetHttp.StringSplit('[a:0:5:0:1]#########x', {}, 0, true, 7) "
      "split = tostring(code == NetHttp.SPLIT_ERROR.NORMAL) .. map.a.m_timestamp");
  // The 7 is the last argument of StringSplit, which ends up as the timestamp of the section.
  EXPECT_EQ(world.Run("return split"), "true7");
  world.Step(3);
  // Code 0 joined with the name of the first table, which scripts find at index 0.
  EXPECT_EQ(world.Run("return result"), "0hero");
}

}  // namespace
