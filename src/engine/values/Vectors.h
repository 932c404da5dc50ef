#pragma once

#include <array>
#include <cstdint>

// Vectors and their relatives, in single precision, each result stored before the next step computes with it.
// y is up. An angle a about y rotates (0, 0, 1) to (sin a, 0, cos a); Euler angles are degrees and rotate about z
// first, then x, then y. Equal means: the sum of squared differences is below 9.9999994e-11.
namespace Engine {

constexpr float kPi = 3.14159274f;
constexpr float kDegrees = 57.29578f;      // per radian
constexpr float kRadians = 0.0174532924f;  // per degree

// Two numbers: a point, a direction or a size.
struct Vector2 {
  float x = 0, y = 0;

  Vector2 operator+(Vector2 other) const { return {x + other.x, y + other.y}; }
  Vector2 operator-(Vector2 other) const { return {x - other.x, y - other.y}; }
  Vector2 operator-() const { return {-x, -y}; }
  Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
  Vector2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
  bool operator==(const Vector2& other) const;

  // The vector's length.
  float Length() const;
  // The square of the length, which is quicker to compare.
  float SquaredLength() const { return x * x + y * y; }
  Vector2 Normalized() const;  // the zero vector at a length of 1e-5 or less
  // The dot product: above 0 when both point the same way, 0 at a right angle.
  static float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
  // The distance between two points.
  static float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
  static float Angle(Vector2 from, Vector2 to);        // degrees, 0 to 180
  static float SignedAngle(Vector2 from, Vector2 to);  // degrees, positive anticlockwise
  static Vector2 Lerp(Vector2 a, Vector2 b, float t);  // t is clamped to 0..1
  // A step from one point toward another, by `most` at most.
  static Vector2 MoveTowards(Vector2 from, Vector2 to, float most);
};

// Three numbers: a point, a direction or a scale. y is up, and z points away from the camera.
struct Vector3 {
  float x = 0, y = 0, z = 0;

  Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {}
  explicit operator Vector2() const { return {x, y}; }

  Vector3 operator+(Vector3 other) const { return {x + other.x, y + other.y, z + other.z}; }
  Vector3 operator-(Vector3 other) const { return {x - other.x, y - other.y, z - other.z}; }
  Vector3 operator-() const { return {-x, -y, -z}; }
  Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
  Vector3 operator/(float divisor) const { return {x / divisor, y / divisor, z / divisor}; }
  Vector3& operator+=(Vector3 other) { return *this = *this + other; }
  Vector3& operator-=(Vector3 other) { return *this = *this - other; }
  bool operator==(const Vector3& other) const;

  // The vector's length.
  float Length() const;
  // The square of the length, which is quicker to compare.
  float SquaredLength() const { return x * x + y * y + z * z; }
  // The same direction with the length 1; the zero vector when it has none.
  Vector3 Normalized() const;
  // The dot product: above 0 when both point the same way, 0 at a right angle.
  static float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  // The cross product: a vector at right angles to both.
  static Vector3 Cross(Vector3 a, Vector3 b);
  // The product of each pair of numbers.
  static Vector3 Scale(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  // The distance between two points.
  static float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
  // The angle between two directions in degrees, from 0 to 180.
  static float Angle(Vector3 from, Vector3 to);
  // The angle between two directions in degrees around an axis, from -180 to 180.
  static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
  // The point at the share `t` (0 to 1) of the way from one to the other.
  static Vector3 Lerp(Vector3 a, Vector3 b, float t);
  // The point at the share `t` of the way from one to the other, also beyond both.
  static Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t);
  // A step from one point toward another, by `most` at most. The last one lands exactly on the target.
  static Vector3 MoveTowards(Vector3 from, Vector3 to, float most);
  // A direction turned toward another by so many radians at most, with a length that changes by so much at most.
  static Vector3 RotateTowards(Vector3 from, Vector3 to, float mostRadians, float mostLength);
  // The part of a vector that runs along another one.
  static Vector3 Project(Vector3 vector, Vector3 onto);

  // (0, 0, 0), (1, 1, 1), (0, 0, 1), (0, 1, 0) and (1, 0, 0).
  static const Vector3 Zero, One, Forward, Up, Right;
};

// Four numbers, as shaders read them.
struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;
  Vector4 operator+(Vector4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
  Vector4 operator-(Vector4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
  Vector4 operator*(float f) const { return {x * f, y * f, z * f, w * f}; }
  bool operator==(const Vector4& other) const;
};

// A rotation. FromEuler makes one from degrees; the product of two turns by the right one first.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  Quaternion operator*(const Quaternion& other) const;
  Vector3 operator*(Vector3 point) const;
  bool operator==(const Quaternion& other) const;  // the same rotation, within a rounding error

  // The rotation back.
  Quaternion Inverse() const;
  // The same rotation without the rounding errors of many products.
  Quaternion Normalized() const;
  Vector3 Euler() const;  // degrees, 0 to 360
  // The rotation by these degrees around x, y and z.
  static Quaternion FromEuler(Vector3 degrees);
  // The rotation by so many degrees around an axis.
  static Quaternion AngleAxis(float degrees, Vector3 axis);
  // The rotation that turns one direction into another.
  static Quaternion FromTo(Vector3 from, Vector3 to);
  // The rotation whose z axis points forward, with its y axis as near to `up` as can be.
  static Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
  // The angle between two rotations in degrees.
  static float Angle(const Quaternion& a, const Quaternion& b);
  // The rotation at the share `t` (0 to 1) of the way from one to the other, at an even pace.
  static Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
  static Quaternion SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t);
  // The rotation at the share `t` (0 to 1) of the way from one to the other; quicker and less even than Slerp.
  static Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t);
  // A rotation turned toward another by so many degrees at most.
  static Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float mostDegrees);
};

// Colour channels from 0 to 1; HDR colours may exceed that.
struct Colour {
  // Red, green, blue and alpha, from 0 to 1. An alpha of 0 is invisible.
  float r = 0, g = 0, b = 0, a = 0;
  constexpr Colour() = default;
  constexpr Colour(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
  Colour operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
  Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  Colour operator+(const Colour& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  Colour operator-(const Colour& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
  bool operator==(const Colour& other) const;
  // The colour at the share `t` (0 to 1) of the way from one to the other.
  static Colour Lerp(const Colour& a, const Colour& b, float t);
  static const Colour White, Black, Red, Green, Blue, Yellow, Grey, Clear;
};

// A colour whose parts go from 0 to 255.
struct Colour32 {
  uint8_t r = 0, g = 0, b = 0, a = 0;
  Colour32() = default;
  constexpr Colour32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
  Colour32(const Colour& colour);  // clamp(v) × 255, halves up
  operator Colour() const;
  bool operator==(const Colour32&) const = default;
};

// A rectangle, by its corner with the least coordinates and its size. That is the lower left corner, but the upper left
// one where y counts downwards, as for Gui and WebView.frame.
struct Rectangle {
  float x = 0, y = 0, width = 0, height = 0;
  // The corner with the least coordinates.
  Vector2 Min() const { return {x, y}; }
  // The corner with the greatest coordinates.
  Vector2 Max() const { return {x + width, y + height}; }
  // Width and height.
  Vector2 Size() const { return {width, height}; }
  // The middle.
  Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
  // Whether the point lies inside.
  bool Contains(Vector2 point) const {
    return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
  }
  // Whether the two share some area.
  bool Overlaps(const Rectangle& other) const;
  bool operator==(const Rectangle&) const = default;
  static Rectangle FromMinMax(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
};

// A box whose edges are parallel to the axes.
struct Bounds {
  // The middle of the box.
  Vector3 centre;
  // Half the size.
  Vector3 extents;
  // The corner with the least coordinates.
  Vector3 Min() const { return centre - extents; }
  // The corner with the greatest coordinates.
  Vector3 Max() const { return centre + extents; }
  // The lengths of the edges.
  Vector3 Size() const { return extents * 2; }
  // Grows the box until it holds the point.
  void Include(Vector3 point);
  // Grows the box until it holds the other one.
  void Include(const Bounds& other);
  // Whether the point lies inside.
  bool Contains(Vector3 point) const;
  // Whether the two overlap or touch.
  bool Intersects(const Bounds& other) const;
  static Bounds FromMinMax(Vector3 min, Vector3 max) { return {(min + max) / 2, (max - min) / 2}; }
};

// Moves, turns and scales points, or projects them; a product does so by the right one first.
struct Matrix4 {
  std::array<std::array<float, 4>, 4> m{};  // by row and column; points are column vectors
  static Matrix4 Identity();
  static Matrix4 Transform(Vector3 position, const Quaternion& rotation, Vector3 scale);
  Matrix4 operator*(const Matrix4& other) const;
  Vector4 operator*(const Vector4& column) const;
  Vector3 Point(Vector3 point) const;  // with the perspective division
  Vector3 Direction(Vector3 direction) const;
  Matrix4 Inverse() const;  // 0 along an axis whose scale is 0, never NaN
  Matrix4 Transposed() const;
};

// A line that begins at a point and has a direction.
struct Ray {
  // Where the ray begins, and where it points to.
  Vector3 origin, direction;
  // The point at a distance from the origin, counted in lengths of the direction.
  Vector3 At(float distance) const { return origin + direction * distance; }
};

// A plane in space.
struct Plane {
  Vector3 normal;
  float distance = 0;  // normal · point + distance = 0
  Plane() = default;
  Plane(Vector3 normal, Vector3 point) : normal(normal.Normalized()), distance(-Vector3::Dot(this->normal, point)) {}
  // False when the ray is parallel to the plane or points away from it; the distance is set in both cases.
  bool Hit(const Ray& ray, float& along) const;
};

}  // namespace Engine
