#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"
#include "ui/widgets/pointer/IMVUIRecycler.h"

namespace Engine {
class Graphic;
class Tween;
}  // namespace Engine

// How a button answers a finger: with `enableScale` it shrinks while it is pressed, and with `enableGrey` it darkens
// while it is pressed or hovered.
class MVUIButtonScale final : public Engine::Component,
                              public Engine::PointerDownHandler,
                              public Engine::PointerUpHandler,
                              public Engine::PointerEnterHandler,
                              public Engine::PointerExitHandler,
                              public IMVUIRecycleListener {
 public:
  static void Describe(Engine::TypeInfo<MVUIButtonScale>& type);

  Engine::Ref<Engine::Graphic> target;  // the only graphic that changes its colour; without one, all below the node
  // The button shrinks while it is pressed.
  bool enableScale = false;
  // The button darkens while it is pressed or hovered. Each time the button is shown this is cleared, so set it after
  // that.
  bool enableGrey = false;
  // The seconds that shrinking takes.
  float scaleDuration = 0.1f;
  float grayDuration = 0.1f;  // templates carry it; colours change at once
  // The scale while the button is pressed, as a share of its own.
  Engine::Vector3 tweenScaleRate{0.85f, 0.85f, 0.85f};
  // The colour at rest. It counts only with a `target`.
  Engine::Colour rawColor{1, 1, 1};
  // The colour under a mouse pointer.
  Engine::Colour hoverColor{0.836f, 0.836f, 0.836f};
  // The colour while the button is pressed.
  Engine::Colour pressedColor{0.58f, 0.58f, 0.58f};

  void SetColor(const Engine::Colour& colour);
  void RestoreColor();
  void UpdateColor();

  void OnCreated() override;
  void OnEnabled() override;
  void OnUIRecycle() override;
  void OnPointerDown(Engine::PointerEvent&) override { Press(true); }
  void OnPointerUp(Engine::PointerEvent&) override { Press(false); }
  void OnPointerEnter(Engine::PointerEvent&) override { Hover(true); }
  void OnPointerExit(Engine::PointerEvent&) override { Hover(false); }

 private:
  enum class ColorState : uint8_t { normal, hover, pressed };
  struct RestColour {
    Engine::Ref<Engine::Graphic> graphic;
    Engine::Colour colour;
  };

  void Press(bool isPressed);
  void Hover(bool isHover);

  std::optional<Engine::Vector3> m_rawScale;
  std::optional<std::vector<RestColour>> m_rawColors;  // as they were at the first change
  bool m_isHover = false, m_isPressed = false;
  ColorState m_colorState = ColorState::normal;
  std::shared_ptr<Engine::Tween> m_scaleTween;
};
