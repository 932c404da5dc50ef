/*
 * Runs whole battles with each registered kind of buff and compares them by a hash of their state
 * after each frame. Play gives the kinds to both sides and returns the hashes, which must agree
 * between shown and hidden battles and, for two samples, with pinned numbers. TakeTheWhole instead
 * gives one effect, lets it end and looks for factors left at zero. Both set up a battle of their
 * own, so a test can call them again and again.
 */
#include <gmock/gmock.h>

#include "cardbattle/buffs/BuffBattle.h"
#include "cardbattle/sim/battle/StateHash.h"
#include "support/LogCapture.h"

namespace {

struct EveryKind : BuffBattle {
  // The members below are destroyed before those of the base, so the battle has to go here, while
  // the rules and the view still exist.
  ~EveryKind() override { battle.reset(); }

  // A battle under all rules in which everybody holds a buff of each of these kinds, from a friend or from an enemy.
  std::vector<uint64_t> Play(const std::vector<int32_t>& effect_ids, bool is_shown) {
    SetUp("two_waves", [is_shown](RPGBattleInput& input) { input.skip_show = !is_shown; });
    battle->FirstStartCurWave();
    // The skill lies in the arena of the current battle, so it is made after SetUp, and before
    // SetFactors and Effect, which both use it.
    skill = MakeSkill();
    SetFactors({10000, 5000, 3000, 2000, 10000, 1, 1});
    skill->range_type = ShapeType::Rectangle;
    using enum BSMEffectTriggerCondition;
    // Kinds that set off passive effects of their skill find one here for each of these triggers.
    // Without them such a kind would have nothing to start.
    for (const auto trigger : {SkillUsed, TriggerByAttackTriggerBuff, NormalAttack, BuffTigger, AppointAttackTrigger}) {
      AddPassiveEffect(skill, trigger, EnumBSMBuffType::TakeDamage)->target_type = EnumBSMTargetType::ClosestEnemy;
    }
    const CharacterList left = battle->m_cur_left_wave_character, right = *battle->m_cur_right_wave_character;
    // Each kind takes five turns in a row, one for each i: number 7 is the second kind with i = 2.
    for (size_t number = 0; number < 5 * effect_ids.size(); ++number) {
      const int i = static_cast<int>(number % 5);
      BSMEffect* effect = Effect(effect_ids[number / 5]);
      effect->take_effect_interval = 30;
      effect->effect_value_type = i % 2;
      // Both flags let the kinds pile up on a unit, though all of them come from the same skill.
      effect->is_accumulation = effect->is_accumulation_with_same_skill = true;
      // The values for i = 0 to 4 are 0, 3000, 3000, 1 and 3000, so that nothing and next to
      // nothing are tried too. The fifth unit on the left gives to the first, which closes the
      // ring.
      BSMBuffUtil::AddBuffToTarget(left[i], left[(i + 1) % 5], effect, i % 3 ? 3000 : i / 3);
      BSMBuffUtil::AddBuffToTarget(left[i], right[i], effect, i % 3 ? 3000 : i / 3);
    }
    std::vector<uint64_t> hashes;
    for (int frame = 0; frame < 900; ++frame) {
      Step();
      if (battle->m_battle_end) break;  // a shown battle then clears its buffs
      hashes.push_back(HashState(*battle));
    }
    return hashes;
  }

  // Whether somebody has lost the whole of something, and whether the log says so, after one friend has given another
  // an effect of this kind that has ended.
  std::pair<bool, bool> TakeTheWhole(int32_t effect_id, const std::vector<int32_t>& rows, int32_t duration = 200) {
    SetUp("two_waves", [](RPGBattleInput& input) { input.skip_show = true; });
    battle->FirstStartCurWave();
    skill = MakeSkill();
    SetFactors(rows);
    BSMEffect* effect = Effect(effect_id, duration);
    effect->take_effect_interval = 30;
    effect->effect_value_type = 1;
    const CharacterList left = battle->m_cur_left_wave_character;
    // Listens only from here on, so messages from setting up the battle don't count.
    const LogCapture log;
    BSMBuffUtil::AddBuffToTarget(left[0], left[1], effect, rows.front());
    // Longer than the default duration of 200, so an effect that ends by itself is over by then.
    Step(300);
    BSMBuffUtil::RemoveBuffByType(left[1], effect_id);  // some don't end by themselves
    const bool is_named = log.Has(Engine::LogType::Error,
                                  "The effect " + std::to_string(effect_id) +
                                      " of the skill 772 takes the whole of something, which doesn't come back when it "
                                      "ends: use 9999 for 10000");
    bool has_lost = false;
    // The loss may sit on another unit than the holder, so both sides are searched.
    for (const LogicCharacter* unit : battle->GetBothSides()) {
      if (unit->m_card->is_dead) continue;
      // A factor of exactly zero after the effect has gone is a whole that hasn't come back. The
      // smallest rest, as 9999 leaves it, doesn't count.
      for (fp BSMBuffImpact::*factor : kFactors) has_lost |= Impact(unit).*factor == fp::_0;
    }
    return {has_lost, is_named};
  }

  // The factors that TakeTheWhole looks at. A loss in a factor that isn't listed here goes
  // unnoticed by the test.
  static constexpr fp BSMBuffImpact::*kFactors[] = {&BSMBuffImpact::damage_reduction,
                                                    &BSMBuffImpact::decrease_attaker_damage,
                                                    &BSMBuffImpact::decrease_attacker_physical_damage,
                                                    &BSMBuffImpact::decrease_attacker_magical_damage,
                                                    &BSMBuffImpact::m_physical_attack,
                                                    &BSMBuffImpact::m_magic_attack,
                                                    &BSMBuffImpact::m_physical_defense,
                                                    &BSMBuffImpact::m_magic_defense,
                                                    &BSMBuffImpact::m_loss_hp_add_energy_rate,
                                                    &BSMBuffImpact::m_decrease_energy_recover_factor,
                                                    &BSMBuffImpact::m_decrease_physical_damage_factor,
                                                    &BSMBuffImpact::m_decrease_magical_damage_factor,
                                                    &BSMBuffImpact::m_add_hp_increase_factor};

  Plugged<BuffRules> all_rules;
  RecordingView view;
};

}  // namespace

TEST_F(EveryKind, GoesTheSameWayShownAndHidden) {
  // The list of kinds is included with BUFF reduced to the id, so a kind added there is tested
  // without a change here.
  for (const int32_t effect_id : {
#define BUFF(id, name, class_name) id,
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
       }) {
    const std::vector<uint64_t> shown = Play({effect_id}, true), hidden = Play({effect_id}, false);
    // The first frame whose hashes differ, counted from 0. If one battle merely ends earlier, it
    // is the length of the shorter one.
    const auto parting = std::ranges::mismatch(shown, hidden).in1;
    EXPECT_TRUE(shown == hidden) << effect_id << " from frame " << parting - shown.begin() << " on";
  }
}

// Which kinds do it is up to their rules: a share of 10000 may be that of their first row or of another one.
TEST_F(EveryKind, AWholeThatNeverComesBackIsNamed) {
  std::set<int32_t> named;
  for (const int32_t effect_id : {
#define BUFF(id, name, class_name) id,
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
       }) {
    // Two runs for each kind, as the second row may be the share itself or some other number of
    // the rule.
    for (const int32_t second : {10000, 200000}) {
      const auto [has_lost, is_named] = TakeTheWhole(effect_id, {10000, second, 200000, 200000, 10000, 10000});
      // This holds in one direction only: a loss must be named, but a named effect need not show a
      // loss.
      EXPECT_TRUE(is_named || !has_lost) << effect_id;  // who has lost it may be dead by now
      if (is_named) named.insert(effect_id);
    }
  }
  // Keeps the check above from passing merely because nothing is ever named. More kinds than these
  // may be.
  EXPECT_THAT(named, testing::IsSupersetOf({19, 55, 256, 307, 360, 9901}));
  // A share of 9999 leaves 1 in 10000, so nothing is lost for good and nothing is logged.
  EXPECT_EQ(TakeTheWhole(55, {9999}), std::pair(false, false));
  EXPECT_EQ(TakeTheWhole(55, {10000}, -1), std::pair(true, false)) << "which is meant to last";
}

// Literals, so that the optimised and the checked build are held to the same battles. They change only with the rules.
TEST_F(EveryKind, SampleBattlesHaveTheirPinnedHashes) {
  const auto fold = [](const std::vector<uint64_t>& hashes) {
    uint64_t folded = 0;
    // The order of the frames counts: 1, 2 folds to 1 * 31 + 2 = 33, but 2, 1 to 63. Overflow
    // wraps, as the type is unsigned. Leading zeros would leave no trace, so the number of frames
    // is returned as well.
    for (const uint64_t hash : hashes) folded = folded * 31 + hash;
    return std::pair(hashes.size(), folded);
  };
  // No buffs are given here. If this hash changes too, the cause lies in the battle itself rather
  // than in the kinds below.
  EXPECT_EQ(fold(Play({}, false)), std::pair(size_t{900}, uint64_t{4299603770752959375u}));

  using enum EnumBSMBuffType::Id;
  const std::vector<int32_t> kinds = {ContinuousMagicDamage,
                                      UniversalShield,
                                      ImproveCure,
                                      StopCure,
                                      Foxfire,
                                      Flame,
                                      Lightning,
                                      AttackBecomeRange,
                                      NormalAttackRangeExpand,
                                      RandomTriggerWhenGetHurt,
                                      ReboundDamage,
                                      TeleportWhenGetHurt,
                                      MerchantExpendEnergyResistDamage,
                                      TransferInjuryAfterSublethalDamage,
                                      CopyAllyAttributes};
  // Fifteen kinds at once, given 150 times in the order of the list, so reordering it may change
  // the hash.
  EXPECT_EQ(fold(Play(kinds, false)), std::pair(size_t{900}, uint64_t{4843229323609472638u}));
}
