/*
 * Collects one offset per shake and applies them to the nodes in a frame task of their own. Set
 * stores the offset and registers both tasks; Displace adds the offsets up and notes where each
 * node was, and PutAllBack restores the nodes and forgets the offsets. A shake therefore has to
 * call Set again for each frame in which it is to show.
 */
#include "engine/motion/Shakes.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct Offset {
  const void* shake;
  Ref<Node> node;
  Vector3 offset;
};

struct Displaced {
  Ref<Node> node;
  // Without any offset, and with all those added so far.
  Vector3 place, shownPlace;
};

struct ShakeState {
  std::vector<Offset> offsets;  // of this frame
  std::vector<Displaced> displaced;
};

ShakeState& State() {
  return FreshState<ShakeState>();
}

void Displace() {
  for (const Offset& each : State().offsets) {
    if (!each.node) continue;
    auto& displaced = State().displaced;
    auto known = std::ranges::find_if(displaced, [&](const Displaced& one) { return one.node.IsSame(each.node); });
    if (known == displaced.end()) {
      // Only the first offset of a node reads its place; later ones add to shownPlace. At x = 5,
      // offsets of 1 and -3 show 6 and then 3, while `place` stays 5.
      const Vector3 place = each.node->LocalPosition();
      known = displaced.insert(known, {each.node, place, place});
    }
    known->shownPlace = known->shownPlace + each.offset;
    each.node->SetLocalPosition(known->shownPlace);
  }
}

// Somebody may have moved the node since it was drawn, and then it stays there.
void PutBack(const Displaced& displaced) {
  if (displaced.node && displaced.node->LocalPosition() == displaced.shownPlace) {
    displaced.node->SetLocalPosition(displaced.place);
  }
}

void PutAllBack() {
  State().offsets.clear();
  for (const Displaced& displaced : std::exchange(State().displaced, {})) PutBack(displaced);
}

}  // namespace

void Shakes::Set(const void* shake, Node& node, Vector3 localOffset) {
  FrameLoop::Set(FrameTask::EndOfShakes, PutAllBack);
  FrameLoop::Set(FrameTask::Shakes, Displace);
  auto& offsets = State().offsets;
  std::erase_if(offsets, [shake](const Offset& each) { return each.shake == shake; });
  offsets.push_back({shake, &node, localOffset});
}

void Shakes::End(const void* shake) {
  auto& offsets = State().offsets;
  const auto own = std::ranges::find(offsets, shake, &Offset::shake);
  // Ending a shake twice does no harm, as when a tween ends and is then destroyed.
  if (own == offsets.end()) return;
  // Copied, because erasing the entry makes `own` invalid.
  const Ref<Node> node = own->node;
  offsets.erase(own);
  // Another shake of the node adds its offset again in the next frame.
  auto& displaced = State().displaced;
  const auto known = std::ranges::find_if(displaced, [&](const Displaced& one) { return one.node.IsSame(node); });
  if (known == displaced.end()) return;
  PutBack(*known);
  displaced.erase(known);
}

}  // namespace Engine
