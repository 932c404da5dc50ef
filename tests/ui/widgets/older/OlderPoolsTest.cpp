/*
 * Checks how two node pools choose between a stored node and a fresh copy. The ItemPool tests
 * share a list whose children become templates or stored items by name; nodes leave through
 * GetItem, return through AddItem, and the order in which they come out again is compared. The
 * style pool test uses the shared instance below the manager's root, so it loads the game's
 * resources first.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/older/MVItemPool.h"
#include "ui/widgets/older/MVUIStylePool.h"

namespace {

using Engine::Node;
using testing::ElementsAre;

class ItemPool : public testing::Test {
 protected:
  ItemPool() {
    // The "[3]" does not count as part of the name: child 0 is the template of "a", and child 1 is
    // a stored item of the same name.
    for (const char* name : {"a", "[3]a", "b"}) world.Make("label", world.Make(name, parent))->SetActive(false);
    pool.Init(parent);
  }

  GameWorld world;
  Node* parent = world.Make("list");
  MVItemPool pool;
};

TEST_F(ItemPool, FirstOfANameIsItsTemplate) {
  world.SetGlobal("list", parent);
  EXPECT_EQ(world.Evaluate("pool = MVItemPool() pool:Init(list) return pool:GetItem('a', 0, true)").AsObject(),
            parent->Child(1));
  EXPECT_TRUE(parent->Child(1)->Child(0)->IsActive());
  // Child 1 is in use by now, so index 1 yields a copy, appended as child 3. "c" has no template
  // and only leaves an error.
  world.Run("pool:GetItem('a', 1, false) pool:GetItem('c', 2, false) pool:SetOtherDeactive()");
  ASSERT_EQ(parent->ChildCount(), 4);
  EXPECT_EQ(parent->Child(3)->Name(), "a");
  EXPECT_TRUE(parent->Child(3)->IsActive() && !parent->Child(3)->Child(0)->IsActive());
  EXPECT_FALSE(parent->Child(0)->IsActive() || parent->Child(2)->IsActive());
  EXPECT_THAT(world.log.Texts(), ElementsAre("[Error, GetItem !m_item_dict.ContainsKey:c"));
}

TEST_F(ItemPool, PrefersTheNodeOfTheIndexThenAShownOneThenTheLast) {
  std::vector<Node*> items;
  for (int index = 0; index < 4; ++index) items.push_back(pool.GetItem("a", index));
  for (int index = 0; index < 4; ++index) pool.AddItem(items[index], false, index);
  // Giving items[0] back twice must store it once, or the last GetItem("a", 0) would return it
  // again instead of a new copy.
  pool.AddItem(items[0], false, 0);
  pool.SetOtherDeactive();
  items[1]->SetActive(true);
  EXPECT_EQ(pool.GetItem("a", 2), items[2]);
  // No node was given back for index 9, so the shown items[1] goes first, then the later of the
  // two left, items[3], then items[0].
  EXPECT_EQ(pool.GetItem("a", 9), items[1]);
  EXPECT_EQ(pool.GetItem("a", 9), items[3]);
  EXPECT_EQ(pool.GetItem("a", 9), items[0]);
  EXPECT_THAT(items, testing::Not(testing::Contains(pool.GetItem("a", 0))));
  EXPECT_FALSE(pool.JudgeItemNeedForceDrawCall(2, items[2]));
  EXPECT_TRUE(pool.JudgeItemNeedForceDrawCall(2, items[1]));
}

TEST_F(ItemPool, DestroyedNodesAreDropped) {
  Engine::DestroyNow(parent->Child(1));
  Node* copy = pool.GetItem("a");
  ASSERT_TRUE(copy);
  pool.AddItem(copy);
  pool.ClearAllItem();
  world.Step();
  EXPECT_EQ(parent->ChildCount(), 2);
  // With its template gone "a" cannot be copied any more, so the result is null.
  Engine::DestroyNow(parent->Child(0));
  EXPECT_FALSE(pool.GetItem("a"));
}

TEST(StylePool, HandsOutIdleItemsThenCopiesOfTheTemplate) {
  GameWorld world;
  world.UseResourcesOfGame();
  MVUIStylePool& pool = *MVUIStylePool::instance();
  EXPECT_EQ(MVUIManager::root()->Child(2), &pool.GetNode());
  Node* style = MVUIManager::CreateElement<Node>();
  Node* page = MVUIManager::CreateElement<Node>();
  EXPECT_FALSE(pool.LoadStyle("btn/red", page));
  pool.Prepare("btn@red", style, 3, true);
  const std::vector<Node*> idle = pool.GetNode().Children();
  // "btn/red" and "btn@red" name the same list, and idle items are taken from its end.
  EXPECT_EQ(pool.LoadStyle("btn/red", page), idle[2]);
  EXPECT_EQ(pool.LoadStyle("btn/red", page), idle[1]);
  Node* copy = pool.LoadStyle("btn/red", page);
  EXPECT_TRUE(copy != style && copy->Parent() == page);

  world.log.Clear();
  pool.OnItemReturn("btn/red", copy);
  EXPECT_EQ(pool.Pop("btn@red", page), copy);
  pool.OnItemReturn("btn/red", world.Make("plain"));
  pool.Push("other", copy);
  EXPECT_THAT(world.log.Texts(), ElementsAre("can not return Transform item to MVUIStylePool.",
                                             "[MVUIPool] push item faild, can not find 'other' cache list"));
}

}  // namespace
