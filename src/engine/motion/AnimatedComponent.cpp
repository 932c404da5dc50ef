#include "engine/motion/AnimatedComponent.h"

#include <algorithm>
#include <vector>

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/SceneControl.h"

namespace Engine {

class AnimationStage {
 public:
  static void Add(Animated& one) {
    Join();
    one.m_place = s_all.size();
    s_all.push_back(&one);
  }
  static void Remove(Animated& one) {
    s_all[one.m_place] = nullptr;
    s_hasGaps = true;
  }

 private:
  static void Join() {
    static bool hasJoined = false;
    if (hasJoined) return;
    hasJoined = true;
    s_fixedTime = Clock::FixedTime();
    FrameLoop::Add(FrameStage::Motion, Run);
    SceneControl::AtReset([] { s_fixedTime = 0; });
  }

  static void Run() {
    const double fixedTime = Clock::FixedTime();
    const FrameTimes times{Clock::Delta(), fixedTime - s_fixedTime, Clock::UnscaledDelta()};
    s_fixedTime = fixedTime;
    // What joins meanwhile begins with the next frame.
    const size_t count = s_all.size();
    for (size_t place = 0; place < count; ++place) {
      Animated* one = s_all[place];
      if (one) Guarded([&] { one->Move(times); });
    }
    if (s_hasGaps) CloseGaps();
  }

  static void CloseGaps() {
    std::erase(s_all, nullptr);
    for (size_t place = 0; place < s_all.size(); ++place) s_all[place]->m_place = place;
    s_hasGaps = false;
  }

  static inline std::vector<Animated*> s_all;
  static inline bool s_hasGaps = false;
  static inline double s_fixedTime = 0;
};

void Animated::JoinFrames() {
  AnimationStage::Add(*this);
}
void Animated::LeaveFrames() {
  AnimationStage::Remove(*this);
}

}  // namespace Engine
