#pragma once

#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/PointerKind.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// Tells callbacks what pointers do to its node, on a screen of the older kit or on a canvas. On a canvas it can also
// pass each event on to all else that lies under the pointer.
class OnUIEventHandle final : public Engine::Component,
                              public Engine::PointerDownHandler,
                              public Engine::PointerUpHandler,
                              public Engine::PointerClickHandler,
                              public Engine::BeginDragHandler,
                              public Engine::DragHandler,
                              public Engine::EndDragHandler {
 public:
  using VoidDelegate = Engine::Callback<void(Engine::Node*)>;
  using BoolDelegate = Engine::Callback<void(Engine::Node*, bool isOn)>;
  using FloatDelegate = Engine::Callback<void(Engine::Node*, float delta)>;
  using VectorDelegate = Engine::Callback<void(Engine::Node*, Engine::Vector2 delta)>;
  using ObjectDelegate = Engine::Callback<void(Engine::Node*, Engine::Node* other)>;

  static void Describe(Engine::TypeInfo<OnUIEventHandle>& type);

  // Not after a drag.
  VoidDelegate onClick;
  // When a pressed pointer begins to move.
  VoidDelegate onDragStart;
  // When that pointer goes up.
  VoidDelegate onDragEnd;
  // With true at the press and false at its end.
  BoolDelegate onPress;
  // With the movement since the last time, in pixels.
  VectorDelegate onDrag;
  // Only in the older kit: the mouse wheel, in notches.
  FloatDelegate onScroll;
  // Only in the older kit: the pointer drags the second node onto this one.
  ObjectDelegate onDragOver;
  // Only in the older kit: the pointer drags the second node off this one, or lets go of it here.
  ObjectDelegate onDragOut;
  // On a canvas, all else that lies under the pointer gets the events, too.
  bool eventThrough = false;

  // Switches `eventThrough` on.
  void OpenEventThrough() { eventThrough = true; }
  // Switches `eventThrough` off.
  void CloseEventThrough() { eventThrough = false; }

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnPointerClick(Engine::PointerEvent& event) override;  // ignored after a drag
  void OnBeginDrag(Engine::PointerEvent& event) override;
  void OnDrag(Engine::PointerEvent& event) override;
  void OnEndDrag(Engine::PointerEvent& event) override;

 private:
  void PassThrough(Engine::PointerKind kind, Engine::PointerEvent& event) const;

  bool _isDragging = false;  // a drag has begun since the last press
};

// Hands the drags that begin on its node to a scroll view, which would not hear of them beside another drag handler.
class MVUIPassScrollEvent final : public Engine::Component,
                                  public Engine::BeginDragHandler,
                                  public Engine::DragHandler,
                                  public Engine::EndDragHandler {
 public:
  static void Describe(Engine::TypeInfo<MVUIPassScrollEvent>& type);

  // The scroll view.
  Engine::Ref<Engine::Node> scrollObject;

  void OnBeginDrag(Engine::PointerEvent& event) override { Pass(Engine::PointerKind::BeginDrag, event); }
  void OnDrag(Engine::PointerEvent& event) override { Pass(Engine::PointerKind::Drag, event); }
  void OnEndDrag(Engine::PointerEvent& event) override { Pass(Engine::PointerKind::EndDrag, event); }

 private:
  void Pass(Engine::PointerKind kind, Engine::PointerEvent& event);

  bool m_isPassing = false;  // two of them may name each other
};
