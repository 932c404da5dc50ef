/*
 * Checks two dictionaries with unusual rules. FastDictionary reports a refused Add by returning
 * false and has limited room for keys whose hashes meet. BiDictionary keeps a second table from
 * value to key, which its own Add and Remove maintain along with the first, while the plain
 * operations leave it alone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/containers/BiDictionary.h"
#include "base/containers/FastDictionary.h"
#include "base/containers/Serialization.h"

using MavoGame::BiDictionary;
using MavoGame::FastDictionary;

namespace {

TEST(FastDictionary, KnowsKeysByTheirHash) {
  FastDictionary<int, std::string> table;
  EXPECT_TRUE(table.Add(70, "first"));
  EXPECT_FALSE(table.Add(70, "second"));
  EXPECT_EQ(table[70], "first");
  EXPECT_TRUE(table.Remove(70));
  // A failed lookup overwrites the variable with an empty value, so the caller's old content is
  // lost.
  std::string value = "old";
  EXPECT_FALSE(table.TryGetValue(70, value));
  EXPECT_EQ(value, "");
  EXPECT_THROW(table[70], Engine::RangeError);
  EXPECT_TRUE(table.Add(-1, "negative"));
  EXPECT_TRUE(table.ContainsKey(-1));
}

TEST(FastDictionary, FivePlacesForKeysThatMeet) {
  FastDictionary<int, int> table;
  // Keys that differ by a multiple of 4096 meet: 3, 4099, 8195, 12291 and 16387 fill the five
  // places, and 20483 is refused.
  for (int round = 0; round < 5; ++round) EXPECT_TRUE(table.Add(3 + 4096 * round, round));
  EXPECT_FALSE(table.Add(3 + 4096 * 5, 5));
  EXPECT_TRUE(table.Remove(3));
  // The gap before it does not hide a key, so it is not taken in twice.
  EXPECT_FALSE(table.Add(3 + 4096 * 4, 9));
  EXPECT_EQ(table[3 + 4096 * 4], 4);
}

TEST(BiDictionary, FindsFromBothSides) {
  BiDictionary<int, std::string> pairs;
  pairs.Add(1, "a");
  EXPECT_EQ(pairs.GetReversed("a"), 1);
  EXPECT_THROW(pairs.Add(2, "a"), Engine::DuplicateKey);
  EXPECT_THROW(pairs.Add(1, "b"), Engine::DuplicateKey);
  EXPECT_FALSE(pairs.Contains(2));
  int key = 7;
  EXPECT_FALSE(pairs.TryGetValueReversed("b", key));
  EXPECT_EQ(key, 0);
  pairs[1] = "b";  // the plain dictionary's operations change one side
  EXPECT_EQ(pairs.GetReversed("a"), 1);
  EXPECT_THROW(pairs.GetReversed("b"), Engine::KeyMissing);
  // The value passed has to be "a", which the reversed side still holds; the plain side already
  // says "b".
  pairs.Remove(1, "a");
  EXPECT_TRUE(pairs.IsEmpty());
  EXPECT_FALSE(pairs.TryGetValueReversed("a", key));
  pairs.Add(3, "c");
  pairs.Remove(3, pairs.At(3));
  EXPECT_FALSE(pairs.TryGetValueReversed("c", key));
}

}  // namespace
