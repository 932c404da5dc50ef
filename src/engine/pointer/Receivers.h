#pragma once

#include <vector>

#include "engine/pointer/ScreenHits.h"
#include "engine/scene/Component.h"

namespace Engine {

class Canvas;

// Beside a camera: lets pointers hit the colliders that the camera sees and whose layers are in its event mask.
class ColliderReceiver final : public Component, public CameraReceiver {
 public:
  static void Describe(TypeInfo<ColliderReceiver>& type);
  ColliderReceiver();

  // Nearest first.
  void AddHits(const CameraView& view, Vector2 screenPoint, std::vector<ScreenHit>& hits) const override;
};

// Beside a canvas: lets pointers hit the graphics that it shows. Canvases below it with a sorting of their own need one
// of their own.
class CanvasReceiver final : public Component {
 public:
  static void Describe(TypeInfo<CanvasReceiver>& type);
  CanvasReceiver();

  bool ignoresReversed = true;  // graphics seen from behind

  // The graphics that a canvas draws and that have a receiver, those drawn last first.
  static void AddHits(Canvas& canvas, Vector2 screenPoint, std::vector<ScreenHit>& hits);
};

}  // namespace Engine
