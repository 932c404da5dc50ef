#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/pools/Instances.h"
#include "engine/scene/Ref.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Node;
}

// Reusable nodes of the world map: for each name, compared in lower case, a template and a bounded list of free copies.
// The pool only keeps the lists. Whoever returns an item also hides it and moves it below the pool's root.
class MapItemPool : public std::enable_shared_from_this<MapItemPool> {
 public:
  using Node = Engine::Node;

  // The children of `parent` become the templates. At most `itemCount` free copies are kept of each.
  void Init(Node& parent, int32_t itemTypeCount, int32_t itemCount);
  void AddTempItem(Node* item);  // makes it the template of its name, unless that has one
  Node* GetParent() const { return m_parent_trans; }
  void SetCanRemove(bool canRemove) { m_can_remove = canRemove; }  // else the free lists have no bound

  bool HasItem(std::string_view name);
  // An active item below the root, at its origin. An unknown name logs an error and gives null.
  Node* GetItem(std::string_view name, bool activeAllChildren);
  // Gives an item back. The other two parameters have no effect.
  void AddItem(Node* item, int32_t insertFromHead = 0, int32_t index = 0);
  // Always true.
  bool JudgeItemNeedForceDrawCall(int32_t /*index*/, Node* /*item*/) const { return true; }

  // Hides the free copies and the templates.
  void SetOtherDeactive();
  // Moves the free copies and the templates to that position in the world.
  void SetOtherPosition(float x, float y, float z);
  void ClearAllItem();  // destroys the free copies

  void TransHasDestroyed(std::string_view objectPath);  // forgets the name at the end of a lower-case path
  // Calls TransHasDestroyed for each object that the resource pool of that type deletes.
  void PoolDeleteCallbackRegister(std::string_view poolType);

  static void Describe(Engine::TypeInfo<MapItemPool>& type);

 private:
  struct Kind {
    Engine::Ref<Node> original;
    Assets::InstanceList free;  // the most recent one last
  };

  const std::string& KeyOf(std::string_view name);
  std::vector<Engine::Ref<Node>> IdleItems();

  Engine::Dictionary<std::string, Kind> m_kinds;
  Engine::Dictionary<std::string, std::string> m_up_to_lower_dic;
  Engine::Ref<Node> m_parent_trans;
  int32_t m_item_count = 10;
  bool m_can_remove = true;
  Engine::Callback<void(std::string)> delete_obj_call_back;
};
