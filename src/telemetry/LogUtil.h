#pragma once

#include <string_view>

#include "engine/values/TypeInfoFwd.h"

// Free texts about what happens, which the game server keeps. They go out at once and nobody waits for an answer.
class LogUtil {
 public:
  // Reports to the server what the player has done.
  static void OperateLog(std::string_view text);

  static void Describe(Engine::TypeInfo<LogUtil>& type);
};
