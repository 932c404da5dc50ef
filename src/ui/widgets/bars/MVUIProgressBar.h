#pragma once

#include "engine/controls/ControlEvent.h"
#include "engine/controls/Slider.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/values/TypeInfoFwd.h"

// A slider that also tells when the player presses it, lets go of it, and changes it by hand. The slider's own event
// `changed` comes for every change, whoever makes it.
class MVUIProgressBar final : public Engine::Slider {
 public:
  Engine::Ref<Engine::Node> slideArea, background;  // the UI generator sizes them
  Engine::ControlEvent<float> onSubmit;             // at the release, with the value
  Engine::ControlEvent<> onClick;                   // at the press
  // One event for all bars, with the node of the one whose value the player has changed.
  static Engine::Listeners<Engine::Node*>& onUserChangeValue();

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;

  static void Describe(Engine::TypeInfo<MVUIProgressBar>& type);

 private:
  void TellChangeFrom(float valueBefore);
};
