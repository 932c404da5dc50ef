/*
 * Follows one press from touch to release and turns taps and holds into messages. BeginHold stores
 * the finger, place and time; OnFrame then watches for the long press, the drag and a lost finger,
 * and WaitForRelease watches the finger while the node is hidden. HandleClick and HandlePress look
 * up the route from the node to its window or scene and send the key over the bus or to the script
 * callbacks. Callbacks may destroy the node, so its state is tested again after several of them.
 */
#include "ui/widgets/pointer/MVUIEvent.h"

#include <algorithm>

#include "core/bus/MsgManager.h"
#include "engine/device/Clock.h"
#include "engine/device/Input.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Routine.h"
#include "ui/root/events/EventRoute.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/windows/MVUIWindow.h"
#include "ui/widgets/windows/ViewBase.h"

using Engine::Node;
using UiRoot::EventRoute;

namespace {

struct EventScriptCallbacks {
  MVUIEvent::ClickFunction clickCallback;
  MVUIEvent::PressFunction pressAction;
};

EventScriptCallbacks& ScriptCallbacks() {
  return Engine::FreshState<EventScriptCallbacks>();
}

bool EndsAtScriptWindow(const EventRoute& route) {
  return route.stopNode->Get<ViewBaseLua>();
}

}  // namespace

MVUIEvent& MVUIEvent::Bind(Node& node) {
  return *node.GetOrAdd<MVUIEvent>();
}

void MVUIEvent::SetClickCallback(ClickFunction callback) {
  ScriptCallbacks().clickCallback = std::move(callback);
}

void MVUIEvent::SetPressCallback(PressFunction callback) {
  ScriptCallbacks().pressAction = std::move(callback);
}

bool MVUIEvent::IsTouchScreen() {
  return !Engine::Input::Touches().empty();
}

Engine::Vector3 MVUIEvent::GetCurrentPosition() {
  return MVUIUtils::GetLastTouchPos();
}

void MVUIEvent::OnPointerDown(Engine::PointerEvent& event) {
  // A second finger is refused only while the first still holds the node. If the first was lost,
  // or a script began the hold, the new finger takes over.
  const bool isHeldByOther = m_bDown && m_finger && *m_finger != event.pointerId && IsHeld();
  if (!isHeldByOther) BeginHold(event.pointerId);
}

void MVUIEvent::OnPointerUp(Engine::PointerEvent& event) {
  if (!m_finger || *m_finger == event.pointerId) PointerUp();
}

void MVUIEvent::BeginHold(std::optional<int32_t> finger) {
  m_bDown = true;
  m_finger = finger;
  m_downPos = m_touchPos = GetCurrentPosition();
  m_timePressStarted = Engine::Clock::PreciseTime();
  m_longPressTriggered = false;
  onDown(&GetNode());
  // onDown may have destroyed the node.
  if (!IsDestroyed() && ScriptCallbacks().pressAction) HandlePress(false);
}

void MVUIEvent::PointerUp() {
  m_upPos = GetCurrentPosition();  // the click comes before a hold that outlasts this
  // With compatibleScrollParent the hold goes on here, and OnFrame or WaitForRelease ends it once
  // the finger is gone.
  if (!compatibleScrollParent) Release();
}

void MVUIEvent::Release() {
  // Cleared before the callbacks, so that an EndHold from inside them doesn't release a second
  // time.
  m_bDown = false;
  m_upPos = GetCurrentPosition();
  onUp(&GetNode());
  if (!IsDestroyed()) onRelease(&GetNode());
}

void MVUIEvent::EndHold() {
  if (m_bDown) Release();
}

bool MVUIEvent::IsHeld() const {
  // A hold that a script began has no finger to look for, so it counts as held until something
  // ends it.
  if (!m_finger) return true;
  const Engine::PointerEvent* finger = Engine::Pointers::Find(*m_finger);
  // Normally the pointer must still name this node as pressed. With compatibleScrollParent it is
  // enough that the pointer exists.
  return finger && (compatibleScrollParent || finger->pressed == &GetNode());
}

Engine::Vector3 MVUIEvent::HoldPosition() const {
  const Engine::PointerEvent* finger = m_finger ? Engine::Pointers::Find(*m_finger) : nullptr;
  return finger ? Engine::Vector3(finger->position) : FingerOn(GetNode());
}

// A hidden node hears of no pointer.
void MVUIEvent::OnDisabled() {
  if (m_bDown && m_finger) StartRoutine(WaitForRelease(), RoutineOptions::KeepWhileHidden);
}

Engine::Routine MVUIEvent::WaitForRelease() {
  while (m_bDown && IsHeld()) {
    co_await Engine::NextFrame();
    // The node is shown again, so the hold goes on and OnFrame takes over the watch.
    if (IsActiveAndEnabled()) co_return;
  }
  if (m_bDown) Release();
}

void MVUIEvent::PointerClick() {
  // Both sides are squared: at the default limit of 100 a move of 6 by 8 pixels gives 100 and
  // still taps, while 8 by 8 gives 128 and doesn't.
  const bool wasDragged = Engine::Vector2(m_upPos - m_downPos).SquaredLength() > m_ignoreClickDistance;
  if (!(m_bIgnoreClickIfDrag && wasDragged)) HandleClick();
}

void MVUIEvent::OnClick() {
  if (IsEnabled()) HandleClick();
}

void MVUIEvent::OnPress(bool pressed) {
  if (IsEnabled() && pressed) HandlePress(true);
}

void MVUIEvent::OnFrame() {
  if (!m_bDown) return;
  if (!IsHeld()) return Release();  // it went up in a frame that the node began hidden
  // Under a hidden window neither long press nor drag is reported, but the hold itself lasts.
  if (const Node* window = UiRoot::WindowOf(GetNode()); window && MVUIWindow::IsHiddenByLayer(*window)) return;
  if (!m_longPressTriggered && Engine::Clock::PreciseTime() - m_timePressStarted > timePressDuration) {
    // Set before the call, so that each hold reports its long press once.
    m_longPressTriggered = true;
    HandlePress(true);
    if (IsDestroyed()) return;
  }
  if (!IsTouchScreen()) {
    m_bDown = false;
    // Only here does the release need sending: without compatibleScrollParent the pointer-up sends
    // it, even after m_bDown is cleared.
    if (compatibleScrollParent) Release();
  } else if (const Engine::Vector3 delta = HoldPosition() - m_touchPos; onDrag && delta.SquaredLength() > 0) {
    // The next distance counts from here: a finger at 100, 104 and 109 reports 4 and then 5.
    m_touchPos = HoldPosition();
    onDrag(&GetNode(), Engine::Vector2(delta));
  }
}

Engine::Vector3 MVUIEvent::FingerOn(const Node& node) {
  for (const auto& [id, pointer] : Engine::Pointers::All()) {
    const Node* pressed = pointer ? pointer->pressHit.node : nullptr;  // scripts may have stored nil
    if (id >= 0 && pressed && pressed->IsBelow(node)) return pointer->position;
  }
  return GetCurrentPosition();
}

bool MVUIEvent::IsHoldIn(const Node& node) {
  return std::ranges::any_of(Engine::Pointers::All(), [&](const auto& entry) {
    const auto& [id, pointer] = entry;
    const Node* pressed = pointer ? pointer->pressHit.node : nullptr;
    const MVUIEvent* event = pressed && pressed->IsBelow(node) ? pressed->GetAbove<MVUIEvent>(true) : nullptr;
    // The search upwards may find an event above `node`, whose hold doesn't count. The pointer
    // must also be the one that holds, as a second finger on the same node only taps.
    return event && event->GetNode().IsBelow(node) && event->m_bDown && event->m_finger == id && event->IsHeld();
  });
}

void MVUIEvent::HandleClick() {
  Node& node = GetNode();
  onClick(&node);
  // onClick may have destroyed the node, and the route starts from it.
  if (node.IsDestroyed()) return;
  const std::optional<EventRoute> route = UiRoot::FindEventRoute(node, {.stopsAtMsgPlugin = true});
  if (!route) return;
  const bool isNativeWindow = route->stop == EventRoute::Stop::Window && !EndsAtScriptWindow(*route);
  onUp(&node);

  const std::string action = "action_" + node.Name();
  if (isNativeWindow) {
    MsgManager::Broadcast(route->Key(action), route->parameters);
  } else {
    const bool keepsBrackets = route->stop == EventRoute::Stop::MsgPlugin;
    ScriptCallbacks().clickCallback(keepsBrackets ? route->Key(action) : route->StrippedKey(action), &node, clickDelay,
                                    clickSound);
  }
  MVUIManager::hasEventCurFrame = true;
}

void MVUIEvent::HandlePress(bool pressed) {
  Node& node = GetNode();
  const std::optional<EventRoute> route = UiRoot::FindEventRoute(node, {.logsRepeatedKey = true});
  if (!route) return;
  const std::string action = "action_press_" + node.Name();
  // A tap goes on the bus only for a native window; a press goes there for each route that doesn't
  // end at a script window.
  if (EndsAtScriptWindow(*route)) {
    ScriptCallbacks().pressAction(route->StrippedKey(action), &node, pressed);
  } else {
    MsgManager::Broadcast(route->Key(action), route->parameters);
  }
}
