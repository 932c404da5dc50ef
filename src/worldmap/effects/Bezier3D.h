#pragma once

#include <memory>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// A point of a curve with its handles.
struct Bezier3D_Node {
  Bezier3D_Node(Engine::Vector3 position, Engine::Vector3 direction) : Position(position), Direction(direction) {}

  Engine::Vector3 Position;
  Engine::Vector3 Direction;  // the position of its outgoing handle
  float roll = 0;
  Engine::Vector2 scale{1, 1};

  static void Describe(Engine::TypeInfo<Bezier3D_Node>& type);
};

// A cubic Bezier curve between two nodes, which it shares with its caller. Without both, its methods throw
// NullReference.
class Bezier3D_Curve {
 public:
  static void Describe(Engine::TypeInfo<Bezier3D_Curve>& type);

  std::shared_ptr<Bezier3D_Node> n1, n2;

  void Init(std::shared_ptr<Bezier3D_Node> first, std::shared_ptr<Bezier3D_Node> second);
  Engine::Vector3 GetInverseDirection() const;  // the incoming handle of the second node
  Engine::Vector3 GetLocation(float t) const;
  Engine::Vector3 GetTangent(float t) const;  // a third of the derivative

 private:
  Engine::Vector3 Weighted(float start, float startHandle, float endHandle, float end) const;
};
