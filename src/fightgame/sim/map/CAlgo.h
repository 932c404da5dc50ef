#pragma once

#include "base/math/Vector2d.h"

namespace MavoGame {

// Plane geometry. The simulation uses the fixed-point forms, scripts the float ones.
class CAlgo {
 public:
  using Vector2 = Engine::Vector2;

  // The unit vector, or zero for one that is too short.
  static Vector2d CalcDir(Vector2d dir);
  static Vector2 CalcDir(Vector2 dir) { return dir.Normalized(); }
  static Vector2d CalcDir(Vector2d targetPos, Vector2d srcPos) { return CalcDir(targetPos - srcPos); }
  static Vector2 CalcDir(Vector2 targetPos, Vector2 srcPos) { return CalcDir(targetPos - srcPos); }

  // Whether somebody can face along it. Directions are unit vectors: who faced along a much shorter one would have
  // everybody in his cones, and could not be turned any more.
  static bool IsFacing(Vector2d dir) { return dir.FastMagnitude() > FixedMath::Half * FixedMath::Half; }

  // Whole degrees between the direction and the line from cur to tar. Straight behind is 360, not 180.
  static int32_t angle(Vector2d cur, Vector2d tar, int64_t dirX, int64_t dirY);
  static int32_t angle(Vector2 cur, Vector2 tar, float dirX, float dirY);
  // Twice the bearing of (s1_x, s1_z) from (dir_x, dir_y), without sign.
  static int32_t angle(float s1_x, float s1_y, float s1_z, float dir_x, float dir_y);

  // Whether the triangle, with its edges, contains the position.
  static bool isContain(Vector2d p1, Vector2d p2, Vector2d p3, Vector2d pos);
  static bool isContain(float p1_x, float p1_y, float p2_x, float p2_y, float p3_x, float p3_y, float pos_x,
                        float pos_y);

  // Whether the segment from pos along dir hits an edge of the quadrilateral; outP5 becomes the nearest edge's vector.
  static bool isCollision(Vector2d p1, Vector2d p2, Vector2d p3, Vector2d p4, Vector2d pos, Vector2d dir,
                          Vector2d& outP5);
  static bool isCollision(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4, Vector2 pos, Vector2 dir, Vector2& outP5);

  // The direction in which something bounces off an edge.
  static Vector2d caclCollisionDir(Vector2d dir, Vector2d barrierDir);
  static Vector2 caclCollisionDir(Vector2 dir, Vector2 barrierDir);
  // The edge itself, turned to the side to which something slides along it.
  static Vector2d caclCollisionDirMove(Vector2d dir, Vector2d barrierDir);
  static Vector2 caclCollisionDirMove(Vector2 dir, Vector2 barrierDir);

  // Scripts know these by swapped names: Distance is the square, DistanceSq is not.

  // The square of the distance on the ground, despite its name.
  static float Distance(float sx, float sy, float dx, float dy) { return Vector2{sx - dx, sy - dy}.SquaredLength(); }
  static float Distance(Engine::Vector3 a, Engine::Vector3 b) { return Distance(a.x, a.z, b.x, b.z); }
  // The distance on the ground, despite its name.
  static float DistanceSq(float pos_x, float pos_y, float tar_x, float tar_y);

  // The facing of an angle in degrees: 0 is along y, 90 along x.
  static Vector2d DirOfAngle(int32_t degrees) { return Vector2d::CreateRotation(degrees).ToDirection(); }
  // Degrees from 0 to 180; 0 with a zero vector.
  static float AngleBetween(Vector2d a, Vector2d b);
  // An offset (x to the right, z ahead) of somebody with this facing, on the map.
  static Vector2d TurnOffset(Engine::Vector3 offset, Vector2d facing);

  static void Describe(Engine::TypeInfo<CAlgo>& type);
};

// A rectangle at any angle, as two triangles that share pos2 and pos3.
struct Quad {
  // Around the line from start to end, whose unit direction is dir.
  static Quad Along(Vector2d start, Vector2d end, Vector2d dir, int64_t halfWidth);

  bool Contains(Vector2d pos) const {
    return CAlgo::isContain(pos1, pos2, pos3, pos) || CAlgo::isContain(pos2, pos3, pos4, pos);
  }

  Vector2d pos1, pos2, pos3, pos4;
};

}  // namespace MavoGame
