/*
 * Runs buffs that repeat one action, most of them as rows of a table instead of classes. A row
 * pairs an effect id with an action, an optional function for the amount and trait bits, and
 * Periodic carries out the row it was built with. It settles the amount when the buff is added,
 * then acts from OnTakeEffectInterval or, for rows that ask for it, from its own frame counter,
 * but not from both. Three kinds that need state or display of their own are classes, and
 * AddPeriodicKinds registers both sorts.
 */
#include <algorithm>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"

// Buffs that do the same thing again and again: damage, heals, energy, casts.

using enum EnumBSMBuffType::Id;
using enum EnumBSMDamageCalculateMode;
using enum EnumEnergyChangeType;

namespace {

class Periodic;

// One kind: what it does at each interval, and with how much, which is settled at the add.
struct PeriodicRow {
  enum Trait : unsigned {
    // Only rows with this bit pass the add on to Buff::OnAdded.
    EndsWithCast = 1,
    // Uses its own frame counter, which starts after the duration's. Without an interval it then acts in each frame;
    // other kinds never do.
    OwnCount = 2,
    // Read only together with OwnCount. It stops the counter for buffs whose duration type is not
    // Delay.
    OnlyWhileTimed = 4,
    // It also acts when it is added, if it
    AtOnceWhenImmediate = 8,
    AtOnceWithoutInterval = 16
  };

  int32_t effect_id;
  unsigned traits;
  void (*act)(Periodic& buff);
  int32_t (*amount)(Periodic& buff) = nullptr;  // the effect's value when there is none
};

// The using declarations below open helpers that TimedBuff keeps protected to the free functions
// of the table.
class Periodic : public TimedBuff {
 public:
  // Keeps the pointer and does not copy the row, so the row must outlive the buff.
  explicit Periodic(const PeriodicRow* row) : m_row(row) {}

  void OnAdded(const BuffEvent& event) override {
    if (Has(PeriodicRow::EndsWithCast)) Buff::OnAdded(event);
    // Must come before the first action, which may already read the amount a few lines below.
    amount = m_row->amount ? m_row->amount(*this) : effect_value;
    const bool is_immediate = duration_type == BSMEffectDurationType::Immediate;
    // Both conditions share one test, so a row with both traits still acts only once here when the
    // buff is immediate and has no interval.
    if ((Has(PeriodicRow::AtOnceWhenImmediate) && is_immediate) ||
        (Has(PeriodicRow::AtOnceWithoutInterval) && take_effect_interval == 0)) {
      m_row->act(*this);
    }
  }
  void OnTakeEffectInterval() override {
    // Rows with their own counter ignore this hook, otherwise they would act twice per interval.
    if (!Has(PeriodicRow::OwnCount)) m_row->act(*this);
  }
  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (!Has(PeriodicRow::OwnCount)) return;
    if (Has(PeriodicRow::OnlyWhileTimed) && duration_type != BSMEffectDurationType::Delay) return;
    // With an interval of 30 this acts on the 30th, 60th and 90th counted frame.
    if (m_counter.Reaches(take_effect_interval)) m_row->act(*this);
  }

  // -- For the actions
  int32_t amount = 0;
  using Buff::Blow;
  using Buff::Calculator;
  using Buff::DoDamage;
  using Buff::FriendsAroundHolder;
  using Buff::ShowEffect;
  using Buff::View;
  using TimedBuff::ShareOfValue;
  using TimedBuff::Strike;

 private:
  bool Has(PeriodicRow::Trait trait) const { return m_row->traits & trait; }

  const PeriodicRow* m_row;
  FrameCounter m_counter;
};

// -- Amounts

int32_t ShareOfValue(Periodic& buff) {
  // A value of 1000 over 300 frames with an interval of 30 makes 10 actions of 100 each.
  return buff.ShareOfValue(buff.take_effect_interval);
}
int32_t ShareWhileTimed(Periodic& buff) {
  // A timed buff splits its value over its actions, while one that acts once gives all of it. So
  // 900 over 90 frames at an interval of 30 comes to 3 times 300, or to 900 at once.
  return buff.duration_type == BSMEffectDurationType::Delay ? ShareOfValue(buff) : buff.effect_value;
}
int32_t OfMaxEnergy(Periodic& buff) {
  return buff.GetFinalEffectValue(buff.target_card->m_card->m_max_energy);
}
int32_t OfCurrentEnergy(Periodic& buff) {
  // Read once at the add. Later actions take the same amount again, even though the energy has
  // dropped by then.
  return buff.GetFinalEffectValue(buff.target_card->m_card->m_cur_energy);
}
int32_t OfBetterAttack(Periodic& buff) {
  const RPGBattleCard& giver = *buff.giver_card->m_card;
  // Also fixed at the add, so later changes to the giver's attack don't reach this buff.
  return buff.ByParts(std::max(giver.TotalPhysicalAttack(), giver.TotalMagicAttack()));
}
// Here the value only says whether the buff needs its giver alive.
int32_t EnergyOfParameter(Periodic& buff) {
  // Amount functions run from OnAdded, which is why the flag and the cue can be set here without
  // being repeated at each interval.
  buff.removed_when_giver_died = buff.effect_value == 0;
  buff.View().Play(buff.target_card, UnitCue::IncreasedEnergyRecoverHud);
  return buff.Parameter(1);
}

// -- Actions

void BurnByMagic(Periodic& buff) {
  LogicCharacter* holder = buff.target_card;
  const auto [damage, attack_effect] =
      buff.Calculator().CalBuffDamage(buff.amount, buff.giver_card, holder, MagicDamage, true);
  // Set before DoDamage, so that whatever reads it while the damage is dealt finds this buff's
  // skill.
  holder->m_card->m_damage_skill_idx = buff.source_skill->skill_index;
  buff.DoDamage(buff.giver_card, holder, damage, MagicDamage,
                {.attack_effect = attack_effect, .is_attack_damage = true, .recover_energy = false});
}

void Bleed(Periodic& buff) {
  buff.Strike(buff.giver_card, buff.target_card, buff.amount, PhysicalDamage, {.recover_energy = false});
}

// Skips the CalBuffDamage step that Strike takes, so the share goes to DoDamage as it was settled
// at the add.
void HurtPurely(Periodic& buff) {
  buff.DoDamage(buff.giver_card, buff.target_card, buff.amount, PhysicalDamage,
                {.attack_effect = EnumBSMAttackEffect::Pure, .recover_energy = false});
}

void HurtEnemiesAround(Periodic& buff) {
  for (LogicCharacter* enemy : buff.mLogicBattleManager->GetEnemiesInDis(
           buff.target_card, buff.source_skill->range_type, buff.range_x, buff.range_y, true, false)) {
    // The holder is the attacker here, not the giver. Each enemy in range gets the full amount of
    // this action; it is not divided among them.
    buff.Strike(buff.target_card, enemy, buff.amount, PhysicalDamage, {.recover_energy = false});
    buff.ShowEffect(enemy);
  }
}

void HealAround(Periodic& buff) {
  for (LogicCharacter* friendly : buff.FriendsAroundHolder(buff.source_skill->range_type, buff.range_x, buff.range_y)) {
    // The row has no amount function, so the whole effect value goes to each friend at every
    // interval. A value of 50 over 10 intervals hands out 500 to a friend who stays in range.
    buff.Calculator().TakeCure(buff.target_card, friendly, buff.amount);
  }
}

void Heal(Periodic& buff) {
  buff.Calculator().TakeCure(buff.giver_card, buff.target_card, buff.amount);
}

void HealShareOfMaxHp(Periodic& buff) {
  // Worked out anew at each action instead of using the settled amount, so it follows changes of
  // the maximum.
  const int32_t heal = buff.GetFinalEffectValue(buff.target_card->m_card->MaxHp());
  buff.Calculator().TakeCure(buff.giver_card, buff.target_card, heal);
}

void HealShareOfLostHp(Periodic& buff) {
  const RPGBattleCard& card = *buff.target_card->m_card;
  // Also worked out at each action: with 400 of 1000 HP left the base is 600, and at full HP it is
  // 0. The holder counts as its own healer.
  buff.Calculator().TakeCure(buff.target_card, buff.target_card, buff.ByParts(card.MaxHp() - card.m_real_cur_hp));
}

void LoseEnergy(Periodic& buff) {
  buff.target_card->DecreaseEnergy(buff.amount, true, General);
}
// The flag is a template parameter because the table holds plain function pointers, which can't
// carry an extra argument.
template <bool IgnoreAddition>
void GainEnergy(Periodic& buff) {
  buff.target_card->AddEnergy(buff.amount, true, General, IgnoreAddition);
}

void CastAgain(Periodic& buff) {
  buff.mLogicBattleManager->mSkillPlayerMgr->DisplaySkill(buff.target_card, buff.source_skill, nullptr, nullptr,
                                                          nullptr);
}

// An immediate buff acts once in OnAdded and its counter never runs; a Delay buff acts only by the
// counter. With any other duration type the buff does neither.
constexpr unsigned kOnceOrOverTime =
    PeriodicRow::OwnCount | PeriodicRow::OnlyWhileTimed | PeriodicRow::AtOnceWhenImmediate;

// Needs static storage, because each Periodic points into it. Rows without OwnCount depend on
// OnTakeEffectInterval for their repeats, and rows without an amount function use the effect value
// as it is.
constexpr PeriodicRow kPeriodicRows[] = {
    {ContinuousMagicDamage, PeriodicRow::OwnCount, BurnByMagic, ShareOfValue},
    {ContinuousPhyscialDamage, PeriodicRow::OwnCount, Bleed, ShareOfValue},
    {ContinuousPureDamage, PeriodicRow::OwnCount, HurtPurely, ShareOfValue},
    {ContinuousPhyscialDamageToArroundEnemy, PeriodicRow::OwnCount, HurtEnemiesAround, ShareOfValue},

    {ContinuousRangeTreatment, PeriodicRow::OwnCount, HealAround},
    {Cure, kOnceOrOverTime, Heal, ShareWhileTimed},
    {Gen4Clone, kOnceOrOverTime, Heal},
    {CureBaseMaxHp, PeriodicRow::AtOnceWhenImmediate | PeriodicRow::AtOnceWithoutInterval, HealShareOfMaxHp},
    {RecoverLoseHp, PeriodicRow::EndsWithCast | PeriodicRow::AtOnceWhenImmediate | PeriodicRow::AtOnceWithoutInterval,
     HealShareOfLostHp},
    {TakeCureBaseMaxAttack, PeriodicRow::AtOnceWithoutInterval, Heal, OfBetterAttack},

    {DecreaseEnergy, kOnceOrOverTime, LoseEnergy, OfMaxEnergy},
    {DecreaseCurrentEnergy, kOnceOrOverTime, LoseEnergy, OfCurrentEnergy},
    {AddEnergy, PeriodicRow::EndsWithCast | PeriodicRow::AtOnceWithoutInterval, GainEnergy<true>},
    {ContinuousRecoverEnergy, 0, GainEnergy<false>, EnergyOfParameter},

    {ReleaseSkill, PeriodicRow::EndsWithCast, CastAgain},
};

class BSMBuffCureBaseMaxAttack : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    // With an interval, the heals come only from OnTakeEffectInterval, and neither special_show
    // nor the extra effect is set here.
    if (take_effect_interval != 0) return;
    OnTakeEffectInterval();
    special_show = true;
    ShowEffect(target_card, "extra");
  }
  void OnTakeEffectInterval() override {
    // Read at each heal, so unlike OfBetterAttack it follows the giver's current attack. The
    // source skill's mode picks which attack counts.
    const int32_t attack = giver_card->m_card->TotalAttack(source_skill->calc_mode);
    Calculator().TakeCure(giver_card, target_card, GetFinalEffectValue(attack));
  }
};

// The holder strikes all around it.
class BSMBuffDamageRoundEnemy : public TimedBuff {
 public:
  void OnAdded(const BuffEvent&) override {
    damage_range_x = Share(1);
    damage_range_y = Share(2);
    // The ranges have to be read before this, since the strike already searches with them.
    if (take_effect_interval == 0 && duration_type == BSMEffectDurationType::Immediate) OnTakeEffectInterval();
  }
  void OnTakeEffectInterval() override {
    for (LogicCharacter* enemy : mLogicBattleManager->GetEnemiesInDis(target_card, ShapeType::Ellipse, damage_range_x,
                                                                      damage_range_y, true, false)) {
      // Each enemy takes the undivided effect value each time. The default Blow leaves
      // recover_energy unset, which the damage rows above turn off.
      Strike(target_card, enemy, effect_value, source_skill->calc_mode, {});
      ShowEffect(enemy, "extra");
    }
  }

 private:
  fp damage_range_x, damage_range_y;
};

// The holder throws coins at three units: enemies are dazed by them, friends gain energy and strength.
class BSMBuffMerchantECoin : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    // Durations, bonus and ranges are all read from the giver's parameters once, at the add, while
    // the coins later fly from the holder.
    m_add_attack_duration = Buffs::FramesOf(GiverRow(1));
    m_add_attack_value = GiverParameter(2);
    m_dizzy_duration = Buffs::FramesOf(GiverRow(3));
    m_random_target_range_x = GiverShare(4);
    m_random_target_range_y = GiverShare(5);
  }

  void OnTakeEffectInterval() override {
    for (LogicCharacter* unit : Targets(target_card, EnumBSMTargetType::RandomThreeCardExcludeSelf,
                                        source_skill->range_type, m_random_target_range_x, m_random_target_range_y)) {
      // Sides are compared with the holder, not with the giver.
      if (unit->m_card->is_player == target_card->m_card->is_player) {
        Strengthen(unit);
      } else {
        Impair(BSMBuffTypeDizzy, target_card, unit, m_dizzy_duration);
      }
    }
  }

 private:
  void Strengthen(LogicCharacter* friendly) const {
    friendly->AddEnergy(effect_value, true, General, true);
    // Two separate buffs, each with the full bonus, so that physical and magic attackers profit
    // alike. The holder is entered as their giver.
    for (const int32_t type : {IncreasePhysicalAttack, IncreaseMagicAttack}) {
      BSMBuffUtil::AddBuffToTargetNotBySkill({.type = type,
                                              .giver = target_card,
                                              .target = friendly,
                                              .duration = m_add_attack_duration,
                                              .effect_value = m_add_attack_value,
                                              .effect_from = EnumBSMEffectFrom::NormalSkill,
                                              .effect_value_type = 1,
                                              .source_skill = source_skill});
    }
  }

  int32_t m_add_attack_duration = 0, m_add_attack_value = 0, m_dizzy_duration = 0;
  fp m_random_target_range_x, m_random_target_range_y;
};

}  // namespace

void AddPeriodicKinds(BuffRegistry& kinds) {
  // The loop variable must stay a reference: the address of a copy would dangle once the loop
  // moves on, and the buffs keep it.
  for (const PeriodicRow& row : kPeriodicRows) kinds.Add<Periodic>(row.effect_id, &row);
  kinds.Add<BSMBuffCureBaseMaxAttack>(CureBaseMaxAttack);
  kinds.Add<BSMBuffDamageRoundEnemy>(DamageRoundEnemy);
  kinds.Add<BSMBuffMerchantECoin>(MerchantECoin);
}
