/*
 * Checks rays against colliders, triggers that report who enters and leaves, and the exact overlap
 * test of solids. Put() makes a node with one shape at a place, and the ray tests then ask Rays
 * without stepping the world, since a ray sees the scene as it stands. Triggers do need steps:
 * their Listener notes each arrival and departure during them. The last test works on Solid alone
 * and needs no world.
 */
#include "engine/physics/Rays.h"

#include <gmock/gmock.h>

#include "engine/motion/Tweens.h"
#include "engine/physics/Triggers.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;

class Listener final : public Component, public TriggerListener {
 public:
  // Naming the base makes the type known as a component to the type information.
  static void Describe(TypeInfo<Listener>& type) { type.Base<Component>(); }
  void OnTriggerEntered(Node& other) override { notes.push_back("+" + other.Name()); }
  void OnTriggerLeft(Node& other) override { notes.push_back("-" + other.Name()); }
  std::vector<std::string> notes;
};

class RaysTest : public testing::Test {
 protected:
  World world;
  template <class Shape>
  static Shape* Put(const char* name, Vector3 position) {
    Node* node = Node::Make(name);
    node->SetPosition(position);
    return node->Add<Shape>();
  }
};

// The direction has length 2 on purpose of the checks below: distances come out in world units, 9
// and not 4.5, so the ray's length does not matter.
const Ray kForward = {{0, 0, 0}, {0, 0, 2}};

TEST_F(RaysTest, SeeWhereThingsStandNow) {
  BoxCollider* box = Put<BoxCollider>("box", {0, 0, 10});
  box->SetSize({2, 2, 2});
  RayHit hit = Rays::Nearest(kForward);
  EXPECT_EQ(hit.distance, 9);
  EXPECT_EQ(hit.node, &box->GetNode());
  EXPECT_EQ(hit.point, Vector3(0, 0, 9));
  EXPECT_EQ(hit.normal, Vector3(0, 0, -1));
  // The box is moved without a step, and the ray must find its new place at once.
  box->GetNode().SetPosition({0, 0, 20});
  EXPECT_EQ(Rays::Nearest(kForward).distance, 19);
  // The limit of 18 lies before the box's front at 19, so there is no hit.
  EXPECT_FALSE(Rays::Nearest(kForward, 18));
  box->GetNode().SetActive(false);
  hit = Rays::Nearest(kForward);
  EXPECT_FALSE(hit);
  // A missing hit is a fresh result, with nothing left of the earlier point.
  EXPECT_EQ(hit.point, Vector3());
}

TEST_F(RaysTest, MeetEveryShape) {
  BoxCollider* box = Put<BoxCollider>("turned box", {0, 0, 10});
  box->GetNode().SetEuler({0, 45, 0});
  box->GetNode().SetLocalScale({2, 1, 2});
  // Scaled to 2 by 2 and turned by 45 degrees, the box points an edge at the ray. That edge is
  // half a diagonal, 1.41, in front of the middle.
  EXPECT_NEAR(Rays::Nearest(kForward).distance, 10 - std::sqrt(2.0f), 1e-4);
  box->SetSize({1, 1, 0});  // flat, as click areas are
  EXPECT_NEAR(Rays::Nearest(kForward).distance, 10, 1e-4);
  // Each shape is switched off before the next one, or it could be the nearest hit.
  box->SetEnabled(false);

  SphereCollider* ball = Put<SphereCollider>("ball", {0, 0.3f, 10});
  // The ray passes 0.3 below the middle of a ball of radius 0.5, so it enters sqrt(0.25 - 0.09) =
  // 0.4 before the middle.
  EXPECT_NEAR(Rays::Nearest(kForward).distance, 9.6f, 1e-4);
  EXPECT_FALSE(Rays::Nearest({{0, 0.3f, 10}, {0, 0, 1}}));  // begins inside
  ball->SetEnabled(false);

  CapsuleCollider* capsule = Put<CapsuleCollider>("capsule", {0, 0, 10});
  capsule->SetHeight(4);
  // With height 4 and radius 0.5 the straight part ends at 1.5. At 1.2 the ray meets the side at
  // 9.5; at 1.8 it meets the round cap 0.3 above the cap's centre, again 0.4 before the middle.
  EXPECT_NEAR(Rays::Nearest({{0, 1.2f, 0}, {0, 0, 1}}).distance, 9.5f, 1e-4);
  EXPECT_NEAR(Rays::Nearest({{0, 1.8f, 0}, {0, 0, 1}}).distance, 9.6f, 1e-4);
  EXPECT_NEAR(Rays::Nearest({{0, 9, 10}, {0, -1, 0}}).distance, 7, 1e-4);
  EXPECT_FALSE(Rays::Nearest({{0, 2.1f, 0}, {0, 0, 1}}));
  capsule->SetEnabled(false);

  MeshCollider* statue = Put<MeshCollider>("statue", {0, 0, 10});
  // Without a mesh the collider has no shape and cannot be hit.
  EXPECT_FALSE(Rays::Nearest({{0.2f, 0, 0}, {0, 0, 1}}));
  statue->SetMesh(New<Mesh>());
  // Two points make no triangle, yet the ray hits at 10 - 3 = 7: the collider counts as the box
  // around its vertices.
  statue->GetMesh()->SetVertices({{-1, -1, -3}, {1, 1, 3}});
  EXPECT_NEAR(Rays::Nearest({{0.2f, 0, 0}, {0, 0, 1}}).distance, 7, 1e-4);
}

TEST_F(RaysTest, ListHitsInTheOrderOfAdding) {
  std::vector<std::string> names;
  // The boxes are made from far to near, at 40, 30, 20 and 10, so the order of adding is the
  // reverse of the order by distance.
  for (int i = 0; i < 4; ++i) Put<BoxCollider>(std::to_string(i).c_str(), {0, 0, 40.0f - 10 * i});
  for (const RayHit& hit : Rays::All(kForward)) names.push_back(hit.node->Name());
  EXPECT_THAT(names, ElementsAre("0", "1", "2", "3"));
  EXPECT_EQ(Rays::Nearest(kForward).node->Name(), "3");

  // Switched off and on again it keeps its place; another layer is passed by.
  Scene::Find("1")->SetActive(false);
  Scene::Find("0")->SetLayer(4);
  // Roots() still lists the node that was switched off, in its old place as the second one made.
  Node* back = Scene::Roots()[1];
  back->SetActive(true);
  RayHit buffer[6];
  buffer[3].distance = 77;
  // The mask has every bit but that of layer 4, which leaves three hits. The fourth place of the
  // buffer must stay untouched.
  EXPECT_EQ(Rays::Fill(buffer, kForward, Rays::kUnlimited, ~(1 << 4)), 3);
  EXPECT_EQ(buffer[0].node, back);
  EXPECT_EQ(buffer[3].distance, 77);
  // All four boxes are hit, but the result never exceeds the room in the buffer.
  EXPECT_EQ(Rays::Fill({buffer, 2}, kForward), 2);
}

TEST_F(RaysTest, ATriggerSaysWhoComesAndGoes) {
  Put<BoxCollider>("wall", {0, 0, 10});
  Put<SphereCollider>("trigger", {0, 0, 0})->SetTrigger(true);
  Node* trigger = Scene::Find("trigger");
  Listener* listener = trigger->Add<Listener>();
  // The trigger travels one unit per step and overlaps the wall while their middles are less than
  // 1 apart, so the frame at 10 cannot miss it.
  Tweens::MoveTo(trigger, {0, 0, 20}, 1)->SetEase(Ease::Linear);
  world.Step(30, 0.05);
  EXPECT_THAT(listener->notes, ElementsAre("+wall", "-wall"));

  trigger->SetPosition({0, 0, 10});
  world.Step(1, 0.05);
  // Switching a node off counts as leaving, as the node still exists and can be named.
  Scene::Find("wall")->SetActive(false);
  world.Step(1, 0.05);
  EXPECT_THAT(listener->notes, ElementsAre("+wall", "-wall", "+wall", "-wall"));
  Put<CapsuleCollider>("guest", {0, 0, 10});
  world.Step(1, 0.05);
  // A destroyed node leaves without a note, since a listener would be handed a node that is gone.
  DestroyNow(Scene::Find("guest"));
  world.Step(1, 0.05);
  EXPECT_THAT(listener->notes, ElementsAre("+wall", "-wall", "+wall", "-wall", "+guest"));
}

TEST_F(RaysTest, ABodyEndsWithoutAWordAndItsTweensToo) {
  Node* node = Node::Make("node");
  bool isTold = false;
  const TweenHandle tween = Tweens::MoveTo(node, {1, 0, 0}, 1)->OnEnd([&] { isTold = true; });
  Destroy(node);
  world.Step(2, 0.1);
  // The tween ends with its node but without calling OnEnd, unlike after Kill(). Its callback
  // might otherwise reach for things that no longer exist.
  EXPECT_TRUE(tween->IsDone());
  EXPECT_FALSE(isTold);
}

TEST(Solid, OverlapsExactly) {
  const auto ball = [](Vector3 centre, float radius) {
    Solid solid;
    solid.centre = centre;
    solid.radius = radius;
    return solid;
  };
  Solid plate;  // turned by 45 degrees: its corners reach 1.41 along x
  plate.axes = {Quaternion::AngleAxis(45, {0, 0, 1}) * Vector3(1, 0, 0),
                Quaternion::AngleAxis(45, {0, 0, 1}) * Vector3(0, 1, 0), Vector3(0, 0, 1)};
  plate.extents = {1, 1, 0};
  // Along x the plate reaches its corner at 1.41, and the ball begins at 1.8 - 0.5 = 1.3. At 2 it
  // begins at 1.5 and misses.
  EXPECT_TRUE(plate.Overlaps(ball({1.8f, 0, 0}, 0.5f)));
  EXPECT_FALSE(plate.Overlaps(ball({2, 0, 0}, 0.5f)));
  // Diagonally the ball faces a side, which is 1 away: 1.41 - 0.5 = 0.91 touches, while 1.7 - 0.5
  // = 1.2 does not. Upright bounds would wrongly let the second one overlap.
  EXPECT_TRUE(plate.Overlaps(ball({1, 1, 0}, 0.5f)));
  EXPECT_FALSE(plate.Overlaps(ball({1.2f, 1.2f, 0}, 0.5f)));
  EXPECT_TRUE(plate.Overlaps(ball({0, 0, 0}, 0.1f)));
  Solid edge = plate;  // it stands on a corner above the plate's edge
  edge.extents = {1, 1, 1};
  edge.axes = {Vector3(1, 0, 0), Quaternion::AngleAxis(45, {1, 0, 0}) * Vector3(0, 1, 0),
               Quaternion::AngleAxis(45, {1, 0, 0}) * Vector3(0, 0, 1)};
  // The cube's lowest edge lies 1.41 below its middle. At 1.4 it just dips through the flat plate,
  // at 1.43 it hangs just above.
  edge.centre = {0, 0, 1.4f};
  EXPECT_TRUE(plate.Overlaps(edge));
  edge.centre = {0, 0, 1.43f};
  EXPECT_FALSE(plate.Overlaps(edge));
  edge.centre = {2.2f, 0, 1.3f};  // the bounds still meet
  EXPECT_TRUE(plate.Overlaps(edge));
  // The cube now begins at 2.45 - 1 = 1.45, beyond the plate's corner at 1.41; at 2.2 it began at
  // 1.2.
  edge.centre = {2.45f, 0, 1.3f};
  EXPECT_FALSE(plate.Overlaps(edge));

  // Balls tell the truth for every direction and size.
  for (int i = 1; i < 200; ++i) {
    // The directions come from fixed formulas, so each run tests the same ones, and the index
    // printed on failure is enough to repeat a case.
    const Vector3 way = Vector3(std::sin(i * 1.1f), std::cos(i * 2.3f), std::sin(i * 3.7f)).Normalized();
    const float a = 0.1f + (i % 7), b = 0.2f + (i % 5);
    // Two balls meet exactly when their middles are closer than the sum of the radii, so 2 percent
    // to either side of it must give different answers.
    EXPECT_TRUE(ball({}, a).Overlaps(ball(way * ((a + b) * 0.98f), b))) << i;
    EXPECT_FALSE(ball({}, a).Overlaps(ball(way * ((a + b) * 1.02f), b))) << i;
  }
}

}  // namespace
}  // namespace Engine
