#pragma once

#include <memory>
#include <string_view>

#include "cardbattle/view/effects/HeldEffect.h"
#include "engine/scene/Component.h"

// Keeps the effects that are not in use, by the lower-case file name of their path; the one returned last goes out
// first.
//
// Several parties may return one effect: its timer, its cast, its buff. A return counts only with the entity's current
// reuse id and raises it, so the late ones are ignored. Holders keep the id in a HeldEffect. No effect outlives its
// battle.
class RpgBattleEffectPool {
 public:
  using Entity = std::shared_ptr<CardBattleEntity>;

  static void Init();
  static void InitBattle();
  static bool HasInitBattle();
  static void Clear();  // destroys all effects of the battle, and ends their timers

  // At the parent's place. A new one is not loaded yet.
  static CardView::HeldEffect LoadEffect(std::string_view effect_path, Engine::Node& parent);
  static CardView::HeldEffect LoadDefaultEffect();  // the resource 0, if there is one; it is never placed

  static void AddEffect(const Entity& entity, int32_t reuseId);
  static void AddEffectAsyn(const Entity& entity, float time, int32_t reuseId);  // in game time
  static int32_t GetReuseId(const CardBattleEntity& entity) { return entity.m_hid; }

  static void SetLowHigh(Engine::Node& effect);  // hides the child "high" on weak devices and in fast battles
};

// Runs the pool's delayed returns, on the managers' node.
class RpgBattleEffectHelper final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RpgBattleEffectHelper>& type);
  void AddEffectAsyn(RpgBattleEffectPool::Entity entity, float time, int32_t reuseId);
};
