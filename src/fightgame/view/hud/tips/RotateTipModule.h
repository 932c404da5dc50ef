#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/values/Callback.h"
#include "fightgame/view/hud/FightListeners.h"
#include "fightgame/view/panels/Widget.h"

namespace MavoGame {

class CMonster;
class UIPanelRotateTip;

// The module of the tip panel. It passes the stage's boss events and the calls of stage and scripts on to the screen,
// and drops them until that has loaded. The bar stays with one boss until that is dead.
class RotateTipModule final : public Widget {
 public:
  RotateTipModule();
  // Makes a module, for LayoutMgr.Register.
  static std::shared_ptr<Widget> CreateLogicModule() { return std::make_shared<RotateTipModule>(); }
  static RotateTipModule* Registered();  // LayoutMgr's, or null

  void Init() override;

  // Says that the player has gained so many of a thing, by its icon's name.
  void ShowGetAward(std::string type, int32_t count);
  // Shows a text with the icon of that name.
  void ShowGetAward(std::string type, std::string msg);
  // Has no effect.
  void ShowTips(std::string_view /*text*/) {}
  void ShowWarning(bool toshow);  // the flash of a hit
  // Slides in the banner that enemies come. With `clickToHide` a tap starts the fight. It pauses nothing.
  void ShowEnemyWarning(bool clickToHide);
  // Slides the banner out, without starting the fight.
  void HideEnemyWarning();
  // Shows the banner that a boss comes, with its alarm. With `stopGame` a tap starts the fight. It pauses nothing.
  void ShowBossWarning(bool stopGame);
  // Ends the banner that a boss comes and its alarm as a tap does, but never starts the fight.
  void HideBossWarning();
  // Lets a tap end the banner that a boss comes.
  void ShowBossWarningTapScreen();
  // Slides in the bar with the boss's HP; nothing before there is a boss.
  void ShowBossHP();

  // The events' handlers. A payload of another kind changes nothing on the screen.
  void OnBossCreate(const Engine::Value& obj);   // the monster, or its row's id
  void RefreshBossHP(const Engine::Value& obj);  // its uid
  // Has no effect: the bar leaves when the HP are 0.
  void OnBossDead(const Engine::Value& /*obj*/) {}
  void ShowBossCastSlider(const Engine::Value& obj);  // seconds
  // Hides the bar of the boss's skill.
  void InterruptBossCast(const Engine::Value& obj);

  static void Describe(Engine::TypeInfo<RotateTipModule>& type);

  Engine::Ref<UIPanelRotateTip> m_ui;
  bool isBossCreate = false;
  Engine::Callback<bool()> CheckShowBossHP;  // asks the scripts whether a new boss's bar shows at once

 private:
  const CMonster* LivingBoss(int64_t uid) const;  // null when that is none
  void ShowBoss(const CMonster& boss);

  int64_t m_bossUid = 0;  // whose bar it is; 0 when the scripts have named a row
  FightListeners m_listeners;
};

}  // namespace MavoGame
