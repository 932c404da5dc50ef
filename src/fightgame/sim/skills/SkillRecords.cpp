/*
 * Fills and clears a creature's record of a skill: the skill's row first, then the figures of the
 * level in use.
 */
#include "fightgame/sim/skills/SkillRecords.h"

#include "fightgame/sim/creatures/CCreature.h"

namespace MavoGame {

void CSkillInfo::Cleanup() {
  m_row = nullptr;
  m_data = nullptr;
  m_instanceId = -1;
  m_Width = m_cooldownTime = m_chargeTime = m_channelTime = 0;
}

void CSkillInfo::AssignSkill(std::shared_ptr<SkillCsvInfo> skill) {
  // Read before the move empties the pointer, which must not be null.
  m_Width = skill->Width;
  m_row = std::move(skill);
}

void CSkillInfo::AssignSkillData(const SkillDataCsvInfo& data) {
  // Keeps the address only, so the row must outlive this use of it.
  m_data = &data;
  m_instanceId = data.Id;
  m_cooldownTime = data.CdTime;
  m_chargeTime = data.ChargeTime;
  m_channelTime = data.ChannelTime;
}

int32_t CSkillInfo::GetDescriptorByIndex(int32_t index) const {
  // Checked before the data: without data, 16 answers 0 but 3 answers -1.
  if (index < 0 || index > 15) return 0;
  if (!m_data) return -1;
  return index < std::ssize(m_data->Param) ? m_data->Param[index] : 0;
}

void CTarDepParams::SetTargetObj(const CCreature* obj) {
  m_margetObjType = obj ? obj->GetClassId() : THINGCLASS_NONE;
  m_targetObjId = obj ? obj->GetUid() : -1;
}

}  // namespace MavoGame
