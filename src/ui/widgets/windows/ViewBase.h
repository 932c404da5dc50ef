#pragma once

#include <cstdint>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "ui/widgets/layout/MVUILayout.h"

namespace Engine {
class Camera;
class Table;
}  // namespace Engine

// The component on the top node of a window. It fits the window to the screen once, keeps its layout tree, forwards depth
// and layer operations to the MVUIWindow beside it, tells the window's listeners of opening and closing, and gives
// scripts their frame and touch callbacks.
class ViewBase : public Engine::Component {
 public:
  using CameraCallback = Engine::Callback<void(Engine::Node*, ViewBase*, bool show)>;
  using TouchCallback = Engine::Callback<void(Engine::Node* hit)>;

  static void Describe(Engine::TypeInfo<ViewBase>& type);

  // Fits the window to the screen and lays it out. Later calls do nothing.
  void Init();
  // Applies every MVUIFillParent below the view and removes it.
  void UpdateFillParentLayout();
  void UpdateView();
  virtual bool OnMessage(std::string_view msg_name, const Engine::Table& msg_param);

  // One callback for all views: it hears when one is disabled or changes its depth.
  static void SetCameraCallback(CameraCallback callback);
  void ProcessCamera(bool show);
  Engine::Camera* GetViewCamera() const;
  void SetCameraEnable(bool enable);  // only logs an error
  void SetCameraActive(bool active);

  bool IsFullView() const { return m_is_full_view; }
  bool IsOpaqueView() const { return m_is_opaque_view; }
  bool IsFloatView() const { return m_is_float_view; }

  int32_t GetCameraDepth() const;
  int32_t GetLayeredWinDepth() const;
  void SetCameraDepth(int32_t depth) { SetWinDepth(depth); }
  void SetWinDepth(int32_t depth);
  void SetWinAutoDepth(int32_t min, int32_t max);
  int32_t GetSiblingIndex() const;
  void SetWinZAxis(float z);

  // They hear of a first finger that lands outside or inside this window, with the node under it.
  void SetTouchOtherCallback(TouchCallback callback) { m_touch_other_callback = std::move(callback); }
  void SetTouchSelfCallback(TouchCallback callback) { m_touch_self_callback = std::move(callback); }

  void SetAdaptLayerShow(Engine::Node* node, bool isShow);
  // Throws ArgumentError unless the component is an IUIWindowListener.
  void AddWindowListener(Engine::Component& listener);
  void RemoveWindowListener(Engine::Component& listener);

  Engine::Callback<void()> UpdateCallback, LateUpdateCallback;
  bool m_is_opaque_view = false, m_is_float_view = false;
  // When set, the pools of this window hide their items by moving them away and not by deactivating them.
  bool UseGameObjectActive = false;
  // Templates carry these; the view doesn't read them.
  Engine::Ref<Engine::Node> m_camera_obj, m_render_tree;
  int32_t m_window_depth = -1;

  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisabled() override { ProcessCamera(false); }
  void OnQuitting() override { SetCameraCallback(nullptr); }

 protected:
  ViewBase() = default;
  ~ViewBase() override;

 private:
  void TellTouch();

  bool m_is_full_view = false;
  bool m_is_init = false;
  bool m_firstOpenByLayer = true;
  Engine::Ref<Engine::Camera> m_camera;
  TouchCallback m_touch_other_callback, m_touch_self_callback;
  MVUILayoutTree m_layoutTree;
  Engine::Dictionary<int32_t, Engine::Ref<Engine::Component>> m_windowListeners;  // by object id
};

// Marks a window that scripts drive: its clicks and presses go to the script callbacks and not to the bus.
class ViewBaseLua final : public ViewBase {
 public:
  static void Describe(Engine::TypeInfo<ViewBaseLua>& type);

  Engine::Callback<void()> InitFinishCallback;  // runs once

  void OnCreated() override;
};

// Marks a window that native code drives.
class ViewBaseCSharp final : public ViewBase {
 public:
  static void Describe(Engine::TypeInfo<ViewBaseCSharp>& type);
};
