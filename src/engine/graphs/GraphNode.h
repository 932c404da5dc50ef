#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Graph;
class GraphNode;

// A named port of a node, where connections begin or end. It carries no value: whoever plays the graph follows the
// connections from node to node.
struct GraphPort {
  enum class Direction : uint8_t { In, Out };
  struct Connection {
    Ref<GraphNode> node;  // reads null when somebody removed the node
    std::string port;
  };

  std::string name;
  Direction direction;
  std::vector<Connection> connections;  // in stored order
};

// A step of a graph. Its class declares the ports in the constructor and describes the stored fields:
//
//   ChoiceNode::ChoiceNode() {
//     AddInput("enter");
//     AddOutputs("exitList");  // "exitList 0", "exitList 1", one for each entry of the field
//   }
//
// Ports and connections stay as they were stored, so they may be walked while nodes come to run or are destroyed.
class GraphNode : public Object {
 public:
  static void Describe(TypeInfo<GraphNode>& type);

  // The graph is complete: fields are read and ports connected.
  virtual void Init() {}

  const std::string& Name() const { return m_name; }
  std::string_view DisplayName() const override { return m_name; }
  Graph* GetGraph() const;

  const std::vector<GraphPort>& Ports() const { return m_ports; }
  const GraphPort* FindPort(std::string_view name) const;

 protected:
  GraphNode() = default;
  void AddInput(std::string_view name) { m_ports.push_back({std::string(name), GraphPort::Direction::In, {}}); }
  void AddOutput(std::string_view name) { m_ports.push_back({std::string(name), GraphPort::Direction::Out, {}}); }
  void AddOutputs(std::string_view listField) { m_portLists.emplace_back(listField); }

 private:
  friend class Graph;
  void AddListedPorts();

  std::string m_name;
  Ref<Graph> m_graph;
  std::vector<GraphPort> m_ports;
  std::vector<std::string> m_portLists;
};

}  // namespace Engine
