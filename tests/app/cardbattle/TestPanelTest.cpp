/*
 * Works the developers' battle panel by taps and keys and looks at what happens in the battle
 * behind it. The fixture plays the sample with both test flags on, waits until the panel has
 * appeared and keeps a reference to its node, below which the tests find the controls by path.
 * Tests that cast go through WaitUntilInRange first. After each test the log must hold no
 * exceptions, which is the only check for some of the buttons.
 */
#include "app/cardbattle/BattleGame.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/RPGBattleCard.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "devtools/ToolTest.h"
#include "devtools/gizmos/GizmoUtil.h"
#include "devtools/gizmos/Shapes.h"
#include "devtools/panels/BattlePanels.h"
#include "engine/controls/Toggle.h"
#include "engine/render/Lines.h"
#include "engine/render/RenderRecord.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"

using testing::IsEmpty;

namespace {

// The developers' panel in a sample battle.
struct BattleTestPanel : BattleGame {
  BattleTestPanel() {
    const Input input = Read("two_waves");
    input->is_test = input->isPvpTest = true;
    Play(input);
    StepUntil([] { return !Engine::Scene::FindAll<RPGBattleTestUI>().empty(); });
    panel = &Engine::Scene::FindAll<RPGBattleTestUI>()[0]->GetNode();
    world.Step(2);
  }
  void TearDown() override { EXPECT_THAT(Exceptions(), IsEmpty()); }

  void Tap(const std::string& path) { TapNode(world, panel->Find(path)); }
  // Looked up at each call, since the current wave on the right changes during the battle.
  static LogicCharacter& Enemy() { return *Battle().m_cur_right_wave_character->at(0); }
  static bool CastsUltimate(LogicCharacter& unit) {
    // The displayer's skill is read only while one is being played, and it has to be an active
    // one, so another skill in progress does not count.
    return unit.IsPlayingSkill() && unit.m_displayer->m_skill->IsActiveSkill();
  }
  void WaitUntilInRange() {
    // Both sides get endless health, so that nobody dies while they walk towards each other.
    Tap("scale_root_left/left/infinite_hp_switch_check_box");
    Tap("scale_root_right/right/infinite_hp_switch_check_box");
    StepUntil([] { return Hero().IsHaveTargetInRange() && Enemy().IsHaveTargetInRange(); });
    world.Step(25);
  }

  Engine::Ref<Engine::Node> panel;
};

TEST_F(BattleTestPanel, ShowsARowForEachUnitAndGoesWithTheBattle) {
  for (size_t row = 1; row <= 3; ++row) {
    const std::string name = "[" + std::to_string(row) + "]card_skill_root";
    // The panel has three rows for each side, and a row shows only if the wave has that many
    // units: with two units the third row is hidden.
    EXPECT_EQ(panel->Find("scale_root_left/left/" + name)->IsActive(),
              row <= Battle().m_cur_left_wave_character.size());
    EXPECT_EQ(panel->Find("scale_root_right/right/" + name)->IsActive(),
              row <= Battle().m_cur_right_wave_character->size());
  }
  EXPECT_THAT(Errors(), IsEmpty());
  Release();
  world.Step(2);
  // The reference compares equal to null once its node is destroyed, so this shows that the panel
  // went with the battle.
  EXPECT_EQ(panel, nullptr);
}

TEST_F(BattleTestPanel, InfiniteHealthIsGivenOnceAndItsBoxStaysChecked) {
  const std::string box = "scale_root_right/right/infinite_hp_switch_check_box";
  Tap(box);
  EXPECT_EQ(Enemy().m_card->m_real_max_hp, 10000000);
  EXPECT_LT(Hero().m_card->m_real_max_hp, 10000000);
  Enemy().m_card->m_real_cur_hp = 5000;
  Tap(box);
  // A second tap must not fill the health up again. The battle goes on meanwhile and may take some
  // away, hence at most 5000 and not exactly that.
  EXPECT_LE(Enemy().m_card->m_real_cur_hp, 5000);
  EXPECT_TRUE(panel->Find(box)->Get<Engine::Toggle>()->IsOn());
}

TEST_F(BattleTestPanel, AButtonForcesASkillWhichCanBeInterrupted) {
  WaitUntilInRange();
  ASSERT_FALSE(CastsUltimate(Hero()));
  Tap("scale_root_left/left/[1]card_skill_root/[1]skill_btn");
  EXPECT_TRUE(CastsUltimate(Hero()));
  Tap("scale_root/interrupt_btn");
  EXPECT_FALSE(CastsUltimate(Hero()));
  // Nothing is compared after the reload. The hundred steps give it time to throw, which TearDown
  // would find.
  Tap("scale_root/load_config_btn");
  world.Step(100);
}

TEST_F(BattleTestPanel, TheKeysActOnTheChosenSide) {
  WaitUntilInRange();
  Tap("scale_root/change_player_btn");
  PressKey(world, Engine::Key('2'));
  EXPECT_TRUE(CastsUltimate(Enemy()));
  EXPECT_FALSE(CastsUltimate(Hero()));
}

TEST_F(BattleTestPanel, SwitchesTheArenasAutoModeAndTheSkillSpeed) {
  // The mode starts switched off, so the first tap turns it on and the second off again.
  for (const bool isAuto : {true, false}) {
    Tap("scale_root/pvp_auto_btn");
    EXPECT_EQ(Battle()._mIsPvpTestAuto, isAuto);
    EXPECT_EQ(LabelText(panel, "scale_root/pvp_auto_btn/load_config_lb"), isAuto ? "竞技场\n自动" : "竞技场\n手动");
  }
  panel->Add<ChangeSkillSpeed>();
  world.Step();
  EXPECT_THAT(GuiTexts(), testing::ElementsAre("加速0%", "加速50%", "加速100%", "减速50%", "减速100%"));
  ClickGui(world, "减速50%");
  // Speeds count in ten-thousandths, so half as slow is -5000, and the button changes only the
  // left side.
  EXPECT_EQ(Hero().m_card->m_accelerate_skill, -5000);
  EXPECT_EQ(Enemy().m_card->m_accelerate_skill, 0);
}

TEST_F(BattleTestPanel, RangesAreDrawnThroughTheBattlesCamera) {
  Lua("GizmoUtil.DrawEllipse(Engine.Vector3(1, 0, 2), 3, 2, false, false)");
  // The axis is given in the battle's units and multiplied in fixed point before it becomes a
  // float. The test has to calculate in the same order for the two to be exactly equal.
  EXPECT_EQ(Engine::Scene::FindAll<Gizmo::EllipseGizmo>().at(0)->a, (fp(3) * Battle().GetUnitLength()).AsFloat());
  Engine::RenderRecord::Begin();
  world.Step();
  EXPECT_GE(Engine::Lines::Drawn().size(), 360u);

  Battle().mInput->is_test = false;
  Lua("GizmoUtil.DrawEllipse(Engine.Vector3(), 1, 1, false, false) GizmoUtil.DrawRectangle(Engine.Vector3(), 1, 1)");
  EXPECT_EQ(World::CountOf<Gizmo::BaseGizmo>(), 2);
  // Forty steps of 0.05 are two seconds, after which the shapes have gone by themselves.
  world.Step(40, 0.05);
  EXPECT_EQ(World::CountOf<Gizmo::BaseGizmo>(), 0);
}

}  // namespace
