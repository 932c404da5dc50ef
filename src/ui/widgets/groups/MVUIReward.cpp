/*
 * Fits pooled reward items into slots. All slots share one root node and one pool, kept in
 * RewardItems; the pool exists once the template prefab has loaded and MakeRewardPool has run.
 * UpdateView starts that load if needed, takes an item of the wanted type, places it and lets the
 * caller fill it. Until the pool exists it returns without showing or storing anything.
 */
#include "ui/widgets/groups/MVUIReward.h"

#include <optional>

#include "assets/resources/ResMgr.h"
#include "base/runtime/Debuger.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/pool/MVUIPool.h"

using Engine::Node;
using Engine::Vector2;

namespace {

// The pool's templates hang below the root, so the pool is of no use once the root is gone. Get it
// through RewardPool, which checks this, and not from the field.
struct RewardItems {
  Engine::Ref<Node> root;
  std::optional<MVUIPool> pool;
};

RewardItems& Rewards() {
  return Engine::FreshState<RewardItems>();
}

// Null until its template is loaded, and after its root has gone with a scene.
MVUIPool* RewardPool() {
  RewardItems& rewards = Rewards();
  if (!rewards.root) rewards.pool.reset();
  return rewards.pool ? &*rewards.pool : nullptr;
}

void MakeRewardPool(Engine::Asset* asset) {
  const auto* content = dynamic_cast<Engine::Template*>(asset);
  // Several slots can ask for the load before it ends, so later calls must not build a second
  // pool. Without a root there is nothing to hang the templates on.
  if (!content || RewardPool() || !Rewards().root) return;
  Node* items = Engine::Instantiate(*content, Rewards().root);
  items->SetName(MVUIReward::REWARD_POOL_NAME);
  items->SetLocalPosition({});
  items->SetLocalRotation({});
  Rewards().pool.emplace().Init(items, true, true);
}

}  // namespace

void MVUIReward::InitRewardPool() {
  if (RewardPool()) return;
  if (!Rewards().root) {
    Rewards().root = Node::Make("RewardRoot");
    Rewards().root->SetPosition(Widgets::HIDE_POS);
  }
  ResMgr::LoadCommonAssetObject(REWARD_PREFAB_PATH, &MakeRewardPool);
}

void MVUIReward::UnInit() {
  // The pool is cleared while its root still exists; the exchange then leaves empty state, from
  // which InitRewardPool can start again.
  if (MVUIPool* pool = RewardPool()) pool->ClearAll();
  Engine::DestroyNow(std::exchange(Rewards(), {}).root);
}

void MVUIReward::OnStart() {
  MVUIEvent::Bind(GetNode());
}

void MVUIReward::UpdateView(std::string type, const ItemCallback& onGetTrans, ItemCallback onClick) {
  InitRewardPool();
  MVUIPool* pool = RewardPool();
  if (!pool) return;
  m_onClickCallback = std::move(onClick);
  // This must come before the new type is stored, because Recycle returns the item under
  // m_rewardType. With an unchanged type the item stays and is only placed and filled again.
  if (type != m_rewardType) Recycle();
  m_rewardType = std::move(type);
  if (!m_rewardTrans && pool->HasTemplate(m_rewardType)) m_rewardTrans = pool->Pop(m_rewardType);
  if (!m_rewardTrans) return Debuger::LogError("MVUIReward: reward type [" + m_rewardType + "] not found");
  Place(*m_rewardTrans);
  onGetTrans(m_rewardTrans);
}

void MVUIReward::Place(Node& item) {
  Node& slot = GetNode();
  item.SetParent(&slot, false);
  item.SetLocalRotation({});
  item.SetActive(true);
  item.SetName(m_rewardType);
  if (item.Layer() != slot.Layer()) UiRoot::SetLayerForScripts(item, slot.Layer());
  item.SetLocalPosition({});

  Vector2 base = MVUIUtils::GetSize(item.Find("bg"));
  // The size is a divisor below, so a zero side makes both sides 100. A slot of 150 by 120 then
  // scales the item by 1.5 and 1.2.
  if (base.x == 0 || base.y == 0) base = {100, 100};
  const Vector2 size = MVUIUtils::GetSize(&slot);
  item.SetLocalScale({size.x / base.x, size.y / base.y, slot.LocalScale().z});
}

void MVUIReward::Recycle() {
  MVUIPool* pool = RewardPool();
  if (!m_rewardTrans || !pool) return;
  Node* item = std::exchange(m_rewardTrans, nullptr);
  // Hidden icons too: while a slot is being destroyed, nothing below it counts as active.
  UiRoot::ForEach<MVIcon>(*item, UiRoot::Scope::All, [](MVIcon& icon) { icon.CleanIcon(); });
  pool->Push(m_rewardType, item);
}

void MVUIReward::OnHandleClick() {
  m_onClickCallback(m_rewardTrans);
}

void MVUIReward::UseEditorValue() {
  UpdateView(editorRewardStyle.empty() ? "default_reward" : editorRewardStyle, {}, {});
}
