#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

// Small components that ride on effects and models.

namespace Engine {
class LineRenderer;
}

// The side that owns the effect. A cast sets it on the effects that it shows on its own unit.
class RPGBattleEffectOwnerFlag : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleEffectOwnerFlag>& type);
  bool IsPlayer = false;
};

// Old effect assets carry this; the pool keeps the reuse id in the entity.
class RPGBattleEffectReuseId final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleEffectReuseId>& type);
  int32_t ReuseId = 0;
};

// The node that an effect belongs to, though it is not its child.
class RPGBattleFollowTarget final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleFollowTarget>& type);
  Engine::Ref<Engine::Node> TargetTrans;
};

// Draws the lines below it from the effect's follow target to itself.
class RPGBattleSkillEffectHook final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleSkillEffectHook>& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  std::vector<Engine::Ref<Engine::LineRenderer>> m_lines;
};

// Lays the lines below it through some nodes. The point of a destroyed node stays where it was.
class LineRendererPositionUpdate final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<LineRendererPositionUpdate>& type);
  void SetPositionTransList(std::vector<Engine::Ref<Engine::Node>> nodes);
  void OnFrame() override;

 private:
  std::vector<Engine::Ref<Engine::LineRenderer>> m_lines;
  std::vector<Engine::Ref<Engine::Node>> m_nodes;
};

// Marks the part of a laser that is stretched, and along which axes.
class SkillEffectScaleable final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<SkillEffectScaleable>& type);
  bool ScaleX = false, ScaleY = true, ScaleZ = false;
  float BaseFactor = 900;  // the length at the scale 1

  Engine::Vector3 ScaleBy(float factor) const {
    return {ScaleX ? factor : 1, ScaleY ? factor : 1, ScaleZ ? factor : 1};
  }
  void Set() { GetNode().SetLocalScale(ScaleBy(2)); }
};

// Stretches a laser between two nodes. Its x axis points at the target.
class ScaleableEffectUpdate final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ScaleableEffectUpdate>& type);
  Engine::Ref<Engine::Node> OriginTrans, TargetTrans;

  void DoUpdate();
  void OnCreated() override;
  void OnFrame() override { DoUpdate(); }

 private:
  struct Stretched {
    Engine::Ref<Engine::Node> node;
    Engine::Vector3 baseScale;
  };

  Engine::Ref<SkillEffectScaleable> m_scaleable;
  std::vector<Stretched> m_stretched;
};

class FightHelper {
 public:
  // Of the animations, particle systems and animators of a node and its active descendants.
  static void ChangeAllSpeed(Engine::Node& tr, float nSpeed);
};

// Makes what lies below it follow one speed, which a step of the guide sets to 0.
class RPGTimeManager final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGTimeManager>& type);
  static inline float speed = 1;
  void OnFrame() override;

 private:
  float m_last_speed = 1;
};

// Beside a unit's animator: whose animation events these are.
class AnimationEventReceiver final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<AnimationEventReceiver>& type);
  Engine::Ref<Engine::Node> go;
};

// Names the parts of a model that others show and hide.
class ModelPointInfo final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ModelPointInfo>& type);
  Engine::Ref<Engine::Node> MainWeapon;
};
