#pragma once

namespace Engine {

// What tweens and triggers do in a frame.
class MotionStage {
 public:
  // They take part in every frame from here on. They see to it themselves.
  static void Join();
  // No tween runs and no overlap is known any more.
  static void Reset();
};

}  // namespace Engine
