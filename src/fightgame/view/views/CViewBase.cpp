/*
 * Runs the common part of a view's life around the hooks of its subclasses. DoCmd notes an end
 * command in m_Destory and starts a timeline on the main entity before it passes the command on,
 * while Destroy calls the cleanup hook and then removes the listed entities. Parts are looked up
 * by index through GetHId, where 0 stands for no entity.
 */
#include "fightgame/view/views/CViewBase.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/settings/Const.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/device/Guarded.h"
#include "engine/values/Error.h"
#include "fightgame/sim/stage/Commands.h"

namespace MavoGame {

void CViewBase::DoCmd(const IFspCmdType& cmd) {
  if (m_isDestroyed) return;
  if (cmd.GetCmdType() == CmdFspEnum::eMtBaseDestory) m_Destory = true;
  if (cmd.GetCmdType() == CmdFspEnum::eTimeline) {
    const NewEntity* entity = FindEnt(0);
    auto* player = entity && entity->m_object ? entity->m_object->GetBelow<Engine::TimelinePlayer>() : nullptr;
    if (player) player->Play();
  }
  OnCommand(cmd);
}

void CViewBase::Destroy() {
  // The flag is set before the hook runs, so a Destroy from within OnDestroy returns at once and
  // AddEnt takes no more handles.
  if (std::exchange(m_isDestroyed, true)) return;
  Engine::Guarded([this] { OnDestroy(); });
  for (const int32_t handle : std::exchange(m_listEnt, {})) {
    if (EntityMgr* entities = EntityMgr::Instance()) entities->RemoveEntity(handle);
  }
}

int32_t CViewBase::GetHId(int32_t index) const {
  return CheckedIndex(index) < m_listEnt.size() ? m_listEnt[index] : 0;
}

std::shared_ptr<NewEntity> CViewBase::GetEnt(int32_t index) const {
  NewEntity* entity = FindEnt(index);
  return entity ? entity->shared_from_this() : nullptr;
}

void CViewBase::AddEnt(int32_t handle) {
  if (!m_isDestroyed && std::ranges::find(m_listEnt, handle) == m_listEnt.end()) m_listEnt.push_back(handle);
}

void CViewBase::RemoveEnt(int32_t index) {
  if (const int32_t handle = GetHId(index)) EntityMgr::Required().RemoveEntity(handle);
}

int32_t CViewBase::LayerForBuild(int32_t layer) {
  return Const::IsBVersion() ? eEL_UI : layer;
}

void CViewBase::ThrowNegativeIndex(int32_t index) {
  throw Engine::RangeError("a view has no part with the index " + std::to_string(index));
}

}  // namespace MavoGame
