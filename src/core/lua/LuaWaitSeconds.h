#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class ScriptState;
}  // namespace Engine

// Waits of the scripts' coroutines, without a routine for each. A wait has an id; when its real time is over, the
// scripts' function "CheckCoroutine", which Init has looked up, gets that id and resumes the coroutine. Ids are reused.
class LuaWaitSeconds {
 public:
  static void Init(Engine::ScriptState& scripts);
  // 0 is the end of this frame, provided that the clock has moved since.
  static int32_t AddWaitSeconds(float interval);
  static void RemoveWait(int32_t index);
  static void CheckWait();

  static void Describe(Engine::TypeInfo<LuaWaitSeconds>& type);
};

// Checks every fifth frame which waits are over.
class LuaWaitSecondsHelper : public Engine::Component {
 public:
  void OnFrame() override;
  void CheckForEndOfFrame();

  static void Describe(Engine::TypeInfo<LuaWaitSecondsHelper>& type);

 private:
  Engine::Routine CheckAtEndOfFrame();
};
