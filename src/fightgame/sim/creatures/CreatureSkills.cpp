// CCreature: learned skills, cooldowns, and the start of a skill.

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/skills/CSkillMgr.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

// Straight projectiles start two units ahead of their caster.
void FillMissingPositions(CmdFspLogicSendSkill& cmd, const SkillCsvInfo* skill, Vector2d casterPos) {
  const bool fliesStraight =
      skill && skill->isFlySub && !skill->isFlyDelaySub && !skill->isBarrierSkill && !skill->IsFlyReach;
  // A zero vector means that the sender gave no position. A straight projectile from (10, 5) with
  // direction (1, 0) starts at (12, 5).
  if (cmd.m_startPos.EqualsZero()) cmd.m_startPos = fliesStraight ? casterPos + cmd.m_dirPos * 2 : casterPos;
  if (cmd.m_targetPos.EqualsZero()) cmd.m_targetPos = casterPos;
  // This comes last because it needs the filled target position, and it replaces even a start that
  // was given.
  if (SpecialCases::StartsAtTarget(cmd.skillId)) cmd.m_startPos = cmd.m_targetPos;
}

}  // namespace

bool CCreature::skillAddSkill(int32_t skillId, int32_t level) {
  const SkillCsvInfo* row = m_stage.Tables().Skill(skillId);
  if (!row) {
    Engine::Log::Info(Engine::Format("找不到技能:{0}", skillId));
    return false;
  }
  // Both the skill row and the data row for this level must exist before the list is touched, so a
  // failure leaves the learned skills unchanged.
  const int32_t dataId = SkillDataIdOf(*row, level);
  if (!m_stage.Tables().SkillDataOrLog(dataId)) {
    Engine::Log::Write(Engine::LogType::Log, Engine::Format("找不到技能数据:{0}", dataId), Engine::kContentMistake);
    return false;
  }
  const int32_t index = GetSkillIndexBySkillId(skillId);
  // A skill that is already known keeps its object and only gets the new level, so no id is added
  // twice here.
  if (index < 0) mSkills.push_back(std::make_shared<CSkill>(m_stage.Tables().skills.GetSkillInfo(skillId)));
  (index < 0 ? mSkills.back() : mSkills[index])->mSkillLevel = level;
  return true;
}

bool CCreature::SkillAddAttrSkill(int32_t skillId, int32_t level) {
  const AttrSkillCsvInfo* row = m_stage.Tables().attributeSkills.GetSkillInfo(skillId).get();
  // Level 0 is refused quietly, whereas a level outside the table is reported as a content
  // mistake.
  if (level == 0 || !row) return false;
  // Levels count from 1: with three values, level 3 reads Value[2] and level 4 is refused.
  if (level < 1 || level > std::ssize(row->Value)) {
    Engine::ReportMistake(Engine::Format("属性技能[{0}]不存在等级[{1}]配置!", skillId, level));
    return false;
  }
  // The amount is remembered so that TakeBackAttrSkills can subtract exactly this much. The entry
  // holds a plain pointer, so the table must keep the row at least as long.
  m_appliedAttributes.push_back({row, row->Value[level - 1]});
  ApplyAttribute(*row, row->Value[level - 1]);
  // A change of the maximum HP also sets the current HP to the new maximum.
  if (row->Prop == CREATURE_PROPID_HPMAXCUR) InitPropNum(CREATURE_PROPID_HPCUR, GetMaxHP());
  return true;
}

void CCreature::ApplyAttribute(const AttrSkillCsvInfo& row, int32_t amount) {
  // Rows of any other type change nothing.
  if (row.Type == AttrEffectType::Percent) AddPropPercenet(row.Prop, amount);
  if (row.Type == AttrEffectType::Value) AddPropNum(row.Prop, amount);
}

void CCreature::TakeBackAttrSkills() {
  // The list is emptied before the amounts are reversed, so a second call takes nothing back
  // twice.
  for (const auto& [row, amount] : std::exchange(m_appliedAttributes, {})) ApplyAttribute(*row, -amount);
}

// A skill that is known at a lower level than asked for counts as missing and gives null.
std::shared_ptr<CSkill> CCreature::skillGetSkill(int32_t skillId, int32_t level) const {
  const int32_t index = GetSkillIndexBySkillId(skillId);
  return index >= 0 && mSkills[index]->mSkillLevel >= level ? mSkills[index] : nullptr;
}

bool CCreature::ClearAllSkill() {
  mSkills.clear();
  return true;
}

// Gives the place in the order of learning, or -1 for a skill that is not learned.
int32_t CCreature::GetSkillIndexBySkillId(int32_t skillId) const {
  const auto found = std::ranges::find(mSkills, skillId, &CSkill::GetSkillId);
  return found == mSkills.end() ? -1 : static_cast<int32_t>(found - mSkills.begin());
}

CCreature::SkillUse& CCreature::UseOf(int32_t skillId) {
  const auto found = std::ranges::find(m_skillUses, skillId, &SkillUse::skillId);
  // The first request for an id adds an empty entry, so a caller gets one for any id.
  return found != m_skillUses.end() ? *found : m_skillUses.emplace_back(SkillUse{skillId, {}, {}});
}

bool CCreature::checkTargetValid(int32_t skillId, int32_t targetType, int64_t targetId) const {
  const SkillCsvInfo* skill = m_stage.Tables().Skill(skillId);
  // Only skills that select a creature need an existing target; the others pass with any target.
  return skill && (skill->ClickType != Select_Creature || m_stage.GetCreature(targetType, targetId));
}

void CCreature::SetCooldown(int32_t cdId, int32_t cdTm, bool isRefresh) {
  // With cooldowns switched off nothing is recorded, and IsCooldowned treats a missing entry as
  // over.
  if (!m_stage.Switches().cooldowns) return;
  const CdInfo cooldown{cdId, m_stage.Frame(), GetAcceleratedTime(std::max(cdTm, 0))};
  // An entry with the same id is overwritten, so a new cooldown neither adds to the old one nor
  // waits for it.
  const auto found = std::ranges::find(mCooldownTimes, cdId, &CdInfo::id);
  (found == mCooldownTimes.end() ? mCooldownTimes.emplace_back() : *found) = cooldown;
  if (isRefresh && IsMaster())
    static_cast<CMasterPlayer*>(this)->SetUiCd(cdId, static_cast<float>(cooldown.tm) * 0.001f);
}

bool CCreature::IsCooldowned(int32_t cdId) const {
  const auto found = std::ranges::find(mCooldownTimes, cdId, &CdInfo::id);
  // The frames since the start are turned into milliseconds. A length of 0 is over in the very
  // frame it was set, which ClearAllSkillCD relies on.
  return found == mCooldownTimes.end() || int64_t{m_stage.Frame() - found->sframeIndex} * kFrameMs >= found->tm;
}

bool CCreature::SkillIsSkillCooldowned(int32_t skillId) const {
  const SkillCsvInfo* skill = m_stage.Tables().Skill(skillId);
  // An id of -1 means that the skill has no cooldown of this kind. The common and the own cooldown
  // must both be over.
  const auto isOver = [this](int32_t cdId) { return cdId == -1 || IsCooldowned(cdId); };
  return skill && isOver(skill->CommonCdType) && isOver(skill->CdId);
}

std::vector<std::shared_ptr<CSkill>> CCreature::SkillsThatAreReady(bool isReady) const {
  // Filters a copy, so the learned skills stay as they are, but the entries are the same shared
  // objects.
  std::vector<std::shared_ptr<CSkill>> skills = mSkills;
  std::erase_if(skills, [&](const auto& skill) { return SkillIsSkillCooldowned(skill->GetSkillId()) != isReady; });
  return skills;
}

void CCreature::ClearAllSkillCD() {
  // Writes a cooldown of length 0 instead of erasing the entry, so the local hero's display is
  // reset along with it.
  for (const std::shared_ptr<CSkill>& skill : GetNoCanUseSkillList()) SetCooldown(skill->GetCooldownId(), 0, true);
}

bool CCreature::CanUseSkillNow(int32_t skillId) const {
  // Without remaining action time the action itself decides. Otherwise the row of the requested
  // skill does, not that of the running one.
  if (GetActionTime() < 1) return m_action.CanDoNextAction(skillId);
  const SkillCsvInfo* skill = m_stage.Tables().Skill(skillId);
  return skill && skill->CanBeStopBySkill;
}

SystemMessageKey CCreature::skillCanUseThisSkillInThisStatus(int32_t skillId) const {
  const SkillCsvInfo* skill = m_stage.Tables().Skill(skillId);
  // The first matching reason is returned, so a creature that is both fainted and silenced reports
  // the faint if the skill is barred by it.
  if (skillId == -1 || !skill) return SYSMSG_ERROR;
  if (skill->Faint && CheckState(State_Faint)) return SYSMSG_CannotUseByFaint;
  if (skill->Silent && (CheckState(State_Silent) || CheckState(State_UnSealFlag))) return SYSMSG_CannotUseBySilent;
  // Blindness bars only normal attacks, which are recognised by their place in the list of skills.
  if (CheckState(State_Blind) && IsNormalAttack(GetSkillIndexBySkillId(skillId))) return SYSMSG_CannotUseByBlind;
  return SYSMSG_OK;
}

// True means that the command was used up, even if the skill was then refused. False means that it
// came too early.
bool CCreature::StartUseSkill(CmdFspLogicSendSkill cmd) {
  if (!CanUseSkillNow(cmd.skillId)) {
    // RetryPendingCommand tries it again in the following frames; for creatures that are not
    // steered it is lost.
    if (IsSteered()) m_nextSkillCmd = cmd;
    return false;
  }
  FillMissingPositions(cmd, m_stage.Tables().Skill(cmd.skillId), m_curPos);
  const CCreature* target = m_stage.GetCreature(cmd.targetType, cmd.targetId);
  if (IsMaster()) {
    m_stage.Tell(&StageView::SetFirstJoyStick);
    m_stage.Tell(&StageView::SetCrossHairPos, target);
  }

  // Asked before the energy is set to 0 below. A command that does not need the check counts as
  // having the means.
  const bool hasMeans = !cmd.needsMeans || HasMeansFor(cmd.skillId);
  // The energy goes before the skill acts, so that what the skill earns stays.
  const std::shared_ptr<CSkill> learned = IsPlayer() ? skillGetSkill(cmd.skillId) : nullptr;
  const bool costsEnergy = learned && learned->GetCostEnergy();
  // Kept for a refusal: an energy of 80 goes to 0 for the attempt and back to 80 if TryUseSkill
  // fails.
  const int32_t energy = m_properties.Base(CREATURE_PROPID_ENERGY);
  if (costsEnergy) SetPropNum(CREATURE_PROPID_ENERGY, 0);

  // Creatures that are not players, and players who have not learned the skill, use it at level 1.
  const int32_t level = learned ? learned->mSkillLevel : 1;
  if (TryUseSkill(cmd.skillId, level, target, cmd.m_startPos, cmd.m_targetPos, cmd.m_dirPos, hasMeans) == SYSMSG_OK) {
    OnSkillStarted(cmd.skillId);
  } else if (costsEnergy) {
    SetPropNum(CREATURE_PROPID_ENERGY, energy);
  }
  return true;
}

SystemMessageKey CCreature::DoUseSkill(int32_t skillId, int32_t skillLv, const CCreature* target, Vector2d startPos,
                                       Vector2d targetPos, Vector2d targetDir) {
  // Skips what StartUseSkill does around the attempt: no wait for the running action, no check of
  // means and no energy cost.
  return TryUseSkill(skillId, skillLv, target, startPos, targetPos, targetDir, true);
}

SystemMessageKey CCreature::TryUseSkill(int32_t skillId, int32_t skillLv, const CCreature* target, Vector2d startPos,
                                        Vector2d targetPos, Vector2d targetDir, bool hasMeans) {
  const SkillCsvInfo* skill = m_stage.Tables().Skill(skillId);
  if (!skill) {
    Engine::Log::Info(Engine::Format("CCreature::doUseSkill找技能ID = {0}，对应的配置", skillId));
    return SYSMSG_ERROR;
  }
  // Refusals up to the bullet check leave the current move and action alone, because nothing has
  // been stopped yet.
  if (const SystemMessageKey status = skillCanUseThisSkillInThisStatus(skillId); status != SYSMSG_OK) return status;
  // Teammates never reload, so their count may go below 0.
  const bool costsBullets = IsPlayer() && skill->CostBulletNum > 0;
  if (costsBullets && IsSteered() && GetBulletNum() < 1) return SYSMSG_BulletNotEnough;

  // From here on the running logic may already be cut off, even if the skill is refused below.
  if (!skill->NotForceAction) StopCreatureLogic(true);
  // Not earlier: a client sends a skill until it comes back, and the surplus ones act as they do during a cooldown.
  if (!hasMeans) return SYSMSG_INVALIDSKILL;
  if (!CSkillMgr::ProcessSkillRequest(*this, skillId, skillLv, target, startPos, targetPos, targetDir)) {
    return GetTarDepParams(skillId).m_errCode;
  }
  // Bullets are paid only after the request has succeeded, so a refused skill costs none.
  if (costsBullets) AddPropNum(CREATURE_PROPID_BULLETNUM, -skill->CostBulletNum);
  if (IsSteered()) TakeShootingStance(*skill);
  if (IsMaster()) m_stage.Raise(FG_GameEvent::CameraEvent, skillId);
  SetCreatureLogic(CmdFspEnum::eFspSendSkill);
  // If the new action holds the creature, this call does nothing and EnterFrame drives the skill.
  // If not, the logic ends at once, and a walk goes on because the stop is not abortive.
  StopCreatureLogic(false);
  m_stage.Tell(&StageHost::OnSkillReleased, *this, skillId);
  return SYSMSG_OK;
}

void CCreature::TakeShootingStance(const SkillCsvInfo& skill) {
  if (skill.isEneterShoot) {
    // Short actions are stretched to a minimum: an ActionTime of 300 stays 300 with the animator
    // camera but becomes 500 without it.
    EnterShootCombat(std::max(skill.ActionTime, m_stage.Switches().cameraUseAnimator ? 250 : 500));
  } else {
    // Any other skill ends shoot combat at once instead of waiting for the timer in EnterFrame.
    LeaveShootCombat(true);
  }
}

}  // namespace MavoGame
