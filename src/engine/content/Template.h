#pragma once

#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// A node tree to make copies of (Instantiate.h). Its own nodes are never in the scene and get no hooks, but may be
// looked at like all others: a curve or a setting can be read from a template without making a copy.
class Template final : public Asset {
 public:
  static void Describe(TypeInfo<Template>& type);
  // Takes ownership of a tree from TreeBuilder::KeepAside.
  explicit Template(Node* root) : m_root(root) {}

  Node& Root() const;  // throws NullReference when somebody destroyed it

  // Subtrees that are copies of other templates, for the writer.
  struct Nested {
    Ref<Node> node, original;
    std::string path;
  };
  std::vector<Nested> nested;
  size_t nodeCount = 1;  // with nested ones

 private:
  void AtDestruction() override;

  Ref<Node> m_root;
};

}  // namespace Engine
