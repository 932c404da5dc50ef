/*
 * Pins the exact results of the fixed-point vectors, in which 65536 stands for 1. Constructors and
 * operators tell two kinds of integer apart: a plain int is a whole number, while an int64_t is
 * already a raw fixed-point value. Many checks therefore compare raw numbers, where a change of
 * rounding by a single unit shows up.
 */
#include "base/math/Vector2d.h"

#include <gtest/gtest.h>
#include <algorithm>

#include <cmath>

#include "base/math/CustomMath.h"
#include "base/math/Vector3d.h"

using MavoGame::CustomMath;
using MavoGame::Vector2d;
using MavoGame::Vector3d;

namespace {

TEST(CustomMath, SineAndCosineOfAnyWholeDegree) {
  // Raw values: the sine of 30 degrees is 0.5 * 65536 = 32768. Negative angles and those beyond a
  // full turn must wrap, so -450 gives the same as -90.
  const struct {
    int angle;
    int64_t sine, cosine;
  } cases[] = {{0, 0, 65536},        {30, 32768, 56754},  {-30, -32768, 56754}, {90, 65536, 0},     {180, 0, -65536},
               {-180, 0, -65536},    {390, 32768, 56754}, {-450, -65536, 0},    {270, -65536, 0},   {720, 0, 65536},
               {-181, 1114, -65470}, {91, 65470, -1114},  {-91, -65470, -1114}, {-359, 1114, 65470}};
  for (const auto& [angle, sine, cosine] : cases) {
    EXPECT_EQ(CustomMath::GetSin(angle), sine) << angle;
    EXPECT_EQ(CustomMath::GetCos(angle), cosine) << angle;
  }
  EXPECT_EQ(CustomMath::GetSinLua(30), 0.5f);
  // Both ends of the range are kept as they are: -180 is not turned into 180, and 540 ends at 180.
  EXPECT_EQ(CustomMath::ClampAngle(-180), -180);
  EXPECT_EQ(CustomMath::ClampAngle(540), 180);
  EXPECT_EQ(CustomMath::ClampAngle(-190), 170);
}

TEST(Vector2d, Lengths) {
  const Vector2d v(3.0, 4.0);
  EXPECT_EQ(v.Magnitude(), 327680);
  EXPECT_EQ(v.Distance(Vector2d::zero), 327680);
  // The square is brought back to 16 fractional bits, so it reads as 25 and not as 25 * 65536.
  EXPECT_EQ(v.SqrMagnitude(), 25 << 16);
  EXPECT_EQ(Vector2d::zero.Magnitude(), 0);
  EXPECT_EQ(Vector2d(32768, 0).x, -(int64_t{1} << 31));  // whole numbers are shifted in 32 bits
}

TEST(Vector2d, UnitVectors) {
  // The zero vector has no direction and must come through unchanged instead of dividing by its
  // length.
  for (const auto& [from, to] : {std::pair(Vector2d::zero, Vector2d::zero), std::pair(Vector2d(1, 0), Vector2d(1, 0)),
                                 std::pair(Vector2d(2, 0), Vector2d(1, 0))}) {
    Vector2d v = from;
    v.Normalize();
    EXPECT_EQ(v, to);
  }
  Vector2d fast(1, 0);
  fast.FastNormalize();
  // Only near unit length: 58618 / 65536 is about 0.894.
  EXPECT_EQ(fast, Vector2d(int64_t{58618}, int64_t{0}));
  fast = {-1, 0};
  fast.FastNormalize();
  EXPECT_EQ(fast, Vector2d(int64_t{117236}, int64_t{0}));
}

TEST(Vector2d, AnglesOnEveryDevice) {
  EXPECT_EQ(Vector2d::right.Angle(Vector2d::left), 180);
  EXPECT_EQ(Vector2d::right.Angle(Vector2d::up), 90);
  EXPECT_EQ(Vector2d::right.Angle({5, 0}), 0);
  // The cosine would be 0 / 0, and the result passes that on as NaN.
  EXPECT_TRUE(std::isnan(Vector2d::right.Angle(Vector2d::zero)));
  for (int angle = 1; angle < 180; ++angle) {
    const Vector2d turned = Vector2d::CreateRotation(angle);
    const double cosine = static_cast<double>(Vector2d::right.Dot(turned)) / turned.Magnitude();
    // The expected angle has to round the cosine to float as well: near 0 and 180 degrees a tiny
    // change of the cosine moves the angle visibly. The clamp keeps a quotient slightly beyond 1
    // inside the domain of acos.
    const float rounded = static_cast<float>(std::clamp(cosine, -1.0, 1.0));
    EXPECT_FLOAT_EQ(Vector2d::right.Angle(turned), std::acos(double{rounded}) * 57.29578) << angle;
  }
}

TEST(Vector2d, DirectionsAndRotationsFitTogether) {
  // The fraction of the angle is dropped, so 90.9 is exactly 90; directions start at up.
  EXPECT_EQ(Vector2d::CreateDir(90.9f), Vector2d::right);
  for (int angle = -400; angle < 400; angle += 7) {
    EXPECT_EQ(Vector2d::up.Rotated(Vector2d::CreateRotation(angle)), Vector2d::CreateDir(angle));
  }
  Vector2d v(2, 1);
  // The arguments are raw, so this is the axis (1, 0): x stays and y changes its sign.
  v.Reflect(65536, 0);
  EXPECT_EQ(v, Vector2d(2, -1));
  v.RotateRight();
  EXPECT_EQ(v, Vector2d(-1, -2));
  EXPECT_EQ(v.rotatedLeft(), Vector2d(2, -1));
}

TEST(Vector2d, WholeFactorsDoNotShift) {
  const Vector2d v(3, -5);
  // 131072 is 2.0 in raw form, so both factors must double the vector.
  EXPECT_EQ(v * 2, v * int64_t{131072});
  EXPECT_EQ(v / 2, v / int64_t{131072});
  EXPECT_EQ(v / 0, Vector2d::zero);
  EXPECT_EQ(v / int64_t{0}, Vector2d::zero);
  // C++ leaves a shift of a 64-bit value by 64 undefined; here it has to act as a shift by 0.
  EXPECT_EQ(v >> 64, v);
  // -5 * 65536 / 131072 is -2.5, and the shift rounds down to -3.
  EXPECT_EQ((v >> 17).y, -3);
}

TEST(Vector2d, TextsAndHashes) {
  EXPECT_EQ(Vector2d(1.125, -2.0).ToString(), "(1.13, -2)");
  EXPECT_EQ(Vector2d(int64_t{-1}, int64_t{0}).GetStateHash(), -31);
  EXPECT_TRUE(Vector2d::zero.NotZero());
  EXPECT_FALSE(Vector2d(int64_t{64}, int64_t{64}).NotZero());
}

TEST(Vector3d, AgainstTheGround) {
  // The y of the flat vector becomes z, and the argument is the height.
  Vector3d v = Vector2d(3, 4).ToVector3d(0);
  EXPECT_EQ(v.Distance({0, 0, 0}), 327680);
  v.Normalize();
  // 0.6 * 65536 = 39321.6 and 0.8 * 65536 = 52428.8; the fractions are cut off.
  EXPECT_EQ(v, Vector3d(int64_t{39321}, int64_t{0}, int64_t{52428}));
  EXPECT_EQ(Vector3d::Cross({1, 0, 0}, {0, 1, 0}), Vector3d(0, 0, 1));
  v.SetVector2d({7, 8});
  EXPECT_EQ(v, Vector3d(7, 0, 8));
}

}  // namespace
