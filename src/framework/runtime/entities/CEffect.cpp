/*
 * Turns one row of the effect table into an entity and, where the row names one, a sound that
 * moves with it. Start creates them and settles the life time, Update counts that time and decides
 * when the effect is finished, and Destory removes what was made. Between calls just the handles
 * are kept and looked up anew through EntityMgr, so the entity may vanish at any moment without
 * leaving a dangling pointer here. Being finished removes nothing by itself: the owner has to call
 * Destory.
 */
#include "framework/runtime/entities/CEffect.h"

#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/TimeStep.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/FightPresentation.h"
#include "framework/runtime/entities/BoneEntity.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/entities/SoundMgr.h"

namespace MavoGame {

CEffect::CEffect(int32_t csvId, std::shared_ptr<EntityBaseInfo> entInfo, float maxtime, EntityCallback callback) {
  Start(csvId, std::move(entInfo), maxtime, std::move(callback));
}

CEffect::CEffect(int32_t csvId, float maxtime, EntityCallback callback) {
  if (csvId != 0) Start(csvId, nullptr, maxtime, std::move(callback));
}

void CEffect::Start(int32_t csvId, std::shared_ptr<EntityBaseInfo> entInfo, float maxtime, EntityCallback callback) {
  const std::shared_ptr<EffectCsvData> row = FightTable<CsvEffectCfg>(eAC_CsvEffectCfg)->GetData(csvId);
  if (!row || row->resId == 0) return;
  if (!entInfo) entInfo = std::make_shared<EntityBaseInfo>();
  entInfo->m_resID = row->resId;
  m_ent = EntityMgr::Required().CreateEntity(eEntityType::eEffectEntity, std::move(entInfo), std::move(callback));
  m_maxTime = maxtime > 0 ? maxtime : row->lifeTime;
  // With a maxtime of 0 and a lifeTime of 2.5 the limit is 2.5. If both are 0 there is no limit,
  // and the effect stays until it is destroyed or loses its entity.
  m_bAutoDel = m_maxTime != 0;

  // The entity has been made by now, so fast loading leaves out just the shake and the sound.
  if (FGLua::SpeedUpInLoading) return;
  if (row->shakeCamera > 0) FightPresentation::Current().ShakeCamera(row->shakeCamera);
  const NewEntity* entity = row->soundId != 0 ? EntityMgr::Required().Find(m_ent) : nullptr;
  if (entity) m_soundEnt = SoundMgr::Required().PlaySound(row->soundId, entity->GetPos(), nullptr);
}

void CEffect::Update(float /*fTime*/, float fDTime) {
  const EntityMgr& entities = EntityMgr::Required();
  const NewEntity* entity = entities.Find(m_ent);
  if (!entity || !entity->IsInited()) {
    // An entity that is still loading keeps the effect waiting, with no time counted.
    m_isFinish = !entity || !entity->IsLoading();
    return;
  }
  if (m_bAutoDel && !m_isFinish) {
    m_curTime += UsableStep(fDTime);
    // Reaching the limit is enough: at a limit of 1, the second counted step of 0.5 finishes it.
    m_isFinish = !(m_maxTime > m_curTime);
  }
  if (m_soundEnt == 0) return;
  if (NewEntity* sound = entities.Find(m_soundEnt); sound && sound->IsInited()) sound->SetPos(entity->GetPos());
}

void CEffect::Destory() {
  EntityMgr& entities = EntityMgr::Required();
  auto* unit = dynamic_cast<BoneEntity*>(entities.Find(m_parentEnt));
  // The bond goes first, while the entity can still be looked up by its handle.
  if (const NewEntity* entity = entities.Find(m_ent); unit && entity) unit->RemoveBindObject(*entity);
  entities.RemoveEntity(m_ent);
  if (m_soundEnt != 0) SoundMgr::Required().Remove(m_soundEnt);
}

std::shared_ptr<NewEntity> CEffect::GetEntity() const {
  return EntityMgr::Required().GetEnity(m_ent);
}

void CEffect::SetShow(bool bShow) {
  if (const std::shared_ptr<NewEntity> entity = GetEntity()) entity->SetShow(bShow, true);
}

void CEffect::SetBind(int32_t bindHandleId, std::string_view bingPoint) {
  const std::shared_ptr<NewEntity> entity = GetEntity();
  NewEntity* target = EntityMgr::Required().Find(bindHandleId);
  if (!entity || !target) return;
  auto* unit = dynamic_cast<BoneEntity*>(target);
  // The position is copied once, so without a bone the effect does not follow the target.
  if (Engine::Node* bone = unit ? unit->GetBone(bingPoint) : nullptr) {
    entity->SetParent(bone, true);
  } else {
    entity->SetPos(target->GetPos());
  }
}

void CEffect::BindTo(BoneEntity& unit) {
  m_parentEnt = unit.m_hid;
  if (NewEntity* entity = EntityMgr::Required().Find(m_ent)) unit.AddBindObject(*entity);
}

}  // namespace MavoGame
