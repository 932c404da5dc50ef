/*
 * Works out the damage of one impact in fixed-point numbers and decides whether a roll is a
 * critical hit. GetResultImpact goes from attack and defence through the critical bonus, the
 * skill's factor and the two percentages of the creatures, then stores the whole number in the
 * impact through its logic. It runs before the impact is registered with its receiver, so a
 * lasting impact repeats the stored number instead of working it out again.
 */
#include "fightgame/sim/skills/Combat.h"

#include <algorithm>

#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/skills/CImpactLogic.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

int64_t FixedOfPercent(int32_t percent) {
  return FixedMath::Create(static_cast<float>(percent) / 100.0f);
}

// A percentage of -25 turns 200 into 150. One below -100 is held at a factor of zero, so a large
// reduction cannot turn damage into healing.
int64_t ChangedByPercent(int64_t damage, int32_t percent) {
  if (percent == 0) return damage;
  return FixedMath::Div(FixedMath::Mul(damage, FixedMath::Create(std::max(0, 100 + percent))), FixedMath::Create(100));
}

}  // namespace

bool Combat::GetResultImpact(const CCreature* attacker, const CCreature& defencer, CImpact& impact, int32_t skillId,
                             bool criticalFlag) {
  const CImpactLogic* logic = impact.GetLogic();
  if (!logic || !attacker || !logic->IsDamagesImpact()) return false;
  const StageTables& tables = impact.Stage().Tables();
  const SkillDataCsvInfo* data = tables.SkillData(impact.m_skillDataId);
  if (!data) return false;

  const int64_t factorX = FixedMath::Create(tables.factors.GetData(0));  // of all damage
  const int64_t factorY =
      FixedMath::Create(tables.factors.GetData(1));  // what passes of the part that the defence meets
  const int64_t attack = FixedMath::Create(attacker->GetPropNum(CREATURE_PROPID_RUNE_ATTACK));
  // The defence meets no more than the whole attack, which keeps the difference below from going
  // negative: attack 30 against defence 50 gives met 30, and just the factorY share of it passes.
  const int64_t met = std::min(attack, FixedMath::Create(defencer.GetPropNum(CREATURE_PROPID_RUNE_DEFENCE)));
  int64_t damage = FixedMath::Mul(attack - met + FixedMath::Mul(met, factorY), factorX);
  // The bonus needs a normal attack. Another skill may be flagged critical and still deal its
  // plain damage.
  if (criticalFlag && data->IsNormalAttack) {
    damage =
        FixedMath::Mul(damage, FixedMath::One + FixedOfPercent(attacker->GetPropNum(CREATURE_PROPID_CRITICAL_ADDPER)));
  }
  damage =
      FixedMath::Mul(damage, FixedOfPercent(data->GetDamageFactorBySkillLv(attacker->GetSkillLvBySkillId(skillId))));
  // Reduction and increase are applied one after the other, not summed: 200 with 25 percent
  // reduction and 10 percent increase becomes 150, then 165.
  damage = ChangedByPercent(damage, -defencer.GetPropNum(CREATURE_PROPID_DAMAGE_REDUCTION));
  damage = ChangedByPercent(damage, attacker->GetPropNum(CREATURE_PROPID_DAMAGE_INCREASE));
  logic->SetDamageNew(impact, FixedMath::ToInt(damage));
  return true;
}

// A roll equal to the rate still hits: a rate of 20 succeeds with a rand of 20 and fails with 21.
bool Combat::isCriticalHit(const CCreature* me, const CCreature* obj, int32_t rand) {
  return me && obj && me->GetPropNum(CREATURE_PROPID_SUDDENLY_RATE) >= rand;
}

}  // namespace MavoGame
