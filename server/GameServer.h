#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "net/protocol/client_netio_protocol.pb.h"
#include "server/Answer.h"
#include "server/KnownHeaders.h"
#include "server/Ledger.h"
#include "server/Packets.h"
#include "server/ServerSockets.h"

class FrameServer;

// A small game server for tests, and for a game that is started without one. It lives on a thread of its own and is
// reached from this machine only.
//
// What it answers to each command stands in answers.json of its folder (see ServerAnswer). A list of answers is
// used in turn, and its last one from then on. To the command "sample_answer" it answers what that one's parameters ask
// for. Purchases go to its ledger. Web requests get the files of the folder http, and whatever is posted counts as
// delivered.
//
//   GameServer server(InRepository("server"));
//   server.RecordRequests();
//   client.Connect(0, "127.0.0.1", server.Port());
//   ...
//   EXPECT_EQ(server.WaitFor(1)[0].message.request_list(0).cmd(), "init");
class GameServer {
 public:
  struct Place {
    int32_t port = 0;       // 0 is any free one
    int32_t delay = 0;      // milliseconds before each answer
    int32_t standsFor = 0;  // a port that was taken: tables that name it are sent with this place's port
  };
  struct Request {
    int32_t connection;  // counts from 1
    client_netio_protocol::ClientRequest message;
    std::vector<uint8_t> packet;
    std::string fault;            // the error in a packet that is not a valid request; its connection ends after it
    KnownHeaders::Texts headers;  // as the server knew them with this request
  };

  explicit GameServer(const std::string& folder);  // with one place, on any free port
  // `content` is the folder into which content packages were published, the http/content of another server folder. That
  // one's files come first, and `folder` has the rest, except for published content.
  GameServer(const std::string& folder, std::vector<Place> places, const std::string& content = {});
  ~GameServer();
  GameServer(const GameServer&) = delete;
  GameServer& operator=(const GameServer&) = delete;

  // For a game that wants its server at this address, which becomes place 0; null when that is another machine. The
  // folder's answers.json names extra endpoints. When one of the ports is taken, all places move to free ports: a game
  // that used another game's server would lose it when that game ends.
  // The frame server starts with it when its port is free. It never moves, because games meet there.
  static std::unique_ptr<GameServer> StartFor(const std::string& host, int32_t port, const std::string& folder,
                                              const std::string& content = {});

  int32_t Port(size_t place = 0) const { return m_ports.at(place); }
  // What came as a web request with a body.
  struct Post {
    std::string path;  // "/reports/exceptions"
    std::string body;
  };
  // Keeps all requests from now on, for the next three.
  void RecordRequests() { m_isRecording = true; }
  std::vector<Request> Received() const;
  // Waits until there are that many requests and returns all; after a minute it returns what has come.
  std::vector<Request> WaitFor(size_t count) const;
  std::vector<Post> Posts() const;

  void Push(ServerPush push);  // to all connections
  void CloseAll();
  Ledger& GetLedger() { return m_ledger; }

 private:
  using Clock = std::chrono::steady_clock;
  using Work = std::function<void()>;

  void StartFrameServer();
  void Run();
  void RunSoon(Work work);
  void After(int32_t milliseconds, Work work);
  int32_t RunDueWork();  // returns the milliseconds until the next; -1 is none

  void ReadFrom(ServerConnection& connection);
  void ReadPacket(ServerConnection& connection, std::span<const uint8_t> packet);
  void AnswerWeb(ServerConnection& connection);
  bool TakePost(std::string_view request);
  std::string FindFile(std::string_view file) const;
  std::string FindWebFile(std::string_view path) const;
  bool Complete(ServerTable& table) const;
  std::string WithOwnPorts(std::string text) const;
  ServerAnswer AnswerTo(const client_netio_protocol::ClientRequest& request);
  void ReportMistake(const std::string& text);
  void Answer(const Request& request, ServerAnswer answer);
  void SendAnswer(int32_t connection, PackedAnswer message, const ServerAnswer& answer);
  void SendPush(ServerConnection& connection, ServerPush push);
  void DoAfterwards(ServerConnection& connection, const ServerAnswer& answer);  // its "then"
  bool IsNews(int32_t connection, ServerTable& table);
  void EndAll();
  client_netio_protocol::ClientResponse MakeResponse(int32_t type, const std::vector<ServerTable>& tables);

  const std::string m_folder, m_defaults;
  const JSONObject m_commands;
  std::vector<Place> m_places;
  std::vector<int32_t> m_ports;
  Ledger m_ledger;

  // These belong to the server's thread.
  ServerSockets m_sockets;
  KnownHeaders m_headers;
  std::map<int32_t, size_t> m_waitingBytes;             // by connection, of the answers that wait to be sent
  int32_t m_mistakes = 0;                               // so many were named
  std::map<int32_t, std::vector<PackedAnswer>> m_held;  // by connection
  std::map<int32_t, std::map<std::string, std::string>> m_sentTables;  // by connection and name, as each was sent last
  std::multimap<Clock::time_point, Work> m_dueWork;
  std::map<std::string, int32_t> m_turns;  // how often each command with a list of answers has come
  int64_t m_starts = 1;
  int64_t m_lastNumber = 0;  // of an answer's tables

  mutable std::mutex m_mutex;  // guards the three below
  std::vector<Request> m_received;
  std::vector<Post> m_posts;
  std::vector<Work> m_posted;
  mutable std::condition_variable m_hasReceived;

  std::unique_ptr<FrameServer> m_frameServer;
  std::atomic<bool> m_isRecording = false;
  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};
