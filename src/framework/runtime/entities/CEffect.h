#pragma once

#include "framework/runtime/entities/NewEntity.h"

namespace MavoGame {

class BoneEntity;

// One row of the effect table at play: its entity, its sound and its life time. It keeps handles, so it lets go of
// whatever somebody else has removed.
class CEffect {
 public:
  // A maxtime of 0 or less is the row's life time. Without a row, or a resource in it, there is no entity.
  CEffect(int32_t csvId, std::shared_ptr<EntityBaseInfo> entInfo, float maxtime, EntityCallback callback);
  CEffect(int32_t csvId, float maxtime, EntityCallback callback);

  // The time counts from when the entity is ready. An effect that has lost its object, or never gets one, is finished.
  void Update(float fTime, float fDTime);
  bool IsFinish() const { return m_isFinish; }
  void Destory();

  int32_t GetHandle() const { return m_ent; }  // 0 without an entity
  std::shared_ptr<NewEntity> GetEntity() const;
  void SetShow(bool bShow);
  // Onto that entity's bone, else to its position.
  void SetBind(int32_t bindHandleId, std::string_view bingPoint);
  // It is shown and hidden with the unit from now on.
  void BindTo(BoneEntity& unit);
  bool IsBoundTo(const NewEntity& unit) const { return m_parentEnt != 0 && unit.m_hid == m_parentEnt; }

  static void Describe(Engine::TypeInfo<CEffect>& type);

  int32_t m_followType = 0;  // 1 follows the unit's feet, any other its head

 private:
  void Start(int32_t csvId, std::shared_ptr<EntityBaseInfo> entInfo, float maxtime, EntityCallback callback);

  int32_t m_ent = 0, m_parentEnt = 0, m_soundEnt = 0;
  float m_curTime = 0, m_maxTime = 0;
  bool m_isFinish = false;
  bool m_bAutoDel = true;
};

}  // namespace MavoGame
