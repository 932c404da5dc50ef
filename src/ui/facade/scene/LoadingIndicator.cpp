/*
 * Puts a loading animation beside a node. Both LoadWeakLoad functions measure the node, destroy
 * the earlier indicator under its parent and let PlaceIndicator load, attach and scale a new one.
 * They differ in how they measure, and in what they do afterwards: one plays the tweens forward
 * itself, the other also sets the drawing depth and starts a KitPlayTween.
 */
#include "ui/facade/scene/LoadingIndicator.h"

#include "assets/legacy/ResourceManager.h"
#include "core/scene/SortingOrder.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitNodes.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/kit/KitTween.h"
#include "engine/kit/KitWidget.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Placement.h"
#include "ui/root/paths/Searches.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/layout/MVUIUtils.h"

using Engine::Node;
using Engine::Ref;

namespace {

constexpr std::string_view kIndicatorName = "ui_weak_load";

Node* PlaceIndicator(Ref<Node> holder, Engine::Vector3 localPosition, float height) {
  constexpr float kIndicatorHeight = 100;
  // Without a holder nothing is loaded, so no instance is left without a parent.
  const Ref<Node> indicator = holder ? ResourceManager::LoadInstantiate("animation/ui_weak_load") : nullptr;
  if (!indicator) return nullptr;
  indicator->SetParent(holder);
  // The scale takes the template as 100 units high: a node 50 high gives 0.5, and one of height 0
  // gives the scale 0.
  UiRoot::Place(*indicator, localPosition, {}, Engine::Vector3::One * (height / kIndicatorHeight));
  Engine::SetBranchActive(*indicator, true);
  return indicator;
}

}  // namespace

Node* MVUINew::LoadWeakLoad(Node* root, Engine::Vector3 localPosition, std::string_view path) {
  constexpr std::string_view kNoRectangle = "LoadWeakLoad error: no rectTransform found: {path}";
  // Getting past this check means that the node exists, which the unchecked use of `node` below
  // relies on. Both failures share one message.
  if (!Locate<Engine::NodeRectangle>(root, path, kNoRectangle, kNoRectangle)) return nullptr;
  const Node* node = GetTrans(root, path);
  const Ref<Node> holder = node->Parent();
  const float height = MVUIUtils::CalculateRelativeBounds(node).Size().y;
  // Destroyed at once rather than later, so the old indicator is gone before the new one is
  // attached.
  Engine::DestroyNow(GetTrans(holder, kIndicatorName));

  Node* indicator = PlaceIndicator(holder, localPosition, height);
  if (!indicator) return nullptr;
  indicator->SetLayer(holder->Layer());
  UiRoot::ForEach<Engine::KitTween>(*indicator, UiRoot::Scope::All, &Engine::KitTween::PlayForward);
  return indicator;
}

Node* MVUI::LoadWeakLoad(Node* root, Engine::Vector3 localPosition, std::string_view path) {
  Node* node = Locate(root, path, "LoadWeakLoad trans null");
  const Ref<Node> holder = node ? Require(node->Parent(), "LoadWeakLoad parent null") : nullptr;
  if (!holder) return nullptr;
  const float height = Engine::KitBounds::InOwnSpace(*node).Size().y;
  Engine::DestroyNow(FindTrans(holder, kIndicatorName));

  // Looked up after the old indicator is destroyed; otherwise one of its widgets could be the one
  // found, and the depth would climb with each call. A first widget at depth 4 gives 5, and no
  // widget gives 1.
  const auto* behind = holder ? holder->GetBelow<Engine::KitWidget>(true) : nullptr;
  const int32_t depth = (behind ? behind->Depth() : 0) + 1;
  Node* indicator = PlaceIndicator(holder, localPosition, height);
  if (!indicator) return nullptr;
  Engine::SetBranchLayer(*indicator, holder->Layer());
  // All widgets of the indicator get the same depth, whatever the template had.
  UiRoot::ForEach<Engine::KitWidget>(*indicator, UiRoot::Scope::All, [&](auto& widget) { widget.SetDepth(depth); });
  AdjustSortingOrder(indicator, depth);
  if (auto* trigger = indicator->GetBelow<Engine::KitPlayTween>(true)) trigger->Play(true);
  return indicator;
}
