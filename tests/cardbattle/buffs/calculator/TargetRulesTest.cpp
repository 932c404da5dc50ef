/*
 * Asks each rule for choosing targets which units it picks, with the hero as the one who asks. A
 * test sets up positions, values and flags, calls Pick, and compares slots, where the order counts
 * as well. Three kinds of state outlive a question: the random pick kept in the segment or skill,
 * the targets that earlier segments reached, and the flags that buffs set on a unit. Many tests
 * therefore ask twice, or clear one of these in between. Rules without chance must not draw a
 * random number.
 */
#include "cardbattle/buffs/calculator/TargetRules.h"

#include "cardbattle/buffs/calculator/CalculatorBattle.h"
#include "support/LogCapture.h"

using enum EnumBSMTargetType;

namespace {

// Enemies go by their slots, friends by theirs below 0.
using Slots = std::vector<int>;

struct TargetRules : CalculatorBattle {
  static Slots SlotsOf(const CharacterList& units) {
    Slots slots;
    for (const LogicCharacter* unit : units) {
      slots.push_back(unit->m_card->is_player ? -unit->m_card->m_pos : unit->m_card->m_pos);
    }
    return slots;
  }
  // Both ranges get the same value. The index says which segment is asking, for the rules that
  // look at earlier ones; without a segment there is no place in it to remember a pick.
  Slots Pick(EnumBSMTargetType rule, fp range = fp::_0, int32_t index = 0, bool with_segment = true,
             bool consider_range = false) {
    return SlotsOf(Calculator().GetTargetCardList(hero, rule, ShapeType::Rectangle, range, range, &reached, index,
                                                  with_segment ? segment : nullptr, consider_range));
  }
  // Slots count from 1 but Left and Right from 0, so Friend(1) is Left(0).
  RPGBattleCard& Friend(int slot) const { return *Left(slot - 1)->m_card; }
  RPGBattleCard& Enemy(int slot) const { return *Right(slot - 1)->m_card; }
};

}  // namespace

TEST_F(TargetRules, EachRulePicksItsUnits) {
  // The fifth enemy stands behind the hero and far away.
  Right(4)->SetPosition(At(-9));
  for (int i = 0; i < 5; ++i) {
    constexpr int kDepth[] = {5, -4, 2, 3, -3};  // tenths
    Vector3Fix place = Right(i)->GetPosition();
    // The third enemy is only 0.2 off the line, less than the others on either side, which makes
    // it the one for NearestEnemyInY.
    place.z = fp(kDepth[i]) / fp::_10;
    Right(i)->SetPosition(place);
    constexpr int kHp[] = {2000, 400, 800, 900, 500};
    Right(i)->m_card->m_real_cur_hp = kHp[i];
    // Friends 1, 3 and 5 share a camp with the hero, for the rules about the same and the other
    // camp.
    Left(i)->m_card->m_camp_type = i % 2 == 0 ? EnumCampType::Water : EnumCampType::Fire;
    Right(i)->m_card->m_main_property = EnumMainProperty::Power;
  }
  Friend(3).m_real_cur_hp = 1000;
  Friend(4).m_force = 9;
  Enemy(3).m_real_intelligence = 1000;
  // This magical attack is higher than the physical one of enemy 2, so HighestAttack names enemy
  // 1: it looks at both kinds.
  Enemy(1).m_real_magic_attack = 3000;
  Enemy(2).m_real_physical_attack = 2000;
  Enemy(4).m_cur_energy = 900;
  Enemy(4).m_real_physical_defense = 10;
  Enemy(2).m_main_property = EnumMainProperty::Intelligence;
  // The rule for the lowest maximum HP must count what buffs add or take away.
  Enemy(3).round_buff_impact.m_max_hp = -100;
  Enemy(2).round_buff_impact.m_fox_fire_flag = Enemy(4).round_buff_impact.m_fox_fire_flag = 1;
  battle->m_battle_data.CurrentSkillSegmentTarget = Right(3);

  // One setup serves the whole table, so a change above can move several rows. Enemy 5 behind the
  // hero, for example, is missing from FrontEnemies and is the answer of NearestEnemyAtBack. A
  // number without a rule, such as 53, picks nobody.
  const struct {
    EnumBSMTargetType rule;
    Slots picked;
  } cases[] = {{None, {}},
               {EnemyCamp, {1, 2, 3, 4, 5}},
               {ClosestEnemy, {1}},
               {CurrentTarget, {4}},
               {OneselfCamp, {-1, -2, -3, -4, -5}},
               {FriendMinCurrentHP, {-3}},
               {Oneself, {-1}},
               {FarestEnemy, {5}},
               {EnemyMinCurrentHP, {2}},
               {EveryEnemy, {1}},
               {FarestAndClosetEnemy, {1, 5}},
               {HighestInteliigence, {3}},
               {HighestMagicalAttack, {1}},
               {FoxFireFlag, {2, 4}},
               {ClosestTwoEnemies, {1, 2}},
               {MaxEnergyEnemy, {4}},
               {MinPhysicalDefenseEnemy, {4}},
               {SecondCloseEnemy, {2}},
               {HighestHp, {1}},
               {FollowTarget, {-1}},
               {TwoHighestAttackFriend, {-5, -4}},  // the younger of equals, in this rule only
               {HighestAttack, {1}},
               {Nearest3rdAnd4thEnemy, {3, 4}},
               {EnemyMinCurrentHPValue, {2}},
               {FrontEnemies, {1, 2, 3, 4}},
               {EnemyMaxCurrentHPPercent, {1}},
               {CorrespondingThreeEnemies, {1, 3, 5}},
               {SamePositionEnemy, {1}},
               {CorrespondingTwoEnemies, {1, 5}},
               {UnderLineMinHPEnemy, {1}},
               {SelfCampRear, {-5}},
               {EnumBSMTargetType(53), {}},
               {NearestEnemyInY, {3}},
               {Pos1Enemy, {1}},
               {Pos5Enemy, {5}},
               {MinPhysicalDefenseMagicianEnemy, {2}},
               {MinMaxHpEnemy, {3}},
               {ClosestEnemyWithPriority, {1}},
               {NearestExcludeAllFrontSkillSegmentTargetsWithPriority, {1}},
               {Pos3Friend, {-3}},
               {SameCampFriend, {-1, -3, -5}},
               {DiffCampFriend, {-2, -4}},
               {FrontLineNearestFriend, {-2}},
               {OneselfCampWithoutMe, {-2, -3, -4, -5}},
               {EnemyBackRow, {}},
               {MaxForceFriend, {-4}},
               {NearestEnemyAtBack, {5}}};
  for (const auto& [rule, picked] : cases) {
    // The result is compared inside Draws, so each row checks both the units and that no random
    // number was used.
    EXPECT_EQ(Draws([&] { EXPECT_EQ(Pick(rule), picked) << static_cast<int>(rule); }), 0);
  }
}

TEST_F(TargetRules, ARandomPickIsRememberedBySegmentOrSkill) {
  // Draws at the first question, at a second one, and at each without a segment.
  const struct {
    EnumBSMTargetType rule;
    int first, second, alone;
  } cases[] = {{RandomEnemy, 1, 0, 1},
               {RandomExcludeLastSkillSegmentTargets, 1, 1, 1},
               {RandomWaterMarkFirst, 1, 0, 1},
               {RandomTeamMate, 1, 0, 1},
               {RandomThreeEnmey, 3, 0, 3},
               {RandomTwoEnmey, 2, 0, 2},
               {RandomThreeCardExcludeSelf, 3, 3, 3},
               {RandomFriendOrFarestEnemy, 1, 1, 1},
               {RandomEnemyInClosestThree, 1, 0, 1},
               {WithoutWeaknessMarkFirst, 1, 0, 1},
               {RandomThreeTeammate, 3, 0, 3},
               {RandomEnemyInBackRow, 1, 0, 1},
               {SkillRandomTarget, 1, 0, 0},
               {RandomFriendOrEnemy, 1, 0, 1},
               {RandomEnemyInNormalAttackRange, 1, 0, 1},
               {RandomNoRepetitionEnemy, 1, 0, 1}};
  // The rule for the range of normal attacks needs enemies within reach, or it would have nobody
  // to draw.
  hero->m_card->m_attack_range_x = hero->m_card->m_attack_range_y = fp(3);
  for (const auto& [rule, first, second, alone] : cases) {
    *segment = {};
    // The reset just above has also cut the segment off from its skill, where one of the rules
    // keeps its pick.
    segment->source_skill = skill;
    // The skill isn't reset with the segment, so a pick from the row before would still be there.
    skill->random_target = nullptr;
    Slots picked;
    EXPECT_EQ(Draws([&] { picked = Pick(rule, fp(9)); }), first) << static_cast<int>(rule);
    // One number is drawn for each unit picked.
    EXPECT_EQ(picked.size(), static_cast<size_t>(first));
    // Where no second draw is expected, all units are marked dead. The same answer can then come
    // only from memory, not from a fresh choice that happens to agree.
    for (LogicCharacter* unit : battle->GetBothSides()) unit->m_card->is_dead = second == 0;
    Slots again;
    EXPECT_EQ(Draws([&] { again = Pick(rule, fp(9)); }), second) << static_cast<int>(rule);
    EXPECT_TRUE(again == picked || second > 0) << static_cast<int>(rule);
    for (LogicCharacter* unit : battle->GetBothSides()) unit->m_card->is_dead = false;
    EXPECT_EQ(Draws([&] { Pick(rule, fp(9), 0, false); }), alone) << static_cast<int>(rule);
  }
}

TEST_F(TargetRules, TwoEnemiesAreDrawnWithTwoNumbers) {
  for (const int i : {0, 2, 4}) Right(i)->m_card->is_dead = true;
  // Three are wanted and two are alive. The rule draws twice and stops, and the shorter list is
  // remembered like a full one.
  EXPECT_EQ(Draws([&] { EXPECT_EQ(Pick(RandomThreeEnmey).size(), 2u); }), 2);
  EXPECT_EQ(segment->random_target_list.size(), 2u);
  EXPECT_EQ(Draws([&] { EXPECT_EQ(Pick(RandomThreeEnmey).size(), 2u); }), 0);
}

TEST_F(TargetRules, NoEnemyIsDrawnTwiceInACast) {
  Slots drawn;
  for (int i = 0; i < 6; ++i) {
    // Clearing the pick makes the rule choose afresh. The units drawn before are remembered
    // elsewhere, or they could come up again.
    segment->random_target = nullptr;
    for (const int slot : Pick(RandomNoRepetitionEnemy)) drawn.push_back(slot);
  }
  std::ranges::sort(drawn);
  // Six questions give five slots: once each enemy has had its turn, the last question gets
  // nobody.
  EXPECT_EQ(drawn, Slots({1, 2, 3, 4, 5}));
}

TEST_F(TargetRules, WatermarkedEnemiesAreDrawnFirst) {
  Enemy(4).round_buff_impact.is_watermarked = true;
  // With a single marked enemy there is one candidate, so the result is certain in spite of the
  // draw.
  EXPECT_EQ(Pick(RandomWaterMarkFirst), Slots({4}));
}

TEST_F(TargetRules, AnEmptySlotFallsToTheFirstOfTheOthers) {
  Enemy(2).is_dead = true;
  EXPECT_EQ(Pick(Pos2Enemy), Slots({1}));
  Friend(1).is_dead = Friend(2).is_dead = Friend(3).is_dead = true;
  EXPECT_EQ(Pick(Pos3Friend), Slots({-4}));
  Enemy(3).is_dead = Enemy(4).is_dead = true;
  // Only 1 and 5 are alive, so there is no third or fourth. The rule falls back on the first units
  // it can find.
  EXPECT_EQ(Pick(Nearest3rdAnd4thEnemy), Slots({1, 5}));
}

TEST_F(TargetRules, AmongEqualSharesOfHpTheMostHpWin) {
  Enemy(3).round_buff_impact.m_max_hp = 10;
  EXPECT_EQ(Pick(EnemyMaxCurrentHPPercent), Slots({3}));
  // At 3000 of 2000 HP no share is below one whole, and the rule gives an empty list rather than
  // some friend.
  for (int i = 0; i < 5; ++i) Left(i)->m_card->m_real_cur_hp = 3000;
  EXPECT_EQ(Pick(FriendMinCurrentHP), Slots());  // all have more than their own
}

TEST_F(TargetRules, TheWeakestEnemyUnderTheLineComesFirst) {
  auto* line = battle->m_arena.New<Buff>();
  line->effect_id = EnumBSMBuffType::CantCastUltimateAboveHP;
  // The line lies at half of 2000 HP, so enemies 3 and 4 are below it with 900 and 800.
  line->effect_value = 5000;
  hero->m_card->buff_list = {line};
  Enemy(3).m_real_cur_hp = 900;
  Enemy(4).m_real_cur_hp = 800;
  EXPECT_EQ(Pick(UnderLineMinHPEnemy), Slots({1}));
  // Having the buff in the list isn't enough: until this entry is there the line doesn't count and
  // the rule names the first enemy. After it, 800 wins over 900.
  Impact(hero).be_affected_buff.insert(1);
  EXPECT_EQ(Pick(UnderLineMinHPEnemy), Slots({4}));
}

TEST_F(TargetRules, TheLatestDeadOfThisWaveComesBackFirst) {
  LogicCharacter* gone = Left(3);
  for (LogicCharacter* unit : {Left(1), Left(2), gone, Right(0)}) battle->m_cur_wave_die_character.push_back(unit);
  // The last friend to die is no longer part of this wave, and the one who died after him is an
  // enemy. Going backwards, the first that fits is Left(2), in slot 3.
  std::erase(battle->m_cur_left_wave_character, gone);
  EXPECT_EQ(Pick(RecentDeadFriend), Slots({-3}));
}

TEST_F(TargetRules, HiddenUnitsAreNotPicked) {
  // This flag hides a unit from rules that pick a single target but leaves it in those for a whole
  // camp. The one on the next line hides it from both.
  Impact(Right(0)).m_forbid_single_attack = true;
  Impact(Right(1)).m_forbid_selected = true;
  Impact(hero).m_forbid_selected = true;
  EXPECT_EQ(Pick(EnemyCamp), Slots({1, 3, 4, 5}));
  EXPECT_EQ(Pick(ClosestEnemy), Slots({3}));
  // The hero is hidden as well, but can still pick himself.
  EXPECT_EQ(Pick(Oneself), Slots({-1}));
}

TEST_F(TargetRules, NoEnemyLeftIsReported) {
  for (int i = 0; i < 5; ++i) Right(i)->m_card->is_dead = true;
  for (const auto& [rule, name] : {std::pair(ClosestEnemy, "ClosestEnemy"),
                                   {FarestAndClosetEnemy, "FarestAndClosetEnemy"},
                                   {SecondCloseEnemy, "SecondCloseEnemy"},
                                   {ClosestEnemyWithPriority, "ClosestEnemy"}}) {
    // A new capture for each rule makes sure that the one expected message comes from this
    // question.
    LogCapture log;
    EXPECT_EQ(Pick(rule), Slots());
    EXPECT_EQ(log.Texts(),
              std::vector<std::string>({"GetTargetCardList!!! " + std::string(name) + "!!! 没有一个存活的敌人!!!"}));
  }
}

TEST_F(TargetRules, ACharmedUnitTakesItsOwnSideForTheEnemy) {
  Impact(hero).is_charmed_mute = 1;
  // To a charmed unit its own side is the enemy, and the nearest of them is the unit itself.
  EXPECT_EQ(Pick(ClosestEnemy), Slots({-1}));
  EXPECT_EQ(Pick(OneselfCamp), Slots({1, 2, 3, 4, 5}));
  // The sides are exchanged for the question only; the card must not keep the change.
  EXPECT_TRUE(hero->m_card->is_player);
}

TEST_F(TargetRules, ABlowTakesInThoseAroundItsTarget) {
  const fp range = fp::_1 + fp::half;
  // The neighbours stand within 1.5 of the second enemy. The unit aimed at comes first, then those
  // around it.
  EXPECT_EQ(Pick(SecondCloseEnemy, range, 0, true, true), Slots({2, 1, 3}));
  EXPECT_EQ(Pick(SecondCloseEnemy, range), Slots({2}));
  EXPECT_EQ(Pick(OneselfCampInRangeWithoutMe, range), Slots({-2}));
  // The friend is found by the rule and once more by the spread around it. The list keeps both, so
  // whoever uses it must expect repeated units.
  EXPECT_EQ(Pick(OneselfCampInRangeWithoutMe, range, 0, true, true), Slots({-2, -2}));
}

TEST_F(TargetRules, AreaRulesMeasureFromTheirPoints) {
  const struct {
    EnumBSMTargetType rule;
    int range;  // tenths
    // The unit in the centre is named first and its neighbours after it, so sorting the result
    // would lose something.
    Slots picked;
  } cases[] = {{EnemyInCenterRange, 15, {3, 2, 4}},       {RangeEnemy, 35, {1, 2, 3}}, {EnemyFarestInRange, 35, {3}},
               {Nearest3rdAndBehindRange, 15, {4, 5, 3}},  // around a point one range behind the third
               {EnemiesInFrontRange, 13, {1, 2}},          // around a point one range ahead
               {FarestEnemyAndNear, 15, {5, 4}}};
  for (const auto& [rule, range, picked] : cases) {
    EXPECT_EQ(Pick(rule, fp(range) / fp::_10), picked) << static_cast<int>(rule);
  }
  // An enemy that an earlier segment reached drops out, even though it is still within the range.
  reached[0] = {Right(1)};
  EXPECT_EQ(Pick(EnemiesInFrontRangeExcludeLastSegmentTarget, fp(13) / fp::_10), Slots({1}));
}

// -- Earlier segments

TEST_F(TargetRules, LaterSegmentsLookForOthers) {
  reached[0] = {Right(0)};
  reached[1] = {Right(1)};
  // Both entries count for this rule, that of the asking segment included, so the third enemy is
  // next.
  EXPECT_EQ(Pick(EveryEnemy, fp::_0, 1), Slots({3}));
  EXPECT_EQ(Pick(NearestExcludeAllFrontSkillSegmentTargets, fp::_0, 0), Slots({2}));
  // NearestCycle looks only at the segments before its own: at index 1 the second enemy is free,
  // although entry 1 names it.
  EXPECT_EQ(Pick(NearestCycle, fp::_0, 1), Slots({2}));
  EXPECT_EQ(Pick(NearestCycle, fp::_0, 2), Slots({3}));
  reached[0] = reached[1] = {Right(0), Right(1), Right(2), Right(3), Right(4)};
  // When everyone has been reached, the cycle starts again with the nearest, while EveryEnemy
  // gives nobody.
  EXPECT_EQ(Pick(NearestCycle, fp::_0, 2), Slots({1}));
  EXPECT_EQ(Pick(EveryEnemy, fp::_0, 1), Slots());
}

TEST_F(TargetRules, ASegmentCanFollowTheOneBeforeIt) {
  auto* next = battle->m_arena.New<BSMSkillSegment>();
  next->index = 1;
  next->source_skill = skill;
  skill->normal_skill.push_back(next);
  // The first segment has none before it. The rule for the bump target then falls back on the
  // nearest enemy, the one for the list gives nothing.
  EXPECT_EQ(Pick(LastSkillSegmentBumpTarget, fp::_0, 0), Slots({1}));
  EXPECT_EQ(Pick(LastSkillSegmentTargetList, fp::_0, 0), Slots());
  segment->bump_target = Right(2);
  segment->random_target = Right(3);
  reached[0] = {Right(4), Right(1)};
  // Pick asks with the member segment, so after the exchange the later segment asks and the
  // prepared one lies before it.
  std::swap(segment, next);
  EXPECT_EQ(Pick(LastSkillSegmentBumpTarget, fp::_0, 1), Slots({3}));
  // The units come back in the order of their slots, not in the order in which they were reached.
  EXPECT_EQ(Pick(LastSkillSegmentTargetList, fp::_0, 1), Slots({2, 5}));
  // The order of these three questions matters. The later segment has no pick of its own at first;
  // the second question takes over that of the segment before it and keeps it, so the third finds
  // it.
  EXPECT_EQ(Pick(SkillSegmentDamageRandom), Slots());
  EXPECT_EQ(Pick(LastSkillSegmentDamageRandom), Slots({4}));
  EXPECT_EQ(Pick(SkillSegmentDamageRandom), Slots({4}));
}

// -- Normal attacks

TEST_F(TargetRules, ANormalAttackStrikesTheNearestAndThoseCloseBy) {
  RPGBattleCard& card = *hero->m_card;
  card.m_attack_range_x = card.m_attack_range_y = fp(4);
  card.m_sputtering_range_x = card.m_sputtering_range_z = fp::_2 + fp::half;
  card.m_normal_attack_max_target_num = 3;
  // Three targets are allowed, but only two enemies are close enough.
  EXPECT_EQ(Pick(NormalAttackEnemy), Slots({1, 2}));
  EXPECT_EQ(Pick(NormalAttackSelf), Slots({-2, -3}));
  // Whether the attack is single follows from the number of targets allowed, not from how many
  // were found.
  EXPECT_FALSE(IsSingleAttack(NormalAttackEnemy, hero));

  card.m_normal_attack_max_target_num = 1;
  Impact(hero).m_taunt_id = Enemy(5).id;
  // A taunt goes before distance: the farthest enemy is struck instead of the nearest.
  EXPECT_EQ(Pick(NormalAttackEnemy), Slots({5}));
  EXPECT_TRUE(IsSingleAttack(NormalAttackEnemy, hero));

  // A buff may have put another rule in its place; a taunt still counts more.
  Impact(hero).m_normal_attack_target = RandomEnemy;
  // No draw may happen here, which shows that the taunt is looked at before the random rule is
  // asked.
  EXPECT_EQ(Draws([&] { EXPECT_EQ(Pick(NormalAttackEnemy), Slots({5})); }), 0);
  Impact(hero).m_taunt_id = -1;
  EXPECT_EQ(Draws([&] { EXPECT_EQ(Pick(NormalAttackEnemy).size(), 1u); }), 1);
}

TEST_F(TargetRules, TheFirstCardOfABattleCanTaunt) {
  // Now a unit of the other side asks, so the player's first card is among its enemies.
  hero = Right();
  hero->m_card->m_normal_attack_max_target_num = 1;
  ASSERT_EQ(Friend(1).id, 0);
  // An id of 0 is a real card; -1 stands for no taunt. A test for ids above 0 would miss this one.
  Impact(hero).m_taunt_id = 0;
  EXPECT_EQ(Pick(NormalAttackEnemy), Slots({-1}));
}
