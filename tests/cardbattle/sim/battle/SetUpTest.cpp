/*
 * Checks what a battle makes of its input before the first frame, and how a single enemy is added
 * later. Most tests change the data that was read, let SetUp build cards and characters from it,
 * and look at the result without a step. Input that can't make a battle is refused with a logged
 * reason. An enemy that joins a running battle goes through SpawnCharacter and is refused in the
 * same manner.
 */
#include "cardbattle/sim/battle/Battle.h"
#include "support/LogCapture.h"

namespace {

struct SetUpTest : Battle {
  static constexpr int kStartHealth = 28, kStartEnergy = 38;
};

}  // namespace

TEST_F(SetUpTest, MakesTheUnitsOfAllWaves) {
  SetUp("two_waves", [](RPGBattleInput& input) {
    // Player 4 now has slot 1, and players 0 and 3 share slot 5. Sorting by slot gives 4, 1, 2,
    // and the tie keeps the order of the input: 0, 3. The fifteen units take the ids 0 to 14, so
    // 15 is next.
    std::swap(input.players[0].m_pos, input.players[4].m_pos);
    input.players[3].m_pos = 5;
  });
  EXPECT_EQ(battle->CardID(), 15);
  std::vector<int32_t> cards;
  for (const LogicCharacter* unit : battle->m_cur_left_wave_character) cards.push_back(unit->m_card->id);
  EXPECT_EQ(cards, (std::vector<int32_t>{4, 1, 2, 0, 3}));  // by slot, then in the order of the input
  ASSERT_EQ(battle->m_right_character.size(), 2u);
  EXPECT_EQ(battle->m_cur_right_wave_character, &battle->m_right_character[0]);
  EXPECT_EQ(battle->m_right_character[1].size(), 5u);
  EXPECT_EQ(battle->CurrentFrame(), 0);
}

TEST_F(SetUpTest, AUnitWithoutHealthHasACardOnly) {
  SetUp("two_waves", [](RPGBattleInput& input) { input.players[2].a[kStartHealth] = 0; });
  EXPECT_EQ(battle->m_left_card.size(), 5u);
  EXPECT_EQ(battle->m_cur_left_wave_character.size(), 4u);
}

TEST_F(SetUpTest, SomeTypesOfBattleReadMoreOfAnEnemy) {
  const auto change = [](EnumRPGBattleType type) {
    return [type](RPGBattleInput& input) {
      input.battle_type = static_cast<int32_t>(type);
      RPGBattleDataStruct& enemy = input.enemies[0].monster_list[0];
      // Made long enough for index 43, which is written below. Campaign takes the energy and
      // ignores the 3; UndergroundCardBattle does the reverse.
      enemy.a.resize(44);
      enemy.a[kStartEnergy] = 300;
      enemy.a[43] = 3;
    };
  };
  SetUp("two_waves", change(EnumRPGBattleType::Campaign));
  EXPECT_EQ(Right()->m_card->m_cur_energy, 300);
  EXPECT_FALSE(Right()->m_card->IsUndergroundBoss());
  SetUp("two_waves", change(EnumRPGBattleType::UndergroundCardBattle));
  EXPECT_EQ(Right()->m_card->m_cur_energy, 0);
  EXPECT_TRUE(Right()->m_card->IsUndergroundBoss());
}

TEST_F(SetUpTest, InATitanBattleEverybodyIsATitan) {
  SetUp("two_waves", [](RPGBattleInput& input) {
    input.battle_type = static_cast<int32_t>(EnumRPGBattleType::AVATitan);
    input.players.resize(1);
    input.enemies.resize(1);
    input.enemies[0].monster_list.resize(1);
    for (RPGBattleDataStruct* unit : {&input.players[0], &input.enemies[0].monster_list[0]}) {
      unit->a[0] = 3002;
      unit->skill_id_list.clear();
    }
  });
  EXPECT_TRUE(Left()->m_card->is_titan);
  EXPECT_TRUE(Right()->m_card->is_titan);
  // The flag is also written back into the input that the battle keeps.
  EXPECT_TRUE(battle->mInput->players[0].is_titan);
}

TEST_F(SetUpTest, RefusesWhatIsNoBattle) {
  const std::pair<std::function<void(RPGBattleInput&)>, const char*> cases[] = {
      {[](RPGBattleInput& input) { input.players.clear(); }, "players has 0 entries, not 1"},
      {[](RPGBattleInput& input) { input.battle_type = 13; }, "no map for battle_type 13"},
      {[](RPGBattleInput& input) { input.enemies[0].monster_list[0].m_pos = 6; },
       "enemies[0].monster_list[0].m_pos is 6, but there are 5 slots"},
  };
  for (const auto& [change, reason] : cases) {
    auto input = Read("duel");
    change(*input);
    LogCapture log;
    LogicBattleManager refused;
    EXPECT_FALSE(refused.action_init_battle(input, ""));
    EXPECT_TRUE(log.Has(Engine::LogType::Error, std::string("The battle cannot be set up: ") + reason));
    EXPECT_FALSE(refused.m_has_inited);
    // A refusal leaves the manager usable: the same object accepts valid input afterwards.
    EXPECT_TRUE(refused.action_init_battle(Read("duel"), ""));
  }
}

TEST_F(SetUpTest, AnEnemyJoinsARunningBattle) {
  Start("duel");
  RPGBattleSpawnCharacter request;
  request.monster = battle->mInput->enemies[0].monster_list[0];
  battle->SpawnCharacter(request);
  ASSERT_EQ(battle->m_cur_right_wave_character->size(), 2u);
  const RPGBattleCard& card = *Right(1)->m_card;
  EXPECT_EQ(card.m_soldier_factor, fp::_1);
  // At 60 frames a second 0.6 s would be 36 frames; the slightly smaller value gives 35.
  EXPECT_EQ(card.m_normal_attack->m_cur_cd, 35);  // the second delay of the sequence: 0.6 s, which is a little less
  EXPECT_TRUE(card.m_normal_attack->m_start_cd);
  EXPECT_EQ(Right(1)->GetPosition(), Right(0)->GetPosition());
  EXPECT_EQ(Right(1)->m_cur_state, EnumCharacterState::FindTarget);

  // Too few values for a unit, so the request is logged once and the side keeps its two members.
  request.monster.a.resize(10);
  LogCapture log;
  battle->SpawnCharacter(request);
  EXPECT_EQ(battle->m_cur_right_wave_character->size(), 2u);
  EXPECT_EQ(log.Texts(Engine::LogType::Error).size(), 1u);
}
