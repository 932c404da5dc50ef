#pragma once

#include <string>
#include <utility>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "story/graph/Countdown.h"

namespace Engine {
class Template;
}

// A pop-up that asks to confirm. Its buttons follow a node of the scene. It answers once and destroys itself: a refusal
// at once, a confirmation when its animation has played.
class CommonBuildingUI final : public Engine::Component, public Engine::PointerClickHandler {
 public:
  using Action = Engine::Callback<void()>;

  Engine::Ref<Engine::Node> BtnRoot, BtnConfirm, BtnRefuse;
  bool isForceGuide = false;  // a tap beside the buttons doesn't refuse
  std::string AnimationName;
  float AnimationDuration = 0;

  // Null unless the template's root is such a pop-up and has the button.
  static Engine::Node* ConfirmButtonOf(const Engine::Template* prefab);

  // Shows the buttons at a node, with a function for each answer.
  void SetBtnInfo(Engine::Node* target, Action success, Action fail);
  // Whether the button for "yes" can be tapped.
  void SetConfirmBtnEnabe(bool enable);
  // Answers "yes", as a tap on the button does.
  void OnClickConfirm();
  // Answers "no", as a tap on the button does.
  void OnClickRefuse();
  void OnBtnChanged() const;  // gives each button a UIClickListner
  bool IsConfirmed() const { return isClickBtn; }

  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnFrame() override;
  void OnLateFrame() override { FollowTarget(); }

  static void Describe(Engine::TypeInfo<CommonBuildingUI>& type);

 private:
  void FollowTarget() const;
  void Answer(const Action& action);

  Action successAction, failAction;
  Engine::Ref<Engine::Node> targetTrans;
  bool m_canConfirm = true;
  bool isClickBtn = false;
  float delayTime = 0;  // from the confirmation to the answer
  Story::Countdown<float> m_countdown;
};

// A pop-up with one button, which calls back. Whoever shows it takes it away. The button may pass its tap on to the
// thing behind it that the guide points at (UIClickListner).
class SLG_ForceGuide final : public Engine::Component {
 public:
  Engine::Ref<Engine::Node> Btn;

  void SetCallBack(Engine::Callback<void()> callback) { FinishEvent = std::move(callback); }
  void OnClickEvent() { FinishEvent(); }

  void OnStart() override;

  static void Describe(Engine::TypeInfo<SLG_ForceGuide>& type);

 private:
  Engine::Callback<void()> FinishEvent;
};
