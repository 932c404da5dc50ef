/*
 * Keeps the templates of heads, speech bubbles and flying numbers, and copies them on demand. Init
 * must run first: it finds the templates and HPRoot, under which Create puts each new head. A text
 * goes from SetHUD through EmitterOf, which gives the head an emitter of the right type, to
 * UIHUD::Add. When the number leaves, UIHUD asks GetHudTextRoot for a parent outside the head.
 */
#include "fightgame/view/hud/heads/UIPanelHead.h"

#include "core/scene/TemplateParts.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/content/Instantiate.h"
#include "engine/controls/Slider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "fightgame/sim/stage/Commands.h"
#include "fightgame/sim/stage/StageView.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/heads/FightGameConfig.h"
#include "fightgame/view/hud/heads/UIHUD.h"
#include "fightgame/view/views/Placement.h"
#include "ui/root/paths/Searches.h"

namespace MavoGame {
namespace {

// The position is the number of the eHUDType. Each name serves both to find the template and to
// find the copy under a head, so order and spelling matter.
constexpr std::string_view kEmitterNames[] = {"hud_0", "hud_1", "hud_2", "hud_3", "hud_4",  "hud_5",
                                              "hud_6", "hud_7", "hud_8", "hud_9", "hud_10", "hud_11"};

}  // namespace

void UIPanelHead::Init() {
  UIBase::Init();
  auto* canvas = GetNode().Get<Engine::Canvas>();
  if (canvas && CameraMgr::Instance()) canvas->SetCamera(CameraMgr::Instance()->GetSceneCamera());
  InitBattleHud();
  // Adds an empty entry and returns a reference to it, which FindParts fills later. The entries
  // must therefore stay in place while the following ones are added.
  const auto head = [this](eShowHeadType type) -> auto& {
    return HeadDic.Set(static_cast<int32_t>(type), nullptr);
  };
  FindParts({{"panel/HPRoot", HPRoot},
             {"panel/dynamic/HPSlider", head(eShowHeadType::Player_AllShow)},
             {"panel/dynamic/NoHPSlider", head(eShowHeadType::Player_HEROShow)},
             {"panel/dynamic/GreenHPSlider", head(eShowHeadType::Player_FriendShow)},
             {"panel/dynamic/CampHead", head(eShowHeadType::Explore_Camp), ScreenPart::Optional},
             {"panel/dynamic/ChatNode", chatObj},
             {"panel/dynamic/ExclamationPoint/RawImage", ExclamationPoint},
             {"panel/dynamic/LockIcon", m_LockBtn}});
  // The entry was just added, so Find gives a pointer, but the node in it is null when the
  // optional camp template is missing.
  if (Node* campHead = *HeadDic.Find(static_cast<int32_t>(eShowHeadType::Explore_Camp))) LoadCampBackground(*campHead);
}

void UIPanelHead::SetPanelActive(bool active) {
  GetNode().SetActive(active);
}

void UIPanelHead::SetPlaneDistance(float planeDistance) {
  if (auto* canvas = GetNode().Get<Engine::Canvas>()) canvas->SetPlaneDistance(planeDistance);
}

Engine::Node* UIPanelHead::Create(eShowHeadType type) {
  const Engine::Ref<Node>* original = HeadDic.Find(static_cast<int32_t>(type));
  // Covers a kind that was never entered as well as one whose template wasn't found.
  if (!original || !*original || !HPRoot) return nullptr;
  Node* head = Engine::Instantiate(**original, HPRoot);
  Attach(*head, *HPRoot, {});
  head->SetActive(true);
  return head;
}

Engine::Node* UIPanelHead::CreateChat() {
  return chatObj ? Engine::Instantiate(*chatObj) : nullptr;
}

Engine::Node* UIPanelHead::SetLockBtn(Node& head) {
  if (!m_LockBtn) return nullptr;
  Node* button = Engine::Instantiate(*m_LockBtn, &head);
  Attach(*button, head, kLockButtonPlace);
  return button;
}

void UIPanelHead::Remove(Node& head) {
  // Must come before the destruction, because the icon's picture is reached through the head's
  // nodes.
  ResetCampIcon(head);
  Engine::Destroy(&head);
}

// Sets the local values after the change of parent, so that they are measured in the new parent's
// space.
void UIPanelHead::Attach(Node& part, Node& parent, Engine::Vector3 localPosition) {
  if (part.Parent() != &parent) part.SetParent(&parent, false);
  part.SetLocalPosition(localPosition);
  part.SetLocalRotation({});
  part.SetLocalScale(Engine::Vector3::One);
}

void UIPanelHead::UpdatePos(Node& head, Engine::Vector3 pos) {
  // A position with an infinite or undefined coordinate is ignored, and the head stays where it
  // was.
  if (IsFinite(pos)) head.SetPosition(pos);
}

void UIPanelHead::SetHp(Node& head, int32_t cur, int32_t max) {
  Hud::SetBar(Hud::ComponentOf<Engine::Slider>(head.Find("HP")), Hud::Fraction(cur, max));
}

void UIPanelHead::ShowHp(Node& head, bool bShow, bool /*isTeamMate*/) {
  SetActiveSelf(head.Find("HP"), bShow);
}

void UIPanelHead::ChangeAlpha(Node& head, float value) {
  head.GetOrAdd<Engine::CanvasGroup>()->SetAlpha(value);
}

void UIPanelHead::SetChatStr(Node* item, std::string_view chatStr) {
  SetPartText(FindPart(item, "Text"), chatStr);
}

void UIPanelHead::SetExclamationPointActive(Node& head, bool active) {
  Node* mark = MVUI::FindTrans(&head, "ExclamationPoint");
  if (!mark) return;
  mark->SetActive(active);
  // Set at each call, so the mark returns to 900 units above the head's origin even if something
  // moved it.
  mark->SetLocalPosition({0, 900, 0});
}

void UIPanelHead::SetNameEnable(Node& head, bool val) {
  // Works through the label's scale, so the node itself is not switched off.
  Hud::ShowByScale(head.Find("name/name"), val);
}

void UIPanelHead::InitBattleHud() {
  m_hudList.resize(std::size(kEmitterNames));
  // Starts at 1, so slot 0 stays null and type 0 never gets an emitter. A type whose template is
  // missing stays null too and shows nothing.
  for (size_t type = 1; type < m_hudList.size(); ++type) {
    const std::string path = "panel/dynamic/" + std::string(kEmitterNames[type]);
    Engine::Ref<Node> node;
    FindParts({{path, node}});
    if (node) m_hudList[type] = node->GetOrAdd<UIHUD>();
  }
}

void UIPanelHead::SetHud(Node* head, std::string_view str, eHUDType type, Engine::Vector2 /*offsetPos*/,
                         float damagePercent, bool isSkillDamage) {
  if (head) SetHUD(*head, type, str, damagePercent, isSkillDamage);
}

void UIPanelHead::SetHUD(Node& head, eHUDType eType, std::string_view text, float damagePercent, bool isSkillDamage) {
  // These kinds stop here, before an emitter is made for them.
  if (eType == eHUDType::ENEMY_DIZZY || eType == eHUDType::ENEMY_SLIENT || eType == eHUDType::ENEMY_HEADSHOOT) return;
  if (UIHUD* emitter = EmitterOf(head, static_cast<size_t>(eType))) {
    emitter->Add(std::string(text), {}, GetFontSize(eType, damagePercent, isSkillDamage));
  }
}

// Makes the emitter at a head's first text of that type and finds it by name afterwards. A
// negative type turns into a huge size_t and fails the range check.
UIHUD* UIPanelHead::EmitterOf(Node& head, size_t type) {
  if (type >= m_hudList.size() || !m_hudList[type]) return nullptr;
  if (const Node* known = head.Find(kEmitterNames[type])) return known->Get<UIHUD>();
  UIHUD* emitter = Engine::Instantiate(*m_hudList[type], &head);
  emitter->HudType = static_cast<int32_t>(type);
  Node& node = emitter->GetNode();
  // The lookup above depends on this name; without it each text would get a new emitter, with a
  // queue of its own.
  node.SetName(kEmitterNames[type]);
  const bool isHealing = static_cast<eHUDType>(type) == eHUDType::FIGHT_ADDBLOOD;
  // Healing numbers start 50 units to the right and 50 below the head's origin, apart from the
  // other types.
  Attach(node, head, isHealing ? Engine::Vector3(50, -50, 0) : Engine::Vector3());
  node.SetActive(true);
  return emitter;
}

int32_t UIPanelHead::GetFontSize(eHUDType eType, float damagePercent, bool isSkillDamage) const {
  const bool isCritical = eType == eHUDType::ENEMY_ONCRIT;
  // Only plain and critical hits grow with the damage. Other kinds, and all kinds while no
  // settings exist, are written at 96.
  if (!FightGameConfig::instance || !(isCritical || eType == eHUDType::ENEMY_ONHIT)) {
    return FightGameConfig::kDefaultFontSize;
  }
  return FightGameConfig::instance->FontSizeOfHit(isCritical, isSkillDamage, damagePercent);
}

Engine::Node* UIPanelHead::GetHudTextRoot(int32_t type) {
  // An entry whose node has gone is treated like a missing one: a new root, such as "HudRoot3" for
  // type 3, is made and replaces it.
  if (const Engine::Ref<Node>* known = HudRoots.Find(type); known && *known) return *known;
  Node* root = Node::Make("HudRoot" + std::to_string(type), m_panel ? m_panel.Get() : &GetNode());
  root->MakeRect();
  HudRoots.Set(type, root);
  return root;
}

}  // namespace MavoGame
