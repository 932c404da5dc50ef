/*
 * Walks JSON arrays and objects for the templates in the header and turns member names into
 * dictionary keys.
 */
#include "core/json/BaseDataUtil.h"

#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

bool BaseDataUtil::TryParse(const JSONObject& json, const Visitor& visitor) {
  if (json.IsArray()) {
    for (int32_t index = 0; index < json.list_count(); ++index) visitor(nullptr, json.Item(index));
    return true;
  }
  for (const std::string& key : json.keys()) visitor(&key, json.Item(key));
  return json.IsTable();
}

const std::string& BaseDataUtil::TextKey(const std::string* key) {
  // Reached when an array is read into a dictionary.
  if (!key) throw Engine::ArgumentError("The elements of a JSON array have no keys.");
  return *key;
}

int64_t BaseDataUtil::WholeKey(const std::string* key, bool isShort) {
  const std::string& text = TextKey(key);
  const std::optional<int64_t> number = Engine::ReadInt64(text);
  // The cast must give the number back: 3000000000 becomes -1294967296 in 32 bits, so it is
  // refused for a short key.
  if (!number || (isShort && *number != static_cast<int32_t>(*number)))
    throw Engine::FormatError("The JSON key \"" + text + "\" is not an integer within the key type's range.");
  return *number;
}
