#pragma once

#include <cstdint>
#include <vector>

namespace WorldMap {

// The server sends one for each block.
enum class DisplayType : int32_t { Empty, Invalid, Occupied, Constructing };

struct BlockValue {
  int64_t Aid = 0;     // the alliance
  int64_t SvrSeq = 0;  // the server's sequence number; only a higher one changes the block
  DisplayType displayType = DisplayType::Empty;
};

// Who holds the blocks of one server map. Any block is folded into that map; those with a negative coordinate are
// passed over. A block's id is y * BidSizeX + x. The blocks are walked in the order of an Engine::Dictionary, which
// decides the order of the borders and where each of them begins.
class BlockDict {
 public:
  static constexpr int32_t BidSizeX = 340, BidSizeY = 160;
  static constexpr int32_t kFreeSlot = -1;

  // These tell whether a block has changed.
  bool Set(int32_t x, int32_t y, const BlockValue& value);
  bool Remove(int32_t x, int32_t y);
  // A square around the block, clipped to its server map. An even size counts as the next odd one.
  bool SetArea(int32_t x, int32_t y, int32_t size, const BlockValue& value);
  void Clear();

  int32_t Count() const { return static_cast<int32_t>(m_order.size() - m_freeSlots.size()); }
  const BlockValue* Find(int32_t id) const { return m_slots[id] == kFreeSlot ? nullptr : &m_values[id]; }
  const std::vector<int32_t>& Order() const { return m_order; }  // ids, with kFreeSlot where a block was removed

 private:
  static int32_t Coords2Bid(int32_t x, int32_t y) { return y % BidSizeY * BidSizeX + x % BidSizeX; }

  std::vector<BlockValue> m_values = std::vector<BlockValue>(BidSizeX * BidSizeY);
  std::vector<int32_t> m_slots = std::vector<int32_t>(BidSizeX * BidSizeY, kFreeSlot);  // by id, its index in m_order
  std::vector<int32_t> m_order, m_freeSlots;
};

}  // namespace WorldMap
