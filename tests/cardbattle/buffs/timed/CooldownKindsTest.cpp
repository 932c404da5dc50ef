/*
 * Checks buffs that act only so many times in a window or rest after acting. A test sets the
 * factors, gives the buff and drives it with hits, heals, deaths or passing frames, then reads the
 * damage let through, the skill player left behind, the marks or the calculator's records. Pauses
 * are checked close to their end, so the order of hits and steps matters.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"

using enum EnumBSMBuffType::Id;
using enum EnumBSMDamageCalculateMode;
using Numbers = std::vector<int32_t>;

namespace {

struct Cooldown : TimedBattle {
  int32_t Hit(BSMBuffBase* buff, int32_t damage) const { return buff->OnBeforeAttack(giver, damage, PhysicalDamage); }
  void Attack(LogicCharacter* attacker, LogicCharacter* target, int32_t damage = 100) const {
    BSMBuffUtil::HandleBuffOnAttack(
        {.attacker = attacker, .target = target, .damage = damage, .calc_mode = PhysicalDamage});
  }
  // A skill whose passive part gives the holder a mark when it is fired.
  RPGBattleSkill* MakeMarkingSkill(int32_t index) {
    RPGBattleSkill* made = MakeSkill(index);
    BSMEffect* mark = AddPassiveEffect(made, BSMEffectTriggerCondition::BuffTigger, IncreasePower, -1);
    // Both flags let marks of one skill pile up, so the count tells how often it fired.
    mark->is_accumulation = mark->is_accumulation_with_same_skill = true;
    mark->source_skill = made;
    return made;
  }
  int Marks() const { return BSMBuffUtil::GetBuffCount(holder, IncreasePower); }

  TestKind<Buff> marks{IncreasePower};
};

}  // namespace

// -- So many times in a window

TEST_F(Cooldown, AttacksCastASkillBesidesTwiceInAWindow) {
  SetFactors({0, 60, 2, 1, 5000, 0});
  RPGBattleSkill* cast = holder->m_card->m_skill_list[0];
  Give(DamageTriggerSkill, 10000);
  const auto casts = [&] {
    const bool has_cast = !cast->m_temp_skill_player.expired();
    cast->m_temp_skill_player.reset();
    return has_cast;
  };
  // This copy stands at the seed before the attack. One draw by hand brings it level with the
  // battle, so the attack on the holder used up one number though it cast nothing.
  RandomGeneraotr generator = battle->m_random_generator;
  Attack(giver, holder);  // draws all the same
  generator.RandRangeInt(0, 10000);
  EXPECT_EQ(Seed(), generator.m_seed);
  EXPECT_FALSE(casts());
  for (const bool expected : {true, true, false}) {
    Attack(holder, giver);
    EXPECT_EQ(casts(), expected);
  }
  Step(60);
  Attack(holder, giver);
  EXPECT_TRUE(casts());
}

TEST_F(Cooldown, AnExtraHealBringsNone) {
  SetFactors({0, 60, 1});
  BSMEffect* effect = Effect(ExtraCureWhenTakeCure);
  Give(effect, 70);
  BSMBuffUtil::HandleBuffOnBeforeTakeCure(100, holder, nullptr);
  BSMBuffUtil::HandleBuffOnBeforeTakeCure(100, holder, nullptr);
  EXPECT_EQ(Heals(), Numbers{70});
  Step(60);
  // The window is over, so a heal could be answered again; this one carries the data of the extra
  // heal itself and brings no other.
  BSMBuffUtil::HandleBuffOnBeforeTakeCure(70, holder, calculator->heals[0].data);
  EXPECT_EQ(Heals(), Numbers{70});
}

TEST_F(Cooldown, CriticalHitsFireASkillsEffects) {
  calculator->targets = {holder};
  holder->m_card->m_skill_list = {MakeMarkingSkill(1)};
  SetFactors({0, 1, 60, -1});
  Give(SkillCritalTriggerBuff, 2);
  const auto hit = [this](EnumBSMAttackEffect effect, int32_t skill_index) {
    BSMBuffUtil::HandleBuffOnAttackSpeical(effect, holder, giver, MakeSkill(skill_index));
  };
  for (int i = 0; i < 3; ++i) hit(EnumBSMAttackEffect::Critical, 2);
  hit(EnumBSMAttackEffect::Normal, 2);
  hit(EnumBSMAttackEffect::Critical, 1);
  EXPECT_EQ(Marks(), 3);
}

TEST_F(Cooldown, LowTargetsTakeMore) {
  SetFactors({0, 5000, 60, 2});
  Give(TargetUnderHPExtraDamage, 3000);
  // 3000 is not low enough. The next two hits add 5000/10000 of 1000 each, and the last adds
  // nothing because the two times are used up.
  for (const int32_t hp : {3000, 2999, 2999, 2999}) {
    SetHp(giver, hp);
    Attack(holder, giver, 1000);
  }
  EXPECT_EQ(DamageDealt(), (Numbers{500, 500}));
}

// -- A pause after each time

TEST_F(Cooldown, HitsBringTheNextEscapeNearer) {
  SetFactors({0, 10000});
  BSMBuffBase* buff = Give(TeleportWhenGetHurt, 50000);
  // An escape sets a pause of 300 frames (50000) and a hit takes 60 (10000) off it. Four hits
  // leave 60 and pass; the fifth brings it to 0 and is escaped, which starts the pause anew.
  for (const int32_t passing : {0, 100, 100, 100, 100, 0}) EXPECT_EQ(Hit(buff, 100), passing);
  Step(239);
  EXPECT_EQ(Hit(buff, 0), 0);
  EXPECT_EQ(buff->OnBeforeAttack(holder, 100, PhysicalDamage), 100);
  Step();
  EXPECT_EQ(Hit(buff, 100), 0);
}

TEST_F(Cooldown, ADeadHolderDoesNotEscape) {
  SetFactors({0, 0});
  const auto cast = std::make_shared<LogicSkillPlayer>(battle.get());
  giver->m_displayer = cast;
  Hit(Give(TeleportWhenGetHurt, 50000), 100);
  // The giver was still busy when the hit came. The holder dies before the giver's next update,
  // and the skill must not be cast then.
  holder->m_card->is_dead = true;
  giver->m_displayer = nullptr;
  giver->FrameUpdate();
  EXPECT_TRUE(skill->m_temp_skill_player.expired());
}

TEST_F(Cooldown, LargeHitsCostEnergy) {
  SetFactors({0, 4000, 100, 10000});
  SetHp(holder, 10000);
  holder->m_card->m_cur_energy = 200;
  BSMBuffBase* buff = Give(MerchantExpendEnergyResistDamage, 2000);
  // 1900 falls short of the 2000 needed. A hit of 2000 is half of 4000 and costs half of the 100
  // energy; 9000 lies above 4000 and costs the full 100.
  EXPECT_EQ(Hit(buff, 1900), 1900);
  EXPECT_EQ(Hit(buff, 2000), 0);
  EXPECT_EQ(holder->m_card->m_cur_energy, 150);
  EXPECT_EQ(Hit(buff, 2000), 2000);
  Step(60);
  EXPECT_EQ(Hit(buff, 9000), 0);
  EXPECT_EQ(holder->m_card->m_cur_energy, 50);
}

TEST_F(Cooldown, AnUltimateComesInPlaceOfDeath) {
  SetFactors({0, 20000, 5000});
  SetHp(holder, 1000);
  BSMBuffBase* buff = Give(OnFatalDamageCastActiveSkill, 2);
  const auto expect_save = [&] {
    EXPECT_EQ(Hit(buff, 999), 999);
    EXPECT_EQ(Hit(buff, 1000), 0);
    Step(29);
    // The 5000 gives 30 frames without damage: the hit after 29 is still stopped, the one after 30
    // passes.
    EXPECT_EQ(Hit(buff, 5), 0);
    Step();
    EXPECT_EQ(Hit(buff, 5), 5);
  };
  expect_save();
  EXPECT_EQ(Hit(buff, 1000), 1000);  // still resting
  Step(100);
  expect_save();
  // The pause of 120 frames has long run out; the buff was given 2 saves and both are spent.
  Step(200);
  EXPECT_EQ(Hit(buff, 1000), 1000);
}

TEST_F(Cooldown, WithoutAnUltimateTheHitPasses) {
  SetFactors({0, 20000, 5000});
  SetHp(holder, 1000);
  holder->m_card->m_skill_list.clear();
  EXPECT_EQ(Hit(Give(OnFatalDamageCastActiveSkill, 2), 1000), 1000);
}

TEST_F(Cooldown, ASkillAnswersDeathsByMagic) {
  BSMBuffBase* buff = Give(NotPhysicalDieRevive, 10000);
  const auto die = [&](EnumBSMAttackEffect effect, EnumBSMDamageCalculateMode mode) {
    calculator->segments.clear();
    holder->m_card->SetDamageInfo(effect, mode);
    BSMBuffUtil::HandleBuffOnDead(holder);
    return calculator->segments.size();
  };
  EXPECT_FALSE(buff->removed_when_target_died);
  EXPECT_EQ(die(EnumBSMAttackEffect::Normal, PhysicalDamage), 0u);
  EXPECT_EQ(die(EnumBSMAttackEffect::Normal, MagicDamage), 1u);
  // Pure damage does count, as the last check shows; here the pause of 60 frames since the magic
  // death stops it.
  EXPECT_EQ(die(EnumBSMAttackEffect::Pure, PhysicalDamage), 0u);
  Step(60);
  EXPECT_EQ(die(EnumBSMAttackEffect::Pure, PhysicalDamage), 1u);
}

TEST_F(Cooldown, DamageGrowsUntilItsBonusCountsAsTheWholeFactor) {
  SetFactors({10000, 2500, 4});
  BSMBuffBase* buff = Give(IncrearseDamageByTime, 0);
  const BuffEvent event{
      .attacker = holder, .target = giver, .skill = skill, .skill_segment = skill->normal_skill.front()};
  // One quarter is added per 60 frames: 4/4, 5/4, 6/4, 7/4. The fourth quarter makes a bonus of 1,
  // which then counts alone, so the factor is back at 4/4 and stays there.
  for (const int32_t quarters : {4, 5, 6, 7, 4, 4}) {
    EXPECT_EQ(buff->OnCalculateDamageMutiple(event), fp(quarters) / fp::_4);
    Step(60);
  }
}

TEST_F(Cooldown, ControlledFriendsAreHelpedLater) {
  const TestKind<Buff> dizzy{BSMBuffTypeDizzy};
  calculator->targets = {Left(1), Left(2)};
  skill = MakeMarkingSkill(2);
  SetFactors({0, 50000});
  Step();
  Give(DelayToTriggerWhenFriendsBeControlled, 10000);
  Step(10);
  Give(Effect(BSMBuffTypeDizzy, -1), 0, Left(2));
  // Changed only after the dizziness has begun, so Left(2) is watched but the mark lands on the
  // holder, where it is counted.
  calculator->targets = {holder};
  Step(60);
  EXPECT_EQ(Marks(), 0);
  Step(2);
  EXPECT_EQ(Marks(), 1);
  Step(200);
  EXPECT_EQ(Marks(), 1);
}

TEST_F(Cooldown, APackageFillsTheFirstWhoHasEnough) {
  SetFactors({0, 20000});
  for (int i = 0; i < 3; ++i) {
    Left(i)->m_card->m_max_energy = 1000;
    Left(i)->m_card->m_cur_energy = 400 + 200 * i;
  }
  calculator->targets = {Left(0), Left(1), Left(2)};
  Step();
  Give(FullEnergyByThreshold, 600);
  Step(2);
  EXPECT_EQ(Left(1)->m_card->m_cur_energy, 1000);
  EXPECT_EQ(Left(2)->m_card->m_cur_energy, 800);
}

TEST_F(Cooldown, ALowHolderCastsInTheFightOnly) {
  BSMEffect* effect = Effect(LifeTrigger);
  effect->take_effect_interval = 30;
  BSMBuffBase* buff = Give(effect);
  SetHp(holder, 3000);
  holder->m_cur_state = EnumCharacterState::Attack;
  const auto casts = [&](int frames) {
    int count = 0;
    for (int i = 0; i < frames; ++i) {
      // Updates the buff alone, so the interval of 30 is counted in these calls: one cast, 29
      // calls without, then the next.
      buff->OnFrameUpdate();
      count += !skill->m_temp_skill_player.expired();
      skill->m_temp_skill_player.reset();
    }
    return count;
  };
  EXPECT_EQ(casts(5), 0);
  SetHp(holder, 2999);
  EXPECT_EQ(casts(1), 1);
  EXPECT_EQ(casts(29), 0);
  EXPECT_EQ(casts(1), 1);
  holder->m_cur_state = EnumCharacterState::Follow;
  EXPECT_EQ(casts(40), 0);
}
