/*
 * Gives each active node its rank in a depth-first walk of the scene, cached until the change
 * count moves. Nodes the walk misses answer 0.
 */
#include "engine/scene/TreeOrder.h"

#include <algorithm>
#include <vector>

#include "engine/scene/Scene.h"

namespace Engine {
namespace {

std::vector<uint32_t> g_numbers;  // by the node's slot
uint32_t g_last = 0;
uint32_t g_numberedAt = 0;  // the change count

void Number(const std::vector<Node*>& nodes) {
  for (const Node* node : nodes) {
    // Skips the whole subtree; its nodes keep 0.
    if (!node->IsActiveInHierarchy()) continue;
    // Slot 5 with 4 entries grows to 10.
    if (node->Slot() >= g_numbers.size()) g_numbers.resize(node->Slot() + g_numbers.size() + 1);
    g_numbers[node->Slot()] = ++g_last;
    Number(node->Children());
  }
}

}  // namespace

uint32_t TreeOrder::Of(const Node& node) {
  if (g_numberedAt != s_changes) {
    g_numberedAt = s_changes;
    g_last = 0;
    std::ranges::fill(g_numbers, 0);
    Number(Scene::Roots());
  }
  return node.Slot() < g_numbers.size() ? g_numbers[node.Slot()] : 0;
}

}  // namespace Engine
