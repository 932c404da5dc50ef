#pragma once

#include <list>
#include <string>
#include <variant>
#include <vector>

#include "fightgame/sim/creatures/CreatureProperties.h"
#include "fightgame/sim/creatures/TauntTable.h"
#include "fightgame/sim/map/CObject.h"
#include "fightgame/sim/skills/CActionMgr.h"
#include "fightgame/sim/skills/SkillRecords.h"

namespace MavoGame {

class CImpact;
struct AttrSkillCsvInfo;
struct MtCreatureInfo;

// A hero or a monster. It has properties and states, carries out commands (move, turn, use a skill), takes damage and
// holds impacts, and keeps its view in step.
//
// It does one of three things, its creature logic: it idles, moves or uses a skill. Apart from that it has an action
// time, during which it cannot act; a skill and being hit set it. All times are milliseconds.
//
// The groups below stand in CCreature.cpp, CreatureCommands.cpp, CreatureCombat.cpp and CreatureSkills.cpp.
class CCreature : public CObject {
 public:
  CCreature(FightStage& stage, EThingType classId, int64_t uid);

  CCreature* GetOwner() override { return this; }
  virtual int32_t GetModelID() const = 0;
  void AddTo(Hash& hash) const override;

  // Properties and states. An id outside CreatureProp is logged, reads 0 and changes nothing.

  int32_t GetPropNum(int32_t propType) const {
    return CreatureProperties::IsValid(propType) ? m_properties.Value(propType) : LogUnknownProperty(propType);
  }
  void SetPropNum(int32_t propType, int32_t value);
  void InitPropNum(int32_t propType, int32_t value) { SetPropNum(propType, value); }
  virtual void AddPropNum(int32_t propType, int32_t delta);  // keeps HP and energy within their bounds
  void AddPropPercenet(int32_t propType, int32_t perMille);
  void SetHp(int32_t hp);

  int32_t GetMaxHP() const { return GetPropNum(CREATURE_PROPID_HPMAXCUR); }
  int32_t GetHP() const { return GetPropNum(CREATURE_PROPID_HPCUR); }
  int64_t GetHPPct() const { return FixedMath::Div(FixedMath::Create(GetHP()), FixedMath::Create(GetMaxHP())); }
  int32_t GetEnergy() const { return GetPropNum(CREATURE_PROPID_ENERGY); }
  int32_t GetEnergyMax() const { return GetPropNum(CREATURE_PROPID_ENERGYMAX); }
  int32_t GetBulletNum() const { return GetPropNum(CREATURE_PROPID_BULLETNUM); }
  int32_t GetBulletMax() const { return GetPropNum(CREATURE_PROPID_BULLETMAX); }
  int32_t getCampId() const { return GetPropNum(CREATURE_PROPID_REALCAMP); }
  int64_t GetSpeed() const { return FixedMath::Create(GetPropNum(CREATURE_PROPID_MOVESPEEDLEVEL)) / 100; }

  void SetState(int32_t stateId, bool on);
  static bool CheckState(int32_t value, int32_t stateId) { return value >> (stateId & 31) & 1; }
  bool CheckState(int32_t stateId) const { return CheckState(GetPropNum(CREATURE_PROPID_STATE), stateId); }
  bool isUnbreakable() const { return CheckState(State_Unbreakable); }
  bool IsDie() const final { return GetHP() < 1; }
  bool IsLimitMove() const;

  // Camp 0 is nobody's enemy, though it counts the other camps as its enemies.
  bool isEnemy(const CCreature* obj) const { return obj && obj->getCampId() != 0 && isEnemyCamp(*obj); }
  bool isFriend(const CCreature* obj) const { return !isEnemy(obj); }
  bool isEnemyCamp(const CCreature& obj) const { return getCampId() != obj.getCampId(); }
  bool IsCanSeeObj(const CCreature& obj) const;

  void SetActionTime(int32_t ms);
  int32_t GetActionTime() const;  // what is left
  bool IsCanDoAction() const { return !IsDie() && GetActionTime() < 1; }
  int32_t GetAcceleratedTime(int32_t ms) const;

  const std::string& GetName() const { return m_name; }
  void SetName(std::string name) { m_name = std::move(name); }

  // The view and its head bar.

  void CreateHeadInitOk();
  void UpdateHeadHP();
  void UpdateHeroHeadLv();
  void UpdateCamp();
  void SetHeadVisible(bool visible);
  void ShowStateHud(int32_t stateId);
  void ShowHeadShotHud();
  void CreateEffect(int32_t effectId, int32_t bindPos);
  void ShowHeadPointer(bool show);
  void SetVisble(bool visible);
  bool IsVisible() const { return m_isVisible; }
  void PushStateCmd(int32_t stateId, bool on);
  void ClearShootSound();

  // Commands and movement.

  bool EnterFrame(int32_t frameIndex) override;
  // Carries a logic command out at once. A steered hero that cannot act yet keeps the last one for up to 200 ms.
  bool PushCommand(const IFspCmdType& cmd);

  // These turn a player's wish into a message, which comes back as a command in a later frame, on every peer.
  void SendMoveMessage(const CmdFspLogicMove& cmd);
  void SendRotationMessage(const CmdFspLogicRotation& cmd);
  void SendUseSkillMessage(const CmdFspLogicSendSkill& cmd);
  void SendSkill(int32_t skillId, Vector2d pos, Vector2d dir, const CCreature* target);

  bool DoMove(int64_t speed, int32_t skillId, Vector2d dir, bool isBarrier, int32_t from, MoveEnum moveEnum) override;
  void MoveTo(Vector2d targetPos, int64_t speed, int32_t from);  // speed 0 is its own
  // A dash, pull or knock: whatever limits its moves, without turning, and no farther than the first obstacle.
  void MoveBySkill(int32_t skillId, Vector2d targetPos, int64_t speed);
  void Teleport(Vector2d pos, int32_t from);
  void DoStop() override { DoIdle(); }
  bool DoIdle();

  void SetCreatureLogic(CmdFspEnum logic);
  CmdFspEnum GetCreatureLogic() const { return m_creatueLogic; }
  bool IsWalking() const { return m_creatueLogic == CmdFspEnum::eFspMove; }
  bool IsCreatureLogicStopped() const { return m_creatueLogicStopped; }
  void StopCreatureLogic(bool abortive, bool isBarrier = false);
  void EnableCreatureLogic(bool enabled) { m_creatureLogicEnabled = enabled; }
  bool CreatureLogicEnabled() const { return m_creatureLogicEnabled; }
  void EnableMoveLogic(bool enabled) { m_enableMoveLogic = enabled; }
  bool IsMoveLogicEnabled() const { return m_enableMoveLogic; }

  // While it shoots, a steered hero walks at a third of its speed.
  void EnterShootCombat(int32_t ms);
  void LeaveShootCombat(bool resetSpeed);

  // Damage and impacts. The impacts' hooks may add and fade impacts while the list is walked.

  // Shield, taunt, the impacts of both sides, then the HP. The attacker and the impact may be null.
  virtual void OnDamage(int32_t damage, CCreature* attacker, bool critical, int32_t skillId, CImpact* impact,
                        bool headShot);
  virtual void OnCauseDamage(int32_t damage, CCreature* target, int32_t skillId);
  void OnDamageTarget(int32_t& damage, CCreature* target, int32_t skillId);
  int32_t CalculateShield(int32_t damage);  // what passes
  // Positive heals, but not the dead.
  void HealthIncrement(int32_t increment, CCreature* sender, bool critical = false, bool headShot = false);
  virtual void OnDie(CCreature* killer);
  void KillSelf() { HealthIncrement(-GetHP(), this); }

  void BeHit(const CCreature* sender, int32_t damage);
  void SetTauntRatio(int32_t ratio);
  int64_t CurTauntId() const { return m_taunts.Current(); }
  void ClearTaunt() { m_taunts.Clear(); }
  void ClearTaunt(int64_t uid) { m_taunts.Clear(uid); }

  // An instant impact acts and is not kept; a lasting one of a type that is held starts that one's time anew.
  bool ImpactRegisterImpact(CImpact& impact);
  bool ImpactAddNewImpact(CImpact& impact, bool active);
  bool ImpactReplaceMutuallyExclusiveImpact(const CImpact& impact);
  void ImpactReplaceImpact(CImpact& dst, CImpact& src);
  void ImpactOnImpactActived(CImpact& impact);
  // A faded impact does nothing more, and leaves the list at the start of the next step.
  void ImpactOnImpactFadeOut(CImpact& impact, bool bDelEffectShow = true);
  void ImpactCleanupAllFadeOutImpacts();
  void ImpactEnterFrame(int32_t frameIndex);
  void ImpactOnFaintDisplay();
  void ImpactOnDieDisplay();
  int32_t ImpactDispelSpecificImpactByTypeId(int32_t typeId, int32_t needDispel);  // 0 or less: all
  const std::vector<std::shared_ptr<CImpact>>& ImpactGetImpactList() const { return m_impacts; }
  int32_t ImpactGetSize() const { return static_cast<int32_t>(m_impacts.size()); }
  CImpact* ImpactGetFirstImpactOfSpecificImpactId(int32_t kindId) const;  // not faded
  bool ImpactHaveImpactOfSpecificImpactId(int32_t kindId) const {
    return ImpactGetFirstImpactOfSpecificImpactId(kindId);
  }
  CImpact* ImpactGetFirstImpactOfSpecificTypeId(int32_t typeId) const;
  static int32_t GetMaxImpactNum() { return 40; }

  // Skills and cooldowns.

  bool skillAddSkill(int32_t skillId, int32_t level);
  bool SkillAddAttrSkill(int32_t skillId, int32_t level);                           // a lasting bonus to a property
  std::shared_ptr<CSkill> skillGetSkill(int32_t skillId, int32_t level = 0) const;  // null below that level
  bool ClearAllSkill();
  int32_t GetSkillIndexBySkillId(int32_t skillId) const;  // among those learned, or -1
  static bool IsNormalAttack(int32_t index) { return index == 0; }
  virtual int32_t GetSkillLvBySkillId(int32_t /*skillId*/) const { return 1; }
  // Both are made on first use and stay in place.
  CSkillInfo& GetSkillInfo(int32_t skillId) { return UseOf(skillId).info; }
  CTarDepParams& GetTarDepParams(int32_t skillId) { return UseOf(skillId).aim; }
  bool checkTargetValid(int32_t skillId, int32_t targetType, int64_t targetId) const;
  CActionMgr& Action() { return m_action; }

  void SetCooldown(int32_t cdId, int32_t cdTm, bool isRefresh);  // isRefresh tells the local hero's buttons
  bool IsCooldowned(int32_t cdId) const;                         // true when it has run out
  bool SkillIsSkillCooldowned(int32_t skillId) const;
  std::vector<std::shared_ptr<CSkill>> GetCanUseSkillList() const { return SkillsThatAreReady(true); }
  std::vector<std::shared_ptr<CSkill>> GetNoCanUseSkillList() const { return SkillsThatAreReady(false); }
  void ClearAllSkillCD();

  bool CanUseSkillNow(int32_t skillId) const;
  SystemMessageKey skillCanUseThisSkillInThisStatus(int32_t skillId) const;
  bool StartUseSkill(CmdFspLogicSendSkill cmd);  // false when it has to wait
  SystemMessageKey DoUseSkill(int32_t skillId, int32_t skillLv, const CCreature* target, Vector2d startPos,
                              Vector2d targetPos, Vector2d targetDir);

  double m_Distance = 0, m_ViewAngle = 0;  // from the local hero, as TablSelect last measured them
  int64_t m_specialLevel = 0;              // above 0 it is seen only by those of the same level
  int32_t m_BornAnimId = 0;
  int32_t m_soundUid = 0;
  int32_t m_sNSeedOfImpacts = 0;  // the last serial number

  static void Describe(Engine::TypeInfo<CCreature>& type);

 protected:
  // After every write, before the clamp of AddPropNum. For a bonus it gets the bonus and the new value.
  virtual void ApplyAttrs(int32_t propType, int32_t newValue, int32_t oldValue) = 0;
  virtual void OnSkillStarted(int32_t /*skillId*/) {}
  virtual void EnterDie() {}
  virtual bool CanExitShoot() const { return true; }

  void CreateView(const MtCreatureInfo& info, Engine::Callback<void()> onLoaded);
  void ShowLife(bool isAlive);
  void TakeBackAttrSkills();
  // Whoever sets the properties anew takes away before (-1) what lasting impacts have added, and gives it back after.
  void ApplyPropertyImpacts(int32_t sign);

 private:
  struct CdInfo {
    int32_t id, sframeIndex;
    int64_t tm;
  };
  struct SkillUse {
    int32_t skillId;
    CSkillInfo info;
    CTarDepParams aim;
  };
  struct AppliedAttribute {
    const AttrSkillCsvInfo* row;
    int32_t amount;
  };

  static int32_t LogUnknownProperty(int32_t propType);
  void AfterPropertyWrite(int32_t propType);
  void ShowFloatingText(std::string text, eHUDType type);
  void ShowBuff(bool add, int32_t effectId, int32_t bindType);

  bool StartMove(CmdFspLogicMove cmd);
  void StopByCommand();
  void StartSendChargeSkill(const CmdFspSendChargeSkill& cmd);
  bool TickMove();
  void StopWalkIfHeld();
  void RetryPendingCommand();
  bool IsMovedBySkill() const { return m_beginMove && m_from == kMoveBySkill; }
  void RenewStaleSpeed();

  void broadcastHealAndDamageMsg(const CCreature* sender, bool critical, int32_t hp);
  template <class Visit>
  void ForEachLiveImpact(const Visit& visit);

  SkillUse& UseOf(int32_t skillId);
  void ApplyAttribute(const AttrSkillCsvInfo& row, int32_t amount);
  std::vector<std::shared_ptr<CSkill>> SkillsThatAreReady(bool isReady) const;
  void TakeShootingStance(const SkillCsvInfo& skill);

  CreatureProperties m_properties;
  int32_t m_actionTime = 0, m_actionFrame = 0;
  CActionMgr m_action{*this};
  CmdFspEnum m_creatueLogic = CmdFspEnum::eFspIdle;
  bool m_creatueLogicStopped = true, m_creatureLogicEnabled = true, m_enableMoveLogic = true;
  bool m_isVisible = true;
  bool m_isSpeedStale = false;  // the object's speed is still that of a skill's move, or from before a stun
  int32_t m_enterCombatTime = 0;
  int32_t m_nextActionTime = 0;  // what is left of the pending command's window
  int32_t m_TauntRatio = 100;

  std::vector<std::shared_ptr<CImpact>> m_impacts;
  std::vector<CdInfo> mCooldownTimes;
  std::list<SkillUse> m_skillUses;
  TauntTable m_taunts;
  std::variant<std::monostate, CmdFspLogicMove, CmdFspLogicSendSkill> m_nextSkillCmd;
  std::vector<std::shared_ptr<CSkill>> mSkills;
  std::vector<AppliedAttribute> m_appliedAttributes;
  std::string m_name;
};

}  // namespace MavoGame
