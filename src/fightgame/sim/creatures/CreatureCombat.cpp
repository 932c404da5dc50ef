// CCreature: damage, death, taunt and the impacts that it holds.

#include <algorithm>

#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/skills/CImpactLogic.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {

// Impacts that a visit adds are not met, and one without a logic fades.
template <class Visit>
void CCreature::ForEachLiveImpact(const Visit& visit) {
  const size_t count = m_impacts.size();
  // The size is asked again each time, as a visit may also shorten the list.
  for (size_t index = 0; index < std::min(count, m_impacts.size()); ++index) {
    // A copy of the pointer, since a visit may add to the list and move its entries, or drop this
    // one.
    const std::shared_ptr<CImpact> impact = m_impacts[index];
    const CImpactLogic* logic = impact->GetLogic();
    if (!logic) ImpactOnImpactFadeOut(*impact);
    // An impact without a logic was marked as faded just above, so the null logic is never
    // followed.
    if (!impact->IsFadeOut()) visit(*impact, *logic);
  }
}

// A hit passes the shield, the taunts, the impacts of the target and those of the attacker, and
// only then the HP. An unbreakable creature stops after the second step: its shield is still worn
// down, and it still remembers who hit it.
void CCreature::OnDamage(int32_t damage, CCreature* attacker, bool critical, int32_t skillId, CImpact* impact,
                         bool headShot) {
  damage = CalculateShield(damage);
  BeHit(attacker, damage);
  if (damage >= 1 && isUnbreakable()) return;
  // An instant impact never enters the list, so the loop below would miss it.
  if (impact && impact->GetLogic() && !impact->IsOvertimed()) {
    impact->GetLogic()->onDamage(*impact, *this, attacker, damage, skillId, impact);
  }
  ForEachLiveImpact([&](CImpact& held, const CImpactLogic& logic) {
    logic.onDamage(held, *this, attacker, damage, skillId, impact);
  });
  // Takes the damage by reference: the attacker's impacts may still change it, so this has to come
  // before the HP are taken.
  if (attacker) attacker->OnDamageTarget(damage, this, skillId);
  HealthIncrement(-damage, attacker, critical, headShot);
}

void CCreature::OnDamageTarget(int32_t& damage, CCreature* target, int32_t skillId) {
  ForEachLiveImpact(
      [&](CImpact& held, const CImpactLogic& logic) { logic.onDamageTarget(held, *this, target, damage, skillId); });
  // Comes after the impacts, so that life steal and a hero's energy follow the changed damage.
  OnCauseDamage(damage, target, skillId);
}

void CCreature::OnCauseDamage(int32_t damage, CCreature* target, int32_t skillId) {
  const SkillCsvInfo* skill = damage >= 1 && skillId >= 1 ? m_stage.Tables().Skill(skillId) : nullptr;
  if (!skill || skill->BloodNum < 1) return;
  // BloodNum is a percentage: 250 damage with 10 give 25 HP. It counts the whole hit, even where
  // the target had fewer HP left.
  const int32_t stolen = Engine::ToInteger(static_cast<double>(damage) * skill->BloodNum * 0.01);
  // The target is named as sender because a creature's healing of itself shows no text.
  if (stolen > 0) HealthIncrement(stolen, target);
}

int32_t CCreature::CalculateShield(int32_t damage) {
  const int32_t shield = GetPropNum(CREATURE_SHIELD);
  if (shield <= 0) return damage;
  const int32_t passed = std::max(0, damage - shield);
  // A shield of 30 against 50 lets 20 pass and ends at 30 + 20 - 50 = 0. One of 100 against 30
  // lets nothing pass and keeps 70.
  SetPropNum(CREATURE_SHIELD, shield + passed - damage);
  return passed;
}

void CCreature::HealthIncrement(int32_t increment, CCreature* sender, bool critical, bool headShot) {
  if (increment > 0 && IsDie()) return;
  broadcastHealAndDamageMsg(sender, critical, increment);
  const bool wasAlive = !IsDie();
  // Added in 64 bits and clamped, so neither a huge heal nor a huge hit can wrap around.
  SetHp(static_cast<int32_t>(std::clamp<int64_t>(int64_t{GetHP()} + increment, 0, INT32_MAX)));
  // Only the hit that takes the last HP goes on to OnDie; further hits on a dead body don't repeat
  // it.
  if (increment >= 0 || !wasAlive || !IsDie()) return;
  if (headShot && IsMonster()) ShowHeadShotHud();
  OnDie(sender);
}

void CCreature::broadcastHealAndDamageMsg(const CCreature* sender, bool critical, int32_t hp) {
  if (!m_mtBase || sender == this) return;
  if (hp >= 1) {
    ShowFloatingText("+" + Engine::ToText(hp), eHUDType::FIGHT_ADDBLOOD);
  } else if (sender && sender->IsMaster()) {
    const int32_t maxHp = GetMaxHP();
    // The share of the maximum HP that the hit took, at most 1: 250 of 1000 give 0.25. A hit that
    // a shield absorbed whole still shows, as 0.
    const float part = maxHp > 0 ? std::min(-static_cast<float>(hp) / static_cast<float>(maxHp), 1.f) : 1;
    ShowFloatingText(Engine::ToText(hp), critical ? eHUDType::ENEMY_ONCRIT : eHUDType::ENEMY_ONHIT, part);
  } else if (IsMaster()) {
    ShowFloatingText(Engine::ToText(hp), eHUDType::HERO_ONHIT);
  }
}

void CCreature::OnDie(CCreature*) {
  // Impacts fade first, so that their logics undo their effects before the body is stopped and
  // EnterDie begins.
  ImpactOnDieDisplay();
  if (!m_action.CanDoNextAction(0)) m_action.InterruptCurrentAction();
  SetHeadVisible(false);
  DoStop();
  // A move that has outlived its creature logic would carry the body on for ever.
  if (m_beginMove) StopMove();
  ShowLife(false);
  EnterDie();
}

void CCreature::BeHit(const CCreature* sender, int32_t damage) {
  // Heroes keep no taunts. The attacker's ratio weighs the hit: 40 damage with a ratio of 3 count
  // as 120.
  if (sender && !IsPlayer()) m_taunts.AddHit(sender->GetUid(), damage * sender->m_TauntRatio, GetCurFrameIndex());
}

void CCreature::SetTauntRatio(int32_t ratio) {
  m_TauntRatio = ratio * SpecialCases::TauntFactor(m_stage.Map().GetSceneId(), GetUid());
}

// True means that the impact took effect, not that it is held: an instant one is only activated,
// and a lasting one may merely refresh its like.
bool CCreature::ImpactRegisterImpact(CImpact& impact) {
  if (!impact.GetLogic() || (isUnbreakable() && impact.GetStandFlag() == 0)) return false;
  if (!impact.IsOvertimed()) {
    ImpactOnImpactActived(impact);
    return true;
  }
  if (ImpactReplaceMutuallyExclusiveImpact(impact)) return true;
  if (!ImpactAddNewImpact(impact, true)) return false;
  // Its activation may have ended it already, and nothing would take the effect away then.
  if (impact.GetEffectId() > 0 && !impact.IsFadeOut()) ShowBuff(true, impact.GetEffectId(), impact.GetEffectBone());
  return true;
}

bool CCreature::ImpactReplaceMutuallyExclusiveImpact(const CImpact& impact) {
  bool isRefreshed = false;
  ForEachLiveImpact([&](CImpact& held, const CImpactLogic&) {
    if (isRefreshed || !held.IsOvertimed() || held.m_typeId != impact.m_typeId) return;
    // The held impact starts its time again with its own parameters, and the new one is dropped.
    // Only the first match is refreshed.
    held.m_continuanceElapsed = 0;
    isRefreshed = true;
  });
  return isRefreshed;
}

bool CCreature::ImpactAddNewImpact(CImpact& impact, bool active) {
  if (ImpactGetSize() >= GetMaxImpactNum() || !IsOnSameStage(impact)) return false;
  impact.m_serialNo = ++m_sNSeedOfImpacts;
  // Needs an impact that a shared_ptr owns already. It joins the list before its activation, so
  // that its logic finds it there.
  m_impacts.push_back(impact.shared_from_this());
  if (active) ImpactOnImpactActived(impact);
  // Read last, so that the activation can still set it.
  return !impact.miss;
}

void CCreature::ImpactReplaceImpact(CImpact& dst, CImpact& src) {
  const bool isOtherType = dst.m_typeId != src.m_typeId;
  src.m_serialNo = ++m_sNSeedOfImpacts;
  src.m_isRelease = dst.m_isRelease = true;
  // The old effect is taken away only for another type, and the new one shown on the same
  // condition; between impacts of one type it plays on.
  ImpactOnImpactFadeOut(dst, isOtherType);
  src.SetOwnParamByIndex(0, dst.GetOwnParamByIndex(0));
  // The time since the last interval carries over, so a replacement doesn't put off the next one.
  src.m_intervalElapsed = dst.m_intervalElapsed;
  if (src.IsOvertimed() && ImpactAddNewImpact(src, true) && isOtherType && src.GetEffectId() > 0 && IsPlayer()) {
    ShowBuff(true, src.GetEffectId(), src.GetEffectBone());
  }
  src.m_isRelease = false;
}

void CCreature::ImpactOnImpactActived(CImpact& impact) {
  if (const CImpactLogic* logic = impact.GetLogic()) logic->onActive(impact, *this);
}

void CCreature::ImpactOnImpactFadeOut(CImpact& impact, bool bDelEffectShow) {
  if (impact.IsFadeOut()) return;
  // Marked before the logic runs, so that a fade-out that leads back here ends at the check above.
  // The entry itself stays in the list until the cleanup.
  impact.MarkFadeOutFlag();
  const CImpactLogic* logic = impact.GetLogic();
  if (!logic) return;
  logic->onFadeOut(impact, *this);
  if (bDelEffectShow && impact.m_kindId != -1 && impact.IsOvertimed() && impact.GetEffectId() > 0) {
    ShowBuff(false, impact.GetEffectId(), impact.GetEffectBone());
  }
}

// Calls come in pairs, -1 and then 1, with the same impacts held in between. Parameter 0 names the
// property and parameter 1 the amount.
void CCreature::ApplyPropertyImpacts(int32_t sign) {
  // These are used up rather than raised.
  constexpr int32_t kStores[] = {CREATURE_PROPID_HPCUR, CREATURE_PROPID_ENERGY, CREATURE_PROPID_BULLETNUM};
  ForEachLiveImpact([&](CImpact& held, const CImpactLogic& logic) {
    const int32_t property = held.GetImpactParam(0);
    if (logic.getLogicId() != CImpactLogic::kProperty || std::ranges::count(kStores, property)) return;
    AddPropNum(property, sign * held.GetImpactParam(1));
  });
}

void CCreature::ImpactCleanupAllFadeOutImpacts() {
  std::erase_if(m_impacts, [](const std::shared_ptr<CImpact>& impact) { return impact->IsFadeOut(); });
}

void CCreature::ImpactEnterFrame(int32_t) {
  // Faded entries are erased here, before the loop, and not while impacts are being visited.
  ImpactCleanupAllFadeOutImpacts();
  ForEachLiveImpact([this](CImpact& impact, const CImpactLogic& logic) { logic.EnterFrame(impact, *this); });
}

void CCreature::ImpactOnFaintDisplay() {
  ForEachLiveImpact([this](CImpact& impact, const CImpactLogic&) {
    if (impact.IsOvertimed() && impact.IsFaintDisPlay()) ImpactOnImpactFadeOut(impact);
  });
}

void CCreature::ImpactOnDieDisplay() {
  ForEachLiveImpact([this](CImpact& impact, const CImpactLogic&) {
    if (impact.IsOvertimed()) ImpactOnImpactFadeOut(impact);
  });
}

int32_t CCreature::ImpactDispelSpecificImpactByTypeId(int32_t typeId, int32_t needDispel) {
  int32_t count = 0;
  ForEachLiveImpact([&](CImpact& impact, const CImpactLogic&) {
    // A needDispel of 0 or less sets no limit. With three matches and a needDispel of 2, two fade
    // and 2 is returned.
    if (impact.m_typeId != typeId || (needDispel > 0 && count >= needDispel)) return;
    ImpactOnImpactFadeOut(impact);
    ++count;
  });
  return count;
}

CImpact* CCreature::ImpactGetFirstImpactOfSpecificImpactId(int32_t kindId) const {
  // The list owns the impact: the pointer must not be kept across frames, as the cleanup erases
  // what has faded.
  return FindFirst(&m_impacts, [&](const CImpact& impact) { return !impact.IsFadeOut() && impact.m_kindId == kindId; })
      .get();
}

CImpact* CCreature::ImpactGetFirstImpactOfSpecificTypeId(int32_t typeId) const {
  // Unlike the search by kind, this one may return an impact that has faded and waits for the
  // cleanup.
  return FindFirst(&m_impacts, [&](const CImpact& impact) { return impact.m_typeId == typeId; }).get();
}

}  // namespace MavoGame
