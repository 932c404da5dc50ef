#pragma once

#include <cstdint>

#include "engine/pointer/FollowedPointer.h"
#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class KitWidget;

// From which end to which a bar fills as its value grows.
enum class KitBarDirection : int32_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// Shows a value from 0 to 1: as much of the foreground as that is seen, and the thumb stands where that ends.
class KitProgressBar : public Component {
 public:
  static void Describe(TypeInfo<KitProgressBar>& type);

  float Value() const { return m_value; }
  void SetValue(float value);  // snapped to the nearest allowed value; NaN counts as 0
  int32_t Steps() const { return m_steps; }
  void SetSteps(int32_t steps);  // the number of values, both ends included; 0 is continuous
  // Values outside are brought inside, also the present one. Both bounds lie within 0 and 1.
  void SetRange(float least, float most);

  // What is seen of it shows the value. May be nil.
  KitWidget* Foreground() const;
  void SetForeground(KitWidget* foreground);
  // A scroll bar lies along it. A slider is dragged along it when there is no foreground. May be nil.
  KitWidget* Background() const;
  void SetBackground(KitWidget* background);
  // The node that stands where the foreground ends. May be nil.
  Node* Thumb() const;
  void SetThumb(Node* thumb);  // null detaches it: it then stays where it is
  KitBarDirection Direction() const { return m_direction; }
  void SetDirection(KitBarDirection direction);

  // The value has changed, by the player or by code.
  Listeners<>& Changed() { return m_changed; }
  void OnEnabled() override { Show(); }

 protected:
  virtual void Show();
  void PlaceThumb(const KitWidget& along, float part) const;
  bool IsUpright() const { return m_direction >= KitBarDirection::BottomToTop; }
  // Converts between the value and the fraction along the widget, from the left or from the bottom.
  float Turned(float part) const;

 private:
  float Fit(float value) const;

  float m_value = 0, m_least = 0, m_most = 1;
  int32_t m_steps = 0;
  KitBarDirection m_direction = KitBarDirection::LeftToRight;
  Ref<KitWidget> m_foreground, m_background;
  Ref<Node> m_thumb;
  Listeners<> m_changed;
};

// The player sets the value by pressing and dragging on any of its parts that has a collider.
class KitSlider : public KitProgressBar {
 public:
  static void Describe(TypeInfo<KitSlider>& type);

  Listeners<>& Submitted() { return m_submitted; }  // the player lets go
  // Raised with the slider's node when the player changes any slider.
  static Listeners<Node*>& ChangedByPlayer();

  // The node's events call it, as OnDrag.
  void OnPress(bool isPressed);
  void OnDrag(Vector2 pixels);
  void OnStart() override;

 protected:
  virtual float ValueAt(float part) const { return part; }
  virtual const KitWidget* Track() const;  // along which it is dragged

 private:
  bool IsFollowedPointer();
  void FollowPointer();

  bool m_isPressed = false;
  FollowedPointer m_pointer;
  Listeners<> m_submitted;
};

// Shows which part of something can be seen: the foreground is that part of the background, and the value says where it
// lies, 0 at one end and 1 at the other.
class KitScrollBar final : public KitSlider {
 public:
  static void Describe(TypeInfo<KitScrollBar>& type);
  // The part that can be seen, from 0 to 1.
  float BarSize() const { return m_barSize; }
  void SetBarSize(float size);

 protected:
  void Show() override;
  float ValueAt(float part) const override;
  const KitWidget* Track() const override { return Background(); }

 private:
  float m_barSize = 1;
};

}  // namespace Engine
