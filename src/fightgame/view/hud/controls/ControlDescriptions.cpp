/*
 * Enters in the engine's class registry what can be reached by name on the fight screen, its icon
 * data, its pop-in settings, the stick and the module behind them. DescribeFightControls adds the
 * five classes, and each has a static Describe here that fills in its type. UIPanelBattleControl
 * is put together from four helpers plus its own list, as its members come from several bases.
 * Most entries are bare member pointers without a text beside them, so the name follows the C++
 * identifier, and renaming a member also renames it for whoever looks it up.
 */
#include "city/scene/EntityData.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/render/Material.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/view/hud/HudDescriptions.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "framework/runtime/entities/BattleEntity.h"

namespace MavoGame {
namespace {

using ControlScreenInfo = Engine::TypeInfo<UIPanelBattleControl>;

// The members belong to BattleControls but are entered on the type of UIPanelBattleControl, which
// inherits them. A new method of BattleControls has to join one of these lists to be found by
// name. LockedCreature is not in them; DescribeControlFields offers its result as a property.
void DescribeControlOperations(ControlScreenInfo& type) {
  using T = BattleControls;
  DescribeMembers<&T::SetMoveJoyStickEvent, &T::SetShootJoyStickEvent, &T::SetDragCameraEvent,
                  &T::SetClickBtnShootEvent, &T::SetClickBtnOperationEvent, &T::SetClickBtnBagEvent,
                  &T::SetClickBtnMoveModeEvent, &T::SetClickBtnPocketEvent, &T::SetShootCollectBtnEvent,
                  &T::SetClickAccelerateEvent, &T::ShowOperationUI, &T::OnClickBtnAuto, &T::OnClickBtnMode,
                  &T::SetActiveMoveArea, &T::ReleaseMove, &T::SetDynamicActive, &T::SetExploreMode,
                  &T::SetCityExploreMode, &T::ToggleCityExploreButton, &T::ShowCrossHair, &T::SetCrossHairPos,
                  &T::GetCrossHairScreenPos>(type);
  DescribeMembers<&T::InitLDoEOperation, &T::SetShootIcon, &T::SetOperationIcon, &T::SetMoveModeIcon,
                  &T::SetBtnShootEnable, &T::SetBtnOperationEnable, &T::SetBtnShootStatus, &T::SetBtnOperationStatus,
                  &T::SetBtnClickBagStatus, &T::SetShootCollectBtnActive, &T::ShowBtn, &T::ShowBtnInteraction,
                  &T::ShowBtnShoot, &T::ShowTextInteraction, &T::StopShow, &T::_SetWeapon, &T::RefreshWeaponIcon,
                  &T::_RefreshWeaponIcon, &T::SetBtnPocketActive, &T::SetPocketItem, &T::SetBulletNum>(type);
  DescribeMembers<&T::SetAccelerateValue, &T::ShowAccelerateBtn, &T::OnLeaveBtnClicked, &T::ShowLeaveBtn,
                  &T::IsShowLeaveBtn, &T::SetBlankForceGuideVisible, &T::OnBlankForceBtnClicked,
                  &T::ShowMoveCenterHintEffect, &T::ShowInteractiveRoot, &T::DoInteractiveSlider, &T::ShowChatStr,
                  &T::UpdateWorkerChatTransPos, &T::HideChat>(type);
  // SetWeapon has two overloads, so a plain pointer in the list above would be ambiguous. Pick
  // selects one by its signature, and the name is then given as text. Both take three arguments,
  // so only the first tells them apart: an icon's name or none here, a number in the other, as in
  // (4, 12, 30) for a gun with 12 of 30 left.
  type.Method<Engine::Pick<void(const std::optional<std::string>&, int32_t, int32_t)>(&T::SetWeapon)>("SetWeapon");
  type.Method<Engine::Pick<void(int32_t, int32_t, int32_t)>(&T::SetWeapon)>("SetWeapon");
}

// A free function can name only the public fields. The private m_isSettingShadowToggle therefore
// has no entry, and the private m_lockObject is offered through a getter.
void DescribeControlFields(ControlScreenInfo& type) {
  using T = BattleControls;
  DescribeState<&T::isAutoPlay, &T::UsePlayer1SkilLCount, &T::_weaponIconName, &T::chatDruation, &T::m_lockTweener,
                &T::m_NearestDis, &T::m_FarthestDis, &T::m_CrossScaleTime>(type);
  DescribeState<&T::m_JoyStickMove, &T::m_JoyStickShoot, &T::m_DragListener, &T::m_BtnMoveMode, &T::m_BtnPocket,
                &T::mBtnSubShootBtn, &T::m_BtnShoot, &T::m_BtnShootExplore, &T::m_BtnOperation,
                &T::m_BtnInteractionExplore, &T::m_BtnBagExplore, &T::m_ModeBtn, &T::m_BtnAuto,
                &T::_toggleRealtimeShadow, &T::m_InteractiveSlider, &T::m_FpsText, &T::m_BulletNum1, &T::m_BulletNum2,
                &T::AccelerateText, &T::m_dynamicRoot, &T::m_InteractiveRoot, &T::m_BtnMoveModeStand,
                &T::m_BtnMoveModeSquat, &T::mBtnSubRoot, &T::m_CrossHair, &T::m_CrossParts, &T::AccelerateBtn,
                &T::_leaveBtnGO, &T::ForceGuideGo, &T::ForceGuideGo2, &T::BlankForceGuideGo, &T::mWorkerChatTrans,
                &T::mChatFollowTrans>(type);
  // The field of this name is a record of ids, not a creature. The getter resolves it through
  // LockedCreature at each read, so the same lock can give a creature first and null later, once
  // that creature has left its stage. No setter is passed here; SetCrossHairPos changes the lock.
  type.ExtensionProperty<[](UIPanelBattleControl& self) { return self.LockedCreature(); }>("m_lockObject");
  // This is a static function that returns a dictionary, but as a property it is read like a
  // field, without a call.
  type.Property<&T::TYPE_2_TRANS_NAME>("TYPE_2_TRANS_NAME");
}

void DescribeSkillHeads(ControlScreenInfo& type) {
  using T = SkillHeads;
  DescribeMembers<&T::SkillOperationEnable, &T::SetSkillIcon, &T::GetIconData, &T::LoadIconSprite, &T::SortSkillIcon,
                  &T::SortOneSkillIcon, &T::SwitchSkillRoot, &T::SetIconHP, &T::SetEnergyNum, &T::RefreshIcon,
                  &T::UseSkillByHero, &T::CheckCanAutoUseSkill, &T::SwitchAutoUseSkill, &T::SetClickAutoFightEvent,
                  &T::GetSkillWorldPos, &T::OnShowForceGuide, &T::CheckCanShowWeakGuide>(type);
  DescribeState<&T::AutoUseSkill, &T::isShowForceGuide, &T::isShowWeakGuide, &T::needShowWeakGuide, &T::GrayMat,
                &T::m_SkillRoot, &T::skill_base, &T::WeakGuideGo, &T::AutoFightBtn, &T::ManualBtn>(type);
  Hud::DescribeCopies<&T::m_IconList, &T::m_IconDic>(type);
}

// The constructor of MiniMap is protected, so it exists only as a base and gets no type of its
// own. AddIcon, PlaceIcon and FollowHero are private and stay out. OnMiniMapInfo and
// OnMiniMapInfoNew differ in name, so neither needs a Pick.
void DescribeMiniMap(ControlScreenInfo& type) {
  using T = MiniMap;
  DescribeMembers<&T::MapInit, &T::MapInitData, &T::OnMiniMapInfo, &T::OnMiniMapInfoNew, &T::GetMapLocalPos,
                  &T::RefreshMapNew, &T::RefreshMap>(type);
  DescribeState<&T::isInitMiniMap, &T::MaskSize, &T::MapImageSize, &T::MiniMapOriginalPoint, &T::MiniMapWorldSize,
                &T::MapImage, &T::mainPlayerIcon, &T::MiniMapImage>(type);
  Hud::DescribeCopies<&T::MapIconDic, &T::instantMapIconDic>(type);
}

}  // namespace

// Only UIBase is named as a base. BattleControls, SkillHeads and MiniMap are neither named here
// nor added to the registry below; their members are entered directly on this type.
void UIPanelBattleControl::Describe(ControlScreenInfo& type) {
  using T = UIPanelBattleControl;
  type.Base<UIBase>();
  DescribeControlOperations(type);
  DescribeControlFields(type);
  DescribeSkillHeads(type);
  DescribeMiniMap(type);
  // These are the methods that are not covered by a helper. A member of one of the three parts
  // belongs in that part's helper, as an entry in both places would describe it twice.
  DescribeMembers<&T::SetActiveSkillArea, &T::CloseSkillFocus, &T::SetIcon, &T::ShowSkillLvUp, &T::ShowSkillPoint,
                  &T::ShowSkillPointMask, &T::ShowSkillHintEffect, &T::SetCD, &T::SetColor, &T::SetSilence,
                  &T::ShowUseSkillGuide>(type);
}

void IconData::Describe(Engine::TypeInfo<IconData>& type) {
  using T = IconData;
  // Constructor<> runs first and hands back the type, which DescribeState then fills. It declares
  // that an IconData can be made without arguments; the screen, the stick and the pop-in settings
  // declare no such thing here.
  DescribeState<&T::trans, &T::index, &T::playerId, &T::heroType, &T::Icon, &T::UseSkillBtn, &T::EnergyMax,
                &T::HeroTypeIcon, &T::DeadIcon, &T::HP_Slider, &T::Skill_Slider>(type.Constructor<>());
}

void ConfigUIPanelBattleConfig::Describe(Engine::TypeInfo<ConfigUIPanelBattleConfig>& type) {
  using T = ConfigUIPanelBattleConfig;
  // These are settings with defaults in the class, and they go through DescribeMembers, not
  // through DescribeState as the running values of the other classes do. With the defaults, delay
  // and time add up to 0.2 + 0.23 = 0.43 seconds for the button and 0.2 + 0.16 = 0.36 for the
  // hint.
  DescribeMembers<&T::BtnInteractionAnimDelay, &T::BtnInteractionAnimTime, &T::BtnInteractionEase,
                  &T::TextInteractionAnimDelay, &T::TextInteractionAnimTime, &T::TextInteractionStartAlpha,
                  &T::TextInteractionEndAlpha, &T::TextInteractionEase>(type.Base<Component>());
}

void MoveJoyStick::Describe(Engine::TypeInfo<MoveJoyStick>& type) {
  using T = MoveJoyStick;
  type.Base<Component>();
  // Settings such as m_moveRadius share this list with the methods; values of the moment, such as
  // m_delta, follow in DescribeState.
  DescribeMembers<&T::isDynamicPos, &T::m_maxMinStartPos, &T::m_moveRadius, &T::m_originalPos, &T::m_touchScale,
                  &T::SetJoyStickEvent, &T::GetOffset, &T::GetOffsetNormalize, &T::GetCurFrameOffset, &T::GetMoveAngle,
                  &T::SetJoyCorePosition, &T::ResetPosition, &T::ResetData, &T::ReleasePress, &T::OnPointerDown,
                  &T::OnDrag, &T::OnPointerUp>(type);
  DescribeState<&T::m_delta, &T::m_curFrameDelta, &T::m_OffsetNormalize, &T::m_startPos, &T::m_angle, &T::JoyStick,
                &T::JoyCore, &T::OnJoySticjEvent>(type);
}

void BattleControlModule::Describe(Engine::TypeInfo<BattleControlModule>& type) {
  using T = BattleControlModule;
  using Engine::Pick;
  type.Base<Widget>().Constructor<>();
  DescribeMembers<&T::CreateLogicModule, &T::UpdateSkill, &T::UpdateMasterBattle, &T::ChangeMaster, &T::OnMoveEvent,
                  &T::OnShootEvent, &T::OnSkillEvent, &T::OnClickShoot, &T::OnClickOperation,
                  &T::OnClickShootCollectBtn, &T::OnClickBag, &T::OnClickMoveMode, &T::OnClickPocket, &T::OnDragCamera,
                  &T::OnEventStopOperation, &T::UpdateSkillCd, &T::UpdateSkillIcon, &T::SetSlience, &T::OnMipMapInfo,
                  &T::GetSceneId, &T::GetMasterInfo, &T::GetIdByShootRay, &T::FindEntityDataFromParent>(type);
  // SetMaster stands outside the list because AllowsNil applies to the one method it is chained
  // to. With it, a caller may pass nil.
  type.Method<&T::SetMaster>("SetMaster").AllowsNil();
  // Each refresh has two forms under one name, one for a creature and one for plain numbers. The
  // count of arguments tells them apart: one against three for HP and energy, one against two for
  // bullets. Each form needs its own Pick, or the pointer would be ambiguous.
  type.Method<Pick<void(const CCreature*)>(&T::RefreshPlayerHP)>("RefreshPlayerHP")
      .Method<Pick<void(int64_t, int32_t, int32_t)>(&T::RefreshPlayerHP)>("RefreshPlayerHP")
      .Method<Pick<void(const CCreature*)>(&T::RefreshPlayerEnergy)>("RefreshPlayerEnergy")
      .Method<Pick<void(int64_t, int32_t, int32_t)>(&T::RefreshPlayerEnergy)>("RefreshPlayerEnergy")
      .Method<Pick<void(const CCreature*)>(&T::RefreshBulletNum)>("RefreshBulletNum")
      .Method<Pick<void(int32_t, int32_t)>(&T::RefreshBulletNum)>("RefreshBulletNum");
  DescribeState<&T::m_skillChoseResID, &T::m_curMoveJoyStick, &T::isPressShooting, &T::isPressShootAndCollet, &T::m_ui,
                &T::m_battleEnt, &T::m_curSkillIndex, &T::m_isFirstJoyStick>(type);
  DescribeState<&T::UnInitHandler, &T::UpdateSkillHandler, &T::SetVisibleHandler, &T::OnClickMoveModeHandler,
                &T::OnClickPocketHandler, &T::OnBlankForceGuideClicked, &T::OnClickShootHandler,
                &T::OnClickOperationHandler, &T::OnClickBagHandler, &T::OnClickShootCollectBtnHandler,
                &T::OnMoveEventHanlder, &T::OnShootEventHandler, &T::OnSkillEventHandler, &T::UpdateMasterBattleHandler,
                &T::OnClickHeroHead, &T::OnDragCameraHandler, &T::GetSceneIdHandler, &T::GetMasterInfoHandler>(type);
}

// A new class needs both a static Describe like those above and a line here.
void DescribeFightControls(Engine::ClassRegistry& registry) {
  registry.Add<BattleControlModule>();
  registry.Add<UIPanelBattleControl>();
  registry.Add<ConfigUIPanelBattleConfig>();
  registry.Add<MoveJoyStick>();
  registry.Add<IconData>();
}

}  // namespace MavoGame
