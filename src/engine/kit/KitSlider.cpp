/*
 * Keeps a bar's value within its steps and range, draws it, and lets the player set it by
 * dragging. Changes of the value go through SetValue, which fits the number, stores it, calls Show
 * and then tells the listeners. A press or drag turns the pointer's ray into a fraction along the
 * track, which Turned mirrors if needed and ValueAt maps to a value. The scroll bar's ValueAt
 * undoes the placing in its Show, so the middle of its foreground follows the pointer as far as
 * the range allows.
 */
#include "engine/kit/KitSlider.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/ScreenPoints.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitPointers.h"
#include "engine/physics/Collider.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace Engine {

float KitProgressBar::Fit(float value) const {
  // NaN is unequal even to itself, so SetValue would take it for a change each time.
  if (std::isnan(value)) value = 0;
  const auto intervals = static_cast<float>(m_steps - 1);
  // Five steps leave four intervals: 0.6 becomes 2.4, is rounded to 2 and gives 0.5.
  if (m_steps > 1) value = std::round(std::clamp(value, 0.0f, 1.0f) * intervals) / intervals;
  // The range comes after the snapping, so a bound that lies between two steps is itself a
  // possible value.
  return std::clamp(value, m_least, m_most);
}

void KitProgressBar::SetValue(float value) {
  const float fitting = Fit(value);
  // An unchanged value is neither drawn nor told, so a listener may set the same value again
  // without a loop.
  if (fitting == m_value) return;
  m_value = fitting;
  Show();
  m_changed();
}

void KitProgressBar::SetSteps(int32_t steps) {
  m_steps = steps;
  // Fits the present value to the new steps; listeners hear of it only if that moves it.
  SetValue(m_value);
}
void KitProgressBar::SetRange(float least, float most) {
  m_least = std::clamp(least, 0.0f, 1.0f);
  // A most below least is raised to it: 0.7 and 0.2 become 0.7 and 0.7. Fit needs bounds in that
  // order for its clamp.
  m_most = std::clamp(most, m_least, 1.0f);
  SetValue(m_value);
}

KitWidget* KitProgressBar::Foreground() const {
  return m_foreground;
}
KitWidget* KitProgressBar::Background() const {
  return m_background;
}
Node* KitProgressBar::Thumb() const {
  return m_thumb;
}

void KitProgressBar::SetForeground(KitWidget* foreground) {
  m_foreground = foreground;
  Show();
}
void KitProgressBar::SetBackground(KitWidget* background) {
  m_background = background;
  Show();
}
void KitProgressBar::SetThumb(Node* thumb) {
  m_thumb = thumb;
  Show();
}
void KitProgressBar::SetDirection(KitBarDirection direction) {
  m_direction = direction;
  Show();
}

float KitProgressBar::Turned(float part) const {
  // Mirroring twice gives the same number again, so this serves both ways: from right to left, the
  // value 0.25 lies at 0.75 and a pointer at 0.75 means 0.25.
  const bool isTurned = m_direction == KitBarDirection::RightToLeft || m_direction == KitBarDirection::TopToBottom;
  return isTurned ? 1 - part : part;
}

// The foreground keeps its size: others measure the bar by it.
void KitProgressBar::Show() {
  if (auto* picture = dynamic_cast<KitPicture*>(m_foreground.Get())) {
    picture->SetDrawType(KitDrawType::Filled);
    picture->SetFillDirection(IsUpright() ? KitFill::Vertical : KitFill::Horizontal);
    picture->SetFillInverted(Turned(0) == 1);
    picture->SetFillAmount(m_value);
  }
  if (m_foreground) PlaceThumb(*m_foreground, Turned(m_value));
}

void KitProgressBar::PlaceThumb(const KitWidget& along, float part) const {
  if (!m_thumb) return;
  const Rectangle box = along.LocalRectangle();
  const Vector2 point = IsUpright() ? Vector2(box.Centre().x, box.y + box.height * part)
                                    : Vector2(box.x + box.width * part, box.Centre().y);
  m_thumb->SetPosition(along.GetNode().ToWorld(point));
}

Listeners<Node*>& KitSlider::ChangedByPlayer() {
  struct Kept {
    Listeners<Node*> listeners;
  };
  return FreshState<Kept>().listeners;
}

void KitSlider::OnStart() {
  const auto nodeOf = [](const KitWidget* widget) { return widget ? &widget->GetNode() : nullptr; };
  for (Node* part : {nodeOf(Background()), nodeOf(Foreground()), Thumb()}) {
    // The slider's own node is left out because its events call OnPress and OnDrag already;
    // listening here too would handle them twice.
    if (!part || part == &GetNode() || !part->Get<Collider>()) continue;
    KitListeners& listeners = KitEventRelay::Of(*part).listeners;
    listeners.press.Add(this, [this](Node*, bool isPressed) { OnPress(isPressed); });
    listeners.drag.Add(this, [this](Node*, Vector2 pixels) { OnDrag(pixels); });
  }
}

void KitSlider::OnPress(bool isPressed) {
  // Only a press is refused while the slider is off. A release still passes, so that a drag begun
  // earlier can end.
  if (isPressed && !IsActiveAndEnabled()) return;
  if (!IsFollowedPointer()) return;
  // The pointer is given up only after the check above, which needs it to tell whose release this
  // is.
  if (!isPressed) m_pointer = {};
  const bool wasPressed = std::exchange(m_isPressed, isPressed);
  if (isPressed) {
    FollowPointer();
  } else if (wasPressed) {
    m_submitted();
  }
}

// Code that calls the handlers may do so at any time.
bool KitSlider::IsFollowedPointer() {
  const std::optional<int32_t> pointer = KitPointers::CurrentPointer();
  return !pointer || m_pointer.Take(*pointer);
}

void KitSlider::OnDrag(Vector2 /*pixels*/) {
  if (m_isPressed && IsFollowedPointer()) FollowPointer();
}

const KitWidget* KitSlider::Track() const {
  return Foreground() ? Foreground() : Background();
}

void KitSlider::FollowPointer() {
  const KitWidget* track = Track();
  const Ray ray = KitPointers::CurrentRay();
  if (!track || ray.direction == Vector3()) return;
  const std::optional<Vector2> point = MeetPlane(track->GetNode(), ray);
  const Rectangle box = track->LocalRectangle();
  const float length = IsUpright() ? box.height : box.width;
  if (!point || length <= 0) return;
  const float before = Value();
  // With a box that begins at -100 and is 200 long, a pointer at 50 gives 150 / 200 = 0.75. Past
  // the ends the fraction leaves 0 to 1, and Fit brings the value back.
  SetValue(ValueAt(Turned((IsUpright() ? point->y - box.y : point->x - box.x) / length)));
  // A listener may have destroyed the slider during SetValue, so that is asked before its node is
  // passed on.
  if (Value() != before && !IsDestroyed()) ChangedByPlayer()(&GetNode());
}

void KitScrollBar::SetBarSize(float size) {
  m_barSize = std::isnan(size) ? 1 : std::clamp(size, 0.0f, 1.0f);
  Show();
}

float KitScrollBar::ValueAt(float part) const {
  // Undoes the middle that Show computes: with a bar size of 0.2, a pointer at 0.9 gives (0.9 -
  // 0.1) / 0.8 = 1. A bar as long as the track has no room to move, and the 0 avoids a division by
  // zero.
  return m_barSize < 1 ? (part - m_barSize / 2) / (1 - m_barSize) : 0;
}

void KitScrollBar::Show() {
  KitWidget *foreground = Foreground(), *background = Background();
  if (!background) return KitProgressBar::Show();
  // The middle stays half a bar away from both ends: size 0.2 and value 1 give 0.9, so the bar
  // ends flush with the background.
  const float middle = Turned(Value() * (1 - m_barSize) + m_barSize / 2);
  PlaceThumb(*background, middle);
  if (!foreground || foreground == background) return;
  const Rectangle box = background->LocalRectangle();
  const Vector2 point = IsUpright() ? Vector2(box.Centre().x, box.y + box.height * middle)
                                    : Vector2(box.x + box.width * middle, box.Centre().y);
  if (IsUpright()) {
    foreground->SetHeight(static_cast<int32_t>(std::lround(box.height * m_barSize)));
  } else {
    foreground->SetWidth(static_cast<int32_t>(std::lround(box.width * m_barSize)));
  }
  // Read after the resizing, which can shift the centre against the node. Taking it off puts the
  // bar's middle at the point, wherever the node lies within the widget.
  const Vector2 own = foreground->LocalRectangle().Centre();
  foreground->GetNode().SetPosition(background->GetNode().ToWorld(point - own));
}

}  // namespace Engine
