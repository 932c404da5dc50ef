#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/containers/BetterList.h"
#include "base/math/CustomMath.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Material;
class Node;
}  // namespace Engine

namespace MavoGame {

// A table of cells that can be given back for reuse (MathEx::ReleaseArray).
template <class T>
struct Array2D {
  int32_t width = 0, height = 0;
  std::vector<T> cells;  // row by row

  Array2D() = default;
  Array2D(int32_t w, int32_t h) : width(w), height(h), cells(static_cast<size_t>(w) * h) {}
  T& At(int32_t x, int32_t y) { return cells.at(static_cast<size_t>(y) * width + x); }
};

// Geometry for display: floats that no simulation computes with. The ground is the plane of x and z.
// Names that end in Rad are radians, all other angles degrees.
class MathEx {
 public:
  static int32_t GetLength(std::string_view str);  // wide characters count twice
  static std::string GetSize(int32_t size) { return CustomMath::GetSize(size); }
  static Engine::Vector3 GetVector3(std::string_view pos) { return CustomMath::GetVector3(pos); }
  static std::string GetVector3Str(Engine::Vector3 pos);
  static uint32_t GetCRC32(std::span<const uint8_t> bytes);  // as zlib and PNG have it

  // The new angle, moved by 360 degrees when that makes the way from the old one shorter.
  static int32_t GetMinRotateAngle(int32_t nOld, int32_t nNew);
  static float GetMinRotateAngle(float nOld, float nNew);
  static int32_t iWrap(int32_t val, int32_t hi);  // 0 to hi - 1

  // The squared distance.
  static float FastDistance(Engine::Vector3 a, Engine::Vector3 b) { return (a - b).SquaredLength(); }
  static float FastDistance(Engine::Vector2 a, Engine::Vector2 b) { return (a - b).SquaredLength(); }
  static float FastDistance(float x, float y, float z, float x1, float y1, float z1);
  static float FastDistance(float x, float y, float x1, float y1);

  static void Rotate(Engine::Vector2& vPos, float fRad);
  // Points on a circle of diameter fR.
  static Engine::Vector2 ComputeBallPos(Engine::Vector2& vCenter, float fR, float fRad);  // moves the centre there
  static Engine::Vector2 ComputeBallPosAngle(Engine::Vector2 vCenter, float fR, float fAngle);
  static Engine::Vector2 ComputeBallPosAngle(float x, float z, float fR, float fAngle);
  // On the circle that has the two points as ends of a diameter.
  static Engine::Vector2 ComputeBallPos(float x1, float y1, float x0, float y0, float fRad);
  static Engine::Vector2 GetSphereRandomPoint(float fR, Engine::Vector2 vCenter);
  static Engine::Vector3 GetSphereRandomPoint(float fR, Engine::Vector3 vCenter);
  static float CalOvalY(float x, float a, float b);
  static float CalcCircleArea(Engine::Vector3 pos1, Engine::Vector3 pos2, Engine::Vector3 pos3);

  // Where a ray from the centre of a parallelogram meets its side a-b.
  static bool GetParallelogramBoundPointByCenterRay(Engine::Vector3 a, Engine::Vector3 b, Engine::Vector3 center,
                                                    Engine::Vector3 dir, Engine::Vector3& vCross);
  // Whether two segments on the ground intersect; touching counts. The y of vCross is unchanged.
  static bool SegmentsIntr(Engine::Vector3 a, Engine::Vector3 b, Engine::Vector3 c, Engine::Vector3 d,
                           Engine::Vector3& vCross);
  static bool PointInTriangle(Engine::Vector3 A, Engine::Vector3 B, Engine::Vector3 C, Engine::Vector3 P);
  // From either side. vCross is zero on a miss.
  static bool IntersectTriangle(const Engine::Ray& orig, Engine::Vector3 v0, Engine::Vector3 v1, Engine::Vector3 v2,
                                Engine::Vector3& vCross);

  static void InitAllQuat();
  // A rotation about the up axis by the angle modulo 361, as it always was.
  static Engine::Quaternion GetQuaternion(int32_t iAngle);
  static Engine::Matrix4 GetYAxisMatrix(float angle);

  // Directions on the ground from the second point to the first; false when the points coincide.
  static Engine::Vector3 CalDirection(Engine::Vector3 v1, Engine::Vector3 v0) { return (v1 - v0).Normalized(); }
  static bool CalDirectionEuler(float x, float z, float x1, float z1, Engine::Vector3& vDir);
  static bool CalDirection(float x, float z, float x1, float z1, Engine::Vector3& outqut);
  static bool CalDirection(float x, float z, float x1, float z1, Engine::Quaternion& outqut);
  static bool CalDirection(float x, float z, float x1, float z1, Engine::Vector3& vDir, Engine::Quaternion& outqut);

  // New nodes that show a shape on the ground: a rectangle that begins at the node and goes forward, and a part of a
  // ring around it. The ring is made of steps of so many degrees, at least 1.
  static Engine::Node* DrawSquare(int32_t width, int32_t height, Engine::Material* material);
  static Engine::Node* DrawSector(float radiusLong, float radiusShort, float angle, int32_t precision,
                                  Engine::Material* material);

  // An empty table of this size, the one released last if there is one.
  template <class T>
  static void NewArray(int32_t w, int32_t h, Array2D<T>& arrObj) {
    std::vector<Array2D<T>>& released = Released<T>(w, h);
    if (released.empty()) {
      arrObj = Array2D<T>(w, h);
      return;
    }
    arrObj = std::move(released.back());
    released.pop_back();
    arrObj.cells.assign(arrObj.cells.size(), T());
  }
  template <class T>
  static void ReleaseArray(Array2D<T> intarray) {
    Released<T>(intarray.width, intarray.height).push_back(std::move(intarray));
  }

 private:
  template <class T>
  static std::vector<Array2D<T>>& Released(int32_t w, int32_t h) {
    static std::map<std::pair<int32_t, int32_t>, std::vector<Array2D<T>>> released;
    return released[{w, h}];
  }

  static BetterList<Engine::Quaternion> ms_AllAngleQuaternion;
};

}  // namespace MavoGame
