/*
 * Hands out handles for shown entities and recycles removed ones through pools keyed by resource
 * id. Creation first looks for a pooled entity of the same kind and resource and revives it under
 * a new handle; otherwise it makes one, which starts its own load. Removal takes the entity out of
 * the live map, undoes its surface changes, then pools or destroys it. The frame update steps the
 * live entities first and ages the pools afterwards.
 */
#include "framework/runtime/entities/EntityMgr.h"

#include <algorithm>

#include "base/runtime/FightDebuger.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "framework/runtime/TimeStep.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/EffectEntity.h"
#include "framework/runtime/entities/SceneEntity.h"
#include "framework/runtime/entities/SoundEntity.h"
#include "framework/runtime/resources/Resource.h"

namespace MavoGame {
namespace {

constexpr float kLongLivedSecondsInPool = 3600;

// Gives Make one fixed signature for each class, so that the instances fit in a table indexed by
// kind.
template <class Kind>
std::shared_ptr<NewEntity> MakeEntity(int32_t handle, EntityCallback initEnd, eEntityType type,
                                      std::shared_ptr<EntityBaseInfo> baseInfo) {
  return NewEntity::Make<Kind>(handle, std::move(initEnd), type, std::move(baseInfo));
}

// By eEntityType.
constexpr decltype(&MakeEntity<NewEntity>) kEntityMakers[] = {MakeEntity<NewEntity>,    MakeEntity<BoneEntity>,
                                                              MakeEntity<BattleEntity>, MakeEntity<SceneEntity>,
                                                              MakeEntity<EffectEntity>, MakeEntity<SoundEntity>};

// An entity can lose its object while it waits in the pool, so being there isn't enough. The
// resource is tested as well, since Revive does nothing without one.
bool CanBeRevived(const NewEntity& entity) {
  return entity.m_object && !Engine::IsDoomed(*entity.m_object) && entity.GetResource();
}

}  // namespace

int32_t EntityMgr::NextHandle() {
  // After INT32_MAX the count starts again at 1, so 0 stays free to mean no entity, and the loop
  // skips handles still in use. With 1 and 2 live after such a wrap, 3 is given.
  do {
    s_entityHandleId = s_entityHandleId < 0 || s_entityHandleId == INT32_MAX ? 1 : s_entityHandleId + 1;
  } while (m_entityMap.Contains(s_entityHandleId));
  return s_entityHandleId;
}

int32_t EntityMgr::CreateEntity(eEntityType eType, std::shared_ptr<EntityBaseInfo> baseInfo, EntityCallback initEnd) {
  if (!baseInfo) throw Engine::NullReference("an entity needs a description");
  const int32_t handle = NextHandle();
  // As an unsigned number a negative kind becomes huge, so the one comparison below guards both
  // ends of the table.
  const auto kind = static_cast<size_t>(eType);
  if (kind >= std::size(kEntityMakers)) {
    Debuger::LogError("", "error eType：{0}", {Engine::NameOf(eType)});
    return 0;
  }
  std::shared_ptr<NewEntity> entity = TryGetEntityFromCache(eType, baseInfo->m_resID);
  if (entity) {
    // Pooling left the entity hidden. Revive applies this flag through SetBaseInfo, so it has to
    // be set before the call.
    baseInfo->m_active = true;
    entity->Revive(handle, std::move(initEnd), std::move(baseInfo));
  } else {
    entity = kEntityMakers[kind](handle, std::move(initEnd), eType, std::move(baseInfo));
  }
  m_entityMap.Set(handle, std::move(entity));
  return handle;
}

std::shared_ptr<NewEntity> EntityMgr::TryGetEntityFromCache(eEntityType eType, int32_t resId) {
  Entities* pool = m_cacheEntityMap.Find(resId);
  if (!pool) return nullptr;
  // New arrivals go to the back, so this takes the one that has waited longest. Those that fail
  // the test stay in the pool.
  const auto found = std::ranges::find_if(*pool, [&](const std::shared_ptr<NewEntity>& entity) {
    return entity->m_entityType == eType && CanBeRevived(*entity);
  });
  if (found == pool->end()) return nullptr;
  std::shared_ptr<NewEntity> entity = std::move(*found);
  pool->erase(found);
  return entity;
}

void EntityMgr::RemoveEntity(int32_t uHandle, bool bCache, bool resCache) {
  std::shared_ptr<NewEntity>* live = m_entityMap.Find(uHandle);
  if (!live) return;
  // Taken out of both maps before any hook can run, so a nested removal of the same handle finds
  // nothing. The local pointer keeps the entity alive until the end.
  const std::shared_ptr<NewEntity> entity = std::move(*live);
  m_entityMap.Remove(uHandle);
  m_entIdToObjId.Remove(uHandle);
  if (!entity) return;
  // RemoveShader finds the effect by m_hid, so it must run before that is zeroed. It also puts the
  // original shaders back, and RestoreColor then tests and writes the tint on those.
  entity->RemoveShader();
  entity->RestoreColor();
  // Zero tells the walk in Update, whose copy may still hold this entity, to skip it.
  entity->m_hid = 0;
  if (!bCache || !PushToPool(entity)) entity->Destroy(resCache);
}

// False means that the entity wasn't taken and the caller still has to destroy it.
bool EntityMgr::PushToPool(const std::shared_ptr<NewEntity>& ent) {
  const int32_t resId = ent->GetEntityBaseInfo()->m_resID;
  if (resId == 0 || !ent->IsInited() || !ent->GetResource()) return false;
  const Entities& pool = m_cacheEntityMap[resId];
  if (pool.size() >= m_unitMaxCacheNums) return false;
  if (std::ranges::find(pool, ent) != pool.end()) {
    Debuger::LogInfo("", "===========================加入缓存{0}  {1}",
                     {ent->m_object, ent->GetResource()->GetResInfo()->nResID});
    return true;
  }
  ent->ClearBind();  // which saves the object from the end of a doomed parent
  // The time must be above zero, or AgePools drops the entity at its next pass. Other resources
  // get theirs from Stop, which sets 20 seconds in NewEntity.
  if (NewEntity::IsLongLived(resId)) {
    ent->m_destoryTime = kLongLivedSecondsInPool;
  } else {
    ent->Stop();
  }
  ent->SetShow(false, true);
  m_cacheEntityMap[resId].push_back(ent);  // looked up again, because hiding runs hooks
  return true;
}

std::shared_ptr<NewEntity> EntityMgr::GetEnity(int32_t handle) const {
  const std::shared_ptr<NewEntity>* entity = m_entityMap.Find(handle);
  return entity ? *entity : nullptr;
}

int64_t EntityMgr::GetObjIdByEntityId(int32_t handle) const {
  const int64_t* id = m_entIdToObjId.Find(handle);
  return id ? *id : 0;
}

void EntityMgr::Update(float fTime, float fDTime) {
  fDTime = UsableStep(fDTime);
  // Callbacks create and remove entities, so the walk is over a copy. The copy is kept for the next frame, when
  // assigning an unchanged entry costs no reference counting.
  Entities entities = std::move(m_tempEntityList);
  // The kept copy owns its entities, so one removed since the last frame may be freed only as its
  // slot is dropped or overwritten here.
  entities.resize(m_entityMap.Count());
  auto slot = entities.begin();
  for (const auto& [handle, entity] : m_entityMap) *slot++ = entity;
  for (const std::shared_ptr<NewEntity>& entity : entities) {
    if (entity && entity->m_hid != 0) Engine::Guarded([&] { entity->Update(fTime, fDTime); });
  }
  m_tempEntityList = std::move(entities);
  AgePools(fDTime);
}

void EntityMgr::AgePools(float seconds) {
  // Expired entities are destroyed after the walk, so that nothing their end sets off can change a
  // pool while it is being walked.
  Entities expired;
  for (auto& [resId, pool] : m_cacheEntityMap) {
    // Backwards, so that an erase shifts only entries already visited.
    for (size_t index = pool.size(); index-- > 0;) {
      // The time is tested before the step is taken off. With 1 second left and steps of 0.5, the
      // third update expires the entity.
      if (pool[index]->m_destoryTime > 0) {
        pool[index]->m_destoryTime -= seconds;
        continue;
      }
      expired.push_back(std::move(pool[index]));
      pool.erase(pool.begin() + index);
    }
  }
  for (const std::shared_ptr<NewEntity>& entity : expired) entity->Destroy(true);
}

void EntityMgr::ClearCache() {
  // The map is emptied before the first Destroy, so hooks can't disturb this walk.
  for (const auto& [resId, pool] : std::exchange(m_cacheEntityMap, {})) {
    for (const std::shared_ptr<NewEntity>& entity : pool) entity->Destroy(true);
  }
}

void EntityMgr::Destroy() {
  m_entityMap.Clear();
}

std::string EntityMgr::GetCahceEntityInfo() const {
  std::string text = "\n";
  for (const auto& [resId, pool] : m_cacheEntityMap) {
    // Pools emptied by revival or expiry stay in the map.
    if (pool.empty()) continue;
    Engine::Node* object = pool.front()->m_object;
    text += Engine::Format("个数：{0} 对象：{1}\n", pool.size(), object ? Engine::Value(object) : Engine::Value());
  }
  return text;
}

std::string EntityMgr::GetDynamicEntityInfo() const {
  std::string lines;
  int32_t count = 0;
  for (const auto& [handle, entity] : m_entityMap) {
    if (!entity) continue;
    const std::string name =
        entity->m_object ? entity->m_object->Name() : std::to_string(entity->GetEntityBaseInfo()->m_resID) + "(野对象)";
    // The numbering starts at 0, so count ends as the total for the heading.
    lines += Engine::Format("{0}.{1}\n", count++, name);
  }
  return Engine::Format(" 数量[{0}]:\n{1}", count, lines);
}

}  // namespace MavoGame
