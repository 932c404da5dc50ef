/*
 * Ends buffs in the ways a battle can end them, such as a direct removal, time, a death, a dispel
 * or a stopped skill, and checks which go, in what order and how often. MortalBuff records its own
 * end and the ends of others in static lists, which the fixture clears before each test. Several
 * tests let one removal cause another, since a buff must not be taken out twice and a walk has to
 * cope with a list that shrinks under it.
 */
#include "cardbattle/buffs/BuffBattle.h"

namespace {

constexpr int32_t kFirst = EnumBSMBuffType::SpeedUpSkill, kSecond = EnumBSMBuffType::SlowDownSkill,
                  kThird = EnumBSMBuffType::Blind;

// Writes down its end, and what else of its unit it takes along.
struct MortalBuff : Buff {
  static inline std::vector<int32_t> removed, heard;
  void OnRemoved(const BuffEvent&) override {
    removed.push_back(buff_id);
    // Here effect_value is the type of the buffs to take along, and 0 means none.
    if (effect_value > 0) BSMBuffUtil::RemoveBuffByType(target_card, effect_value);
  }
  // Two digits, the listener first: 21 says that buff 2 heard of the end of buff 1.
  void OnOtherBuffRemoved(BSMBuffBase* other) override { heard.push_back(buff_id * 10 + other->buff_id); }
};

// Kills its holder in its own step.
struct DeadlyBuff : MortalBuff {
  void OnFrameUpdate() override {
    // Gives the buff two reasons to go in one step, its time and the death of its holder.
    duration = 0;
    target_card->DecreaseHP(1000000, giver_card, EnumRPGBattleHudType::PhysicalDamage);
  }
};

// Removes itself while it is being added.
struct HastyBuff : MortalBuff {
  void OnAdded(const BuffEvent&) override { BSMBuffUtil::RemoveBuff(this, target_card); }
};

struct Removing : BuffBattle {
  Removing() { MortalBuff::removed.clear(), MortalBuff::heard.clear(); }
  TestKind<MortalBuff> kinds{{kFirst, kSecond, kThird}};
  const std::vector<int32_t>& removed = MortalBuff::removed;
};

}  // namespace

TEST_F(Removing, ABuffLeavesAfterItsLastHookAndTheOthersHearOfIt) {
  BSMBuffBase* first = Give(kFirst, 0);
  Give(kSecond, 0);
  Give(kThird, 0);
  BSMBuffUtil::RemoveBuff(first, holder);
  EXPECT_EQ(BuffIds(holder), (std::vector<int32_t>{2, 3}));
  EXPECT_EQ(MortalBuff::heard, (std::vector<int32_t>{21, 31}));
  // The buff is no longer listed, so a second removal does nothing and the hook does not run
  // again.
  BSMBuffUtil::RemoveBuff(first, holder);
  EXPECT_EQ(removed, std::vector<int32_t>{1});
}

TEST_F(Removing, ABuffThatKillsItsHolderGoesOnce) {
  const TestKind<DeadlyBuff> deadly{{kSecond}};
  Give(kFirst, 0);
  Give(kSecond, 0);
  Step();
  EXPECT_TRUE(holder->m_card->is_dead);
  // The death clears the list, the later buff first. The expired time must not remove buff 2 once
  // more when its step goes on.
  EXPECT_EQ(removed, (std::vector<int32_t>{2, 1}));
}

TEST_F(Removing, TwoBuffsThatRemoveEachOtherEnd) {
  Give(kFirst, kSecond);
  Give(kSecond, kFirst);
  BSMBuffUtil::RemoveBuffByType(holder, kFirst);
  // Buff 1 starts to go and removes buff 2, which in turn asks for buff 1. As that one is already
  // on its way out, the chain stops there.
  EXPECT_EQ(removed, (std::vector<int32_t>{1, 2}));
  EXPECT_TRUE(BuffIds(holder).empty());
}

TEST_F(Removing, ABuffThatRemovesItselfTooEarlyIsListedAndGoesLater) {
  const TestKind<HastyBuff> hasty{{kFirst}};
  BSMBuffBase* buff = Give(kFirst, 0);
  ASSERT_NE(buff, nullptr);
  // The buff is not in the list yet while it is being added. Its last hook runs, but the add goes
  // on and lists it, so the later removal runs the hook a second time.
  EXPECT_EQ(removed, std::vector<int32_t>{1});
  BSMBuffUtil::RemoveBuff(buff, holder);
  EXPECT_EQ(removed, (std::vector<int32_t>{1, 1}));
  EXPECT_TRUE(BuffIds(holder).empty());
}

// The fourth buff takes the first three along, so the walk's next places lie behind the end of the list.
TEST_F(Removing, SomeWalksEndWhereTheListHasShrunkAndOthersGoOn) {
  const auto fill = [this] {
    BSMEffect* effect = Effect(kFirst);
    effect->is_accumulation_with_same_skill = true;
    BSMBuffUtil::ClearAllBuff(holder, true, true, false);
    Give(Effect(kThird));
    for (int i = 0; i < 3; ++i) Give(effect);
    // The list is now one kThird, three kFirst and this buff at the end, whose value makes it take
    // the three along.
    Give(Effect(kSecond), kFirst);
    for (BSMBuffBase* buff : holder->m_card->buff_list) buff->is_enbuff = false, buff->can_be_dispel = true;
  };
  fill();
  BSMBuffUtil::ClearAllBuff(holder, true, true, false);
  // The walk starts at the last place. When that buff and the three are gone, the next place is
  // beyond the list and the walk ends, with the kThird still there.
  EXPECT_EQ(BSMBuffUtil::GetBuffCount(holder, kThird), 1);
  fill();
  // This walk passes over the missing places down to the first one and takes the kThird too.
  BSMBuffUtil::ClearAllDeBuff(holder);
  EXPECT_TRUE(BuffIds(holder).empty());
}

TEST_F(Removing, TimeEndsTimedBuffsAndMarksEndAny) {
  Give(kFirst, 0, 1);
  BSMBuffBase* endless = Give(kSecond, 0, -1);
  Give(kThird, 0, 2);
  Step();
  EXPECT_EQ(BuffIds(holder), (std::vector<int32_t>{2, 3}));
  endless->to_be_deleted = true;
  Step();
  // In the second step buff 3 runs out and buff 2 goes by its mark, again from the back of the
  // list.
  EXPECT_EQ(removed, (std::vector<int32_t>{1, 3, 2}));
}

TEST_F(Removing, AClearingSparesWhatOutlivesADeathUnlessItIsAskedFor) {
  using enum EnumBSMEffectFrom;
  struct Case {
    bool with_passive, with_artifact;
    std::vector<int32_t> left;
  };
  // Buff 1 comes from a normal skill, 2 from a passive one, 3 from an artifact, and 4 is marked to
  // outlive its holder. Buff 1 goes in each case, 2 and 3 if their flag is set, and 4 stays
  // throughout.
  for (const Case& test :
       {Case{false, false, {2, 3, 4}}, Case{true, false, {3, 4}}, Case{false, true, {2, 4}}, Case{true, true, {4}}}) {
    // Starts the ids at 1 again for each case.
    Prepare();
    const int32_t ids[] = {kFirst, kSecond, kThird, EnumBSMBuffType::Mute};
    const TestKind<MortalBuff> mute{{ids[3]}};
    for (int i = 0; const EnumBSMEffectFrom from : {NormalSkill, PurePassiveSkill, MainArtifact, NormalSkill}) {
      BSMEffect* effect = Effect(ids[i++]);
      effect->effect_from = from;
      Give(effect);
    }
    holder->m_card->buff_list.back()->removed_when_target_died = false;
    BSMBuffUtil::ClearAllBuff(holder, test.with_passive, test.with_artifact, false);
    EXPECT_EQ(BuffIds(holder), test.left);
  }
}

TEST_F(Removing, DispellersTakeOnlyTheirKind) {
  struct Case {
    const char* what;
    std::function<void(BSMBuffBase&)> change;
    bool is_debuff, is_enbuff;  // that goes
  };
  const Case cases[] = {
      {"a debuff", [](BSMBuffBase& buff) { buff.is_enbuff = false, buff.can_be_dispel = true; }, true, false},
      {"a firm debuff", [](BSMBuffBase& buff) { buff.is_enbuff = false; }, false, false},
      {"a good buff", [](BSMBuffBase&) {}, false, true},
      {"one without end", [](BSMBuffBase& buff) { buff.duration_type = BSMEffectDurationType::Persistent; }, false,
       false},
      {"one of a passive segment", [](BSMBuffBase& buff) { buff.is_passive_segment = true; }, false, false},
      {"one of an artifact", [](BSMBuffBase& buff) { buff.effect_from = EnumBSMEffectFrom::MainArtifact; }, false,
       false}};
  for (const Case& test : cases) {
    for (const bool debuffs : {true, false}) {
      BSMBuffBase* buff = Give(kFirst, 0);
      // Off by default here, yet the good buff still goes: being dispellable matters for debuffs
      // only.
      buff->can_be_dispel = false;
      test.change(*buff);
      // Firm debuffs count as well, so this can be true when a dispel would take nothing.
      EXPECT_EQ(BSMBuffUtil::HasDeBuff(holder), !buff->is_enbuff);
      debuffs ? BSMBuffUtil::ClearAllDeBuff(holder) : BSMBuffUtil::ClearAllEnBuff(holder);
      EXPECT_EQ(BuffIds(holder).empty(), debuffs ? test.is_debuff : test.is_enbuff) << test.what << debuffs;
      // Clears what the dispeller spared; if the buff has already gone, this does nothing.
      BSMBuffUtil::RemoveBuff(buff, holder);
    }
  }
}

TEST_F(Removing, ADeathEndsWhatLivesByItsGiver) {
  // Buffs 1 and 2 sit on both sides, as the giver's death has to reach its own team and the enemy.
  // Buff 3 has the same giver but not the mark, and stays.
  for (LogicCharacter* unit : {Left(1), Right(2)}) Give(Effect(kFirst), 0, unit)->removed_when_giver_died = true;
  Give(Effect(kSecond), 0, Left(1));
  Kill(giver);
  EXPECT_EQ(BuffIds(Left(1)), std::vector<int32_t>{3});
  EXPECT_TRUE(BuffIds(Right(2)).empty());
}

TEST_F(Removing, AStoppedSkillTakesItsBuffsAlong) {
  Give(kFirst, 0);
  BSMEffect* other = Effect(kSecond);
  other->source_skill = MakeSkill(3);
  Give(other);
  BSMBuffUtil::ClearBuffWhenSkillStop(holder, skill);
  BSMBuffUtil::ClearBuffWhenSkillStop(giver, skill);
  // After the calls for both units the buff of the other skill is still there, so the skill
  // decides and not the unit alone.
  EXPECT_EQ(BuffIds(holder), std::vector<int32_t>{2});
}
