/*
 * Ties a pooled entity to one use of it. Get compares the stored reuse id with the present one,
 * and the other calls go through Get, so they do nothing for a holder whose time has passed.
 * ShownEffect carries the same handle through the simulation as a Shown.
 */
#include "cardbattle/view/effects/HeldEffect.h"

#include "cardbattle/view/effects/RpgBattleEffectPool.h"

namespace CardView {

HeldEffect::HeldEffect(std::shared_ptr<CardBattleEntity> entity)
    : m_entity(std::move(entity)), m_reuseId(RpgBattleEffectPool::GetReuseId(*m_entity)) {}

CardBattleEntity* HeldEffect::Get() const {
  const bool isHeld = m_entity && RpgBattleEffectPool::GetReuseId(*m_entity) == m_reuseId && !m_entity->IsDestroyed();
  return isHeld ? m_entity.get() : nullptr;
}

Node* HeldEffect::GetNode() const {
  return Get() ? m_entity->GetObject() : nullptr;
}

void HeldEffect::WhenLoaded(CardBattleEntity::LoadCallback callback) const {
  if (Get()) m_entity->AddLoadCallBack(std::move(callback));
}

void HeldEffect::SetShow(bool shown) const {
  if (Get()) m_entity->SetShow(shown);
}

void HeldEffect::Return(float delay) const {
  if (Get()) RpgBattleEffectPool::AddEffectAsyn(m_entity, delay, m_reuseId);
}

void HeldEffect::Destroy() const {
  if (Get()) m_entity->Destroy();
}

Shown ShownEffect::From(const HeldEffect& effect) {
  // WasTaken is asked, not Get, so an effect that has already been returned still yields an
  // object.
  return effect.WasTaken() ? std::make_shared<ShownEffect>(effect) : nullptr;
}

HeldEffect ShownEffect::Of(const Shown& shown) {
  const auto* effect = dynamic_cast<const ShownEffect*>(shown.get());
  return effect ? effect->m_effect : HeldEffect();
}

void ShownEffect::SetPosition(Vector3 position) {
  if (CardBattleEntity* entity = m_effect.Get()) entity->SetPos(position);
}

}  // namespace CardView
