/*
 * Checks the easing curves by number and by name, at a quarter of the way and near both ends.
 */
#include "engine/motion/Ease.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Ease, HasNumbersAndNames) {
  const struct {
    const char* name;
    int32_t number;
    double atQuarter;
  } cases[] = {
      {"Linear", 1, 0.25},       {"InSine", 2, 0.076120},    {"in_out_sine", 4, 0.146447}, {"OutQuad", 6, 0.4375},
      {"IN-CUBIC", 8, 0.015625}, {"OutQuart", 12, 0.683594}, {"outQuartic", 12, 0.683594}, {"OutExpo", 18, 0.823223},
      {"InCirc", 20, 0.031754},  {"OutBack", 27, 0.817410},  {"OutBounce", 30, 0.472656},
  };
  for (const auto& [name, number, atQuarter] : cases) {
    EXPECT_NEAR(Ease::ByName(name).At(0.25), atQuarter, 1e-5) << name;
    EXPECT_EQ(Ease::ByName(name).At(0.25), Ease(number).At(0.25)) << name;
  }
  for (int32_t number = Ease::Linear; number <= Ease::InOutBounce; ++number) {
    EXPECT_EQ(Ease(number).At(0), 0) << number;
    EXPECT_EQ(Ease(number).At(1), 1) << number;
    // Close to the ends a curve must be close to 0 or 1, which rules out jumps there.
    EXPECT_NEAR(Ease(number).At(0.999), 1, 0.05) << number;
    EXPECT_NEAR(Ease(number).At(0.001), 0, 0.05) << number;
  }
}

TEST(Ease, FallsBackToTheDefault) {
  // The default gives the same value as OutQuad. The start of a name, such as InQu, is not enough
  // to find a curve.
  for (const Ease& ease : {Ease(), Ease(0), Ease(-3), Ease(99), Ease::ByName("Quick"), Ease::ByName("InQu")}) {
    EXPECT_EQ(ease.At(0.25), 0.4375);
  }
}

}  // namespace
}  // namespace Engine
