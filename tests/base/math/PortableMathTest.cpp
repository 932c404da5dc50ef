/*
 * Compares the Portable functions with the standard library to within 1e-14, then feeds them
 * arguments outside their domain.
 */
#include "base/math/PortableMath.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using namespace MavoGame;

TEST(PortableMath, AgreesWithTheLibrary) {
  // About three turns each way, so angles far outside one period are covered too.
  for (double angle = -20; angle < 20; angle += 0.0137) {
    const double sine = std::sin(angle), cosine = std::cos(angle);
    EXPECT_NEAR(Portable::Sine(angle), sine, 1e-14);
    EXPECT_NEAR(Portable::Cosine(angle), cosine, 1e-14);
    EXPECT_NEAR(Portable::ArcSine(sine), std::asin(sine), 1e-14);
    EXPECT_NEAR(Portable::ArcCosine(sine), std::acos(sine), 1e-14);
    // The factor 3 leaves the angle unchanged: the arguments need not have unit length.
    EXPECT_NEAR(Portable::ArcTangent(3 * sine, 3 * cosine), std::atan2(sine, cosine), 1e-14);
  }
}

TEST(PortableMath, EndsWithANumberForEveryArgument) {
  // -2 lies outside the domain of root, arc sine and arc cosine, and 0 gives the arc tangent a
  // point without direction.
  for (double wild : {double{NAN}, HUGE_VAL, -HUGE_VAL, 1e300, -2.0, 0.0}) {
    for (double result : {Portable::Root(wild), Portable::Sine(wild), Portable::Cosine(wild), Portable::ArcSine(wild),
                          Portable::ArcCosine(wild), Portable::ArcTangent(wild, wild)}) {
      EXPECT_FALSE(std::isnan(result)) << wild;
    }
  }
}

}  // namespace
