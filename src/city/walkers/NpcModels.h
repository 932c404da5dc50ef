#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Animator;
}
class MVSpriteAnimation;

// Walk, Run and ProduceReturn move; in all others the figure stands.
enum class WalkState : int32_t {
  Edit,
  Idle,
  Walk,
  Fly,
  Sleep,
  Special,
  Click,
  Run,
  Collect,
  CutDown,
  Explore,
  ProduceReturn,
  None = 99
};

// The look of a walking figure: a component beside its walker.
class INpcModel : public Engine::Component {
 public:
  virtual void OnStateChanged(WalkState state) = 0;
  virtual void CheckDirection(Engine::Vector3 target) = 0;  // faces a point in the space of the figure's parent
  virtual void SetAnimationSpeed(float speed) = 0;

  static void Describe(Engine::TypeInfo<INpcModel>& type);
};

// A sprite with clips for five directions, named like "walk_3". Three more directions are mirrored.
class NpcSpriteAnimation final : public INpcModel {
 public:
  void OnStateChanged(WalkState state) override;
  void CheckDirection(Engine::Vector3 target) override;
  void SetAnimationSpeed(float /*speed*/) override {}

  void OnCreated() override;
  void OnEnabled() override { Refresh(); }

  static void Describe(Engine::TypeInfo<NpcSpriteAnimation>& type);

 private:
  void Refresh();
  void Mirror();

  int32_t m_direction = 0;  // the number of the clip; mirrored unless it is above 0
  WalkState m_state = WalkState::Idle;
  Engine::Ref<MVSpriteAnimation> m_sprite_animation;
  Engine::Ref<Engine::Node> pos_root;
};

// A model whose animator follows the integer parameter "state". It plays at speed 1 however fast the figure walks.
class Npc3D final : public INpcModel {
 public:
  void OnStateChanged(WalkState state) override;
  void CheckDirection(Engine::Vector3 target) override;
  void SetAnimationSpeed(float speed) override;

  void OnCreated() override;
  void OnEnabled() override { Refresh(); }

  static void Describe(Engine::TypeInfo<Npc3D>& type);

 private:
  void Refresh();

  Engine::Ref<Engine::Animator> m_animator;
  WalkState m_state = WalkState::Idle;
  float m_speed = 1;
};

namespace City {

// A point in the space of the figure's parent, in the world.
Engine::Vector3 WorldPointBeside(const Engine::Node& figure, Engine::Vector3 point);

}  // namespace City
