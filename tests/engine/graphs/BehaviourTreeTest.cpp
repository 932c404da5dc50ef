/*
 * Checks how a behaviour tree is read from XML and walked by Tick. The task classes here write
 * their hooks into the trace of World, and the fixture's Tick adds the resulting status, so a test
 * compares the exact order of calls. Step is the scripted leaf: its attributes set how long it
 * runs, how it ends and what it does to the tree from inside a hook. Fork and NotingSelector show
 * what a composite is asked. Classes must be registered before a tree that names them is loaded.
 */
#include "engine/graphs/BehaviourTree.h"

#include <gtest/gtest.h>

#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/module.h"
#include "engine/device/Files.h"
#include "engine/graphs/module.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

namespace Engine {
namespace {

using Lines = std::vector<std::string>;

// Does as the file says and notes its hooks.
class Step : public ActionTask {
 public:
  static void Describe(TypeInfo<Step>& type) {
    type.Base<ActionTask>()
        .Field<&Step::result>("result")
        .Field<&Step::ticks>("ticks")
        .Field<&Step::atStart>("atStart")
        .Field<&Step::atEnd>("atEnd")
        .Field<&Step::target>("target");
  }
  void OnAwake() override { Note("awake"); }
  void OnStart() override {
    Note("start");
    // Counts down in OnUpdate: with 3 ticks the first two updates leave 2 and 1 and report
    // Running, and the third reaches 0 and gives the result. Set at each start, so the task can
    // run again.
    m_left = ticks;
    Act(atStart);
  }
  TaskStatus OnUpdate() override {
    Note("update");
    return --m_left > 0 ? TaskStatus::Running : result;
  }
  void OnEnd() override {
    Note("end");
    Act(atEnd);
  }

  TaskStatus result = TaskStatus::Success;
  int32_t ticks = 1;
  std::string atStart, atEnd;
  std::string target;  // of the acts

 private:
  void Note(std::string_view hook) const { World::Note(FriendlyName() + " " + std::string(hook)); }
  // Runs in the middle of the tree's own walk, which is the point: the tree must cope with being
  // stopped, ticked or changed from a hook. An act that needs a target applies to all tasks of
  // that name, and an unknown or empty act does nothing.
  void Act(const std::string& act) {
    if (act == "stop") Tree()->Stop();
    if (act == "tick") Tree()->Tick();
    if (act == "throw") throw ArgumentError("not today");
    for (TreeTask* task : Tree() ? Tree()->Tasks() : std::vector<TreeTask*>()) {
      if (task->FriendlyName() != target) continue;
      if (act == "disable") task->SetDisabled(true);
      if (act == "destroy") DestroyNow(task);
    }
    if (act == "destroy tree") DestroyNow(Tree());
  }
  int32_t m_left = 0;
};

// Notes what it is asked and told.
template <class Base>
class Noting : public Base {
 public:
  // Asks the base once and notes the answer, so the trace shows one line per question.
  bool CanExecute() override {
    const bool can = Base::CanExecute();
    World::Note(can ? "may go on" : "may not go on");
    return can;
  }
  // The "this->" is needed because Base is a template parameter, whose members are not looked up
  // otherwise.
  void OnEnd() override { World::Note(this->FriendlyName() + " end"); }
};
class NotingSelector : public Noting<SelectorTask> {
 public:
  static void Describe(TypeInfo<NotingSelector>& type) { type.Base<SelectorTask>(); }
};

// One of two branches.
class Fork : public CompositeTask {
 public:
  static void Describe(TypeInfo<Fork>& type) { type.Base<CompositeTask>().Field<&Fork::second>("second"); }
  // Chooses the branch anew at each question. Once a child has run it answers no, which ends the
  // fork after one branch; with second set and a single child, 1 < 1 fails and nothing runs at
  // all.
  bool CanExecute() override {
    World::Note("asked");
    m_index = second ? 1 : 0;
    return m_index < ChildCount() && !m_isFinished;
  }
  int32_t CurrentChildIndex() const override { return m_index; }
  void OnChildExecuted(TaskStatus) override { m_isFinished = true; }
  int32_t MaxChildren() const override { return 2; }
  // Without this reset m_isFinished would stay true and the fork would run no child in the next
  // walk.
  void OnEnd() override {
    m_index = 0;
    m_isFinished = false;
  }
  bool second = false;

 private:
  int32_t m_index = 0;
  bool m_isFinished = false;
};

class BehaviourTreeTest : public testing::Test {
 protected:
  BehaviourTreeTest() {
    ClassRegistry& registry = ClassRegistry::Instance();
    DescribeContent(registry);
    DescribeGraphs(registry);
    registry.Add<Step>();
    registry.Add<NotingSelector>();
    registry.Add<Fork>();
  }
  // Writes the tasks under the same name each time, so a test that loads repeatedly relies on
  // getting the new contents. The awake notes go to m_awake, which leaves the trace empty for the
  // first tick, and "told" marks the end of a walk.
  BehaviourTree* Load(const std::string& tasks) {
    Files::Write(world.folder / "guide.tree", "<BehaviourTree>" + tasks + "</BehaviourTree>");
    Resources::SetFolder(world.folder.Path());
    auto* tree = Resources::Load<BehaviourTree>("guide");
    m_awake = world.TakeTrace();
    tree->ended.Add([](BehaviourTree*) { World::Note("told"); });
    return tree;
  }
  Lines Tick(BehaviourTree& tree) {
    const TaskStatus status = tree.Tick();
    // Noted after the walk, so the status is the last line; taking the trace empties it for the
    // next call.
    World::Note(NameOf(status));
    return world.TakeTrace();
  }

  World world;
  Lines m_awake;
};

// A fails and C succeeds, both within one tick, so a selector passes over A and a sequence stops
// at it.
constexpr const char* kStepA = R"(<Step friendlyName="A" result="Failure"/>)";
constexpr const char* kStepC = R"(<Step friendlyName="C"/>)";

TEST_F(BehaviourTreeTest, ASelectorEndsWithTheFirstSuccess) {
  BehaviourTree* tree = Load(std::string("<NotingSelector friendlyName='top'>") + kStepA +
                             "<SequenceTask friendlyName='B'><Step friendlyName='b' atStart='disable' target='B'/>"
                             "</SequenceTask>" +
                             kStepC + "</NotingSelector>");
  EXPECT_EQ(m_awake, (Lines{"A awake", "b awake", "C awake"}));
  // Disabling B from inside its child does not cut the walk short: b still updates and ends, and
  // its success ends the selector before C.
  EXPECT_EQ(Tick(*tree), (Lines{"may go on", "A start", "A update", "A end", "may go on", "b start", "b update",
                                "b end", "top end", "told", "Success"}));
  // B is disabled by now. The second "may go on" is its turn, which passes without running
  // anything, and the third is for C.
  EXPECT_EQ(Tick(*tree), (Lines{"may go on", "A start", "A update", "A end", "may go on", "may go on", "C start",
                                "C update", "C end", "top end", "told", "Success"}));
}

TEST_F(BehaviourTreeTest, ARunningTaskIsResumedAlone) {
  BehaviourTree* tree =
      Load(std::string("<SequenceTask>") + kStepC +
           "<NotingSelector friendlyName='inner'><Step friendlyName='D' ticks='3'/></NotingSelector>" + kStepA +
           kStepC + "</SequenceTask>");
  EXPECT_EQ(Tick(*tree), (Lines{"C start", "C update", "C end", "may go on", "D start", "D update", "Running"}));
  // Neither C nor the selector is asked again; the tick goes straight to the running leaf.
  EXPECT_EQ(Tick(*tree), (Lines{"D update", "Running"}));
  EXPECT_TRUE(tree->IsRunning());
  // The success of D ends the inner selector, then A fails and with it the sequence, so the last C
  // does not run.
  EXPECT_EQ(Tick(*tree), (Lines{"D update", "D end", "inner end", "A start", "A update", "A end", "told", "Failure"}));
  Tick(*tree);
  tree->Stop();
  // Stopping ends the running tasks from the innermost outwards before the listener is told;
  // stopping a tree at rest does nothing.
  EXPECT_EQ(world.TakeTrace(), (Lines{"D end", "inner end", "told"}));
  tree->Stop();
  EXPECT_EQ(world.TakeTrace(), Lines{});
}

// Without a root that can run the status is Inactive. A composite whose children are all missing
// or disabled gives the result of an empty one: Failure for a selector, Success for a sequence.
// The fork succeeds although its child would fail, because it picks index 1 of a single child.
TEST_F(BehaviourTreeTest, WithNothingToRun) {
  const struct {
    const char* tasks;
    TaskStatus status;
  } cases[] = {
      {"", TaskStatus::Inactive},
      {"<Step disabled='true'/>", TaskStatus::Inactive},
      {"<SelectorTask/>", TaskStatus::Failure},
      {"<SequenceTask/>", TaskStatus::Success},
      {"<SelectorTask><Step disabled='true'/></SelectorTask>", TaskStatus::Failure},
      {"<SequenceTask><Step disabled='true' result='Failure'/></SequenceTask>", TaskStatus::Success},
      {"<Fork second='true'><Step result='Failure'/></Fork>", TaskStatus::Success},
  };
  for (const auto& [tasks, status] : cases) EXPECT_EQ(Load(tasks)->Tick(), status) << tasks;
}

TEST_F(BehaviourTreeTest, ACompositeChoosesItsChild) {
  const auto fork = [](const char* second) {
    return std::string("<Fork second='") + second + "'>" + kStepA + kStepC + kStepC + "</Fork>";
  };
  // The second "asked" follows the child and is answered with no, and the fork passes on the
  // child's Failure.
  EXPECT_EQ(Tick(*Load(fork("false"))), (Lines{"asked", "A start", "A update", "A end", "asked", "told", "Failure"}));
  // Fork allows two children, so the third is left out with a message while the others still run.
  EXPECT_EQ(world.log.Texts(), Lines{"guide.tree:1: there are too many tasks in \"Fork\""});
  BehaviourTree* tree = Load(fork("true"));
  const Lines expected{"asked", "C start", "C update", "C end", "asked", "told", "Success"};
  EXPECT_EQ(Tick(*tree), expected);
  // The same trace twice shows that OnEnd has cleared the choice.
  EXPECT_EQ(Tick(*tree), expected);
}

// What a task may do to the tree that is walking it.
TEST_F(BehaviourTreeTest, TasksChangeTheTreeUnderway) {
  // Ticks twice and joins both traces, so a case also shows what state the first walk left behind.
  // The second tick is left out when the step has destroyed the tree.
  const auto run = [&](const std::string& step) {
    BehaviourTree* tree = Load("<SequenceTask><Step friendlyName='X' " + step + "/>" + kStepC + "</SequenceTask>");
    Lines lines = Tick(*tree);
    if (!tree->IsDestroyed()) {
      for (const std::string& line : Tick(*tree)) lines.push_back(line);
    }
    return lines;
  };
  const Lines c{"C start", "C update", "C end", "told", "Success"};
  // Appends one complete walk of C up to its success, the usual ending once X is out of the way.
  const auto with = [&](Lines lines) {
    lines.insert(lines.end(), c.begin(), c.end());
    return lines;
  };
  // Disabled while it runs.
  EXPECT_EQ(run("ticks='2' atStart='disable' target='X'"), with({"X start", "X update", "Running", "X end"}));
  // Its neighbour, and itself.
  EXPECT_EQ(run("atStart='destroy' target='C'"), (Lines{"X start", "X update", "X end", "told", "Success",  //
                                                        "X start", "X update", "X end", "told", "Success"}));
  // X loses its update but is still ended and the walk goes on to C; in the second tick just C is
  // left.
  Lines twice = with({"X start", "X end"});
  twice.insert(twice.end(), c.begin(), c.end());
  EXPECT_EQ(run("atStart='destroy' target='X'"), twice);
  // The end hook still follows a stop from the start hook, the update and C are skipped, and X
  // starts afresh in the next tick.
  const Lines stopped{"X start", "X end", "told", "Inactive", "X start", "X end", "told", "Inactive"};
  EXPECT_EQ(run("atStart='stop'"), stopped);
  // A tick from inside a tick is ignored. If it counted, X would use up both of its updates in the
  // first call.
  EXPECT_EQ(run("ticks='2' atStart='tick'"), with({"X start", "X update", "Running", "X update", "X end"}));
  // The listener is not told when the tree itself is destroyed, unlike after a stop.
  EXPECT_EQ(run("atStart='destroy tree'"), (Lines{"X start", "X end", "Inactive"}));
  // Stopping from the end hook must neither end X a second time nor tell the listener twice.
  EXPECT_EQ(run("atEnd='stop'"), (Lines{"X start", "X update", "X end", "told", "Inactive",  //
                                        "X start", "X update", "X end", "told", "Inactive"}));
  EXPECT_EQ(world.log.Texts(), Lines{});
  run("atStart='throw'");
  // One exception for each of the two ticks: the tree logs it and can be ticked again.
  EXPECT_EQ(world.log.Texts(LogType::Exception).size(), 2u);
}

TEST_F(BehaviourTreeTest, EndlessDepthIsRefused) {
  std::string deep, end;
  for (int i = 0; i < 50000; ++i) {
    deep += "<SequenceTask>";
    end += "</SequenceTask>";
  }
  // Reading or walking 50000 levels by recursion could exhaust the stack. The excess is refused
  // with one message, and the sequences that remain have nothing to run and so succeed.
  EXPECT_EQ(Load(deep + end)->Tick(), TaskStatus::Success);
  EXPECT_EQ(world.log.Texts(), Lines{"guide.tree:1: tasks are nested too deeply"});
}

TEST_F(BehaviourTreeTest, TasksOfAKindComeInStoredOrder) {
  BehaviourTree* tree = Load(std::string("<SelectorTask friendlyName='top'>") + kStepA + "<SequenceTask>" + kStepC +
                             "</SequenceTask>" + kStepA + "<Nobody/></SelectorTask>" + kStepC);
  // An unknown class and a second root are reported and left out; the rest of the tree is still
  // loaded.
  EXPECT_EQ(world.log.Texts(), (Lines{"guide.tree:1: there is no TreeTask \"Nobody\"",
                                      "guide.tree:1: a tree must have exactly one root task"}));
  const auto list = [](const BehaviourTree& tree) {
    std::string text;
    for (const Step* step : tree.TasksOf<Step>()) text += std::to_string(step->Number()) + step->FriendlyName() + " ";
    return text;
  };
  // Numbers count from 0 in the order of the file, parents before children: top 0, A 1, the
  // sequence 2, C 3 and A 4.
  EXPECT_EQ(list(*tree), "1A 3C 4A ");
  EXPECT_EQ(tree->TasksOf<CompositeTask>().size(), 2u);

  tree->TasksOf<Step>()[1]->SetDisabled(true);
  BehaviourTree* copy = Instantiate(*tree);
  EXPECT_EQ(world.TakeTrace(), (Lines{"A awake", "C awake", "A awake"}));
  DestroyNow(tree);
  // Three steps and two composites of the copy remain, so the original took its own five along.
  EXPECT_EQ(World::CountOf<TreeTask>(), 5);
  EXPECT_EQ(list(*copy), "1A 3C 4A ");
  // The copy was made after C was disabled and has to carry that state.
  EXPECT_TRUE(copy->TasksOf<Step>()[1]->IsDisabled());
  EXPECT_EQ(copy->Tick(), TaskStatus::Success);  // the inner sequence has nothing to run
}

}  // namespace
}  // namespace Engine
