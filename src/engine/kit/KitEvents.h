#pragma once

#include <cstdint>
#include <string_view>
#include <type_traits>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

enum class Key : int32_t;

// The listeners for the events of one node, or of all nodes. The first argument is always the event's node.
struct KitListeners {
  Listeners<Node*> click, doubleClick, dragStart, dragEnd;
  // With true when it begins and false when it ends.
  Listeners<Node*, bool> press, hover, select, tooltip;
  Listeners<Node*, float> scroll;                   // notches, up is positive
  Listeners<Node*, Vector2> drag;                   // pixels since the last time
  Listeners<Node*, Node*> dragOver, dragOut, drop;  // the other node is the dragged one; nil when nothing is dragged
  Listeners<Node*, Key> key;

  static void Describe(TypeInfo<KitListeners>& type);
};

// One kind of event: the method by which components of the node answer it, and the listeners that hear of it.
template <class... Args>
struct KitEvent {
  std::string_view method;
  Listeners<Node*, Args...> KitListeners::*listeners;
};

// Tells nodes of kit screens what the player does to them. An event goes to all who listen to every node, then to the
// listeners of that one, then to those of its components that have the method for it, such as OnClick or OnPointedAt.
class KitEvents {
 public:
  static constexpr KitEvent<> kClick{"OnClick", &KitListeners::click};
  static constexpr KitEvent<> kDoubleClick{"OnClickedTwice", &KitListeners::doubleClick};
  static constexpr KitEvent<bool> kPress{"OnPress", &KitListeners::press};
  static constexpr KitEvent<bool> kHover{"OnPointedAt", &KitListeners::hover};
  static constexpr KitEvent<bool> kSelect{"OnChosen", &KitListeners::select};
  static constexpr KitEvent<bool> kTooltip{"OnHint", &KitListeners::tooltip};
  static constexpr KitEvent<float> kScroll{"OnWheel", &KitListeners::scroll};
  static constexpr KitEvent<> kDragStart{"OnDragBegun", &KitListeners::dragStart};
  static constexpr KitEvent<Vector2> kDrag{"OnDrag", &KitListeners::drag};
  static constexpr KitEvent<> kDragEnd{"OnDragFinished", &KitListeners::dragEnd};
  static constexpr KitEvent<Node*> kDragOver{"OnDraggedOver", &KitListeners::dragOver};
  static constexpr KitEvent<Node*> kDragOut{"OnDraggedAway", &KitListeners::dragOut};
  static constexpr KitEvent<Node*> kDrop{"OnDropped", &KitListeners::drop};
  static constexpr KitEvent<Key> kKey{"OnKeyPressed", &KitListeners::key};

  // Returns whether the node itself has a handler. Errors of handlers are logged. A handler may destroy the node; then
  // no further one is called.
  template <class... Args>
  static bool Send(const KitEvent<Args...>& event, Node* node, std::type_identity_t<Args>... args);

  // Those who listen to every node.
  static KitListeners& Global();
  static Listeners<Vector2>& MouseMoved();  // pixels
  // Removes the listeners to all nodes, everybody's.
  static void ClearGlobal();

  static void Describe(TypeInfo<KitEvents>& type);
};

// Hands the events of its node to listeners.
class KitEventRelay final : public Component {
 public:
  static void Describe(TypeInfo<KitEventRelay>& type);
  // The node's relay, which is added when it has none.
  static KitEventRelay& Of(Node& node);

  // Those of this node. They end with it.
  KitListeners listeners;
};

}  // namespace Engine
