/*
 * Describes the physics types by name, with their fields, properties and methods, and adds them to
 * a class registry. Each Describe also names the base type, where there is one, so a derived
 * collider lists only what it has beyond Collider.
 */
#include "engine/physics/module.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Rays.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

void RayHit::Describe(TypeInfo<RayHit>& type) {
  DescribeFields<&RayHit::node, &RayHit::collider, &RayHit::point, &RayHit::normal, &RayHit::distance>(type);
}

void Rays::Describe(TypeInfo<Rays>& type) {
  // The two defaults are for the length of the ray and the mask, which follow the ray itself. As a
  // mask, -1 has all bits set and so excludes nothing.
  type.Method<&Rays::Nearest>("Nearest").Defaults(kUnlimited, -1).Method<&Rays::All>("All").Defaults(kUnlimited, -1);
}

void Collider::Describe(TypeInfo<Collider>& type) {
  // The bounds come from a method and are given without a setter, unlike isTrigger, which is bound
  // to the field itself.
  type.Base<Component>().Field<&Collider::m_isTrigger>("isTrigger").Property<&Collider::WorldBounds>("bounds");
}

void BoxCollider::Describe(TypeInfo<BoxCollider>& type) {
  type.Base<Collider>().Field<&BoxCollider::m_centre>("centre").Field<&BoxCollider::m_size>("size");
}

void SphereCollider::Describe(TypeInfo<SphereCollider>& type) {
  type.Base<Collider>().Field<&SphereCollider::m_centre>("centre").Field<&SphereCollider::m_radius>("radius");
}

void CapsuleCollider::Describe(TypeInfo<CapsuleCollider>& type) {
  type.Base<Collider>()
      .Field<&CapsuleCollider::m_centre>("centre")
      .Field<&CapsuleCollider::m_radius>("radius")
      .Field<&CapsuleCollider::m_height>("height");
}

void MeshCollider::Describe(TypeInfo<MeshCollider>& type) {
  type.Base<Collider>().Field<&MeshCollider::m_mesh>("mesh");
}

void PolygonCollider::Describe(TypeInfo<PolygonCollider>& type) {
  // The base is Component and not Collider, so this description takes over neither isTrigger nor
  // bounds.
  type.Base<Component>().Field<&PolygonCollider::m_points>("points").Method<&PolygonCollider::Contains>("Contains");
}

void RigidBody::Describe(TypeInfo<RigidBody>& type) {
  type.Base<Component>()
      .Field<&RigidBody::m_isKinematic>("isKinematic")
      .Field<&RigidBody::m_usesGravity>("usesGravity");
}

// Collider is added ahead of the types that name it as their base; keep that order when adding
// another.
void DescribePhysics(ClassRegistry& registry) {
  registry.Add<Collider>();
  registry.Add<BoxCollider>();
  registry.Add<SphereCollider>();
  registry.Add<CapsuleCollider>();
  registry.Add<MeshCollider>();
  registry.Add<PolygonCollider>();
  registry.Add<RigidBody>();
  registry.Add<RayHit>();
  registry.Add<Rays>();
}

}  // namespace Engine
