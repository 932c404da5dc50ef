/*
 * Tells the engine's type system which members of the tip classes can be reached by name. Each
 * Describe fills the TypeInfo of its class, and DescribeFightTips enters classes in the registry.
 * The screen inherits its boss bar and item tips, so their members are described as its own,
 * partly through the helpers at the top.
 */
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "fightgame/view/hud/HudDescriptions.h"
#include "fightgame/view/hud/tips/RotateTipModule.h"
#include "fightgame/view/hud/tips/UIPanelRotateTip.h"

namespace MavoGame {
namespace {

// Owner declares the overloads and Class is the type being described. They differ for the screen,
// which gets ShowGetAward from ItemTips.
template <class Owner, class Class>
void DescribeShowGetAward(Engine::TypeInfo<Class>& type) {
  // The bare name stands for two functions, so Pick selects one by its signature. Both go in under
  // the same name, one with a count and one with a ready text.
  type.template Method<Engine::Pick<void(std::string, int32_t)>(&Owner::ShowGetAward)>("ShowGetAward");
  type.template Method<Engine::Pick<void(std::string, std::string)>(&Owner::ShowGetAward)>("ShowGetAward");
}

void DescribeBossBar(Engine::TypeInfo<UIPanelRotateTip>& type) {
  using T = BossBar;
  // InitBossBar and StepBossBar are left out: they are protected, and the screen calls them itself
  // at set points.
  DescribeMembers<&T::OnBossCreate, &T::ShowBossHP, &T::HideBossHP, &T::OnBossHPMove, &T::UpdateBossHP,
                  &T::RefreshBossHP, &T::RefreshBossHP2, &T::ResetCircleList, &T::ShowBossCastSlider,
                  &T::HideBossCastSlider, &T::OnCastSliderChanged, &T::OnGamePause>(type);
  // These fields can be changed from outside between two steps, which is one reason why
  // StepBossBar checks for an empty ring before it uses it.
  DescribeState<&T::isShowBossHP, &T::isBossCreate, &T::curHPPercent, &T::maxBossHPNum, &T::DelayFrameCount,
                &T::HPTopPosition, &T::HPBottomPosition, &T::BossHPRoot, &T::CastSliderGo, &T::Fill_HP2,
                &T::BossHPSlider, &T::CastSlider, &T::BossIcon, &T::BossLevel, &T::BossName, &T::HPText,
                &T::BossHPMoveTweener, &T::BossCastTweener>(type);
}

}  // namespace

void UIPanelRotateTip::Describe(Engine::TypeInfo<UIPanelRotateTip>& type) {
  using T = UIPanelRotateTip;
  // Just UIBase is named as the base here. What comes from ItemTips and BossBar is added member by
  // member below.
  type.Base<UIBase>().Property<&T::EnemyWarning>("EnemyWarning");
  DescribeMembers<&T::ShowTips, &T::ShowOnHitWarning, &T::ShowEnemyWarning, &T::HideEnemyWarning, &T::OnClickScreen,
                  &T::OnTweenValue, &T::ShowBossWarning, &T::ShowBossWarningTapScreen, &T::HideBossWarning,
                  &T::OnClickBossWarning, &T::CreateItemTip, &T::ResetItemTip>(type);
  DescribeState<&T::isWarningShow, &T::WarningRate, &T::WarningTime, &T::maxAlpha, &T::timeToLastHit,
                &T::timeToLastHitMax, &T::startWithBossTip, &T::_bossWarningSoundId, &T::m_OnHitWarning,
                &T::m_Ememy_Mask, &T::m_EnemyWarning, &T::m_Enemy_TopTips, &T::m_Enemy_BottomTips, &T::_bossWarning,
                &T::_bossTopTips, &T::_bossBottomTips, &T::_bossMask, &T::_bossWarningCanvasGroup, &T::MaxShowCount,
                &T::m_ItemRoot, &T::m_ItemPrototype, &T::itemTipAnimCurve>(type);
  Hud::DescribeCopies<&T::itemList>(type);
  DescribeShowGetAward<ItemTips>(type);
  DescribeBossBar(type);
}

void RotateTipModule::Describe(Engine::TypeInfo<RotateTipModule>& type) {
  using T = RotateTipModule;
  type.Base<Widget>().Constructor<>();
  // ShowGetAward is missing from this list because a plain member pointer cannot tell its
  // overloads apart; the call below adds it.
  DescribeMembers<&T::CreateLogicModule, &T::ShowTips, &T::ShowWarning, &T::ShowEnemyWarning, &T::HideEnemyWarning,
                  &T::ShowBossWarning, &T::HideBossWarning, &T::ShowBossWarningTapScreen, &T::ShowBossHP,
                  &T::OnBossCreate, &T::RefreshBossHP, &T::OnBossDead, &T::ShowBossCastSlider, &T::InterruptBossCast>(
      type);
  DescribeShowGetAward<T>(type);
  // CheckShowBossHP is reachable as a field, so a callback can be put there. BossBar::OnBossCreate
  // calls it for each boss that it accepts.
  DescribeState<&T::m_ui, &T::isBossCreate, &T::CheckShowBossHP>(type);
}

void ItemTip::Describe(Engine::TypeInfo<ItemTip>& type) {
  using T = ItemTip;
  // A slot made through this constructor starts out free, since curTime begins as kFree.
  DescribeState<&T::itemTrans, &T::canvasGroup, &T::UGUIText, &T::icon, &T::curTime>(type.Constructor<>());
}

void ItemTipAnimCurve::Describe(Engine::TypeInfo<ItemTipAnimCurve>& type) {
  using T = ItemTipAnimCurve;
  // Duration is 0 until it is set, and with that value a tip ends in the first step after it
  // appears.
  DescribeMembers<&T::Duration, &T::startPos, &T::endPos, &T::posCurve, &T::alphaCurve>(type.Base<Component>());
}

// Enters the module, the screen and the curve component by type alone; what each offers stands in
// its Describe above.
void DescribeFightTips(Engine::ClassRegistry& registry) {
  registry.Add<RotateTipModule>();
  registry.Add<UIPanelRotateTip>();
  registry.Add<ItemTipAnimCurve>();
}

}  // namespace MavoGame
