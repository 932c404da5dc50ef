/*
 * Delivers an event to the global listeners, then to the node's relay, then to its components,
 * each step guarded so that an error in one does not keep the next from running. Send looks at the
 * node again before each step, because a handler may have destroyed it. The global listeners do
 * not count for its result.
 */
#include "engine/kit/KitEvents.h"

#include "engine/device/Guarded.h"
#include "engine/device/Input.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Value.h"

namespace Engine {
namespace {

struct Hooks {
  KitListeners listeners;
  Listeners<Vector2> mouseMoved;
};

Hooks& GlobalHooks() {
  return FreshState<Hooks>();
}

Value AsValue() {
  return {};
}
Value AsValue(Key key) {
  return static_cast<int32_t>(key);
}
template <class T>
Value AsValue(const T& argument) {
  return argument;
}

}  // namespace

KitListeners& KitEvents::Global() {
  return GlobalHooks().listeners;
}
Listeners<Vector2>& KitEvents::MouseMoved() {
  return GlobalHooks().mouseMoved;
}
void KitEvents::ClearGlobal() {
  GlobalHooks() = {};
}

template <class... Args>
bool KitEvents::Send(const KitEvent<Args...>& event, Node* receiver, std::type_identity_t<Args>... args) {
  const Ref<Node> node = receiver;
  // Only clicks are held back from a doomed node; other kinds still reach it.
  if (!node || (event.method == kClick.method && IsDoomed(*node))) return false;
  Guarded([&] { (Global().*event.listeners)(node, args...); });

  bool isHeard = false;
  const KitEventRelay* relay = node ? node->Get<KitEventRelay>() : nullptr;
  if (relay && relay->IsEnabled()) {
    // The list is copied because a listener may destroy the relay or change its list during the
    // call.
    const Listeners<Node*, Args...> listeners = relay->listeners.*event.listeners;
    isHeard = !listeners.IsEmpty();
    Guarded([&] { listeners(node, args...); });
  }
  if (node) isHeard |= Guarded(true, [&] { return node->Send(event.method, AsValue(args...)); });
  return isHeard;
}

// The template's body is in this source, so an event with another argument type needs a line here,
// or calls from elsewhere will not link.
template bool KitEvents::Send(const KitEvent<>&, Node*);
template bool KitEvents::Send(const KitEvent<bool>&, Node*, bool);
template bool KitEvents::Send(const KitEvent<float>&, Node*, float);
template bool KitEvents::Send(const KitEvent<Vector2>&, Node*, Vector2);
template bool KitEvents::Send(const KitEvent<Node*>&, Node*, Node*);
template bool KitEvents::Send(const KitEvent<Key>&, Node*, Key);

KitEventRelay& KitEventRelay::Of(Node& node) {
  return *node.GetOrAdd<KitEventRelay>();
}

}  // namespace Engine
