#pragma once

#include <utility>
#include <vector>

#include "engine/motion/Tween.h"

namespace CardView {

// Tweens that end together, at the latest with their owner, so their callbacks may point at that owner.
class OwnedTweens {
 public:
  OwnedTweens() = default;
  OwnedTweens(const OwnedTweens&) = delete;
  OwnedTweens& operator=(const OwnedTweens&) = delete;
  ~OwnedTweens() { Kill(); }

  void Add(Engine::TweenHandle tween) {
    std::erase_if(m_tweens, [](const Engine::TweenHandle& kept) { return !kept->IsAlive(); });
    if (tween) m_tweens.push_back(std::move(tween));
  }
  void Replace(Engine::TweenHandle tween) {
    Kill();
    Add(std::move(tween));
  }
  void Kill(bool complete = false) {
    for (const Engine::TweenHandle& tween : std::exchange(m_tweens, {})) tween->Kill(complete);
  }

 private:
  std::vector<Engine::TweenHandle> m_tweens;
};

}  // namespace CardView
