/*
 * Keeps the local hero's aim and his guide arrow. Both target getters hold on to m_target until
 * MustChooseAgain rejects it; then they have the stage's target selection choose and read the
 * outcome from m_target, not from a return value. The arrow is one effect whose handle lies in
 * guardEffect, and CheckArea turns it again towards curTargetMapArea.
 */
#include "fightgame/sim/creatures/CMasterPlayer.h"

#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {

void CMasterPlayer::CheckArea() {
  CPlayer::CheckArea();
  AimArrow(guardEffect);
}

void CMasterPlayer::Destory() {
  m_stage.Map().DestroyEffect(guardEffect);
  CPlayer::Destory();
}

bool CMasterPlayer::MustChooseAgain(float skillDistance, bool isUnfit) {
  // The exchange stands first, so a requested rescan is used up by one call, whatever the other
  // tests say. A target at exactly skillDistance is kept.
  return std::exchange(needReScan, false) || !m_target || isUnfit || m_target->IsDie() ||
         FixedMath::ToFloat(DistanceTo(*m_target)) > skillDistance;
}

CCreature* CMasterPlayer::GetTarget(int32_t skillId, float skillDistance) {
  if (MustChooseAgain(skillDistance, m_target && m_target->isUnbreakable())) {
    m_stage.TargetSelection().OnTable(skillDistance, SpecialCases::AimsAtNearest(skillId));
  }
  return m_target;
}

CCreature* CMasterPlayer::GetInteractTarget(float skillDistance) {
  if (MustChooseAgain(skillDistance, false)) m_stage.TargetSelection().OnTableInteractBuild(skillDistance);
  return m_target;
}

void CMasterPlayer::ForgetAim(bool rescan) {
  needReScan = rescan;
  m_stage.TargetSelection().ClearCandidates();
}

void CMasterPlayer::UpdateFaceToTarget() {
  if (m_target) SendRotationMessage({DirTo(*m_target), false, true});
}

void CMasterPlayer::SetUiCd(int32_t cdId, float seconds) {
  m_stage.Tell(&StageView::UpdateSkillCd, GetHeroID(), cdId, seconds);
}

bool CMasterPlayer::PlayPassiveSkill() {
  if (!CanUsePassiveSkill()) return false;
  PlayerUseSkillByIndex(2, nullptr);
  // A robot's count belongs to its AI, on all peers alike.
  if (IsSteered()) ResetUseBulletCount();
  return true;
}

void CMasterPlayer::OnMapAreaGuardEvent(bool show, const CThing* area) {
  m_stage.Map().DestroyEffect(guardEffect);
  if (!show) {
    if (curTargetMapArea == area) curTargetMapArea = nullptr;
    return;
  }
  constexpr int32_t kArrowEffect = 300029;
  // The cast below relies on the IsMapAreaObj test. A null area, or one of another stage, leaves
  // no area to point to.
  const bool isOwnArea = area && area->IsMapAreaObj() && IsOnSameStage(*area);
  curTargetMapArea = isOwnArea ? static_cast<const CMapAreaObj*>(area) : nullptr;
  // The callback may come after the stage is gone, so `this` is touched only once the stage has
  // been locked.
  const auto aim = [this, stage = m_stage.weak_from_this()](int32_t handle) {
    if (const auto alive = stage.lock()) AimArrow(handle);
  };
  const EffectRequest arrow{kArrowEffect, GetWorldPos(), CMap::ToWorldPos(m_dirPos), 0, 1, aim};
  guardEffect = m_stage.Tell(&StageView::CreateEffect, arrow);
}

void CMasterPlayer::AimArrow(int32_t handle) {
  if (handle == 0 || !curTargetMapArea) return;
  // The arrow stands 3 units from the hero: with the area 10 units away along x, forward is (1, 0,
  // 0) and the arrow is at his x + 3.
  const Engine::Vector3 forward = (curTargetMapArea->GetWorldPos() - GetWorldPos()).Normalized();
  m_stage.Tell(&StageView::AimEffect, handle, GetWorldPos() + forward * 3, forward);
}

}  // namespace MavoGame
