#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>

#include "ui/widgets/list/MVUIListViewItem.h"

namespace Widgets {

// Compares a list before and after an animated refresh by the hashes of its items: which are gone, which are new, and
// which glide to another place. It knows no nodes. Of items with one hash the first has it; the others count as
// without.
class ItemMatching {
 public:
  // Before the refresh. `shown` is in index order, and so are all results.
  ItemMatching(const ListItems& previous, int32_t previousCalculatedIndex, const ListItems& shown,
               const ListItems& next);

  const ListItems& Removed() const { return m_removed; }  // of the shown ones
  // How far the new list has to be laid out for the shown items to know their new places; -1 when none stays.
  int32_t LastMovedIndex() const { return m_staying.empty() ? -1 : m_staying.back()->displayIndex; }

  // After the refresh, with the items that are shown now. The moved ones get their previousPos.
  ListItems Added(const ListItems& shown) const;
  ListItems Moved(const ListItems& shown) const;

 private:
  struct Match {
    int32_t previousIndex;
    Engine::Vector2 previousPos;
    int32_t nextIndex = -1;
  };

  const Match* MatchOfNew(const MVUIListViewItem& item) const;

  std::unordered_map<std::string, Match> m_previousItemDict;
  int32_t m_previousCalculatedIndex;
  ListItems m_removed;
  ListItems m_staying;  // the new records of the items that were shown
};

}  // namespace Widgets
