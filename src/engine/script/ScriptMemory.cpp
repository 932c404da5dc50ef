/*
 * Acts as the allocator of a Lua state: blocks of up to 256 bytes come from free lists, one for
 * each multiple of 16, and larger ones from malloc. Lua hands back a block's size with it, and
 * that size alone tells where the block belongs.
 */
#include "engine/script/ScriptMemory.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

namespace Engine {

ScriptMemory::~ScriptMemory() {
  while (m_chunks) std::free(std::exchange(m_chunks, m_chunks->next));
}

void* ScriptMemory::Resize(void* memory, void* block, size_t size, size_t newSize) {
#ifdef DEBUG_CHECKS
  constexpr size_t kLargestKept = 0;  // the sanitizers watch each block
#else
  constexpr size_t kLargestKept = kLargest;
#endif
  ScriptMemory& own = *static_cast<ScriptMemory*>(memory);
  const auto isKept = [](size_t bytes) { return bytes <= kLargestKept; };
  const auto make = [&] { return isKept(newSize) ? own.Take(newSize) : std::malloc(newSize); };
  const auto drop = [&] { isKept(size) ? own.GiveBack(block, size) : std::free(block); };

  if (newSize >= kLimit) return nullptr;
  if (!block) return newSize == 0 ? nullptr : make();  // the size is something else then
  if (newSize == 0) {
    drop();
    return nullptr;
  }
  if (!isKept(size) && !isKept(newSize)) return std::realloc(block, newSize);
  void* const moved = make();
  if (!moved) return nullptr;
  std::memcpy(moved, block, std::min(size, newSize));
  drop();
  return moved;
}

// Sizes 1 to 16 use list 0, and 17 to 32 list 1. Size 0 would wrap around, so Resize handles it
// before.
void* ScriptMemory::Take(size_t size) {
  Link*& unused = m_unused[(size - 1) / kUnit];
  return unused ? std::exchange(unused, unused->next) : Cut((size + kUnit - 1) / kUnit * kUnit);
}

// The link is written into the unused block itself.
void ScriptMemory::GiveBack(void* block, size_t size) {
  Link*& unused = m_unused[(size - 1) / kUnit];
  unused = new (block) Link{unused};
}

void* ScriptMemory::Cut(size_t size) {
  constexpr size_t kChunkSize = 64 * 1024;
  if (m_restSize < size) {
    void* const chunk = std::malloc(kChunkSize);
    if (!chunk) return nullptr;
    m_chunks = new (chunk) Link{m_chunks};
    // The chunk's first unit holds its link, which keeps blocks at multiples of 16.
    m_rest = static_cast<std::byte*>(chunk) + kUnit;
    m_restSize = kChunkSize - kUnit;
  }
  m_restSize -= size;
  return std::exchange(m_rest, m_rest + size);
}

}  // namespace Engine
