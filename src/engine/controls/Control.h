#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

struct PointerEvent;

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
