#pragma once

#include <span>

#include "desktop/drawing/BatchList.h"

namespace Engine {
class StripRenderer;
}

namespace Desktop {

// A band through the points that turns its face to the camera and is equally wide everywhere. The texture is stretched
// over its length. The points of a closed one end with the first.
void AddStrip(const Engine::StripRenderer& strip, std::span<const Engine::Vector3> points, bool isClosed,
              Engine::Vector3 view, const Look& look, BatchList& list);

}  // namespace Desktop
