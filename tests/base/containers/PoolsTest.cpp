/*
 * Checks the pools, from the one that decides itself what to drop to the one that leaves this to
 * its owner, and a queue. The keyed ObjectPool orders its objects by use; an Add beyond the size
 * drops old ones and reports them to HandleRemove, while CanRemove may hold them back. The fixture
 * records those reports in a string of keys. RentPool is static for each type, so its tests use
 * types of their own.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "base/containers/ObjectPool.h"
#include "base/containers/ObjectPoolNew.h"
#include "base/containers/RentPool.h"
#include "base/containers/SafeQueue.h"
#include "support/LogCapture.h"

using testing::ElementsAre;

namespace {

using Item = std::shared_ptr<std::string>;

Item Make(std::string name) {
  return std::make_shared<std::string>(std::move(name));
}

struct KeyedPoolTest : testing::Test {
  ObjectPool<std::string, Item> pool{3};
  std::string removed;

  KeyedPoolTest() {
    pool.HandleRemove = [this](const std::string& key, const Item&) { removed += key; };
  }
  void Add(std::string_view keys, std::string_view bundle = "") {
    for (char key : keys) pool.AddObject(std::string(1, key), Make(std::string(1, key)), bundle);
  }
  // From the least recently used on. Looking a key up in this order leaves the order as it is.
  std::string Order() {
    // The test for removal refuses each object, so ClearObjList walks from the newest to the
    // oldest without removing any. Inserting at the front turns the sequence round. Afterwards
    // CanRemove is empty, so a test that has set its own must do so again.
    std::string order;
    pool.CanRemove = [&](const std::string& key, const Item&) {
      order.insert(0, key);
      return false;
    };
    pool.ClearObjList();
    pool.CanRemove = nullptr;
    return order;
  }
};

TEST_F(KeyedPoolTest, TheLongestUnusedLeaves) {
  Add("abc");
  // Looking a up makes it the newest, so the order is b, c, a and the next Add drops b.
  EXPECT_EQ(*pool["a"], "a");
  Add("d");
  EXPECT_EQ(removed, "b");
  EXPECT_EQ(Order(), "cad");
}

TEST_F(KeyedPoolTest, ShrinksByOneForEachObjectAdded) {
  Add("abc");
  // The smaller size alone removes nothing. The next Add drops one object for the one it brings,
  // so three remain.
  pool.SetMaxPoolSize(0);
  EXPECT_EQ(pool.GetUsedSize(), 3);
  Add("d");
  EXPECT_EQ(Order(), "bcd");
}

TEST_F(KeyedPoolTest, AWindowThatStillShowsIsPutBack) {
  pool.HandleRemove = [this](const std::string& key, const Item& object) {
    removed += key;
    // The handler adds a again while the pool is still removing it. It comes in behind d, and b
    // has to leave instead. The limit on the record keeps this from going on forever.
    if (key == "a" && removed.size() < 3) pool.AddObject(key, object);
  };
  Add("abcd");
  EXPECT_EQ(removed, "ab");
  EXPECT_EQ(Order(), "cda");
}

TEST_F(KeyedPoolTest, ADestroyedObjectIsDroppedWhenSomebodyLooks) {
  Add("a");
  pool.GetObjectHash()["a"] = nullptr;
  EXPECT_TRUE(pool.ContainsKey("a"));
  // ContainsKey looks at the key alone. It takes a lookup to notice the null object and drop the
  // entry, and HandleRemove isn't told.
  EXPECT_EQ(pool["a"], nullptr);
  EXPECT_FALSE(pool.ContainsKey("a"));
  EXPECT_EQ(pool.GetUsedSize(), 0);
  EXPECT_EQ(removed, "");
}

TEST_F(KeyedPoolTest, BundleMatesLeaveTogether) {
  pool.SetMaxPoolSize(2);
  pool.CanRemove = [](const std::string&, const Item&) { return true; };
  Add("ab", "first");
  Add("c", "second");
  // Adding c exceeds the size of 2, and b goes along with a as both came from "first".
  // HandleRemove hears of a alone.
  EXPECT_EQ(removed, "a");
  EXPECT_EQ(Order(), "c");
}

TEST_F(KeyedPoolTest, TheNewKeyStaysThoughItCameFromThatBundleBefore) {
  pool.SetMaxPoolSize(1);
  pool.CanRemove = [](const std::string&, const Item&) { return true; };
  Add("a", "old");
  // The pool must forget here that a came from "old". Otherwise b, when it leaves as the last one
  // from "old", would take the new a with it.
  pool.DeleteObject("a");
  Add("b", "old");
  Add("a", "new");
  EXPECT_EQ(removed, "ab");
  EXPECT_EQ(Order(), "a");
}

TEST_F(KeyedPoolTest, WhatTheTestKeepsStaysBeyondTheSize) {
  pool.SetMaxPoolSize(0);
  pool.CanRemove = [](const std::string& key, const Item&) { return key == "b"; };
  Add("abc");
  EXPECT_EQ(removed, "b");
  EXPECT_EQ(Order(), "ac");
  pool.ClearObjList();  // without a test all go, the newest first
  EXPECT_EQ(removed, "bca");
}

TEST(ObjectPoolNew, LeavesEverythingToItsOwner) {
  ObjectPoolNew<std::string, Item> pool(2);
  for (const char* key : {"a", "b", "c"}) pool.AddObject(key, Make(key));
  Item found;
  EXPECT_TRUE(pool.GetObject("a", found));
  // Three keys stay although the size is 2, and GetObject moves a to the end.
  EXPECT_THAT(pool.KeyList(), ElementsAre("b", "c", "a"));
  pool.DeleteObject(pool.KeyList()[1]);
  EXPECT_THAT(pool.KeyList(), ElementsAre("b", "a"));
  EXPECT_TRUE(pool.ContainsKey("a") && !pool.ContainsKey("c"));
}

struct Rented {
  int number = 0;
};
using RentedPool = MavoGame::ObjectPool<std::shared_ptr<Rented>>;

TEST(RentPool, GivesTheOldestBackFirst) {
  const auto a = std::make_shared<Rented>(Rented{1}), b = std::make_shared<Rented>(Rented{2});
  struct Picky : RentedPool::IObject {
    std::shared_ptr<Rented> Create() override { return std::make_shared<Rented>(Rented{9}); }
    bool Find(const std::shared_ptr<Rented>& t) override { return t->number == 2; }
  } picky;
  // The second return of a isn't kept: after b and a have gone out, the last Rent has to make a
  // new object, with the number 0.
  for (const auto& object : {a, a, b}) RentedPool::Return(object);
  EXPECT_EQ(RentedPool::Rent(&picky), b);
  // Nothing that is free matches, so Create of the picky caller supplies the 9, although a is
  // still there.
  EXPECT_EQ(RentedPool::Rent(&picky)->number, 9);
  EXPECT_EQ(RentedPool::Rent(), a);
  EXPECT_EQ(RentedPool::Rent()->number, 0);
}

TEST(RentPool, ComplainsOfObjectsThatDontComeBack) {
  struct Lost {};
  using Pool = MavoGame::ObjectPool<std::shared_ptr<Lost>>;
  const LogCapture log;
  for (int rent = 0; rent < 1023; ++rent) Pool::Rent();
  EXPECT_EQ(log.Lines().size(), 0u);
  // The complaint comes once within the second 1023 rents and isn't repeated for each further one.
  for (int rent = 0; rent < 1023; ++rent) Pool::Rent();
  EXPECT_EQ(log.Lines().size(), 1u);
  Pool::Return(nullptr);
  ASSERT_EQ(log.Lines().size(), 2u);
  EXPECT_THAT(log.Texts().back(), testing::StartsWith("LogType： Error [E]::Returning Null object in ObjectPool"));
  std::string report;
  MavoGame::ObjectPoolTracer::Trace(report);
  EXPECT_THAT(report, testing::HasSubstr("Lost>: 1023 rented, 0 free\n"));
}

TEST(SafeQueue, FirstInFirstOut) {
  SafeQueue<int> queue;
  EXPECT_EQ(queue.Pop(), 0);
  // LimitPush refuses once the count has reached the limit: 0 of 0 here, and 2 of 2 below.
  EXPECT_FALSE(queue.LimitPush(1, 0));
  EXPECT_TRUE(queue.LimitPush(1, 2));
  queue.Push(2);
  EXPECT_FALSE(queue.LimitPush(3, 2));
  EXPECT_EQ(queue.Pop(), 1);
  queue.Clear();
  EXPECT_EQ(queue.Count(), 0);
}

}  // namespace
