#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"

namespace Engine {

// Enters a component among the parts of its node, which gets a rectangle, and takes it out again.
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

// Of a node, or null.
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
