#pragma once

#include <array>
#include <optional>

#include "engine/values/Vectors.h"

namespace Engine {

// The world shape of every collider: an oriented box, inflated by a radius. Without a radius it is a box, with only a
// radius a sphere, with one long side and a radius a capsule.
struct Solid {
  Vector3 centre;
  std::array<Vector3, 3> axes = {Vector3(1, 0, 0), Vector3(0, 1, 0), Vector3(0, 0, 1)};
  std::array<float, 3> extents{};  // half the length along each axis
  float radius = 0;

  Bounds GetBounds() const;
  bool Overlaps(const Solid& other) const;

  struct Entry {
    float distance;
    Vector3 normal;
  };
  // Where a ray of unit length enters; nothing when it misses or begins inside.
  std::optional<Entry> Enter(const Ray& ray) const;

 private:
  Vector3 Nearest(Vector3 point) const;  // of the box without its radius
  bool HasGap(const Solid& other) const;
  std::optional<Entry> EnterBox(const Ray& ray) const;
  std::optional<Entry> EnterCapsule(const Ray& ray) const;
};

}  // namespace Engine
