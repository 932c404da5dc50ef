#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/HitFilter.h"
#include "engine/canvas/ScreenPoints.h"
#include "engine/pointer/Pointers.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

// Masks and other filters of the node and those above it, up to the next canvas with its own sorting, which is not
// clipped by the masks around it either.
bool PassesFilters(const Node& hit, Vector2 screenPoint, Camera* camera) {
  for (const Node* node = &hit; node; node = node->Parent()) {
    bool isSortedAlone = false;
    for (Component* component : node->Components()) {
      if (!component->IsActiveAndEnabled()) continue;
      auto* filter = dynamic_cast<HitFilter*>(component);
      if (filter && !filter->AcceptsHit(screenPoint, camera)) return false;
      const auto* canvas = dynamic_cast<Canvas*>(component);
      isSortedAlone = isSortedAlone || (canvas && canvas->HasOwnSorting());
    }
    if (isSortedAlone) return true;
  }
  return true;
}

bool IsReceiving(const Canvas& canvas) {
  const auto* receiver = canvas.GetNode().Get<CanvasReceiver>();
  return receiver && receiver->IsActiveAndEnabled();
}

// A canvas above shows the same graphics and receives their hits.
bool IsReceivedAbove(const Canvas& canvas) {
  const Node* parent = canvas.GetNode().Parent();
  const Canvas* above = parent && !canvas.HasOwnSorting() ? Canvas::Of(*parent) : nullptr;
  return above && (IsReceiving(*above) || IsReceivedAbove(*above));
}

// Windows are hidden by moving their canvas to a layer that no camera shows.
bool IsSeen(const Canvas& canvas, const Camera* camera) {
  if (!camera) return canvas.Root().Mode() == CanvasMode::BeforeCamera;
  return camera->Shows(canvas.GetNode().Layer());
}

bool IsReversed(const Node& node, const Camera* camera) {
  const Vector3 view = camera ? camera->GetNode().Forward() : Vector3(0, 0, 1);
  return Vector3::Dot(view, node.Forward()) <= 0;
}

}  // namespace

CanvasReceiver::CanvasReceiver() {
  Pointers::Join();
}

void CanvasReceiver::AddHits(Vector2 screenPoint, std::vector<PointerHit>& hits) const {
  auto* canvas = GetNode().Get<Canvas>();
  if (!canvas || IsReceivedAbove(*canvas)) return;
  Camera* camera = canvas->GetCamera();
  if (!IsSeen(*canvas, camera)) return;
  const Ray ray = ScreenRay(screenPoint, camera);
  const std::vector<Graphic*>& graphics = canvas->Graphics();
  for (size_t i = graphics.size(); i-- > 0;) {
    const Graphic& graphic = *graphics[i];
    const Node& node = graphic.GetNode();
    if (!graphic.TakesHits() || !graphic.IsActiveAndEnabled()) continue;
    if (!MeetsRectangle(node, ray, graphic.HitPadding())) continue;
    if (ignoresReversed && IsReversed(node, camera)) continue;
    if (!CanvasGroup::TakesHits(node) || !PassesFilters(node, screenPoint, camera)) continue;
    PointerHit& hit = hits.emplace_back();
    hit.node = &graphic.GetNode();
    hit.camera = camera;
    hit.screenPosition = screenPoint;
    hit.worldPosition = node.ToWorld(MeetPlane(node, ray).value_or(Vector2()));
    hit.worldNormal = -node.Forward();
    hit.distance = camera ? Vector3::Distance(camera->GetNode().Position(), hit.worldPosition) : 0;
    hit.sortingLayer = canvas->SortingLayer();
    hit.sortingOrder = canvas->SortingOrder();
  }
}

}  // namespace Engine
