#pragma once

#include <cstddef>
#include <string_view>

namespace Engine {

class Node;

// A tree that is being put together, for templates and copies. Its nodes and components are made in the ordinary ways,
// Node::Make below Root() and node.Add, but no hook runs until Finish, when all fields are set and all references
// resolved. Then created runs for all in tree order, then enabled.
class TreeBuilder {
 public:
  explicit TreeBuilder(std::string_view name, Node* parent = nullptr);
  ~TreeBuilder();  // destroys an unfinished tree
  TreeBuilder(const TreeBuilder&) = delete;
  TreeBuilder& operator=(const TreeBuilder&) = delete;

  Node& Root() const { return *m_root; }
  Node* Finish();
  // Keeps the tree as a template to make copies of: its hooks never run, and it is not in the scene.
  Node* KeepAside();

  // Makes room for what is about to be added to a node.
  static void Reserve(Node& node, size_t components, size_t children);

 private:
  Node* m_root;
  bool m_isFinished = false;
};

}  // namespace Engine
