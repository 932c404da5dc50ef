/*
 * Replaces the program's operator new and delete by malloc and free and counts the calls of new
 * for each thread, so that a caller can subtract two readings.
 */
#include "support/Allocations.h"

#include <cstdlib>
#include <new>

namespace {
thread_local int64_t allocations = 0;
}

int64_t AllocationCount() {
  return allocations;
}

// The library's array and nothrow forms call these.
void* operator new(size_t size) {
  ++allocations;
  // malloc(0) may return null, which would look like a failure here.
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
  std::free(memory);
}
