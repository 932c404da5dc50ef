/*
 * Lets the player pick a hero from a folding list of icons and shows the chosen one as a portrait.
 * Init finds the parts, binds the buttons, unfolds the list and fills it from the hero-show table.
 * A show hands the raw image to HeroPhotoMgr and selects the first hero, and each later tap on an
 * icon goes through the same OnSelectHero. That method looks the hero up in heroIconList, so the
 * list has to be filled before a show.
 */
#include "fightgame/view/screens/UIPanelHeroSelect.h"

#include <utility>

#include "core/scene/NodeWork.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/controls/Button.h"
#include "engine/device/Input.h"
#include "engine/device/Log.h"
#include "engine/device/Screen.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/resources/TextureMgr.h"
#include "framework/runtime/stage/HeroPhotoMgr.h"
#include "ui/widgets/pointer/EventAreas.h"

namespace MavoGame {
namespace {

constexpr float kHeroListFoldSeconds = 0.5f;
constexpr int32_t kFirstSelectableHero = 1;

}  // namespace

// The id is read before the row is moved from, which holds because heroId is declared before
// config: members are initialized in the order of their declaration.
UIPanelHeroSelect::HeroIconData::HeroIconData(std::shared_ptr<HeroShowCsvData> row, Engine::Node& node)
    : heroId(row->Index), config(std::move(row)), gameObject(&node) {
  ScreenPart::FindAll(&node, "UIPanelHeroSelect's HeroIcon", {{"", btnClick}, {"Select", iconSelect}, {"", heroIcon}});
  const auto hero = FightTable<CsvPlayerCfg>(eAC_CsvPlayerCfg)->GetData(heroId);
  // The icon is found in two steps: the hero's row in the player table gives IconRes, and that row
  // of the texture table names the atlas and the sprite. If either row is missing, the image keeps
  // the sprite of the template.
  const auto texture = hero ? FightTable<CsvTextureCfg>(eAC_CsvTextureCfg)->GetData(hero->IconRes) : nullptr;
  if (texture && heroIcon) TextureMgr::Required().LoadSprite(*heroIcon, texture->AtlasName, texture->SpriteName);
}

void UIPanelHeroSelect::Init() {
  UIBase::Init();
  FindParts({{"panel/dynamic/BtnClose", BtnClose},
             {"panel/dynamic/LeftPart/Btn_OpenHeroList", BtnOpenHeroList},
             {"panel/dynamic/RightPart/BG/Btn_Talent", BtnTalent},
             {"panel/dynamic/LeftPart/Btn_OpenHeroList/Icon", ShowHeroIcon},
             {"panel/dynamic/LeftPart/Btn_OpenHeroList/HeroIcon", HeroIconTemplate},
             {"panel/dynamic/LeftPart/Btn_OpenHeroList/Scroll View", ScrollView},
             {"panel/dynamic/LeftPart/Btn_OpenHeroList/Scroll View/Viewport/Content", Content},
             {"panel/dynamic/LeftPart/DragEvent", DragEventListener},
             {"panel/dynamic/RawImage", rawImage}});
  // The width is measured before the first Fold, which writes it back with each new height, so
  // that only the height changes.
  if (ScrollView) ListWidth = ScrollView->MakeRect().Size().x;
  if (DragEventListener) DragEventListener->OnDragEvent = {this, &UIPanelHeroSelect::OnDragEvent};
  BindClick(BtnClose, {this, &UIPanelHeroSelect::OnClickClose});
  BindClick(BtnOpenHeroList, {this, &UIPanelHeroSelect::OnClickOpenHeroList});
  BindClick(BtnTalent, {this, &UIPanelHeroSelect::OnClickTalent});
  OpenHeroList(true);
  InitLeftHeroList();
}

// Old icons are removed first, so the list can be built again without doubles. Rows 1, 2 and 4
// would give icons for 1 and 2 only, as the loop ends at the missing 3.
void UIPanelHeroSelect::InitLeftHeroList() {
  RemoveIcons();
  if (!HeroIconTemplate || !Content) return;
  const auto table = FightTable<CsvHeroShowCfg>(eAC_CsvHeroShowCfg);
  for (int32_t id = kFirstSelectableHero; const auto row = table->GetData(id); ++id) {
    Engine::Node* node = Engine::Instantiate(*HeroIconTemplate, Content);
    node->SetActive(true);
    node->SetLocalScale({1, 1, 1});
    const auto icon = heroIconList.emplace_back(std::make_shared<HeroIconData>(row, *node));
    // The click keeps only the hero's number, not the icon, so it does not keep the icon's data
    // alive.
    BindClick(icon->btnClick, {this, [this, heroId = icon->heroId] { OnSelectHero(heroId); }});
  }
}

void UIPanelHeroSelect::RemoveIcons() {
  // The member is emptied before the loop, which then works on the old list alone. Each sprite is
  // given back while its image still exists, before the node is destroyed.
  for (const std::shared_ptr<HeroIconData>& icon : std::exchange(heroIconList, {})) {
    if (!icon) continue;
    if (icon->heroIcon && TextureMgr::Instance()) TextureMgr::Instance()->UnloadSprite(*icon->heroIcon);
    Engine::Destroy(icon->gameObject);
  }
}

void UIPanelHeroSelect::Fold(bool opens, bool immediately) {
  // OpenHeroList and CloseHeroList do not check isPlayFold, so a fold may still be running here.
  // Two tweens would both write the list's size.
  if (m_fold) m_fold->Kill();
  if (!ScrollView) return EndFold(opens);
  Engine::NodeRectangle* list = &ScrollView->MakeRect();
  // With the default ListHeight the list goes to a height of 600 when it opens and to 0 when it
  // closes.
  const Engine::Vector2 size{ListWidth, opens ? ListHeight : 0};
  if (immediately) {
    list->SetSizeDelta(size);
    return EndFold(opens);
  }
  isPlayFold = true;
  if (ShowHeroIcon) ShowHeroIcon->SetLocalScale({1, opens ? 1.0f : -1.0f, 1});
  m_fold = Engine::Tweens::To<Engine::Vector2>({list, &Engine::NodeRectangle::SizeDelta},
                                               {list, &Engine::NodeRectangle::SetSizeDelta}, size, kHeroListFoldSeconds)
               ->SetTarget(ScrollView)
               ->OnComplete({this, [this, opens] { EndFold(opens); }});
}

void UIPanelHeroSelect::EndFold(bool isOpen) {
  isUnFold = isOpen;
  isPlayFold = false;
}

void UIPanelHeroSelect::OnClickOpenHeroList() {
  // Taps are ignored while the list moves, since isUnFold changes only in EndFold and would still
  // hold the old state.
  if (!isPlayFold) Fold(!isUnFold, false);
}

void UIPanelHeroSelect::ShowPanel(bool toShow) {
  UIBase::ShowPanel(toShow);
  if (toShow) {
    HeroPhotoMgr::Required().SetRawImage(rawImage);
    OnSelectHero(kFirstSelectableHero);
  } else {
    // Without this reset, a screen closed with hero 1 selected would return early from
    // OnSelectHero(1) at the next show, and the portrait would not come back after ResetData.
    curSelectId = -1;
    HeroPhotoMgr::Required().ResetData();
  }
}

void UIPanelHeroSelect::OnSelectHero(int32_t index) {
  if (index == curSelectId) return;
  curSelectId = Client::Required().SelectCharacterIndex = index;
  std::shared_ptr<HeroShowCsvData> selected;
  // The loop runs over a copy of the list, so a change to heroIconList during it does not disturb
  // the iteration. Every icon is visited, because the old mark has to go off as well as the new
  // one on.
  for (const std::shared_ptr<HeroIconData>& icon : std::vector(heroIconList)) {
    if (!icon) continue;
    SetActiveSelf(icon->iconSelect, icon->heroId == index);
    if (icon->heroId == index) selected = icon->config;
  }
  if (rawImage) rawImage->GetNode().SetActive(true);
  // Reached when no icon has this number, for example when the table has no first row.
  if (!selected) return Engine::Log::Error("HeroSelect 选中的icon对应的数据没有:" + Engine::ToText(index));
  HeroPhotoMgr::Required().ShowPhoto(selected);
}

void UIPanelHeroSelect::OnClickClose() {
  LayoutMgr::Required().ClosePanel(eLM_PanelHeroSelect);
}

void UIPanelHeroSelect::OnClickTalent() {
  HeroPhotoMgr::Required().ChangePhotoView();
}

void UIPanelHeroSelect::OnDragEvent(eDragEvent eventType, Engine::Vector2 offset) {
  if (eventType != eDragEvent::Drag) return;
  // The drag becomes a share of the screen's width with its sign turned: 192 pixels on a screen
  // 1920 wide give -0.1. The same share of any screen thus turns the hero equally.
  HeroPhotoMgr::Required().RotatePhoto(-offset.x / static_cast<float>(Engine::Screen::current.width));
}

void UIPanelHeroSelect::OnFrame() {
  if (Engine::Input::WentDown(Engine::Key('h'))) {
    Engine::Log::Error("去除引用");
    // Only the template's image loses its sprite; the icons already in the list are separate
    // images and keep theirs.
    if (auto* image = HeroIconTemplate ? HeroIconTemplate->Get<Engine::Image>() : nullptr) image->SetSprite(nullptr);
  } else if (Engine::Input::WentDown(Engine::Key('j'))) {
    Engine::Log::Error("UnloadUnusedAssets");
    Engine::Resources::UnloadUnused();
  }
}

// A reload destroys the screen without hiding it.
void UIPanelHeroSelect::OnDestroyed() {
  RemoveIcons();
  // A hidden screen has already reset the photo in ShowPanel. The manager is asked for with
  // Instance and tested, as it may be gone by now.
  if (isShow && HeroPhotoMgr::Instance()) HeroPhotoMgr::Instance()->ResetData();
}

}  // namespace MavoGame
