/*
 * Turns keys or a joystick into a pair of axes in each frame. OnFrame moves the key axes
 * gradually, lets the joystick replace them while it is in use, and sends zero axes during a
 * pick-up. Drive passes the result to the input components and then to the animator.
 */
#include "devtools/scene/PlayerController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/device/Clock.h"
#include "engine/device/Input.h"
#include "engine/scene/Node.h"

using Engine::Input;
using Engine::Key;

namespace {

// Never passes the target: from 0.9 toward 1 with a step of 0.2 the result is 1. The step must not
// be negative.
float StepTowards(float value, float target, float step) {
  return value < target ? std::min(value + step, target) : std::max(value - step, target);
}

float FactorAt(float percent, Engine::Vector2 factors) {
  const float share = std::clamp(percent, -1.0f, 1.0f);
  return share >= 0 ? share * factors.y : share * -factors.x;
}

}  // namespace

float PlayerController::GetFactorX(float percent) const {
  return FactorAt(percent, xFactor);
}

float PlayerController::GetFactorY(float percent) const {
  return FactorAt(percent, yFactor);
}

void PlayerController::HandleInput(float x, float y, bool isEnd) {
  JoyStickInput = {x, y};
  hasInput = !isEnd;
}

void PlayerController::OnStart() {
  animator = GetNode().GetBelow<Engine::Animator>();
}

void PlayerController::OnFrame() {
  // The key axes keep moving during a pick-up, so they are current when it ends.
  horizonValue = FollowKeys(horizonValue, 'a', -1, 'd');
  verticalValue = FollowKeys(verticalValue, 'w', 1, 's');
  if (Input::WentDown(Key('f')) && !isPlayPickUp) {
    if (animator) animator->SetTrigger("pickup");
    isPlayPickUp = true;
  }
  if (isPlayPickUp) return Drive({});
  Drive(hasInput ? JoyStickInput : Engine::Vector2{verticalValue, horizonValue});
}

// The first key pulls the value toward `firstEnd`, and wins over the second, which pulls the other way.
float PlayerController::FollowKeys(float value, char firstKey, float firstEnd, char secondKey) const {
  // At the default speeds a frame of 0.02 seconds moves a held axis by 0.04 and a released one by
  // 0.2.
  const float seconds = Engine::Clock::Delta();
  if (Input::IsHeld(Key(firstKey))) return StepTowards(value, firstEnd, moveTranlateTime * seconds);
  if (Input::IsHeld(Key(secondKey))) return StepTowards(value, -firstEnd, moveTranlateTime * seconds);
  return StepTowards(value, 0, moveEndTranslateTime * seconds);
}

void PlayerController::Drive(Engine::Vector2 axes) {
  for (DevTools::CharacterInput* controller : GetNode().GetAll<DevTools::CharacterInput>()) {
    // The cast crosses from the interface to the component, so an implementer must derive from
    // both.
    if (dynamic_cast<Component*>(controller)->IsEnabled()) controller->SetAxes(axes.x, axes.y);
  }
  if (!animator) return;
  const bool isMoving = axes.x != 0 || axes.y != 0;
  animator->SetBool("move", isMoving);
  animator->SetBool("upperbody", isMoving);
}
