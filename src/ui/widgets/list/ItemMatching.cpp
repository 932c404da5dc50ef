/*
 * Sorts the items of an animated refresh into removed, added and moved ones. The constructor pairs
 * old and new records through a dictionary keyed by hash and numbers the new ones, on which the
 * later lookups rely. Added and Moved are asked once the new items have their positions.
 */
#include "ui/widgets/list/ItemMatching.h"

#include <algorithm>

namespace Widgets {

ItemMatching::ItemMatching(const ListItems& previous, int32_t previousCalculatedIndex, const ListItems& shown,
                           const ListItems& next)
    : m_previousCalculatedIndex(previousCalculatedIndex) {
  for (int32_t i = 0; i < std::ssize(previous); ++i) {
    // try_emplace keeps the first item of a hash. Items without a hash never get in, so every
    // later lookup misses them.
    if (!previous[i]->hash.empty()) m_previousItemDict.try_emplace(previous[i]->hash, Match{i, previous[i]->pos});
  }
  for (int32_t i = 0; i < std::ssize(next); ++i) {
    next[i]->displayIndex = i;
    const auto match = m_previousItemDict.find(next[i]->hash);
    if (match != m_previousItemDict.end() && match->second.nextIndex < 0) match->second.nextIndex = i;
  }
  for (const ListItem& item : shown) {
    const auto match = m_previousItemDict.find(item->hash);
    // The hash alone is not enough: if items 2 and 5 share one, it belongs to 2, and 5 counts as
    // removed.
    const bool hasHash = match != m_previousItemDict.end() && match->second.previousIndex == item->displayIndex;
    if (hasHash && match->second.nextIndex >= 0) {
      m_staying.push_back(next[match->second.nextIndex]);
    } else {
      m_removed.push_back(item);
    }
  }
  // Collected in the old order, but LastMovedIndex and the union in Moved need the new one.
  std::ranges::sort(m_staying, {}, &MVUIListViewItem::displayIndex);
}

const ItemMatching::Match* ItemMatching::MatchOfNew(const MVUIListViewItem& item) const {
  const auto match = m_previousItemDict.find(item.hash);
  return match != m_previousItemDict.end() && match->second.nextIndex == item.displayIndex ? &match->second : nullptr;
}

ListItems ItemMatching::Added(const ListItems& shown) const {
  ListItems added;
  std::ranges::copy_if(shown, std::back_inserter(added), [&](const ListItem& item) { return !MatchOfNew(*item); });
  return added;
}

ListItems ItemMatching::Moved(const ListItems& shown) const {
  constexpr auto kIndex = &MVUIListViewItem::displayIndex;
  ListItems candidates, moved;
  // Joins the items shown now with those that were shown before and may have moved out of the
  // window. One that is in both comes up once.
  std::ranges::set_union(shown, m_staying, std::back_inserter(candidates), {}, kIndex, kIndex);
  for (const ListItem& item : candidates) {
    const Match* match = MatchOfNew(*item);
    if (!match) continue;
    // One that had no place yet gets its new one as the old, which tells the animation to bring it in from outside.
    const bool hadPlace = match->previousIndex <= m_previousCalculatedIndex;
    item->previousPos = hadPlace ? match->previousPos : item->pos;
    if (!hadPlace || item->previousPos != item->pos) moved.push_back(item);
  }
  return moved;
}

}  // namespace Widgets
