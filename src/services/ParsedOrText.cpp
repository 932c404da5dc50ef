#include "services/ParsedOrText.h"

JSONObject Services::ParsedOrText(std::string_view text) {
  constexpr int kLevelsAbove = 8;  // more than any document here puts around such a value
  JSONObject trial(text);
  for (int level = 0; level < kLevelsAbove; ++level) {
    const JSONObject outer(JSONObject::Type::ARRAY);
    outer.Add(trial);
    trial = outer;
  }
  return JSONObject(trial.print()).IsArray() ? JSONObject(text) : JSONObject::StringJson(text);
}
