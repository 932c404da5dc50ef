/*
 * Calls Move once a frame on each registered object, and gives those that began after that stage a
 * step of no length before they are drawn. The lists hold plain pointers, so an object has to
 * leave before it is destroyed. Leaving only blanks its slot, which keeps the indexes valid while
 * Run goes through the list; the gaps are closed afterwards.
 */
#include "engine/motion/AnimatedComponent.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"

namespace Engine {

class AnimationStage {
 public:
  static void Add(Animated& one) {
    FrameLoop::Set(FrameTask::Animators, Run);
    FrameLoop::Set(FrameTask::AnimatorBeginnings, ShowBeginnings);
    if (!LastFixedTime()) LastFixedTime() = Clock::FixedTime();
    one.m_place = s_all.size();
    s_all.push_back(&one);
    AddBeginning(one);
  }
  static void AddBeginning(Animated& one) {
    s_begun.push_back(&one);
    FrameLoop::NoteBeginning();
  }
  static void Remove(Animated& one) {
    s_all[one.m_place] = nullptr;
    s_hasGaps = true;
    // Replaces every match, since an object can be listed more than once, by joining and by noting
    // a beginning.
    std::ranges::replace(s_begun, &one, nullptr);
  }

 private:
  // The fixed time of the last frame, from the first Animated on.
  static std::optional<double>& LastFixedTime() {
    struct AnimationClock {
      std::optional<double> fixedTime;
    };
    return FreshState<AnimationClock>().fixedTime;
  }

  static void Run() {
    const double fixedTime = Clock::FixedTime();
    // Without an earlier fixed time the difference is 0.
    const FrameTimes times{Clock::Delta(), fixedTime - LastFixedTime().value_or(fixedTime), Clock::UnscaledDelta()};
    LastFixedTime() = fixedTime;
    // Cleared before the loop, not after it: what is listed so far gets a full step now, while
    // what begins during the calls must stay listed for ShowBeginnings.
    s_begun.clear();
    // Objects that register meanwhile begin with the next frame.
    const size_t count = s_all.size();
    for (size_t place = 0; place < count; ++place) {
      Animated* one = s_all[place];
      if (one) Guarded([&] { one->Move(times); });
    }
    if (s_hasGaps) CloseGaps();
  }

  static void ShowBeginnings() {
    // The size is read anew in each round, because a Move may add further beginnings. They are
    // shown in the same pass.
    for (size_t next = 0; next < s_begun.size(); ++next) {
      Animated* one = std::exchange(s_begun[next], nullptr);
      if (one) Guarded([&] { one->Move({}); });
    }
    s_begun.clear();
  }

  static void CloseGaps() {
    std::erase(s_all, nullptr);
    // Remove finds an object by its place, so the places have to follow when the list closes up.
    for (size_t place = 0; place < s_all.size(); ++place) s_all[place]->m_place = place;
    s_hasGaps = false;
  }

  static inline std::vector<Animated*> s_all;
  static inline std::vector<Animated*> s_begun;  // since the motion stage
  static inline bool s_hasGaps = false;
};

void Animated::JoinFrames() {
  AnimationStage::Add(*this);
}
void Animated::LeaveFrames() {
  AnimationStage::Remove(*this);
}
void Animated::NoteBeginning() {
  AnimationStage::AddBeginning(*this);
}

}  // namespace Engine
