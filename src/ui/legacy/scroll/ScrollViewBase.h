#pragma once

#include <string_view>
#include <vector>

#include "engine/kit/KitSlider.h"
#include "engine/scene/Node.h"
#include "engine/scene/Routine.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/legacy/scroll/ScrollDirction.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class BoxCollider;
class KitDraggable;
class KitSpring;
}  // namespace Engine

namespace Legacy {

// What both generations of the older scroll view share: the bar and its timer, float windows, pulls and swipes, previews and
// bounds. All of it is computed from one quantity, the middle of the view in the content's space. MVScrollView changes it
// by moving a camera, MVScrollView2 by moving a clipping panel.
//
// The start routine runs at the first frame or at the first operation that needs it. A view whose template lacks a part
// logs that once, and its operations do nothing.
class ScrollViewBase : public Engine::Component {
 public:
  using Action = Engine::Callback<void()>;
  using PressListener = Engine::Callback<void(bool)>;

  static void Describe(Engine::TypeInfo<ScrollViewBase>& type);

  ScrollDirction m_direction = ScrollDirction::Horizontal;
  bool m_drag_forward = true;  // the content begins at the top or left edge, else at the opposite one
  Engine::Ref<Engine::Node> m_objects_panel_trans;
  int32_t m_offset_index = 0;  // keeps the contents of several cameras apart
  Engine::Ref<Engine::KitScrollBar> m_scroll_bar;
  std::vector<Engine::Ref<Engine::Node>> m_float_window_list;  // they stay in the middle of the view

  // Runs the start routine if it has not run yet. False when a required part is missing.
  bool EnsureStarted();
  void RunStartRoutine();  // again, when it has run before

  void SetDirect(ScrollDirction direction);
  void SetOnRefresh(Action callback) { m_on_refresh = std::move(callback); }
  void SetCameraDepthIsInit(bool is_init) { m_is_camera_depth_init = is_init; }
  void Draggable(bool draggable);

  // Lays the content out and, when asked, scrolls to its leading edge.
  virtual void UpdateView(bool re_position);
  // For script calls with something else than a flag: logs an error and takes "not nil" as true.
  virtual void UpdateViewUntyped(const Engine::Value& re_position);
  void SetViewAndCameraPosition(bool unused);

  // Previews and constraints. The first two are false when no active node of the content has that name.
  virtual bool PreviewTrans(std::string_view trans_name, bool immediate, Action finished, float offset);
  bool ConstrainTrans(std::string_view trans_name, bool immediate, Action finished);
  virtual bool CanPreviewTrans() { return true; }
  void SetCameraPosition(float x, float y, float z, Engine::Node* anchor);
  void SetSpringPosition(bool enabled);
  void ImmediateConstrain() { ConstrainToBounds(true); }
  void ConstrainToBounds(bool immediate);

  // The bar fades out one second after the view has come to rest.
  void SetScrollBarState(bool shown);
  Engine::Routine CaculateScrollStopTime();
  void UpdateFloatWindowPosition();
  Engine::Node* GetFloatTrans(std::string_view name) const;

  // Pulls past the ends and swipes. Each call adds a listener that stays.
  void SetDragCallback(Action in_offset, Action out_offset, Action refresh, int32_t distance);
  void SetDragTopCallback(Action callback, int32_t distance);
  void SetDragBottomCallback(Action callback, int32_t distance);
  void SetLeftOrRightDragCallBack(Action left, Action right, int32_t distance);
  void OnUpdate();  // on every fifth frame of a drag, tells whether a release would refresh

  void OnStart() override { EnsureStarted(); }
  void OnLateFrame() override;
  void OnDisabled() override { m_can_preview_trans = false; }

 protected:
  friend class VirtualList;

  static constexpr float kDurationByDistance = -1;

  // What a generation supplies. All but the first two are called only while the parts are there.
  virtual bool TakeParts() = 0;
  virtual bool HasParts() const = 0;
  virtual void Prepare() = 0;  // the rest of the start routine
  virtual void ApplyDirection() = 0;
  virtual void EnableRelays(bool enabled) = 0;
  virtual Engine::KitDraggable& Dragged() const = 0;
  virtual Engine::KitSpring* Spring() const = 0;
  virtual Engine::Vector3 ViewportSize() const = 0;
  virtual Engine::Vector3 ViewMiddle() const = 0;  // in the content's space
  virtual void SetViewMiddle(Engine::Vector3 middle) = 0;
  virtual Engine::Vector3 ViewPlace() const = 0;  // the same point in the space of the content's parent
  virtual Engine::Vector3 ViewInWorld() const = 0;
  virtual void MoveViewInWorld(Engine::Vector3 point) = 0;
  virtual Engine::Vector3 Pull() const = 0;  // y is above 0 past the top, below 0 past the bottom
  // Puts the view at its own place and the content's origin that far from it.
  virtual void Reposition(Engine::Vector2 alignment) = 0;
  virtual void RestoreContentPlace() = 0;
  virtual void FitViewport() {}
  virtual Engine::Vector3 PreviewOrigin() const = 0;  // the middle that a preview takes across the scroll axis
  virtual void MoveIntoView(Engine::Node& node) = 0;
  // Both put the view back at `start` and move it over time to where it is now.
  virtual void SpringFrom(Engine::Vector3 start, Action finished) = 0;
  virtual void TravelFrom(Engine::Vector3 start, Action finished, float duration) = 0;
  virtual void StopTravel() {}

  // Who hears of the releases past the top and the bottom.
  virtual void AddPressListener(PressListener listener);
  virtual Engine::Bounds GetObjectsPanelBounds();  // in the content's space

  bool IsHorizontal() const { return m_direction == ScrollDirction::Horizontal; }
  Engine::Vector3 WithoutLockedAxis(Engine::Vector2 offset) const;
  void CentreOn(Engine::Vector2 point);  // along the scroll axis
  static Engine::Vector3 GetPreviewTransShiftedPos(const Engine::Node& source, const Engine::Node& target);

  void WakeScrollBar();
  void FollowMotion(bool hasMoved);
  void UpdateScrollBarPosition();
  void UpdateScrollBarLength();
  void UpdateScrollBarLengthAndPosition();
  void UpdateScrollBar();
  static void UpdateScrollBar(Engine::KitScrollBar* bar, float before, float after, float contentSize, float viewSize);

  Widgets::MissingPart m_missing;
  Engine::Ref<Engine::BoxCollider> m_box_collider;
  Action m_on_refresh;
  Engine::Vector3 m_last_middle, m_objects_panel_init_pos;
  bool m_move_objects_panel = true, m_can_preview_trans = false, m_is_camera_depth_init = false;

 private:
  Engine::Vector2 LeadingEdgeAlignment();
  Engine::Node* FindInContent(std::string_view name);

  bool m_hasStarted = false;
  bool m_show_scroll_bar = true, m_start_time = false;
  float m_stop_scroll_time = 0;
  Engine::RoutineHandle m_stopTimer;
  Action m_cb_in_offset, m_cb_out_offset, m_cb_refresh;
  int32_t m_offset_distance = 50;
  float start_pos = 0;
  bool m_need_update_bounds = false;
  Engine::Bounds m_bounds;
};

}  // namespace Legacy
