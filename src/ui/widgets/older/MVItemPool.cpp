/*
 * Keeps nodes in three dictionaries: the free ones by name, one template by name, and the node
 * last returned for each index. AddItem files a node as template or as free, and GetItem takes a
 * free one out or copies the template. A node that is handed out is in no free list until AddItem
 * gets it back, but its index stays remembered.
 */
#include "ui/widgets/older/MVItemPool.h"

#include <algorithm>
#include <ranges>

#include "core/text/Parameters.h"
#include "engine/content/Instantiate.h"
#include "engine/device/Log.h"
#include "engine/kit/KitNodes.h"
#include "engine/scene/Scene.h"

using Engine::Node;
using Engine::Ref;

void MVItemPool::Init(Node* parent) {
  m_item_dict.Clear();
  m_item_template_dict.Clear();
  m_parent_trans = parent;
  if (!parent) return;
  // Walks a copy of the children, so nothing that AddItem sets off can disturb the loop.
  for (Node* child : Nodes(parent->Children().begin(), parent->Children().end())) AddItem(child);
}

void MVItemPool::AddItem(Node* tran, bool insert_from_head, int32_t index) {
  if (!tran) return;
  Remember(index, *tran);
  // Must come before Name() is read, because the bare name is the key of both dictionaries.
  RemoveParamList(tran);
  // This makes the entry even if the node becomes the template, so that HasItem and GetItem know
  // the name while no node is free.
  Nodes& free = m_item_dict[tran->Name()];
  const Node* itemTemplate = m_item_template_dict[tran->Name()];
  if (!itemTemplate) {
    std::erase(free, tran);
    AddTemplateItem(*tran);
  } else if (tran == itemTemplate) {
    tran->SetActive(false);
  } else if (std::find(free.begin(), free.end(), tran) == free.end()) {
    // The end matters, since TakeFreeItem falls back to the last node: with A and B free and
    // hidden, C put at the head leaves B to go first.
    free.insert(insert_from_head ? free.begin() : free.end(), tran);
  }
}

// Each node for one index only: what it showed earlier may be shown by another one now.
void MVItemPool::Remember(int32_t index, Node& node) {
  for (const auto& [earlier, shown] : m_item_index_dict) {
    if (shown != &node) continue;
    // The loop ends right after the removal, so it never goes on over a changed dictionary. A node
    // remembered for 3 that returns for 5 is then known for 5 alone.
    m_item_index_dict.Remove(earlier);
    break;
  }
  m_item_index_dict.Set(index, &node);
}

void MVItemPool::AddTemplateItem(Node& tran) {
  m_item_template_dict.Set(tran.Name(), &tran);
}

Node* MVItemPool::GetItem(std::string_view name, int32_t index, bool active_all_children) {
  const std::string key(name);  // the caller's text may be a node's name
  Nodes* free = m_item_dict.Find(key);
  if (!free) {
    Engine::Log::Error("[Error, GetItem !m_item_dict.ContainsKey:" + key);
    return nullptr;
  }
  Ref<Node> item = TakeFreeItem(*free, index);
  if (const Node* itemTemplate = m_item_template_dict[key]; !item && itemTemplate) {
    item = Engine::Instantiate(*itemTemplate);
  }
  if (item && m_parent_trans && item->Parent() != m_parent_trans) item->SetParent(m_parent_trans);
  if (!item) return nullptr;
  item->SetName(key);
  // Reset after SetParent, so that the values are relative to the pool's parent.
  item->SetLocalPosition({});
  item->SetLocalScale({1, 1, 1});
  active_all_children ? Engine::SetBranchActive(*item, true) : item->SetActive(true);
  return item;
}

bool MVItemPool::HasItemOf(std::string_view name, int32_t index) const {
  const Nodes* free = m_item_dict.Find(name);
  const Ref<Node>* last = m_item_index_dict.Find(index);
  // Null entries may still be in the list here, so a remembered node that is null must not count
  // as found.
  return free && last && *last && std::find(free->begin(), free->end(), last->Get()) != free->end();
}

// The node that showed the index before, else one that is still shown, else the last one.
Node* MVItemPool::TakeFreeItem(Nodes& free, int32_t index) const {
  // With the nulls gone, a remembered node that is null matches nothing below.
  std::erase(free, nullptr);
  if (free.empty()) return nullptr;
  const Ref<Node>* last = m_item_index_dict.Find(index);
  auto chosen = last ? std::find(free.begin(), free.end(), last->Get()) : free.end();
  if (chosen == free.end()) chosen = std::ranges::find_if(free, [](Node* node) { return node->IsActive(); });
  // The list isn't empty, so there is a last one. Of A hidden, B shown and C hidden, an unknown
  // index gets B; were B hidden too, it would get C.
  if (chosen == free.end()) --chosen;
  Node* item = *chosen;
  free.erase(chosen);
  return item;
}

bool MVItemPool::JudgeItemNeedForceDrawCall(int32_t index, Node* tran) const {
  const Ref<Node>* last = m_item_index_dict.Find(index);
  return !tran || !last || *last != tran;
}

// A copy, because the hooks of a node that is hidden may use the pool.
MVItemPool::Nodes MVItemPool::KeptNodes() const {
  Nodes nodes;
  for (const auto& [name, free] : m_item_dict) nodes.insert(nodes.end(), free.begin(), free.end());
  for (const auto& [name, itemTemplate] : m_item_template_dict) nodes.push_back(itemTemplate);
  return nodes;
}

void MVItemPool::SetOtherDeactive() {
  for (Node* node : KeptNodes()) {
    if (node) node->SetActive(false);
  }
}

void MVItemPool::SetOtherPosition(Engine::Vector3 pos) {
  for (Node* node : KeptNodes()) {
    if (node) node->SetPosition(pos);
  }
}

void MVItemPool::ClearAllItem() {
  for (auto& [name, free] : m_item_dict) {
    // Templates and names stay, so GetItem can still make copies afterwards.
    for (Node* node : free | std::views::reverse) Engine::Destroy(node);
    free.clear();
  }
}
