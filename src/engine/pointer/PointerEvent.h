#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;

enum class PointerButton : int32_t { Left, Right, Middle };

// Where a pointer hit something.
struct PointerHit {
  Ref<Node> node;
  Ref<Camera> camera;  // none for canvases that lie over everything
  Vector2 screenPosition;
  Vector3 worldPosition, worldNormal;
  float distance = 0;
  int32_t sortingLayer = 0, sortingOrder = 0;

  static void Describe(TypeInfo<PointerHit>& type);
};

// What handlers learn of a pointer: the mouse, or one finger. It is the same object from the press to the release.
struct PointerEvent {
  int32_t pointerId = -1;  // fingers count from 0; the mouse's buttons are -1, -2 and -3
  PointerButton button = PointerButton::Left;
  Vector2 position, pressPosition;  // in pixels from the bottom left
  Vector2 delta;                    // since the last frame
  float scroll = 0;                 // notches of the wheel, up is positive
  bool isDragging = false;          // from the start of a drag until its end event has run, so also during the click
  bool dragsAtOnce = false;         // the drag begins with the first movement; see DragHandler::OnMayDrag

  // The node under the pointer; the node that got the press and will get the release; the click's target, if a click is
  // still possible; the drag's target, if one begins.
  Ref<Node> entered, pressed, clicked, dragged;
  std::vector<Ref<Node>> hovered;  // the entered node and all above it
  PointerHit hit, pressHit;

  Camera* PressCamera() const { return pressHit.camera; }
  Camera* EnterCamera() const { return hit.camera; }

  static void Describe(TypeInfo<PointerEvent>& type);
};

}  // namespace Engine
