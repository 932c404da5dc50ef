#pragma once

#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/scene/Node.h"

namespace Assets {

// Appends to a list of instances that nobody reports the ends of. Destroyed ones go when the list would have to grow;
// it then gets room for as many again as live, so that the walk is rare.
inline void AddInstance(std::vector<Engine::Ref<Engine::Node>>& instances, Engine::Node* instance) {
  if (instances.size() == instances.capacity()) {
    std::erase_if(instances, [](const Engine::Node* other) { return !other; });
    instances.reserve(2 * instances.size());
  }
  instances.push_back(instance);
}

// Such a list in which any node is found without a search, for those that thousands enter and leave in a frame.
class InstanceList {
 public:
  using Nodes = std::vector<Engine::Ref<Engine::Node>>;

  // In the order in which they came. Destroyed ones read null.
  const Nodes& All();
  Engine::Node* Last();  // that lives; null when there is none
  bool Has(const Engine::Node& node) const { return m_places.contains(node.Id()); }
  void Add(Engine::Node& node);
  void Remove(const Engine::Node& node);  // once, if it was added more often

 private:
  template <class Condition>
  void EraseIf(const Condition& condition);

  Nodes m_nodes;                                      // with an empty reference for each gap
  std::unordered_multimap<int32_t, size_t> m_places;  // by id; those of destroyed nodes go when the list would grow
  bool m_hasGaps = false;                             // left by Remove; All closes them
};

}  // namespace Assets
