#pragma once

#include <utility>

namespace MavoGame {

// A value with two neighbours. Whoever uses it does the linking and keeps the nodes.
template <class T>
struct DoubleLinkeNode {
  explicit DoubleLinkeNode(T value) : value(std::move(value)) {}

  T value;
  DoubleLinkeNode* previous = nullptr;
  DoubleLinkeNode* next = nullptr;
};

}  // namespace MavoGame
