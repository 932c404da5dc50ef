/*
 * Checks the two readers that build trees: Load for text, which returns nothing on a mistake, and
 * LoadBinary for bytes, which throws. Most text cases are printed again, so reader and printer are
 * judged together; numbers and strings are read from the node directly. The accepted text differs
 * from standard JSON in places, for instance in comments and missing closing brackets. Both
 * readers limit the depth, so hostile nesting can't use up the stack.
 */
#include "core/json/Parser.h"

#include <gmock/gmock.h>

#include <cmath>

#include "core/json/Printer.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"

using TinyJSON::Node;
using TinyJSON::Parser;
using Kind = Node::Kind;

namespace {

// What is read, printed again; "refused" when nothing is.
std::string Reprint(std::string_view text) {
  const std::optional<Node> root = Parser::Load(text);
  // A tree that was read but can't be printed gets its own word, so it isn't mistaken for a
  // refusal.
  return root ? TinyJSON::Printer().String(*root).value_or("unprintable") : "refused";
}

TEST(JsonText, ReadsWhatTheServersWrite) {
  using namespace std::string_view_literals;
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"( {"a" : [ 1 , true , null ] , "b" : {} } )", R"({"a":[1,true,null],"b":{}})"},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
      {R"({"a":{"a":1},"b":[[],[2,[3]]]})", R"({"a":{"a":1},"b":[[],[2,[3]]]})"},
      // Closing brackets may be missing, and a key whose value is missing is forgotten.
      {"[1,2", "[1,2]"},
      {"[[1],[2,[3", "[[1],[2,[3]]]"},
      {"{", "{}"},
      {R"({"a":1,"b":)", R"({"a":1})"},
      // Around the one value, brackets, commas and colons don't count.
      {"{}}", "{}"},
      {"],:[1]:,", "[1]"},
      {"[1,2]\0 3"sv, "[1,2]"},
      // Comments
      {"/* a */[1/**/,/***/2]/* b", "refused"},
      {"/* \" */[1/**/,/* / * */2]/***/", "[1,2]"},
      {"[true/* */]", "[true]"},
      {"[1,2] // end", "refused"},
      {"/*/ 1", "refused"},
      {"/* \x01 */1", "refused"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(Reprint(text), expected) << text;
}

TEST(JsonText, RefusesEverythingElse) {
  // A missing closing bracket is forgiven, but a wrong one, a comma with nothing behind it, or a
  // second value isn't. Control characters are refused inside texts as well as in front of the
  // value.
  const char* const texts[] = {"",           " ",         "abc",         "1 2",       "{} {}",    "[1 2]",
                               "[1,]",       "[,1]",      "{1:2}",       "[1:2]",     "{\"a\"}",  "[1}",
                               "{\"a\":1,}", "{\"a\" 1}", "{,}",         "01",        "+1",       "1.",
                               ".5",         "0e1",       "-",           "1e",        "1e+",      "--1",
                               "1.5.2",      "1x",        "1:",          "1\"a\"",    "tru",      "trues",
                               "True",       "nul",       "[null\"",     "\"a",       "\"a\tb\"", "\"a\nb\"",
                               "\"\\x\"",    "\"\\u12\"", "\"\\u12g4\"", "\"a\x01\"", "\x01 1"};
  for (const char* text : texts) EXPECT_EQ(Reprint(text), "refused") << text;
}

TEST(JsonText, WholeNumbersGetTheSmallestKind) {
  // Numbers without a minus sign become UINT as long as they fit 32 bits, negative ones INT down
  // to -2147483647; -2147483648 already needs LONG. Beyond 64 bits the value is held at the limit,
  // which is -INT64_MAX on the negative side and not INT64_MIN.
  const std::tuple<const char*, Kind, int64_t> cases[] = {
      {"123", Kind::UINT, 123},
      {"-5", Kind::INT, -5},
      {"-0", Kind::INT, 0},
      {"-2147483647", Kind::INT, -2147483647},
      {"-2147483648", Kind::LONG, INT32_MIN},
      {"4294967295", Kind::UINT, 4294967295},
      {"4294967296", Kind::LONG, 4294967296},
      {"9223372036854775807", Kind::LONG, INT64_MAX},
      {"99999999999999999999", Kind::LONG, INT64_MAX},
      {"-99999999999999999999", Kind::LONG, -INT64_MAX},
  };
  for (const auto& [text, kind, number] : cases) {
    const Node node = *Parser::Load(text);
    EXPECT_EQ(node.GetKind(), kind) << text;
    EXPECT_EQ(node.AsLong(), number) << text;
  }
}

TEST(JsonText, FractionsAreScaledByPowersOfTen) {
  // A point or an exponent makes the number a DOUBLE, even 1.0. The digits are read as one whole
  // number and then scaled once: 1.5E-3 is 15 with one decimal place and exponent -3, so 15 times
  // 1/10000. Huge exponents must end in infinity or 0, and zero digits stay 0 instead of becoming
  // NaN.
  const std::pair<const char*, double> cases[] = {
      {"1e2", 100},
      {"1.0", 1},
      {"0.5", 0.5},
      {"-12.25", -12.25},
      {"0.3", 3 * (1 / 10.0)},
      {"0.0e1", 0},
      {"1.5E-3", 15 * (1 / 10000.0)},
      {"1e400", INFINITY},
      {"1e-400", 0},
      {"0.0e999", 0},
      {"1e99999999999999", INFINITY},
      {"12345678901.5", 12345678901.5},
  };
  for (const auto& [text, number] : cases) {
    const Node node = *Parser::Load(text);
    EXPECT_EQ(node.GetKind(), Kind::DOUBLE) << text;
    EXPECT_EQ(node.AsNumber(), number) << text;
  }
  // 3 times a tenth is one rounding step above the double nearest to 0.3. Exact comparisons
  // elsewhere depend on this way of scaling.
  EXPECT_NE(Parser::Load("0.3")->AsNumber(), 0.3);
}

TEST(JsonText, DecodesTexts) {
  // Two escaped halves in a row make one character. A half alone becomes U+FFFD and what follows
  // it is kept, as with the "A"; a UTF-8 sequence that breaks off is replaced too.
  const std::pair<const char*, const char*> cases[] = {
      {R"("a\"\\\/\b\f\n\r\tz")", "a\"\\/\b\f\n\r\tz"},
      {R"("\u0041\u00e9\u20AC")", "Aé€"},
      {"\"蓝 é\"", "蓝 é"},
      {R"("\uD83D\uDE00!")", "😀!"},
      // Halves alone are no characters.
      {R"("\uD83D")", "\uFFFD"},
      {R"("\uD83Dx\uDE00")", "\uFFFDx\uFFFD"},
      {R"("\uD83D\u0041")", "\uFFFDA"},
      {"\"a\xC3\"", "a\uFFFD"},
  };
  for (const auto& [text, expected] : cases) {
    const std::optional<Node> node = Parser::Load(text);
    ASSERT_TRUE(node) << text;
    EXPECT_EQ(node->AsString(), expected) << text;
  }
  // Keys are compared after decoding, so both are "ab" and the second value replaces the first.
  EXPECT_EQ(Reprint(R"({"\u0061b":1,"ab":2})"), R"({"ab":2})");
}

TEST(JsonText, DepthIsLimited) {
  // The missing closing brackets are supplied, so 512 open ones are a complete tree of the
  // greatest depth allowed; one more is refused.
  EXPECT_EQ(Reprint(std::string(512, '[')), std::string(512, '[') + std::string(512, ']'));
  EXPECT_EQ(Reprint(std::string(513, '[')), "refused");
  EXPECT_EQ(Reprint(std::string(1'000'000, '[')), "refused");
}

using Bytes = std::vector<uint8_t>;

TEST(BinaryJson, ReadsEachKind) {
  // A kind byte comes first, then numbers with the low byte first. The kind decides the sign: 0xFB
  // is -5 for "a" and 251 for "b". Texts carry a length and containers a count, each in four
  // bytes. The count of "j" is 0x80000000, negative as a signed number, and gives an empty table.
  const Bytes bytes = {15,  10,  0, 0, 0,                                                          // a table of ten
                       13,  1,   0, 0, 0, 'a', 0,    0xFB,                                         // -5
                       13,  1,   0, 0, 0, 'b', 1,    0xFB,                                         // 251
                       13,  1,   0, 0, 0, 'c', 2,    0xFE, 0xFF,                                   // -2
                       13,  1,   0, 0, 0, 'd', 5,    0xFF, 0xFF, 0xFF, 0xFF,                       // 4294967295
                       13,  1,   0, 0, 0, 'e', 6,    0,    0,    0,    0,    1,    0,    0,    0,  // 2^32
                       13,  1,   0, 0, 0, 'f', 7,    0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 13, 1, 0, 0,
                       0,   'g', 9, 0, 0, 0,   0,    0,    0,    0xF8, 0x3F,  // 1.5
                       13,  1,   0, 0, 0, 'h', 14,   3,    0,    0,    0,    10,   11,   12,   13,   1,  0, 0, 0,
                       'i', 13,  2, 0, 0, 0,   0xC3, 0xA9, 13,   1,    0,    0,    0,    'j',  15,   0,  0, 0, 0x80};
  const Node root = Parser::LoadBinary(bytes);
  EXPECT_EQ(root.ToString(), R"({"a":-5,"b":251,"c":-2,"d":4294967295,"e":4294967296,"f":18446744073709551615,"g":1.5,)"
                             R"("h":[true,false,null],"i":"é","j":{}})");
  EXPECT_EQ(root.Item("f").GetKind(), Kind::ULONG);
}

TEST(BinaryJson, DamagedBytesThrow) {
  // These can't be understood: no bytes at all, unknown kinds, and a table whose key is a number
  // instead of a text.
  for (const Bytes& bytes : {Bytes{}, Bytes{8, 0, 0, 0, 0}, Bytes{16}, Bytes{15, 1, 0, 0, 0, 4, 0, 0, 0, 0, 12}}) {
    EXPECT_THROW(Parser::LoadBinary(bytes), Engine::ArgumentError);
  }
  // These end too early: a number, a text, a list or a table promises more than the bytes that
  // follow.
  for (const Bytes& bytes : {Bytes{4, 1, 0}, Bytes{13, 5, 0, 0, 0, 'a'}, Bytes{13, 0xFF, 0xFF, 0xFF, 0xFF},
                             Bytes{14, 0xFF, 0xFF, 0xFF, 0x7F, 12}, Bytes{15, 1, 0, 0, 0}}) {
    EXPECT_THROW(Parser::LoadBinary(bytes), Engine::RangeError);
  }
  // Lists in lists that all claim the same megabyte.
  Bytes greedy;
  // Each list claims 0x100000 = 1,048,576 items, and that many nulls follow, so every claim looks
  // covered when checked alone. Making room for all 500 would take far more memory than the input,
  // so the bytes may be counted only once.
  for (int level = 0; level < 500; ++level) greedy.insert(greedy.end(), {14, 0, 0, 16, 0});
  greedy.resize(greedy.size() + (1 << 20), 12);
  EXPECT_THROW(Parser::LoadBinary(greedy), Engine::RangeError);

  Bytes deep;
  // Each list truly holds one item, so the counts are right and the depth alone is the reason for
  // the refusal.
  for (int level = 0; level < 100'000; ++level) deep.insert(deep.end(), {14, 1, 0, 0, 0});
  deep.push_back(12);
  EXPECT_THROW(Parser::LoadBinary(deep), Engine::ArgumentError);
}

}  // namespace
