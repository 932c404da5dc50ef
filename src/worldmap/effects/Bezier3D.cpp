/*
 * Evaluates points and tangents of a cubic curve. Both are weighted sums of the same four control
 * points, formed in Weighted; only the weights differ.
 */
#include "worldmap/effects/Bezier3D.h"

#include <utility>

#include "engine/values/Error.h"

void Bezier3D_Curve::Init(std::shared_ptr<Bezier3D_Node> first, std::shared_ptr<Bezier3D_Node> second) {
  n1 = std::move(first);
  n2 = std::move(second);
}

Engine::Vector3 Bezier3D_Curve::GetInverseDirection() const {
  if (!n1 || !n2) throw Engine::NullReference("The Bezier3D_Curve lacks a node");
  // Mirrors the outgoing handle at the node: position 5 and handle 7 give 3.
  return n2->Position * 2 - n2->Direction;
}

Engine::Vector3 Bezier3D_Curve::Weighted(float start, float startHandle, float endHandle, float end) const {
  // Comes first because it throws if a node is missing, before n1 is used.
  const Engine::Vector3 incoming = GetInverseDirection();
  return n1->Position * start + n1->Direction * startHandle + incoming * endHandle + n2->Position * end;
}

Engine::Vector3 Bezier3D_Curve::GetLocation(float t) const {
  const float rest = 1 - t;
  return Weighted(rest * rest * rest, 3 * rest * rest * t, 3 * rest * t * t, t * t * t);
}

Engine::Vector3 Bezier3D_Curve::GetTangent(float t) const {
  const float rest = 1 - t;
  // These weights add up to 0: at t = 0.5 they are -0.25, -0.25, 0.25 and 0.25.
  return Weighted(-rest * rest, 3 * rest * rest - 2 * rest, 2 * t - 3 * t * t, t * t);
}
