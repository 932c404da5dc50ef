#pragma once

#include <cstdint>
#include <optional>

namespace Engine {

// The one pointer that moves a control: the first that comes, until it is released. Other fingers on the same control
// would make it jump between them, so they are ignored meanwhile.
class FollowedPointer {
 public:
  // Follows this pointer unless there is one already. Returns whether it is the one that is followed.
  bool Take(int32_t id) {
    if (!m_id) m_id = id;
    return Is(id);
  }
  bool Is(int32_t id) const { return m_id == id; }
  // Returns whether it was the one that was followed.
  bool Release(int32_t id) {
    const bool wasFollowed = Is(id);
    if (wasFollowed) m_id.reset();
    return wasFollowed;
  }
  std::optional<int32_t> Id() const { return m_id; }

 private:
  std::optional<int32_t> m_id;
};

}  // namespace Engine
