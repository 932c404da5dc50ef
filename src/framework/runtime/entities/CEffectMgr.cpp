/*
 * Creates effects, keeps them by the handle of their entity and drives them frame by frame. The
 * Create variants build a description, hand it to a new CEffect and record that if it got an
 * entity. Update then advances each recorded effect, destroys those found finished, and last moves
 * the ones that follow a unit. Followers stand in two dictionaries, m_mapEffect for their life and
 * m_followPos for their movement, so ending one effect has to clear both.
 */
#include "framework/runtime/entities/CEffectMgr.h"

#include "base/runtime/GameMistakes.h"
#include "engine/values/Format.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/entities/BoneEntity.h"
#include "framework/runtime/entities/EntityMgr.h"

namespace MavoGame {
namespace {

std::shared_ptr<EntityBaseInfo> EffectDescription(Engine::Vector3 pos, Engine::Vector3 rota, float scale) {
  auto info = std::make_shared<EntityBaseInfo>();
  info->m_vPos = pos;
  info->m_vRotate = rota;
  info->m_vScale = {scale, scale, scale};
  info->m_ilayer = eEL_Effect;
  return info;
}

}  // namespace

// An effect without an entity is not stored, so handle 0 stays free to mean "nothing", and the
// object goes when the caller's pointer does.
int32_t CEffectMgr::Record(const std::shared_ptr<CEffect>& effect) {
  if (effect->GetHandle() != 0) m_mapEffect.Set(effect->GetHandle(), effect);
  return effect->GetHandle();
}

int32_t CEffectMgr::Create(int32_t effectId, Engine::Vector3 pos, Engine::Vector3 rota, float liveTime, float mVol,
                           EntityCallback loaded) {
  if (effectId == 0) return 0;
  return Record(std::make_shared<CEffect>(effectId, EffectDescription(pos, rota, mVol), liveTime, std::move(loaded)));
}

int32_t CEffectMgr::Create(int32_t effectId, Engine::Vector3 pos, Engine::Vector3 rota, EntityCallback loaded,
                           float scale) {
  return Create(effectId, pos, rota, 0, scale, std::move(loaded));
}

int32_t CEffectMgr::Create(int32_t effectId, NewEntity& newEnt, std::string_view bingPoint, EntityCallback loaded,
                           float scale) {
  if (effectId == 0) return 0;
  if (!FightTable<CsvEffectCfg>(eAC_CsvEffectCfg)->GetData(effectId)) {
    LogMistake("", "找不到特效{0}", {effectId});
    return 0;
  }
  auto* unit = newEnt.GetEntityType() == eEntityType::eBattleEntity ? dynamic_cast<BoneEntity*>(&newEnt) : nullptr;
  Engine::Node* bone = unit ? unit->GetBone(bingPoint) : nullptr;
  if (!bone) return Create(effectId, newEnt.GetPos(), newEnt.GetRotate(), std::move(loaded), scale);

  const std::shared_ptr<EntityBaseInfo> info = EffectDescription({}, {}, scale);
  // The description's position and rotation stay zero here because the bone is the parent. The
  // life time of 0 passed below selects the row's.
  info->m_parent = bone;
  const auto effect = std::make_shared<CEffect>(effectId, info, 0, std::move(loaded));
  // Binding comes after construction, since BindTo looks up the entity that the constructor has
  // created.
  effect->BindTo(*unit);
  return Record(effect);
}

int32_t CEffectMgr::CreateByCreaturePos(int32_t effectId, std::shared_ptr<NewEntity> newEnt, int32_t followType,
                                        EntityCallback loaded) {
  auto* unit = dynamic_cast<BoneEntity*>(newEnt.get());
  const int32_t handle = unit ? Create(effectId, unit->GetPos(), {}, std::move(loaded)) : 0;
  // A null newEnt or one without bones gives handle 0, which is not recorded, so unit is not null
  // inside this block.
  if (const std::shared_ptr<CEffect> effect = GetEffect(handle)) {
    effect->m_followType = followType;
    effect->BindTo(*unit);
    m_followPos.Set(effect, std::move(newEnt));
  }
  return handle;
}

void CEffectMgr::Destroy(int32_t hid) {
  // This pointer keeps the effect alive after both dictionaries have let go of it, so that Destory
  // can still be called on it.
  const std::shared_ptr<CEffect> effect = GetEffect(hid);
  if (!effect) return;
  m_followPos.Remove(effect);
  m_mapEffect.Remove(hid);
  effect->Destory();
}

std::shared_ptr<CEffect> CEffectMgr::GetEffect(int32_t handleId) const {
  return FindRecord(&m_mapEffect, handleId);
}

void CEffectMgr::Update(float fTime, float fDTime) {
  // A walk over a Dictionary survives removals.
  for (const auto& [handle, effect] : m_mapEffect) {
    // The check precedes the update, so an effect that finishes in this frame is destroyed in the
    // next one.
    if (effect->IsFinish()) {
      Destroy(handle);
    } else {
      effect->Update(fTime, fDTime);
    }
  }
  MoveFollowers();
}

void CEffectMgr::MoveFollowers() {
  constexpr int32_t kFollowsFeet = 1;
  for (const auto& [effect, unit] : m_followPos) {
    // Units can be revived under a new handle. If the effect was bound to handle 7 and the same
    // object now has 12, the entry is dropped; the effect itself plays on where it is.
    if (!effect || !unit || !effect->IsBoundTo(*unit)) {
      // The key is copied because the reference points into the entry being removed.
      m_followPos.Remove(std::shared_ptr<CEffect>(effect));
    } else if (NewEntity* entity = EntityMgr::Required().Find(effect->GetHandle()); entity && entity->IsInited()) {
      // For a unit at height 2 with an m_headPos of 1.8, type 1 puts the effect at 2 and other
      // types at 3.8.
      entity->SetPos(unit->GetPos() +
                     Engine::Vector3(0, effect->m_followType == kFollowsFeet ? 0 : unit->m_headPos, 0));
    }
  }
}

void CEffectMgr::Destroy() {
  m_mapEffect.Clear();
  m_followPos.Clear();
}

std::string CEffectMgr::GetEffectInfo() const {
  std::string text = Engine::Format(" 数量[{0}]:\n", m_mapEffect.Count());
  int32_t index = 0;
  for (const auto& [handle, effect] : m_mapEffect) {
    const std::shared_ptr<NewEntity> entity = effect->GetEntity();
    if (!entity) {
      text += "当前特效的ent为空\n";
    } else if (entity->m_object) {
      text += Engine::Format("{0}.{1}\n", index, entity->m_object->Name());
    } else {
      text += Engine::Format("{0}.当前特效的object为空了 {1}\n", index, entity->GetEntityBaseInfo()->m_strName);
    }
    // Effects without an entity count as well, so the printed numbers can skip.
    ++index;
  }
  return text;
}

}  // namespace MavoGame
