/*
 * Takes a skill from its start to the effects on its targets. The Start methods read the aim
 * stored in the creature, claim its action channel and set the cooldown. Hits then come from
 * ActivateOnce at launch, from activateEachTick in the heartbeat of CActionMgr, or from a skill
 * object through ActivateOnceFly and ActivateOnceFlyDelay. These four ways meet in Apply, which
 * rolls critical hits, calls the skill logic and hands out the effects. What changes during a cast
 * is kept in the creature's CTarDepParams and CSkillInfo, so the order of reads and writes there
 * matters.
 */
#include "fightgame/sim/skills/CSkillDataLogic.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/skills/Combat.h"
#include "fightgame/sim/skills/Scanners.h"
#include "fightgame/sim/skills/SkillObjects.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// The action time is set whether the skill can be shown or not.
std::optional<SkillCast> BeginCast(CCreature& me, const SkillCsvInfo& skill) {
  me.SetActionTime(skill.ActionTime);
  const SkillShowCsvData* show = me.Stage().Tables().Show(skill.ShowId);
  if (!show) {
    Engine::Log::Write(Engine::LogType::Log, Engine::Format("找不到表现的技能:{0}", skill.ShowId),
                       Engine::kContentMistake);
    return std::nullopt;
  }
  const CTarDepParams& aim = me.GetTarDepParams(skill.Id);
  return SkillCast{me,
                   skill,
                   *show,
                   me.Stage().Tell(&StageView::CreateSkillView, show->showType),
                   aim.m_targetPosition,
                   aim.m_direction};
}

}  // namespace

// Goes by the logic id in the creature's own skill info. The result is null when no logic is
// registered for it, so callers must check.
const CSkillDataLogic* CSkillDataLogic::Of(CCreature& me, int32_t skillId) {
  return me.Stage().Logics().GetSkillDataLogic(me.GetSkillInfo(skillId).GetLogicId());
}

CCreature* CSkillDataLogic::GetTargetObj(CCreature& me, int32_t skillId) {
  CTarDepParams& aim = me.GetTarDepParams(skillId);
  CCreature* target = me.Stage().GetCreature(aim.m_margetObjType, aim.m_targetObjId);
  if (target && !target->IsDie()) return target;
  // The reason stays in the aim, where the caller can read it after getting null.
  aim.m_errCode = SYSMSG_InvalidTarget;
  return nullptr;
}

bool CSkillDataLogic::targetCheckForactivateOnce(CCreature& me, int32_t skillId) const {
  if (me.GetSkillInfo(skillId).GetSelectType() == Select_Self) return true;
  const CCreature* target = GetTargetObj(me, skillId);
  // It is enough that one side sees the other as an enemy. A missing or dead target passes as
  // well, so only a living one with no enmity either way is refused here.
  if (!target || me.isEnemy(target) || target->isEnemy(&me)) return true;
  me.GetTarDepParams(skillId).m_errCode = SYSMSG_InvalidTargetIsFriend;
  return false;
}

bool CSkillDataLogic::StartLaunching(CCreature& me, int32_t skillId) const {
  // The skill id must have a row in the skill table.
  const SkillCsvInfo& skill = *me.Stage().Tables().Skill(skillId);
  const std::optional<SkillCast> cast = BeginCast(me, skill);
  // Without a row for its show the skill counts as started, but gets no object, cooldown or hit.
  if (!cast) return true;
  // The channel is claimed before the object is made, so a refusal leaves the earlier
  // m_skillObject in its place.
  if (!me.Action().RegisterInstantActionForSkill(cast->view.get(), skill)) return false;
  // This local pointer keeps the object alive through ActivateOnce, even if a hit replaces or
  // clears m_skillObject.
  const std::shared_ptr<CSkillObjectBase> skillObject = CreateSkillObject(*cast);
  me.GetSkillInfo(skillId).m_skillObject = skillObject;
  cooldownProcess(me, skill);
  // A flying skill hits later, when its object calls one of the flight methods.
  if (!skill.isFlySub) ActivateOnce(skillObject.get(), me, skillId);
  EffectOnUnitOnceBefore(me, skillId);

  // In free mode a shooter's facing is the player's own business.
  const bool isFreeMode = me.Stage().Switches().freeMode;
  if (CAlgo::IsFacing(cast->dir) && (!isFreeMode || !skill.isEneterShoot)) me.SetDir(cast->dir, false, !isFreeMode);
  return true;
}

bool CSkillDataLogic::StartCharging(CCreature& me, int32_t skillId) const {
  // Without a charge time the skill launches at once. Otherwise only the effects that come before
  // the hit are applied here, and the launch is left to a later call.
  if (me.GetSkillInfo(skillId).m_chargeTime < 1) return StartLaunching(me, skillId);
  EffectOnUnitOnceBefore(me, skillId);
  return true;
}

bool CSkillDataLogic::StartChanneling(CCreature& me, int32_t skillId) const {
  const SkillCsvInfo& skill = *me.Stage().Tables().Skill(skillId);
  CSkillInfo& info = me.GetSkillInfo(skillId);
  if (info.m_channelTime < 1) {
    Engine::ReportMistake(Engine::Format("CSkillDataLogic::startChanneling 技能 {0} 引导是0，不合法！", skillId));
    return false;
  }
  EffectOnUnitOnceBefore(me, skillId);
  const std::optional<SkillCast> cast = BeginCast(me, skill);
  if (!cast) return false;
  info.m_skillObject = CreateSkillObject(*cast);
  // The interval and the delay pass through GetAcceleratedTime here, while the channel time goes
  // in as the skill info holds it.
  if (!me.Action().RegisterChannelActionForSkill(cast->view.get(), skill, info.m_channelTime,
                                                 me.GetAcceleratedTime(skill.ChargesOrInterval),
                                                 me.GetAcceleratedTime(skill.DelayTime))) {
    return false;
  }
  cooldownProcess(me, skill);
  if (CAlgo::IsFacing(cast->dir)) me.SetDir(cast->dir, false, true);
  return true;
}

void CSkillDataLogic::cooldownProcess(CCreature& me, const SkillCsvInfo& skill) {
  // The cooldown is never shorter than the action: a cooldown of 300 with an action time of 800
  // becomes 800. It is stored under CdId and not under the skill's id.
  me.SetCooldown(skill.CdId, std::max(me.GetSkillInfo(skill.Id).m_cooldownTime, skill.ActionTime), true);
}

bool CSkillDataLogic::ActivateOnce(CSkillObjectBase* skillObject, CCreature& me, int32_t skillId) const {
  const SkillCsvInfo* skill = me.Stage().Tables().Skill(skillId);
  std::vector<CCreature*> targets = skill ? CalculateTargetList(me, *skill) : std::vector<CCreature*>();
  // With no target the skill logic is not called either.
  if (targets.empty()) return false;
  const CTarDepParams& aim = me.GetTarDepParams(skillId);
  // For a skill aimed by direction this is a direction and not a place, and the skill logic has to
  // read it so. It is taken after CalculateTargetList, which may move the target position.
  const Vector2d pos = skill->ClickType == Select_Dir ? aim.m_direction : aim.m_targetPosition;
  Apply({*skill, me, std::move(targets), pos}, skillObject, &CSkillLogic::onServerActivateOnce, false);
  return true;
}

bool CSkillDataLogic::activateEachTick(CCreature& me, int32_t skillId, bool firstCallBack) const {
  CSkillInfo& info = me.GetSkillInfo(skillId);
  info.m_skillState = false;
  const SkillCsvInfo* skill = me.Stage().Tables().Skill(skillId);
  std::vector<CCreature*> targets = skill ? CalculateTargetList(me, *skill) : std::vector<CCreature*>();
  if (targets.empty()) return false;
  // A copy of the pointer, so the object lives through Apply even if an effect ends the channel
  // and drops it.
  const std::shared_ptr<CSkillObjectBase> skillObject = info.m_skillObject;
  // Only the first tick calls the skill logic; later ones pass a null hook and go straight from
  // the rolls to the effects.
  Apply({*skill, me, std::move(targets), me.GetTarDepParams(skillId).m_targetPosition}, skillObject.get(),
        firstCallBack ? &CSkillLogic::onServerActivateEachTick : nullptr, false);
  return true;
}

// Unlike the other ways, a skill object does nothing when its skill has no skill logic.
const SkillCsvInfo* CSkillDataLogic::SkillOfFlight(CCreature& me, int32_t skillId) {
  me.GetSkillInfo(skillId).m_skillState = false;
  const SkillCsvInfo* skill = me.Stage().Tables().Skill(skillId);
  if (skill && me.Stage().Logics().GetSkillLogic(skill->LogicId)) return skill;
  Engine::Log::Info(skill ? Engine::Format("fly回调找不到制定的技能逻辑{0}", skill->LogicId)
                          : Engine::Format("fly回调找不到制定的技能{0}", skillId));
  return nullptr;
}

bool CSkillDataLogic::ActivateOnceFly(CSkillObjectBase& skillObject, CCreature& me, CCreature& target,
                                      int32_t skillId) const {
  const SkillCsvInfo* skill = SkillOfFlight(me, skillId);
  if (!skill) return false;
  // The object has already found its target, so nothing is scanned, and its own place serves as
  // the position.
  Apply({*skill, me, {&target}, skillObject.GetPos()}, &skillObject, &CSkillLogic::onServerActivateOnce, false);
  return true;
}

bool CSkillDataLogic::ActivateOnceFlyDelay(CSkillObjectBase& skillObject, CCreature& me, int32_t skillId,
                                           bool isCriticalFlag) const {
  const SkillCsvInfo* skill = SkillOfFlight(me, skillId);
  if (!skill) return false;
  const Vector2d pos = skillObject.GetPos();
  // The scan is centred on the object, not on the first aim. An empty list still reaches the skill
  // logic, and the result is true, unlike in ActivateOnce.
  Apply({*skill, me, ScanUnitForTarget(*skill, me, pos), pos}, &skillObject, &CSkillLogic::onServerActivateOnce,
        isCriticalFlag);
  return true;
}

void CSkillDataLogic::Apply(SkillApplication application, CSkillObjectBase* skillObject, SkillLogicHook hook,
                            bool isAlwaysCritical) const {
  // Three passes in a fixed order: all targets are announced and rolled, then the skill logic sees
  // the whole list, then the effects follow. Flags belong to targets by index, so a logic that
  // reorders the list would give a target another's roll.
  CCreature& me = application.me;
  for (CCreature* target : application.targets) {
    me.Stage().Map().RegisterBeSkillEvent(skillObject, *target);
    // With isAlwaysCritical set, the roll is skipped and no random number is drawn.
    application.listCriticalFlag.push_back(isAlwaysCritical || CriticalHitThisTarget(me, *target));
  }
  const CSkillLogic* logic = me.Stage().Logics().GetSkillLogic(application.skill.LogicId);
  if (logic && hook) (logic->*hook)(application);
  // The skill logic may have changed the list; a target that it adds has had no roll.
  for (size_t index = 0; index < std::min(application.targets.size(), application.listCriticalFlag.size()); ++index) {
    // With three rolls and a fourth target added by the logic, the loop stops after three.
    EffectOnUnitOnce(me, *application.targets[index], application.listCriticalFlag[index], application.skill.Id);
  }
}

std::vector<CCreature*> CSkillDataLogic::CalculateTargetList(CCreature& me, const SkillCsvInfo& skill) {
  CTarDepParams& aim = me.GetTarDepParams(skill.Id);
  CCreature* aimed = me.Stage().GetCreature(aim.m_margetObjType, aim.m_targetObjId);
  switch (skill.TargetingLogic) {
    case Target_Self:
      return {&me};
    case Target_AeAroundSelf:
      // Written back into the aim, because the callers read the position from there after this
      // call.
      aim.m_targetPosition = me.GetPos();
      return ScanUnitForTarget(skill, me, me.GetPos());
    case Target_SpecificUnit:
      return aimed ? std::vector{aimed} : std::vector<CCreature*>();
    case Target_AeAroundUnit:
      return aimed ? ScanUnitForTarget(skill, me, aimed->GetPos()) : std::vector<CCreature*>();
    case Target_AeAroundPosition:
      return ScanUnitForTarget(skill, me, aim.m_targetPosition);
    default:
      // Any other targeting logic finds nobody, so ActivateOnce and activateEachTick return false.
      return {};
  }
}

std::vector<CCreature*> CSkillDataLogic::ScanUnitForTarget(const SkillCsvInfo& skill, CCreature& me, Vector2d scanPos) {
  // The shape is turned by the caster's present facing, not by the stored aim. Only the radius is
  // converted to fixed point here; range and angle are passed on as the row has them.
  return Scan(me.Stage().Map(), TScanAeSkill{.me = &me,
                                             .findSelfCamp = skill.TargetingSelfCamp,
                                             .pos = scanPos,
                                             .dir = me.GetDir(),
                                             .radius = FixedMath::Create(skill.Radius),
                                             .len = skill.MaxRange,
                                             .angle = skill.Angle});
}

bool CSkillDataLogic::CriticalHitThisTarget(CCreature& me, const CCreature& obj) {
  // The number is drawn only for an enemy. Drawing it earlier would use up numbers for friendly
  // targets and shift later rolls.
  return me.isEnemy(&obj) && Combat::isCriticalHit(&me, &obj, me.Stage().GetRand(0, 1000));
}

bool CSkillDataLogic::RegisterImpactEvent(CCreature& receiver, CCreature& sender, CImpact& impact, bool criticalHit) {
  // Marked before the map gets the impact, so that whatever handles the event can already see the
  // critical hit.
  if (criticalHit) impact.MarkCriticalFlag();
  return receiver.Stage().Map().RegisterImpactEvent(receiver, &sender, impact);
}

}  // namespace MavoGame
