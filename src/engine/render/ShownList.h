#pragma once

#include <span>
#include <vector>

#include "engine/render/Drawable.h"

namespace Engine {

// What one camera shows at a moment, from back to front. The window draws this list, and taps follow the same places.
class ShownList {
 public:
  struct Thing {
    DrawPlace place;
    Drawable* drawable;
  };

  explicit ShownList(const Camera& camera);
  ~ShownList();
  ShownList(const ShownList&) = delete;
  ShownList& operator=(const ShownList&) = delete;

  std::span<const Thing> All() const { return m_things; }
  std::span<const Thing> Opaque() const { return All().first(m_opaqueCount); }
  std::span<const Thing> Transparent() const { return All().subspan(m_opaqueCount); }

 private:
  std::vector<Thing> m_things;  // from the pool: it may be large, and is made for each camera and frame
  size_t m_opaqueCount = 0;
};

}  // namespace Engine
