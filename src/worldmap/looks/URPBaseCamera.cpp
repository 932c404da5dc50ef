/*
 * Keeps the overlay cameras stacked on one base camera, in order of depth. The latest
 * URPBaseCamera created is the instance that the static functions work on. They reach its stack
 * through OverlayStack, which reports a mistake and returns null if there is no base camera; the
 * callers then leave the stack alone.
 */
#include "worldmap/looks/URPBaseCamera.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "ui/root/windows/MVUIManager.h"

namespace {

using CameraStack = std::vector<Engine::Ref<Engine::Camera>>;

struct BaseCameraState {
  Engine::Ref<URPBaseCamera> instance;
};

CameraStack* OverlayStack() {
  const URPBaseCamera* base = URPBaseCamera::GetInstance();
  if (base && base->GetCamera()) return &base->GetCamera()->overlays;
  Engine::ReportMistake("URPBaseCamera: there is no base camera");
  return nullptr;
}

void DropDestroyed(CameraStack& stack) {
  std::erase_if(stack, [](const Engine::Camera* camera) { return !camera; });
}

// Destroyed cameras must go first, since the sort reads the depth of every entry. Cameras of equal
// depth keep their order.
void SortByDepth(CameraStack& stack) {
  DropDestroyed(stack);
  std::ranges::stable_sort(stack, {}, [](const Engine::Camera* camera) { return camera->depth; });
}

}  // namespace

void URPBaseCamera::OnCreated() {
  Engine::FreshState<BaseCameraState>().instance = this;
  m_baseCamera = GetNode().Get<Engine::Camera>();
}

URPBaseCamera* URPBaseCamera::GetInstance() {
  return Engine::FreshState<BaseCameraState>().instance;
}

void URPBaseCamera::AddOverlayCamera(Engine::Camera& overlayCam) {
  CameraStack* stack = OverlayStack();
  if (!stack) return;
  SetCameraRenderType(overlayCam, Engine::CameraRenderType::Overlay);
  const auto isSame = [&](const Engine::Camera* camera) { return camera == &overlayCam; };
  // Adding a camera twice keeps one entry, but the stack is still sorted again.
  if (std::ranges::none_of(*stack, isSame)) stack->emplace_back(&overlayCam);
  SortByDepth(*stack);
}

void URPBaseCamera::RemoveOverlayCamera(Engine::Camera* overlayCam) {
  // The UI camera stays in the stack even when its removal is asked for.
  if (!overlayCam || overlayCam == MVUIManager::uiCamera()) return;
  if (CameraStack* stack = OverlayStack()) {
    std::erase_if(*stack, [&](const Engine::Camera* camera) { return camera == overlayCam; });
  }
}

// Needed after a change of depth, as the stack doesn't follow it by itself.
void URPBaseCamera::UpdateOverlayCamera() {
  if (CameraStack* stack = OverlayStack()) SortByDepth(*stack);
}

void URPBaseCamera::SetCameraRenderType(Engine::Camera& overlayCam, Engine::CameraRenderType renderType) {
  overlayCam.renderType = renderType;
}

void URPBaseCamera::CheckCameraDestroyed() {
  if (CameraStack* stack = OverlayStack()) DropDestroyed(*stack);
}
