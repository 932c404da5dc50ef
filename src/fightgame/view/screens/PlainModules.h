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

struct ResultModule final : ScreenModule<UIPanelResult, eLM_PanelResult> {
  static void Describe(Engine::TypeInfo<ResultModule>& type);
};
struct FightResultModule final : ScreenModule<UIPanelResult, eLM_PanelResult> {
  static void Describe(Engine::TypeInfo<FightResultModule>& type);
};
struct ResultFailModule final : ScreenModule<UIPanelResultFail, eLM_PanelResultFail> {
  static void Describe(Engine::TypeInfo<ResultFailModule>& type);
};
struct HeroSelectModule final : ScreenModule<UIPanelHeroSelect, eLM_PanelHeroSelect> {
  static void Describe(Engine::TypeInfo<HeroSelectModule>& type);
};
struct GetHeroModule final : ScreenModule<UIPanelGetHero, eLM_PanelGetHero> {
  static void Describe(Engine::TypeInfo<GetHeroModule>& type);
};
struct GetRewardModule final : ScreenModule<UIPanelGetReward, eLM_PanelGetReward> {
  static void Describe(Engine::TypeInfo<GetRewardModule>& type);
};
struct ABTestModule final : ScreenModule<UIPanelABTest, eLM_PanelABTest, PanelParent::UiRoot> {
  static void Describe(Engine::TypeInfo<ABTestModule>& type);
};
struct MaskModule final : ScreenModule<UIPanelMask, eLM_PanelMask, PanelParent::UiRoot> {
  static void Describe(Engine::TypeInfo<MaskModule>& type);
};

}  // namespace MavoGame
