#include "engine/controls/ScrollRectangle.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/ScreenPoints.h"
#include "engine/device/Clock.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {
namespace {

constexpr float kUnitsPerNotch = 40;
constexpr float kSlowDown = 2;       // a free content loses 86 % of its speed in a second
constexpr float kPullBack = 12;      // an overscrolled content springs back within half a second
constexpr float kFollowSpeed = 15;   // how fast the measured speed takes over the finger's
constexpr float kSlowest = 5;        // units per second
constexpr float kNearEnough = 0.1f;  // units

// How far the content's end hangs into the viewport: above 0 at the lower end, below 0 at the upper one.
float ExcessAlong(float viewMin, float viewSize, float contentMin, float contentSize, float pivot) {
  const float missing = std::max(viewSize - contentSize, 0.0f);
  contentMin -= pivot * missing;
  const float lower = contentMin - viewMin;
  const float upper = contentMin + contentSize + missing - (viewMin + viewSize);
  return lower > 0 ? lower : std::min(upper, 0.0f);
}

// Rubber banding: resistance grows with the overscroll, which never exceeds half the viewport.
float Resist(float excess, float viewSize) {
  return viewSize > 0 ? excess / (1 + 2 * std::abs(excess) / viewSize) : 0;
}
// The overscroll that resistance has reduced to this one.
float Unresist(float excess, float viewSize) {
  constexpr float kMinPart = 0.1f;  // code may have moved the content further out than a finger could
  return viewSize > 0 ? excess / std::max(1 - 2 * std::abs(excess) / viewSize, kMinPart) : excess;
}

float HiddenPart(float viewMin, float viewSize, float contentMin, float contentSize) {
  const float hidden = contentSize - viewSize;
  return hidden > 0 ? (viewMin - contentMin) / hidden : 0;
}

}  // namespace

Node& ScrollRectangle::View() const {
  return viewport ? *viewport : GetNode();
}

bool ScrollRectangle::CanScroll() const {
  return content && content->Rect() && View().Rect();
}

// Goes up the tree step by step: through world coordinates, rounding errors would keep the content moving for ever.
Rectangle ScrollRectangle::ContentBounds() const {
  const Rectangle rect = content->Rect()->Rect();
  Vector3 from = rect.Min(), to = rect.Max();
  const Node& view = View();
  for (const Node* node = content; node && node != &view; node = node->Parent()) {
    for (Vector3* corner : {&from, &to}) {
      *corner = node->LocalPosition() + node->LocalRotation() * Vector3::Scale(*corner, node->LocalScale());
    }
  }
  return Rectangle::FromMinMax({std::min(from.x, to.x), std::min(from.y, to.y)},
                               {std::max(from.x, to.x), std::max(from.y, to.y)});
}

Vector2 ScrollRectangle::Excess() const {
  const Rectangle view = View().Rect()->Rect(), bounds = ContentBounds();
  const Vector2 pivot = content->Rect()->Pivot();
  return {IsLimitedAlong(Axis::Horizontal) ? ExcessAlong(view.x, view.width, bounds.x, bounds.width, pivot.x) : 0,
          IsLimitedAlong(Axis::Vertical) ? ExcessAlong(view.y, view.height, bounds.y, bounds.height, pivot.y) : 0};
}

Vector2 ScrollRectangle::UnlimitedPosition() const {
  const Vector2 position = content->Rect()->AnchoredPosition();
  if (limit != ScrollLimit::Elastic) return position;
  const Vector2 excess = Excess(), size = View().Rect()->Size();
  return position + Vector2(Unresist(excess.x, size.x), Unresist(excess.y, size.y)) - excess;
}

Vector2 ScrollRectangle::NormalizedPosition() const {
  if (!CanScroll()) return {};
  const Rectangle view = View().Rect()->Rect(), bounds = ContentBounds();
  return {HiddenPart(view.x, view.width, bounds.x, bounds.width),
          HiddenPart(view.y, view.height, bounds.y, bounds.height)};
}

void ScrollRectangle::MoveContent(Vector2 by) {
  NodeRectangle& rectangle = *content->Rect();
  rectangle.SetAnchoredPosition(rectangle.AnchoredPosition() + by);
}

void ScrollRectangle::OnDisabled() {
  // An outer scroll rectangle that took the drag would otherwise never hear of its end.
  if (const std::optional<int32_t> pointer = m_pointer.Id()) {
    const auto event = std::make_shared<PointerEvent>();
    event->pointerId = *pointer;
    m_pointer.Release(*pointer);
    ScrollRectangle::DragEnded(*event);
  }
  StopMovement();
}

// Drags

ScrollRectangle* ScrollRectangle::Outer() const {
  return GetNode().GetAbove<ScrollRectangle>(false, true);
}

bool ScrollRectangle::IsForOuter(const ScrollRectangle& outer, const PointerEvent& event) const {
  if (!isHorizontal && !isVertical) return true;
  const Vector2 way = event.position - event.pressPosition;
  const bool isSideways = std::abs(way.x) > std::abs(way.y);
  return isSideways ? outer.isHorizontal && !isHorizontal : outer.isVertical && !isVertical;
}

// A finger on a moving content holds it.
void ScrollRectangle::OnMayDrag(PointerEvent& event) {
  if (!m_pointer.Id()) StopMovement();
  if (ScrollRectangle* outer = Outer()) outer->OnMayDrag(event);
}

void ScrollRectangle::OnBeginDrag(PointerEvent& event) {
  if (!m_pointer.Id() && m_pointer.Take(event.pointerId)) DragBegan(event);
}
void ScrollRectangle::OnDrag(PointerEvent& event) {
  OnBeginDrag(event);
  if (m_pointer.Is(event.pointerId)) Dragged(event);
}
void ScrollRectangle::OnEndDrag(PointerEvent& event) {
  if (m_pointer.Release(event.pointerId)) DragEnded(event);
}

void ScrollRectangle::DragBegan(PointerEvent& event) {
  const ScrollRectangle* outer = Outer();
  if (outer && IsForOuter(*outer, event)) {
    m_outer = &outer->GetNode();
    RunEvent(m_outer, PointerKind::BeginDrag, event);
    return;
  }
  m_outer = nullptr;
  if (!CanScroll() || event.button != PointerButton::Left) return;
  // A quick finger is far beyond the drag distance by now, and the content follows it from there on.
  const float way = (event.position - event.pressPosition).Length();
  const float beyond = event.dragsAtOnce ? way : way - Pointers::dragDistance;
  const Vector2 missed = event.delta * std::clamp(beyond / std::max(event.delta.Length(), 1.0f), 0.0f, 1.0f);
  const std::optional<Vector2> point = ScreenToLocal(View(), event.position - missed, event.PressCamera());
  if (!point) return;
  m_fingerPoint = *point;
  m_draggedTo = content->Rect()->AnchoredPosition();
  m_wanted = UnlimitedPosition();
  m_isDragging = true;
}

void ScrollRectangle::Dragged(PointerEvent& event) {
  if (m_outer) RunEvent(m_outer, PointerKind::Drag, event);
  if (!m_isDragging || !CanScroll()) return;
  const std::optional<Vector2> point = ScreenToLocal(View(), event.position, event.PressCamera());
  if (!point) return;
  const Vector2 before = content->Rect()->AnchoredPosition();
  if (before != m_draggedTo) m_wanted = UnlimitedPosition();  // code has moved it since
  const Vector2 way = *point - std::exchange(m_fingerPoint, *point);
  m_wanted = {isHorizontal ? m_wanted.x + way.x : before.x, isVertical ? m_wanted.y + way.y : before.y};
  MoveContent(m_wanted - before);
  if (limit != ScrollLimit::None) {
    const Vector2 excess = Excess(), size = View().Rect()->Size();
    MoveContent(-excess);
    if (limit == ScrollLimit::Elastic) MoveContent({Resist(excess.x, size.x), Resist(excess.y, size.y)});
  }
  m_draggedTo = content->Rect()->AnchoredPosition();
  m_draggedBy = m_draggedBy + m_draggedTo - before;
}

void ScrollRectangle::DragEnded(PointerEvent& event) {
  m_isDragging = false;
  if (!hasInertia) StopMovement();
  if (m_outer) RunEvent(m_outer, PointerKind::EndDrag, event);
  m_outer = nullptr;
}

void ScrollRectangle::OnScroll(PointerEvent& event) {
  if (!CanScroll()) return;
  StopMovement();
  const float way = -event.scroll * kUnitsPerNotch;
  MoveContent(isVertical ? Vector2(0, way) : Vector2(isHorizontal ? -way : 0, 0));
  if (limit != ScrollLimit::None) MoveContent(-Excess());
}

// Inertia, in unscaled time: windows scroll while the game is paused

void ScrollRectangle::OnLateFrame() {
  if (!CanScroll()) return;
  const auto seconds = static_cast<float>(Clock::UnscaledDelta());
  const Vector2 way = std::exchange(m_draggedBy, {});
  if (m_isDragging) {
    // The finger's speed alone: code that moves the content meanwhile adds none.
    if (seconds > 0) m_velocity = Vector2::Lerp(m_velocity, way / seconds, 1 - std::exp(-kFollowSpeed * seconds));
  } else {
    FollowVelocity(seconds);
  }
  TellMovement();
}

void ScrollRectangle::FollowVelocity(float seconds) {
  if (m_velocity != Vector2()) {
    MoveContent(m_velocity * seconds);
    m_velocity = m_velocity * std::exp(-kSlowDown * seconds);
    if (m_velocity.Length() < kSlowest) StopMovement();
  }
  if (limit == ScrollLimit::None) return;
  const Vector2 excess = Excess();
  if (excess == Vector2()) return;
  const bool isNear = std::max(std::abs(excess.x), std::abs(excess.y)) < kNearEnough;
  const bool isAtOnce = limit == ScrollLimit::Clamped || isNear;
  MoveContent(-excess * (isAtOnce ? 1 : 1 - std::exp(-kPullBack * seconds)));
  // An overscrolled content loses its speed quickly.
  const float rest = isAtOnce ? 0 : std::exp(-kPullBack * seconds);
  m_velocity = {excess.x != 0 ? m_velocity.x * rest : m_velocity.x, excess.y != 0 ? m_velocity.y * rest : m_velocity.y};
}

void ScrollRectangle::TellMovement() {
  const Vector2 position = content->Rect()->AnchoredPosition();
  // A new content comes from its start: a list may be opened further down.
  const bool hasMoved = position != (m_lastContent == content ? m_lastPosition : Vector2());
  m_lastContent = content;
  m_lastPosition = position;
  if (hasMoved) moved(NormalizedPosition());
}

}  // namespace Engine
