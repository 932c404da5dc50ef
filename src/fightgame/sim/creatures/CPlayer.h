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

  // Whether a player steers him. Only before he enters the map, as the next ones.
  void SetSteered(bool isSteered) { m_isSteered = isSteered; }
  // Whether he decides by himself. Only before he enters the map.
  void SetRobot(bool isRobot) { m_isRobot = isRobot; }
  // Takes effect with SetPublicPropList.
  void SetLevel(int32_t level) { m_level = level; }
  // Takes effect with SetPublicPropList.
  void SetStarNum(int32_t starNum) { m_StarNum = starNum; }
  // Has no effect.
  void SetPlayerHeadIcon(int32_t icon) { m_HeadIcon = icon; }
  // The levels of the skills in the places 1 and 2 of the skill bar. His attribute skills take theirs from the start of
  // the same list.
  void SetSkillLv(const std::vector<int32_t>& skillLv);

  bool CreateRenderInterface() override;
  bool EnterFrame(int32_t frameIndex) override;
  void CheckArea() override;
  void AddTo(Hash& hash) const override;

  bool IsSteered() const override { return m_isSteered; }
  // He decides by himself.
  bool IsRobot() const { return m_isRobot; }
  // His row in the hero table.
  int32_t GetHeroID() const { return GetPropNum(CREATURE_PROPID_OCCUPATION); }
  // The player's id.
  int32_t GetDBID() const { return GetPropNum(CREATURE_PROPID_ACTORID); }
  int32_t GetModelID() const override;
  int32_t GetPlayerHeadIcon() const { return 1; }  // always 1
  // The places around him that attackers take, so that they don't stand in each other.
  CAvoidOverlap& GetAvoid() { return m_avoid; }
  // What decides for a teammate; nil for a steered hero.
  CAiPlayer* GetAiPlayer() const { return m_AiPlayer.get(); }
  // What decides for the player's hero in automatic play; nil for all others.
  CAiMasterPlayer* GetAiMaster() const { return m_AiMaster.get(); }

  // Builds the properties anew from the tables: full HP and magazine, no energy.
  void SetPublicPropList();
  // Raises him to the level, with the properties of that; beyond the table's last level, with those of the last.
  void HandleLevelChange(int32_t nNewLevel, int32_t nOldLevel);
  void OnSkillActiveOrUpdate(int32_t index);  // spends a skill point
  void AddPropNum(int32_t propType, int32_t delta) override;

  void OnDamage(int32_t damage, CCreature* attacker, bool critical, int32_t skillId, CImpact* impact,
                bool headShot) override;
  void OnCauseDamage(int32_t damage, CCreature* target, int32_t skillId) override;
  void OnDie(CCreature* killer) override;
  // Revives him with full HP, where he first stood.
  void OnRelive();

  // The skill in that place of the skill bar, from 0. An empty place is logged and gives 0.
  int32_t GetSkillIdByIndex(int32_t index) const;
  // The place of a skill in the skill bar, from 0. A skill that isn't there is logged and gives 0.
  int32_t GetIndexBySkillId(int32_t skillId) const;
  int32_t GetSkillLvBySkillId(int32_t skillId) const override;
  // The level of a skill by its place in the list of SetSkillLv, from 1.
  int32_t GetSkillLvByIndex(int32_t index, int32_t defaultValue) const;
  // Whether he has learned the skill in that place of the bar, and its cooldown is over.
  bool GetSkillValid(int32_t index) const;
  // Whether the cooldown of the skill in that place of the bar is over.
  bool IsSkillCDByIndex(int32_t index) const { return SkillIsSkillCooldowned(GetSkillIdByIndex(index)); }

  // Whom he would aim the skill at; nil when there is nobody.
  virtual CCreature* GetTarget(int32_t skillId, float skillDistance);
  // The command for a skill, aimed by its ClickType; nothing when there is nothing to aim at.
  std::optional<CmdFspLogicSendSkill> AimSkill(int32_t skillId, CCreature* target);
  // Aims the skill and sends the player's wish to use it. Does nothing for one that is aimed at a position, at a hero
  // or not at all: SendSkill can use those.
  void PlayerUseSkill(int32_t skillId, CCreature* target);
  // The same as PlayerUseSkill, for the skill in that place of the bar.
  void PlayerUseSkillByIndex(int32_t index, CCreature* target) { PlayerUseSkill(GetSkillIdByIndex(index), target); }
  // He has fired enough bullets for his passive skill.
  bool CanUsePassiveSkill() const { return useBulletCount >= AutoSkillCostBulletCount; }
  // He has used his passive skill: the count of bullets begins again.
  void ResetUseBulletCount() { useBulletCount = 0; }
  // Fills his magazine.
  void OnReloadFinish() { SetPropNum(CREATURE_PROPID_BULLETNUM, GetBulletMax()); }

  Vector2d m_iniPos;                      // where it is revived
  Vector2d m_skillVelocity;               // the direction that it aimed last
  int32_t AutoSkillCostBulletCount = 19;  // bullets from one passive skill to the next
  // Bullets that he has fired since his last passive skill.
  int32_t useBulletCount = 0;
  // The sound of his death, by its row in the sound table.
  int32_t DeadSoundId = 0;
  // His level; his stars; what SetPlayerHeadIcon has set, which nothing shows.
  int32_t m_level = 0, m_StarNum = 0, m_HeadIcon = 0;

  static void Describe(Engine::TypeInfo<CPlayer>& type);

 protected:
  void ApplyAttrs(int32_t propType, int32_t newValue, int32_t oldValue) override;
  bool IsPlayerDriven() const override { return !m_isRobot; }
  bool CanExitShoot() const override;
  void OnSkillStarted(int32_t skillId) override;
  // He has learned it, and has what his player's buttons wait for: full energy, or enough bullets fired.
  bool HasMeansFor(int32_t skillId) const override;

 private:
  void TakeHeroRow();
  void TakeLevelAndStars();
  void CreateAis();
  int32_t LimitedByFloor(int32_t damage) const;
  int32_t BulletsForPassive() const;
  bool IsPassiveSkill(int32_t skillId) const;

  bool m_isRobot = true, m_isSteered = false;
  // Bullets that no passive skill has used up. Unlike useBulletCount, it is the same on all peers: it falls when the
  // skill starts, not when its player sends it.
  int64_t m_unusedBullets = 0;
  std::vector<int32_t> m_skillLv;
  Engine::Dictionary<int32_t, int32_t> m_skillLvDict;
  CAvoidOverlap m_avoid;
  std::unique_ptr<CAiPlayer> m_AiPlayer;
  std::unique_ptr<CAiMasterPlayer> m_AiMaster;
};

}  // namespace MavoGame
