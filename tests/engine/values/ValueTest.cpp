/*
 * Checks the variant type that carries numbers, text, bytes, vectors and tables between parts of
 * the engine. Is and Get go by the stored kind exactly, while the As methods convert between
 * number kinds and give nothing when the result would be wrong. Tables are handles to shared
 * contents, so copying a Value does not copy its table.
 */
#include "engine/values/Value.h"

#include <gtest/gtest.h>

#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

TEST(Value, KindsStayApart) {
  const Value whole = 3.0;
  EXPECT_TRUE(whole.Is<double>());
  EXPECT_FALSE(whole.Is<int32_t>());
  EXPECT_THROW(whole.Get<int32_t>(), InvalidCast);
  EXPECT_TRUE(Value(uint8_t{3}).Is<int32_t>());
  // An int32_t cannot hold every uint32_t, so these widen to 64 bits.
  EXPECT_TRUE(Value(uint32_t{3}).Is<int64_t>());
  EXPECT_TRUE(Value("text").Is<std::string>());
  EXPECT_STREQ(Value(Bytes{1, 2}).KindName(), "Bytes");
  EXPECT_STREQ(Value(Table()).KindName(), "Table");
  EXPECT_TRUE(Value(Table(nullptr)).IsNull());
  EXPECT_LE(sizeof(Value), 24u);
}

TEST(Value, NumbersAreReadFromEveryKindThatHoldsThem) {
  for (const Value& eight : {Value(8), Value(int64_t{8}), Value(8.0f), Value(8.0)}) {
    EXPECT_EQ(eight.AsInt32(), 8);
    EXPECT_EQ(eight.AsInt64(), 8);
    EXPECT_EQ(eight.AsFloat(), 8);
    EXPECT_EQ(eight.AsDouble(), 8);
  }
  EXPECT_EQ(Value(8.5).AsInt32(), std::nullopt);
  EXPECT_EQ(Value(int64_t{1} << 31).AsInt32(), std::nullopt);
  // This is 2^63, one more than the largest int64_t; casting it would be undefined.
  EXPECT_EQ(Value(9223372036854775808.0).AsInt64(), std::nullopt);
  EXPECT_EQ(Value(9007199254740993).AsDouble(), std::nullopt);
  // INT64_MAX would round up to 2^63 as a double, so comparing after a cast back is no way to test
  // it.
  EXPECT_EQ(Value(INT64_MAX).AsDouble(), std::nullopt);
  // 2^24 + 1 is the first whole number a float cannot hold.
  EXPECT_EQ(Value(16777217).AsFloat(), std::nullopt);
  // A double may lose digits on its way to float; only its range counts, as the next case shows.
  EXPECT_EQ(Value(0.1).AsFloat(), 0.1f);
  EXPECT_EQ(Value(1e300).AsFloat(), std::nullopt);
  EXPECT_EQ(Value(true).AsInt32(), std::nullopt);
  EXPECT_EQ(Value("8").AsInt32(), std::nullopt);
  EXPECT_EQ(Value(1).AsBool(), std::nullopt);
  EXPECT_EQ(Value(true).AsBool(), true);
}

TEST(Value, Text) {
  EXPECT_EQ(Value(false).Text(), "False");
  EXPECT_EQ(Value(2.50).Text(), "2.5");
  EXPECT_EQ(Value(int64_t{-7}).Text(), "-7");
  EXPECT_EQ(Value().Text(), "");
  EXPECT_EQ(Value(Vector3(1, 2.5f, -3)).Text(), "(1, 2.5, -3)");
}

TEST(Value, Equality) {
  EXPECT_EQ(Value("a"), Value(std::string("a")));
  EXPECT_NE(Value(1), Value(1.0));
  EXPECT_EQ(Value(Bytes{1}), Value(Bytes{1}));
  const Table table;
  // Tables compare by identity: two empty ones differ.
  EXPECT_EQ(Value(table), Value(table));
  EXPECT_NE(Value(table), Value(Table()));
}

TEST(Value, TablesAreShared) {
  const Table table{{"score", 5}, {"none", nullptr}};
  const Value kept = table;
  // const guards the handle alone, so the contents can still change.
  table.Set("later", "seen");
  EXPECT_EQ(kept.Get<Table>().Get("later").Text(), "seen");
  EXPECT_TRUE(table.Contains("none"));
  EXPECT_FALSE(table.Contains("other"));
  // Get answers null for a missing key and for a stored null; Contains tells them apart.
  EXPECT_TRUE(table.Get("other").IsNull());

  const Table copy = table.Copy();
  copy.Remove("score");
  EXPECT_EQ(table.Get("score").AsInt32(), 5);
  // "none" and "later" remain.
  EXPECT_EQ(copy.Count(), 2);

  // A null table reads as empty but refuses writes.
  const Table none(nullptr);
  EXPECT_EQ(none.Count(), 0);
  EXPECT_THROW(none.Set("a", 1), NullReference);
}

}  // namespace
}  // namespace Engine
