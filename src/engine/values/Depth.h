#pragma once

#include "engine/values/Error.h"

namespace Engine {

// One step deeper for the length of a scope. Data may lie inside itself, or come from outside and lie deeper than the
// program's stack reaches: whoever follows it from call to call counts his steps.
class Deeper {
 public:
  static constexpr int kMost = 100;

  // Throws FormatError at the limit.
  explicit Deeper(int& depth) : m_depth(depth) {
    if (m_depth == kMost) throw FormatError("It lies too deep, or in itself.");
    ++m_depth;
  }
  ~Deeper() { --m_depth; }
  Deeper(const Deeper&) = delete;
  Deeper& operator=(const Deeper&) = delete;

 private:
  int& m_depth;
};

}  // namespace Engine
