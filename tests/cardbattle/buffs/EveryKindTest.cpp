#include "cardbattle/buffs/BuffBattle.h"
#include "cardbattle/sim/battle/StateHash.h"

namespace {

struct EveryKind : BuffBattle {
  ~EveryKind() override { battle.reset(); }

  // A battle under all rules in which everybody holds a buff of each of these kinds, from a friend or from an enemy.
  std::vector<uint64_t> Play(const std::vector<int32_t>& effect_ids, bool is_shown) {
    SetUp("two_waves", [is_shown](RPGBattleInput& input) { input.skip_show = !is_shown; });
    battle->FirstStartCurWave();
    skill = MakeSkill();
    SetFactors({10000, 5000, 3000, 2000, 10000, 1, 1});
    skill->range_type = ShapeType::Rectangle;
    using enum BSMEffectTriggerCondition;
    for (const auto trigger : {SkillUsed, TriggerByAttackTriggerBuff, NormalAttack, BuffTigger, AppointAttackTrigger}) {
      AddPassiveEffect(skill, trigger, EnumBSMBuffType::TakeDamage)->target_type = EnumBSMTargetType::ClosestEnemy;
    }
    const CharacterList left = battle->m_cur_left_wave_character, right = *battle->m_cur_right_wave_character;
    for (size_t number = 0; number < 5 * effect_ids.size(); ++number) {
      const int i = static_cast<int>(number % 5);
      BSMEffect* effect = Effect(effect_ids[number / 5]);
      effect->take_effect_interval = 30;
      effect->effect_value_type = i % 2;
      effect->is_accumulation = effect->is_accumulation_with_same_skill = true;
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

  Plugged<BuffRules> all_rules;
  RecordingView view;
};

}  // namespace

TEST_F(EveryKind, GoesTheSameWayShownAndHidden) {
  for (const int32_t effect_id : {
#define BUFF(id, name, class_name) id,
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
       }) {
    const std::vector<uint64_t> shown = Play({effect_id}, true), hidden = Play({effect_id}, false);
    const auto parting = std::ranges::mismatch(shown, hidden).in1;
    EXPECT_TRUE(shown == hidden) << effect_id << " from frame " << parting - shown.begin() << " on";
  }
}

// Literals, so that the optimised and the checked build are held to the same battles. They change only with the rules.
TEST_F(EveryKind, SampleBattlesHaveTheirPinnedHashes) {
  const auto fold = [](const std::vector<uint64_t>& hashes) {
    uint64_t folded = 0;
    for (const uint64_t hash : hashes) folded = folded * 31 + hash;
    return std::pair(hashes.size(), folded);
  };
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
  EXPECT_EQ(fold(Play(kinds, false)), std::pair(size_t{900}, uint64_t{4843229323609472638u}));
}
