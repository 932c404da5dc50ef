/*
 * Builds a bomb by hand among five left units and checks that the first hit sets it off, harms
 * those in reach and does so once. Lay gives it a card before Init and registers it with the
 * battle last, when place and value are set.
 */
#include "cardbattle/sim/unit/LogicBossBomb.h"

#include "cardbattle/sim/battle/Battle.h"

namespace {

struct LogicBossBombTest : Battle {
  // As the buff does that lays it.
  LogicBossBomb* Lay(const Vector3Fix& place) {
    auto* bomb = battle->m_arena.New<LogicBossBomb>(battle.get());
    bomb->SetCard(battle->AddCharacterObject(Right()->m_card));
    bomb->m_card->type_id = 1000;
    bomb->Init();
    bomb->InitTargetDirection(false);
    bomb->StartFrameUpdate();
    bomb->SetPosition(place);
    bomb->SetBombValue(300, fp::_2);
    battle->add_new_character_object(bomb, false);
    return bomb;
  }
};

}  // namespace

TEST_F(LogicBossBombTest, GoesOffAtTheFirstHit) {
  SetUp("two_waves");
  for (int i = 0; i < 5; ++i) Left(i)->SetPosition(Vector3Fix(fp(i), fp::_0, fp::_0));
  LogicBossBomb* bomb = Lay(Vector3Fix(fp::_0, fp::_0, fp::_0));
  bomb->AddHP(10, Right(), true);
  EXPECT_EQ(bomb->DecreaseHP(1, Left(), EnumRPGBattleHudType::PhysicalDamage), 0);
  // The units stand at x = 0 to 4 and the bomb at 0 with a reach of 2. Those at 0 and 1 lose 300
  // of 6000; the one at exactly 2 loses nothing.
  const int32_t expected[] = {5700, 5700, 6000, 6000, 6000};  // its edge is out of reach
  for (int i = 0; i < 5; ++i) EXPECT_EQ(Left(i)->m_card->m_real_cur_hp, expected[i]) << i;
  EXPECT_TRUE(bomb->m_card->is_dead);
  EXPECT_TRUE(battle->m_cur_right_wave_character_object.empty());

  bomb->DecreaseHP(0, Right(), EnumRPGBattleHudType::PhysicalDamage);  // the buff's time is up
  EXPECT_EQ(Left()->m_card->m_real_cur_hp, 5700);
  Step(2);
  const int32_t frame = bomb->m_cur_frame;
  Step(2);
  EXPECT_EQ(bomb->m_cur_frame, frame);
}
