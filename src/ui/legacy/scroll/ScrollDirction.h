#pragma once

#include <cstdint>

// The axis of the older scroll views. MVUIScrollView numbers its directions differently: never cast one to the other.
enum class ScrollDirction : int32_t { Horizontal, Vertical, None, Both };
