/*
 * Talks to a real GameServer through plain sockets and checks its answers, pushes, files and
 * limits. Client frames requests by hand and reads one packet at a time, and a packet may hold
 * several answers; an empty list means that the connection has ended. What a test wants the server
 * to do is mostly written into the parameters of the "sample_answer" command. The fixture's server
 * records requests, so tests can also look at what arrived; servers that a test starts for itself
 * use folders written into the test world.
 */
#include "server/GameServer.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/values/Error.h"
#include "net/protocol/BigEndian.h"
#include "net/protocol/Framing.h"
#include "net/protocol/Messages.h"
#include "net/protocol/PackageProtocol.h"
#include "support/GameWorld.h"
#include "support/LogCapture.h"
#include "support/Repository.h"

namespace {

using namespace client_netio_protocol;
using testing::ElementsAre;

// A connection that waits for what it reads.
class Client {
 public:
  explicit Client(const GameServer& server) : m_socket(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(server.Port()));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // A server that stays silent makes a read come back short after a minute instead of hanging
    // the test.
    const timeval most = {60, 0};
    setsockopt(m_socket, SOL_SOCKET, SO_RCVTIMEO, &most, sizeof most);
    EXPECT_EQ(connect(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  ~Client() { close(m_socket); }

  void Write(std::span<const uint8_t> bytes) const {
    // Without MSG_NOSIGNAL, writing to a connection that the server has closed would end the whole
    // test program with SIGPIPE.
    EXPECT_EQ(send(m_socket, bytes.data(), bytes.size(), MSG_NOSIGNAL), static_cast<ssize_t>(bytes.size()));
  }
  void Write(std::string_view text) const { Write({reinterpret_cast<const uint8_t*>(text.data()), text.size()}); }
  // Fewer bytes when the connection ends.
  std::vector<uint8_t> Read(size_t count) const {
    std::vector<uint8_t> bytes(count);
    // MSG_WAITALL blocks until the full count is there, the connection ends or the time runs out.
    // On failure recv returns -1, which the next line turns into no bytes.
    const ssize_t read = recv(m_socket, bytes.data(), count, MSG_WAITALL);
    bytes.resize(std::max<ssize_t>(read, 0));
    return bytes;
  }

  // Numbers its requests from 1, which answers repeat as their seq. The command stands in the
  // request twice, as a field and inside the JSON text; `parameters` is pasted in unchanged and so
  // must be valid JSON.
  void Ask(const std::string& command, const std::string& parameters = "{}", int32_t service = 2003) {
    ClientRequest request;
    request.set_seq(++m_number);
    RequestData& data = *request.add_request_list();
    data.set_service_type(service);
    data.set_cmd(command);
    data.set_request(R"({"cmd":")" + command + R"(","param":)" + parameters + "}");
    Send(request);
  }
  // Leaves the sequence number alone, so a request that a test builds itself has none unless the
  // test sets it.
  void Send(ClientRequest& request) const {
    const std::string message = WriteMessage(request);
    Write(FramePacket({reinterpret_cast<const uint8_t*>(message.data()), message.size()}, 1));
  }
  // The answers of the next packet; none at the connection's end.
  std::vector<ClientResponse> Hear() const {
    std::vector<uint8_t> packet = Read(4);
    if (packet.size() < 4) return {};
    // The first four bytes are a big-endian length that counts itself, hence the 4 less. They are
    // put back in front because the decoder takes the whole packet.
    const std::vector<uint8_t> rest = Read(ReadBigEndian<int32_t>(packet.data()) - 4);
    packet.insert(packet.end(), rest.begin(), rest.end());
    std::vector<ClientResponse> answers;
    const auto package = PackageProtocol::decode(packet);
    for (const auto& answer : package->m_response_list) answers.push_back(*answer);
    return answers;
  }
  ClientResponse HearOne() const {
    const std::vector<ClientResponse> answers = Hear();
    EXPECT_EQ(answers.size(), 1u);
    // The empty answer lets a failed test go on to its other checks rather than read past the end
    // of the list.
    return answers.empty() ? ClientResponse() : answers[0];
  }

 private:
  int m_socket;
  uint32_t m_number = 0;
};

struct GameServerTest : testing::Test {
  // WaitFor is used on this server to look at past requests, which needs the recording to be on
  // before the first client connects.
  GameServerTest() { server.RecordRequests(); }

  GameWorld world;
  GameServer server{InRepository("server")};
};

TEST_F(GameServerTest, AnswersKnownCommands) {
  Client client(server);
  client.Ask("init", "{}", 2009);
  const ClientResponse answer = client.HearOne();
  EXPECT_EQ(answer.ret_code(), 0);
  // The answer has a service type of its own: 2009 was asked, 2004 comes back.
  EXPECT_EQ(answer.service_type(), 2004);
  EXPECT_EQ(answer.seq(), 1u);
  EXPECT_EQ(answer.uid(), 1001u);
  EXPECT_EQ(answer.sid(), 7);
  EXPECT_EQ(answer.packet_seq(), 1);
  EXPECT_EQ(answer.table_dom_data(0).table_name(), "sample_net_selection");

  client.Ask("dance");
  EXPECT_EQ(client.HearOne().err_msg(), "unknown command: dance");
  // Waits until two requests are recorded; the second, at index 1, is the unknown command, which
  // is recorded like a known one.
  const auto received = server.WaitFor(2);
  EXPECT_EQ(received[1].message.request_list(0).cmd(), "dance");
  EXPECT_EQ(received[1].connection, 1);
}

TEST_F(GameServerTest, AnswersWhatIsAskedFor) {
  Client client(server);
  // A held answer waits for the next one that is sent and shares its packet. The second request
  // stays without an answer, so the first packet has two: those to requests 1 and 3.
  client.Ask("sample_answer", R"({"ret_code":5,"err_msg":"no","hold":true})");
  client.Ask("sample_answer", R"({"silent":true})");
  client.Ask("sample_answer", R"({"compress":true,"packet_seq":77,"delay_ms":5,"push":[{"type":2014}],"then":"close",
    "tables":[{"name":"a","data":{"x":[1]}},{"name":"b","type":2,"data":"bytes"}]})");
  const std::vector<ClientResponse> answers = client.Hear();
  ASSERT_EQ(answers.size(), 2u);
  EXPECT_EQ(answers[0].ret_code(), 5);
  EXPECT_EQ(answers[0].err_msg(), "no");
  EXPECT_EQ(answers[1].seq(), 3u);
  EXPECT_EQ(answers[1].packet_seq(), 77);
  // Table data given as an object is sent as its JSON text, data given as a string as it stands.
  EXPECT_EQ(answers[1].table_dom_data(0).dom_data(), R"({"x":[1]})");
  EXPECT_EQ(answers[1].table_dom_data(1).dom_data(), "bytes");
  EXPECT_EQ(client.HearOne().service_type(), 2014);
  // The push arrives before "close" takes effect.
  EXPECT_TRUE(client.Hear().empty());
}

TEST_F(GameServerTest, PushesAndEndsFromOutside) {
  Client client(server);
  client.Ask("ping_network");
  // Reads the answer away, so that the next packet must be the push.
  client.HearOne();
  server.Push({2008, {{"hero", "{}"}}});
  EXPECT_EQ(client.HearOne().table_dom_data(0).table_name(), "hero");
  server.CloseAll();
  EXPECT_TRUE(client.Hear().empty());

  Client next(server);
  next.Ask("sample_answer", R"({"then":"restart"})");
  // The server's own sequence number is 1 until "restart", which ends the connection and raises it
  // to 2 for the next client.
  EXPECT_EQ(next.HearOne().server_seq(), 1);
  EXPECT_TRUE(next.Hear().empty());
  Client last(server);
  last.Ask("heart_beat");
  EXPECT_EQ(last.HearOne().server_seq(), 2);
}

TEST_F(GameServerTest, FollowsHeadersByTheirVersions) {
  // One request and what must follow: the code of the answer and the header text that the server
  // holds for the device afterwards.
  struct Step {
    const char* text;
    bool isDifference;
    int32_t version;
    int32_t code;
    const char* known;
  };
  // A difference needs a full header first, so the first step fails. Version 4 is then stored
  // whole; an empty text with the same version changes nothing. The difference for 5 is merged in,
  // but a second one for 5 is refused, as is the empty object for 6.
  constexpr Step steps[] = {
      {R"({"a":2})", true, 1, 32011, ""},
      {R"({"a":1})", false, 4, 0, R"({"a":1})"},
      {"", true, 4, 0, R"({"a":1})"},
      {R"({"b":2})", true, 5, 0, R"({"a":1,"b":2})"},
      {R"({"b":3})", true, 5, 32011, R"({"a":1,"b":2})"},
      {"{}", true, 6, 32011, R"({"a":1,"b":2})"},
  };
  size_t count = 0;
  for (const Step& step : steps) {
    // Each on a connection of its own: the server knows the device.
    Client client(server);
    ClientRequest request;
    request.set_did("device");
    request.set_common_header(step.text);
    request.set_common_header_inc_flag(step.isDifference);
    request.set_common_header_version(step.version);
    request.add_request_list()->set_cmd("heart_beat");
    client.Send(request);
    EXPECT_EQ(client.HearOne().ret_code(), step.code) << step.text;
    // After a refusal the known header must be the one from before.
    EXPECT_EQ(server.WaitFor(++count).back().headers.commonHeader, step.known);
  }
}

TEST_F(GameServerTest, RefusesDamagedPackets) {
  // Which byte of a packet to spoil and the fault that the server must record for it.
  struct Damage {
    size_t place;
    const char* fault;
  };
  constexpr Damage damages[] = {{5, "wrong outer tag"},  {10, "wrong checksum"},     {23, "wrong inner tag"},
                                {26, "unknown version"}, {21, "wrong inner length"}, {50, "wrong digest"}};
  size_t count = 0;
  for (const auto& [place, fault] : damages) {
    std::vector<uint8_t> packet = FramePacket(std::vector<uint8_t>(20), 1);
    // Flips the lowest bit of one byte in an otherwise correct packet, so the named check is the
    // one that fails.
    packet[place] ^= 1;
    Client client(server);
    client.Write(packet);
    // A damaged packet gets no answer; the connection just ends.
    EXPECT_TRUE(client.Hear().empty());
    EXPECT_EQ(server.WaitFor(++count).back().fault, fault);
  }
}

TEST_F(GameServerTest, NoClientFillsItsMemory) {
  // Reads on past packets sent before the end. After 100 of them the connection counts as still
  // alive.
  const auto isEnded = [](const Client& client) {
    for (int count = 0; count < 100; ++count) {
      if (client.Hear().empty()) return true;
    }
    return false;
  };
  Client endless(server);
  // The request's head never comes to its closing blank line, so the server can't wait for it
  // without limit.
  endless.Write("GET /" + std::string(20'000, 'x'));
  EXPECT_TRUE(isEnded(endless));

  Client holding(server);
  const std::string parameters = R"({"hold":true,"err_msg":")" + std::string(900'000, 'x') + "\"}";
  for (int count = 0; count < 10; ++count) holding.Ask("sample_answer", parameters);  // more than 16 MiB
  EXPECT_TRUE(isEnded(holding));

  Client client(server);
  ClientRequest request;
  request.add_request_list()->set_cmd("ping_network");
  request.set_common_header_version(1);
  // Each device leaves a header behind, and the server must not keep them all.
  for (int device = 0; device < 300; ++device) {
    request.set_did(std::to_string(device));
    request.set_common_header("{\"a\":1}");
    client.Send(request);
    EXPECT_EQ(client.HearOne().ret_code(), 0);
  }
  request.set_common_header_inc_flag(true);
  // An empty difference with an unchanged version asks whether the header is still known: the
  // newest device, 299, is accepted, while device 0 has been dropped and gets 32011.
  request.clear_common_header();
  for (const auto& [device, code] : {std::pair("299", 0), {"0", 32011}}) {
    request.set_did(device);
    client.Send(request);
    EXPECT_EQ(client.HearOne().ret_code(), code) << device;
  }
}

TEST_F(GameServerTest, ServesFiles) {
  const auto get = [&](const std::string& path) {
    Client client(server);
    client.Write("GET " + path + " HTTP/1.1\r\nHost: here\r\n\r\n");
    // Asks for more than the answers hold, so the read returns when the server closes the
    // connection.
    const std::vector<uint8_t> answer = client.Read(10'000);
    return std::string(answer.begin(), answer.end());
  };
  EXPECT_THAT(get("/get_ip?x=1"),
              testing::AllOf(testing::HasSubstr("200"), testing::HasSubstr(R"({"ip":"127.0.0.1"})")));
  EXPECT_THAT(get("/nothing"), testing::HasSubstr(" 404 "));
  // The file exists in the server's folder but above the one that is served, so a path must not
  // climb to it.
  EXPECT_THAT(get("/../answers.json"), testing::HasSubstr(" 404 "));
}

TEST_F(GameServerTest, PushesAFileOnceForEachVersion) {
  world.Write("own/answers.json", R"({"commands":{"init":{"tables":[{"name":"meta","file":"http/content/meta.json"}]},
      "beat":{"push":[{"tables":[{"name":"meta","file":"http/content/meta.json"}]}]}}})");
  GameServer own(InRepository("server"), {{}}, world.folder / "own/http/content");
  Client client(own);
  // Hears a single packet, the answer itself; a push that follows stays unread for the next
  // HearOne.
  const auto ask = [&](const std::string& command) {
    client.Ask(command);
    return client.HearOne();
  };
  EXPECT_EQ(ask("init").table_dom_data_size(), 0);  // nothing is published yet
  for (const char* version : {"one", "two"}) {
    world.Write("own/http/content/meta.json", version);
    // The file has changed since the last push, so the answer is followed by a push with the new
    // text.
    ask("beat");
    EXPECT_EQ(client.HearOne().table_dom_data(0).dom_data(), version);
    ask("beat");  // the next packet is the answer to "init"
    EXPECT_EQ(ask("init").table_dom_data(0).dom_data(), version);
  }
}

TEST_F(GameServerTest, SendsOneFileAsSeveralTables) {
  Client client(server);
  // What was already sent is remembered by table name as well as by file: "b" is pushed although
  // "a" had the same content, but the second "a" is not.
  for (const char* name : {"a", "b", "a"}) {
    client.Ask("sample_answer",
               std::string(R"({"push":[{"tables":[{"file":"http/get_ip","name":")") + name + "\"}]}]}");
  }
  // A table in an answer is sent even though its file was pushed before.
  client.Ask("sample_answer", R"({"tables":[{"file":"http/get_ip"}]})");
  std::vector<std::string> pushed;
  ClientResponse heard;
  // Four answers and two pushes make six packets, the last being the answer to the request without
  // a push.
  for (int packet = 0; packet < 6; ++packet) {
    heard = client.HearOne();
    if (heard.service_type() == 2008) pushed.push_back(heard.table_dom_data(0).table_name());
  }
  EXPECT_THAT(pushed, ElementsAre("a", "b"));
  EXPECT_THAT(heard.table_dom_data(0).dom_data(), testing::HasSubstr("127.0.0.1"));
}

TEST_F(GameServerTest, NamesFilesThatItCannotSend) {
  Client client(server);
  // A missing file, a folder and a path out of the server's folder must all be refused in the same
  // way.
  for (const char* file : {"http/misspelt.json", "http", "../README.md"}) {
    // A new capture in each turn, so the two errors expected below belong to this file alone.
    const LogCapture log;
    const std::string tables =
        std::string(R"("tables":[{"name":"ip","file":"http/get_ip"},{"name":"news","file":")") + file + "\"}]";
    client.Ask("sample_answer", "{" + tables + "}");
    const ClientResponse answer = client.HearOne();
    // Asked for directly, a file that can't be sent makes the whole answer fail.
    EXPECT_EQ(answer.ret_code(), 1);
    // Inside a push the same mistake is just logged: the request succeeds and the push of type
    // 2014 behind it still arrives.
    client.Ask("sample_answer", R"({"push":[{)" + tables + "},{\"type\":2014}]}");
    EXPECT_EQ(client.HearOne().ret_code(), 0);
    ClientResponse heard = client.HearOne();
    if (heard.table_dom_data_size() == 1) heard = client.HearOne();  // the table in front, which is new only once
    EXPECT_EQ(heard.service_type(), 2014);
    EXPECT_THAT(log.Texts(Engine::LogType::Error),
                ElementsAre(testing::EndsWith(answer.err_msg()), "The server's push of news: " + answer.err_msg()));
  }
}

TEST_F(GameServerTest, TakesWhatItsFolderLacksFromTheDefaults) {
  // This folder has one file and no answers.json, so the answers and "get_ip" must come from the
  // repository's folder, while its own meta.json is used.
  world.Write("bare/http/content/meta.json", "own");
  GameServer bare(InRepository("server"), {{}}, world.folder / "bare/http/content");
  Client client(bare);
  client.Ask("ping_network");  // which the default answers know
  EXPECT_EQ(client.HearOne().ret_code(), 0);
  client.Ask("sample_answer", R"({"tables":[{"file":"http/get_ip"},{"file":"http/content/meta.json"}]})");
  const ClientResponse answer = client.HearOne();
  EXPECT_THAT(answer.table_dom_data(0).dom_data(), testing::HasSubstr("127.0.0.1"));
  EXPECT_EQ(answer.table_dom_data(1).dom_data(), "own");
}

TEST_F(GameServerTest, StartsForAGameOnThisMachineOnly) {
  EXPECT_EQ(GameServer::StartFor("game.example", 0, InRepository("server")), nullptr);
}

TEST_F(GameServerTest, NeedsOnlyCommandsAndNamesMistakesInItsSettings) {
  // Writes the settings anew and starts a server on them, so each call replaces the file of the
  // one before.
  const auto start = [&](const std::string& answers) {
    world.Write("server/answers.json", answers);
    return GameServer::StartFor("127.0.0.1", 0, world.folder / "server");
  };
  const auto own = start(R"({"commands":{"init":{}}})");
  Client client(*own);
  client.Ask("init");
  EXPECT_EQ(client.HearOne().ret_code(), 0);
  // Each turn gives one member a value of the wrong kind; the error must name both the file and
  // that member, so that the mistake can be found.
  for (const auto& [member, wrong] : {std::pair("ports", "5"), {"commands", "5"}, {"frames", R"({"port":"x"})"}}) {
    const std::string name = std::string("\"") + member + "\": ";
    EXPECT_THAT([&] { start("{" + name + wrong + "}"); },
                testing::Throws<Engine::FormatError>(
                    testing::Property(&Engine::Error::Message, testing::HasSubstr("answers.json, " + name))));
  }
}

TEST_F(GameServerTest, MovesToAFreePortAndTakesItsAddressesAlong) {
  // The port stands in the text twice, in an address and as a quoted value, and both must change.
  const auto url = [](int32_t port) {
    const std::string text = std::to_string(port);
    return "http://127.0.0.1:" + text + "/content, \"port\": \"" + text + "\"";
  };
  world.Write("server/meta.json", url(server.Port()));
  world.Write("server/answers.json",
              R"({"ports":[{"port":0}],"commands":{"init":{"tables":[{"name":"meta","file":"meta.json"}]}}})");
  // The fixture's server already holds this port, so the new one has to choose another.
  const auto own = GameServer::StartFor("127.0.0.1", server.Port(), world.folder / "server");
  ASSERT_TRUE(own);
  EXPECT_NE(own->Port(), server.Port());
  Client client(*own);
  client.Ask("init");
  // The file on disk names the old port; the table that is sent must name the new one.
  EXPECT_EQ(client.HearOne().table_dom_data(0).dom_data(), url(own->Port()));
}

}  // namespace
