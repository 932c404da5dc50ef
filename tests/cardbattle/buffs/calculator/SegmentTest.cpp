/*
 * Follows a skill segment from its list of targets to the state it leaves behind. The first tests
 * look at the lists, which join the targets of the blow with those of its effects. The others
 * resolve whole segments and compare the calls that spying buffs hear, the HP lost and the buffs
 * that remain. Effects are told apart by their duration: 0 acts only within the segment, a
 * positive number lasts for a time, and -1 stays. The last two tests resolve segments or blows
 * from inside a blow, where the history of targets and the depth of nesting matter.
 */
#include "cardbattle/buffs/calculator/CalculatorBattle.h"
#include "support/LogCapture.h"

using enum EnumBSMTargetType;

namespace {

constexpr int32_t kShield = EnumBSMBuffType::PhyscialShield;

struct Segment : CalculatorBattle {
  using Heard = std::vector<std::string>;

  // What the segment does to whom: slots with the effects that reach them, and whether they are struck.
  struct Entry {
    int slot;
    std::vector<int32_t> durations;
    bool is_struck;
    // Comparing whole entries also fixes the order of the effects, not just which ones arrive.
    bool operator==(const Entry&) const = default;
  };
  std::vector<Entry> Entries(BSMEffectDurationType first, BSMEffectDurationType second) {
    std::vector<Entry> entries;
    for (const AtkOnSkillSegment& attack : Calculator().FilterSegAllList(hero, segment, reached, first, second, true)) {
      Entry& entry =
          entries.emplace_back(attack.target->m_card->m_pos, std::vector<int32_t>(), attack.have_skill_damage);
      // The tests give each effect its own duration where they need to tell which ones a filter
      // let through.
      for (const BSMEffect* effect : attack.skill_seg.effect_list) entry.durations.push_back(effect->duration);
    }
    return entries;
  }
};

}  // namespace

// -- Lists of targets

TEST_F(Segment, AQuestionIsNamedByItsRuleAndRange) {
  const fp half = fp::_1 / fp::_2;
  // The key holds the number of the rule and both ranges in ten-thousandths, so 1.5 is written as
  // 15000.
  EXPECT_EQ(RPGBattleCalculator::GetTargetTypeKey(RangeEnemy, fp::_1 + half, half), "12-15000-5000");
  EXPECT_EQ(RPGBattleCalculator::GetTargetTypeKey(ClosestEnemy, fp::_0, fp::_0), "2-0-0");
}

TEST_F(Segment, EffectsJoinTheFirstEntryOfTheirUnit) {
  using enum BSMEffectDurationType;
  Aim(ClosestTwoEnemies);
  AddEffect(kShield, 600);
  AddEffect(kShield, 0);
  AddEffect(kShield, -1)->target_type = ClosestEnemy;
  // This rule names units 1 and 5. The first already has an entry, which the effect joins; the
  // fifth gets a new one that isn't struck.
  AddEffect(kShield, 300)->target_type = FarestAndClosetEnemy;
  EXPECT_EQ(Entries(Delay, Persistent),
            std::vector<Entry>({{1, {600, -1, 300}, true}, {2, {600}, true}, {5, {300}, false}}));
  // Only the effect of duration 0 counts as immediate, and it reaches both targets of the blow.
  EXPECT_EQ(Entries(Immediate, None), std::vector<Entry>({{1, {0}, true}, {2, {0}, true}}));
  EXPECT_EQ(Entries(All, All).front().durations.size(), 4u);

  // Whoever aims the cast can ask for all of them, or only for those who are struck.
  EXPECT_EQ(Calculator().GetSkillSemgentDamageTargetList(segment, hero, reached, false),
            CharacterList({Right(0), Right(1)}));
  EXPECT_EQ(Calculator().GetSkillSemgentDamageTargetList(segment, hero, reached, true),
            CharacterList({Right(0), Right(1), Right(4)}));
}

TEST_F(Segment, EffectsShareTheRandomPickOfTheBlow) {
  Aim(RandomEnemy);
  AddEffect(kShield, 600);
  // With another range this isn't the same question, but it must still get the unit drawn for the
  // blow and not draw one of its own.
  AddEffect(kShield, 600)->range_x = fp::_1;
  EXPECT_EQ(Draws([&] { EXPECT_EQ(Entries(BSMEffectDurationType::All, {}).size(), 1u); }), 1);
}

TEST_F(Segment, EntriesCanBeFiltered) {
  Aim(ClosestTwoEnemies);
  auto entries = Calculator().FilterSegDamageList(hero, segment, reached, false);
  // The list now holds units 1, 2 and 1 again. Asking for unit 1 gives a single entry, while
  // excluding it removes both.
  entries.push_back(entries.front());
  EXPECT_EQ(RPGBattleCalculator::FilterSegForTarget(Right(0), entries).size(), 1u);
  EXPECT_TRUE(RPGBattleCalculator::FilterSegForTarget(Right(2), entries).empty());
  EXPECT_EQ(RPGBattleCalculator::FilterSegByExcludeCharacterList(entries, {Right(0)}).size(), 1u);
}

// -- Attacks

TEST_F(Segment, ABlowGoesThroughDefenceAndShieldToItsTarget) {
  BSMEffect* shield = Effect(kShield, 600);
  // The skill has no factor row 5, so the shield stays at the 100 it is given.
  shield->factor_index = 5;
  Give(shield, 100);
  Spy(enemy);
  CharacterList targets;
  EXPECT_EQ(Draws([&] { targets = Resolve(); }), 2);  // 0 and 6551
  EXPECT_EQ(targets, CharacterList{enemy});
  EXPECT_EQ(segment->segment_targets, CharacterList{enemy});
  EXPECT_EQ(enemy->m_card->m_real_cur_hp, 1434);
  // Buffs hear of 666 before the shield, two thirds of an attack of 1000, and of 566 after it has
  // taken its 100.
  EXPECT_EQ(heard, Heard({"outcome 0", "hurt 666", "attack 566"}));
}

TEST_F(Segment, BuffsHearOfABlowInOrder) {
  Spy(hero);
  hero->m_card->m_real_critical = 10000;
  AddEffect(kShield, 0)->factor_index = 5;  // lives through this segment only
  // The new rows up to index 5 give the shield 200 points. The critical blow of 999 therefore
  // costs 799 HP.
  skill->skill_factor_list.resize(6, {0, 0, 200});
  Resolve();
  EXPECT_EQ(heard, Heard({"before", "outcome 3", "hurt 999", "attack 799", "critical", "after", "used"}));
  EXPECT_EQ(Lost(enemy), 799);
  // The shield had to be in place before the blow and is gone after it.
  EXPECT_TRUE(enemy->m_card->buff_list.empty());
}

TEST_F(Segment, OnlyGoodEffectsFollowAMiss) {
  Impact(hero).is_blind = true;
  for (const int32_t duration : {0, 300, 600})
    AddEffect(duration == 600 ? kShield : EnumBSMBuffType::MagicalShield, duration);
  // The effects of 0 and 300 become bad ones; the one of 600 stays good.
  segment->effect_list[0]->is_buff = segment->effect_list[1]->is_buff = false;
  SpyBuff* spy = Spy(enemy);
  bool has_immediate = false;
  spy->on_hurt = [&](int32_t damage) {
    // At this moment the list holds the spy and one more. The immediate effect is there during the
    // blow even though it misses.
    has_immediate = enemy->m_card->buff_list.size() == 2;
    return damage;
  };
  Resolve();
  EXPECT_TRUE(has_immediate);
  EXPECT_EQ(heard, Heard({"outcome 1", "hurt 0"}));
  // What is left is the spy and the good shield. The immediate effect has ended, and the bad one
  // of 300 was never given.
  ASSERT_EQ(enemy->m_card->buff_list.size(), 2u);
  EXPECT_EQ(enemy->m_card->buff_list.back()->effect_id, kShield);
  EXPECT_EQ(Lost(enemy), 0);
}

TEST_F(Segment, AFailedCastReachesNobodyButIsBroughtToItsEnd) {
  skill->is_failure = true;
  AddEffect(kShield, 600);
  Spy(hero);
  EXPECT_TRUE(Resolve().empty());
  EXPECT_EQ(Lost(enemy), 0);
  EXPECT_TRUE(enemy->m_card->buff_list.empty());
  // The calls that open and close a cast come in spite of the failure, so buffs that count casts
  // hear of this one too.
  EXPECT_EQ(heard, Heard({"before", "after", "used"}));
}

TEST_F(Segment, ATriggeredCastStrikesWithAShare) {
  DisPlaySkillExtraData half, whole;
  half.damage_percent = 5000;
  Resolve(&half);
  EXPECT_EQ(Lost(enemy), 333);
  Resolve(&whole);
  // The losses add up: 333 from the half share and the full 666, since extra data without a
  // percentage leaves the blow whole.
  EXPECT_EQ(Lost(enemy), 999);
  enemy->m_card->m_real_max_hp = enemy->m_card->m_real_cur_hp = 2000000;
  enemy->m_card->m_real_physical_defense = 0;
  skill->skill_factor_list = {{0, 0, 500000}};
  // 500000 times 5000 is more than an int32_t holds, so the share can't be taken with a plain
  // product of the two. Half of the blow must still be 250000.
  Resolve(&half);
  EXPECT_EQ(enemy->m_card->m_real_cur_hp, 1750000);
}

TEST_F(Segment, NothingHappensAfterTheWave) {
  Spy(hero);
  battle->m_wave_end = true;
  EXPECT_TRUE(Resolve().empty());
  EXPECT_TRUE(heard.empty());
}

// -- Heals, revivals, summons

TEST_F(Segment, ACureHealsAndLeavesItsEffects) {
  Aim(Oneself, EnumBSMDamageType::Cure);
  hero->m_card->m_real_cur_hp = 500;
  for (const int32_t duration : {0, 600, -1})
    AddEffect(duration == 600 ? kShield : EnumBSMBuffType::MagicalShield, duration);
  EXPECT_EQ(Resolve(), CharacterList{hero});
  // A cure uses the full attack of 1000, without any defence.
  EXPECT_EQ(hero->m_card->m_real_cur_hp, 1500);
  EXPECT_EQ(hero->m_card->buff_list.size(), 2u);
}

TEST_F(Segment, TheDeadComeBackWithWhatTheRevivalHeals) {
  Aim(RecentDeadFriend, EnumBSMDamageType::Resurgence);
  LogicCharacter* dead = Left(2);
  Kill(dead);
  EXPECT_EQ(Resolve(), CharacterList{dead});
  // The revived unit has just what the skill heals, here 1000, and not its full HP.
  EXPECT_EQ(dead->m_card->m_real_cur_hp, 1000);
  EXPECT_TRUE(dead->Reviving());
}

TEST_F(Segment, ASummonOnlyAppliesItsEffects) {
  Aim(Oneself, EnumBSMDamageType::None);
  AddEffect(kShield, 600);
  EXPECT_EQ(Resolve(), CharacterList{hero});
  EXPECT_EQ(hero->m_card->buff_list.size(), 1u);
  EXPECT_EQ(Lost(hero), 0);
}

// -- One inside another

TEST_F(Segment, AnInnerResolutionGivesTheHistoryBack) {
  const auto nearest_left = [&] {
    return Calculator().GetTargetCardList(hero, NearestExcludeAllFrontSkillSegmentOneTargets, {}, fp::_0, fp::_0);
  };
  (*reached_first)[0] = {Right(0)};
  Spy(enemy)->on_hurt = [&](int32_t damage) {
    SegmentTargets none;
    auto* inner = MakeSkill();
    // The inner segment brings an empty history of its own. If that stayed in place, the question
    // after it would name unit 1 again.
    Calculator().CalculateSkillSegment(inner->normal_skill.front(), hero, inner, none, nullptr, 0, none);
    EXPECT_EQ(nearest_left(), CharacterList{Right(1)});
    return damage;
  };
  Resolve();
  // Whoever aims the next segment asks for it, too, until the cast has gone.
  EXPECT_EQ(nearest_left(), CharacterList{Right(1)});
  reached_first.reset();
  EXPECT_EQ(nearest_left(), CharacterList{Right(0)});
}

TEST_F(Segment, BlowsThatCauseBlowsComeToAnEnd) {
  LogCapture log;
  int blows = 0;
  Spy(enemy)->on_hurt = [&](int32_t damage) {
    ++blows;
    Calculator().DoDamage(hero, enemy, 1, false, {}, EnumBSMDamageCalculateMode::MagicDamage, nullptr, nullptr, true);
    return damage;
  };
  Resolve();
  EXPECT_EQ(blows, 99);
  // The outermost blow takes 666 and the 98 nested ones take 1 each. The next is refused and
  // logged once, so the recursion ends without filling the log.
  EXPECT_EQ(Lost(enemy), 666 + 98);
  EXPECT_EQ(log.Texts().size(), 1u);
}
