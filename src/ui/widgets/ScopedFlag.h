#pragma once

#include <utility>

namespace Widgets {

// Sets a flag for the length of a scope. Components use it to ignore the echo of their own changes.
class ScopedFlag {
 public:
  explicit ScopedFlag(bool& flag) : m_flag(flag), m_before(std::exchange(flag, true)) {}
  ~ScopedFlag() { m_flag = m_before; }
  ScopedFlag(const ScopedFlag&) = delete;
  ScopedFlag& operator=(const ScopedFlag&) = delete;

 private:
  bool& m_flag;
  bool m_before;
};

}  // namespace Widgets
