/*
 * Checks the geometry types against values worked out by hand: vectors, quaternions, matrices,
 * colours, rectangles, bounds and planes. The conventions the engine relies on are fixed here: y
 * is up, a positive turn about it takes z towards x, angles are in degrees unless a radian limit
 * is passed, and Euler turns apply z, x, then y. Many cases sit on an edge, such as zero vectors,
 * opposite directions, flattened matrices and touching borders.
 */
#include "engine/values/Vectors.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Engine {
namespace {

// Compares each component alone, so a failure names the axis; the tolerance is absolute.
void ExpectNear(Vector3 actual, Vector3 expected, float tolerance = 1e-4f) {
  EXPECT_NEAR(actual.x, expected.x, tolerance);
  EXPECT_NEAR(actual.y, expected.y, tolerance);
  EXPECT_NEAR(actual.z, expected.z, tolerance);
}

TEST(Vectors, EqualWithinARoundingError) {
  // A difference of 0.000009 counts as equal and 0.00002 does not, so == is unfit for telling tiny
  // vectors apart.
  EXPECT_TRUE(Vector3(1, 2, 3) == Vector3(1, 2, 3.000009f));
  EXPECT_FALSE(Vector3(1, 2, 3) == Vector3(1, 2, 3.00002f));
  EXPECT_TRUE((Vector2{1, 0}) == (Vector2{1, 0.000009f}));
}

TEST(Vectors, UnitVectorsAndAngles) {
  // At a length of 0.00001 or less there is no direction to trust, and the result is zero instead
  // of a division by almost nothing.
  EXPECT_EQ(Vector3(1e-5f, 0, 0).Normalized().x, 0);
  EXPECT_EQ(Vector3(2e-5f, 0, 0).Normalized().x, 1);
  EXPECT_EQ(Vector3::Angle({0, 0, 0}, {1, 0, 0}), 0);
  EXPECT_FLOAT_EQ(Vector3::Angle({3, 0, 0}, {-5, 0, 0}), 180);
  EXPECT_FLOAT_EQ(Vector2::SignedAngle({1, 0}, {0, 2}), 90);
  EXPECT_FLOAT_EQ(Vector2::SignedAngle({1, 0}, {0, -2}), -90);
  // The axis decides the sign: seen about Up, z to x is positive and x to z negative.
  EXPECT_FLOAT_EQ(Vector3::SignedAngle({0, 0, 1}, {1, 0, 0}, Vector3::Up), 90);
  EXPECT_FLOAT_EQ(Vector3::SignedAngle({1, 0, 0}, {0, 0, 1}, Vector3::Up), -90);
}

TEST(Vectors, MoveTowardsLandsExactly) {
  // The distance is the root of 102.54, about 10.13, so steps of 0.7 need 15. The loop compares
  // exactly and would run to its limit if the last step only came near the target.
  const Vector3 target(0.1f, 0.2f, 0.3f);
  Vector3 place(5, 6, 7);
  int steps = 0;
  while (place.x != target.x && ++steps < 100) place = Vector3::MoveTowards(place, target, 0.7f);
  EXPECT_EQ(steps, 15);
  EXPECT_EQ(place.z, target.z);
  // A negative step moves away from the target, here by the whole distance of 5.
  ExpectNear(Vector3::MoveTowards({0, 0, 0}, {0, 3, 4}, -5), {0, -3, -4});
}

TEST(Vectors, RotateTowardsTurnsAndStretches) {
  // The turn of 30 degrees and the growth from 1 to 1.5 are limited separately: 1.5 * sin 30 is
  // 0.75 and 1.5 * cos 30 is 1.299.
  ExpectNear(Vector3::RotateTowards({0, 0, 1}, {2, 0, 0}, kPi / 6, 0.5f), {0.75f, 0, 1.299038f});
  ExpectNear(Vector3::RotateTowards({0, 0, 1}, {2, 0, 0}, 3, 3), {2, 0, 0});
  // Straight back there is no one way, but any way keeps the length.
  EXPECT_NEAR(Vector3::RotateTowards({0, 0, 1}, {0, 0, -1}, 1, 0).Length(), 1, 1e-5f);
}

TEST(Vectors, TurnsFollowTheAxes) {
  ExpectNear(Quaternion::AngleAxis(30, Vector3::Up) * Vector3(0, 0, 1), {0.5f, 0, 0.8660254f});
  // z first, then x, then y.
  ExpectNear(Quaternion::FromEuler({90, 90, 90}) * Vector3(1, 0, 0), {1, 0, 0});
  // The z turn takes x to y, and the y turn leaves that alone. With 90 for x as well, as above, y
  // goes on to z and then back to x.
  ExpectNear(Quaternion::FromEuler({0, 90, 90}) * Vector3(1, 0, 0), {0, 1, 0});
  ExpectNear(Quaternion::FromEuler({90, 0, 0}) * Vector3(0, 0, 1), {0, -1, 0});
}

TEST(Vectors, EulerAnglesReadBack) {
  // At x of 90 or 270 the y and z turns share one axis and only their sum survives, so those cases
  // keep z at 0. The wide tolerance allows for lost precision near these poles.
  for (const Vector3 degrees :
       {Vector3(0, 0, 0), Vector3(0, 30, 0), Vector3(0, 180, 0), Vector3(0, 359, 0), Vector3(10, 200, 300),
        Vector3(330, 45, 90), Vector3(0, 0, 270), Vector3(90, 77, 0), Vector3(270, 120, 0), Vector3(89, 10, 20)}) {
    ExpectNear(Quaternion::FromEuler(degrees).Euler(), degrees, 2e-2f);
  }
  // Angles read back from 0 up to 360, never as negatives.
  ExpectNear(Quaternion::FromEuler({0, -90, 0}).Euler(), {0, 270, 0});
}

TEST(Vectors, LookRotationHasNoRoll) {
  const Vector3 forward = Vector3(1, -1, 1).Normalized();
  const Quaternion look = Quaternion::LookRotation(forward);
  ExpectNear(look * Vector3(0, 0, 1), forward);
  // Looking down is a positive x angle: atan(1 / √2) is 35.26 degrees.
  ExpectNear(look.Euler(), {35.26439f, 45, 0}, 1e-3f);
  // Straight up is parallel to the up direction, which then cannot settle the roll; the forward
  // axis must still be right.
  ExpectNear(Quaternion::LookRotation({0, 5, 0}) * Vector3(0, 0, 1), {0, 1, 0});
  EXPECT_TRUE(Quaternion::LookRotation({0, 0, 0}) == Quaternion());
  // A full circle in steps of 15 includes the half turn, where a quaternion's w passes through
  // zero.
  for (int degrees = 0; degrees < 360; degrees += 15) {
    const float angle = degrees * kRadians;
    const Quaternion turned = Quaternion::LookRotation({std::sin(angle), 0, std::cos(angle)});
    EXPECT_TRUE(turned == Quaternion::AngleAxis(degrees, Vector3::Up)) << degrees;
  }
}

TEST(Vectors, TurnsBetweenTurns) {
  // From 10 to 350 the short way is 20 degrees back through 0, not 340 forward. A quarter of it
  // ends at 5, twice the way at -30, and a limit of 15 at -5.
  const Quaternion from = Quaternion::AngleAxis(10, Vector3::Up), to = Quaternion::AngleAxis(350, Vector3::Up);
  EXPECT_NEAR(Quaternion::Angle(from, to), 20, 1e-3f);
  EXPECT_TRUE(Quaternion::Slerp(from, to, 0.25f) == Quaternion::AngleAxis(5, Vector3::Up));
  EXPECT_TRUE(Quaternion::Slerp(from, to, 7) == to);
  EXPECT_TRUE(Quaternion::SlerpUnclamped(from, to, 2) == Quaternion::AngleAxis(-30, Vector3::Up));
  EXPECT_TRUE(Quaternion::RotateTowards(from, to, 15) == Quaternion::AngleAxis(-5, Vector3::Up));
  // A limit above the remaining 20 returns the target itself, hence the exact comparison.
  EXPECT_EQ(Quaternion::RotateTowards(from, to, 25).w, to.w);
  // Opposite directions leave the axis open, and the lengths of both arguments play no part.
  ExpectNear(Quaternion::FromTo({0, 2, 0}, {0, -1, 0}) * Vector3(0, 1, 0), {0, -1, 0});
  ExpectNear(Quaternion::FromTo({1, 0, 0}, {0, 0, 3}) * Vector3(1, 0, 0), {0, 0, 1});
}

TEST(Vectors, InverseOfAMatrix) {
  const Matrix4 place = Matrix4::Transform({1, 2, 3}, Quaternion::FromEuler({20, 30, 40}), {2, 3, 4});
  ExpectNear(place.Inverse().Point(place.Point({5, 6, 7})), {5, 6, 7});
  ExpectNear((place * place.Inverse()).Point({5, 6, 7}), {5, 6, 7});

  // A zero scale has no true inverse. Inverse still restores x and y, and gives 0 for the lost z.
  const Matrix4 flat = Matrix4::Transform({1, 2, 3}, Quaternion::FromEuler({20, 30, 40}), {2, 3, 0});
  ExpectNear(flat.Inverse().Point(flat.Point({5, 6, 7})), {5, 6, 0});
  // Off the plane as well, and below another turned and flattened parent.
  ExpectNear(flat.Inverse().Point(flat.Point({5, 6, 0}) + Quaternion::FromEuler({20, 30, 40}) * Vector3(0, 0, 9)),
             {5, 6, 0});
  // The inner turn mixes the flattened axis into the others, so the original point cannot be
  // regained. What must hold is that going back and forth again lands on the same point of the
  // plane.
  const Matrix4 nested = flat * Matrix4::Transform({}, Quaternion::FromEuler({0, 50, 0}), {1, 1, 1});
  ExpectNear(nested.Point(nested.Inverse().Point(flat.Point({5, 6, 0}))), flat.Point({5, 6, 0}));
  ExpectNear(Matrix4::Transform({1, 2, 3}, {}, {0, 0, 0}).Inverse().Point({4, 5, 6}), {0, 0, 0});

  Matrix4 eye;  // a perspective view: z becomes the divisor
  eye.m = {{{2, 0, 0, 0}, {0, 2, 0, 0}, {0, 0, 1.5f, -2}, {0, 0, 1, 0}}};
  // z is 1.5 * 4 - 2 = 4 and the divisor is 4, so (2, 4, 4) becomes (0.5, 1, 1).
  ExpectNear(eye.Point({1, 2, 4}), {0.5f, 1, 1});
  ExpectNear(eye.Inverse().Point({0.5f, 1, 1}), {1, 2, 4});
}

TEST(Vectors, ColoursOfBytes) {
  // Channels are clamped to 0 to 1 and then rounded: 127.5 gives 128 and 0.255 gives 0.
  const Colour32 bytes(Colour(0.5f, 2, -1, 0.001f));
  EXPECT_EQ(bytes, Colour32(128, 255, 0, 0));
  EXPECT_TRUE(Colour(Colour32(51, 102, 153)) == Colour(0.2f, 0.4f, 0.6f));
}

TEST(Vectors, RectanglesAndBounds) {
  const Rectangle box{0, 0, 10, 10};
  EXPECT_TRUE(box.Contains({0, 9.9f}));
  // The far edge is outside, so rectangles side by side share no point and do not overlap.
  EXPECT_FALSE(box.Contains({10, 5}));
  EXPECT_TRUE(box.Overlaps({9, 9, 5, 5}));
  EXPECT_FALSE(box.Overlaps({10, 0, 5, 5}));
  // A centre and half sizes, so this box runs from -1 to 1.
  Bounds bounds{{0, 0, 0}, {1, 1, 1}};
  bounds.Include(Vector3(5, 0, 0));
  ExpectNear(bounds.Min(), {-1, -1, -1});
  ExpectNear(bounds.Max(), {5, 1, 1});
  EXPECT_TRUE(bounds.Contains({5, 1, 1}));
  // Unlike rectangles, bounds include their borders: 7 - 2 touches 5, while 7 - 1 misses it.
  EXPECT_TRUE(bounds.Intersects({{7, 0, 0}, {2, 1, 1}}));
  EXPECT_FALSE(bounds.Intersects({{7, 0, 0}, {1, 1, 1}}));
}

TEST(Vectors, RayAgainstPlane) {
  // A normal, which need not have length 1, and any point on the plane; here the plane is y = 1.
  const Plane floor({0, 2, 0}, {7, 1, 7});
  float along = 0;
  EXPECT_TRUE(floor.Hit({{0, 5, 0}, {0, -1, 0}}, along));
  EXPECT_FLOAT_EQ(along, 4);
  EXPECT_FALSE(floor.Hit({{0, 5, 0}, {0, 1, 0}}, along));
  // A plane behind the ray is no hit, yet its signed distance is written; a parallel ray writes 0.
  EXPECT_FLOAT_EQ(along, -4);
  EXPECT_FALSE(floor.Hit({{0, 5, 0}, {1, 0, 0}}, along));
  EXPECT_EQ(along, 0);
}

}  // namespace
}  // namespace Engine
