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

enum class ControlScheme : int32_t { Mouse, Touch, Controller };
enum class ClickNotification : int32_t { None, Always, BasedOnDelta };  // whether a release may still be a click
void Describe(Engine::EnumDescription<ControlScheme>& type);
void Describe(Engine::EnumDescription<ClickNotification>& type);

// One mouse button or finger. Positions are pixels, times are real seconds.
struct MouseOrTouch {
  Engine::Vector2 pos, lastPos;
  Engine::Vector2 delta, totalDelta;  // in this frame, and since the press
  Engine::Ref<Engine::Camera> pressedCam;
  Engine::Ref<Engine::Node> last, current;  // under the pointer in the previous and in this frame
  Engine::Ref<Engine::Node> pressed, dragged;
  float pressTime = 0, clickTime = 0;
  ClickNotification clickNotification = ClickNotification::Always;
  bool touchBegan = true;  // it hasn't been processed yet
  bool pressStarted = false, dragStarted = false;

  static void Describe(Engine::TypeInfo<MouseOrTouch>& type);
};

// What the pointers of one camera share: the events that a step raises besides click and press, and what it leaves behind.
struct PointerEvents {
  using NodeEvent = Engine::Listeners<Engine::Node*>;

  NodeEvent onDoubleClick, onDragStart, onDragEnd;
  Engine::Listeners<Engine::Node*, bool> onHover;
  Engine::Listeners<Engine::Node*, Engine::Vector2> onDrag;
  Engine::Listeners<Engine::Node*, Engine::Node*> onDragOver, onDragOut, onDrop;  // with the dragged node second
  static inline NodeEvent onAllClick, onAllDragStart, onAllDragEnd;               // of every camera

  bool isDragging = false;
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
