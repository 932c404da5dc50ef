/*
 * Checks buffs that act at a fixed interval or at once: damage, healing, energy and growing
 * bonuses. GiveTicking takes the amount, duration and interval, and a value type that can make the
 * amount a share in 10000. Step drives the ticks; the calculator records blows and heals, while
 * energy and bonuses are read from the card and its impact.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"

using enum EnumBSMBuffType::Id;
using Numbers = std::vector<int32_t>;

namespace {

struct Periodic : TimedBattle {};

}  // namespace

// What does not divide is lost.
TEST_F(Periodic, DamageIsSpreadOverTheIntervals) {
  struct Case {
    int32_t duration, interval;
    Numbers damage, frames;
  };
  // The number of blows is duration / interval, cut off, and the 1000 is divided among them: 299 /
  // 60 gives 4 blows of 250 and none at the end. An interval of 0 strikes in each frame for 0.
  const Case cases[] = {
      {300, 60, {200, 200, 200, 200, 200}, {60, 120, 180, 240, 300}},
      {299, 60, {250, 250, 250, 250}, {60, 120, 180, 240}},
      {300, 70, {250, 250, 250, 250}, {70, 140, 210, 280}},
      {3, 0, {0, 0, 0}, {1, 2, 3}},
  };
  for (const int32_t effect_id : {ContinuousMagicDamage, ContinuousPhyscialDamage, ContinuousPureDamage}) {
    for (const Case& test : cases) {
      SCOPED_TRACE(std::to_string(effect_id) + ": " + std::to_string(test.duration));
      calculator->blows.clear();
      GiveTicking(effect_id, 1000, test.duration, test.interval);
      Numbers frames;
      for (int32_t frame = 1; frame <= 320; ++frame) {
        const size_t before = calculator->blows.size();
        Step();
        if (calculator->blows.size() > before) frames.push_back(frame);
      }
      EXPECT_EQ(DamageDealt(), test.damage);
      EXPECT_EQ(frames, test.frames);
      EXPECT_TRUE(BuffIds(holder).empty());
    }
  }
}

TEST_F(Periodic, OnlyDamageOfMagicAndBloodGoesThroughTheFormula) {
  GiveTicking(ContinuousMagicDamage, 100, 60, 60);
  GiveTicking(ContinuousPhyscialDamage, 200, 60, 60);
  GiveTicking(ContinuousPureDamage, 300, 60, 60);
  Step(60);
  EXPECT_EQ(calculator->formula, (Numbers{200, 100}));  // the latest buff first
  EXPECT_EQ(DamageDealt(), (Numbers{300, 200, 100}));
  EXPECT_EQ(calculator->blows[0].attack_effect, EnumBSMAttackEffect::Pure);
  EXPECT_TRUE(calculator->blows[2].is_attack_damage);
  EXPECT_FALSE(calculator->blows[2].recover_energy);
  EXPECT_EQ(holder->m_card->m_damage_skill_idx, skill->skill_index);
}

TEST_F(Periodic, HealsComeAtOnceOrOverTime) {
  SetHp(holder, 4000);
  giver->m_card->m_real_physical_attack = 2000;
  giver->m_card->m_real_magic_attack = 3000;
  struct Case {
    int32_t effect_id, duration, interval, value_type;
    Numbers at_once, later;  // within 120 frames
  };
  // Cure divides its amount over the ticks; the other kinds give all of it each time. A duration
  // of 0 heals at once, and an interval of 0 heals only at once. A tenth is 6553 / 65536 in fixed
  // point, just short, so the 6000 lost hp give 599 and not 600.
  const Case cases[] = {
      {Cure, 0, 60, 0, {1000}, {}},
      {Cure, 120, 60, 0, {}, {500, 500}},
      {Cure, -1, 60, 0, {}, {}},
      {Gen4Clone, 120, 60, 0, {}, {1000, 1000}},
      {CureBaseMaxHp, 120, 60, 1, {}, {1000, 1000}},
      {CureBaseMaxHp, 120, 0, 1, {1000}, {}},
      {CureBaseMaxHp, 0, 60, 1, {1000}, {1000, 1000}},
      {CureBaseMaxAttack, 120, 0, 1, {199}, {}},
      {CureBaseMaxAttack, 120, 60, 1, {}, {199, 199}},
      {TakeCureBaseMaxAttack, 120, 0, 0, {299}, {}},
      {TakeCureBaseMaxAttack, 120, 60, 0, {}, {299, 299}},
      {RecoverLoseHp, 120, 60, 0, {}, {599, 599}},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(std::to_string(test.effect_id) + ": " + std::to_string(test.duration) + ", " +
                 std::to_string(test.interval));
    calculator->heals.clear();
    BSMBuffBase* buff = GiveTicking(test.effect_id, 1000, test.duration, test.interval, test.value_type);
    Numbers expected = test.at_once;
    EXPECT_EQ(Heals(), expected);
    Step(120);
    expected.insert(expected.end(), test.later.begin(), test.later.end());
    EXPECT_EQ(Heals(), expected);
    // A buff without an end would otherwise heal on into the next case.
    Remove(buff);
  }
}

TEST_F(Periodic, EnergyComesAndGoes) {
  RPGBattleCard& card = *holder->m_card;
  card.m_max_energy = 1000;
  struct Case {
    int32_t effect_id, duration, interval, value_type, at_once, later;
  };
  // A tenth of 1000 comes out as 99, and two of them leave 302. A tenth of the current 500 is 49,
  // and the second loss is 49 again although only 451 is left by then, which makes 402.
  for (const Case& test : {Case{DecreaseEnergy, 120, 60, 1, 500, 302}, Case{DecreaseEnergy, 0, 60, 0, 400, 400},
                           Case{DecreaseCurrentEnergy, 120, 60, 1, 500, 402}, Case{AddEnergy, 120, 60, 0, 500, 700},
                           Case{AddEnergy, 120, 0, 0, 600, 600}}) {
    SCOPED_TRACE(test.effect_id);
    card.m_cur_energy = 500;
    Remove(GiveTicking(AddEnergy, 0, 10, 60));  // alone on the list again
    BSMBuffBase* buff =
        GiveTicking(test.effect_id, test.value_type ? 1000 : 100, test.duration, test.interval, test.value_type);
    EXPECT_EQ(card.m_cur_energy, test.at_once);
    Step(120);
    EXPECT_EQ(card.m_cur_energy, test.later);
    Remove(buff);
  }
}

TEST_F(Periodic, TheHolderStrikesAllAroundIt) {
  SetFactors({0, 1000000, 1000000});
  for (LogicCharacter* enemy : *battle->m_cur_right_wave_character) MoveTo(enemy, 100000, 0);
  MoveTo(Right(3), 0, 0);
  MoveTo(holder, 0, 0);
  // Four strikes fit into 299 frames, and each deals the full 70, unlike damage that is spread.
  GiveTicking(DamageRoundEnemy, 70, 299, 60);
  Step(400);
  EXPECT_EQ(DamageDealt(), (Numbers{70, 70, 70, 70}));
  EXPECT_EQ(calculator->blows[0].attacker, holder);
  EXPECT_EQ(calculator->blows[0].target, Right(3));
}

TEST_F(Periodic, CoinsDazeEnemiesAndStrengthenFriends) {
  const TestKind<Buff> dizzy{BSMBuffTypeDizzy};
  SetFactors({0, 20000, 3000, 30000, 10000, 10000});
  calculator->targets = {Right(2), Left(2)};
  Left(2)->m_card->m_cur_energy = 0;
  GiveTicking(MerchantECoin, 50, 60, 60);
  Step(60);
  ASSERT_EQ(Right(2)->m_card->buff_list.size(), 1u);
  // 30000 is 180 frames of dizziness for the enemy; the friend gets 20000, so 120 frames, with
  // 3000 of magic attack.
  EXPECT_EQ(Right(2)->m_card->buff_list[0]->original_duration, 180);
  ASSERT_EQ(Left(2)->m_card->buff_list.size(), 2u);
  EXPECT_EQ(Left(2)->m_card->buff_list[1]->effect_id, IncreaseMagicAttack);
  EXPECT_EQ(Left(2)->m_card->buff_list[1]->original_duration, 120);
  EXPECT_EQ(Left(2)->m_card->m_cur_energy, 50);
  EXPECT_EQ(Impact(Left(2)).m_magic_attack, fp::_1 + fp(3000) / fp::_10000);
}

TEST_F(Periodic, BonusesGrowAndAreTakenOffWhole) {
  // This is 1.1 in fixed point, 65536 + 6553. Ticks multiply, so two of them make step * step and
  // not 1.2.
  const fp step = fp::FromRaw(72089);
  calculator->targets = {holder, Left(1)};
  BSMBuffBase* buff = GiveTicking(IncreasePhysicalAttack, 1000, 600, 60, 1);
  EXPECT_EQ(Impact().m_physical_attack, fp::_1);
  Step(120);
  EXPECT_EQ(Impact().m_physical_attack, step * step);
  EXPECT_EQ(Impact(Left(1)).m_physical_attack, step * step);
  Remove(buff);
  // Exactly 1 again, for Left(1) as well: the growth is taken back as a whole, with no rest from
  // rounding.
  EXPECT_EQ(Impact().m_physical_attack, fp::_1);
  EXPECT_EQ(Impact(Left(1)).m_physical_attack, fp::_1);

  buff = GiveTicking(IncreaseMagicAttack, 30, 600, 0);
  Step(120);
  // With an interval of 0 the bonus is added once, and the 120 frames add no more.
  EXPECT_EQ(Impact().m_magic_attack_value, 30);
  Remove(buff);
  EXPECT_EQ(Impact().m_magic_attack_value, 0);

  holder->m_card->m_hit_ratio = 500;
  buff = GiveTicking(IncreaseHit, 2000, 600, 60, 1);
  Step(180);
  // A fifth of the card's 500 is just short of 100 in fixed point, and the three shares add up
  // without compounding.
  EXPECT_EQ(Impact().m_hit_ratio, 297);  // 99 each time
  Remove(buff);
  EXPECT_EQ(Impact().m_hit_ratio, 0);
}
