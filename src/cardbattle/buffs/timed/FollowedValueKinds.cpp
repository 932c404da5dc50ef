#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"

// Bonuses that follow the holder's HP from frame to frame. What the last frame applied stays when the buff has gone.

using enum EnumBSMBuffType::Id;

namespace {

using Impact = BSMBuffImpact;

// One kind: what the buff is worth at that share of HP, and what it changes. `before` is what it was worth in the frame
// before, at first `none`.
struct FollowedValueRow {
  int32_t effect_id;
  fp (*worth)(const BSMBuffBase& buff, fp hp_share);
  void (*change)(const Buff& buff, fp before, fp now);
  fp none;
  bool ends_with_cast = true;
  std::optional<UnitCue> text = {};
};

// The same steps in another order give other numbers.
fp MoreWithLostHp(const BSMBuffBase& buff, fp hp_share) {
  return fp(buff.effect_value) * (fp::_1 - hp_share) / fp::_10000 + fp::_1;
}
fp MoreWithLostHpDividedFirst(const BSMBuffBase& buff, fp hp_share) {
  return (fp::_1 - hp_share) / fp::_10000 * fp(buff.effect_value) + fp::_1;
}
fp MoreWithHpLeft(const BSMBuffBase& buff, fp hp_share) {
  return hp_share / fp::_10000 * fp(buff.effect_value) + fp::_1;
}
fp ShareByHpLeft(const BSMBuffBase& buff, fp hp_share) {
  return hp_share * fp(buff.effect_value);
}
fp ShareByLostHp(const BSMBuffBase& buff, fp hp_share) {
  return fp(buff.effect_value) * (fp::_1 - hp_share);
}
fp Nothing(const BSMBuffBase&, fp) {
  return fp::_1;
}

template <auto... Factors>
void Multiply(const Buff& buff, fp before, fp now) {
  buff.Scale<Factors...>(buff.target_card, before, false);
  buff.Scale<Factors...>(buff.target_card, now);
}
template <auto Sum>
void Add(const Buff& buff, fp before, fp now) {
  buff.target_card->m_card->round_buff_impact.*Sum += now.AsInt() - before.AsInt();
}

constexpr auto MultiplyAttacks = Multiply<&Impact::m_physical_attack, &Impact::m_magic_attack>;

constexpr FollowedValueRow kFollowedValueRows[] = {
    {IncreaseArmorBaseLeftLife, MoreWithLostHp, Multiply<&Impact::m_physical_defense>, fp::_1, true,
     UnitCue::SelfIncreasedDefenseHud},
    {IncreaseAttackBaseLeftLife, MoreWithLostHpDividedFirst, Multiply<&Impact::m_physical_attack>, fp::_1, true,
     UnitCue::SelfIncreasedDamageHud},
    {IncreaseAttackBaseLife, MoreWithHpLeft, MultiplyAttacks, fp::_1, true, UnitCue::SelfIncreasedDamageHud},
    {IncreaseCritalBaseLife, ShareByHpLeft, Add<&Impact::m_critical>, fp::_0},
    {IncreaseStealLifeBaseLeftLife, ShareByLostHp, Add<&Impact::m_steal_life_ratio>, fp::_0},
    {Rage, Nothing, MultiplyAttacks, fp::_1, false},  // the holder never gets angry enough
};

class FollowedValue : public TimedBuff {
 public:
  explicit FollowedValue(const FollowedValueRow* row) : m_row(row), m_applied(row->none) {}

  void OnAdded(const BuffEvent& event) override {
    if (m_row->ends_with_cast) Buff::OnAdded(event);
    if (m_row->text) View().Play(target_card, *m_row->text);
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    const fp worth = m_row->worth(*this, Buffs::HpLeft(*target_card->m_card));
    m_row->change(*this, m_applied, worth);
    m_applied = worth;
  }

 private:
  const FollowedValueRow* m_row;
  fp m_applied;
};

// Heals do more for the holder the more HP it has lost, from the buff's value up to a second one.
class BSMBuffIncreaseHPRecoverBaseLeftLife : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override { gap = CalculateSkillSementValue(1).AsInt() - effect_value; }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    const fp lost = fp::_1 - Buffs::HpLeft(*target_card->m_card);
    const fp factor = (fp(gap) * lost + fp(effect_value)) / fp::_10000 + fp::_1;
    Multiply<&BSMBuffImpact::m_add_hp_increase_factor>(*this, old_value, factor);
    old_value = factor;
  }

 private:
  int32_t gap = 0;
  fp old_value = fp::_1;
};

}  // namespace

void AddFollowedValueKinds(BuffRegistry& kinds) {
  for (const FollowedValueRow& row : kFollowedValueRows) kinds.Add<FollowedValue>(row.effect_id, &row);
  kinds.Add<BSMBuffIncreaseHPRecoverBaseLeftLife>(IncreaseHPRecoverBaseLeftLife);
}
