/*
 * Takes items out of a pool and puts them back, and checks which node comes out and in what state.
 * The pool copies a prototype found by its key, keeps returned items hidden below a parent node,
 * and can lead a hash back to the item last pushed with it. Hiding works either by deactivating or
 * by moving away, as chosen in Init.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/pool/MVUIPool.h"

namespace {

class UiPool : public testing::Test {
 protected:
  GameWorld world;
  Engine::Node* parent = world.Make("pool");
  // The prototype is itself a child of the pool's parent, so it counts in the child counts below.
  Engine::Node* row = world.Make("row", parent);
  MVUIPool pool;
};

TEST_F(UiPool, HandsOutCopiesAndTheSameItemForTheSameHash) {
  pool.Init(parent, true, false);
  EXPECT_FALSE(pool.HasUsableObj("row"));
  Engine::Node *a = pool.Pop("row"), *b = pool.Pop("row"), *c = pool.Pop("row");
  EXPECT_NE(a, row);
  EXPECT_EQ(a->Name(), "row");
  EXPECT_FALSE(a->IsActive());

  a->SetParent(nullptr);
  a->SetActive(true);
  // The later push under "H" takes the hash over from c, so the first pop gives a. The second
  // gives b, though b was pushed without a hash.
  pool.Push("row", c, "H");
  pool.Push("row", a, "H");
  pool.Push("row", b);
  EXPECT_EQ(a->Parent(), parent);
  EXPECT_FALSE(a->IsActive());
  EXPECT_EQ(pool.Pop("row", "H"), a);
  EXPECT_EQ(pool.Pop("row", "H"), b);

  // c is still in the pool when it is destroyed, so the next pop must not hand it out.
  Engine::DestroyNow(c);
  EXPECT_FALSE(pool.Pop("row")->IsDestroyed());
  pool.Prepare("cell", world.Make("cell"), 3);
  // The prototype row, a, b and the item just popped make four, and the three cells make 7.
  // ClearAll leaves three, as many as are popped at this point.
  EXPECT_EQ(parent->ChildCount(), 7);
  pool.ClearAll();
  world.Step();
  EXPECT_EQ(parent->ChildCount(), 3);
}

TEST_F(UiPool, MayHideByMovingAway) {
  row->Add<MVUILayout>();
  row->SetPosition({5, 5, 7});
  pool.Init(parent, false, true);
  pool.PrepareFromOutside("row", row, 2);
  EXPECT_EQ(row->Position(), Engine::Vector3(5, 5, 7));

  // Child 0 is the prototype. The hidden copy stays active, so its layout is told to ignore it.
  // Popping sets x and y to 0, not to the prototype's 5, and z stays 7.
  Engine::Node* copy = parent->Child(1);
  EXPECT_TRUE(copy->IsActive() && copy->Get<MVUILayout>()->ignoreSelf);
  EXPECT_EQ(copy->Position(), Engine::Vector3(-100, -100, 7));
  EXPECT_EQ(pool.Pop("row"), copy);
  EXPECT_FALSE(copy->Get<MVUILayout>()->ignoreSelf);
  EXPECT_EQ(copy->Position(), Engine::Vector3(0, 0, 7));
}

// Misuse is logged and the pool carries on. The messages are compared in order and to the letter,
// so their spelling must stay.
TEST_F(UiPool, ReportsMisuse) {
  pool.Init(parent, true, false);
  pool.Prepare("", row);
  pool.Push("row", nullptr);
  pool.Push("cell", row);
  Engine::DestroyNow(row);
  EXPECT_EQ(pool.Pop("row"), nullptr);
  EXPECT_THAT(
      world.log.Texts(Engine::LogType::Error),
      testing::ElementsAre("[MVUIPool] can not prepare pool item by null key", "[MVUIPool] can not push null item",
                           "[MVUIPool] push item faild, can not find 'cell' list",
                           "[MVUIPool] pop item faild, can not find 'row' list"));
}

TEST_F(UiPool, AnItemGivesItselfBackOnce) {
  auto* item = row->Add<MVUIPoolItem>();
  item->Init("row", [](std::string key, Engine::Node*) { World::Note(key); });
  item->Return();
  // The second Return must not reach the callback, or the item would be in the pool twice.
  item->Return();
  EXPECT_THAT(world.TakeTrace(), testing::ElementsAre("row"));
}

}  // namespace
