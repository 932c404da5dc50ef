/*
 * Runs the tutorial steps in which the player upgrades a building, fights at one, places one or
 * combines two. OnEnterConditionMet checks the templates and puts an operation and callbacks on a
 * building; the player's answer arrives through the callbacks. UpdateNode meanwhile counts down
 * the animation, or notices that other steps have changed the buildings or the ground. A step ends
 * through OnFinish, or, when placing, through a named port. Buildings can be destroyed between two
 * calls, so the references are tested before they are used.
 */
#include "story/tutorial/BuildingNodes.h"

#include <cmath>
#include <optional>
#include <utility>

#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/device/ContentMistakes.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "story/tutorial/PopUps.h"
#include "story/tutorial/SLG_GameMgr.h"
#include "story/tutorial/SLG_Ground.h"

namespace {

// The constructor adds the ports under these names, and OnSelectOption dereferences what it finds
// by them, so both must use the same text.
constexpr std::string_view kBuildSuccess = "BuildSuccess", kBuildFail = "BuildFail";

// The template's root must carry a SceneEventListener2, since the result is used unchecked; the
// steps make sure with RequireBuildingTemplate. The centre is snapped for the new building's size.
SceneEventListener2& PlaceBuilding(const Engine::Template& prefab, Engine::Node* parent, Engine::Vector2 centre) {
  const Engine::Ref<SceneEventListener2> building = Engine::Instantiate(prefab, parent)->Get<SceneEventListener2>();
  building->SetCenterPos(centre.x, centre.y);
  return *building;
}

// The old one goes at once, and the new one holds its cells at once: the next step finds it, and no other step builds
// in its place. A larger one moves aside when its neighbours leave it no room.
SceneEventListener2& ReplaceBuilding(SceneEventListener2& old, const Engine::Template& prefab,
                                     std::optional<int32_t> newId = {}) {
  // Made while the old one still exists, because its parent, centre and size are read from it;
  // after DestroyNow, old must not be touched. The centre can shift with the size: 4 for size 2
  // becomes 4.5 for size 3.
  SceneEventListener2& building = PlaceBuilding(prefab, old.GetNode().Parent(), old.CenterPos);
  if (newId) building.BuildingId = *newId;
  const bool isLarger = building.xSize > old.xSize || building.ySize > old.ySize;
  Engine::DestroyNow(&old.GetNode());
  // Growth along one axis is enough, as from 2 by 2 to 3 by 2. If no place is found, the mistake
  // is reported and the building is registered all the same.
  if (isLarger && !SLG_GameMgr::GetInstance()->MoveToFreePlace(building)) {
    Engine::ReportMistake("The ground has no room for the building \"" + building.GetNode().Name() + "\".");
  }
  building.Register();
  return building;
}

}  // namespace

namespace Story {

// ---- TutorialStep ----

SceneEventListener2* TutorialStep::RequireBuilding(int32_t id, std::string_view name) const {
  // Registers the buildings in the scene before the lookup, so that one created earlier in this
  // frame is found by its id.
  for (SceneEventListener2* building : Engine::Scene::FindAll<SceneEventListener2>()) building->Register();
  const Engine::Node* object = SLG_GameMgr::GetInstance()->GetObjectById(id, name);
  SceneEventListener2* building = object ? object->Get<SceneEventListener2>() : nullptr;
  Require(building, "building with the id " + Engine::ToText(id));
  return building;
}

std::string TutorialStep::MissesTapsOn(const SceneEventListener2* building) {
  constexpr std::string_view kLayer = "StoryGameObject";
  if (!building) return "";
  const Engine::Node& node = building->GetNode();
  // Both conditions count, because the touch handling casts its rays against this layer and finds
  // buildings by their colliders.
  if (node.Layer() == Engine::Scene::LayerByName(kLayer) && node.Get<Engine::Collider>()) return "";
  return Engine::Format("a tap on \"{0}\", which has no collider on the layer \"{1}\"", node.Name(), kLayer);
}

bool TutorialStep::RequireBuildingTemplate(const Engine::Template* prefab, std::string_view field) const {
  // The order matters: the second check dereferences the template that the first one has tested.
  return Require(prefab, field) &&
         Require(prefab->Root().Get<SceneEventListener2>(), "SceneEventListener2 on its " + std::string(field));
}

bool TutorialStep::RequirePopUp(const Engine::Template* prefab) const {
  return Require(CommonBuildingUI::ConfirmButtonOf(prefab), "pop-up with a confirm button");
}

bool TutorialStep::RequirePopUp(PopUpOfGround popUp) const {
  const SLG_Ground* ground = SLG_Ground::GetInstance();
  // The member pointer is applied to the ground after the ground itself has been checked, so the
  // pop-up's template is looked up when the step opens, not when it is constructed.
  return Require(ground, "SLG_Ground in the scene") && RequirePopUp((ground->*popUp).Get());
}

// ---- Upgrade and fight ----

void ConfirmedStep::OnEnterConditionMet() {
  // A fight replaces nothing, so it needs no template for a new building.
  const bool hasBuilding = !m_rules.replacesBuilding || RequireBuildingTemplate(m_newBuilding, "TargetNewPrefab");
  hasBuilding&& RequirePopUp(m_rules.popUp) ? AskPlayer() : OnFinish();
}

// Runs on entry and again from UpdateNode, whenever the building is gone or has no operation left.
// If the id leads to no building, the step ends.
void ConfirmedStep::AskPlayer() {
  eventListener = RequireBuilding(TargetId);
  if (!eventListener) return OnFinish();
  eventListener->SetCurOperation(m_rules.operation);
  eventListener->SetOperationCallBack({this, &ConfirmedStep::OnClickBtn});
}

void ConfirmedStep::OnClickBtn() {
  if (!IsRunning() || !eventListener) return;
  // This can't make UpdateNode ask again, because the countdown starts within the same call and is
  // looked at first.
  if (m_rules.confirmsOnce) eventListener->SetCurOperation(OperationType::None);
  eventListener->PlayAnimation(m_animation);
  m_countdown.Start();
}

void ConfirmedStep::UpdateNode(float deltaTime) {
  if (!isEnter) return;
  if (m_countdown.isPlaying) {
    if (m_countdown.Advance(deltaTime, AnimationDuration)) EndAnimation();
  } else if (!eventListener || eventListener->curOperation == OperationType::None) {
    AskPlayer();  // another step has replaced the building, or is done with it
  }
}

// The building may have been destroyed during the animation. Then nothing is replaced, but the
// step still finishes and the story goes on.
void ConfirmedStep::EndAnimation() {
  m_countdown.Stop();
  if (m_rules.replacesBuilding && Require(eventListener, "building left to upgrade")) {
    ReplaceBuilding(*eventListener, *m_newBuilding);
  }
  OnFinish();
}

std::string ConfirmedStep::WaitsForScripts() const {
  // During the animation the step waits for time, not for a tap.
  return isEnter && !m_countdown.isPlaying ? MissesTapsOn(eventListener) : TutorialStep::WaitsForScripts();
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
  // The pop-up check also proves that there is an SLG_Ground, whose BuildingRoot is used below
  // without another test.
  if (!RequireBuildingTemplate(BuildPrefab, "BuildPrefab") || !RequirePopUp(&SLG_Ground::CommonBuildBuildUI)) {
    return OnSelectOption(kBuildSuccess);
  }
  eventlistener = &PlaceBuilding(*BuildPrefab, SLG_Ground::GetInstance()->BuildingRoot, BuildPos);
  InstantObj = &eventlistener->GetNode();
  eventlistener->BuildingId = BuildingId;
  eventlistener->SetCurOperation(OperationType::Build);
  // When this fails, HasRoom has already ended the step and cleared its references, so nothing
  // more may be done here.
  if (!HasRoom()) return;
  SLG_GameMgr& game = *SLG_GameMgr::GetInstance();
  // Rounded down, so that -0.5 gives -1, which is outside, and not cell 0.
  if (!game.GetCell(Engine::ToInteger(std::floor(BuildPos.x)), Engine::ToInteger(std::floor(BuildPos.y)))) {
    LogError("has a BuildPos beside the ground");  // where the player might never find the building
    game.MoveToFreePlace(*eventlistener);
  }
  game.StartShowGrid();
  AskForPlace();
}

bool SLG_BuildNode::HasRoom() {
  if (SLG_GameMgr::GetInstance()->HasRoomFor(*eventlistener)) return true;
  LogError("finds no room on the ground for \"" + InstantObj->Name() + "\"");
  // Both go before OnSelectOption, whose Reset drops the references and would leave the objects in
  // the scene.
  Engine::DestroyNow(m_popUp);
  Engine::DestroyNow(InstantObj);
  OnSelectOption(kBuildSuccess);
  return false;
}

void SLG_BuildNode::AskForPlace() {
  m_popUp =
      eventlistener->LoadBuildUI({this, &SLG_BuildNode::OnConfirmCallBack}, {this, &SLG_BuildNode::OnRefuseCallBack});
  // Remembered so that UpdateNode can tell when the answer changes.
  m_fits = SLG_GameMgr::GetInstance()->CheckCanBuild(*eventlistener);
  eventlistener->ShowWhetherItFits();
}

void SLG_BuildNode::UpdateNode(float) {
  // WasSet tells a step that has placed nothing from one whose building has been destroyed; the
  // latter goes on to the refusal below.
  if (!InstantObj.WasSet()) return;
  if (!m_popUp || !eventlistener) return OnRefuseCallBack();  // whoever destroyed them took the answer along
  // Other steps take and free cells, too.
  const bool fits = SLG_GameMgr::GetInstance()->CheckCanBuild(*eventlistener);
  // The search over the whole ground is made just when the present place doesn't fit. If there is
  // room elsewhere, the player can go on dragging.
  if (!fits && !HasRoom()) return;
  // Stores the new answer and compares the old one with it, so the display is refreshed on a
  // change and not on every update.
  if (std::exchange(m_fits, fits) != fits) eventlistener->ShowWhetherItFits();
}

void SLG_BuildNode::OnConfirmCallBack() {
  if (!IsRunning()) return;
  if (!eventlistener) return OnRefuseCallBack();  // somebody has destroyed it
  // Snapped before the check, so that the cells tested are those it will stand on.
  eventlistener->SnapWhereItStands();
  // Another building may have come here while the pop-up's animation played.
  if (!SLG_GameMgr::GetInstance()->CheckCanBuild(*eventlistener)) return AskForPlace();
  eventlistener->SetCurOperation(OperationType::None);
  eventlistener->Register();
  OnSelectOption(kBuildSuccess);
}

void SLG_BuildNode::OnRefuseCallBack() {
  if (!IsRunning()) return;
  Engine::DestroyNow(InstantObj);
  OnSelectOption(kBuildFail);
}

// Reset comes first: with eventlistener empty, LeaveGridToOthers passes over this step even if it
// is still among the running nodes. The port is followed before the events are sent.
void SLG_BuildNode::OnSelectOption(std::string_view portName) {
  Reset();
  LeaveGridToOthers();
  m_listeners.Clear();
  FinishThrough(*FindPort(portName));
  if (portName == kBuildSuccess) DispatchSendEvents();
}

// The grid is shown as long as any step needs it.
void SLG_BuildNode::LeaveGridToOthers() const {
  SLG_GameMgr& game = *SLG_GameMgr::GetInstance();
  // Hidden first, then shown again for any other build step that still has its building.
  game.StopShowGrid();
  for (const StoryBaseNode* node : curGraph->RunningNodes()) {
    const auto* other = dynamic_cast<const SLG_BuildNode*>(node);
    if (!other || !other->eventlistener) continue;
    game.StartShowGrid();
    other->eventlistener->ShowWhetherItFits();
  }
}

void SLG_BuildNode::Reset() {
  InstantObj = m_popUp = nullptr;
  eventlistener = nullptr;
}

void SLG_BuildNode::OnAbandoned() {
  // Without a placed building this step has no objects to remove and no grid to hide.
  if (!InstantObj.WasSet()) return;
  Engine::DestroyNow(m_popUp);
  Engine::DestroyNow(InstantObj);
  SLG_GameMgr::GetInstance()->StopShowGrid();
}

// ---- Combining ----

void SLG_CombineNode::OnEnterConditionMet() {
  if (!RequireBuildingTemplate(CombineNewPrefab, "CombineNewPrefab") || !AskPlayer()) OnFinish();
}

bool SLG_CombineNode::AskPlayer() {
  SceneEventListener2* first = RequireBuilding(TargetId1);
  SceneEventListener2* second = first ? RequireBuilding(TargetId2) : nullptr;
  // The second id is looked up when the first was found, so a missing first building is the one
  // error logged. The members are set after the checks, so a failed attempt leaves the earlier
  // references for UpdateNode to cancel.
  if (!second) return false;
  if (first == second) {
    LogError("would combine a building with itself");
    return false;
  }
  Building1 = first;
  Building2 = second;
  first->SetCurOperation(OperationType::Combine);
  first->SetDragCallBack({this, &SLG_CombineNode::OnDragBuilding});
  return true;
}

void SLG_CombineNode::OnDragBuilding(SceneEventListener2* dragged) {
  if (!IsRunning() || !dragged) return;
  // Dropped anywhere but on the second building, the first one goes back and the step keeps
  // waiting.
  if (!Building2 || !dragged->CheckIsOverlap(*Building2)) return dragged->ResetToOriginalPosition();
  Engine::DestroyNow(&dragged->GetNode());
  if (Building2) Building2->PlayAnimation(CombineAnimation);
  m_countdown.Start();
}

void SLG_CombineNode::UpdateNode(float deltaTime) {
  if (!isEnter) return;
  // Must be asked before Building1 is looked at: the dragged building is already destroyed while
  // the countdown runs, and the step would otherwise seem not ready.
  if (!m_countdown.isPlaying) {
    // Another step may have replaced one of them, or be done with it.
    const bool isReady = Building1 && Building2 && Building1->curOperation != OperationType::None;
    if (!isReady && !AskPlayer()) {
      // If just the second building is lost, the first must not keep an operation that nobody will
      // finish.
      if (Building1) Building1->CancelOperation();
      OnFinish();
    }
    return;
  }
  if (!m_countdown.Advance(deltaTime, AnimationDuration)) return;
  m_countdown.Stop();
  // Unlike an upgrade, this gives the new building the step's own id in place of its template's.
  if (Require(Building2, "building left to combine")) ReplaceBuilding(*Building2, *CombineNewPrefab, NewBuildId);
  OnFinish();
}

std::string SLG_CombineNode::WaitsForScripts() const {
  // Asks about the first building, because that is the one the player has to drag.
  return isEnter && !m_countdown.isPlaying ? MissesTapsOn(Building1) : TutorialStep::WaitsForScripts();
}

void SLG_CombineNode::Reset() {
  Building1 = Building2 = nullptr;
  m_countdown.Stop();
}

void SLG_CombineNode::OnAbandoned() {
  if (Building1) Building1->CancelOperation();
}
