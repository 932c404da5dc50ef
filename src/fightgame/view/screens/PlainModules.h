#pragma once

#include "fightgame/view/panels/ScreenModule.h"

// The modules that only make their screen.
namespace MavoGame {

// Covers the screen; its template is all there is to it.
class UIPanelMask final : public UIBase {
 public:
  static void Describe(Engine::TypeInfo<UIPanelMask>& type);
};

struct MaskModule final : ScreenModule<UIPanelMask, eLM_PanelMask, PanelParent::UiRoot> {
  static void Describe(Engine::TypeInfo<MaskModule>& type);
};

}  // namespace MavoGame
