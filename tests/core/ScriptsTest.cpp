/*
 * Runs short scripts against the core's classes and compares the text of what they return. Each
 * case gets a GameWorld of its own, so no case sees globals or settings of another.
 */
#include <gmock/gmock.h>

#include "support/GameWorld.h"

namespace {

// What scripts see of the core. The last line of each case is what it returns, as text.
class CoreScripts : public testing::TestWithParam<std::pair<const char*, const char*>> {};

TEST_P(CoreScripts, Run) {
  GameWorld world;
  const auto& [script, expected] = GetParam();
  EXPECT_EQ(world.Run(script), expected);
}

// A text given to AddField is read as JSON, so '12' becomes the number 12, while StringJson keeps
// it as text. An array without its end still yields the elements read so far, and a missing field
// is nil. Lists count from 0, so k[1] is the second key, b.
INSTANTIATE_TEST_SUITE_P(
    Json, CoreScripts,
    testing::Values(
        std::pair("return JSONObject(3)", "3"),  //
        std::pair("return JSONObject(JSONObject.Type.OBJECT)", "{}"),
        std::pair("return JSONObject('[1,2').list_count", "2"),
        std::pair("return tostring(JSONObject(nil).type == JSONObject.Type.NULL)", "true"),
        std::pair("local j = JSONObject('{}') j:AddField('a', 5) j:AddField('b', '12') j:AddField('c', 0.5) "
                  "j:AddField('d', JSONObject.StringJson('12')) j:GetField('a') return j:print()",
                  R"({"a":5,"b":12,"c":0.5,"d":"12"})"),
        std::pair("return math.type(JSONObject('{\"a\":5}'):GetField('a').n1)", "integer"),
        std::pair("return tostring(JSONObject('{}'):GetField('a'))", "nil"),
        std::pair("local k = JSONObject('{\"a\":5,\"b\":6}').keys return k.Count .. k[1]", "2b"),
        std::pair("return select(2, pcall(function() return JSONObject('abc').n1 end)):match('JSON: [%a ]+')",
                  "JSON: a text cannot be read as an int")));

// Unpacking data that is no archive raises nothing: it returns false and nil, and the reason goes
// to OnLogTrack. The script sets that hook back to nil before it returns.
INSTANTIATE_TEST_SUITE_P(
    Cipher, CoreScripts,
    testing::Values(std::pair("return Coder.GzipRead(Coder.Compress('data'))", "data"),
                    std::pair("local text Coder.OnLogTrack = function(_, t) text = t end "
                              "local ok, out = Coder.ZipRead('none') Coder.OnLogTrack = nil "
                              "return tostring(ok) .. tostring(out) .. text",
                              "falsenil[CFileUtil.DecompressBytesByZipInternal]Decompress Error")));

// LoadString gives status 0 and the text with a line end added. An error inside FileAction comes
// back as -1 and does not reach the caller.
INSTANTIATE_TEST_SUITE_P(
    Files, CoreScripts,
    testing::Values(std::pair("local path = os.tmpname() MVFileUtil.SaveString(path, 'text') "
                              "local status, text = MVFileUtil.LoadString(path) MVFileUtil.DeleteFile(path) "
                              "return status .. text .. tostring(MVFileUtil.ExistFile(path))",
                              "0text\nfalse"),
                    std::pair("return MVFileUtil.FileAction(function() error('x') end)", "-1"),
                    std::pair("return MVFileUtil.Decrypt(MVFileUtil.Encrypt('hello'))", "hello")));

INSTANTIATE_TEST_SUITE_P(
    Account, CoreScripts,
    testing::Values(std::pair("UtilUserData.placement = 'poster' local text = UtilUserData.placement "
                              "UtilUserData.placement = '' return text",
                              "poster")));

}  // namespace
