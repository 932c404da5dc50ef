/*
 * Follows a battle card from the tables and a unit's data to the values that a fight uses: health,
 * skills, cooldowns, energy and damage factors. A fixture supplies tables, a battle and a row of
 * attributes; tests change these and then build a card. Base values stay in the card while buffs
 * add to a separate impact record, and the totals combine both at each call. Expected numbers
 * include limits and the rounding of ten-thousandths.
 */
#include <gtest/gtest.h>

#include "Tables.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleInput.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/RPGBattleCard.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

using Mode = EnumBSMDamageCalculateMode;

namespace {

class Card : public testing::Test {
 protected:
  Card() {
    // The energy limit: a card made from these tables is full at 1000.
    tables.basic[21] = 1000;
    GameMaxHero::Rpg& hero = tables.heroes[1001].rpg;
    hero.a.a40 = 1001;
    // Entry 0 belongs to the normal attack and entry n to the skill in place n. Positive numbers
    // are ten-thousandths of a second; -2 marks the skill to be cast first, and -1 one without a
    // cooldown.
    hero.cooldown_init = {0, -2, -1, 5000};
    hero.cooldown = {10000, 0, 0, 12000};
    // 36 entries are the least that the input check accepts; the optional attributes follow after
    // them.
    data.a.resize(36);
    data.a[0] = 1001;
    data.a[5] = 1000;
    data.a[28] = data.a[29] = 10000;
    data.a[35] = -1;
  }

  RPGBattleCard& NewCard(int32_t type_id = 1001, bool is_titan = false) {
    return *RPGBattleCardModel::GetCardById(type_id, is_titan, &battle);
  }
  // Takes data as it is at the time of the call, so a test changes data first and then asks for
  // another card.
  RPGBattleCard& FilledCard() {
    RPGBattleCard& card = NewCard();
    card.AssignAttributeByDataStruct(data, {}, fp::half, true);
    return card;
  }

  // Members are built in this order, so the tables are in place before the battle and outlive it.
  TestTables tables;
  LogicBattleManager battle;
  RPGBattleDataStruct data;
};

// Answers with fixed numbers, so that the tests can tell from the result how often the card asked
// its buffs and how it combined them.
class TestBuff : public BSMBuffBase {
 public:
  int32_t CalculateDamage(LogicCharacter*, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill*) override {
    // Empties the list while the card is still going through it, as happens when a buff ends by
    // its own effect.
    if (card) card->buff_list.clear();
    return 7;
  }
  fp CalculateDamageMutiple(LogicCharacter*, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill*,
                            bool is_attacker) override {
    return is_attacker ? fp::half : fp::_0;  // the bonus alone
  }
  RPGBattleCard* card = nullptr;  // whose buffs end by this one
};

}  // namespace

TEST_F(Card, StartsWithItsShareOfHpAndEnergy) {
  // The share is in ten-thousandths and the result is cut: 5000 * 1 / 10000 = 0.5 leaves 0, and a
  // unit that starts with 0 is dead from the beginning.
  const struct {
    int32_t max_hp, share, hp;
  } cases[] = {{1000, 5000, 500}, {1000, 10000, 1000}, {5000, 1, 0}, {1000, 0, 0}};
  for (const auto& [max_hp, share, hp] : cases) {
    data.a[5] = max_hp;
    data.a[28] = share;
    const RPGBattleCard& card = FilledCard();
    EXPECT_EQ(card.m_real_cur_hp, hp) << share << " of " << max_hp;
    EXPECT_EQ(card.is_dead, hp == 0);
  }
}

TEST_F(Card, ReadsOptionalAttributesOnlyWhenTheyAreThere) {
  const RPGBattleCard& brief = FilledCard();
  // Without the optional entries the factors are neutral, that is 1.
  EXPECT_EQ(brief.mInjuryRecoveryEnergyAddition, fp::_1);
  EXPECT_EQ(brief.GetSumDamageMultiple(Mode::PhysicalDamage), fp::_1);
  EXPECT_FALSE(brief.m_init_pos);
  EXPECT_EQ(brief.m_battle_for_suppress_ratio, fp::minus_one);  // against players

  // Appended from entry 36 on. Physical damage gets 1 + 1 + 0.5 = 2.5 from 10000 and 5000; the
  // -20000 would push magic damage to zero or below, and it stops at 0.1. The 2500 lowers the
  // magic damage received to 0.75.
  data.a.insert(data.a.end(), {5000, 300, 0, 10000, 5000, -20000, 2500});
  data.init_pos = {0.5f, 0, 0};
  battle.m_is_pve = true;
  const RPGBattleCard& longer = FilledCard();
  EXPECT_EQ(longer.mInjuryRecoveryEnergyAddition, fp::_1 + fp::half);
  EXPECT_EQ(longer.TotalCriticalDamage(), 300);
  EXPECT_EQ(longer.GetSumDamageMultiple(Mode::PhysicalDamage), fp::_2 + fp::half);
  EXPECT_EQ(longer.GetSumDamageMultiple(Mode::MagicDamage), fp::_0_10);
  EXPECT_EQ(longer.GetSumDamageMultiple(Mode::CurrentHP), fp::_1);
  EXPECT_EQ(longer.GetReceiveSumDamageMultiple(Mode::MagicDamage), fp::_0_75);
  EXPECT_EQ(longer.m_init_pos, Vector3Fix(fp::half, fp::_0, fp::_0));
  // The ratio handed to FilledCard counts only when the battle is PvE.
  EXPECT_EQ(longer.m_battle_for_suppress_ratio, fp::half);
}

TEST_F(Card, SkillsGetTheirPlacesCombosAndCooldowns) {
  // 1001051 is the joined form of 1001 and 2051 and needs a row of its own, because the card loads
  // that skill in place of the two.
  for (int32_t id : {1001, 1002, 1001051}) tables.AddSkill(id);
  tables.AddSkill(2051, 1);
  data.skill_id_list = {1001, 1002, 2051};
  const RPGBattleCard& card = FilledCard();
  ASSERT_EQ(card.m_skill_list.size(), 2u);
  const RPGBattleSkill &combined = *card.m_skill_list[0], &plain = *card.m_skill_list[1];
  EXPECT_EQ(combined.skill_id, "1001051");
  // The joined skill keeps the place of the skill it names, while combo_skill_index remembers
  // place 3, where 2051 stood.
  EXPECT_EQ(combined.skill_index, 1);
  EXPECT_EQ(combined.combo_skill_index, 3);
  EXPECT_EQ(plain.skill_id, "1002");
  EXPECT_EQ(plain.combo_skill_index, 0);

  EXPECT_TRUE(combined.m_cast_at_first && combined.m_have_cd);
  EXPECT_EQ(combined.m_init_cd, 0);
  EXPECT_EQ(card.GetFirstCastSkill(), &combined);
  // Both cooldown entries are 0 here, so it is the -1 in cooldown_init that leaves this skill
  // without a cooldown.
  EXPECT_FALSE(plain.m_have_cd);

  data.skill_id_list = {1, 1002, 1002};
  tables.heroes[1001].rpg.cooldown_init[1] = -1;
  const RPGBattleCard& other = FilledCard();
  EXPECT_EQ(other.m_skill_list[2]->m_init_cd, 30);
  // 12000 / 10000 is kept as 78643 / 65536, and 60 frames times that are 71.99, cut to 71. The
  // exact product would have been 72.
  EXPECT_EQ(other.m_skill_list[2]->m_general_cd, 71);  // the ten-thousandths are rounded first
  // With the -2 gone no skill claims the first cast, and the normal attack takes its place.
  EXPECT_EQ(other.GetFirstCastSkill(), other.m_normal_attack);
}

TEST_F(Card, FacesTheSameWayOnBothSides) {
  const auto faceAt = [&](int32_t angle) {
    data.faceAngle = angle;
    return FilledCard().mFaceDir;
  };
  EXPECT_EQ(faceAt(0), Vector3Fix::forward);
  // An angle of -90 or 270 would point to negative x; the card turns it to the positive side, so
  // data for either side gives the same direction.
  EXPECT_EQ(faceAt(-90), faceAt(90));
  EXPECT_EQ(faceAt(270), faceAt(90));
  EXPECT_NEAR(faceAt(90).x.AsFloat(), 1, 0.001);
  EXPECT_NEAR(faceAt(30).z.AsFloat(), 0.866, 0.001);
}

TEST_F(Card, BuffsCountInTotalsAtOnce) {
  RPGBattleCard& card = NewCard();
  BSMBuffImpact& impact = card.round_buff_impact;
  card.m_real_physical_attack = 1000;
  impact.m_physical_attack_value = 200;
  impact.m_physical_attack = fp::half;
  // The added value comes before the factor: (1000 + 200) * 0.5 = 600. A sum below zero, such as
  // 1000 - 1500, counts as 0.
  EXPECT_EQ(card.TotalAttack(Mode::PhysicalDamage), 600);
  EXPECT_EQ(card.TotalAttack(Mode::MaxHP), 0);
  impact.m_physical_attack_value = -1500;
  EXPECT_EQ(card.TotalPhysicalAttack(), 0);

  // The least speed that a slowdown leaves, in ten-thousandths: however large the slowdown, the
  // total stops at 2000 - 10000 = -8000.
  tables.constants.a7 = 2000;
  impact.m_skill_speed_slowdown_value = 50000;
  EXPECT_EQ(card.TotalAccelerateSkill(), -8000);
  card.m_move_speed = fp(3);
  impact.m_slow_down_move_speed = 5000;
  // The slowdown divides instead of subtracting: 3 / (1 + 0.5) = 2.
  EXPECT_EQ(card.MoveSpeed(), fp::_2);
  card.m_physical_damage_decrease_ratio = 12000;
  EXPECT_EQ(card.TotalPhysicalDamageDecrease(), fp::_0);
}

TEST_F(Card, CooldownsRunAtTheUnitsSpeed) {
  RPGBattleCard& card = NewCard();
  RPGBattleSkill skill;
  skill.m_cur_cd = 1000001;
  const struct {
    int32_t acceleration, frames;
  } cases[] = {{0, 1000001}, {10000, 500000}, {-10000, INT32_MAX}, {-5000, 2000002}};
  // The frames are divided by 1 + acceleration / 10000 and cut, so 1000001 at double speed gives
  // 500000. At -10000 the divisor is zero, and the cooldown never ends.
  for (const auto& [acceleration, frames] : cases) {
    card.m_accelerate_skill = acceleration;
    EXPECT_EQ(card.GetSkillCD(&skill), frames) << acceleration;
  }
}

TEST_F(Card, HalfTheEnergyIsEnoughForOneKindOfUnit) {
  RPGBattleCard& card = NewCard();
  card.m_cur_energy = 500;
  EXPECT_FALSE(card.IsEnergyFull());
  // Names the type of unit for which half the limit is enough, here 500 of 1000.
  tables.basic[51] = 1001;
  EXPECT_TRUE(card.IsEnergyFull());
  battle._mEnergyRecoveryAddition = 5000;
  card.m_attack_add_energy = 101;
  // 101 * 1.5 = 151.5 is cut to 151.
  EXPECT_EQ(card.FinalAttackAddEnergy(), 151);
  card.round_buff_impact.m_decrease_energy_recover_factor = -fp::_1;
  EXPECT_EQ(card.GetFinalAddEnergy(10), 0);
}

TEST_F(Card, ImmunityDrawsOnlyWhenThereIsAChance) {
  RPGBattleCard& card = NewCard();
  const int64_t state = battle.m_random_generator.m_seed;
  EXPECT_FALSE(card.CanImmuneDebuff());
  // All rolls of a battle share one generator. A draw for a chance of zero would shift each later
  // roll, and the battle would no longer run the same way from the same seed.
  EXPECT_EQ(battle.m_random_generator.m_seed, state);
  card.round_buff_impact.immune_debuff_rate = 10000;
  EXPECT_TRUE(card.CanImmuneDebuff());
  EXPECT_NE(battle.m_random_generator.m_seed, state);
}

TEST_F(Card, AsksItsBuffsAboutDamage) {
  RPGBattleCard& card = NewCard();
  LogicCharacter attacker(&battle), target(&battle);
  attacker.m_card = &card;
  RPGBattleSkill skill;
  BSMSkillSegment segment;
  EXPECT_EQ(card.GetDamageMutiple(&attacker, &target, &segment, &skill), fp::_1);
  TestBuff first, second;
  card.buff_list = {&first, &second};
  // Each buff adds its 0.5 to 1, and the factors are multiplied: 1.5 * 1.5 = 9/4. Without a
  // segment the buffs have no say, and the factor is 1.
  EXPECT_EQ(card.GetDamageMutiple(&attacker, &target, &segment, &skill), fp(9) / fp(4));
  EXPECT_EQ(card.GetDamageMutiple(&attacker, &target, nullptr, &skill), fp::_1);
  EXPECT_EQ(card.GetExtraDamage(&attacker, &target, &segment, &skill), 14);
  first.card = &card;
  // After the first buff has emptied the list, the second must not be asked, so 7 remains of the
  // 14. The loop has to notice a list that changes under it.
  EXPECT_EQ(card.GetExtraDamage(&attacker, &target, &segment, &skill), 7);
}

TEST_F(Card, HeroesAndTitansHaveAttacksOfTheirOwn) {
  // Without a skill row for the normal attack, the card makes a plain one whose id starts with a-,
  // with 60 frames of cooldown from the 10000 in entry 0.
  tables.heroes[1001].rpg.a.a40 = -1;
  const RPGBattleCard& hero = NewCard();
  EXPECT_EQ(hero.m_max_energy, 1000);
  EXPECT_EQ(hero.m_normal_attack->skill_id, "a-1001");
  EXPECT_EQ(hero.m_normal_attack->m_general_cd, 60);
  EXPECT_EQ(hero.m_normal_attack->normal_skill.at(0)->skill_damage->target_type, EnumBSMTargetType::NormalAttackEnemy);
  EXPECT_EQ(hero.m_die_skill->skill_id, "1001-die");
  EXPECT_EQ(hero.m_die_skill->skill_index, -1);

  // Three segments, which the titan's normal attack takes over from this row.
  tables.AddSkill(55).n = {{3, {}, {}}};
  // 301 names 302 as its twin, whose normal attack and skills the card carries along with its own.
  tables.titans[301] = {2, 1, 302, 55, {0}, {5000}, {}, {}, {}};
  tables.titans[302] = {0, 1, -1, 55, {0}, {5000}, {{55, 56}}, {}, {}};
  RPGBattleCard& titan = NewCard(301, true);
  EXPECT_EQ(titan.m_normal_attack->skill_id, "a-301");
  EXPECT_EQ(titan.m_normal_attack->normal_skill.size(), 3u);
  EXPECT_EQ(titan.m_twin_normal_attack->skill_id, "a-302");
  EXPECT_TRUE(titan.m_twin_normal_attack->is_twin_skill);
  data.is_titan = true;
  data.skill_level_list = {4};
  titan.AssignAttributeByDataStruct(data, {}, fp::minus_one, false);
  EXPECT_EQ(titan.m_titan_element, EnumTitanElementType::Wood);
  ASSERT_TRUE(titan.HasTwinSkill());
  EXPECT_EQ(titan.m_twin_skill_list[0]->skill_level, 4);
  EXPECT_EQ(titan.id, 1);
}

TEST_F(Card, ACopyHasTheStrengthThatBuffsGaveItsOriginal) {
  RPGBattleCard& source = FilledCard();
  source.m_real_magic_attack = 100;
  source.round_buff_impact.m_magic_attack = fp::_2;
  source.m_real_cur_hp = 3;
  RPGBattleCard& copy = NewCard();
  copy.CloneFrom(source);
  // The copy takes 100 * 2 = 200 as its base and begins without the buff, so the factor is not
  // applied twice. It also starts with full health and no energy, whatever the original has left.
  EXPECT_EQ(copy.TotalMagicAttack(), 200);
  EXPECT_EQ(copy.m_real_cur_hp, 1000);
  EXPECT_EQ(copy.m_cur_energy, 0);
  EXPECT_FALSE(copy.is_dead);
}
