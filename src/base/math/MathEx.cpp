/*
 * Collects helpers for text width, checksums, angles, circles, triangles and directions. Many of
 * them work on the ground plane, where the y of a Vector2 stands for the z of a Vector3. Overloads
 * that take loose numbers pack them into vectors and pass them on, and the CalDirection family
 * ends in CalDirectionEuler. Between calls the code keeps a table of rotations, which
 * GetQuaternion fills through InitAllQuat on first use; the random points draw on the engine's
 * shared generator.
 */
#include "base/math/MathEx.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>

#include "engine/values/Characters.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"

using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;

namespace MavoGame {
namespace {

// Sets the size of the rotation table and also the modulus and offset by which GetQuaternion finds
// an entry, so these have to change together.
constexpr int32_t kWidestAngle = 361;

Vector2 PointOnCircle(float radius, float radians) {
  return {radius * std::cos(radians), radius * std::sin(radians)};
}

// Returns a target angle, not a difference: from 350 to 10 gives 370, so that a plain
// interpolation turns 20 degrees forward. It corrects by one turn only, so the angles should be at
// most 540 apart. A way of exactly 180 is left alone.
template <class Number>
Number ShorterWay(Number from, Number to) {
  const Number way = to - from;
  if (way > 180) return to - 360;
  return way < -180 ? to + 360 : to;
}

}  // namespace

BetterList<Quaternion> MathEx::ms_AllAngleQuaternion;

int32_t MathEx::GetLength(std::string_view str) {
  int32_t length = 0;
  // ReadCharacter moves the position on, so the loop has no step of its own.
  for (size_t position = 0; position < str.size();) {
    const char32_t character = Engine::ReadCharacter(str, position);
    // Characters above 128 count double: "a" is 1 wide and "é" is 2.
    length += Engine::UnitsOf(character) * (character > 128 ? 2 : 1);
  }
  return length;
}

std::string MathEx::GetVector3Str(Vector3 pos) {
  return Engine::Format("{0}_{1}_{2}", pos.x, pos.y, pos.z);
}

uint32_t MathEx::GetCRC32(std::span<const uint8_t> bytes) {
  return static_cast<uint32_t>(crc32_z(0, bytes.data(), bytes.size()));
}

int32_t MathEx::GetMinRotateAngle(int32_t nOld, int32_t nNew) {
  return ShorterWay(nOld, nNew);
}

float MathEx::GetMinRotateAngle(float nOld, float nNew) {
  return ShorterWay(nOld, nNew);
}

int32_t MathEx::iWrap(int32_t val, int32_t hi) {
  if (hi == 0) return 0;
  // A negative value is lifted by hi first: -1 with 360 gives 359. -360 gives 360 here, which the
  // second remainder takes to 0. The 64 bits keep the sum from overflowing.
  const int64_t wide = val < 0 ? int64_t{hi} + int64_t{val} % hi : val;
  return static_cast<int32_t>(wide % hi);
}

float MathEx::FastDistance(float x, float y, float z, float x1, float y1, float z1) {
  return FastDistance(Vector3(x, y, z), Vector3(x1, y1, z1));
}

float MathEx::FastDistance(float x, float y, float x1, float y1) {
  return FastDistance(Vector2{x, y}, Vector2{x1, y1});
}

void MathEx::Rotate(Vector2& vPos, float fRad) {
  const float cosine = std::cos(fRad);
  const float sine = std::sin(fRad);
  // Both coordinates are computed before the assignment, so the second one still uses the old x.
  vPos = {cosine * vPos.x - sine * vPos.y, sine * vPos.x + cosine * vPos.y};
}

Vector2 MathEx::ComputeBallPos(Vector2& vCenter, float fR, float fRad) {
  // Moves the caller's centre as well as returning it, so repeated calls wander on. fR acts as a
  // diameter: 10 puts the point 5 away.
  return vCenter = vCenter + PointOnCircle(fR / 2, fRad);
}

Vector2 MathEx::ComputeBallPosAngle(Vector2 vCenter, float fR, float fAngle) {
  return vCenter + PointOnCircle(fR / 2, fAngle * Engine::kRadians);
}

Vector2 MathEx::ComputeBallPosAngle(float x, float z, float fR, float fAngle) {
  return ComputeBallPosAngle({x, z}, fR, fAngle);
}

Vector2 MathEx::ComputeBallPos(float x1, float y1, float x0, float y0, float fRad) {
  const Vector2 a{x1, y1};
  const Vector2 b{x0, y0};
  // The circle has the line between the two points as its diameter.
  return (a + b) / 2 + PointOnCircle(Vector2::Distance(a, b) / 2, fRad);
}

Vector2 MathEx::GetSphereRandomPoint(float fR, Vector2 vCenter) {
  return vCenter + Engine::Random::Shared().InUnitCircle() * fR;
}

Vector3 MathEx::GetSphereRandomPoint(float fR, Vector3 vCenter) {
  const Vector2 point = GetSphereRandomPoint(fR, Vector2{vCenter.x, vCenter.z});
  return {point.x, vCenter.y, point.y};
}

float MathEx::CalOvalY(float x, float a, float b) {
  // Solves x = a * cos(t) for t and returns b * sin(t), which for positive b is the upper half: x
  // = 3, a = 5, b = 3 gives 2.4. An x beyond a gives NaN.
  return std::sin(std::acos(x / a)) * b;
}

float MathEx::CalcCircleArea(Vector3 pos1, Vector3 pos2, Vector3 pos3) {
  // Sums cross products over x and z, so the result is the signed area of the triangle: (0, 0),
  // (1, 0), (0, 1) give 0.5, and the reverse order gives -0.5.
  const auto cross = [](Vector3 a, Vector3 b) { return a.x * b.z - a.z * b.x; };
  return 0.5f * (cross(pos1, pos2) + cross(pos2, pos3) + cross(pos3, pos1));
}

bool MathEx::GetParallelogramBoundPointByCenterRay(Vector3 a, Vector3 b, Vector3 center, Vector3 dir, Vector3& vCross) {
  Vector3 side;
  CalDirectionEuler(b.x, b.z, a.x, a.z, side);
  const float lengths = dir.Length() * side.Length();
  // Rounding can push the quotient slightly past 1, where acos would return NaN, hence the clamp.
  // Vectors of almost no length skip the division and count as parallel.
  const float angle = lengths < 1e-15f ? 0 : std::acos(std::clamp(Vector3::Dot(dir, side) / lengths, -1.0f, 1.0f));
  vCross = center + dir * (Vector3::Distance(a, b) / 2 / std::cos(angle));
  return true;
}

bool MathEx::SegmentsIntr(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3& vCross) {
  const Vector3 ab = b - a;
  const Vector3 cd = d - c;
  const float denominator = ab.z * cd.x - ab.x * cd.z;
  // Parallel segments end here, including those that lie on top of each other.
  if (denominator == 0) return false;
  const float x = ((c.z - a.z) * ab.x * cd.x + a.x * ab.z * cd.x - c.x * ab.x * cd.z) / denominator;
  const float z = -((c.x - a.x) * ab.z * cd.z + a.z * ab.x * cd.z - c.z * ab.z * cd.x) / denominator;
  const auto isOutside = [&](Vector3 from, Vector3 to) {
    // A positive product means that both ends lie on the same side of the point. An end that is
    // just touched gives 0 and counts as a hit.
    return (x - from.x) * (x - to.x) > 0 || (z - from.z) * (z - to.z) > 0;
  };
  if (isOutside(a, b) || isOutside(c, d)) return false;
  // Only x and z are written, and only for a hit; the caller's y stays.
  vCross.x = x;
  vCross.z = z;
  return true;
}

bool MathEx::PointInTriangle(Vector3 A, Vector3 B, Vector3 C, Vector3 P) {
  const Vector3 v0 = C - A;
  const Vector3 v1 = B - A;
  const Vector3 v2 = P - A;
  const float dot00 = Vector3::Dot(v0, v0);
  const float dot01 = Vector3::Dot(v0, v1);
  const float dot02 = Vector3::Dot(v0, v2);
  const float dot11 = Vector3::Dot(v1, v1);
  const float dot12 = Vector3::Dot(v1, v2);
  // Solves P - A = u * (C - A) + v * (B - A) by dot products. Points on an edge count as inside,
  // and a point off the plane is judged by its projection onto it.
  const float inverse = 1 / (dot00 * dot11 - dot01 * dot01);
  const float u = (dot11 * dot02 - dot01 * dot12) * inverse;
  const float v = (dot00 * dot12 - dot01 * dot02) * inverse;
  return u >= 0 && v >= 0 && u + v <= 1;
}

bool MathEx::IntersectTriangle(const Engine::Ray& orig, Vector3 v0, Vector3 v1, Vector3 v2, Vector3& vCross) {
  vCross = {};
  const Vector3 edge1 = v1 - v0;
  const Vector3 edge2 = v2 - v0;
  const Vector3 p = Vector3::Cross(orig.direction, edge2);
  const float side = Vector3::Dot(edge1, p);
  const float determinant = std::abs(side);
  // Refuses rays almost parallel to the triangle. The negated comparison refuses NaN too.
  if (!(determinant >= 0.0001f)) return false;
  // Swapping the difference for a negative side makes the triangle count from both faces.
  const Vector3 t = side > 0 ? orig.origin - v0 : v0 - orig.origin;
  const float u = Vector3::Dot(t, p);
  // u and v are still scaled by the determinant, so they are compared with it instead of 1, and
  // the division waits until a hit is certain.
  if (u < 0 || u > determinant) return false;
  const Vector3 q = Vector3::Cross(t, edge1);
  const float v = Vector3::Dot(orig.direction, q);
  if (v < 0 || u + v > determinant) return false;
  vCross = orig.At(Vector3::Dot(edge2, q) * (1 / determinant));
  return true;
}

void MathEx::InitAllQuat() {
  if (ms_AllAngleQuaternion.size > 0) return;
  // Holds the 722 angles from -361 to 360, so index i belongs to angle i - 361.
  for (int32_t angle = -kWidestAngle; angle < kWidestAngle; ++angle) {
    ms_AllAngleQuaternion.Add(Quaternion::AngleAxis(static_cast<float>(angle), Vector3::Up));
  }
}

Quaternion MathEx::GetQuaternion(int32_t iAngle) {
  InitAllQuat();
  // The remainder lies within -360..360, so the index stays within 1..721: 90 reads entry 451.
  return ms_AllAngleQuaternion[iAngle % kWidestAngle + kWidestAngle];
}

Engine::Matrix4 MathEx::GetYAxisMatrix(float angle) {
  const float radians = angle / 180 * Engine::kPi;
  Engine::Matrix4 matrix;
  matrix.m[0][0] = matrix.m[2][2] = std::cos(radians);
  matrix.m[0][2] = std::sin(radians);
  matrix.m[2][0] = -matrix.m[0][2];
  matrix.m[1][1] = 1;
  return matrix;
}

bool MathEx::CalDirectionEuler(float x, float z, float x1, float z1, Vector3& vDir) {
  // Points from (x1, z1) to (x, z), so the target comes first: (3, 4) seen from (0, 0) gives (0.6,
  // 0, 0.8).
  vDir = Vector3(x - x1, 0, z - z1).Normalized();
  return !(vDir == Vector3());
}

bool MathEx::CalDirection(float x, float z, float x1, float z1, Vector3& outqut) {
  return CalDirectionEuler(x, z, x1, z1, outqut);
}

bool MathEx::CalDirection(float x, float z, float x1, float z1, Quaternion& outqut) {
  Vector3 direction;
  return CalDirection(x, z, x1, z1, direction, outqut);
}

bool MathEx::CalDirection(float x, float z, float x1, float z1, Vector3& vDir, Quaternion& outqut) {
  const bool hasDirection = CalDirectionEuler(x, z, x1, z1, vDir);
  // Two equal points give no direction to look along, so the rotation falls back to the default
  // one and the result is false.
  outqut = hasDirection ? Quaternion::LookRotation(vDir) : Quaternion();
  return hasDirection;
}

}  // namespace MavoGame
