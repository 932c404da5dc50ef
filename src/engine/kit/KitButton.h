#pragma once

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class KitWidget;

// Colours a widget while the player points at this node or presses it. Switched off it does nothing.
class KitButtonColour : public Component {
 public:
  static void Describe(TypeInfo<KitButtonColour>& type);

  // The node whose widget is coloured: its own, until another one or none is set.
  Node* Target() const;
  void SetTarget(Node* target);
  Colour hoverColour{1, 1, 1, 1}, pressedColour{0.7f, 0.7f, 0.7f, 1};
  float duration = 0.1f;  // of a change, in real seconds

  void OnPress(bool isPressed);
  void OnPointedAt(bool isPointedAt);
  void OnDisabled() override;

 private:
  enum class Look : uint8_t { Normal, Hovered, Pressed };
  void Show(Look look, float seconds);
  void Follow();

  Ref<Node> m_target;
  bool m_hasNoTarget = false;
  Colour m_normalColour;  // what the widget had before
  Look m_look = Look::Normal;
  bool m_isPressed = false, m_isPointedAt = false;
};

class KitButton final : public KitButtonColour {
 public:
  static void Describe(TypeInfo<KitButton>& type);
  Listeners<>& Clicked() { return m_clicked; }
  void OnClick();

 private:
  Listeners<> m_clicked;
};

}  // namespace Engine
