/*
 * Turns presses on a graphic that covers the screen into events for a building or movements of the
 * camera. OnPointerDown casts a ray and stores what it hit; OnDrag and OnPointerUp work with that
 * stored target, wherever the pointer is by then. The followed pointer filters the three handlers,
 * so that a second finger can't take over a drag. Without a main camera nothing is picked.
 */
#include "story/tutorial/GlobalTouchEvent.h"

#include "engine/device/Log.h"
#include "engine/device/Screen.h"
#include "engine/physics/Rays.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "story/tutorial/GroundView.h"
#include "story/tutorial/SLG_GameMgr.h"
#include "story/tutorial/SLG_Ground.h"
#include "story/tutorial/SceneEventListener2.h"

namespace {

Engine::Ray RayThrough(const Engine::Camera& camera, Engine::Vector2 screenPoint) {
  return camera.ScreenRay({screenPoint.x, screenPoint.y, 0});
}

// The nearest one. A building that is being placed may stand in another one, and must be dragged out of it.
Engine::Node* StoryObjectAt(const Engine::Camera& camera, Engine::Vector2 screenPoint) {
  constexpr float kReach = 200;
  // The rays take a bit mask, not a layer number: layer 3 becomes 8.
  const int32_t layers = 1 << Engine::Scene::LayerByName("StoryGameObject");
  const Engine::Ray ray = RayThrough(camera, screenPoint);
  Engine::Node* nearest = Engine::Rays::Nearest(ray, kReach, layers).node;
  const auto* building = nearest ? nearest->Get<SceneEventListener2>() : nullptr;
  // Nothing more to look for if the nearest hit is no building or can be dragged itself.
  if (!building || building->CanDrag()) return nearest;
  for (const Engine::RayHit& hit : Engine::Rays::All(ray, kReach, layers)) {
    const auto* other = hit.node ? hit.node->Get<SceneEventListener2>() : nullptr;
    // The overlap is required so that a draggable building farther along the ray, standing apart,
    // isn't picked through the one in front.
    if (other && other->CanDrag() && other->CheckIsOverlap(*building)) return hit.node;
  }
  return nearest;
}

void DragMainCamera(Engine::Vector2 pixels) {
  const SLG_Ground* ground = SLG_Ground::GetInstance();
  const Engine::Camera* camera = Engine::Camera::Main();
  if (!ground || !ground->canDragCamera || !camera || Engine::Screen::current.height <= 0) return;
  // Twice the orthographic size is the visible height: with size 5 and 1000 pixels a pixel is 0.01
  // units, and a drag of 50 pixels is 0.5. The height was tested above, as it is the divisor.
  const float unitsPerPixel = 2 * camera->orthographicSize / static_cast<float>(Engine::Screen::current.height);
  Engine::Node& node = camera->GetNode();
  const std::optional<Engine::Vector3> position = Story::DraggedCamera(
      {node.Position(), node.Rotation()}, pixels * unitsPerPixel, ground->ViewLeftBotton, ground->ViewRightUp);
  if (position) node.SetPosition(*position);
}

}  // namespace

void GlobalTouchEvent::OnPointerDown(Engine::PointerEvent& event) {
  if (!m_pointer.Take(event.pointerId)) return;
  Engine::Log::Error("点下");
  const Engine::Camera* camera = Engine::Camera::Main();
  // In the edit mode the right button selects nothing.
  if (!camera || (SLG_GameMgr::GetInstance()->isEditorMode && event.button == Engine::PointerButton::Right)) return;
  Engine::Node* hit = StoryObjectAt(*camera, event.position);
  // With nothing stored, the drags that follow move the camera.
  if (!hit) return;
  DownSelectObject = hit;
  ObjectListener = hit->Get<SceneEventListener2>();
  if (ObjectListener) ObjectListener->OnPointerDown(event);
}

void GlobalTouchEvent::OnDrag(Engine::PointerEvent& event) {
  if (!m_pointer.Take(event.pointerId)) return;
  if (!DownSelectObject) return DragMainCamera(event.delta);
  // An object without a SceneEventListener2 still counts as hit, so dragging it moves neither a
  // building nor the camera.
  if (ObjectListener) ObjectListener->OnDrag(event);
}

void GlobalTouchEvent::OnPointerUp(Engine::PointerEvent& event) {
  if (!m_pointer.Release(event.pointerId)) return;
  Engine::Log::Error("抬起");
  const Engine::Camera* camera = Engine::Camera::Main();
  if (!camera) return;
  // Found out before the building hears of the release, which may move it away from under the
  // pointer.
  const bool isTap = StoryObjectAt(*camera, event.position) == DownSelectObject.Get();
  // Kept in a local reference, so that the members are already clear for the next press when the
  // building's handlers run.
  const Engine::Ref<SceneEventListener2> building = ObjectListener;
  ObjectListener = nullptr;
  DownSelectObject = nullptr;
  if (!building || SLG_GameMgr::GetInstance()->isEditorMode) return;
  building->OnPointerUp(event);  // wherever the finger is: a building that has snapped to the grid may lie beside it
  // Tested again, because the release may have destroyed the building.
  if (isTap && building) building->OnPointerClick(event);
}

std::optional<Engine::Vector3> GlobalTouchEvent::ScreenToPlanePos(Engine::Vector2 screenPoint) {
  const Engine::Camera* camera = Engine::Camera::Main();
  return camera ? Story::GroundPoint(RayThrough(*camera, screenPoint)) : std::nullopt;
}
