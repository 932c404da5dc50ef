/*
 * Does what the older scroll views share: a late start, alignment, previews, the scroll bar and
 * the drag callbacks, while the derived class moves the view itself. EnsureStarted collects the
 * parts at the first call that needs them. ViewMiddle, in the content's space, is the common
 * measure: the bar compares it with the content's bounds, and OnLateFrame watches it to show, move
 * and fade the bar. After a change of the content UpdateView has to be called, as the bounds are
 * cached.
 */
#include "ui/legacy/scroll/ScrollViewBase.h"

#include <algorithm>
#include <ranges>

#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitDraggable.h"
#include "engine/kit/KitSpring.h"
#include "engine/kit/KitTween.h"
#include "engine/kit/KitWidget.h"
#include "engine/physics/Collider.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Searches.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/UpdateView.h"

namespace Legacy {

using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

// Tries the start again on each call until it succeeds. The parts are tested after that too, since
// a node may have gone in the meantime.
bool ScrollViewBase::EnsureStarted() {
  if (!m_hasStarted) RunStartRoutine();
  return m_hasStarted && m_objects_panel_trans && m_box_collider && HasParts();
}

void ScrollViewBase::RunStartRoutine() {
  if (!m_missing.Check(m_objects_panel_trans, *this, "m_objects_panel_trans") || !TakeParts()) return;
  // Set before Prepare, so that an EnsureStarted inside it can't start a second time.
  m_hasStarted = true;
  m_move_objects_panel = true;
  m_can_preview_trans = false;
  Prepare();
  // Taken after Prepare, which may move the panel.
  m_objects_panel_init_pos = m_objects_panel_trans->LocalPosition();
}

void ScrollViewBase::SetDirect(ScrollDirction direction) {
  m_direction = direction;
  if (EnsureStarted()) ApplyDirection();
}

void ScrollViewBase::Draggable(bool draggable) {
  if (!EnsureStarted()) return;
  m_box_collider->SetEnabled(draggable);
  EnableRelays(draggable);
}

void ScrollViewBase::UpdateView(bool re_position) {
  if (!EnsureStarted()) return;
  WakeScrollBar();
  Widgets::LayOutContainers(*m_objects_panel_trans, true);
  SetSpringPosition(false);
  if (re_position) {
    StopTravel();
    Reposition(LeadingEdgeAlignment());
    FitViewport();
    ImmediateConstrain();
  }
  m_need_update_bounds = true;
  UpdateScrollBarLengthAndPosition();
  UpdateScrollBar();
  m_can_preview_trans = true;
  m_on_refresh();
}

Vector2 ScrollViewBase::LeadingEdgeAlignment() {
  const auto* content = m_objects_panel_trans->Get<RenderContainer>();
  if (!m_missing.Check(content, *this, "RenderContainer on its content panel")) return {};
  // Content 500 high, centred on its panel, in a view of 300 gives 200 / 2 = 100. The panel goes
  // down by 100, and both tops meet at 150. Without m_drag_forward the sign turns and the bottoms
  // meet.
  const Vector2 excess = (content->m_size - Vector2(ViewportSize())) / (m_drag_forward ? 2 : -2);
  return IsHorizontal() ? Vector2{excess.x, 0} : Vector2{0, -excess.y};
}

void ScrollViewBase::UpdateViewUntyped(const Engine::Value& re_position) {
  Debuger::LogError(Engine::Format("{0} UpdateView: re_position is null: {1}", Class().Name(), re_position.IsNull()));
  // Any value but null repositions, whatever it holds.
  UpdateView(!re_position.IsNull());
}

void ScrollViewBase::SetViewAndCameraPosition(bool /*unused*/) {
  if (!EnsureStarted() || !m_move_objects_panel) return;
  RestoreContentPlace();
  ImmediateConstrain();
}

Engine::Bounds ScrollViewBase::GetObjectsPanelBounds() {
  // Measured again once UpdateView has set the flag; otherwise the last bounds are returned.
  if (std::exchange(m_need_update_bounds, false)) m_bounds = Engine::KitBounds::InOwnSpace(*m_objects_panel_trans);
  return m_bounds;
}

// Previews and constraints.

Node* ScrollViewBase::FindInContent(std::string_view name) {
  return EnsureStarted() ? MVUI::FindTrans(m_objects_panel_trans, name, false) : nullptr;
}

Vector3 ScrollViewBase::GetPreviewTransShiftedPos(const Node& source, const Node& target) {
  Vector3 sum;
  // Adds local positions up the tree, without the source's own: (10, -20) in an item at (0, -300)
  // gives (10, -320). Rotation and scale on the way aren't counted.
  for (const Node* node = &target; node && node != &source; node = node->Parent()) sum += node->LocalPosition();
  return sum;
}

Vector3 ScrollViewBase::WithoutLockedAxis(Vector2 offset) const {
  return {m_direction == ScrollDirction::Vertical ? 0 : offset.x, IsHorizontal() ? 0 : offset.y};
}

void ScrollViewBase::CentreOn(Vector2 point) {
  StopTravel();
  SetSpringPosition(false);
  Vector3 middle = PreviewOrigin();
  if (IsHorizontal()) middle.x = point.x;
  if (m_direction == ScrollDirction::Vertical) middle.y = point.y;
  SetViewMiddle(middle);
}

bool ScrollViewBase::PreviewTrans(std::string_view trans_name, bool immediate, Action finished, float offset) {
  const Node* target = FindInContent(trans_name);
  if (!target) return false;
  // The view first jumps to its end, where the constraint can correct it; TravelFrom then goes
  // back to this start. An immediate preview doesn't call `finished`.
  const Vector3 start = ViewMiddle();
  CentreOn(Vector2(GetPreviewTransShiftedPos(*m_objects_panel_trans, *target)) + Vector2{offset, offset});
  ImmediateConstrain();
  immediate ? UpdateScrollBar() : TravelFrom(start, std::move(finished), kDurationByDistance);
  return true;
}

bool ScrollViewBase::ConstrainTrans(std::string_view trans_name, bool immediate, Action finished) {
  Node* target = FindInContent(trans_name);
  if (!target) return false;
  const Vector3 start = ViewMiddle();
  StopTravel();
  SetSpringPosition(false);
  MoveIntoView(*target);
  ImmediateConstrain();
  immediate ? UpdateScrollBar() : SpringFrom(start, std::move(finished));
  return true;
}

void ScrollViewBase::SetCameraPosition(float x, float y, float z, Node* anchor) {
  if (!EnsureStarted()) return;
  SetSpringPosition(false);
  // With an anchor, the point is a distance from the anchor's place in the world.
  MoveViewInWorld(Vector3(x, y, z) + (anchor ? anchor->Position() : Vector3()));
  ImmediateConstrain();
}

void ScrollViewBase::SetSpringPosition(bool enabled) {
  if (Engine::KitSpring* spring = EnsureStarted() ? Spring() : nullptr) spring->SetEnabled(enabled);
}

void ScrollViewBase::ConstrainToBounds(bool immediate) {
  if (EnsureStarted()) Dragged().ConstrainToBounds(immediate);
}

// The bar and the float windows.

void ScrollViewBase::OnLateFrame() {
  if (!EnsureStarted()) return;
  // m_lastMiddle changes only with a motion, so slow drift adds up: at 0.4 units a frame, the
  // third frame reaches 1.2 and counts as moved.
  const bool hasMoved = (ViewMiddle() - m_lastMiddle).SquaredLength() > 1;
  FollowMotion(hasMoved);
  if (hasMoved) m_lastMiddle = ViewMiddle();
}

void ScrollViewBase::FollowMotion(bool hasMoved) {
  if (hasMoved) {
    WakeScrollBar();
    UpdateScrollBarPosition();
    UpdateScrollBar();
  } else if (!m_start_time) {
    // The first still frame starts the timer. m_start_time keeps later ones from starting it anew,
    // until WakeScrollBar clears it.
    m_stop_scroll_time = 0;
    m_start_time = true;
    m_stopTimer.Stop();
    m_stopTimer = StartRoutine(CaculateScrollStopTime());
  }
}

void ScrollViewBase::WakeScrollBar() {
  m_start_time = false;
  m_stopTimer.Stop();
  SetScrollBarState(true);
}

Engine::Routine ScrollViewBase::CaculateScrollStopTime() {
  while (m_show_scroll_bar) {
    // The first pass raises the count from 0 to 1 and waits a second; the next finds 1 and fades
    // the bar out.
    if (m_stop_scroll_time > 0.99f) {
      SetScrollBarState(false);
      co_return;
    }
    m_stop_scroll_time += 1;
    co_await Engine::Seconds(1);
  }
}

void ScrollViewBase::SetScrollBarState(bool shown) {
  constexpr float kFadeInSeconds = 0.1f, kFadeOutSeconds = 1;
  if (m_scroll_bar) {
    Engine::BeginAlphaTween(m_scroll_bar->GetNode(), shown ? kFadeInSeconds : kFadeOutSeconds, shown ? 1 : 0);
  }
  m_show_scroll_bar = shown;
}

void ScrollViewBase::UpdateScrollBarPosition() {
  if (!m_scroll_bar) return;
  const auto* own = GetNode().Get<RenderContainer>();
  if (!m_missing.Check(own, *this, "RenderContainer")) return;
  // The lower left corner of the view. For a view at 0, with both widths 300 and paddings of 5 and
  // 5, the bar's x is -150 + 300 + 10 = 160.
  const Vector3 corner = ViewPlace() - ViewportSize() / 2;
  Node& bar = m_scroll_bar->GetNode();
  bar.SetLocalPosition(
      {corner.x + own->m_size.x + own->m_padding.x + own->m_padding.y, corner.y, bar.LocalPosition().z});
}

void ScrollViewBase::UpdateScrollBarLength() {
  Engine::KitWidget* track = m_scroll_bar ? m_scroll_bar->Background() : nullptr;
  if (!track) return;
  const int32_t length = Engine::ToInteger(Engine::RoundHalfEven(IsHorizontal() ? ViewportSize().x : ViewportSize().y));
  IsHorizontal() ? track->SetWidth(length) : track->SetHeight(length);
}

void ScrollViewBase::UpdateScrollBarLengthAndPosition() {
  UpdateScrollBarPosition();
  UpdateScrollBarLength();
}

void ScrollViewBase::UpdateScrollBar() {
  UpdateFloatWindowPosition();
  const Engine::Bounds content = GetObjectsPanelBounds(), view{ViewMiddle(), ViewportSize() / 2};
  const Vector3 below = view.Min() - content.Min(), above = content.Max() - view.Max();
  if (IsHorizontal()) {
    UpdateScrollBar(m_scroll_bar, below.x, above.x, content.Size().x, view.Size().x);
  } else {
    // A vertical bar counts from the top, so the part above the view comes before it.
    UpdateScrollBar(m_scroll_bar, above.y, below.y, content.Size().y, view.Size().y);
  }
}

void ScrollViewBase::UpdateScrollBar(Engine::KitScrollBar* bar, float before, float after, float contentSize,
                                     float viewSize) {
  if (!bar) return;
  float value = 0, hidden = 0;
  // Content of 500 in a view of 300, with 50 before and 150 after, gives shares of 0.1 and 0.3:
  // the bar's size is 0.6 and its value 0.25. Content that fits gives 1 and 0. The clamp makes a
  // pull past an end count as nothing hidden there.
  if (viewSize < contentSize) {
    const float shareBefore = std::clamp(before / contentSize, 0.0f, 1.0f);
    hidden = shareBefore + std::clamp(after / contentSize, 0.0f, 1.0f);
    value = hidden > 0.001f ? shareBefore / hidden : 1;
  }
  bar->SetBarSize(1 - hidden);
  bar->SetValue(value);
}

void ScrollViewBase::UpdateFloatWindowPosition() {
  if (!EnsureStarted()) return;
  for (Node* window : m_float_window_list) {
    if (window) window->SetPosition(ViewInWorld());
  }
}

Node* ScrollViewBase::GetFloatTrans(std::string_view name) const {
  // From the back, so that of several windows with one name the last is found.
  for (Node* window : m_float_window_list | std::views::reverse) {
    if (window && window->Name() == name) return window;
  }
  return nullptr;
}

// Pulls and swipes.

void ScrollViewBase::AddPressListener(PressListener listener) {
  // Uses the parts without a test, so callers must have passed EnsureStarted.
  Dragged().Pressed().Add(std::move(listener));
}

void ScrollViewBase::SetDragCallback(Action in_offset, Action out_offset, Action refresh, int32_t distance) {
  // Kept even if the start fails now, since OnUpdate reads them once the view has started.
  m_cb_in_offset = std::move(in_offset);
  m_cb_out_offset = std::move(out_offset);
  m_cb_refresh = std::move(refresh);
  m_offset_distance = distance;
  if (!EnsureStarted()) return;
  Dragged().Pressed().Add(this, [this, distance](bool isPressed) {
    // Tested on release: with a distance of 100, a pull of -120 refreshes and one of -80 doesn't.
    if (!isPressed && Pull().y + static_cast<float>(distance) < 0) m_cb_refresh();
  });
}

void ScrollViewBase::SetDragTopCallback(Action callback, int32_t distance) {
  if (!EnsureStarted()) return;
  AddPressListener({this, [this, callback, distance](bool isPressed) {
                      if (!isPressed && Pull().y - static_cast<float>(distance) > 0) callback();
                    }});
}

void ScrollViewBase::SetDragBottomCallback(Action callback, int32_t distance) {
  if (!EnsureStarted()) return;
  AddPressListener({this, [this, callback, distance](bool isPressed) {
                      if (!isPressed && Pull().y + static_cast<float>(distance) < 0) callback();
                    }});
}

void ScrollViewBase::SetLeftOrRightDragCallBack(Action left, Action right, int32_t distance) {
  if (!IsHorizontal() || !EnsureStarted()) return;
  // With a threshold of 50, a release 60 units below the x of the press calls `left`, and one
  // within 50 calls neither. A negative distance counts as 0.
  Dragged().Pressed().Add(
      this, [this, left, right, threshold = std::max(0.0f, static_cast<float>(distance))](bool isPressed) {
        if (isPressed) {
          start_pos = ViewMiddle().x;
        } else if (const float moved = ViewMiddle().x - start_pos; moved < -threshold) {
          left();
        } else if (moved > threshold) {
          right();
        }
      });
}

void ScrollViewBase::OnUpdate() {
  constexpr int32_t kSamplePeriod = 5;
  // The frame test comes first and spares the other work in four frames of five. The choice below
  // uses the same limit as the release in SetDragCallback.
  if (Engine::Clock::FrameNumber() % kSamplePeriod != 0 || !EnsureStarted() || !Dragged().HasDragStarted()) return;
  (Pull().y + static_cast<float>(m_offset_distance) < 0 ? m_cb_out_offset : m_cb_in_offset)();
}

}  // namespace Legacy
