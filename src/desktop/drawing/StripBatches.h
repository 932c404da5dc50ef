#pragma once

#include <optional>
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

// The viewer to whom a strip turns its face.
struct StripView {
  Engine::Vector3 direction;             // of the view, unless there is an eye
  std::optional<Engine::Vector3> eye{};  // where the view comes from in perspective
  Engine::Vector3 At(Engine::Vector3 point) const { return eye ? point - *eye : direction; }
};

// A band through the points that turns its face to the viewer and is equally wide everywhere. The texture is stretched
// over its length. The points of a closed one end with the first.
void AddStrip(const Engine::StripRenderer& strip, std::span<const StripPoint> points, bool isClosed,
              const StripView& view, const Look& look, BatchList& list);

}  // namespace Desktop
