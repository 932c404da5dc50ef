/*
 * Checks how graphs of nodes are loaded from files, copied, destroyed and, where a file is
 * damaged, reported. The fixture registers three small classes, writes their files into the folder
 * of a World and points Resources at it. The tests load a graph and compare its ports and
 * connections as short texts. Scenery nodes leave a note in the trace of that World from Init, so
 * taking the trace tells which were started and in what order.
 */
#include "engine/content/AssetKinds.h"
#include "engine/graphs/Graph.h"

#include <gtest/gtest.h>

#include "engine/content/BasicAssets.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/module.h"
#include "engine/device/Files.h"
#include "engine/graphs/module.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "support/DamagedTexts.h"
#include "support/World.h"

namespace Engine {
namespace {

using Lines = std::vector<std::string>;

class Tale : public Graph {
 public:
  static void Describe(TypeInfo<Tale>& type) { type.Base<Graph>().Field<&Tale::title>("title"); }
  std::string title;
};

class Scenery : public GraphNode {
 public:
  static void Describe(TypeInfo<Scenery>& type) { type.Base<GraphNode>().Field<&Scenery::text>("text"); }
  Scenery() {
    AddInput("enter");
    AddOutput("exit");
  }
  // Runs for loaded nodes and for copies, and by then the node must know its graph. Choice leaves
  // no note, so the expected traces name only Scenery nodes.
  void Init() override { World::Note(Name() + " in " + GetGraph()->Name()); }
  Ref<TextAsset> text;
  int visits = 0;
};

struct Answer {
  static void Describe(TypeInfo<Answer>& type) { type.Field<&Answer::description>("description"); }
  std::string description;
};

class Choice : public GraphNode {
 public:
  static void Describe(TypeInfo<Choice>& type) {
    type.Base<GraphNode>().Field<&Choice::answers>("answers").Field<&Choice::next>("next").Field<&Choice::best>("best");
  }
  Choice() {
    AddInput("enter");
    // Gives one output for each element of the answers field: two answers make the ports "answers
    // 0" and "answers 1".
    AddOutputs("answers");
  }
  std::vector<Answer> answers;
  Ref<Tale> next;
  Ref<Scenery> best;
};

// The first link stands above the nodes that it names, and best names a node further down, so such
// names can be resolved only once the nodes are made. Forest and Castle also name each other
// through next.
constexpr const char* kForest = R"(<Tale title="In the forest">
  <Link from="choice/answers 1" to="river/enter"/>
  <Scenery name="start" text="Tales/words"/>
  <Choice name="choice" next="Tales/Castle" best="river">
    <answers><Item description="left"/><Item description="right"/></answers>
  </Choice>
  <Scenery name="river"/>
  <Link from="start/exit" to="river/enter"/>
  <Link from="start/exit" to="choice/enter"/>
  <Link from="choice/answers 1" to="start/enter"/>
</Tale>)";

class GraphTest : public testing::Test {
 protected:
  GraphTest() {
    // GoogleTest builds the fixture anew for each test, so this runs once per test. The classes
    // must be known before a file that names them is loaded.
    ClassRegistry& registry = ClassRegistry::Instance();
    DescribeContent(registry);
    DescribeGraphs(registry);
    registry.Add<Tale>();
    registry.Add<Scenery>();
    registry.Add<Choice>();
    Files::CreateFolder(world.folder / "Tales");
    Put("Tales/words.txt", "Once upon a time");
    Put("Tales/Forest.graph", kForest);
    Put("Tales/Castle.graph", R"(<Tale><Choice name="gate" next="Tales/Forest"/></Tale>)");
    Resources::SetFolder(world.folder.Path());
  }
  void Put(const std::string& name, std::string_view text) { Files::Write(world.folder / name, text); }
  // Writes each connection of a port as "node/port" in stored order, or "nobody" where the node is
  // gone. The port must exist, since the result of FindPort is used unchecked.
  static Lines Follow(const GraphNode& node, std::string_view port) {
    Lines names;
    for (const GraphPort::Connection& connection : node.FindPort(port)->connections) {
      names.push_back(connection.node ? connection.node->Name() + "/" + connection.port : "nobody");
    }
    return names;
  }

  World world;
};

TEST_F(GraphTest, NodesPortsAndConnectionsStandAsStored) {
  auto* tale = Resources::Load<Tale>("Tales/Forest");
  ASSERT_TRUE(tale);
  EXPECT_EQ(tale->title, "In the forest");
  EXPECT_EQ(world.TakeTrace(), (Lines{"start in Forest", "river in Forest"}));
  Lines names;
  for (const GraphNode* node : tale->Nodes()) names.push_back(node->Name());
  EXPECT_EQ(names, (Lines{"start", "choice", "river"}));

  const GraphNode& choice = *tale->FindNode("choice");
  Lines ports;
  for (const GraphPort& port : choice.Ports()) ports.push_back(port.name);
  EXPECT_EQ(ports, (Lines{"enter", "answers 0", "answers 1"}));
  EXPECT_EQ(Follow(choice, "answers 0"), Lines{});
  EXPECT_EQ(Follow(choice, "answers 1"), (Lines{"river/enter", "start/enter"}));
  EXPECT_EQ(Follow(*tale->FindNode("start"), "exit"), (Lines{"river/enter", "choice/enter"}));
  // A link is seen from both its ends. The order is that of the links in the file, where the one
  // from choice comes first.
  EXPECT_EQ(Follow(*tale->FindNode("river"), "enter"), (Lines{"choice/answers 1", "start/exit"}));
  EXPECT_EQ(static_cast<Scenery*>(tale->FindNode("start"))->text->Text(), "Once upon a time");
  EXPECT_EQ(static_cast<const Choice&>(choice).best, tale->FindNode("river"));
  EXPECT_EQ(world.log.Texts(), Lines{});
}

TEST_F(GraphTest, EachLoadIsARunOfItsOwn) {
  auto* first = Resources::Load<Tale>("Tales/Forest");
  auto* second = Resources::Load<Tale>("Tales/Forest");
  ASSERT_NE(first, second);
  static_cast<Scenery*>(first->FindNode("start"))->visits = 1;
  EXPECT_EQ(static_cast<Scenery*>(second->FindNode("start"))->visits, 0);
  // What nodes share with the whole game is still shared.
  EXPECT_EQ(static_cast<Scenery*>(first->FindNode("start"))->text,
            static_cast<Scenery*>(second->FindNode("start"))->text);

  // The way to the castle and back ends in the same run.
  Tale* castle = static_cast<Choice*>(first->FindNode("choice"))->next;
  // The loop from Forest to Castle and back closes on the same object instead of loading another
  // Forest.
  EXPECT_EQ(static_cast<Choice*>(castle->FindNode("gate"))->next, first);
  EXPECT_NE(static_cast<Choice*>(second->FindNode("choice"))->next, castle);

  DestroyNow(first);
  EXPECT_EQ(World::CountOf<Scenery>(), 2);
}

TEST_F(GraphTest, CopiesAreJoinedAmongThemselves) {
  auto* tale = Resources::Load<Tale>("Tales/Forest");
  world.TakeTrace();
  Tale* copy = Instantiate(*tale);
  EXPECT_EQ(copy->title, tale->title);
  EXPECT_EQ(world.TakeTrace(), (Lines{"start in Forest(Clone)", "river in Forest(Clone)"}));
  // With the original gone, connections that still led into it could not give the names expected
  // below.
  DestroyNow(tale);
  EXPECT_EQ(Follow(*copy->FindNode("choice"), "answers 1"), (Lines{"river/enter", "start/enter"}));
  EXPECT_EQ(static_cast<Choice*>(copy->FindNode("choice"))->best, copy->FindNode("river"));
}

TEST_F(GraphTest, ConnectionsOutliveTheirNodes) {
  auto* tale = Resources::Load<Tale>("Tales/Forest");
  Lines walked;
  // The exit leads to river, then to choice. The first pass destroys choice and also start, whose
  // own port is being walked, so the connections have to stay readable, and the second pass finds
  // "nobody".
  for (const GraphPort::Connection& connection : tale->FindNode("start")->FindPort("exit")->connections) {
    walked.push_back(connection.node ? connection.node->Name() : "nobody");
    DestroyNow(tale->FindNode("choice"));
    DestroyNow(tale->FindNode("start"));
  }
  EXPECT_EQ(walked, (Lines{"river", "nobody"}));
  EXPECT_EQ(tale->Nodes().size(), 3u);
}

TEST_F(GraphTest, DamagedFilesAreTold) {
  // Faults are told with their line in the file, counted from 1, and the graph still loads. The
  // port enter is an input, so a link cannot begin there; a missing end is told as "".
  Put("odd.graph", R"(<Tale>
  <Castle name="a"/>
  <Scenery name="b" height="3"/>
  <Scenery name="b"/>
  <Link from="b/enter" to="b/exit"/>
  <Link from="b/exit"/>
</Tale>)");
  Put("scenery.graph", "<Scenery/>");
  Put("plain.graph", "<Graph/>");
  Resources::SetFolder(world.folder.Path());
  EXPECT_TRUE(Resources::Load<Graph>("odd"));
  EXPECT_EQ(world.log.Texts(),
            (Lines{"odd.graph:2: there is no GraphNode \"Castle\"", "odd.graph:3: \"Scenery\" has no field \"height\"",
                   "odd.graph:4: there are two nodes \"b\"",
                   "odd.graph:5: cannot connect the ports: from \"b/enter\" to \"b/exit\"",
                   "odd.graph:6: cannot connect the ports: from \"b/exit\" to \"\""}));
  EXPECT_EQ(Resources::Load<Graph>("scenery"), nullptr);
  EXPECT_TRUE(Resources::Load<Graph>("plain"));
  // The file holds a Graph that is not a Tale. Its load is refused, and the equal count shows that
  // no graph is left behind.
  const int count = World::CountOf<Graph>();
  EXPECT_EQ(Resources::Load<Tale>("plain"), nullptr);
  EXPECT_EQ(World::CountOf<Graph>(), count);
}

// Whatever is wrong in a text is refused or told; what it gives can be copied.
TEST_F(GraphTest, SurvivesDamagedTexts) {
  const std::string_view text = kForest;
  const std::string path = "damaged.graph";
  const AssetFinder nobody = [](std::string_view, const ClassInfo&) { return nullptr; };
  const int refused = CountRefused(text, [&](const std::string& damaged) {
    Ref<Asset> place;
    Asset* graph = Graph::Kind().load({path, {damaged.begin(), damaged.end()}, nobody, place});
    DestroyNow(Instantiate(*graph));
    DestroyNow(graph);
  });
  // The bounds keep the test meaningful: if nearly all texts were refused, copying would go
  // untried, and if few were, the damage would be too mild.
  EXPECT_GT(refused, 50);
  EXPECT_LT(refused, static_cast<int>(text.size()) - 50);
  EXPECT_EQ(World::CountOf<Graph>() + World::CountOf<GraphNode>(), 0);
}

}  // namespace
}  // namespace Engine
