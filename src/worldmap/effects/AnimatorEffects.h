#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The small components that act on animators.

namespace Engine {
class Animator;
class Renderer;
}  // namespace Engine

// Keeps copies of one model out of step: each animator below gets a random parameter "Offset".
class AnimationRandom final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AnimationRandom>& type);

  void OnEnabled() override;
};

// Restarts its node in every frame if the first animator below had played its state through when this component
// started. The state is never read again.
class AnimatorTransLoopActive final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AnimatorTransLoopActive>& type);

  void OnStart() override;
  void OnFrame() override;

 private:
  bool m_hadPlayedThrough = false;
};

// Lets the animator on its node idle at full speed while the game's time is slowed.
class AnimatorActionIgnoreTimeScale final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AnimatorActionIgnoreTimeScale>& type);

  bool ApplyToAllAction = false;  // not only to "Base Layer.Idle"

  void OnStart() override;
  void OnFrame() override;

 private:
  Engine::Ref<Engine::Animator> m_animator;
};

// Switches the animators below its node off while none of their renderers is visible.
class OptimizeAnimator final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<OptimizeAnimator>& type);

  int32_t UpdateIntervalFrame = 1;

  void Init();  // collects the active animators that have active renderers
  void Clear() { m_nodes.clear(); }
  void UpdateAnimator();

  void OnCreated() override { Init(); }
  void OnFrame() override;

 private:
  struct Model {
    Engine::Ref<Engine::Animator> animator;
    std::vector<Engine::Ref<Engine::Renderer>> renderers;
  };
  std::vector<Model> m_nodes;
};
