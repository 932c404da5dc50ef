/*
 * Decides where nodes take touches and which scroll view gets their drags. Taking clicks needs
 * both an MVUIEvent and a graphic that can be hit, so the two are switched together. The functions
 * named after box colliders use a collider where the node has one and otherwise fall back to the
 * click area, except the one that gives three numbers.
 */
#include "ui/facade/canvas/Touches.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/pointer/MVUIEvent.h"

using Engine::BoxCollider;
using Engine::Node;
using Engine::Vector2;

void UiFacade::SetTakesClicks(Node& node, bool takesClicks) {
  if (takesClicks) {
    node.GetOrAdd<MVUIEvent>();
  } else {
    // Removed at once, so that a later call in the same frame can't find the old component and
    // keep it.
    Engine::DestroyNow(node.Get<MVUIEvent>());
  }
  if (auto* graphic = node.Get<Engine::Graphic>()) graphic->SetTakesHits(takesClicks);
}

void UiFacade::SetPassesEvents(OnUIEventHandle& handle, bool passes) {
  handle.eventThrough = passes;
}

void UiFacade::PassDragsTo(Node& node, Engine::ScrollRectangle* view) {
  // A second call reuses the component and only redirects it to the new view.
  if (view) node.GetOrAdd<MVUIPassScrollEvent>()->scrollObject = &view->GetNode();
}

void UiFacade::PassDragsUp(Node& node) {
  // Windows are filled while they are hidden.
  PassDragsTo(node, node.GetAbove<Engine::ScrollRectangle>(true));
}

void UiFacade::SetClickArea(Node& node, Vector2 size, Vector2 centre) {
  if (node.Get<Engine::Graphic>()) MVUIUtils::SetClickArea(&node, size, centre);
}

void UiFacade::SetClickPadding(Engine::Graphic& graphic, float left, float bottom, float right, float top) {
  graphic.SetHitPadding({left, bottom, right, top});
}

Vector2 UiFacade::ClickSize(Node& node) {
  return MVUIUtils::GetClickSize(&node);
}

Engine::Vector3 UiFacade::ColliderOrClickSize(Node& node) {
  const auto* collider = node.Get<BoxCollider>();
  return collider ? collider->Size() : Engine::Vector3(ClickSize(node));
}

void MVUINew::SetBoxColliderSize(float width, float height, Node* node) {
  auto* collider = Locate<BoxCollider>(node, {});
  // The collider keeps its centre, while a click area is centred on the node again.
  collider ? collider->SetSize({width, height, 0}) : SetClickArea(node, {width, height}, {});
}

void MVUINew::SetBoxColliderSizeCenter(Vector2 centre, Vector2 size, Node* node) {
  auto* collider = Locate<BoxCollider>(node, {});
  // Here the size comes before the centre, the reverse of this function's own order; both are
  // Vector2, so a swap would still compile.
  if (!collider) return SetClickArea(node, size, centre);
  collider->SetCentre(centre);
  collider->SetSize(size);
}

void MVUINew::GetBoxColliderSizeNonAlloc(Node* root, std::string_view path, float& x, float& y, float& z) {
  const Vector2 size = GetLeastClickSize(root, path);
  x = size.x;
  y = size.y;
  z = 0;
}
