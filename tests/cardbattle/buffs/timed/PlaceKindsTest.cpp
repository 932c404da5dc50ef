/*
 * Checks buffs whose effect depends on where units stand: beside enemies or friends, on burning or
 * icy ground, behind a followed friend or in one line with an enemy. The fixture first spreads the
 * units so far apart that nobody is near anybody, and each test then moves in the few that it
 * needs. Buffs take notice of a new place while frames pass, so a test moves units, calls Step and
 * then reads Impact, the recorded damage or the mute counters. Tests about the enemies of the
 * giver swap holder and giver first.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"
#include "cardbattle/sim/data/BattleConfig.h"

using enum EnumBSMBuffType::Id;
using Numbers = std::vector<int32_t>;

namespace {

// The holder at the origin, its friends and enemies far from it and from each other.
struct Places : TimedBattle {
  // The unit at index 0 of the left side lands on 0, its friends at -1000 to -4000 and the enemies
  // at 10000 to 14000.
  Places() {
    for (int i = 0; i < 5; ++i) {
      MoveTo(Left(i), -1000 * i, 0);
      MoveTo(Right(i), 10000 + 1000 * i, 0);
    }
  }
};

}  // namespace

TEST_F(Places, CompanyMakesStronger) {
  SetFactors({0, 50000, 50000});
  Give(RoundEnemyIncreaseDenfense, 2000);
  Give(RoundTeammateIncreaseAttack, 2000);
  Step();
  EXPECT_EQ(Impact().m_physical_defense, fp::_1);
  EXPECT_EQ(Impact().m_physical_attack, fp::_1);
  // One enemy is enough for the defence. A second one joins below and the factor still ends at
  // 1.2, so the bonus does not grow with the number of neighbours.
  MoveTo(Right(1), 0, 0);
  Step();
  MoveTo(Right(2), 0, 0);
  MoveTo(Left(2), 0, 0);
  Step();
  // A value of 2000 counts in ten-thousandths and adds 0.2 to a factor of 1. Raw numbers have
  // 65536 for 1, and 1.2 * 65536 = 78643.2 is cut to 78643.
  EXPECT_EQ(Impact().m_magic_defense.RawLong(), 78643);
  EXPECT_EQ(Impact().m_magic_attack.RawLong(), 78643);
  SendEnemiesAway();
  MoveTo(Left(2), -1000, 0);
  Step();
  EXPECT_EQ(Impact().m_physical_defense, fp::_1);
  EXPECT_EQ(Impact().m_physical_attack, fp::_1);
}

TEST_F(Places, SolitudeMakesStronger) {
  SetFactors({0, 5, 5, 50000, 50000});
  Give(IncreaseAttackWhenNoEnemyArround, 2000);
  // The bonus arrives with frame 20 and not before, hence 19 frames without it and then one more.
  Step(19);
  EXPECT_EQ(Impact().m_magic_attack, fp::_1);
  Step();
  EXPECT_EQ(Impact().m_magic_attack.RawLong(), 78643);
  MoveTo(Right(1), 0, 0);
  // An enemy stands near during frames 21 to 39 and is gone in frame 40. The bonus is then neither
  // lost nor added a second time.
  Step(19);
  SendEnemiesAway();
  Step();
  EXPECT_EQ(Impact().m_magic_attack.RawLong(), 78643);

  Give(IncreaseHitCriticalCriticalDamage, 300);
  std::swap(holder, giver);  // the giver profits, and its enemies are the holder's own side
  EXPECT_EQ(Impact().m_hit_ratio, 0);
  Step();
  EXPECT_EQ(Impact().m_hit_ratio, 0);
}

TEST_F(Places, ASkillIsFreeAFewTimesWhenEnemiesAreNear) {
  RPGBattleSkill* watched = holder->m_card->m_skill_list[1];
  SetFactors({0, 1, 50000, 50000, 2});
  Give(CantCastSkillIfEnemyAround, 2);
  MoveTo(Right(1), 0, 0);
  // Two casts are free. The rounds see 0, 1, 2 and 3 casts behind them, so the mute comes in the
  // third. It is a counter and must stay at 1 in the fourth round, or taking it back once would
  // not free the skill.
  for (const int32_t muted : {0, 0, 1, 1}) {
    Step();
    EXPECT_EQ(watched->m_muted_num, muted);
    BSMBuffUtil::HandleBuffOnCastSkill(holder, watched);
  }
  SendEnemiesAway();
  Step();
  EXPECT_EQ(watched->m_muted_num, 0);
}

TEST_F(Places, EnemiesNearTheGiverAreWeaker) {
  // Both kinds weaken whoever stands near the giver by 0.2, to 0.8 * 65536 = 52429 after rounding.
  // The burning ground deals damage as well, which the other kind must not do.
  for (const int32_t effect_id : {ReduceAttackPowerInRange, IgniteTheGround}) {
    SCOPED_TRACE(effect_id);
    std::swap(holder, giver);
    skill->range_type = ShapeType::Rectangle;
    SetFactors(effect_id == IgniteTheGround ? Numbers{0, 2000, 100000, 100000} : Numbers{0, 50000, 50000});
    calculator->targets = {Right(1), Right(2)};
    giver->m_card->m_real_physical_attack = 5000;
    BSMBuffBase* buff = GiveTicking(effect_id, 2000, 600, 30, 1);
    MoveTo(Right(1), 3, 3);
    Step();
    EXPECT_EQ(Impact(Right(1)).m_magic_attack.RawLong(), 52429);
    EXPECT_EQ(Impact(Right(2)).m_magic_attack, fp::_1);
    // The two enemies change places, so the one that leaves must get its attack back while the
    // newcomer loses some. The way back may miss 65536 by one raw step because 0.8 has no exact
    // raw value.
    MoveTo(Right(1), 1000, 3);
    MoveTo(Right(2), 3, 3);
    Step(29);
    EXPECT_NEAR(Impact(Right(1)).m_magic_attack.RawLong(), 65536, 1);
    EXPECT_EQ(Impact(Right(2)).m_magic_attack.RawLong(), 52429);
    // Frame 30 brings the first tick, and Right(2) is then the one inside. With value type 1 the
    // value is a share of the giver's attack: 5000 * 2000 / 10000 = 1000.
    EXPECT_EQ(DamageDealt(), effect_id == IgniteTheGround ? Numbers{1000} : Numbers{});
    Remove(buff);
    EXPECT_NEAR(Impact(Right(2)).m_magic_attack.RawLong(), 65536, 1);
    // Wipes the rounding left in both factors, so that the second kind starts from exactly 1.
    Impact(Right(1)) = Impact(Right(2)) = BSMBuffImpact();
    MoveTo(Right(2), 1000, 3);
    std::swap(holder, giver);
  }
}

// Damage that ends the buff empties its list.
TEST_F(Places, AFireThatGoesOutStillBurnsAllWhoStandInIt) {
  std::swap(holder, giver);
  SetFactors({0, 2000, 100000, 100000});
  calculator->targets = {Right(1), Right(2)};
  MoveTo(Right(1), 3, 3);
  MoveTo(Right(2), 3, 3);
  BSMBuffBase* buff = GiveTicking(IgniteTheGround, 70, 600, 30);
  // The first blow removes the buff while the tick still has a second unit to hit. Both blows of
  // 70 must be dealt, so the tick may not depend on a list that the removal empties.
  calculator->on_damage = [&](const RecordingCalculator::Blow&) { Remove(buff); };
  Step(30);
  EXPECT_EQ(DamageDealt(), (Numbers{70, 70}));
}

TEST_F(Places, IceHurtsThoseWhoWalk) {
  const TestKind<Buff> kind{Watermark};
  SetFactors({0, 10000, 10000});
  BSMEffect* effect = Effect(IceArea);
  effect->range_x = effect->range_y = fp(100000);
  BSMBuffBase* buff = Give(effect, 70);
  const fp unit = RPGBattleConfig::GetMapConfig().unit_length;
  const auto walk = [&](LogicCharacter* enemy, Vector3Fix way) { enemy->SetPosition(enemy->GetPosition() + way); };
  // The lists hold all blows so far: 1, 3, 4 and 6. One falls in each round and another in the
  // second and fourth, since walks of 0.6 of a unit length add up to 1.2 after two rounds. Short
  // walks are therefore not forgotten between checks.
  for (const Numbers& expected : {Numbers{70}, {70, 70, 70}, {70, 70, 70, 70}, {70, 70, 70, 70, 70, 70}}) {
    walk(Right(1), {unit, fp::_0, fp::_0});
    walk(Right(2), {unit * fp(6) / fp(10), fp::_0, fp::_0});
    walk(Right(3), {fp::_0, fp::_0, unit * fp::_2});
    Step(6);
    EXPECT_EQ(DamageDealt(), expected);
  }
  // The mark is a buff of its own on the enemy. It outlives the ice, has its own duration of 60
  // and is there once although the enemy walked in four rounds.
  Remove(buff);
  EXPECT_EQ(BSMBuffUtil::GetBuffCount(Right(3), Watermark), 1);
  EXPECT_EQ(Right(3)->m_card->buff_list[0]->original_duration, 60);
}

TEST_F(Places, AFollowerAndItsFriendHelpEachOther) {
  SetFactors({0, 1000, 2000});
  Give(NearFollowTargetAddAttack, 50000);
  Give(NearFollowTargetAddCritRate, 50000);
  // The followed friend is set by hand here, so the two buffs need no other buff that chooses one.
  Impact().follow_target = Left(1);
  MoveTo(Left(1), 1, 0);
  // The distance is looked at in frame 30. Near each other, both units gain the first factor: 1000
  // gives 1.1 * 65536 = 72089 for the attack and 1000 for the critical rate.
  Step(29);
  EXPECT_EQ(Impact().m_magic_attack, fp::_1);
  Step();
  for (const int unit : {0, 1}) {
    EXPECT_EQ(Impact(Left(unit)).m_magic_attack.RawLong(), 72089);
    EXPECT_EQ(Impact(Left(unit)).m_critical, 1000);
    EXPECT_EQ(Impact(Left(unit)).m_magic_defense, fp::_1);
  }
  // Far apart, the help changes its kind at frame 60: attack and critical rate fall back, while
  // the second factor of 2000 raises defence to 1.2 and lowers the damage factor to 0.8.
  MoveTo(Left(1), -1000, 0);
  Step(30);
  for (const int unit : {0, 1}) {
    EXPECT_EQ(Impact(Left(unit)).m_magic_attack, fp::_1);
    EXPECT_EQ(Impact(Left(unit)).m_critical, 0);
    EXPECT_EQ(Impact(Left(unit)).m_magic_defense.RawLong(), 78643);
    EXPECT_EQ(Impact(Left(unit)).damage_reduction.RawLong(), 52429);
  }
  // Without a followed friend the help ends in the next frame instead of at the next check, and
  // for the former friend too.
  Impact().follow_target = nullptr;
  Step();
  EXPECT_EQ(Impact().m_magic_defense, fp::_1);
  EXPECT_EQ(Impact(Left(1)).m_magic_defense, fp::_1);
}

TEST_F(Places, TheHolderFollowsTheStrongestFriend) {
  const int32_t& muted = holder->m_card->m_skill_list[0]->m_muted_num;
  // The targets of the calculator decide whom the search finds. Changing them later shows whether
  // an event made the buff search again.
  calculator->targets = {Left(1)};
  Left(1)->m_card->m_max_energy = 1000;
  Left(1)->m_card->m_cur_energy = 1000;
  BSMBuffBase* buff = Give(FollowMaxForceFriend, 0);
  EXPECT_EQ(holder->GetFollowTarget(), Left(1));
  Step(2);
  // The holder's skill is muted while the friend's energy is full, 1000 of 1000, and is free again
  // when it drops to 10.
  EXPECT_EQ(muted, 1);
  Left(1)->m_card->m_cur_energy = 10;
  Step(2);
  EXPECT_EQ(muted, 0);
  calculator->targets = {Left(2)};
  // The death of a friend who is not followed starts no search, so Left(1) stays although the
  // calculator would now name Left(2).
  BSMBuffUtil::HandleBuffOnDead(Left(3));
  EXPECT_EQ(holder->GetFollowTarget(), Left(1));
  BSMBuffUtil::HandleBuffOnDead(Left(1));
  EXPECT_EQ(holder->GetFollowTarget(), Left(2));
  calculator->targets = {Left(4)};
  // An enemy that revives changes nothing. A friend that revives starts a new search, even though
  // the friend followed at that time is still there.
  BSMBuffUtil::HandleBuffOnRevive(Right(1));
  EXPECT_EQ(holder->GetFollowTarget(), Left(2));
  BSMBuffUtil::HandleBuffOnRevive(Left(1));
  EXPECT_EQ(holder->GetFollowTarget(), Left(4));
  Remove(buff);
  EXPECT_EQ(holder->GetFollowTarget(), nullptr);
}

TEST_F(Places, TheEnemyInTheSameLineComesFirst) {
  std::swap(holder, giver);
  // All five stand equally far from the giver, but those with even indices at -3 and the others at
  // 3.
  for (int i = 0; i < 5; ++i) MoveTo(Right(i), 5, i % 2 ? 3 : -3);
  Give(FindNearestInYTarget, 0);
  const auto& first = Impact(giver).m_normal_attack_priority_target_set;
  EXPECT_EQ(first, std::set<int32_t>{Right(0)->m_card->id});
  // The unit has to count as dead before the event, as the new search runs inside it. The choice
  // then skips Right(1) on the other line and takes Right(2), so it does not simply follow the
  // list. The reference `first` sees the new set without being read again.
  Right(0)->m_card->is_dead = true;
  BSMBuffUtil::HandleBuffOnDead(Right(0));
  EXPECT_EQ(first, std::set<int32_t>{Right(2)->m_card->id});
}
