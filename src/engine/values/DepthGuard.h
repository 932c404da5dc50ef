#pragma once

#include "engine/values/Error.h"

namespace Engine {

// One step deeper for the length of a scope. Data may lie inside itself, or come from outside and lie deeper than the
// program's stack reaches: whoever follows it from call to call counts his steps.
class DepthGuard {
 public:
  static constexpr int kMaxDepth = 100;

  // Throws FormatError at the limit.
  explicit DepthGuard(int& depth) : m_depth(depth) {
    if (m_depth == kMaxDepth) throw FormatError("It lies too deep, or in itself.");
    ++m_depth;
  }
  ~DepthGuard() { --m_depth; }
  DepthGuard(const DepthGuard&) = delete;
  DepthGuard& operator=(const DepthGuard&) = delete;

 private:
  int& m_depth;
};

}  // namespace Engine
