/*
 * Sizes and moves the containers of generated screens and adjusts the scroll views, chat boxes and
 * drop lists built from them. Most functions write fields of a RenderContainer and then set its
 * dirty mark, which leaves the layout itself to the container. Composite widgets first collect the
 * parts they need and give up before changing anything when one is missing. The drop lists share
 * one ending, which lets the node above the moved one spring open.
 */
#include "ui/facade/kit/Containers.h"

#include <algorithm>
#include <cmath>

#include "engine/kit/KitBounds.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitScrollView.h"
#include "engine/motion/Tweens.h"
#include "engine/physics/Collider.h"
#include "engine/values/Numbers.h"

using Engine::BoxCollider;
using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

namespace {

// Null when the node has no parent or the parent has none.
Node* GrandparentOf(const Node& node) {
  return node.Parent() ? node.Parent()->Parent() : nullptr;
}

void SpringOpenAbove(const Node* holder) {
  Node* target = holder ? holder->Parent() : nullptr;
  if (!target) return;
  // Starts at half height and grows to full scale; OutBack goes a little past the end value before
  // it settles there. The scale that the node had before is not kept.
  target->SetLocalScale({1, 0.5f, 1});
  Engine::Tweens::ScaleTo(target, Vector3::One, 0.4f)->SetEase(Engine::Ease::OutBack);
}

}  // namespace

void UiFacade::SetContainerSize(RenderContainer& container, float width, float height) {
  // The widgets are measured only when a side is 0, and only that side uses the result: width 0
  // and height 80 over widgets of 120 by 50 give 120 by 80.
  const Vector3 content = width == 0 || height == 0 ? OwnWidgetBounds(container.GetNode()).Size() : Vector3();
  container.m_size = {width == 0 ? content.x : width, height == 0 ? content.y : height};
  container.m_is_dirty = true;
}

void UiFacade::SetContainerMargin(RenderContainer& container, float x, float y) {
  container.m_margin = {x, y};
  container.m_is_dirty = true;
}

Vector2 UiFacade::ContainerSize(RenderContainer& container) {
  container.m_is_dirty = true;
  // The stored size, as it is before any layout that the dirty mark leads to.
  return container.m_size;
}

Vector2 UiFacade::ContainerMargin(RenderContainer& container) {
  container.m_is_dirty = true;
  return container.m_margin;
}

void UiFacade::ResizeGeneratedScrollView(Node& view, float width, float height) {
  constexpr std::string_view noPanel = "SetScrollView2Size objects_panel null";
  constexpr std::string_view noZone = "SetScrollView2Size click_zone null";
  auto* panel = MVUI::Locate<Engine::KitPanel>(&view, "objects_panel", noPanel, noPanel);
  auto* zone = MVUI::Locate<BoxCollider>(&view, "click_zone", noZone, noZone);
  // Both parts are looked up before this test, so each missing one gets its own error and the view
  // is never resized by half.
  if (!panel || !zone) return;

  for (Node* node : {&view, &panel->GetNode(), &zone->GetNode()})
    MVUI::ForceSetRenderContainer(node, {}, width, height);
  // Only the size of the region changes; its x and y stay.
  panel->SetBaseRegion({panel->BaseRegion().x, panel->BaseRegion().y, width, height});
  // The fractions are cut off, not rounded: 320.7 becomes 320.
  zone->SetSize({std::trunc(width), std::trunc(height), 0});
}

void UiFacade::SetGeneratedScrollFeel(Node& view, bool springs, bool glides) {
  using Effect = Engine::KitDragEffect;
  constexpr std::string_view noPanel = "SetScrollView2DragEffect objects_panel null";
  auto* scroller = MVUI::Locate<Engine::KitScrollView>(&view, "objects_panel", noPanel, noPanel);
  // Springs outranks glides, so with springs set the value of glides makes no difference.
  if (scroller) scroller->effect = springs ? Effect::MomentumAndSpring : glides ? Effect::Momentum : Effect::None;
}

void UiFacade::FitKitChatBox(Node& box, int32_t minHeight, int32_t height) {
  auto* container = box.Get<RenderContainer>();
  auto* sprite = box.Get<Engine::KitSprite>();
  auto* collider = box.Get<BoxCollider>();
  auto* label = box.GetBelow<Engine::KitLabel>();
  if (!container || !sprite || !collider || !label) return;

  label->SetPivot(Engine::KitPivot::TopCentre);
  const Vector3 place = label->GetNode().LocalPosition();
  // The division is one of integers, so a height of 45 puts the label at 22.
  label->GetNode().SetLocalPosition({place.x, static_cast<float>(height / 2), place.z});

  const float framed = container->m_border.z + static_cast<float>(std::max(minHeight, height)) + container->m_border.w;
  // Halves go to the even neighbour: borders of 5 and 5.5 around a height of 40 make 50.5 and so
  // 50, while 51.5 would make 52. Sprite, collider and container all take this one total and so
  // stay equal in height.
  const int32_t total = Engine::ToInteger(Engine::RoundHalfEven(framed));
  sprite->SetHeight(total);
  collider->SetSize({collider->Size().x, static_cast<float>(total), 0});
  container->m_size.y = static_cast<float>(total);
  container->m_is_dirty = true;
}

void UiFacade::OpenDropList(RenderContainer& list, bool downward) {
  Node* holder = GrandparentOf(list.GetNode());
  // Without "bg_sp" the margin stays as it is and the list still springs open; with it but without
  // a container the call ends in an error and no motion.
  if (const Node* background = holder ? holder->Find("bg_sp") : nullptr) {
    const auto* frame = background->Get<RenderContainer>();
    auto* container = holder->Get<RenderContainer>();
    if (!frame || !container) return MVUI::ReportError("SetPopListAnimate container null");
    // A list of 200 with borders of 8 and 8 moves the holder by 216 downward or -216 upward.
    const float distance = list.m_size.y + frame->m_border.z + frame->m_border.w;
    container->m_margin.y = downward ? distance : -distance;
  }
  SpringOpenAbove(holder);
}

void UiFacade::OpenAlignedDropList(Node& list, bool downward) {
  Node* holder = GrandparentOf(list);
  auto* container = MVUI::Require<RenderContainer>(holder, {}, "SetAimLayoutPopListAnimate container null");
  if (!container) return;
  // The sign sits in the divisor: a height of 200 gives 100 downward and -100 upward.
  container->m_margin.y = container->m_size.y / (downward ? 2.0f : -2.0f);
  SpringOpenAbove(holder);
}

void UiFacade::SetSpringTarget(Engine::KitSpringPanel& spring, Vector3 target) {
  spring.target = target;
}

Vector3 UiFacade::SpringTarget(Engine::KitSpringPanel& spring) {
  return spring.target;
}

Engine::Bounds UiFacade::OwnWidgetBounds(Node& node) {
  return Engine::KitBounds::InOwnSpace(node);
}

Engine::Bounds UiFacade::WorldWidgetBounds(Node& node) {
  return Engine::KitBounds::InWorld(node);
}

void MVUI::RebuildPanelDrawcalls(Engine::KitPanel* panel) {
  if (panel) panel->RebuildDrawCalls();
}
