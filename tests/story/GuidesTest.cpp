/*
 * Loads small behaviour trees written as markup and lets scripts answer and record what the tasks
 * ask, to check which guide is triggered and how its steps run. A test loads a tree, sets script
 * callbacks on the task classes and then ticks the tree. What the callbacks receive gathers in one
 * script table in call order, and Heard hands it over and empties it. The announced action is a
 * single value on the selector class, not on a tree.
 */
#include <gmock/gmock.h>

#include <string>

#include "engine/content/Resources.h"
#include "engine/device/Application.h"
#include "engine/graphs/BehaviourTree.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

namespace {

using testing::ElementsAre;

class Guides : public testing::Test {
 protected:
  // A "$" stands for the tasks' namespace.
  void Load(const std::string& tasks) {
    // The "$" is replaced everywhere, so markup cannot contain a literal one. Each load overwrites
    // the same file and the script globals tree and heard, which lets a test load again inside a
    // loop.
    world.Write("resources/T.tree", "<BehaviourTree>" + Engine::Replace(tasks, "$", "BTGuide.") + "</BehaviourTree>");
    Engine::Resources::SetFolder(world.folder / "resources");
    // A function made by Note records its value but returns nothing, so a check that needs an
    // answer calls it and then returns one itself. Announce ticks exactly once.
    world.Run(R"(
      tree, heard = Engine.Resources.Load("T"), {}
      function Note(prefix) return function(value) table.insert(heard, prefix .. tostring(value)) end end
      function Heard() local text = table.concat(heard, " ") heard = {} return text end
      function Announce(action) BTGuide.TriggerActionSelector.ActionType = action tree:Tick() return Heard() end
    )");
  }
  // Every guide built here reacts to action 444 and no other. The fields become attributes and the
  // conditions become child tasks, both with "$" still in place for Load.
  static std::string Guide(int id, const std::string& conditions = "", const std::string& fields = "") {
    return Engine::Format(
        R"(<$TriggerGuide friendlyName="g" GuideId="{0}" {1}><ActionTypes><Item value="444"/></ActionTypes>{2}</$TriggerGuide>)",
        id, fields, conditions);
  }
  void LoadTriggers(const std::string& guides) {
    Load("<$TriggerActionSelector>" + guides + "</$TriggerActionSelector>");
    // OnCheck asks whether the guide is already done; answering false keeps the guides ready to
    // start.
    world.Run(
        "BTGuide.TriggerGuide.OnStartGuide = Note('start') BTGuide.TriggerGuide.OnCheck = function() return false end");
  }
  std::string Announce() { return world.Run("return Announce(444)"); }
  std::vector<std::string> Errors() const { return world.log.Texts(Engine::LogType::Error); }

  GameWorld world;
};

TEST_F(Guides, AnAnnouncementStartsTheFirstGuideWhoseConditionsHold) {
  LoadTriggers(Guide(7, "<$TriggerCondition/>") + Guide(8) + Guide(9));
  world.Run("BTGuide.TriggerCondition.OnCheck = function() return false end");
  // Guide 7 fails its condition and 8 starts. Guide 9 would qualify too but is not reached.
  EXPECT_EQ(Announce(), "start8");
  // The announcement is used up: the action is back at -1, and another tick starts nothing.
  EXPECT_EQ(world.Run("tree:Tick() return BTGuide.TriggerActionSelector.ActionType .. Heard()"), "-1");
  // An action the guides do not list is sorted out before any question, so "asked" is not
  // recorded.
  EXPECT_EQ(world.Run("BTGuide.TriggerGuide.OnCheck = Note('asked') return Announce(1)"), "");
}

TEST_F(Guides, ADoneGuideDisablesItselfUnlessItRepeatsAndNilBringsTheDefaultsBack) {
  LoadTriggers(Guide(-1) + Guide(7) + Guide(8, "<$TriggerCondition/>", R"(CanReTrigger="true")"));
  world.Run("BTGuide.TriggerGuide.OnCheck, BTGuide.TriggerGuide.OnStartGuide = nil, nil");
  EXPECT_EQ(Announce(), "");
  EXPECT_THAT(Errors(), ElementsAre("[TriggerGuide] Error:Invalid GuideID:-1, 1:g", "default start: 8"));
  world.Run("BTGuide.TriggerGuide.OnCheck, BTGuide.TriggerGuide.OnStartGuide = Note('asked'), Note('start')");
  // Guide 7 was disabled by the first announcement, and guide 8 repeats without being asked;
  // otherwise "asked" would show up here.
  EXPECT_EQ(Announce(), "start8");
  EXPECT_EQ(world.Run("local guides = tree:GetTriggerGuides() return guides.Count .. ' ' .. guides[1]:ToString()"),
            "2 8:g");
}

TEST_F(Guides, EachConditionAsksItsQuestionAndAnErrorCountsAsNo) {
  // The scene check stops at the first yes, so 3 is not asked. The view check holds when the
  // answer equals IsShowing, here false. Reverse is passed to the script, which applies it; the
  // task does not invert the answer again.
  const struct {
    const char *task, *kind, *check, *heard;
  } cases[] = {
      {R"(<$TriggerConditionInScene><TriggerScenes><Item value="2"/><Item value="14"/><Item value="3"/></TriggerScenes></$TriggerConditionInScene>)",
       "TriggerConditionInScene", "Note('')(it) return it == 14", "2 14 start7"},
      {R"(<$TriggerConditionViewShow IsShowing="false" ViewName="Shop"/>)", "TriggerConditionViewShow",
       "Note('')(it) return false", "Shop start7"},
      {R"(<$TriggerCondition><Condition ID="5" Reverse="true"/></$TriggerCondition>)", "TriggerCondition",
       "Note('')(it.ID) return it.Reverse", "5 start7"},
  };
  for (const auto& [task, kind, check, heard] : cases) {
    LoadTriggers(Guide(7, task));
    world.Run(Engine::Format("BTGuide.{0}.OnCheck = function(it) {1} end", kind, check));
    EXPECT_EQ(Announce(), heard);
    // An error counts as no even for the view condition, where a plain false would have let the
    // guide start.
    world.Run(Engine::Format("BTGuide.{0}.OnCheck = function() error('broken') end", kind));
    EXPECT_EQ(Announce(), "") << kind;
  }
}

TEST_F(Guides, TheTestSwitchWorksOnceAndInTheEditorOnly) {
  for (const bool isEditor : {false, true}) {
    Engine::Application::current.isEditor = isEditor;
    // The child always fails, so a start can come from the switch alone.
    LoadTriggers(Guide(7, "<$Failure/>", R"(_testTriggerOnce="true")"));
    EXPECT_EQ(Announce(), isEditor ? "start7" : "");
    EXPECT_EQ(Announce(), "");
  }
}

TEST_F(Guides, ConditionsAreWrittenInTheDesignersWords) {
  LoadTriggers(Guide(7, R"(<$TriggerCondition><Condition Type="204" ID="1" Num="5" Reverse="true"/></$TriggerCondition>
                           <$TriggerCondition><Condition Type="7"/></$TriggerCondition>)"));
  // Reverse adds the leading mark, and the brackets hold ID and Num. Type 7 has no wording, so its
  // number is printed, and its missing values leave the brackets empty.
  EXPECT_EQ(
      world.Run("local all = tree:GetGuideTriggerConditions() return all[0]:ToString() .. ' ' .. tostring(all[1])"),
      "[!]主城等级等于[1;5] 7[;]");
  const Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
  // These totals must be updated whenever a member is added or removed.
  EXPECT_EQ(registry.FindEnumeration("BTGuide.Editor.Config.ActionType")->Members().size(), 162u);
  EXPECT_EQ(registry.FindEnumeration("BTGuide.Editor.Config.ConditionType")->Members().size(), 253u);
}

TEST_F(Guides, AStepRunsUntilTheScriptsFinishIt) {
  Load(
      R"(<$GuideOpera SyncCmd="sync"><$PlotClick friendlyName="tap"/><$PlotDialog disabled="true"/><$PlotWaitMessage/><$PlotDialog/></$GuideOpera>)");
  // The second tick does not start step 1 again. FinishPlot only takes effect at the next tick,
  // which ends step 1 and starts step 3; the disabled step keeps its number but is left out of the
  // list. Finishing with false fails the tree, so the last step does not start.
  EXPECT_EQ(world.Run(R"(
    BTGuide.Plot.SetEvent(Note("start"), Note("end"))
    tree:AddBehaviorEnd(function(ended) Note("over ")(ended == tree) end)
    tree:RemoveBehaviorEnd(tree:AddBehaviorEnd(Note("removed")))
    local steps = tree:GetGuidePlots()
    tree:Tick() tree:Tick()
    assert(steps[0].ExecutionStatus == Engine.TaskStatus.Running)
    steps[0]:FinishPlot(true)
    tree:Tick()
    assert(steps[0].ExecutionStatus == Engine.TaskStatus.Inactive)
    steps[1]:FinishPlot(false)
    assert(tree:Tick() == Engine.TaskStatus.Failure)
    return table.concat({ steps.Count, steps[0]:ToString(), tree:GetGuideOpera().SyncCmd, Heard() }, ", ")
  )"),
            "3, 1:tap, sync, start1 end1 start3 end3 over true");
}

TEST_F(Guides, ABranchRunsOneChildAndAsksAgainAfterIt) {
  Load("<$PlotCondition><$Failure/><$Success/></$PlotCondition>");
  // A yes runs the first child; a no or an error runs the second. The question is put before and
  // after the child, hence "asked" twice for each tick.
  for (const auto& [answer, result] :
       {std::pair("true", "Failure"), {"false", "Success"}, {"error('broken')", "Success"}}) {
    world.Run(Engine::Format("BTGuide.PlotCondition.OnCheck = function() Note('')('asked') return {0} end", answer));
    EXPECT_EQ(world.Run(Engine::Format("return tree:Tick() == Engine.TaskStatus.{0} and Heard()", result)),
              "asked asked");
  }
}

TEST_F(Guides, CallbacksOfAClosedScriptStateAreReported) {
  Load("<$Plot/>");
  world.Run("BTGuide.Plot.SetEvent(nil, Note('end')) tree:AddBehaviorEnd(Note('over')) tree:Tick()");
  // The native reference is fetched while scripts still run, because the state is closed before
  // the tree is stopped. Stopping then calls both end callbacks, and each reports one error.
  auto& tree = dynamic_cast<Engine::BehaviourTree&>(*world.Evaluate("return tree").AsObject());
  world.Scripts().Close();
  tree.Stop();
  EXPECT_THAT(Errors(), ElementsAre("func has been disposed", "func has been disposed"));
}

TEST_F(Guides, TheReadersSayWhichFieldsMatter) {
  Load(R"(<$PlotClick NeedFinishMessage="true"><Focus ViewName="Shop" ShowArrow="true"/></$PlotClick>)");
  world.Run("step = tree:GetGuidePlots()[0] focus = step.Focus");
  const std::string readers = R"(
    local on = step.EnableMessageTag and "Tag" or ""
    for name in ("NodeName Paths FuncName FuncParams CanDrag SizeArrow ArrowTrackDuration HintDocId"):gmatch("%w+") do
      if focus["Enable" .. name] then on = on .. " " .. name end
    end
    return on)";
  // The leading blank shows that the tag is off. With neither name set, both are on offer.
  EXPECT_EQ(world.Run(readers), " NodeName FuncName");
  // Step and focus are script globals, so changes add up from run to run. A node name switches off
  // FuncName; setting both names switches everything off, and clearing the node name leaves the
  // function's fields.
  EXPECT_EQ(world.Run("focus.NodeName = 'buy'" + readers), "Tag NodeName Paths CanDrag SizeArrow");
  EXPECT_EQ(world.Run("focus.FuncName = 'Find'" + readers), "");
  EXPECT_EQ(world.Run("focus.NodeName, focus.ShowHint = '', true" + readers),
            "Tag FuncName FuncParams CanDrag SizeArrow HintDocId");
  EXPECT_EQ(
      world.Run("local dialog = BTGuide.Plot.Dialog() dialog.ButtonStatus = 5 return dialog.EnableCircleWaitTime"),
      "True");
}

}  // namespace
