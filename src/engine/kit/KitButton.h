#pragma once

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Colours a widget while the player points at this node or presses it. Switched off it does nothing.
class KitButtonColour : public Component {
 public:
  static void Describe(TypeInfo<KitButtonColour>& type);

  // The node whose widget is coloured: its own, until another one or none is set.
  Node* Target() const;
  // With nil no widget is coloured.
  void SetTarget(Node* target);
  // While the pointer is over the node, and while it presses. The widget's own colour returns afterwards.
  Colour hoverColour{1, 1, 1, 1}, pressedColour{0.7f, 0.7f, 0.7f, 1};
  float duration = 0.1f;  // of a change, in real seconds

  // Told by the events of the node, as OnPointedAt is.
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

// A button: it tells of clicks, and colours a widget as it is pointed at and pressed.
class KitButton final : public KitButtonColour {
 public:
  static void Describe(TypeInfo<KitButton>& type);
  // Not while the button is switched off.
  Listeners<>& Clicked() { return m_clicked; }
  // What a click of the player does.
  void OnClick();

 private:
  Listeners<> m_clicked;
};

}  // namespace Engine
