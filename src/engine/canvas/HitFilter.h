#pragma once

#include "engine/values/Vectors.h"

namespace Engine {

class Camera;

// A component that can refuse hits of its node and all below: masks, images with holes, guides that let one area
// through.
class HitFilter {
 public:
  // The point is in pixels; the camera is the canvas's.
  virtual bool AcceptsHit(Vector2 screenPoint, Camera* camera) = 0;

 protected:
  ~HitFilter() = default;
};

}  // namespace Engine
