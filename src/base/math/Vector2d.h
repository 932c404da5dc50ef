#pragma once

#include <cstdint>
#include <string>

#include "base/math/FixedMath.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

struct Vector3d;

// A position or direction on the ground of the fight, in fixed-point numbers: x is the scene's x, y its z.
// A rotation is one, too: (cosine, sine) of its angle.
struct Vector2d {
  int64_t x = 0, y = 0;

  constexpr Vector2d() = default;
  constexpr Vector2d(int64_t xFixed, int64_t yFixed) : x(xFixed), y(yFixed) {}
  // Whole units, from -32768 to 32767: the shift is done in 32 bits. Not for scripts: Vector2d(3, 4) takes 65536ths
  // there, Vector2d(3.0, 4.0) units.
  constexpr Vector2d(int32_t xInt, int32_t yInt) : x(xInt << 16), y(yInt << 16) {}
  Vector2d(float xFloat, float yFloat) : x(FixedMath::Create(xFloat)), y(FixedMath::Create(yFloat)) {}
  Vector2d(double xDoub, double yDoub) : x(FixedMath::Create(xDoub)), y(FixedMath::Create(yDoub)) {}
  explicit Vector2d(Engine::Vector2 vec2) : Vector2d(vec2.x, vec2.y) {}
  explicit Vector2d(Engine::Vector3 vec) : Vector2d(vec.x, vec.z) {}
  Vector2d(Vector2d vStart, Vector2d vTo, float t);

  static const Vector2d defaultRotation, up, right, down, left, one, negative, zero;
  static const Vector2d radian0, radian1, radian2, radian3;

  constexpr bool operator==(const Vector2d&) const = default;
  constexpr Vector2d operator+(Vector2d v) const { return {x + v.x, y + v.y}; }
  constexpr Vector2d operator-(Vector2d v) const { return {x - v.x, y - v.y}; }
  constexpr Vector2d operator*(int64_t mag) const { return {FixedMath::Mul(x, mag), FixedMath::Mul(y, mag)}; }
  constexpr Vector2d operator*(int32_t mag) const { return {x * mag, y * mag}; }
  constexpr Vector2d operator/(int64_t div) const { return {FixedMath::Div(x, div), FixedMath::Div(y, div)}; }
  constexpr Vector2d operator/(int32_t div) const { return {FixedMath::Divide(x, div), FixedMath::Divide(y, div)}; }
  constexpr Vector2d operator>>(int32_t shift) const { return {x >> (shift & 63), y >> (shift & 63)}; }

  // Adds the other vector to this one.
  void Add(const Vector2d& other) { *this = *this + other; }
  // Takes the other vector from this one.
  void Subtract(const Vector2d& other) { *this = *this - other; }
  // This vector times an ordinary number.
  Vector2d Mul(float value) const { return *this * FixedMath::Create(value); }

  // Its length; 65536 is one unit.
  int64_t Magnitude() const { return FixedMath::Sqrt(SqrMagnitude()); }
  // The square of its length; 65536 is one unit.
  constexpr int64_t SqrMagnitude() const { return FastMagnitude() >> 16; }
  constexpr int64_t FastMagnitude() const { return x * x + y * y; }  // squared, with 32 bits of fraction
  void Normalize();
  void Normalize(int64_t& mag);  // also gives the previous length; scripts call Normalize(nil)
  // Where x and y are not below 0, the length becomes 0.8 to 0.9 units. Others come out longer or shorter, and some
  // point the other way.
  void FastNormalize();

  // Moves this point toward another by a part of the way, from 0 to 65536.
  void Lerp(Vector2d target, int64_t amount) { Lerp(target.x, target.y, amount); }
  void Lerp(int64_t targetx, int64_t targety, int64_t amount);
  // The point between this one and another at a part of the way, from 0 to 65536.
  Vector2d Lerped(Vector2d target, int64_t amount) const;

  // Turns this vector to the right by the angle with that cosine and sine.
  void Rotate(int64_t cos, int64_t sin) { *this = Rotated(cos, sin); }
  // Turns this vector to the left by the angle with that cosine and sine.
  void RotateInverse(int64_t cos, int64_t sin) { Rotate(cos, -sin); }
  // Turns this vector by 90 degrees to the right.
  void RotateRight() { *this = rotatedRight(); }
  // This vector, turned to the right by the angle with that cosine and sine.
  constexpr Vector2d Rotated(int64_t cos, int64_t sin) const {
    return {(x * cos + y * sin) >> 16, (y * cos - x * sin) >> 16};
  }
  // This vector, turned to the right by a rotation such as CreateRotation gives.
  constexpr Vector2d Rotated(Vector2d rotation) const { return Rotated(rotation.x, rotation.y); }
  constexpr Vector2d rotatedRight() const { return {y, -x}; }
  constexpr Vector2d rotatedLeft() const { return {-y, x}; }

  // Mirrors this vector at an axis of the length 65536.
  void Reflect(int64_t axisX, int64_t axisY) { Reflect(axisX, axisY, Dot(axisX, axisY)); }
  void Reflect(int64_t axisX, int64_t axisY, int64_t projection);
  // This vector, mirrored at an axis of the length 65536.
  Vector2d Reflected(int64_t axisX, int64_t axisY) const;

  // 65536 is one unit.
  constexpr int64_t Dot(int64_t otherX, int64_t otherY) const { return (x * otherX + y * otherY) >> 16; }
  constexpr int64_t Dot(Vector2d other) const { return Dot(other.x, other.y); }
  static constexpr int64_t Dot(int64_t v1x, int64_t v1y, int64_t v2x, int64_t v2y) {
    return Vector2d(v1x, v1y).Dot(v2x, v2y);
  }
  static constexpr int64_t Dot(Vector2d lhs, Vector2d rhs) { return lhs.Dot(rhs); }
  // Above 0 when the other direction lies to the left of this one.
  constexpr int64_t Cross(int64_t otherX, int64_t otherY) const { return (x * otherY - y * otherX) >> 16; }
  constexpr int64_t Cross(Vector2d vec) const { return Cross(vec.x, vec.y); }
  static constexpr int64_t Cross(int64_t v1x, int64_t v1y, int64_t v2x, int64_t v2y) {
    return Vector2d(v1x, v1y).Cross(v2x, v2y);
  }
  // In degrees; NaN when one of the two has no length.
  float Angle(Vector2d other) const;

  // How far the two points are apart; 65536 is one unit.
  int64_t Distance(Vector2d other) const { return (*this - other).Magnitude(); }
  int64_t Distance(int64_t otherX, int64_t otherY) const { return Distance({otherX, otherY}); }
  // The square of the distance; 65536 is one unit.
  constexpr int64_t SqrDistance(int64_t otherX, int64_t otherY) const { return FastDistance(otherX, otherY) >> 16; }
  // A number that grows with the distance, to compare two of them.
  constexpr int64_t FastDistance(Vector2d other) const { return (*this - other).FastMagnitude(); }
  constexpr int64_t FastDistance(int64_t otherX, int64_t otherY) const { return FastDistance({otherX, otherY}); }

  // Both are exactly 0.
  constexpr bool EqualsZero() const { return x == 0 && y == 0; }
  // False only when x and y are both exactly 64: it is true of the zero vector, too. EqualsZero tells that one.
  constexpr bool NotZero() const { return FixedMath::MoreThanEpsilon(x) || FixedMath::MoreThanEpsilon(y); }
  constexpr bool Equals(const Vector2d& other) const { return *this == other; }

  // The rotation by so many degrees.
  static Vector2d CreateRotation(int32_t angle);
  static Vector2d CreateDir(float eulerAngles);  // 0 degrees is up, 90 right
  // This vector with x and y swapped.
  constexpr Vector2d DirToPos() const { return {y, x}; }
  // This vector with x and y swapped.
  constexpr Vector2d ToDirection() const { return {y, x}; }
  // This vector with x and y swapped.
  constexpr Vector2d ToRotation() const { return {y, x}; }

  std::string ToString() const;
  // In ordinary numbers.
  Engine::Vector2 ToVector2() const { return {FixedMath::ToFloat(x), FixedMath::ToFloat(y)}; }
  // The place in ordinary numbers, with that height.
  Engine::Vector3 ToVector3(float z) const { return {FixedMath::ToFloat(x), z, FixedMath::ToFloat(y)}; }
  // In ordinary numbers, with x and y as they are.
  Engine::Vector3 ToVector3XY() const { return ToVector2(); }
  // The place with that height.
  Vector3d ToVector3d(int64_t z) const;

  // A number that two equal vectors share.
  constexpr int64_t GetLongHashCode() const { return x * 31 + y * 7; }
  constexpr int32_t GetStateHash() const { return static_cast<int32_t>(GetLongHashCode() % INT32_MAX); }
  constexpr int32_t GetHashCode() const { return GetStateHash(); }

  static void Describe(Engine::TypeInfo<Vector2d>& type);
};

inline constexpr Vector2d Vector2d::defaultRotation{1, 0};
inline constexpr Vector2d Vector2d::up{0, 1};
inline constexpr Vector2d Vector2d::right{1, 0};
inline constexpr Vector2d Vector2d::down{0, -1};
inline constexpr Vector2d Vector2d::left{-1, 0};
inline constexpr Vector2d Vector2d::one{1, 1};
inline constexpr Vector2d Vector2d::negative{-1, -1};
inline constexpr Vector2d Vector2d::zero{0, 0};
inline constexpr Vector2d Vector2d::radian0 = right;
inline constexpr Vector2d Vector2d::radian1 = up;
inline constexpr Vector2d Vector2d::radian2 = left;
inline constexpr Vector2d Vector2d::radian3 = down;

}  // namespace MavoGame
