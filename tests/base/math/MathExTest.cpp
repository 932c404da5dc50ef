/*
 * Checks the helpers of CustomMath and MathEx against results worked out by hand: texts, angles,
 * plane geometry, generated meshes and recycled tables. Most cases pass plain values in and
 * compare what comes back, often through an out parameter that one test hands from call to call,
 * so the order of the checks matters there. The mesh tests hold a World for their duration and
 * reach the mesh through the renderer of the node they get.
 */
#include "base/math/MathEx.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Value.h"
#include "support/World.h"

using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;
using MavoGame::Array2D;
using MavoGame::CustomMath;
using MavoGame::MathEx;

namespace {

TEST(CustomMath, Texts) {
  // 524288 is 512 * 1024 and still comes out in MB, so the larger unit is chosen before a whole
  // one is reached.
  EXPECT_EQ(CustomMath::GetSize(524288), "0.5MB");
  EXPECT_EQ(CustomMath::GetSize(1000), "1.0KB");
  EXPECT_EQ(CustomMath::GetVector3("1_-0.5_ 3"), Vector3(1, -0.5f, 3));
  // Too few parts give the zero vector, but three parts with an empty last one are a format error.
  EXPECT_EQ(CustomMath::GetVector3("1_2"), Vector3());
  EXPECT_THROW(CustomMath::GetVector3("1_2_"), Engine::FormatError);
  EXPECT_EQ(CustomMath::Vectro3ToStr({0, 1.5f, -2}), "0_1.5_-2");
  // The zero vector is shortened to a single 0 here, while MathEx::GetVector3Str writes all three
  // parts.
  EXPECT_EQ(CustomMath::Vectro3ToStr({}), "0");
}

TEST(MathEx, TextsAndSums) {
  EXPECT_EQ(MathEx::GetLength("a"), 1);
  EXPECT_EQ(MathEx::GetLength("éé"), 4);
  // Not a byte count: U+0080 takes two bytes in UTF-8 and counts one, while é counts two.
  EXPECT_EQ(MathEx::GetLength("\u0080"), 1);
  EXPECT_EQ(MathEx::GetLength("😀"), 4);
  EXPECT_EQ(MathEx::GetVector3Str({}), "0_0_0");
  // 0xCBF43926 is the published check value of CRC-32 for the digits 1 to 9.
  EXPECT_EQ(MathEx::GetCRC32(Engine::Bytes{'1', '2', '3', '4', '5', '6', '7', '8', '9'}), 0xCBF43926);
  EXPECT_EQ(MathEx::GetCRC32({}), 0u);
}

TEST(MathEx, Angles) {
  // The result is an end angle that may leave the usual range: from 170 the short way to -170 is
  // 20 degrees onward, hence 190.
  EXPECT_EQ(MathEx::GetMinRotateAngle(170, -170), 190);
  EXPECT_EQ(MathEx::GetMinRotateAngle(-170, 170), -190);
  EXPECT_EQ(MathEx::GetMinRotateAngle(10.0f, 20.5f), 20.5f);
  EXPECT_EQ(MathEx::iWrap(-1, 360), 359);
  EXPECT_EQ(MathEx::iWrap(725, 360), 5);
  // The remainder of INT32_MIN by -1 overflows in C++, and a divisor of 0 has none; both must give
  // 0.
  EXPECT_EQ(MathEx::iWrap(INT32_MIN, -1), 0);
  EXPECT_EQ(MathEx::iWrap(5, 0), 0);
  // Angles above 360 wrap by 361, not 360: 361 becomes 0 and 400 becomes 39.
  EXPECT_EQ(MathEx::GetQuaternion(361), Quaternion());
  EXPECT_EQ(MathEx::GetQuaternion(-10), Quaternion::AngleAxis(-10, Vector3::Up));
  EXPECT_EQ(MathEx::GetQuaternion(400), Quaternion::AngleAxis(39, Vector3::Up));
}

TEST(MathEx, PointsOnCircles) {
  Vector2 point{1, 0};
  MathEx::Rotate(point, Engine::kPi / 2);
  EXPECT_EQ(point, (Vector2{0, 1}));
  // Here 4 acts as a diameter, so the point lies 2 above (1, 1); in ComputeBallPos below it is the
  // full distance.
  EXPECT_EQ(MathEx::ComputeBallPosAngle(1, 1, 4, 90), (Vector2{1, 3}));
  EXPECT_EQ(MathEx::ComputeBallPos(0, 0, 4, 0, 0), (Vector2{4, 0}));
  // Height is ignored: seen from above the triangle has two legs of 2, so its area is 2 in spite
  // of the 5.
  EXPECT_FLOAT_EQ(MathEx::CalcCircleArea({0, 0, 0}, {2, 5, 0}, {0, 0, 2}), 2);
  Vector3 cross;
  // Two corners and the centre fix the shape, here the square from -1 to 1, and the ray along x
  // leaves it at (1, 0, 0).
  EXPECT_TRUE(MathEx::GetParallelogramBoundPointByCenterRay({-1, 0, 1}, {1, 0, 1}, {}, {1, 0, 0}, cross));
  EXPECT_EQ(cross, Vector3(1, 0, 0));
}

TEST(MathEx, LinesAndTriangles) {
  // The 7 shows that only x and z of the crossing are written and y stays as the caller set it.
  Vector3 cross(0, 7, 0);
  EXPECT_FALSE(MathEx::SegmentsIntr({0, 0, 0}, {1, 0, 0}, {0, 0, 1}, {1, 0, 1}, cross));
  EXPECT_TRUE(MathEx::SegmentsIntr({0, 0, 0}, {2, 0, 2}, {0, 0, 2}, {2, 0, 0}, cross));
  EXPECT_EQ(cross, Vector3(1, 7, 1));
  EXPECT_TRUE(MathEx::SegmentsIntr({0, 0, 0}, {1, 0, 1}, {1, 0, 1}, {2, 0, 0}, cross));  // at their ends
  // The lines would meet at x = 1.5, z = 1.5, which is beyond the ends of both segments.
  EXPECT_FALSE(MathEx::SegmentsIntr({0, 0, 0}, {1, 0, 1}, {3, 0, 0}, {2, 0, 1}, cross));
  const Vector3 a, b(4, 0, 0), c(0, 0, 4);
  EXPECT_TRUE(MathEx::PointInTriangle(a, b, c, {1, 0, 1}));
  EXPECT_FALSE(MathEx::PointInTriangle(a, b, c, {3, 0, 3}));
  // The ray starts above and then below and points at the plane both times, so the triangle is hit
  // from either side.
  for (float height : {5.0f, -5.0f}) {
    EXPECT_TRUE(MathEx::IntersectTriangle({{1, height, 1}, {0, -height / 5, 0}}, a, b, c, cross));
    EXPECT_EQ(cross, Vector3(1, 0, 1));
  }
  // A ray parallel to the plane misses and also clears the point left from the last hit.
  EXPECT_FALSE(MathEx::IntersectTriangle({{1, 5, 1}, {1, 0, 0}}, a, b, c, cross));
  EXPECT_EQ(cross, Vector3());
}

TEST(MathEx, Directions) {
  Vector3 direction;
  Quaternion turn;
  // The direction runs from the second point to the first, (1, 0) to (3, 0), and the turn is
  // measured from forward.
  EXPECT_TRUE(MathEx::CalDirection(3, 0, 1, 0, direction, turn));
  EXPECT_EQ(direction, Vector3(1, 0, 0));
  EXPECT_EQ(turn, Quaternion::AngleAxis(90, Vector3::Up));
  // Equal points have no direction; the turn of 90 degrees from before must be reset, not kept.
  EXPECT_FALSE(MathEx::CalDirection(1, 1, 1, 1, turn));
  EXPECT_EQ(turn, Quaternion());
}

// Compares by distance, since the corners are computed in floats and may differ in the last
// digits.
void ExpectNear(Vector3 actual, Vector3 expected) {
  EXPECT_LT(Vector3::Distance(actual, expected), 0.0001f) << MathEx::GetVector3Str(actual);
}

TEST(MathEx, SquaresLieBeforeTheirNode) {
  const World world;
  auto* material = Engine::New<Engine::Material>();
  const Engine::Node* square = MathEx::DrawSquare(5, 3, material);
  EXPECT_EQ(square->Name(), "Square");
  const auto* renderer = square->Get<Engine::MeshRenderer>();
  EXPECT_EQ(renderer->SharedMaterial(), material);
  const Engine::Mesh& mesh = *renderer->SharedMesh();
  EXPECT_EQ(mesh.VertexCount(), 6);
  EXPECT_EQ(mesh.Triangles(), (std::vector<int32_t>{0, 1, 2, 3, 4, 5}));
  // Half of the width 5 is taken as the whole number 2, so the square reaches from -2 to 2; its
  // length starts at the node and runs forward.
  ExpectNear(mesh.GetBounds().Min(), {-2, 0, 0});
  ExpectNear(mesh.GetBounds().Max(), {2, 0, 3});
}

TEST(MathEx, SectorsAreStepsOfARing) {
  const World world;
  const auto draw = [](float angle, int32_t precision) -> const Engine::Mesh& {
    const Engine::Node* sector = MathEx::DrawSector(2, 1, angle, precision, nullptr);
    EXPECT_EQ(sector->Name(), "Sector");
    return *sector->Get<Engine::MeshRenderer>()->SharedMesh();
  };
  const Engine::Mesh& mesh = draw(90, 30);
  // 90 degrees in steps of 30 make three pieces of two triangles, which share no vertices: 3 * 6 =
  // 18.
  ASSERT_EQ(mesh.VertexCount(), 18);
  // The second triangle names its vertices backwards, so the index list and not the vertex order
  // decides the winding.
  EXPECT_EQ(std::vector(mesh.Triangles().begin(), mesh.Triangles().begin() + 6),
            (std::vector<int32_t>{0, 1, 2, 5, 4, 3}));
  // From 45 degrees on one side of forward to 45 on the other.
  const float side = std::sqrt(0.5f);
  ExpectNear(mesh.Vertices()[0], {-side, 0, side});
  ExpectNear(mesh.Vertices()[17], {2 * side, 0, 2 * side});
  EXPECT_EQ(mesh.TextureCoordinates()[17].y, mesh.Vertices()[17].z);

  EXPECT_EQ(draw(0, 30).VertexCount(), 0);
  // A remainder gets its own step: 31 degrees by 30 make two pieces, 12 vertices.
  EXPECT_EQ(draw(31, 30).VertexCount(), 12);
  // A precision of zero or less counts as one degree, so 3 degrees give three pieces.
  EXPECT_EQ(draw(3, 0).VertexCount(), 18);
  EXPECT_EQ(draw(3, -5).VertexCount(), 18);
}

TEST(MathEx, AReleasedTableIsUsedAgain) {
  Array2D<int> table(2, 3);
  table.At(1, 2) = 7;
  // The address is noted before the table is moved away, to recognise its storage when it comes
  // back.
  const int* cells = table.cells.data();
  MathEx::ReleaseArray(std::move(table));
  Array2D<int> again, fresh;
  MathEx::NewArray(2, 3, again);
  // The one released table is taken by now, so this call has to provide six cells of its own.
  MathEx::NewArray(2, 3, fresh);
  EXPECT_EQ(again.cells.data(), cells);
  // The cell held 7 at the release, so reused storage is cleared.
  EXPECT_EQ(again.At(1, 2), 0);
  EXPECT_EQ(fresh.cells.size(), 6u);
}

}  // namespace
