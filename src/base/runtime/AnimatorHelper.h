#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Engine {
class Animator;
struct AnimatorState;
}  // namespace Engine

namespace MavoGame {

// Asks animators which of their states play.
class AnimatorHelper {
 public:
  static bool HasAnimState(const Engine::Animator* animator, std::string_view stateName, int32_t layer);
  // A state that is being left is not over: what it leads to has begun.
  static bool IsAnimOver(const Engine::Animator* animator, std::string_view stateName, int32_t layer);
  static bool IsStateNames(const Engine::AnimatorState& state, std::span<const std::string> stateNames);
};

}  // namespace MavoGame
