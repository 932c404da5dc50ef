/*
 * Runs the tutorial steps that show a pop-up or a screen. OnEnterConditionMet checks the prefab
 * and loads it, and a step that can't show anything finishes at once so that the tutorial goes on.
 * After that the end comes from a button's callback or from UpdateNode, which watches for a
 * vanished pop-up or counts down the time.
 */
#include "story/tutorial/GuideNodes.h"

#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/media/AudioClip.h"
#include "engine/scene/Scene.h"
#include "story/player/StoryGameMgr.h"
#include "story/tutorial/PopUps.h"

void SLG_WeakGuideNode::OnEnterConditionMet() {
  if (!RequirePopUp(GuidePrefab)) return OnFinish();
  const Engine::Ref<SceneEventListener2> building = RequireBuilding(TargetId, ObjectName);
  if (!building && !m_showsWithoutBuilding) return OnFinish();
  m_popUp = curGraph->LoadUIPrefab(*GuidePrefab);
  if (!m_popUp) return;
  const CommonBuildingUI::Action answer(this, &SLG_WeakGuideNode::OnClickGuide);
  // Both answers lead to the same method. With no target, the buttons stay where the prefab has
  // them.
  m_popUp->Get<CommonBuildingUI>()->SetBtnInfo(building ? building->OperationUIRoot.Get() : nullptr, answer, answer);
}

void SLG_WeakGuideNode::UpdateNode(float) {
  if (isEnter && !m_popUp) OnFinish();  // whoever destroyed it took the answer along
}

void SLG_WeakGuideNode::OnClickGuide() {
  // A confirmation comes only after the pop-up's animation, and the step may have stopped by then.
  if (!IsRunning()) return;
  OnFinish();
  if (StoryGameMgr::instance) StoryGameMgr::instance->PlaySoundEffect(Clip);
}

void SLG_ForceGuideNode::OnEnterConditionMet() {
  // Looks at the stored template before anything is loaded, because a guide without a button could
  // never be tapped away.
  const auto* stored = GuidePrefab ? GuidePrefab->Root().Get<SLG_ForceGuide>() : nullptr;
  if (!Require(stored ? stored->Btn.Get() : nullptr, "SLG_ForceGuide with a button on its GuidePrefab")) {
    return OnFinish();
  }
  instantObject = curGraph->LoadUIPrefab(*GuidePrefab);
  if (instantObject) instantObject->Get<SLG_ForceGuide>()->SetCallBack({this, &SLG_ForceGuideNode::OnClickGuide});
}

void SLG_ForceGuideNode::UpdateNode(float) {
  if (isEnter && !instantObject) OnFinish();
}

void SLG_ForceGuideNode::OnClickGuide() {
  Engine::Destroy(instantObject);
  OnFinish();
}

void SLG_LoadUINode::OnEnterConditionMet() {
  if (!Require(UIPrefab, "UIPrefab")) return OnFinish();
  Engine::Destroy(instantObject);  // of an entry that is still running; nobody else would take it away
  instantObject = Engine::Instantiate(*UIPrefab);
  m_countdown.Start();
}

void SLG_LoadUINode::UpdateNode(float deltaTime) {
  if (!m_countdown.Advance(deltaTime, Duration)) return;
  m_countdown.Stop();
  Engine::Destroy(instantObject);
  OnFinish();
}

// Apart from a new entry, only the countdown's end removes the screen, so a step that stops
// earlier has to do it here.
void SLG_LoadUINode::OnAbandoned() {
  Engine::DestroyNow(instantObject);
}
