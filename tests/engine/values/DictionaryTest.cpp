#include "engine/values/Dictionary.h"

#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "engine/values/Numbers.h"

namespace Engine {
namespace {

using testing::ElementsAre;

using Numbers = Dictionary<std::string, int>;

template <class K, class V>
std::string Walk(const Dictionary<K, V>& table) {
  std::string keys;
  for (const auto& [key, value] : table) keys += key;
  return keys;
}

TEST(Dictionary, ANewKeyTakesThePlaceFreedLast) {
  Numbers table{{"a", 1}, {"b", 2}, {"c", 3}};
  table.Remove("b");
  table.Add("d", 4);
  EXPECT_EQ(Walk(table), "adc");
  table.Remove("a");
  table.Remove("c");
  const Numbers copy = table;
  for (Numbers* each : {&table, const_cast<Numbers*>(&copy)}) {  // a copy goes on like its original
    each->Add("e", 5);
    each->Add("f", 6);
    EXPECT_EQ(Walk(*each), "fde");
  }
  table.Set("d", 9);
  EXPECT_EQ(Walk(table), "fde");
  table.Clear();
  table["x"] = 1;
  table["y"] = 2;
  EXPECT_EQ(Walk(table), "xy");
}

TEST(Dictionary, ErrorsOfKeys) {
  Numbers table{{"a", 1}};
  EXPECT_THROW(table.Add("a", 2), DuplicateKey);
  EXPECT_EQ(table.At("a"), 1);
  EXPECT_THROW(table.At("b"), KeyMissing);
  EXPECT_EQ(table.Find("b"), nullptr);
  EXPECT_FALSE(table.Remove("b"));
}

// The same steps on the table and on a plain picture of its rule.
TEST(Dictionary, LongHistoriesKeepTheRule) {
  Random random(3);
  Dictionary<int, int> table;
  std::vector<std::optional<std::pair<int, int>>> places;
  std::vector<size_t> freed;
  std::map<int, size_t> placeOf;
  for (int step = 0; step < 30000; ++step) {
    const int key = random.Between(0, 999);
    const auto known = placeOf.find(key);
    if (random.Between(0, 99) < (step / 5000 % 2 ? 65 : 35)) {
      ASSERT_EQ(table.Remove(key), known != placeOf.end());
      if (known == placeOf.end()) continue;
      places[known->second].reset();
      freed.push_back(known->second);
      placeOf.erase(known);
    } else {
      table.Set(key, step);
      size_t place = places.size();
      if (known != placeOf.end()) {
        place = known->second;
      } else if (!freed.empty()) {
        place = freed.back();
        freed.pop_back();
      }
      if (place == places.size()) places.emplace_back();
      places[place] = {key, step};
      placeOf[key] = place;
    }
    if (step % 500 == 0) table = Dictionary<int, int>(table);
    if (step % 100) continue;
    std::vector<std::pair<int, int>> expected, walked;
    for (const auto& place : places) {
      if (place) expected.push_back(*place);
    }
    for (const auto& [each, value] : table) walked.emplace_back(each, value);
    ASSERT_EQ(walked, expected) << step;
    ASSERT_EQ(table.Count(), static_cast<int>(expected.size()));
    for (const auto& [each, value] : expected) ASSERT_EQ(table.At(each), value);
  }
}

TEST(Dictionary, EntriesStayWhereTheyAre) {
  Dictionary<int, int> table;
  std::vector<int*> values;
  for (int i = 0; i < 5000; ++i) values.push_back(&table.Add(i, i));
  for (int i = 0; i < 5000; ++i) ASSERT_EQ(values[i], table.Find(i));
}

TEST(Dictionary, WalksSurviveWhatTheirStepsDo) {
  const auto walk = [](const std::function<void(Numbers&, const std::string&)>& step) {
    Numbers table;
    for (const char* key : {"a", "b", "c", "d", "e", "f", "g", "h", "i", "j"}) table.Add(key, 0);
    std::string met;
    for (const auto& entry : table) {
      met += entry.key;
      step(table, std::string(entry.key));
      if (met.size() > 100) break;
    }
    return met;
  };
  EXPECT_EQ(walk([](Numbers& table, const std::string& key) { table.Remove(key); }), "abcdefghij");
  EXPECT_EQ(walk([](Numbers& table, const std::string& key) { table.Remove(std::string(1, key[0] + 1)); }), "acegi");
  EXPECT_EQ(walk([](Numbers& table, const std::string& key) { key == "c" ? table.Clear() : void(); }), "abc");
  // Adding without end doesn't make the walk endless.
  EXPECT_THAT(walk([](Numbers& table, const std::string& key) { table.Set(key + "+", 0); }),
              testing::StartsWith("abcdef"));
  EXPECT_LT(walk([](Numbers& table, const std::string& key) { table.Set(key + "+", 0); }).size(), 100u);
  // The end moves forth and back while the walk goes on.
  EXPECT_THAT(walk([](Numbers& table, const std::string& key) {
                table.Set("x" + key, 0);
                table.Set("y" + key, 0);
                table.Remove("x" + key);
              }),
              testing::StartsWith("abcdefghij"));
  // Cleared and filled anew: places of the old walk hold other entries now.
  EXPECT_EQ(walk([](Numbers& table, const std::string& key) {
              if (key != "b") return;
              table.Clear();
              for (const char* added : {"1", "2", "3", "4"}) table.Add(added, 0);
            }),
            "ab34");
}

// A value whose end asks the table that held it.
struct Caller {
  std::function<void()> atEnd;
  explicit Caller(std::function<void()> atEnd) : atEnd(std::move(atEnd)) {}
  ~Caller() { atEnd(); }
};

TEST(Dictionary, ValuesMayCallBackWhenTheyEnd) {
  std::vector<int> counts;
  Dictionary<int, std::shared_ptr<Caller>> table;
  const auto add = [&](int key) {
    table.Set(key, std::make_shared<Caller>([&table, &counts, key] {
                table.Remove(key + 100);
                counts.push_back(table.Contains(key) ? -1 : table.Count());
              }));
  };
  for (int key : {1, 2, 3, 101, 4}) add(key);
  table.Remove(1);  // takes 101 with it
  EXPECT_THAT(counts, ElementsAre(3, 3));
  counts.clear();
  add(2);  // the new value is in place when the old one ends
  EXPECT_THAT(counts, ElementsAre(-1));
  counts.clear();
  table.Clear();
  EXPECT_THAT(counts, ElementsAre(0, 0, 0));
  add(5);
  EXPECT_EQ(table.Count(), 1);
}

TEST(Dictionary, HoldsWhatCanOnlyBeMoved) {
  Dictionary<std::string, std::unique_ptr<int>> table;
  table.Add("a", std::make_unique<int>(1));
  table["b"] = std::make_unique<int>(2);
  Dictionary<std::string, std::unique_ptr<int>> moved = std::move(table);
  EXPECT_EQ(*moved.At("b"), 2);
  EXPECT_TRUE(table.IsEmpty());
  table.Add("c", nullptr);
  EXPECT_EQ(table.Count(), 1);
}

}  // namespace
}  // namespace Engine
