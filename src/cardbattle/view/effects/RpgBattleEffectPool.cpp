/*
 * Lends out effect entities and takes them back, with all state in one fresh-state struct.
 * LoadEffect reuses an idle entity of the same key or makes a new one, whose node
 * PrepareLoadedEffect finishes when it arrives. AddEffect puts an entity back, at once or from a
 * timer routine on the helper component. The list of made entities covers idle and lent ones
 * alike, so Clear can destroy them all at the end of a battle.
 */
#include "cardbattle/view/effects/RpgBattleEffectPool.h"

#include <utility>

#include "assets/ManagerHelpers.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "core/device/DeviceManager.h"
#include "engine/device/Clock.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Routine.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Text.h"

namespace {

using PooledEntity = RpgBattleEffectPool::Entity;

struct EffectPoolState {
  Engine::Dictionary<std::string, std::vector<PooledEntity>> idle;
  std::vector<PooledEntity> made;  // in this battle, idle or not
  size_t sweepAt = 0;              // how many make the next search for dead ones worth while
  Engine::Ref<RpgBattleEffectHelper> helper;
  bool hasInitBattle = false;
};

EffectPoolState& EffectPool() {
  return Engine::FreshState<EffectPoolState>();
}

RpgBattleEffectHelper& EffectTimers() {
  if (!EffectPool().helper) EffectPool().helper = &Assets::EnsureHelper<RpgBattleEffectHelper>();
  return *EffectPool().helper;
}

// Destroyed entities met on the way are dropped for good. Null means that the caller has to make a
// new one.
PooledEntity TakeIdleEffect(const std::string& key) {
  std::vector<PooledEntity>* idle = EffectPool().idle.Find(key);
  while (idle && !idle->empty()) {
    PooledEntity entity = std::move(idle->back());
    idle->pop_back();
    if (!entity->IsDestroyed()) return entity;
  }
  return nullptr;
}

// An effect that died with its unit still holds its resource.
void ReleaseDeadEffects(EffectPoolState& pool) {
  std::erase_if(pool.made, [](const PooledEntity& entity) {
    if (entity->IsDestroyed()) entity->Destroy();
    return entity->IsDestroyed();
  });
  // With 30 left, the next search waits until there are 110, so its cost stays small against the
  // number of effects made.
  pool.sweepAt = 2 * pool.made.size() + 50;
}

PooledEntity MakeEffect(std::shared_ptr<MavoGame::EntityBaseInfo> description, MavoGame::EntityCallback notify) {
  if (EffectPool().made.size() >= EffectPool().sweepAt) ReleaseDeadEffects(EffectPool());
  const PooledEntity entity = MavoGame::NewEntity::Make<CardBattleEntity>(
      0, std::move(notify), MavoGame::eEntityType::eEffectEntity, std::move(description));
  EffectPool().made.push_back(entity);
  return entity;
}

void PrepareLoadedEffect(std::shared_ptr<MavoGame::NewEntity> entity) {
  const Engine::Node* parent = entity->GetEntityBaseInfo()->m_parent;
  if (!entity->GetObject()) return;
  if (!parent) return entity->Destroy(true);  // it would stand at the top of the scene
  const RPGBattleManager* manager = RPGBattleManager::Instance();
  // A parent on layer 0 has no layer of its own to pass on, so the effect takes the battle
  // manager's; any other parent's layer was already given in LoadEffect.
  if (parent->Layer() == 0 && manager) entity->SetLayer(manager->GetNode().Layer());
  RpgBattleEffectPool::SetLowHigh(*entity->GetObject());
}

// Holds the entity by shared pointer while it waits. The id is the one from the time of
// scheduling, so AddEffect can tell whether the effect has been returned since.
Engine::Routine ReturnEffectLater(PooledEntity entity, float time, int32_t reuseId) {
  co_await Engine::Seconds(time);
  RpgBattleEffectPool::AddEffect(entity, reuseId);
}

}  // namespace

void RpgBattleEffectPool::Init() {
  EffectPool() = {};
  EffectTimers();
}

void RpgBattleEffectPool::InitBattle() {
  EffectPool().hasInitBattle = true;
}

bool RpgBattleEffectPool::HasInitBattle() {
  return EffectPool().hasInitBattle;
}

void RpgBattleEffectPool::Clear() {
  EffectPoolState& pool = EffectPool();
  pool.hasInitBattle = false;
  pool.idle.Clear();
  // Ends the waiting routines before the entities go, so that none returns a destroyed effect to
  // the next battle.
  if (pool.helper) pool.helper->StopAllRoutines();
  for (const Entity& entity : std::exchange(pool.made, {})) entity->Destroy();
}

CardView::HeldEffect RpgBattleEffectPool::LoadEffect(std::string_view effect_path, Engine::Node& parent) {
  // "Skill/Fire_01" gives "fire_01". Without a separator, npos + 1 wraps to 0 and the whole name
  // is kept.
  const std::string key = Engine::ToLower(effect_path.substr(effect_path.find_last_of("/\\") + 1));
  if (const Entity entity = TakeIdleEffect(key)) {
    entity->SetParent(&parent, true);
    entity->SetPos(parent.Position());
    entity->SetRot(parent.Rotation());
    // The last user may have mirrored it through a negative scale.
    entity->SetScale({1, 1, 1});
    entity->SetShow(true);
    return CardView::HeldEffect(entity);
  }
  auto description = std::make_shared<MavoGame::EntityBaseInfo>();
  description->m_strName = key;
  description->m_parent = &parent;
  description->m_ilayer = parent.Layer();
  description->m_vPos = parent.Position();
  description->m_vRotate = parent.Euler();
  return CardView::HeldEffect(MakeEffect(std::move(description), &PrepareLoadedEffect));
}

CardView::HeldEffect RpgBattleEffectPool::LoadDefaultEffect() {
  return CardView::HeldEffect(MakeEffect(std::make_shared<MavoGame::EntityBaseInfo>(), nullptr));
}

void RpgBattleEffectPool::AddEffect(const Entity& entity, int32_t reuseId) {
  if (!entity || reuseId != GetReuseId(*entity)) return;
  // Raised before anything else happens to the entity: if its timer and its cast both hold id 4,
  // the first return makes it 5 and the second one no longer matches.
  ++entity->m_hid;
  const std::string& name = entity->GetEntityBaseInfo()->m_strName;
  if (name.empty() || entity->IsDestroyed()) return entity->Destroy();
  // Must be the same lower-case key that LoadEffect looks up.
  EffectPool().idle[Engine::ToLower(name)].push_back(entity);
  entity->AddToPool();
}

void RpgBattleEffectPool::AddEffectAsyn(const Entity& entity, float time, int32_t reuseId) {
  if (time <= 0) return AddEffect(entity, reuseId);
  EffectTimers().AddEffectAsyn(entity, time, reuseId);
}

void RpgBattleEffectPool::SetLowHigh(Engine::Node& effect) {
  // A time scale of exactly 1.5 doesn't count as fast, and outside a battle none does.
  const bool isFast = CardView::Battle() && Engine::Clock::TimeScale() > 1.5f;
  if (!DeviceManager::IsHighLevel() || isFast) SetActiveSelf(effect.Find("high"), false);
}

void RpgBattleEffectHelper::AddEffectAsyn(RpgBattleEffectPool::Entity entity, float time, int32_t reuseId) {
  StartRoutine(ReturnEffectLater(std::move(entity), time, reuseId));
}
