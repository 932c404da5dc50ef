#pragma once

#include <cstdint>
#include <string_view>

#include "fightgame/view/hud/FightListeners.h"
#include "fightgame/view/hud/tips/BossBar.h"
#include "fightgame/view/hud/tips/ItemTips.h"
#include "fightgame/view/panels/UIBase.h"

namespace Engine {
class Button;
}

namespace MavoGame {

// The screen of the fight's short notices. It has the red flash of a hit and the two warning banners itself, and the
// item tips and the boss's bar from its bases. A tap on a banner can start the fight.
class UIPanelRotateTip final : public UIBase, public ItemTips, public BossBar {
 public:
  UIPanelRotateTip() : BossBar(static_cast<UIBase&>(*this)) {}

  void Init() override;
  bool InitDynamicText() override;
  void UnInitData() override;
  void OnFrame() override;

  // Has no effect.
  void ShowTips(std::string_view /*text*/) {}
  // Lets the screen's edge flash red for a moment, as when the hero is hit; false ends it.
  void ShowOnHitWarning(bool toshow);

  // Slides in the banner that enemies come. With `clickToHide` a tap on it starts the fight. It pauses nothing.
  void ShowEnemyWarning(bool clickToHide);
  // Slides the banner out, without starting the fight.
  void HideEnemyWarning();
  void OnClickScreen();            // hides the banner, then starts the fight
  void OnTweenValue(float value);  // the banner's slide, from 0 to 1
  Engine::Node* EnemyWarning() const { return m_EnemyWarning; }

  void ShowBossWarning(bool stopGame);  // with stopGame it can be tapped, which starts the fight
  // Lets a tap end the banner that a boss comes.
  void ShowBossWarningTapScreen();
  // Ends the banner that a boss comes and its alarm as a tap does, but never starts the fight.
  void HideBossWarning();
  // Ends the banner and its alarm as a tap does, which may start the fight.
  void OnClickBossWarning();

  static void Describe(Engine::TypeInfo<UIPanelRotateTip>& type);

  // The screen's edge flashes.
  bool isWarningShow = false;
  // The flash's alpha is `maxAlpha` times the absolute cosine of `WarningTime`, which grows by `WarningRate` a second.
  float WarningRate = 2.5f, WarningTime = 0, maxAlpha = 1;
  float timeToLastHit = 0, timeToLastHitMax = 1.5f * Engine::kPi / WarningRate;

  bool startWithBossTip = false;
  int32_t _bossWarningSoundId = 0;

  Engine::Ref<Engine::Image> m_OnHitWarning, m_Ememy_Mask;
  Engine::Ref<Engine::Node> m_EnemyWarning, m_Enemy_TopTips, m_Enemy_BottomTips;
  Engine::Ref<Engine::Node> _bossWarning, _bossTopTips, _bossBottomTips, _bossMask;
  Engine::Ref<Engine::CanvasGroup> _bossWarningCanvasGroup;

 private:
  void FindBanners();
  void StepFlash(float seconds);
  Engine::TweenHandle SlideEnemyWarning(float from, float to, Engine::Ease ease);
  void SlideEnemyWarningOut(bool startsFight);
  void EndBossAlarm() const;  // the skill heads come back, the sound stops
  void FadeBossWarning(bool mayStartFight);
  void OnExitFightGame(const Engine::Value& obj);

  Engine::Ref<Engine::Button> m_enemyButton, m_bossButton;
  FightListeners m_listeners;
};

}  // namespace MavoGame
