/*
 * Calls DuelCalculator directly, without a cast, and checks whom each type of damage reaches and
 * by how much health changes. One segment is reused, and Apply switches its damage type before
 * each call.
 */
#include "cardbattle/sim/skill/DuelCalculator.h"

#include "cardbattle/sim/battle/Battle.h"

namespace {

struct DuelCalculatorTest : Battle {
  DuelCalculatorTest() {
    SetUp("two_waves");
    hero = Left();
    // They stand at 5, 4, 3, 2 and 1, so the first in the list is the farthest and list order
    // cannot pass for nearness.
    for (int i = 0; i < 5; ++i) Right(i)->SetPosition({fp(5 - i), fp::_0, fp::_0});
    segment.skill_damage->damage_info_list = {{EnumBSMDamageCalculateMode::PhysicalDamage}};
  }
  CharacterList Apply(EnumBSMDamageType type) {
    segment.skill_damage->damage_type = type;
    SegmentTargets reached, first;
    return DuelCalculator().CalculateSkillSegment(&segment, hero, nullptr, reached, nullptr, 0, first);
  }
  BSMSkillSegment segment;
  LogicCharacter* hero;
};

}  // namespace

TEST_F(DuelCalculatorTest, StrikesTheNearestEnemyAndHealsTheCaster) {
  // The unit at 1 is out, which leaves the one at 2 as the nearest alive.
  Kill(Right(4));
  LogicCharacter* nearest = Right(3);
  const int strength = hero->m_card->TotalPhysicalAttack(), health = nearest->m_card->m_real_cur_hp;
  ASSERT_GT(strength, 0);
  const int64_t chance = battle->m_random_generator.m_seed;

  EXPECT_EQ(Apply(EnumBSMDamageType::Attack), CharacterList{nearest});
  EXPECT_EQ(nearest->m_card->m_real_cur_hp, health - strength);

  hero->m_card->m_real_cur_hp -= strength;
  const int wounded = hero->m_card->m_real_cur_hp;
  EXPECT_EQ(Apply(EnumBSMDamageType::Cure), CharacterList{hero});
  EXPECT_EQ(hero->m_card->m_real_cur_hp, wounded + strength);

  EXPECT_TRUE(Apply(EnumBSMDamageType::Resurgence).empty());
  battle->m_wave_end = true;
  EXPECT_TRUE(Apply(EnumBSMDamageType::Attack).empty());
  EXPECT_EQ(nearest->m_card->m_real_cur_hp, health - strength);
  // An unchanged seed shows that none of these calls drew a random number.
  EXPECT_EQ(battle->m_random_generator.m_seed, chance);
}
