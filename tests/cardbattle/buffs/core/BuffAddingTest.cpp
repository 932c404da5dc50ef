/*
 * Puts buffs on a unit and checks what the attempt leaves behind: the unit's list, the battle's
 * buff id counter, the random seed and the effect's trigger count. The small Buff classes take the
 * place of real kinds, so that a test can count ticks or let one add set off further adds. The
 * fixture binds four types to the plain class, and the tests of endless adds bind one of them
 * again to their own class. Ids and seed belong to the battle, so the order of the gives decides
 * the expected numbers.
 */
#include "cardbattle/buffs/BuffBattle.h"
#include "support/LogCapture.h"

namespace {

struct PlainBuff : Buff {
  void OnTakeEffectInterval() override { ++ticks; }
  int ticks = 0;
};

// A buff whose add gives the next one.
struct ChainBuff : Buff {
  // The nested add finishes before this buff enters the list, so the deepest buff is listed first.
  // The value grows by one per level and so tells the depth.
  void OnAdded(const BuffEvent&) override {
    BSMBuffUtil::AddBuffToTarget(giver_card, target_card, source_effect, effect_value + 1);
  }
};

// And one that gives two.
struct ForkingBuff : Buff {
  // Two adds from each add double the number at every level. A limit on depth alone would not
  // help: 99 levels would still allow about 2^99 adds.
  void OnAdded(const BuffEvent&) override {
    for (int i = 0; i < 2; ++i) BSMBuffUtil::AddBuffToTarget(giver_card, target_card, source_effect, effect_value);
  }
};

struct Adding : BuffBattle {
  static constexpr int32_t kPlain = EnumBSMBuffType::SpeedUpSkill, kControl = EnumBSMBuffType::BSMBuffTypeDizzy,
                           kWeakness = EnumBSMBuffType::Weakness, kRevive = EnumBSMBuffType::Revive;
  TestKind<PlainBuff> kinds{{kPlain, kControl, kWeakness, kRevive}};
};

}  // namespace

TEST_F(Adding, ALongerBuffReplacesTheShorterOneAndAShorterOneIsDropped) {
  BSMEffect* effect = Effect(kPlain);
  effect->trigger_count = 5;
  effect->take_effect_interval = 30;
  // The first 600 gets id 1. The 300 uses up id 2 but is dropped. The second 600 gets id 3 and
  // replaces id 1, so an equal duration is enough to replace. A dropped buff does not count as a
  // trigger, hence 2 of the 5.
  for (const int32_t duration : {600, 300, 600}) {
    effect->duration = duration;
    Give(effect);
  }
  EXPECT_EQ(BuffIds(holder), std::vector<int32_t>{3});
  EXPECT_EQ(battle->m_battle_data.cur_buff_id, 3);
  EXPECT_EQ(effect->has_trigger_count, 2);

  const auto& buff = static_cast<const PlainBuff&>(*holder->m_card->buff_list.front());
  // With an interval of 30 nothing happens at the add or in the first 29 steps; the 30th brings
  // the first tick.
  Step(29);
  EXPECT_EQ(buff.ticks, 0);
  Step();
  EXPECT_EQ(buff.ticks, 1);
}

TEST_F(Adding, ADebuffDoesNotFollowABlowThatMissed) {
  BSMEffect* effect = Effect(kPlain);
  const int64_t before = Seed();
  effect->is_buff = false;
  BSMBuffUtil::AddEffectToTarget(giver, holder, effect, true);
  // The miss is noticed before a random number is drawn. The good buff below passes the same call
  // and does move the seed.
  EXPECT_EQ(Seed(), before);
  EXPECT_TRUE(BuffIds(holder).empty());

  effect->is_buff = true;
  BSMBuffUtil::AddEffectToTarget(giver, holder, effect, true);
  EXPECT_NE(Seed(), before);
  EXPECT_EQ(BuffIds(holder).size(), 1u);
}

TEST_F(Adding, TheValueComesFromTheAttributeOfTheGiversStrongerAttack) {
  // Factors count in ten-thousandths: the stronger attack of 200 gives 200 * 5000 / 10000 = 100,
  // plus the flat 7 makes 107. The weaker attack would have given 57.
  skill->skill_factor_list = {{5000, 0, 7}};
  giver->m_card->m_real_physical_attack = 100;
  giver->m_card->m_real_magic_attack = 200;
  BSMBuffUtil::AddEffectToTarget(giver, holder, Effect(kPlain), false);
  EXPECT_EQ(holder->m_card->buff_list.at(0)->effect_value, 107);
}

// Each refusal names what it has used up: random numbers, buff ids, the effect's count.
TEST_F(Adding, GatesRefuseInOrder) {
  // A reference, since the cases below change this unit's state one after another and later cases
  // rely on what earlier ones left. Moving a case changes what it tests: the unit stays dead from
  // the first case until the fifth revives it, and the debuff chance of 10000 stays set to the
  // end.
  BSMBuffImpact& impact = holder->m_card->round_buff_impact;
  struct Case {
    const char* what;
    int32_t effect_id;
    std::function<void(BSMEffect&)> change;
    bool is_taken;
    int draws;
  };
  const auto debuff = [](BSMEffect& effect) { effect.is_buff = false, effect.can_be_dispel = true; };
  const Case cases[] = {
      {"a dead unit", kPlain, [&](BSMEffect&) { holder->m_card->is_dead = true; }, false, 0},
      {"a dead unit that is coming back", kPlain, [&](BSMEffect&) { holder->m_card->m_reviving = true; }, true, 0},
      {"a revival", kRevive, [&](BSMEffect&) { holder->m_card->m_reviving = false; }, true, 0},
      {"an effect that reaches the dead", kPlain, [](BSMEffect& effect) { effect.can_add_to_dead = true; }, true, 0},
      {"a unit that nobody may select", kPlain,
       [&](BSMEffect&) { holder->m_card->is_dead = false, impact.m_forbid_selected = true; }, false, 0},
      {"an effect that is used up", kPlain,
       [&](BSMEffect& effect) {
         // Undoes the case before, which would otherwise refuse first and hide the used up count.
         impact.m_forbid_selected = false;
         effect.trigger_count = effect.has_trigger_count = 1;
       },
       false, 0},
      {"a chance against debuffs", kPlain,
       [&](BSMEffect& effect) { debuff(effect), impact.immune_debuff_rate = 10000; }, false, 1},
      {"the same for a good buff", kPlain, [](BSMEffect&) {}, true, 0},
      {"the same for what cannot be dispelled", kPlain,
       [&](BSMEffect& effect) { debuff(effect), effect.can_be_dispel = false; }, true, 0},
      {"immunity to debuffs", kPlain, [&](BSMEffect& effect) { debuff(effect), impact.is_immune_debuff = true; }, false,
       0},
      {"a chance against control", kControl,
       [&](BSMEffect& effect) { effect.is_controll_buff = true, impact.immune_controll_debuff_rate = 10000; }, false,
       1},
      {"immunity to control", kControl,
       [&](BSMEffect& effect) { effect.is_controll_buff = true, impact.is_immune_controll_debuff = true; }, false, 0},
      {"weakness from somebody without an entry for it", kWeakness, [](BSMEffect&) {}, false, 0},
      {"a type that gives no buff", EnumBSMBuffType::LinkFriend, [](BSMEffect&) {}, false, 0},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.what);
    // A copy of the generator is moved on by the expected number of draws, and its seed must then
    // equal the battle's. Immunity to debuffs expects 0 draws although the chance is still set,
    // which shows that immunity is asked first.
    RandomGeneraotr generator = battle->m_random_generator;
    for (int draw = 0; draw < test.draws; ++draw) generator.RandRangeInt(0, 10000);
    const int32_t last_id = battle->m_battle_data.cur_buff_id;
    BSMEffect* effect = Effect(test.effect_id);
    // Buffs taken in earlier cases are still on the unit. With both flags set they stack, so that
    // none of them can turn a new one away.
    effect->is_accumulation = effect->is_accumulation_with_same_skill = true;
    test.change(*effect);
    EXPECT_EQ(Give(effect) != nullptr, test.is_taken);
    EXPECT_EQ(Seed(), generator.m_seed);
    // These gates come before the id is handed out, unlike the drop of a shorter buff, which uses
    // one up. The bool adds 0 or 1.
    EXPECT_EQ(battle->m_battle_data.cur_buff_id, last_id + test.is_taken);
  }
}

TEST_F(Adding, AUnitThatNobodyMaySelectStillHelpsItself) {
  // The same flag on another unit makes the add fail in the cases above; here giver and target are
  // one.
  giver->m_card->round_buff_impact.m_forbid_selected = true;
  EXPECT_NE(Give(Effect(kPlain), 0, giver), nullptr);
}

TEST_F(Adding, TheGiverSaysHowManyOfAKindATargetMayHave) {
  // The limit is read from the giver, not from the holder. For this type an entry is needed at
  // all: without one even the first buff is refused. Three gives against a limit of 2 leave two
  // buffs.
  giver->m_card->round_buff_impact.buff_max_count_dict[kWeakness] = 2;
  BSMEffect* effect = Effect(kWeakness);
  effect->is_accumulation_with_same_skill = true;
  for (int i = 0; i < 3; ++i) Give(effect);
  EXPECT_EQ(BSMBuffUtil::GetBuffCount(holder, kWeakness), 2);
}

TEST_F(Adding, BuffsOfOneSkillPlaceAndOfDifferentOnesStackByTheirOwnFlags) {
  struct Case {
    int32_t skill_index;
    bool accumulates, accumulates_with_same_skill;
    size_t count;
  };
  // The first buff comes from the fixture's skill. Index 2 counts as that same skill, so only the
  // second flag lets the two stack. Index 3 and a buff without any skill count as different, so
  // only the first flag does.
  for (const Case& test : {Case{2, true, false, 1}, Case{2, false, true, 2}, Case{3, true, false, 2},
                           Case{3, false, true, 1}, Case{-1, true, false, 2}}) {
    // Takes away what the previous case left, so that the count covers this case's two buffs
    // alone.
    BSMBuffUtil::RemoveBuffByType(holder, kPlain);
    Give(Effect(kPlain));
    BSMEffect* effect = Effect(kPlain);
    effect->source_skill = test.skill_index < 0 ? nullptr : MakeSkill(test.skill_index);
    effect->is_accumulation = test.accumulates;
    effect->is_accumulation_with_same_skill = test.accumulates_with_same_skill;
    Give(effect);
    EXPECT_EQ(holder->m_card->buff_list.size(), test.count) << test.skill_index << test.accumulates;
  }
}

TEST_F(Adding, ABuffWithoutEndReplacesAnyOther) {
  Give(Effect(kPlain, 600));
  // A duration of -1 means no end and ranks above 600, though it is the smaller number.
  EXPECT_NE(Give(Effect(kPlain, -1)), nullptr);
  EXPECT_EQ(BuffIds(holder), std::vector<int32_t>{2});
}

TEST_F(Adding, ABuffWithoutASkillTakesItsPropertiesFromTheTables) {
  // Without an effect to copy from, the duration type follows from the numbers: 0 gives Immediate,
  // 90 with an interval of 30 gives Delay.
  BSMBuffUtil::AddBuffToTargetNotBySkill({.type = kPlain, .giver = giver, .target = holder, .duration = 0});
  BSMBuffUtil::AddBuffToTargetNotBySkill(
      {.type = kControl, .giver = giver, .target = holder, .duration = 90, .interval = 30, .effect_value = 5});
  const auto& buffs = holder->m_card->buff_list;
  ASSERT_EQ(buffs.size(), 2u);
  EXPECT_EQ(buffs[0]->duration_type, BSMEffectDurationType::Immediate);
  EXPECT_EQ(buffs[1]->duration_type, BSMEffectDurationType::Delay);
  EXPECT_EQ(buffs[1]->effect_value, 5);
  EXPECT_EQ(buffs[1]->take_effect_interval, 30);
  EXPECT_EQ(buffs[1]->effect_from, EnumBSMEffectFrom::Other);
}

TEST_F(Adding, BuffsThatCauseOneAnotherWithoutEndAreCutOff) {
  const TestKind<ChainBuff> chain{{kPlain}};
  BSMEffect* effect = Effect(kPlain);
  // Without this flag buffs of one skill do not stack, and the length of the list could not show
  // how deep the adds went.
  effect->is_accumulation_with_same_skill = true;
  const LogCapture log;
  Give(effect, 1);
  // Values 1 to 99 are listed and the hundredth add is refused with a single error. The value 99
  // stands in front because the innermost add finished first. The nesting counter must be back at
  // 0, or later adds would start with less room.
  EXPECT_EQ(holder->m_card->buff_list.size(), 99u);
  EXPECT_EQ(holder->m_card->buff_list.front()->effect_value, 99);
  EXPECT_EQ(log.Texts(Engine::LogType::Error).size(), 1u);
  EXPECT_EQ(battle->m_battle_data.nested_calls, 0);
  EXPECT_FALSE(battle->IsGivenUp());
}

TEST_F(Adding, BuffsThatEachCauseSeveralEndTheBattle) {
  const TestKind<ForkingBuff> fork{{kPlain}};
  BSMEffect* effect = Effect(kPlain);
  effect->is_accumulation_with_same_skill = true;
  const LogCapture log;
  battle->FirstStartCurWave();
  Give(effect);
  // The add itself has to return first; the end of the battle shows after the next step.
  Step();
  EXPECT_TRUE(battle->m_battle_end);
}

TEST_F(Adding, TheUnitShowsWhatItGetsAndRefuses) {
  RecordingView view;
  Prepare(true);
  // Setting up the units may be recorded too, so the list is emptied before the give that counts.
  view.operations.clear();
  Give(Effect(kPlain));
  EXPECT_EQ(view.operations, std::vector<std::string>{"AddBuff"});
  holder->m_card->round_buff_impact.is_immune_controll_debuff = true;
  BSMEffect* effect = Effect(kControl);
  effect->is_controll_buff = true;
  Give(effect);
  // The refused buff adds a "Play" and no second "AddBuff".
  EXPECT_EQ(view.operations, (std::vector<std::string>{"AddBuff", "Play"}));
}
