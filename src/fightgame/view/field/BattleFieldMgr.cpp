/*
 * Keeps the line-up as a map from own slot number to hero node and turns drags into swaps on it.
 * While a hero is dragged, OnDrag only moves nodes: the map stays as it was, so SlotOf still
 * answers the slot the hero came from. OnDragEnd then writes the swap to the map and puts both
 * heroes on their markers. CurrentIntersectIndex carries over from one OnDrag to the next which
 * hero has been moved aside, so OnDragBegin has to reset it first.
 */
#include "fightgame/view/field/BattleFieldMgr.h"

#include <limits>
#include <string>
#include <utility>

#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "engine/physics/Collider.h"
#include "fightgame/view/field/CViewCardBattleField.h"
#include "fightgame/view/field/FieldPointers.h"
#include "fightgame/view/views/CViewCreature.h"

namespace MavoGame {
namespace {

void TellScriptsOfField(std::string_view action, std::string_view parameter) {
  MsgManager::BroadcastToLua(MsgHelper::Action("user", action), parameter);
}

// Does nothing before a BattleFieldTouchEvent exists, since its OnCreated is what sets Instance.
void TakeFieldTouches(bool isOn) {
  if (BattleFieldTouchEvent* touch = BattleFieldTouchEvent::Instance) touch->GetNode().SetActive(isOn);
}

}  // namespace

void BattleFieldMgr::PrepareComplete() {
  for (const auto& [slot, hero] : RuntimeTransDict) {
    if (hero) hero->ClearChanged();
  }
  TakeFieldTouches(true);
}

void BattleFieldMgr::ClearBattleField() {
  BattleField = nullptr;
  InitTransList.clear();
  RuntimeTransDict.Clear();
  TakeFieldTouches(false);
}

// ---- The line-up ----

void BattleFieldMgr::InitBattleField(CViewCreature& viewCreature, int32_t index) {
  // This goes first because it throws for a bad slot or a missing model; the list then never gets
  // a hero that the map refused.
  OnUpHero(viewCreature, index);
  InitTransList.emplace_back(viewCreature.GetObject());
}

void BattleFieldMgr::OnUpHero(CViewCreature& viewCreature, int32_t index) {
  HandleTransform(viewCreature.GetObject(), index);
}

void BattleFieldMgr::HandleTransform(Engine::Node* trans, int32_t index) {
  // Called for its RangeError alone; the index it returns isn't needed. All three checks come
  // before Set, so a refused hero leaves the map unchanged.
  CViewCardBattleField::IndexOfSlot(index);
  if (!trans) throw Engine::NullReference("the hero for slot " + std::to_string(index) + " has no model yet");
  if (HeroOn(index)) throw Engine::DuplicateKey("slot " + std::to_string(index) + " already has a hero");
  RuntimeTransDict.Set(index, trans);
  trans->ClearChanged();
  // Taps and drags find heroes by rays against colliders, so a model without a capsule gets one.
  // With height 2 and its centre at y 1, it reaches from the node's origin to 2 above it.
  if (trans->GetBelow<Engine::CapsuleCollider>(true)) return;
  auto* body = trans->Add<Engine::CapsuleCollider>();
  body->SetRadius(0.4f);
  body->SetCentre({0, 1, 0});
  body->SetHeight(2);
}

void BattleFieldMgr::RemoveHero(CViewCreature& viewCreature, int32_t index) {
  CViewCardBattleField::IndexOfSlot(index);
  std::erase_if(InitTransList, [&](const Engine::Node* hero) { return hero == viewCreature.GetObject(); });
  RuntimeTransDict.Remove(index);
}

void BattleFieldMgr::SwapHero(Engine::Node* trans1, int32_t index1, Engine::Node* trans2, int32_t index2) {
  // Both slots are checked before either is written, so a bad second number can't leave half a
  // swap behind.
  for (const int32_t slot : {index1, index2}) CViewCardBattleField::IndexOfSlot(slot);
  for (const auto& [hero, slot] : {std::pair(trans1, index1), std::pair(trans2, index2)}) {
    if (hero) {
      RuntimeTransDict.Set(slot, hero);
    } else {
      RuntimeTransDict.Remove(slot);
    }
  }
}

Engine::Node* BattleFieldMgr::HeroOn(int32_t slot) const {
  const Engine::Ref<Engine::Node>* hero = RuntimeTransDict.Find(slot);
  return hero ? hero->Get() : nullptr;
}

// Compares node identity, so a child of a hero's node counts as nobody.
int32_t BattleFieldMgr::SlotOf(const Engine::Node& trans) const {
  for (const auto& [slot, hero] : RuntimeTransDict) {
    if (hero.Get() == &trans) return slot;
  }
  return 0;
}

void BattleFieldMgr::PutOnSlot(Engine::Node* hero, int32_t slot) const {
  if (!hero) return;
  // Without a field or a marker the hero is put at the zero position.
  const NewEntity* marker = BattleField ? BattleField->FindOwnMarker(slot) : nullptr;
  hero->SetPosition(marker ? marker->GetRealPos() : Engine::Vector3());
  hero->ClearChanged();
}

// ---- Touches ----

void BattleFieldMgr::OnPosClick(int32_t index) {
  TellScriptsOfField("action_onclick_battlefield_pos", std::to_string(index));
}

void BattleFieldMgr::OnDragBegin(Engine::Node& /*trans*/) {
  CurrentIntersectIndex = 0;
  TellScriptsOfField("action_battle_field_drag_begin", "");
}

// A marker counts at its stored position, because one that a quality marker stands in for is parked far away.
BattleFieldMgr::Intersection BattleFieldMgr::CheckIntersect(const Engine::Node& trans, float radius) const {
  // The origin comes from the map and not from where the node is now, so it holds while the hero
  // is dragged about.
  Intersection found{.origin = SlotOf(trans)};
  if (found.origin == 0 || !BattleField) return found;
  float nearest = std::numeric_limits<float>::infinity();
  for (int32_t slot = 1; slot <= CViewCardBattleField::POS_COUNT; ++slot) {
    const NewEntity* marker = BattleField->FindOwnMarker(slot);
    if (!marker || !marker->m_object) continue;
    const auto* place = marker->m_object->GetBelow<BattleFieldPos>(true);
    const float distance = Engine::Vector3::Distance(trans.Position(), marker->GetRealPos());
    // The node's own slot is skipped, or it would win at the start of each drag. With radius 1 and
    // distances 0.4 to slot 3 and 0.7 to slot 4, the target is 3; if the nearest is 1.5 away, it
    // is 0. On a tie the lower slot stays.
    if ((place && place->Index == found.origin) || !(distance < nearest)) continue;
    nearest = distance;
    found.target = place && distance < radius ? place->Index : 0;
  }
  return found;
}

void BattleFieldMgr::OnDrag(Engine::Node& trans, float radius) {
  const auto [origin, target] = CheckIntersect(trans, radius);
  if (target == CurrentIntersectIndex) return;
  // The hero who stood aside goes home before the next one makes way. Dragging from 2 over 3 puts
  // hero 3 on marker 2; going on to 4 returns hero 3 to 3 and puts hero 4 on marker 2.
  PutOnSlot(HeroOn(CurrentIntersectIndex), CurrentIntersectIndex);
  if (origin != 0) PutOnSlot(HeroOn(target), origin);
  CurrentIntersectIndex = target;
}

void BattleFieldMgr::OnDragEnd(Engine::Node& trans, float radius) {
  const auto [origin, target] = CheckIntersect(trans, radius);
  if (origin == 0) return;
  if (target == 0) return PutOnSlot(&trans, origin);
  // Has to be read before SwapHero overwrites the target's entry. It is null for an empty place,
  // and SwapHero then empties the origin.
  Engine::Node* other = HeroOn(target);
  SwapHero(&trans, target, other, origin);
  PutOnSlot(&trans, target);
  PutOnSlot(other, origin);
  TellScriptsOfField("action_battle_field_swap",
                     "{\"index1\":" + std::to_string(origin) + ",\"index2\":" + std::to_string(target) + "}");
}

}  // namespace MavoGame
