/*
 * Pins down how three containers treat their storage and their order. BetterList and FastList keep
 * items in a larger buffer, so many checks tell the number of items from the slots behind them,
 * which can still be read. FastSorter keeps its items sorted in a window that can shrink and grow
 * at both ends. It is compared with simple expected sequences and, in a long random run, with a
 * sorted vector.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "base/containers/BetterList.h"
#include "base/containers/FastList.h"
#include "base/containers/FastSorter.h"

using MavoGame::BetterList;
using MavoGame::FastList;
using MavoGame::FastSorter;
using testing::ElementsAre;

namespace {

BetterList<int> ListOf(std::initializer_list<int> items) {
  BetterList<int> list;
  for (int item : items) list.Add(item);
  return list;
}

// Collects what a walk over the list meets, so unused slots of the buffer don't show up.
std::vector<int> Items(BetterList<int>& list) {
  std::vector<int> items;
  for (int item : list) items.push_back(item);
  return items;
}

TEST(BetterList, GrowsTo32AndDoubles) {
  BetterList<int> list;
  for (int item = 0; item < 32; ++item) list.Add(item);
  EXPECT_EQ(list.buffer.size(), 32u);
  EXPECT_EQ(list[0], 0);  // reading a full list grows it, too
  EXPECT_EQ(list.buffer.size(), 64u);
  EXPECT_EQ(list.size, 32);
  // Release gives up the buffer, so the next Add starts again with 32 slots.
  list.Release();
  list.Add(1);
  EXPECT_EQ(list.buffer.size(), 32u);
}

TEST(BetterList, WritingBehindTheItemsAddsOne) {
  BetterList<int> list;
  // Slot 10 lies inside the buffer but behind the items. The value is stored there, yet the size
  // grows just by one, to 1. Index 1000 lies outside the buffer and throws.
  list.Set(10, 7);
  EXPECT_EQ(list.size, 1);
  EXPECT_EQ(list[10], 7);
  EXPECT_THROW(list[-1], Engine::RangeError);
  EXPECT_THROW(list.Set(1000, 1), Engine::RangeError);
}

TEST(BetterList, InsertsAndRemovesInOrder) {
  BetterList<int> list = ListOf({1, 2, 3});
  // Indexes outside the list, 5 and -1, append. RemoveAt ignores such an index, and in both cases
  // it returns the number of items that remain, 5.
  list.Insert(5, 4);
  list.Insert(-1, 5);
  list.Insert(1, 9);
  EXPECT_THAT(Items(list), ElementsAre(1, 9, 2, 3, 4, 5));
  EXPECT_EQ(list.RemoveAt(0), 5);
  EXPECT_EQ(list.RemoveAt(17), 5);
  EXPECT_FALSE(list.Remove(8));
  EXPECT_TRUE(list.Remove(3));
  EXPECT_EQ(list.Pop(), 5);
  // ToArray cuts the buffer down to the items and hands out the buffer itself, not a copy.
  EXPECT_THAT(list.ToArray(), ElementsAre(9, 2, 4));
  EXPECT_EQ(&list.ToArray(), &list.buffer);
  EXPECT_EQ(BetterList<int>().Pop(), 0);
}

TEST(BetterList, AWalkSeesChanges) {
  BetterList<int> list = ListOf({1, 2, 3});
  std::vector<int> met;
  for (int item : list) {
    met.push_back(item);
    // The walk goes by position and asks for the size again: removing 2 moves 3 into the next
    // place, and the added 4 is still met.
    if (item == 1) list.Remove(2);
    if (item == 3) list.Add(4);
  }
  EXPECT_THAT(met, ElementsAre(1, 3, 4));
}

TEST(BetterList, SortComparesInAFixedSequence) {
  BetterList<int> list = ListOf({3, 1, 2, 1});
  std::string compared;
  list.Sort([&](int left, int right) {
    compared += std::to_string(left) + std::to_string(right) + " ";
    return left - right;
  });
  EXPECT_THAT(Items(list), ElementsAre(1, 1, 2, 3));
  // Each pass compares all neighbours and swaps those in the wrong order, until a pass swaps
  // nothing. The first turns 3 1 2 1 into 1 2 1 3, the second gives 1 1 2 3, and the third just
  // confirms it.
  EXPECT_EQ(compared, "31 32 31 12 21 23 11 12 23 ");
}

TEST(FastList, CountsAndCapacities) {
  const FastList<int> adopted(std::vector<int>{1, 2, 3, 4, 5});
  EXPECT_EQ(adopted.Count(), 5);
  FastList<int> list;
  list.Add(1);
  list.Add(2);
  EXPECT_EQ(FastList<int>(list).Count(), 8);  // the other's empty slots become items
  FastList<int> ranges;
  ranges.AddRange(std::vector<int>(10, 7));
  EXPECT_EQ(ranges.Capacity, 16);
  // A list can be added to itself: the 10 items are doubled, not repeated without end.
  ranges.AddRange(ranges);
  EXPECT_EQ(ranges.Count(), 20);
  EXPECT_THROW(ranges.AddRange({1, 2}, 1, 2), Engine::RangeError);
}

TEST(FastList, CopyingIntoASmallerListThrowsAndLaterWritesStayInside) {
  FastList<int> list(std::vector<int>(20, 1));
  FastList<int> small;
  EXPECT_THROW(list.CopyTo(small), Engine::ArgumentError);
  EXPECT_EQ(small.Count(), 0);
  FastList<int> wide(100);
  wide.Add(1);
  // The single item fits, so the copy succeeds. It also hands over the Capacity of 100, which from
  // then on says nothing about the real storage of small.
  wide.CopyTo(small);
  EXPECT_EQ(small.Capacity, 100);
  for (int item = 0; item < 50; ++item) small.Add(item);  // the storage has 8 slots only
  small.Clear();
  EXPECT_EQ(small.Count(), 0);
}

TEST(FastList, RemovesReversesAndWrites) {
  FastList<int> list;
  EXPECT_EQ(list.ToString(), "FastList");
  list.AddRange({1, 2, 3, 4});
  EXPECT_TRUE(list.Remove(2));
  EXPECT_FALSE(list.Contains(2));
  EXPECT_EQ(list[3], 4);  // the slot behind the items keeps what it held
  list.Reverse();
  EXPECT_EQ(list.ToString(), "FastList: 4, 3, 1");
  EXPECT_THROW(list.RemoveAt(3), Engine::RangeError);
  FastList<int> other;
  other.Add(9);
  // Enumerate replaces what the other list held; the 9 is gone.
  list.Enumerate(other);
  EXPECT_THAT(other.ToArray(), ElementsAre(4, 3, 1));
  FastList<std::string> texts;
  texts.Add("held");
  texts.Clear();
  // Clear empties the slots too, so the list doesn't hold on to old items.
  EXPECT_EQ(texts[0], "");
}

TEST(FastSorter, TakesFromBothEnds) {
  FastSorter<int> sorter;
  for (int item : {5, 1, 3, 4}) sorter.Add(item);
  EXPECT_EQ(sorter.PopMin(), 1);
  sorter.Add(0);  // into the slot before the others
  sorter.Add(6);
  EXPECT_EQ(sorter.PopMax(), 6);
  EXPECT_EQ(sorter.PeekMin(), 0);
  EXPECT_EQ(sorter.PeekMax(), 5);
  sorter.Clear(false);
  EXPECT_THROW(sorter.PopMin(), Engine::RangeError);
  EXPECT_THROW(sorter.PeekMax(), Engine::RangeError);
}

TEST(FastSorter, EqualItemsGoBehindTheFirstOneThatTheSearchMeets) {
  using Item = std::pair<int, char>;
  FastSorter<Item> sorter([](const Item& a, const Item& b) { return a.first - b.first; });
  for (char name : {'a', 'b', 'c', 'd'}) sorter.Add({1, name});
  std::string order;
  while (sorter.Count() > 0) order += sorter.PopMin().second;
  // With a, b and c in place the search meets b in the middle, so d goes right behind it and
  // before c.
  EXPECT_EQ(order, "abdc");
}

TEST(FastSorter, StaysSortedWhereverTheWindowLies) {
  // The fixed seed makes each run the same. Three of five draws add, so the window grows on the
  // whole while both ends keep moving. Equal numbers can't be told apart, so upper_bound is a fair
  // model.
  std::mt19937 random(7);
  FastSorter<int> sorter;
  std::vector<int> expected;
  for (int step = 0; step < 5000; ++step) {
    const int what = static_cast<int>(random() % 5);
    if (what < 3 || expected.empty()) {
      const int item = static_cast<int>(random() % 100);
      sorter.Add(item);
      expected.insert(std::upper_bound(expected.begin(), expected.end(), item), item);
    } else if (what == 3) {
      ASSERT_EQ(sorter.PopMin(), expected.front());
      expected.erase(expected.begin());
    } else {
      ASSERT_EQ(sorter.PopMax(), expected.back());
      expected.pop_back();
    }
    ASSERT_EQ(sorter.Count(), static_cast<int>(expected.size()));
  }
}

}  // namespace
