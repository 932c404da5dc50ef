/*
 * Checks how lists, dictionaries and self-reading records are filled from JSON text and written
 * back. Text that can't be read makes TryParse return false, while a bad key or value in a
 * dictionary throws.
 */
#include "core/json/BaseDataUtil.h"

#include <gmock/gmock.h>

#include "engine/values/Error.h"

using testing::ElementsAre;

namespace {

// The smallest record: reading fails without "x", and ToString must give valid JSON because the
// writing tests expect it inside the output as an object.
struct Point : BaseData {
  int x = 0;
  bool TryParse(const JSONObject& json) override {
    if (!json.HasField("x")) return false;
    x = json.Item("x").n1();
    return true;
  }
  std::string ToString() const override { return "{\"x\":" + std::to_string(x) + "}"; }
};

TEST(BaseDataUtil, ReadsListsFromArraysAndObjects) {
  std::vector<int32_t> numbers;
  EXPECT_TRUE(BaseDataUtil::TryParse("[1,2,3]", numbers));
  EXPECT_THAT(numbers, ElementsAre(1, 2, 3));
  // An object serves as a list too: its values are taken in order and its keys dropped.
  EXPECT_TRUE(BaseDataUtil::TryParse(R"({"a":1,"b":2})", numbers));
  EXPECT_THAT(numbers, ElementsAre(1, 2));
  EXPECT_FALSE(BaseDataUtil::TryParse("abc", numbers));
  // A failed read doesn't keep the 1 and 2 from before.
  EXPECT_TRUE(numbers.empty());
  EXPECT_FALSE(BaseDataUtil::TryParse(nullptr, numbers));
  std::vector<float> floats;
  EXPECT_TRUE(BaseDataUtil::TryParse("[0.1]", floats));
  EXPECT_THAT(floats, ElementsAre(0.1f));
}

TEST(BaseDataUtil, ReadsDictionaries) {
  Engine::Dictionary<int32_t, std::string> texts;
  // Blanks and a plus sign around a number key are accepted, so " +9 " becomes 9.
  EXPECT_TRUE(BaseDataUtil::TryParse(R"({"7":"x"," +9 ":"y"})", texts));
  EXPECT_THAT(texts.Keys(), ElementsAre(7, 9));
  // Different as texts, but both keys become the number 1.
  EXPECT_THROW(BaseDataUtil::TryParse(R"({"1":"x","01":"y"})", texts), Engine::DuplicateKey);
  EXPECT_THROW(BaseDataUtil::TryParse(R"({"a":"x"})", texts), Engine::FormatError);
  // This is 2^32 + 1, which would pass as 1 if it were cut to 32 bits.
  EXPECT_THROW(BaseDataUtil::TryParse(R"({"4294967297":"x"})", texts), Engine::FormatError);
  EXPECT_THROW(BaseDataUtil::TryParse(R"({"1":2})", texts), Engine::InvalidCast);
  EXPECT_THROW(BaseDataUtil::TryParse("[\"x\"]", texts), Engine::ArgumentError);
  EXPECT_TRUE(BaseDataUtil::TryParse("[]", texts));
}

TEST(BaseDataUtil, WritesNumbersWholeAndTextsAsWhatTheySpell) {
  EXPECT_EQ(BaseDataUtil::ToJson(Engine::Dictionary<int32_t, int32_t>{{1, 5}}).print(), R"({"1":5})");
  // 2^53 + 1 is the first whole number a double can't hold, so a detour through one would show.
  EXPECT_EQ(BaseDataUtil::ToJson(std::vector<int64_t>{9007199254740993}).print(), "[9007199254740993]");
  EXPECT_EQ(BaseDataUtil::ToJson(std::vector<std::string>{"abc", "12", "true"}).print(), R"(["abc",12,true])");
}

TEST(BaseDataUtil, RecordsReadThemselves) {
  std::vector<Point> points;
  // The record without "x" is left out and makes the result false, but the two good ones are kept,
  // so the third moves to index 1.
  EXPECT_FALSE(BaseDataUtil::TryParse(R"([{"x":1},{},{"x":3}])", points));
  ASSERT_EQ(points.size(), 2u);
  EXPECT_EQ(points[1].x, 3);
  EXPECT_EQ(BaseDataUtil::ToJson(points).print(), R"([{"x":1},{"x":3}])");
  Engine::Dictionary<std::string, Point> named;
  EXPECT_TRUE(BaseDataUtil::TryParse(R"({"a":{"x":1}})", named));
  EXPECT_EQ(BaseDataUtil::ToJson(named).print(), R"({"a":{"x":1}})");
}

}  // namespace
