#pragma once

#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/values/Curve.h"
#include "ui/legacy/list/ListInstances.h"

namespace Legacy {

// The designer's curves for the entry of horizontal lists. One that is missing leaves its channel at rest.
struct EntryCurves {
  std::shared_ptr<Engine::Curve> scaleAnimCurve, alphaAnimCurve, positionAnimCurve;

  void Load();  // now or later, so these have to be static
};

using ItemsByHash = std::unordered_map<std::string, ListItemPtr>;

// How a list view shows the change from one generation to the next. After a re-positioning all records enter; otherwise
// those that stay glide to their new places, new ones grow, and removed ones shrink and fade. Every record has its
// clock, but only the shown ones are moved.
class ListAnimations {
 public:
  // What the steps need to know of their list.
  struct Stage {
    bool isHorizontal, isForward;
    const EntryCurves& curves;
    const Engine::Node& panel;
  };

  explicit ListAnimations(ListInstances& instances) : m_instances(instances) {}

  float horizontalDelay = 0.06f;  // from one record's growing to the next one's
  int32_t maxAnimIdx = -1;        // above 0: so many records of a horizontal list enter, the others are just there

  // A swap of generations begins with Retire, and ends with one of the next three.
  void Retire(std::vector<ListItemPtr> holders);
  void RecycleRetired();
  void BeginEntry(std::span<const ListItemPtr> items, const Stage& stage);
  void BeginChange(std::span<const ListItemPtr> items, const ItemsByHash& before, const ItemsByHash& now);

  bool Advance(const Stage& stage);  // true when an animation has ended

 private:
  void BeginRemoval(ListItem& item);
  void Show(const ListItem& item, const Stage& stage) const;
  void ShowHorizontalEntry(const ListItem& item, const Stage& stage) const;

  ListInstances& m_instances;
  std::vector<ListItemPtr> m_removing_item_list;  // of past generations, while they hold an instance
};

}  // namespace Legacy
