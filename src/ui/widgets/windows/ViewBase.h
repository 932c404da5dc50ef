#pragma once

#include <cstdint>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/IntVector2.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/ParentFilling.h"

namespace Engine {
class Camera;
class Table;
}  // namespace Engine

// The component on the top node of a window. It fits the window to the screen, keeps its layout tree, forwards depth
// and layer operations to the MVUIWindow beside it, tells the window's listeners of opening and closing, and gives
// scripts their frame and touch callbacks.
class ViewBase : public Engine::Component {
 public:
  using CameraCallback = Engine::Callback<void(Engine::Node*, ViewBase*, bool show)>;
  using TouchCallback = Engine::Callback<void(Engine::Node* hit)>;

  static void Describe(Engine::TypeInfo<ViewBase>& type);

  // Fits the window to the screen and lays it out, once. The program does so itself before a script gets the window.
  void Init();
  // Applies every MVUIFillParent below the view and removes it.
  void UpdateFillParentLayout();
  // Lays the window out anew, also while it is hidden, but passes over nodes that were added since Init:
  // MVUINew.UpdateView takes those, too.
  void UpdateView();
  // Does nothing, and gives true.
  virtual bool OnMessage(std::string_view msg_name, const Engine::Table& msg_param);

  // Called with (node, view, show): with true when an active window is given a depth by its view, with false when a
  // window is deactivated. There is one such function for all windows.
  static void SetCameraCallback(CameraCallback callback);
  // Calls the function of SetCameraCallback for this window.
  void ProcessCamera(bool show);
  // The camera of the UI, which draws all windows.
  Engine::Camera* GetViewCamera() const;
  // Only logs an error: use SetCameraActive.
  void SetCameraEnable(bool enable);
  // False hides the window for a moment with all that it draws, true brings it back. Its node stays active.
  void SetCameraActive(bool active);

  // The window fills the screen: one of its pages has a head, a body and a foot.
  bool IsFullView() const { return m_is_full_view; }
  // What lies behind the window can't be seen, as its template says.
  bool IsOpaqueView() const { return m_is_opaque_view; }
  // The window floats over others, as its template says.
  bool IsFloatView() const { return m_is_float_view; }

  // The window's depth; the same as that of its MVUIWindow.
  int32_t GetCameraDepth() const;
  // A number that compares windows of different view layers: the layer's index times 1,000,000, plus the depth.
  int32_t GetLayeredWinDepth() const;
  // The same as SetWinDepth.
  void SetCameraDepth(int32_t depth) { SetWinDepth(depth); }
  // Gives the window a depth. Of two windows on a view layer the one with the greater depth is in front; below 1 it
  // goes behind all others.
  void SetWinDepth(int32_t depth);
  // Puts the window in front of all that are shown with a depth from `min` to `max` times 1,000.
  void SetWinAutoDepth(int32_t min, int32_t max);
  // The window's place among those of its view layer, from 0 at the back.
  int32_t GetSiblingIndex() const;
  // Moves the window toward the camera or away from it, for models that reach out of it.
  void SetWinZAxis(float z);

  // Called with the node under it when a first finger lands outside this window; the node is nil when there is none. So
  // a pop-up closes itself.
  void SetTouchOtherCallback(TouchCallback callback) { m_touch_other_callback = std::move(callback); }
  // Called with the node under it when a first finger lands inside this window.
  void SetTouchSelfCallback(TouchCallback callback) { m_touch_self_callback = std::move(callback); }

  // Shows or hides a window by its engine layer, with its effects and models, and tells the window's lists and videos.
  // Its node stays active, and it isn't dropped from the cache. Pass the window's own node.
  void SetAdaptLayerShow(Engine::Node* node, bool isShow);
  // Tells a component of C++ whenever SetAdaptLayerShow shows or hides this window.
  void AddWindowListener(Engine::Component& listener);
  // Ends what AddWindowListener began.
  void RemoveWindowListener(Engine::Component& listener);

  // Called in each frame while the window is active.
  Engine::Callback<void()> UpdateCallback;
  // Called in each frame while the window is active, after the UpdateCallback of all windows.
  Engine::Callback<void()> LateUpdateCallback;
  // What IsOpaqueView answers.
  bool m_is_opaque_view = false;
  // What IsFloatView answers.
  bool m_is_float_view = false;
  // When set, the lists and button groups of this window hide nodes by moving them away, not by deactivating them.
  bool UseGameObjectActive = false;
  // Only stored in templates; the window doesn't read it.
  Engine::Ref<Engine::Node> m_camera_obj, m_render_tree;
  // Only stored in templates; the window doesn't read it.
  int32_t m_window_depth = -1;

  void OnEnabled() override { FollowScreen(); }
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisabled() override { ProcessCamera(false); }
  void OnQuitting() override { SetCameraCallback(nullptr); }

 protected:
  ViewBase() = default;
  ~ViewBase() override;

 private:
  void StretchPages();
  // Fits the window again when the screen has changed its size.
  void FollowScreen();
  void TellTouch();

  // What IsFullView answers.
  bool m_is_full_view = false;
  bool m_is_init = false;
  bool m_firstOpenByLayer = true;
  Engine::Vector2 m_designSize, m_fittedSize;
  Engine::IntVector2 m_screenSize;  // for which the window was fitted
  std::vector<Widgets::ParentFilling> m_fillings;
  Engine::Ref<Engine::Camera> m_camera;
  TouchCallback m_touch_other_callback, m_touch_self_callback;
  MVUILayoutTree m_layoutTree;
  Engine::Dictionary<int32_t, Engine::Ref<Engine::Component>> m_windowListeners;  // by object id
};

// Marks a window that scripts drive: its clicks and presses go to the script callbacks and not to the bus.
class ViewBaseLua final : public ViewBase {
 public:
  static void Describe(Engine::TypeInfo<ViewBaseLua>& type);

  // Called once, when the window has been fitted to the screen. That is over when a script gets the window, unless its
  // node has never been active.
  Engine::Callback<void()> InitFinishCallback;

  void OnCreated() override;
};

// Marks a window that native code drives.
class ViewBaseCSharp final : public ViewBase {
 public:
  static void Describe(Engine::TypeInfo<ViewBaseCSharp>& type);
};
