#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Bonuses that grow by one more step at each interval.

using enum EnumBSMBuffType::Id;

namespace {

using Impact = BSMBuffImpact;

struct GrowingBonusRow {
  int32_t effect_id;
  fp Impact::*factor;  // for effects whose value is a share; without one that is a share of the base hit ratio
  int32_t Impact::*sum;
  bool ends_with_giver = false;
};

constexpr GrowingBonusRow kGrowingBonusRows[] = {
    {IncreasePhysicalAttackNormal, &Impact::m_physical_attack, &Impact::m_physical_attack_value},
    {IncreasePhysicalAttack2, &Impact::m_physical_attack, &Impact::m_physical_attack_value, true},
    {IncreasePhysicalAttack, &Impact::m_physical_attack, &Impact::m_physical_attack_value},
    {IncreaseMagicAttack2, &Impact::m_magic_attack, &Impact::m_magic_attack_value, true},
    {IncreaseMagicAttack, &Impact::m_magic_attack, &Impact::m_magic_attack_value},
    {IncreaseHit, nullptr, &Impact::m_hit_ratio},
};

// The class of all of them. It remembers what each unit has got and takes that off whole, whatever others did
// meanwhile.
class GrowingBonus : public TimedBuff {
 public:
  explicit GrowingBonus(const GrowingBonusRow* row) : m_row(row) { removed_when_giver_died = row->ends_with_giver; }

  void OnAdded(const BuffEvent&) override {
    for (LogicCharacter* unit : InReach()) m_bonuses.push_back({unit});
    if (duration_type == BSMEffectDurationType::Immediate || take_effect_interval == 0) OnTakeEffectInterval();
  }

  void OnTakeEffectInterval() override {
    for (Bonus& bonus : m_bonuses) {
      RPGBattleCard& card = *bonus.unit->m_card;
      if (IsFactor()) {
        const fp step = Buffs::RaisedBy(effect_value);
        card.round_buff_impact.*m_row->factor *= step;
        bonus.factor *= step;
      } else {
        const int32_t step = GetFinalEffectValue(card.m_hit_ratio);
        card.round_buff_impact.*m_row->sum += step;
        bonus.sum += step;
      }
      if (m_row->factor) View().Play(bonus.unit, UnitCue::SelfIncreasedDamageHud);
    }
  }

  void OnRemoved(const BuffEvent&) override {
    for (const Bonus& bonus : m_bonuses) {
      BSMBuffImpact& impact = bonus.unit->m_card->round_buff_impact;
      if (IsFactor()) {
        impact.*m_row->factor /= bonus.factor;
      } else {
        impact.*m_row->sum -= bonus.sum;
      }
    }
  }

 private:
  struct Bonus {
    LogicCharacter* unit;
    fp factor = fp::_1;
    int32_t sum = 0;
  };
  bool IsFactor() const { return m_row->factor && effect_value_type != 0; }

  const GrowingBonusRow* m_row;
  std::vector<Bonus> m_bonuses;  // the holder's first
};

}  // namespace

void AddGrowingBonusKinds(BuffRegistry& kinds) {
  for (const GrowingBonusRow& row : kGrowingBonusRows) kinds.Add<GrowingBonus>(row.effect_id, &row);
}
