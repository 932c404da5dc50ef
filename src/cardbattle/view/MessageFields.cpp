/*
 * Reads typed fields from the JSON text of a message and reports what doesn't fit as an
 * ArgumentError.
 */
#include "cardbattle/view/MessageFields.h"

#include "engine/values/Error.h"
#include "engine/values/Format.h"

namespace CardView {

const std::string& TextOf(const Engine::Table& message) {
  const std::string* text = message.Get("str").Find<std::string>();
  if (!text) throw Engine::ArgumentError("the message has no text");
  return *text;
}

MessageFields::MessageFields(const Engine::Table& message) : m_json(TextOf(message)) {
  if (!JSONObject::IsObject(m_json)) throw Engine::ArgumentError("the message's text is no JSON object");
}

JSONObject MessageFields::Field(std::string_view key, bool (JSONObject::*isOfKind)() const,
                                std::string_view kind) const {
  const JSONObject field = m_json.GetField(key);
  // A missing field fails before its kind is tested, with the same error: Int("hp") on a text or
  // on nothing reports that "hp" must be an integer.
  if (!field || !(field.*isOfKind)()) throw Engine::ArgumentError(Engine::Format("\"{0}\" must be {1}", key, kind));
  return field;
}

}  // namespace CardView
