/*
 * Gives windows of the older kit a camera, a layer and a range of depths, and lends the scroll
 * views inside them single steps of that range. GetCamera is the way in: a window gets an entry in
 * m_windows and a pooled camera, while a scroll view gets a slot in m_scrollSlots, counted against
 * its window's entry. So a window has to ask before its scroll views do, and Init has to come
 * before both. Release undoes it all: camera, slots, entry and layer.
 */
#include "ui/widgets/older/UICameraManeger.h"

#include <algorithm>

#include "assets/legacy/ResourceManager.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "core/scene/NodeWork.h"
#include "engine/content/Asset.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/render/Camera.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "telemetry/LogUtil.h"
#include "ui/widgets/older/UiUtil.h"

using Engine::Camera;
using Engine::Node;

namespace {

constexpr int32_t kLayersWorthReporting = 15;

struct UICameraState {
  UICameraManeger s_instance;
};

Camera* CameraOn(const Node* node) {
  return node ? node->Get<Camera>() : nullptr;
}

// A null node is passed over, since the content of a slot may have been destroyed.
void MoveContentTo(Node* node, float x) {
  if (node) node->SetLocalPosition({x, node->LocalPosition().y, node->LocalPosition().z});
}

// The step of the window's depths that a scroll slot has; 0 when it has none of them.
int32_t DepthStepOf(const ScrollInfo& slot, const CameraQueueObj& window) {
  // A window at depth 300 and a slot at 301 give step 1. Step 0 is the window's own camera, so 0
  // is free to mean no match.
  const int32_t step = slot.m_depth - window.m_camera_depth;
  return step > 0 && step < CameraQueueObj::kDepthSteps ? step : 0;
}

bool HasSpecialCamera(const CameraQueueObj& request) {
  if (!request.m_use_tran) Debuger::LogError("No such speical scroll camera");
  return request.m_use_tran;
}

}  // namespace

UICameraManeger& UICameraManeger::GetInstance() {
  return Engine::FreshState<UICameraState>().s_instance;
}

// Starts from an empty manager and forgets earlier windows and layers. Without a template, windows
// still get depths and layers later, but SetCamera gives them no camera.
void UICameraManeger::Init(Node& root) {
  *this = {};
  Engine::Asset* cameraTemplate = ResourceManager::Load(m_camera_prefab_name);
  m_hasCameraTemplate = cameraTemplate;
  if (!cameraTemplate) {
    return LogMistake(Engine::Format("UICameraManeger: there is no template \"{0}\".", m_camera_prefab_name));
  }
  m_ui_camera_pool.Init(&root, *cameraTemplate, 0, 0, 1);
  Node* node = m_ui_camera_pool.AddItem();
  node->SetName("UICamera_Real");
  auto* events = node->Get<Engine::KitEventCamera>();
  Camera* camera = CameraOn(node);
  if (!events || !camera) return;
  camera->depth = UI_CAMERA_DEPTH;
  camera->orthographicSize = 1;
  // With empty masks this camera draws no layer and receives no events until its masks are set.
  camera->cullingMask = camera->eventMask = events->eventMask = 0;
  m_first_uicamera = camera;
}

// A null window is refused, because entries whose window was destroyed hold null as well and would
// match it.
UICameraManeger::Request UICameraManeger::FindRequest(const Node* window) const {
  const auto found = std::ranges::find_if(m_windows, [&](const Request& entry) { return entry->m_uiwindow == window; });
  return window && found != m_windows.end() ? *found : nullptr;
}

UICameraManeger::Request UICameraManeger::GetCamera(Node& node, bool is_window_camera, int32_t depth) {
  // A window that was destroyed without giving anything back would hold its layer for ever.
  for (const Request& window : std::vector(m_windows)) {
    if (!window->m_uiwindow) Release(window, false);
  }
  if (is_window_camera) return GetWindowCamera(node, depth);
  auto request = std::make_shared<CameraQueueObj>();
  request->m_use_tran = &node;
  // When this fails, the caller still gets a request, with the depth and layer it was constructed
  // with.
  TakeScrollSlot(node, *request);
  return request;
}

// A window that asks again keeps its entry, layer and camera, but its depth is worked out anew.
UICameraManeger::Request UICameraManeger::GetWindowCamera(Node& window, int32_t depth) {
  Request request = FindRequest(&window);
  if (!request) {
    request = m_windows.emplace_back(std::make_shared<CameraQueueObj>());
    request->m_uiwindow = request->m_use_tran = &window;
    // Step 0 belongs to the window's own camera, so scroll slots begin at step 1.
    request->m_depth_use_list.set(0);
  }
  ReAllocationLayerDepth(*request, depth);
  SetCamera(*request);
  Engine::KitEventCamera::SortByDepth();
  return request;
}

// A depth of 0 asks for the place above the other automatic windows; windows with a fixed depth do
// not count. If WINDOW_DEPTH were 10 and the highest other automatic window stood at 40, this one
// would get 50.
void UICameraManeger::ReAllocationLayerDepth(CameraQueueObj& window, int32_t depth) {
  window.m_is_static_depth = depth != 0;
  if (depth == 0) {
    depth = CAMERA_BEGIN_DEPTH;
    for (const Request& other : m_windows) {
      if (other.get() != &window && !other->m_is_static_depth) {
        depth = std::max(depth, other->m_camera_depth + WINDOW_DEPTH);
      }
    }
  }
  // Its scroll slots are known by their depths, so they move with it.
  for (ScrollInfo& slot : m_scrollSlots) {
    // Has to run before m_camera_depth changes, since the step is measured from the old depth.
    // When a window moves from 10 to 30, its slot at 11 goes to 31. The layer and the used steps
    // tell its slots from those of another window at similar depths.
    const int32_t step = DepthStepOf(slot, window);
    if (step > 0 && window.m_depth_use_list[step] && slot.m_layer == window.m_layer) slot.m_depth = depth + step;
  }
  window.m_camera_depth = depth;
  if (window.m_layer < CAMERA_BEGIN_LAYER) window.m_layer = GetLayer();
}

void UICameraManeger::SetCamera(CameraQueueObj& window) {
  if (!window.m_camera && m_hasCameraTemplate) window.m_camera = m_ui_camera_pool.AddItem();
  if (!window.m_camera) return;
  window.m_camera->SetName("UICamera_" + Engine::ToText(window.m_layer));
  if (Camera* camera = CameraOn(window.m_camera)) {
    // Release switches the camera off before it goes back to the pool, so a reused one has to be
    // switched on again.
    camera->SetEnabled(true);
    camera->depth = static_cast<float>(window.m_camera_depth);
    camera->orthographicSize = 1;
  }
  UiUtil::SetUICameraLayer(window.m_camera, window.m_layer);
}

// A node that already has a slot gets the same one again. Otherwise it takes the lowest free step
// from 1 to WINDOW_DEPTH - 1, which keeps it below the next automatic window. On an error the
// request stays unchanged.
void UICameraManeger::TakeScrollSlot(Node& node, CameraQueueObj& request) {
  const Node* windowNode = GetWindowsTrans(&node);
  if (!windowNode) return Debuger::LogError("ERROR: find window not exist!");
  const Request window = FindRequest(windowNode);
  if (!window) return Debuger::LogError("ERROR: not window camera queue!");
  auto slot = std::ranges::find_if(m_scrollSlots, [&](const ScrollInfo& info) { return info.m_trans == &node; });
  if (slot == m_scrollSlots.end()) {
    int32_t step = 1;
    while (step < WINDOW_DEPTH && window->m_depth_use_list[step]) ++step;
    if (step == WINDOW_DEPTH) return Debuger::LogError("ERROR: Scroll view camera use over!");
    window->m_depth_use_list.set(step);
    // Records the node's x before the next line moves it, so that ResetPos can put it back.
    const ScrollInfo info{&node, window->m_camera_depth + step, window->m_layer, node.LocalPosition().x};
    ReCalScrollCameraPos(info);
    slot = m_scrollSlots.insert(m_scrollSlots.end(), info);
  }
  request.m_camera_depth = slot->m_depth;
  request.m_layer = slot->m_layer;
}

// Slots of one window share its layer, so they are kept apart by their place. With others at 1000
// and 2500 and an own offset of 20, the node goes to 2520 + X_OFFSET. The new slot is not in the
// list yet, so it does not count itself.
void UICameraManeger::ReCalScrollCameraPos(const ScrollInfo& info) const {
  float rightmost = 0;
  for (const ScrollInfo& other : m_scrollSlots) {
    if (other.m_trans) rightmost = std::max(rightmost, other.m_trans->LocalPosition().x);
  }
  MoveContentTo(info.m_trans, rightmost + info.m_parent_x_offset + X_OFFSET);
}

void UICameraManeger::ResetPos(const ScrollInfo& info) {
  MoveContentTo(info.m_trans, info.m_parent_x_offset);
}

// Takes the highest free layer that was used before, and adds a new one only when none is free.
// With the flags used, free, free, used it picks index 2.
int32_t UICameraManeger::GetLayer() {
  const auto known = static_cast<int32_t>(m_isLayerUsed.size());
  for (int32_t index = known - 1; index >= 0; --index) {
    if (m_isLayerUsed[index]) continue;
    m_isLayerUsed[index] = true;
    return CAMERA_BEGIN_LAYER + index;
  }
  if (CAMERA_BEGIN_LAYER + known > CAMERA_END_LAYER) {
    Debuger::LogError("no free layer.");
    return UI_TEMP_LAYER;
  }
  m_isLayerUsed.push_back(true);
  // Here known is the count before this layer, so the report starts with the 16th one. Reused
  // layers return earlier and are not reported.
  if (known >= kLayersWorthReporting) {
    std::string report = Engine::Format("[Layer Alloc] {0} ", known);
    for (const Request& window : m_windows) {
      if (window->m_uiwindow) report += window->m_uiwindow->Name() + ",";
    }
    LogUtil::OperateLog(report);
  }
  return CAMERA_BEGIN_LAYER + known;
}

// Only clears the flag, so that GetLayer can hand the layer out again. Layers outside the table
// are ignored.
void UICameraManeger::ReuseLayer(int32_t layer) {
  if (layer >= CAMERA_BEGIN_LAYER && layer - CAMERA_BEGIN_LAYER < std::ssize(m_isLayerUsed)) {
    m_isLayerUsed[layer - CAMERA_BEGIN_LAYER] = false;
  }
}

// True when there are no windows at all. False means that this window has no entry or no camera,
// and nothing was given back.
bool UICameraManeger::ReturnWindowCamera(Node& window, bool consider_active) {
  if (m_windows.empty()) return true;
  const Request request = FindRequest(&window);
  if (!request || !request->m_camera) return false;
  Release(request, consider_active);
  return true;
}

// Does nothing once the window is destroyed; the next GetCamera releases such an entry.
void UICameraManeger::ReturnWindowCamera(const CameraQueueObj& request, bool consider_active) {
  if (request.m_uiwindow) ReturnWindowCamera(*request.m_uiwindow, consider_active);
}

// Takes the pointer by value: the entry has to outlive its removal from m_windows, since its layer
// is read afterwards.
void UICameraManeger::Release(Request window, bool consider_active) {
  if (Node* node = window->m_camera) {
    if (Camera* camera = CameraOn(node)) camera->SetEnabled(false);
    UiUtil::SetUICameraLayer(node, UI_TEMP_LAYER);
    m_ui_camera_pool.ReturnItem(node, true);
  }
  ReleaseScrollSlots(*window, consider_active);
  std::erase(m_windows, window);
  ReuseLayer(window->m_layer);
}

void UICameraManeger::ReturnWindowScrollCamera(Node& window, bool consider_active) {
  const Request request = FindRequest(&window);
  if (!request) return Debuger::LogError("ERROR: window has not exist! + " + window.Name());
  ReleaseScrollSlots(*request, consider_active);
}

void UICameraManeger::ReleaseScrollSlots(CameraQueueObj& window, bool consider_active) {
  std::erase_if(m_scrollSlots, [&](const ScrollInfo& slot) {
    const int32_t step = DepthStepOf(slot, window);
    // With consider_active, slots whose node is still switched on are kept. Those of destroyed
    // nodes are freed either way.
    if (step == 0 || (consider_active && slot.m_trans && slot.m_trans->IsActive())) return false;
    ResetPos(slot);
    window.m_depth_use_list.reset(step);
    return true;
  });
}

Camera* UICameraManeger::GetUICamera() const {
  return m_first_uicamera;
}

// Goes by name, so of several windows with the same name the first in m_windows answers.
Camera* UICameraManeger::GetUICameraByWindow(std::string_view name) const {
  for (const Request& window : m_windows) {
    if (window->m_uiwindow && window->m_uiwindow->Name() == name) return CameraOn(window->m_camera);
  }
  return nullptr;
}

Camera* UICameraManeger::GetUICameraByTrans(Node* node) const {
  const Node* window = GetWindowsTrans(node);
  return window ? GetUICameraByWindow(window->Name()) : nullptr;
}

// Gives the nearest fitting node, starting with the node itself. The mark may stand anywhere in
// the name, so "shop_uiwindow(Clone)" fits too.
Node* UICameraManeger::GetWindowsTrans(Node* node) {
  while (node && node->Name().find("_uiwindow") == std::string::npos) node = node->Parent();
  return node;
}

void UICameraManeger::SetUILayerDepth(Node* root, Node* camera, const CameraQueueObj& request) {
  SetLayer(root, request.m_layer);
  UiUtil::SetUICameraLayer(camera, request.m_layer);
  if (Camera* found = CameraOn(camera)) found->depth = static_cast<float>(request.m_camera_depth);
  Engine::KitEventCamera::SortByDepth();
}

// The order matters: GetCamera may move the camera's node aside, and the contents are then placed
// by its new position.
UICameraManeger::Request UICameraManeger::HandleSpeicialCamera(Node& camera, std::span<const ScrollInfo> infos) {
  Request request = GetCamera(camera, false, 0);
  SetSpeicalCamera(*request, infos);
  return request;
}

void UICameraManeger::SetSpeicalCamera(const CameraQueueObj& request, std::span<const ScrollInfo> infos) {
  if (!HasSpecialCamera(request)) return;
  Node& node = *request.m_use_tran;
  UiUtil::SetUICameraLayer(&node, request.m_layer);
  if (Camera* camera = CameraOn(&node)) camera->depth = static_cast<float>(request.m_camera_depth);
  for (const ScrollInfo& info : infos) {
    // A camera at x 2520 and an offset of 30 put the content at 2550.
    MoveContentTo(info.m_trans, node.LocalPosition().x + info.m_parent_x_offset);
    SetLayer(info.m_trans, request.m_layer);
  }
}

// Only moves the contents back. The camera's own slot stays taken until the window returns its
// scroll slots.
void UICameraManeger::ReturnSpecialCamera(const CameraQueueObj& request, std::span<const ScrollInfo> infos) {
  if (!HasSpecialCamera(request)) return;
  for (const ScrollInfo& info : infos) ResetPos(info);
}
