#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

struct PointerEvent;

// Base of the interactive components: buttons, toggles, sliders, input fields.
class Control : public Component {
 public:
  static void Describe(TypeInfo<Control>& type);

  bool isInteractable = true;  // groups above can forbid it, too
  // Whether players can use the control now: it and the canvas groups above it allow that.
  bool IsInteractable() const;

 protected:
  // Controls respond to the left mouse button and to any finger.
  bool Accepts(const PointerEvent& event) const;
};

}  // namespace Engine
