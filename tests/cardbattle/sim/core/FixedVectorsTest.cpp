/*
 * Checks vectors and turns built on the fixed-point numbers, mostly down to the raw value, so the
 * small errors of roots and tables are part of what is expected.
 */
#include "cardbattle/sim/core/FixedVectors.h"

#include <gtest/gtest.h>

namespace {

Vector3Fix Raw(int64_t x, int64_t y, int64_t z) {
  return {fp::FromRaw(x), fp::FromRaw(y), fp::FromRaw(z)};
}

}  // namespace

TEST(FixedVectors, LengthsAndDirections) {
  // The length is 5; 0.6 and 0.8 are cut to 39321 and 52428.
  EXPECT_EQ(Vector3Fix(fp(3), fp(0), fp(4)).normalized(), Raw(39321, 0, 52428));
  EXPECT_EQ(Vector3Fix::zero.normalized(), Vector3Fix::zero);
  EXPECT_EQ(Vector3Fix::Distance({fp(1), fp(1), fp(1)}, {fp(1), fp(4), fp(5)}), fp(5));
  EXPECT_EQ(Vector2Fix::Distance({fp(1), fp(1)}, {fp(4), fp(5)}), fp(5));
  EXPECT_EQ(Vector3Fix::Cross(Vector3Fix::right, Vector3Fix::up), Vector3Fix::forward);
  // The share is not limited to 1, so 2 goes twice the way.
  EXPECT_EQ(Vector3Fix::Lerp(Vector3Fix::zero, Vector3Fix::right, fp(2)), Vector3Fix::right * fp(2));
}

TEST(FixedVectors, FloatsLoseWhatIsBelowOnePartOf65536) {
  const Vector3Fix fix = Vector3Fix::FromVector3({0.1f, -0.1f, 2});
  EXPECT_EQ(fix, Raw(6553, -6553, 131072));
  EXPECT_EQ(Vector3Fix::FromVector3(fix.ToVector3()), fix);
}

TEST(FixedVectors, Turns) {
  const QuaternionFix quarter = QuaternionFix::AngleAxis(fp(90), Vector3Fix::up);
  // An exact quarter turn has 46341 in both places. These are slightly larger, so the turned
  // vector also grows beyond 65536.
  EXPECT_EQ(quarter, QuaternionFix(Raw(0, 46490, 0), fp::FromRaw(46552)));
  EXPECT_EQ(quarter * Vector3Fix::right, Raw(-422, 0, -66046));
  EXPECT_EQ(QuaternionFix::AngleAxis(fp(90), Vector3Fix::zero), QuaternionFix::identity);
  EXPECT_EQ(quarter * QuaternionFix::identity, quarter);
}
