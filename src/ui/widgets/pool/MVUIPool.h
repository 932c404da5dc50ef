#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

// Reusable copies of UI items, by key, under one parent node. The first item of a key is its template and is never
// handed out. An item that is given back with a hash is handed out again for that hash, with what it still shows.
//
// Free items are hidden in one of two ways. They are deactivated, and whoever takes one activates it; or they stay
// active, which spares their hooks, and are moved off the screen and out of their parent's layout.
//
// Misuse is an error line and changes nothing.
class MVUIPool {
 public:
  using Hash = std::optional<std::string_view>;

  // With `childrenAreItems` each child of the parent becomes the template of the key that is its name.
  void Init(Engine::Node* parent, bool childrenAreItems, bool isMoveHide);
  // Takes the item, and makes copies of it until they are `count` together.
  void Prepare(std::string_view key, Engine::Node* item, uint32_t count = 1);
  // The same, but the item itself stays where and as it is.
  void PrepareFromOutside(std::string_view key, Engine::Node* item, uint32_t count = 1);

  Engine::Node* Pop(std::string_view key, Hash hash = {});  // named after the key; a new copy when none is free
  void Push(std::string_view key, Engine::Node* item, Hash hash = {});

  Engine::Node* GetTemplate(std::string_view key) const;
  bool HasTemplate(std::string_view key) const { return m_itemTable.Contains(key); }
  bool HasUsableObj(std::string_view key, Hash hash = {}) const;

  // Hide all items in the pool, templates too, whatever its way of hiding is.
  void DeactiveItems();
  void SetOtherPosition();

  // Destroy the items in the pool when the frame ends.
  void Clear(std::string_view key);
  void ClearAll();

 private:
  // A hash is kept with its item, so that none outlives the item's stay in the pool.
  struct Entry {
    Engine::Ref<Engine::Node> item;
    std::optional<std::string> hash;
  };

  static bool CanPrepare(std::string_view key, const Engine::Node* item);
  void AddCopies(const std::string& key, Engine::Ref<Engine::Node> item, uint32_t count);
  void PutAway(Engine::Node& item) const;
  void ForgetHash(std::string_view hash);

  Engine::Dictionary<std::string, std::vector<Entry>> m_itemTable;  // the template, then the free items, newest last
  Engine::Ref<Engine::Node> m_parent;
  bool m_isMoveHide = false;
};

// Lets an item give itself back to whoever owns its pool.
class MVUIPoolItem final : public Engine::Component {
 public:
  using ReturnCallback = Engine::Callback<void(std::string key, Engine::Node* item)>;

  // Says which pool the item belongs to: Return calls `onReturn` with the key and the item's node.
  void Init(std::string_view key, ReturnCallback onReturn);
  // Gives the item back to its pool: once for each Init, and not while its node is being destroyed.
  void Return();

  void OnDestroyed() override { m_isDestroy = true; }

  static void Describe(Engine::TypeInfo<MVUIPoolItem>& type);

 private:
  std::string m_key;
  ReturnCallback m_onReturn;
  bool m_isDestroy = false;
};
