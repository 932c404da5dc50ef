#pragma once

#include <bitset>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "assets/pools/ObjInstantian.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
}

// What a window or a scroll view was given. A refused request has no camera, depth or layer.
struct CameraQueueObj {
  static constexpr int32_t kDepthSteps = 14;

  Engine::Ref<Engine::Node> m_uiwindow;  // set for windows
  Engine::Ref<Engine::Node> m_camera;    // from the pool
  Engine::Ref<Engine::Node> m_use_tran;  // who asked
  int32_t m_camera_depth = 0, m_layer = 0;
  bool m_is_static_depth = false;             // the window chose its depth
  std::bitset<kDepthSteps> m_depth_use_list;  // step 0 is the window's own, the others are for its scroll views
};

// The camera slot of one scroll view.
struct ScrollInfo {
  static void Describe(Engine::TypeInfo<ScrollInfo>& type);

  Engine::Ref<Engine::Node> m_trans;  // the content
  int32_t m_depth = 0, m_layer = 0;
  float m_parent_x_offset = 0;  // the content's local x before it was moved
};

// Gives each window of the older kit an engine layer and a camera that draws only that layer. A scroll view gets a
// depth just above its window's, and its content moves to the right of all others, where only the view's own camera
// sees it.
class UICameraManeger {
 public:
  using Node = Engine::Node;
  using Request = std::shared_ptr<CameraQueueObj>;

  static constexpr std::string_view m_camera_prefab_name = "prefab/ui/UICamera";
  static constexpr int32_t CAMERA_BEGIN_LAYER = 13, CAMERA_END_LAYER = 31;
  static constexpr int32_t UI_TEMP_LAYER = 12;  // of cameras in the pool, and of windows for which no layer is left
  static constexpr int32_t UI_CAMERA_DEPTH = 10, CAMERA_BEGIN_DEPTH = 20, WINDOW_DEPTH = CameraQueueObj::kDepthSteps;
  static constexpr float X_OFFSET = 1500;  // between scroll contents

  static UICameraManeger& GetInstance();
  void Init(Node& root);

  // A window with the depth 0 comes in front of all that chose none. One that asks again keeps its layer and camera.
  Request GetCamera(Node& node, bool is_window_camera, int32_t depth = 0);
  // With `consider_active`, scroll views that are active keep their slots. False for a window that has no camera,
  // unless no window has one.
  bool ReturnWindowCamera(Node& window, bool consider_active);
  void ReturnWindowCamera(const CameraQueueObj& request, bool consider_active);
  void ReturnCamera(const CameraQueueObj& request, bool consider_active) {
    ReturnWindowCamera(request, consider_active);
  }
  void ReturnWindowScrollCamera(Node& window, bool consider_active);

  Engine::Camera* GetUICamera() const;  // the shared one, which draws nothing
  Engine::Camera* GetUICameraByWindow(std::string_view name) const;
  Engine::Camera* GetUICameraByTrans(Node* node) const;
  static Node* GetWindowsTrans(Node* node);
  static void SetUILayerDepth(Node* root, Node* camera, const CameraQueueObj& request);

  // For a scroll camera that shows several contents: they move to where the camera's node is.
  Request HandleSpeicialCamera(Node& camera, std::span<const ScrollInfo> infos);
  Request HandleSpeicialCamera(Node& camera, const ScrollInfo& info) {
    return HandleSpeicialCamera(camera, {&info, 1});
  }
  void SetSpeicalCamera(const CameraQueueObj& request, std::span<const ScrollInfo> infos);
  void ReturnSpecialCamera(const CameraQueueObj& request, std::span<const ScrollInfo> infos);
  void ReturnSpecialCamera(const CameraQueueObj& request, const ScrollInfo& info) {
    ReturnSpecialCamera(request, {&info, 1});
  }

  int32_t GetLayer();
  void ReuseLayer(int32_t layer);

 private:
  Request FindRequest(const Node* window) const;
  Request GetWindowCamera(Node& window, int32_t depth);
  void TakeScrollSlot(Node& node, CameraQueueObj& request);
  void ReAllocationLayerDepth(CameraQueueObj& window, int32_t depth);
  void SetCamera(CameraQueueObj& window);
  void ReCalScrollCameraPos(const ScrollInfo& info) const;
  static void ResetPos(const ScrollInfo& info);
  void Release(Request window, bool consider_active);
  void ReleaseScrollSlots(CameraQueueObj& window, bool consider_active);

  ObjInstantian m_ui_camera_pool;
  bool m_hasCameraTemplate = false;
  std::vector<Request> m_windows;
  std::vector<ScrollInfo> m_scrollSlots;
  std::vector<bool> m_isLayerUsed;  // from CAMERA_BEGIN_LAYER on
  Engine::Ref<Engine::Camera> m_first_uicamera;
};
