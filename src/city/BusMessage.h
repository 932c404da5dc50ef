#pragma once

#include <optional>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "core/json/JSONObject.h"
#include "engine/values/Conversion.h"
#include "engine/values/RecordJson.h"

namespace City {

// What is wrong with a message. Handlers read all of it before they change anything, so this leaves nothing half done.
struct BadMessage : std::runtime_error {
  using std::runtime_error::runtime_error;
};

void ReportBadMessage(std::string_view action, const BadMessage& error);

// Runs a handler, and turns a BadMessage into one error line that names the action.
template <class Handler>
void HandleOrReport(std::string_view action, const Handler& handler) {
  try {
    handler();
  } catch (const BadMessage& error) {
    ReportBadMessage(action, error);
  }
}

// A JSON object of a message. A member that is missing or of another kind is a BadMessage.
class MessageJson {
 public:
  explicit MessageJson(JSONObject object) : m_object(std::move(object)) {}

  bool Has(std::string_view name) const { return JSONObject::IsValid(m_object.GetField(name)); }
  int32_t Int(std::string_view name) const;
  float Float(std::string_view name) const;
  bool Bool(std::string_view name) const;
  bool IsOne(std::string_view name) const { return Int(name) == 1; }  // the scripts' flags
  std::optional<int32_t> OptionalInt(std::string_view name) const;
  std::optional<bool> OptionalBool(std::string_view name) const;
  MessageJson Object(std::string_view name) const;
  std::vector<JSONObject> Items(std::string_view name) const;  // scripts write an empty list as {}
  std::vector<int32_t> Ints(std::string_view name) const;

 private:
  JSONObject Member(std::string_view name, bool (JSONObject::*isOfKind)() const, std::string_view kind) const;

  JSONObject m_object;
};

// The parameter table of a message. An entry that is missing or of another kind is a BadMessage.
class BusMessage {
 public:
  explicit BusMessage(Engine::Table parameters) : m_parameters(std::move(parameters)) {}

  bool Has(std::string_view name) const { return !m_parameters.Get(name).IsNull(); }

  template <class T>
  T Get(std::string_view name) const {
    return Convert<T>(name, Required(name));
  }

  // For objects and functions: null or empty when it is missing.
  template <class T>
  T Find(std::string_view name) const {
    return Convert<T>(name, m_parameters.Get(name));
  }

  template <class T>
  std::vector<T> List(std::string_view name) const {
    std::vector<T> items;
    for (const Engine::Value& item : ItemsOf(name)) items.push_back(Convert<T>(name, item));
    return items;
  }

  // The text under "str".
  MessageJson Json() const;
  template <class Record>
  Record JsonRecord() const {
    try {
      return Engine::FromJson<Record>(Get<std::string>("str"));
    } catch (const Engine::FormatError& error) {
      throw BadMessage(error.Message());
    }
  }

 private:
  template <class T>
  static T Convert(std::string_view name, const Engine::Value& value) {
    try {
      return Engine::Conversion<T>::From(value);
    } catch (const Engine::Error& error) {
      throw BadMessage('"' + std::string(name) + "\": " + error.Message());
    }
  }

  const Engine::Value& Required(std::string_view name) const;
  std::vector<Engine::Value> ItemsOf(std::string_view name) const;

  Engine::Table m_parameters;
};

}  // namespace City
