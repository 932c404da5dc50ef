#include "engine/physics/Solid.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Engine {
namespace {

// Where a ray enters a sphere; the ray begins outside of it.
std::optional<float> EnterBall(const Ray& ray, Vector3 centre, float radius) {
  const Vector3 from = ray.origin - centre;
  const float along = Vector3::Dot(from, ray.direction);
  const float inside = along * along - from.SquaredLength() + radius * radius;
  if (inside < 0 || along > 0) return std::nullopt;
  return -along - std::sqrt(inside);
}

}  // namespace

Bounds Solid::GetBounds() const {
  Bounds bounds{centre, {radius, radius, radius}};
  for (int i = 0; i < 3; ++i) {
    const Vector3 side = axes[i] * extents[i];
    bounds.extents += Vector3(std::abs(side.x), std::abs(side.y), std::abs(side.z));
  }
  return bounds;
}

bool Solid::Overlaps(const Solid& other) const {
  const float reach = radius + other.radius;
  if (reach == 0) return !HasGap(other);
  // Alternating projection between the two solids: each step can only reduce the distance.
  constexpr int kMostSteps = 64;
  Vector3 there = other.centre;
  for (int step = 0; step < kMostSteps; ++step) {
    const Vector3 here = Nearest(there), next = other.Nearest(here);
    if ((next - here).SquaredLength() <= reach * reach) return true;
    if (next == there) return false;
    there = next;
  }
  return false;
}

Vector3 Solid::Nearest(Vector3 point) const {
  Vector3 nearest = centre;
  for (int i = 0; i < 3; ++i) {
    nearest += axes[i] * std::clamp(Vector3::Dot(point - centre, axes[i]), -extents[i], extents[i]);
  }
  return nearest;
}

// Separating axis test: disjoint boxes are apart along a face normal of one, or the cross product of an edge of each.
bool Solid::HasGap(const Solid& other) const {
  const auto isApart = [&](Vector3 axis) {
    float reach = 0;
    for (int i = 0; i < 3; ++i) {
      reach += extents[i] * std::abs(Vector3::Dot(axes[i], axis));
      reach += other.extents[i] * std::abs(Vector3::Dot(other.axes[i], axis));
    }
    return std::abs(Vector3::Dot(other.centre - centre, axis)) > reach;
  };
  for (int i = 0; i < 3; ++i) {
    if (isApart(axes[i]) || isApart(other.axes[i])) return true;
    for (int k = 0; k < 3; ++k) {
      const Vector3 across = Vector3::Cross(axes[i], other.axes[k]).Normalized();
      if (isApart(across)) return true;  // parallel edges give a zero axis, which separates nothing
    }
  }
  return false;
}

std::optional<Solid::Entry> Solid::Enter(const Ray& ray) const {
  return radius > 0 ? EnterCapsule(ray) : EnterBox(ray);
}

// Slab test: the ray is inside the box while it is between all three pairs of faces.
std::optional<Solid::Entry> Solid::EnterBox(const Ray& ray) const {
  float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
  Vector3 normal;
  for (int i = 0; i < 3; ++i) {
    const float position = Vector3::Dot(ray.origin - centre, axes[i]);
    const float speed = Vector3::Dot(ray.direction, axes[i]);
    if (std::abs(speed) < 1e-9f) {
      if (std::abs(position) > extents[i]) return std::nullopt;
      continue;
    }
    const float side = speed > 0 ? -extents[i] : extents[i];
    const float in = (side - position) / speed, out = (-side - position) / speed;
    if (in > enter) {
      enter = in;
      normal = speed > 0 ? -axes[i] : axes[i];
    }
    leave = std::min(leave, out);
  }
  if (enter > leave || enter < 0) return std::nullopt;
  return Entry{enter, normal};
}

std::optional<Solid::Entry> Solid::EnterCapsule(const Ray& ray) const {
  const size_t longest = std::max_element(extents.begin(), extents.end()) - extents.begin();
  const Vector3 axis = axes[longest];
  const float half = extents[longest];
  const auto onAxis = [&](Vector3 point) {
    return centre + axis * std::clamp(Vector3::Dot(point - centre, axis), -half, half);
  };
  if (Vector3::Distance(ray.origin, onAxis(ray.origin)) < radius) return std::nullopt;

  std::optional<float> nearest;
  const auto consider = [&](std::optional<float> distance) {
    if (distance && *distance >= 0 && (!nearest || *distance < *nearest)) nearest = distance;
  };
  consider(EnterBall(ray, centre + axis * half, radius));
  consider(EnterBall(ray, centre - axis * half, radius));
  // The cylinder between the two spheres: the same test in the plane perpendicular to the axis.
  const auto across = [&](Vector3 vector) { return vector - axis * Vector3::Dot(vector, axis); };
  const Vector3 direction = across(ray.direction);
  const float speed = direction.Length();
  if (half > 0 && speed > 1e-6f) {
    const Ray flat = {across(ray.origin - centre), direction / speed};
    if (const auto distance = EnterBall(flat, {}, radius)) {
      const Vector3 point = ray.At(*distance / speed);
      if (std::abs(Vector3::Dot(point - centre, axis)) <= half) consider(*distance / speed);
    }
  }
  if (!nearest) return std::nullopt;
  const Vector3 point = ray.At(*nearest);
  return Entry{*nearest, (point - onAxis(point)).Normalized()};
}

}  // namespace Engine
