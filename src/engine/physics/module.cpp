#include "engine/physics/module.h"

#include "engine/physics/Rays.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

void RayHit::Describe(TypeInfo<RayHit>& type) {
  DescribeFields<&RayHit::node, &RayHit::collider, &RayHit::point, &RayHit::normal, &RayHit::distance>(type);
}

void Rays::Describe(TypeInfo<Rays>& type) {
  type.Method<&Rays::Nearest>("Nearest").Defaults(kUnlimited, -1).Method<&Rays::All>("All").Defaults(kUnlimited, -1);
}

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
