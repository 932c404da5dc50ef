/*
 * Links a value from 0 to 1 with a foreground image, a thumb and the finger that moves them. Init
 * places the parts and binds the MVUIEvent handlers; a press or drag becomes a point on the track,
 * SetValue clamps and stores the value, and UpdateForeground redraws from it. Release ends in the
 * submit callback. m_finger remembers who holds the slider, so that a second touch doesn't take
 * over.
 */
#include "ui/widgets/groups/MVUISlider.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/device/Input.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/windows/SystemLayer.h"
#include "ui/widgets/layout/Axes.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/pointer/MVUIEvent.h"

using Engine::Input;
using Engine::Node;
using Engine::Vector2;
using Widgets::Along;
using Widgets::With;

namespace {

struct AllSliders {
  Engine::Callback<void(Node*)> onAllChange;
};

}  // namespace

void MVUISlider::SetOnAllChange(Engine::Callback<void(Node*)> func) {
  Engine::FreshState<AllSliders>().onAllChange = std::move(func);
}

void MVUISlider::SetValue(float value) {
  // NaN would pass through the clamp and be stored, so it is turned away first.
  if (std::isnan(value)) return;
  m_value = std::clamp(value, 0.0f, 1.0f);
  // m_lastProgress starts at -1, outside the range, so the first call redraws and reports even for
  // 0. Later an equal value does neither, which also ends a callback that sets the same value
  // again.
  if (std::exchange(m_lastProgress, m_value) == m_value) return;
  UpdateForeground();
  m_onChange();
}

bool MVUISlider::IsCustom() const {
  return foreground && foreground->Kind() != Engine::ImageKind::Filled;
}

void MVUISlider::Init() {
  if (!foreground) return;
  Node* back = background ? &background->GetNode() : nullptr;
  if (back && back != &GetNode()) {
    back->SetLocalPosition({});
    MVUIUtils::SetSize(back, MVUIUtils::GetSize(&GetNode()));
  }
  if (&foreground->GetNode() != &GetNode()) foreground->GetNode().SetLocalPosition({});
  // The thumb doesn't hear the press, so touching it off its centre doesn't make the value jump;
  // it follows only once dragged.
  Listen(thumb, false);
  Listen(back, true);
  SetForegroundAlign();
  UpdateForeground();
}

void MVUISlider::Listen(const Node* part, bool hearsPress) {
  MVUIEvent* event = part ? part->Get<MVUIEvent>() : nullptr;
  if (!event) return;
  if (hearsPress) event->onDown = {this, &MVUISlider::OnSliderDown};
  event->onDrag = {this, &MVUISlider::OnSliderDrag};
  event->onRelease = {this, &MVUISlider::OnSliderUp};
  if (GetNode().GetAbove<Engine::ScrollRectangle>()) event->compatibleScrollParent = true;
}

void MVUISlider::SetForegroundAlign() {
  if (!IsCustom()) return;
  // The pivot goes to the end where the filling starts, so that resizing moves only the other end.
  // From left to right at a width of 200, the pivot's x is 0 and the position's x is -100.
  const Vector2 toStart = With(SlideAxis(), -GrowthSign() / 2);
  foreground->Rect().SetPivot(Vector2{0.5f, 0.5f} + toStart);
  foreground->Rect().SetAnchoredPosition(Widgets::Times(toStart, foregroundSize));
}

void MVUISlider::UpdateForeground() {
  if (!foreground) return;
  const Engine::Axis axis = SlideAxis();
  Engine::NodeRectangle& rect = foreground->Rect();
  float start, length;
  if (IsCustom()) {
    length = Along(axis, foregroundSize) * m_value;
    rect.SetSize(With(axis, length, foregroundSize));
    start = Along(axis, rect.AnchoredPosition());
  } else {
    foreground->SetFillAmount(m_value);
    length = Along(axis, rect.Size()) * m_value;
    start = Along(axis, GrowthSign() > 0 ? rect.Rect().Min() : rect.Rect().Max());
  }
  // Continuing that example, the value 0.75 gives a length of 150 and puts the thumb at -100 + 150
  // = 50. From right to left it starts at 100 and ends at -50.
  MVUIUtils::SetLocalPos(thumb, With(axis, start + GrowthSign() * length, rect.AnchoredPosition()));
}

bool MVUISlider::IsOnThumb(const Engine::PointerEvent& finger) const {
  return thumb && finger.pressHit.node && finger.pressHit.node->IsBelow(*thumb);
}

const Engine::PointerEvent* MVUISlider::HoldingFinger() {
  const auto isOnTrack = [this](const Engine::PointerEvent& finger) {
    return background && finger.pressHit.node && finger.pressHit.node->IsBelow(background->GetNode());
  };
  // The remembered finger counts only while its press began on the thumb or the track; otherwise
  // the search starts anew, thumb first.
  const Engine::PointerEvent* held = m_finger ? Engine::Pointers::Find(*m_finger) : nullptr;
  if (held && (IsOnThumb(*held) || isOnTrack(*held))) return held;
  m_finger.reset();
  // The thumb hears no press, so the finger that holds it may only be noticed when another one touches the track.
  for (const bool wantsThumb : {true, false}) {
    for (const auto& [id, finger] : Engine::Pointers::All()) {
      if (id < 0 || !finger || !(wantsThumb ? IsOnThumb(*finger) : isOnTrack(*finger))) continue;
      m_finger = id;
      return finger.get();
    }
  }
  return nullptr;
}

void MVUISlider::OnSliderDown(Node* go) {
  const Node& track = thumb && thumb->Parent() ? *thumb->Parent() : GetNode();
  const Engine::PointerEvent* finger = HoldingFinger();
  const Vector2 pointer = finger                     ? finger->position
                          : Input::Touches().empty() ? Input::MousePosition()
                                                     : Vector2(MVUIEvent::FingerOn(go ? *go : GetNode()));
  const std::optional<Vector2> point = Engine::ScreenToLocal(track, pointer, SystemLayer::CameraOf(GetNode()));
  const float length = Along(SlideAxis(), foregroundSize);
  // The length is a divisor below; written this way, the test also turns away NaN.
  if (!point || !(length > 0)) return;
  const float before = m_value;
  // The point is measured from the middle of the track: at a length of 200, a point at 50 gives
  // (100 + 50) / 200 = 0.75. Points beyond the ends are clamped by SetValue.
  SetValue((length / 2 + Along(SlideAxis(), *point)) / length);
  // The change callback has run inside SetValue and may have destroyed this slider.
  if (m_value != before && !IsDestroyed()) Engine::FreshState<AllSliders>().onAllChange(&GetNode());
}

void MVUISlider::OnSliderDrag(Node* go, Vector2 movement) {
  const bool isSideways = std::abs(movement.x) > std::abs(movement.y);
  // Movement across the slider is ignored: (3, -8) moves a vertical slider but not a horizontal
  // one. The value comes from the finger's position, not from adding up movements.
  if (isSideways == IsHorizontal()) OnSliderDown(go);
}

void MVUISlider::OnSliderUp(Node* go) {
  const Engine::PointerEvent* finger = HoldingFinger();
  // If one finger holds the thumb and another leaves the track, `go` is the track, so the hold
  // goes on and nothing is submitted.
  if (finger && go && IsOnThumb(*finger) != (go == thumb)) return;  // another finger has let go of the other part
  m_finger.reset();
  UpdateForeground();
  m_onSubmit();
}
