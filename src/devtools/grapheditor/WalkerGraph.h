#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/values/Vectors.h"

namespace DevTools {

// Points on the ground and the edges between them, and their JSON file:
//
//   {"max_people": 15, "max_speed": 2.5, "min_speed": 1, "vertex": [[1, 0, 2], [3, 0, 4.5]], "edge": [[2, 1]]}
//
// The file counts vertices from 1, this struct from 0.
struct WalkerGraph {
  std::vector<Engine::Vector3> vertices;
  std::vector<std::pair<size_t, size_t>> edges;

  std::string ToText() const;  // a line for each vertex and edge

  // Reading stops at the first fault, which `error` then names, and keeps what came before it. Nothing for a text
  // without a list of vertices.
  static std::optional<WalkerGraph> Read(std::string_view text, std::string& error);
};

}  // namespace DevTools
