/*
 * Checks that a mistake in a JSON file is reported with file name and line, by an exception from
 * the parser and by a log entry for built-in files.
 */
#include "core/json/JsonFile.h"

#include <gmock/gmock.h>

#include "core/settings/BuiltInJson.h"
#include "engine/content/Resources.h"
#include "engine/values/Error.h"
#include "support/World.h"

TEST(JsonFile, AMistakeIsNamedWithFileAndLine) {
  EXPECT_EQ(ParseJsonFile("{\n\"a\": 1,\n\"b\": 2\n}", "x.json").GetField("b").n1(), 2);
  for (const char* text : {"{\n\"a\": 1\n\"b\": 2\n}", "{\n\"a\": 1,\n'b': 2\n}", "{\n\"a\": 1,\nyes\n}"}) {
    EXPECT_THAT([&] { ParseJsonFile(text, "x.json"); },
                testing::ThrowsMessage<Engine::FormatError>(testing::StartsWith("x.json:3: ")))
        << text;
  }
}

TEST(JsonFile, ADamagedBuiltInFileIsLoggedAndCountsAsMissing) {
  World world;
  world.Write("Config/switches.json", "{\"a\" 1}");
  Engine::Resources::SetFolder(world.folder.Path());
  // The caller leaves out the extension, but the message names the file with it. No exception gets
  // out; the result is simply false.
  EXPECT_FALSE(ReadBuiltInJson("Config/switches"));
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error),
              testing::ElementsAre(testing::StartsWith("Config/switches.json:1: ")));
}
