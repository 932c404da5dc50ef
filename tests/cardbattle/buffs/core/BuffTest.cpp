/*
 * Tests what the kinds of buff have in common, in a battle set up by BuffBattle: how an effect's
 * value or a skill's row of factors becomes a number, how damage factors combine, who hears of an
 * absorbed blow, and how a change is undone. The test's own buff classes stand in for kinds of
 * effect, and Give puts them on a unit, so calls reach them through the unit's list of buffs. Some
 * expected numbers lie just below the exact ones, because fp cuts off what its fraction can't
 * hold.
 */
#include "cardbattle/buffs/BuffBattle.h"
#include "cardbattle/buffs/core/SkillFactors.h"
#include "cardbattle/buffs/core/SkillLookup.h"
#include "cardbattle/buffs/core/UndoableChange.h"
#include "support/LogCapture.h"

namespace {

constexpr int32_t kPlain = EnumBSMBuffType::SpeedUpSkill;

// Answers a damage question with its value in ten-thousandths, so 3000 becomes 0.3, and notes the
// last shield it heard of. A pair left at {0, 0} means that no call came.
struct AnsweringBuff : Buff {
  fp CalculateDamageMutiple(LogicCharacter*, LogicCharacter*, BSMSkillSegment*, RPGBattleSkill*, bool) override {
    return fp(effect_value) / fp::_10000;
  }
  void HandleAbsorbDamage(BSMBuffBase* shield, int32_t amount) override { absorbed = {shield->buff_id, amount}; }
  std::pair<int32_t, int32_t> absorbed;
};

struct BuffTest : BuffBattle {
  TestKind<AnsweringBuff> kinds{{kPlain, EnumBSMBuffType::Blind}};
};

}  // namespace

TEST_F(BuffTest, AShareIsRoundedBeforeItIsMultiplied) {
  struct Case {
    int32_t type, value, base, result;
  };
  // Type 0 takes the value as it is. Type 1 divides the base by 10000 first: 100 becomes
  // 655/65536, and 10000 times that is 99.9, cut to 99. Dividing the value first would give 100.
  for (const Case& test :
       {Case{0, 77, 100, 77}, Case{1, 10000, 100, 99}, Case{1, 10000, 3, 2}, Case{1, 5000, 12345, 6172}}) {
    BSMEffect* effect = Effect(kPlain);
    effect->effect_value_type = test.type;
    const auto* buff = static_cast<Buff*>(Give(effect, test.value));
    EXPECT_EQ(buff->GetFinalEffectValue(test.base), test.result) << test.base;
  }
}

TEST_F(BuffTest, FactorsOfSeveralBuffsMultiplyAndNeverReduce) {
  BSMEffect* effect = Effect(kPlain);
  // Lets several buffs of this one effect stand side by side, which the product below needs.
  effect->is_accumulation_with_same_skill = true;
  BSMSkillSegment* segment = skill->normal_skill.front();
  const auto factor = [&](LogicCharacter* attacker) {
    return holder->m_card->GetDamageMutiple(attacker, giver, segment, skill);
  };
  Give(effect, 3000);
  Give(effect, 5000);
  const fp tenths_3 = fp(3000) / fp::_10000;
  // Each buff adds 1 to its share before they are multiplied: 1.3 * 1.5, not 1 + 0.3 + 0.5.
  // Without a skill the buffs aren't counted.
  EXPECT_EQ(factor(holder), (fp::_1 + tenths_3) * (fp::_1 + fp::_0_50));
  EXPECT_EQ(holder->m_card->GetDamageMutiple(holder, giver, segment, nullptr), fp::_1);
  // The product would now be 1.3 * 1.5 * 0.1, about 0.2, but the result never falls below 1.
  Give(effect, -9000);
  EXPECT_EQ(factor(holder), fp::_1);
}

TEST_F(BuffTest, TheBuffsOfAShieldsGiverHearWhatItAbsorbs) {
  BSMBuffBase* shield = Give(kPlain, 0);
  // The shield is on the holder, while this buff is on the unit that gave the shield. Only the
  // latter's buffs are told, with the shield's number 1 and the amount 40.
  auto* hearer = static_cast<AnsweringBuff*>(Give(Effect(EnumBSMBuffType::Blind), 0, giver));
  auto* holders = static_cast<AnsweringBuff*>(Give(EnumBSMBuffType::Blind, 0));
  shield->OnAbsorbDamage(shield, 40);
  EXPECT_EQ(hearer->absorbed, std::pair(1, 40));
  EXPECT_EQ(holders->absorbed.first, 0);
}

TEST_F(BuffTest, ABuffOfAChannelledSkillEndsWhenThatIsBrokenOff) {
  Prepare();
  skill->is_continous_cast = true;
  const auto player = std::make_shared<LogicSkillPlayer>(battle.get());
  // The player must be in place before the buff is given, as the buff is tied to the cast during
  // which it was added.
  skill->m_temp_skill_player = player;
  BSMBuffBase* buff = Give(kPlain, 0);
  EXPECT_FALSE(buff->to_be_deleted);
  player->m_skill = skill;
  player->m_attacker = giver;
  player->Break();
  // Breaking off only marks the buff, so the pointer can still be read here.
  EXPECT_TRUE(buff->to_be_deleted);
}

TEST_F(BuffTest, PassiveEffectsCanAskForTheSegmentsTarget) {
  AddPassiveEffect(skill, BSMEffectTriggerCondition::BuffTigger, EnumBSMBuffType::Blind);
  auto* buff = static_cast<Buff*>(Give(kPlain, 0));
  buff->TriggerSkillPassiveEffect(giver, skill, BSMEffectTriggerCondition::BuffTigger);
  EXPECT_EQ(holder->m_card->buff_list.back()->giver_card, holder);
  // The target is set for the length of the call and must not linger for later effects.
  EXPECT_EQ(battle->m_battle_data.CurrentSkillSegmentTarget, nullptr);
}

TEST_F(BuffTest, PicturesAreKeptAndGivenBackWhileTheBattleIsShown) {
  struct PicturedBuff : Buff {
    // The empty entry checks that a missing picture is passed over.
    void OnAdded(const BuffEvent&) override { m_eff_list = {std::make_shared<ShownObject>(), nullptr}; }
  };
  const TestKind<PicturedBuff> pictured{{kPlain}};
  RecordingView view;
  for (const bool is_shown : {true, false}) {
    Prepare(is_shown);
    // Setting up the battle may call the view too, so counting starts afresh here.
    view.operations.clear();
    BSMBuffBase* buff = Give(kPlain, 0);
    BSMBuffUtil::ClearAllBuffEffect(holder);
    BSMBuffUtil::RemoveBuff(buff, holder);
    // Clearing the pictures and then removing the buff gives the one picture back once, not twice.
    EXPECT_EQ(view.Count("ReturnEffect"), is_shown ? 1 : 0);
    EXPECT_EQ(view.operations.size(), is_shown ? 4u : 0u);
  }
}

TEST_F(BuffTest, ARowOfFactorsIsWorkedOutForTheUnitThatItNames) {
  RPGBattleCard &own = *holder->m_card, &other = *giver->m_card;
  own.m_real_physical_attack = 1000, own.m_real_magic_attack = 2000;
  own.m_real_max_hp = 400, own.m_real_cur_hp = 100;
  other.m_real_max_hp = 800, other.m_real_cur_hp = 800;
  // The rows below still give the 400 of m_real_max_hp, whatever this aggregate holds.
  own.round_buff_impact.m_max_hp = 0;
  using enum EnumBSMDamageCalculateMode;
  struct Case {
    std::vector<int32_t> row;
    EnumBSMDamageCalculateMode mode;
    bool extra;
    fp value;
  };
  const fp quarters_3 = fp::_1 - fp(100) / fp(400);
  // Column 0 is a share of the attribute and column 2 is added plain: 1000 * 0.5 + 7 = 507. The
  // extra value takes its share from column 4 instead: 1000 * 0.25 + 7 = 257. Column 6, if the row
  // is that long, replaces the attack: 5 is the target's full HP, and ten more asks the same of
  // the caster. A 0 there chooses nothing, so only the plain 3 is left.
  const Case cases[] = {{{5000, 0, 7}, PhysicalDamage, false, fp(507)},
                        {{5000, 0, 7}, MagicDamage, false, fp(1007)},
                        {{5000, 0, 7, 0, 2500}, PhysicalDamage, true, fp(257)},
                        {{5000}, PhysicalDamage, true, fp::_0},
                        {{10000, 0, 0, 0, 0, 0, 5}, PhysicalDamage, false, fp(800)},
                        {{10000, 0, 0, 0, 0, 0, 15}, PhysicalDamage, false, fp(400)},
                        {{10000, 0, 0, 0, 0, 0, 16}, PhysicalDamage, false, fp(100)},
                        {{10000, 0, 3, 0, 0, 0, 7}, PhysicalDamage, false, fp(3)},
                        {{10000, 0, 0, 0, 0, 0, 17}, PhysicalDamage, false, quarters_3},
                        {{10000, 0, 3, 0, 0, 0, 0}, PhysicalDamage, false, fp(3)}};
  for (const Case& test : cases) {
    skill->skill_factor_list = {test.row};
    EXPECT_EQ(CalculateSkillSegmentValue(holder, skill, 0, test.mode, test.extra, giver), test.value)
        << testing::PrintToString(test.row);
  }
  // Without a target, the 5 falls back on the caster's own HP.
  skill->skill_factor_list = {{10000, 0, 0, 0, 0, 0, 5}};
  EXPECT_EQ(CalculateSkillSegmentValue(holder, skill, 0, None, false, nullptr), fp(400));
  // The list has a single row, so index 1 yields 0 and an error in the log, not a read past the
  // end.
  const LogCapture log;
  EXPECT_EQ(CalculateSkillSegmentValue(holder, skill, 1, None, false, nullptr), fp::_0);
  EXPECT_TRUE(log.Has(Engine::LogType::Error, "CalculateSkillSegmentValue invalue skill 772 index 1"));
}

TEST_F(BuffTest, SkillsAreFoundByNumber) {
  RPGBattleCard& card = *holder->m_card;
  RPGBattleSkill *equip = MakeSkill(), *fifth = MakeSkill();
  card.m_skill_list = {MakeSkill(), MakeSkill(), MakeSkill(), MakeSkill(), fifth};
  card.mEquipSkill = equip;
  // Numbers count from 1, so 5 is the entry at index 4.
  EXPECT_EQ(FindSkill(card, 1), card.m_skill_list[0]);
  EXPECT_EQ(FindSkill(card, 5), fifth);
  // Both flags put the equipment's skill in place of the fifth. They differ once there is none:
  // the first then finds nothing, the second the fifth skill.
  EXPECT_EQ(FindSkill(card, 5, SkillNumber::kEquipSkill), equip);
  EXPECT_EQ(FindSkill(card, 5, SkillNumber::kEquipOrFifth), equip);
  EXPECT_EQ(FindSkill(card, 0), nullptr);
  EXPECT_EQ(FindSkill(card, 0, SkillNumber::kNormalAttack), card.m_normal_attack);
  EXPECT_EQ(FindSkill(card, -1), nullptr);
  // Only -1 stands for the skill that is passed along; -2 finds nothing.
  EXPECT_EQ(FindSkill(card, -1, 0, skill), skill);
  EXPECT_EQ(FindSkill(card, -2, 0, skill), nullptr);
  EXPECT_EQ(FindSkill(card, 6), nullptr);
  card.mEquipSkill = nullptr;
  EXPECT_EQ(FindSkill(card, 5, SkillNumber::kEquipSkill), nullptr);
  EXPECT_EQ(FindSkill(card, 5, SkillNumber::kEquipOrFifth), fifth);
}

TEST(UndoableChange, SumsComeBackExactlyAndFactorsNearly) {
  int32_t sum = 5;
  fp factor = fp::_1, amount;
  bool flag = false;
  const auto share = [](int32_t value) { return fp::_1 + fp(value) / fp::_10000; };
  const UndoableChange changes[] = {UndoableChange::Add(sum, 7), UndoableChange::Add(amount, share(1)),
                                    UndoableChange::Multiply(factor, share(3000)),
                                    UndoableChange::Multiply(factor, share(2000)), UndoableChange::SwitchOn(flag)};
  EXPECT_EQ(sum, 12);
  EXPECT_TRUE(flag);
  // Undone in the order of their making, not in reverse, since buffs may also end in any order.
  for (const UndoableChange& change : changes) change.Undo();
  EXPECT_EQ(sum, 5);
  EXPECT_EQ(amount, fp::_0);
  // In raw units, 85196 * 78643 / 65536 is cut to 102234; dividing by the same two factors gives
  // 78642 and then 65535, one unit short of 1.
  EXPECT_EQ(factor.m_rawValue, 65535);
  EXPECT_FALSE(flag);
}
