/*
 * Follows units as they walk, are pushed, thrown up or stunned, spread out after a wave and follow
 * a friend. The tests set flags and places directly, step the battle and compare exact positions,
 * which works because coordinates are fixed-point numbers. Walking belongs to the unit's state,
 * while Move and BlowedUp put another movement in its place. Several tests check that the unit
 * returns to its own course after that.
 */
#include "cardbattle/sim/RecordingView.h"
#include "cardbattle/sim/battle/Battle.h"

using enum EnumCharacterState;
using enum EnumLogicMovePathType;

namespace {

struct UnitMovesTest : Battle {
  static Vector3Fix At(int32_t x, int32_t z) { return {fp(x), fp::_0, fp(z)}; }
};

}  // namespace

TEST_F(UnitMovesTest, AStunnedSideComesToFightWhenItIsFree) {
  Start("two_waves");
  // A copy, so that the same units are stunned, freed and checked whatever happens to the battle's
  // list.
  const CharacterList left = battle->m_cur_left_wave_character;
  for (LogicCharacter* unit : left) unit->m_card->round_buff_impact.is_dizzy = true;
  const Vector3Fix start = Left()->GetPosition();
  Step(50);
  EXPECT_EQ(Left()->GetPosition(), start);
  for (LogicCharacter* unit : left) unit->m_card->round_buff_impact.is_dizzy = false;
  Step(2);
  EXPECT_NE(Left()->GetPosition(), start);
  Step(120);
  for (LogicCharacter* unit : left) EXPECT_EQ(unit->m_cur_state, Attack);
}

TEST_F(UnitMovesTest, AUnitThatIsHeldOnItsWayWalksOn) {
  Start("two_waves");
  Step(20);
  LogicCharacter* unit = Left();
  ASSERT_EQ(unit->m_cur_state, AttackPoint);
  const Vector3Fix place = unit->GetPosition();
  unit->m_card->round_buff_impact.is_dizzy = true;
  unit->StopByControlled(true);
  Step(20);
  EXPECT_EQ(unit->GetPosition(), place);
  // The push works on a stunned unit too. Half a second is 30 frames, so it stands at (-4, 1) when
  // they are over, and then it walks on to its own place at (-2, 0).
  unit->Move(At(-4, 1), fp::_0_50, Linear, true, nullptr);
  unit->m_card->round_buff_impact.is_dizzy = false;
  Step(30);
  EXPECT_EQ(unit->GetPosition(), At(-4, 1));
  while (unit->m_cur_state == AttackPoint) Step();
  EXPECT_EQ(unit->m_cur_state, FindTarget);
  EXPECT_EQ(unit->GetPosition(), At(-2, 0));
}

TEST_F(UnitMovesTest, UnitsNeverWalkBackIntoAFight) {
  // SetUp without Start leaves time to place the two units before the wave begins.
  SetUp("two_waves");
  Left()->SetPosition(At(0, 3));
  Right()->SetPosition(At(1, 3));
  battle->FirstStartCurWave();
  for (LogicCharacter* unit : {Left(), Right()}) {
    const fp x = unit->GetPosition().x;
    // Both attack points lie behind the units: -5 for the left one at x = 0, and 5 for the right
    // one at x = 1. Each must keep its x and walk straight from z = 3 to 0.
    unit->m_pos_dic[AttackPoint] = At(unit == Left() ? -5 : 5, 0);
    bool has_arrived = false;
    unit->SwitchState(AttackPoint);
    unit->DoMove([&](LogicCharacter*) { has_arrived = true; }, nullptr, false, EnumWalkActionType::Walk);
    // Drives the movement alone, so nothing else in the battle can act on the unit.
    for (int frame = 0; frame < 200 && !has_arrived; ++frame) unit->m_move_obj->FrameUpdate();
    EXPECT_EQ(unit->GetPosition(), Vector3Fix(x, fp::_0, fp::_0));
  }
}

TEST_F(UnitMovesTest, AForcedMoveHoldsTheUnitUntilItEnds) {
  Start("two_waves");
  Step(70);
  LogicCharacter* unit = Left();
  const auto push = [&](std::function<void()> complete) {
    return unit->Move(At(-3, 0), fp::_0_50, Linear, true, std::move(complete));
  };
  bool has_arrived = false;
  ASSERT_TRUE(push([&] { has_arrived = true; }));
  EXPECT_TRUE(unit->m_card->Controlled());
  Step(31);
  EXPECT_TRUE(has_arrived);
  EXPECT_FALSE(unit->m_card->Controlled());

  push(nullptr);
  push(nullptr);  // the second one goes on
  EXPECT_TRUE(unit->m_card->Controlled());
  // Two pushes must not add up to two holds: one movement that replaces them sets the unit free.
  unit->BlowedUp(fp::_0_50);  // whatever takes its place
  EXPECT_FALSE(unit->m_card->Controlled());
  push(nullptr);
  unit->StopCurMove();
  EXPECT_FALSE(unit->m_card->Controlled());
}

TEST_F(UnitMovesTest, SomeUnitsCannotBeMoved) {
  RecordingView view;
  Start("duel", [](RPGBattleInput& input) { input.skip_show = false; });
  BSMBuffImpact& impact = Left()->m_card->round_buff_impact;
  // Immunity refuses the forced move, whose fourth argument is true, and lets the other pass.
  // m_cant_move refuses that one as well, and being a boss is enough to refuse a forced one.
  impact.is_immune_controll_debuff = true;
  EXPECT_FALSE(Left()->Move(At(0, 0), fp::_1, Linear, true, nullptr));
  EXPECT_TRUE(Left()->Move(At(0, 0), fp::_1, Linear, false, nullptr));
  impact.m_cant_move = true;
  EXPECT_FALSE(Left()->Move(At(0, 0), fp::_1, Linear, false, nullptr));
  Right()->m_card->is_boss = true;
  EXPECT_FALSE(Right()->Move(At(0, 0), fp::_1, Linear, true, nullptr));
}

TEST_F(UnitMovesTest, AKnockedUpUnitComesDownWhereItStood) {
  Start("duel");
  Step(2);
  std::vector<fp> heights;
  Left()->BlowedUp(fp::_1);
  for (int frame = 0; frame < 61; ++frame) {
    Step();
    heights.push_back(Left()->GetPosition().y);
  }
  EXPECT_EQ(Left()->GetPosition(), At(-2, 0));
  // The top of the flight is at 0.5. Heights are read once a frame, so the highest reading may lie
  // a little below it.
  EXPECT_GE(*std::ranges::max_element(heights), fp::_0_50 - fp::_0_01);
}

TEST_F(UnitMovesTest, CrowdedUnitsSpreadAfterAWave) {
  Start("two_waves");
  Step(2);
  LogicCharacter* unit = Left(0);
  for (int i = 0; i < 5; ++i) {
    Left(i)->StopCurMove();
    Left(i)->SetPosition(At(0, 2 * i));
  }
  // Unit 1 stands 0.1 below unit 0, and the others at z = 4, 6 and 8. With the way down shut, unit
  // 0 moves up by one, to 11.
  unit->SetPosition(At(0, 10));
  Left(1)->SetPosition(At(0, 10) - Vector3Fix(fp::_0, fp::_0, fp::_0_10));  // so there is no way down
  KillAll(*battle->m_cur_right_wave_character);
  while (unit->m_cur_state != InAdjust) Step();
  while (unit->m_cur_state == InAdjust) Step();
  EXPECT_EQ(unit->m_cur_state, WaveOrBattleEnd);
  EXPECT_EQ(unit->GetPosition(), At(0, 11));
  while (battle->m_wave_end) Step();
  // Compares by the order of the states in the enum: the unit must be past MoveAlertPos.
  EXPECT_GT(unit->m_cur_state, MoveAlertPos);
}

TEST_F(UnitMovesTest, AUnitFollowsItsFriend) {
  Start("two_waves");
  Step(100);
  LogicCharacter *unit = Left(2), *leader = Left(0);
  // A muted unit starts no new cast, which would keep it from leaving to follow.
  for (RPGBattleSkill* skill : unit->m_all_passive_skill_list) skill->m_muted_num = 1;
  while (unit->IsPlayingSkill()) Step();
  unit->m_card->round_buff_impact.follow_target = leader;
  Step(30);
  EXPECT_EQ(unit->m_cur_state, Attack);
  Step(2);
  EXPECT_EQ(unit->m_cur_state, Follow);
  while (unit->m_cur_state == Follow) Step();
  EXPECT_EQ(unit->m_cur_state, Attack);
  const Vector3Fix way = unit->GetPosition() - leader->GetPosition();
  // The follower ends 1.5 to the left of its leader and 1 lower in z, give or take 0.1.
  EXPECT_LE(fixmath::Abs(way.x + fp(3) / fp(2)), fp::_0_10);  // on its left
  EXPECT_LE(fixmath::Abs(way.z + fp::_1), fp::_0_10);
}
