/*
 * Links animations to the rest of a window: clip events go to a script callback or are broadcast,
 * a skeleton is kept in step with a particle loop, and a rotation or a picture's fill is updated
 * frame by frame. Both event components get the message key and the controller's name from the
 * same helper and differ in where they send them. The skeleton and fill components look up their
 * partner on the node first and do nothing in later frames while it is missing.
 */
#include "ui/widgets/pictures/AnimationHelpers.h"

#include <cmath>

#include "core/bus/MsgManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/device/Clock.h"
#include "engine/kit/KitPicture.h"
#include "engine/media/ParticleSystem.h"
#include "engine/media/SkeletonAnimation.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"
#include "ui/root/events/EventRoute.h"

namespace {

struct AnimatorEventState {
  MVAnimatorEvent::AnimCallback AnimAction;
};

struct AnimatorEventSource {
  std::string key, controllerName;
};

// Without an event route the result is empty and nothing is reported; a missing animator or
// controller is reported through `missing`. A controller called "Door " is passed on as "door", so
// receivers must compare with that form.
std::optional<AnimatorEventSource> FindAnimatorEventSource(const Engine::Component& receiver,
                                                           Widgets::MissingPart& missing) {
  const auto route = UiRoot::FindEventRoute(receiver.GetNode(), {.writesRecord = false, .readsForms = false});
  if (!route) return std::nullopt;
  const auto* animator = receiver.GetNode().Get<Engine::Animator>();
  const Engine::AnimatorController* controller = animator ? animator->Controller() : nullptr;
  if (!missing.Check(controller, receiver, "Animator with a controller")) return std::nullopt;
  return AnimatorEventSource{route->Key("action_anim_event"), Engine::ToLower(Engine::Trim(controller->Name()))};
}

}  // namespace

void MVAnimatorEvent::SetAnimCallback(AnimCallback callback) {
  Engine::FreshState<AnimatorEventState>().AnimAction = std::move(callback);
}

void MVAnimatorEvent::TriggerEvent(const std::string& event_id) {
  if (const auto source = FindAnimatorEventSource(*this, m_missing)) {
    Engine::FreshState<AnimatorEventState>().AnimAction(source->key, source->controllerName, event_id, &GetNode());
  }
}

void MVCSharpAnimatorEvent::TriggerEvent(const std::string& event_id) {
  if (const auto source = FindAnimatorEventSource(*this, m_missing)) {
    MsgManager::Broadcast(source->key, {{"event_name", source->controllerName}, {"event_id", event_id}});
  }
}

void SkeletonSyncWithParticle::OnStart() {
  m_skeletonAnimation = GetNode().Get<Engine::SkeletonAnimation>();
  Widgets::MissingPart missing;
  missing.Check(m_skeletonAnimation, *this, "SkeletonAnimation");
  if (missing.Check(particle, *this, "particle")) m_particleDelay = particle->startDelay.constant;
  if (offset < 0) throw Engine::ArgumentError("offset 必须大于或等于0");
}

void SkeletonSyncWithParticle::OnFrame() {
  constexpr float kInStep = 0.001f;
  if (m_skipFrameCount > 0) {
    --m_skipFrameCount;
    return;
  }
  const auto track = particle && m_skeletonAnimation ? m_skeletonAnimation->Track() : nullptr;
  if (!track || track->Length() <= 0 || particle->duration <= 0) return;
  const float length = track->Length();
  // With an offset of 0.5, a time of 3, a delay of 0.2 and a duration of 2, the target is the
  // remainder of 3.7 by 2, which is 1.7.
  const float target = std::fmod(offset + particle->Time() + m_particleDelay, particle->duration);
  const auto current = static_cast<float>(std::fmod(track->time, length));
  const float delta = std::fmod(target - current, length);
  // Testing the absolute value keeps a skeleton that is a hair ahead from running through a whole
  // loop to catch up.
  if (std::abs(delta) < kInStep) {
    m_skipFrameCount = SKIP_FRAME_WHEN_SYNC;
  } else {
    // A skeleton that is ahead goes on through the end of its loop: with a length of 2, a current
    // time of 1.8 and a target of 0.3, it advances by 0.3 + 0.2 = 0.5 and lands on 0.3.
    m_skeletonAnimation->Advance(delta > 0 ? delta : target + (length - current));
  }
}

void RotationController::OnFrame() {
  const Engine::Vector3 degrees = Engine::Vector3(speedX, speedY, speedZ) * Engine::Clock::Delta();
  // Multiplying on the right turns the node about its own axes, and normalising keeps rounding
  // errors from building up over many frames.
  GetNode().SetLocalRotation((GetNode().LocalRotation() * Engine::Quaternion::FromEuler(degrees)).Normalized());
}

void AnimatedFillAmount::OnEnabled() {
  m_basicSprite = GetNode().Get<Engine::KitPicture>();
  if (m_missing.Check(m_basicSprite, *this, "KitPicture")) OnLateFrame();
}

void AnimatedFillAmount::OnLateFrame() {
  if (m_basicSprite) m_basicSprite->SetFillAmount(fillAmount);
}
