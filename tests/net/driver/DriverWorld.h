#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/driver/NetSocketProtocol.h"
#include "server/GameServer.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

// The protocol in a world of its own, with a server to talk to. What the scripts hear of the connection is noted:
// "status 2"; so is each time that it takes the next endpoint of the ranking, which it does when it connects anew.
class DriverWorld {
 public:
  using Request = NetSocketProtocol::Request;

  DriverWorld();
  ~DriverWorld();

  // Frames that take no time, until it is so.
  bool Until(const std::function<bool()>& condition);
  bool UntilNoted(const std::string& text);
  void Connect() const { NetSocketProtocol::Connect("127.0.0.1", server.Port()); }
  // Connects, sends "init" and waits for the heartbeat's answer, which follows it.
  void LogIn();

  // Notes "NAME ok" or "NAME failed 10000" when it ends.
  static Request Make(const std::string& name, const std::string& command, const std::string& parameters = "{}");
  // A request whose answer is as the parameters say.
  static Request Ask(const std::string& name, const std::string& answer);
  static bool IsDone(const Request& request) { return request->m_status == NetSocketProtocol::FINISH; }

  std::vector<std::string> TakeTrace();
  // The commands that reached the server by that connection, counted from 1.
  std::vector<std::string> CommandsOf(int32_t connection) const;

  GameWorld world;
  GameServer server{InRepository("server")};

 private:
  std::vector<std::string> m_trace;
};
