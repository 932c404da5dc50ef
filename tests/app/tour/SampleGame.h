#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "assets/publish/Publisher.h"
#include "desktop/Session.h"
#include "engine/values/Vectors.h"
#include "server/GameServer.h"
#include "support/TemporaryFolder.h"
#include "support/World.h"

// The real program on a new data folder, with the sample's server on a free port. It is stepped by hand, and no frame
// waits for the clock. Whatever steps it throws std::runtime_error, with the last lines of the log, once an exception
// was logged.
class SampleGame {
 public:
  static constexpr double kFrameSeconds = 0.05;

  // After a script has failed on purpose: what its errors lead to in other scripts is theirs. Errors of the game still
  // count.
  bool forgivesScripts = false;

  explicit SampleGame(Engine::Vector2 screenSize = {1280, 720});

  void Step(int frames = 1);
  void Wait(double seconds) { Step(static_cast<int>(seconds / kFrameSeconds)); }
  // The game is minimised, and comes back after that long.
  void Pause(double seconds);
  void Sleep(double seconds);  // the device does
  void Stall(double seconds);  // one frame takes that long
  // Throws, naming `what`, when that much game time has passed in vain. While the server or a worker thread is at work,
  // hardly any passes, so nothing times out on a busy machine.
  void Until(std::string_view what, const std::function<bool()>& condition, double seconds = 30);
  void Require(std::string_view what, bool holds) const;

  // The first result of a Lua chunk, for looking at the game.
  static Engine::Value Ask(const std::string& lua);
  // Calls a function of content/lua/tour/Stagehand.lua, which comes with the content's update: none while the game
  // loads.
  static void AskStagehand(const std::string& wish, int number = 0);
  // Null unless the node is on the screen. The path is that of Scene::Find.
  static Engine::Node* Shown(std::string_view path);
  // The text of the label on that node; empty unless it is shown.
  static std::string Label(std::string_view path);
  Engine::Node& UntilShown(std::string_view path);

  GameServer& Server() { return m_server; }
  // What the server has. Serving it again publishes a new version, of which running clients hear with their next
  // heartbeat.
  Assets::Publisher& Publisher() { return m_publisher; }
  void Publish() { m_publisher.Serve(ServedContent()); }
  std::string ServedContent() const { return m_serverFolder / "http/content"; }

 private:
  static std::string PrepareServerFolder(const TemporaryFolder& folder);
  void Note(const Engine::LogLine& line);
  void RunFrame(double seconds);
  [[noreturn]] void Fail(const std::string& message) const;

  TemporaryFolder m_serverFolder;
  GameServer m_server;
  Assets::Publisher m_publisher;

  // Only the end of the log is kept, so that long runs don't grow. Any thread may log.
  mutable std::mutex m_logMutex;
  std::deque<std::string> m_lastLines;
  std::string m_forgiven;   // errors of scripts
  std::string m_exception;  // the first one that has not been thrown

  World m_world;
  std::unique_ptr<Desktop::Session> m_desktop;  // with WINDOW=1 in the environment
};
