#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/stage/ScreenMask.h"

namespace MavoGame {

// The black mask for scene changes and timelines.
class MaskMgr : public ServerSingleton<MaskMgr>, public ScreenMask {
 public:
  void Init() override { FindMask(); }

  static void Describe(Engine::TypeInfo<MaskMgr>& type);
};

}  // namespace MavoGame
