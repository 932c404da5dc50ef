#pragma once

#include <memory>

#include "cardbattle/view/ShownThing.h"
#include "cardbattle/view/effects/CardBattleEntity.h"

namespace CardView {

// A pooled effect as its holder knows it: the entity, with the reuse id that it had when it was taken. Once anybody has
// returned it the id moves on, and from then on this reads null and does nothing, whoever shows the entity by now.
class HeldEffect {
 public:
  HeldEffect() = default;
  explicit HeldEffect(std::shared_ptr<CardBattleEntity> entity);

  CardBattleEntity* Get() const;
  explicit operator bool() const { return Get(); }
  bool WasTaken() const { return m_entity != nullptr; }
  Node* GetNode() const;  // null while it loads

  void WhenLoaded(CardBattleEntity::LoadCallback callback) const;
  void SetShow(bool shown) const;
  void Return(float delay = 0) const;
  void Destroy() const;

 private:
  std::shared_ptr<CardBattleEntity> m_entity;
  int32_t m_reuseId = 0;
};

// The same in the hands of the simulation.
class ShownEffect final : public ShownThing {
 public:
  explicit ShownEffect(HeldEffect effect) : m_effect(std::move(effect)) {}
  static Shown From(const HeldEffect& effect);  // null when nothing was taken
  static HeldEffect Of(const Shown& shown);

  void SetPosition(Vector3 position) override;

 private:
  HeldEffect m_effect;
};

}  // namespace CardView
