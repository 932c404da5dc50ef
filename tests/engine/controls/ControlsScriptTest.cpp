/*
 * Checks that scripts and templates can reach the controls' events. Scripts run against nodes that
 * live in the fixture's world, gather what they hear in script globals, which last from one Run to
 * the next, and return it as text to compare. The last test needs no script: it reads a template,
 * copies its nodes twice and looks at what the copies kept.
 */
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/Pointers.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

using namespace Engine;

namespace {

class ControlsScriptTest : public ScriptTest {
 protected:
  World world;
};

// The slider's notes come first, as it changes while the script runs. 7 is cut to the limit and
// heard as 1.0; the 0 goes unheard, since Remove finds the function that Add was given. Set
// replaces the Note added before it, which would have left a "nil", and after Clear the last
// Invoke reaches nobody.
TEST_F(ControlsScriptTest, BindsClicksAndChanges) {
  auto* button = World::Make("button")->Add<Button>();
  Run(R"(
    notes = {}
    function Note(value) notes[#notes + 1] = tostring(value) end
    button = Engine.Scene.Find("button"):GetComponent("Button")
    button.clicked:Add(Note)
    button.clicked:Set(function() Note("clicked") end)
    slider = Engine.Scene.Find("button"):AddComponent("Engine.Slider")
    slider.changed:Add(Note)
    slider.value = 7
    slider.changed:Remove(Note)
    slider.value = 0
  )");
  button->clicked();
  Run("button.clicked:Clear() button.clicked:Invoke()");
  EXPECT_EQ(Run("return table.concat(notes, ' ')"), "1.0 clicked");
}

TEST_F(ControlsScriptTest, ReadsPointersAndBindsTriggers) {
  World::Make("field");
  // The plain number 16 is taken as a kind and matches Cancel. The result joins the handler's
  // "cancel ", the kept event's default id of -1, whether the field is selected, and the count of
  // pointers, which is 0 as no input was given.
  EXPECT_EQ(Run(R"(
    notes = ""
    field = Engine.Scene.Find("field")
    trigger = field:AddComponent("EventTrigger")
    entry = Engine.EventTrigger.Entry()
    entry.kind = 16
    entry.event:Add(function(event) kept, notes = event, notes .. "cancel " end)
    trigger.entries:Add(entry)
    Engine.Pointers.Run(field, Engine.PointerKind.Cancel)
    Engine.Pointers.Select(field)
    -- A script may keep what its trigger has told.
    notes = notes .. kept.pointerId .. " "
    return notes .. tostring(Engine.Pointers.Selected() == field) .. Engine.Pointers.All().Count
  )"),
            "cancel -1 true0");
}

TEST_F(ControlsScriptTest, TemplatesKeepCallsAndGroupsButNoListeners) {
  const AssetFinder findNothing = [](std::string_view, const ClassInfo&) -> Asset* { return nullptr; };
  // The paths start at the template's topmost node, so "." is the shop even where it is written
  // inside "first".
  Template* shop = ReadTemplate(R"(<Node name="shop">
    <ToggleGroup />
    <Node name="first">
      <Toggle isOn="true" group="." />
      <Button>
        <clicked>
          <calls>
            <Item node="." method="IsOn" />
            <Item node="first" method="IsInteractable" />
          </calls>
        </clicked>
      </Button>
    </Node>
    <Node name="second">
      <Toggle group="." />
    </Node>
  </Node>)",
                                "shop", findNothing);
  Node* one = Instantiate(*shop);
  auto* button = one->GetBelow<Button>();
  button->clicked.Add([] {});
  // This copies living nodes, not the template, so it shows what becomes of a listener added at
  // run time.
  Node* copy = Instantiate(*one);
  const Button* copied = copy->GetBelow<Button>();
  ASSERT_EQ(copied->clicked.calls.size(), 2u);
  // A reference within the copied nodes points into the copy and not back to the original.
  EXPECT_EQ(copied->clicked.calls[0].node, copy);
  EXPECT_EQ(copied->clicked.calls[1].method, "IsInteractable");
  // Count tells of listeners only; the two stored calls aren't in it.
  EXPECT_EQ(copied->clicked.Count(), 0);

  // The toggles' groups were carried over in the same way: this turns off the copy's first toggle
  // and leaves the original's alone.
  copy->Find("second")->Get<Toggle>()->SetOn(true);
  EXPECT_FALSE(copy->Find("first")->Get<Toggle>()->IsOn());
  EXPECT_TRUE(one->Find("first")->Get<Toggle>()->IsOn());
}

}  // namespace
