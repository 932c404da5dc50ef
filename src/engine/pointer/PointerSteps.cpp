/*
 * Carries a pointer through moving, pressing, dragging and releasing, with all state between the
 * steps kept in its PointerEvent. Move stores what lies under the pointer and passes it to Hover,
 * which sends exits and enters. Press works on that stored hit, so the pointer has to be moved
 * there first; it selects a node and chooses the targets that Drag and Release later use. Release
 * clears these targets again, and Leave takes the pointer off everything.
 */
#include "engine/pointer/PointerSteps.h"

#include <algorithm>
#include <initializer_list>

#include "engine/canvas/Canvas.h"
#include "engine/device/Guarded.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/ScreenHits.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

// The nearest node upward that handles the first of these kinds that anybody handles.
Node* FindFirstHandler(Node* node, std::initializer_list<PointerKind> kinds) {
  // The order of the kinds outweighs nearness: with Down listed before Click, a distant node that
  // handles Down wins over a near one that handles only Click.
  for (const PointerKind kind : kinds) {
    if (Node* handler = FindHandler(node, kind)) return handler;
  }
  return nullptr;
}

bool CanBeSelected(const Node& node) {
  return Handles(node, PointerKind::Select) || Handles(node, PointerKind::Deselect) ||
         Handles(node, PointerKind::Submit) || Handles(node, PointerKind::Cancel);
}

void TellOfPossibleDrag(PointerEvent& event) {
  if (!event.dragged) return;
  for (DragHandler* handler : event.dragged->GetAll<DragHandler>()) {
    const auto* component = dynamic_cast<Component*>(handler);
    if (component && component->IsActiveAndEnabled()) Guarded([&] { handler->OnMayDrag(event); });
  }
}

// A list has moved it away from a pointer that rests (Presses::Keep). A window that came in front, or one that was
// closed, takes the click away as ever.
bool HasMovedAway(const PointerEvent& event) {
  const float distance = Pointers::dragDistance;
  if (!event.clickArea || (event.position - event.pressPosition).SquaredLength() > distance * distance) return false;
  // Nothing under the pointer is accepted here, but a node outside the click area is not.
  if (event.hit.node && !event.hit.node->IsBelow(*event.clickArea)) return false;
  const Canvas* canvas = Canvas::Of(*event.clicked);
  while (canvas && !canvas->HasOwnSorting() && !canvas->IsRoot()) canvas = Canvas::Of(*canvas->GetNode().Parent());
  // This way to a click bypasses FindHandler, so whether the target still handles clicks has to be
  // asked here. The caller has already made sure that there is a target.
  return canvas && canvas->IsShownBy(event.pressHit.camera) && Handles(*event.clicked, PointerKind::Click);
}

// Handlers of the release may have destroyed or hidden either node.
bool IsReleasedOnClicked(const PointerEvent& event) {
  return event.clicked && (event.clicked == FindHandler(event.hit.node, PointerKind::Click) || HasMovedAway(event));
}

bool Contains(const std::vector<Ref<Node>>& nodes, const Ref<Node>& node) {
  return std::ranges::any_of(nodes, [&](const Ref<Node>& other) { return other.IsSame(node); });
}

}  // namespace

void PointerSteps::Move(PointerEvent& event, Vector2 position) {
  // Has to be taken before the position is overwritten.
  event.delta = position - event.position;
  event.position = position;
  const std::vector<ScreenHit> hits =
      ScreenHits::Of(ScreenHit::Taker::Pointers, ScreenHits::Under(event.pointerId, position));
  event.hit = hits.empty() ? PointerHit() : PointerHit(hits.front());
  Hover(event, event.hit.node);
}

void PointerSteps::Hover(PointerEvent& event, Node* node) {
  // When there is no node now and none before, the list must be empty as well: if the entered node
  // was destroyed, those above it still have to get their exit.
  if (node == event.entered && (node || event.hovered.empty())) return;
  std::vector<Ref<Node>> now;
  for (Node* above = node; above; above = above->Parent()) now.emplace_back(above);
  const std::vector<Ref<Node>> before = std::move(event.hovered);
  event.hovered = now;
  // Nodes in both lists hear nothing: from one child to its sibling, the first gets an exit and
  // the second an enter, but their parent neither. Both loops go from the inner node outward.
  for (const Ref<Node>& left : before) {
    if (!Contains(now, left)) RunEvent(left, PointerKind::Exit, event);
  }
  event.entered = node;
  for (const Ref<Node>& reached : now) {
    if (!Contains(before, reached)) RunEvent(reached, PointerKind::Enter, event);
  }
}

void PointerSteps::Press(PointerEvent& event) {
  event.pressPosition = event.position;
  event.pressHit = event.hit;
  // Cleared before the handlers run, since OnMayDrag and the handlers of the press may set it for
  // this press.
  event.dragsAtOnce = false;
  event.clickArea = nullptr;
  const Ref<Node> node = event.hit.node;
  Node* selected = node;
  while (selected && !CanBeSelected(*selected)) selected = selected->Parent();
  Pointers::Select(selected);

  event.clicked = FindHandler(node, PointerKind::Click);
  // A node that handles only clicks still becomes the pressed one, if nobody upward handles down
  // or up.
  event.pressed = FindFirstHandler(node, {PointerKind::Down, PointerKind::Up, PointerKind::Click});
  // A handler that only observes drags doesn't take them from one that moves with them.
  event.dragged = FindFirstHandler(node, {PointerKind::Drag, PointerKind::BeginDrag, PointerKind::EndDrag});
  TellOfPossibleDrag(event);
  RunEvent(event.pressed, PointerKind::Down, event);
}

void PointerSteps::BeginDrag(PointerEvent& event) {
  if (event.pressed != event.dragged) {
    const Ref<Node> pressed = event.pressed;
    // Cleared before the event runs, so that Release finds no pressed node and sends no second up.
    event.pressed = nullptr;
    RunEvent(pressed, PointerKind::Up, event);
  }
  // A node that is the target of both click and drag keeps its click, so a drag that ends on it
  // can still click it.
  if (event.clicked != event.dragged) event.clicked = nullptr;
  event.isDragging = true;
  RunEvent(event.dragged, PointerKind::BeginDrag, event);
}

void PointerSteps::Drag(PointerEvent& event) {
  if (!event.dragged) return;
  if (!event.isDragging) {
    const float distance = event.dragsAtOnce ? 0 : Pointers::dragDistance;
    // Compares squares to spare the root. With a distance of 10, a movement by (6, 8) gives 100
    // and begins nothing yet, while (6, 9) gives 117 and does. With a distance of 0 any movement
    // is enough.
    if ((event.position - event.pressPosition).SquaredLength() <= distance * distance) return;
    BeginDrag(event);
  }
  // Also reached in the call that began the drag, so its first movement isn't lost. A resting
  // pointer sends nothing.
  if (event.delta != Vector2()) RunEvent(event.dragged, PointerKind::Drag, event);
}

void PointerSteps::Release(PointerEvent& event, bool isCancelled) {
  event.stage = PointerEvent::Stage::Released;
  RunEvent(event.pressed, PointerKind::Up, event);
  // A cancelled pointer loses only its click; the up and the end of a drag are sent all the same.
  const bool isClick = !isCancelled && IsReleasedOnClicked(event);
  event.stage = PointerEvent::Stage::Decided;
  if (isClick) RunEvent(event.clicked, PointerKind::Click, event);
  if (event.isDragging) RunEvent(event.dragged, PointerKind::EndDrag, event);
  event.isDragging = false;
  // Only now, as the events above are sent to these nodes.
  event.pressed = event.clicked = event.dragged = nullptr;
  event.stage = PointerEvent::Stage::Held;
}

void PointerSteps::Leave(PointerEvent& event) {
  // Emptied before Hover, so the exit handlers see no hit, though the entered node is still set
  // for them.
  event.hit = {};
  Hover(event, nullptr);
}

}  // namespace Engine
