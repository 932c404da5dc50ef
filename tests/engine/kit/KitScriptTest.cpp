/*
 * Checks that Lua scripts can listen to widget events and handle widgets as C++ code does.
 * ScriptTest runs pieces of script whose global variables last from one Run to the next, so one
 * piece can add listeners and a later one read what they noted. Events are sent straight through
 * KitEvents, without input or a camera.
 */
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitSlider.h"
#include "engine/scene/Node.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

using namespace Engine;

namespace {

class KitScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(KitScriptTest, HearsWhatHappensToOneNodeAndToAll) {
  Node* node = World::Make("node");
  Run(R"(
    notes = ""
    local node = Engine.Scene.Find("node")
    Engine.KitEvents.Global().press:Add(function(node, pressed) notes = notes .. node.name .. tostring(pressed) .. " " end)
    Engine.KitEventRelay.Of(node).listeners.drag:Add(function(node, by) notes = notes .. by.x end)
  )");
  KitEvents::Send(KitEvents::kPress, node, true);
  // Only x is noted. It comes to Lua as a floating point number, so it is written as 3.0.
  KitEvents::Send(KitEvents::kDrag, node, {3, 4});
  EXPECT_EQ(Run("return notes"), "nodetrue 3.0");
}

TEST_F(KitScriptTest, SetsASliderThatATemplateDescribes) {
  // The foreground is given by the name of a node in the same template, and reading or making the
  // copy has to resolve it to that node's widget.
  constexpr const char* kBar = R"(<Node name="bar">
    <Engine.KitSlider value="0.25" steps="5" foreground="front" />
    <Node name="front"><Engine.KitTexture /></Node>
  </Node>)";
  const Template* content =
      ReadTemplate(kBar, "bar.template", [](std::string_view, const ClassInfo&) -> Asset* { return nullptr; });
  Node* bar = Instantiate(*content);
  const auto* front = bar->GetBelow<KitTexture>();
  EXPECT_EQ(front->FillAmount(), 0.25f);
  // Five steps allow 0, 0.25, 0.5, 0.75 and 1, so 0.7 goes to 0.75, and the foreground's fill
  // follows. The copy is found under its name with "(Clone)" added.
  EXPECT_EQ(Run(R"lua(
    local slider = Engine.Scene.Find("bar(Clone)"):GetComponent("KitSlider")
    slider:SetValue(0.7)
    return slider:Value()
  )lua"),
            "0.75");
  EXPECT_EQ(front->FillAmount(), 0.75f);
}

}  // namespace
