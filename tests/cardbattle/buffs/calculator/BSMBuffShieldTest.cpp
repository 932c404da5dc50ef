/*
 * Puts shields on `enemy`, mostly with `hero` as the giver, and checks what they let through, when
 * they end and what they do besides. Shield sets the rows of the skill and gives the buff; the
 * tests then call AbsorbDamage directly or strike through the calculator. A used up shield is only
 * marked at first and leaves the lists with the next Step.
 */
#include "cardbattle/buffs/calculator/BSMBuffShield.h"

#include "cardbattle/buffs/calculator/CalculatorBattle.h"

namespace {

struct Shields : CalculatorBattle {
  BSMBuffShield* Shield(int32_t effect_id, int32_t value, std::vector<int32_t> factors = {},
                        EnumBSMTargetType range = EnumBSMTargetType::None) {
    // Replaces all rows of the skill, so without factors it has none left, not even the one from
    // CalculatorBattle.
    SetFactors(factors);
    BSMEffect* effect = Effect(effect_id);
    effect->affect_range = range;
    effect->range_x = effect->range_y = fp::_2;
    // The cast is unchecked, so the id has to be that of a shield.
    return static_cast<BSMBuffShield*>(Give(effect, value));
  }
};

}  // namespace

TEST_F(Shields, AShieldTakesItsShareUntilItIsUsedUp) {
  // The share is limited by what is left: in the last case half of 300 is 150, but the shield
  // holds only 100, so 200 pass.
  const struct {
    int32_t amount, percent, damage, passes, left;
  } cases[] = {{100, 10000, 60, 0, 40}, {100, 10000, 100, 0, 0}, {100, 10000, 250, 150, 0}, {100, 5000, 300, 200, 0}};
  for (const auto& [amount, percent, damage, passes, left] : cases) {
    BSMBuffShield* shield = Shield(EnumBSMBuffType::PhyscialShield, amount, {0, 0, percent});
    EXPECT_EQ(shield->AbsorbDamage(damage), passes);
    EXPECT_EQ(shield->m_remaining_shield_value, left);
    EXPECT_EQ(shield->to_be_deleted, left == 0);
    EXPECT_EQ(shield->AbsorbDamage(0), 0);  // once more in the same frame
    Step();
    EXPECT_EQ(Impact(enemy).m_physical_shield_list.size(), left == 0 ? 0u : 1u);
    // The next case needs a unit without shields, and in the first case 40 are still left.
    BSMBuffUtil::ClearAllShieldBuff(enemy);
    EXPECT_TRUE(Impact(enemy).m_physical_shield_list.empty());
  }
}

TEST_F(Shields, SeveralUnitsShareOne) {
  BSMBuffShield* shield = Shield(EnumBSMBuffType::UniversalShield, 100, {}, EnumBSMTargetType::OneselfCamp);
  EXPECT_EQ(shield->m_affect_character_list.size(), 5u);
  for (int i = 0; i < 5; ++i) {
    // Three blows of 30 leave 10 of the 100, so the fourth unit loses 20 and the fifth the whole
    // 30.
    Calculator().DoDamage(hero, Right(i), 30, true, {}, EnumBSMDamageCalculateMode::MagicDamage, segment, skill, true);
  }
  EXPECT_EQ(Lost(Right(2)), 0);
  EXPECT_EQ(Lost(Right(3)), 20);
  EXPECT_EQ(Lost(Right(4)), 30);
  BSMBuffUtil::RemoveBuff(shield, enemy);
  EXPECT_TRUE(Impact(Right(4)).m_universal_shield_list.empty());
}

TEST_F(Shields, ABombGoesOffAndStartsAnew) {
  hero->SetPosition(At(0));
  // The second row is the damage of the blast. The holder stands at 1 and the range is 2, so it
  // reaches `hero` at 0 but not Left(2) at -2.
  BSMBuffShield* shield = Shield(EnumBSMBuffType::BombMagicShield, 100, {0, 300});
  EXPECT_EQ(shield->AbsorbDamage(100), 0);
  EXPECT_EQ(Lost(hero), 300);
  EXPECT_EQ(Lost(Left(2)), 0);
  EXPECT_EQ(shield->m_remaining_shield_value, 100);
  EXPECT_FALSE(shield->to_be_deleted);

  // Without a row for the blast it just stays empty.
  shield = Shield(EnumBSMBuffType::BombMagicShield, 100, {0});
  EXPECT_EQ(shield->AbsorbDamage(150), 50);
  EXPECT_EQ(shield->m_remaining_shield_value, 0);
  EXPECT_FALSE(shield->to_be_deleted);
}

TEST_F(Shields, SomeAreAsStrongAsTheirUnits) {
  hero->m_card->m_real_magic_attack = 3000;
  EXPECT_EQ(Shield(EnumBSMBuffType::UniversalShieldBaseMaxAttack, 5000)->m_initial_shield_value,
            (fp(3000) / fp::_10000 * fp(5000)).AsInt());
  EXPECT_EQ(Shield(EnumBSMBuffType::ShieldBaseMaxHP, 2500)->m_initial_shield_value, 500);
}

TEST_F(Shields, OneHealsWhileItLasts) {
  enemy->m_card->m_real_cur_hp = 100;
  SetFactors({0, 40});
  BSMEffect* effect = Effect(EnumBSMBuffType::ShieldAndContinousCure, 100);
  effect->take_effect_interval = 30;
  Give(effect, 500);
  Step(100);
  // Within 100 frames an interval of 30 fits three times: 100 + 3 * 40 = 220.
  EXPECT_EQ(enemy->m_card->m_real_cur_hp, 220);
  EXPECT_TRUE(enemy->m_card->buff_list.empty());
}

TEST_F(Shields, AFlowerTakesItsEffectsAlongAndStrikesBack) {
  // What happens when the flower dies comes from the holder's own skills, whereas its companion
  // comes from the segment that gives the flower.
  for (int i = 0; i < 4; ++i) enemy->m_card->m_skill_list.push_back(MakeSkill(i + 1));
  RPGBattleSkill* last = enemy->m_card->m_skill_list.back();
  AddPassiveEffect(last, BSMEffectTriggerCondition::FlowerDie, EnumBSMBuffType::MagicalShield)->target_type =
      EnumBSMTargetType::CurrentTarget;
  BSMEffect* alive = Effect(EnumBSMBuffType::PhyscialShield);
  alive->trigger_condition = BSMEffectTriggerCondition::FlowerAlive;
  segment->effect_list = {alive};

  const std::vector<int32_t> factors = {0, 0, 10000, 20000, 20000};
  BSMBuffShield* flower = Shield(EnumBSMBuffType::Flower, 100, factors);
  // The companion stands in front and the flower behind it, which is why Give returns the flower.
  ASSERT_EQ(enemy->m_card->buff_list.size(), 2u);
  flower->AbsorbDamage(100);
  EXPECT_TRUE(enemy->m_card->buff_list.front()->to_be_deleted);
  EXPECT_EQ(hero->m_card->buff_list.size(), 1u);
  EXPECT_TRUE(Left(2)->m_card->buff_list.empty());
  Step();
  EXPECT_TRUE(enemy->m_card->buff_list.empty());

  // While that skill is locked, nothing of this happens.
  last->skill_level = 0;
  Shield(EnumBSMBuffType::Flower, 100, factors)->AbsorbDamage(100);
  Step();
  EXPECT_EQ(enemy->m_card->buff_list.size(), 1u);
  // Still the one buff from the first flower; the second has added none.
  EXPECT_EQ(hero->m_card->buff_list.size(), 1u);
}

TEST_F(Shields, AShownShieldKeepsItsBarsUpToDate) {
  battle->m_skip_show = false;
  BSMBuffShield* shield = Shield(EnumBSMBuffType::PhyscialShield, 100);
  EXPECT_EQ(view.Count("ShowShieldHud"), 1);
  EXPECT_EQ(view.Count("ChangeHP"), 1);
  shield->AbsorbDamage(30);
  EXPECT_EQ(view.Count("ShowDecreaseShieldHud"), 1);
  BSMBuffUtil::RemoveBuff(shield, enemy);
  // The view counts calls from the beginning, so this includes those made before the removal.
  EXPECT_EQ(view.Count("HideShieldBarLater"), 3);
}
