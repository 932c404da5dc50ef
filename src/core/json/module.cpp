#include "core/module.h"

#include "core/json/JSONObject.h"
#include "engine/values/TypeInfo.h"

using Engine::Value;

// `NULL` is a macro of C's.
void Describe(Engine::EnumDescription<JSONObject::Type>& type) {
  type.Name(JSONObject::Type::NULL_, "NULL");
}

namespace {

// What a script gives where a document is asked for: a document, or a value to make one of.
// Its integers are the shortest numbers that hold them, and its texts are read as JSON.
JSONObject FromScript(const Value& value) {
  switch (value.GetKind()) {
    case Value::Kind::Null:
      return nullptr;
    case Value::Kind::Bool:
      return value.Get<bool>();
    case Value::Kind::Int32:
    case Value::Kind::Int64:
      if (const auto number = value.AsInt32()) return *number;
      return *value.AsInt64();
    case Value::Kind::Float:
    case Value::Kind::Double:
      return *value.AsDouble();
    case Value::Kind::Text:
      return value.Get<std::string>();
    default:
      return Engine::Conversion<JSONObject>::From(value);
  }
}

JSONObject FromText(const std::optional<std::string>& text) {
  return text ? JSONObject(*text) : JSONObject();
}

// Sets a member of an object: another document, a number, a flag, or a text, which is read as JSON.
void AddMember(JSONObject& json, std::string_view name, const Value& value) {
  json.AddField(name, FromScript(value));
}
// Adds an item at the end of an array.
void AddItem(JSONObject& json, const Value& value) {
  json.Add(FromScript(value));
}
// Replaces the item of an array with that index, from 0.
void SetItem(JSONObject& json, int32_t index, const Value& value) {
  json.SetField(index, FromScript(value));
}

// The items of an array; another document is an error.
std::vector<JSONObject> Items(JSONObject& json) {
  const TinyJSON::NodeList& items = json.AsArray();
  return {items.begin(), items.end()};
}
// The members of an object by their names; another document is an error.
Engine::Dictionary<std::string, JSONObject> MembersByName(JSONObject& json) {
  Engine::Dictionary<std::string, JSONObject> members;
  for (const auto& [key, value] : json.AsTable()) members.Add(key, value);
  return members;
}

}  // namespace

// Names in lower case are read like fields, the others are called.
void JSONObject::Describe(Engine::TypeInfo<JSONObject>& type) {
  type.Constructor<>()
      .Constructor<Type>()
      .Maker<&FromText>()  // of nil, too
      // An object with these texts as its members.
      .Constructor<const Engine::Dictionary<std::string, std::string>&>()
      .Maker<&FromScript>()
      .Maker<[](const Engine::Bytes& json, bool isBinary) { return JSONObject(json, isBinary); }>()
      .Text<[](const JSONObject& json) { return json.print(); }>();
  type.Method<&StringJson>("StringJson").Method<&IsValid>("IsValid").Method<&IsObject>("IsObject");
  type.Property<&JSONObject::type>("type")
      .Property<&JSONObject::str>("str")
      .Property<&JSONObject::n>("n")
      .Property<&JSONObject::n1>("n1")
      .Property<&JSONObject::l>("l")
      .Property<&JSONObject::b>("b")
      .Property<&JSONObject::keys>("keys")
      .Property<&JSONObject::keys_count>("keys_count")
      .Property<&JSONObject::list_count>("list_count");
  type.Method<&JSONObject::IsAny>("IsAny")
      .Method<&JSONObject::IsNull>("IsNull")
      .Method<&JSONObject::IsBool>("IsBool")
      .Method<&JSONObject::IsInt>("IsInt")
      .Method<&JSONObject::IsLong>("IsLong")
      .Method<&JSONObject::IsULong>("IsULong")
      .Method<&JSONObject::IsUInt>("IsUInt")
      .Method<&JSONObject::IsNumber>("IsNumber")
      .Method<&JSONObject::IsString>("IsString")
      .Method<&JSONObject::IsArray>("IsArray")
      .Method<&JSONObject::IsTable>("IsTable");
  type.Method<&JSONObject::AsString>("AsString")
      .Method<&JSONObject::AsDouble>("AsDouble")
      .Method<&JSONObject::AsFloat>("AsFloat")
      .Method<&JSONObject::AsInt>("AsInt")
      .Method<&JSONObject::AsLong>("AsLong")
      .Method<&JSONObject::AsULong>("AsULong")
      .Method<&JSONObject::AsUInt>("AsUInt")
      .Method<&JSONObject::AsBool>("AsBool")
      .Extension<&Items>("AsArray")
      .Extension<&MembersByName>("AsTable");
  type.Method<&JSONObject::HasField>("HasField")
      .Method<&JSONObject::GetField>("GetField")
      .Method<Engine::Pick<JSONObject(int32_t) const>(&JSONObject::Item)>("Item")
      .Method<Engine::Pick<JSONObject(std::string_view) const>(&JSONObject::Item)>("Item")
      .Method<&JSONObject::GetIndex>("GetIndex")
      .Method<&JSONObject::GetListAt>("GetListAt")
      .Method<&JSONObject::list_at>("list_at")
      .Method<&JSONObject::keys_at>("keys_at")
      .Extension<&AddMember>("AddField")
      .Extension<&AddItem>("AddField")
      .Extension<&AddItem>("Add")
      .Extension<&SetItem>("SetField")
      .Extension<&AddMember>("SetField")
      .Method<&JSONObject::RemoveField>("RemoveField")
      .Method<&JSONObject::AddTotalField>("AddTotalField")
      .Method<&JSONObject::MergeTotalField>("MergeTotalField")
      .Extension<[](JSONObject& json, const Engine::Bytes& increment) { return json.Merge(increment); }>("Merge")
      .Method<&JSONObject::Clear>("Clear")
      .Method<&JSONObject::Copy>("Copy")
      .Method<&JSONObject::ValueEquals>("ValueEquals");
  type.Method<&JSONObject::TryPrint>("print").Defaults(false).Method<&JSONObject::TryPrint>("ToString").Defaults(false);
}

void DescribeJson(Engine::ClassRegistry& registry) {
  registry.Add<JSONObject>();
  registry.Add<JSONObject::Type>();
}
