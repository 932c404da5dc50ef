/*
 * Checks that MaskSecrets puts *** in place of values whose names mark them as secret, whether the
 * name is the argument or a key anywhere inside the text, and leaves the rest as it was.
 */
#include "core/json/SecretMask.h"

#include <gmock/gmock.h>

#include "core/json/JSONObject.h"

namespace {

TEST(SecretMask, HidesNamedValues) {
  EXPECT_EQ(MaskSecrets("passwd", "abc"), "***");
  EXPECT_EQ(MaskSecrets("name", "abc"), "abc");
}

TEST(SecretMask, HidesMembersAtAnyDepth) {
  // Only keys count: "rid" as a value of "type" stays, and so does the longer key "ride". A string
  // cut off before its closing quote is masked up to the end of the text.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"a":1,"email":"x@y.z","b":[{"rid" : 12345 }]})", R"({"a":1,"email":"***","b":[{"rid" : "***"}]})"},
      {R"({"password":"a\"b\\","c":"d"})", R"({"password":"***","c":"d"})"},
      {R"({"purchase_token":{"a":["]}",{}]},"c":2})", R"({"purchase_token":"***","c":2})"},
      {R"({"type":"rid","name":"password"})", R"({"type":"rid","name":"password"})"},
      {R"(sent: {"account_key":"k)", R"(sent: {"account_key":"***")"},
      {R"({"uid":7,"login_time":1798398477252})", R"({"uid":7,"login_time":"***"})"},
      {R"({"ride":"a","rid":null})", R"({"ride":"a","rid":"***"})"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(MaskSecrets("str", text), expected) << text;
}

TEST(SecretMask, HidesMembersOfJsonInsideTexts) {
  JSONObject json(R"({"rid":"a\"\\","password":["x\\\"}"],"shown":"yes"})");
  JSONObject masked(R"({"rid":"***","password":"***","shown":"yes"})");
  // Wrapping both texts as a string member adds one layer of escaping per round, so the last round
  // looks through three layers.
  for (int level = 0; level < 4; ++level) {
    EXPECT_EQ(MaskSecrets("", json.print()), masked.print()) << json.print();
    for (JSONObject* each : {&json, &masked}) {
      JSONObject outer(JSONObject::Type::OBJECT);
      outer.AddField("str", JSONObject::StringJson(each->print()));
      outer.AddField("after", 1);
      *each = outer;
    }
  }
}

}  // namespace
