/*
 * Finds pairs of overlapping colliders, one of them at least a trigger, and compares them with the
 * pairs kept from the last comparison. Pairs that are gone are told as left, then new ones as
 * entered, to the listeners on both nodes of each pair. Constructing a listener gives the
 * comparison to the frame loop, and the count of living listeners lets it return early when there
 * is nothing to do.
 */
#include "engine/physics/Triggers.h"

#include <algorithm>
#include <vector>

#include "engine/device/Guarded.h"
#include "engine/physics/Collider.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

struct Overlap {
  std::pair<uint64_t, uint64_t> orders;  // the one added first is the first
  Ref<Collider> first, second;
  // Sorting and set_difference both go by this, so an overlap counts as the same one in two frames
  // when both orders are equal; the refs are not compared.
  bool operator<(const Overlap& other) const { return orders < other.orders; }
};

int g_listeners = 0;
struct TriggerState {
  std::vector<Overlap> overlaps;  // sorted by orders
};
TriggerState& LastFrame() {
  return FreshState<TriggerState>();
}

struct Placed {
  Collider* collider;
  Bounds bounds;
};

bool IsHeard(const Collider& a, const Collider& b) {
  return a.GetNode().Get<TriggerListener>() || b.GetNode().Get<TriggerListener>();
}

// Sorted along x, a collider can only overlap those that begin before it ends.
std::vector<Overlap> FindOverlaps() {
  std::vector<Placed> placed;
  for (Collider* collider : Collider::Present()) placed.push_back({collider, collider->WorldBounds()});
  std::stable_sort(placed.begin(), placed.end(),
                   [](const Placed& a, const Placed& b) { return a.bounds.Min().x < b.bounds.Min().x; });
  std::vector<Overlap> overlaps;
  for (size_t i = 0; i < placed.size(); ++i) {
    // For bounds from 0 to 2 along x, one that begins at 2 is still tested, but one at 2.1 ends
    // the inner loop, as those after it begin no earlier.
    for (size_t k = i + 1; k < placed.size() && placed[k].bounds.Min().x <= placed[i].bounds.Max().x; ++k) {
      Collider *a = placed[i].collider, *b = placed[k].collider;
      if (!(a->IsTrigger() || b->IsTrigger()) || &a->GetNode() == &b->GetNode()) continue;
      if (!placed[i].bounds.Intersects(placed[k].bounds) || !IsHeard(*a, *b)) continue;
      if (!a->WorldSolid().Overlaps(b->WorldSolid())) continue;
      // The sweep meets a pair by position, which changes as things move. Putting the lower order
      // first gives the pair the same key in each frame.
      if (a->Order() > b->Order()) std::swap(a, b);
      overlaps.push_back({{a->Order(), b->Order()}, a, b});
    }
  }
  std::sort(overlaps.begin(), overlaps.end());
  return overlaps;
}

using Hook = void (TriggerListener::*)(Node&);

void TellNode(const Ref<Collider>& heard, const Ref<Collider>& other, Hook hook) {
  if (!heard || !other) return;
  // A copy, since a hook may add or remove components during the loop. The other collider is
  // checked again for each listener, because an earlier hook may have destroyed it.
  for (Component* component : std::vector<Component*>(heard->GetNode().Components())) {
    auto* listener = dynamic_cast<TriggerListener*>(component);
    if (!listener || component->IsDestroyed() || !other) continue;
    Guarded([&] { (listener->*hook)(other->GetNode()); });
  }
}

void Tell(const std::vector<Overlap>& overlaps, Hook hook) {
  for (const Overlap& overlap : overlaps) {
    TellNode(overlap.first, overlap.second, hook);
    TellNode(overlap.second, overlap.first, hook);
  }
}

}  // namespace

TriggerListener::TriggerListener() {
  ++g_listeners;
  FrameLoop::Set(FrameTask::Triggers, Triggers::Compare);
}
TriggerListener::~TriggerListener() {
  --g_listeners;
}

void Triggers::Compare() {
  // When the last listener has gone but pairs are left, one more pass runs; it finds no pair that
  // is heard and so empties the list.
  if (g_listeners == 0 && LastFrame().overlaps.empty()) return;
  std::vector<Overlap> now = FindOverlaps(), left, entered;
  std::set_difference(LastFrame().overlaps.begin(), LastFrame().overlaps.end(), now.begin(), now.end(),
                      std::back_inserter(left));
  std::set_difference(now.begin(), now.end(), LastFrame().overlaps.begin(), LastFrame().overlaps.end(),
                      std::back_inserter(entered));
  // Must follow both differences, which read the old and the new list. The hooks then run over
  // local lists only.
  LastFrame().overlaps = std::move(now);
  Tell(left, &TriggerListener::OnTriggerLeft);
  Tell(entered, &TriggerListener::OnTriggerEntered);
}

}  // namespace Engine
