/*
 * Takes a request to use a skill from its first check to its start. ProcessSkillRequest turns away
 * a creature that is dead, hindered, cooling down or busy, writes the aim into the CTarDepParams
 * of that skill and goes on to ActiveSkill. That one has instanceSkill bind table row and level
 * data to the creature's CSkillInfo, looks up the data logic and starts it by skill type. Aim and
 * info must be filled in before the logic runs, because it is handed no more than the creature and
 * the skill id.
 */
#include "fightgame/sim/skills/CSkillMgr.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CSkillDataLogic.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// Answers false so that a check can refuse and return in one statement, also on the right of an ||
// in ActiveSkill.
bool RefuseSkill(CTarDepParams& aim, SystemMessageKey reason) {
  aim.m_errCode = reason;
  return false;
}

}  // namespace

bool CSkillMgr::ProcessSkillRequest(CCreature& me, int32_t skillId, int32_t level, const CCreature* target,
                                    Vector2d startPos, Vector2d targetPos, Vector2d targetDir) {
  if (!me.Stage().Tables().Skill(skillId)) return false;
  CTarDepParams& aim = me.GetTarDepParams(skillId);
  if (skillId == -1) {
    aim.m_errCode = SYSMSG_OK;
    return true;
  }
  if (me.IsDie()) return RefuseSkill(aim, SYSMSG_DIE);
  // The precise status is dropped here: whatever hinders the creature, the caller sees
  // SYSMSG_LIMITUSESILL.
  if (me.skillCanUseThisSkillInThisStatus(skillId) != SYSMSG_OK) return RefuseSkill(aim, SYSMSG_LIMITUSESILL);
  if (!me.SkillIsSkillCooldowned(skillId)) return RefuseSkill(aim, SYSMSG_COOLDOWNING);
  if (!me.Action().CanDoNextAction(skillId)) return RefuseSkill(aim, SYSMSG_BUSY);

  // The aim is written after the checks above, so a request that they refuse leaves the aim of the
  // previous use as it was, apart from m_errCode.
  aim.m_activatedSkill = skillId;
  aim.m_SkillLevel = level;
  aim.SetTargetObj(target);
  aim.m_targetPosition = targetPos;
  aim.m_startPosition = startPos;
  aim.m_direction = targetDir;
  if (!ActiveSkill(me, skillId)) return false;
  aim.m_errCode = SYSMSG_OK;  // also for a skill that has not found the target that it can do without
  return true;
}

bool CSkillMgr::ActiveSkill(CCreature& me, int32_t skillId) {
  CTarDepParams& aim = me.GetTarDepParams(skillId);
  CSkillInfo& info = me.GetSkillInfo(skillId);
  // Clears what the last use left, and has to come before instanceSkill, which fills the info
  // anew.
  info.Cleanup();
  // The logic is looked up after a successful binding, since its id comes with the skill data that
  // instanceSkill assigns.
  const CSkillDataLogic* logic =
      instanceSkill(me, skillId, aim.m_SkillLevel) ? CSkillDataLogic::Of(me, skillId) : nullptr;
  if (!logic) return RefuseSkill(aim, SYSMSG_INVALIDSKILL);
  // Asked again because ActiveSkill can also be called without ProcessSkillRequest.
  if (!me.SkillIsSkillCooldowned(skillId)) return RefuseSkill(aim, SYSMSG_COOLDOWNING);
  if (!logic->targetCheckForactivateOnce(me, skillId)) return false;

  info.m_skillState = true;
  switch (info.GetSkillType()) {
    case Type_Charge:
      return logic->StartCharging(me, skillId) || RefuseSkill(aim, SYSMSG_ERROR);
    case Type_Channel:
      return logic->StartChanneling(me, skillId) || RefuseSkill(aim, SYSMSG_ERROR);
    case Type_Launch:
      return logic->StartLaunching(me, skillId) || RefuseSkill(aim, SYSMSG_ERROR);
    // Other types have nothing to start. The use still counts as a success, with a warning in the
    // log.
    default:
      Engine::Log::Warning(Engine::Format("尝试激活一个不需要激活的技能 {0}！", skillId));
      return true;
  }
}

bool CSkillMgr::instanceSkill(CCreature& me, int32_t skillId, int32_t level) {
  const StageTables& tables = me.Stage().Tables();
  const SkillCsvInfo* skill = tables.Skill(skillId);
  if (!skill) return false;
  CSkillInfo& info = me.GetSkillInfo(skillId);
  info.AssignSkill(tables.skills.GetSkillInfo(skillId));

  // Reports the level that was asked for and puts the valid one in its place: std::exchange
  // returns the old value while it stores the new one. With a MaxLevel of 5, a request for level 7
  // is reported as 7 and goes on as 5.
  const auto correctTo = [&](int32_t valid) {
    Engine::ReportMistake(Engine::Format("技能{0}等级{1}非法！", skillId, std::exchange(level, valid)));
  };
  if (level == 0) correctTo(1);
  if (level > skill->MaxLevel) correctTo(skill->MaxLevel);
  // Stores the corrected level, so that later readers of the aim agree with the data row chosen
  // below.
  me.GetTarDepParams(skillId).m_SkillLevel = level;

  const int32_t dataId = SkillDataIdOf(*skill, level);
  const SkillDataCsvInfo* data = tables.SkillData(dataId);
  if (!data) {
    Engine::ReportMistake(
        Engine::Format("没有技能{0}等级{1}的id为{2}表格数据SkillData，请联系策划~~~", skillId, level, dataId));
    return false;
  }
  info.AssignSkillData(*data);
  return true;
}

}  // namespace MavoGame
