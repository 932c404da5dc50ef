/*
 * Answers questions about animator states by name; without an animator the answer is false, and so
 * it is for an empty list of names.
 */
#include "base/runtime/AnimatorHelper.h"

#include <algorithm>

#include "engine/animation/Animator.h"

namespace MavoGame {

bool AnimatorHelper::HasAnimState(const Engine::Animator* animator, std::string_view stateName, int32_t layer) {
  return animator && animator->HasState(layer, Engine::Animator::Hash(stateName));
}

bool AnimatorHelper::IsAnimOver(const Engine::Animator* animator, std::string_view stateName, int32_t layer) {
  if (!animator || animator->IsInTransition(layer)) return false;
  const Engine::AnimatorState state = animator->CurrentState(layer);
  // The name is checked as well, since another state may be current by now; exactly 0.99 is not
  // yet over.
  return state.IsName(stateName) && state.normalizedTime > 0.99f;
}

bool AnimatorHelper::IsStateNames(const Engine::AnimatorState& state, std::span<const std::string> stateNames) {
  return std::ranges::any_of(stateNames, [&state](const std::string& name) { return state.IsName(name); });
}

}  // namespace MavoGame
