#pragma once

#include "base/math/Hash.h"

namespace MavoGame {

class CCreature;
class ThingView;
struct SkillCsvInfo;

// Milliseconds.
struct CActionParams {
  int32_t m_skillId = 0;
  int32_t m_continuance = 0;      // what is left of the action
  int32_t m_interval = 0;         // between two ticks
  int32_t m_intervalElapsed = 0;  // until the next tick
  bool m_firstCallBack = false;
};

// The action channel of one creature. A channelled skill holds it, ticks in it and blocks other skills until its time
// is over or it is interrupted; an instant skill holds it for no time. Registering shows the cast on the skill's view.
class CActionMgr {
 public:
  explicit CActionMgr(CCreature& actor) : m_actor(actor) {}

  // A skill with CanBeStopBySkill may cut a running channel.
  bool CanDoNextAction(int32_t skillId) const {
    return !m_isChanneling || m_params.m_continuance < 1 || MayCutIn(skillId);
  }
  bool isPerformingTheSpecificSkill(int32_t skillId) const { return m_isChanneling && m_params.m_skillId == skillId; }
  const CActionParams& GetActionParams() const { return m_params; }

  // False, and no change, when the channel is taken. The view may be null.
  bool RegisterInstantActionForSkill(ThingView* view, const SkillCsvInfo& skill);
  bool RegisterChannelActionForSkill(ThingView* view, const SkillCsvInfo& skill, int32_t continuance, int32_t interval,
                                     int32_t delayTime);
  bool registerChargeActionForSkill(int32_t skillId, int32_t continuance);

  bool OnHeartBeat();  // once in each frame in which the creature uses a skill
  bool onDisturb();    // costs a channel one interval; false when nothing is left
  void InterruptCurrentAction();
  void CurrentActionFinished();

  void AddTo(Hash& hash) const;

 private:
  bool MayCutIn(int32_t skillId) const;
  bool Heartbeat();
  void resetForNextAction();
  void ShowCast(ThingView* view, const SkillCsvInfo& skill);
  void ShowCharge(int32_t skillId);

  CCreature& m_actor;
  CActionParams m_params;
  bool m_isChanneling = false;
};

}  // namespace MavoGame
