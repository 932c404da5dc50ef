/*
 * Checks how waves are placed, started and ended, above all when one ends at an awkward moment.
 * Killing the last enemy of a wave moves the battle on at once, inside the call, so an effect or a
 * buff can end a wave while the battle is still starting it or walking over its units.
 * TriggerRules notes what is triggered and can kill from within a trigger, and TickingBuff does
 * the same from a buff's update. The tests then count triggers to show that no start is lost or
 * repeated.
 */
#include "cardbattle/sim/battle/Battle.h"
#include "support/ScopedPort.h"

namespace {

struct WavesTest : Battle {
  static constexpr int kStartHealth = 28;
  static Vector3Fix At(fp x, fp z) { return {x, fp::_0, z}; }
};

// Buffs of which one thing is known: what has been triggered, and whom that kills.
struct TriggerRules : BattleRules {
  void TriggerPassiveSkillEffect(LogicCharacter* unit, BSMEffectTriggerCondition trigger, BSMEffectDurationType,
                                 bool) override {
    // Noted before the callback runs, so triggers that its kills set off come later in the list.
    triggers.emplace_back(unit->m_card->is_player, trigger);
    if (on_trigger) on_trigger(unit, trigger);
  }
  void TriggerEffectList(const std::vector<BSMEffect*>&, LogicCharacter* unit) override {
    if (on_artifact) on_artifact(unit);
  }

  std::vector<std::pair<bool, BSMEffectTriggerCondition>> triggers;
  std::function<void(LogicCharacter*, BSMEffectTriggerCondition)> on_trigger;
  std::function<void(LogicCharacter*)> on_artifact;
  // The last member, so it is destroyed before the lists and callbacks that the overrides use.
  ScopedPort<BattleRules> plug{this};
};

struct TickingBuff : BSMBuffBase {
  // on_tick must be set before the next frame, since calling an empty std::function throws.
  void OnFrameUpdate() override { on_tick(); }
  std::function<void()> on_tick;
};

}  // namespace

TEST_F(WavesTest, FormationsStandAtThePlacesOfTheirSlots) {
  SetUp("two_waves", [](RPGBattleInput& input) {
    // A given init_pos replaces the place of the slot, as Left(1) shows below. The other units
    // stand at their side's origin for the wave plus an offset for their slot.
    input.players[1].init_pos = {1, 2, 3};
    input.enemies[1].monster_list[0].is_boss = true;
  });
  const RPGBattleMapModel& map = battle->m_map_model;
  EXPECT_EQ(Left(0)->GetPosition(), map.m_left_init_coordinate_origin[0] + At(fp(-2), fp::_0));
  EXPECT_EQ(Left(3)->GetPosition(), map.m_left_init_coordinate_origin[0] + At(fp(-3), fp::_1));
  EXPECT_EQ(Left(1)->GetPosition(), Vector3Fix(fp(1), fp(2), fp(3)));
  const CharacterList& later = battle->m_right_character[1];
  EXPECT_EQ(later[1]->GetPosition(), map.m_right_init_coordinate_origin[1] + At(fp::_0, fp::_2));
  EXPECT_EQ(later[0]->GetPosition(), map.m_right_attack_coordinate_origin[1]);  // the boss waits where it fights
}

TEST_F(WavesTest, FirstAttacksComeInTheOrderOfTheSlots) {
  SetUp("two_waves");
  // Killed before the delays are dealt out, so the unit behind it moves up to the third delay
  // instead of leaving a gap.
  Kill(Left(2));
  battle->InitFirstAttackDelayTime();
  const auto delay = [&](int index) { return Left(index)->m_card->GetFirstCastSkill()->m_init_cd; };
  EXPECT_EQ(delay(0), 30);
  EXPECT_EQ(delay(1), 35);
  EXPECT_EQ(delay(3), 41);  // third, since the dead one waits for nothing
  EXPECT_EQ(delay(4), 47);
}

TEST_F(WavesTest, ACrowdedSideWaitsAsLongAsItsFifthUnit) {
  SetUp("two_waves");
  const auto delay = [this](int32_t order) {
    return LogicBattleManager::GetFirstAttackDelayTime(Left()->m_card->type_id, order, true, false);
  };
  EXPECT_GT(delay(4), delay(0));
  // Orders count from 0, so 4 is the fifth unit, and 9 is treated like it.
  EXPECT_EQ(delay(9), delay(4));
}

TEST_F(WavesTest, EffectsOfABeginningActOnce) {
  TriggerRules rules;
  Start("two_waves", [](RPGBattleInput& input) {
    // One unit on each side, so that each entry of the expected lists stands for a single unit.
    input.players.resize(1);
    for (auto& wave : input.enemies) wave.monster_list.resize(1);
  });
  using Triggers = decltype(rules.triggers);
  EXPECT_EQ(rules.triggers, (Triggers{{true, BSMEffectTriggerCondition::BattleBegin},
                                      {false, BSMEffectTriggerCondition::BattleBegin},
                                      {true, BSMEffectTriggerCondition::WaveStart},
                                      {false, BSMEffectTriggerCondition::WaveStart}}));
  Step(2);
  rules.triggers.clear();
  Kill(Right());
  EXPECT_EQ(battle->m_cur_right_wave, 2);
  // The death sets off other triggers as well; only the two kinds that belong to a beginning are
  // compared. The hero's battle has begun already, so BattleBegin comes for the new enemy alone.
  std::erase_if(rules.triggers, [](const auto& trigger) {
    return trigger.second != BSMEffectTriggerCondition::BattleBegin &&
           trigger.second != BSMEffectTriggerCondition::WaveStart;
  });
  EXPECT_EQ(rules.triggers, (Triggers{{false, BSMEffectTriggerCondition::BattleBegin},
                                      {true, BSMEffectTriggerCondition::WaveStart},
                                      {false, BSMEffectTriggerCondition::WaveStart}}));
  rules.triggers.clear();
  battle->TriggerAllCharacterEffects(BSMEffectTriggerCondition::BeAttacked, BSMEffectDurationType::All);
  EXPECT_EQ(rules.triggers,
            (Triggers{{true, BSMEffectTriggerCondition::BeAttacked}, {false, BSMEffectTriggerCondition::BeAttacked}}));
}

// The effects of the first wave's start kill that wave. The second one must start, and only once.
TEST_F(WavesTest, AWaveMayEndWhileItStarts) {
  TriggerRules rules;
  rules.on_trigger = [this](LogicCharacter* unit, BSMEffectTriggerCondition trigger) {
    // The kills set off triggers of their own and so come back into this callback. The condition
    // keeps it from killing again.
    if (trigger == BSMEffectTriggerCondition::BattleBegin && unit->m_card->is_player)
      KillAll(battle->m_right_character[0]);
  };
  Start("two_waves", [](RPGBattleInput& input) { input.players.resize(1); });
  EXPECT_EQ(battle->m_cur_right_wave, 2);
  // The five are those of the second wave: the first one died during the hero's trigger, before
  // its own turn came.
  EXPECT_EQ(std::ranges::count(rules.triggers, std::pair(false, BSMEffectTriggerCondition::BattleBegin)), 5);
  EXPECT_EQ(std::ranges::count(rules.triggers, std::pair(true, BSMEffectTriggerCondition::WaveStart)), 1);
}

// A wave's own artifacts act when the wave before it ends, and not again when that was the first one's start.
TEST_F(WavesTest, ArtifactsActOnceWhenTheFirstWaveEndsWhileItStarts) {
  TriggerRules rules;
  rules.on_trigger = [this](LogicCharacter* unit, BSMEffectTriggerCondition trigger) {
    if (trigger == BSMEffectTriggerCondition::BattleBegin && unit->m_card->is_player)
      KillAll(battle->m_right_character[0]);
  };
  std::vector<bool> sides;
  rules.on_artifact = [&](LogicCharacter* unit) { sides.push_back(unit->m_card->is_player); };
  Start("two_waves", [](RPGBattleInput& input) {
    input.players.resize(1);
    input.players[0].artifact_effect.resize(1);
    input.enemies[1].monster_list[0].artifact_effect.resize(1);
  });
  EXPECT_EQ(battle->m_cur_right_wave, 2);
  // The second wave's artifact acts first, when the first wave ends inside the hero's BattleBegin.
  // The hero's own follows as the interrupted start goes on, and neither comes twice.
  EXPECT_EQ(sides, (std::vector<bool>{false, true}));
}

TEST_F(WavesTest, AWaveMayEndBeforeItStarts) {
  TriggerRules rules;
  rules.on_artifact = [this](LogicCharacter*) { KillAll(battle->m_right_character[1]); };
  Start("two_waves", [](RPGBattleInput& input) {
    input.players.resize(1);
    // A third wave, copied from the second. push_back may take an element of its own vector.
    input.enemies.push_back(input.enemies[1]);
  });
  // Gives one unit of the second wave an artifact, so that on_artifact is called when the first
  // wave ends and kills the second before its start.
  battle->m_right_character[1][0]->m_card->m_main_artifact_skill_list = {battle->m_arena.New<RPGBattleSkill>()};
  rules.triggers.clear();
  KillAll(battle->m_right_character[0]);
  EXPECT_EQ(battle->m_cur_right_wave, 3);
  // These are the five of the third wave; the second, dead before its start, adds none.
  EXPECT_EQ(std::ranges::count(rules.triggers, std::pair(false, BSMEffectTriggerCondition::BattleBegin)), 5);
  EXPECT_EQ(std::ranges::count(rules.triggers, std::pair(true, BSMEffectTriggerCondition::WaveStart)), 1);
}

TEST_F(WavesTest, ASideWithoutAnybodyAliveLoses) {
  const auto weaken = [](std::vector<RPGBattleDataStruct>& units) {
    for (RPGBattleDataStruct& unit : units) unit.a[kStartHealth] = 0;
  };
  Start("two_waves", [&](RPGBattleInput& input) { weaken(input.enemies[0].monster_list); });
  Step(2);
  EXPECT_EQ(battle->m_cur_right_wave, 2);
  EXPECT_FALSE(battle->m_battle_end);

  Start("two_waves", [&](RPGBattleInput& input) {
    // With nobody alive on either side, the battle counts as lost instead of moving on to the next
    // wave.
    weaken(input.players);
    weaken(input.enemies[0].monster_list);
  });
  Step(2);
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::Defeated);
}

// The enemies of a later wave arrive after six seconds. Until then the left side is on its way and nobody fights.
TEST_F(WavesTest, TheNextWaveBeginsWithTheEnemiesArrival) {
  Start("two_waves");
  Step(10);
  KillAll(*battle->m_cur_right_wave_character);
  ASSERT_EQ(battle->m_cur_right_wave, 2);
  EXPECT_EQ(battle->m_battle_data.enemy_list, &battle->m_right_character[1]);
  EXPECT_TRUE(battle->m_wave_end);
  EXPECT_TRUE(battle->IsOnWayTo(2));
  EXPECT_FALSE(battle->IsOnWayTo(1));
  // 359 + 1 = 360 frames, six seconds at 60 frames a second.
  Step(359);
  EXPECT_TRUE(battle->m_wave_end);
  Step(1);
  EXPECT_FALSE(battle->m_wave_end);
}

// A skill that is cast first has its unit open the fight where it arrives. A dead one arrives nowhere.
TEST_F(WavesTest, TheDeadDoNotOpenTheNextFight) {
  Start("two_waves", [](RPGBattleInput& input) { input.players.resize(2); });
  LogicCharacter* fallen = Left();
  fallen->m_card->m_skill_list.front()->m_cast_at_first = true;
  while (!fallen->IsHaveTargetInRange()) Step();
  Kill(fallen);
  KillAll(*battle->m_cur_right_wave_character);
  while (battle->m_wave_end) {
    // Repeated before each step, because the hero walks on. If it came within reach, it would open
    // the fight itself and set the flag checked below.
    Left(1)->SetPosition(At(fp(-20), fp::_0));  // far from the fight
    Step();
  }
  EXPECT_FALSE(battle->m_has_first_enter_atk_state_player);
}

// The walk over the buffs stays with the wave that it began with.
TEST_F(WavesTest, ATickMayEndTheWave) {
  Start("two_waves");
  Step(2);
  int ticks = 0, early_ticks = 0;
  const auto add = [this](LogicCharacter* unit, std::function<void()> on_tick) {
    auto* buff = battle->m_arena.New<TickingBuff>();
    buff->duration_type = BSMEffectDurationType::Persistent;
    buff->on_tick = std::move(on_tick);
    unit->m_card->buff_list.push_back(buff);
  };
  // Ends the wave in the middle of the walk. Right(1) is dead by then but still gets its tick. If
  // the walk changed to the new wave, it would go on with the unit at the same index there, which
  // is why the third buff sits at [1][1].
  add(Right(0), [&] { KillAll(battle->m_right_character[0]); });
  add(Right(1), [&] { ++ticks; });
  add(battle->m_right_character[1][1], [&] { ++early_ticks; });
  Step();
  EXPECT_EQ(battle->m_cur_right_wave, 2);
  EXPECT_EQ(ticks, 1);
  EXPECT_EQ(early_ticks, 0);
}
