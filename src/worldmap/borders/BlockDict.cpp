/*
 * Stores values in a table by block id and the walking order in m_order, with m_slots linking the
 * two. Remove leaves a gap in m_order, and Set fills the latest gap before it appends, so the
 * other blocks keep their places.
 */
#include "worldmap/borders/BlockDict.h"

#include <algorithm>

namespace WorldMap {

bool BlockDict::Set(int32_t x, int32_t y, const BlockValue& value) {
  if (x < 0 || y < 0) return false;
  const int32_t id = Coords2Bid(x, y);
  if (m_slots[id] != kFreeSlot) {
    // An equal number is refused too, so the first of two writes stays. After Remove, any number
    // is accepted.
    if (m_values[id].SvrSeq >= value.SvrSeq) return false;
  } else if (m_freeSlots.empty()) {
    m_slots[id] = static_cast<int32_t>(m_order.size());
    m_order.push_back(id);
  } else {
    m_slots[id] = m_freeSlots.back();
    m_freeSlots.pop_back();
    m_order[m_slots[id]] = id;
  }
  m_values[id] = value;
  return true;
}

bool BlockDict::Remove(int32_t x, int32_t y) {
  if (x < 0 || y < 0) return false;
  int32_t& slot = m_slots[Coords2Bid(x, y)];
  if (slot == kFreeSlot) return false;
  m_order[slot] = kFreeSlot;
  m_freeSlots.push_back(slot);
  slot = kFreeSlot;
  return true;
}

bool BlockDict::SetArea(int32_t x, int32_t y, int32_t size, const BlockValue& value) {
  if (x < 0 || y < 0) return false;
  // Column 339 with size 3 gives 338 and 339: the square stops at the edge instead of wrapping
  // round.
  const int32_t half = size / 2, centreX = x % BidSizeX, centreY = y % BidSizeY;
  bool hasChanged = false;
  for (x = std::max(centreX - half, 0); x <= std::min(centreX + half, BidSizeX - 1); ++x) {
    for (y = std::max(centreY - half, 0); y <= std::min(centreY + half, BidSizeY - 1); ++y) {
      hasChanged |= Set(x, y, value);
    }
  }
  return hasChanged;
}

void BlockDict::Clear() {
  std::ranges::fill(m_slots, kFreeSlot);
  m_order.clear();
  m_freeSlots.clear();
}

}  // namespace WorldMap
