/*
 * Describes the fight's screens and their modules to the engine's class registry.
 * DescribeFightScreens is the way in and hands over the classes, whose Describe methods list what
 * the registry is to know of them. A screen first gives its fields through DescribeScreenState,
 * which also names UIBase as the base, and then its methods through DescribeMembers. A module goes
 * through DescribeModule with a name for its screen and adds its own methods, if it has some to
 * offer. A new field or method has to be added to its class's list by hand.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/controls/Slider.h"
#include "engine/text/Text.h"
#include "fightgame/view/panels/DescribeModule.h"
#include "fightgame/view/screens/EntryScreens.h"
#include "fightgame/view/screens/LoadingScreens.h"
#include "fightgame/view/screens/PlainModules.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/show/PresentationTables.h"
#include "ui/widgets/pointer/EventAreas.h"

namespace MavoGame {
namespace {

// Screen is deduced from the argument although it follows the pack, so a call lists only the
// member pointers.
template <auto... Parts, class Screen>
Engine::TypeInfo<Screen>& DescribeScreenState(Engine::TypeInfo<Screen>& type) {
  // The base is set before the fields are added, which spares each screen from naming UIBase
  // itself. The word "template" is needed because the type of "type" depends on Screen.
  return DescribeState<Parts...>(type.template Base<UIBase>());
}

}  // namespace

// Being a static member, this can name the private Backgrounds, which a free function could not.
void UIPanelResInit::Describe(Engine::TypeInfo<UIPanelResInit>& type) {
  using T = UIPanelResInit;
  DescribeScreenState<&T::m_text, &T::m_slider, &T::BG1, &T::BG2, &T::m_title_text, &T::m_bg_index, &T::m_atlas_name,
                      &T::m_left_sprite_name, &T::m_right_sprite_name, &T::curMapId>(type);
  // OnExitFightGame is listed last so that the default of null goes to its payload, which the
  // method ignores. A method added after it would take over that default. The property allBGImages
  // has no field behind it: Backgrounds builds the pair from BG1 and BG2.
  DescribeMembers<&T::SetMapId, &T::SetBG, &T::SetNewBgParam, &T::SetText, &T::SetTitleText, &T::SetProgress,
                  &T::OnExitFightGame>(type)
      .Defaults(nullptr)
      .Property<&T::Backgrounds>("allBGImages");
}

void UIPanelLoading::Describe(Engine::TypeInfo<UIPanelLoading>& type) {
  using T = UIPanelLoading;
  // CurProcess is described along with its target, so both the bar's position and its goal are
  // exposed, while SetProSlider changes only the goal.
  DescribeScreenState<&T::m_sldprocess1, &T::processText, &T::CurProcess, &T::TargetProcess>(type);
  DescribeMembers<&T::SetProSlider, &T::SetText>(type);
}

void UIPanelMain::Describe(Engine::TypeInfo<UIPanelMain>& type) {
  using T = UIPanelMain;
  DescribeScreenState<&T::btnGameStart, &T::btnOpenRoom, &T::btnSelectHero>(type);
  DescribeMembers<&T::OnClickGameStart, &T::OnClickOpenRoom, &T::OnClickSelectHero>(type);
}

void UIPanelRoom::Describe(Engine::TypeInfo<UIPanelRoom>& type) {
  using T = UIPanelRoom;
  // The first four are fields that hold callbacks, so they belong to the state. RoomModule has
  // methods of the same names, which it puts into these fields; the screen's own methods are the
  // ones that end in Btn.
  DescribeScreenState<&T::OnClickClose, &T::OnClickCreate, &T::OnClickEnter, &T::OnClickEnterGame, &T::BtnClose,
                      &T::BtnCreateRoom, &T::BtnEnterRoom, &T::BtnEnterGame, &T::inputField>(type);
  DescribeMembers<&T::GetInputString, &T::SetInputString, &T::OnClickCloseBtn, &T::OnClickCreateBtn,
                  &T::OnClickEnterBtn, &T::OnClickEnterGameBtn>(type);
}

void UIPanelHeroSelect::HeroIconData::Describe(Engine::TypeInfo<HeroIconData>& type) {
  using T = HeroIconData;
  // Uses DescribeState directly because this type is no screen and must not get UIBase as its
  // base. The constructor is described too, so an entry can be made from a hero's row and a node.
  DescribeState<&T::heroId, &T::config, &T::gameObject, &T::btnClick, &T::iconSelect, &T::heroIcon>(type)
      .Constructor<std::shared_ptr<HeroShowCsvData>, Engine::Node&>();
}

void UIPanelHeroSelect::Describe(Engine::TypeInfo<UIPanelHeroSelect>& type) {
  using T = UIPanelHeroSelect;
  DescribeScreenState<&T::ListWidth, &T::BtnClose, &T::BtnOpenHeroList, &T::BtnTalent, &T::ShowHeroIcon,
                      &T::HeroIconTemplate, &T::ScrollView, &T::Content, &T::DragEventListener, &T::rawImage,
                      &T::isUnFold, &T::isPlayFold, &T::heroIconList, &T::curSelectId>(type);
  DescribeMembers<&T::ListHeight, &T::InitLeftHeroList, &T::OpenHeroList, &T::CloseHeroList, &T::OnOpenListComplete,
                  &T::OnCloseListComplete, &T::OnClickOpenHeroList, &T::OnSelectHero, &T::OnClickClose,
                  &T::OnClickTalent, &T::OnDragEvent>(type);
}

void UIPanelFight::Describe(Engine::TypeInfo<UIPanelFight>& type) {
  using T = UIPanelFight;
  DescribeScreenState<&T::m_btnLevel, &T::m_btnCd, &T::m_btnCall, &T::m_gmPanel>(type);
  DescribeMembers<&T::SetPath, &T::SetGmVisible, &T::SetLevelText, &T::SetCdText, &T::SetText>(type);
}

void UIPanelABTest::Describe(Engine::TypeInfo<UIPanelABTest>& type) {
  using T = UIPanelABTest;
  DescribeScreenState<&T::nodeRoot, &T::grip, &T::jumpNodePre, &T::nodeClose, &T::ABtn, &T::BBtn, &T::DefaultBtn,
                      &T::BtnSkip>(type);
  // The private SelectGroup needs no entry, since it only calls OnStageSelect with a fixed index:
  // 0 selects group A and -1 the default group.
  DescribeMembers<&T::SetSelectShow, &T::OnStageSelect, &T::CloneNodeItems, &T::OnNodeClose, &T::OnNodeClick,
                  &T::OnClickSkip>(type);
}

void UIPanelResult::Describe(Engine::TypeInfo<UIPanelResult>& type) {
  using T = UIPanelResult;
  // Only the public parts are listed. The animator, the lid, the shine and the items are private
  // and are found by path in Init.
  DescribeScreenState<&T::BtnQuit, &T::OpenBox, &T::BoxRoot, &T::Mask, &T::BlurMask>(type);
  // OnClickMask stands last, out of the header's order, so that the default of null goes to its
  // node, which the method does not use. Keep it last when adding methods.
  DescribeMembers<&T::OnClickOpenBox, &T::OnClickQuit, &T::DelayDispatchStartGame, &T::Quit, &T::OnClickMask>(type)
      .Defaults(nullptr);
}

void UIPanelResultFail::Describe(Engine::TypeInfo<UIPanelResultFail>& type) {
  using T = UIPanelResultFail;
  DescribeScreenState<&T::BtnQuit>(type);
  DescribeMembers<&T::OnClickQuit, &T::DelayDispatchStartGame>(type);
}

void UIPanelGetHero::Describe(Engine::TypeInfo<UIPanelGetHero>& type) {
  using T = UIPanelGetHero;
  // The timer and m_isRevealing stay out, because they have to change together and only the
  // class's own methods see to that.
  DescribeScreenState<&T::heroData, &T::effctRoot, &T::tipsRoot, &T::clickBtn, &T::isFirstTime>(type);
  DescribeMembers<&T::InitHeroData, &T::OnSelectHero, &T::OnClick>(type);
}

void UIPanelGetReward::Describe(Engine::TypeInfo<UIPanelGetReward>& type) {
  using T = UIPanelGetReward;
  DescribeScreenState<&T::templates, &T::unusedGOs, &T::usingGOs, &T::dynamicRoot>(type);
  DescribeMembers<&T::moveToDest, &T::InitTemplate, &T::CoShowRewardList, &T::GetReward, &T::AddRewardToUnusedList,
                  &T::AddRewardToUsingList, &T::RemoveRewardFromUnusedList, &T::RemoveRewardFromUsingList>(type)
      .Extension<[](T& screen, std::optional<std::vector<SLGRewardType>> rewards) {
        // The method takes the vector itself and could not tell a missing list from an empty one.
        // So a null list is refused here with an exception, while an empty one is passed on.
        if (!rewards) throw Engine::NullReference("ShowRewardList needs a list of reward kinds");
        // The lambda received the list by value and has no further use for it, so it is moved and
        // not copied.
        screen.ShowRewardList(std::move(*rewards));
      }>("ShowRewardList");
}

void UIPanelMask::Describe(Engine::TypeInfo<UIPanelMask>& type) {
  // The mask has no fields or methods of its own, so its base is all there is to describe.
  type.Base<UIBase>();
}

void LoadingMoudle::Describe(Engine::TypeInfo<LoadingMoudle>& type) {
  using T = LoadingMoudle;
  // DescribeModule runs first and returns the type info that the members are then added to. The
  // countdown is private and can be listed only because Describe belongs to the class.
  DescribeMembers<&T::m_loadedSendedTime, &T::HandelLoadingProcess, &T::SetSilderProcess, &T::SetSliderText>(
      DescribeModule(type, "m_uiLoading"));
}

void RoomModule::Describe(Engine::TypeInfo<RoomModule>& type) {
  using T = RoomModule;
  DescribeMembers<&T::GetRoomId, &T::SetRoomId, &T::OnClickClose, &T::OnClickCreateRoom, &T::OnClickEnterRoom,
                  &T::OnClickEnterGame>(DescribeModule(type, "m_ui"));
}

void FightModule::Describe(Engine::TypeInfo<FightModule>& type) {
  using T = FightModule;
  // The three handlers take the clicked node; the overrides Init and InitData are not listed.
  DescribeMembers<&T::OnClickLevelBtn, &T::OnClickCdBtn, &T::OnClickCallBtn>(DescribeModule(type, "m_uiFight"));
}

void MainModule::Describe(Engine::TypeInfo<MainModule>& type) {
  // The name is a literal of its own and differs from the C++ field m_ui, so renaming the field
  // does not change it.
  DescribeModule(type, "m_uiMain");
}
void ResultModule::Describe(Engine::TypeInfo<ResultModule>& type) {
  DescribeModule(type, "m_uiMain");
}
void FightResultModule::Describe(Engine::TypeInfo<FightResultModule>& type) {
  // The screen type and panel id are the same as for ResultModule, but the screen goes by another
  // name here, so the two descriptions cannot be merged.
  DescribeModule(type, "m_uiFightResult");
}
void ResultFailModule::Describe(Engine::TypeInfo<ResultFailModule>& type) {
  DescribeModule(type, "m_uiMain");
}
void HeroSelectModule::Describe(Engine::TypeInfo<HeroSelectModule>& type) {
  DescribeModule(type, "m_uiMain");
}
void GetHeroModule::Describe(Engine::TypeInfo<GetHeroModule>& type) {
  // Passes a third name, as the reward, test group and mask modules do. It is a literal as well
  // and does not follow when the class is renamed.
  DescribeModule(type, "m_uiMain", "CreateGetHeroModule");
}
void GetRewardModule::Describe(Engine::TypeInfo<GetRewardModule>& type) {
  DescribeModule(type, "m_uiMain", "CreateGetRewardModule");
}
void ABTestModule::Describe(Engine::TypeInfo<ABTestModule>& type) {
  DescribeModule(type, "m_ui", "CreateABTestModule");
}
void MaskModule::Describe(Engine::TypeInfo<MaskModule>& type) {
  DescribeModule(type, "m_ui", "CreateMaskModule");
}

// A class missing from these lists is not registered by this function, even if it has a Describe
// method, so a new screen and its module each need an entry.
void DescribeFightScreens(Engine::ClassRegistry& registry) {
  RegisterAll<UIPanelResInit, UIPanelLoading, UIPanelMain, UIPanelRoom, UIPanelHeroSelect, UIPanelFight, UIPanelABTest,
              UIPanelResult, UIPanelResultFail, UIPanelGetHero, UIPanelGetReward, UIPanelMask>(registry);
  // Twelve modules face twelve screens, but not one to one: UIPanelResInit has no module because
  // LayoutMgr does not manage it, and UIPanelResult serves two.
  RegisterAll<LoadingMoudle, RoomModule, FightModule, MainModule, ResultModule, FightResultModule, ResultFailModule,
              HeroSelectModule, GetHeroModule, GetRewardModule, ABTestModule, MaskModule>(registry);
}

}  // namespace MavoGame
