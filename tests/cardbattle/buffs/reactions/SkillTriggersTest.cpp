/*
 * Checks buffs that fire the passive effects of a skill, or change an attack, when something
 * happens: a cast, a used segment, the end of a skill or buff, a kill, or a friend's ultimate.
 * Passive effects are hung on skills first, then the buff is given, then the event is sent. A mark
 * that appears on the holder proves that the effects fired, and the skill it hung on tells which
 * were chosen. Some tests send the events by hand, others play the skill through the battle's
 * player.
 */
#include "cardbattle/buffs/reactions/ReactionBattle.h"

using enum EnumBSMBuffType::Id;
using Condition = BSMEffectTriggerCondition;

namespace {

// A mark on the holder tells that the effects of a skill have fired.
struct SkillTriggers : ReactionBattle {
  // Sends the events of one cast in their order, with two used segments, so that a buff counting
  // segments differs from one counting casts.
  void Cast(RPGBattleSkill* cast) {
    BSMBuffUtil::HandleBuffOnCastSkill(holder, cast);
    BSMBuffUtil::HandleBuffOnSkillSegmentUsed(holder, cast, cast->normal_skill.front());
    BSMBuffUtil::HandleBuffOnSkillSegmentUsed(holder, cast, cast->normal_skill.front());
    // Goes over a copy, because a buff that fires at the end of a skill may change the list.
    for (BSMBuffBase* buff : std::vector(holder->m_card->buff_list)) buff->OnSkillEnd(cast);
  }
  // How many marks each of some casts leaves.
  std::vector<int> Fired(std::initializer_list<RPGBattleSkill*> casts) {
    std::vector<int> fired;
    for (RPGBattleSkill* cast : casts) {
      Cast(cast);
      // Counted and then cleared, so each number belongs to one cast.
      fired.push_back(Count(holder, Foxfire));
      while (holder->HasBuff(Foxfire)) Remove(holder->GetBuff(Foxfire));
    }
    return fired;
  }
};

}  // namespace

TEST_F(SkillTriggers, ACastFiresTheEffectsOfASkill) {
  RPGBattleSkill* third = holder->m_card->m_skill_list[2];
  RPGBattleSkill* equip = holder->m_card->mEquipSkill = MakeSkill(5);
  for (RPGBattleSkill* fired : {skill, third, equip}) {
    // Marks have to stand side by side, or the two of a cast with two segments would count as one.
    AddPassiveEffect(fired, Condition::BuffTigger, Foxfire)->is_accumulation_with_same_skill = true;
  }
  // A mark under another condition. A case that fired both conditions at once would count 2 where
  // 1 is expected.
  AddPassiveEffect(skill, Condition::AppointAttackTrigger, Foxfire)->is_accumulation_with_same_skill = true;
  struct Case {
    int32_t effect_id;
    std::vector<int32_t> rows;
    std::vector<int> fired;
  };
  // The normal attack fires nothing in any case. In the rows of SkillBuffTriggerBuff the skill
  // comes first and the limit second, so {0, 3, 2} fires skill 3 for two casts and then stops. -1
  // stands for the buff's own skill or for no limit. There is no skill 4 or 7, so those cases stay
  // at 0. SkillEndTriggerBuff reads the two the other way round.
  for (const Case& test :
       {Case{SkillTriggerBuff, {0}, {0, 1, 1, 1}}, Case{SkillSegUsedTriggerOtherBuff, {0}, {0, 2, 2, 2}},
        Case{AppointSegmentTrigger, {0}, {0, 1, 1, 1}},
        // The skill that fires, and how often at most
        Case{SkillBuffTriggerBuff, {0, -1, -1}, {0, 1, 1, 1}}, Case{SkillBuffTriggerBuff, {0, 3, 2}, {0, 1, 1, 0}},
        Case{SkillBuffTriggerBuff, {0, 5, 1}, {0, 1, 0, 0}}, Case{SkillBuffTriggerBuff, {0, 4, 1}, {0, 0, 0, 0}},
        // The other way round
        Case{SkillEndTriggerBuff, {0, -1, 5}, {0, 1, 1, 1}}, Case{SkillEndTriggerBuff, {0, 2, 3}, {0, 1, 1, 0}},
        Case{SkillEndTriggerBuff, {0, 1, 7}, {0, 0, 0, 0}}}) {
    SetFactors(test.rows);
    BSMBuffBase* buff = Give(test.effect_id, 1);
    EXPECT_EQ(Fired({attack, ultimate, ultimate, ultimate}), test.fired) << test.effect_id << " " << test.rows.size();
    // The next case needs a new buff whose count of firings starts at none.
    Remove(buff);
  }
}

TEST_F(SkillTriggers, WhatFiresMayLastAsLongAsAnotherEffect) {
  BSMEffect* mark = AddPassiveEffect(holder->m_card->m_skill_list[2], Condition::BuffTigger, Foxfire, 10);
  // Two Blind effects, and the mark takes over the 200 of the second, which is also the longer.
  // The 300 of Frozen must not be taken.
  ultimate->normal_skill.front()->effect_list = {Effect(Blind, 100), Effect(Frozen, 300), Effect(Blind, 200)};
  SetFactors({0, 3, Blind});
  Give(TriggerSkillBuffSameTimeBuff, 1);
  // The duration is written into the effect itself when the buff is given, before any cast.
  EXPECT_EQ(mark->duration, 200);
  BSMBuffUtil::HandleBuffOnCastSkill(holder, ultimate);
  ASSERT_TRUE(holder->HasBuff(Foxfire));
  EXPECT_EQ(holder->GetBuff(Foxfire)->duration, 200);
  SetFactors({0, 3, Mute});
  Give(TriggerSkillBuffSameTimeBuff, 1);
  // The ultimate has no Mute effect, so nothing is found and the duration becomes 0; the earlier
  // 200 does not stay.
  EXPECT_EQ(mark->duration, 0);
}

TEST_F(SkillTriggers, WhatFiresMayEndWithTheCast) {
  AddPassiveEffect(holder->m_card->m_skill_list[2], Condition::BuffTigger, Foxfire)->is_accumulation_with_same_skill =
      true;
  SetFactors({0, 3});
  Give(TriggerSkillSameTimeBuff, 1);
  // This mark does not come from the trigger, but it is of the type that the trigger fires and so
  // ends with the cast too. Blind is of another type and stays.
  const BSMBuffBase* foreign = Give(Foxfire, 0);
  const BSMBuffBase* other = Give(Blind, 0);
  const auto player = battle->mSkillPlayerMgr->DisplaySkill(holder, ultimate, nullptr, nullptr, nullptr);
  EXPECT_FALSE(foreign->to_be_deleted);
  // Breaking the player off ends the cast early, and the marks have to go then as well.
  player->Break();
  EXPECT_TRUE(foreign->to_be_deleted);
  EXPECT_FALSE(other->to_be_deleted);
}

TEST_F(SkillTriggers, TheEndOfABuffFires) {
  AddPassiveEffect(skill, Condition::BuffTigger, Foxfire);
  SetFactors({0, Blind});
  Give(SpecifySkillSpecifyBuffRemovedTriggerOtherBuff, 2);
  // The end of another type of buff does not count, only that of the Blind named in the rows.
  Remove(Give(Frozen, 0));
  EXPECT_FALSE(holder->HasBuff(Foxfire));
  Remove(Give(Blind, 0));
  EXPECT_TRUE(holder->HasBuff(Foxfire));
}

TEST_F(SkillTriggers, AKillFiresEffectsThatWaitForKills) {
  AddPassiveEffect(ultimate, Condition::KillEnemy, Foxfire);
  AddPassiveEffect(holder->m_card->m_skill_list[1], Condition::KillEnemy, Watermark);
  // A kill with skill 3 fires the kill effects of skill 2, which carries the Watermark.
  SetFactors({0, 3, 2});
  BSMBuffBase* one = Give(SkillKillEnemyTriggerBuff, 0);
  BSMBuffUtil::HandleAttackerBuffOnKillEnemy(holder, ultimate);
  // A kill may come without a skill; it fires nothing here.
  BSMBuffUtil::HandleAttackerBuffOnKillEnemy(holder, nullptr);
  EXPECT_FALSE(holder->HasBuff(Watermark));
  BSMBuffUtil::HandleAttackerBuffOnKillEnemy(holder, holder->m_card->m_skill_list[2]);
  EXPECT_TRUE(holder->HasBuff(Watermark));
  EXPECT_FALSE(holder->HasBuff(Foxfire));
  Remove(one);
  // With 1 in place of 0 the same kill also reaches the effect that hangs on the ultimate.
  Give(SkillKillEnemyTriggerBuff, 1);
  BSMBuffUtil::HandleAttackerBuffOnKillEnemy(holder, holder->m_card->m_skill_list[2]);
  EXPECT_TRUE(holder->HasBuff(Foxfire));
}

TEST_F(SkillTriggers, TheNextNormalAttackStrikesTwiceAfterAFriendsUltimate) {
  SetFactors({0, 100000, 100000});
  Give(CastUltimateSkillDoubleNormalAttack, 1);
  MoveTo(holder, 0);
  MoveTo(Left(1), 1);
  MoveTo(Left(2), 1000);
  const auto strike = [this] {
    const auto player = battle->mSkillPlayerMgr->DisplaySkill(holder, attack, nullptr, nullptr, nullptr);
    return player->skill_show_id_suffix;
  };
  // An ultimate from too far away, then a normal attack from nearby: neither prepares the double
  // strike.
  BSMBuffUtil::HandleBuffOnTeammateCastSkill(Left(2), ultimate);
  BSMBuffUtil::HandleBuffOnTeammateCastSkill(Left(1), attack);
  EXPECT_EQ(strike(), "");
  BSMBuffUtil::HandleBuffOnTeammateCastSkill(Left(1), ultimate);
  EXPECT_EQ(strike(), "two");
  // The double strike is used up by the one attack before.
  EXPECT_EQ(strike(), "");
}

TEST_F(SkillTriggers, TheLongerReachEndsAfterSomeNormalAttacks) {
  SetFactors({0, 20000, 10000});
  BSMBuffBase* reach = Give(NormalAttackRangeExpand, 3);
  // 20000 and 10000 in the rows are lengths of 2 and 1.
  EXPECT_EQ(Impact().normal_extra_attack_range_x, fp(2));
  EXPECT_EQ(Impact().normal_extra_attack_range_z, fp(1));
  // The end of an ultimate does not count towards the three normal attacks.
  reach->OnSkillEnd(ultimate);
  for (int i = 0; i < 2; ++i) reach->OnSkillEnd(attack);
  EXPECT_FALSE(reach->to_be_deleted);
  reach->OnSkillEnd(attack);
  EXPECT_TRUE(reach->to_be_deleted);
  // The end was only marked so far; removal gives back the added reach.
  Remove(reach);
  EXPECT_EQ(Impact().normal_extra_attack_range_x, fp::_0);
}
