// The scripts' helpers for vectors and curves. C++ code uses engine/values/Vectors.h itself, so the three classes of
// extensions exist only here.
#include "worldmap/module.h"

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Fields.h"
#include "engine/values/Format.h"
#include "worldmap/effects/Bezier3D.h"

using Engine::TypeInfo;
using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

// Arithmetic with vectors, for scripts that were written before vectors had operators: `a + b` does the same.
class VectorExtend {
 public:
  static void Describe(TypeInfo<VectorExtend>& type) {
    DescribeArithmetic<Vector2>(type);
    DescribeArithmetic<Vector3>(type);
    DescribeArithmetic<Vector4>(type);
    // The vector, turned by the rotation.
    type.Method<[](Vector3 v, Engine::Quaternion rotation) { return rotation * v; }>("Mul")
        .Method<&Vector2::Angle>("Angle")
        .Method<&Vector3::Angle>("Angle")
        // "[1,2,3]"
        .Method<[](Vector3 v) { return Engine::Format("[{0},{1},{2}]", v.x, v.y, v.z); }>("ToString")
        .Method<&Test>("Test");
  }

 private:
  template <class Vector>
  static void DescribeArithmetic(TypeInfo<VectorExtend>& type) {
    // A copy of the vector.
    type.Method<[](Vector v) { return v; }>("Clone");
    // The vector divided by a number.
    type.Method<[](Vector v, float divisor) { return Divided(v, divisor); }>("Div");
    // The vector times a number.
    type.Method<[](Vector v, float factor) { return v * factor; }>("Mul");
    // The sum of two vectors.
    type.Method<[](Vector v, Vector other) { return v + other; }>("Add");
    // The first vector without the second.
    type.Method<[](Vector v, Vector other) { return v - other; }>("Sub");
    // The square of the length.
    type.Method<[](Vector v) { return SquaredLength(v); }>("SqrMagnitude");
  }

  // The engine's Vector4 has neither operation.
  static auto Divided(auto v, float divisor) -> decltype(v) { return v / divisor; }
  static Vector4 Divided(Vector4 v, float by) { return {v.x / by, v.y / by, v.z / by, v.w / by}; }
  static float SquaredLength(auto v) { return v.SquaredLength(); }
  static float SquaredLength(Vector4 v) { return v.x * v.x + v.y * v.y + v.z * v.z + v.w * v.w; }

  // A developer's probe of the conversions, whose results nobody looks at.
  static void Test() {
    Engine::Node* node = Engine::Node::Make("VectorExtend.Test");
    const Vector3 point = node->Rotation() * node->ToLocal(node->ToWorld(Vector3::One));
    if (const Engine::Camera* camera = Engine::Camera::Main()) camera->ScreenToWorld(camera->WorldToScreen(point));
    Engine::DestroyNow(node);
  }
};

// One more conversion of cameras, for older scripts.
class CameraExtend {
 public:
  static void Describe(TypeInfo<CameraExtend>& type) {
    // The place in the world of a point of the screen, at the distance 0. For a camera with perspective that is always
    // the camera's own position.
    type.Method<[](Engine::Camera& camera, Vector2 point) { return camera.ScreenToWorld(point); }>(
        "ScreenToWorldPoint");
  }
};

// One more conversion of nodes, for older scripts.
class TransformExtend {
 public:
  static void Describe(TypeInfo<TransformExtend>& type) {
    // A point of the world in the node's own space.
    type.Method<[](Engine::Node& node, Vector2 point) { return node.ToLocal(point); }>("InverseTransformPoint");
  }
};

void Bezier3D_Node::Describe(TypeInfo<Bezier3D_Node>& type) {
  using N = Bezier3D_Node;
  type.Constructor<Vector3, Vector3>();
  Engine::DescribeFields<&N::Position, &N::Direction, &N::roll, &N::scale>(type);
}

void Bezier3D_Curve::Describe(TypeInfo<Bezier3D_Curve>& type) {
  using C = Bezier3D_Curve;
  type.Constructor<>()
      .Field<&C::n1>("n1")
      .Field<&C::n2>("n2")
      .Method<&C::Init>("Init")
      .Method<&C::GetInverseDirection>("GetInverseDirection")
      .Method<&C::GetLocation>("GetLocation")
      .Method<&C::GetTangent>("GetTangent");
}

void DescribeWorldMath(Engine::ClassRegistry& registry) {
  registry.Add<VectorExtend>();
  registry.Add<CameraExtend>();
  registry.Add<TransformExtend>();
  registry.Add<Bezier3D_Node>();
  registry.Add<Bezier3D_Curve>();
}
