/*
 * Quaternion arithmetic, with unit quaternions standing for rotations and angles passed in and out
 * in degrees. The constructing functions build on AngleAxis, or on axes turned into a quaternion,
 * and Euler reads back the angles that FromEuler takes. Angle, the short-way sign and the weighted
 * sum in Mix carry the interpolations, and RotateTowards turns a limit in degrees into a fraction
 * for SlerpUnclamped. Nothing is stored between calls.
 */
#include <algorithm>
#include <cmath>

#include "engine/values/Vectors.h"

// Quaternions.
namespace Engine {

namespace {

float Dot(const Quaternion& a, const Quaternion& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

// a × s + b × t, normalised.
Quaternion Mix(const Quaternion& a, float s, const Quaternion& b, float t) {
  return Quaternion{a.x * s + b.x * t, a.y * s + b.y * t, a.z * s + b.z * t, a.w * s + b.w * t}.Normalized();
}

// The rotation that has the three given directions as its axes.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
  // Each branch divides by four times one component, chosen so that it is not close to zero.
  // Unmoved axes have a trace of 3, so s is 4 and w is 1.
  const float trace = right.x + up.y + forward.z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
  }
  // A half turn about x has the diagonal 1, -1, -1: the trace is -1, s becomes 4 and x becomes 1,
  // while w would have been a zero divisor.
  if (right.x >= up.y && right.x >= forward.z) {
    const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
    return {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
  }
  if (up.y >= forward.z) {
    const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
    return {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
  }
  const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
  return {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
}

// Degrees from 0 to 360. An angle that is just below 360 through rounding becomes 0.
float ToDegrees(float radians) {
  constexpr float kNoise = 1e-3f;
  const float degrees = radians * kDegrees;
  if (std::abs(degrees) < 1e-12f || (degrees < 0 && degrees > -kNoise)) return 0;
  // The arc tangent gives -180 to 180, so adding one turn is enough: -90 becomes 270.
  return degrees < 0 ? degrees + 360 : degrees;
}

}  // namespace

// The right operand is applied first, so the order of the factors matters.
Quaternion Quaternion::operator*(const Quaternion& o) const {
  return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
          w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

// Expands q × point × inverse of q into two cross products. This holds for unit length only;
// another length would distort the point.
Vector3 Quaternion::operator*(Vector3 point) const {
  const Vector3 axis(x, y, z);
  const Vector3 twice = Vector3::Cross(axis, point) * 2;
  return point + twice * w + Vector3::Cross(axis, twice);
}

bool Quaternion::operator==(const Quaternion& other) const {
  // q and -q are the same rotation.
  const float sign = Dot(*this, other) < 0 ? -1 : 1;
  return Vector4{x, y, z, w} == Vector4{other.x, other.y, other.z, other.w} * sign;
}

// Flipping the axis inverts a unit quaternion; the length is not divided out.
Quaternion Quaternion::Inverse() const {
  return {-x, -y, -z, w};
}

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(Dot(*this, *this));
  // Written as a negation so that a NaN length also ends here.
  if (!(length > 1e-12f)) return {};
  return {x / length, y / length, z / length, w / length};
}

Vector3 Quaternion::Euler() const {
  // Elements of the rotation matrix: z is applied first, then x, then y.
  const float sinX = 2 * (w * x - y * z);
  // sinX grows with the squared length, so the limit is scaled alike. It is reached about 0.06
  // degrees from the vertical.
  const float squared = Dot(*this, *this);
  if (std::abs(sinX) > 0.9999995f * squared) {
    // Gimbal lock: looking straight up or down, y and z rotate about one axis, so all of it is reported as y.
    const float y2 = std::atan2(2 * (w * y - x * z), w * w + x * x - y * y - z * z);
    return {ToDegrees(sinX > 0 ? kPi / 2 : -kPi / 2), ToDegrees(y2), 0};
  }
  const float sinZ = 2 * (x * y + w * z), cosZ = w * w - x * x + y * y - z * z;
  return {ToDegrees(std::atan2(sinX, std::sqrt(sinZ * sinZ + cosZ * cosZ))),
          ToDegrees(std::atan2(2 * (x * z + w * y), w * w - x * x - y * y + z * z)), ToDegrees(std::atan2(sinZ, cosZ))};
}

// Euler takes apart exactly this product, so a change of order here has to be made there too.
Quaternion Quaternion::FromEuler(Vector3 degrees) {
  return AngleAxis(degrees.y, Vector3::Up) * AngleAxis(degrees.x, Vector3::Right) *
         AngleAxis(degrees.z, Vector3::Forward);
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
  const float length = axis.Length();
  if (!(length > 1e-12f)) return {};
  // A quaternion holds half the angle: 90 degrees about Up gives y and w of about 0.7071.
  const float half = degrees * kRadians / 2;
  const Vector3 part = axis / length * std::sin(half);
  return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
  from = from.Normalized();
  to = to.Normalized();
  const Vector3 cross = Vector3::Cross(from, to);
  const float cosine = Vector3::Dot(from, to);
  // The cross product and 1 + cosine are in the ratio of the half angle's sine and cosine, so no
  // trigonometry is needed. Both fade to zero as the directions become opposite, hence the limit.
  if (cosine > -0.999999f) return Quaternion{cross.x, cross.y, cross.z, 1 + cosine}.Normalized();
  // Opposite directions: 180 degrees about any perpendicular axis.
  const Vector3 across = Vector3::Cross(Vector3::Right, from);
  // The first cross product vanishes when the direction lies along Right, and then Up serves
  // instead.
  return AngleAxis(180, across.SquaredLength() > 1e-6f ? across : Vector3::Cross(Vector3::Up, from));
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
  forward = forward.Normalized();
  if (forward.SquaredLength() == 0) return {};
  const Vector3 right = Vector3::Cross(up, forward).Normalized();
  // With up parallel to forward there is no sideways direction, so the shortest turn is taken.
  if (right.SquaredLength() == 0) return FromTo(Vector3::Forward, forward);
  return FromAxes(right, Vector3::Cross(forward, right), forward).Normalized();
}

float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
  // By the arc tangent, because the arc cosine loses small angles in single precision.
  const Quaternion between = a.Inverse() * b;
  // The absolute value makes q and -q count as one rotation, which keeps the result between 0 and
  // 180.
  return 2 * std::atan2(Vector3(between.x, between.y, between.z).Length(), std::abs(between.w)) * kDegrees;
}

Quaternion Quaternion::Slerp(const Quaternion& a, const Quaternion& b, float t) {
  return SlerpUnclamped(a, b, std::clamp(t, 0.0f, 1.0f));
}

Quaternion Quaternion::SlerpUnclamped(const Quaternion& a, const Quaternion& b, float t) {
  const float sign = Dot(a, b) < 0 ? -1 : 1;  // the short way
  const float angle = Angle(a, b) * kRadians / 2;
  // For nearly equal rotations the sine below would be a divisor close to zero; the linear mix is
  // practically the same there.
  if (angle < 1e-4f) return Mix(a, 1 - t, b, t * sign);
  const float sine = std::sin(angle);
  // Halfway through a 90 degree turn, angle is 45 degrees and both weights are 0.3827 / 0.7071,
  // about 0.541.
  return Mix(a, std::sin((1 - t) * angle) / sine, b, std::sin(t * angle) / sine * sign);
}

Quaternion Quaternion::Lerp(const Quaternion& a, const Quaternion& b, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  // Cheaper than Slerp but uneven in speed: a quarter of a 90 degree turn comes out as about 21.6
  // degrees, not 22.5.
  return Mix(a, 1 - t, b, Dot(a, b) < 0 ? -t : t);
}

Quaternion Quaternion::RotateTowards(const Quaternion& from, const Quaternion& to, float mostDegrees) {
  const float angle = Angle(from, to);
  // With 90 degrees to go and 30 allowed, the fraction is 1/3. The test for zero prevents a
  // division by zero when mostDegrees is negative.
  return angle <= mostDegrees || angle == 0 ? to : SlerpUnclamped(from, to, mostDegrees / angle);
}

}  // namespace Engine
