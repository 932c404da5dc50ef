/*
 * Appends members to a JSON text piece by piece, each with a trailing comma that DropLastComma
 * takes off before the caller closes the brace.
 */
#include "core/json/JsonText.h"

#include "core/json/JSONObject.h"
#include "engine/values/Numbers.h"

namespace {

// Neither part is escaped or checked: key n with value 5 appends "n":5 and a comma.
void AddPlain(std::string& json, std::string_view key, std::string_view value) {
  json.append("\"").append(key).append("\":").append(value).append(",");
}

}  // namespace

void AddJsonString(std::string& json, std::string_view key, std::string_view value) {
  json.append("\"").append(key).append("\":\"").append(value).append("\",");
}

void AddJsonStringBetter(std::string& json, std::string_view key, std::string_view value) {
  WriteString(json, key);
  json += ':';
  WriteString(json, value);
  json += ',';
}

void AddJsonInt(std::string& json, std::string_view key, int32_t value) {
  AddPlain(json, key, Engine::ToText(value));
}

void AddJsonLong(std::string& json, std::string_view key, int64_t value) {
  AddPlain(json, key, Engine::ToText(value));
}

void AddJsonFloat(std::string& json, std::string_view key, float value) {
  AddPlain(json, key, Engine::ToText(value));
}

void AddJsonBool(std::string& json, std::string_view key, bool value) {
  AddPlain(json, key, value ? "true" : "false");
}

void WriteString(std::string& json, std::string_view text) {
  // StringJson keeps the text from being parsed, so 12 is written in quotes and not as a number.
  json += JSONObject::StringJson(text).print();
}

void DropLastComma(std::string& json) {
  // Removes one comma at most; an empty text stays as it is.
  if (json.ends_with(',')) json.pop_back();
}
