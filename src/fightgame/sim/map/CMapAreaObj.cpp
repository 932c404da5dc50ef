/*
 * Puts a rectangle from a table row on the map and, while it is shown, keeps two effects over it.
 * The constructor takes place and size from the row, and entering the map fixes the corners.
 * SetShow and Destory both end the effects, which are handled apart from the object's view.
 */
#include "fightgame/sim/map/CMapAreaObj.h"

#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

CMapAreaObj::CMapAreaObj(FightStage& stage, int32_t dataTypeId, int64_t uid)
    : CObject(stage, THINGCLASS_MAPAREA, uid),
      m_DataTypeID(dataTypeId),
      m_AreaData(stage.Tables().areas.GetCSVData(stage.Map().GetSceneId(), dataTypeId).get()) {
  if (!m_AreaData) return;
  Place(Vector2d(m_AreaData->Pos) * 2, CAlgo::DirOfAngle(m_AreaData->Dir));
  // The position is doubled into map units, but the size is not, as it serves as a half size: 4
  // gives 4 map units to each side, 8 in all, which are 4 in the scene.
  SetBarrierSize(FixedMath::Create(m_AreaData->Size.x), FixedMath::Create(m_AreaData->Size.z));
}

void CMapAreaObj::EnterScene() {
  CalcBarrier();
  CObject::EnterScene();
}

void CMapAreaObj::Destory() {
  DestroyEffects();
  CObject::Destory();
}

void CMapAreaObj::SetShow(bool active) {
  m_isShow = active;
  // Ends the old pair first, since showing twice would lose its handles.
  DestroyEffects();
  if (active && m_AreaData) CreateEffects();
}

void CMapAreaObj::CreateEffects() {
  constexpr int32_t kAreaEffect = 330000008, kArrowEffect = 300028;
  const Engine::Vector3 scale(m_AreaData->Size.x, m_AreaData->Size.z, m_AreaData->Size.y);
  const Engine::Vector3 angles(0, static_cast<float>(m_AreaData->Dir), 0);
  // Holds the stage weakly, so that the callback does nothing once the stage is gone.
  const auto shape = [weak = m_stage.weak_from_this(), scale, angles](int32_t handle) {
    if (const auto stage = weak.lock()) stage->Tell(&StageView::ShapeEffect, handle, scale, angles);
  };
  const Engine::Vector3 pos = GetWorldPos(), rotation = CMap::ToWorldPos(m_dirPos);
  m_MapAreaEffectId = m_stage.Tell(&StageView::CreateEffect, EffectRequest{kAreaEffect, pos, rotation, 0, 1, shape});
  m_MapAreaArrowEffectId = m_stage.Tell(&StageView::CreateEffect, EffectRequest{kArrowEffect, pos, rotation});
}

void CMapAreaObj::DestroyEffects() {
  m_stage.Map().DestroyEffect(m_MapAreaEffectId);
  m_stage.Map().DestroyEffect(m_MapAreaArrowEffectId);
}

}  // namespace MavoGame
