/*
 * Turns the pan's movement into a direction, moves the knob by it and tells the listener.
 */
#include "engine/phone/Joystick.h"

#include <algorithm>

#include "engine/scene/Node.h"

namespace Engine {

void Joystick::OnEnabled() {
  m_pan->updated = {this, &Joystick::Follow};
  Gestures::Add(m_pan);
}

void Joystick::OnDisabled() {
  Gestures::Remove(m_pan);
}

void Joystick::Follow(Gesture* pan) {
  const Node& node = knob ? *knob : GetNode();
  if (pan->State() == GestureState::Began) m_home = node.LocalPosition();
  // A pan that fails before it began is ignored, but the end of a held one passes once, with (0,
  // 0).
  if (!pan->IsUnderWay() && !m_isHeld) return;
  m_isHeld = pan->IsUnderWay();
  Vector2 way;
  if (m_isHeld) {
    const Node* space = node.Parent();
    const auto pointAt = [&](Vector2 pixel) {
      const Vector3 point = PointAt(pixel, node);
      return Vector2(space ? space->ToLocal(point) : point);
    };
    way = (pointAt(pan->Position()) - pointAt(pan->StartPosition())) / reach;
    // With a reach of 80, 40 units give 0.5 and 160 give 1.
    way = way / std::max(1.0f, way.Length());
  }
  if (knob) knob->SetLocalPosition(m_home + Vector3(way * reach));
  executed(this, way);
}

}  // namespace Engine
