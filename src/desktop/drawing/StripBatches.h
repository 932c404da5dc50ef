#pragma once

#include <span>

#include "desktop/drawing/BatchList.h"

namespace Engine {
class StripRenderer;
}

namespace Desktop {

struct StripPoint {
  Engine::Vector3 position;  // in the world
  float place = 0;           // along the strip, from 0 to 1: it picks the colour and the part of the texture
};

// A band through the points that turns its face to the camera and is equally wide everywhere. The texture is stretched
// over its length. The points of a closed one end with the first.
void AddStrip(const Engine::StripRenderer& strip, std::span<const StripPoint> points, bool isClosed,
              Engine::Vector3 view, const Look& look, BatchList& list);

}  // namespace Desktop
