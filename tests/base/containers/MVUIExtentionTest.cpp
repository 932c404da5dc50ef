/*
 * Checks the component searches of MVUIExtention, which fill lists taken from a pool, and the way
 * such lists are given back. A caller takes a list, uses it and hands it to Recycle; the next
 * search of that type gets the same storage. Comparing data pointers proves the reuse.
 */
#include "base/containers/MVUIExtention.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/MeshBuilder.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using testing::ElementsAre;

namespace {

TEST(MVUIExtention, FindsBelowAboveAndOnTheNode) {
  World world;
  Engine::Node* root = world.Make("root");
  Engine::Node* hidden = world.Make("hidden", root);
  HookTracer* top = root->Add<HookTracer>();
  HookTracer* low = hidden->Add<HookTracer>();
  HookTracer* second = hidden->Add<HookTracer>();
  // The flag of the searches decides whether components on this inactive node are found.
  hidden->SetActive(false);

  std::vector<HookTracer*> list = MVUIExtention::GetComponentsInChildrenWithPool<HookTracer>(*root, true);
  EXPECT_THAT(list, ElementsAre(top, low, second));
  const HookTracer* const* storage = list.data();
  MVUIExtention::Recycle(list);
  list = MVUIExtention::GetComponentsInChildrenWithPool<HookTracer>(*top, false);
  EXPECT_EQ(list.data(), storage);
  EXPECT_THAT(list, ElementsAre(top));
  MVUIExtention::Recycle(list);
  // The search upwards starts with the node itself, so low and second come before top. Without
  // inactive nodes just top is left.
  EXPECT_THAT(MVUIExtention::GetComponentsInParentWithPool<HookTracer>(*low, true), ElementsAre(low, second, top));
  EXPECT_THAT(MVUIExtention::GetComponentsInParentWithPool<HookTracer>(*low, false), ElementsAre(top));
  EXPECT_THAT(MVUIExtention::GetComponentsWithPool<HookTracer>(*hidden), ElementsAre(low, second));
}

TEST(MVUIExtention, TakesBackListsOfVertices) {
  std::vector<Engine::CanvasVertex> vertices = Engine::ListPool<Engine::CanvasVertex>::Take();
  vertices.resize(6);
  const Engine::CanvasVertex* storage = vertices.data();
  MVUIExtention::Recycle(vertices);
  vertices = Engine::ListPool<Engine::CanvasVertex>::Take();
  // The six vertices are gone, but their storage is kept for the next taker.
  EXPECT_TRUE(vertices.empty());
  EXPECT_EQ(vertices.data(), storage);
}

}  // namespace
