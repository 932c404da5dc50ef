/*
 * Drives a lasting impact through its frames: the interval is counted before the continuance, so
 * an action that falls due in the last frame still happens.
 */
#include "fightgame/sim/skills/CImpactLogic.h"

#include <algorithm>

#include "engine/values/Numbers.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CImpact.h"

namespace MavoGame {

void CImpactLogic::EnterFrame(CImpact& impact, CCreature& me) const {
  if (!specialHeartbeatCheck(impact, me)) return me.ImpactOnImpactFadeOut(impact);
  if (!impact.IsOvertimed()) return;
  if (impact.IsIntervaled()) IntervalCalc(impact, me);
  ContinuanceCalc(impact, me);
}

// At most one interval ends in a frame.
void CImpactLogic::IntervalCalc(CImpact& impact, CCreature& me) const {
  const int32_t period = std::max(impact.GetInterval(), kFrameMs);
  impact.m_intervalElapsed += kFrameMs;
  if (impact.m_intervalElapsed < period) return;
  impact.m_intervalElapsed -= period;
  OnIntervalOver(impact, me);
}

void CImpactLogic::ContinuanceCalc(CImpact& impact, CCreature& me) {
  // OnIntervalOver may already have ended the impact in this frame.
  if (impact.IsFadeOut() || impact.m_continuance == -1) return;
  // The limit itself still counts: with frames of 50 ms and a continuance of 100, three calls
  // count up to 150 and the fourth fades it.
  if (impact.m_continuanceElapsed <= impact.m_continuance) {
    impact.m_continuanceElapsed += kFrameMs;
    return;
  }
  impact.m_fadeResult = FadeOutResult::Time;
  me.ImpactOnImpactFadeOut(impact);
}

void CImpactLogic::refixContinuanceByRate(CImpact& impact, int32_t rate) {
  if (impact.m_continuance < 1 || !impact.IsOvertimed()) return;
  // A rate of 20 turns 1000 ms into 1200.
  impact.m_continuance = Engine::ToInteger(static_cast<double>(impact.m_continuance) * (rate + 100) * 0.01);
}

}  // namespace MavoGame
