/*
 * Loads an animator controller late in the frame and replays the last trigger when the window
 * opens again. Both jobs go through the late-update queue of MVUIManager, which ends in
 * DelayPlayAnim: without an animator it loads one, otherwise it fires the stored trigger.
 */
#include "ui/widgets/pointer/MVUIController.h"

#include "assets/resources/ResMgr.h"
#include "base/runtime/Debuger.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/values/Text.h"
#include "ui/root/paths/TriggerOrPlay.h"
#include "ui/root/windows/MVUIManager.h"

void MVUIController::OnCreated() {
  Widgets::RegisterUIWindowListener(GetNode(), *this);
}

void MVUIController::OnEnabled() {
  if (!m_controller_path.empty()) MVUIManager::AddLastLateUpdate(this);
}

void MVUIController::OnDisabled() {
  MVUIManager::RemoveLastLateUpdate(this);
}

void MVUIController::SetControllerName(std::string_view path, bool is_editor) {
  if (is_editor || !path.empty()) m_controller_path = path;
}

void MVUIController::DelayPlayAnim() {
  if (!controller) {
    LoadController();
  } else if (!m_curTrigger.empty()) {
    // Passed as a copy, because SetTrigger assigns to m_curTrigger while it still reads its
    // argument.
    SetTrigger(std::string(m_curTrigger));
  }
}

void MVUIController::LoadController() {
  MVUIManager::RemoveLastLateUpdate(this);
  if (controller) return;
  controller = GetNode().GetOrAdd<Engine::Animator>();
  Engine::Asset* asset = ResMgr::GetController(m_controller_path, &GetNode());
  // An asset of another kind becomes null here, and SetTrigger then logs an error and gives 0.
  controller->SetController(dynamic_cast<Engine::AnimatorController*>(asset));
}

float MVUIController::SetTrigger(std::string_view trigger) {
  MVUIManager::RemoveLastLateUpdate(this);
  if (!controller || !controller->Controller()) {
    Debuger::LogError("[MVUIController]GetComponent Animator null " + GetNode().Name());
    return 0;
  }
  m_curTrigger = Engine::Trim(trigger);
  return UiRoot::TriggerOrPlay(*controller, m_curTrigger).seconds;
}

void MVUIController::OnWindowClose() {
  if (!controller) return;
  // Or-ed, so that a second close, which finds the animator already off, doesn't forget that it
  // was on.
  m_needEnableAnimator |= controller->IsEnabled();
  controller->SetEnabled(false);
}

void MVUIController::OnWindowOpen(bool isFirstOpen) {
  if (isFirstOpen || !controller) return;
  if (std::exchange(m_needEnableAnimator, false)) controller->SetEnabled(true);
  if (!m_curTrigger.empty()) {
    MVUIManager::AddLastLateUpdate(this);
  } else if (!controller->CurrentClips().empty()) {
    // Without a trigger the current state starts again from its beginning.
    controller->Play(controller->CurrentState().nameHash, 0, 0);
  }
}
