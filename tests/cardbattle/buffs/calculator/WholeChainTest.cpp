// Kinds whose other tests call their hooks directly. Here each is shown to act on a hit or a heal that takes the whole
// chain, so that a walk which passes it by is noticed.

#include "cardbattle/buffs/calculator/CalculatorBattle.h"

namespace {

struct WholeChain : CalculatorBattle {
  int32_t Strike(int32_t damage) {
    return Calculator().DoDamage(hero, enemy, damage, true, EnumBSMAttackEffect::Normal,
                                 EnumBSMDamageCalculateMode::PhysicalDamage, nullptr, nullptr, false);
  }
  void Heal(int32_t amount) { Calculator().TakeCure(enemy, enemy, amount, false, nullptr); }
};

}  // namespace

TEST_F(WholeChain, EveryKindThatActsBeforeAHitIsAsked) {
  using enum EnumBSMBuffType::Id;
  const auto casts = [this] {
    enemy->LogicFrameUpdateObject::FrameUpdate();  // the counter waits for its next step
    return enemy->IsPlayingSkill();
  };
  const struct {
    int32_t kind, value;
    std::vector<int32_t> factors;
    int32_t damage, lost;
    std::function<bool()> hasActed;
  } cases[] = {
      {ReboundPhysicalAttacks, 0, {0}, 300, 0, [this] { return Lost(hero) == 300; }},
      {TeleportWhenGetHurt, 50000, {0, 0}, 300, 0, [this] { return Strike(300) == 300; }},
      {MerchantExpendEnergyResistDamage,
       1000,
       {0, 1000, 100, 50000},
       1000,
       0,
       [this] { return enemy->m_card->m_cur_energy == 400; }},
      {RandomTriggerWhenGetHurt, 10001, {0}, 300, 300, [this] { return enemy->HasBuff(Foxfire); }},
      {ReboundDamage, 1, {0}, 300, 300, casts},
      {CopyAllyAttributes, 5000, {0, 10000, 0}, 1000, 1000, [this] { return enemy->HasBuff(ImmuneDamage); }},
      {TransferInjuryAfterSublethalDamage, 3000, {0, 0}, 2000, 0, [this] { return Lost(giver) == 2000; }},
      // Last, because its ultimate pauses everybody else.
      {OnFatalDamageCastActiveSkill, 1, {0, 0, 10000}, 5000, 0, [this] { return Strike(300) == 0; }},
  };
  int next = 0;
  for (const auto& expected : cases) {
    // Each case has a holder of its own, so that none meets what another one left.
    const bool isLeft = next >= 4;
    holder = enemy = isLeft ? Left(next % 4) : Right(next % 4);
    hero = isLeft ? Right(4) : Left(4);
    giver = expected.kind == TransferInjuryAfterSublethalDamage ? Left(0) : holder;
    ++next;
    for (LogicCharacter* unit : battle->GetBothSides()) Prepare(*unit->m_card);
    holder->m_card->m_skill_list = {MakeSkill(1), MakeSkill(2), MakeSkill(3)};
    holder->m_card->m_cur_energy = 500;
    skill = MakeSkill();
    SetFactors(expected.factors);
    AddPassiveEffect(skill, BSMEffectTriggerCondition::BuffTigger, Foxfire);
    ASSERT_TRUE(Give(expected.kind, expected.value)) << expected.kind;
    EXPECT_EQ(Strike(expected.damage), expected.lost) << expected.kind;
    EXPECT_TRUE(expected.hasActed()) << expected.kind;
  }
}

// A missed blow comes with a damage of 0. It reaches the first buff that stands in its way, on either side.
TEST_F(WholeChain, AMissedBlowReachesTheAttackersBuffWhenTheTargetHasNone) {
  SetFactors({0});
  hero->m_card->m_skill_list = {MakeSkill(1), MakeSkill(2), MakeSkill(3)};
  ASSERT_TRUE(Give(Effect(EnumBSMBuffType::ReboundDamage), 2, hero));
  for (const bool hasCountedBoth : {false, true}) {
    EXPECT_EQ(Strike(0), 0);
    hero->LogicFrameUpdateObject::FrameUpdate();
    EXPECT_EQ(hero->IsPlayingSkill(), hasCountedBoth);
  }
}

TEST_F(WholeChain, KindsHearOfHealsAndOfWhatShieldsTake) {
  using enum EnumBSMBuffType::Id;
  giver = holder;
  Strike(1000);
  Give(StopCure, 100);
  Heal(60);
  EXPECT_EQ(Lost(enemy), 1000);
  Heal(200);
  EXPECT_EQ(Lost(enemy), 800);

  Give(ShieldAbsortDamageToLife, 5000);
  Give(MagicalShield, 1000);
  Calculator().DoDamage(hero, enemy, 400, true, EnumBSMAttackEffect::Normal, EnumBSMDamageCalculateMode::MagicDamage,
                        nullptr, nullptr, false);
  EXPECT_EQ(Lost(enemy), 600);

  SetFactors({0, 5000, 30000});
  Give(ImproveCure, 1000);
  Heal(1000);
  EXPECT_TRUE(enemy->HasBuff(UniversalShield));
}
