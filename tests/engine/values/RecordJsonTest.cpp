#include "engine/values/RecordJson.h"

#include <gmock/gmock.h>

#include <limits>

#include "engine/values/DateTime.h"
#include "engine/values/TypeInfo.h"

namespace RecordJsonTests {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

struct Settings {
  int32_t m_pos = 1;
  float rate = 0;
  int64_t seed = 0;
  std::vector<std::string> names;

  static void Describe(TypeInfo<Settings>& type) {
    type.Field<&Settings::m_pos>("m_pos")
        .Field<&Settings::rate>("rate")
        .Field<&Settings::seed>("seed")
        .Field<&Settings::names>("names");
  }
};

enum class Colours { Red = 1, Green = 5 };

struct Everything {
  bool isOpen = true;
  uint64_t mask = 7;
  uint8_t small = 3;
  double wide = 0.5;
  Colours colour = Colours::Green;
  std::string name = "n";
  Vector3 place{1, 2.5f, 3};
  Settings inner;
  std::shared_ptr<Settings> shared;
  std::vector<std::vector<int32_t>> rows;
  std::vector<bool> flags;
  Bytes bytes;
  Dictionary<int32_t, Settings> byId;
  Value any;
  std::vector<int32_t> lenient;

  static void Describe(TypeInfo<Everything>& type) {
    type.Field<&Everything::isOpen>("isOpen")
        .Field<&Everything::mask>("mask")
        .Field<&Everything::small>("small")
        .Field<&Everything::wide>("wide")
        .Field<&Everything::colour>("colour")
        .Field<&Everything::name>("name")
        .Field<&Everything::place>("place")
        .Field<&Everything::inner>("inner")
        .Field<&Everything::shared>("shared")
        .Field<&Everything::rows>("rows")
        .Field<&Everything::flags>("flags")
        .Field<&Everything::bytes>("bytes")
        .Field<&Everything::byId>("byId")
        .Field<&Everything::any>("any")
        .Field<&Everything::lenient>("lenient")
        .EmptyObjectIsList();
  }
};

// A record that is stored in another shape than it lives in.
struct Packed {
  std::vector<int32_t> stored;
  int32_t sum = 0;
  void OnBeforeSerialize() { stored = {sum, 1}; }
  void OnAfterDeserialize() { sum = stored.at(0) + stored.at(1); }
  static void Describe(TypeInfo<Packed>& type) {
    type.Field<&Packed::stored>("stored")
        .Method<&Packed::OnBeforeSerialize>("OnBeforeSerialize")
        .Method<&Packed::OnAfterDeserialize>("OnAfterDeserialize");
  }
};

// One that is never made without a value.
struct Ticket {
  explicit Ticket(int32_t number) : number(number) {}
  int32_t number;
  static void Describe(TypeInfo<Ticket>& type) { type.Field<&Ticket::number>("number"); }
};
struct Visit {
  Ticket ticket{5};
  static void Describe(TypeInfo<Visit>& type) { type.Field<&Visit::ticket>("ticket"); }
};

template <class T>
std::string ErrorOf(std::string_view text) {
  try {
    FromJson<T>(text);
  } catch (const FormatError& error) {
    return error.Message();
  }
  return "no error";
}

TEST(RecordJson, DatesComeBack) {
  const DateTime time = DateTime::FromUnixSeconds(1715000889);
  EXPECT_EQ(FromJson<DateTime>(ToJson(time)), time);
}

TEST(RecordJson, FieldsInOrderWithTheirDefaults) {
  const auto settings = FromJson<Settings>(R"({"rate":0.1,"seed":9007199254740993,"other":5})");
  EXPECT_EQ(ToJson(settings), R"({"m_pos":1,"rate":0.1,"seed":9007199254740993,"names":[]})");
}

TEST(RecordJson, EveryKindThereAndBack) {
  const std::string plain =
      R"({"isOpen":true,"mask":7,"small":3,"wide":0.5,"colour":5,"name":"n","place":{"x":1.0,"y":2.5,"z":3.0},)"
      R"("inner":{"m_pos":1,"rate":0.0,"seed":0,"names":[]},"shared":null,"rows":[],"flags":[],"bytes":[],)"
      R"("byId":{},"any":null,"lenient":[]})";
  EXPECT_EQ(ToJson(Everything()), plain);
  const std::string full =
      R"({"isOpen":false,"mask":18446744073709551615,"small":255,"wide":1E+300,"colour":1,"name":"\"é😀\n",)"
      R"("place":{"x":0.0,"y":-1.0,"z":1E+15},"inner":{"m_pos":2,"rate":1.5,"seed":-1,"names":["a","b"]},)"
      R"("shared":{"m_pos":3,"rate":0.0,"seed":0,"names":[]},"rows":[[1,2],[],[3]],"flags":[true,false],)"
      R"("bytes":[0,255],"byId":{"7":{"m_pos":4,"rate":0.0,"seed":0,"names":[]}},)"
      R"("any":{"list":[1,2.0,"x",null,{"deep":true}],"big":9007199254740993},"lenient":[5]})";
  EXPECT_EQ(ToJson(FromJson<Everything>(full)), full);
}

TEST(RecordJson, NullClearsAndUnknownKeysArePassedOver) {
  const auto record = FromJson<Everything>(
      R"( {"other":{"a":[1,{"name":"x"}]},"isOpen":null,"mask":null,"colour":null,"name":null,"place":null,"lenient":{},)"
      R"("inner":null,"rows":null,"more":[[]],"small":9} )");
  EXPECT_FALSE(record.isOpen);
  EXPECT_EQ(record.mask, 0u);
  EXPECT_EQ(record.name, "");
  EXPECT_EQ(record.place, Vector3::Zero);
  EXPECT_EQ(record.inner.m_pos, 1);
  EXPECT_EQ(record.small, 9);
}

TEST(RecordJson, ErrorsNameFieldAndPosition) {
  EXPECT_THAT(ErrorOf<Everything>(R"({"lenient":5})"),
              StartsWith("Unexpected token type Integer at lenient, position 1"));
  EXPECT_THAT(ErrorOf<Everything>(R"({"rows":[[1],[2,"x"]]})"), HasSubstr("at rows[1][1], position 19"));
  EXPECT_THAT(ErrorOf<Everything>("{\n\"rows\": [\n[2, \"x\"]]}"), HasSubstr("at rows[0][1], line 3"));
  EXPECT_THAT(ErrorOf<Everything>(R"({"rows":{}})"), StartsWith("Unexpected token type Object at rows"));
  EXPECT_THAT(ErrorOf<Everything>(R"({"small":256})"), HasSubstr("at small"));
  EXPECT_THAT(ErrorOf<Everything>(R"({"inner":{"seed":9223372036854775808}})"), HasSubstr("at inner.seed"));
  EXPECT_THAT(ErrorOf<Everything>(R"({"byId":{"x":{}}})"), HasSubstr("at byId.x"));
  EXPECT_THAT(ErrorOf<Visit>(R"({"ticket":null})"), StartsWith("Unexpected token type Null at ticket"));
  for (const char* text : {"", "{", R"({"small":1}x)", R"({"small" 1})", "[1]", "5"}) {
    EXPECT_THAT(ErrorOf<Settings>(text), HasSubstr("position")) << text;
  }
}

TEST(RecordJson, DepthIsBounded) {
  const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_EQ(ToJson(FromJson<Value>(nested(90))), nested(90));
  EXPECT_THAT(ErrorOf<Value>(nested(1000000)), StartsWith("The JSON text is nested too deeply"));
  const List ring;
  ring.Items().push_back(ring);
  EXPECT_THROW(ToJson(Value(ring)), FormatError);
  ring.Items().clear();
}

TEST(RecordJson, RecordsAreToldBeforeAndAfter) {
  Packed packed;
  packed.sum = 41;
  EXPECT_EQ(ToJson(packed), R"({"stored":[41,1]})");
  EXPECT_EQ(FromJson<Packed>(R"({"stored":[41,1]})").sum, 42);
}

TEST(RecordJson, NumbersThatAreNone) {
  EXPECT_EQ(ToJson(std::vector<float>{std::numeric_limits<float>::quiet_NaN(), 2}), "[null,2.0]");
  EXPECT_EQ(ToJson(std::string("cut \xE5\x90")), "\"cut \uFFFD\"");
}

}  // namespace RecordJsonTests
