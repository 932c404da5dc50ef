#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/EnumInfo.h"
#include "story/tutorial/GridPlacement.h"

namespace Engine {
class Animator;
class Template;
struct PointerEvent;
}  // namespace Engine

class CommonBuildingUI;

// Templates and scripts know the members by their Chinese names.
enum class OperationType : int32_t { None, Buy, Combine, Upgrade, Repair, Fight, Demolish, Build };
void Describe(Engine::EnumDescription<OperationType>& type);

// A building of the tutorial. Its operation says what the player can do with it now: drag it, or tap it for a pop-up
// that asks to confirm. It registers itself in its first frame at the latest, unless it is still being placed.
class SceneEventListener2 final : public Story::GridPlacement {
 public:
  using Action = Engine::Callback<void()>;
  using DragAction = Engine::Callback<void(SceneEventListener2*)>;

  int32_t BuildingId = 0;
  Engine::Ref<Engine::Node> OperationUIRoot;  // what the pop-ups' buttons follow
  // What the player can do with the building now.
  OperationType curOperation = OperationType::None;
  bool is2D = false;  // it is not snapped at its start

  // Lets the player do that with the building.
  void SetCurOperation(OperationType operation) { curOperation = operation; }
  void SetOperationCallBack(Action callback) { ClickCallBack = std::move(callback); }  // a confirmed upgrade or fight
  void SetDragCallBack(DragAction callback) { PointerUpCallBack = std::move(callback); }  // a release
  void CancelOperation();  // with its callbacks and pop-ups
  void Register();         // once; from then on it holds its cells
  // Whether the player can drag it: while it is being built or combined, and always in the edit mode.
  bool CanDrag() const;
  void SnapWhereItStands();
  // Puts the building back to where the drag began.
  void ResetToOriginalPosition() { SetCenterPos(originalPos.x, originalPos.y); }
  void ShowWhetherItFits();  // by the grid's shading and the build pop-up's confirm button
  void PlayAnimation(std::string_view state) const;
  // Destroys the building, and tells the story.
  void PlayDestroyEffect();

  // Null, with an error line, when the template is no pop-up or there is no story player to show it.
  Engine::Node* LoadBuildingUI(const Engine::Template* prefab, Action success, Action fail, bool showMask);
  // Opens the pop-up with which the player confirms the place. nil when there is none.
  Engine::Node* LoadBuildUI(Action ok, Action fail);

  // GlobalTouchEvent calls these; the building is no pointer handler itself.

  // A finger has touched the building. GlobalTouchEvent calls it.
  void OnPointerDown(const Engine::PointerEvent& event);
  // The finger has moved. GlobalTouchEvent calls it.
  void OnDrag(const Engine::PointerEvent& event);
  // The finger that touched the building was lifted, wherever it is now. GlobalTouchEvent calls it.
  void OnPointerUp(const Engine::PointerEvent& event);
  void OnPointerClick(const Engine::PointerEvent& event);

  void OnStart() override;
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<SceneEventListener2>& type);

 private:
  CommonBuildingUI* BuildPopUp() const;
  void OpenPopUp(const Engine::Template* prefab, Action success);
  void ClosePopUps();

  bool m_isRegistered = false;
  Action ClickCallBack;
  DragAction PointerUpCallBack;
  Engine::Ref<Engine::Animator> animator;
  Engine::Vector3 dragPosOffset;
  Engine::Vector2 originalPos;  // the centre at the last press that could drag it
  Engine::Ref<Engine::Node> BuildOperationUI;
  // Opened by taps. No graph records them, so they go with the building.
  std::vector<Engine::Ref<Engine::Node>> m_popUps;
};
