#pragma once

#include <array>
#include <cstddef>

namespace Engine {

// The memory of one Lua state. Scripts make and drop thousands of small things in each frame, such as vectors, so
// blocks of these sizes are cut from chunks and kept for the next ones. All of it is freed with this object.
class ScriptMemory {
 public:
  ScriptMemory() = default;
  ~ScriptMemory();
  ScriptMemory(const ScriptMemory&) = delete;
  ScriptMemory& operator=(const ScriptMemory&) = delete;

  // Each block is smaller, and so is each text: libraries that scripts reach count in 32 bits, some of them two for a
  // byte.
  static constexpr size_t kLimit = 1 << 30;

  // What Lua calls (lua_Alloc), with the memory as first argument. Null above the limit, and when the system has no
  // memory left.
  static void* Resize(void* memory, void* block, size_t size, size_t newSize);

 private:
  struct Link {
    Link* next;
  };
  static constexpr size_t kUnit = 16, kLargest = 256;

  void* Take(size_t size);
  void GiveBack(void* block, size_t size);
  void* Cut(size_t size);

  std::array<Link*, kLargest / kUnit> m_unused{};  // by size
  Link* m_chunks = nullptr;
  std::byte* m_rest = nullptr;  // of the newest chunk
  size_t m_restSize = 0;
};

}  // namespace Engine
