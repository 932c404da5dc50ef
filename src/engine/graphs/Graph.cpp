/*
 * Loads and copies graphs, whose nodes are joined from port to port. The order is the same for
 * both: make the nodes and fill their fields, settle ports and connections, then call Init on each
 * node, which may rely on all of that. Nodes are found by name while loading, but a copy pairs
 * each node with its original instead. A connection is stored at both of its ends, so whatever
 * changes one end must change the other.
 */
#include "engine/graphs/Graph.h"

#include <algorithm>

#include "engine/content/FieldCopy.h"
#include "engine/content/PartReader.h"
#include "engine/device/Guarded.h"

namespace Engine {

// Nodes are read first, then joined, whatever their order in the file.
class Graph::Reader {
 public:
  Reader(PartReader& fields, Graph& graph) : m_fields(fields), m_graph(graph) {}

  void Read(pugi::xml_node root) {
    std::vector<pugi::xml_node> links;
    m_fields.ReadFields(root, m_graph, {}, [&](pugi::xml_node element) {
      if (std::string_view(element.name()) == "Link") {
        links.push_back(element);
      } else {
        ReadNode(element);
      }
    });
    // Must come after the fields, because the length of a list decides how many ports there are,
    // and before the links, which may name such a port.
    for (const Ref<GraphNode>& node : m_graph.m_nodes) node->AddListedPorts();
    for (const pugi::xml_node link : links) ReadLink(link);
    m_fields.JoinReferences([this](const std::string& name, const ClassInfo& wanted) -> Object* {
      // A node of another class than the field wants counts as not found.
      GraphNode* node = m_graph.FindNode(name);
      return node && node->Class().Is(wanted) ? node : nullptr;
    });
    m_graph.Enable();
  }

 private:
  void ReadNode(pugi::xml_node element) {
    const std::string_view name = element.attribute("name").value();
    // Only names that are given must differ; several nodes may have none.
    if (!name.empty() && m_graph.FindNode(name)) {
      m_fields.Complain(element, "there are two nodes \"" + std::string(name) + "\"");
    }
    GraphNode* node = m_fields.Make<GraphNode>(element);
    if (!node) return;
    // The node joins the graph before its name is read, so the check for duplicates above has to
    // use the attribute.
    m_graph.Add(*node);
    m_fields.ReadFields(element, *node);
  }

  void ReadLink(pugi::xml_node element) {
    const std::string from = element.attribute("from").value(), to = element.attribute("to").value();
    if (m_graph.Connect(from, to)) return;
    m_fields.Complain(element, "cannot connect the ports: from \"" + from + "\" to \"" + to + "\"");
  }

  PartReader& m_fields;
  Graph& m_graph;
};

AssetKind Graph::Kind() {
  const auto load = [](AssetFile file) -> Asset* {
    return PartReader::Load<Graph>(
        file, [](PartReader& fields, pugi::xml_node root, Graph& graph) { Reader(fields, graph).Read(root); });
  };
  return {.classInfo = &ClassOf<Graph>, .endings = "graph", .load = load, .isForOneRun = true};
}

GraphNode* Graph::FindNode(std::string_view name) const {
  const auto node =
      std::ranges::find_if(m_nodes, [&](const Ref<GraphNode>& node) { return node && node->Name() == name; });
  return node == m_nodes.end() ? nullptr : node->Get();
}

void Graph::Add(GraphNode& node) {
  node.m_graph = this;
  m_nodes.push_back(&node);
}

bool Graph::Connect(std::string_view from, std::string_view to) {
  struct End {
    GraphNode* node = nullptr;
    GraphPort* port = nullptr;
  };
  const auto find = [&](std::string_view path, GraphPort::Direction direction) -> End {
    // The last slash separates node and port, so a node's name may contain slashes itself:
    // "act/one/exit" is the port "exit" of the node "act/one". Without a slash nothing is found.
    const size_t slash = path.rfind('/');
    GraphNode* node = slash == path.npos ? nullptr : FindNode(path.substr(0, slash));
    if (!node) return {};
    const auto port = std::ranges::find(node->m_ports, path.substr(slash + 1), &GraphPort::name);
    // The direction must fit as well: a link cannot begin at an input or end at an output.
    return port != node->m_ports.end() && port->direction == direction ? End{node, &*port} : End{};
  };
  const End output = find(from, GraphPort::Direction::Out), input = find(to, GraphPort::Direction::In);
  // Both ends are found before either is changed, so a failed link leaves no half connection
  // behind.
  if (!output.port || !input.port) return false;
  output.port->connections.push_back({input.node, input.port->name});
  input.port->connections.push_back({output.node, output.port->name});
  return true;
}

void Graph::Enable() {
  for (const Ref<GraphNode>& node : m_nodes) {
    // Guarded separately, so that an error in one node does not keep the others from their Init.
    if (node) Guarded([&] { node->Init(); });
  }
}

void Graph::TakeContent(const Asset& original) {
  const auto& graph = static_cast<const Graph&>(original);
  CopiedObjects copied;
  copied.Add(original, *this);
  // All copies must exist before any connection is translated, since connections may lead
  // forwards, backwards or in circles.
  for (const GraphNode* node : graph.m_nodes) {
    if (!node) continue;
    GraphNode* copy = MakeAnother(*node);
    Add(*copy);
    copied.Add(*node, *copy);
  }
  for (const CopiedObjects::Pair& pair : copied.Pairs()) {
    CopyFields(*pair.original, *pair.copy, copied);
    const auto* node = dynamic_cast<const GraphNode*>(pair.original);
    // The first pair is the graph itself, which has fields but no ports.
    if (!node) continue;
    std::vector<GraphPort>& ports = static_cast<GraphNode*>(pair.copy)->m_ports;
    // Takes the ports over whole, with the numbered ones from lists, so AddListedPorts must not
    // run for a copy. Until the loop below is done, the connections still lead to the nodes of the
    // original.
    ports = node->m_ports;
    for (GraphPort& port : ports) {
      for (GraphPort::Connection& connection : port.connections) {
        connection.node = static_cast<GraphNode*>(copied.Follow(connection.node));
      }
    }
  }
  Enable();
}

void Graph::AtDestruction() {
  // The entries stay in the list and read null from then on.
  for (const Ref<GraphNode>& node : m_nodes) DestroyNow(node);
}

}  // namespace Engine
