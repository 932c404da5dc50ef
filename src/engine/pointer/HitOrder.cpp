#include <algorithm>
#include <functional>
#include <limits>
#include <tuple>

#include "engine/canvas/Canvas.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

// The sort key of a hit; greater is in front. A canvas without a camera is over everything.
auto HeightOf(const PointerHit& hit) {
  const float depth = hit.camera ? hit.camera->depth : std::numeric_limits<float>::infinity();
  return std::tuple(depth, hit.sortingLayer, hit.sortingOrder);
}

// Collects the hits of components that are listed in drawing order, the last drawn first.
template <class Receiver, class Shown>
void AddHits(const std::vector<Shown*>& drawn, Vector2 screenPoint, std::vector<PointerHit>& hits) {
  for (size_t i = drawn.size(); i-- > 0;) {
    const auto* receiver = drawn[i]->GetNode().template Get<Receiver>();
    if (receiver && receiver->IsActiveAndEnabled()) receiver->AddHits(screenPoint, hits);
  }
}

}  // namespace

std::vector<PointerHit> Pointers::HitsAt(Vector2 screenPoint) {
  std::vector<PointerHit> hits;
  // Canvases are drawn over the scene.
  AddHits<CanvasReceiver>(Canvas::All(), screenPoint, hits);
  AddHits<ColliderReceiver>(Camera::All(), screenPoint, hits);
  std::ranges::stable_sort(hits, std::greater(), HeightOf);
  return hits;
}

}  // namespace Engine
