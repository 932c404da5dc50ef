#pragma once

#include <string>
#include <string_view>

#include "assets/pools/ObjInstantian.h"
#include "engine/values/Dictionary.h"

// One ObjInstantian for each template name. Copies that come back wait under a hidden root.
class GameObjectPool {
 public:
  void Init(Engine::Node* empty_root) { m_empty_root = empty_root; }
  void Add(Engine::Object& obj);  // a template or node; the first one of a name stays
  bool Check(std::string_view name) const { return m_ins_pool.Contains(name); }

  Engine::Node* Get(std::string_view name);  // null for an unknown name
  void Return(Engine::Node& trans);          // it is known by its name

  void Destory(std::string_view asset_name);
  void Clear();

 private:
  Engine::Ref<Engine::Node> m_empty_root;
  Engine::Dictionary<std::string, ObjInstantian> m_ins_pool;
};

// Parks the children of a list under a hidden sibling, and makes copies of them by name.
class ListItemPool {
 public:
  void Init(Engine::Node* list_tran);
  // An inactive copy of every parked item of that name; gives the last one, or null.
  Engine::Node* AddItem(std::string_view name);
  void ReturnItems();  // destroys the children of the list

 private:
  Engine::Ref<Engine::Node> m_tmp_root, m_list_root;
};
