#include "engine/values/Curve.h"

#include <gtest/gtest.h>

#include <limits>

namespace Engine {
namespace {

TEST(Curve, CubicBetweenKeysAndFlatOutside) {
  const Curve line({{1, 1, 1, 0}, {0, 0, 0, 1}});  // in any order
  const Curve soft({{0, 2, 0, 0}, {4, 6, 0, 0}});
  for (const float t : {0.0f, 0.1f, 0.5f, 0.9f, 1.0f}) EXPECT_NEAR(line.At(t), t, 1e-6f);
  EXPECT_EQ(line.At(-3), 0);
  EXPECT_EQ(line.At(7), 1);
  EXPECT_FLOAT_EQ(soft.At(1), 2 + 4 * 0.15625f);
  EXPECT_FLOAT_EQ(soft.At(2), 4);
  EXPECT_EQ(Curve().At(1), 0);
}

TEST(Curve, KeysAndSteps) {
  constexpr float kEndless = std::numeric_limits<float>::infinity();
  Curve curve({{0, 1, 0, kEndless}, {1, 5, kEndless, 0}});
  EXPECT_EQ(curve.At(0.99f), 1);
  EXPECT_EQ(curve.At(1), 5);
  curve.Add({0.5f, 3, 0, 0});
  curve.Add({1, 9, 0, 0});
  ASSERT_EQ(curve.Keys().size(), 3u);
  EXPECT_EQ(curve.At(0.5f), 3);
  EXPECT_EQ(curve.At(2), 9);
}

}  // namespace
}  // namespace Engine
