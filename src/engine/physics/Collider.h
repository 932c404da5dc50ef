#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/Solid.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Mesh;

// A body that rays and triggers hit. Nothing is simulated: bodies stand where their nodes stand, at every moment.
// Only colliders that are enabled, on active nodes, take part.
class Collider : public Component {
 public:
  static void Describe(TypeInfo<Collider>& type);

  // Whether components hear of other colliders that come into it. Rays hit it all the same.
  bool IsTrigger() const { return m_isTrigger; }
  void SetTrigger(bool isTrigger) { m_isTrigger = isTrigger; }
  // The box around it in the world.
  Bounds WorldBounds() const { return WorldSolid().GetBounds(); }
  virtual Solid WorldSolid() const = 0;

  // The enabled colliders, in the order in which they were added.
  static const std::vector<Collider*>& Present();
  uint64_t Order() const { return m_order; }

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  Collider();
  void AtDestruction() override;
  // A box of the node's own space, rotated and scaled with the node.
  Solid WorldBox(const Bounds& local) const;

 private:
  void Leave();

  uint64_t m_order;
  bool m_isTrigger = false;
};

// A box that rays and taps hit.
class BoxCollider final : public Collider {
 public:
  static void Describe(TypeInfo<BoxCollider>& type);
  // Where its middle lies in the node's own space.
  Vector3 Centre() const { return m_centre; }
  void SetCentre(Vector3 centre) { m_centre = centre; }
  // The lengths of its edges.
  Vector3 Size() const { return m_size; }
  void SetSize(Vector3 size) { m_size = size; }
  Solid WorldSolid() const override { return WorldBox({m_centre, m_size / 2}); }

 private:
  Vector3 m_centre, m_size{1, 1, 1};
};

// It stays round under non-uniform scale: the largest factor counts.
class SphereCollider final : public Collider {
 public:
  static void Describe(TypeInfo<SphereCollider>& type);
  Vector3 Centre() const { return m_centre; }
  void SetCentre(Vector3 centre) { m_centre = centre; }
  float Radius() const { return m_radius; }
  void SetRadius(float radius) { m_radius = radius; }
  Solid WorldSolid() const override;

 private:
  Vector3 m_centre;
  float m_radius = 0.5f;
};

// It stands along the node's y axis; the height includes both round ends.
class CapsuleCollider final : public Collider {
 public:
  static void Describe(TypeInfo<CapsuleCollider>& type);
  // Where its middle lies in the node's own space.
  Vector3 Centre() const { return m_centre; }
  void SetCentre(Vector3 centre) { m_centre = centre; }
  // How thick it is from its axis.
  float Radius() const { return m_radius; }
  void SetRadius(float radius) { m_radius = radius; }
  // How high it is, with both round ends.
  float Height() const { return m_height; }
  void SetHeight(float height) { m_height = height; }
  Solid WorldSolid() const override;

 private:
  Vector3 m_centre;
  float m_radius = 0.5f, m_height = 1;
};

// Approximated by the mesh's bounding box. Without a mesh it is a point.
class MeshCollider final : public Collider {
 public:
  static void Describe(TypeInfo<MeshCollider>& type);
  Mesh* GetMesh() const;
  void SetMesh(Mesh* mesh);
  Solid WorldSolid() const override;

 private:
  Ref<Mesh> m_mesh;
};

// A flat area of the node's own x and y, for clicks in odd shapes. Raycasts ignore it.
class PolygonCollider final : public Component {
 public:
  static void Describe(TypeInfo<PolygonCollider>& type);
  const std::vector<Vector2>& Points() const { return m_points; }
  void SetPoints(std::vector<Vector2> points) { m_points = std::move(points); }
  // Whether a point of the world lies in the area; how far it is before or behind that doesn't matter.
  bool Contains(Vector3 worldPoint) const;

 private:
  std::vector<Vector2> m_points;
};

// What a body would do if anything were simulated; the flags are only kept.
class RigidBody final : public Component {
 public:
  static void Describe(TypeInfo<RigidBody>& type);
  // Only kept, as nothing is simulated.
  void SetKinematic(bool isKinematic) { m_isKinematic = isKinematic; }
  // Only kept, as nothing is simulated.
  void SetUsesGravity(bool usesGravity) { m_usesGravity = usesGravity; }

 private:
  bool m_isKinematic = false;
  bool m_usesGravity = true;
};

}  // namespace Engine
