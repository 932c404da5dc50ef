#pragma once

#include "engine/values/Error.h"

namespace Engine {

// Counts one level of recursion for the length of a scope. Data may contain itself, or come from outside and be nested
// deeply enough to overflow the stack, so recursive walks hold one of these at each level.
class DepthGuard {
 public:
  static constexpr int kMaxDepth = 100;

  // Throws FormatError at the limit.
  explicit DepthGuard(int& depth) : m_depth(depth) {
    if (m_depth == kMaxDepth) throw FormatError("The value is nested too deeply or contains itself.");
    ++m_depth;
  }
  ~DepthGuard() { --m_depth; }
  DepthGuard(const DepthGuard&) = delete;
  DepthGuard& operator=(const DepthGuard&) = delete;

 private:
  int& m_depth;
};

}  // namespace Engine
