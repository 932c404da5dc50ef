#pragma once

#include "engine/values/Vectors.h"

namespace Engine {

class Camera;

// A component that can refuse hits of its node and all below: masks, pictures with holes, guides that let one place through.
class HitFilter {
 public:
  // The point is in pixels; the camera is the canvas's.
  virtual bool AcceptsHit(Vector2 screenPoint, Camera* camera) = 0;

 protected:
  ~HitFilter() = default;
};

}  // namespace Engine
