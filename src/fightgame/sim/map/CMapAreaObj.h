#pragma once

#include "fightgame/sim/map/CObject.h"

namespace MavoGame {

struct MapAreaCsvData;

// A rectangle from the area table. Stage events show it, and a steered hero hides it by walking in.
class CMapAreaObj : public CObject {
 public:
  CMapAreaObj(FightStage& stage, int32_t dataTypeId, int64_t uid);

  bool CreateRenderInterface() override { return m_AreaData != nullptr; }
  void EnterScene() override;
  void Destory() override;
  void AddTo(Hash& hash) const override { hash.Add(m_DataTypeID, m_isShow); }

  void SetShow(bool active);
  bool IsShow() const { return m_isShow; }
  int32_t GetDataTypeId() const { return m_DataTypeID; }  // its row

  static void Describe(Engine::TypeInfo<CMapAreaObj>& type);

 private:
  void CreateEffects();
  void DestroyEffects();

  int32_t m_DataTypeID;
  const MapAreaCsvData* m_AreaData;
  int32_t m_MapAreaEffectId = 0, m_MapAreaArrowEffectId = 0;
  bool m_isShow = false;
};

}  // namespace MavoGame
