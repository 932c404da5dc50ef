/*
 * Turns distances, nodes and bounds into positions of the content, and goes there at once through
 * SetContentPosition or in a tween through RunAutoScroll. There is one tween at a time, with its
 * target, its finishing callback and its lock on dragging; StopAutoScroll resets the tween,
 * callback and lock together. Drag handlers let the base class act first and then run the callers'
 * callbacks. Such a callback may destroy the view, which is why IsDestroyed is asked before
 * members are used again. UpdateView joins the parts: anchor, layout, scroll position, refresh
 * callback, clipping.
 */
#include "ui/widgets/scroll/MVUIScrollView.h"

#include <algorithm>

#include "engine/canvas/RectangleMask.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/paths/Searches.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/scroll/ClipProxy.h"

using Engine::Axis;
using Engine::Node;
using Engine::NodeRectangle;
using Engine::Vector2;
using Widgets::Along;
using Widgets::Times;
using Widgets::With;

namespace {

constexpr float kBySpeed = -1;  // as a duration

// Shared by the scroll views: steps of the running frame collect in the current value, and the
// last value holds the finished frame's result.
struct ScrollingMeasure {
  int32_t lastFrame = 0;
  float lastSqrDistance = 0, currentSqrDistance = 0;
};

bool DirectionHas(MVUIScrollView::Direction direction, Axis axis) {
  using enum MVUIScrollView::Direction;
  return direction == Both || direction == (axis == Axis::Horizontal ? Horizontal : Vertical);
}

// How far an item has to move to lie inside an area, along one axis. A larger item only has to cover the area.
float ConstrainRange(float areaMin, float areaSize, float itemMin, float itemSize) {
  // An item from 120 to 150 in an area from 0 to 100 has to move by -50. One from 20 to 170 is 50
  // too large, so each edge may stick out by 50: it moves by -20 and then covers the area from 0
  // to 150.
  const float missing = std::max(itemSize - areaSize, 0.0f);
  return std::max(areaMin - missing - itemMin, 0.0f) -
         std::max(itemMin + itemSize - (areaMin + areaSize + missing), 0.0f);
}

}  // namespace

// Life

void MVUIScrollView::OnCreated() {
  m_parentScrollView = GetNode().GetAbove<MVUIScrollView>(true, true);
  // The outer mask is handed over here and nowhere else in this class, so InitClipProxy has to run
  // before this for the proxy to be cut down by it.
  if (m_parentScrollView && m_parentScrollView->Mask() && m_clipProxy) {
    m_clipProxy->SetExtraClipper(m_parentScrollView->Mask());
  }
  Widgets::RegisterUIWindowListener(GetNode(), *this);
}

void MVUIScrollView::OnEnabled() {
  moved.Add(this, &MVUIScrollView::OnScrollChanged);
}

void MVUIScrollView::OnDisabled() {
  moved.Remove(this, &MVUIScrollView::OnScrollChanged);
  // The end of the drag may not reach a disabled view, and IsDragging would then stay true.
  m_isDraggingNow = false;
  ScrollRectangle::OnDisabled();
}

void MVUIScrollView::OnWindowClose() {
  SetEnabled(false);
  if (Engine::RectangleMask* mask = Mask(); mask && mask->IsEnabled()) {
    mask->SetEnabled(false);
    m_needOpenMask = true;
  }
}

void MVUIScrollView::OnWindowOpen(bool) {
  if (m_needOpenMask && Mask()) Mask()->SetEnabled(true);
  SetEnabled(true);
}

void MVUIScrollView::OnScrollChanged(Vector2) {
  if (!content) return;
  const Engine::Vector3 position = content->LocalPosition();
  float& longest = Engine::FreshState<ScrollingMeasure>().currentSqrDistance;
  // The exchange stores the new position and yields the old one. Several moves in a frame are
  // measured one by one and the longest stays: from (0, 0) to (0, 30) counts as 900.
  longest = std::max(longest, (position - std::exchange(m_lastUpdatePos, position)).SquaredLength());
}

void MVUIScrollView::OnLateFrame() {
  ScrollRectangle::OnLateFrame();
  ScrollingMeasure& measure = Engine::FreshState<ScrollingMeasure>();
  // The first view to get here in a frame closes the measure; the others find the frame number
  // already stored. Steps made after that count for the next frame.
  if (std::exchange(measure.lastFrame, Engine::Clock::FrameNumber()) != Engine::Clock::FrameNumber()) {
    measure.lastSqrDistance = std::exchange(measure.currentSqrDistance, 0.0f);
  }
}

float MVUIScrollView::ScrollingSqrDistance() {
  return Engine::FreshState<ScrollingMeasure>().lastSqrDistance;
}

// Content and viewport

void MVUIScrollView::RequireFinite(Vector2 value) {
  if (!Widgets::IsFinite(value)) throw Engine::ArgumentError("A scroll view's positions and sizes must be finite.");
}

bool MVUIScrollView::HasContent() {
  return m_missing.Check(content ? content->Rect() : nullptr, *this, "content") &&
         m_missing.Check(View().Rect(), *this, "viewport rectangle");
}

bool MVUIScrollView::ScrollsAlong(Axis axis) const {
  return DirectionHas(direction, axis);
}

Vector2 MVUIScrollView::ViewPortSize() const {
  return MVUIUtils::GetSize(&View());
}

Vector2 MVUIScrollView::ContentSize() const {
  return MVUIUtils::GetSize(content);
}

Vector2 MVUIScrollView::ContentPosition() const {
  return MVUIUtils::GetLocalPos(content);
}

void MVUIScrollView::SetContentPosition(Vector2 position) {
  if (HasContent()) content->Rect()->SetAnchoredPosition(position);
}

Engine::RectangleMask* MVUIScrollView::Mask() const {
  // The mask is looked for on the view's own node, not on the viewport, and is null when that node
  // has no rectangle or no mask.
  return GetNode().Rect() ? GetNode().Rect()->parts.mask : nullptr;
}

void MVUIScrollView::UpdateView(bool resetPos) {
  if (!HasContent()) return;
  // The order matters: positions count from the anchor, and the layout has to be done before the
  // refresh callback sees the content. Clipping comes last, so that it also finds what the
  // callback has added.
  SetupContentAnchor(resetPos);
  UpdateContentLayout();
  if (resetPos) ResetScroll();
  m_onRefresh();
  if (!IsDestroyed()) UpdateClip();
}

void MVUIScrollView::SetupContentAnchor(bool force) {
  // Setting the anchor also moves the content to its start, so later calls leave it alone unless
  // forced. A changed revert flag therefore needs `force`. While the content is missing the flag
  // stays unset, and the next call tries again.
  if ((m_hasSetupContentAnchor && !force) || !HasContent()) return;
  m_hasSetupContentAnchor = true;
  NodeRectangle& rect = *content->Rect();
  // Both anchors and the pivot share one point, so position 0 is the start on either axis. Signs
  // of (-1, 1) give the corner (0, 1); with VerticalRevert they are (-1, -1) and give (0, 0).
  rect.SetAnchorMin(GetAnchorWithRevert());
  rect.SetAnchorMax(GetAnchorWithRevert());
  rect.SetPivot(GetAnchorWithRevert());
  rect.SetAnchoredPosition({});
}

void MVUIScrollView::UpdateContentLayout() {
  if (MVUILayout* layout = content ? content->Get<MVUILayout>() : nullptr) layout->UpdateView();
}

void MVUIScrollView::UpdateViewPort(Engine::Vector3 topLeft, Engine::Vector3 bottomRight) {
  const Vector2 size{bottomRight.x - topLeft.x, topLeft.y - bottomRight.y};
  RequireFinite(size);
  NodeRectangle& rect = NodeRectangle::Of(View());
  rect.SetSize(size);
  // The position is that of the pivot. Corners (10, -20) and (110, -220) give a size of (100,
  // 200), and with the pivot in the middle a position of (60, -120). An axis whose anchors lie
  // apart gets 0 instead.
  rect.SetAnchoredPosition({rect.AnchorMin().x == rect.AnchorMax().x ? topLeft.x + rect.Pivot().x * size.x : 0,
                            rect.AnchorMin().y == rect.AnchorMax().y ? topLeft.y - (1 - rect.Pivot().y) * size.y : 0});
}

void MVUIScrollView::SetSize(Vector2 size) {
  RequireFinite(size);
  NodeRectangle::Of(View()).SetSizeDelta(size);
}

void MVUIScrollView::SetDirect(Direction direct) {
  // Remembered so that UnlockDrag can restore this choice after a scroll that locked dragging.
  m_dragDirection = direct;
  for (const Axis axis : Widgets::kBothAxes) DragFlag(axis) = DirectionHas(direct, axis);
}

// Scrolling by code

Vector2 MVUIScrollView::GetClampContentPos(Vector2 position) const {
  // Multiplying by the signs turns a position into a distance, and doing it again turns it back.
  // With content 300 wide, a viewport of 100 and no revert, x = -250 is a distance of 250, is cut
  // to 200 and becomes -200. Content smaller than the viewport has a negative range, which counts
  // as 0 and keeps it at the start.
  const Vector2 distance = Times(position, ScrollSigns()), range = ScrollRange();
  return Times(
      {std::clamp(distance.x, 0.0f, std::max(range.x, 0.0f)), std::clamp(distance.y, 0.0f, std::max(range.y, 0.0f))},
      ScrollSigns());
}

void MVUIScrollView::ScrollTo(Vector2 pos) {
  RequireFinite(pos);
  // The tween and the base class's own movement are ended first, or they could carry the content
  // away from the new position.
  StopAutoScroll();
  StopMovement();
  SetContentPosition(GetClampContentPos(Times(pos, ScrollSigns())));
}

void MVUIScrollView::ScrollRelative(float x, float y) {
  // The qualified call passes by any override of ScrollTo, so the sum is a plain distance here and
  // is clamped to the content's range.
  MVUIScrollView::ScrollTo(GetScrollPos() + Vector2{x, y});
}

void MVUIScrollView::ResetScroll() {
  StopAutoScroll();
  StopMovement();
  SetContentPosition({});
}

void MVUIScrollView::AutoScrollToPos(Vector2 targetPos, Action onFinished, float duration, bool enableDrag) {
  RequireFinite(targetPos);
  RequireFinite({duration, 0});
  if (!HasContent()) return;
  // The lock is noted only if dragging was possible, so UnlockDrag does not switch on what was off
  // before. The target is not clamped here; callers that need it in range clamp it first.
  if (!enableDrag && (isHorizontal || isVertical)) {
    isHorizontal = isVertical = false;
    m_autoScrollLockingDrag = true;
  }
  // A way of 500 units at 1000 units per second takes 0.5 seconds.
  if (duration == kBySpeed) duration = (targetPos - ContentPosition()).Length() / SCROLL_SPEED_DEFAULT;
  // The callback of a scroll that is replaced is dropped without being run.
  m_onAutoScrolled = std::move(onFinished);
  RunAutoScroll(targetPos, duration);
}

void MVUIScrollView::RunAutoScroll(Vector2 target, float duration) {
  // Two tweens must not move the same content. The finishing callback is left as it is, so a
  // redirected scroll still reports its end.
  if (m_autoScrollTween) m_autoScrollTween->Kill();
  m_autoScrollTarget = target;
  const auto finish = [this] {
    // The lock goes and the member is emptied before the callback runs, because the callback may
    // start another scroll, with its own lock and callback, or destroy the view.
    UnlockDrag();
    std::exchange(m_onAutoScrolled, {})();
  };
  m_autoScrollTween = Engine::Tweens::MoveAnchoredTo(content, target, duration)
                          ->SetEase(Engine::Ease::OutQuad)
                          ->OnComplete({this, finish});
}

void MVUIScrollView::KeepAutoScrollInRange() {
  if (!IsAutoScrolling()) return;
  const Vector2 position = GetClampContentPos(ContentPosition()), target = GetClampContentPos(m_autoScrollTarget);
  // While both the position and the target are still in range, the tween runs on undisturbed.
  // Otherwise the content is first put in range, so that the new tween starts from a valid place.
  if (position == ContentPosition() && target == m_autoScrollTarget) return;
  SetContentPosition(position);
  RedirectAutoScroll(target);
}

void MVUIScrollView::RedirectAutoScroll(Vector2 target) {
  // Needs an existing tween, so ask IsAutoScrolling first. After 0.2 of 0.5 seconds, 0.3 are left
  // for the new way.
  RunAutoScroll(target, std::max(m_autoScrollTween->Duration() - m_autoScrollTween->Position(), 0.0f));
}

void MVUIScrollView::StopAutoScroll() {
  if (IsAutoScrolling()) m_autoScrollTween->Kill();
  // The rest is reset even when no scroll is running. The callback is discarded, not called.
  m_autoScrollTween = nullptr;
  m_onAutoScrolled = {};
  UnlockDrag();
}

bool MVUIScrollView::IsAutoScrolling() const {
  return m_autoScrollTween && m_autoScrollTween->IsAlive() && !m_autoScrollTween->IsCompleted();
}

void MVUIScrollView::UnlockDrag() {
  if (!std::exchange(m_autoScrollLockingDrag, false)) return;
  const std::optional<Direction> chosen = m_dragDirection;
  // The drag flags are not saved when they are locked but worked out anew: from the last
  // SetDirect, or from `direction` if there was none. After SetDirect(Vertical) only vertical
  // dragging comes back.
  SetDirect(chosen.value_or(direction));
  m_dragDirection = chosen;  // else `direction` would count no more once a script changes it
}

void MVUIScrollView::MoveContentTo(Vector2 position, bool immediate, Action onFinished, float duration) {
  if (!immediate) return AutoScrollToPos(position, std::move(onFinished), duration, true);
  SetContentPosition(position);
  // Runs before the caller gets its result, and has to be the last step, since it may destroy the
  // view.
  onFinished();
}

bool MVUIScrollView::PreviewTrans(std::string_view transName, bool immediate, Action onFinished, float offset) {
  return PreviewTrans(MVUINew::FindTrans(content, transName, false), immediate, std::move(onFinished), offset);
}

bool MVUIScrollView::PreviewTrans(Node* targetTrans, bool immediate, Action onFinished, float offset) {
  RequireFinite({offset, 0});
  if (!targetTrans || !targetTrans->Rect() || !HasContent()) return false;
  StopAutoScroll();
  StopMovement();
  // The node's position is its pivot, so the centre of its rectangle, which counts from there, is
  // added.
  const Vector2 centre = Vector2(content->ToLocal(targetTrans->Position())) + targetTrans->Rect()->Rect().Centre();
  // With no revert, a viewport 200 high and a node centred at y = -450, this gives -100 + 450 =
  // 350: the node, 450 below the top, comes to lie at 100, the middle. An offset of 10 makes it
  // 340.
  const Vector2 centred = -Times(ViewPortSize(), ScrollSigns()) / 2 - centre - Vector2{offset, offset};
  Vector2 position = ContentPosition();
  for (const Axis axis : Widgets::kBothAxes) {
    // An axis that does not scroll keeps its present position. The clamp below then means that a
    // node near an end of the content may not reach the middle.
    if (ScrollsAlong(axis)) position = With(axis, Along(axis, centred), position);
  }
  position = GetClampContentPos(position);
  MoveContentTo(position, immediate || !IsFar(position), std::move(onFinished), kBySpeed);
  return true;
}

bool MVUIScrollView::ConstrainTrans(std::string_view transName, bool immediate, Action onFinished) {
  return ConstrainTrans(content ? content->Find(transName) : nullptr, immediate, std::move(onFinished));
}

bool MVUIScrollView::ConstrainTrans(Node* targetTrans, bool immediate, Action onFinished) {
  if (!targetTrans || !HasContent()) return false;
  StopAutoScroll();
  StopMovement();
  const Engine::Bounds item = MVUIUtils::CalculateRelativeBounds(content, targetTrans, false, true, false);
  // The lower left corner of the visible area, in the content's own coordinates. Hanging from the
  // top at position 50 in a viewport 200 high, the content shows y from -250 to -50. An item from
  // -300 to -260 then gives a way of 50, and at position 100 the view shows -300 to -100.
  const Vector2 areaMin = -ContentPosition() - Times(ViewPortSize(), GetAnchorWithRevert());
  Vector2 way;
  for (const Axis axis : Widgets::kBothAxes) {
    if (!ScrollsAlong(axis)) continue;
    const float along = ConstrainRange(Along(axis, areaMin), Along(axis, ViewPortSize()),
                                       Along(axis, Vector2(item.Min())), Along(axis, Vector2(item.Size())));
    way = With(axis, along, way);
  }
  MoveContentTo(GetClampContentPos(ContentPosition() + way), immediate, std::move(onFinished),
                CONSTRAINT_SCROLL_DURATION);
  return true;
}

void MVUIScrollView::ConstrainToBounds(bool immediate) {
  // A scroll under way is left to its tween, which would otherwise fight with the position set
  // here.
  if (IsAutoScrolling()) return;
  Vector2 position = GetClampContentPos(ContentPosition());
  // With no axis to drag, the content is brought back in a short tween, or at once if it is less
  // than AUTO_SCROLL_THRESHOLD away.
  if (!immediate && !isHorizontal && !isVertical) {
    return MoveContentTo(position, !IsFar(position), {}, CONSTRAINT_SCROLL_DURATION);
  }
  // An axis that can be dragged comes back by its elasticity.
  for (const Axis axis : Widgets::kBothAxes) {
    if (!immediate && DragFlag(axis)) position = With(axis, Along(axis, ContentPosition()), position);
  }
  SetContentPosition(position);
}

// Drags

void MVUIScrollView::SetDragCallback(Action inOffsetCallback, Action outOffsetCallback, Action onDragCallback,
                                     int32_t threshold) {
  m_onInOffsetDrag = std::move(inOffsetCallback);
  m_onOutOffsetDrag = std::move(outOffsetCallback);
  m_onDrag = std::move(onDragCallback);
  m_dragCallbackCustomThreshold = threshold;
}

void MVUIScrollView::SetDragTopCallback(Action callback, int32_t threshold) {
  m_onDragTop = std::move(callback);
  m_onDragTopThreshold = threshold;
}

void MVUIScrollView::SetDragBottomCallback(Action callback, int32_t threshold) {
  m_onDragBottom = std::move(callback);
  m_onDragBottomThreshold = threshold;
}

void MVUIScrollView::SetLeftOrRightDragCallBack(Action onLeftDrag, Action onRightDrag, int32_t threshold) {
  m_onLeftDrag = std::move(onLeftDrag);
  m_onRightDrag = std::move(onRightDrag);
  m_onLeftOrRightDragThreshold = threshold;
}

bool MVUIScrollView::IsBelowOnDragAxes(Vector2 distance, int32_t threshold) const {
  // An axis that can't be dragged does not count, so with neither the answer is true, and callers
  // test for that first. Distances beyond an edge are negative and count as below: a threshold of
  // 0 is met only by content pulled past the edge.
  return (!isHorizontal || distance.x < threshold) && (!isVertical || distance.y < threshold);
}

void MVUIScrollView::DragBegan(Engine::PointerEvent& event) {
  ScrollRectangle::DragBegan(event);
  m_isDraggingNow = true;
  m_beginDragContentPos = ContentPosition();
  // A scroll that has locked dragging has both flags off, so a finger does not stop it.
  if (isHorizontal || isVertical) StopAutoScroll();
}

void MVUIScrollView::Dragged(Engine::PointerEvent& event) {
  ScrollRectangle::Dragged(event);
  // Set at each step too, because OnDisabled may have cleared it in the middle of the drag.
  m_isDraggingNow = true;
  m_onDrag();
  if (IsDestroyed() || !(isHorizontal || isVertical)) return;
  (IsBelowOnDragAxes(GetScrollPos(), m_dragCallbackCustomThreshold) ? m_onInOffsetDrag : m_onOutOffsetDrag)();
}

void MVUIScrollView::DragEnded(Engine::PointerEvent& event) {
  ScrollRectangle::DragEnded(event);
  m_isDraggingNow = false;
  if (isHorizontal || isVertical) {
    // The start wins where both ends are near. With a range of 500, a position of 480 and a bottom
    // threshold of 30, 20 are left and the bottom callback runs.
    if (IsBelowOnDragAxes(GetScrollPos(), m_onDragTopThreshold)) {
      m_onDragTop();
    } else if (IsBelowOnDragAxes(ScrollRange() - GetScrollPos(), m_onDragBottomThreshold)) {
      m_onDragBottom();
    }
  }
  if (IsDestroyed()) return;
  // Measured after the callbacks above, so a scroll they make counts as well. The test for 0
  // matters with a negative threshold, which would otherwise report a drag that did not move
  // sideways.
  const float way = ContentPosition().x - m_beginDragContentPos.x;
  if (way != 0 && std::abs(way) > m_onLeftOrRightDragThreshold) (way < 0 ? m_onRightDrag : m_onLeftDrag)();
  if (!IsDestroyed()) m_onEndDrag();
}

// Clipping

void MVUIScrollView::InitClipProxy() {
  // The node has to be a child of the view, because the proxy looks for its mask among the nodes
  // above it.
  Node* node = Node::Make("ClipProxy", &GetNode());
  node->MakeRect().SetSizeDelta({});
  node->SetLocalPosition({});
  m_clipProxy = node->Add<ClipProxy>();
}

void MVUIScrollView::UpdateClip() {
  // The outer view is told even when this one has no proxy, since new content here lies under its
  // mask too.
  if (m_parentScrollView) m_parentScrollView->ForcePerformClipping();
  if (!m_clipProxy) return;
  // The lists are built anew, so that graphics and materials no longer below the view drop out.
  m_clipProxy->ClearMaskGraphic();
  m_clipProxy->ClearEffMaterial();
  // Inside another scroll view the second argument is true and lists the active graphics, not just
  // those below nested canvases, so that they too get the rectangle cut down by the outer mask.
  // The view's own graphic is left out here, whereas AddMaskGraphic includes one on the node it is
  // given.
  m_clipProxy->AddMaskGraphic(GetNode(), m_parentScrollView, true);
  AddEffectToClip(GetNode());
}

void MVUIScrollView::AddMaskGraphic(Node& trans) {
  if (m_clipProxy) m_clipProxy->AddMaskGraphic(trans, m_parentScrollView, false);
  AddEffectToClip(trans);
}

void MVUIScrollView::AddEffectToClip(Node& trans) {
  // Materials that are not listed get no new area when the clip rectangle changes.
  if (m_clipProxy && (DynamicClipEffect || m_parentScrollView)) m_clipProxy->AddAllEffMaterial(trans);
}

void MVUIScrollView::ForcePerformClipping() {
  if (m_clipProxy) m_clipProxy->ForcePerformClipping();
}
