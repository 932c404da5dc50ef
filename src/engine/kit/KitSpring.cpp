/*
 * Eases a node towards a target, then switches itself off. The base class computes each step and
 * leaves reading and changing the place to its two kinds, one for positions and one for panels.
 * Begin reuses a spring of the same kind, so it resets what an earlier use left behind.
 */
#include "engine/kit/KitSpring.h"

#include <cmath>
#include <utility>

#include "engine/device/Clock.h"
#include "engine/kit/KitPanel.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

namespace Engine {

template <class Spring>
Spring& KitSpring::Begin(Node& node, Vector3 target, float strength) {
  // A node has one spring. The other kind gives way.
  if (KitSpring* other = node.Get<KitSpring>(); other && !node.Get<Spring>()) DestroyNow(other);
  auto* spring = node.GetOrAdd<Spring>();
  spring->target = target;
  spring->strength = strength;
  spring->ignoresTimeScale = true;
  spring->onFinished = {};
  spring->SetEnabled(true);
  // Set here too, so that a spring that was already running measures arrival by its new distance.
  spring->m_nearness = -1;
  return *spring;
}

void KitSpring::OnFrame() {
  const Vector3 place = Place();
  const float distance = Vector3::Distance(place, target);
  // A thousandth of the first distance counts as arrived: 0.2 for a start 200 away.
  if (m_nearness < 0) m_nearness = distance / 1000;
  const float seconds = ignoresTimeScale ? Clock::UnscaledDelta() : Clock::Delta();
  // The exponential makes the pace independent of the frame rate: two steps of 0.05 seconds leave
  // as much as one of 0.1, about 27% at strength 13.
  const float left = std::exp(-strength * seconds);
  if (distance * left > m_nearness) {
    MoveTo(target + (place - target) * left);
    return;
  }
  MoveTo(target);
  SetEnabled(false);
  // Taken out before it runs, with the spring already off, so the callback can begin the next
  // spring and set a new callback that isn't lost.
  std::exchange(onFinished, {})();
}

KitSpringPosition& KitSpringPosition::Begin(Node& node, Vector3 target, float strength) {
  auto& spring = KitSpring::Begin<KitSpringPosition>(node, target, strength);
  // A reused spring may still be set to world space.
  spring.isWorld = false;
  return spring;
}
Vector3 KitSpringPosition::Place() const {
  return isWorld ? GetNode().Position() : GetNode().LocalPosition();
}
void KitSpringPosition::MoveTo(Vector3 place) {
  isWorld ? GetNode().SetPosition(place) : GetNode().SetLocalPosition(place);
}

KitSpringPanel& KitSpringPanel::Begin(Node& node, Vector3 target, float strength) {
  return KitSpring::Begin<KitSpringPanel>(node, target, strength);
}
Vector3 KitSpringPanel::Place() const {
  return GetNode().LocalPosition();
}
void KitSpringPanel::MoveTo(Vector3 place) {
  Place(GetNode(), place);
}
void KitSpringPanel::Place(Node& node, Vector3 place) {
  // Measured before the node moves; afterwards the difference would be zero and the region would
  // travel along with the panel.
  const Vector3 by = place - node.LocalPosition();
  node.SetLocalPosition(place);
  if (auto* panel = node.Get<KitPanel>()) panel->SetClipOffset(panel->ClipOffset() - Vector2(by));
}

}  // namespace Engine
