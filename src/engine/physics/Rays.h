#pragma once

#include <limits>
#include <span>
#include <vector>

#include "engine/physics/Collider.h"

namespace Engine {

// Where a ray hit a collider; all zero when it hit none.
struct RayHit {
  static void Describe(TypeInfo<RayHit>& type);
  // The node that was hit, and its collider; nil for a miss.
  Ref<Node> node;
  Ref<Collider> collider;
  // Where it was hit in the world, and the direction at right angles to its surface there.
  Vector3 point, normal;
  // How far that is from the ray's origin.
  float distance = 0;
  explicit operator bool() const { return collider.WasSet(); }
};

// Raycasts against the colliders as they stand at this moment. Triggers count. A ray ignores a collider in which it
// begins. The layer mask has a bit for each layer of nodes; -1 is all.
class Rays {
 public:
  static void Describe(TypeInfo<Rays>& type);

  static constexpr float kUnlimited = std::numeric_limits<float>::infinity();

  // The first collider that the ray meets within a distance, on the engine layers whose bits are set; see RayHit.
  static RayHit Nearest(const Ray& ray, float distance = kUnlimited, int32_t layers = -1);
  // In the order in which the colliders were added, not by distance.
  static std::vector<RayHit> All(const Ray& ray, float distance = kUnlimited, int32_t layers = -1);
  // Fills a buffer that the caller reuses and returns the number of hits stored. Elements after them are unchanged;
  // hits that don't fit are dropped.
  static int32_t Fill(std::span<RayHit> buffer, const Ray& ray, float distance = kUnlimited, int32_t layers = -1);
};

}  // namespace Engine
