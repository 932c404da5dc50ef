#pragma once

#include <csignal>
#include <memory>

class GameServer;
struct Options;
namespace Desktop {
class Session;
}

// The game from its start to its end, as the command line asks for it.
class GameProgram {
 public:
  // Returns the exit code: 1 when the script of the command line failed or never ran, and when the loading of an
  // unattended run stopped at a dialog or stood still. Throws for missing content.
  static int Run(const Options& options);

  // Everything before the first frame, on the thread that will run the frames. It installs the desktop's services;
  // another platform sets its own afterwards. Returns the server that was started with the game, if any.
  static std::unique_ptr<GameServer> Start(const Options& options);

  // Safe to call from a signal handler.
  static void AskToQuit() { s_isQuitAsked = 1; }

 private:
  static int RunFrames(const Options& options, Desktop::Session& desktop);

  static inline volatile std::sig_atomic_t s_isQuitAsked = 0;
};
