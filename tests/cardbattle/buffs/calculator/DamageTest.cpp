/*
 * Checks how one blow or heal becomes a number and what that number then does to the units
 * concerned. The first tests ask for the outcome of an attack and for the camp ratio, the next for
 * the amount a segment yields. The others send finished amounts through DoDamage or TakeCure,
 * where factors, shields, sheltering friends, stolen life and energy come in. Draws counts the
 * random numbers that a piece of code uses, so a test can fix what an outcome costs in rolls as
 * well as the outcome itself. Ratios are mostly in ten-thousandths, so 5000 is a half.
 */
#include "cardbattle/buffs/calculator/BSMBuffShield.h"
#include "cardbattle/buffs/calculator/CalculatorBattle.h"
#include "cardbattle/buffs/calculator/DamageFactors.h"

namespace {

struct Damage : CalculatorBattle {
  // The amount goes to DoDamage as it stands. Defence is settled before that step, so the expected
  // values below contain no share for it.
  int32_t Strike(int32_t damage, EnumBSMDamageCalculateMode mode = EnumBSMDamageCalculateMode::PhysicalDamage,
                 EnumBSMAttackEffect effect = EnumBSMAttackEffect::Normal, LogicCharacter* target = nullptr) {
    return Calculator().DoDamage(hero, target ? target : enemy, damage, true, effect, mode, segment, skill, true);
  }
  BSMBuffShield* Shield(int32_t effect_id, int32_t amount) {
    BSMEffect* effect = Effect(effect_id);
    // Without a source skill the shield holds just the given amount, with nothing added from a
    // skill's factors.
    effect->source_skill = nullptr;
    return static_cast<BSMBuffShield*>(Give(effect, amount));
  }
};

}  // namespace

// -- Outcomes

TEST_F(Damage, OnlyPhysicalBlowsRollForTheDodge) {
  using enum EnumBSMAttackEffect;
  const auto outcome = [&](EnumBSMDamageCalculateMode mode) { return CalculateAttackSpecial(hero, enemy, mode); };
  // A physical blow rolls for the dodge and for the critical, a magical one for the critical
  // alone.
  EXPECT_EQ(Draws([&] { outcome(EnumBSMDamageCalculateMode::PhysicalDamage); }), 2);
  EXPECT_EQ(Draws([&] { outcome(EnumBSMDamageCalculateMode::MagicDamage); }), 1);

  // A dodge of 500 against the factor 0.1: it fails in 8 of 10 cases, which is the most.
  enemy->m_card->m_real_dodge = 500;
  int missed = 0;
  for (int i = 0; i < 1000; ++i) missed += outcome(EnumBSMDamageCalculateMode::PhysicalDamage) == NoHit;
  // With a chance of 0.8 the count strays by about 13 in 1000 tries, so 50 either way leaves room
  // for chance but not for another limit.
  EXPECT_NEAR(missed, 800, 50);

  // This immunity depends on the attacker's line: it stops a blow from the front line before
  // anything is rolled, hence the 0 draws.
  Impact(enemy).is_immune_close_damage = true;
  hero->m_card->m_battle_line = BattleLine::FrontLine;
  EXPECT_EQ(Draws([&] { EXPECT_EQ(outcome(EnumBSMDamageCalculateMode::PhysicalDamage), Immune); }), 0);
  hero->m_card->m_battle_line = BattleLine::BackLine;
  EXPECT_NE(outcome(EnumBSMDamageCalculateMode::MagicDamage), Immune);
  // The three flags together make the blow Pure, which goes before the immunity of the target and
  // needs no roll.
  Impact(hero).ignore_defence = Impact(hero).ignore_immune_damage = Impact(hero).ignore_shield = true;
  Impact(enemy).is_immune_damage = true;
  EXPECT_EQ(Draws([&] { EXPECT_EQ(outcome(EnumBSMDamageCalculateMode::PhysicalDamage), Pure); }), 0);
  // Blindness is decided earlier still: the flags for a Pure blow are set, yet it misses.
  Impact(hero).is_blind = true;
  EXPECT_EQ(outcome(EnumBSMDamageCalculateMode::PhysicalDamage), NoHit);
}

TEST_F(Damage, CampsRestrainOneAnotherInACircle) {
  using enum EnumCampType;
  battle->m_camp_restrain_off = false;
  constexpr EnumCampType kCircle[] = {Water, Fire, Wind, Ghost};
  const fp stronger = fp(12500) / fp::_10000;
  for (int i = 0; i < 4; ++i) {
    for (int k = 0; k < 4; ++k) {
      hero->m_card->m_camp_type = kCircle[i];
      enemy->m_card->m_camp_type = kCircle[k];
      // Each camp is strong against the next in the list, and the last against the first: for
      // Ghost, i is 3 and (3 + 1) % 4 leads back to Water. The ratio is 1.25 in that direction and
      // 1 in the others, so the weaker side suffers no loss.
      EXPECT_EQ(GetCampRestrainRatio(hero, enemy), k == (i + 1) % 4 ? stronger : fp::_1);
    }
  }
  hero->m_card->m_camp_type = Water;
  enemy->m_card->m_camp_type = Fire;
  tables->basic[107] = 5000;  // tables that come later don't count
  EXPECT_EQ(GetCampRestrainRatio(hero, enemy), stronger);
  enemy->m_card->m_camp_type = hero->m_card->m_camp_type = None;
  EXPECT_EQ(GetCampRestrainRatio(hero, enemy), fp::_1);
}

// -- Amounts

TEST_F(Damage, ASegmentAddsUpItsKindsOfDamage) {
  skill->skill_factor_list = {{10000, 0, 100, 0, 5000}};
  segment->skill_damage->damage_info_list = {{EnumBSMDamageCalculateMode::PhysicalDamage},
                                             {EnumBSMDamageCalculateMode::MagicDamage}};
  hero->m_card->m_real_magic_attack = 400;
  // The physical part is 1000 + 100 and the magical part half of 400, again + 100: the flat 100 of
  // the factor row counts once for each kind of damage.
  EXPECT_EQ(CalculateCure(hero, enemy, skill, segment), 1000 + 100 + 200 + 100);
  const fp defence = fp(1000) / fp(1500);
  // Defence leaves two thirds of the sum, so 1400 becomes 933. A cure, above, isn't lessened by
  // it.
  EXPECT_EQ(CalculateDamage(hero, enemy, segment, EnumBSMAttackEffect::Normal, skill), (fp(1400) * defence).AsInt());
  EXPECT_EQ(CalculateDamage(hero, enemy, segment, EnumBSMAttackEffect::Pure, skill), 1400);
  EXPECT_EQ(CalculateDamage(hero, enemy, segment, EnumBSMAttackEffect::Immune, skill), 0);
  // The immunity holds for normal attacks only. It does nothing until the skill has index 0, which
  // marks a normal attack.
  Impact(hero).immune_defence = EnumBSMSkillImmuneDefence::NormalAttack;
  EXPECT_LT(CalculateDamage(hero, enemy, segment, EnumBSMAttackEffect::Normal, skill), 1400);
  skill->skill_index = 0;
  EXPECT_EQ(CalculateDamage(hero, enemy, segment, EnumBSMAttackEffect::Normal, skill), 1400);
}

TEST_F(Damage, ABuffsOwnBlowRollsOnlyForTheCritical) {
  hero->m_card->m_real_critical = 10000;
  EXPECT_EQ(Draws([&] {
              EXPECT_EQ(
                  Calculator().CalBuffDamage(300, hero, enemy, EnumBSMDamageCalculateMode::MagicDamage, false).damage,
                  199);
            }),
            0);
  EXPECT_EQ(Draws([&] {
              const auto [damage, effect] =
                  Calculator().CalBuffDamage(300, hero, enemy, EnumBSMDamageCalculateMode::MagicDamage, true);
              // One and a half times the finished 199 would give 298, so the critical factor must
              // come in before the fraction is cut.
              EXPECT_EQ(damage, 299);
              EXPECT_EQ(effect, EnumBSMAttackEffect::Critical);
            }),
            1);
}

TEST_F(Damage, NothingIsTooStrong) {
  constexpr int32_t kMost = INT32_MAX;
  hero->m_card->m_real_physical_attack = 1000000000;
  skill->skill_factor_list = {{50000, 0, 100}};
  // Five times the attack is 5000000000, more than an int32_t holds. The result stops at the
  // greatest value instead of wrapping round to a negative one.
  EXPECT_EQ(CalculateDamage(hero, enemy, segment, EnumBSMAttackEffect::Pure, skill), kMost);
  EXPECT_EQ(CalculateCure(hero, enemy, skill, segment), kMost);
  Impact(enemy).add_received_damage = fp::_3;
  // HP as high as the limit can't be what bounds the blow; the tripled damage has to be held by
  // the limit itself.
  SetHp(enemy, kMost, kMost);
  EXPECT_EQ(Strike(1000000000), kMost);
}

// -- The way to the target

TEST_F(Damage, EachFactorLeavesAWholeNumber) {
  Impact(hero).water_mask_damage = Impact(enemy).is_watermarked = true;
  // Half as much again makes 151.5 of 101, cut to 151 before the next factor doubles it.
  Impact(hero).water_mask_damage_percent = 5000;
  Impact(enemy).add_received_damage = fp::_2;
  Impact(hero).decrease_attaker_damage = Impact(hero).decrease_attacker_magical_damage = fp::half;
  EXPECT_EQ(Strike(101), 151);                                          // 151, 302, 151
  EXPECT_EQ(Strike(101, EnumBSMDamageCalculateMode::MagicDamage), 75);  // and once more halved
}

TEST_F(Damage, ShieldsTakeInTheirOrderAndPureBlowsPassThem) {
  auto* universal = Shield(EnumBSMBuffType::UniversalShield, 100);
  auto* flower = Shield(EnumBSMBuffType::Flower, 100);
  auto* magical = Shield(EnumBSMBuffType::MagicalShield, 100);
  auto* physical = Shield(EnumBSMBuffType::PhyscialShield, 100);
  const auto left = [&] {
    std::vector<int32_t> amounts;
    for (const auto* shield : {physical, magical, flower, universal})
      amounts.push_back(shield->m_remaining_shield_value);
    return amounts;
  };
  // The shields were given in the reverse of the order in which they take. The physical one takes
  // 100, the magical one is passed over, and the flower takes the other 50.
  EXPECT_EQ(Strike(150), 0);
  EXPECT_EQ(left(), std::vector<int32_t>({0, 100, 50, 100}));
  // Now the magical shield takes 100, the flower its last 50 and the universal one 20, which
  // leaves it 80.
  EXPECT_EQ(Strike(170, EnumBSMDamageCalculateMode::MagicDamage), 0);
  EXPECT_EQ(left(), std::vector<int32_t>({0, 0, 0, 80}));
  EXPECT_EQ(Strike(50, EnumBSMDamageCalculateMode::PhysicalDamage, EnumBSMAttackEffect::Pure), 50);
  // The Pure blow has left the universal shield at 80, so 20 of 100 get through.
  EXPECT_EQ(Strike(100), 20);
}

TEST_F(Damage, OfAMissedBlowOneBuffHearsAtMost) {
  Spy(enemy);
  Spy(enemy);
  Spy(hero);
  Strike(0, EnumBSMDamageCalculateMode::PhysicalDamage, EnumBSMAttackEffect::NoHit);
  // Three spies are there, but a miss is told to one of them. The hit that follows reaches all
  // three, which makes four.
  EXPECT_EQ(heard.size(), 1u);
  Strike(10);
  EXPECT_EQ(heard.size(), 4u);
}

TEST_F(Damage, OnlyTheWeakestFriendIsSheltered) {
  LogicCharacter *guard = Right(1), *other = Right(2);
  Impact(guard).shelter_hp_least_friend = true;
  Impact(guard).shelter_decrease_damage_ratio = 4000;
  Impact(guard).shelter_transfer_damage_ratio = 5000;
  enemy->m_card->m_real_cur_hp = 1900;
  EXPECT_EQ(Strike(1000, EnumBSMDamageCalculateMode::PhysicalDamage, {}, other), 1000);
  // The first strike has cost this one 1000 HP. Without the refill it would be the weakest, and
  // the next blows would show nothing about the enemy's shelter.
  other->m_card->m_real_cur_hp = 2000;
  // The target is the weakest now, but magical damage isn't sheltered.
  EXPECT_EQ(Strike(1000, EnumBSMDamageCalculateMode::MagicDamage), 1000);
  // Four tenths of 500 come to 199 after the cut, and half of those, 99, go to the guard.
  EXPECT_EQ(Strike(500), 301);  // the guard takes 199 off
  EXPECT_EQ(Lost(guard), 99);
}

TEST_F(Damage, LifeIsStolenFromTheOtherSideOnly) {
  hero->m_card->m_real_steal_life_ratio = 5000;
  hero->m_card->m_real_cur_hp = 1000;
  Strike(100);
  EXPECT_EQ(hero->m_card->m_real_cur_hp, 1050);
  Strike(100, EnumBSMDamageCalculateMode::PhysicalDamage, {}, Left(1));
  EXPECT_EQ(hero->m_card->m_real_cur_hp, 1050);
}

TEST_F(Damage, ABlowThatHurtsGivesEnergy) {
  skill->recover_enemy_energy = 70;
  // Energy for lost HP is switched off, so that what the skill gives is all that can arrive.
  enemy->m_card->m_loss_hp_add_energy = 0;
  Shield(EnumBSMBuffType::PhyscialShield, 100);
  Strike(100);
  // The shield took the whole blow; without lost HP there is no energy either.
  EXPECT_EQ(enemy->m_card->m_cur_energy, 0);
  Strike(100);
  EXPECT_EQ(enemy->m_card->m_cur_energy, 70);
}

// -- Heals

TEST_F(Damage, HealsAreImprovedAndTheirOverflowIsTold) {
  Spy(hero);
  Impact(hero).cure_improve = 5000;
  hero->m_card->m_real_cur_hp = 1900;
  Calculator().TakeCure(hero, hero, 200);
  // The expected value takes the same steps in the same order as the calculation, since 200 /
  // 10000 isn't exact in fixed point and another order could end one lower or higher.
  const int32_t improved = (fp(200) / fp::_10000 * fp(15000)).AsInt();
  const std::string overflow = std::to_string(improved - 100);
  // The cure is told with the amount before the improvement. Healer and healed are the same unit
  // here, so one spy hears both sides of the overflow.
  EXPECT_EQ(heard, std::vector<std::string>({"cure 200", "gave too much " + overflow, "got too much " + overflow}));
  EXPECT_EQ(hero->m_card->m_real_cur_hp, 2000);
}

TEST_F(Damage, AForbiddenHealIsHeardAllTheSame) {
  Spy(enemy);
  Impact(enemy).is_forbidon_heal = true;
  enemy->m_card->m_real_cur_hp = 100;
  Calculator().TakeCure(hero, enemy, 200);
  EXPECT_EQ(heard, std::vector<std::string>{"cure 200"});
  EXPECT_EQ(enemy->m_card->m_real_cur_hp, 100);
}
