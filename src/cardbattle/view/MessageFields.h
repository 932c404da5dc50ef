#pragma once

#include <string>
#include <string_view>

#include "core/json/JSONObject.h"
#include "engine/values/Value.h"

namespace CardView {

// The text under "str". Throws ArgumentError when the message has none.
const std::string& TextOf(const Engine::Table& message);

// The JSON object that a message carries as its text. All throw ArgumentError for what is missing or of another kind.
class MessageFields {
 public:
  explicit MessageFields(const Engine::Table& message);

  bool Has(std::string_view key) const { return m_json.HasField(key); }
  int32_t Int(std::string_view key) const { return Field(key, &JSONObject::IsInt, "an integer").AsInt(); }
  float Float(std::string_view key) const { return Field(key, &JSONObject::IsNumber, "a number").AsFloat(); }
  bool Bool(std::string_view key) const { return Field(key, &JSONObject::IsBool, "a boolean").AsBool(); }
  std::string Text(std::string_view key) const { return Field(key, &JSONObject::IsString, "a string").str(); }

 private:
  JSONObject Field(std::string_view key, bool (JSONObject::*isOfKind)() const, std::string_view kind) const;

  JSONObject m_json;
};

}  // namespace CardView
