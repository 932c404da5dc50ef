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

// What both generations of the older scroll view share: the bar and its timer, float windows, pulls and swipes,
// previews and bounds. All of it is computed from one quantity, the middle of the view in the content's space.
// MVScrollView changes it by moving a camera, MVScrollView2 by moving a clipping panel.
//
// The start routine runs at the first frame or at the first operation that needs it. A view whose template lacks a part
// logs that once, and its operations do nothing.
class ScrollViewBase : public Engine::Component {
 public:
  using Action = Engine::Callback<void()>;
  using PressListener = Engine::Callback<void(bool isPressed)>;

  static void Describe(Engine::TypeInfo<ScrollViewBase>& type);

  ScrollDirction m_direction = ScrollDirction::Horizontal;
  bool m_drag_forward = true;  // the content begins at the top or left edge, else at the opposite one
  // The node of the content.
  Engine::Ref<Engine::Node> m_objects_panel_trans;
  int32_t m_offset_index = 0;  // keeps the contents of several cameras apart
  // The bar that shows the position, if there is one.
  Engine::Ref<Engine::KitScrollBar> m_scroll_bar;
  std::vector<Engine::Ref<Engine::Node>> m_float_window_list;  // they stay in the middle of the view

  // Runs the start routine if it has not run yet. False when a required part is missing.
  bool EnsureStarted();
  // Runs the start routine, again when it has run before.
  void RunStartRoutine();

  // The axis along which the content scrolls.
  void SetDirect(ScrollDirction direction);
  // Called after each UpdateView.
  void SetOnRefresh(Action callback) { m_on_refresh = std::move(callback); }
  // With true, an MVScrollView's camera joins the overlay cameras when the view is enabled, and leaves them when it is
  // disabled.
  void SetCameraDepthIsInit(bool is_init) { m_is_camera_depth_init = is_init; }
  // Whether players can drag the content.
  void Draggable(bool draggable);

  // Lays the content out anew after a change; `re_position` also scrolls back to the start.
  virtual void UpdateView(bool re_position);
  // For script calls with something else than a flag: logs an error and takes "not nil" as true.
  virtual void UpdateViewUntyped(const Engine::Value& re_position);
  void SetViewAndCameraPosition(bool unused);

  // Scrolls the first active node of that name to the middle of the view, at once or in a movement. False when there is
  // none. `finished` runs at the end of a movement. In a list only the items' own nodes count, and `offset` has no
  // effect.
  virtual bool PreviewTrans(std::string_view trans_name, bool immediate, Action finished, float offset);
  // Scrolls the node of that name into view: sideways just as far as it is wholly seen, up or down to the top edge.
  // False when there is none. `finished` runs at the end of a movement.
  bool ConstrainTrans(std::string_view trans_name, bool immediate, Action finished);
  // True, but in a list only from an UpdateView until the view is disabled.
  virtual bool CanPreviewTrans() { return true; }
  // Moves the view to a point in the world, or to one at that distance from `anchor`.
  void SetCameraPosition(float x, float y, float z, Engine::Node* anchor);
  // False halts a movement that the content is in by itself, as when it springs back to its ends. True lets it go on;
  // when the last one has ended, the content goes back to its target. Later movements aren't affected.
  void SetSpringPosition(bool enabled);
  // Brings content that lies beyond its ends back at once.
  void ImmediateConstrain() { ConstrainToBounds(true); }
  // Brings content that lies beyond its ends back, at once or in a movement.
  void ConstrainToBounds(bool immediate);

  // Fades the bar in or out. The view does so itself when it moves, and one second after it has come to rest.
  void SetScrollBarState(bool shown);
  // The routine that fades the bar out. The view runs it itself.
  Engine::Routine CaculateScrollStopTime();
  // Puts the floating nodes back to the middle of the view.
  void UpdateFloatWindowPosition();
  // The floating node of that name, or nil.
  Engine::Node* GetFloatTrans(std::string_view name) const;

  // For "release to load more" at the lower end. From the beginning of a drag until the next press, `out_offset` is
  // called again and again while the content is beyond its end by more than `distance`, else `in_offset`; `refresh`
  // when it is let go there. Another call replaces the functions, but `refresh` then runs once for each call. Only
  // lists call the first two by themselves; for another view call its OnUpdate in each frame.
  void SetDragCallback(Action in_offset, Action out_offset, Action refresh, int32_t distance);
  // Called when a pull beyond the top by more than `distance` ends. Each call adds a function that stays.
  void SetDragTopCallback(Action callback, int32_t distance);
  // Called when a pull beyond the bottom by more than `distance` ends. Each call adds a function that stays.
  void SetDragBottomCallback(Action callback, int32_t distance);
  // Called when a drag of a horizontal view ends: `left` when the view has moved to the left by more than `distance`,
  // as it does under a finger that goes to the right. Each call adds functions that stay.
  void SetLeftOrRightDragCallBack(Action left, Action right, int32_t distance);
  // On every fifth frame from the beginning of a drag until the next press, calls the first or the second function of
  // SetDragCallback.
  void OnUpdate();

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
  virtual bool IsTravelling() const { return false; }  // in a movement that knows no ends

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
  Engine::Vector3 m_lastMiddle, m_objects_panel_init_pos;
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
