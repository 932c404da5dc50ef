#include "engine/kit/KitEvents.h"
#include "engine/scene/Node.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace {

class KitScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(KitScriptTest, HearsWhatHappensToOneNodeAndToAll) {
  Engine::Node* node = World::Make("node");
  Run(R"(
    notes = ""
    local node = Engine.Scene.Find("node")
    Engine.KitEvents.Global().press:Add(function(node, pressed) notes = notes .. node.name .. tostring(pressed) .. " " end)
    Engine.KitEventRelay.Of(node).listeners.drag:Add(function(node, by) notes = notes .. by.x end)
  )");
  Engine::KitEvents::Send(Engine::KitEvents::kPress, node, true);
  Engine::KitEvents::Send(Engine::KitEvents::kDrag, node, {3, 4});
  EXPECT_EQ(Run("return notes"), "nodetrue 3.0");
}

}  // namespace
