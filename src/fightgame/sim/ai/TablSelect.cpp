/*
 * Picks the local hero's target from two lists of creatures, by their distance and their angle
 * from his facing. One list is filled by a scan for enemies in reach and used again while it is
 * fresh; the other holds the monsters to interact with, which are added and removed from outside
 * and measured at each choice. Both hold plain pointers and own nothing, so a creature must leave
 * them before it is destroyed.
 */
#include "fightgame/sim/ai/TablSelect.h"

#include <algorithm>

#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// False, and the last measurement stays, for a friend and for one that is too far away.
bool Measure(const CMasterPlayer& master, CCreature& creature, float reach) {
  const float distance = FixedMath::ToFloat(master.DistanceTo(creature));
  if (distance > reach || !master.isEnemy(&creature)) return false;
  creature.m_Distance = distance;
  creature.m_ViewAngle = CAlgo::AngleBetween(master.GetDir(), creature.GetPos() - master.GetPos());
  return true;
}

// While the best so far lies within 15 degrees, the priority value decides: one at distance 8 and
// 10 degrees (9) loses to one at 4 and 40 degrees (8). If the best lies further aside, the smaller
// angle wins at any distance. Equal ones leave the earlier in place; null when none is alive.
CCreature* BestLiving(const std::vector<CCreature*>& candidates, bool nearMonster) {
  constexpr double kAhead = 15;  // degrees
  CCreature* best = nullptr;
  for (CCreature* other : candidates) {
    if (other->IsDie()) continue;
    const bool isBetter = !best || (nearMonster || best->m_ViewAngle <= kAhead
                                        ? TablSelect::GetPriorityValue(*other) < TablSelect::GetPriorityValue(*best)
                                        : other->m_ViewAngle < best->m_ViewAngle);
    if (isBetter) best = other;
  }
  return best;
}

}  // namespace

double TablSelect::GetPriorityValue(const CCreature& creature) {
  // Ten degrees weigh as much as one map unit: distance 6 at 30 degrees gives 9.
  return creature.m_Distance + creature.m_ViewAngle / 10;
}

CCreature* TablSelect::OnFindNearMonster(float distance, bool nearMonster) {
  const CMasterPlayer* master = m_stage.Players().GetMaster();
  if (!master) return nullptr;
  const int64_t now = int64_t{m_stage.Frame()} * kFrameMs;
  CCreature* current = SelectNext(nearMonster);
  const bool hasMoved = master->GetPos().Distance(s_LastScanPoints) >= FixedMath::Create(s_ScanMaxDis);
  // With no living candidate the scan is repeated at once, whatever its age. Until a new scan,
  // another `distance` has no effect.
  if (current && !hasMoved && now - s_LastScanTime <= s_ReScanTime) return current;
  ReScan(*master, distance);
  s_LastScanPoints = master->GetPos();
  s_LastScanTime = now;
  return SelectNext(nearMonster);
}

void TablSelect::OnTable(float distance, bool nearMonster) {
  if (CMasterPlayer* master = m_stage.Players().GetMaster())
    master->SetTarget(OnFindNearMonster(distance, nearMonster));
}

void TablSelect::ReScan(const CMasterPlayer& master, float distance) {
  s_ListCreature.clear();
  for (EThingType classId : {THINGCLASS_ACTOR, THINGCLASS_MONSTER}) {
    for (const auto& [uid, obj] : m_stage.Map().GetObjList(classId)) {
      // The cast relies on the map's lists of these two classes holding nothing but creatures. The
      // hero himself drops out in Measure, being of his own camp.
      auto& creature = static_cast<CCreature&>(*obj);
      if (Measure(master, creature, distance)) s_ListCreature.push_back(&creature);
    }
  }
}

CCreature* TablSelect::SelectNext(bool nearMonster) const {
  // The focus monster goes before nearer ones, but only if the scan found it in reach.
  for (CCreature* creature : s_ListCreature) {
    if (!creature->IsDie() && creature->GetUid() == m_stage.Monsters().GetSelectedMonster()) return creature;
  }
  return BestLiving(s_ListCreature, nearMonster);
}

void TablSelect::OnTableInteractBuild(float distance) {
  CMasterPlayer* master = m_stage.Players().GetMaster();
  if (!master) return;
  for (CCreature* creature : s_ListInteractMapMon) Measure(*master, *creature, distance);
  master->SetTarget(BestLiving(s_ListInteractMapMon, false));
}

void TablSelect::AddInteractMapMon(CMonster& monster) {
  if (!IsOnSameStage(monster)) return;
  if (std::ranges::count(s_ListInteractMapMon, &monster) == 0) s_ListInteractMapMon.push_back(&monster);
  UpdateBattleUi();
}

void TablSelect::RemoveInteractMapMon(const CMonster& monster) {
  if (std::erase(s_ListInteractMapMon, &monster) > 0) UpdateBattleUi();
}

void TablSelect::UpdateBattleUi() {
  m_stage.Tell(&StageView::SetShootCollectBtnActive, !s_ListInteractMapMon.empty());
}

}  // namespace MavoGame
