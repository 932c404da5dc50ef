/*
 * Checks buffs that do their work when they are given, or a fixed time afterwards, instead of
 * holding a state until they end. Most tests set health, energy or skills by hand, give the buff
 * and read the change at once. Blows, heals, played segments and target rules are read from the
 * recording calculator. Where chance is involved, the battle's seed shows whether a random number
 * was drawn.
 */
#include "cardbattle/buffs/BuffBattle.h"

using enum EnumBSMBuffType::Id;

namespace {

struct Instants : BuffBattle {
  int32_t& Energy(LogicCharacter* unit) const { return unit->m_card->m_cur_energy; }
};

}  // namespace

TEST_F(Instants, TheHealthierHolderIsHitLater) {
  SetFactors({10000, 10000});
  SetHp(holder, 800, 1000);
  SetHp(giver, 500, 1000);
  // The buff lasts 10 frames but its blow falls on the 90th, so the delayed blow must not depend
  // on the buff still being there.
  Give(DamageOrShieldByHpPercent, 0, 10);  // gone by then
  Step(89);
  EXPECT_TRUE(calculator->blows.empty());
  Step();
  ASSERT_EQ(calculator->blows.size(), 1u);
  // 80% against 50% of 1000 is a gap of 300, which comes out one short.
  EXPECT_EQ(calculator->blows[0].damage, 299);
  EXPECT_EQ(calculator->blows[0].target, holder);
}

TEST_F(Instants, TheHealthierGiverGetsAShield) {
  const TestKind<Buff> shields{UniversalShield};
  SetFactors({0, 10000});
  SetHp(holder, 500, 1000);
  SetHp(giver, 800, 1000);
  Give(DamageOrShieldByHpPercent, 0);
  Step(90);
  const BSMBuffBase* shield = giver->GetBuff(UniversalShield);
  ASSERT_NE(shield, nullptr);
  EXPECT_EQ(shield->effect_value, 299);

  // Both now stand at 800 of 1000, and no blow follows.
  SetHp(holder, 800, 1000);
  Give(DamageOrShieldByHpPercent, 0);
  Step(90);
  EXPECT_TRUE(calculator->blows.empty());
}

TEST_F(Instants, ASacrificeGoesToTheWeakestFriend) {
  calculator->targets = {Left(2)};
  SetHp(holder, 1000, 1000);
  Give(Sacrifice, 5000);
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 801);
  EXPECT_EQ(calculator->rules, std::vector{EnumBSMTargetType::FriendMinCurrentHP});
  ASSERT_EQ(calculator->heals.size(), 1u);
  EXPECT_EQ(calculator->heals[0].target, Left(2));
  // The holder has lost 199. Half of that is 99.5, and the fraction is dropped.
  EXPECT_EQ(calculator->heals[0].amount, 99);
}

TEST_F(Instants, EnergyIsStolenPouredAndGivenAway) {
  Energy(holder) = 20;
  Energy(giver) = 100;
  Give(StealEnergy, 50);
  // The holder had only 20 and stops at zero, while the giver still gains the full 50.
  EXPECT_EQ(Energy(holder), 0);
  EXPECT_EQ(Energy(giver), 150);

  SetFactors({0, 30});
  Energy(holder) = holder->m_card->m_max_energy;
  Give(AddSelfEnergyToTarget, 1000);
  // The giver pays 30 of its 150 even though the holder is already full.
  EXPECT_EQ(Energy(giver), 120);

  // The last friend of the type counts, even when it is dead and others live.
  for (int i : {1, 3}) Left(i)->m_card->type_id = 77, Energy(Left(i)) = 0;
  Give(FirstCastUltiSkillFriendAddEnergy, 77);
  EXPECT_EQ(Energy(Left(1)), 0);
  EXPECT_EQ(Energy(Left(3)), 30);
  Left(3)->m_card->is_dead = true;
  Give(FirstCastUltiSkillFriendAddEnergy, 77);
  EXPECT_EQ(Energy(Left(1)), 0);

  Energy(holder) = 0;
  // No unit has type 78, so nothing is added. Type 77 is found below and brings the 30 from the
  // second factor.
  Give(ExistFriendAddEnergy, 78);
  EXPECT_EQ(Energy(holder), 0);
  Give(ExistFriendAddEnergy, 77);
  EXPECT_EQ(Energy(holder), 30);
  Give(ExistFriendIncreaseEnergyRecover, 77);
  EXPECT_EQ(Impact(holder).m_decrease_energy_recover_factor, fp::_1 + fp(30) / fp::_10000);
}

TEST_F(Instants, FoxfiresGoOffTogether) {
  const int64_t seed = Seed();
  Give(FoxfireDamage, 100);
  EXPECT_TRUE(calculator->blows.empty());

  BSMEffect* fire = Effect(Foxfire);
  // Lets the same effect stand on the unit several times instead of once.
  fire->is_accumulation_with_same_skill = true;
  for (int i = 0; i < 3; ++i) Give(fire);
  Give(FoxfireDamage, 100);
  // Without the equipment no number is drawn. The three fires are used up in a single blow of 3 *
  // 100.
  EXPECT_EQ(Seed(), seed);
  EXPECT_EQ(BSMBuffUtil::GetBuffCount(holder, Foxfire), 0);
  ASSERT_EQ(calculator->blows.size(), 1u);
  EXPECT_EQ(calculator->blows[0].damage, 300);

  // With the right equipment they may freeze; that draws even without a fire.
  giver->m_card->mEquipSkill = MakeSkill(5);
  AddPassiveEffect(giver->m_card->mEquipSkill, BSMEffectTriggerCondition::SkillUsed, Frozen);
  // The first buff names the kind that the equipment bears upon, the second sets the freezing rate
  // to 10000 of 10000, so the freeze is certain.
  BSMBuffUtil::AddBuffToTarget(giver, giver, Effect(ExclusiveEquipAffectBuff), FoxfireDamage);
  BSMBuffUtil::AddBuffToTarget(giver, giver, Effect(FoxfireFrozenRate), 10000);
  Give(fire);
  Give(FoxfireDamage, 100);
  EXPECT_NE(Seed(), seed);
  EXPECT_TRUE(holder->HasBuff(Frozen));
}

TEST_F(Instants, AGiverRevivesOnceInAWave) {
  skill->normal_skill.push_back(battle->m_arena.New<BSMSkillSegment>());
  Give(Revive, 0);
  // A revival plays each segment of the giving skill, two here after the one added above. A second
  // revival by the same giver plays none, even for another unit, while a new giver brings two
  // more.
  EXPECT_EQ(calculator->segments.size(), 2u);
  Give(Effect(Revive), 0, Left(1));
  EXPECT_EQ(calculator->segments.size(), 2u);
  giver = Right(1);
  Give(Effect(Revive), 0, Left(1));
  EXPECT_EQ(calculator->segments.size(), 4u);
}

TEST_F(Instants, ControlIsTakenOffButNoPrison) {
  const TestKind<Buff> prison{Imprison};
  Give(Imprison, 0);
  Give(BSMBuffTypeDizzy, 0);
  Give(SpeedUpSkill, 0);
  BSMEffect* marked = Effect(Blind);
  marked->is_controll_buff = true;
  Give(marked);
  Give(RemoveControlled, 0);
  std::vector<int32_t> left;
  for (const BSMBuffBase* buff : holder->m_card->buff_list) left.push_back(buff->effect_id);
  // The dizziness goes, and so does the Blind effect that was marked as control. Imprison stays,
  // and the remover itself is on the list as the last buff.
  EXPECT_EQ(left, (std::vector<int32_t>{Imprison, SpeedUpSkill, RemoveControlled}));
}

TEST_F(Instants, DirectBlows) {
  giver->m_card->m_real_physical_attack = 1000;
  giver->m_card->m_real_magic_attack = 3000;
  holder->m_card->m_real_intelligence = 750;
  Give(TakeDamage, 5000);
  skill->calc_mode = EnumBSMDamageCalculateMode::MagicDamage;
  Give(TakeDamage, 5000);
  Give(DamageBaseTargetIntelligence, 0);
  // The skill's mode picks the attack value: half of 1000 physical, then half of 3000 magic. An
  // intelligence of 750 gives 7.
  EXPECT_EQ(DamageDealt(), (std::vector<int32_t>{500, 1500, 7}));

  SetHp(holder, 1000, 1000);
  Give(Burn3, 100);
  EXPECT_EQ(holder->m_card->m_real_cur_hp, 900);
}

TEST_F(Instants, FurtherEffectsFire) {
  RPGBattleSkill* second = holder->m_card->m_skill_list[1];
  AddPassiveEffect(second, BSMEffectTriggerCondition::BuffTigger, SpeedUpSkill);
  AddPassiveEffect(skill, BSMEffectTriggerCondition::RateTrigger, SlowDownSkill);
  // The value is the number of the skill, counted from one. The holder has two, so 3 fires nothing
  // and 2 fires the second.
  Give(TriggerSkillBuff, 3);
  EXPECT_FALSE(holder->HasBuff(SpeedUpSkill));
  Give(TriggerSkillBuff, 2);
  EXPECT_TRUE(holder->HasBuff(SpeedUpSkill));
  Give(RateTrigger, 0);
  EXPECT_TRUE(holder->HasBuff(SlowDownSkill));

  int64_t seed = Seed();
  Give(RandomControl, 0);
  // With no effect marked for random control there is nothing to choose from, and the seed must
  // stay as it was.
  EXPECT_EQ(Seed(), seed);
  BSMEffect* dizzy = Effect(BSMBuffTypeDizzy);
  dizzy->trigger_condition = BSMEffectTriggerCondition::RandomControll;
  skill->normal_skill.front()->effect_list = {dizzy};
  Give(RandomControl, 0);
  EXPECT_TRUE(holder->HasBuff(BSMBuffTypeDizzy));

  Give(ChangeTwin, 0);
  EXPECT_TRUE(Impact(holder).change_to_twin);
  // The buff flips the mark, so a second one turns the unit back.
  Give(ChangeTwin, 0);
  EXPECT_FALSE(Impact(holder).change_to_twin);
}
