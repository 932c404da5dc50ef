#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/controls/ScrollRectangle.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/layout/Axes.h"
#include "ui/widgets/windows/IUIWindowListener.h"

namespace Engine {
class NodeRectangle;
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

// A scroll rectangle that code can steer: to a distance, to a node, at once or in a tween. It tells of drags that end at
// an edge, rests while its window is closed, and has a ClipProxy clip what its mask cannot reach.
//
// The content hangs at the top left corner of the viewport; a reverted axis hangs it at the opposite edge. Callers speak
// of the scrolled distance, which starts at 0 and grows on every axis. The content's position is that distance times
// ScrollSigns(), so every rule is written once, for an axis and a sign.
//
// Positions and sizes that are not finite throw ArgumentError.
class MVUIScrollView : public Engine::ScrollRectangle,
                       public Engine::PointerDownHandler,
                       public Engine::PointerUpHandler,
                       public IUIWindowListener {
 public:
  enum class Direction : int32_t { None, Vertical, Horizontal, Both };
  using Action = Engine::Callback<void()>;
  using Vector2 = Engine::Vector2;

  static constexpr float AUTO_SCROLL_THRESHOLD = 1;    // shorter ways are jumped
  static constexpr float SCROLL_SPEED_DEFAULT = 1000;  // units per second, for the duration -1
  static constexpr float CONSTRAINT_SCROLL_DURATION = 0.3f;

  static void Describe(Engine::TypeInfo<MVUIScrollView>& type);
  // The longest step that any scroll view made in the last frame, squared. Icons wait with loading while it is large.
  static float ScrollingSqrDistance();

  Direction direction = Direction::Both;
  bool VerticalRevert = false, HorizontalRevert = false;
  bool DynamicClipEffect = false;  // effects below it are clipped too

  virtual void UpdateView(bool resetPos);
  void SetupContentAnchor(bool force);
  void UpdateContentLayout();
  void UpdateViewPort(Engine::Vector3 topLeft, Engine::Vector3 bottomRight);
  virtual void SetSize(Vector2 size);
  float ViewPortWidth() const { return ViewPortSize().x; }
  float ViewPortHeight() const { return ViewPortSize().y; }
  Engine::RectangleMask* Mask() const;

  void SetDirect(Direction direct);  // the axes that can be dragged; `direction` stays
  void Draggable(bool enableDrag) { SetDirect(enableDrag ? direction : Direction::None); }
  void SetElasticity(bool flag) { limit = flag ? Engine::ScrollLimit::Elastic : Engine::ScrollLimit::Clamped; }
  bool IsDragging() const { return m_isDraggingNow; }

  // In scrolled distances.
  Vector2 GetScrollPos() const { return Widgets::Times(ContentPosition(), ScrollSigns()); }
  virtual void ScrollTo(Vector2 pos);
  void ScrollToCenter() { ScrollTo(ScrollRange() / 2); }
  void ScrollRelative(float x, float y);
  void ResetScroll();

  // In content positions.
  Vector2 GetAnchorWithRevert() const { return (ScrollSigns() + Vector2{1, 1}) / 2; }
  Vector2 GetViewPortCenterPos() const { return -ContentPosition(); }
  Vector2 GetClampContentPos(Vector2 position) const;
  void AutoScrollToPos(Vector2 targetPos, Action onFinished, float duration, bool enableDrag);
  void StopAutoScroll();
  bool IsAutoScrolling() const;
  bool CanPreviewTrans() const { return !IsAutoScrolling(); }

  // Bring a node's centre to the middle of the viewport, or the whole node just into it. False when there is no such
  // node. PreviewTrans searches for the name; ConstrainTrans takes it as a path below the content.
  virtual bool PreviewTrans(std::string_view transName, bool immediate, Action onFinished, float offset);
  virtual bool PreviewTrans(Engine::Node* targetTrans, bool immediate, Action onFinished, float offset);
  bool ConstrainTrans(std::string_view transName, bool immediate, Action onFinished);
  bool ConstrainTrans(Engine::Node* targetTrans, bool immediate, Action onFinished);
  void ConstrainToBounds(bool immediate);
  void ImmediateConstrain() { ConstrainToBounds(true); }

  // Without a clip proxy these do nothing.
  void InitClipProxy();
  void UpdateClip();
  void AddMaskGraphic(Engine::Node& trans);
  void AddEffectToClip(Engine::Node& trans);
  void ForcePerformClipping();

  void SetOnRefresh(Action action) { m_onRefresh = std::move(action); }
  void SetPureDragCallback(Action callback) { m_onDrag = std::move(callback); }
  void SetEndDragCallback(Action callback) { m_onEndDrag = std::move(callback); }
  void SetPressCallback(Engine::Callback<void(bool)> callback) { m_onPressCallback = std::move(callback); }
  // During a drag: whether the scrolled distance is below the threshold.
  void SetDragCallback(Action inOffsetCallback, Action outOffsetCallback, Action onDragCallback, int32_t threshold);
  // After a drag: it ended near the start or the end of the range, or it turned a page.
  void SetDragTopCallback(Action callback, int32_t threshold);
  void SetDragBottomCallback(Action callback, int32_t threshold);
  void SetLeftOrRightDragCallBack(Action onLeftDrag, Action onRightDrag, int32_t threshold);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnPointerDown(Engine::PointerEvent&) override { m_onPressCallback(true); }
  void OnPointerUp(Engine::PointerEvent&) override { m_onPressCallback(false); }
  void OnWindowOpen(bool isFirstOpen) override;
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
