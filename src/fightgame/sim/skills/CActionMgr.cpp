/*
 * Runs the action channel of a creature: registering a channel fills m_params, OnHeartBeat wears
 * its time down frame by frame and fires the ticks, and resetForNextAction empties it again. Only
 * a channelled skill sets m_isChanneling; an instant or charged one passes the same gate,
 * CanDoNextAction, but leaves the way open for the next. OnHeartBeat closes a channel through
 * CurrentActionFinished when its time is used up, and through InterruptCurrentAction when the
 * caster may no longer use the skill.
 */
#include "fightgame/sim/skills/CActionMgr.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CSkillDataLogic.h"
#include "fightgame/sim/skills/SkillObjects.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

constexpr int32_t kShortestChannelMs = 200;
// Applied when Heartbeat refills the wait: a shorter interval stays as it is in m_params, but
// ticks only every 100 ms.
constexpr int32_t kShortestTickMs = 100;

}  // namespace

// An id without a row may not cut in.
bool CActionMgr::MayCutIn(int32_t skillId) const {
  const SkillCsvInfo* skill = m_actor.Stage().Tables().Skill(skillId);
  return skill && skill->CanBeStopBySkill;
}

bool CActionMgr::RegisterInstantActionForSkill(ThingView* view, const SkillCsvInfo& skill) {
  if (!CanDoNextAction(skill.Id)) return false;
  // The skill id goes back to 0 and the channel stays free, so another skill can register in the
  // same frame.
  m_params = {};
  m_isChanneling = false;
  if (const int32_t hidden = SpecialCases::SkillHiddenBy(skill.Id); hidden != 0 && m_actor.IsSteered()) {
    if (const auto object = m_actor.GetSkillInfo(hidden).m_skillObject) object->Destory();
  }
  ShowCast(view, skill);
  if (skill.ChargeShowId >= 1) ShowCharge(skill.Id);
  return true;
}

bool CActionMgr::RegisterChannelActionForSkill(ThingView* view, const SkillCsvInfo& skill, int32_t continuance,
                                               int32_t interval, int32_t delayTime) {
  if (!CanDoNextAction(skill.Id)) return false;
  if (continuance < kShortestChannelMs) {
    Engine::ReportMistake(Engine::Format("[registerChannelActionForSkill] skill {0} 的持续时间{1}无效！必须大于0.5秒",
                                         skill.Id, continuance));
  }
  if (interval < kFrameMs) {
    Engine::ReportMistake(Engine::Format(
        "[registerChannelActionForSkill] skill {0} 的引导间隔时间{1}无效！必须大于0.5秒", skill.Id, interval));
  }
  // The delay goes into m_intervalElapsed, so the first tick waits for it and not for the
  // interval; with a delay of 0 it falls in the first heartbeat.
  m_params = {skill.Id, std::max(continuance, kShortestChannelMs), std::max(interval, kFrameMs), delayTime, true};
  m_isChanneling = true;
  ShowCast(view, skill);
  return true;
}

bool CActionMgr::registerChargeActionForSkill(int32_t skillId, int32_t continuance) {
  if (!CanDoNextAction(skillId)) return false;
  // GetActionParams can show these values, but m_isChanneling stays false, so OnHeartBeat does not
  // count them down.
  m_params = {skillId, continuance, 0, 0, true};
  m_isChanneling = false;
  ShowCharge(skillId);
  return true;
}

void CActionMgr::ShowCast(ThingView* view, const SkillCsvInfo& skill) {
  if (!view) return;
  const CTarDepParams& aim = m_actor.GetTarDepParams(skill.Id);
  CmdFspSendSkill cast;
  cast.m_casterMt = m_actor.GetMtBase();
  cast.skillId = skill.ShowId;
  cast.m_realSkillId = skill.Id;
  cast.m_m_protectAnimaTime = static_cast<float>(skill.ActionTime);
  cast.m_dirPos = aim.m_direction.ToVector3(0);
  cast.m_startPos = CMap::ToWorldPos(aim.m_startPosition);
  cast.m_endPos = CMap::ToWorldPos(aim.m_targetPosition);
  if (skill.isFlySub && !skill.isFlyDelaySub && !skill.isBarrierSkill)
    cast.m_startPos.y = cast.m_endPos.y = CMap::kFlightHeight;
  Engine::Guarded([&] { view->DoCmd(cast); });
}

void CActionMgr::ShowCharge(int32_t skillId) {
  const CTarDepParams& aim = m_actor.GetTarDepParams(skillId);
  CmdFspSendChargeSkill charge;
  charge.skillId = skillId;
  charge.m_startPos = aim.m_targetPosition.ToVector3(0);
  charge.m_dirPos = aim.m_direction.ToVector3(0);
  m_actor.PushCommand(charge);
}

bool CActionMgr::OnHeartBeat() {
  if (!m_isChanneling || m_actor.IsDie()) return false;
  // A tick may itself end the channel and clear m_params. The second branch then runs, and
  // resetForNextAction finds id 0 and has no aim to clean up.
  if (!Heartbeat()) {
    InterruptCurrentAction();
  } else if (m_params.m_continuance < 1) {
    CurrentActionFinished();
  }
  return true;
}

bool CActionMgr::Heartbeat() {
  const int32_t skillId = m_params.m_skillId;
  if (m_actor.skillCanUseThisSkillInThisStatus(m_actor.GetTarDepParams(skillId).m_activatedSkill) != SYSMSG_OK)
    return false;
  // The last step is cut to what is left: if a frame were 50 ms and 30 were left, both counters
  // would drop by 30 and the continuance would end at exactly 0.
  const int32_t step = std::min(m_params.m_continuance, kFrameMs);
  m_params.m_continuance -= step;
  m_params.m_intervalElapsed -= step;
  // A tick can end the channel: its caster may die of it.
  while (m_isChanneling && m_params.m_intervalElapsed <= 0) {
    const CSkillDataLogic* logic = CSkillDataLogic::Of(m_actor, skillId);
    if (!logic) return false;
    // Added and not assigned, so a late tick shortens the next wait: at -20 with an interval of
    // 500, 480 remain. It must come before the tick, which may clear m_params.
    m_params.m_intervalElapsed += std::max(m_params.m_interval, kShortestTickMs);
    logic->activateEachTick(m_actor, skillId, std::exchange(m_params.m_firstCallBack, false));
  }
  return true;
}

bool CActionMgr::onDisturb() {
  if (!m_isChanneling) return false;
  // With 1000 left and an interval of 300, 700 remain. With 200 left it stops at 0 and returns
  // false, but the channel is still open until the caller or the next heartbeat closes it.
  m_params.m_continuance = std::max(m_params.m_continuance - m_params.m_interval, 0);
  return m_params.m_continuance > 0;
}

void CActionMgr::InterruptCurrentAction() {
  if (m_actor.GetCreatureLogic() == CmdFspEnum::eFspSendSkill) {
    // Read while m_params still names the skill; the reset below sets the id to 0.
    const SkillCsvInfo* skill = m_actor.Stage().Tables().Skill(m_params.m_skillId);
    if (skill && skill->isShowCastProgress) m_actor.Stage().Raise(FG_GameEvent::BossCastInterrupt);
    m_actor.StopCreatureLogic(true);
  }
  resetForNextAction();
}

void CActionMgr::CurrentActionFinished() {
  if (m_actor.GetCreatureLogic() == CmdFspEnum::eFspSendSkill) m_actor.StopCreatureLogic(false);
  resetForNextAction();
}

void CActionMgr::resetForNextAction() {
  if (m_params.m_skillId != 0) m_actor.GetTarDepParams(m_params.m_skillId).Cleanup();
  m_params = {};
  m_isChanneling = false;
}

void CActionMgr::AddTo(Hash& hash) const {
  // Outside a channel nothing is added, so values left by a charge do not change the hash.
  if (!m_isChanneling) return;
  hash.Add(m_params.m_skillId, m_params.m_continuance, m_params.m_interval, m_params.m_intervalElapsed,
           m_params.m_firstCallBack);
}

}  // namespace MavoGame
