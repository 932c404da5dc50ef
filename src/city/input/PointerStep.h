#pragma once

#include "engine/scene/Ref.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Camera;
class Node;
}  // namespace Engine

namespace City {

// By what the player moves the camera.
enum class ControlScheme : int32_t { Mouse, Touch, Controller };
enum class ClickNotification : int32_t { None, Always, BasedOnDelta };  // whether a release may still be a click
void Describe(Engine::EnumDescription<ControlScheme>& type);
void Describe(Engine::EnumDescription<ClickNotification>& type);

// One mouse button or finger. Positions are pixels, times are real seconds.
struct MouseOrTouch {
  // Where it is now and was in the last frame, in pixels from the lower left corner.
  Engine::Vector2 pos, lastPos;
  Engine::Vector2 delta, totalDelta;  // in this frame, and since the press
  // The camera through which the press was seen.
  Engine::Ref<Engine::Camera> pressedCam;
  Engine::Ref<Engine::Node> last, current;  // under the pointer in the previous and in this frame
  // The node that was pressed, and the one that is dragged.
  Engine::Ref<Engine::Node> pressed, dragged;
  // When it was pressed, and when the last click was.
  float pressTime = 0, clickTime = 0;
  // Whether letting go may still be a click.
  ClickNotification clickNotification = ClickNotification::Always;
  bool touchBegan = true;  // it hasn't been processed yet
  // It is held down.
  bool pressStarted = false;
  // It has moved far enough for a drag.
  bool dragStarted = false;

  static void Describe(Engine::TypeInfo<MouseOrTouch>& type);
};

// What the pointers of one camera share: the events that a step raises besides click and press, and what it leaves
// behind.
struct PointerEvents {
  using NodeEvent = Engine::Listeners<Engine::Node*>;

  // Raised with the node: at a second click in short order, when a drag begins on it, and when that ends.
  NodeEvent onDoubleClick, onDragStart, onDragEnd;
  // Raised with the node when the pointer comes over it (true) or leaves it (false).
  Engine::Listeners<Engine::Node*, bool> onHover;
  // Raised with the dragged node and the distance of this frame in pixels.
  Engine::Listeners<Engine::Node*, Engine::Vector2> onDrag;
  // Raised with the node under the pointer and the dragged one: when the drag comes over it, leaves it, and ends there.
  Engine::Listeners<Engine::Node*, Engine::Node*> onDragOver, onDragOut, onDrop;
  // Like onClick, onDragStart and onDragEnd, for every camera.
  static inline NodeEvent onAllClick, onAllDragStart, onAllDragEnd;

  // A drag is under way.
  bool isDragging = false;
  // The node under the pointer.
  Engine::Ref<Engine::Node> mHover;
};

// One frame of one pointer: turns its press, movement and release into events. It reads no input and no clock.
// A listener may destroy any node, and its error is logged.
struct PointerStep {
  MouseOrTouch& pointer;
  PointerEvents& events;
  const PointerEvents::NodeEvent& onClick;
  const Engine::Listeners<Engine::Node*, bool>& onPress;
  ControlScheme scheme;
  float dragThreshold, clickThreshold;  // pixels
  bool mayStartDrag;
  float now;

  void Run(bool isPressed, bool isReleased);

 private:
  void Press();
  void Move();
  void RaiseDragStart();
  void Release();
  void ClickOrDrop();
  bool HasMovedMoreThan(float pixels) const { return pointer.totalDelta.SquaredLength() > pixels * pixels; }
};

}  // namespace City
