#pragma once

#include <cstdint>
#include <optional>

#include "engine/canvas/LayoutSource.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Image;
struct PointerEvent;
}  // namespace Engine

// A value from 0 to 1, shown by a foreground image that is filled or resized, and by an optional thumb. It hears
// presses and drags through the MVUIEvent of its background and thumb, so a scroll view around it still gets its own
// drags.
class MVUISlider final : public Engine::Component {
 public:
  // From which end the slider fills.
  enum class Direction : int32_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
  using Action = Engine::Callback<void()>;

  static void Describe(Engine::TypeInfo<MVUISlider>& type);
  // One callback for all sliders: the player has changed the value of that node's.
  static void SetOnAllChange(Engine::Callback<void(Engine::Node*)> func);

  // The pictures behind and in front: the second one grows with the value.
  Engine::Ref<Engine::Image> background, foreground;
  // What the player drags; it may be missing.
  Engine::Ref<Engine::Node> thumb;
  // How the foreground grows. Under a finger the value grows to the right or upward, whatever this is.
  Direction direction = Direction::LeftToRight;
  Engine::Vector2 foregroundSize;  // at the value 1

  // The value from 0 to 1.
  float Value() const { return m_value; }
  void SetValue(float value);  // clamped; NaN changes nothing
  // The slider grows to a side, and not upward or downward.
  bool IsHorizontal() const { return direction == Direction::LeftToRight || direction == Direction::RightToLeft; }
  void SetSubmitCallback(Action callback) { m_onSubmit = std::move(callback); }  // a press or drag has ended
  // Called at each change of the value, by the player or a script. It replaces the one before.
  void SetChangeCallback(Action callback) { m_onChange = std::move(callback); }

  void Init();  // again after the foreground or the direction has changed
  void SetForegroundAlign();
  void UpdateForeground();

  void OnSliderDown(Engine::Node* go);
  void OnSliderDrag(Engine::Node* go, Engine::Vector2 movement);
  void OnSliderUp(Engine::Node* go);

  void OnStart() override { Init(); }

 private:
  Engine::Axis SlideAxis() const { return IsHorizontal() ? Engine::Axis::Horizontal : Engine::Axis::Vertical; }
  float GrowthSign() const {
    return direction == Direction::LeftToRight || direction == Direction::BottomToTop ? 1 : -1;
  }
  bool IsCustom() const;  // the foreground is resized and not filled
  void Listen(const Engine::Node* part, bool hearsPress);
  bool IsOnThumb(const Engine::PointerEvent& finger) const;
  const Engine::PointerEvent* HoldingFinger();

  float m_value = 0;  // from 0 to 1; to change what is shown, set `Value`
  float m_lastProgress = -1;
  std::optional<int32_t> m_finger;  // the one that holds the slider; others move nothing
  Action m_onSubmit, m_onChange;
};
