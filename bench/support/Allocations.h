#pragma once

#include <cstdint>

// How often this thread has called operator new.
int64_t AllocationCount();
