/*
 * Keeps a queue of nodes whose layout is stale and settles it in Update. Marking climbs through
 * the parents that place their children and queues the highest one, since a child's size can
 * change the placements above it. Arranging runs from the inner nodes outwards, once for the
 * widths and once for the heights, and marks made on the way wait for the next turn. WishOf merges
 * what the components of one node ask for.
 */
#include "engine/canvas/Layout.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/canvas/CanvasStage.h"
#include "engine/device/Guarded.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/ReusableList.h"

namespace Engine {
namespace {

std::vector<Ref<Node>> marked;

// The count includes disabled components, so this is only a quick test before the components are
// looked up.
bool HasLayout(const Node& node) {
  return node.Rect() && node.Rect()->parts.layouts > 0;
}

// What hides a node from above plays no part in its layout, so that a hidden one comes out as if it were shown.
bool IsMeasured(const Component& component) {
  return component.IsEnabled() && !component.IsDestroyed();
}

template <class Call>
void ForEachLayout(const Node& node, const Call& call) {
  if (!HasLayout(node)) return;
  ReusableList<LayoutComponent> layouts;
  node.GetAll(*layouts);
  for (LayoutComponent* layout : layouts) {
    if (IsMeasured(*layout)) call(*layout);
  }
}

bool PlacesChildren(const Node& node) {
  bool places = false;
  ForEachLayout(node, [&](const LayoutComponent& layout) { places = places || layout.ArrangesChildren(); });
  return places;
}

void Arrange(Node& node, Axis axis) {
  if (PlacesChildren(node)) {
    const std::vector<Node*> children = node.Children();
    for (Node* child : children) {
      if (child->IsActive()) Arrange(*child, axis);
    }
  }
  // The children come first, so that this node is arranged with their new sizes.
  ForEachLayout(node, [&](LayoutComponent& layout) { Guarded([&] { layout.Arrange(axis); }); });
}

// Unlike Arrange, this also goes below nodes that place nothing, since a hidden branch can hold
// several separate layouts.
void ArrangeBranch(Node& node, Axis axis) {
  const std::vector<Ref<Node>> children(node.Children().begin(), node.Children().end());
  for (Node* child : children) {
    if (child && child->IsActive()) ArrangeBranch(*child, axis);
  }
  ForEachLayout(node, [&](LayoutComponent& layout) { Guarded([&] { layout.Arrange(axis); }); });
}

}  // namespace

void Layout::Mark(const Node& node) {
  const Node* top = HasLayout(node) ? &node : nullptr;
  for (const Node* at = node.Parent(); at && PlacesChildren(*at); at = at->Parent()) top = at;
  // The top node has a rectangle in both cases, as HasLayout requires one. The flag keeps it from
  // being queued twice.
  if (!top || std::exchange(top->Rect()->parts.waitsForLayout, true)) return;
  marked.emplace_back(const_cast<Node*>(top));
}

void Layout::Update() {
  // A resized node marks its layouts dirty again, until all settle. This limits the passes for those that never do.
  constexpr int kMostTurns = 20;
  for (int turn = 0; turn < kMostTurns && !marked.empty(); ++turn) {
    // The queue is emptied first, so that nodes marked during the loop don't change the vector
    // that is being walked.
    for (const Ref<Node>& node : std::exchange(marked, {})) {
      if (!node) continue;
      // Cleared before arranging, or a mark made meanwhile would be lost.
      node->Rect()->parts.waitsForLayout = false;
      if (!node->IsActiveInHierarchy()) continue;
      Arrange(*node, Axis::Horizontal);
      if (node) Arrange(*node, Axis::Vertical);
    }
  }
}

void Layout::UpdateHidden(Node& node) {
  if (node.IsActiveInHierarchy()) return;
  ArrangeBranch(node, Axis::Horizontal);
  ArrangeBranch(node, Axis::Vertical);
}

void LayoutComponent::AtJoining() {
  ++GetNode().MakeRect().parts.layouts;
  CanvasStage::Join();
}
void LayoutComponent::AtDestruction() {
  if (HasNode() && GetNode().Rect()) --GetNode().Rect()->parts.layouts;
}

void LayoutComponent::Mark() const {
  if (HasNode()) Layout::Mark(GetNode());
}
void LayoutComponent::OnEnabled() {
  Mark();
}
void LayoutComponent::OnDisabled() {
  Mark();
}
void LayoutComponent::OnRectangleChanged() {
  Mark();
}

LayoutWish LayoutSource::WishOf(const Node& node, Axis axis) {
  struct Best {
    float value = 0;
    int32_t priority = INT32_MIN;
    void Hear(float wish, int32_t from) {
      // Wishes of 50 and 80 at priority 0 and 30 at priority 1 give 30, in whatever order they
      // come. If the one at priority 1 is below 0, the result is 80.
      if (wish < 0 || from < priority) return;
      value = from > priority ? wish : std::max(value, wish);
      priority = from;
    }
  };
  Best minimum, preferred, flexible;
  ReusableList<LayoutSource> sources;
  node.GetAll(*sources);
  for (LayoutSource* source : sources) {
    if (!IsMeasured(*dynamic_cast<Component*>(source))) continue;
    const LayoutWish wish = source->WishFor(axis);
    const int32_t priority = source->LayoutPriority();
    minimum.Hear(wish.minimum, priority);
    preferred.Hear(wish.preferred, priority);
    flexible.Hear(wish.flexible, priority);
  }
  return {minimum.value, std::max(minimum.value, preferred.value), flexible.value};
}

}  // namespace Engine
