/*
 * Components that steer the animators of their nodes. Two act on what they find when enabled or
 * started; the other two adjust animators as frames pass. OptimizeAnimator works from a list that
 * Init collects, so animators added later are missed until Init runs again.
 */
#include "worldmap/effects/AnimatorEffects.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/device/Clock.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"

using Engine::Animator;

void AnimationRandom::OnEnabled() {
  for (Animator* animator : GetNode().GetAllBelow<Animator>(true)) {
    animator->SetFloat("Offset", Engine::Random::Shared().Between(0.0f, 1.0f));
  }
}

void AnimatorTransLoopActive::OnStart() {
  const Animator* animator = GetNode().GetBelow<Animator>();
  // A normalized time of 1 is one full pass: 0.4 leaves the flag false, 1.0 sets it.
  m_hadPlayedThrough = animator && animator->CurrentState(0).normalizedTime >= 1;
}

void AnimatorTransLoopActive::OnFrame() {
  if (!m_hadPlayedThrough) return;
  const Engine::Ref<Engine::Node> node = &GetNode();
  node->SetActive(false);
  // Hiding the node can run hooks that destroy it, hence the reference and the second test.
  if (node) node->SetActive(true);
}

void AnimatorActionIgnoreTimeScale::OnStart() {
  m_animator = GetNode().Get<Animator>();
}

void AnimatorActionIgnoreTimeScale::OnFrame() {
  static const int32_t IDLE_HASH = Animator::Hash("Base Layer.Idle");
  if (!m_animator) return;
  const bool isUnscaled = ApplyToAllAction || m_animator->CurrentState(0).fullPathHash == IDLE_HASH;
  // Written in each frame, so the mode falls back to Normal once the idle state is left.
  m_animator->updateMode = isUnscaled ? Engine::AnimatorUpdateMode::Unscaled : Engine::AnimatorUpdateMode::Normal;
}

void OptimizeAnimator::Init() {
  Clear();
  for (Animator* animator : GetNode().GetAllBelow<Animator>()) {
    const std::vector<Engine::Renderer*> renderers = animator->GetNode().GetAllBelow<Engine::Renderer>();
    // An animator without renderers is left out, because any_of over an empty list is false and
    // would switch it off for good.
    if (!renderers.empty()) m_nodes.push_back({animator, {renderers.begin(), renderers.end()}});
  }
}

void OptimizeAnimator::OnFrame() {
  // An interval of 4 updates on frames 0, 4 and 8. The first test also keeps zero out of the
  // division.
  if (UpdateIntervalFrame <= 1 || Engine::Clock::FrameNumber() % UpdateIntervalFrame == 0) UpdateAnimator();
}

void OptimizeAnimator::UpdateAnimator() {
  std::erase_if(m_nodes, [](const Model& model) { return !model.animator; });
  const auto isVisible = [](const Engine::Renderer* renderer) { return renderer && renderer->IsVisible(); };
  for (const Model& model : m_nodes) model.animator->SetEnabled(std::ranges::any_of(model.renderers, isVisible));
}
