/*
 * Registers the head and HUD classes with the engine's type information, one Describe per class,
 * and DescribeFightHeads adds the classes to the registry. Members are given as pointers in
 * template arguments and not as text, so removing or renaming one breaks the build here. Adding an
 * overload does so too, as its address becomes ambiguous. A new member stays unknown to the type
 * information until it is listed.
 */
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"
#include "fightgame/sim/stage/Commands.h"
#include "fightgame/sim/stage/StageView.h"
#include "fightgame/view/hud/HudDescriptions.h"
#include "fightgame/view/hud/heads/CThingHead.h"
#include "fightgame/view/hud/heads/FightGameConfig.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "fightgame/view/hud/heads/UIHUD.h"
#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "framework/runtime/entities/NewEntity.h"

namespace MavoGame {

void CThingHead::Describe(Engine::TypeInfo<CThingHead>& type) {
  using T = CThingHead;
  type.Constructor<eShowHeadType, int64_t>();
  // The getter ignores the instance and asks for the registered module at each read, so all heads
  // give the same result, which is null while there is no module.
  type.ExtensionProperty<[](T&) { return HeadModule::Registered(); }>("head");
  DescribeMembers<&T::UpdatePos, &T::UpdatePosToHide, &T::RemoveHead, &T::SetHp, &T::SetHud, &T::ShowChatStr,
                  &T::HideChat, &T::SetLockBtn, &T::OnClickLockBtn, &T::SetExclamationPoint, &T::SetName, &T::SetTeam,
                  &T::SetHeadShow, &T::SetHeadShow2, &T::ShowHp, &T::ShowStarList, &T::SetHeadEnable, &T::SetHeadAlpha,
                  &T::SetLevel, &T::SetCampIcon, &T::RevertCampIcon, &T::SetStarList, &T::SetCampEffect,
                  &T::GetHeadObjTran, &T::GetHeadNameScreenPos>(type);
  // These are fields, listed apart from the methods above.
  DescribeState<&T::s_headHidePos, &T::HpPreserveTime, &T::m_showHp, &T::isShowHp, &T::m_showHead, &T::isShowLockBtn,
                &T::headType, &T::lastUpdateFrame, &T::HPFollowSpeed, &T::chatDruation, &T::m_uid, &T::m_namePos,
                &T::m_levelPos, &T::m_hudPos, &T::m_headObj, &T::m_LockBtn, &T::chatTrans, &T::m_Slider,
                &T::m_SubSlider>(type);
}

void HeadModule::Describe(Engine::TypeInfo<HeadModule>& type) {
  using T = HeadModule;
  // The constructor takes no arguments because HeadModule passes its own layout id to Widget.
  type.Base<Widget>().Constructor<>();
  DescribeMembers<&T::CreateLogicModule, &T::SetPanelActive, &T::SetPlaneDistance, &T::Create, &T::CreateChat,
                  &T::SetChatStr>(type);
  DescribeState<&T::m_uiHead>(type);
}

// As a static member of the class, this may name private fields such as HPRoot and chatObj. A free
// function could not.
void UIPanelHead::Describe(Engine::TypeInfo<UIPanelHead>& type) {
  using T = UIPanelHead;
  type.Base<UIBase>();
  // SetHud and SetHUD are two methods whose names differ only in case and whose parameters come in
  // a different order, so both must stay listed.
  DescribeMembers<&T::SetPanelActive, &T::SetPlaneDistance, &T::Create, &T::CreateChat, &T::SetLockBtn, &T::Remove,
                  &T::UpdatePos, &T::SetHp, &T::ShowHp, &T::ChangeAlpha, &T::SetChatStr, &T::SetExclamationPointActive,
                  &T::SetNameEnable, &T::SetName, &T::SetTeam, &T::SetLevel, &T::SetCampIcon, &T::ResetCampIcon,
                  &T::RevertCampIcon, &T::ShowStarList, &T::SetStarList, &T::GetStageListByStage, &T::GetStarIconName,
                  &T::SetCampEffect, &T::CoFresnel, &T::TweenLight, &T::TweenNormal, &T::InitBattleHud, &T::SetHud,
                  &T::SetHUD, &T::GetFontSize, &T::GetHudTextRoot>(type);
  DescribeState<&T::HEAD_STAR_NUM, &T::HEAD_STAGE_NUM, &T::HPRoot, &T::chatObj, &T::ExclamationPoint, &T::m_LockBtn>(
      type);
  // The containers are described through a separate helper and don't belong in the list above.
  Hud::DescribeCopies<&T::HeadDic, &T::HudRoots, &T::m_hudList, &T::m_color_tweener>(type);
}

void UIHeadBuff::Describe(Engine::TypeInfo<UIHeadBuff>& type) {
  using T = UIHeadBuff;
  // Constructor<>() comes first and its result is passed on, so the type can be created empty,
  // with all its fields at 0.
  DescribeMembers<&T::buffId, &T::icon, &T::maxTime, &T::curTime, &T::pct>(type.Constructor<>());
}

void UIHUD::Describe(Engine::TypeInfo<UIHUD>& type) {
  using T = UIHUD;
  type.Base<Component>();
  DescribeMembers<&T::Add, &T::OnItemMove, &T::OnAnimaEnd, &T::HudType, &T::baseY, &T::baseA, &T::defaultOffestX,
                  &T::baseZ, &T::m_maxTime>(type);
  DescribeState<&T::m_curTime, &T::m_item>(type);
  // No field of this name exists. The value is worked out at each read and is true while texts
  // wait in the queue; numbers already in flight don't count.
  type.ExtensionProperty<[](T& self) { return !self.m_tempList.empty(); }>("m_Start");
}

void HUDInfo::Describe(Engine::TypeInfo<HUDInfo>& type) {
  DescribeMembers<&HUDInfo::txt, &HUDInfo::pos, &HUDInfo::fontSize>(type.Constructor<>());
}

void FightGameConfig::Describe(Engine::TypeInfo<FightGameConfig>& type) {
  using T = FightGameConfig;
  // `instance` is static and is listed with the ordinary fields. The index cache is left out,
  // since only GetFontSizeConfig keeps it valid.
  DescribeMembers<&T::instance, &T::HPDelayFrame, &T::NormalFontSize, &T::CriticalFontSize, &T::FontSizeConfigs,
                  &T::GetFontSizeConfig>(type.Base<Component>());
}

void DamgeFontSizeConfig::Describe(Engine::TypeInfo<DamgeFontSizeConfig>& type) {
  using T = DamgeFontSizeConfig;
  // PairList holds shared pointers, so its elements are objects of the type described below and
  // may be null; FontSizeOfHit checks for that.
  DescribeMembers<&T::isCritical, &T::isSkill, &T::PairList>(type.Constructor<>());
}

void Damage2ScalePair::Describe(Engine::TypeInfo<Damage2ScalePair>& type) {
  DescribeMembers<&Damage2ScalePair::DamgePercent, &Damage2ScalePair::FontScale>(type.Constructor<>());
}

// A class with a Describe of its own that belongs to the heads needs its line here as well.
void DescribeFightHeads(Engine::ClassRegistry& registry) {
  registry.Add<CThingHead>();
  registry.Add<HeadModule>();
  registry.Add<UIPanelHead>();
  registry.Add<UIHeadBuff>();
  registry.Add<UIHUD>();
  registry.Add<HUDInfo>();
  registry.Add<FightGameConfig>();
}

}  // namespace MavoGame
