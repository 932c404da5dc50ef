#include "story/tutorial/BuildingNodes.h"

#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "story/tutorial/PopUps.h"
#include "story/tutorial/SLG_GameMgr.h"
#include "story/tutorial/SLG_Ground.h"

namespace {

constexpr std::string_view kBuildSuccess = "BuildSuccess", kBuildFail = "BuildFail";

SceneEventListener2& PlaceBuilding(const Engine::Template& prefab, Engine::Node* parent, Engine::Vector2 centre) {
  const Engine::Ref<SceneEventListener2> building = Engine::Instantiate(prefab, parent)->Get<SceneEventListener2>();
  building->SetCenterPos(centre.x, centre.y);
  return *building;
}

// The old one goes at once, so that the next step doesn't find it by its id.
SceneEventListener2& ReplaceBuilding(SceneEventListener2& old, const Engine::Template& prefab) {
  SceneEventListener2& building = PlaceBuilding(prefab, old.GetNode().Parent(), old.CenterPos);
  Engine::DestroyNow(&old.GetNode());
  return building;
}

}  // namespace

namespace Story {

// ---- TutorialStep ----

SceneEventListener2* TutorialStep::RequireBuilding(int32_t id, std::string_view name) const {
  const Engine::Node* object = SLG_GameMgr::GetInstance()->GetObjectById(id, name);
  SceneEventListener2* building = object ? object->Get<SceneEventListener2>() : nullptr;
  Require(building, "building with the id " + Engine::ToText(id));
  return building;
}

bool TutorialStep::RequireBuildingTemplate(const Engine::Template* prefab, std::string_view field) const {
  return Require(prefab, field) &&
         Require(prefab->Root().Get<SceneEventListener2>(), "SceneEventListener2 on its " + std::string(field));
}

bool TutorialStep::RequirePopUp(const Engine::Template* prefab) const {
  return Require(CommonBuildingUI::ConfirmButtonOf(prefab), "pop-up with a confirm button");
}

bool TutorialStep::RequirePopUp(PopUpOfGround popUp) const {
  const SLG_Ground* ground = SLG_Ground::GetInstance();
  return Require(ground, "SLG_Ground in the scene") && RequirePopUp((ground->*popUp).Get());
}

// ---- Upgrade and fight ----

void ConfirmedStep::OnEnterConditionMet() {
  if (m_rules.replacesBuilding && !RequireBuildingTemplate(m_newBuilding, "TargetNewPrefab")) return;
  if (!RequirePopUp(m_rules.popUp)) return;
  eventListener = RequireBuilding(TargetId);
  if (!eventListener) return;
  eventListener->SetCurOperation(m_rules.operation);
  eventListener->SetOperationCallBack({this, &ConfirmedStep::OnClickBtn});
}

void ConfirmedStep::OnClickBtn() {
  if (!IsRunning() || !eventListener) return;
  if (m_rules.confirmsOnce) eventListener->SetCurOperation(OperationType::None);
  eventListener->PlayAnimation(m_animation);
  m_countdown.Start();
}

void ConfirmedStep::UpdateNode(float deltaTime) {
  if (!m_countdown.Advance(deltaTime, AnimationDuration)) return;
  m_countdown.Stop();
  if (m_rules.replacesBuilding) {
    if (!Require(eventListener, "building left to upgrade")) return;
    ReplaceBuilding(*eventListener, *m_newBuilding);
  }
  OnFinish();
}

void ConfirmedStep::Reset() {
  eventListener = nullptr;
  m_countdown.Stop();
}

void ConfirmedStep::OnAbandoned() {
  if (eventListener) eventListener->CancelOperation();
}

}  // namespace Story

SLG_UpLevelNode::SLG_UpLevelNode()
    : ConfirmedStep({.operation = OperationType::Upgrade,
                     .popUp = &SLG_Ground::CommonBuildUpLevelUI,
                     .confirmsOnce = false,
                     .replacesBuilding = true}) {}

SLG_BattleNode::SLG_BattleNode()
    : ConfirmedStep({.operation = OperationType::Fight,
                     .popUp = &SLG_Ground::CommonBuildBattleUI,
                     .confirmsOnce = true,
                     .replacesBuilding = false}) {}

// ---- Building ----

SLG_BuildNode::SLG_BuildNode() : TutorialStep(PortSet::EnterOnly) {
  AddOutput(kBuildSuccess);
  AddOutput(kBuildFail);
}

void SLG_BuildNode::OnEnterConditionMet() {
  if (!RequireBuildingTemplate(BuildPrefab, "BuildPrefab") || !RequirePopUp(&SLG_Ground::CommonBuildBuildUI)) return;
  eventlistener = &PlaceBuilding(*BuildPrefab, SLG_Ground::GetInstance()->BuildingRoot, BuildPos);
  InstantObj = &eventlistener->GetNode();
  eventlistener->BuildingId = BuildingId;
  eventlistener->SetCurOperation(OperationType::Build);
  m_popUp =
      eventlistener->LoadBuildUI({this, &SLG_BuildNode::OnConfirmCallBack}, {this, &SLG_BuildNode::OnRefuseCallBack});
  SLG_GameMgr::GetInstance()->StartShowGrid();
  eventlistener->ShowWhetherItFits();
}

void SLG_BuildNode::OnConfirmCallBack() {
  if (!IsRunning()) return;
  if (!eventlistener) return OnRefuseCallBack();  // somebody has destroyed it
  eventlistener->SnapWhereItStands();
  eventlistener->SetCurOperation(OperationType::None);
  SLG_GameMgr::GetInstance()->RegisterObject(BuildingId, *InstantObj);
  OnSelectOption(kBuildSuccess);
}

void SLG_BuildNode::OnRefuseCallBack() {
  if (!IsRunning()) return;
  Engine::DestroyNow(InstantObj);
  OnSelectOption(kBuildFail);
}

void SLG_BuildNode::OnSelectOption(std::string_view portName) {
  Reset();
  SLG_GameMgr::GetInstance()->StopShowGrid();
  m_listeners.Clear();
  FinishThrough(*FindPort(portName));
  if (portName == kBuildSuccess) DispatchSendEvents();
}

void SLG_BuildNode::Reset() {
  InstantObj = m_popUp = nullptr;
  eventlistener = nullptr;
}

void SLG_BuildNode::OnAbandoned() {
  if (!InstantObj.WasSet()) return;
  Engine::DestroyNow(m_popUp);
  Engine::DestroyNow(InstantObj);
  SLG_GameMgr::GetInstance()->StopShowGrid();
}

// ---- Combining ----

void SLG_CombineNode::OnEnterConditionMet() {
  if (!RequireBuildingTemplate(CombineNewPrefab, "CombineNewPrefab")) return;
  SceneEventListener2* first = RequireBuilding(TargetId1);
  SceneEventListener2* second = first ? RequireBuilding(TargetId2) : nullptr;
  if (!second) return;
  if (first == second) return LogError("would combine a building with itself");
  Building1 = first;
  Building2 = second;
  first->SetCurOperation(OperationType::Combine);
  first->SetDragCallBack({this, &SLG_CombineNode::OnDragBuilding});
}

void SLG_CombineNode::OnDragBuilding(SceneEventListener2* dragged) {
  if (!IsRunning() || !dragged) return;
  Building2 = RequireBuilding(TargetId2);
  if (!Building2) dragged->CancelOperation();  // so that the error is logged once
  if (!Building2 || !dragged->CheckIsOverlap(*Building2)) return dragged->ResetToOriginalPosition();
  Engine::DestroyNow(&dragged->GetNode());
  if (Building2) Building2->PlayAnimation(CombineAnimation);
  m_countdown.Start();
}

void SLG_CombineNode::UpdateNode(float deltaTime) {
  if (!m_countdown.Advance(deltaTime, AnimationDuration)) return;
  m_countdown.Stop();
  if (!Require(Building2, "building left to combine")) return;
  ReplaceBuilding(*Building2, *CombineNewPrefab).BuildingId = NewBuildId;
  OnFinish();
}

void SLG_CombineNode::Reset() {
  Building1 = Building2 = nullptr;
  m_countdown.Stop();
}

void SLG_CombineNode::OnAbandoned() {
  if (Building1) Building1->CancelOperation();
}
