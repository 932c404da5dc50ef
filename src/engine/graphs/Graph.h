#pragma once

#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/graphs/GraphNode.h"

namespace Engine {

// Steps that are joined from port to port, as designers make them for stories. A file "NAME.graph" says:
//
//   <StoryGraph>
//     <StartNode name="start"/>
//     <WaitNode name="pause"><data waitTime="2"/></WaitNode>
//     <Link from="start/exit" to="pause/enter"/>
//   </StoryGraph>
//
// Nodes hold the state of a run, so each load gives a graph of its own, and so does a copy. Graphs that name each
// other, even cyclically, are loaded together: within one load a name is always the same graph. Whoever asked for a
// graph destroys it, and its nodes go with it.
class Graph : public Asset {
 public:
  static void Describe(TypeInfo<Graph>& type);
  static AssetKind Kind();

  // In stored order. One that was destroyed reads null; the indices of the others stay.
  const std::vector<Ref<GraphNode>>& Nodes() const { return m_nodes; }
  GraphNode* FindNode(std::string_view name) const;

  void TakeContent(const Asset& original) override;

 protected:
  void AtDestruction() override;

 private:
  class Reader;
  void Add(GraphNode& node);
  // False when there are no such ports.
  bool Connect(std::string_view from, std::string_view to);
  void Enable();

  std::vector<Ref<GraphNode>> m_nodes;
};

}  // namespace Engine
