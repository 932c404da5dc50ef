/*
 * Checks the lists of units in a running battle and the questions that are answered from them.
 * Copies enter the list beside their source and leave it when a wave is cleared, and removed units
 * must vanish from the living, the dead and the stepping alike. The other tests cover movement,
 * cooldowns, rest, energy and the camera.
 */
#include "cardbattle/sim/battle/Battle.h"

namespace {

struct UnitListsTest : Battle {
  UnitListsTest() { Start("two_waves"); }
};

}  // namespace

TEST_F(UnitListsTest, ACopyStandsBesideItsSource) {
  const Vector3Fix place(fp(1), fp::_0, fp(1));
  LogicCharacter* source = Right(1);
  source->m_card->m_soldier_factor = fp::_2;
  // The copy goes in right behind its source, takes the next id, 15, and keeps the source's attack
  // point although it stands elsewhere.
  LogicCharacter* copy = battle->AddCharacter(source, place);
  EXPECT_EQ(Right(2), copy);
  EXPECT_EQ(copy->m_card->type_id, source->m_card->type_id);
  EXPECT_EQ(copy->m_card->id, 15);
  EXPECT_EQ(copy->m_card->m_soldier_factor, fp::_2);
  EXPECT_EQ(copy->GetPosition(), place);
  EXPECT_EQ(copy->m_pos_dic.At(EnumCharacterState::AttackPoint), source->m_pos_dic.At(EnumCharacterState::AttackPoint));
  EXPECT_TRUE(copy->m_card->m_normal_attack->m_start_cd);

  battle->ClearWaveEndToClearCharacters();
  EXPECT_EQ(battle->m_cur_right_wave_character->size(), 5u);
}

TEST_F(UnitListsTest, ARemovedUnitIsGoneEverywhere) {
  Step(2);
  LogicCharacter* enemy = Right(0);
  Kill(enemy);
  EXPECT_EQ(battle->m_cur_wave_die_character, CharacterList{enemy});
  battle->RemoveCharacter(enemy);
  EXPECT_TRUE(battle->m_cur_wave_die_character.empty());
  EXPECT_NE(Right(0), enemy);
  // One frame may pass before the count is taken; from then on it must stand still. The unit is
  // read after its removal, so it has to stay in memory.
  Step();
  const int32_t steps = enemy->m_cur_frame;
  Step();
  EXPECT_EQ(enemy->m_cur_frame, steps);
}

TEST_F(UnitListsTest, AUnitKeepsClearOfItsTeammatesAndInReachOfItsEnemy) {
  const auto at = [](int32_t x, int32_t z) { return Vector3Fix(fp(x), fp::_0, fp(z)); };
  for (int i = 0; i < 5; ++i) Left(i)->SetPosition(at(-10 - 4 * i, 0));
  for (int i = 0; i < 5; ++i) Right(i)->SetPosition(at(20 + i, 0));
  LogicCharacter* unit = Left(0);
  EXPECT_FALSE(battle->JudgeCanMove(unit, at(-14, 0)));  // a teammate's area
  EXPECT_TRUE(battle->JudgeCanMove(unit, at(-10, 0)));   // its own
  // The nearest enemy is 30 away, so leaving is allowed. Once one stands at -9, a move to 10 would
  // leave its reach and is refused, while -8 is not.
  EXPECT_TRUE(battle->JudgeCanMove(unit, at(30, 0)));
  Right(0)->SetPosition(at(-9, 0));
  EXPECT_FALSE(battle->JudgeCanMove(unit, at(10, 0)));
  EXPECT_TRUE(battle->JudgeCanMove(unit, at(-8, 0)));
}

TEST_F(UnitListsTest, OnlyTheFirstHeroStartsTheCooldowns) {
  EXPECT_FALSE(battle->IsFirstEnterAttackStatePlayer(Right(0)));
  // The call has an effect: the first hero who asks uses up the answer, so the order matters. The
  // enemy before didn't.
  EXPECT_TRUE(battle->IsFirstEnterAttackStatePlayer(Left(3)));
  EXPECT_FALSE(battle->IsFirstEnterAttackStatePlayer(Left(0)));
}

TEST_F(UnitListsTest, ARestedUnitGoesOnToFight) {
  Step(2);
  Left()->SwitchState(EnumCharacterState::Alert);
  LogicBattleManager::RestSecondThenFindTarget(Left(), *battle->mLogicFrameTimer);
  // The rest lasts 40 frames: 39 change nothing, the next one ends it.
  Step(39);
  EXPECT_EQ(Left()->m_cur_state, EnumCharacterState::Alert);
  Step();
  EXPECT_EQ(Left()->m_cur_state, EnumCharacterState::FindTarget);
}

TEST_F(UnitListsTest, AllHeroesNeedFullEnergy) {
  for (LogicCharacter* hero : battle->m_cur_left_wave_character)
    hero->m_card->m_cur_energy = hero->m_card->m_max_energy;
  EXPECT_TRUE(battle->CheckAllCanCastSkill());
  --Left(4)->m_card->m_cur_energy;
  EXPECT_FALSE(battle->CheckAllCanCastSkill());
}

TEST_F(UnitListsTest, TheCameraCentresOnTheCurrentWave) {
  EXPECT_EQ(battle->GetCameraCenterX(), battle->m_map_model.m_camera_pos_x[0] + fp::half);
  KillAll(*battle->m_cur_right_wave_character);
  EXPECT_EQ(battle->GetCameraCenterX(), battle->m_map_model.m_camera_pos_x[1] + fp::half);
}
