#pragma once

#include "engine/values/Listeners.h"

namespace Engine {

// What moves by itself once a frame, after the frame hooks: particles, skeletons, sounds and videos. Components join while
// they are enabled.
class MediaStage {
 public:
  static void Join(const Callback<void()>& step);
  static void Leave(const Callback<void()>& step);
};

}  // namespace Engine
