#pragma once

#include <cstdint>

#include "base/math/Vector2d.h"

namespace MavoGame {

// A position in the fight with its height, in fixed-point numbers; the axes are the scene's.
struct Vector3d {
  int64_t x = 0, y = 0, z = 0;

  constexpr Vector3d() = default;
  constexpr Vector3d(int64_t X, int64_t Y, int64_t Z) : x(X), y(Y), z(Z) {}
  constexpr Vector3d(int32_t xInt, int32_t yInt, int32_t zInt) : x(xInt << 16), y(yInt << 16), z(zInt << 16) {}
  explicit Vector3d(Engine::Vector3 vec3)
      : x(FixedMath::Create(vec3.x)), y(FixedMath::Create(vec3.y)), z(FixedMath::Create(vec3.z)) {}

  constexpr bool operator==(const Vector3d&) const = default;

  // Gives it the length of one unit, 65536.
  void Normalize();
  // The place on the ground.
  constexpr Vector2d ToVector2d() const { return {x, z}; }
  // In ordinary numbers.
  Engine::Vector3 ToVector3() const { return {FixedMath::ToFloat(x), FixedMath::ToFloat(y), FixedMath::ToFloat(z)}; }
  // Takes the place on the ground, and keeps the height.
  void SetVector2d(Vector2d vec2d) { *this = {vec2d.x, y, vec2d.y}; }
  void Add(const Vector2d& other) { *this = {x + other.x, y, z + other.y}; }
  void Add(const Vector3d& other) { *this = {x + other.x, y + other.y, z + other.z}; }
  void Mul(int64_t f1) { *this = {FixedMath::Mul(x, f1), FixedMath::Mul(y, f1), FixedMath::Mul(z, f1)}; }
  void Mul(int32_t i) { *this = {x * i, y * i, z * i}; }
  // How far the two points are apart; 65536 is one unit.
  int64_t Distance(Vector3d other) const { return Vector3d(x - other.x, y - other.y, z - other.z).Magnitude(); }
  static constexpr Vector3d Cross(Vector3d a, Vector3d b) {
    return {FixedMath::Mul(a.y, b.z) - FixedMath::Mul(a.z, b.y), FixedMath::Mul(a.z, b.x) - FixedMath::Mul(a.x, b.z),
            FixedMath::Mul(a.x, b.y) - FixedMath::Mul(a.y, b.x)};
  }

  constexpr int64_t LongStateHash() const { return x * 31 + y * 7 + z * 11; }
  constexpr int32_t StateHash() const { return static_cast<int32_t>(LongStateHash() % INT32_MAX); }

  static void Describe(Engine::TypeInfo<Vector3d>& type);

 private:
  // Each square loses its lower bits before the sum, unlike that of Vector2d.
  int64_t Magnitude() const {
    return FixedMath::Sqrt(FixedMath::Mul(x, x) + FixedMath::Mul(y, y) + FixedMath::Mul(z, z));
  }
};

inline void Vector3d::Normalize() {
  const int64_t mag = Magnitude();
  *this = {FixedMath::Div(x, mag), FixedMath::Div(y, mag), FixedMath::Div(z, mag)};
}

}  // namespace MavoGame
