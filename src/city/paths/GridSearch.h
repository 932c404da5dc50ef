#pragma once

#include <algorithm>
#include <limits>

#include "city/paths/FlagGrid.h"
#include "city/paths/PriorityQueue.h"

namespace City {

enum class SearchEnd : uint8_t { Found, OutOfBudget, NoRoute };

struct SearchRequest {
  Cell start, end;  // both inside the grid
  bool ignoresDiagonals = false;
  int32_t weight = 1;                                    // of the estimate
  int32_t budget = std::numeric_limits<int32_t>::max();  // nodes that may be expanded
};

// A* over a grid of flags. The rules say what differs between the path finders:
//
//   using Cost = ...;                   the type in which costs are added and compared
//   kStraight, kDiagonal                the cost of a step
//   kSteps                              the eight neighbours, in the order in which they are tried
//   kCutsCorners                        whether a diagonal step may pass a cell that isn't free
//   Cost Estimate(Cell offset, weight)  what the rest of the way is thought to cost
//
// A node belongs to the running search when it has its stamp. So nothing is cleared between searches, and a search
// costs by the cells that it opens.
template <class Rules>
class GridSearch {
 public:
  // Fills `route` with every cell from start to end, or leaves it empty. The start need not be free.
  SearchEnd Run(const FlagGrid& grid, const SearchRequest& request, CellRoute& route) {
    Begin(grid);
    route.clear();
    Node& start = m_nodes[grid.IndexOf(request.start)];
    start = {.cost = 0, .stamp = m_stamp, .parent = -1};
    m_open.Push({0, &start});

    const Node* const end = &m_nodes[grid.IndexOf(request.end)];
    for (int32_t expanded = 0; m_open.Count() > 0; ++expanded) {
      if (expanded >= request.budget) return SearchEnd::OutOfBudget;
      const Node* node = m_open.Pop().node;
      const auto index = static_cast<int32_t>(node - m_nodes.data());
      if (node == end) {
        ReconstructPath(grid, index, route);
        return SearchEnd::Found;
      }
      Expand(grid, request, index);
    }
    return SearchEnd::NoRoute;
  }

 private:
  using Cost = typename Rules::Cost;

  struct Node {
    Cost cost = 0;  // from the start
    uint32_t stamp = 0;
    int32_t parent = -1;
    int32_t heapIndex = -1;  // -1 once it is closed
  };

  // The score stands in the heap itself, so comparing reads no node.
  struct OpenNode {
    Cost score;
    Node* node;

    bool operator<(const OpenNode& other) const { return score < other.score; }
    int32_t Index() const { return node->heapIndex; }
    void SetIndex(int32_t index) { node->heapIndex = index; }
  };

  void Begin(const FlagGrid& grid) {
    if (++m_stamp == 0) {
      m_nodes.clear();
      m_stamp = 1;
    }
    m_nodes.resize(grid.CellCount());
    m_open.Clear();
  }

  void Expand(const FlagGrid& grid, const SearchRequest& request, int32_t index) {
    const Cell cell = grid.CellOf(index);
    const Cost costHere = m_nodes[index].cost;
#pragma GCC unroll 8
    for (const Cell step : Rules::kSteps) {
      const Cell next = cell + step;
      const bool isDiagonal = step.x != 0 && step.y != 0;
      if ((isDiagonal && request.ignoresDiagonals) || !grid.IsFree(next)) continue;
      if (isDiagonal && !Rules::kCutsCorners && !(grid.CanWalk(next.x, cell.y) && grid.CanWalk(cell.x, next.y))) {
        continue;
      }

      Node& node = m_nodes[grid.IndexOf(next)];
      const Cost cost = costHere + (isDiagonal ? Rules::kDiagonal : Rules::kStraight);
      const bool isKnown = node.stamp == m_stamp;
      if (isKnown && (node.heapIndex < 0 || !(cost < node.cost))) continue;
      node.cost = cost;
      node.stamp = m_stamp;
      node.parent = index;
      const OpenNode open{cost + Rules::Estimate(request.end - next, request.weight), &node};
      if (isKnown) {
        m_open.Update(open);
      } else {
        m_open.Push(open);
      }
    }
  }

  void ReconstructPath(const FlagGrid& grid, int32_t end, CellRoute& route) const {
    for (int32_t index = end; index >= 0; index = m_nodes[index].parent) route.push_back(grid.CellOf(index));
    std::reverse(route.begin(), route.end());
  }

  std::vector<Node> m_nodes;
  PriorityQueue<OpenNode> m_open;
  uint32_t m_stamp = 0;
};

}  // namespace City
