#pragma once

#include <string_view>

namespace Engine {
template <class Class>
class TypeInfo;
}

// Free texts about what happens, which the game server keeps. They go out at once and nobody waits for an answer.
class LogUtil {
 public:
  static void OperateLog(std::string_view text);

  static void Describe(Engine::TypeInfo<LogUtil>& type);
};
