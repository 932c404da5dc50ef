/*
 * Places five ground markers on each side as entities and keeps their handles in four arrays,
 * plain and quality for either side, indexed by slot number less one. ShowPosition creates the
 * plain markers once and reuses them later. A quality marker takes its position from the plain
 * one, which is hidden but not removed, so the plain marker has to exist first. SetPositionInfo
 * writes slot and side onto the model, either from the set-up given to CreateEntity or directly
 * when a marker is reused.
 */
#include "fightgame/view/field/CViewCardBattleField.h"

#include <string>
#include <utility>

#include "engine/values/Error.h"
#include "fightgame/view/field/BattleFieldMgr.h"
#include "fightgame/view/field/FieldPointers.h"
#include "fightgame/view/views/Placement.h"

namespace MavoGame {
namespace {

constexpr int32_t kSlotMarkerResource = 180100;  // those of the qualities follow it
constexpr int32_t kMarkerRenderQueue = 3010;

void HideMarker(int32_t handle) {
  if (const std::shared_ptr<NewEntity> marker = EntityMgr::Required().GetEnity(handle)) marker->SetShow(false, true);
}

// The handle is zeroed in the caller's array as it is passed on, so a second call for the same
// entry does nothing.
void RemoveMarker(int32_t& handle) {
  if (handle != 0) EntityMgr::Required().RemoveEntity(std::exchange(handle, 0));
}

}  // namespace

// Turns 1 to 5 into 0 to 4; 0 and 6 throw.
size_t CViewCardBattleField::IndexOfSlot(int32_t slot) {
  if (slot < 1 || slot > POS_COUNT) throw Engine::RangeError("the battle field has no slot " + std::to_string(slot));
  return slot - 1;
}

void CViewCardBattleField::ShowPosition(const Positions& selfPosList, const Positions& enemyPosList) {
  // Extra positions are allowed and ignored, as only the first five are read.
  if (std::ssize(selfPosList) < POS_COUNT || std::ssize(enemyPosList) < POS_COUNT)
    throw Engine::ArgumentError("each side of the battle field needs five positions");
  if (IsDestroyed()) return;
  HandlePosistionList(selfPosList, SelfPosEntityArray, true);
  HandlePosistionList(enemyPosList, EnemyPosEntityArray, false);
}

void CViewCardBattleField::HandlePosistionList(const Positions& posList, Markers& entityArray, bool isSelf) {
  for (int32_t index = 0; index < POS_COUNT; ++index) {
    const Engine::Vector3 position = posList[index];
    if (const std::shared_ptr<NewEntity> marker = EntityMgr::Required().GetEnity(entityArray[index])) {
      marker->SetShow(true, true);
      // A position that isn't finite leaves an existing marker at its stored place; a new marker
      // starts at zero instead.
      marker->SetPos(IsFinite(position) ? position : marker->GetRealPos());
      SetPositionInfo(*marker, index + 1, isSelf);
    } else {
      entityArray[index] = CreateMarker(0, IsFinite(position) ? position : Engine::Vector3(), index + 1, isSelf);
      // Only plain markers are handed to AddEnt. The quality ones aren't, which is why
      // HideAllPosition and OnDestroy walk their arrays separately.
      AddEnt(entityArray[index]);
    }
  }
}

int32_t CViewCardBattleField::CreateMarker(int32_t quality, Engine::Vector3 position, int32_t slot, bool isSelf) {
  const auto description = std::make_shared<EntityBaseInfo>();
  // Quality 0 is the plain marker; quality 3 gives resource 180103.
  description->m_resID = kSlotMarkerResource + quality;
  description->m_vPos = position;
  description->m_ilayer = LayerForBuild();
  const auto setUp = WhileAlive(this, [slot, isSelf](CViewCardBattleField& field, std::shared_ptr<NewEntity> marker) {
    field.SetPositionInfo(*marker, slot, isSelf);
    marker->SetRenderQueue(kMarkerRenderQueue);
  });
  return EntityMgr::Required().CreateEntity(eEntityType::eNone, description, setUp);
}

void CViewCardBattleField::SetPositionInfo(NewEntity& entity, int32_t index, bool isSelf) const {
  auto* slot = entity.m_object && !IsDestroyed() ? entity.m_object->GetBelow<BattleFieldPos>(true) : nullptr;
  // A marker reused before it has a model is passed over here. Nothing is lost, because the set-up
  // from its creation carries the same slot and side.
  if (!slot) return;
  slot->Index = index;
  slot->IsSelf = isSelf;
  slot->OnBattleFieldPosClick = {&BattleFieldMgr::Required(), &BattleFieldMgr::OnPosClick};
}

void CViewCardBattleField::ShowPosQuality(bool self, int32_t pos, int32_t quality) {
  const size_t index = IndexOfSlot(pos);
  const std::shared_ptr<NewEntity> plain = EntityMgr::Required().GetEnity(SlotMarkers(self)[index]);
  if (!plain) return;
  plain->SetShow(false, true);
  // The old quality marker must go before its entry is overwritten, or its handle would be lost
  // and the entity would stay.
  RemoveMarker(QualityMarkers(self)[index]);
  QualityMarkers(self)[index] = CreateMarker(quality, plain->GetRealPos(), pos, self);
}

void CViewCardBattleField::HidePosQuality(bool self, int32_t pos) {
  const size_t index = IndexOfSlot(pos);
  if (const std::shared_ptr<NewEntity> plain = EntityMgr::Required().GetEnity(SlotMarkers(self)[index])) {
    plain->SetShow(true, true);
    plain->SetBaseInfo();
  }
  // Done even when the plain marker is gone, so a quality marker can't outlast it.
  RemoveMarker(QualityMarkers(self)[index]);
}

void CViewCardBattleField::HideAllPosition() {
  // Walks a copy, so a change to the handle list while markers are hidden can't upset the loop.
  for (const int32_t handle : std::vector(Handles())) HideMarker(handle);
  for (const bool self : {true, false}) {
    for (const int32_t handle : QualityMarkers(self)) HideMarker(handle);
  }
}

NewEntity* CViewCardBattleField::FindOwnMarker(int32_t slot) const {
  // Answers null for a number out of range, where IndexOfSlot would throw.
  return slot >= 1 && slot <= POS_COUNT ? EntityMgr::Required().Find(SelfPosEntityArray[slot - 1]) : nullptr;
}

void CViewCardBattleField::OnDestroy() {
  for (const bool self : {true, false}) {
    for (int32_t& handle : QualityMarkers(self)) RemoveMarker(handle);
    // The plain markers were given to AddEnt, so only their handles are forgotten here.
    SlotMarkers(self) = {};
  }
}

}  // namespace MavoGame
