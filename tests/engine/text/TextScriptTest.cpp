#include "engine/controls/InputField.h"
#include "engine/scene/Node.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace Engine {
namespace {

class TextScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(TextScriptTest, WritesAndMeasures) {
  world.Make("label")->Add<Text>()->SetFont(Font::TestFont());
  EXPECT_EQ(Run(R"(
    text = Engine.Scene.Find("label"):GetComponent("Text")
    text.text = "金 bc"
    text.fontSize = 20
    text.anchor = Engine.TextAnchor.MiddleCentre
    return text.text .. text.preferredWidth .. text.preferredHeight)"),
            "金 bc50.020.0");
}

TEST_F(TextScriptTest, HearsWhatIsTyped) {
  auto* field = world.Make("field")->Add<InputField>();
  Run(R"(
    heard = ""
    field = Engine.Scene.Find("field"):GetComponent("InputField")
    field.content = Engine.InputContent.IntegerNumber
    field.changed:Add(function(text) heard = heard .. text .. " " end)
    field.ended:Add(function(text) heard = heard .. "end " .. text end)
    field:Activate())");
  world.Step();
  field->Type("4x");
  field->Type("2");
  EXPECT_EQ(Run("local had = field.isFocused field:Submit() return heard .. tostring(had)"), "4 42 end 42true");
}

}  // namespace
}  // namespace Engine
