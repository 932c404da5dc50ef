/*
 * Ties a building to the grid, the pointer and its pop-ups. On start it snaps to the grid and
 * registers, which holds its cells; one that is still being placed registers later. From then on
 * curOperation decides what the pointer does: Combine and Build allow dragging, while Upgrade,
 * Fight and Demolish open a pop-up on a tap. A drag moves the node, takes the snapped centre from
 * it and, during Build, updates the confirm button and the overlay.
 */
#include "story/tutorial/SceneEventListener2.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/content/Template.h"
#include "engine/device/ContentMistakes.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "story/graph/EventManager.h"
#include "story/player/StoryGameMgr.h"
#include "story/tutorial/GlobalTouchEvent.h"
#include "story/tutorial/PopUps.h"
#include "story/tutorial/SLG_GameMgr.h"
#include "story/tutorial/SLG_Ground.h"
#include "ui/root/paths/Searches.h"

void SceneEventListener2::OnStart() {
  // Needed here for a building that is being placed, because Register returns before it snaps.
  if (!is2D) OnCenterPosChanged();
  Register();
  GetNode().SetTag(SLG_Ground::SceneClickTag);
  animator = GetNode().Get<Engine::Animator>();
  if (!OperationUIRoot) OperationUIRoot = MVUI::FindTrans(&GetNode(), "OperationUIRoot");
  if (!OperationUIRoot) {
    Engine::ReportMistake("建筑物上的OperationUIRoot不存在，请检查 建筑物id:" + Engine::ToText(BuildingId));
  }
}

void SceneEventListener2::Register() {
  // A building that is being placed holds no cells. The test for Build comes first, so the flag
  // stays unset and a later call, after the operation has changed, can still register it.
  if (curOperation == OperationType::Build || std::exchange(m_isRegistered, true)) return;
  // RegisterObject holds the cells around CenterPos, so the centre has to be snapped by now.
  if (!is2D) OnCenterPosChanged();
  SLG_GameMgr::GetInstance()->RegisterObject(BuildingId, GetNode());
}

void SceneEventListener2::OnDestroyed() {
  SLG_GameMgr::GetInstance()->UnRegisterObject(BuildingId, GetNode());
  // The pop-ups hang below the player's canvas, not below this node, and would outlast it.
  ClosePopUps();
}

void SceneEventListener2::CancelOperation() {
  curOperation = OperationType::None;
  ClickCallBack = nullptr;
  PointerUpCallBack = nullptr;
  ClosePopUps();
}

void SceneEventListener2::PlayAnimation(std::string_view state) const {
  if (animator && !state.empty()) animator->Play(state);
}

void SceneEventListener2::PlayDestroyEffect() {
  // Sent first, so that the building still exists while listeners react.
  EventManager::GetInstance()->DispatchEvent(GameEvent::Global_Event, "拆除:" + Engine::ToText(BuildingId));
  Engine::Destroy(&GetNode());
}

// ---- Dragging ----

bool SceneEventListener2::CanDrag() const {
  return curOperation == OperationType::Combine || curOperation == OperationType::Build ||
         SLG_GameMgr::GetInstance()->isEditorMode;
}

void SceneEventListener2::OnPointerDown(const Engine::PointerEvent& event) {
  if (!CanDrag()) return;
  originalPos = CenterPos;
  // Keeps the grabbed spot under the pointer. A node at x = 5 that is touched at 4 gets an offset
  // of 1, and a pointer at 7 then puts it at 8. Without this the building would jump to the
  // pointer.
  if (const auto point = GlobalTouchEvent::ScreenToPlanePos(event.position))
    dragPosOffset = GetNode().Position() - *point;
}

void SceneEventListener2::OnDrag(const Engine::PointerEvent& event) {
  const auto point = CanDrag() ? GlobalTouchEvent::ScreenToPlanePos(event.position) : std::nullopt;
  // A place that was confirmed holds while the pop-up's animation plays: nobody would check the next one.
  if (!point || (BuildPopUp() && BuildPopUp()->IsConfirmed())) return;
  GetNode().SetPosition(*point + dragPosOffset);
  SnapWhereItStands();
  if (curOperation == OperationType::Build) ShowWhetherItFits();
}

void SceneEventListener2::OnPointerUp(const Engine::PointerEvent&) {
  if (!CanDrag()) return;
  // The callback should see the final, snapped place.
  SnapWhereItStands();
  PointerUpCallBack(this);
}

void SceneEventListener2::SnapWhereItStands() {
  // OnDrag sets the world position, but CenterPos is local, so the local one is read back from the
  // node.
  const Engine::Vector3 position = GetNode().LocalPosition();
  SetCenterPos(position.x, position.z);
}

void SceneEventListener2::ShowWhetherItFits() {
  SLG_GameMgr& game = *SLG_GameMgr::GetInstance();
  // The building holds no cells during Build, so it can't be in its own way here. Without a pop-up
  // the overlay is still shaded.
  if (BuildPopUp()) BuildPopUp()->SetConfirmBtnEnabe(game.CheckCanBuild(*this));
  game.SetBuildInfo(*this);
}

// ---- Pop-ups ----

void SceneEventListener2::OnPointerClick(const Engine::PointerEvent&) {
  const SLG_Ground* ground = SLG_Ground::GetInstance();
  if (!ground) return;
  if (curOperation == OperationType::Upgrade) return OpenPopUp(ground->CommonBuildUpLevelUI, ClickCallBack);
  if (curOperation == OperationType::Fight) return OpenPopUp(ground->CommonBuildBattleUI, ClickCallBack);
  if (curOperation == OperationType::Demolish) {
    // Demolish brings its own action and leaves ClickCallBack aside; the building removes itself
    // once the pop-up is confirmed.
    OpenPopUp(ground->CommonBuildDestoryUI, {this, &SceneEventListener2::PlayDestroyEffect});
  }
}

void SceneEventListener2::OpenPopUp(const Engine::Template* prefab, Action success) {
  // An answered pop-up destroys itself and leaves an empty reference. A load that failed adds one
  // too, which goes at the next opening.
  std::erase_if(m_popUps, [](const Engine::Node* popUp) { return !popUp; });
  m_popUps.emplace_back(LoadBuildingUI(prefab, std::move(success), nullptr, true));
}

// Covers what OpenPopUp has listed. The pop-up of LoadBuildUI isn't among them and stays open.
void SceneEventListener2::ClosePopUps() {
  for (Engine::Node* popUp : std::exchange(m_popUps, {})) Engine::Destroy(popUp);
}

Engine::Node* SceneEventListener2::LoadBuildingUI(const Engine::Template* prefab, Action success, Action fail,
                                                  bool showMask) {
  // Both needs are checked before loading, since the lines below use the player and the pop-up's
  // component directly.
  const bool isPopUp = CommonBuildingUI::ConfirmButtonOf(prefab);
  if (!isPopUp || !StoryGameMgr::instance) {
    Engine::ReportMistake("The building \"" + GetNode().Name() + "\" has no " +
                          (isPopUp ? "story player to show its pop-up." : "pop-up with a confirm button."));
    return nullptr;
  }
  // The build pop-up is opened before the building's first frame.
  if (!OperationUIRoot) OperationUIRoot = MVUI::FindTrans(&GetNode(), "OperationUIRoot");
  Engine::Node* popUp = StoryGameMgr::instance->LoadUIPrefab(*prefab);
  popUp->Get<CommonBuildingUI>()->SetBtnInfo(OperationUIRoot, std::move(success), std::move(fail));
  // The image on the pop-up's root is its mask. It is off for the build pop-up, during which the
  // building can still be dragged.
  if (auto* mask = popUp->Get<Engine::Image>()) mask->SetEnabled(showMask);
  return popUp;
}

Engine::Node* SceneEventListener2::LoadBuildUI(Action ok, Action fail) {
  const SLG_Ground* ground = SLG_Ground::GetInstance();
  // Without a ground the prefab is null, which LoadBuildingUI reports; BuildOperationUI then
  // becomes null as well.
  const Engine::Template* prefab = ground ? ground->CommonBuildBuildUI.Get() : nullptr;
  return BuildOperationUI = LoadBuildingUI(prefab, std::move(ok), std::move(fail), false);
}

// Null before LoadBuildUI, after a failed load and once the pop-up is gone, so callers have to
// check.
CommonBuildingUI* SceneEventListener2::BuildPopUp() const {
  return BuildOperationUI ? BuildOperationUI->Get<CommonBuildingUI>() : nullptr;
}
