/*
 * Casts rays by testing each enabled collider in turn. One shared loop filters by layer and
 * distance and hands each hit to a receiver, which keeps the nearest, collects all or fills a
 * buffer.
 */
#include "engine/physics/Rays.h"

#include "engine/scene/Node.h"

namespace Engine {
namespace {

// Reports each hit until the receiver asks to stop.
template <class Receiver>
void ForEachHit(const Ray& ray, float distance, int32_t layers, const Receiver& receive) {
  // With unit length, distances are in world units however long the caller's direction is.
  const Ray unit = {ray.origin, ray.direction.Normalized()};
  if (unit.direction == Vector3()) return;
  // This is the live list, so a receiver must not enable or disable colliders.
  for (Collider* collider : Collider::Present()) {
    Node& node = collider->GetNode();
    // Mask 5 lets layers 0 and 2 through. The layer must be below 32 for the shift to be defined.
    if (((static_cast<uint32_t>(layers) >> node.Layer()) & 1) == 0) continue;
    const auto entry = collider->WorldSolid().Enter(unit);
    if (!entry || entry->distance > distance) continue;
    if (!receive(RayHit{&node, collider, unit.At(entry->distance), entry->normal, entry->distance})) return;
  }
}

}  // namespace

RayHit Rays::Nearest(const Ray& ray, float distance, int32_t layers) {
  RayHit nearest;
  ForEachHit(ray, distance, layers, [&](const RayHit& hit) {
    // On equal distances the collider added first wins.
    if (!nearest || hit.distance < nearest.distance) nearest = hit;
    return true;
  });
  return nearest;
}

std::vector<RayHit> Rays::All(const Ray& ray, float distance, int32_t layers) {
  std::vector<RayHit> hits;
  ForEachHit(ray, distance, layers, [&](const RayHit& hit) {
    hits.push_back(hit);
    return true;
  });
  return hits;
}

int32_t Rays::Fill(std::span<RayHit> buffer, const Ray& ray, float distance, int32_t layers) {
  size_t count = 0;
  ForEachHit(ray, distance, layers, [&](const RayHit& hit) {
    // Checked before storing, so the first hit that doesn't fit ends the search; an empty buffer
    // gives 0.
    if (count == buffer.size()) return false;
    buffer[count++] = hit;
    return true;
  });
  return static_cast<int32_t>(count);
}

}  // namespace Engine
