/*
 * Builds unit quaternions from an axis and an angle, chains them, and turns points with them, all
 * in fixed point, so the order of the single operations is part of the result.
 */
#include "cardbattle/sim/core/FixedVectors.h"

QuaternionFix QuaternionFix::Normalize(const QuaternionFix& q) {
  const fp scale = fp::one / q.Length();
  return {q.x * scale, q.y * scale, q.z * scale, q.w * scale};
}

QuaternionFix QuaternionFix::AngleAxis(fp degrees, const Vector3Fix& axis) {
  // Components below 1/256 in size square to 0, so a very short axis ends here too.
  if (axis.sqrMagnitude() == fp::_0) return identity;
  const fp halfAngle = degrees * degToRad * fp::_0_50;
  return Normalize({axis.normalized() * fixmath::Sin(halfAngle), fixmath::Cos(halfAngle)});
}

// The right-hand rotation acts first: (a * b) * p turns p by b, then by a, up to rounding.
QuaternionFix QuaternionFix::operator*(const QuaternionFix& b) const {
  return {x * b.w + w * b.x + y * b.z - z * b.y, y * b.w + w * b.y + z * b.x - x * b.z,
          z * b.w + w * b.z + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
}

// Each product rounds by itself, so the nine of them stay as they are.
Vector3Fix QuaternionFix::operator*(const Vector3Fix& p) const {
  const fp x2 = x * fp::_2, y2 = y * fp::_2, z2 = z * fp::_2;
  const fp xx = x * x2, yy = y * y2, zz = z * z2;
  const fp xy = x * y2, xz = x * z2, yz = y * z2;
  const fp wx = w * x2, wy = w * y2, wz = w * z2;
  // Expects a unit quaternion, since the length is not divided out.
  return {p.x * (fp::one - yy - zz) + p.y * (xy - wz) + p.z * (xz + wy),
          p.x * (xy + wz) + p.y * (fp::one - xx - zz) + p.z * (yz - wx),
          p.x * (xz - wy) + p.y * (yz + wx) + p.z * (fp::one - xx - yy)};
}
