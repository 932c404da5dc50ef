#pragma once

#include <cstdint>

#include "engine/values/EnumInfo.h"

namespace MavoGame {

// The panels of the fight game. A panel's template is the resource whose id is its index plus 100.
enum LogicModuleIndex : int32_t {
  eLM_None,
  eLM_PanelMain,
  eLM_PanelFight,
  eLM_PanelJoyStick,
  eLM_PanelItemTip,
  eLM_PanelHead,
  eLM_PanelLoading,
  eLM_PanelResult,
  eLM_PanelRotateTip,
  eLM_PanelRoom,
  eLM_PanelHeroSelect,
  eLM_PanelResultFail,
  eLM_PanelABTest,
  eLM_PanelGetHero,
  eLM_PanelGetReward,
  eLM_PanelSlg,
  eLM_PanelMask = 17,
  eLM_Max = 250
};

void Describe(Engine::EnumDescription<LogicModuleIndex>& type);

}  // namespace MavoGame
