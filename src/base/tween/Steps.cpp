/*
 * Carries out the timed motions: TimedMotion works out m_progress in its Update and then calls
 * Show, which here calls a function, reports a number or writes a position. Init stores the
 * values, and Start begins a run with them.
 */
#include "base/tween/Steps.h"

#include "base/tween/Families.h"
#include "engine/scene/NodeRectangle.h"

namespace TweenActions {

template <class Family>
void Call<Family>::Init(float duration, Plain callback) {
  Reset(duration);
  m_callback = std::move(callback);
  m_hasArg = false;
}

template <class Family>
void Call<Family>::Init(float duration, Engine::Value arg, WithArgument callback) {
  Reset(duration);
  m_callbackHasArg = std::move(callback);
  m_arg = std::move(arg);
  m_hasArg = true;
}

template <class Family>
void Call<Family>::Reset(float duration) {
  // Clears the run as well, so a finished call that gets new values can fire again.
  this->m_duration = duration;
  this->m_elapsed = 0;
  this->m_progress = 0;
  this->m_completed = false;
}

template <class Family>
void Call<Family>::Show() {
  // Update sets m_completed before it calls Show and does nothing once it is set, so the function
  // runs once per run; Stop ends the motion without the call. Even with no duration, a new
  // motion's first update counts no time, so the call comes at a later one.
  if (!this->m_completed) return;
  if (m_hasArg) {
    m_callbackHasArg(m_arg);
  } else {
    m_callback();
  }
}

template <class Family>
void Progress<Family>::Init(float duration, float fFromPercentage, float fToPercentage, OnProgress onProgress) {
  this->m_duration = duration;
  m_from = fFromPercentage;
  m_to = fToPercentage;
  m_onProgress = std::move(onProgress);
}

template <class Family>
void Progress<Family>::Show() {
  // From 20 to 80, a progress of 0.25 passes 20 + 0.25 * 60 = 35.
  m_onProgress(m_from + this->m_progress * (m_to - m_from));
}

// The numbers of the kinds are the same in both families: world, local, rectangle.
template <class PosType>
Engine::Vector3 ReadPosition(const Engine::Node& node, PosType type) {
  switch (static_cast<int>(type)) {
    case 0:
      return node.Position();
    case 1:
      return node.LocalPosition();
    case 2:
      return Engine::NodeRectangle::Of(node).AnchoredPosition3();
    default:
      return {};
  }
}

template <class PosType>
void WritePosition(Engine::Node& node, PosType type, Engine::Vector3 position) {
  switch (static_cast<int>(type)) {
    case 0:
      return node.SetPosition(position);
    case 1:
      return node.SetLocalPosition(position);
    case 2:
      return Engine::NodeRectangle::Of(node).SetAnchoredPosition3(position);
    default:
      return;
  }
}

template <class Family>
void Move<Family>::Init(float duration, Engine::Vector3 deltaPosition, PosType posType) {
  this->m_duration = duration;
  m_deltaPos = deltaPosition;
  m_posType = posType;
}

template <class Family>
void Move<Family>::Start(Engine::Node* target) {
  TimedMotion<Family>::Start(target);
  // Read anew at each start, so a Move in a Repeat goes on from where the last round left the
  // node.
  m_startPos = target ? ReadPosition(*target, m_posType) : Engine::Vector3();
}

template <class Family>
void Move<Family>::Show() {
  // Counts from the start position, not the current one, so rounding errors don't add up over the
  // frames.
  if (this->m_target) WritePosition(*this->m_target, m_posType, m_startPos + Offset());
}

FOR_BOTH_FAMILIES(Call);
FOR_BOTH_FAMILIES(Progress);
FOR_BOTH_FAMILIES(Move);

}  // namespace TweenActions
