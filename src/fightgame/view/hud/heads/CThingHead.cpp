/*
 * Drives the head of one creature on nodes that it gets from the head panel. The constructor asks
 * the panel for a node and looks up the bars in it; after that, UpdatePos does the work over time,
 * while the setters change single parts, mostly through the panel. Screen() and CampScreen() are
 * the gate for those calls: they give null once the node is gone, so a call after RemoveHead ends
 * there. m_showHead stops UpdatePos, and with it the movement, the delayed bar and the bubble's
 * countdown.
 */
#include "fightgame/view/hud/heads/CThingHead.h"

#include <algorithm>
#include <utility>

#include "core/scene/TemplateParts.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/render/Camera.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/stage/StageView.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "fightgame/view/views/Placement.h"
#include "framework/runtime/TimeStep.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/NewEntity.h"
#include "ui/root/paths/Searches.h"

namespace MavoGame {

CThingHead::CThingHead(eShowHeadType type, int64_t creatureUid) : headType(type), m_uid(creatureUid) {
  if (const Client* client = Client::Inst()) HPFollowSpeed = client->HPFollowSpeed;
  const HeadModule* head = HeadModule::Registered();
  // Without the panel the object still has its type, uid and speed, but no node, and stays that
  // way.
  if (!head || !head->m_uiHead) return;
  m_screen = head->m_uiHead;
  m_headObj = m_screen->Create(type);
  // A camp's head leaves both refs empty, so UpdatePos has no delayed bar to drain.
  if (type != eShowHeadType::Explore_Camp) {
    m_Slider = Hud::ComponentOf<Engine::Slider>(FindPart(m_headObj, "HP"));
    m_SubSlider = Hud::ComponentOf<Engine::Image>(FindPart(m_headObj, "HP/HPSlider2"));
  }
  // Keeps the new head out of sight until UpdatePos gives it a real place.
  UpdatePosToHide();
  const Engine::Node* bar = FindPart(m_headObj, "HP");
  // Must match the node's state, because ShowHp acts on a change only. With a wrong value here,
  // the first call could be skipped.
  isShowHp = bar && bar->IsActive();  // the other types show it as their template does
  if (type == eShowHeadType::Player_AllShow) ShowHp(true);
}

UIPanelHead* CThingHead::Screen() const {
  return m_headObj ? m_screen.Get() : nullptr;
}

// Gate for level, icon, stars by number and effect: on heads of other types these calls do
// nothing.
UIPanelHead* CThingHead::CampScreen() const {
  return headType == eShowHeadType::Explore_Camp ? Screen() : nullptr;
}

Engine::Node* CThingHead::GetHeadObjTran() const {
  return m_headObj;
}

void CThingHead::RemoveHead() {
  if (Screen()) m_screen->Remove(*m_headObj);
  // With the node forgotten, a second call does nothing.
  m_headObj = nullptr;
}

void CThingHead::UpdatePos(Engine::Vector3 wPos, float deltaTime) {
  Engine::Node* node = m_headObj;
  if (!m_showHead || !node) return;
  // An unusable position leaves the head where it was, while bar and bubble go on.
  if (IsFinite(wPos)) node->SetPosition(wPos);
  const float seconds = UsableStep(deltaTime);
  const Engine::Slider* bar = m_Slider;
  Engine::Image* delayed = m_SubSlider;
  if (bar && delayed && delayed->FillAmount() != bar->Value()) {
    // At a speed of 0.5, a drop from 1 to 0.4 takes 1.2 seconds: a step of 0.1 seconds takes off
    // 0.05. The maximum stops the delayed bar at the real one and, after healing from 0.4 to 0.7,
    // lifts it to 0.7 at once.
    delayed->SetFillAmount(std::max(delayed->FillAmount() - HPFollowSpeed * seconds, bar->Value()));
  }
  if (chatDruation > 0 && chatTrans) {
    chatDruation -= seconds;
    if (chatDruation <= 0) chatTrans->SetActive(false);
  }
}

void CThingHead::UpdatePosToHide() {
  if (m_headObj) m_headObj->SetPosition(s_headHidePos);
}

Engine::Vector2 CThingHead::GetHeadNameScreenPos(Engine::Vector3 wPos) const {
  const Engine::Camera* camera = Engine::Camera::Main();
  // Without a main camera the result is (0, 0), which can't be told from a real corner position.
  return camera ? Engine::Vector2(camera->WorldToScreen(wPos)) : Engine::Vector2();
}

void CThingHead::SetHp(int32_t cur, int32_t max) {
  if (!m_showHp) return;
  Hud::SetBar(m_Slider, Hud::Fraction(cur, max));
  // At full HP the delayed bar follows at once. UpdatePos would do that too, but not while the
  // head is hidden.
  if (cur == max && m_SubSlider) m_SubSlider->SetFillAmount(Hud::Fraction(cur, max));
  lastUpdateFrame = FGLua::CurrentFrameIndex;
}

void CThingHead::SetHud(std::string_view text, eHUDType type, float damagePercent, bool isSkillDamage) {
  if (Screen()) m_screen->SetHud(m_headObj, text, type, m_hudPos, damagePercent, isSkillDamage);
}

void CThingHead::ShowChatStr(std::string_view str, float duration) {
  if (!Screen()) return;
  // The bubble is made at its first use and then kept; HideChat and the timeout only switch it
  // off.
  if (!chatTrans) {
    chatTrans = m_screen->CreateChat();
    if (!chatTrans) return;
    UIPanelHead::Attach(*chatTrans, *m_headObj, {});
  }
  chatTrans->SetActive(true);
  // A new text replaces the time left and doesn't add to it: with 3 seconds left, a duration of 2
  // leaves 2. A duration of 0 starts no countdown, and the bubble stays until HideChat.
  chatDruation = duration;
  m_screen->SetChatStr(chatTrans, str);
}

void CThingHead::HideChat() {
  SetActiveSelf(chatTrans, false);
  chatDruation = 0;
}

void CThingHead::SetLockBtn(bool toShow) {
  // The wish is stored even without a node. The button itself is made when it is first to be
  // shown, so a head that is never a target has none.
  if (std::exchange(isShowLockBtn, toShow) == toShow || !Screen()) return;
  if (toShow && !m_LockBtn) {
    m_LockBtn = m_screen->SetLockBtn(*m_headObj);
    // The button may outlive this object, so it keeps the uid.
    if (auto* button = m_LockBtn ? m_LockBtn->GetBelow<Engine::Button>(true) : nullptr) {
      button->clicked.Add([uid = m_uid] { CMonsterMgr::SetSelectMonster(uid); });
    }
  }
  SetActiveSelf(m_LockBtn, toShow);
}

void CThingHead::OnClickLockBtn() const {
  CMonsterMgr::SetSelectMonster(m_uid);
}

void CThingHead::SetExclamationPoint(bool active) {
  if (Screen()) m_screen->SetExclamationPointActive(*m_headObj, active);
}

void CThingHead::SetTeam(bool bTeam) {
  if (Screen()) m_screen->SetTeam(*m_headObj, bTeam);
}

// For hiding, bars and stars are moved away as well as switched off, and SetHeadShow2 then hides
// the whole head and stops UpdatePos.
void CThingHead::SetHeadShow(bool bShow) {
  if (!Screen()) return;
  PlaceBarsAndStars(bShow ? Engine::Vector2() : s_headHidePos);
  // Undoes the move with which SetHeadShow2 takes the button away on hiding.
  if (bShow && m_LockBtn) m_LockBtn->SetLocalPosition(UIPanelHead::kLockButtonPlace);
  ShowHp(bShow);
  ShowStarList(bShow);
  SetHeadShow2(bShow);
}

void CThingHead::SetHeadShow2(bool bShow) {
  m_showHead = bShow;
  if (!bShow && m_LockBtn) m_LockBtn->SetLocalPosition(s_headHidePos);
  SetHeadEnable(bShow);
}

// Uses m_headObj unchecked, so callers must have asked Screen() first. A template may lack either
// part.
void CThingHead::PlaceBarsAndStars(Engine::Vector2 position) {
  for (Engine::Node* part : {m_headObj->Find("HP"), MVUI::FindTrans(m_headObj, "star_list")}) {
    if (part) part->SetLocalPosition(position);
  }
}

void CThingHead::ShowHp(bool bShow) {
  // Passes on changes only. The flag is updated even when there is no node to show it.
  if (std::exchange(isShowHp, bShow) != bShow && Screen()) m_screen->ShowHp(*m_headObj, bShow, false);
}

void CThingHead::ShowStarList(bool bShow) {
  if (Screen()) m_screen->ShowStarList(*m_headObj, bShow);
}

void CThingHead::SetHeadEnable(bool value) {
  Hud::ShowByScale(m_headObj, value);
}

void CThingHead::SetHeadAlpha(float val) {
  if (Screen()) m_screen->ChangeAlpha(*m_headObj, val);
}

void CThingHead::SetLevel(int32_t level, std::string_view levelStr) {
  if (CampScreen()) m_screen->SetLevel(*m_headObj, level, levelStr);
}

void CThingHead::SetCampIcon(int32_t campId) {
  if (CampScreen()) m_screen->SetCampIcon(*m_headObj, campId);
}

void CThingHead::RevertCampIcon() {
  if (CampScreen()) m_screen->RevertCampIcon(*m_headObj);
}

void CThingHead::SetStarList(int32_t starNum, int32_t stageNum) {
  if (CampScreen()) m_screen->SetStarList(*m_headObj, starNum, stageNum);
}

void CThingHead::SetCampEffect(const NewEntity* ent, int32_t camp) {
  // Without an entity the panel gets null in place of the model.
  if (CampScreen()) m_screen->SetCampEffect(*m_headObj, ent ? ent->GetObject() : nullptr, camp);
}

}  // namespace MavoGame
