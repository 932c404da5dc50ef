#pragma once

#include <utility>

namespace MavoGame {

// A node of a doubly linked list. The user does the linking and owns the nodes.
template <class T>
struct DoubleLinkeNode {
  explicit DoubleLinkeNode(T value) : value(std::move(value)) {}

  T value;
  DoubleLinkeNode* previous = nullptr;
  DoubleLinkeNode* next = nullptr;
};

}  // namespace MavoGame
