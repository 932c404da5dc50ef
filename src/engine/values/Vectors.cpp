/*
 * Holds the vector, colour, box and plane arithmetic that is not inline in the header. Vector2 and
 * Vector3 share templates for unit length, angle and stepping, so a change there affects both.
 * Small thresholds guard the divisions by a length, and input below them gets a defined result
 * instead of NaN. Angles are in degrees, except for the step that RotateTowards takes in radians.
 */
#include "engine/values/Vectors.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

// Compared with a squared distance, so vectors less than about 1e-5 apart count as equal. Such
// equality is not transitive: a == b and b == c don't imply a == c.
constexpr float kEqualBelow = 9.9999994e-11f;
constexpr float kNoLength = 1e-5f;
// Compared with a product of two lengths or with a squared length, not with a length itself.
constexpr float kNoAngle = 1e-15f;

float Between0And1(float value) {
  return std::clamp(value, 0.0f, 1.0f);
}

// What Vector2 and Vector3 have in common.
template <class Vector>
Vector Unit(Vector vector) {
  const float length = vector.Length();
  return length > kNoLength ? vector / length : Vector();
}

// For (1, 0) and (1, 1) the dot product 1 over the lengths 1.414 is 0.707, which gives 45 degrees.
// The clamp is needed because rounding can push the quotient past 1, where acos returns NaN.
template <class Vector>
float AngleBetween(Vector from, Vector to) {
  const float lengths = std::sqrt(from.SquaredLength() * to.SquaredLength());
  if (lengths < kNoAngle) return 0;
  return std::acos(std::clamp(Vector::Dot(from, to) / lengths, -1.0f, 1.0f)) * kDegrees;
}

template <class Vector>
Vector Towards(Vector from, Vector to, float most) {
  const Vector way = to - from;
  const float squared = way.SquaredLength();
  // Squaring drops the sign of `most`, hence the separate test: a negative step moves away from
  // the target and never arrives. From (0, 0) to (3, 4), a step of 2 gives (1.2, 1.6), and 5 or
  // more returns the target itself.
  if (squared == 0 || (most >= 0 && squared <= most * most)) return to;
  return from + way / std::sqrt(squared) * most;
}

}  // namespace

bool Vector2::operator==(const Vector2& other) const {
  return (*this - other).SquaredLength() < kEqualBelow;
}
float Vector2::Length() const {
  return std::sqrt(SquaredLength());
}
Vector2 Vector2::Normalized() const {
  return Unit(*this);
}
float Vector2::Angle(Vector2 from, Vector2 to) {
  return AngleBetween(from, to);
}
float Vector2::SignedAngle(Vector2 from, Vector2 to) {
  const float angle = AngleBetween(from, to);
  // The sign comes from the z part of the cross product: (1, 0) to (0, 1) is +90, the reverse -90.
  // Opposite directions give 0 there and so +180.
  return from.x * to.y - from.y * to.x < 0 ? -angle : angle;
}
Vector2 Vector2::Lerp(Vector2 a, Vector2 b, float t) {
  return a + (b - a) * Between0And1(t);
}
Vector2 Vector2::MoveTowards(Vector2 from, Vector2 to, float most) {
  return Towards(from, to, most);
}

// Constant arguments to a constexpr constructor make these ready before any dynamic
// initialisation, so other static objects may use them.
const Vector3 Vector3::Zero(0, 0, 0), Vector3::One(1, 1, 1), Vector3::Forward(0, 0, 1), Vector3::Up(0, 1, 0),
    Vector3::Right(1, 0, 0);

bool Vector3::operator==(const Vector3& other) const {
  return (*this - other).SquaredLength() < kEqualBelow;
}
float Vector3::Length() const {
  return std::sqrt(SquaredLength());
}
Vector3 Vector3::Normalized() const {
  return Unit(*this);
}
// Swapping the arguments flips the result: Right and Up give Forward, Up and Right its negative.
Vector3 Vector3::Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
float Vector3::Angle(Vector3 from, Vector3 to) {
  return AngleBetween(from, to);
}
float Vector3::SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
  const float angle = AngleBetween(from, to);
  // Just the side of the axis counts; the angle is not measured in the plane across it. Forward to
  // Right around Up is +90.
  return Dot(axis, Cross(from, to)) < 0 ? -angle : angle;
}
Vector3 Vector3::Lerp(Vector3 a, Vector3 b, float t) {
  return LerpUnclamped(a, b, Between0And1(t));
}
Vector3 Vector3::LerpUnclamped(Vector3 a, Vector3 b, float t) {
  return a + (b - a) * t;
}
Vector3 Vector3::MoveTowards(Vector3 from, Vector3 to, float most) {
  return Towards(from, to, most);
}

Vector3 Vector3::RotateTowards(Vector3 from, Vector3 to, float mostRadians, float mostLength) {
  const float fromLength = from.Length(), toLength = to.Length();
  // Without a direction on either side there is nothing to turn, so the vector moves like a point.
  if (fromLength <= kNoLength || toLength <= kNoLength) return Towards(from, to, mostLength);
  const float angle = Angle(from, to) * kRadians;
  const float length = fromLength + std::clamp(toLength - fromLength, -std::abs(mostLength), std::abs(mostLength));
  // The target's direction is within reach, so only the length may lag behind. Testing for 0 also
  // protects the division below when the step is negative.
  if (angle <= mostRadians || angle == 0) return length == toLength ? to : to / toLength * length;
  // A negative step turns away, as far as the opposite direction.
  const float turn = std::max(mostRadians, angle - kPi) / angle;
  // The turn is a share of the whole angle: a step of 30 degrees out of 90 is 1/3 of the way from
  // no rotation to the full one. Direction and length are applied separately, so the turn doesn't
  // alter the length.
  return Quaternion::SlerpUnclamped({}, Quaternion::FromTo(from, to), turn) * (from / fromLength) * length;
}

// `onto` may have any length, as dividing by its square cancels it: (3, 4, 0) onto (2, 0, 0) is 6
// / 4 times (2, 0, 0), or (3, 0, 0).
Vector3 Vector3::Project(Vector3 vector, Vector3 onto) {
  const float squared = onto.SquaredLength();
  return squared < kNoAngle ? Vector3() : onto * (Dot(vector, onto) / squared);
}

bool Vector4::operator==(const Vector4& other) const {
  const Vector4 d = *this - other;
  return d.x * d.x + d.y * d.y + d.z * d.z + d.w * d.w < kEqualBelow;
}

const Colour Colour::White(1, 1, 1), Colour::Black(0, 0, 0), Colour::Red(1, 0, 0), Colour::Green(0, 1, 0),
    Colour::Blue(0, 0, 1), Colour::Yellow(1, 0.92156863f, 0.015686275f), Colour::Grey(0.5f, 0.5f, 0.5f),
    Colour::Clear(0, 0, 0, 0);

bool Colour::operator==(const Colour& other) const {
  return Vector4{r, g, b, a} == Vector4{other.r, other.g, other.b, other.a};
}
Colour Colour::Lerp(const Colour& a, const Colour& b, float t) {
  return a + (b - a) * Between0And1(t);
}

namespace {
// Adding 0.5 before the truncating cast rounds: 0.5 becomes 128. Channels above 1 end at 255.
uint8_t ToByte(float part) {
  // The comparison also sends NaN to 0.
  return part > 0 ? static_cast<uint8_t>(std::min(part, 1.0f) * 255 + 0.5f) : 0;
}
}  // namespace

Colour32::Colour32(const Colour& colour)
    : r(ToByte(colour.r)), g(ToByte(colour.g)), b(ToByte(colour.b)), a(ToByte(colour.a)) {}
Colour32::operator Colour() const {
  return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
}

// The comparisons are strict, so rectangles that merely share an edge don't overlap.
bool Rectangle::Overlaps(const Rectangle& other) const {
  return x < other.x + other.width && other.x < x + width && y < other.y + other.height && other.y < y + height;
}

// A default box is a point at the origin, so growing one keeps the origin inside. Start from the
// first point instead.
void Bounds::Include(Vector3 point) {
  Include(Bounds{point, {}});
}
void Bounds::Include(const Bounds& other) {
  const Vector3 a = Min(), b = other.Min(), c = Max(), d = other.Max();
  *this = FromMinMax({std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)},
                     {std::max(c.x, d.x), std::max(c.y, d.y), std::max(c.z, d.z)});
}
// Points on any face count as inside, unlike Rectangle::Contains, which leaves out the far edges.
bool Bounds::Contains(Vector3 point) const {
  return Intersects(Bounds{point, {}});
}
bool Bounds::Intersects(const Bounds& other) const {
  const Vector3 a = Min(), b = other.Min(), c = Max(), d = other.Max();
  return a.x <= d.x && b.x <= c.x && a.y <= d.y && b.y <= c.y && a.z <= d.z && b.z <= c.z;
}

bool Plane::Hit(const Ray& ray, float& along) const {
  const float slope = Vector3::Dot(normal, ray.direction);
  // The result counts in lengths of the direction, as Ray::At expects. From (0, 5, 0) along (0,
  // -1, 0) to the plane y = 0 it is -5 / -1 = 5. A nearly parallel ray gets 0 and reports no hit,
  // as does one that starts on the plane.
  along = std::abs(slope) < 1e-6f ? 0 : -(Vector3::Dot(normal, ray.origin) + distance) / slope;
  return along > 0;
}

}  // namespace Engine
