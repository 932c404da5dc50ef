/*
 * Checks buffs that watch the hp or the state of a unit frame by frame. A test sets the hp, lets a
 * frame pass and reads the factor, flag or count that came of it. Several buffs are carried across
 * their threshold and back, since a bonus must be replaced or taken off and not pile up.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"

using enum EnumBSMBuffType::Id;
using Numbers = std::vector<int32_t>;

namespace {

struct HpWatch : TimedBattle {};

}  // namespace

TEST_F(HpWatch, BonusesFollowTheHoldersHp) {
  using Impact = BSMBuffImpact;
  SetFactors({0, 9000});
  struct Case {
    int32_t effect_id;
    fp Impact::*factor;
    int64_t at_half, at_full;
  };
  // Raw 65536 is a factor of 1. The healing bonus runs from 5000 at full hp to 9000 at none, so
  // half hp gives 7000, a factor of 1.7 or raw 111411; full hp gives 1.5 or 98304.
  const Case cases[] = {
      {IncreaseArmorBaseLeftLife, &Impact::m_physical_defense, 81920, 65536},
      {IncreaseAttackBaseLeftLife, &Impact::m_physical_attack, 80536, 65536},
      {IncreaseAttackBaseLife, &Impact::m_magic_attack, 80536, 95536},
      {IncreaseHPRecoverBaseLeftLife, &Impact::m_add_hp_increase_factor, 111411, 98304},
      {Rage, &Impact::m_physical_attack, 65536, 65536},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.effect_id);
    Impact& impact = holder->m_card->round_buff_impact;
    // Needed for each case, as the last bonus is left behind when its buff is removed.
    impact = Impact();
    SetHp(holder, 5000);
    BSMBuffBase* buff = Give(test.effect_id, 5000);
    EXPECT_EQ(impact.*test.factor, fp::_1);
    Step(2);
    EXPECT_EQ((impact.*test.factor).RawLong(), test.at_half);
    SetHp(holder, 10000);
    Step();
    EXPECT_EQ((impact.*test.factor).RawLong(), test.at_full);
    SetHp(holder, 5000);
    Step();
    Remove(buff);
    EXPECT_EQ((impact.*test.factor).RawLong(), test.at_half);  // stays
  }
}

TEST_F(HpWatch, SumsFollowTheHoldersHp) {
  SetHp(holder, 2500);
  Impact().m_critical = 7;
  Give(IncreaseCritalBaseLife, 1000);
  Give(IncreaseStealLifeBaseLeftLife, 1000);
  Step(3);
  // A quarter of the hp gives 250 on top of the 7 that was there, and three lost quarters give
  // 750. Three frames do not add it three times.
  EXPECT_EQ(Impact().m_critical, 257);
  EXPECT_EQ(Impact().m_steal_life_ratio, 750);
  SetHp(holder, 10000);
  Step(3);
  EXPECT_EQ(Impact().m_critical, 1007);
  EXPECT_EQ(Impact().m_steal_life_ratio, 0);
}

TEST_F(HpWatch, ALowHolderTakesLess) {
  SetFactors({0, 5000});
  BSMBuffBase* buff = Give(HPLessThanDecreaseDamage, 3000);
  // The second low value in a row must leave the factor at a half, not halve it again.
  for (const auto& [hp, is_on] : {std::pair{3001, false}, {2999, true}, {2998, true}, {3001, false}, {2999, true}}) {
    SetHp(holder, hp);
    Step();
    EXPECT_EQ(Impact().damage_reduction, is_on ? fp::_0_50 : fp::_1) << hp;
  }
  Remove(buff);
  EXPECT_EQ(Impact().damage_reduction, fp::_1);
}

TEST_F(HpWatch, HitsOfLateMakeTheNextOnesWeaker) {
  SetFactors({0, 1000, 3000});
  BSMBuffBase* buff = Give(SufferDamageMoreDecreaseDamageMore, 10000);
  Step();
  for (int i = 0; i < 5; ++i) {
    BSMBuffUtil::TriggerBuffOnHPChange(holder, -10);
    BSMBuffUtil::TriggerBuffOnHPChange(holder, 10);
    BSMBuffUtil::TriggerBuffOnHPChange(giver, -10);
    Step();
  }
  // Five hits at 1000 would make 5000, but 3000 is the most. Gains and the giver's losses do not
  // count.
  EXPECT_EQ(Impact().damage_reduction.RawLong(), 65536 - 19660);
  const int32_t third_newest = holder->m_cur_frame - 3;
  while (holder->m_cur_frame - third_newest < 61) Step();
  // The newest two hits are 59 and 60 frames old and still count. Each takes a tenth, 6553 raw, so
  // 65536 - 13106 is left.
  EXPECT_EQ(Impact().damage_reduction.RawLong(), 52430);
  Remove(buff);
  EXPECT_EQ(Impact().damage_reduction, fp::_1);
}

TEST_F(HpWatch, ALowHolderIsHelped) {
  const TestKind<Buff> kind{IncreasePower};
  BSMEffect* help = Effect(IncreasePower, -1);
  help->trigger_condition = BSMEffectTriggerCondition::BuffTigger;
  help->is_accumulation_with_same_skill = true;
  skill->normal_skill.front()->effect_list = {help};
  skill->passive_skill = skill->normal_skill;
  // The limit is how often the help comes while the buff lasts; -1 sets none, so five frames give
  // five marks.
  for (const auto& [limit, expected] : {std::pair{1, 1}, {2, 2}, {-1, 5}}) {
    SetFactors({0, limit, -1});
    SetHp(holder, 3000);
    BSMBuffBase* buff = Give(TriggerBuffWhenUnderHP, 3000);
    Step(5);
    EXPECT_EQ(BSMBuffUtil::GetBuffCount(holder, IncreasePower), 0);
    SetHp(holder, 2998);
    Step(5);
    EXPECT_EQ(BSMBuffUtil::GetBuffCount(holder, IncreasePower), expected);
    Remove(buff);
    BSMBuffUtil::RemoveBuffByType(holder, IncreasePower);
  }
}

TEST_F(HpWatch, FriendsHurryWhileOneOfThemIsLow) {
  for (LogicCharacter* unit : battle->m_cur_left_wave_character) SetHp(unit, 3000);
  Give(TriggerSpeedupTeamateSkill, 500);
  const auto speed = [this](int unit) { return Impact(Left(unit)).m_skill_speed_increase_value; };
  // The holder's own low hp does not count, only that of its friends.
  SetHp(holder, 1);
  Step();
  EXPECT_EQ(speed(1), 0);
  // In the second round two friends are low, and the bonus is still 500.
  for (const int low : {1, 2}) {
    SetHp(Left(low), 2999);
    Step();
    EXPECT_EQ(speed(0), 0);
    EXPECT_EQ(speed(3), 500);
  }
  Left(3)->m_card->is_dead = true;
  SetHp(Left(1), 3000);
  SetHp(Left(2), 3000);
  Step();
  EXPECT_EQ(speed(1), 0);
  EXPECT_EQ(speed(3), 500);  // the dead keep it
}

TEST_F(HpWatch, AnUltimateIsKeptForLowEnemies) {
  for (LogicCharacter* enemy : *battle->m_cur_right_wave_character) SetHp(enemy, 10000);
  BSMBuffBase* buff = Give(CantCastUltimateAboveHP, 5000);
  holder->m_cur_target = Right(1);
  const auto is_kept = [&] {
    buff->OnFrameUpdate();
    return Impact().disable_ultimate_skill;
  };
  battle->m_is_auto_battle = false;
  EXPECT_FALSE(is_kept());
  battle->m_is_auto_battle = true;
  BSMBuffUtil::HandleBuffOnAutoBattleChange(true, battle.get());
  // Read without an update: the change of mode applies the ban itself.
  EXPECT_TRUE(Impact().disable_ultimate_skill);
  SetHp(Right(2), 4000);
  // Right(2) is low but is not the holder's target, so the ban stays.
  EXPECT_TRUE(is_kept());
  Impact().be_affected_buff.insert(CantCastUltimateAboveHP);  // any enemy will do
  EXPECT_FALSE(is_kept());
  Impact().be_affected_buff.clear();
  EXPECT_TRUE(is_kept());
  SetHp(Right(1), 4999);
  EXPECT_FALSE(is_kept());
}

TEST_F(HpWatch, TheHolderHuntsTheWeakest) {
  SetFactors({0, 700});
  std::vector<BSMSkillSegment*>& attack = holder->m_card->m_normal_attack->normal_skill;
  ASSERT_FALSE(attack.empty());
  const BSMSkillSegment& segment = *attack.front();
  const EnumBSMTargetType own = segment.skill_damage->target_type;
  const auto is_hunting = [&] { return segment.skill_damage->target_type == EnumBSMTargetType::EnemyMinCurrentHP; };
  calculator->targets = {Right(1)};
  SetHp(Right(1), 3001);
  Give(FixedAttackWhenEnemyLowHP, 3000);
  Step();
  EXPECT_FALSE(is_hunting());
  SetHp(Right(1), 3000);
  Step(2);
  EXPECT_TRUE(is_hunting());
  EXPECT_EQ(Impact().m_skill_speed_increase_value, 700);
  // The watched segment is no longer the first, so its own target type has to be put back on the
  // segment itself and not by place.
  attack.insert(attack.begin(), MakeSkill()->normal_skill.front());  // segments come and go
  SetHp(Right(1), 3001);
  Step();
  EXPECT_EQ(segment.skill_damage->target_type, own);
  EXPECT_EQ(Impact().m_skill_speed_increase_value, 0);
}

TEST_F(HpWatch, AnUndisturbedStateEndsWithAHeal) {
  const TestKind<Buff> kind{ChangeMinHp};
  Give(Hero24CureWhenSkill1End, 70);
  for (const bool is_disturbed : {false, true}) {
    BSMBuffBase* state = Give(ChangeMinHp, 1);
    Step();
    Impact().is_frozen = is_disturbed;
    Step();
    // The freezing is over before the state ends, so the buff must remember it; the second round
    // adds no heal to the one of the first.
    Impact().is_frozen = false;
    Remove(state);
    Step(2);
    EXPECT_EQ(Heals(), Numbers{70});
  }
}

TEST_F(HpWatch, TheLossOfEnergyEndsWithItsGiver) {
  Give(DecreaseEnergyRecoverUtilReleaseDie, 5000);
  EXPECT_EQ(Impact().m_decrease_energy_recover_factor, fp::_0_50);
  giver->m_card->is_dead = true;
  Step();
  EXPECT_EQ(Impact().m_decrease_energy_recover_factor, fp::_1);
}
