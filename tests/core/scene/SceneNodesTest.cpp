/*
 * Checks the search, show, layer and component helpers on one small tree whose names repeat at
 * different depths. The repeated names make the order of a search visible, because a wrong order
 * returns a different node. Other tests destroy nodes during or between calls, to see that helpers
 * do not return or touch what is gone. Missing roots are reported in the log instead of crashing.
 */
#include <gmock/gmock.h>

#include "core/scene/ComponentSearch.h"
#include "core/scene/NodeSearch.h"
#include "core/settings/Const.h"
#include "core/text/Parameters.h"
#include "engine/scene/Component.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

using Engine::Node;
using testing::ElementsAre;
using testing::IsEmpty;

// root
// ├ near ─ (a "deep", b)
// ├ a ─ b2 ─ a2 (named "a")
// └ deep
class SceneNodesTest : public testing::Test {
 protected:
  GameWorld world;
  Node* root = world.Make("root");
  Node* near = world.Make("near", root);
  Node* a = world.Make("a", root);
  Node* deep = world.Make("deep", root);
  Node* deeper = world.Make("deep", near);
  Node* b = world.Make("b", near);
  Node* b2 = world.Make("b", a);
  Node* a2 = world.Make("a", b2);
};

TEST_F(SceneNodesTest, TheNearestNodeOfANameIsFoundFirst) {
  // The search goes level by level: deep lies directly under the root and comes before deeper,
  // although near is the earlier child.
  EXPECT_EQ(GetTrans(root, "deep"), deep);
  EXPECT_EQ(GetTrans(root, "root"), root);
  EXPECT_EQ(GetTrans(root, "dee"), nullptr);
  EXPECT_THAT(GetAllTransContains(root, "e"), ElementsAre(near, deep, deeper));

  Engine::Dictionary<std::string, Node*> found;
  // A name that is asked for twice gives one entry, and a name without a node gives none.
  GetAllTrans(root, {"b", "a", "none", "a"}, found);
  EXPECT_EQ(found.Count(), 2);
  EXPECT_EQ(found["a"], a);
  EXPECT_EQ(found["b"], b);

  // A match is not searched further, so a2 below a is missing here. The starting node itself does
  // not count, so a search from a finds a2.
  EXPECT_THAT(GetAllTrans(root, "a"), ElementsAre(a));
  EXPECT_THAT(GetAllTrans(a, "a"), ElementsAre(a2));
  EXPECT_TRUE(IsInExcludeList({"none", "b"}, root));
  // The root is counted too: itself and the seven nodes below it.
  EXPECT_EQ(GetChildCount(root), 8);
  EXPECT_EQ(GetHierarchy(a2), R"("root/a/b/a")");
  EXPECT_TRUE(IsChild(a, a) && IsChild(root, a2));
  EXPECT_FALSE(IsChild(a2, root) || IsChild(root, nullptr));
}

TEST_F(SceneNodesTest, AMissingRootIsAnErrorLine) {
  EXPECT_EQ(GetTrans(nullptr, "door"), nullptr);
  SetActive(nullptr, true);
  EXPECT_EQ(GetOneWidget<HookTracer>(nullptr), nullptr);
  SetActiveSelf(nullptr, true);
  // Four calls leave three lines, because SetActiveSelf ignores null silently.
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error),
              ElementsAre("[GetTrans error.]: door", "[SetActive go null].", "Get one Widget trans null!!"));
}

TEST_F(SceneNodesTest, ShowingReachesAllBelowAndHidingOnlyTheNode) {
  deeper->SetActive(false);
  SetActive(near, false);
  // Only near's own flag was cleared. IsActive reads b's own flag and stays true, while GetActive
  // also considers the parents.
  EXPECT_TRUE(b->IsActive());
  EXPECT_FALSE(GetActive(b));
  // Showing sets the flag on every node below, even on deeper, which had been hidden by itself.
  SetActive(near, true);
  EXPECT_TRUE(GetActive(deeper));
  SetActiveChildren(root, false);
  EXPECT_TRUE(GetActive(root));
  EXPECT_FALSE(a->IsActive() || near->IsActive());
}

// Removes its neighbour while both are being shown.
class Jealous : public Engine::Component {
 public:
  void OnEnabled() override { Engine::DestroyNow(GetNode().Parent()->Find("b")); }
};

TEST_F(SceneNodesTest, HooksMayRemoveNodesThatAreStillToBeShown) {
  // The node is hidden before the component is added, so the hook waits until SetActive shows it.
  // At that moment b, the next child of near, has not had its turn and is destroyed under the
  // walk, which must still go on to a2.
  deeper->SetActive(false);
  deeper->Add<Jealous>();
  const Engine::Ref<Node> gone = b;
  SetActive(root, true);
  EXPECT_TRUE(IsSceneObjectNull(gone));
  EXPECT_TRUE(GetActive(a2));
}

TEST_F(SceneNodesTest, ChildrenTakePlaceAndLayerOfTheParent) {
  SetLayer(root, 5);
  EXPECT_EQ(a2->Layer(), 5);
  SetLayer(a, 7);
  a->SetLocalPosition({1, 2, 3});
  b2->SetActive(false);

  // The copy takes layer 5 from near, not 7 from a, down to its children. Its position is reset to
  // zero, and the copy of the hidden b2 is shown.
  Node* copy = AddChild(near, a);
  EXPECT_EQ(copy->Parent(), near);
  EXPECT_EQ(copy->LocalPosition(), Engine::Vector3());
  Node* below = GetTrans(copy, "b");
  EXPECT_EQ(below->Layer(), 5);
  EXPECT_TRUE(GetActive(below));

  EXPECT_EQ(AddChild<HookTracer>(near)->GetNode().Layer(), 5);
  // A leading "UI" and everything up to the dot are dropped from a type name.
  EXPECT_EQ(NameForChild("UIPanel"), "Panel");
  EXPECT_EQ(NameForChild("Engine.Panel"), "Panel");
  EXPECT_EQ(NameForChild("Panel"), "Panel");
}

TEST_F(SceneNodesTest, ComponentsAreFoundAllAround) {
  auto* first = b->Add<HookTracer>();
  b->Add<HookTracer>();
  auto* second = a2->Add<HookTracer>();
  EXPECT_EQ(GetOneWidget<HookTracer>(root), first);
  std::vector<HookTracer*> all;
  GetAllWidget(root, all);
  // Only the first of the two components on b is returned, so a node gives at most one.
  EXPECT_THAT(all, ElementsAre(first, second));
  // The search upwards begins at the node itself.
  EXPECT_EQ(FindInParents<HookTracer>(a2), second);
  EXPECT_EQ(FindInParents<HookTracer>(b2), nullptr);
  EXPECT_EQ(FindInBrother<HookTracer>(deeper), first);
  near->SetActive(false);
  // With near hidden, b no longer counts, and the search reaches a2 under near's neighbour a.
  EXPECT_EQ(FindInBrother<HookTracer>(deeper), second);
  EXPECT_THAT(FindActive<HookTracer>(), ElementsAre(second));
}

TEST_F(SceneNodesTest, NodesThatWaitForTheirEndCountAsGone) {
  EXPECT_FALSE(IsTransNull(a));
  a->SetTag(Const::TagToDestroyed);
  // The tag alone makes IsTransNull true, while IsSceneObjectNull waits until the node is really
  // destroyed.
  EXPECT_TRUE(IsTransNull(a));
  EXPECT_FALSE(IsSceneObjectNull(a));
  Engine::DestroyNow(a);
  EXPECT_TRUE(IsSceneObjectNull(a));
}

TEST_F(SceneNodesTest, TheRootOfWindowsIsLookedUpAgainWhenItWasDestroyed) {
  EXPECT_EQ(UI_root(), nullptr);
  Node* old = world.Make("UI_root");
  EXPECT_EQ(UI_root(), old);
  Engine::DestroyNow(old);
  EXPECT_EQ(UI_root(), nullptr);
  // The new node lies below another one, so the lookup is not limited to the top level.
  Node* next = world.Make("UI_root", root);
  EXPECT_EQ(UI_root(), next);
}

TEST_F(SceneNodesTest, ParametersLeaveTheName) {
  // The cut runs from the first "[" to the last "]", so "[1]name[2]" loses everything and "a[1]b"
  // keeps its b. Without a "]" after a "[" the name stays whole.
  const std::pair<const char*, const char*> names[] = {
      {"btn[3][4]", "btn"}, {"[1]name[2]", ""}, {"name]", "name]"}, {"a]b[", "a]b["}, {"a[1]b", "ab"}};
  for (const auto& [before, after] : names) {
    a->SetName(before);
    RemoveParamList(a);
    EXPECT_EQ(a->Name(), after);
  }
}
