/*
 * Answers whether pointers are busy on a node or below it, and ends or redirects their presses. It
 * works on the PointerEvents that Pointers holds, through their pressed, clicked and dragged
 * nodes. Keep and End first gather the matching events, then change them one by one.
 */
#include "engine/pointer/Presses.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/pointer/PointerKind.h"
#include "engine/pointer/Pointers.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

bool IsPart(const Ref<Node>& part, const Node& node) {
  return part && part->IsBelow(node);
}

// Null where scripts have stored nil.
bool IsHolding(const PointerEvent* event, const Node& node) {
  // Once the stage is Decided, the event counts as holding nothing, whatever its nodes are.
  return event && event->stage != PointerEvent::Stage::Decided &&
         (IsPart(event->pressed, node) || IsPart(event->clicked, node) || IsPart(event->dragged, node));
}

void EndOne(PointerEvent& event, const Node& node) {
  // Read before any event runs, as a handler could change the stage.
  const bool isReleased = event.stage != PointerEvent::Stage::Held;
  // The nodes are taken out of the event before Up and EndDrag run, so handlers already find the
  // press ended and a nested End doesn't send the same events again.
  const Ref<Node> dragged = IsPart(event.dragged, node) ? std::exchange(event.dragged, nullptr) : Ref<Node>();
  const Ref<Node> pressed = IsPart(event.pressed, node) ? std::exchange(event.pressed, nullptr) : Ref<Node>();
  if (IsPart(event.clicked, node)) event.clicked = nullptr;
  if (!isReleased) RunEvent(pressed, PointerKind::Up, event);
  // A drag that hasn't begun gets no EndDrag.
  if (dragged && std::exchange(event.isDragging, false)) RunEvent(dragged, PointerKind::EndDrag, event);
}

// A copy, because handlers may end a pointer.
std::vector<std::shared_ptr<PointerEvent>> PointersOn(const Node& node) {
  std::vector<std::shared_ptr<PointerEvent>> found;
  for (const auto& [id, event] : Pointers::All()) {
    if (IsHolding(event.get(), node)) found.push_back(event);
  }
  return found;
}

}  // namespace

bool Presses::IsOn(const Node& node) {
  return std::ranges::any_of(Pointers::All(), [&](const auto& entry) { return IsHolding(entry.value.get(), node); });
}

bool Presses::IsOnAny() {
  return std::ranges::any_of(Pointers::All(), [](const auto& entry) {
    const PointerEvent* event = entry.value.get();
    return event && (event->pressed || event->clicked || event->dragged);
  });
}

void Presses::Keep(const Node& node, Node& area) {
  for (const auto& event : PointersOn(node)) event->clickArea = &area;
}

void Presses::End(const Node& node) {
  // A handler may destroy the node. The reference then turns empty, and the remaining events are
  // left alone.
  const Ref<const Node> held = &node;
  for (const auto& event : PointersOn(node)) {
    if (held) EndOne(*event, *held);
  }
}

}  // namespace Engine
