#pragma once

#include <optional>

#include "fightgame/sim/ai/CAvoidOverlap.h"
#include "fightgame/sim/creatures/CCreature.h"

namespace MavoGame {

class CAiMasterPlayer;
class CAiPlayer;

// A hero: steered by a player, or a teammate with an AI. Its properties come from the hero tables by hero id, level and
// stars. It earns energy by hitting and being hit, and stays on the map when it is dead.
//
// What a steered hero does differently is decided here and not in CMasterPlayer, because every peer has to do it.
class CPlayer : public CCreature {
 public:
  CPlayer(FightStage& stage, int64_t uid);
  ~CPlayer() override;

  // Before it enters the map.
  void SetSteered(bool isSteered) { m_isSteered = isSteered; }
  void SetRobot(bool isRobot) { m_isRobot = isRobot; }
  void SetLevel(int32_t level) { m_level = level; }
  void SetStarNum(int32_t starNum) { m_StarNum = starNum; }
  void SetPlayerHeadIcon(int32_t icon) { m_HeadIcon = icon; }
  void SetSkillLv(const std::vector<int32_t>& skillLv);

  bool CreateRenderInterface() override;
  bool EnterFrame(int32_t frameIndex) override;
  void CheckArea() override;
  void AddTo(Hash& hash) const override;

  bool IsSteered() const override { return m_isSteered; }
  bool IsRobot() const { return m_isRobot; }
  int32_t GetHeroID() const { return GetPropNum(CREATURE_PROPID_OCCUPATION); }
  int32_t GetDBID() const { return GetPropNum(CREATURE_PROPID_ACTORID); }
  int32_t GetModelID() const override;
  int32_t GetPlayerHeadIcon() const { return 1; }  // whatever was set
  CAvoidOverlap& GetAvoid() { return m_avoid; }
  CAiPlayer* GetAiPlayer() const { return m_AiPlayer.get(); }
  CAiMasterPlayer* GetAiMaster() const { return m_AiMaster.get(); }

  // Builds the properties anew from the tables: full HP and magazine, no energy.
  void SetPublicPropList();
  void HandleLevelChange(int32_t nNewLevel, int32_t nOldLevel);
  void OnSkillActiveOrUpdate(int32_t index);  // spends a skill point
  void AddPropNum(int32_t propType, int32_t delta) override;

  void OnDamage(int32_t damage, CCreature* attacker, bool critical, int32_t skillId, CImpact* impact,
                bool headShot) override;
  void OnCauseDamage(int32_t damage, CCreature* target, int32_t skillId) override;
  void OnDie(CCreature* killer) override;
  void OnRelive();

  // An index is a slot of the skill bar. An empty one, or a skill in none, is logged and gives 0.
  int32_t GetSkillIdByIndex(int32_t index) const;
  int32_t GetIndexBySkillId(int32_t skillId) const;
  int32_t GetSkillLvBySkillId(int32_t skillId) const override;
  int32_t GetSkillLvByIndex(int32_t index, int32_t defaultValue) const;
  bool GetSkillValid(int32_t index) const;
  bool IsSkillCDByIndex(int32_t index) const { return SkillIsSkillCooldowned(GetSkillIdByIndex(index)); }

  virtual CCreature* GetTarget(int32_t skillId, float skillDistance);
  // The command for a skill, aimed by its ClickType; nothing when there is nothing to aim at.
  std::optional<CmdFspLogicSendSkill> AimSkill(int32_t skillId, CCreature* target);
  void PlayerUseSkill(int32_t skillId, CCreature* target);  // aims and sends it
  void PlayerUseSkillByIndex(int32_t index, CCreature* target) { PlayerUseSkill(GetSkillIdByIndex(index), target); }
  bool CanUsePassiveSkill() const { return useBulletCount >= AutoSkillCostBulletCount; }
  void ResetUseBulletCount() { useBulletCount = 0; }
  void OnReloadFinish() { SetPropNum(CREATURE_PROPID_BULLETNUM, GetBulletMax()); }

  Vector2d m_iniPos;                      // where it is revived
  Vector2d m_skillVelocity;               // the direction that it aimed last
  int32_t AutoSkillCostBulletCount = 19;  // bullets from one passive skill to the next
  int32_t useBulletCount = 0;
  int32_t DeadSoundId = 0;
  int32_t m_level = 0, m_StarNum = 0, m_HeadIcon = 0;

  static void Describe(Engine::TypeInfo<CPlayer>& type);

 protected:
  void ApplyAttrs(int32_t propType, int32_t newValue, int32_t oldValue) override;
  bool IsPlayerDriven() const override { return !m_isRobot; }
  bool CanExitShoot() const override;

 private:
  void TakeHeroRow();
  void TakeLevelAndStars();
  void CreateAis();
  int32_t LimitedByFloor(int32_t damage) const;

  bool m_isRobot = true, m_isSteered = false;
  std::vector<int32_t> m_skillLv;
  Engine::Dictionary<int32_t, int32_t> m_skillLvDict;
  CAvoidOverlap m_avoid;
  std::unique_ptr<CAiPlayer> m_AiPlayer;
  std::unique_ptr<CAiMasterPlayer> m_AiMaster;
};

}  // namespace MavoGame
