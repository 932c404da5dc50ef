#pragma once

#include "engine/values/Vectors.h"

namespace Widgets {

// A component that shows its content through a viewport as large as its RenderContainer: the older scroll view. Each
// layout pass tells it where that lies, in the world.
class ViewPortOwner {
 public:
  virtual void UpdateViewPort(Engine::Vector3 topLeft, Engine::Vector3 bottomRight) = 0;

 protected:
  ~ViewPortOwner() = default;
};

}  // namespace Widgets
