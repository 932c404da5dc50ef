/*
 * Test controls for card battles and floating texts. RPGBattleTestUI turns keys and clicks into
 * calls on TestTools or the battle, and reads the side, unit and skill of a button from the names
 * of the nodes around it. ClickMessage carries a click from a button up to the component that
 * handles it. ChangeSkillSpeed writes to the cards of the left side's units, and HudTestController
 * works on text components alone.
 */
#include "devtools/panels/BattlePanels.h"

#include <cstdlib>
#include <utility>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/RPGBattleCard.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/unit/LogicCharacter.h"
#include "cardbattle/view/stage/TestTools.h"
#include "core/scene/NodeWork.h"
#include "devtools/Controls.h"
#include "devtools/gizmos/GizmoUtil.h"
#include "engine/device/Input.h"
#include "engine/kit/KitHudText.h"
#include "engine/render/Gui.h"
#include "engine/scene/Node.h"
#include "engine/values/Format.h"
#include "ui/root/paths/Names.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"

using Engine::Input;
using Engine::Key;
using Engine::Node;
namespace TestTools = CardView::TestTools;

namespace {

constexpr int32_t kUnitsOnPanel = 3;
constexpr int32_t kSkillKeys = 5;  // the normal attack, then four skills

// A button under neither side's root counts as the enemy's.
bool IsOnLeftSide(const Node& button) {
  // The search begins at the parent, and the nearest node named "left" or "right" decides.
  for (const Node* node = button.Parent(); node; node = node->Parent()) {
    if (node->Name() == "left" || node->Name() == "right") return node->Name() == "left";
  }
  return false;
}

}  // namespace

void RPGBattleTestUI::OnStart() {
  TestTools::SetTestMode();
  ShowSide(true);
  ShowSide(false);
}

void RPGBattleTestUI::ShowSide(bool isLeft) {
  Node* root = GetNode().Find(isLeft ? "scale_root_left/left" : "scale_root_right/right");
  if (!root) return;
  SideOf(isLeft).infiniteHpBox = root->Find("infinite_hp_switch_check_box");
  size_t units = 0;
  if (const LogicBattleManager* battle = LogicBattleManager::__Instance()) {
    // The count stays 0 without a battle, which hides every skill root.
    units = isLeft ? battle->m_cur_left_wave_character.size() : battle->GetRightCharacters(true, true).size();
  }
  for (int32_t number = 1; number <= kUnitsOnPanel; ++number) {
    // With two units, roots 1 and 2 are shown and 3 is hidden. The comparison is between a signed
    // and an unsigned number, which std::cmp_less_equal handles without conversion errors.
    SetActiveSelf(root->Find(MVUI::SetParams("card_skill_root", {number})), std::cmp_less_equal(number, units));
  }
}

void RPGBattleTestUI::OnFrame() {
  for (int32_t key = 0; key < kSkillKeys; ++key) {
    // Key 1 gives skill -1, the normal attack, and keys 2 to 5 give skills 0 to 3. The return
    // limits a frame to one skill, that of the lowest key pressed.
    if (Input::WentDown(Key('1' + key))) return TestTools::ForceCastSkill(0, key - 1, isPlayer);
  }
}

void RPGBattleTestUI::OnSkillBtnClicked(Node& button) {
  if (!button.Parent()) return;
  const std::vector<int32_t> skill = MVUI::GetParams(button.Name()), unit = MVUI::GetParams(button.Parent()->Name());
  // Names count from 1 and ForceCastSkill from 0. A button "[2]..." below "[3]card_skill_root"
  // casts skill 1 of unit 2. A name without a number makes the click do nothing.
  if (!skill.empty() && !unit.empty()) TestTools::ForceCastSkill(unit[0] - 1, skill[0] - 1, IsOnLeftSide(button));
}

void RPGBattleTestUI::OnInfiniteHpCheckBoxClicked(Node& button) {
  const bool isLeft = IsOnLeftSide(button);
  Side& side = SideOf(isLeft);
  // The flag is set by the first click and not cleared here. Later clicks skip the call but still
  // set the box to checked, so it cannot drift from the flag.
  if (!std::exchange(side.hasInfiniteHp, true)) TestTools::SetAllCharacterInfiniteHP(isLeft);
  DevTools::SetChecked(side.infiniteHpBox, side.hasInfiniteHp);
}

void RPGBattleTestUI::OnLoadConfigBtnClicked() {
  RPGBattleSkillShowModel::InitSkillShow(true, false);
  RPGBattleSkillShowModel::InitBuffEffect(true, false);
}

void RPGBattleTestUI::OnDrawBtnClicked() {
  GizmoUtil::CanDraw = !GizmoUtil::CanDraw;
}

void RPGBattleTestUI::OnInterruptBtnClicked() {
  TestTools::RunOnBattle([](LogicBattleManager& battle) {
    for (LogicCharacter* unit : CharacterList(battle.m_cur_left_wave_character)) unit->Interrupt();
    for (LogicCharacter* unit : battle.GetRightCharacters(true, false)) unit->Interrupt();
  });
}

void RPGBattleTestUI::OnPvpAutoBtn() {
  const Engine::Ref<Node> label = GetNode().Find("scale_root/pvp_auto_btn/load_config_lb");
  TestTools::RunOnBattle([label](LogicBattleManager& battle) {
    if (!battle.mIsPvpTest) return;
    battle.SetPvpTestAuto(!battle._mIsPvpTestAuto);
    // Reads the flag again after the change, so the label shows the mode the battle is really in.
    DevTools::SetLabel(label, battle._mIsPvpTestAuto ? "竞技场\n自动" : "竞技场\n手动");
  });
}

// Climbs from the button's parent until a node accepts the message; the button's own node is not
// asked. If no node accepts it, the click has no effect.
void DevTools::ClickMessage::OnPointerClick(Engine::PointerEvent&) {
  Node* receiver = GetNode().Parent();
  while (receiver && !receiver->Send(method, &GetNode())) receiver = receiver->Parent();
}

void ChangeSkillSpeed::OnGui() {
  for (const int32_t stage : Stages) {
    // The word carries the sign, so the number is shown without it: 5000 reads as 50% faster,
    // -10000 as 100% slower. The stage itself is stored unchanged.
    if (!Engine::Gui::Button(Engine::Format("{0}{1}%", stage >= 0 ? "加速" : "减速", std::abs(stage / 100)))) continue;
    const LogicBattleManager* battle = LogicBattleManager::__Instance();
    // Continuing rather than returning lets the remaining buttons still be drawn in this pass.
    if (!battle) continue;
    for (LogicCharacter* unit : battle->m_cur_left_wave_character) unit->m_card->m_accelerate_skill = stage;
  }
}

void HudTestController::OnStart() {
  // The texts are collected once, so those added below the node later are not reached. OnFrame
  // tests each reference before use because a text may be gone by then.
  for (auto* text : GetNode().GetAllBelow<Engine::KitHudText>()) m_kitTexts.emplace_back(text);
  for (auto* text : GetNode().GetAllBelow<HUDTextRpgBattle>()) m_battleTexts.emplace_back(text);
}

void HudTestController::OnFrame() {
  constexpr const char* kNumber = "-233";
  constexpr int32_t kHudLayer = 2;
  if (Input::WentDown(Key::Space)) {
    for (Engine::KitHudText* text : m_kitTexts) {
      if (text) text->Add(kNumber, Engine::Colour::White, 0);
    }
  }
  if (Input::WentDown(Key('r'))) {
    // Puts each new entry at the origin of its parent.
    const auto centre = [](Node* entry) { entry->SetLocalPosition({}); };
    for (HUDTextRpgBattle* text : m_battleTexts) {
      if (text) text->Add(" ", kNumber, Engine::Colour::White, 0, kHudLayer, centre, true, nullptr, 0);
    }
  }
}
