#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;

// The button of a mouse. A finger counts as the left one.
enum class PointerButton : int32_t { Left, Right, Middle };

// Where a pointer hit something.
struct PointerHit {
  // What was hit, and the camera that shows it.
  Ref<Node> node;
  Ref<Camera> camera;  // none for canvases that lie over everything
  // The point on the screen, in pixels from the lower left corner.
  Vector2 screenPosition;
  // Where that is in the world, and the direction at right angles to the surface there.
  Vector3 worldPosition, worldNormal;
  // How far it is from the camera; for a collider, from the camera's near plane.
  float distance = 0;
  // The sorting layer of its canvas or renderer, and the order in that layer.
  int32_t sortingLayer = 0, sortingOrder = 0;

  static void Describe(TypeInfo<PointerHit>& type);
};

// What handlers learn of a pointer: a button of the mouse, or one finger. It is the same object from the press to
// the release; who keeps it longer sees how it ended.
struct PointerEvent : std::enable_shared_from_this<PointerEvent> {
  // Fingers count from 0, and on the desktop the left mouse button is one. The hovering mouse is -1, its right and
  // middle button are -2 and -3.
  int32_t pointerId = -1;
  // The mouse button; a finger counts as the left one.
  PointerButton button = PointerButton::Left;
  Vector2 position, pressPosition;  // in pixels from the bottom left
  Vector2 delta;                    // since the last frame
  float scroll = 0;                 // notches of the wheel, up is positive
  bool isDragging = false;          // from the start of a drag until its end event has run, so also during the click
  bool dragsAtOnce = false;         // the drag begins with the first movement; a handler of the press may set it

  // The node under the pointer, in an exit event still the one that it leaves; the node that got the press and will get
  // the release; the click's target, if a click is still possible; the drag's target, if one begins.
  Ref<Node> entered, pressed, clicked, dragged;
  std::vector<Ref<Node>> hovered;  // the entered node and all above it
  Ref<Node> clickArea;             // see Presses::Keep
  enum class Stage : uint8_t { Held, Released, Decided };
  Stage stage = Stage::Held;  // Released until its click begins or is lost
  // Where the pointer is now, and where it was pressed.
  PointerHit hit, pressHit;

  // The camera that shows the node that was pressed.
  Camera* PressCamera() const { return pressHit.camera; }
  // The camera that shows the node under the pointer.
  Camera* EnterCamera() const { return hit.camera; }

  static void Describe(TypeInfo<PointerEvent>& type);
};

}  // namespace Engine
