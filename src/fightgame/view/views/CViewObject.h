#pragma once

#include <memory>
#include <vector>

#include "fightgame/view/views/CViewBase.h"
#include "fightgame/view/views/Placement.h"

namespace MavoGame {

// A view whose entities move. The logic's reports go into the move data of the same index as the entity, and the view
// places the entity from them in each frame. An index without move data, and a report that is not finite, are ignored.
class CViewObject : public CViewBase {
 public:
  using CViewBase::CViewBase;

  void AddMoveInfo() override { AddMoveInfo(std::make_shared<MtBaseMoveInfo>()); }
  void AddMoveInfo(std::shared_ptr<MtBaseMoveInfo> info);
  std::shared_ptr<MtBaseMoveInfo> GetMoveInfo(int32_t index) const;

  // Where it is from now on. What moves goes there smoothly; a creature that stands needs SetTeleport, too. `index`
  // counts what moves from 0, as in all methods here.
  void SetPos(Engine::Vector3 pos, int32_t index) override;
  // The direction in which it moves. Projectiles also face it, a creature only when it appears.
  void SetDir(Engine::Vector3 dir, int32_t index) override;
  // How fast it goes, in scene units per second.
  void SetSpeed(float speed, int32_t index, bool resetAni) override;
  // With true a creature jumps to its position in the next frame. Projectiles don't.
  void SetTeleport(bool isTeleport, int32_t index) override;
  // Whether something is in its way. Only scripts read it.
  void SetBarrier(bool isBarrier, int32_t index) override;

  Engine::Vector3 GetPos(int32_t index) const;  // throws RangeError without move data
  Engine::Vector3 GetDir(int32_t index) const;
  float GetSpeed(int32_t index) const;

  // Places the entity between its last two positions, and returns where.
  Engine::Vector3 _UpdateMove(NewEntity& entity, const MtBaseMoveInfo& info) const;
  // Moves the entity on as it has gone until now, and returns where it is.
  Engine::Vector3 _UpdateMove(float fTime, float fDTime, NewEntity& entity, MtBaseMoveInfo& info) const;

  static void Describe(Engine::TypeInfo<CViewObject>& type);

  bool m_bMaster = false;  // it shows the local player's hero

 protected:
  MtBaseMoveInfo* FindMove(int32_t index) const {
    return CheckedIndex(index) < m_listMoveInfo.size() ? m_listMoveInfo[index].get() : nullptr;
  }
  int32_t MoveCount() const { return static_cast<int32_t>(m_listMoveInfo.size()); }

 private:
  MtBaseMoveInfo* MoveToChange(int32_t index) { return IsDestroyed() ? nullptr : FindMove(index); }
  Engine::Vector3 Place(NewEntity& entity, Engine::Vector3 position) const;

  std::vector<std::shared_ptr<MtBaseMoveInfo>> m_listMoveInfo;
};

}  // namespace MavoGame
