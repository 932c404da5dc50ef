/*
 * Times a press on an icon and hands pointer events on to what lies beneath it. A press starts a
 * countdown that OnFrame runs down to the callback, unless a release or disabling ends it first.
 * Down, up and click also go through PassOn, which runs them on the first suitable hit.
 */
#include "ui/widgets/pictures/MVUIIconDebugEvent.h"

#include "engine/device/Clock.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/Node.h"
#include "ui/widgets/ScopedFlag.h"

void MVUIIconDebugEvent::OnPointerDown(Engine::PointerEvent& event) {
  m_pressCD = triggerTime;
  PassOn(Engine::PointerKind::Down, event);
}

void MVUIIconDebugEvent::OnPointerUp(Engine::PointerEvent& event) {
  m_pressCD.reset();
  PassOn(Engine::PointerKind::Up, event);
  // The handler beneath may have destroyed this component, for instance by closing its window.
  if (!IsDestroyed()) cancelCallback(&GetNode());
}

void MVUIIconDebugEvent::OnPointerClick(Engine::PointerEvent& event) {
  PassOn(Engine::PointerKind::Click, event);
}

void MVUIIconDebugEvent::OnFrame() {
  // With 0.5 seconds and frames of 0.2 it goes 0.3, 0.1, -0.1 and fires in the third frame.
  if (!m_pressCD || (*m_pressCD -= Engine::Clock::Delta()) > 0) return;
  m_pressCD.reset();
  callback(&GetNode());
}

void MVUIIconDebugEvent::PassOn(Engine::PointerKind kind, Engine::PointerEvent& event) {
  // The event may come back here from the node it is run on; the flag ends such a loop.
  if (m_eventPassing) return;
  const Widgets::ScopedFlag passing(m_eventPassing);
  for (const Engine::PointerHit& hit : Engine::Pointers::HitsAt(event.position)) {
    // "bg_empty_btn" is the backdrop that closes a window.
    if (hit.node == &GetNode() || hit.node.IsSame(event.hit.node) || hit.node->Name() == "bg_empty_btn") continue;
    Engine::RunEvent(hit.node, kind, event);
    return;
  }
}
