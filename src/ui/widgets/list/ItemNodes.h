#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

#include "ui/widgets/list/ItemTemplates.h"
#include "ui/widgets/list/MVUIListViewItem.h"

namespace Widgets {

// Who holds the nodes of a list view. A node is in exactly one of these places:
//
//   shown    with an item inside the window, or with one that an animation moves
//   parked   with an item outside the window. It stays active where it is, until another item of its template takes it
//   pooled   hidden, since the layout changed
//   loose    with an item that is being measured, or with a removed one until its animation ends
//   held     with an item that has lost its place while the player holds the row (HeldRows.h), until the list has
//            found it a new one
//
// An item gets the pooled node that last stood at its place in the list, which spares most of the work when a list is
// refreshed with the same items. Nodes that were destroyed elsewhere drop out wherever they are met. No operation here
// walks more than the nodes.
class ItemNodes {
 public:
  // What the list view knows and the nodes depend on.
  class Owner {
   public:
    virtual std::string_view ItemPrefix() const = 0;
    virtual Engine::Vector2 AddIntoItemCache(Engine::Node& node) = 0;  // returns the margin of its items
    virtual void StopAnim(MVUIListViewItem& item) = 0;

   protected:
    ~Owner() = default;
  };

  explicit ItemNodes(Owner& owner) : m_owner(owner) {}

  bool IsReady() const { return m_templates.IsReady(); }
  void Init(Engine::Node& content, bool hidesByMoving);  // its children become the templates
  void BeginRefresh(bool hidesByMoving) { m_templates.BeginRefresh(hidesByMoving); }
  bool reusesByHash = false;  // an item gets the pooled node that last showed its hash

  ListItemKind& KindOf(std::string_view itemName) { return KindNamed(std::string(itemName)); }
  Engine::Node* TemplateOf(ListItemKind& kind);  // null when it cannot be had

  // The item's node, which is no longer parked then. A new one stands at the item's position and has yet to be
  // filled. Null when there is no template.
  Engine::Node* GetItemTrans(const ListItem& item, int32_t index);
  void Show(const ListItem& item, int32_t index);
  void CacheItem(ListItem item, int32_t index);
  void Loosen(ListItem item);
  void ReturnItemTrans(ListItem item);
  // Parked nodes last, because an item that finds none of its own takes the one that came back last.
  void ReturnShownAfter(int32_t index);
  void ReturnParkedAfter(int32_t index);
  const ListItems& Shown() const { return m_displayItemSet; }  // in index order

  ListItems FindHeld() const;  // all items whose rows the player holds
  // The new record of an item takes over the row that the player holds.
  void HandOver(const ListItem& before, const ListItem& now);
  ListItems TakeHeld() { return std::exchange(m_held, {}); }

  void AddRecycleListener(Engine::Component& listener, const Engine::Node& itemNode);
  void RemoveRecycleListener(const Engine::Component& listener);

 private:
  ListItemKind& KindNamed(const std::string& itemName);
  Engine::Node* TakeParked(ListItemKind& kind);
  Engine::Node* TakePooled(const MVUIListViewItem& item, int32_t index);
  std::string HashOf(const MVUIListViewItem& item, int32_t index) const;
  void SetItemSibling(ListItems::const_iterator shown) const;
  void TellRecycled(const Engine::Node& node);
  void Displace(ListItem item);
  void Hold(ListItem item);

  Owner& m_owner;
  ItemTemplates m_templates{"[MVUIListView]"};
  int32_t m_templateNum = 0;
  Engine::Dictionary<std::string, ListItemKind> m_kinds;
  ListItems m_displayItemSet;
  ListItems m_held;
  // By the id of the item's node.
  std::unordered_map<int32_t, std::vector<Engine::Ref<Engine::Component>>> m_recycleListeners;
};

}  // namespace Widgets
