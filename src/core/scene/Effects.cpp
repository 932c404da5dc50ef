/*
 * Plays, measures, adapts and switches off the animations and particles below a node. The
 * functions for whole trees collect components with ForAll or GetAllWidget and then act on each;
 * those for a single node go through AnimatorOf. Lengths take account of delays, lifetimes and
 * playing speeds. No state is kept between calls, but some functions change the components
 * lastingly: SetLowProfile destroys particle systems, and AdaptParticles rescales them.
 */
#include "core/scene/Effects.h"

#include <algorithm>
#include <cmath>

#include "base/runtime/Debuger.h"
#include "core/scene/ComponentSearch.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/SortingOrder.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/kit/KitRoot.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/scene/ReusableList.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"

using Engine::Animator;
using Engine::Node;
using Engine::ParticleSystem;
using Engine::ReusableList;

namespace {

constexpr int32_t kInFrontOfWindows = 4000;  // the render queue of particles there

// Collects first and acts afterwards, so `act` may destroy the component it gets, as SetLowProfile
// does. Hidden nodes are included.
template <class T, class Action>
void ForAll(const Node* root, const Action& act) {
  if (!root) return;
  ReusableList<T> found;
  root->GetAllBelow(*found, true);
  for (T* component : found) act(*component);
}

float LengthOf(const ParticleSystem& particles) {
  const float life = particles.startLifetime.Largest();
  // Without a rate, just the lifetime counts. With delay 1, duration 2 and lifetime 3 the result
  // is 1 + 3 = 4; with no rate and lifetime 0.5 it is 1.5.
  const float length = particles.emissionRate <= 0 ? life : std::max(particles.duration, life);
  return particles.startDelay.Largest() + length;
}

// A null node is logged, while a node without an Animator quietly gives null.
Animator* AnimatorOf(const Node* node) {
  if (!node) Debuger::LogError("GetTrans trans null");
  return node ? node->Get<Animator>() : nullptr;
}

float OwnSpeedOf(const Engine::AnimatorController* controller, std::string_view state) {
  if (!controller) return 1;
  for (const Engine::ControllerLayer& layer : controller->Layers()) {
    for (const Engine::ControllerState& known : layer.states) {
      // The first match wins across the layers in order; an unknown state counts as speed 1, which
      // leaves lengths unchanged.
      if (Engine::Trim(known.name) == state) return known.speed;
    }
  }
  return 1;
}

bool Play(const Node* node, std::string_view name, int32_t layer, float normalizedTime) {
  Animator* animator = AnimatorOf(node);
  if (!animator) return false;
  // SetLowProfile or SetAnimatorStatus may have switched the animator off before.
  animator->SetEnabled(true);
  animator->SetTrigger(name);
  animator->Play(name, layer, normalizedTime);
  return true;
}

}  // namespace

void ReStartAnimtor(Node* root) {
  ForAll<Animator>(root, [](Animator& animator) { animator.Play(animator.CurrentState().nameHash, 0, 0); });
}

float GetAnimtorLength(Node* root) {
  float longest = 0;
  ForAll<Animator>(root,
                   [&](const Animator& animator) { longest = std::max(longest, animator.CurrentState().length); });
  ForAll<ParticleSystem>(root, [&](const ParticleSystem& particles) {
    // Looping systems have no end and would make the longest length meaningless.
    if (particles.emits && !particles.loop) longest = std::max(longest, LengthOf(particles));
  });
  return longest;
}

double GetTimelineDuration(Node* root) {
  // Unlike ForAll this doesn't ask for hidden nodes, and it takes a single player.
  const auto* player = root ? root->GetBelow<Engine::TimelinePlayer>() : nullptr;
  return player ? player->Duration() : 0;
}

void SetLowProfile(Node* root) {
  ForAll<Animator>(root, [](Animator& animator) { animator.SetEnabled(false); });
  ForAll<ParticleSystem>(root, [](ParticleSystem& particles) { Engine::DestroyNow(&particles); });
}

void AdaptParticles(Node* root) {
  const Node* windows = UI_root();
  const auto* screen = windows ? windows->Get<Engine::KitRoot>() : nullptr;
  if (!screen) return;
  // The casts keep the fraction: a manual height of 720 and an active height of 960 give 0.75.
  const float ratio = static_cast<float>(screen->ManualHeight()) / static_cast<float>(screen->ActiveHeight());
  ReusableList<ParticleSystem> found;
  GetAllWidget(root, *found);
  for (ParticleSystem* particles : found) {
    if (auto* renderer = particles->GetNode().Get<Engine::Renderer>()) SetRenderQueue(*renderer, kInFrontOfWindows);
    // Builds on the present size, so a second call for the same effect scales it again.
    particles->startSize.Scale(ratio);
    particles->Play();
  }
}

float GetAnimationClipLength(Animator* animator, std::string_view clip, std::string_view state) {
  float length = 0;
  if (const Engine::AnimatorController* controller = animator ? animator->Controller() : nullptr) {
    for (const Engine::AnimationClip* known : controller->Clips()) {
      // No early exit: of several clips with this name the last one counts.
      if (Engine::Trim(known->DisplayName()) == clip) length = known->length;
    }
  }
  // A state played backwards has a negative speed but still takes time: length 2 at speed -0.5
  // lasts 4. At speed 0 the plain length is returned, which avoids a division by zero.
  const float speed = std::abs(GetAnimatorStateSpeed(animator, state.empty() ? clip : state));
  return speed > 0 ? length / speed : length;
}

float GetAnimatorStateSpeed(Animator* animator, std::string_view state) {
  if (!animator) return 1;
  const float own = OwnSpeedOf(animator->Controller(), state);
  const std::string parameter = std::string(state) + "_speed";
  for (const Engine::AnimatorParameter& known : animator->Parameters()) {
    // Names are compared trimmed, but the animator is asked with the name as it stands. For "Run"
    // the parameter is "Run_speed"; an own speed of 2 and a value of 1.5 give 3.
    if (Engine::Trim(known.name) == parameter) return own * animator->GetFloat(known.name);
  }
  return own;
}

void SetAnimatorStatus(Node* node, bool enabled) {
  if (Animator* animator = AnimatorOf(node)) animator->SetEnabled(enabled);
}

// True says that the node has an Animator, not that it knows a state of this name.
bool PlayAnimatorClip(Node* node, std::string_view name) {
  return Play(node, name, -1, -1);
}

void PlayAnimatorClip(Node* node, std::string_view name, float normalizedTime) {
  // Names layer 0 and a starting point, where the other overload passes -1 for both, and drops the
  // result.
  Play(node, name, 0, normalizedTime);
}
