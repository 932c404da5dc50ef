#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/values/TypeInfoFwd.h"
#include "fightgame/sim/stage/ThingView.h"
#include "framework/runtime/entities/EntityMgr.h"

namespace MavoGame {

// The kinds of views.
enum class eMtType {
  MtSkill_Base,
  MtSkill_SingleBullet,
  MtSkill_MultiBullet,
  MtSkill_Aoe,
  MtCreature,
  MtScene,
  MtModule,
  None
};

// The on-screen side of one object of the fight. CViewObjectMgr makes it, updates it in every frame until it reports
// that it is finished, and then destroys it. It owns entities by their handles; the first is its main entity.
//
// Things, scripts and other views may keep a view for too long, so a destroyed view ignores every call, and load
// callbacks hold it weakly (WhileAlive). A negative index throws RangeError.
class CViewBase : public ThingView, public std::enable_shared_from_this<CViewBase> {
 public:
  explicit CViewBase(eMtType type = eMtType::None) : m_mtType(type) {}

  void DoCmd(const IFspCmdType& cmd) override;
  bool Update(float fTime, float fDTime) { return !m_isDestroyed && OnUpdate(fTime, fDTime); }  // false: finished
  void Destroy();

  // It has been told to end, and is destroyed in the next pass. One that ends by itself may never say so.
  bool GetIsDestory() const { return m_Destory; }
  bool IsDestroyed() const { return m_isDestroyed; }

  // Null beyond the list, and for a handle whose entity is gone.
  std::shared_ptr<NewEntity> GetEnt(int32_t index) const;
  int32_t GetHId(int32_t index) const override;
  void AddEnt(int32_t handle);
  void RemoveEnt(int32_t index);  // the handle keeps its place
  const std::vector<int32_t>& Handles() const { return m_listEnt; }

  static void Describe(Engine::TypeInfo<CViewBase>& type);

  eMtType m_mtType;
  bool m_Destory = false;

 protected:
  virtual void OnCommand(const IFspCmdType& /*cmd*/) {}
  virtual bool OnUpdate(float /*fTime*/, float /*fDTime*/) { return !m_Destory; }
  virtual void OnDestroy() {}  // once, before the entities are released

  // For a use that calls nothing which could remove the entity.
  NewEntity* FindEnt(int32_t index) const {
    const int32_t handle = GetHId(index);
    return handle != 0 ? EntityMgr::Required().Find(handle) : nullptr;
  }

  // A callback that calls step(view, arguments...) unless the view has been destroyed by then.
  template <class View, class Step>
  static auto WhileAlive(View* view, Step step) {
    return [view, owner = view->weak_from_this(), step](auto... arguments) {
      if (const auto alive = owner.lock(); alive && !alive->IsDestroyed()) step(*view, arguments...);
    };
  }

  static size_t CheckedIndex(int32_t index) {
    if (index < 0) ThrowNegativeIndex(index);
    return static_cast<size_t>(index);
  }
  // The layer of creatures and ground markers, which the B build shows on the UI's layer.
  static int32_t LayerForBuild(int32_t layer = eEL_Dynamic);

 private:
  friend class CViewObjectMgr;
  [[noreturn]] static void ThrowNegativeIndex(int32_t index);

  std::vector<int32_t> m_listEnt;
  bool m_isDestroyed = false;
  bool m_isListed = false;  // spares the view list a search
};

}  // namespace MavoGame
