/*
 * Sends one long, repeatable sequence of random allocations, resizes and frees through
 * ScriptMemory::Resize. Each block is filled with its own mark, so a write from a neighbour or a
 * bad copy shows as a wrong byte when that block is next resized.
 */
#include "engine/script/ScriptMemory.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <span>
#include <vector>

using namespace Engine;

// Blocks of all sizes grow, shrink and end in any order, and none writes into another.
TEST(ScriptMemoryTest, BlocksKeepWhatIsInThem) {
  struct Block {
    void* place = nullptr;
    size_t size = 0;
    uint8_t mark = 0;
    std::span<uint8_t> Bytes() const { return {static_cast<uint8_t*>(place), size}; }
  };
  ScriptMemory memory;
  std::mt19937 random(7);
  std::vector<Block> blocks(500);
  for (int i = 0; i < 100'000; ++i) {
    Block& block = blocks[random() % blocks.size()];
    // At least a quarter of the sizes are 0, which frees the block and must give null.
    const size_t newSize = random() % 4 == 0 ? 0 : random() % 400;
    block.place = ScriptMemory::Resize(&memory, block.place, block.size, newSize);
    ASSERT_EQ(block.place == nullptr, newSize == 0);
    ASSERT_EQ(reinterpret_cast<uintptr_t>(block.place) % alignof(std::max_align_t), 0u);
    // A resize keeps the smaller of both sizes: from 100 to 300 bytes the first 100 are compared,
    // from 300 to 100 also 100.
    const auto kept = std::span(static_cast<const uint8_t*>(block.place), std::min(block.size, newSize));
    ASSERT_TRUE(std::ranges::all_of(kept, [&](uint8_t byte) { return byte == block.mark; })) << i;
    block.size = newSize;
    block.mark = static_cast<uint8_t>(i);
    std::ranges::fill(block.Bytes(), block.mark);
  }
  for (const Block& block : blocks) ScriptMemory::Resize(&memory, block.place, block.size, 0);
}
