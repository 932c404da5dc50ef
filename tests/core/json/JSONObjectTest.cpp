/*
 * Checks JSONObject, a handle on a JSON value that may be shared with other handles. The tests
 * build handles from text, bytes and types, change them through fields and positions, merge them,
 * and mostly judge the outcome by the printed text. Misuse is expected in the captured log rather
 * than as an exception, whereas the typed readers do throw. The last group makes the same calls by
 * name through the type information, as scripts do.
 */
#include "core/json/JSONObject.h"

#include <gmock/gmock.h>

#include "engine/values/Call.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"
#include "support/LogCapture.h"

using Type = JSONObject::Type;
using testing::ElementsAre;

namespace {

TEST(JSONObject, TextIsReadOrKept) {
  // Text that can't be read as JSON is kept as a string, so "{} x" survives whole. "[1,2" still
  // counts as an array, since the closing bracket may be missing, and a null pointer gives null.
  const std::tuple<const char*, Type, const char*> cases[] = {
      {"abc", Type::STRING, "\"abc\""}, {"123", Type::NUMBER, "123"},       {"  ", Type::STRING, "\"  \""},
      {"", Type::STRING, "\"\""},       {"null", Type::NULL_, "null"},      {"[1,2", Type::ARRAY, "[1,2]"},
      {"true", Type::BOOL, "true"},     {"{} x", Type::STRING, "\"{} x\""}, {nullptr, Type::NULL_, "null"},
  };
  for (const auto& [text, type, printed] : cases) {
    const JSONObject json(text);
    EXPECT_EQ(json.type(), type) << printed;
    EXPECT_EQ(json.print(), printed);
  }
  // StringJson and the dictionary constructor don't look into the text: "123" stays a string here,
  // though the plain constructor reads it as a number.
  EXPECT_EQ(JSONObject::StringJson("123").print(), "\"123\"");
  EXPECT_EQ(JSONObject(Engine::Dictionary<std::string, std::string>{{"a", "1"}}).print(), R"({"a":"1"})");
}

TEST(JSONObject, FirstValuesOfTheTypes) {
  const std::pair<Type, const char*> cases[] = {{Type::NULL_, "null"}, {Type::STRING, "\"\""}, {Type::NUMBER, "0"},
                                                {Type::OBJECT, "{}"},  {Type::ARRAY, "[]"},    {Type::BOOL, "true"}};
  for (const auto& [type, text] : cases) {
    EXPECT_EQ(JSONObject(type).print(), text);
    EXPECT_EQ(JSONObject(type).type(), type);
  }
  // Each type above prints something, so 6 is none of them; such a handle prints nothing and
  // doesn't throw.
  EXPECT_EQ(JSONObject(static_cast<Type>(6)).print(), "");
}

TEST(JSONObject, UnreadableBytesLeaveNoValue) {
  const std::vector<uint8_t> bytes = {'a', 'b', 'c'};
  // The handle itself counts as true although nothing was read, so testing it alone doesn't tell
  // success from failure; the empty print does.
  const JSONObject json(bytes, false);
  EXPECT_TRUE(json);
  EXPECT_EQ(json.type(), Type::NULL_);
  EXPECT_EQ(json.print(), "");
  EXPECT_FALSE(json.Copy());
  EXPECT_FALSE(json.HasField("a"));
  EXPECT_EQ(JSONObject(bytes, true).print(), "null");
  EXPECT_EQ(JSONObject(std::span<const uint8_t>(), false).print(), "null");
}

TEST(JSONObject, FieldsKeepKindAndPlace) {
  const JSONObject json(Type::OBJECT);
  json.AddField("a", 5);
  // A text argument is read like JSON, so "12" becomes a number; wrapping it with StringJson, as
  // for "c", keeps the quotes.
  json.AddField("b", "12");
  json.AddField("c", JSONObject::StringJson("12"));
  json.AddField("d", int64_t{9007199254740993});
  json.AddField("e", 0.5f);
  json.AddField("f", true);
  json.AddField("g", "text");
  EXPECT_EQ(json.print(), R"({"a":5,"b":12,"c":"12","d":9007199254740993,"e":0.5,"f":true,"g":"text"})");
  // Removing leaves a free place that the next new field takes, so "h" lands between "a" and "c"
  // and not at the end.
  json.RemoveField("b");
  json.AddField("h", "[1]");
  EXPECT_THAT(json.keys(), ElementsAre("a", "h", "c", "d", "e", "f", "g"));
  EXPECT_EQ(json.keys_at(1), "h");
  // A position past the last key gives an empty name instead of an error.
  EXPECT_EQ(json.keys_at(7), "");
  EXPECT_EQ(json.keys_count(), 7);
  EXPECT_FALSE(json.GetField("b"));
  EXPECT_FALSE(json.Item("h").Item("a"));
  EXPECT_EQ(json.Item("h").Item(0).n1(), 1);
}

// Readers either deliver the value or throw; a missing field throws as well, and no zero or empty
// text is put in its place.
TEST(JSONObject, ReadersHaveNoFallback) {
  const JSONObject json(R"({"a":1.9,"b":4294967295,"c":0.1,"d":5})");
  // The fraction is cut, not rounded.
  EXPECT_EQ(json.Item("a").n1(), 1);
  EXPECT_EQ(json.Item("b").l(), 4294967295);
  // 4294967295 fits a 64-bit number but not a signed 32-bit one, so n1 refuses what l just
  // returned.
  EXPECT_THROW(json.Item("b").n1(), Engine::InvalidCast);
  EXPECT_EQ(json.Item("c").AsFloat(), 0.1f);
  EXPECT_THROW(json.Item("d").str(), Engine::InvalidCast);
  EXPECT_THROW(json.Item("x").n1(), Engine::InvalidCast);
}

TEST(JSONObject, ElementsByPosition) {
  const JSONObject list("[1,2]"), object(R"({"a":1,"b":2})");
  // Past the end, an array gives a handle that is true but holds nothing, so IsValid has to be
  // asked. An object gives a false handle in the same situation.
  EXPECT_TRUE(list.GetListAt(5));
  EXPECT_FALSE(JSONObject::IsValid(list.GetListAt(5)));
  EXPECT_EQ(list.GetListAt(5).print(), "");
  EXPECT_EQ(object.GetListAt(1).n1(), 2);
  EXPECT_FALSE(object.GetListAt(5));
  EXPECT_FALSE(JSONObject("x").GetListAt(0));
  // The list has two elements, so writing to index 3 first fills index 2 with null.
  list.SetField(3, 4);
  list.Add("abc");
  EXPECT_EQ(list.print(), R"([1,2,null,4,"abc"])");
}

TEST(JSONObject, HandlesShareTheirValue) {
  const JSONObject json(R"({"a":{}})");
  // Item returns a handle on the inner object itself, so the new field shows up in json. Copy
  // shares too: "c" added through it lands in the same value.
  json.Item("a").AddField("b", 1);
  json.Copy().AddField("c", 2);
  EXPECT_EQ(json.print(), R"({"a":{"b":1},"c":2})");
  // The same inner value now hangs in two places, which the printer refuses, and print turns that
  // into an empty text.
  json.AddField("d", json.Item("a"));
  EXPECT_EQ(json.print(), "");
}

TEST(JSONObject, MergesObjects) {
  const JSONObject other(R"({"b":3,"c":4})");
  JSONObject json(R"({"a":1,"b":2})");
  // On a clash AddTotalField keeps the own value, so "b" stays 2; MergeTotalField below takes the
  // other one, 3.
  json.AddTotalField(other);
  EXPECT_EQ(json.print(), R"({"a":1,"b":2,"c":4})");
  json.MergeTotalField(other);
  EXPECT_EQ(json.print(), R"({"a":1,"b":3,"c":4})");
}

TEST(JSONObject, MergesBinaryIncrements) {
  // {a: {x: 1}, b: null}
  const std::vector<uint8_t> increment = {15, 2, 0, 0, 0, 13,  1, 0, 0,  0, 'a', 15, 1, 0,   0, 0,
                                          13, 1, 0, 0, 0, 'x', 0, 1, 13, 1, 0,   0,  0, 'b', 12};
  JSONObject json(R"({"a":{"y":2},"b":3,"c":4})");
  // Tables are merged level by level, so "y" survives beside the new "x"; a null in the increment
  // removes "b", and "c" isn't mentioned and stays.
  EXPECT_TRUE(json.Merge(increment));
  EXPECT_EQ(json.print(), R"({"a":{"y":2,"x":1},"c":4})");
  EXPECT_FALSE(json.Merge({}));
  // The first is a list with the single element true; the second begins with a kind the binary
  // reader refuses.
  const std::vector<uint8_t> list = {14, 1, 0, 0, 0, 10}, broken = {8};
  LogCapture log;
  EXPECT_FALSE(json.Merge(broken));
  EXPECT_THAT(log.Texts(Engine::LogType::Error), ElementsAre("JSON FORMAT ERROR2!"));
  // An increment that is no table isn't merged but replaces the whole value.
  EXPECT_TRUE(json.Merge(list));
  EXPECT_EQ(json.print(), "[true]");
}

TEST(JSONObject, MisuseIsLoggedAndChangesNothing) {
  const JSONObject list("[]"), object("{}");
  LogCapture log;
  // From here seven wrong calls follow, giving four errors and three warnings. Both lists below
  // are in the order of the calls, and the exact wording is part of the check.
  object.AddField("a", nullptr);
  list.AddField("a", 1);
  object.Add(1);
  object.SetField(0, 1);
  list.RemoveField("a");
  list.MergeTotalField(object);
  object.AddTotalField(nullptr);
  EXPECT_EQ(list.print() + object.print(), "[]{}");
  EXPECT_THAT(log.Texts(Engine::LogType::Error),
              ElementsAre("ERROR! OBJ IS NULL,DO NOT TRY TO ADD A NULL VALUE.",
                          "tried to add an object to a non-array JSONObject1.", "cur JSONObject can't merge",
                          "cur JSONObject can't merge"));
  EXPECT_THAT(log.Texts(Engine::LogType::Warning), ElementsAre("tried to add a field to a non-object JSONObject1.",
                                                               "tried to add a field to a non-ARRAY JSONObject1.",
                                                               "tried to add a field to a non-object JSONObject1."));
}

// As scripts do it: by name, with what they have.
class JSONObjectByName : public testing::Test {
 protected:
  static Engine::Value Make(std::vector<Engine::Value> arguments) {
    Engine::ValueCall call(arguments);
    // The constructor is chosen by the kinds of the arguments, so the call has to hold them before
    // Choose is asked.
    call.Run(call.Choose(Engine::ClassOf<JSONObject>().Constructors()), nullptr);
    return call.Results().at(0);
  }
  // Expects a value that holds a record, as Make returns it, and calls the method on the object
  // inside. A method without results gives a null value.
  static Engine::Value Call(const Engine::Value& json, std::string_view method, std::vector<Engine::Value> arguments) {
    const auto results =
        Engine::CallMethod(Engine::ClassOf<JSONObject>(), json.Get<Engine::Record>().object.get(), method, arguments);
    return results.empty() ? Engine::Value() : results[0];
  }
};

TEST_F(JSONObjectByName, EnumerationMembersAreNoNumbers) {
  // The plain number 3 must reach the number constructor, while the enumeration member in the next
  // line selects an empty object. Mixing up the two would lose one of these meanings.
  EXPECT_EQ(Call(Make({3}), "print", {}).Text(), "3");
  EXPECT_EQ(Call(Make({Engine::Conversion<Type>::To(Type::OBJECT)}), "print", {}).Text(), "{}");
  EXPECT_EQ(Call(Make({nullptr}), "print", {}).Text(), "null");
  EXPECT_EQ(Call(Make({"[1, 2]"}), "print", {}).Text(), "[1,2]");
  // Scripts see the member without the underscore that the C++ name needs.
  EXPECT_EQ(Engine::EnumOf<Type>().NameOf(0), "NULL");
  EXPECT_EQ(Engine::EnumOf<Type>().FullName(), "JSONObject.Type");
}

TEST_F(JSONObjectByName, FieldsTakeEveryKind) {
  const Engine::Value json = Make({Engine::Conversion<Type>::To(Type::OBJECT)}), list = Make({"[]"});
  // With a value alone, AddField appends to the list; SetField then writes to index 1, just behind
  // the 1.5.
  Call(list, "AddField", {1.5});
  Call(list, "SetField", {1, "x"});
  Call(json, "AddField", {"a", int64_t{5}});
  Call(json, "AddField", {"b", list});
  Call(json, "SetField", {"c", false});
  EXPECT_EQ(Call(json, "print", {}).Text(), R"({"a":5,"b":[1.5,"x"],"c":false})");
  EXPECT_EQ(json.Text(), R"({"a":5,"b":[1.5,"x"],"c":false})");
  EXPECT_TRUE(Call(json, "GetField", {"x"}).IsNull());
  EXPECT_EQ(Call(Call(json, "GetField", {"a"}), "AsInt", {}), Engine::Value(5));
  // The list is already the field "b", so the tree now holds it twice. By name, the refused print
  // comes back as null and not as an empty text.
  Call(json, "AddField", {"d", list});
  EXPECT_TRUE(Call(json, "print", {}).IsNull());
}

}  // namespace
