#pragma once

#include "fightgame/view/hud/FightListeners.h"
#include "fightgame/view/hud/controls/BattleControls.h"
#include "fightgame/view/hud/controls/MiniMap.h"
#include "fightgame/view/hud/controls/SkillHeads.h"

namespace MavoGame {

// The screen of the battle controls. Scripts know its three pieces under this one name; they share nothing but the
// template and the moments of showing and hiding.
class UIPanelBattleControl final : public BattleControls, public SkillHeads, public MiniMap {
 public:
  UIPanelBattleControl() : SkillHeads(static_cast<UIBase&>(*this)), MiniMap(static_cast<UIBase&>(*this)) {}

  void Init() override;
  void InitData() override;
  void UnInitData() override;
  void OnLateFrame() override { RefreshMapNew(); }

  // These address a bar of skill buttons, which this screen doesn't have. Scripts and the stage still call them.

  // Has no effect.
  void SetActiveSkillArea(bool /*bShow*/) {}
  // Has no effect.
  void CloseSkillFocus() {}
  // Has no effect.
  void SetIcon(int32_t /*index*/, int32_t /*icon*/, bool /*pasv*/) {}
  // Has no effect.
  void ShowSkillLvUp(int32_t /*index*/, bool /*bShow*/) {}
  // Has no effect.
  void ShowSkillPoint(int32_t /*index*/, float /*energeCDTime*/, int32_t /*curPointNum*/, int32_t /*maxPiontNum*/) {}
  // Has no effect.
  void ShowSkillPointMask(int32_t /*index*/, bool /*bShow*/) {}
  // Has no effect.
  void ShowSkillHintEffect(int32_t /*index*/, bool /*bShow*/) {}
  // Has no effect.
  void SetCD(int32_t /*index*/, float /*cd*/) {}
  // Has no effect.
  void SetColor(int32_t /*index*/, Engine::Colour /*color*/) {}
  // Has no effect.
  void SetSilence(int32_t /*index*/, bool /*bSilence*/) {}
  // Has no effect.
  void ShowUseSkillGuide() {}

  static void Describe(Engine::TypeInfo<UIPanelBattleControl>& type);

 private:
  void OnExitFightGame(const Engine::Value& obj);

  FightListeners m_listeners;
};

}  // namespace MavoGame
