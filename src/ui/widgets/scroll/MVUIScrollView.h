#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/controls/ScrollRectangle.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/layout/Axes.h"
#include "ui/widgets/windows/IUIWindowListener.h"

namespace Engine {
class RectangleMask;
class Tween;
}  // namespace Engine
class ClipProxy;

namespace Widgets {

// For each axis: +1 where the content's position grows with the scrolled distance, else -1.
inline Engine::Vector2 ScrollSigns(bool horizontalRevert, bool verticalRevert) {
  return {horizontalRevert ? 1.0f : -1.0f, verticalRevert ? -1.0f : 1.0f};
}

}  // namespace Widgets

// A scroll rectangle that code can steer: to a distance, to a node, at once or in a tween. It tells of drags that end
// at an edge, rests while its window is closed, and has a ClipProxy clip what its mask cannot reach.
//
// The content hangs at the top left corner of the viewport; a reverted axis hangs it at the opposite edge. Callers
// speak of the scrolled distance, which starts at 0 and grows on every axis. The content's position is that distance
// times ScrollSigns(), so every rule is written once, for an axis and a sign.
//
// Positions and sizes that are not finite throw ArgumentError.
class MVUIScrollView : public Engine::ScrollRectangle,
                       public Engine::PointerDownHandler,
                       public Engine::PointerUpHandler,
                       public IUIWindowListener {
 public:
  // Along which axes the content can be dragged.
  enum class Direction : int32_t { None, Vertical, Horizontal, Both };
  using Action = Engine::Callback<void()>;
  using Vector2 = Engine::Vector2;

  static constexpr float AUTO_SCROLL_THRESHOLD = 1;    // shorter ways are jumped
  static constexpr float SCROLL_SPEED_DEFAULT = 1000;  // units per second, for the duration -1
  static constexpr float CONSTRAINT_SCROLL_DURATION = 0.3f;

  static void Describe(Engine::TypeInfo<MVUIScrollView>& type);
  // The longest step that any scroll view made in the last frame, squared. Whoever loads icons may wait while it is
  // large.
  static float ScrollingSqrDistance();

  // The axes along which the content scrolls.
  Direction direction = Direction::Both;
  // The content hangs at the bottom or right edge and scrolls from there, as a chat does.
  bool VerticalRevert = false, HorizontalRevert = false;
  // Effects that are added from now on are cut off at the edge also after the viewport has moved or changed its size.
  // Inside another scroll view all are.
  bool DynamicClipEffect = false;

  // Lays the content out anew after a change; `resetPos` also scrolls back to the start.
  virtual void UpdateView(bool resetPos);
  void SetupContentAnchor(bool force);
  void UpdateContentLayout();
  // Lets the viewport cover the area between two corners, which count from its anchors.
  void UpdateViewPort(Engine::Vector3 topLeft, Engine::Vector3 bottomRight);
  // The size of the viewport. The width or height counts beyond that of its anchors.
  virtual void SetSize(Vector2 size);
  // The width of the part that shows the content.
  float ViewPortWidth() const { return ViewPortSize().x; }
  // The height of the part that shows the content.
  float ViewPortHeight() const { return ViewPortSize().y; }
  // What cuts the content off at the viewport's edge.
  Engine::RectangleMask* Mask() const;

  // The axes along which players can drag. The scroll view's `direction` stays as it is.
  void SetDirect(Direction direct);
  // Whether players can drag the content. Scripts can scroll it in any case.
  void Draggable(bool enableDrag) { SetDirect(enableDrag ? direction : Direction::None); }
  // True lets the content be dragged beyond its ends and spring back, false stops it there.
  void SetElasticity(bool flag) { limit = flag ? Engine::ScrollLimit::Elastic : Engine::ScrollLimit::Clamped; }
  // A finger is dragging on the view now, also when the content does not follow it.
  bool IsDragging() const { return m_isDraggingNow; }

  // How far the content is scrolled: 0 at the start, and growing on both axes, also where the content hangs at the
  // opposite edge.
  Vector2 GetScrollPos() const { return Widgets::Times(ContentPosition(), ScrollSigns()); }
  // Scrolls at once to a distance from the start: a list view by all of it, others as far as their content goes.
  virtual void ScrollTo(Vector2 pos);
  // Scrolls at once to the middle of the content.
  void ScrollToCenter() { ScrollTo(ScrollRange() / 2); }
  // Scrolls at once by so much from where it is now.
  void ScrollRelative(float x, float y);
  // Scrolls back to the start at once.
  void ResetScroll();

  // The corner of the viewport from which the content hangs: (0, 1) is the upper left one.
  Vector2 GetAnchorWithRevert() const { return (ScrollSigns() + Vector2{1, 1}) / 2; }
  // The position of the content's rectangle with the opposite sign: (0, -100) when it is scrolled down by 100.
  Vector2 GetViewPortCenterPos() const { return -ContentPosition(); }
  Vector2 GetClampContentPos(Vector2 position) const;
  // Moves the content to a position of its rectangle within `duration` seconds; -1 takes the usual speed. Scrolled down
  // by 100 it is at (0, 100), scrolled to the right by 100 at (-100, 0). With `enableDrag` false players can't
  // interfere. `onFinished` runs at the end, not when a drag, another scroll or StopAutoScroll comes first.
  void AutoScrollToPos(Vector2 targetPos, Action onFinished, float duration, bool enableDrag);
  // Ends a scroll that is under way where it is.
  void StopAutoScroll();
  // The content is on its way to where a script has sent it.
  bool IsAutoScrolling() const;
  // No script's scroll is under way.
  bool CanPreviewTrans() const { return !IsAutoScrolling(); }

  // Scrolls the first active node of that name to the middle of the viewport, at once or at the usual speed. False when
  // there is none. An inactive one hides later siblings of its name. `onFinished` runs when it is there. In a list only
  // the items' own nodes count.
  virtual bool PreviewTrans(std::string_view transName, bool immediate, Action onFinished, float offset);
  // Scrolls a node of the content to the middle of the viewport. `offset` moves it from there.
  virtual bool PreviewTrans(Engine::Node* targetTrans, bool immediate, Action onFinished, float offset);
  // Scrolls just as far as the node at that path is wholly in view. False when there is none.
  bool ConstrainTrans(std::string_view transName, bool immediate, Action onFinished);
  // Scrolls just as far as the node is wholly in view.
  bool ConstrainTrans(Engine::Node* targetTrans, bool immediate, Action onFinished);
  // Brings content that lies beyond its ends back, at once or in a short movement.
  void ConstrainToBounds(bool immediate);
  // Brings content that lies beyond its ends back at once.
  void ImmediateConstrain() { ConstrainToBounds(true); }

  // Lets the edge cut off what nested canvases draw, too, and lets the clipping of effects follow it. The window's
  // template calls for it; without it the four operations on clipping do nothing.
  void InitClipProxy();
  // Cuts the content off at the edge anew, after you have added some, and does with its effects what AddEffectToClip
  // does.
  void UpdateClip();
  // Cuts off at the edge what nested canvases on and below a node draw, and does with the effects what AddEffectToClip
  // does.
  void AddMaskGraphic(Engine::Node& trans);
  // Lets the clipping of the effects on and below a node follow the edge, where DynamicClipEffect is set or the view
  // lies in another one. MVUINew.UpdateClip is what cuts them off in the first place.
  void AddEffectToClip(Engine::Node& trans);
  // Has everything cut off at the edge anew when this frame is drawn, even if the edge has not moved.
  void ForcePerformClipping();

  // Called after each UpdateView.
  void SetOnRefresh(Action action) { m_onRefresh = std::move(action); }
  // Called at each step of a drag. It takes the place of the `onDragCallback` of SetDragCallback, and the other way
  // round.
  void SetPureDragCallback(Action callback) { m_onDrag = std::move(callback); }
  // Called at the end of each drag, after the other functions.
  void SetEndDragCallback(Action callback) { m_onEndDrag = std::move(callback); }
  // Called with true when a finger presses the view, but not a button in it, and with false when it goes up.
  void SetPressCallback(Engine::Callback<void(bool)> callback) { m_onPressCallback = std::move(callback); }
  // Called at each step of a drag: `inOffsetCallback` while the content is scrolled by less than `threshold`, else
  // `outOffsetCallback`, and `onDragCallback` in either case.
  void SetDragCallback(Action inOffsetCallback, Action outOffsetCallback, Action onDragCallback, int32_t threshold);
  // Called when a drag ends less than `threshold` from the start, as for "pull to refresh".
  void SetDragTopCallback(Action callback, int32_t threshold);
  // Called when a drag ends less than `threshold` from the end, as to load more.
  void SetDragBottomCallback(Action callback, int32_t threshold);
  // Called when a drag has moved the content sideways by more than `threshold`: `onRightDrag` when it went to the left,
  // so that what lies on the right is seen, `onLeftDrag` the other way.
  void SetLeftOrRightDragCallBack(Action onLeftDrag, Action onRightDrag, int32_t threshold);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnPointerDown(Engine::PointerEvent&) override { m_onPressCallback(true); }
  void OnPointerUp(Engine::PointerEvent&) override { m_onPressCallback(false); }
  // The window calls this when SetAdaptLayerShow shows it.
  void OnWindowOpen(bool isFirstOpen) override;
  // The window calls this when SetAdaptLayerShow hides it: the view rests until that shows it again.
  void OnWindowClose() override;

 protected:
  void DragBegan(Engine::PointerEvent& event) override;
  void Dragged(Engine::PointerEvent& event) override;
  void DragEnded(Engine::PointerEvent& event) override;

  static void RequireFinite(Vector2 value);
  // Logs once when the content or the viewport is missing.
  bool HasContent();
  Vector2 ScrollSigns() const { return Widgets::ScrollSigns(HorizontalRevert, VerticalRevert); }
  bool ScrollsAlong(Engine::Axis axis) const;  // by `direction`
  bool& DragFlag(Engine::Axis axis) { return axis == Engine::Axis::Horizontal ? isHorizontal : isVertical; }
  // Zero while the node is missing.
  Vector2 ViewPortSize() const;
  Vector2 ContentSize() const;
  Vector2 ContentPosition() const;
  void SetContentPosition(Vector2 position);
  // For whoever has made the content smaller: what an automatic scroll was on its way to may be gone.
  void KeepAutoScrollInRange();
  // Goes on to another position, in the time that is left.
  void RedirectAutoScroll(Vector2 target);
  Vector2 AutoScrollTarget() const { return m_autoScrollTarget; }

  Action m_onRefresh;

 private:
  Vector2 ScrollRange() const { return ContentSize() - ViewPortSize(); }  // negative when the content is smaller
  bool IsBelowOnDragAxes(Vector2 distance, int32_t threshold) const;
  bool IsFar(Vector2 position) const { return (position - ContentPosition()).Length() >= AUTO_SCROLL_THRESHOLD; }
  void RunAutoScroll(Vector2 target, float duration);
  void MoveContentTo(Vector2 position, bool immediate, Action onFinished, float duration);
  void UnlockDrag();
  void OnScrollChanged(Vector2 normalizedPosition);

  Engine::Ref<ClipProxy> m_clipProxy;
  Engine::Ref<MVUIScrollView> m_parentScrollView;
  std::shared_ptr<Engine::Tween> m_autoScrollTween;
  Vector2 m_autoScrollTarget;
  Action m_onAutoScrolled;
  bool m_autoScrollLockingDrag = false;
  std::optional<Direction> m_dragDirection;  // as SetDirect was last called
  bool m_hasSetupContentAnchor = false;
  bool m_needOpenMask = false;
  bool m_isDraggingNow = false;
  Vector2 m_beginDragContentPos;
  Engine::Vector3 m_lastUpdatePos;
  Widgets::MissingPart m_missing;

  Action m_onDrag, m_onEndDrag, m_onInOffsetDrag, m_onOutOffsetDrag;
  Action m_onDragTop, m_onDragBottom, m_onLeftDrag, m_onRightDrag;
  Engine::Callback<void(bool)> m_onPressCallback;
  int32_t m_dragCallbackCustomThreshold = 50;
  int32_t m_onDragTopThreshold = 0, m_onDragBottomThreshold = 0, m_onLeftOrRightDragThreshold = 0;
};
