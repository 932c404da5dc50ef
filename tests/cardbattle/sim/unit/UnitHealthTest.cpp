/*
 * Checks what a change of hit points brings with it: energy, interrupted casts, death, revival and
 * rewards for kills, and the battle types that treat death in their own way. Most tests start a
 * battle and call Hit, which hands an exact amount to DecreaseHP without any skill. OfType makes
 * the function that gives Start another battle type. KillRules takes the place of the battle rules
 * and counts the kills reported to it.
 */
#include "cardbattle/sim/battle/Battle.h"
#include "cardbattle/sim/unit/ChangedHost.h"
#include "support/ScopedPort.h"

namespace {

struct UnitHealthTest : Battle {
  // Left() is struck by Right(), and everybody else by Left(), even its friends, so those kills
  // and that harm are credited to Left(). The result is the change in hp: negative for a loss, 0
  // if nothing was lost.
  int32_t Hit(LogicCharacter* unit, int32_t hp) {
    return unit->DecreaseHP(hp, unit == Left() ? Right() : Left(), EnumRPGBattleHudType::PhysicalDamage);
  }
  static auto OfType(EnumRPGBattleType type) {
    return [type](RPGBattleInput& input) { input.battle_type = static_cast<int32_t>(type); };
  }
};

struct KillRules : BattleRules {
  void HandleAttackerBuffOnKillEnemy(LogicCharacter*, RPGBattleSkill*) override { ++kills; }

  int kills = 0;
  ScopedPort<BattleRules> plug{this};
};

}  // namespace

TEST_F(UnitHealthTest, DamageThatIsSurvivedGivesEnergy) {
  Start("duel");
  RPGBattleCard& card = *Left()->m_card;
  card.m_loss_hp_add_energy = 10;
  EXPECT_EQ(Hit(Left(), 500), -500);
  EXPECT_EQ(card.m_cur_energy, 500);
  card.round_buff_impact.m_loss_hp_add_energy_rate = fp::_0_50;
  Hit(Left(), 100);
  // The loss of 500 gave 500 energy. Another 100 would give 100, the rate halves that to 50, and
  // rounding leaves 49.
  EXPECT_EQ(card.m_cur_energy, 549);  // each step rounds
  Right()->m_card->m_loss_hp_add_energy = 10;
  Hit(Right(), 250);
  EXPECT_TRUE(Right()->m_card->is_dead);
  EXPECT_EQ(Right()->m_card->m_cur_energy, 0);
}

TEST_F(UnitHealthTest, HpStayInTheirBounds) {
  Start("duel");
  RPGBattleCard& card = *Left()->m_card;
  BSMBuffImpact& impact = card.round_buff_impact;
  Left()->AddHP(100, Left(), false);
  EXPECT_EQ(card.m_real_cur_hp, 1000);
  impact.m_min_hp = 300;
  // The floor of 300 lets 700 of the 5000 through.
  EXPECT_EQ(Hit(Left(), 5000), -700);
  impact.m_forbid_selected = true;
  EXPECT_EQ(Hit(Left(), 1), 0);
  Left()->AddEnergy(100, false, EnumEnergyChangeType::General, false);
  EXPECT_EQ(card.m_cur_energy, 0);
  impact.m_add_hp_increase_factor = fp::_0_50;
  Left()->AddHP(100, Left(), true);
  // The factor scales 100 down to 50, which is added to 300. This healing gets through although
  // m_forbid_selected is still set.
  EXPECT_EQ(card.m_real_cur_hp, 350);

  impact = {};
  card.m_real_max_hp = 2000000000;
  card.m_real_cur_hp = 1200000000;
  // The plain sum, 2700000000, does not fit into 32 bits. It has to end at the maximum and not
  // wrap round to a negative number.
  Left()->AddHP(1500000000, Left(), false);
  EXPECT_EQ(card.m_real_cur_hp, 2000000000);
}

TEST_F(UnitHealthTest, AHeavyBlowInterruptsWhatIsWoundUp) {
  Start("duel");
  RPGBattleCard& card = *Left()->m_card;
  card.interrupt_damage_hp_percent = 20;
  card.interrupt_chance = 100;
  Step(40);
  ASSERT_TRUE(Left()->IsPlayingSkill());
  // The limit is 20 percent of 1000 hp, so 199 is one too few. Such a hit must not even draw a
  // random number, as that would change every later draw of the battle.
  const auto seed = battle->m_random_generator.m_seed;
  Hit(Left(), 199);
  EXPECT_EQ(battle->m_random_generator.m_seed, seed);
  EXPECT_TRUE(Left()->IsPlayingSkill());
  Hit(Left(), 200);
  EXPECT_FALSE(Left()->IsPlayingSkill());
  EXPECT_TRUE(card.Controlled());
  Step(30);
  EXPECT_FALSE(card.Controlled());

  while (Left()->m_cur_skill_stage == EnumSkillStage::ForepartAttack) Step();
  ASSERT_TRUE(Left()->IsPlayingSkill());
  Hit(Left(), 200);
  EXPECT_TRUE(Left()->IsPlayingSkill());  // too late
}

TEST_F(UnitHealthTest, ARevivedUnitHasItsEnergyBack) {
  Start("two_waves");
  LogicCharacter* unit = Left(1);
  unit->m_card->m_cur_energy = 400;
  Hit(unit, 10000);
  EXPECT_TRUE(unit->m_card->is_dead);
  EXPECT_EQ(unit->m_card->m_cur_energy, 0);
  Step(5);
  unit->Revive();
  unit->Revive();  // two friends want it
  // The hp for its return are given while it is still dead. It gets up within 62 frames with these
  // 1000 and with the 400 energy it had before death set that to 0.
  unit->AddHP(1000, Left(), true);
  Step(60);
  EXPECT_TRUE(unit->m_card->is_dead);
  Step(2);
  EXPECT_FALSE(unit->m_card->is_dead);
  EXPECT_FALSE(unit->Reviving());
  EXPECT_EQ(unit->m_card->m_real_cur_hp, 1000);
  EXPECT_EQ(unit->m_card->m_cur_energy, 400);
}

TEST_F(UnitHealthTest, WhoKillsGetsEnergy) {
  Start("two_waves");
  Left()->m_card->m_cur_energy = 0;
  Left()->m_card->m_kill_enemy_add_energy = 70;
  Hit(Right(), 100000);
  EXPECT_EQ(Left()->m_card->m_cur_energy, 70);
  EXPECT_EQ(Left()->kill_enemy_num, 1);
}

TEST_F(UnitHealthTest, TheKillThatEndsAWaveCountsForItsCast) {
  KillRules rules;
  Start("two_waves");
  while (!Left()->IsPlayingSkill() || Left()->m_cur_skill_stage == EnumSkillStage::ForepartAttack) Step();
  rules.kills = 0;
  // Walks over a copy, because the deaths change the battle's own list.
  for (LogicCharacter* enemy : CharacterList(*battle->m_cur_right_wave_character)) Hit(enemy, 100000);
  EXPECT_TRUE(battle->m_wave_end);
  EXPECT_FALSE(Left()->IsPlayingSkill());
  // The fifth kill ends the wave and with it the cast, but it must still be reported like the
  // other four.
  EXPECT_EQ(rules.kills, 5);
}

TEST_F(UnitHealthTest, OnHookHeroesSurviveAndTheirEnemiesLeave) {
  ChangedHost host;
  Start("two_waves", OfType(EnumRPGBattleType::OnHook));
  Kill(Left());
  EXPECT_EQ(Left()->m_card->m_real_cur_hp, 1);
  EXPECT_FALSE(Left()->m_card->is_dead);

  LogicCharacter* enemy = Right();
  enemy->SetPosition(Vector3Fix(fp::_1, fp::_0, fp::_0_50));
  Hit(enemy, 100000);
  ASSERT_EQ(host.messages.size(), 1u);
  EXPECT_EQ(host.messages[0].first, "user:onhook_card_battle_monster_die");
  EXPECT_EQ(host.messages[0].second,
            R"({"monster_rest_count":3,"card_id":2001,"position_x":1,"position_y":0,"position_z":0.5})");
  // A dead enemy keeps its place in the list for about 360 frames, so Right() goes on returning it
  // until then.
  Step(359);
  EXPECT_EQ(Right(), enemy);
  Step(2);
  EXPECT_NE(Right(), enemy);
}

// The scripts send an enemy for each that dies.
TEST_F(UnitHealthTest, InOnHookBattlesTheOldestClonesMakeRoomAndNobodyHearsOfIt) {
  ChangedHost host;
  Start("two_waves", OfType(EnumRPGBattleType::OnHook));
  for (LogicCharacter* source : {Left(), Right()}) {
    LogicCharacter* oldest = battle->AddCharacter(source, source->GetPosition());
    for (int i = 0; i < 50; ++i) battle->AddCharacter(source, source->GetPosition());
    EXPECT_TRUE(oldest->m_card->is_dead);
  }
  EXPECT_TRUE(host.messages.empty());
  // Each side got 51 clones, and 25 living units are left. The dead ones leave the wave's list
  // later, after the 361 frames below.
  EXPECT_EQ(battle->GetLeftCharacters(false, false).size(), 25u);
  EXPECT_EQ(battle->GetRightCharacters(false, false).size(), 25u);
  Step(361);
  EXPECT_EQ(battle->m_cur_left_wave_character.size(), 25u);
}

TEST_F(UnitHealthTest, AHuntedEnemyTakesNoHarmThatStays) {
  Start("duel", OfType(EnumRPGBattleType::AllianceHunt));
  EXPECT_EQ(Hit(Right(), 200), -200);
  // The hit is returned and counted in the statistics as 200, yet the enemy keeps its full 250.
  EXPECT_EQ(Right()->m_card->m_real_cur_hp, 250);
  EXPECT_EQ(battle->m_statistics.Left().Find(Left()->m_card->id)->harm, 200);
}

TEST_F(UnitHealthTest, TheScriptedBossEndsTheBattle) {
  Start("duel");
  Right()->m_card->type_id = 1001;
  Step(40);
  Hit(Right(), 240);
  // A loss of 240 would leave 10 of 250, but the boss is held at 12 and the fight stops at once.
  // The win itself follows 360 frames after the last hit.
  EXPECT_EQ(Right()->m_card->m_real_cur_hp, 12);
  EXPECT_TRUE(Left()->m_need_stop);
  EXPECT_FALSE(Left()->IsPlayingSkill());
  Hit(Right(), 10);
  EXPECT_EQ(Right()->m_card->m_real_cur_hp, 12);
  Step(359);
  EXPECT_FALSE(battle->m_battle_end);
  Step();
  EXPECT_EQ(battle->m_result_type, EnumRPGBattleResult::Win);
}
