#pragma once

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// The result of a message.
struct LuaReturn {
  LuaReturn() = default;
  LuaReturn(bool handle, bool cut) : m_is_handled(handle), m_is_cut(cut) {}

  bool m_is_handled = false;
  bool m_is_cut = false;  // propagation stops here
  Engine::Value m_ret;

  static void Describe(Engine::TypeInfo<LuaReturn>& type);
};
