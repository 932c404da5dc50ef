/*
 * Checks that Lua scripts can start, chain, question and kill tweens, and can cast rays. A script
 * starts the movement, world.Step moves time on, and the node or another script shows the result.
 * Variables that later scripts use are global for this reason.
 */
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace {

class MotionScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(MotionScriptTest, ChainsSteersAndHears) {
  Engine::Node* node = World::Make("node");
  Run(R"(
    node = Engine.Scene.Find("node")
    notes = {}
    tween = Engine.Tweens.MoveTo(node, Engine.Vector3(10, 0, 0), 1)
      :SetEase("Linear"):SetTarget(node):OnComplete(function() notes[#notes + 1] = "completed" end)
    Engine.Tweens.Count(0, 1, 0.5, function(value) notes[#notes + 1] = value end):SetEase(1)
  )");
  // A quarter of the move gives 2.5, while the count, which lasts half as long, is already
  // halfway.
  world.Step(1, 0.25);
  EXPECT_EQ(Run("return notes[1]"), "0.5");
  EXPECT_EQ(node->Position(), Engine::Vector3(2.5f, 0, 0));
  // Run gives a boolean as True, whereas tostring within Lua writes it in small letters.
  EXPECT_EQ(Run("return tween:IsPlaying()"), "True");
  world.Step(3, 0.25);
  EXPECT_EQ(Run("return notes[#notes]"), "completed");
  EXPECT_EQ(Run("return tween:IsDone()"), "True");

  // Each number fits into a float, but the distance between the first two points, 6e38, does not.
  // The node must land on the last point, not on something infinite.
  Run("local far = Engine.Vector3(3e38, 3e38, 3e38) "
      "Engine.Tweens.MoveAlong(node, {points = {far, far * -1, Engine.Vector3(0, 0, 0)}, type = 0}, 1)");
  world.Step(1, 0.25);
  EXPECT_EQ(node->Position(), Engine::Vector3());  // such a way has no middle
  Run("Engine.Tweens.Kill(node) node.position = Engine.Vector3(10, 0, 0)");

  Run("walk = Engine.Tweens.MoveAlong(node, {points = {Engine.Vector3(20, 0, 0)}, type = 1}, 1)");
  world.Step(1, 0.25);
  Run("Engine.Tweens.Kill(node, false, 5)");  // another one's id
  EXPECT_EQ(Run("return walk:IsAlive()"), "True");
  Run("Engine.Tweens.Kill(node)");
  // A killed tween leaves the node where it was, neither back at 10 nor on at 20.
  const Engine::Vector3 place = node->Position();
  EXPECT_GT(place.x, 10);
  world.Step(1, 0.25);
  EXPECT_EQ(node->Position(), place);
}

TEST_F(MotionScriptTest, CastsRays) {
  // The box is 2 deep around z = 10, so the ray meets its near side at 9.
  World::Make("wall")->SetPosition({0, 0, 10});
  EXPECT_EQ(Run(R"(
    local wall = Engine.Scene.Find("wall")
    local box = wall:AddComponent("BoxCollider")
    box.size = Engine.Vector3(2, 2, 2)
    local hit = Engine.Rays.Nearest(Engine.Ray(Engine.Vector3(0, 0, 0), Engine.Vector3(0, 0, 1)))
    return tostring(hit.node == wall) .. " " .. hit.distance
  )"),
            "true 9.0");
}

}  // namespace
