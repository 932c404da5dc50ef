/*
 * Turns clicks, presses and drags on a node into an action key made of a prefix and the node's
 * name, and sends it on. FindEventRoute gives the way from the node; without a route nothing is
 * sent. The route then decides between the script callback and the message bus, except for drags,
 * which go to both. The callbacks are shared by all handles of a class and have to be set before
 * events arrive for scripts.
 */
#include "ui/legacy/handles/ActionHandles.h"

#include "core/bus/MsgManager.h"
#include "engine/scene/FreshState.h"
#include "ui/root/events/EventRoute.h"
#include "ui/widgets/windows/ViewBase.h"

using Engine::Node;
using UiRoot::EventRoute;

namespace {

struct HandleCallbacks {
  OnClickHandle::ClickCallback click;
  OnPressHandle::PressAction kitPress, canvasPress;
  OnDragHandle::DragAction drag;
};

// There is one set for the whole program part, not one per handle, so setting a callback again
// replaces it for the handles that already exist.
HandleCallbacks& ScriptEntries() {
  return Engine::FreshState<HandleCallbacks>();
}

bool IsRunByScripts(const EventRoute& route) {
  return route.stopNode && route.stopNode->Get<ViewBaseLua>();
}

void SendPress(Node& node, bool isPressed, const OnPressHandle::PressAction& callback) {
  const auto route = UiRoot::FindEventRoute(node, {.logsRepeatedKey = true});
  if (!route) return;
  const std::string action = "action_press_" + node.Name();
  if (IsRunByScripts(*route)) return callback(route->StrippedKey(action), &node, isPressed);
  MsgManager::Broadcast(route->Key(action), route->parameters);
}

}  // namespace

void OnClickHandle::SetClickCallback(ClickCallback callback) {
  ScriptEntries().click = std::move(callback);
}

// The route and its receiver are settled before ClickPreAction runs, so what that action changes
// no longer redirects the click. Without a route the action doesn't run either.
void OnClickHandle::FireOn(Trigger event) {
  if (!IsEnabled() || event != trigger) return;
  const Engine::Ref<Node> node = &GetNode();
  const auto route = UiRoot::FindEventRoute(*node);
  if (!route) return;
  const std::string action = "action_" + node->Name();
  const bool goesToScripts = route->stop == EventRoute::Stop::Scene || IsRunByScripts(*route);

  ClickPreAction();
  if (goesToScripts) return ScriptEntries().click(route->StrippedKey(action), node, delay, style);
  MsgManager::Broadcast(route->Key(action), route->parameters);
}

void OnPressHandle::SetPressCallback(PressAction callback) {
  ScriptEntries().kitPress = std::move(callback);
}

void OnPressHandle::OnPress(bool isPressed) {
  if (IsEnabled()) SendPress(GetNode(), isPressed, ScriptEntries().kitPress);
}

void MVUIOnPressHandle::SetPressCallback(OnPressHandle::PressAction callback) {
  ScriptEntries().canvasPress = std::move(callback);
}

void MVUIOnPressHandle::OnPointerDown(Engine::PointerEvent&) {
  SendPress(GetNode(), true, ScriptEntries().canvasPress);
}

void MVUIOnPressHandle::OnPointerUp(Engine::PointerEvent&) {
  SendPress(GetNode(), false, ScriptEntries().canvasPress);
}

void OnDragHandle::SetDragCallback(DragAction callback) {
  ScriptEntries().drag = std::move(callback);
}

void OnDragHandle::OnDrag(Engine::Vector2 delta) {
  const Engine::Ref<Node> node = &GetNode();
  // The movement goes into the route under the name "delta", for receivers on the bus; the
  // callback gets it as an argument.
  const auto route =
      UiRoot::FindEventRoute(*node, {.logsRepeatedKey = true, .writesRecord = false}, {{"delta", delta}});
  if (!route) return;
  const std::string action = "action_drag_" + node->Name();
  MsgManager::Broadcast(route->Key(action), route->parameters);
  ScriptEntries().drag(route->StrippedKey(action), node, delta);
}
