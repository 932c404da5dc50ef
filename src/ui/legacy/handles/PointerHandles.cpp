/*
 * Turns canvas pointer events into callbacks, and hands events on to other nodes. Both classes
 * guard against an event coming back to them while they pass it on.
 */
#include "ui/legacy/handles/PointerHandles.h"

#include <algorithm>
#include <vector>

#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/FreshState.h"
#include "ui/widgets/ScopedFlag.h"

using Engine::Node;
using Engine::PointerEvent;
using Engine::PointerKind;

void OnUIEventHandle::OnPointerDown(PointerEvent& event) {
  // Only a new press clears this, not the end of the drag, so a click that follows the drag's end
  // is still ignored.
  _isDragging = false;
  onPress(&GetNode(), true);
  PassThrough(PointerKind::Down, event);
}

void OnUIEventHandle::OnPointerUp(PointerEvent& event) {
  onPress(&GetNode(), false);
  PassThrough(PointerKind::Up, event);
}

void OnUIEventHandle::OnPointerClick(PointerEvent& event) {
  if (_isDragging) return;
  onClick(&GetNode());
  PassThrough(PointerKind::Click, event);
}

void OnUIEventHandle::OnBeginDrag(PointerEvent& event) {
  _isDragging = true;
  onDragStart(&GetNode());
  PassThrough(PointerKind::BeginDrag, event);
}

void OnUIEventHandle::OnDrag(PointerEvent& event) {
  onDrag(&GetNode(), event.delta);
  PassThrough(PointerKind::Drag, event);
}

void OnUIEventHandle::OnEndDrag(PointerEvent& event) {
  onDragEnd(&GetNode());
  PassThrough(PointerKind::EndDrag, event);
}

// Each node hears the event once: a handle that gets it this way doesn't pass it on again.
void OnUIEventHandle::PassThrough(PointerKind kind, PointerEvent& event) const {
  struct State {
    bool isPassing = false;
  };
  // The flag is shared by all handles. One of its own for each wouldn't keep a second handle under
  // the pointer from passing the event on as well.
  bool& isPassing = Engine::FreshState<State>().isPassing;
  if (!eventThrough || isPassing) return;
  const Widgets::ScopedFlag passing(isPassing);

  // This node and the one that was hit start on the list, so neither gets the event again.
  std::vector<const Node*> told = {&GetNode(), event.hit.node};
  for (const Engine::PointerHit& hit : Engine::Pointers::HitsAt(event.position)) {
    if (std::ranges::count(told, hit.node.Get()) > 0) continue;
    told.push_back(hit.node);
    Engine::RunEvent(hit.node, kind, event);
  }
}

void MVUIPassScrollEvent::Pass(PointerKind kind, PointerEvent& event) {
  // A scroll view on this very node hears the event by itself.
  if (m_isPassing || scrollObject.Get() == &GetNode()) return;
  // If A and B name each other, A passes to B, B passes back to A, and A stops there.
  const Widgets::ScopedFlag passing(m_isPassing);
  Engine::RunEvent(scrollObject, kind, event);
}
