#pragma once

#include "base/runtime/Singleton.h"
#include "engine/values/Callback.h"

namespace MavoGame {

// Keeps a function of the scripts, which nothing here calls.
class KeyMgr : public ServerSingleton<KeyMgr> {
 public:
  Engine::Callback<void(float, float)> Updatefunc;

  static void Describe(Engine::TypeInfo<KeyMgr>& type);
};

}  // namespace MavoGame
