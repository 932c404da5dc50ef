/*
 * Keeps the soldiers of an army in the slots of its formation, which are offsets that turn with
 * the centre. In SoldierMove the world positions in m_soldiers lead and the models follow them. In
 * CenterMove the models ride on the soldiers' root, and the positions are read back from them when
 * a walk begins. StartSoldierMove opens a walk, and MoveSoldiers advances it until the soldiers
 * are in place and then closes it.
 */
#include <algorithm>
#include <utility>

#include "engine/device/Guarded.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "worldmap/march/ArmyMove.h"
#include "worldmap/march/SoldierStep.h"

void ArmyMove::SetMoveType(EnumMoveType type) {
  if (std::exchange(_moveType, type) == type) return;
  if (type == EnumMoveType::CenterMove) {
    // Brings the root to the centre before the riding starts, while the models stay where they are
    // seen.
    if (_centerTrans) SetSoldierRootPosAndKeepSoldierPos(_centerTrans->Position());
  } else {
    UpdateSoldierPosListByTrans();  // first: soldiers without a model stand in their slots around the root
    SetSoldierRootPosAndKeepSoldierPos({});
  }
}

void ArmyMove::SetCurLayout(int32_t baseLayout, int32_t layout) {
  _baseLayout = baseLayout;
  _curLayout = layout;
}

void ArmyMove::AddLayoutFollowPoint(int32_t layout, Points slots) {
  if (!_layoutFollowPoints.Contains(layout)) _layoutFollowPoints.Add(layout, std::move(slots));
}

// The offset of the soldier's slot from the centre, in the world's axes.
std::optional<Engine::Vector3> ArmyMove::TurnedSlot(int32_t index) const {
  const Points* slots = _layoutFollowPoints.Find(_curLayout);
  // No slot for an unknown formation or an index beyond its places; callers then use the centre or
  // leave the model alone.
  if (!slots || index < 0 || index >= std::ssize(*slots)) return std::nullopt;
  return _centerTrans ? _centerTrans->Rotation() * (*slots)[index] : (*slots)[index];
}

void ArmyMove::InitSoldierData(int32_t count) {
  // New soldiers stand at the origin and count as arrived, so they don't walk before
  // StartSoldierMove. A negative count gives none.
  m_soldiers.assign(std::max(count, 0), {});
}

void ArmyMove::AddSoldierTrans(int32_t index, Node* model) {
  if (_soldierTransDict.Contains(index)) return;
  // A null model is recorded too and takes the index, so a later model for the same soldier is
  // ignored.
  _soldierTransDict.Add(index, model);
  if (!model) return;
  if (_moveType != EnumMoveType::CenterMove) {
    if (index >= 0 && index < std::ssize(m_soldiers)) model->SetPosition(m_soldiers[index].position);
  } else if (const std::optional<Vector3> slot = TurnedSlot(index)) {
    model->SetLocalPosition(*slot);
    model->SetRotation({});
  }
}

void ArmyMove::ClearSoldierObjList() {
  _soldierTransDict.Clear();
  m_soldiers.clear();
}

void ArmyMove::SetSoldierPos(int32_t index, float x, float y, float z) {
  PlaceSoldier(index, {x, y, z});
}

// The list and the model are updated separately: a soldier without a model still has a position,
// and a model whose index is outside the list is still moved.
void ArmyMove::PlaceSoldier(int32_t index, Vector3 position) {
  if (index >= 0 && index < std::ssize(m_soldiers)) m_soldiers[index].position = position;
  const Engine::Ref<Node>* found = _soldierTransDict.Find(index);
  if (Node* model = found ? found->Get() : nullptr) model->SetPosition(position);
}

void ArmyMove::GetSoldierPosXYZ(int32_t index, float& x, float& y, float& z) const {
  const bool isRiding = _moveType == EnumMoveType::CenterMove;
  if (!isRiding && (index < 0 || index >= std::ssize(m_soldiers))) {
    throw Engine::RangeError("The march has no soldier " + Engine::ToText(index) + ".");
  }
  const Vector3 position = isRiding ? GetSoldierWorldPos(index) : m_soldiers[index].position;
  x = position.x, y = position.y, z = position.z;
}

Engine::Vector3 ArmyMove::GetSoldierWorldPos(int32_t index) const {
  if (const Engine::Ref<Node>* model = _soldierTransDict.Find(index)) return *model ? (*model)->Position() : Vector3();
  const Vector3 offset = TurnedSlot(index).value_or(Vector3());
  return _soldierRoot ? _soldierRoot->ToWorld(offset) : offset;
}

void ArmyMove::UpdateSoldierPosListByTrans() {
  for (int32_t i = 0; i < std::ssize(m_soldiers); ++i) m_soldiers[i].position = GetSoldierWorldPos(i);
}

void ArmyMove::SetSoldierRootPosAndKeepSoldierPos(Vector3 position) {
  if (!_soldierRoot) return;
  std::vector<std::pair<Node*, Vector3>> kept;
  // The world places are taken before the root moves, since models below it are carried along, and
  // are put back afterwards.
  for (const auto& [index, model] : _soldierTransDict) {
    if (model) kept.emplace_back(model, model->Position());
  }
  _soldierRoot->SetPosition(position);
  for (const auto& [model, place] : kept) model->SetPosition(place);
}

void ArmyMove::StartSoldierMove(bool isSoldierMoveEnable) {
  _startSoldierMove = true;
  ++m_soldierOrders;
  for (Soldier& soldier : m_soldiers) soldier.hasArrived = false;
  // UpdateRotate calls this in each step that turns the army. A repeated call only marks the
  // soldiers as under way; the work below is for a real change in CenterMove.
  const bool hasChanged = std::exchange(_isSoldierMoveEnable, isSoldierMoveEnable) != isSoldierMoveEnable;
  if (!hasChanged || _moveType != EnumMoveType::CenterMove) return;
  // While the soldiers rode, their stored positions fell behind the models. Without this they
  // would jump back to where the last walk ended.
  if (isSoldierMoveEnable) return UpdateSoldierPosListByTrans();
  for (const auto& [index, model] : _soldierTransDict) {
    if (const std::optional<Vector3> slot = TurnedSlot(index); slot && model) model->SetLocalPosition(*slot);
  }
}

const ArmyMove::Points* ArmyMove::SlotsToWalkTo() const {
  const bool isRiding = _moveType == EnumMoveType::CenterMove && !_isSoldierMoveEnable;
  if (!_startSoldierMove || !_isSoldierActive || isRiding || !_centerTrans) return nullptr;
  const Points* slots = _layoutFollowPoints.Find(_curLayout);
  return slots && !slots->empty() ? slots : nullptr;
}

void ArmyMove::MoveSoldiers(float deltaTime) {
  const Points* slots = nullptr;
  Vector3 centre;
  Engine::Quaternion rotation;
  // Looks the formation up afresh, because a callback may change the layout, drop the slots or
  // take away the centre, and the old pointer could then dangle.
  const auto findFormation = [&] {
    slots = SlotsToWalkTo();
    if (slots) centre = _centerTrans->Position(), rotation = _centerTrans->Rotation();
    return slots != nullptr;
  };
  if (!findFormation()) return;

  const uint32_t orders = m_soldierOrders;
  bool haveAllArrived = true, areAllAtSlots = true;
  for (int32_t i = 0; i < std::ssize(m_soldiers); ++i) {
    Soldier& soldier = m_soldiers[i];
    if (soldier.hasArrived) continue;
    const bool ridesLater = _moveType == EnumMoveType::CenterMove;
    // A soldier without a slot heads for the centre itself: with 12 soldiers and 10 slots these
    // are the indices 10 and 11.
    const Vector3 slot = i < std::ssize(*slots) ? centre + rotation * (*slots)[i] : centre;
    const bool isAtSlot = WorldMap::IsSameSpot(soldier.position, slot);
    // Stays true only in CenterMove, and only if nobody handled in this step is away from his
    // slot.
    areAllAtSlots &= isAtSlot && ridesLater;
    // While the centre moves nobody counts as arrived, since his slot moves on with it.
    if (isAtSlot && !IsCentreMoving()) {
      // Marked before the callback: if that calls StartSoldierMove, the flag is cleared again and
      // must stay so. The callback may also empty the list, so the soldier isn't touched after it.
      soldier.hasArrived = true;
      Engine::Guarded([&] { _soldierMoveEndCallback(i + 1); });
      if (!findFormation()) return;
    } else {
      haveAllArrived = false;
      const float nearestFactor = ridesLater ? WorldMap::kSoldierCatchUpFactor : 1;
      PlaceSoldier(i, WorldMap::StepSoldier(soldier.position, slot, _soldierSpeed, deltaTime, nearestFactor));
    }
  }
  if (orders != m_soldierOrders) return;  // a callback has sent them off again
  // With no soldiers at all the loop leaves this true, and the walk ends at once.
  if (haveAllArrived) _startSoldierMove = false;
  // Lets the soldiers ride again as soon as they are in their slots, even while the centre still
  // moves and no arrival is recorded.
  if (areAllAtSlots && _isSoldierMoveEnable) _isSoldierMoveEnable = _startSoldierMove = false;
}
