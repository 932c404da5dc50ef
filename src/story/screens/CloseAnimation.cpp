/*
 * Plays a named animator state and calls back after its length, which a routine waits for without
 * listening to the animator.
 */
#include "story/screens/CloseAnimation.h"

#include <utility>

#include "base/runtime/AnimatorHelper.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Routine.h"

bool CloseAnimation::Play(Engine::Callback<void()> callback) {
  // On false nothing has started and the callback is dropped, so the caller must go on by itself.
  if (!Animator || StateName.empty() || !MavoGame::AnimatorHelper::HasAnimState(Animator, StateName, 0)) return false;
  Animator->Play(StateName);
  StartRoutine(DelayRunEffectCallback(Animator, std::move(callback)), RoutineOptions::KeepWhileHidden);
  return true;
}

Engine::Routine CloseAnimation::DelayRunEffectCallback(Engine::Ref<Engine::Animator> animator,
                                                       Engine::Callback<void()> callback) {
  co_await Engine::EndOfFrame();  // by then the state is the current one
  // Without an animator the length is 0, and the callback still comes.
  const float length = animator ? animator->CurrentState(0).length : 0;
  co_await Engine::Seconds(length);
  callback();
}
