#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/scene/Ref.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;
template <class Class>
class TypeInfo;

enum class PointerButton : int32_t { Left, Right, Middle };

// Where a pointer met something.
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
  int32_t pointerId = -1;  // -1 is the mouse, fingers count from 0
  PointerButton button = PointerButton::Left;
  Vector2 position, pressPosition;  // in pixels from the bottom left
  Vector2 delta;                    // since the last event
  Vector2 scrollDelta;
  bool isDragging = false;
  int32_t clickCount = 0;

  Ref<Node> entered, pressed, dragged;
  std::vector<Ref<Node>> hovered;  // the entered node and all above it
  PointerHit hit, pressHit;

  Camera* PressCamera() const { return pressHit.camera; }
  Camera* EnterCamera() const { return hit.camera; }

  static void Describe(TypeInfo<PointerEvent>& type);
};

}  // namespace Engine
