#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

// Registers a component in the CanvasParts of its node, which gets a rectangle, and unregisters it.
template <class Part>
void EnterPart(Part* CanvasParts::*place, Part& part) {
  part.GetNode().MakeRect().parts.*place = &part;
}
template <class Part>
void LeavePart(Part* CanvasParts::*place, Part& part) {
  if (!part.HasNode() || !part.GetNode().Rect()) return;
  Part*& entered = part.GetNode().Rect()->parts.*place;
  if (entered == &part) entered = nullptr;
}

// The node's registered component of that kind, or null.
template <class Part>
Part* PartOf(const Node& node, Part* CanvasParts::*place) {
  return node.Rect() ? node.Rect()->parts.*place : nullptr;
}
template <class Part>
Part* EnabledPartOf(const Node& node, Part* CanvasParts::*place) {
  Part* part = PartOf(node, place);
  return part && part->IsActiveAndEnabled() ? part : nullptr;
}

}  // namespace Engine
