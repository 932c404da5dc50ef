/*
 * Lends icons from one shared pool to reward placeholders. Init loads the root whose children are
 * the templates, and AdoptRewardRoot builds the pool when the copy arrives. UpdateView returns the
 * icon shown before, takes one of the new type, fits it to the placeholder and lets the caller
 * fill it. A lent icon bears the placeholder's name, so last_reward_type is what tells where it
 * belongs on its return.
 */
#include "ui/legacy/widgets/MVReward.h"

#include "assets/resources/ResMgr.h"
#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitPicture.h"
#include "engine/physics/Collider.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "ui/legacy/scroll/MVScrollView.h"
#include "ui/legacy/scroll/MVScrollView2.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/older/MVItemPool.h"
#include "ui/widgets/older/RenderContainer.h"

using Engine::Node;
using Engine::Vector2;

namespace {

struct RewardIcons {
  MVItemPool m_item_pool;
  Engine::Ref<Node> m_reward_root;
};

RewardIcons& SharedIcons() {
  return Engine::FreshState<RewardIcons>();
}

void AdoptRewardRoot(Engine::Object* copy) {
  auto* root = dynamic_cast<Node*>(copy);
  // Without a node the root stays unset, and the next Init loads it again.
  if (!root) return;
  RewardIcons& icons = SharedIcons();
  if (icons.m_reward_root) return Engine::DestroyNow(root);  // it was asked for twice while it was being loaded
  root->SetName("reward_root");
  icons.m_reward_root = root;
  icons.m_item_pool.Init(root);
}

}  // namespace

void MVReward::Init() {
  if (SharedIcons().m_reward_root) return;
  // The old root may be gone while the pool still refers to nodes from it, so both are reset
  // before loading.
  SharedIcons() = {};
  ResMgr::LoadObjectInstantiate("UI/Prefab/reward_root", AdoptRewardRoot);
}

// For "gem" it measures the sprite at "gem/bg" below the root. If the root, the node or the sprite
// is missing, the fallback size applies.
Vector2 MVReward::GetRewardSizeByType(std::string_view reward_type) {
  Node* root = SharedIcons().m_reward_root;
  const Node* background = root ? root->Find(std::string(reward_type) + "/bg") : nullptr;
  const auto* sprite = background ? background->Get<Engine::KitSprite>() : nullptr;
  return sprite ? sprite->LocalSize() : Vector2{100, 100};
}

void MVReward::UpdateView(std::string reward_type, IconCallback trans_callback, IconCallback clk_callback) {
  Node& placeholder = GetNode();
  const auto* container = placeholder.Get<RenderContainer>();
  if (!m_missing.Check(container, *this, "RenderContainer")) return;
  const Vector2 size = container->m_size;
  Init();
  m_trans_callback = std::move(trans_callback);
  m_clk_callback = std::move(clk_callback);
  // Has to run before last_reward_type changes, because the old icon is returned under that name.
  ClearPlaceholder();

  target = SharedIcons().m_item_pool.GetItem(reward_type);
  // While the root is still loading there is no icon to lend, and the placeholder stays empty
  // until UpdateView is called again.
  if (!target) return;
  target->SetParent(&placeholder, false);
  target->SetName(placeholder.Name());
  last_reward_type = std::move(reward_type);
  UiRoot::SetLayerForSystem(*target, placeholder.Layer());
  // A container of 150 by 50 over a background of 100 by 100 gives the factors 1.5 and 0.5. The
  // check keeps a zero size out of the division.
  if (const Vector2 natural = GetRewardSizeByType(last_reward_type); natural.x > 0 && natural.y > 0) {
    const Engine::Vector3 covering(size.x / natural.x, size.y / natural.y, 0);
    if (placeholder.LocalScale() != covering) placeholder.SetLocalScale(covering);
  }
  // In place of the slot that showed the pooled icon before.
  Engine::KitEventRelay::Of(*target).listeners.click.Set({this, [this](Node*) { OnHandleClick(); }});
  m_trans_callback(target);
  // The callback may have destroyed the icon or replaced it, so the reference is tested again.
  if (target) FitCollider(size);
}

void MVReward::ClearPlaceholder() {
  RewardIcons& icons = SharedIcons();
  const bool isPooled = icons.m_reward_root && icons.m_item_pool.HasItem(last_reward_type);
  UiRoot::ForEachChild(GetNode(), [&](Node& child) {
    if (!isPooled) return Engine::DestroyNow(&child);
    // UpdateView had given the icon the placeholder's name. It gets its type back before it enters
    // the pool, which is handed only the node.
    child.SetName(last_reward_type);
    icons.m_item_pool.AddItem(&child);
    child.SetParent(icons.m_reward_root, false);
    UiRoot::SetLayerForSystem(child, icons.m_reward_root->Layer());
    child.SetActive(false);
  });
}

// The icon takes touches, so it has to pass drags on to the scroll view around it.
void MVReward::FitCollider(Vector2 size) {
  auto* collider = target->Get<Engine::BoxCollider>();
  if (!collider) return;
  // A size of 120 by 80 with scale 2 gives a collider of 60 by 40.
  collider->SetSize(size / scale);
  if (auto* view = target->GetAbove<MVScrollView>(true)) {
    // A pooled icon may already have a relay from an earlier place, so that one is pointed at the
    // new view instead of adding a second.
    target->GetOrAdd<Engine::KitCameraDragRelay>()->target = view->GetDraggableCamera();
  }
  if (auto* view = target->GetAbove<MVScrollView2>(true)) {
    target->GetOrAdd<Engine::KitScrollDragRelay>()->target = view->GetScrollView();
  }
}

int32_t MVReward::GetDepth() {
  // The sprite is gone after the first call, so its depth is kept, as is the 0 that stands for no
  // sprite.
  if (!depth) {
    auto* sprite = GetNode().Get<Engine::KitSprite>();
    depth = sprite ? sprite->Depth() : 0;
    Engine::DestroyNow(sprite);
  }
  return *depth;
}
