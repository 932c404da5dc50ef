/*
 * Keeps nodes in order of arrival with a map from id to place, so that Remove can leave a gap
 * instead of shifting the rest, and EraseIf closes gaps and renumbers.
 */
#include "assets/pools/Instances.h"

#include <algorithm>

namespace Assets {

const InstanceList::Nodes& InstanceList::All() {
  // WasSet tells a gap from a destroyed node, so the destroyed ones stay.
  if (m_hasGaps) EraseIf([](const Engine::Ref<Engine::Node>& node) { return !node.WasSet(); });
  return m_nodes;
}

Engine::Node* InstanceList::Last() {
  while (!m_nodes.empty() && !m_nodes.back()) m_nodes.pop_back();
  return m_nodes.empty() ? nullptr : m_nodes.back().Get();
}

void InstanceList::Add(Engine::Node& node) {
  // Last drops nodes but not their places, so the map can be the larger of the two and is measured
  // as well.
  if (std::max(m_nodes.size(), m_places.size()) >= m_nodes.capacity()) {
    EraseIf([](const Engine::Node* other) { return !other; });
    m_nodes.reserve(2 * m_nodes.size());
  }
  m_places.emplace(node.Id(), m_nodes.size());
  m_nodes.emplace_back(&node);
}

void InstanceList::Remove(const Engine::Node& node) {
  const auto found = m_places.find(node.Id());
  if (found == m_places.end()) return;
  const size_t place = found->second;
  m_places.erase(found);
  if (place + 1 == m_nodes.size()) return m_nodes.pop_back();
  m_nodes[place] = nullptr;
  m_hasGaps = true;
}

template <class Condition>
void InstanceList::EraseIf(const Condition& condition) {
  std::erase_if(m_nodes, condition);
  m_places.clear();
  for (size_t place = 0; place < m_nodes.size(); ++place) {
    if (const Engine::Node* node = m_nodes[place]) m_places.emplace(node->Id(), place);
  }
  m_hasGaps = false;
}

}  // namespace Assets
