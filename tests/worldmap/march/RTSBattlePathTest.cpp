/*
 * Drives a battle path through its script methods and checks what reaches the line renderer, the
 * two marker sprites and the scrolled texture. The fixture puts the path on a node that already
 * holds these parts. The tests then lay a line one unit long and step the clock to watch fades and
 * scrolling.
 */
#include "worldmap/march/RTSBattlePath.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "engine/render/EffectRenderers.h"
#include "engine/render/SpriteRenderer.h"
#include "support/GameWorld.h"
#include "worldmap/march/TextureOffsetAnimation.h"

namespace {

using Engine::Vector3;

class PathLine : public testing::Test, public GameWorld {
 protected:
  using GameWorld::Run;

  PathLine() {
    SetGlobal("path", node->Add<RTSBattlePath>());
    Run("function Lay() path:SetWayPoint{Engine.Vector3(0, 5, 0), Engine.Vector3(1, 5, 0)} end");
  }

  float AlphaAt(float part) const { return line->GetGradient().At(part).a; }

  // Members are initialised before the constructor body runs, so these parts exist when the path
  // is added.
  Engine::Node* node = Make("line");
  Engine::LineRenderer* line = node->Add<Engine::LineRenderer>();
  TextureOffsetAnimation* scroller = node->Add<TextureOffsetAnimation>();
  Engine::SpriteRenderer* start = Make("start_point", node)->Add<Engine::SpriteRenderer>();
  Engine::SpriteRenderer* end = Make("end_point", node)->Add<Engine::SpriteRenderer>();
};

TEST_F(PathLine, DividesItsLegsAndPlacesShownMarkers) {
  Run("path:SetPathSegment(0.25) Lay()");
  // One unit in pieces of 0.25 gives 4 pieces and 5 points; the height of 5 is replaced by 0.002.
  ASSERT_EQ(line->PointCount(), 5);
  EXPECT_EQ(line->GetPoint(3), Vector3(0.75f, 0.002f, 0));
  EXPECT_EQ(end->GetNode().Position(), Vector3());

  Run("path:SetStartEndPointVisible(true) path:SetPathSegment(0) Lay() path:SetWayPoint(nil)");
  EXPECT_EQ(line->PointCount(), 2);
  EXPECT_EQ(end->GetNode().Position(), Vector3(1, 0.002f, 0));

  // Pieces this short would need 1e12 points, so the count has a cap.
  Run("path:SetPathSegment(1e-12) Lay()");
  EXPECT_LE(line->PointCount(), 1000000);
  EXPECT_NE(ErrorOf("path:SetPathTexture(0)"), "");
}

TEST_F(PathLine, KeepsTheFirstAlphasOfAGradientThroughColoursAndFades) {
  // Laying the line lets the next call set the alphas anew. The third call moves the split to 0.6
  // but keeps 0.5 and 1 from the second.
  Run("path:SetGradientAlpha(0.9, 0, 0, 0) Lay() path:SetGradientAlpha(0.3, 0.5, 0.5, 1)");
  Run("path:SetGradientAlpha(0.6, 0, 0, 1) path:SetPathColor(Engine.Colour(1, 0, 0, 1))");
  EXPECT_EQ(line->GetGradient().At(0.5f), Engine::Colour(1, 0, 0, 0.5f));
  EXPECT_EQ(AlphaAt(0.7f), 1);

  // The second fade does not displace the running one: after 0.75 of a second the far part has
  // 0.25 left, while the part before the split keeps 0.5.
  Run("path:FadeOut(1, 0, 1) path:FadeOut(0.1, 0, 1)");
  Step(3, 0.25);
  EXPECT_EQ(AlphaAt(0.5f), 0.5f);
  EXPECT_EQ(AlphaAt(0.7f), 0.25f);
  EXPECT_EQ(end->colour.a, 0.25f);
  Step(2, 0.25);
  EXPECT_FALSE(node->IsActive());

  Run("path:ClearGradient() path:FadeIn(1, 1, 1)");
  Step(1, 0.25);
  EXPECT_TRUE(node->IsActive());
  EXPECT_EQ(AlphaAt(0.1f), 0.25f);
}

TEST_F(PathLine, TheTravelledPartStaysWithinTheLine) {
  Run("Lay()");
  // Shares are clamped to 0 to 1, and not-a-number counts as 0.
  for (const auto& [percent, time] : {std::pair("7", 1), {"-7", 0}, {"1", 1}, {"0 / 0", 0}}) {
    Run(std::string("path:SetGradientAlpha(") + percent + ", 0.5, 0, 1)");
    EXPECT_EQ(line->GetGradient().AlphaKeys().at(1).time, time) << percent;
  }
}

TEST_F(PathLine, ScrollsDashesThatKeepTheirProportions) {
  Run("path:SetPathWidth(2) path:SetPathWidth(0)");
  Step(4, 0.25);
  EXPECT_EQ(line->Block().GetVector("_MainTex_ST"), (Engine::Vector4{6, 1, -0.2f, 0}));
}

}  // namespace
