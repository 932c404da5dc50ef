/*
 * Compares two shortcuts with the same work done directly: a script's single call that fills a
 * picture, against finding the node and its component by hand, and a search for a name that no
 * node has, against a recursive walk. Compare times the two sides by turns and reports the ratio
 * of their best times. Each benchmark builds its own nodes first and resets the scene at the end.
 */
#include "engine/canvas/Image.h"
#include "engine/module.h"
#include "engine/scene/SceneControl.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "support/Compare.h"
#include "ui/facade/module.h"
#include "ui/root/paths/Searches.h"

// What the facade costs beside doing its work by hand.
namespace {

using Engine::Node;

void RowFromScript(benchmark::State& state) {
  Engine::DescribeEngine(Engine::ClassRegistry::Instance());
  DescribeUiFacade(Engine::ClassRegistry::Instance());
  Node* root = Node::Make("root");
  Node::Make("fill", Node::Make("bar", Node::Make("panel", root)))->Add<Engine::Image>();
  const auto scripts = Engine::ScriptState::Make();
  scripts->SetGlobal("root", root);
  // The 2,000 passes run inside one loaded function, so entering the script hardly counts. The
  // locals spare both sides a global lookup in each pass.
  const auto loop = [&](const std::string& body) {
    return scripts->Load("local root, rows = root, MVUINew for i = 1, 2000 do " + body + " end", "bench");
  };
  // The amount changes with each pass, from 0.0005 up to 1, so no pass repeats the value of the
  // one before.
  const Engine::ScriptFunction row = loop("rows.SetTextureFillAmount(i / 2000, root, 'panel/bar/fill')");
  const Engine::ScriptFunction byHand = loop("root:Find('panel/bar/fill'):GetComponent('Image').fillAmount = i / 2000");
  Compare(state, "x by hand", row, byHand);
  scripts->Close();
  Engine::SceneControl::Reset();
}
BENCHMARK(RowFromScript)->UseManualTime();

// Depth first, the node before its children. A missing name is the worst case, as every node is
// visited before null comes back.
Node* WalkForName(Node& node, std::string_view name) {
  if (node.Name() == name) return &node;
  for (Node* child : node.Children()) {
    if (Node* found = WalkForName(*child, name)) return found;
  }
  return nullptr;
}

void FindTransOfAMissingName(benchmark::State& state) {
  std::vector<Node*> nodes = {Node::Make("root")};
  for (int64_t index = 1; index < state.range(); ++index) {
    // Five children to a node: 1 to 5 hang on node 0, and 6 to 10 on node 1, since (6 - 1) / 5 and
    // (10 - 1) / 5 are both 1. The parent is therefore made before its children.
    nodes.push_back(Node::Make("node" + std::to_string(index), nodes[(index - 1) / 5]));
  }
  std::string_view name = "missing";
  // Keeps the compiler from working out the comparisons for a name that it knows.
  benchmark::DoNotOptimize(name);
  Compare(
      state, "x plain walk", [&] { benchmark::DoNotOptimize(MVUINew::FindTrans(nodes[0], name)); },
      [&] { benchmark::DoNotOptimize(WalkForName(*nodes[0], name)); });
  Engine::SceneControl::Reset();
}
BENCHMARK(FindTransOfAMissingName)->Arg(1000)->Arg(100'000)->UseManualTime();

}  // namespace
