/*
 * Animates list items that enter, appear, move or disappear. Items that leave the list are handed
 * to Retire first; then BeginEntry or BeginChange gives the items their animation, and Advance
 * shows the state for the current time until each one ends. Retired items keep their instance
 * while they fade out, and go back to m_instances afterwards. The animation of an item is held in
 * its m_anim_param, so it can be carried over to the item's next record.
 */
#include "ui/legacy/list/ListAnimations.h"

#include <algorithm>

#include "assets/resources/ResMgr.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/kit/KitPanel.h"
#include "engine/physics/Collider.h"
#include "ui/root/paths/Names.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/AnimCurve.h"

namespace Legacy {

using Engine::Node;
using Engine::Vector3;

namespace {

constexpr float kChangeSeconds = 0.3f;
constexpr float kEntrySeconds = 0.15f, kEntryDelayStep = 0.02f, kHorizontalEntrySeconds = 2;
constexpr Vector3 kEntryOffset{-50, 0};
constexpr float kBobHeight = 10;

ItemAnimParam ChangeFromNow(ItemAnimStatus status, Vector3 position = {}) {
  return {status, Engine::Clock::Time(), 0, kChangeSeconds, 0, position};
}

bool WasPlaced(const ListItem& item) {
  return item.m_position != Vector3() && item.m_size != Engine::Vector2();
}

// Never quite 0, because the kit drops invisible widgets.
float FadeAlpha(float visibility) {
  // A visibility of 0.5 gives 0.505, and 1 gives exactly 1.
  return 0.01f + 0.99f * visibility;
}

// The instance gets a panel of its own at the first call, one depth above the panel around the
// content and in the same sorting layer and order. Later calls only change the alpha.
void SetItemAlpha(Node& instance, float alpha, const Node& content) {
  auto* panel = instance.Get<Engine::KitPanel>();
  if (!panel) {
    panel = instance.Add<Engine::KitPanel>();
    if (const auto* outer = Engine::KitPanel::Of(&content)) {
      panel->SetSortingLayer(outer->SortingLayer());
      panel->SetSortingOrder(outer->SortingOrder());
      panel->SetDepth(outer->Depth() + 1);
    }
  }
  panel->SetAlpha(alpha);
}

}  // namespace

void EntryCurves::Load() {
  // The callback keeps `this`, so the object has to live until the asset has arrived. A curve that
  // isn't found leaves its pointer as it was.
  ResMgr::LoadObject("UI/Scene/MainCity/city_anim_curve", [this](Engine::Asset* asset) {
    const auto* loaded = dynamic_cast<Engine::Template*>(asset);
    if (!loaded) return;
    const auto take = [&](std::string_view name, std::shared_ptr<Engine::Curve>& curve) {
      const Node* child = loaded->Root().Find(name);
      if (const auto* holder = child ? child->Get<AnimCurve>() : nullptr) curve = holder->curve;
    };
    take("list_view_scale_curve", scaleAnimCurve);
    take("list_view_alpha_curve", alphaAnimCurve);
    take("list_view_position_curve", positionAnimCurve);
  });
}

void ListAnimations::Retire(std::vector<ListItemPtr> holders) {
  m_removing_item_list.insert(m_removing_item_list.end(), holders.begin(), holders.end());
}

void ListAnimations::RecycleRetired() {
  // The list is emptied before the first item is recycled, so nothing that happens meanwhile sees
  // half of it.
  for (const ListItemPtr& item : std::exchange(m_removing_item_list, {})) m_instances.Recycle(*item);
}

void ListAnimations::BeginEntry(std::span<const ListItemPtr> items, const Stage& stage) {
  const float now = Engine::Clock::Time();
  for (const ListItemPtr& item : items) {
    // Items start one after another from the end where the list begins to show. Of 5 items, the
    // one with index 4 has rank 4 going forward and waits 0.08 seconds in a vertical list; going
    // backward its rank is 0 and it starts at once.
    const auto rank = static_cast<float>(stage.isForward ? item->m_idx : std::ssize(items) - 1 - item->m_idx);
    const float scaleDelay = horizontalDelay * rank;
    item->m_anim_param =
        stage.isHorizontal
            ? ItemAnimParam{ItemAnimStatus::New, now, 0, kHorizontalEntrySeconds, scaleDelay, {}}
            : ItemAnimParam{ItemAnimStatus::New, now, kEntryDelayStep * rank, kEntrySeconds, scaleDelay, kEntryOffset};
  }
  // An entry shows no removals, so what was retired goes back right away.
  RecycleRetired();
}

void ListAnimations::BeginChange(std::span<const ListItemPtr> items, const ItemsByHash& before,
                                 const ItemsByHash& now) {
  for (const ListItemPtr& item : items) {
    // An item without a hash can't be recognized, so it counts as new, like one whose old record
    // was never laid out.
    const auto match = item->m_hash ? before.find(*item->m_hash) : before.end();
    if (match == before.end() || !WasPlaced(*match->second)) {
      item->m_anim_param = ChangeFromNow(ItemAnimStatus::Add);
      continue;
    }
    // The status of a record outside the window outlasts its animation.
    const ItemAnimParam& running = match->second->m_anim_param;
    // An animation that still runs goes on from where it is, since a new one would make the item
    // jump.
    if (running.m_status != ItemAnimStatus::None && Engine::Clock::Time() < running.m_end_time()) {
      item->m_anim_param = running;
      item->m_anim_param.m_horizontal_scale_delay = 0;
    } else {
      item->m_anim_param = ChangeFromNow(ItemAnimStatus::Move, match->second->m_position);
    }
  }
  for (const ListItemPtr& item : std::vector(m_removing_item_list)) {
    // Only an item that has really left the list and was visible fades out. One that is merely
    // held by a new record is recycled, as are those without a hash.
    const bool isGone = item->m_hash && !now.contains(*item->m_hash) && item->m_trans && WasPlaced(*item);
    if (isGone || item->m_anim_param.m_status == ItemAnimStatus::Remove) {
      BeginRemoval(*item);
    } else {
      m_instances.Recycle(*item);
    }
  }
  std::erase_if(m_removing_item_list, [](const ListItemPtr& item) { return !item->m_trans; });
}

// The instance goes on showing its old content, but can no longer be clicked.
void ListAnimations::BeginRemoval(ListItem& item) {
  // A removal already under way keeps its start time, so frequent changes can't put off its end.
  if (item.m_anim_param.m_status != ItemAnimStatus::Remove) item.m_anim_param = ChangeFromNow(ItemAnimStatus::Remove);
  m_instances.Fill(item);
  if (!item.m_trans) return;
  item.m_trans->SetName(MVUI::RemoveParams(item.m_trans->Name()));
  UiRoot::ForEach<Engine::Collider>(*item.m_trans, UiRoot::Scope::All,
                                    [](Engine::Collider& collider) { collider.SetEnabled(false); });
}

// Returns true when at least one animation ended in this call. The end is checked before anything
// is drawn, so the last step is the resting transform or the recycling, not a pose just short of
// it.
bool ListAnimations::Advance(const Stage& stage) {
  const float now = Engine::Clock::Time();
  bool hasEnded = false;
  for (const ListItemPtr& item : m_removing_item_list) {
    if (now >= item->m_anim_param.m_end_time()) {
      m_instances.Recycle(*item);
      hasEnded = true;
    } else {
      Show(*item, stage);
    }
  }
  std::erase_if(m_removing_item_list, [](const ListItemPtr& item) { return !item->m_trans; });

  for (const ListItemPtr& item : m_instances.Holders()) {
    // Items that are not in use are passed over and keep their status, even past the end time.
    if (item->m_anim_param.m_status == ItemAnimStatus::None || item->m_status != ItemStatus::Using) continue;
    if (now >= item->m_anim_param.m_end_time()) {
      item->m_anim_param.m_status = ItemAnimStatus::None;
      ListInstances::ResetTransform(*item);
      hasEnded = true;
    } else {
      Show(*item, stage);
    }
  }
  return hasEnded;
}

void ListAnimations::Show(const ListItem& item, const Stage& stage) const {
  if (!item.m_trans) return;
  const ItemAnimParam& animation = item.m_anim_param;
  if (animation.m_status == ItemAnimStatus::New && stage.isHorizontal) return ShowHorizontalEntry(item, stage);

  Node& instance = *item.m_trans;
  // The lower bound holds a delayed item in its first pose until its begin time.
  const float progress =
      std::clamp((Engine::Clock::Time() - animation.m_begin_time()) / animation.m_duration, 0.0f, 1.0f);
  // m_position has two meanings: for a move it is the old place, for an entry it is an offset from
  // the new one.
  if (animation.m_status == ItemAnimStatus::Move) {
    instance.SetLocalPosition(Vector3::Lerp(animation.m_position, item.m_position, progress));
  } else if (animation.m_status == ItemAnimStatus::New) {
    // At a progress of 0.4 the offset of -50 has shrunk to -30.
    instance.SetLocalPosition(item.m_position + animation.m_position * (1 - progress));
    SetItemAlpha(instance, FadeAlpha(progress), stage.panel);
  } else {
    // A removal is an addition played backwards.
    const float presence = animation.m_status == ItemAnimStatus::Add ? progress : 1 - progress;
    // Half the size aside keeps one edge still if the instance scales around its middle. At a
    // height of 100 and a presence of 0.25, the middle is 37.5 higher and the half height is 12.5,
    // so the upper edge stays at 50.
    const Vector3 aside = stage.isHorizontal ? Vector3(-item.m_size.x / 2, 0) : Vector3(0, item.m_size.y / 2);
    instance.SetLocalPosition(item.m_position + aside * (1 - presence));
    instance.SetLocalScale(Vector3::One * presence);
    SetItemAlpha(instance, FadeAlpha(presence), stage.panel);
  }
}

void ListAnimations::ShowHorizontalEntry(const ListItem& item, const Stage& stage) const {
  const ItemAnimParam& animation = item.m_anim_param;
  const float elapsed = Engine::Clock::Time() - animation.m_begin_time();
  const auto sample = [&](const std::shared_ptr<Engine::Curve>& curve, float seconds, float atRest) {
    // An item without the curve, or from maxAnimIdx on, stands at its resting value. A maxAnimIdx
    // below 1 sets no limit.
    return curve && (maxAnimIdx < 1 || item.m_idx < maxAnimIdx) ? curve->At(seconds / animation.m_duration) : atRest;
  };
  // Only the scale waits for the item's turn; position and alpha follow the full elapsed time.
  // With a delay of 0.5 seconds, the scale curve is read at 0.25 after 1 second, the others at
  // 0.5.
  const float growing = std::max(0.0f, elapsed - animation.m_horizontal_scale_delay);
  Node& instance = *item.m_trans;
  instance.SetLocalScale(Vector3::One * sample(stage.curves.scaleAnimCurve, growing, 1));
  instance.SetLocalPosition(item.m_position +
                            Vector3(0, sample(stage.curves.positionAnimCurve, elapsed, 0) * kBobHeight));
  SetItemAlpha(instance, sample(stage.curves.alphaAnimCurve, elapsed, 1), stage.panel);
}

}  // namespace Legacy
