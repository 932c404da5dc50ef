#pragma once

#include "engine/scene/Component.h"

namespace Engine {

struct PointerEvent;
template <class Class>
class TypeInfo;

// Base of what the player works with: buttons, toggles, sliders, input fields.
class Control : public Component {
 public:
  static void Describe(TypeInfo<Control>& type);

  bool isInteractable = true;  // groups above can forbid it, too
  bool IsInteractable() const;

 protected:
  // Only the left button of the mouse works with controls, and any finger.
  bool Accepts(const PointerEvent& event) const;
};

}  // namespace Engine
