/*
 * Checks that scripts reach resources by the same rules as the engine: names without case, copies
 * marked as clones, and requests that finish with a frame.
 */
#include "engine/content/Resources.h"
#include "engine/device/Files.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace {

class ContentScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(ContentScriptTest, LoadsAndCopies) {
  Engine::Files::Write(world.folder / "lamp.template", "<Node name=\"lamp\"><Node name=\"bulb\"/></Node>");
  Engine::Files::Write(world.folder / "note.txt", "hello");
  Engine::Resources::SetFolder(world.folder.Path());
  EXPECT_EQ(Run("return Engine.Resources.Load('Note').text"), "hello");
  EXPECT_EQ(Run(R"(
    local lamp = Engine.Resources.Load("lamp", "Template")
    local copy = Engine.Resources.Instantiate(lamp)
    return copy.name .. " " .. copy.childCount .. " " .. Engine.Resources.Instantiate(copy, copy).parent.name
  )"),
            "lamp(Clone) 1 lamp(Clone)");
  // A global, as a local would be gone when the next Run looks for it.
  Run("request = Engine.Resources.LoadLater('note')");
  EXPECT_EQ(Run("return request:IsDone()"), "False");
  world.Step();
  EXPECT_EQ(Run("return request.result.name"), "note");
}

}  // namespace
