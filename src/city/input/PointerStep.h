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
  // Where it is now, in pixels from the lower left corner; and where a finger was in the last frame, or a mouse button
  // at its press.
  Engine::Vector2 pos, lastPos;
  // How far it has moved in this frame, or since the press when a drag begins; and since the press.
  Engine::Vector2 delta, totalDelta;
  // The camera through which the press was seen.
  Engine::Ref<Engine::Camera> pressedCam;
  Engine::Ref<Engine::Node> last, current;  // under the pointer in the previous and in this frame
  // The node that was pressed, and the one that is dragged as soon as it moves.
  Engine::Ref<Engine::Node> pressed, dragged;
  // When it was pressed, and when the last click was.
  float pressTime = 0, clickTime = 0;
  // Whether letting go may still be a click.
  ClickNotification clickNotification = ClickNotification::Always;
  bool touchBegan = true;  // a finger that hasn't been processed yet; always true for the mouse
  // It is held down.
  bool pressStarted = false;
  // It has moved far enough for a drag.
  bool dragStarted = false;
  int32_t framesHeld = 0;  // since the press

  static void Describe(Engine::TypeInfo<MouseOrTouch>& type);
};

// What the pointers of one camera share: the events that a step raises besides click and press, and what it leaves
// behind.
struct PointerEvents {
  using NodeEvent = Engine::Listeners<Engine::Node*>;

  // Raised with the node at a second click in short order; raised with the dragged node when the drag begins, and again
  // whenever it comes over another one; raised with the dragged node when the drag ends.
  NodeEvent onDoubleClick, onDragStart, onDragEnd;
  // Raised with the node when the mouse comes over it (true) or leaves it (false). Not while a button is held: its
  // release tells the node under the mouse (true) anew, and one that was left meanwhile hears nothing.
  Engine::Listeners<Engine::Node*, bool> onHover;
  // Raised with the dragged node and the distance of this frame in pixels, at first that since the press.
  Engine::Listeners<Engine::Node*, Engine::Vector2> onDrag;
  // Raised when a drag begins or comes over another node, with the node that was under the pointer before and the
  // dragged one; raised when a drag ends, with the node that was under the pointer before and the dragged one; raised
  // after the end of a drag, unless it is a click, with the node under the pointer and the dragged one.
  Engine::Listeners<Engine::Node*, Engine::Node*> onDragOver, onDragOut, onDrop;
  // Like onClick, onDragStart and onDragEnd, for every camera.
  static inline NodeEvent onAllClick, onAllDragStart, onAllDragEnd;

  // A drag is under way.
  bool isDragging = false;
  // The node that was under the pointer when nothing was held last.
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
