#pragma once

#include "fightgame/view/panels/ScreenModule.h"
#include "fightgame/view/screens/DeveloperScreens.h"
#include "fightgame/view/screens/ResultScreens.h"
#include "fightgame/view/screens/UIPanelGetReward.h"
#include "fightgame/view/screens/UIPanelHeroSelect.h"

// The modules that only make their screen.
namespace MavoGame {

// Covers the screen; its template is all there is to it.
class UIPanelMask final : public UIBase {
 public:
  static void Describe(Engine::TypeInfo<UIPanelMask>& type);
};

// The module of the panel after a won fight.
struct ResultModule final : ScreenModule<UIPanelResult, eLM_PanelResult> {
  static void Describe(Engine::TypeInfo<ResultModule>& type);
};
// The module of the panel after a won fight, by another name.
struct FightResultModule final : ScreenModule<UIPanelResult, eLM_PanelResult> {
  static void Describe(Engine::TypeInfo<FightResultModule>& type);
};
// The module of the panel after a lost fight.
struct ResultFailModule final : ScreenModule<UIPanelResultFail, eLM_PanelResultFail> {
  static void Describe(Engine::TypeInfo<ResultFailModule>& type);
};
// The module of the hero selection.
struct HeroSelectModule final : ScreenModule<UIPanelHeroSelect, eLM_PanelHeroSelect> {
  static void Describe(Engine::TypeInfo<HeroSelectModule>& type);
};
// The module of the panel that shows a new hero.
struct GetHeroModule final : ScreenModule<UIPanelGetHero, eLM_PanelGetHero> {
  static void Describe(Engine::TypeInfo<GetHeroModule>& type);
};
// The module of the panel that shows what the player has gained.
struct GetRewardModule final : ScreenModule<UIPanelGetReward, eLM_PanelGetReward> {
  static void Describe(Engine::TypeInfo<GetRewardModule>& type);
};
// The module of the panel on which developers choose the test group.
struct ABTestModule final : ScreenModule<UIPanelABTest, eLM_PanelABTest, PanelParent::UiRoot> {
  static void Describe(Engine::TypeInfo<ABTestModule>& type);
};
// The module of the panel that covers the screen.
struct MaskModule final : ScreenModule<UIPanelMask, eLM_PanelMask, PanelParent::UiRoot> {
  static void Describe(Engine::TypeInfo<MaskModule>& type);
};

}  // namespace MavoGame
