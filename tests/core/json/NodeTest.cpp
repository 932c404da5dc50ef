/*
 * Checks the nodes of a JSON tree and the printer that turns them back into text. A node is a
 * handle on a shared value, so a change made through one shows through the others, and reading
 * works from several threads at once. The tests pin down which number types a node fits, how items
 * keep their places, and when two trees are equal. The printer returns nothing for trees that are
 * too deep, hold an empty node, or contain a node twice.
 */
#include "core/json/Node.h"

#include <gmock/gmock.h>

#include <cmath>
#include <thread>

#include "core/json/Parser.h"
#include "core/json/Printer.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"

using TinyJSON::Node;
using TinyJSON::Printer;

namespace {

// Only for text known to be readable, because the optional is dereferenced without a check.
Node Read(std::string_view text) {
  return *TinyJSON::Parser::Load(text);
}

TEST(JsonNode, NumbersReadAsWhatHoldsThem) {
  struct Case {
    Node node;
    bool isInt, isUInt, isLong, isULong;
    int64_t asLong;
  };
  // Whole numbers are judged by value and not by the kind they were made with: 2147483648 is no
  // int but still fits the others. A double always passes as int and long and never as unsigned.
  // Its AsLong cuts -1.9 to -1, holds 1e300 at INT64_MAX, and gives INT64_MIN for infinity and 0
  // for NaN.
  const Case cases[] = {
      {Node::NewInt(-1), true, false, true, false, -1},
      {Node::NewInt(1), true, true, true, true, 1},
      {Node::NewUInt(2147483647), true, true, true, true, 2147483647},
      {Node::NewUInt(2147483648), false, true, true, true, 2147483648},
      {Node::NewLong(5), true, true, true, true, 5},
      {Node::NewLong(INT32_MIN), true, false, true, false, INT32_MIN},
      {Node::NewLong(4294967296), false, false, true, true, 4294967296},
      {Node::NewULong(5), true, true, true, true, 5},
      {Node::NewULong(UINT64_MAX), false, false, false, true, INT64_MAX},
      {Node::NewNumber(-1.9), true, false, true, false, -1},
      {Node::NewNumber(1e300), true, false, true, false, INT64_MAX},
      {Node::NewNumber(INFINITY), true, false, true, false, INT64_MIN},
      {Node::NewNumber(NAN), true, false, true, false, 0},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.node.ToString());
    EXPECT_TRUE(each.node.IsNumber());
    EXPECT_EQ(each.node.IsInt(), each.isInt);
    EXPECT_EQ(each.node.IsUInt(), each.isUInt);
    EXPECT_EQ(each.node.IsLong(), each.isLong);
    EXPECT_EQ(each.node.IsULong(), each.isULong);
    EXPECT_EQ(each.node.AsLong(), each.asLong);
    // Where the question says no, the reader must throw and not wrap around. AsLong differs:
    // UINT64_MAX is no long, yet it returns INT64_MAX.
    if (!each.isInt) {
      EXPECT_THROW(each.node.AsInt(), Engine::InvalidCast);
    }
    if (!each.isUInt) {
      EXPECT_THROW(each.node.AsUInt(), Engine::InvalidCast);
    }
    EXPECT_THROW(each.node.AsString(), Engine::InvalidCast);
  }
  EXPECT_EQ(Node::NewLong(INT32_MIN).AsInt(), INT32_MIN);
  EXPECT_EQ(Node::NewLong(5).AsUInt(), 5u);
  EXPECT_EQ(Node::NewInt(5).AsULong(), 5u);
  // A double beyond the range is held at the limit instead of throwing, in keeping with IsInt
  // being true for it.
  EXPECT_EQ(Node::NewNumber(1e10).AsInt(), INT32_MAX);
}

TEST(JsonNode, ItemsAndTheirPlaces) {
  const Node list = Read("[1,2]");
  // Index 2 didn't exist yet and is filled with null.
  list.SetItem(3, Node::NewBool(true));
  EXPECT_EQ(list.ToString(), "[1,2,null,true]");
  list.Remove(0);
  // Removing past the end changes nothing, and reading outside gives an empty node; only writing
  // to a negative index throws.
  list.Remove(9);
  EXPECT_EQ(list.ToString(), "[2,null,true]");
  EXPECT_FALSE(list.Item(3).IsAny());
  EXPECT_FALSE(list.Item(-1).IsAny());
  EXPECT_THROW(list.SetItem(-1, {}), Engine::RangeError);
  EXPECT_THROW(list.Remove("a"), Engine::NotImplemented);
  EXPECT_THROW(Node::NewInt(1).Count(), Engine::NotImplemented);

  const Node table = Read(R"({"a":1,"b":2,"c":3})");
  // The free place goes to the next new key, so "d" comes before "c". Setting "a" again keeps its
  // place.
  table.Remove("b");
  table.SetItem("d", Node::NewInt(4));
  table.SetItem("a", Node::NewInt(5));
  EXPECT_EQ(table.ToString(), R"({"a":5,"d":4,"c":3})");
}

TEST(JsonNode, IsTrueUnlessNullOrFalse) {
  // Unlike in many script languages, zero, empty texts and empty containers count as true.
  for (const char* text : {"true", "0", "\"\"", "[]", "{}"}) EXPECT_TRUE(Read(text)) << text;
  for (const char* text : {"false", "null"}) EXPECT_FALSE(Read(text)) << text;
  EXPECT_FALSE(Node::empty);
}

TEST(JsonNode, ComparesByValue) {
  // Fractions are compared with a small tolerance, so 1.2 equals 1.200001, but not by whole part,
  // or 1.2 would equal 1.7. A whole number never equals a fraction here, even 1 and 1.0. The order
  // of keys doesn't matter.
  const std::tuple<const char*, const char*, bool> cases[] = {
      {"1", "1", true},
      {"4294967295", "1", false},
      {"1", "4294967295", false},
      {"1", "1.0", false},
      {"1.2", "1.7", false},
      {"1.2", "1.200001", true},
      {"[1,[2]]", "[1,[2]]", true},
      {"[1]", "[1,2]", false},
      {R"({"a":1,"b":2})", R"({"b":2,"a":1})", true},
      {R"({"a":1})", R"({"b":1})", false},
      {"null", "null", true},
      {"\"a\"", "\"b\"", false},
      {"-1", "1", false},
      {"true", "false", false},
  };
  for (const auto& [left, right, areEqual] : cases) {
    EXPECT_EQ(Read(left).ValueEquals(Read(right)), areEqual) << left << " " << right;
  }
  // Empty nodes aren't equal even to themselves, unlike two nulls.
  EXPECT_FALSE(Node::empty.ValueEquals(Node::empty));
  // Among whole numbers the kind doesn't count, only the value.
  for (const Node& five : {Node::NewInt(5), Node::NewUInt(5), Node::NewLong(5), Node::NewULong(5)}) {
    EXPECT_TRUE(Read("5").ValueEquals(five));
    EXPECT_FALSE(Read("5.0").ValueEquals(five));
  }
  // UINT64_MAX has the same bits as -1, and its AsLong gives INT64_MAX, so comparing by either
  // shortcut would wrongly find a match.
  EXPECT_FALSE(Node::NewULong(UINT64_MAX).ValueEquals(Node::NewInt(-1)));
  EXPECT_FALSE(Node::NewULong(UINT64_MAX).ValueEquals(Node::NewLong(INT64_MAX)));
}

TEST(JsonNode, DeepTreesEndWithoutUsingUpTheStack) {
  Node tree = Node::NewArray();
  for (int level = 0; level < 100'000; ++level) {
    Node outer = level % 2 ? Node::NewTable() : Node::NewArray();
    if (outer.IsTable()) {
      // Moving leaves the parent as the only holder of each level, so the whole chain of 100,000
      // levels is released when the test ends. One nested call per level could use up the stack
      // there.
      outer.SetItem("a", std::move(tree));
    } else {
      outer.SetItem(0, std::move(tree));
    }
    tree = std::move(outer);
  }
  // Printing and comparing give up at such a depth, so even the comparison of the tree with itself
  // is false.
  EXPECT_FALSE(Printer().String(tree));
  EXPECT_FALSE(tree.ValueEquals(tree));
}

TEST(JsonNode, IsSharedBetweenThreads) {
  const Node tree = Read(R"({"a":[1,2,{"b":"text"}]})");
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    // The capture copies the handle and not the tree, so all four threads walk the same nodes. A
    // printer that marked visited nodes in the tree would make the print of another thread fail.
    threads.emplace_back([tree] {
      for (int turn = 0; turn < 2000; ++turn) {
        const Node inner = tree.Item("a").Item(2);
        ASSERT_EQ(inner.Item("b").AsString(), "text");
        ASSERT_TRUE(Printer().String(tree));
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
}

TEST(JsonPrinter, NumbersHaveFifteenDigits) {
  // Fifteen significant digits hide the rounding of 0.1 + 0.2. The exponent form starts at 1e15
  // and below 0.0001, and minus zero loses its sign. NaN and the infinities are written as words,
  // which standard JSON doesn't have.
  const std::pair<double, const char*> cases[] = {
      {0, "0"},
      {-0.0, "0"},
      {0.1, "0.1"},
      {-0.05, "-0.05"},
      {1 / 3.0, "0.333333333333333"},
      {100, "100"},
      {1e14, "100000000000000"},
      {1e15, "1E+15"},
      {123456789012345678, "1.23456789012346E+17"},
      {0.0001, "0.0001"},
      {0.000015, "1.5E-05"},
      {1e-100, "1E-100"},
      {2.675, "2.675"},
      {0.1 + 0.2, "0.3"},
      {NAN, "NaN"},
      {INFINITY, "Infinity"},
      {-INFINITY, "-Infinity"},
      {99999.99995, "99999.99995"},
  };
  for (const auto& [number, text] : cases) EXPECT_EQ(Printer().String(Node::NewNumber(number)), text);
}

TEST(JsonPrinter, LaysOut) {
  const Node tree = Read(R"({"a":true,"b":[1.5,null],"c":{},"d":[]})");
  // Tabs and line breaks go only into containers that hold something; empty ones stay on one line.
  EXPECT_EQ(Printer(true).String(tree),
            "{\n\t\"a\": true,\n\t\"b\": [\n\t\t1.5,\n\t\tnull\n\t],\n\t\"c\": {},\n\t\"d\": []\n}");
}

TEST(JsonPrinter, EscapesTexts) {
  // The slash and 0x7F pass unescaped in both modes. The second flag also escapes what isn't
  // ASCII, in UTF-16 units, so the emoji needs two of them.
  const Node text = Node::NewString("é😀\x01\x1F\x7F/\"\\\b\f\n\r\t");
  EXPECT_EQ(Printer().String(text), "\"é😀\\u0001\\u001F\x7F/\\\"\\\\\\b\\f\\n\\r\\t\"");
  EXPECT_EQ(Printer(false, true).String(text), "\"\\u00E9\\uD83D\\uDE00\\u0001\\u001F\x7F/\\\"\\\\\\b\\f\\n\\r\\t\"");
}

TEST(JsonPrinter, RefusesWhatIsNoTree) {
  const Node list = Node::NewArray({Node::NewInt(1)}), table = Node::NewTable();
  table.SetItem("a", list);
  EXPECT_EQ(Printer().String(table), R"({"a":[1]})");
  // The list is now reachable as "a" and as "b". Even without a circle this is refused, as a tree
  // may hold each node once.
  table.SetItem("b", list);
  EXPECT_FALSE(Printer().String(table));
  table.SetItem("b", Node::empty);
  EXPECT_FALSE(Printer().String(table));
  table.SetItem("b", table);
  EXPECT_FALSE(Printer().String(table));
  // The table still contains itself, so it is emptied to cut the circle before the handles go
  // away.
  table.Clear();
}

}  // namespace
