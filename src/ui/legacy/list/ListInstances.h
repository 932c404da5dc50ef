#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "ui/legacy/list/ListItem.h"
#include "ui/widgets/list/OperationQueue.h"
#include "ui/widgets/older/MVItemPool.h"

namespace Legacy {

// The instances of a list view: which records hold one, and how they pass from the records that have left the window to
// those that enter it. The pool is asked only when no record can give one up, so the holders are never many more than
// fit the window, and nothing here walks the whole list.
class ListInstances {
 public:
  explicit ListInstances(Widgets::OperationQueue& operations) : m_operations(operations) {}

  // Gives the pool those children of the panel that it doesn't know yet.
  void Adopt(Engine::Node& panel);

  // The records of the current generation that hold an instance, by index. A copy, so that it can be walked while it
  // changes.
  std::vector<ListItemPtr> Holders() const { return m_holders; }
  // Ends the generation: its holders keep their instances, but give them to nobody.
  std::vector<ListItemPtr> TakeHolders();

  // The record has taken over an instance that the player holds.
  void Keep(const ListItemPtr& item);
  // Says that the player's fingers tap what they hold, wherever that has moved.
  void KeepHolds() const;

  // Gives the record an instance, unless it has one: the one that last showed its index, else that of the holder which
  // is furthest behind. False when its template is unknown.
  bool Acquire(const ListItemPtr& item, bool isMovingForward);
  // Runs the callback, else the record's own, and lays the instance out.
  void Fill(const ListItem& item, const Widgets::SetItemFunc& callback = {});
  // The pool keeps it for this record's index.
  void GiveBack(ListItem& item);
  // For a record of a past generation; the instance of one that was being removed is destroyed.
  void Recycle(ListItem& item);

  void HideSpare() { m_item_pool.SetOtherDeactive(); }
  void DestroyAll();  // but for the templates and the instances of past generations

  static void ResetTransform(const ListItem& item);

 private:
  Engine::Node* TakeFromHolder(const std::string& name, bool isMovingForward);
  Engine::Node* TakeFromPool(const ListItem& item);
  bool Learn(Engine::Node* node);

  Widgets::OperationQueue& m_operations;
  MVItemPool m_item_pool;
  std::vector<Engine::Ref<Engine::Node>> m_known;
  std::vector<ListItemPtr> m_holders;
  std::unordered_set<std::string> m_unknownNames;  // reported in this generation
};

}  // namespace Legacy
