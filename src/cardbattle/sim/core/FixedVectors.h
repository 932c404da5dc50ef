/*
 * Gives the simulation its vectors and its rotation, as plain values built on fp. Each operation
 * works component by component and rounds each product or quotient by itself, so two formulas that
 * are equal on paper can differ in the last bits. Lengths and distances go through fixmath::Sqrt
 * and are coarser than the components they come from. Floats appear only in the conversions to and
 * from the engine's types.
 */
#pragma once

#include "cardbattle/sim/core/FixedPoint.h"
#include "engine/values/Vectors.h"

// A position or direction on the battle field: x across, y up, z in depth.
struct Vector3Fix {
  fp x, y, z;

  constexpr Vector3Fix() = default;
  constexpr Vector3Fix(fp x, fp y, fp z) : x(x), y(y), z(z) {}

  constexpr Vector3Fix operator+(const Vector3Fix& other) const { return {x + other.x, y + other.y, z + other.z}; }
  constexpr Vector3Fix operator-(const Vector3Fix& other) const { return {x - other.x, y - other.y, z - other.z}; }
  constexpr Vector3Fix operator-() const { return {-x, -y, -z}; }
  constexpr Vector3Fix operator*(fp factor) const { return {x * factor, y * factor, z * factor}; }
  constexpr Vector3Fix operator/(fp divisor) const { return {x / divisor, y / divisor, z / divisor}; }
  // Compares the raw numbers without tolerance, so the same point reached by two different
  // calculations may count as unequal.
  constexpr bool operator==(const Vector3Fix&) const = default;

  constexpr fp sqrMagnitude() const { return Dot(*this, *this); }
  // The root has only 8 bits of fraction, so the result is only about 1 long. A vector whose
  // components are all below 1/256 in size has a squared length of 0 and gives zero as well.
  Vector3Fix normalized() const { return *this / fixmath::Sqrt(sqrMagnitude()); }  // the zero vector gives zero

  static constexpr fp Dot(const Vector3Fix& a, const Vector3Fix& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  // The order of the arguments sets the sign: Cross(right, up) is forward, Cross(up, right) is its
  // opposite. For two vectors in the plane of the field only y can differ from 0.
  static constexpr Vector3Fix Cross(const Vector3Fix& a, const Vector3Fix& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  // Keeps the full 16 bits of fraction, so comparing squares can decide a close case differently
  // from comparing Distance with a range.
  static constexpr fp SqrDistance(const Vector3Fix& a, const Vector3Fix& b) { return (b - a).sqrMagnitude(); }
  static fp Distance(const Vector3Fix& a, const Vector3Fix& b) { return fixmath::Sqrt(SqrDistance(a, b)); }
  // t is not clamped: 0 gives a, 1 gives exactly b, and 2 goes as far again beyond b.
  static constexpr Vector3Fix Lerp(const Vector3Fix& a, const Vector3Fix& b, fp t) { return a + (b - a) * t; }

  // To and from the view and the battle's input.
  static Vector3Fix FromVector3(Engine::Vector3 v) { return {fp(v.x), fp(v.y), fp(v.z)}; }
  // A float holds 24 significant bits, so from 256 upward the last bits of the fraction can be
  // lost on the way out.
  Engine::Vector3 ToVector3() const { return {x.AsFloat(), y.AsFloat(), z.AsFloat()}; }

  static const Vector3Fix zero, left, right, up, forward;
};
// Defined after the struct because a constexpr member of the type itself needs the complete type;
// inline lets every file that includes the header share one definition.
inline constexpr Vector3Fix Vector3Fix::zero{}, Vector3Fix::left{fp::minus_one, fp::zero, fp::zero},
    Vector3Fix::right{fp::one, fp::zero, fp::zero}, Vector3Fix::up{fp::zero, fp::one, fp::zero},
    Vector3Fix::forward{fp::zero, fp::zero, fp::one};

constexpr Vector3Fix operator*(fp factor, const Vector3Fix& vector) {
  return vector * factor;
}

struct Vector2Fix {
  fp x, y;

  constexpr Vector2Fix() = default;
  constexpr Vector2Fix(fp x, fp y) : x(x), y(y) {}

  constexpr Vector2Fix operator+(const Vector2Fix& other) const { return {x + other.x, y + other.y}; }
  constexpr Vector2Fix operator-(const Vector2Fix& other) const { return {x - other.x, y - other.y}; }
  constexpr Vector2Fix operator*(fp factor) const { return {x * factor, y * factor}; }
  constexpr Vector2Fix operator/(fp divisor) const { return {x / divisor, y / divisor}; }
  constexpr bool operator==(const Vector2Fix&) const = default;

  static fp Distance(const Vector2Fix& a, const Vector2Fix& b) {
    const Vector2Fix way = b - a;
    return fixmath::Sqrt(way.x * way.x + way.y * way.y);
  }
  static constexpr Vector2Fix Lerp(const Vector2Fix& a, const Vector2Fix& b, fp t) { return a + (b - a) * t; }
  Engine::Vector2 ToVector2() const { return {x.AsFloat(), y.AsFloat()}; }

  static const Vector2Fix zero, left, right;
};
inline constexpr Vector2Fix Vector2Fix::zero{}, Vector2Fix::left{fp::minus_one, fp::zero},
    Vector2Fix::right{fp::one, fp::zero};

// A rotation. The battle needs one: that of its field.
struct QuaternionFix {
  fp x, y, z, w;

  // Pi / 180 cut to 16 bits of fraction: 180 degrees come to 205740 raw, where fp::pi has 205887.
  // Another value here would change every rotation made by AngleAxis.
  static constexpr fp degToRad = fp::FromRaw(1143);

  // All four components are 0, which is not the identity: a product with it is 0 again, though a
  // point turned by it stays where it is.
  constexpr QuaternionFix() = default;
  constexpr QuaternionFix(fp x, fp y, fp z, fp w) : x(x), y(y), z(z), w(w) {}
  constexpr QuaternionFix(const Vector3Fix& v, fp w) : x(v.x), y(v.y), z(v.z), w(w) {}

  constexpr Vector3Fix xyz() const { return {x, y, z}; }
  fp Length() const { return fixmath::Sqrt(x * x + y * y + z * z + w * w); }
  void Normalize() { *this = Normalize(*this); }
  // A quaternion of length 0 comes back as all zeros, because fp division by 0 gives 0.
  static QuaternionFix Normalize(const QuaternionFix& q);
  static QuaternionFix AngleAxis(fp degrees, const Vector3Fix& axis);

  QuaternionFix operator*(const QuaternionFix& other) const;
  Vector3Fix operator*(const Vector3Fix& point) const;
  constexpr bool operator==(const QuaternionFix&) const = default;

  Engine::Quaternion ToQuaternion() const { return {x.AsFloat(), y.AsFloat(), z.AsFloat(), w.AsFloat()}; }

  static const QuaternionFix identity;
};
inline constexpr QuaternionFix QuaternionFix::identity{fp::zero, fp::zero, fp::zero, fp::one};
