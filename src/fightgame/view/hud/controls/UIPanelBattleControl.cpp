/*
 * Ties heads, controls and map to the life of the screen: Init finds their parts and adds the
 * listeners, InitData and UnInitData prepare and clear them around each show, and the end of the
 * fight frees the pictures.
 */
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"

#include "engine/canvas/Image.h"
#include "fightgame/view/hud/HudParts.h"

namespace MavoGame {

void UIPanelBattleControl::Init() {
  UIBase::Init();
  MapInit();
  InitHeads();
  InitControls();
  m_listeners.Add(FG_GameEvent::MiniMapInfo, {this, &UIPanelBattleControl::OnMiniMapInfo});
  m_listeners.Add(FG_GameEvent::ExitFightGame, {this, &UIPanelBattleControl::OnExitFightGame});
}

void UIPanelBattleControl::InitData() {
  UIBase::InitData();
  OnHeadsShown();
  MapInitData();
  ShowLeaveBtn(false);
  chatDruation = 0;
}

void UIPanelBattleControl::UnInitData() {
  OnHeadsHidden();
  isInitMiniMap = false;
}

void UIPanelBattleControl::OnExitFightGame(const Engine::Value&) {
  Hud::UnloadTexture(MiniMapImage.Get());
  // Works after hiding too, because it goes through m_IconList, which OnHeadsHidden doesn't clear.
  UnloadHeadSprites();
  isShowForceGuide = false;
}

}  // namespace MavoGame
