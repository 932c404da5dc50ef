/*
 * Builds an impact from its table row and answers for its parameters, caster and target.
 * InitImpactFromData fills the common fields first and then lets the logic's initFromData accept
 * or refuse the result. Caster and target are kept as class and id and looked up in the stage at
 * each call, so the impact holds no pointer to a creature that may be gone.
 */
#include "fightgame/sim/skills/CImpact.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/sim/skills/CImpactLogic.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

const CImpactLogic* CImpact::GetLogic() const {
  return m_stage.Logics().getImpactLogic(GetLogicId());
}

int32_t CImpact::GetImpactParam(int32_t index) const {
  // An index of 10 or more still reads the row, even when custom parameters are in use.
  if (m_useCustomParams && IsParam(index)) return m_customParams[index];
  return index >= 0 && index < std::ssize(m_pDataBlock._params) ? m_pDataBlock._params[index] : 0;
}

void CImpact::SetImpactParam(int32_t index, int32_t value) {
  // This writes to the custom list, which GetImpactParam reads only after SetCustomParams has
  // switched it on.
  if (IsParam(index)) m_customParams[index] = value;
}

void CImpact::SetCustomParams(std::span<const int32_t> customParams) {
  m_useCustomParams = true;
  // Values beyond the tenth are dropped. A short list still hides the whole start of the row: with
  // two values given to a new impact, index 5 yields 0 and not the row's number.
  std::copy_n(customParams.begin(), std::min(customParams.size(), m_customParams.size()), m_customParams.begin());
}

void CImpact::SetOwnParamByIndex(int32_t index, int32_t value) {
  if (IsParam(index)) m_ownParams[index] = value;
}

CCreature* CImpact::GetCaster() const {
  return m_stage.GetCreature(m_casterType, m_casterId);
}

CCreature* CImpact::GetTarget() const {
  return m_stage.GetCreature(m_targetType, m_taretId);
}

void CImpact::SetCaster(const CCreature& caster) {
  m_casterType = caster.GetClassId();
  m_casterId = caster.GetUid();
}

void CImpact::SetTarget(const CObject& target) {
  m_targetType = target.GetClassId();
  m_taretId = target.GetUid();
}

void CImpact::AddTo(Hash& hash) const {
  hash.Add(m_typeId, m_skillDataId, m_casterType, m_casterId, m_continuance, m_continuanceElapsed, m_intervalElapsed,
           m_flags);
  for (int32_t value : m_ownParams) hash.Add(value);
  for (int32_t index = 0; m_useCustomParams && index < MaxParams; ++index) hash.Add(m_customParams[index]);
}

std::shared_ptr<CImpact> CImpactMgr::InitImpactFromData(FightStage& stage, int32_t typeId, int32_t skillId,
                                                        CCreature* sender,
                                                        std::optional<std::span<const int32_t>> customParams,
                                                        int32_t continuance) {
  const CImpactBuffCsvInfo* row = stage.Tables().Impact(typeId);
  if (!row) {
    Engine::ReportMistake(Engine::Format("找不到id为{0}的buff数据，请联系策划~~~", typeId));
    return nullptr;
  }
  // The impact keeps a reference to the row, so the table must outlive it.
  const auto impact = std::make_shared<CImpact>(stage, *row);
  impact->m_typeId = typeId;
  if (sender) {
    const CSkillInfo& info = sender->GetSkillInfo(skillId);
    impact->m_skillId = info.GetSkillId();
    impact->m_skillDataId = info.m_instanceId;
  }
  if (customParams) impact->SetCustomParams(*customParams);
  impact->m_kindId = row->KindId;
  // With 0 and a row of 3000 it lasts 3000 ms; -1 is passed on and makes it endless.
  impact->m_continuance = continuance != 0 ? continuance : row->ContinuanceTime;
  impact->m_beginTime = stage.Frame() * kFrameMs;
  const CImpactLogic* logic = impact->GetLogic();
  // This comes last, because initFromData may read the parameters and times set above. When it
  // returns false, the caller gets null as well.
  return logic && logic->initFromData(*impact) ? impact : nullptr;
}

CCreature* CImpactMgr::getCaster(CCreature& me, CImpact& impact) {
  CCreature* caster = impact.GetCaster();
  if (caster || !impact.IsCreateByPlayer()) return caster;
  // Written into the impact, so that later calls of GetCaster find the holder too. An impact that
  // no hero made keeps its old caster, and the result is null.
  impact.SetCaster(me);
  return &me;
}

}  // namespace MavoGame
