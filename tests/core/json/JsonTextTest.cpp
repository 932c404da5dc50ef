/*
 * Checks the helpers that append members to a JSON text; each leaves a comma behind, so
 * DropLastComma has to come last.
 */
#include "core/json/JsonText.h"

#include <gtest/gtest.h>

namespace {

TEST(JsonPieces, MembersAreAppended) {
  std::string json;
  AddJsonInt(json, "a", 5);
  AddJsonBool(json, "b", true);
  AddJsonLong(json, "c", INT64_MIN);
  AddJsonFloat(json, "d", 0.1f);
  AddJsonString(json, "e", "\\");
  // Name and value are both escaped here, but the slash and the é stay as they are.
  AddJsonStringBetter(json, "f\n", "\t\\é\x01/\"");
  DropLastComma(json);
  EXPECT_EQ(json,
            "\"a\":5,\"b\":true,\"c\":-9223372036854775808,\"d\":0.1,\"e\":\"\\\","
            "\"f\\n\":\"\\t\\\\é\\u0001/\\\"\"");
}

}  // namespace
