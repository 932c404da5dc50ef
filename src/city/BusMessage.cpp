/*
 * Reads typed values out of a message's parameter table and out of the JSON text in it, and turns
 * whatever doesn't fit into a BadMessage. The typed readers of MessageJson pass through Member,
 * which checks presence and kind before a value is converted; Required does the presence check for
 * the parameter table. The first bad entry ends the reading by an exception, which HandleOrReport
 * turns into a logged line.
 */
#include "city/BusMessage.h"

#include "engine/device/Log.h"

namespace City {

namespace {

[[noreturn]] void RefuseMember(std::string_view name, std::string_view why) {
  throw BadMessage('"' + std::string(name) + "\" " + std::string(why));
}

}  // namespace

void ReportBadMessage(std::string_view action, const BadMessage& error) {
  Engine::Log::Error(std::string(action) + " is refused: " + error.what());
}

// The kind check is passed as a member function pointer, so one function serves all kinds.
// Presence is tested first, so that a missing member isn't reported as one of the wrong kind.
JSONObject MessageJson::Member(std::string_view name, bool (JSONObject::*isOfKind)() const,
                               std::string_view kind) const {
  if (!Has(name)) RefuseMember(name, "is missing");
  const JSONObject member = m_object.GetField(name);
  if (!(member.*isOfKind)()) RefuseMember(name, "is not " + std::string(kind));
  return member;
}

int32_t MessageJson::Int(std::string_view name) const {
  return Member(name, &JSONObject::IsInt, "an integer").AsInt();
}

float MessageJson::Float(std::string_view name) const {
  return Member(name, &JSONObject::IsNumber, "a number").AsFloat();
}

bool MessageJson::Bool(std::string_view name) const {
  return Member(name, &JSONObject::IsBool, "a boolean").AsBool();
}

// Only a missing member gives nullopt. One that is there but isn't an integer still throws,
// through Int.
std::optional<int32_t> MessageJson::OptionalInt(std::string_view name) const {
  return Has(name) ? std::optional(Int(name)) : std::nullopt;
}

std::optional<bool> MessageJson::OptionalBool(std::string_view name) const {
  return Has(name) ? std::optional(Bool(name)) : std::nullopt;
}

MessageJson MessageJson::Object(std::string_view name) const {
  return MessageJson(Member(name, &JSONObject::IsTable, "an object"));
}

std::vector<JSONObject> MessageJson::Items(std::string_view name) const {
  // This must come before Member, which would refuse {} as not being an array.
  if (const JSONObject member = m_object.GetField(name); member.IsTable() && member.keys_count() == 0) return {};
  const JSONObject list = Member(name, &JSONObject::IsArray, "an array");
  std::vector<JSONObject> items;
  for (int32_t index = 0; index < list.list_count(); ++index) items.push_back(list.GetListAt(index));
  return items;
}

// One wrong item refuses the whole list, so callers never get part of it.
std::vector<int32_t> MessageJson::Ints(std::string_view name) const {
  std::vector<int32_t> numbers;
  for (const JSONObject& item : Items(name)) {
    if (!item.IsInt()) RefuseMember(name, "holds something that is not an integer");
    numbers.push_back(item.AsInt());
  }
  return numbers;
}

MessageJson BusMessage::Json() const {
  const JSONObject json(Get<std::string>("str"));
  if (!json.IsTable()) RefuseMember("str", "is not a JSON object");
  return MessageJson(json);
}

const Engine::Value& BusMessage::Required(std::string_view name) const {
  if (!Has(name)) RefuseMember(name, "is missing");
  return m_parameters.Get(name);
}

// Accepts a List, an empty Table or a ScriptTable. An empty Table has no keys that could
// contradict an empty list, while one with entries is refused.
std::vector<Engine::Value> BusMessage::ItemsOf(std::string_view name) const {
  const Engine::Value value = Required(name);  // scripts may change the message while its arrays are read
  if (const auto* list = value.Find<Engine::List>()) return list->Items();
  if (const auto* table = value.Find<Engine::Table>(); table && table->Count() == 0) return {};
  const auto* array = value.Find<Engine::ScriptTable>();
  if (!array) RefuseMember(name, "is not an array");
  std::vector<Engine::Value> items;
  // Script arrays count from 1, so a length of 3 reads the entries 1, 2 and 3.
  for (int64_t index = 1, length = array->Length(); index <= length; ++index) items.push_back(array->Get(index));
  return items;
}

}  // namespace City
