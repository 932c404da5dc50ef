/*
 * Checks buffs that step into a blow, either by changing the skill segment around it or by
 * rewriting the damage before it lands. The first group runs between the before and after hooks of
 * a segment, and whatever it changes must be undone by the after hook or by the buff's removal.
 * The second group is asked through OnBeforeAttack, which returns the damage that is left for the
 * holder. Damage that is passed on lands in the calculator's blows, and its on_damage callback
 * lets a test answer such a blow with another buff.
 */
#include "cardbattle/buffs/reactions/ReactionBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

constexpr auto kPhysical = EnumBSMDamageCalculateMode::PhysicalDamage;
constexpr auto kMagic = EnumBSMDamageCalculateMode::MagicDamage;

struct BlowRewrites : ReactionBattle {
  BlowRewrites() { segment = attack->normal_skill.front(); }

  // Runs the hook that comes before a segment's damage. The displayer id ties the blow to a shown
  // cast, and the default 0 stands for none.
  void Before(RPGBattleSkill* with, int32_t displayer_id = 0) const {
    BSMBuffUtil::HandleBuffOnSegDamageBefore(
        {.attacker = holder, .skill = with, .seg = with->normal_skill.front(), .displayer_id = displayer_id});
  }
  void After(RPGBattleSkill* with, int32_t displayer_id = 0) const {
    BSMBuffUtil::HandleBuffOnSegDamageAfter(
        {.attacker = holder, .skill = with, .seg = with->normal_skill.front(), .displayer_id = displayer_id});
  }
  fp Range(const BSMSkillSegment* of) const { return of->skill_damage->damage_range_x; }

  BSMSkillSegment* segment;
};

}  // namespace

TEST_F(BlowRewrites, ASkillStrikesAWiderAreaByChance) {
  SetFactors({0, 20000, 30000, 5000, 1});
  BSMBuffBase* wide = Give(AttackBecomeRange, 10000);
  // The chance is drawn once even for the normal attack, which is not widened.
  EXPECT_EQ(Draws([this] { Before(attack); }), 1);
  EXPECT_EQ(Range(segment), fp::_0);
  After(attack);

  EXPECT_EQ(Draws([this] { Before(ultimate); }), 1);
  // 20000 of 10000 gives a range of 2. While it is widened, the holder's blows are halved to 499,
  // and those of other attackers stay as they are.
  EXPECT_EQ(Range(ultimate->normal_skill.front()), fp(2));
  EXPECT_EQ(wide->OnBeforeAttack(holder, 1000, kPhysical), 499);
  EXPECT_EQ(wide->OnBeforeAttack(Right(), 1000, kPhysical), 1000);
  After(ultimate);
  EXPECT_EQ(Range(ultimate->normal_skill.front()), fp::_0);
  EXPECT_EQ(wide->OnBeforeAttack(holder, 1000, kPhysical), 1000);

  Before(ultimate);
  // No after hook will run for this buff any more, so its removal has to put the range back.
  Remove(wide);  // between the two
  EXPECT_EQ(Range(ultimate->normal_skill.front()), fp::_0);
}

TEST_F(BlowRewrites, LightningAndFlameEmpowerTheAttackThatIsBeingShown) {
  giver = holder;
  SetFactors({0, 20000, 30000});
  const auto player = battle->mSkillPlayerMgr->DisplaySkill(holder, attack, nullptr, nullptr, nullptr);
  attack->skill_factor_list = {{10000, 0, 0}};
  AddPassiveEffect(skill, BSMEffectTriggerCondition::SkillUsed, Foxfire);
  BSMBuffBase* flame = Give(Flame, 15000);
  EXPECT_EQ(player->trigger_suffix, "flame");
  // The id belongs to no shown cast, so the factor stays at 10000. With the right id the flame
  // raises it to 15000.
  Before(attack, player->Id + 1);
  EXPECT_EQ(attack->skill_factor_list[0][0], 10000);
  Before(attack, player->Id);
  EXPECT_EQ(attack->skill_factor_list[0][0], 15000);
  Hit(holder, Right(1), attack, 100, EnumBSMAttackEffect::Normal, player->Id);
  EXPECT_TRUE(Right(1)->HasBuff(Foxfire));

  BSMBuffBase* lightning = Give(Lightning, 12000);
  // The two suffixes join the names differently, with a hyphen for the show and an underscore for
  // the trigger.
  EXPECT_EQ(player->skill_show_id_suffix, "flame-lightning");
  EXPECT_EQ(player->trigger_suffix, "flame_lightning");
  After(attack, player->Id);
  // The flame is spent by one attack, and the hook restores the factor. The lightning is still
  // there for the next attack.
  EXPECT_TRUE(flame->to_be_deleted);
  EXPECT_EQ(attack->skill_factor_list[0][0], 10000);
  Before(attack, player->Id);
  EXPECT_EQ(Range(segment), fp(2));
  // Ends between the two hooks, so both the range and the factor must be restored here.
  Remove(lightning);
  EXPECT_EQ(Range(segment), fp::_0);
  EXPECT_EQ(attack->skill_factor_list[0][0], 10000);
}

TEST_F(BlowRewrites, WithoutACastThereIsNothingToEmpower) {
  giver = holder;
  SetFactors({0, 0, 0});
  attack->skill_factor_list = {{10000, 0, 0}};
  // Both buffs must be accepted even though no cast is shown. They then leave the factor alone.
  for (const int32_t type : {Flame, Lightning}) ASSERT_TRUE(Give(type, 15000));
  Before(attack);
  EXPECT_EQ(attack->skill_factor_list[0][0], 10000);
}

TEST_F(BlowRewrites, PhysicalBlowsComeBackOnce) {
  BSMBuffBase* rebound = Give(ReboundPhysicalAttacks, 0);
  BSMBuffBase* other = Give(Effect(ReboundPhysicalAttacks), 0, Right(1));
  std::vector<int32_t> left;
  // Right(1) carries the same buff, and each blow thrown back at it is put to that buff too. It
  // must return the full 100, or the two would throw the blow back and forth without end.
  calculator->on_damage = [&](const RecordingCalculator::Blow& blow) {
    left.push_back(other->OnBeforeAttack(blow.attacker, blow.damage, blow.mode));
  };
  // Magic blows and the holder's own blows pass unchanged. A physical blow from another unit is
  // taken off the holder completely.
  EXPECT_EQ(rebound->OnBeforeAttack(Right(1), 100, kMagic), 100);
  EXPECT_EQ(rebound->OnBeforeAttack(holder, 100, kPhysical), 100);
  EXPECT_TRUE(left.empty());
  for (int i = 0; i < 2; ++i) EXPECT_EQ(rebound->OnBeforeAttack(Right(1), 100, kPhysical), 0);
  EXPECT_EQ(left, (std::vector<int32_t>{100, 100}));
}

TEST_F(BlowRewrites, AGuardianTakesTheDeadlyBlowAndThenAShareOfEach) {
  giver = Left(1);
  SetFactors({0, 2000});
  BSMBuffBase* guard = Give(TransferInjuryAfterSublethalDamage, 3000);
  // Returns what is left for the holder. The part taken over shows up as a blow on the guardian.
  const auto strike = [&](int32_t damage) { return guard->OnBeforeAttack(Right(), damage, kPhysical); };
  EXPECT_EQ(strike(9999), 9999);
  EXPECT_TRUE(calculator->blows.empty());
  // The first deadly blow goes over whole and switches the guard on. From then on the guardian
  // takes 3000 of 10000 of each blow, so 1000 leaves 700 for the holder and 300 for the guardian.
  EXPECT_EQ(strike(10000), 0);
  EXPECT_EQ(strike(1000), 700);
  EXPECT_EQ(strike(500000), 350000);
  // Nothing is passed on for a damage of zero, which is why three blows are recorded and not four.
  EXPECT_EQ(strike(0), 0);
  ASSERT_EQ(calculator->blows.size(), 3u);
  EXPECT_EQ(calculator->blows[0].damage, 10000);
  EXPECT_EQ(calculator->blows[1].damage, 300);
  EXPECT_EQ(calculator->blows[1].target, giver);
  EXPECT_EQ(calculator->blows[1].attacker, Right());
  // An imprisoned guardian cannot help, so the holder takes the whole blow.
  Impact(giver).m_imprison = true;
  EXPECT_EQ(strike(1000), 1000);
}

TEST_F(BlowRewrites, AWeakHolderIsGuardedFromTheNextBlowOn) {
  giver = Left(1);
  SetFactors({0, 5000});
  holder->m_card->m_real_max_hp = holder->m_card->m_real_cur_hp = 1000000;
  BSMBuffBase* guard = Give(TransferInjuryAfterSublethalDamage, 3000);
  // Leaves 500001 of 1000000, one above the half set by the second factor. One more point reaches
  // exactly half, and the next blow goes over.
  holder->DecreaseHP(499999, Right(), EnumRPGBattleHudType::PhysicalDamage);
  EXPECT_EQ(guard->OnBeforeAttack(Right(), 10, kPhysical), 10);
  holder->DecreaseHP(1, Right(), EnumRPGBattleHudType::PhysicalDamage);
  EXPECT_EQ(guard->OnBeforeAttack(Right(), 10, kPhysical), 0);
}

// The blow goes over once and stays there.
TEST_F(BlowRewrites, TwoWhoGuardEachOtherComeToAnEnd) {
  SetFactors({0, 10000});
  giver = Left(1);
  BSMBuffBase* first = Give(TransferInjuryAfterSublethalDamage, 10000);
  giver = holder;
  BSMBuffBase* second = Give(Effect(TransferInjuryAfterSublethalDamage), 10000, Left(1));
  // Answers each passed blow with the buff of the unit it hits. The first goes to Left(1), whose
  // guard hands it back to the holder, and there it must stop.
  calculator->on_damage = [&](const RecordingCalculator::Blow& blow) {
    (blow.target == holder ? first : second)->OnBeforeAttack(blow.attacker, blow.damage, blow.mode);
  };
  first->OnBeforeAttack(Right(), 20000, kPhysical);
  EXPECT_EQ(calculator->blows.size(), 2u);
}

TEST_F(BlowRewrites, BorrowedStrengthGoesBackBeforeADeadlyBlow) {
  SetFactors({0, 10000, 1000});
  holder->m_card->m_real_max_hp = holder->m_card->m_real_cur_hp = 5000;
  holder->m_card->m_real_physical_attack = 100;
  Left(1)->m_card->m_real_max_hp = 16000;
  Left(1)->m_card->m_real_physical_attack = 4000;
  calculator->targets = {Left(1)};
  BSMBuffBase* copy = Give(CopyAllyAttributes, 5000);
  // Half of the ally's 16000, and likewise half of its attack of 4000. The full health of 5000
  // becomes the full 8000.
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 8000);
  EXPECT_EQ(holder->m_card->m_real_physical_attack, 2000);
  holder->m_card->m_real_cur_hp = 4000;
  // One point of the 4000 would be left, so the borrowed values stay. A blow of exactly 4000 is
  // deadly and ends the loan.
  EXPECT_EQ(copy->OnBeforeAttack(Right(), 3999, kPhysical), 3999);
  EXPECT_FALSE(copy->to_be_deleted);
  EXPECT_EQ(copy->OnBeforeAttack(Right(), 4000, kPhysical), 4000);
  EXPECT_TRUE(copy->to_be_deleted);
  EXPECT_EQ(holder->m_card->m_real_max_hp, 5000);
  // The holder had 4000 of 8000, and the same half of its own 5000 is kept.
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 2500);
  EXPECT_EQ(holder->m_card->m_real_physical_attack, 100);
  EXPECT_TRUE(holder->HasBuff(ImmuneDamage));
  ASSERT_EQ(calculator->heals.size(), 1u);
  // 1000 of 10000 of the restored maximum is 500, with one point allowed for rounding.
  EXPECT_NEAR(calculator->heals[0].amount, 500, 1);
}

TEST_F(BlowRewrites, SomeBlowsProvoke) {
  AddPassiveEffect(skill, BSMEffectTriggerCondition::BuffTigger, Foxfire);
  // One above the full rate of 10000, so the chance cannot fail. A blow from the giver itself does
  // not even draw.
  BSMBuffBase* trigger = Give(RandomTriggerWhenGetHurt, 10001);
  EXPECT_EQ(Draws([&] { trigger->OnBeforeAttack(giver, 10, kPhysical); }), 0);
  trigger->OnBeforeAttack(Right(1), 10, kPhysical);
  EXPECT_TRUE(holder->HasBuff(Foxfire));

  BSMBuffBase* rebound = Give(ReboundDamage, 2);
  // Unlike the physical rebound, this one never lowers the blow itself.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(rebound->OnBeforeAttack(Right(1), 10, kPhysical), 10);
}

TEST_F(BlowRewrites, TheWhirlHurtsAllAround) {
  RPGBattleSkill* second = holder->m_card->m_skill_list[1];
  calculator->targets = {Right(1), Right(2)};
  BSMBuffBase* whirl = Give(WhirlwindSlash, 700);
  EXPECT_EQ(second->skill_show_id_suffix, "evo");
  Before(second);
  // The skill is not being shown yet, so the whirl stays still. Once a cast is on display, both
  // targets take the full 700.
  EXPECT_TRUE(calculator->blows.empty());
  const auto player = battle->mSkillPlayerMgr->DisplaySkill(holder, second, nullptr, nullptr, nullptr);
  Before(second);
  ASSERT_EQ(calculator->blows.size(), 2u);
  EXPECT_EQ(calculator->blows[1].damage, 700);
  Remove(whirl);
  EXPECT_EQ(second->skill_show_id_suffix, "");
}
