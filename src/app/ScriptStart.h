#pragma once

// Starts the scripts for a game without a loading sequence: when the game is to load, the node "Game" gets its script
// host in the next frame. With a server the connection is opened before, as scripts expect it.
class ScriptStart {
 public:
  enum class Server { None, Connect };
  static void Install(Server server);
};
