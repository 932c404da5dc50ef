#pragma once

#include <atomic>

#include "engine/values/TypeInfoFwd.h"

// Tells worker threads whether the game still runs.
class GameUtil {
 public:
  static bool IsPlaying() { return s_is_playing; }
  static void SetIsPlaying(bool isPlaying) { s_is_playing = isPlaying; }

  static void Describe(Engine::TypeInfo<GameUtil>& type);

 private:
  static inline std::atomic<bool> s_is_playing = true;
};
