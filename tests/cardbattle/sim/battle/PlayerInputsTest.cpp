#include "cardbattle/sim/battle/PlayerInputs.h"

#include "cardbattle/sim/battle/Battle.h"
#include "support/ScopedPort.h"

namespace {

struct PlayerInputsTest : Battle {
  using Frames = std::vector<int32_t>;
};

using enum EnumCharacterType;

}  // namespace

TEST_F(PlayerInputsTest, BelongToTheNextFrame) {
  Start("two_waves");
  Step(120);
  battle->m_player_inputs.action_hero_click(-1);
  battle->m_player_inputs.action_hero_click(5);
  battle->m_player_inputs.action_hero_click(1);  // has no energy
  battle->SetAutoBattle(true);
  battle->m_player_inputs.RecordChangeAutoBattle(true);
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
  const int32_t steps = Left(0)->m_cur_frame;
  Step();
  EXPECT_FALSE(Left(0)->m_card->IsEnergyFull());
  EXPECT_EQ(Left(0)->CastActiveFrame, steps);
}

TEST_F(PlayerInputsTest, ComeBackBeforeTheirFrameBegins) {
  // Each notes in which frame it meets which order of things.
  struct Rules : BattleRules {
    void HandleBuffOnAutoBattleChange(bool, LogicBattleManager* battle) override {
      frames.push_back(battle->CurrentFrame());
      had_priority = !battle->m_cur_right_wave_character_priority_with_distance.empty();
    }
    Frames frames;
    bool had_priority = false;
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
  Step(20);
  EXPECT_EQ(rules.frames, (Frames{0, 49}));
  EXPECT_TRUE(rules.had_priority);
  EXPECT_FALSE(battle->m_battle_end);
  Step(1);
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::Quit);
  EXPECT_EQ(battle->m_result_record->m_quit_battle_duration, 70);
  EXPECT_EQ(battle->m_result_record->record_change_priority_list.size(), 1u);
  EXPECT_TRUE(battle->m_result_record->record_change_auto_battle_list.empty());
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
  EXPECT_EQ(replayed->brief_battle_result.player[0].energy, quit->brief_battle_result.player[0].energy);
}

TEST_F(PlayerInputsTest, ThoseOfAPauseComeBackInTheirOrder) {
  // Each effect and each switch to automatic play changes what the next one meets.
  struct Rules : BattleRules {
    bool TriggerSkillPassivePartEffect(LogicCharacter* unit, RPGBattleSkill*, BSMEffectTriggerCondition) override {
      if (unit->m_card->is_player) events += unit->mLogicBattleManager->m_is_auto_battle ? "T" : "t";
      unit->m_card->round_buff_impact.is_dizzy = unit->m_card->is_player;  // the cast fails
      return true;
    }
    void HandleBuffOnAutoBattleChange(bool is_auto, LogicBattleManager*) override { events += is_auto ? "A" : "a"; }
    std::string events;
    ScopedPort<BattleRules> plug{this};
  } rules;
  const auto prepare = [&](const std::function<void(RPGBattleInput&)>& change) {
    Start("two_waves", change);
    Step(120);
    rules.events.clear();
  };
  prepare(nullptr);
  PlayerInputs& inputs = battle->m_player_inputs;
  const auto setAuto = [&](bool is_auto) {
    battle->SetAutoBattle(is_auto);
    inputs.RecordChangeAutoBattle(is_auto);
  };
  inputs.action_hero_click(0);
  setAuto(true);
  inputs.action_hero_click(0);  // belongs to the battle now
  setAuto(false);
  inputs.action_hero_click(0);
  EXPECT_EQ(rules.events, "tAat");
  const RPGBattleRecordedInputs recorded = inputs.Recorded();
  EXPECT_EQ(recorded.record_cast_ultimate_skill_list.size(), 2u) << "effects have acted, though no cast has begun";

  const auto replay = [&](bool has_order) {
    prepare([&](RPGBattleInput& input) {
      static_cast<RPGBattleRecordedInputs&>(input) = recorded;
      if (!has_order) input.record_input_order.clear();
    });
    battle->m_player_inputs.ReplayInputs(121);
    return rules.events;
  };
  EXPECT_EQ(replay(true), "tAat");
  EXPECT_EQ(replay(false), "Aatt");  // a record of an older version
}
