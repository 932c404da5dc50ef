// What MVUIManager tells the scene's cameras about the player's fingers: whether the UI has taken them.

#include <algorithm>

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Input.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/ScreenHits.h"
#include "engine/render/Camera.h"
#include "engine/render/GuiControl.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Rows.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/SystemLayer.h"

using Engine::Camera;
using Engine::ScreenHit;
using Engine::ScreenHits;

namespace {

struct TouchState {
  bool isOverUi = false, isMouseOnGui = false;
  Engine::Vector2 lastScreenPosition;
  Engine::Ref<Camera> mapCamera;
};

// In a canvas without a camera, which lies over everything. What it shows takes the tap, and so does a click zone, but
// not a graphic that nobody sees and that only hands presses on to the scene.
bool TakesTap(Engine::Node& node) {
  const auto* graphic = node.Get<Engine::Graphic>();
  const float alpha = graphic ? graphic->GetColour().a * graphic->CanvasAlpha() : 0;
  return alpha * Engine::CanvasGroup::AlphaOf(node) > 0 || SystemLayer::Contains(node) ||
         Engine::FindHandler(&node, Engine::PointerKind::Click);
}

bool IsAnyPointerOnUi() {
  if (!Engine::Pointers::HasFocus()) return true;
  for (const Engine::Touch& touch : Engine::Input::Touches()) {
    if (Engine::GuiControl::IsPressable(touch.position)) return true;
    const std::vector<ScreenHit>& hits = ScreenHits::Under(touch.id, touch.position);
    if (!ScreenHits::Of(ScreenHit::Taker::Kit, hits).empty()) return true;
  }
  return std::ranges::any_of(MVUIManager::PointerData(), [](const auto& entry) {
    if (!entry.value) return false;  // scripts may have stored nil
    const Engine::PointerEvent& pointer = *entry.value;
    const Camera* camera = pointer.EnterCamera();
    if (!camera) return pointer.entered && TakesTap(*pointer.entered);
    const bool isUiCamera = camera == MVUIManager::uiCamera() || camera == MVUIManager::MapUGUICamera();
    return isUiCamera && (pointer.entered || pointer.pressed || pointer.dragged);
  });
}

// Developer tools read the mouse, which may come without a touch. Its press belongs to where it began.
bool IsMousePressOnGui() {
  bool& isOnGui = Engine::FreshState<TouchState>().isMouseOnGui;
  if (Engine::Input::ButtonWentDown(0)) {
    isOnGui = Engine::GuiControl::IsPressable(Engine::Input::MousePosition());
  } else if (!Engine::Input::IsButtonHeld(0) && !Engine::Input::ButtonWentUp(0)) {
    isOnGui = false;
  }
  return isOnGui;
}

}  // namespace

bool MVUIManager::IsOverUI() {
  const std::vector<Engine::Touch>& touches = Engine::Input::Touches();
  const auto hasBegun = [](const Engine::Touch& touch) { return touch.phase == Engine::TouchPhase::Began; };
  bool& isOverUi = Engine::FreshState<TouchState>().isOverUi;
  if (touches.empty()) isOverUi = false;
  if (!isOverUi && std::ranges::any_of(touches, hasBegun)) isOverUi = IsAnyPointerOnUi();
  return IsMousePressOnGui() || hasEventCurFrame || isOverUi;
}

Engine::Vector2 MVUIManager::GetTouchScreenPos() {
  Engine::Vector2& position = Engine::FreshState<TouchState>().lastScreenPosition;
  if (!Engine::Input::Touches().empty()) position = Engine::Input::Touches().front().position;
  return position;
}

Engine::Dictionary<int32_t, std::shared_ptr<Engine::PointerEvent>>& MVUIManager::PointerData() {
  return Engine::Pointers::All();
}

Camera* MVUIManager::MapUGUICamera() {
  constexpr std::string_view kPath = "BaseCameraRoot/CameraContorl/BaseCamera/UGUICamera";
  Engine::Ref<Camera>& camera = Engine::FreshState<TouchState>().mapCamera;
  if (!camera) camera = MVUINew::Locate<Camera>(Engine::Scene::Find(kPath), {});
  return camera;
}
