/*
 * Turns a pointer's place into a value, and the value into the anchors of the fill and the thumb.
 * A press or a drag goes through Follow to SetValue, the one place that rounds, clamps and stores
 * the value, redraws it and then raises `changed`. The setters of the limits go through it too, so
 * the value is fitted again whenever they move.
 */
#include "engine/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

void Slider::SetValue(float value) {
  if (std::isnan(value)) value = 0;
  if (m_isWhole) value = std::round(value);
  // The minimum wins when the limits are crossed.
  value = std::max(std::min(value, m_most), m_least);
  // This also ends the recursion when a listener of `changed` sets the same value again.
  if (value == m_value) return;
  m_value = value;
  Show();
  changed(value);
}

void Slider::SetLeast(float least) {
  m_least = least;
  SetValue(m_value);
  // SetValue returns early when the value still fits, though its part may have moved: 5 in 0..10
  // stands at 0.5, but at 0 once the least is 5.
  Show();
}
void Slider::SetMost(float most) {
  m_most = most;
  SetValue(m_value);
  Show();
}
void Slider::SetWhole(bool isWhole) {
  m_isWhole = isWhole;
  SetValue(m_value);
}

float Slider::Part() const {
  return m_most > m_least ? (m_value - m_least) / (m_most - m_least) : 0;
}

Node* Slider::Fill() const {
  return m_fill;
}
void Slider::SetFill(Node* fill) {
  m_fill = fill;
  Show();
}
Node* Slider::Thumb() const {
  return m_thumb;
}
void Slider::SetThumb(Node* thumb) {
  m_thumb = thumb;
  Show();
}

void Slider::OnEnabled() {
  Show();
}

void Slider::Show() const {
  const float part = Part();
  Image* picture = m_fill ? m_fill->Get<Image>() : nullptr;
  if (picture && picture->Kind() == ImageKind::Filled) {
    picture->SetFillAmount(part);
  } else if (NodeRectangle* fill = m_fill ? m_fill->Rect() : nullptr) {
    fill->SetAnchorMin({0, fill->AnchorMin().y});
    fill->SetAnchorMax({part, fill->AnchorMax().y});
  }
  if (NodeRectangle* thumb = m_thumb ? m_thumb->Rect() : nullptr) {
    thumb->SetAnchorMin({part, thumb->AnchorMin().y});
    thumb->SetAnchorMax({part, thumb->AnchorMax().y});
  }
}

void Slider::OnMayDrag(PointerEvent& event) {
  event.dragsAtOnce = true;
}
void Slider::OnPointerDown(PointerEvent& event) {
  if (m_pointer.Take(event.pointerId)) Follow(event);
}
void Slider::OnDrag(PointerEvent& event) {
  if (m_pointer.Take(event.pointerId)) Follow(event);
}
void Slider::OnPointerUp(PointerEvent& event) {
  m_pointer.Release(event.pointerId);
}

void Slider::Follow(const PointerEvent& event) {
  // Measures in the parent's space, which stays put while the thumb moves. With limits 10 and 20,
  // an area from -50 with width 200 and a finger at 0, the part is 0.25 and the value 12.5, or 13
  // when whole.
  const Node* shown = m_thumb ? m_thumb : m_fill;
  const Node* area = shown ? shown->Parent() : nullptr;
  if (!Accepts(event) || !area || !area->Rect()) return;
  const std::optional<Vector2> point = ScreenToLocal(*area, event.position, event.PressCamera());
  const Rectangle rect = area->Rect()->Rect();
  if (point && rect.width > 0) {
    SetValue(m_least + (m_most - m_least) * std::clamp((point->x - rect.x) / rect.width, 0.0f, 1.0f));
  }
}

}  // namespace Engine
