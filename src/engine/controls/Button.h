#pragma once

#include "engine/controls/Control.h"
#include "engine/controls/ControlEvent.h"
#include "engine/pointer/PointerHandlers.h"

namespace Engine {

// Something to tap on.
class Button : public Control, public PointerClickHandler {
 public:
  static void Describe(TypeInfo<Button>& type);

  // Raised at each tap.
  ControlEvent<> clicked;

  void OnPointerClick(PointerEvent& event) override {
    if (Accepts(event)) clicked();
  }
};

}  // namespace Engine
