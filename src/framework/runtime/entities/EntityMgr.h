#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/entities/NewEntity.h"

namespace MavoGame {

// The live entities by handle, and a small pool of removed ones for each resource id, from which the next entity of
// that resource and kind is revived. A handle is never 0, and a revived entity gets a new one.
//
//   const int32_t handle = EntityMgr::Instance()->CreateEntity(eEntityType::eBattleEntity, description, onReady);
//   if (NewEntity* unit = EntityMgr::Instance()->Find(handle)) unit->SetPos(position);
class EntityMgr : public ServerSingleton<EntityMgr> {
 public:
  static constexpr size_t m_unitMaxCacheNums = 6;  // in each pool
  static inline int32_t s_entityHandleId = 0;      // the last one given out

  // 0 for a kind that has no class. The callback never comes inside this call. A revived entity is always shown.
  int32_t CreateEntity(eEntityType eType, std::shared_ptr<EntityBaseInfo> baseInfo, EntityCallback initEnd);
  // Pools the entity when that is asked for and possible, else destroys it. Its shader effect ends.
  void RemoveEntity(int32_t uHandle, bool bCache = true, bool resCache = true);

  // The entity of a handle; nil when it was removed.
  std::shared_ptr<NewEntity> GetEnity(int32_t handle) const;
  // The same for a use that calls nothing which could remove the entity.
  NewEntity* Find(int32_t handle) const {
    const std::shared_ptr<NewEntity>* entity = m_entityMap.Find(handle);
    return entity ? entity->get() : nullptr;
  }
  // The thing of the fight that an entity shows; 0 for none.
  int64_t GetObjIdByEntityId(int32_t handle) const;
  // How many there are.
  uint32_t GetEntitysNum() const { return m_entityMap.Count(); }

  void Update(float fTime, float fDTime) override;
  // Destroys those that are kept for later.
  void ClearCache();
  void Destroy() override;  // only forgets the live entities

  // For the developer panel.
  std::string GetCahceEntityInfo() const;
  std::string GetDynamicEntityInfo() const;

  static void Describe(Engine::TypeInfo<EntityMgr>& type);

  Engine::Dictionary<int32_t, std::shared_ptr<NewEntity>> m_entityMap;
  Engine::Dictionary<int32_t, int64_t> m_entIdToObjId;  // the creature views write which logic object a handle shows

 private:
  using Entities = std::vector<std::shared_ptr<NewEntity>>;

  int32_t NextHandle();
  std::shared_ptr<NewEntity> TryGetEntityFromCache(eEntityType eType, int32_t resId);
  bool PushToPool(const std::shared_ptr<NewEntity>& ent);
  void AgePools(float seconds);

  Entities m_tempEntityList;
  Engine::Dictionary<int32_t, Entities> m_cacheEntityMap;  // oldest first
};

}  // namespace MavoGame
