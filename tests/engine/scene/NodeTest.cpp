/*
 * Checks the node tree, from paths, sibling order and parents to placement in the world and access
 * to nodes by described names. The NodeTest suites build below one top node, which their fixture
 * destroys afterwards, while the last two tests use a World of their own. Placement is compared
 * with a small tolerance where rotations may round, and exactly where plain numbers suffice.
 */
#include "engine/scene/Node.h"

#include <gmock/gmock.h>

#include "engine/content/Instantiate.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/scene/module.h"
#include "engine/values/Call.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"
#include "support/World.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

// A top node that is gone after the test, with all below it.
class NodeTest : public testing::Test {
 protected:
  ~NodeTest() override { DestroyNow(m_top); }
  // A null parent means the top node, not the scene's root, so that the destructor catches the
  // node.
  Node* Make(std::string_view name, Node* parent = nullptr) { return Node::Make(name, parent ? parent : m_top); }

  Node* m_top = Node::Make("top");
};

using NodeTree = NodeTest;
using NodePlacement = NodeTest;

void ExpectNear(Vector3 value, Vector3 expected) {
  EXPECT_LT(Vector3::Distance(value, expected), 1e-4f) << value.x << " " << value.y << " " << value.z << " is not "
                                                       << expected.x << " " << expected.y << " " << expected.z;
}

}  // namespace

TEST_F(NodeTree, FindTakesDirectChildrenStepByStep) {
  Node* window = Make("window");
  Make("list")->SetActive(false);
  Node* list = Make("list", window);
  Node* item = Make("item", list);
  list->SetActive(false);
  EXPECT_EQ(m_top->Find("window/list/item"), item) << "hidden ones count";
  EXPECT_EQ(m_top->Find(""), m_top);
  EXPECT_EQ(m_top->Find("item"), nullptr);
  EXPECT_EQ(m_top->Find("list/item"), nullptr) << "the first of that name has no such child";
}

TEST_F(NodeTree, TheSceneFindsActiveNodesAtAnyDepth) {
  Node* hidden = Make("manager");
  hidden->SetActive(false);
  Node* manager = Make("manager", Make("deep"));
  Node* log = Make("log", manager);
  // The hidden manager was made first and is passed over. The first name of a path may lie at any
  // depth, but the next must be a direct child, so deep/log fails with manager in between.
  EXPECT_EQ(Scene::Find("manager"), manager);
  EXPECT_EQ(Scene::Find("manager/log"), log);
  EXPECT_EQ(Scene::Find("deep/log"), nullptr);
  // Destroy dooms the node without freeing it yet: names no longer lead to it, but its id still
  // does.
  Destroy(manager);
  EXPECT_EQ(Scene::Find("manager"), nullptr) << "doomed";
  EXPECT_EQ(Scene::Find("log"), nullptr) << "below a doomed one";
  EXPECT_EQ(Scene::FindById(manager->Id()), manager);
}

TEST_F(NodeTree, SiblingsKeepTheirOrder) {
  Node* a = Make("a");
  Node* b = Make("b");
  Node* c = Make("c");
  a->SetSiblingIndex(-1);
  EXPECT_THAT(m_top->Children(), ElementsAre(b, c, a));
  // The node is taken out before it is put back: (b, c, a) without a is (b, c), and index 1 lies
  // between them. The -1 above and the 7 below both mean the end.
  a->SetSiblingIndex(1);
  EXPECT_THAT(m_top->Children(), ElementsAre(b, a, c));
  c->SetSiblingIndex(0);
  EXPECT_THAT(m_top->Children(), ElementsAre(c, b, a));
  b->SetSiblingIndex(7);
  EXPECT_THAT(m_top->Children(), ElementsAre(c, a, b));
  EXPECT_EQ(b->SiblingIndex(), 2);
  EXPECT_THROW(m_top->Child(3), RangeError);
}

TEST_F(NodeTree, ALayerThatIsNoneChangesNothing) {
  m_top->SetLayer(31);
  m_top->SetLayer(Scene::LayerByName("nowhere"));
  m_top->SetLayer(32);
  EXPECT_EQ(m_top->Layer(), 31);
}

TEST_F(NodeTree, NoNodeMovesBelowItself) {
  Node* parent = Make("parent");
  Node* child = Make("child", parent);
  EXPECT_THROW(parent->SetParent(child), ArgumentError);
  EXPECT_THROW(parent->SetParent(parent), ArgumentError);
  EXPECT_EQ(parent->Parent(), m_top);
}

TEST_F(NodeTree, ARectangleComesFromTheParentAtBirth) {
  Node* canvas = Make("canvas");
  Node* before = Make("before", canvas);
  // The rectangle comes too late for the child that is there already; a node takes one from its
  // parent only when it is made.
  canvas->MakeRect();
  EXPECT_EQ(before->Rect(), nullptr);
  Node* after = Make("after", canvas);
  ASSERT_NE(after->Rect(), nullptr);
  EXPECT_EQ(after->Rect()->SizeDelta(), Vector2(100, 100));
  EXPECT_EQ(after->GetPart("RectTransform"), after);
  EXPECT_EQ(before->GetPart("RectTransform"), nullptr);
  EXPECT_EQ(before->GetPart("Transform"), before);
}

TEST_F(NodePlacement, ChildrenFollowAtOnce) {
  Node* parent = Make("parent");
  Node* child = Make("child", parent);
  child->SetLocalPosition({0, 0, 1});
  parent->SetLocalPosition({10, 0, 0});
  parent->SetEuler({0, 90, 0});
  // A quarter turn about y carries the child's +z offset to +x, so 10 + 1 = 11; with the scale of
  // 2 set below it is 10 + 2 = 12.
  ExpectNear(child->Position(), {11, 0, 0});
  ExpectNear(child->Forward(), {1, 0, 0});
  parent->SetLocalScale({2, 2, 2});
  ExpectNear(child->Position(), {12, 0, 0});
  EXPECT_EQ(child->Scale(), Vector3(2, 2, 2));
  ExpectNear(child->ToLocal(child->ToWorld({1, 2, 3})), {1, 2, 3});
  ExpectNear(child->DirectionToWorld({0, 0, 1}), {1, 0, 0});
}

TEST_F(NodePlacement, AMoveMarksAllBelow) {
  Node* parent = Make("parent");
  Node* child = Make("child", parent);
  child->ClearChanged();
  EXPECT_FALSE(child->HasChanged());
  parent->SetLocalPosition({1, 0, 0});
  EXPECT_TRUE(child->HasChanged());
  child->ClearChanged();
  // Nothing has asked for the child's placement since the first move, and still the second one
  // must mark it again.
  parent->SetLocalPosition({2, 0, 0});
  EXPECT_TRUE(child->HasChanged());
}

TEST_F(NodePlacement, ANewParentKeepsTheWorldOrTheLocalPlacement) {
  Node* parent = Make("parent");
  parent->SetPosition({5, 0, 0});
  parent->SetEuler({0, 0, 90});
  parent->SetLocalScale({2, 2, 2});
  Node* node = Make("node");
  node->SetPosition({1, 2, 3});
  node->SetEuler({30, 0, 0});
  node->SetParent(parent);
  ExpectNear(node->Position(), {1, 2, 3});
  ExpectNear(node->Euler(), {30, 0, 0});
  ExpectNear(node->Scale(), {1, 1, 1});
  // The parent's scale of 2 is made up for by 1 / 2, so that the world scale stays 1.
  EXPECT_EQ(node->LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
  node->SetParent(nullptr, false);
  EXPECT_EQ(node->LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
  // Now a root, the node is out of the fixture's reach and must go here.
  DestroyNow(node);
}

// 110 degrees around x are also (70, 180, 180).
TEST_F(NodePlacement, AnglesAreReadAsTheyWereGivenUntilTheRotationChanges) {
  Node *plain = Make("plain"), *turned = Make("turned"), *lid = Make("lid", plain);
  turned->SetLocalEuler({0, 40, 0});
  for (const Vector3 given : {Vector3(110, 0, 0), {180, 0, 0}, {250, 30, 0}, {95, 90, 200}}) {
    lid->SetLocalEuler(given);
    ExpectNear(lid->LocalEuler(), given);
    ExpectNear(lid->Euler(), given);
    const Quaternion rotation = lid->LocalRotation();
    // The rotation goes away and comes back without angles, and still the given ones must be read:
    // they hold again once the rotation is the one they stood for.
    lid->SetLocalRotation({});
    ExpectNear(lid->LocalEuler(), {});
    lid->SetLocalRotation(rotation);
    lid->SetParent(m_top);
    lid->SetParent(plain);
    ExpectNear(lid->LocalEuler(), given);
    Node* copy = Instantiate(*lid);
    ExpectNear(copy->LocalEuler(), given);
    DestroyNow(copy);
    // This parent is turned by 40 degrees, so the local angles differ from the given ones, and it
    // is the world angles that must be read back.
    lid->SetParent(turned);
    lid->SetEuler(given);
    ExpectNear(lid->Euler(), given);
    lid->SetParent(plain);
  }
  // Angles outside the circle are brought into it: -10 + 360 = 350, 360 gives 0, 725 - 720 = 5.
  lid->SetLocalEuler({-10, 360, 725});
  ExpectNear(lid->LocalEuler(), {350, 0, 5});
  lid->SetLocalRotation(Quaternion::AngleAxis(110, {1, 0, 0}));
  ExpectNear(lid->LocalEuler(), {70, 180, 180});
}

TEST_F(NodePlacement, AFlatAxisGivesZero) {
  Node* flat = Make("flat");
  flat->SetLocalScale({1, 1, 0});
  Node* child = Make("child", flat);
  child->SetPosition({3, 4, 5});
  // A scale of 0 cannot be divided by; the axis gives 0 instead of an infinite number.
  EXPECT_EQ(child->LocalPosition(), Vector3(3, 4, 0));
  EXPECT_EQ(child->ToLocal({4, 4, 9}), Vector3(1, 0, 0));
}

TEST_F(NodePlacement, TurnsAboutAPointAndLooksAtOne) {
  Node* node = Make("node");
  node->SetPosition({0, 0, 2});
  node->RotateAround({0, 0, 0}, {0, 1, 0}, 90);
  ExpectNear(node->Position(), {2, 0, 0});
  ExpectNear(node->Forward(), {1, 0, 0});
  node->LookAt({2, 0, -5});
  ExpectNear(node->Euler(), {0, 180, 0});
  // The node looks along -z now, so a step along its own z goes from 0 to -1; with false the step
  // follows the world's axes and leads back.
  node->Translate({0, 0, 1});
  ExpectNear(node->Position(), {2, 0, -1});
  node->Translate({0, 0, 1}, false);
  ExpectNear(node->Position(), {2, 0, 0});
  node->SetUp({1, 0, 0});
  ExpectNear(node->Up(), {1, 0, 0});
}

TEST(SceneDescription, ReachesNodesByName) {
  ClassRegistry registry;
  DescribeScene(registry);
  World world;
  Node* node = World::Make("window");
  World::Make("icon", node);
  const ClassInfo& info = *registry.Find("Engine.Node");
  const Value found = CallMethod(info, node, "Find", std::vector<Value>{"icon"}).front();
  EXPECT_EQ(found.AsObject(), node->Child(0));
  WriteField(*info.FindField("position"), node, Vector3(1, 2, 3));
  EXPECT_EQ(node->Position(), Vector3(1, 2, 3));
  for (const char* name : {"Component", "Routine", "RoutineHandle", "Scene"}) {
    EXPECT_FALSE(registry.Find(name)->Methods().empty()) << name;
  }
}

TEST(SceneClear, SparesMarkedNodesAndRestartsTheScenesTime) {
  World world;
  Ref<Node> old = World::Make("old");
  Ref<Node> manager = World::Make("manager", old);
  Ref<Node> log = World::Make("log", manager);
  Ref<Node> other = World::Make("other", old);
  // manager lies below old, which does not survive Clear, so it has to become a root itself, and
  // log stays below it.
  Scene::KeepThroughScenes(*manager);
  world.Step(4, 0.25);
  EXPECT_EQ(Clock::TimeSinceSceneLoaded(), 1);
  Scene::Clear();
  EXPECT_THAT(Scene::Roots(), ElementsAre(manager));
  EXPECT_EQ(log->Parent(), manager);
  EXPECT_EQ(other, nullptr);
  world.Step(1, 0.25);
  EXPECT_EQ(Clock::TimeSinceSceneLoaded(), 0.25);
}
