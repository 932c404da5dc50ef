#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class KitHudText;
}
class HUDTextRpgBattle;

// The panel that a card battle loads when its input says `is_test`. Its keys and buttons force skills, give a side
// infinite health and interrupt units. Without a battle they do nothing.
//
//   scale_root_left/left, scale_root_right/right
//     infinite_hp_switch_check_box
//     [1]card_skill_root to [3]card_skill_root     one for each unit, with a button "[n]..." for its skill n
//   scale_root/pvp_auto_btn/load_config_lb
class RPGBattleTestUI final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleTestUI>& type);

  bool isPlayer = true;  // the side whose first unit the keys 1 to 5 act on

  void OnChangePlayerBtnClicked() { isPlayer = !isPlayer; }
  void OnSkillBtnClicked(Engine::Node& button);
  // Gives the units that are now on the side of the button ten million health; units of later waves have their own.
  // Only the first click for a side counts.
  void OnInfiniteHpCheckBoxClicked(Engine::Node& button);
  void OnLoadConfigBtnClicked();
  void OnDrawBtnClicked();
  void OnInterruptBtnClicked();
  void OnPvpAutoBtn();

  void OnStart() override;
  void OnFrame() override;

 private:
  struct Side {
    Engine::Ref<Engine::Node> infiniteHpBox;
    bool hasInfiniteHp = false;
  };
  Side& SideOf(bool isLeft) { return isLeft ? m_left : m_right; }
  void ShowSide(bool isLeft);

  Side m_left, m_right;
};

namespace DevTools {

// Binds a button in a template: a click calls the method on the nearest node above that has it, with the button's node
// as argument. A Button's stored calls cannot tell which button was clicked.
class ClickMessage final : public Engine::Component, public Engine::PointerClickHandler {
 public:
  static void Describe(Engine::TypeInfo<ClickMessage>& type);

  std::string method;

  void OnPointerClick(Engine::PointerEvent& event) override;
};

}  // namespace DevTools

// Buttons that speed up or slow down the skills of the player's units.
class ChangeSkillSpeed final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ChangeSkillSpeed>& type);

  std::vector<int32_t> Stages = {0, 5000, 10000, -5000, -10000};  // hundredths of a percent

  void OnGui() override;
};

// Pops a number on the floating texts below its node: Space on those of the older kit, R on those of the card battle.
class HudTestController final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<HudTestController>& type);

  void OnStart() override;
  void OnFrame() override;

 private:
  std::vector<Engine::Ref<Engine::KitHudText>> m_kitTexts;
  std::vector<Engine::Ref<HUDTextRpgBattle>> m_battleTexts;
};
