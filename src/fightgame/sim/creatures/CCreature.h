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
class CCreature : public CObject {
 public:
  // The groups below stand in CCreature.cpp, CreatureCommands.cpp, CreatureCombat.cpp and CreatureSkills.cpp.

  CCreature(FightStage& stage, EThingType classId, int64_t uid);

  CCreature* GetOwner() override { return this; }
  // The model of its view, by its id in the resource list.
  virtual int32_t GetModelID() const = 0;
  void AddTo(Hash& hash) const override;

  // Properties and states. An id outside CreatureProp is logged, reads 0 and changes nothing.

  // A property by its number in CreatureProp. An unknown one is logged and gives 0.
  int32_t GetPropNum(int32_t propType) const {
    return CreatureProperties::IsValid(propType) ? m_properties.Value(propType) : LogUnknownProperty(propType);
  }
  // Sets a property. An unknown one is logged and changes nothing.
  void SetPropNum(int32_t propType, int32_t value);
  // The same as SetPropNum.
  void InitPropNum(int32_t propType, int32_t value) { SetPropNum(propType, value); }
  // Adds to a property. HP and energy stay within their bounds.
  virtual void AddPropNum(int32_t propType, int32_t delta);
  // Raises a property by so many thousandths of its value, until the same is taken away again.
  void AddPropPercenet(int32_t propType, int32_t perMille);
  // Within 0 and the maximum. At 0 it counts as dead, but goes on standing there: to kill it, call KillSelf instead.
  void SetHp(int32_t hp);

  // The HP that it can have, with all bonuses.
  int32_t GetMaxHP() const { return GetPropNum(CREATURE_PROPID_HPMAXCUR); }
  // The HP that it has left; below 1 it is dead.
  int32_t GetHP() const { return GetPropNum(CREATURE_PROPID_HPCUR); }
  // The part of its HP that it has left, from 0 to 65536.
  int64_t GetHPPct() const { return FixedMath::Div(FixedMath::Create(GetHP()), FixedMath::Create(GetMaxHP())); }
  // Heroes gain it in the fight, and spend it on their skills.
  int32_t GetEnergy() const { return GetPropNum(CREATURE_PROPID_ENERGY); }
  // With so much energy it can use its skill.
  int32_t GetEnergyMax() const { return GetPropNum(CREATURE_PROPID_ENERGYMAX); }
  // How many bullets it has left.
  int32_t GetBulletNum() const { return GetPropNum(CREATURE_PROPID_BULLETNUM); }
  // How many bullets it has after reloading.
  int32_t GetBulletMax() const { return GetPropNum(CREATURE_PROPID_BULLETMAX); }
  // Creatures of different camps are enemies, but those of camp 0 are nobody's.
  int32_t getCampId() const { return GetPropNum(CREATURE_PROPID_REALCAMP); }
  // How fast it can walk, in 65536ths of a map unit per second.
  int64_t GetSpeed() const { return FixedMath::Create(GetPropNum(CREATURE_PROPID_MOVESPEEDLEVEL)) / 100; }

  // Switches a state on or off, by its number in DState. Only a stun is seen.
  void SetState(int32_t stateId, bool on);
  // Whether a state is on in a value of the property CREATURE_PROPID_STATE.
  static bool CheckState(int32_t value, int32_t stateId) { return value >> (stateId & 31) & 1; }
  // Whether it is in that state, by its number in DState.
  bool CheckState(int32_t stateId) const { return CheckState(GetPropNum(CREATURE_PROPID_STATE), stateId); }
  // No hit can hurt it now.
  bool isUnbreakable() const { return CheckState(State_Unbreakable); }
  // It has no HP left.
  bool IsDie() const final { return GetHP() < 1; }
  // Something keeps it from walking: a state, its death or its action time.
  bool IsLimitMove() const;

  // Whether the other one is of another camp. One of camp 0 is nobody's enemy, but has enemies. False for nil.
  bool isEnemy(const CCreature* obj) const { return obj && obj->getCampId() != 0 && isEnemyCamp(*obj); }
  // The opposite of isEnemy; true for nil.
  bool isFriend(const CCreature* obj) const { return !isEnemy(obj); }
  // Whether the two are of different camps, also camp 0.
  bool isEnemyCamp(const CCreature& obj) const { return getCampId() != obj.getCampId(); }
  // Whether it notices the other one, who may be hidden.
  bool IsCanSeeObj(const CCreature& obj) const;

  // For so many milliseconds it cannot act. Fast creatures need less.
  void SetActionTime(int32_t ms);
  int32_t GetActionTime() const;  // what is left
  // It is alive and its action time is over.
  bool IsCanDoAction() const { return !IsDie() && GetActionTime() < 1; }
  // How long it takes over what usually takes so many milliseconds.
  int32_t GetAcceleratedTime(int32_t ms) const;

  // Its name, which nothing shows.
  const std::string& GetName() const { return m_name; }
  // Keeps a name for scripts; nothing shows it.
  void SetName(std::string name) { m_name = std::move(name); }

  // The view and its head bar.

  // Fills the bar above its head, when that has been made.
  void CreateHeadInitOk();
  // Shows its HP in the bar above its head.
  void UpdateHeadHP();
  // Shows no level: only the heads of camps have one, and this empties its text.
  void UpdateHeroHeadLv();
  // Tells its view whether it is on the player's side. The bar above its head doesn't show that.
  void UpdateCamp();
  // Shows or hides the bar above its head.
  void SetHeadVisible(bool visible);
  // Has no effect: the words for a stun and for silence are not shown.
  void ShowStateHud(int32_t stateId);
  // Has no effect: the word for a head shot is not shown.
  void ShowHeadShotHud();
  // Shows an effect at a point of its body, by their numbers in the effect table and in eBindType. Cars, chests and
  // others without a head bar don't show it.
  void CreateEffect(int32_t effectId, int32_t bindPos);
  // Shows or hides the arrow above its head.
  void ShowHeadPointer(bool show);
  // Shows or hides its model and the bar above its head. It takes part in the fight either way.
  void SetVisble(bool visible);
  // What SetVisble has set.
  bool IsVisible() const { return m_isVisible; }
  // Tells its view that a state is on or off, without switching it. Only a stun is seen.
  void PushStateCmd(int32_t stateId, bool on);
  // Ends the sound of m_soundUid.
  void ClearShootSound();

  // Commands and movement.

  bool EnterFrame(int32_t frameIndex) override;
  // Carries a logic command out at once. A steered hero that cannot act yet keeps the last one for up to 200 ms.
  bool PushCommand(const IFspCmdType& cmd);

  // Sends the player's wish to move. It comes back as a command in a later frame, on every peer.
  void SendMoveMessage(const CmdFspLogicMove& cmd);
  // Sends the player's wish to turn. It comes back as a command in a later frame, on every peer.
  void SendRotationMessage(const CmdFspLogicRotation& cmd);
  // Sends the player's wish to use a skill. It comes back as a command in a later frame, on every peer.
  void SendUseSkillMessage(const CmdFspLogicSendSkill& cmd);
  // Sends the player's wish to use a skill at that position, in that direction or on that target.
  void SendSkill(int32_t skillId, Vector2d pos, Vector2d dir, const CCreature* target);

  bool DoMove(int64_t speed, int32_t skillId, Vector2d dir, bool isBarrier, int32_t from, MoveEnum moveEnum) override;
  void MoveTo(Vector2d targetPos, int64_t speed, int32_t from);  // speed 0 is its own
  // A dash, pull or knock: whatever limits its moves, without turning, and no farther than the first obstacle.
  void MoveBySkill(int32_t skillId, Vector2d targetPos, int64_t speed);
  // Puts it somewhere else at once, facing the way there, and ends its move. `from` is only written to the log.
  void Teleport(Vector2d pos, int32_t from);
  void DoStop() override { DoIdle(); }
  // Ends its walk or its skill. A dash goes on, and so does a walk on which it has used a skill: StopMove ends those,
  // too. Always true.
  bool DoIdle();

  // Only notes what it does: eFspIdle, eFspMove or eFspSendSkill. It doesn't start that.
  void SetCreatureLogic(CmdFspEnum logic);
  // What it does, or did last when IsCreatureLogicStopped is true: eFspIdle, eFspMove or eFspSendSkill.
  CmdFspEnum GetCreatureLogic() const { return m_creatueLogic; }
  bool IsWalking() const { return m_creatueLogic == CmdFspEnum::eFspMove; }
  // It has ended what GetCreatureLogic names.
  bool IsCreatureLogicStopped() const { return m_creatueLogicStopped; }
  // Ends what it does, unless a skill cannot be interrupted now. With `abortive` it also stands still.
  void StopCreatureLogic(bool abortive, bool isBarrier = false);
  // Has no effect: nothing shows that a creature is invulnerable.
  void EnableCreatureLogic(bool enabled) { m_creatureLogicEnabled = enabled; }
  // What EnableCreatureLogic has set; true at first, for heroes from the begin of control on.
  bool CreatureLogicEnabled() const { return m_creatureLogicEnabled; }
  // While this is off it takes no commands to move, and sends no wishes to move or turn.
  void EnableMoveLogic(bool enabled) { m_enableMoveLogic = enabled; }
  // What EnableMoveLogic has set; true at first.
  bool IsMoveLogicEnabled() const { return m_enableMoveLogic; }

  // While it shoots, a steered hero walks at a third of its speed, until its speed property changes.
  void EnterShootCombat(int32_t ms);
  // Ends its shooting stance. With `resetSpeed` it walks at its own speed again.
  void LeaveShootCombat(bool resetSpeed);

  // Damage and impacts. The impacts' hooks may add and fade impacts while the list is walked.

  // Hurts it: first its shield, then its HP. Its own and the attacker's impacts hear of it. The attacker may be nil.
  virtual void OnDamage(int32_t damage, CCreature* attacker, bool critical, int32_t skillId, CImpact* impact,
                        bool headShot);
  // It has hurt somebody: skills that steal HP heal it, and a hero earns energy.
  virtual void OnCauseDamage(int32_t damage, CCreature* target, int32_t skillId);
  // It is about to hurt somebody: its impacts may change the damage, which is also given back. Scripts pass it before
  // the target; left out, it is 0.
  void OnDamageTarget(int32_t& damage, CCreature* target, int32_t skillId);
  int32_t CalculateShield(int32_t damage);  // takes the damage from its shield, and gives what passes
  // Changes its HP without asking shield and impacts. Below 0 it hurts, and may kill; above 0 it heals, but not the
  // dead. The number is shown for a healing by others, and for damage that the local hero deals or takes.
  void HealthIncrement(int32_t increment, CCreature* sender, bool critical = false, bool headShot = false);
  // Ends all that it does and feels, and shows its death. It doesn't take the HP; KillSelf does.
  virtual void OnDie(CCreature* killer);
  // Takes all its HP.
  void KillSelf() { HealthIncrement(-GetHP(), this); }

  // Makes a monster angry at the sender, by that damage.
  void BeHit(const CCreature* sender, int32_t damage);
  // How much its hits anger monsters; 100 is usual.
  void SetTauntRatio(int32_t ratio);
  // The id of the creature that it is most angry at; -1 is nobody.
  int64_t CurTauntId() const { return m_taunts.Current(); }
  // It is angry at nobody any more.
  void ClearTaunt() { m_taunts.Clear(); }
  // It is no longer angry at that creature.
  void ClearTaunt(int64_t uid) { m_taunts.Clear(uid); }

  // Gives it an impact. An instant one acts and is not kept; a lasting one of a type that it has starts that one's time
  // anew. False when it cannot have it.
  bool ImpactRegisterImpact(CImpact& impact);
  // Adds an impact to its list, and with `active` starts it. False when it has too many.
  bool ImpactAddNewImpact(CImpact& impact, bool active);
  // Starts the time of an impact of the same type anew. False when it has none.
  bool ImpactReplaceMutuallyExclusiveImpact(const CImpact& impact);
  // Puts the second impact in the place of the first.
  void ImpactReplaceImpact(CImpact& dst, CImpact& src);
  // Starts what the impact does.
  void ImpactOnImpactActived(CImpact& impact);
  // Ends an impact. It leaves the list at the start of the next step. With `bDelEffectShow` its effect goes too.
  void ImpactOnImpactFadeOut(CImpact& impact, bool bDelEffectShow = true);
  // Takes the impacts that have ended out of the list.
  void ImpactCleanupAllFadeOutImpacts();
  // The step of its impacts in a logic frame.
  void ImpactEnterFrame(int32_t frameIndex);
  // Ends the impacts that don't outlast a stun.
  void ImpactOnFaintDisplay();
  // Ends all lasting impacts.
  void ImpactOnDieDisplay();
  // Ends so many impacts of a type, all at 0, and returns how many it has ended.
  int32_t ImpactDispelSpecificImpactByTypeId(int32_t typeId, int32_t needDispel);
  // Its impacts, also those that have ended in this frame.
  const std::vector<std::shared_ptr<CImpact>>& ImpactGetImpactList() const { return m_impacts; }
  // How many impacts it has, also those that have ended in this frame.
  int32_t ImpactGetSize() const { return static_cast<int32_t>(m_impacts.size()); }
  // Its first impact of that kind (the column KindId) that has not ended; nil when there is none.
  CImpact* ImpactGetFirstImpactOfSpecificImpactId(int32_t kindId) const;
  // Whether it has an impact of that kind (the column KindId) that has not ended.
  bool ImpactHaveImpactOfSpecificImpactId(int32_t kindId) const {
    return ImpactGetFirstImpactOfSpecificImpactId(kindId);
  }
  // Its first impact of that type, also one that has ended in this frame; nil when there is none.
  CImpact* ImpactGetFirstImpactOfSpecificTypeId(int32_t typeId) const;
  // How many impacts it may have at a time.
  static int32_t GetMaxImpactNum() { return 40; }

  // Skills and cooldowns.

  // Teaches it a skill, or changes the level of one that it has. False for an unknown one.
  bool skillAddSkill(int32_t skillId, int32_t level);
  // A bonus to a property, which a hero keeps until the next SetPublicPropList. False without such a skill or level.
  bool SkillAddAttrSkill(int32_t skillId, int32_t level);
  // A skill that it has learned; nil when it hasn't, or below that level.
  std::shared_ptr<CSkill> skillGetSkill(int32_t skillId, int32_t level = 0) const;
  // It forgets all skills. Always true.
  bool ClearAllSkill();
  // The skill's index among those that it has learned, from 0, or -1.
  int32_t GetSkillIndexBySkillId(int32_t skillId) const;
  // Whether that is the index of the ordinary attack: 0.
  static bool IsNormalAttack(int32_t index) { return index == 0; }
  // The level that SetSkillLv has given the skill; 1 for all others, and for a monster.
  virtual int32_t GetSkillLvBySkillId(int32_t /*skillId*/) const { return 1; }
  // The state of its last use of a skill.
  CSkillInfo& GetSkillInfo(int32_t skillId) { return UseOf(skillId).info; }
  // What it has aimed the skill at.
  CTarDepParams& GetTarDepParams(int32_t skillId) { return UseOf(skillId).aim; }
  // Whether the target is on the stage, for skills that need one. False for an unknown skill.
  bool checkTargetValid(int32_t skillId, int32_t targetType, int64_t targetId) const;
  CActionMgr& Action() { return m_action; }

  // Starts a cooldown of so many milliseconds, by its id. `isRefresh` has no effect: no button shows it.
  void SetCooldown(int32_t cdId, int32_t cdTm, bool isRefresh);
  bool IsCooldowned(int32_t cdId) const;  // true when it has run out
  // Whether the skill can be used again. False for an unknown one.
  bool SkillIsSkillCooldowned(int32_t skillId) const;
  // The learned skills whose cooldown is over.
  std::vector<std::shared_ptr<CSkill>> GetCanUseSkillList() const { return SkillsThatAreReady(true); }
  // The learned skills whose cooldown runs.
  std::vector<std::shared_ptr<CSkill>> GetNoCanUseSkillList() const { return SkillsThatAreReady(false); }
  // Ends the cooldowns of the skills that it has learned. Monsters learn none.
  void ClearAllSkillCD();

  // Whether neither its action time nor a running skill keeps it from that skill. Cooldowns and states don't count.
  bool CanUseSkillNow(int32_t skillId) const;
  // SYSMSG_OK, or which state keeps it from using the skill; SYSMSG_ERROR for an unknown one.
  SystemMessageKey skillCanUseThisSkillInThisStatus(int32_t skillId) const;
  // Uses a skill as a command says. False when it has to wait; a steered hero then tries again for a moment.
  bool StartUseSkill(CmdFspLogicSendSkill cmd);
  // Uses a skill at once: SYSMSG_OK, or what was in the way.
  SystemMessageKey DoUseSkill(int32_t skillId, int32_t skillLv, const CCreature* target, Vector2d startPos,
                              Vector2d targetPos, Vector2d targetDir);

  // Its distance from the local hero in map units when he last found it in reach, and its angle from the local hero's
  // facing then, in degrees.
  double m_Distance = 0, m_ViewAngle = 0;
  int64_t m_specialLevel = 0;  // for IsCanSeeObj alone: above 0, only enemies of the same level see it
  // How a monster appears: 1 switches its animator's `born` on, 30 `show`; 0 is as its row says.
  int32_t m_BornAnimId = 0;
  // The sound that ClearShootSound ends, by its handle; 0 is none. Only scripts set it.
  int32_t m_soundUid = 0;
  int32_t m_sNSeedOfImpacts = 0;  // the last serial number

  static void Describe(Engine::TypeInfo<CCreature>& type);

 protected:
  // After every write, before the clamp of AddPropNum. For a bonus it gets the bonus and the new value.
  virtual void ApplyAttrs(int32_t propType, int32_t newValue, int32_t oldValue) = 0;
  virtual void OnSkillStarted(int32_t /*skillId*/) {}
  // Whether a player's command may start that skill in a room, where the command can come from a changed client.
  virtual bool HasMeansFor(int32_t /*skillId*/) const { return false; }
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
  void ShowFloatingText(std::string text, eHUDType type, float damagePercent = 0);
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
  SystemMessageKey TryUseSkill(int32_t skillId, int32_t skillLv, const CCreature* target, Vector2d startPos,
                               Vector2d targetPos, Vector2d targetDir, bool hasMeans);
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
