/*
 * Scrolls by moving the content's panel under a clip window. The panel's position and its clip
 * offset have to change by opposite amounts, or the window would wander; PlacePanel does this for
 * absolute places. The middle of the view is measured in the panel's space, so moving it forward
 * moves the content back. A timed move runs as a tagged tween on the view's own node, in small
 * steps that also update the bar.
 */
#include "ui/legacy/scroll/MVScrollView2.h"

#include <algorithm>

#include "base/tween/MVTweenExtend.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitConstraint.h"
#include "engine/kit/KitSpring.h"
#include "ui/legacy/scroll/DragRelays.h"

using Engine::KitMovement;
using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

namespace {
constexpr std::string_view kTravelTag = "MOVE_SCROLL_VIEW";
constexpr float kTravelSpeed = 1000, kLongestTravel = 1;  // units a second, seconds
}  // namespace

// The relay is checked but not kept: Prepare fetches it again and uses it without a test.
bool MVScrollView2::TakeParts() {
  if (!m_missing.Check(m_drag_scrollview_trans, *this, "m_drag_scrollview_trans")) return false;
  m_scrollview = m_objects_panel_trans->Get<Engine::KitScrollView>();
  m_viewpanel = m_objects_panel_trans->Get<Engine::KitPanel>();
  m_box_collider = m_drag_scrollview_trans->Get<Engine::BoxCollider>();
  return m_missing.Check(m_scrollview, *this, "KitScrollView") && m_missing.Check(m_viewpanel, *this, "KitPanel") &&
         m_missing.Check(m_box_collider, *this, "BoxCollider") &&
         m_missing.Check(m_drag_scrollview_trans->Get<Engine::KitScrollDragRelay>(), *this, "KitScrollDragRelay");
}

void MVScrollView2::Prepare() {
  m_scrollview->contentPivot = Engine::KitPivot::Centre;
  // A number above Both leaves the movement that the scroll view already has.
  if (m_direction <= ScrollDirction::Both) ApplyDirection();
  m_drag_scrollview_trans->Get<Engine::KitScrollDragRelay>()->target = m_scrollview;

  // Read before the region is replaced. The new region keeps this size and is centred on the
  // panel's origin.
  const Vector2 size = m_viewpanel->ViewSize();
  m_viewpanel->SetBaseRegion({0, 0, size.x, size.y});
  PlacePanel({});
  m_box_collider->SetCentre({0, 0, -100});
  m_box_collider->SetSize({size.x, size.y, 1});
  AddDragScrollView(*m_objects_panel_trans);
}

void MVScrollView2::AddDragScrollView(const Node& parent) {
  Legacy::AttachDragRelays<Engine::KitScrollDragRelay>(parent, m_scrollview.Get());
}

void MVScrollView2::EnableRelays(bool enabled) {
  Legacy::EnableDragRelays<Engine::KitScrollDragRelay>(*m_objects_panel_trans, enabled);
}

void MVScrollView2::ApplyDirection() {
  m_scrollview->movement = m_direction == ScrollDirction::Horizontal ? KitMovement::Horizontal
                           : m_direction == ScrollDirction::Vertical ? KitMovement::Vertical
                           : m_direction == ScrollDirction::Both     ? KitMovement::Both
                                                                     : KitMovement::Custom;
}

Engine::KitScrollView* MVScrollView2::GetScrollView() {
  EnsureStarted();
  return m_scrollview;
}

Vector3 MVScrollView2::GetViewOffset() {
  return EnsureStarted() ? Pull() : Vector3();
}

void MVScrollView2::UpdateViewPort(Vector3 topLeft, Vector3 bottomRight) {
  if (!EnsureStarted()) return;
  const Vector2 size{bottomRight.x - topLeft.x, topLeft.y - bottomRight.y};
  // Takes the lower left corner and the size: corners at (-100, 50) and (100, -50) give -100, -50,
  // 200 and 100.
  m_viewpanel->SetRectangle(topLeft.x, bottomRight.y, size.x, size.y);
  m_viewpanel->SetClipOffset({});
  m_box_collider->SetSize(size);
  m_box_collider->SetCentre({0, 0, m_box_collider->Centre().z});
}

void MVScrollView2::PlacePanel(Vector3 place) {
  m_objects_panel_trans->SetLocalPosition(place);
  // With the content at (0, 120) the clip offset is (0, -120). The two add up to zero, so the
  // window stays where it is in the parent.
  m_viewpanel->SetClipOffset(-Vector2(place));
}

void MVScrollView2::MoveAbsolute(float x, float y, float z) {
  if (EnsureStarted()) PlacePanel({x, y, z});
}

void MVScrollView2::MoveRelative(float x, float y, float z) {
  if (EnsureStarted()) m_scrollview->MoveRelative({x, y, z});
}

Vector3 MVScrollView2::ViewportCenter() const {
  return m_objects_panel_trans->LocalPosition() + m_viewpanel->ClipOffset();
}

// The clip offset, unless UpdateViewPort has moved the region off the panel's origin.
Vector3 MVScrollView2::ViewMiddle() const {
  const Engine::Vector4 region = m_viewpanel->FinalRegion();
  return {region.x, region.y};
}

void MVScrollView2::SetViewMiddle(Vector3 middle) {
  // The content goes against the view: to bring the middle from 0 to 50, the panel moves by -50.
  m_scrollview->MoveRelative(Vector2(ViewMiddle() - middle));
}

void MVScrollView2::Reposition(Vector2 alignment) {
  PlacePanel(ViewportCenter() + alignment);
}

void MVScrollView2::MoveIntoView(Node& node) {
  const Engine::Bounds part = Engine::KitBounds::InSpaceOf(*m_objects_panel_trans, node);
  // The content itself moves here, so the offset keeps its sign.
  m_scrollview->MoveRelative(WithoutLockedAxis(Engine::KitConstraint::OfPart(
      Engine::Rectangle::FromMinMax(Vector2(part.Min()), Vector2(part.Max())), m_scrollview->ViewRectangle())));
}

Engine::KitSpring* MVScrollView2::Spring() const {
  return m_objects_panel_trans->Get<Engine::KitSpringPanel>();
}

void MVScrollView2::SpringFrom(Vector3 start, Action finished) {
  if ((ViewMiddle() - start).SquaredLength() <= 1) return finished();
  // Read before SetViewMiddle moves the panel, which the caller has left at the end of the way.
  const Vector3 target = m_objects_panel_trans->LocalPosition();
  SetViewMiddle(start);
  Engine::KitSpringPanel::Begin(*m_objects_panel_trans, target).onFinished = std::move(finished);
}

void MVScrollView2::TravelFrom(Vector3 start, Action finished, float duration) {
  const Vector3 way = ViewMiddle() - start;
  SetViewMiddle(start);
  // A negative duration asks for one by distance: 400 units take 0.4 seconds, while 2500 would
  // take 2.5 and are held to 1.
  if (duration < 0) duration = std::min(way.Length() / kTravelSpeed, kLongestTravel);
  // Each step moves by its own share, so that a drag meanwhile is kept.
  const auto step = [this, way, done = std::make_shared<float>(0.0f)](float progress) {
    if (!EnsureStarted()) return;
    // Progress of 0.25 and then 0.4 moves the view by 0.15 of the way. The share already done sits
    // behind a shared pointer, so copies of the step go on from the same number.
    SetViewMiddle(ViewMiddle() + way * (progress - std::exchange(*done, progress)));
    UpdateScrollBar();
  };
  const auto glide = MVTweenExtend::Progress::Create(duration, 0, 1, {this, step});
  glide->smoothType = MVTweenExtend::SmoothType::Quadratic;
  MVTweenExtend::Tween::Run(
      &GetNode(), MVTweenExtend::Sequence::Create(glide, {MVTweenExtend::CallFunc::create(std::move(finished))}),
      kTravelTag);
}

void MVScrollView2::StopTravel() {
  // Stop isn't given the tag, so it is called only while the tagged tween runs.
  if (IsTravelling()) MVTweenExtend::Tween::Stop(&GetNode());
}

bool MVScrollView2::IsTravelling() const {
  return MVTweenExtend::Tween::IsRunning(&GetNode(), kTravelTag);
}
