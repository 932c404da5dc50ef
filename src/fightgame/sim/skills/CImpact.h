#pragma once

#include <array>
#include <optional>
#include <span>

#include "base/math/Hash.h"
#include "fightgame/sim/stage/Enumerations.h"
#include "fightgame/sim/stage/StagePart.h"
#include "framework/config/combat/SkillTables.h"

namespace MavoGame {

class CCreature;
class CImpactLogic;
class CObject;

// Why an impact has ended: Time when its time was over, None in all other cases.
enum class FadeOutResult { None, Time, Damages, ReachPos, Skill };

// One effect on a creature, instant or lasting, made from a row of the impact table. Its logic decides what it does;
// all that changes is here. Skills make it and CMap::RegisterImpactEvent delivers it. Times are milliseconds.
class CImpact : public StagePart, public std::enable_shared_from_this<CImpact> {
 public:
  static constexpr int32_t MaxParams = 10;

  CImpact(FightStage& stage, const CImpactBuffCsvInfo& row) : StagePart(stage), m_pDataBlock(row) {}

  // Its row in the impact table.
  const CImpactBuffCsvInfo& GetDataBlock() const { return m_pDataBlock; }
  const CImpactLogic* GetLogic() const;
  // What it does; see docs/fights.md.
  int32_t GetLogicId() const { return m_pDataBlock.LogicId; }
  // It lasts for a time.
  bool IsOvertimed() const { return m_pDataBlock.IsCont; }
  // It acts again and again, if it lasts.
  bool IsIntervaled() const { return m_pDataBlock.IsInterval; }
  bool IsFaintDisPlay() const { return m_pDataBlock.IsLoop; }  // a stun ends it
  int32_t GetStandFlag() const { return m_pDataBlock.Stand; }  // with 0 the invulnerable refuse it
  // Milliseconds from one action to the next.
  int32_t GetInterval() const { return m_pDataBlock.Interval; }
  // The effect that is seen on the creature; 0 is none.
  int32_t GetEffectId() const { return m_pDataBlock.EffectId; }
  int32_t GetEffectBone() const { return m_pDataBlock.EffectBind; }
  int32_t GetSkillLvValue(int32_t skillLv, int32_t defaultValue) const {
    return m_pDataBlock.GetValueBySkilllv(skillLv, defaultValue);
  }

  // The row's parameters, or the custom ones if it was made with some. 0 beyond the list.
  int32_t GetImpactParam(int32_t index) const;
  void SetImpactParam(int32_t index, int32_t value);
  void SetCustomParams(std::span<const int32_t> customParams);
  bool IsUseCustomParams() const { return m_useCustomParams; }
  // The working values of its logic.
  int32_t GetOwnParamByIndex(int32_t index) const { return IsParam(index) ? m_ownParams[index] : 0; }
  void SetOwnParamByIndex(int32_t index, int32_t value);

  // Null when there is none, or it has left the map.
  CCreature* GetCaster() const;
  CCreature* GetTarget() const;
  void SetCaster(const CCreature& caster);
  void SetTarget(const CObject& target);

  // It has ended.
  bool IsFadeOut() const { return m_flags & kFadeOut; }
  // It came from a critical hit.
  bool IsCriticalHit() const { return m_flags & kCritical; }
  // It came from a hero.
  bool IsCreateByPlayer() const { return m_flags & kCreateByPlayer; }
  void MarkFadeOutFlag() { m_flags |= kFadeOut; }
  void MarkCriticalFlag() { m_flags |= kCritical; }
  void MarkCreateByPlayerFlag() { m_flags |= kCreateByPlayer; }

  void AddTo(Hash& hash) const;

  // Counts the lasting impacts of its creature; -1 for an instant one.
  int32_t m_serialNo = -1;
  // Its row in the impact table.
  int32_t m_typeId = -1;
  // The column KindId of its row.
  int32_t m_kindId = -1;
  // The skill that it came from, and that skill's row for its level.
  int32_t m_skillId = -1, m_skillDataId = -1;
  EThingType m_casterType = THINGCLASS_NONE, m_targetType = THINGCLASS_NONE;
  int64_t m_casterId = -1, m_taretId = 0;
  int32_t m_continuance = 0;  // -1 is endless
  int32_t m_continuanceElapsed = 0, m_intervalElapsed = 0;
  int32_t m_beginTime = 0;  // the stage's time when it was made
  int32_t m_flags = 0;
  FadeOutResult m_fadeResult = FadeOutResult::None;
  bool m_isRelease = false;  // while it replaces another, or is replaced
  bool miss = false;

  static void Describe(Engine::TypeInfo<CImpact>& type);

 private:
  static constexpr int32_t kFadeOut = 1, kCritical = 2, kCreateByPlayer = 4;
  static bool IsParam(int32_t index) { return index >= 0 && index < MaxParams; }

  const CImpactBuffCsvInfo& m_pDataBlock;
  std::array<int32_t, MaxParams> m_ownParams{}, m_customParams{};
  bool m_useCustomParams = false;
};

class CImpactMgr {
 public:
  // Null for a type without a row (logged) or without a logic. A continuance of 0 takes the row's.
  static std::shared_ptr<CImpact> InitImpactFromData(FightStage& stage, int32_t typeId, int32_t skillId,
                                                     CCreature* sender,
                                                     std::optional<std::span<const int32_t>> customParams = {},
                                                     int32_t continuance = 0);
  // For a hero that has left the map, the holder stands in from now on.
  static CCreature* getCaster(CCreature& me, CImpact& impact);
};

}  // namespace MavoGame
