#pragma once

#include <optional>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// The testers' long press on an icon. It passes presses and clicks on to what lies beneath, so the window works as
// usual.
class MVUIIconDebugEvent final : public Engine::Component,
                                 public Engine::PointerDownHandler,
                                 public Engine::PointerUpHandler,
                                 public Engine::PointerClickHandler {
 public:
  static void Describe(Engine::TypeInfo<MVUIIconDebugEvent>& type);

  Engine::Callback<void(Engine::Node*)> callback;        // once a press has lasted the trigger time
  Engine::Callback<void(Engine::Node*)> cancelCallback;  // at each release
  float triggerTime = 0.5f;
  bool previousRaycastTarget = false;  // MVIcon keeps its image's flag here

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnFrame() override;
  void OnDisabled() override { m_pressCD.reset(); }

 private:
  void PassOn(Engine::PointerKind kind, Engine::PointerEvent& event);

  std::optional<float> m_pressCD;  // seconds left
  bool m_eventPassing = false;
};
