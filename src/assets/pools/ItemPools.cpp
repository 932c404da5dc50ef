/*
 * Holds two pools of node copies. GameObjectPool passes each request to the ObjInstantian kept
 * under the template's name, and ListItemPool moves a list's children under an inactive sibling
 * and clones them back by name.
 */
#include "assets/pools/ItemPools.h"

#include "core/scene/NodeWork.h"
#include "engine/content/Instantiate.h"
#include "engine/device/Log.h"
#include "engine/scene/Scene.h"

using Engine::Node;

void GameObjectPool::Add(Engine::Object& obj) {
  if (!Check(obj.DisplayName())) m_ins_pool[obj.DisplayName()].Init(m_empty_root, obj, 0, 0, 1);
}

Node* GameObjectPool::Get(std::string_view name) {
  ObjInstantian* pool = m_ins_pool.Find(name);
  return pool ? pool->AddItem() : nullptr;
}

// A copy that was renamed since Get finds no pool, or another one's; without a pool it is left as
// it is.
void GameObjectPool::Return(Node& trans) {
  ObjInstantian* pool = m_ins_pool.Find(trans.Name());
  if (!pool) return;
  pool->ReturnItem(&trans, true);
  trans.SetLocalPosition({});
}

void GameObjectPool::Destory(std::string_view asset_name) {
  if (ObjInstantian* pool = m_ins_pool.Find(asset_name)) pool->Clear();
  m_ins_pool.Remove(asset_name);
}

void GameObjectPool::Clear() {
  for (auto& [name, pool] : m_ins_pool) pool.Clear();
  m_empty_root = nullptr;
  m_ins_pool.Clear();
}

void ListItemPool::Init(Node* list_tran) {
  if (!list_tran) return Engine::Log::Error("Empty tran!!!");
  m_list_root = list_tran;
  m_tmp_root = Node::Make(list_tran->Name() + "_list_item_pool", list_tran->Parent());
  // Walks a copy, because SetParent changes the list of children.
  for (Node* child : std::vector(list_tran->Children())) child->SetParent(m_tmp_root);
  SetActive(m_tmp_root, false);
}

Node* ListItemPool::AddItem(std::string_view name) {
  if (!m_tmp_root || !m_list_root) return nullptr;
  SetActive(m_tmp_root, false);
  Node* copy = nullptr;
  for (const Node* parked : std::vector(m_tmp_root->Children())) {
    if (parked->Name() != name) continue;
    copy = Engine::Instantiate(*parked, m_list_root);
    copy->SetLocalScale({1, 1, 1});
    copy->SetLocalRotation({});
    SetActive(copy, false);
  }
  return copy;
}

// The loop relies on DestroyNow taking the child out at once; with a delayed destruction the count
// would never fall.
void ListItemPool::ReturnItems() {
  while (m_list_root && m_list_root->ChildCount() > 0) Engine::DestroyNow(m_list_root->Children().back());
}
