/*
 * Finds ports by name and adds the numbered output ports that a node's list fields call for.
 */
#include "engine/graphs/GraphNode.h"

#include <algorithm>

#include "engine/graphs/Graph.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Engine {

Graph* GraphNode::GetGraph() const {
  return m_graph;
}

const GraphPort* GraphNode::FindPort(std::string_view name) const {
  const auto port = std::ranges::find(m_ports, name, &GraphPort::name);
  return port == m_ports.end() ? nullptr : &*port;
}

void GraphNode::AddListedPorts() {
  for (const std::string& name : m_portLists) {
    const FieldInfo* field = Class().FindField(name);
    // A field whose type cannot count entries is no list and is refused like an unknown name.
    if (!field || !field->type->count) {
      throw ArgumentError("\"" + std::string(Class().Name()) + "\" has no list \"" + name + "\"");
    }
    const size_t count = field->type->count(field->PlaceIn(Class().fromObject(this)));
    // Three entries in "exitList" give "exitList 0" to "exitList 2"; an empty list gives no port.
    for (size_t i = 0; i < count; ++i) AddOutput(name + " " + std::to_string(i));
  }
}

}  // namespace Engine
