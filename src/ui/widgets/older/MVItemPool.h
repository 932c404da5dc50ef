#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}

// Reusable item nodes of the older widgets, by name. The first node of a name becomes its template and is never handed
// out.
//
// The pool remembers which node last showed each index of a list, and hands that one out again. It hides nothing that
// comes back: a list returns all its nodes, takes those that it needs, and then calls SetOtherDeactive.
class MVItemPool {
 public:
  static constexpr int32_t kNoIndex = 100000;  // for a node that belongs to no index

  static void Describe(Engine::TypeInfo<MVItemPool>& type);

  // Starts over with the parent's children. Nodes are handed out below the parent, if there is one.
  void Init(Engine::Node* parent);
  // The node below which items are handed out, or nil.
  Engine::Node* GetParent() const { return m_parent_trans; }

  // The bracketed parameters leave the node's name.
  void AddItem(Engine::Node* tran, bool insert_from_head = false, int32_t index = kNoIndex);
  // Shown, at the parent's origin. Null for an unknown name, with an error, and when neither a free node nor the
  // template is left.
  Engine::Node* GetItem(std::string_view name, int32_t index = kNoIndex, bool active_all_children = true);
  // Whether it has a template of that name.
  bool HasItem(std::string_view name) const { return m_item_dict.Contains(name); }
  bool HasItemOf(std::string_view name, int32_t index) const;  // a free one that showed the index before
  // False when the node is the one that came back for this index last.
  bool JudgeItemNeedForceDrawCall(int32_t index, Engine::Node* tran) const;

  // Hides the nodes that are not in use, and the templates.
  void SetOtherDeactive();
  // Moves the nodes that are not in use, and the templates, to that position in the world.
  void SetOtherPosition(Engine::Vector3 pos);
  void ClearAllItem();  // destroys the free nodes

 private:
  using Nodes = std::vector<Engine::Ref<Engine::Node>>;

  void Remember(int32_t index, Engine::Node& node);
  void AddTemplateItem(Engine::Node& tran);
  Engine::Node* TakeFreeItem(Nodes& free, int32_t index) const;
  Nodes KeptNodes() const;

  Engine::Dictionary<std::string, Nodes> m_item_dict;
  Engine::Dictionary<std::string, Engine::Ref<Engine::Node>> m_item_template_dict;
  Engine::Ref<Engine::Node> m_parent_trans;
  Engine::Dictionary<int32_t, Engine::Ref<Engine::Node>> m_item_index_dict;
};
