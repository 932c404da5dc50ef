#pragma once

#include <memory>

#include "engine/phone/Gesture.h"
#include "engine/scene/Component.h"

namespace Engine {

// A stick on the screen for a finger: wherever the finger goes down, the knob follows its movement from there.
class Joystick final : public Component {
 public:
  static void Describe(TypeInfo<Joystick>& type);

  Ref<Node> background, knob;  // the nodes of its images
  float reach = 80;            // how far the knob goes, in the space around it
  // Called each frame while the stick is held, with a direction of length 1 at most. The last call has (0, 0).
  Callback<void(Joystick*, Vector2)> executed;

  const std::shared_ptr<PanGesture>& Pan() const { return m_pan; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Follow(Gesture* pan);

  std::shared_ptr<PanGesture> m_pan = std::make_shared<PanGesture>();
  Vector3 m_home;  // the knob's rest position
  bool m_isHeld = false;
};

}  // namespace Engine
