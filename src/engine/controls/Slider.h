#pragma once

#include "engine/controls/Control.h"
#include "engine/controls/ControlEvent.h"
#include "engine/pointer/FollowedPointer.h"
#include "engine/pointer/PointerHandlers.h"

namespace Engine {

class Node;

// A value between two limits, which the player drags from left to right. Its fill reaches from the left end of its
// parent area up to the value, and its thumb stands there. A fill with a filled image keeps its size and gets the fill
// amount instead.
class Slider : public Control, public PointerDownHandler, public PointerUpHandler, public DragHandler {
 public:
  static void Describe(TypeInfo<Slider>& type);

  // The value, between `least` and `most`.
  float Value() const { return m_value; }
  // Clamped to the limits; NaN counts as 0. Listeners hear of every change, whoever makes it.
  void SetValue(float value);
  // The value at the left end.
  float Least() const { return m_least; }
  void SetLeast(float least);
  // The value at the right end.
  float Most() const { return m_most; }
  void SetMost(float most);
  // Only whole numbers count.
  bool IsWhole() const { return m_isWhole; }
  void SetWhole(bool isWhole);
  float Part() const;  // the value normalised to 0..1 between the limits
  // Raised with the new value at each change, by the player or a script.
  ControlEvent<float> changed;

  // The node that grows with the value.
  Node* Fill() const;
  void SetFill(Node* fill);
  // The node that stands at the value.
  Node* Thumb() const;
  void SetThumb(Node* thumb);

  void OnEnabled() override;
  void OnDisabled() override { m_pointer = {}; }
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnMayDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;

 protected:
  FollowedPointer m_pointer;

 private:
  void Show() const;
  void Follow(const PointerEvent& event);

  float m_value = 0, m_least = 0, m_most = 1;
  bool m_isWhole = false;
  Ref<Node> m_fill, m_thumb;
};

}  // namespace Engine
