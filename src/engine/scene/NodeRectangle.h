#pragma once

#include "engine/values/Vectors.h"

namespace Engine {

// What a node on a canvas has beside its placement: how it hangs in its parent's rectangle. The canvas computes with it.
struct NodeRectangle {
  Vector2 anchorMin{0.5f, 0.5f};
  Vector2 anchorMax{0.5f, 0.5f};
  Vector2 pivot{0.5f, 0.5f};
  Vector2 anchoredPosition;     // from the anchors to the pivot
  Vector2 sizeDelta{100, 100};  // what the size has beyond the distance of the anchors
};

}  // namespace Engine
