/*
 * Starts an animation by name, trying parameters before states, and gives a clip and duration only
 * when a state was played and a clip bears its name.
 */
#include "ui/root/paths/TriggerOrPlay.h"

#include <cmath>

#include "core/scene/Effects.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/values/Text.h"

UiRoot::PlayedClip UiRoot::TriggerOrPlay(Engine::Animator& animator, std::string_view name) {
  const Engine::AnimatorController* controller = animator.Controller();
  if (!controller) return {};
  for (const Engine::AnimatorParameter& parameter : animator.Parameters()) {
    if (Engine::Trim(parameter.name) != name) continue;
    animator.SetTrigger(parameter.name);
    return {};
  }
  animator.Play(name, 0, 0);
  for (Engine::AnimationClip* clip : controller->Clips()) {
    if (Engine::Trim(clip->DisplayName()) != name) continue;
    // The sign is dropped for states that run backwards: a clip of 3 seconds at speed -1.5 lasts
    // 2. Speed 0 gives the plain length.
    const float speed = std::abs(GetAnimatorStateSpeed(&animator, name));
    return {clip, speed == 0 ? clip->length : clip->length / speed};
  }
  return {};
}
