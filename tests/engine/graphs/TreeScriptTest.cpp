/*
 * Runs a Lua script against a behaviour tree loaded from a file and compares its results as one
 * line of text.
 */
#include "engine/content/Resources.h"
#include "engine/device/Files.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace {

class TreeScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(TreeScriptTest, ScriptsLoadTickAndHearOfTheEnd) {
  Engine::Files::Write(world.folder / "guide.tree",
                       "<BehaviourTree><SequenceTask friendlyName='one'><SelectorTask friendlyName='two'/>"
                       "</SequenceTask></BehaviourTree>");
  Engine::Resources::SetFolder(world.folder.Path());
  // The empty selector fails, and with it the sequence; once disabled it is passed over and the
  // sequence succeeds. A told of 1 means one call with this very tree: another argument would add
  // 100, and the second tick comes after Remove.
  EXPECT_EQ(Run(R"(
    local tree = Engine.Resources.Load("guide", "BehaviourTree")
    local told = 0
    local function hear(ended) told = told + (ended == tree and 1 or 100) end
    tree.ended:Add(hear)
    local first = tree:Tick()
    local selector = tree:Tasks("SelectorTask")[0]
    selector.disabled = true
    tree.ended:Remove(hear)
    local second = tree:Tick()
    return table.concat({tostring(first), tostring(second), told, tree:Tasks().Count, selector.number,
                         selector.friendlyName, tostring(selector:CanExecute())}, " "))"),
            "Failure Success 1 2 1 two false");
}

}  // namespace
