/*
 * Keeps the heroes' heads in step with the HP and energy reported for them, and passes on the wish
 * to cast a skill. The sliders themselves hold the state: whether a hero lives or is ready is read
 * back from his bars, so a bar must be set before RefreshIcon is called. m_IconList owns the
 * reusable records by slot, while m_IconDic says which of them stand for a hero now. Clicks and
 * the automatic mode both end in UseSkillByHero, which calls BattleControlModule's callback.
 * InitHeads has to come first, as SetSkillIcon does nothing without the template and the root.
 */
#include "fightgame/view/hud/controls/SkillHeads.h"

#include <iterator>
#include <string>

#include "core/scene/NodeWork.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/render/Material.h"
#include "fightgame/client/story/GuideMgr.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/panels/UIBase.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"

namespace MavoGame {
namespace {

constexpr float kReadyHeadScale = 1.2f;

// A head without an HP slider counts as dead, and so can never be ready.
bool IsHeroAlive(const IconData& head) {
  return head.HP_Slider && head.HP_Slider->Value() > 0;
}

bool HasFullEnergy(const IconData& head) {
  return head.Skill_Slider && head.Skill_Slider->Value() >= 1;
}

}  // namespace

void SkillHeads::InitHeads() {
  Engine::Ref<Engine::Image> grayHolder;
  m_screen.FindParts({{"panel/dynamic", grayHolder},
                      {"panel/dynamic/SkillRoot", m_SkillRoot},
                      {"panel/dynamic/SkillRoot/SkillIcon", skill_base},
                      {"panel/dynamic/WeakGuide", WeakGuideGo},
                      {"panel/dynamic/AutoFightBtn", AutoFightBtn},
                      {"panel/dynamic/ManualBtn", ManualBtn}});
  // The image on this node serves only as the carrier of the material for dead heroes' pictures.
  if (grayHolder) GrayMat = grayHolder->GetMaterial();
  if (!SkillOperationEnable) SwitchSkillRoot(false);
}

void SkillHeads::OnHeadsShown() {
  HideWeakGuide();
  if (const auto map = FightTable<CsvMapCfg>(eAC_CsvMapCfg)->GetMapInfoCSV(FGLua::MapId)) {
    needShowWeakGuide = map->ShowWeakGuide;
  }
}

// Clearing m_IconDic ends the registrations. The records and their nodes stay in m_IconList for
// the next show.
void SkillHeads::OnHeadsHidden() {
  m_IconDic.Clear();
  for (const auto& head : m_IconList) SetActiveSelf(head->trans, false);
}

void SkillHeads::UnloadHeadSprites() {
  for (const auto& head : m_IconList) Hud::UnloadTexture(head->Icon.Get());
}

void SkillHeads::SetSkillIcon(int32_t index, int64_t playerId, int32_t heroType) {
  if (index < 0 || index > kLastSlot) throw Engine::ArgumentError("there is no skill slot " + std::to_string(index));
  // A player who is already registered keeps his head, even if another slot is asked for.
  if (m_IconDic.Contains(playerId) || !skill_base || !m_SkillRoot) return;
  // Fills the list up to the slot, giving each new record this hero's data. A first call for slot
  // 2 makes three records with the same playerId, but only slot 2's enters m_IconDic, so
  // HeadsOfType passes over the other two.
  while (std::ssize(m_IconList) <= index) {
    m_IconList.push_back(GetIconData(*Engine::Instantiate(*skill_base, m_SkillRoot), index, playerId, heroType));
  }
  const std::shared_ptr<IconData> head = m_IconList[index];
  // The comparison matters: slot 0 may carry the id of a hero who is registered in slot 2, and his
  // entry must stay.
  if (HeadOf(head->playerId) == head) m_IconDic.Remove(head->playerId);  // the slot's earlier hero
  head->index = index;
  head->playerId = playerId;
  head->heroType = heroType;
  if (head->Icon) LoadIconSprite(*head->Icon, heroType);
  // The bars start at full HP and no energy, so the hero is alive but not ready until SetEnergyNum
  // reports more.
  Hud::SetBar(head->HP_Slider, 1);
  Hud::SetBar(head->Skill_Slider, 0);
  m_IconDic.Add(playerId, head);
  SetActiveSelf(head->trans, true);
  RefreshIcon(*head);  // a reused head may still look dead or ready
}

std::shared_ptr<IconData> SkillHeads::GetIconData(Engine::Node& trans, int32_t index, int64_t playerId,
                                                  int32_t heroType) {
  const auto head = std::make_shared<IconData>(IconData{
      .trans = &trans,
      .index = index,
      .playerId = playerId,
      .heroType = heroType,
      .Icon = Hud::ComponentOf<Engine::Image>(trans.Find("Icon")),
      .UseSkillBtn = Hud::ComponentOf<Engine::Button>(trans.Find("Icon")),
      .EnergyMax = trans.Find("EnergyMax"),
      .HeroTypeIcon = trans.Find("HeroTypeIcon"),
      .DeadIcon = trans.Find("DeadIcon"),
      .HP_Slider = Hud::ComponentOf<Engine::Slider>(trans.Find("Slider_Hp")),
      .Skill_Slider = Hud::ComponentOf<Engine::Slider>(trans.Find("Slider_Skill")),
  });
  if (head->Icon) LoadIconSprite(*head->Icon, heroType);
  // The type is read from the record at the click, not fixed here, so the button still fits after
  // the slot has passed to another hero.
  if (head->UseSkillBtn) head->UseSkillBtn->clicked.Add(&m_screen, [this, head] { UseSkillByHero(head->heroType); });
  return head;
}

void SkillHeads::LoadIconSprite(Engine::Image& image, int32_t heroType) {
  const auto hero = FightTable<CsvPlayerCfg>(eAC_CsvPlayerCfg)->GetData(heroType);
  // Without a table row or a picture the image is emptied, or a reused head would go on showing
  // the earlier hero.
  if (!hero || !Hud::LoadTexture(&image, hero->IconRes)) Hud::UnloadTexture(&image);
}

std::shared_ptr<IconData> SkillHeads::HeadOf(int64_t playerId) const {
  const std::shared_ptr<IconData>* head = m_IconDic.Find(playerId);
  return head ? *head : nullptr;
}

// Heads in this list have a node, so callers use trans unchecked. The list is a copy, and stays
// valid when a callback registers or removes heads during a loop over it.
std::vector<std::shared_ptr<IconData>> SkillHeads::HeadsOfType(int32_t heroType) const {
  std::vector<std::shared_ptr<IconData>> heads;
  for (const auto& head : m_IconList) {
    if (head->heroType == heroType && head->trans && HeadOf(head->playerId) == head) heads.push_back(head);
  }
  return heads;
}

// Each type goes to the end in its turn, which leaves them in list order: for {7, 3}, head 7 moves
// last, then 3 moves behind it. Types that aren't listed end up in front.
void SkillHeads::SortSkillIcon(const std::vector<int32_t>& sortIndex) {
  for (const int32_t heroType : sortIndex) {
    for (const auto& head : HeadsOfType(heroType)) head->trans->SetSiblingIndex(-1);
  }
}

void SkillHeads::SortOneSkillIcon(int32_t index) {
  // Ends at the first match, so one head moves even if several heroes share the type.
  for (const auto& [playerId, head] : m_IconDic) {
    if (head->heroType == index && head->trans) return head->trans->SetSiblingIndex(-1);
  }
}

void SkillHeads::SwitchSkillRoot(bool on) {
  SetActiveSelf(m_SkillRoot, on && SkillOperationEnable);
  // The guide's node lies beside the skill root, not in it, and wouldn't vanish with it.
  if (!on) HideWeakGuide();
}

void SkillHeads::SetIconHP(int64_t playerId, int32_t curHP, int32_t maxHP) {
  const std::shared_ptr<IconData> head = HeadOf(playerId);
  if (!head) return;
  Hud::SetBar(head->HP_Slider, Hud::Fraction(curHP, maxHP));
  RefreshIcon(*head);
}

void SkillHeads::SetEnergyNum(int64_t playerId, int32_t curEnergy, int32_t maxEnergy) {
  const std::shared_ptr<IconData> head = HeadOf(playerId);
  if (!head) return;
  // Has to be read before the bar changes. Going from 80 to 100 of 100 asks for the guide; a
  // second report of 100 doesn't, but it does trigger the automatic use again.
  const bool wasFull = HasFullEnergy(*head);
  Hud::SetBar(head->Skill_Slider, Hud::Fraction(curEnergy, maxEnergy));
  RefreshIcon(*head);
  GuideMgr* guides = GuideMgr::Instance();
  // Asked after RefreshIcon, which empties the energy bar of a dead hero. A dead hero therefore
  // takes the branch for lost energy, whatever was reported.
  if (IsHeroAlive(*head) && HasFullEnergy(*head)) {
    if (guides && !wasFull) guides->CheckShowSkillGuide(head->heroType);
    CheckCanAutoUseSkill(head->heroType);
  } else if (guides) {
    guides->OnEnergyLost(head->heroType);
  }
}

void SkillHeads::RefreshIcon(IconData& data) {
  const bool isAlive = IsHeroAlive(data);
  const bool isReady = isAlive && HasFullEnergy(data);
  Hud::SetInteractable(data.UseSkillBtn, isReady);
  SetActiveSelf(data.EnergyMax, isReady);
  Hud::SetScale(data.trans, isReady ? kReadyHeadScale : 1);
  // Revival alone doesn't make the head ready; energy must be reported anew. CheckCanShowWeakGuide
  // relies on this too, since it looks at the energy bar and not at HP.
  if (!isAlive) Hud::SetBar(data.Skill_Slider, 0);
  if (data.Icon) data.Icon->SetMaterial(isAlive ? nullptr : GrayMat.Get());
  SetActiveSelf(data.DeadIcon, !isAlive);
  CheckCanShowWeakGuide();
}

void SkillHeads::UseSkillByHero(int32_t heroType) {
  Hud::PlaySound(Hud::kTapSound);
  // Two heroes of one type are both reported, each with his own playerId.
  for (const auto& head : HeadsOfType(heroType)) {
    const BattleControlModule* module = BattleControlModule::Registered();
    if (module) Hud::Tell(module->OnClickHeroHead, head->playerId);
  }
  CheckCanShowWeakGuide();
  // Cleared after the check above, so the weak guide can return with the next check at the
  // earliest.
  isShowForceGuide = false;
}

void SkillHeads::CheckCanAutoUseSkill(int32_t heroType) {
  if (AutoUseSkill == AutoFightEnum::Open) UseSkillByHero(heroType);
}

// Disabled hides both buttons. Switching to Open casts nothing by itself: a head that is already
// full waits for its next energy report.
void SkillHeads::SwitchAutoUseSkill(AutoFightEnum status) {
  AutoUseSkill = status;
  SetActiveSelf(AutoFightBtn, status == AutoFightEnum::Open);
  SetActiveSelf(ManualBtn, status == AutoFightEnum::Close);
}

// Both buttons get the same function, which isn't told which one was tapped; AutoUseSkill tells
// the mode.
void SkillHeads::SetClickAutoFightEvent(const Engine::Callback<void()>& action) {
  for (const auto& node : {AutoFightBtn, ManualBtn}) {
    if (auto* button = Hud::ComponentOf<Engine::Button>(node)) button->clicked.Set(action);
  }
}

Engine::Vector3 SkillHeads::GetSkillWorldPos(int32_t heroType) const {
  const auto heads = HeadsOfType(heroType);
  return heads.empty() ? Engine::Vector3() : heads.front()->trans->Position();
}

void SkillHeads::OnShowForceGuide() {
  isShowForceGuide = true;
  HideWeakGuide();
}

void SkillHeads::CheckCanShowWeakGuide() {
  // Leaves the guide as it is. Whoever sets isShowForceGuide has to hide it, as OnShowForceGuide
  // does.
  if (!FGLua::IsRunning || isShowForceGuide || !needShowWeakGuide) return;
  for (const auto& [playerId, head] : m_IconDic) {
    if (!HasFullEnergy(*head) || !head->trans) continue;
    if (WeakGuideGo) WeakGuideGo->SetPosition(head->trans->Position());
    isShowWeakGuide = true;
    return SetActiveSelf(WeakGuideGo, true);
  }
  HideWeakGuide();
}

void SkillHeads::HideWeakGuide() {
  isShowWeakGuide = false;
  SetActiveSelf(WeakGuideGo, false);
}

}  // namespace MavoGame
