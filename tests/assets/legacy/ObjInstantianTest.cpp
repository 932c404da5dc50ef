/*
 * Checks pools that copy a template node, lay the copies out and take them back for later use. The
 * fixture offers one template, item, below parent. Init decides where the template comes from and
 * how large a cell is; the calls after it hand out copies, reusing parked ones before making new
 * ones. The last test covers two pools that find their templates by name.
 */
#include "assets/pools/ObjInstantian.h"

#include <gmock/gmock.h>

#include "assets/pools/ItemPools.h"
#include "engine/kit/KitWidget.h"
#include "support/GameWorld.h"

using Engine::Node;
using Engine::Vector3;
using testing::ElementsAre;

namespace {

class ObjInstantianTest : public testing::Test {
 protected:
  static std::vector<Vector3> PositionsOf(const std::vector<Node*>& nodes) {
    std::vector<Vector3> positions;
    for (const Node* node : nodes) positions.push_back(node->LocalPosition());
    return positions;
  }

  GameWorld world;
  Node* parent = world.Make("parent");
  Node* item = world.Make("item", parent);
  ObjInstantian pool;
};

TEST_F(ObjInstantianTest, RowsAreLaidOutInTheMeasuredSizeAndTheRestIsTakenBack) {
  item->Add<Engine::KitWidget>()->SetSize(80, 40);
  world.Make("shadow_trans", item);
  pool.Init(*parent, 0, 0, 2, false);
  // The two calls run from left to right, so the second one reuses the five copies of the first
  // and parks the two it does not need.
  const std::vector<Node*> five = pool.Instantiate(5, false), three = pool.Instantiate(3, true);
  // Sizes of 0 in Init mean that the template is measured, here 80 by 40. With two columns, the
  // third copy starts the second row: x is 0 and y is -20 - 40 = -60.
  EXPECT_THAT(PositionsOf(three), ElementsAre(Vector3(0, -20, 0), Vector3(80, -20, 0), Vector3(0, -60, 0)));
  EXPECT_FALSE(five[3]->IsActive());
  EXPECT_TRUE(three[1]->Find("shadow_trans")->IsActive());
  EXPECT_FALSE(three[2]->Find("shadow_trans")->IsActive());
  EXPECT_EQ(pool.AddItem(), five[3]);

  pool.DeleteItem(item);  // which was the template
  EXPECT_EQ(pool.Instantiate(6, false).size(), 6u);
  pool.DestoryAllItem();
  EXPECT_EQ(parent->ChildCount(), 1);
}

TEST_F(ObjInstantianTest, ACopyThatWasDestroyedIsReplaced) {
  pool.Init(parent, *item, 10, 10, 0);
  // Init takes the template itself out of the parent, so the children counted from here on are
  // copies.
  EXPECT_EQ(parent->ChildCount(), 0);
  // DestroyNow goes behind the pool's back, once for a copy in use and once below for a returned
  // one. The pool must notice both and make new copies.
  Engine::DestroyNow(pool.AddItem());
  EXPECT_EQ(pool.Instantiate(1, false).at(0)->Name(), "item");
  pool.ReturnAllItem();
  Engine::DestroyNow(parent->Child(0));
  EXPECT_EQ(pool.AddItem()->Parent(), parent);
  EXPECT_THROW(pool.Instantiate(1, true), Engine::ArgumentError);
  EXPECT_THROW(ObjInstantian().Init(*world.Make("empty"), 1, 1, 1, true), Engine::ArgumentError);
}

TEST_F(ObjInstantianTest, GroupsLieOneBelowTheOther) {
  pool.Init(*parent, {{"item", 100, 80, 3}});
  std::vector<Node*> copies;
  pool.GopInstantiate(4, copies, 0, true, 0);
  // Cells are 100 high and 80 wide, three to a row and centred on x = 0. The fourth copy wraps to
  // the second row, at -50 - 100 = -150.
  EXPECT_THAT(PositionsOf(copies),
              ElementsAre(Vector3(-80, -50, 0), Vector3(0, -50, 0), Vector3(80, -50, 0), Vector3(-80, -150, 0)));
  // With false the group continues below the previous one, whose two rows take up 200.
  pool.GopInstantiate(1, copies, 0, false, 10);
  EXPECT_THAT(PositionsOf(copies), ElementsAre(Vector3(-80, -265, 0)));
  pool.GopInstantiate(1, copies, 0, true, 0);
  EXPECT_EQ(parent->ChildCount(), 5);
  EXPECT_EQ(parent->GetAllBelow<Engine::KitWidget>().size(), 1u);
  // Only one template was registered, at index 0, so index 1 is reported as an error.
  pool.GopInstantiate(1, copies, 1, true, 0);
  EXPECT_TRUE(world.log.Has(Engine::LogType::Error, "ERROR, NO THIS OBJECT"));
}

TEST_F(ObjInstantianTest, ItemPoolsKnowTheirItemsByName) {
  GameObjectPool byName;
  byName.Init(world.Make("hidden"));
  byName.Add(*item);
  Node* first = byName.Get("item");
  // The node is moved away before its return, so the pool has to recognise it without the help of
  // its parent.
  first->SetParent(nullptr);
  byName.Return(*first);
  EXPECT_EQ(byName.Get("item"), first);
  EXPECT_EQ(byName.Get("other"), nullptr);

  ListItemPool list;
  list.Init(parent);
  EXPECT_EQ(item->Parent()->Name(), "parent_list_item_pool");
  // A copy of this pool comes inactive, and showing it is left to the caller.
  EXPECT_FALSE(list.AddItem("item")->IsActive());
  EXPECT_EQ(list.AddItem("other"), nullptr);
  list.ReturnItems();
  EXPECT_EQ(parent->ChildCount(), 0);
}

}  // namespace
