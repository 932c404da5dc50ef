/*
 * Computes angles, containment in triangles, hits on the edges of quadrilaterals and the
 * directions that follow from a hit. The formulas that exist for fixed-point and for float numbers
 * are written once in a template, which takes its operations from one of two arithmetic structs;
 * the public functions pass their arguments on to the matching form. The edge that a collision
 * test reports is the barrierDir that the bounce and slide functions expect. The triangle test
 * always runs in float.
 */
#include "fightgame/sim/map/CAlgo.h"

#include <array>

#include "base/math/PortableMath.h"
#include "engine/values/Numbers.h"

namespace MavoGame {
namespace {

// The two kinds of arithmetic, so that each helper is written once.
struct FixedArithmetic {
  using Number = int64_t;
  using Vector = Vector2d;
  static constexpr Number kOne = FixedMath::One;

  static Number Of(float value) { return FixedMath::Create(value); }
  static float ToFloat(Number a) { return FixedMath::ToFloat(a); }
  static Number Mul(Number a, Number b) { return FixedMath::Mul(a, b); }
  static Number Div(Number a, Number b) { return FixedMath::Div(a, b); }
  static Number Root(Number a) { return a > 0 ? FixedMath::Sqrt(a) : 0; }
  static int32_t Degrees(float radians) { return FixedMath::ToInt(Div(Of(radians * 180), FixedMath::Pi)); }
};

struct FloatArithmetic {
  using Number = float;
  using Vector = Engine::Vector2;
  static constexpr Number kOne = 1;

  static Number Of(float value) { return value; }
  static float ToFloat(Number a) { return a; }
  static Number Mul(Number a, Number b) { return a * b; }
  // A zero divisor gives 0, so an edge without length has a zero unit vector in Bounce and not
  // NaN.
  static Number Div(Number a, Number b) { return b == 0 ? 0 : a / b; }
  static Number Root(Number a) { return Portable::Root(a); }
  static int32_t Degrees(float radians) { return Engine::ToInteger(radians * 180 / Engine::kPi); }
};

// The using lines are needed because a template does not find unqualified names in a base that
// depends on its parameter.
template <class Arithmetic>
struct PlaneGeometry : Arithmetic {
  using Arithmetic::Div, Arithmetic::kOne, Arithmetic::Mul, Arithmetic::Of, Arithmetic::Root;
  using typename Arithmetic::Number;
  using typename Arithmetic::Vector;

  static Number Dot(Vector a, Vector b) { return Mul(a.x, b.x) + Mul(a.y, b.y); }
  static Number Cross(Vector a, Vector b) { return Mul(a.x, b.y) - Mul(a.y, b.x); }

  static int32_t Angle(Vector line, Vector dir) {
    // One root of the product of both squared lengths gives the product of the lengths: 25 and 4
    // give 10. It is 0 when either vector is zero.
    const Number lengths = Root(Mul(Dot(dir, dir), Dot(line, line)));
    if (lengths == 0) return 0;
    const Number cosine = Div(Dot(dir, line), lengths);
    // Rounding can carry the cosine past 1 or -1, where the arc cosine is not defined, so both
    // ends are settled first.
    if (cosine >= kOne) return 0;
    if (cosine <= -kOne) return 360;
    return Arithmetic::Degrees(static_cast<float>(Portable::ArcCosine(Arithmetic::ToFloat(cosine))));
  }

  // Solves pos + s * dir = corner + t * edge for each edge. From (0, 0) with dir (4, 0), the edge
  // (0, 2) at corner (2, -1) has the determinant 8 and gives s = 4 / 8 and t = 4 / 8, a hit
  // halfway. The corners must go around the quadrilateral in order, and dir must have the length
  // of the whole move. Without a hit nearestEdge keeps its value.
  static bool HitsEdge(const std::array<Vector, 4>& corners, Vector pos, Vector dir, Vector& nearestEdge) {
    const Number smallest = Of(0.001f);
    // Only hits before the end of the segment count, and of two equally near edges the first wins.
    Number best = kOne;
    for (size_t index = 0; index < corners.size(); ++index) {
      const Vector edge = corners[(index + 1) % corners.size()] - corners[index];
      const Vector toCorner = corners[index] - pos;
      Number determinant = Cross(dir, edge);
      // Nearly parallel lines would divide by almost zero.
      if (determinant > -smallest && determinant < smallest) determinant = smallest;
      Number alongSegment = Div(Cross(toCorner, edge), determinant);
      const Number alongEdge = Div(Cross(toCorner, dir), determinant);
      // Who stands a hair inside the edge is stopped by it too.
      if (alongSegment > Of(-0.1f) && alongSegment < 0) alongSegment = 0;
      if (alongSegment >= 0 && alongSegment < best && alongEdge >= 0 && alongEdge <= kOne) {
        nearestEdge = edge;
        best = alongSegment;
      }
    }
    return best < kOne;
  }

  // Keeps the part of dir along the edge and reverses the part across it: (3, -4) on the edge (5,
  // 0) gives 2 * 3 * (1, 0) - (3, -4) = (3, 4). Which way the edge points makes no difference.
  static Vector Bounce(Vector dir, Vector edge) {
    const Number length = Root(Dot(edge, edge));
    const Vector unit{Div(edge.x, length), Div(edge.y, length)};
    return unit * (2 * Dot(dir, unit)) - dir;
  }

  // The result has the length of the edge, not of dir: dir (1, -1) on the edge (-6, 0) gives (6,
  // 0).
  static Vector Slide(Vector dir, Vector edge) { return Dot(dir, edge) >= 0 ? edge : Vector() - edge; }
};

using FixedGeometry = PlaneGeometry<FixedArithmetic>;
using FloatGeometry = PlaneGeometry<FloatArithmetic>;

// A triangle without area gives NaN, and so contains nothing.
bool TriangleContains(Engine::Vector2 p1, Engine::Vector2 p2, Engine::Vector2 p3, Engine::Vector2 pos) {
  const auto dot = Engine::Vector2::Dot;
  const Engine::Vector2 e0 = p2 - p1, e1 = p3 - p1, e2 = pos - p1;
  const float d00 = dot(e0, e0), d01 = dot(e0, e1), d11 = dot(e1, e1), d20 = dot(e2, e0), d21 = dot(e2, e1);
  // Solves pos = p1 + u * e1 + v * e0. For the corners (0, 0), (4, 0), (0, 4) and the position (1,
  // 2), u is 0.5 and v is 0.25; their sum is at most 1, so it lies inside.
  const float inverse = 1 / (d11 * d00 - d01 * d01);
  const float u = (d00 * d21 - d01 * d20) * inverse;
  const float v = (d11 * d20 - d01 * d21) * inverse;
  return u >= 0 && u <= 1 && v >= 0 && v <= 1 && u + v <= 1;
}

}  // namespace

Vector2d CAlgo::CalcDir(Vector2d dir) {
  int64_t length = 0;
  dir.Normalize(length);
  return length < 1 ? Vector2d::zero : dir;
}

int32_t CAlgo::angle(Vector2d cur, Vector2d tar, int64_t dirX, int64_t dirY) {
  return FixedGeometry::Angle(tar - cur, {dirX, dirY});
}

int32_t CAlgo::angle(Vector2 cur, Vector2 tar, float dirX, float dirY) {
  return FloatGeometry::Angle(tar - cur, {dirX, dirY});
}

int32_t CAlgo::angle(float s1_x, float, float s1_z, float dir_x, float dir_y) {
  const auto bearing = static_cast<float>(Portable::ArcTangent(s1_z - dir_y, s1_x - dir_x));
  // A full turn counts 720 here, so a bearing of a quarter turn gives 180.
  const int32_t doubled = Engine::ToInteger(bearing * 360 / 3.14159f);
  return doubled < 0 ? -doubled : doubled;
}

bool CAlgo::isContain(Vector2d p1, Vector2d p2, Vector2d p3, Vector2d pos) {
  return TriangleContains(p1.ToVector2(), p2.ToVector2(), p3.ToVector2(), pos.ToVector2());
}

bool CAlgo::isContain(float p1_x, float p1_y, float p2_x, float p2_y, float p3_x, float p3_y, float pos_x,
                      float pos_y) {
  return TriangleContains({p1_x, p1_y}, {p2_x, p2_y}, {p3_x, p3_y}, {pos_x, pos_y});
}

bool CAlgo::isCollision(Vector2d p1, Vector2d p2, Vector2d p3, Vector2d p4, Vector2d pos, Vector2d dir,
                        Vector2d& outP5) {
  return FixedGeometry::HitsEdge({p1, p2, p3, p4}, pos, dir, outP5);
}

bool CAlgo::isCollision(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2 pos, Vector2 dir, Vector2& outP5) {
  return FloatGeometry::HitsEdge({p1, p2, p3, p4}, pos, dir, outP5);
}

Vector2d CAlgo::caclCollisionDir(Vector2d dir, Vector2d barrierDir) {
  return FixedGeometry::Bounce(dir, barrierDir);
}

Engine::Vector2 CAlgo::caclCollisionDir(Vector2 dir, Vector2 barrierDir) {
  return FloatGeometry::Bounce(dir, barrierDir);
}

Vector2d CAlgo::caclCollisionDirMove(Vector2d dir, Vector2d barrierDir) {
  return FixedGeometry::Slide(dir, barrierDir);
}

Engine::Vector2 CAlgo::caclCollisionDirMove(Vector2 dir, Vector2 barrierDir) {
  return FloatGeometry::Slide(dir, barrierDir);
}

float CAlgo::DistanceSq(float pos_x, float pos_y, float tar_x, float tar_y) {
  // Distance already gives the square, 25 for the sides 3 and 4, so its root is the distance, 5.
  return Portable::Root(Distance(pos_x, pos_y, tar_x, tar_y));
}

float CAlgo::AngleBetween(Vector2d a, Vector2d b) {
  return a.Magnitude() == 0 || b.Magnitude() == 0 ? 0 : a.Angle(b);
}

Vector2d CAlgo::TurnOffset(Engine::Vector3 offset, Vector2d facing) {
  const Vector2 forward = facing.ToVector2();
  const float length = Portable::Root(forward.SquaredLength());
  float degrees = length < 1e-15f ? 0 : static_cast<float>(Portable::ArcCosine(forward.y / length)) * Engine::kDegrees;
  // The arc cosine knows only 0 to 180 degrees from the y axis, so a facing with negative x is
  // mirrored: (-1, 0) gives 90 and becomes 270.
  if (forward.x < 0) degrees = 360 - degrees;
  const auto sine = static_cast<float>(Portable::Sine(degrees * Engine::kRadians));
  const auto cosine = static_cast<float>(Portable::Cosine(degrees * Engine::kRadians));
  // Turns clockwise from y: with the facing (1, 0), which is 90 degrees, an offset of 2 ahead
  // becomes (2, 0).
  return {offset.x * cosine + offset.z * sine, -offset.x * sine + offset.z * cosine};
}

Quad Quad::Along(Vector2d start, Vector2d end, Vector2d dir, int64_t halfWidth) {
  // The corners come in pairs, at the start and then at the end. So pos2 and pos3 lie on a
  // diagonal, and the two triangles of Contains cover the whole rectangle. This is not the order
  // around it that isCollision needs.
  const Vector2d side = (dir * halfWidth).rotatedLeft();
  return {start + side, start - side, end + side, end - side};
}

}  // namespace MavoGame
