/*
 * Turns the units of a battle into views on models and takes them all back at the end. The
 * scripts' lists come first through SetCardTrans, then LoadCharacter gives each unit a free model
 * at its position or has one loaded. Other models come from the resource loader or the entity
 * manager through callbacks, which must first check that their unit is still wanted. Bind or
 * LoadBomb attaches the view, Keep records it, and Release works through those records and empties
 * the roots.
 */
#include "cardbattle/view/stage/UnitBinder.h"

#include <algorithm>
#include <utility>

#include "assets/resources/ResMgr.h"
#include "base/runtime/Debuger.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/ScriptReference.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "ui/root/paths/Children.h"

namespace CardView {
namespace {

constexpr int32_t kBombModel = 613020202;

// Scales the first child and leaves the root's own scale alone. The factor is multiplied in, so a
// second call adds to the first: a child at 2 with a factor of 1.5 ends at 3.
void SetModelChildScale(Node& model, fp scale) {
  if (model.ChildCount() > 0) model.Child(0)->SetLocalScale(model.Child(0)->LocalScale() * scale.AsFloat());
}

void LoadCharacterTwinModel(RPGBattleCharacter& view) {
  const RPGBattleCard& card = view.CardData();
  // The view is held by a reference that can go empty, because it may be destroyed while the
  // twin's model is loading.
  const auto arrive = [view = Ref(&view)](Engine::Value, Node* twin) {
    if (!view || !twin) return Engine::DestroyNow(twin);
    view->body.SetTwinTrans(*twin);
    SetModelChildScale(*twin, view->CardData().twin_scale);
  };
  ResMgr::LoadRPGModel(RPGBattleMapUtil::GetCharacterName(card.m_twin_id, card.is_titan), arrive, {}, &view.GetNode());
}

// Compares addresses, so it asks for this very unit and not for one with the same card.
bool IsInCurrentWave(const LogicCharacter& unit) {
  return std::ranges::count(unit.mLogicBattleManager->GetBothSides(), &unit) > 0;
}

Engine::ScriptTable ListIn(const Engine::Table& lists, const std::string& name) {
  const auto* list = lists.Get(name).Find<Engine::ScriptTable>();
  if (!list) throw Engine::ArgumentError("\"" + name + "\" must be a table");
  return *list;
}

}  // namespace

void UnitBinder::FindRoots(Node& manager) {
  m_leftRoot = manager.Find("battle_state_root/hero_root/left_root");
  m_rightRoot = manager.Find("battle_state_root/hero_root/right_root");
  m_hudRoot = manager.Find("UI_Root/hud_root");
}

// The three tables share their keys and the position table leads: an entry without a node gets
// null, one without a handle gets 0. Entries with the same position stay in the order in which
// they are read, so keys 1 and 2 that both map to position 3 give two models there.
UnitBinder::Models UnitBinder::ReadModels(const Engine::Table& lists, const std::string& side) {
  const Engine::ScriptTable nodes = ListIn(lists, side + "_trans_list");
  const Engine::ScriptTable handles = ListIn(lists, side + "_entity_handle_list");
  Models models;
  for (const auto& [key, position] : ListIn(lists, side + "_pos_list").Entries()) {
    if (!position.AsInt32()) throw Engine::ArgumentError("a position must be an integer");
    const Model model{dynamic_cast<Node*>(nodes.Get(key).AsObject()), handles.Get(key).AsInt32().value_or(0)};
    models.emplace(*position.AsInt32(), model);
  }
  return models;
}

void UnitBinder::SetCardTrans(const Engine::Table& lists) {
  // The left side waits in a local until the right side has been read too. If either read throws,
  // both members still hold their old models.
  Models left = ReadModels(lists, "self");
  m_rightModels = ReadModels(lists, "enemy");
  m_leftModels = std::move(left);
}

void UnitBinder::LoadCharacter(const LogicBattleManager& battle) {
  // Has to exist before the first model is requested: Watch ties its weak pointers to this object,
  // and without it they would count as expired at once.
  m_life = std::make_shared<char>();
  for (LogicCharacter* unit : UnitsOfAllWaves(battle)) {
    const bool isLeft = unit->m_card->is_player;
    BindAtPosition(*unit, isLeft ? m_leftModels : m_rightModels, isLeft ? m_leftRoot : m_rightRoot);
  }
}

// There are three outcomes. No living node at the position is an error, and the unit gets no view.
// A node that carries no view yet is taken, the first in list order. If all are taken, the unit
// loads its own model: with two nodes at position 3, a third unit there does so.
void UnitBinder::BindAtPosition(LogicCharacter& unit, const Models& models, Node* root) {
  const auto [first, last] = models.equal_range(unit.m_card->m_pos);
  const auto exists = [](const auto& entry) { return static_cast<bool>(entry.second.node); };
  if (std::none_of(first, last, exists)) {
    return Debuger::LogError("----------->>>该pos没有对应的Transform: " + std::to_string(unit.m_card->m_pos));
  }
  const auto free = std::find_if(first, last, [&](const auto& entry) {
    return exists(entry) && !entry.second.node->template Get<RPGBattleCharacter>();
  });
  if (free == last) return LoadOwnModel(unit, root);
  RPGBattleCharacter& view = Bind(unit, free->second);
  // Bind has already activated the current wave; this also hides the body of a boss until its
  // entrance.
  if (!unit.m_card->is_player && IsInCurrentWave(unit)) ShowEnemy(view);
}

void UnitBinder::LoadSingleCharacter(LogicCharacter& unit) {
  LoadOwnModel(unit, m_leftRoot);
}

void UnitBinder::LoadOwnModel(LogicCharacter& unit, Node* root) {
  const auto arrive = [this, watched = Watch(unit)](Engine::Value, Node* model) {
    const auto unit = watched.lock();
    // Two checks are needed: the lock fails once the battle is released, and the search fails if
    // the battle goes on without this unit.
    const bool isWanted = unit && std::ranges::count(UnitsOfAllWaves(*unit->mLogicBattleManager), unit.get());
    if (!isWanted || !model) return Engine::DestroyNow(model);
    RPGBattleCharacter& view = Bind(*unit, {model});
    // Marks the node as the view's to destroy, unlike the models that the scripts have placed.
    view.OwnModel();
    // The view did not exist before the model arrived, so its bar is set up here.
    if (RPGBattleManager* manager = RPGBattleManager::Instance()) manager->screen.InitCharacterBar(view);
  };
  const RPGBattleCard& card = *unit.m_card;
  ResMgr::LoadRPGModel(RPGBattleMapUtil::GetCharacterName(card.type_id, card.is_titan), arrive, {}, root);
}

// The entity and its model must already exist; the handle goes to the view, which removes the
// entity in DestroySelf.
void UnitBinder::SpawnCharacter(int32_t entityHandle, LogicCharacter& unit) {
  const auto* entities = MavoGame::EntityMgr::Instance();
  const MavoGame::NewEntity* entity = entities ? entities->Find(entityHandle) : nullptr;
  if (!entity || !entity->GetObject()) {
    return Debuger::LogError("The spawned unit has no model: entity " + std::to_string(entityHandle));
  }
  Bind(unit, {entity->GetObject(), entityHandle}).body.PlayWalkAction(EnumWalkActionType::Walk);
}

void UnitBinder::LoadBomb(LogicCharacter& bomb) {
  auto* entities = MavoGame::EntityMgr::Instance();
  if (!entities) return;
  auto description = std::make_shared<MavoGame::EntityBaseInfo>();
  description->m_resID = kBombModel;
  description->m_vPos = bomb.GetPosition().ToVector3();
  description->m_ilayer = MavoGame::eEL_Dynamic;
  const auto arrive = [this, watched = Watch(bomb)](std::shared_ptr<MavoGame::NewEntity> entity) {
    const auto bomb = watched.lock();
    Node* model = entity->GetObject();
    // The bomb may have died, or its battle ended, while the model was loading. The entity is then
    // removed rather than left without a view.
    if (!bomb || bomb->m_card->is_dead || !model) return MavoGame::EntityMgr::Required().RemoveEntity(entity->m_hid);
    model->SetActive(false);  // a pooled model starts its animations anew
    model->SetActive(true);
    RPGBattleCharacter& view = *model->Add<RPGBattleBossBomb>();
    view.SetLogicCharacter(*bomb);
    view.SetEntityHandleId(entity->m_hid);
    // The position is read again, because the bomb may have moved since the request.
    model->SetPosition(bomb->GetPosition().ToVector3());
    Keep(view);
  };
  // Forgets the bombs whose entities are gone, so the list does not grow through a long battle.
  std::erase_if(m_bombHandles, [&](int32_t handle) { return !entities->Find(handle); });
  m_bombHandles.push_back(entities->CreateEntity(MavoGame::eEntityType::eBattleEntity, description, arrive));
}

// Unit and view are joined first, because the later steps read the card through the view.
// Activation comes after placing and scaling, and units of later waves stay hidden.
RPGBattleCharacter& UnitBinder::Bind(LogicCharacter& unit, const Model& model) {
  RPGBattleCharacter& view = *model.node->Add<RPGBattleCharacter>();
  view.SetLogicCharacter(unit);
  view.SetEntityHandleId(model.entityHandle);
  view.texts.InitHud(m_hudRoot);
  view.body.Place();
  SetModelChildScale(*model.node, unit.m_card->main_scale);
  if (unit.m_card->HasTwin()) LoadCharacterTwinModel(view);
  model.node->SetActive(IsInCurrentWave(unit));
  Keep(view);
  return view;
}

void UnitBinder::Keep(RPGBattleCharacter& view) {
  // Views can be destroyed elsewhere, for example by a bomb's own death, so the empty references
  // are dropped here.
  std::erase_if(m_views, [](const RPGBattleCharacter* kept) { return !kept; });
  m_views.emplace_back(&view);
}

void UnitBinder::ShowEnemy(RPGBattleCharacter& view) {
  view.GetNode().SetActive(true);
  if (view.CardData().is_boss) view.body.SetBodyActive(false);
}

void UnitBinder::Release() {
  // Goes first: from here on the watches are expired, and a model that arrives late is destroyed
  // instead of bound.
  m_life = nullptr;
  for (const Ref<RPGBattleCharacter>& view : std::exchange(m_views, {})) {
    if (view) view->DestroySelf();
  }
  for (const int32_t handle : std::exchange(m_bombHandles, {})) {
    // A bomb with a view has already had its entity removed by DestroySelf. What is still found
    // here are bombs whose model has not arrived.
    if (auto* entities = MavoGame::EntityMgr::Instance(); entities && entities->Find(handle))
      entities->RemoveEntity(handle);
  }
  for (Node* root : {m_leftRoot.Get(), m_rightRoot.Get()}) {
    if (root) UiRoot::DestroyChildrenLater(*root);
  }
}

}  // namespace CardView
