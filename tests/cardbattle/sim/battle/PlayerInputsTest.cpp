/*
 * Checks how a battle notes the player's taps, switches to automatic play and target priorities,
 * and how it plays them back. Input arrives through the action_ methods or through the recorded
 * lists of an RPGBattleInput, and both ways meet in m_player_inputs, whose Recorded() the tests
 * read. An entry carries the number of the frame that comes next, 121 after Step(120), and a
 * replay applies it before anybody steps in that frame. Where a test has to watch or disturb the
 * effects, a Rules object overrides BattleRules; it is set up before Start.
 */
#include "cardbattle/sim/battle/PlayerInputs.h"

#include "cardbattle/sim/battle/Battle.h"
#include "support/ScopedPort.h"

namespace {

struct PlayerInputsTest : Battle {
  using Frames = std::vector<int32_t>;
};

using enum EnumCharacterType;

}  // namespace

// Of the seven calls, two leave an entry. The clicks miss a slot or lack energy, the second switch
// changes nothing, and an empty priority list names nobody.
TEST_F(PlayerInputsTest, BelongToTheNextFrame) {
  Start("two_waves");
  Step(120);
  battle->m_player_inputs.action_hero_click(-1);
  battle->m_player_inputs.action_hero_click(5);
  battle->m_player_inputs.action_hero_click(1);  // has no energy
  battle->m_player_inputs.action_set_auto_battle(true);
  battle->m_player_inputs.action_set_auto_battle(true);
  battle->m_player_inputs.action_change_priority({});
  battle->m_player_inputs.action_change_priority({UndergroundBoss, General});

  EXPECT_TRUE(battle->m_player_inputs.Recorded().record_cast_ultimate_skill_list.empty());
  ASSERT_EQ(battle->m_player_inputs.Recorded().record_change_auto_battle_list.size(), 1u);
  EXPECT_EQ(battle->m_player_inputs.Recorded().record_change_auto_battle_list[0].frame, 121);
  EXPECT_EQ(battle->m_player_inputs.Recorded().record_change_auto_battle_list[0].auto_battle, 1);
  ASSERT_EQ(battle->m_player_inputs.Recorded().record_change_priority_list.size(), 1u);
  EXPECT_EQ(battle->m_player_inputs.Recorded().record_change_priority_list[0].frame, 121);
  EXPECT_EQ(battle->m_player_inputs.Recorded().record_change_priority_list[0].priority_list,
            (std::vector<int32_t>{3, 0}));
  EXPECT_EQ(battle->m_cur_right_wave_character_priority_with_distance, CharacterList{Right(0)});
}

TEST_F(PlayerInputsTest, ARecordedCastComesBeforeAnybodysStep) {
  Start("two_waves", [](RPGBattleInput& input) { input.record_cast_ultimate_skill_list = {{0, 121}}; });
  Step(120);
  EXPECT_TRUE(Left(0)->m_card->IsEnergyFull());
  // Read before the step: a cast that came after the unit's own step would leave a higher number
  // in CastActiveFrame.
  const int32_t steps = Left(0)->m_cur_frame;
  Step();
  EXPECT_FALSE(Left(0)->m_card->IsEnergyFull());
  EXPECT_EQ(Left(0)->CastActiveFrame, steps);
}

TEST_F(PlayerInputsTest, ComeBackBeforeTheirFrameBegins) {
  // Each notes in which frame it meets which order of things.
  struct Rules : BattleRules {
    void HandleBuffOnAutoBattleChange(bool, LogicBattleManager* battle) override {
      // The number is still that of the finished frame here, so the entries for frames 1 and 50
      // are met at 0 and 49.
      frames.push_back(battle->CurrentFrame());
      // Each switch overwrites this. It ends as true only if the priority of frame 50 is applied
      // before the switch of the same frame.
      had_priority = !battle->m_cur_right_wave_character_priority_with_distance.empty();
    }
    Frames frames;
    bool had_priority = false;
    // The last member, so it is built after the fields that the callbacks write and destroyed
    // before them.
    ScopedPort<BattleRules> plug{this};
  } rules;
  Start("two_waves", [](RPGBattleInput& input) {
    input.record_change_auto_battle_list = {{1, 1}, {50, 0}};
    input.record_change_priority_list = {{50, {0}}, {60, {}}};
    input.is_record = true;
    input.m_quit_battle_duration = 70;
  });
  Step(49);
  EXPECT_TRUE(battle->m_is_auto_battle);
  EXPECT_FALSE(rules.had_priority);
  // 49 + 20 = 69 frames, one short of the quit duration of 70.
  Step(20);
  EXPECT_EQ(rules.frames, (Frames{0, 49}));
  EXPECT_TRUE(rules.had_priority);
  EXPECT_FALSE(battle->m_battle_end);
  Step(1);
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::Quit);
  EXPECT_EQ(battle->m_result_record->m_quit_battle_duration, 70);
  EXPECT_EQ(battle->m_result_record->record_change_priority_list.size(), 1u);
  EXPECT_EQ(battle->m_result_record->record_change_auto_battle_list.size(), 2u);
  // 2 marks a switch and 3 a priority change: the switch of frame 1, then priority and switch of
  // frame 50. The empty list of frame 60 leaves no entry.
  EXPECT_EQ(battle->m_result_record->record_input_order, (Frames{2, 3, 2}));
}

TEST_F(PlayerInputsTest, AnUltimateInTheQuittingFrameIsPlayedAgain) {
  Start("two_waves");
  Step(120);
  battle->m_player_inputs.action_hero_click(0);
  battle->action_end_battle();
  const auto quit = battle->m_result_record;
  ASSERT_EQ(quit->record_cast_ultimate_skill_list.size(), 1u);

  const auto replay = Read("two_waves");
  replay->is_record = true;
  replay->m_quit_battle_duration = quit->m_quit_battle_duration;
  replay->record_cast_ultimate_skill_list = quit->record_cast_ultimate_skill_list;
  const auto replayed = LogicBattleManager::PlayHidden(replay)->m_result_record;
  EXPECT_EQ(replayed->cost_frame, quit->cost_frame);
  // The click is booked for the frame after the last one played. A replay that quit without
  // applying it would leave the hero with full energy here.
  EXPECT_EQ(replayed->brief_battle_result.player[0].energy, quit->brief_battle_result.player[0].energy);
}

TEST_F(PlayerInputsTest, AVictoryThatWasSkippedToIsShownAgainAsOne) {
  Start("two_waves", [](RPGBattleInput& input) {
    input.battle_type = static_cast<int32_t>(EnumRPGBattleType::GreatArena);
    input.finalResult = true;
  });
  Step(120);
  ASSERT_TRUE(battle->SkipToKnownEnd());
  const auto skipped = battle->m_result_record;

  const auto replay = std::make_shared<RPGBattleInput>(*skipped->battle_input);
  replay->is_record = true;
  replay->is_win_already = skipped->result;
  // The skipped battle's cost_frame is where watching stopped, 120, so the replay stops there too
  // and needs is_win_already to know the result.
  replay->m_quit_battle_duration = skipped->cost_frame;
  const auto replayed = LogicBattleManager::PlayHidden(replay)->m_result_record;
  EXPECT_TRUE(replayed->result);
  EXPECT_EQ(replayed->cost_frame, 120);
}

// Taps of one frame, as in a pause, while an effect before each cast stuns the hero, so that the cast fails.
struct TapsOfAPause : PlayerInputsTest {
  // Each effect and each switch to automatic play changes what the next one meets.
  struct Rules : BattleRules {
    bool TriggerSkillPassivePartEffect(LogicCharacter* unit, RPGBattleSkill* skill,
                                       BSMEffectTriggerCondition) override {
      if (unit->m_card->is_player && skill->IsActiveSkill()) events += std::to_string(unit->m_card->id);
      // Written for each skill, not just active ones: the player's units are stunned, the enemies
      // are not.
      unit->m_card->round_buff_impact.is_dizzy = unit->m_card->is_player;
      return true;
    }
    void HandleBuffOnAutoBattleChange(bool is_auto, LogicBattleManager*) override { events += is_auto ? "A" : "a"; }
    std::string events;
    ScopedPort<BattleRules> plug{this};
  } rules;

  PlayerInputs& Prepare(const RPGBattleRecordedInputs& recorded = {}) {
    // The cast narrows the assignment to the recorded lists; the rest of the input stays as it was
    // read.
    Start("two_waves", [&](RPGBattleInput& input) { static_cast<RPGBattleRecordedInputs&>(input) = recorded; });
    Step(120);
    for (LogicCharacter* hero : battle->m_heroes) hero->m_card->m_cur_energy = hero->m_card->m_max_energy;
    rules.events.clear();
    return battle->m_player_inputs;
  }
  std::string Replay(const RPGBattleRecordedInputs& recorded) {
    // Applies the inputs of frame 121 without a step, so no unit acts and the events come from the
    // inputs alone.
    Prepare(recorded).ReplayInputs(121);
    return rules.events;
  }
};

TEST_F(TapsOfAPause, ComeBackInTheirOrder) {
  PlayerInputs& inputs = Prepare();
  inputs.action_hero_click(0);
  inputs.action_set_auto_battle(true);
  inputs.action_hero_click(1);  // belongs to the battle now
  inputs.action_set_auto_battle(false);
  inputs.action_hero_click(1);
  EXPECT_EQ(rules.events, "0Aa1");
  RPGBattleRecordedInputs recorded = inputs.Recorded();
  EXPECT_EQ(recorded.record_cast_ultimate_skill_list.size(), 2u) << "effects have acted, though no cast has begun";

  EXPECT_EQ(Replay(recorded), "0Aa1");
  EXPECT_EQ(battle->m_player_inputs.Recorded().record_input_order, recorded.record_input_order);
  // Without an order, the switches decide. After on and off, play is manual, so the taps follow
  // them: "Aa01". With only the switch to automatic play left, the taps go first: "01A".
  recorded.record_input_order.clear();  // as older versions
  EXPECT_EQ(Replay(recorded), "Aa01");
  recorded.record_change_auto_battle_list.pop_back();
  EXPECT_EQ(Replay(recorded), "01A") << "nobody can tap after that";
}

TEST_F(TapsOfAPause, ActOnceForEachHeroAndFrame) {
  PlayerInputs& inputs = Prepare();
  battle->m_heroes[0]->m_card->m_cur_energy = 0;
  inputs.action_hero_click(0);  // too early, so it doesn't count
  battle->m_heroes[0]->m_card->m_cur_energy = battle->m_heroes[0]->m_card->m_max_energy;
  // Ten taps for each of two heroes, of which one each counts. The stun makes the casts fail, so
  // it isn't spent energy that stops the repeats.
  for (int tap = 0; tap < 20; ++tap) inputs.action_hero_click(tap % 2);
  EXPECT_EQ(rules.events, "01");
  inputs.action_set_auto_battle(true);
  Step();
  EXPECT_EQ(rules.events.substr(0, 4), "01A2") << "nor does automatic play repeat them";
  EXPECT_EQ(inputs.Recorded().record_cast_ultimate_skill_list.size(), 2u);

  RPGBattleRecordedInputs claimed;
  claimed.record_cast_ultimate_skill_list.assign(150, {0, 121});
  EXPECT_EQ(Replay(claimed), "0");
}

TEST_F(PlayerInputsTest, NobodyIsATargetTwice) {
  Start("two_waves", [](RPGBattleInput& input) {
    // The first list is stored as {0, 2}. Those of frames 2 and 3 lead to the same target,
    // Right(0), and so add no entry.
    input.record_change_priority_list = {{1, {0, 0, 2, 3}}, {2, {0}}, {3, {2, 0, 2}}};
  });
  Step(3);
  EXPECT_EQ(battle->m_cur_right_wave_character_priority_with_distance, CharacterList{Right(0)});
  // At most three kinds, each once, and nothing that changes no target.
  ASSERT_EQ(battle->m_player_inputs.Recorded().record_change_priority_list.size(), 1u);
  EXPECT_EQ(battle->m_player_inputs.Recorded().record_change_priority_list[0].priority_list,
            (std::vector<int32_t>{0, 2}));
}

TEST_F(PlayerInputsTest, OnlyTheHeroesOfTheInputAreTapped) {
  Start("two_waves");
  Step(120);
  const CharacterList heroes = battle->m_cur_left_wave_character;
  LogicCharacter* clone = battle->AddCharacter(heroes[0], heroes[0]->GetPosition());
  ASSERT_EQ(Left(1), clone) << "it stands in the same slot";
  // The clone gets full energy too, so that a lack of it can't be why its recorded cast is
  // ignored.
  for (LogicCharacter* unit : battle->m_cur_left_wave_character)
    unit->m_card->m_cur_energy = unit->m_card->m_max_energy;
  PlayerInputs& inputs = battle->m_player_inputs;
  RPGBattleRecordedInputs claimed;
  claimed.record_cast_ultimate_skill_list = {{clone->m_card->id, 121}};
  inputs.Repeat(claimed);
  inputs.ReplayInputs(121);
  EXPECT_TRUE(clone->m_card->IsEnergyFull());
  // Six units stand there, but the index counts the five heroes of the input: 1 is heroes[1], not
  // the clone at Left(1), and 5 hits nobody.
  for (int32_t index = 0; index < 6; ++index) inputs.action_hero_click(index);
  ASSERT_EQ(inputs.Recorded().record_cast_ultimate_skill_list.size(), 5u);
  for (int32_t index = 0; index < 5; ++index) {
    EXPECT_EQ(inputs.Recorded().record_cast_ultimate_skill_list[index].card_id, heroes[index]->m_card->id);
  }
}

TEST_F(PlayerInputsTest, TheTapThatEndsTheBattleIsInItsRecord) {
  struct Rules : BattleRules {
    bool TriggerSkillPassivePartEffect(LogicCharacter* unit, RPGBattleSkill* skill,
                                       BSMEffectTriggerCondition) override {
      // Ends the battle from within the click, while the effects before the cast run and the click
      // has not yet returned.
      if (skill->IsActiveSkill()) unit->mLogicBattleManager->BattleEnd(true, EnumRPGBattleResult::Win, true);
      return true;
    }
    ScopedPort<BattleRules> plug{this};
  } rules;
  Start("two_waves");
  Step(120);
  battle->m_player_inputs.action_hero_click(0);
  ASSERT_TRUE(battle->m_battle_end);
  EXPECT_EQ(battle->m_result_record->record_cast_ultimate_skill_list.size(), 1u);
}
