#pragma once

// The short cut past the loading sequence, for a game without a server and for scripts that try one out. It takes the
// content that is on the device and starts the fight mode and the scripts. Nobody logs in, and `MainInit` is not
// called.
class ScriptStart {
 public:
  enum class Server { None, Connect };

  // From now on GameMain takes the short cut, at the start and at each reload.
  static void Install(Server server);
  static bool IsInstalled();

  static void Run();  // the scripts start in the next frame
};
