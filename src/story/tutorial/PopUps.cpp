/*
 * Hooks up, places and answers the tutorial's pop-ups. SetBtnInfo must come first: it stores the
 * target and both answers, and binds the buttons. FollowTarget then places the buttons anew in
 * each late frame. A confirmation starts a countdown that OnFrame advances, while a refusal goes
 * straight to Answer, where both paths end.
 */
#include "story/tutorial/PopUps.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/content/Template.h"
#include "engine/controls/Button.h"
#include "engine/device/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "story/screens/UIClickListner.h"
#include "story/tutorial/SLG_Ground.h"

namespace {

UIClickListner& ClickListenerOf(Engine::Node& button) {
  // Adds a listener only where the button has none, so repeated calls share one.
  return *button.GetOrAdd<UIClickListner>();
}

}  // namespace

// Reads the template's own root, so a caller can check a prefab before loading it. LoadBuildingUI
// depends on this when it uses the loaded component directly.
Engine::Node* CommonBuildingUI::ConfirmButtonOf(const Engine::Template* prefab) {
  const auto* popUp = prefab ? prefab->Root().Get<CommonBuildingUI>() : nullptr;
  return popUp ? popUp->BtnConfirm.Get() : nullptr;
}

void CommonBuildingUI::SetBtnInfo(Engine::Node* target, Action success, Action fail) {
  GetNode().SetLocalPosition({});
  GetNode().SetLocalScale({1, 1, 1});
  targetTrans = target;
  successAction = std::move(success);
  failAction = std::move(fail);

  const auto bind = [this](Engine::Node* button, void (CommonBuildingUI::*onClick)()) {
    if (!button) return;
    ClickListenerOf(*button).SetRoot(&GetNode());
    ClickListenerOf(*button).SetCallBack({this, onClick});
  };
  bind(BtnConfirm, &CommonBuildingUI::OnClickConfirm);
  bind(BtnRefuse, &CommonBuildingUI::OnClickRefuse);
  FollowTarget();  // it may be drawn before its first late frame
}

void CommonBuildingUI::OnBtnChanged() const {
  if (BtnConfirm) ClickListenerOf(*BtnConfirm);
  if (BtnRefuse) ClickListenerOf(*BtnRefuse);
}

void CommonBuildingUI::SetConfirmBtnEnabe(bool enable) {
  constexpr float kAlphaWhenOff = 0.35f;
  // Kept even without a button, because OnClickConfirm can also be called from code and tests it
  // there.
  m_canConfirm = enable;
  if (!BtnConfirm) return;
  BtnConfirm->GetOrAdd<Engine::CanvasGroup>()->SetAlpha(enable ? 1 : kAlphaWhenOff);
  if (auto* image = BtnConfirm->Get<Engine::Image>()) image->SetTakesHits(enable);
  if (auto* button = BtnConfirm->Get<Engine::Button>()) button->isInteractable = enable;
}

void CommonBuildingUI::OnClickConfirm() {
  // A tap on the button's label arrives even when its image takes none.
  if (!m_canConfirm || isClickBtn) return;
  isClickBtn = true;
  // Without an animation's name there is nothing to wait for, so a duration that is set anyway
  // doesn't count.
  delayTime = AnimationName.empty() ? 0 : AnimationDuration;
  m_countdown.Start();
  auto* animator = GetNode().Get<Engine::Animator>();
  if (animator && !AnimationName.empty()) animator->Play(AnimationName);
}

void CommonBuildingUI::OnClickRefuse() {
  // Once confirmed, a refusal is ignored, also while the animation still plays.
  if (!isClickBtn) Answer(failAction);
}

void CommonBuildingUI::OnPointerClick(Engine::PointerEvent&) {
  if (!isForceGuide) OnClickRefuse();
}

void CommonBuildingUI::OnFrame() {
  if (m_countdown.Advance(Engine::Clock::Delta(), delayTime)) Answer(successAction);
}

void CommonBuildingUI::Answer(const Action& action) {
  // A second answer before the node is gone ends here. The node is doomed before the action runs,
  // so an action that leads back to this pop-up can't answer twice. Destroy must leave the node
  // alive for the moment, since the action is its member.
  if (Engine::IsDoomed(*this)) return;
  Engine::Destroy(&GetNode());
  action();
}

void CommonBuildingUI::FollowTarget() const {
  const Engine::Camera* camera = Engine::Camera::Main();
  const SLG_Ground* ground = SLG_Ground::GetInstance();
  if (!targetTrans || !BtnRoot || !camera || !ground) return;
  const Engine::Vector3 point = camera->WorldToViewport(targetTrans->Position());
  const Engine::Vector2 screen = ground->GetUIScreenSize();
  const Engine::Vector2 buttons = BtnRoot->Rect() ? BtnRoot->Rect()->Size() : Engine::Vector2();
  // They stay on the screen when the target leaves it, because a forced guide has no other way out.
  const auto place = [](float part, float length, float own) {
    // Buttons larger than the screen get a limit of 0 and stand in the middle; a negative one
    // would break std::clamp's rule that low is not above high.
    const float most = std::max((length - own) / 2, 0.0f);
    // The viewport runs from 0 to 1, the canvas from its middle. With a screen of 1000 and buttons
    // of 200 the limit is 400: 0.75 gives 250, and 0.95 gives 450, cut to 400.
    return std::clamp((part - 0.5f) * length, -most, most);
  };
  BtnRoot->SetLocalPosition({place(point.x, screen.x, buttons.x), place(point.y, screen.y, buttons.y), 0});
}

void SLG_ForceGuide::OnStart() {
  if (!Btn) return;
  ClickListenerOf(*Btn).SetRoot(&GetNode());
  ClickListenerOf(*Btn).SetCallBack({this, &SLG_ForceGuide::OnClickEvent});
}
