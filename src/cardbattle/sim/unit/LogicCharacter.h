#pragma once

#include "cardbattle/sim/core/Mover.h"
#include "cardbattle/sim/data/RPGBattleCard.h"

class BattleRules;

// One unit on the field: a hero, a titan, a monster or a crystal. Each frame it looks for a target, may cast its
// ultimate, counts its cooldowns, casts the next ready skill and does what its state wants: walk to the target or
// follow a friend. Its numbers stand on its card, its position in its mover, its cast in a skill player.
//
// The battle's arena makes units: New<LogicCharacter>(manager), then SetCard, Init, InitTargetDirection,
// StartFrameUpdate.
class LogicCharacter : public LogicFrameUpdateObject {
 public:
  using Callback = std::function<void(LogicCharacter*)>;

  explicit LogicCharacter(LogicBattleManager* manager);

  void SetCard(RPGBattleCard* card);  // builds the list of skills that have cooldowns
  void Init();                        // makes the mover
  void InitTargetDirection(bool is_player);
  void SetShowCharacter(Shown view);  // the mover carries it from now on

  void FrameUpdate() override;
  void Pause() override;  // with the mover and the running cast
  void Resume() override;
  void StartFrameUpdate() override;
  void EndFrameUpdate() override;

  // -- HP, energy, death. The three virtual ones are those of bombs, too.
  virtual void AddHP(int32_t hp, LogicCharacter* attacker, bool force);
  virtual int32_t DecreaseHP(int32_t hp, LogicCharacter* attacker,
                             EnumRPGBattleHudType hudType);  // the change, 0 or less
  virtual void Die(LogicCharacter* killer);                  // the killer may be null
  void MakeRoom();                                           // dies for a newer clone or summoned hero
  int32_t ChangeHP(int32_t hp, EnumRPGBattleHudType hudType, LogicCharacter* attacker, bool force);
  void AddEnergy(int32_t energy, bool is_show_hud, EnumEnergyChangeType change_type, bool ignoreAddition);
  void DecreaseEnergy(int32_t energy, bool is_show_hud, EnumEnergyChangeType change_type);
  void ChangeEnergy(int32_t energy, bool is_show_hud, EnumEnergyChangeType change_type);
  void AddKillNum();
  void Revive();
  void ActualRevive();
  void ReviveByCast(RPGBattleSkill* skill);  // its own, which may revive others, or nobody
  void SetIsReviving(bool reviving);         // the battle goes on for it as long as for a living one
  bool Reviving() const { return m_card->m_reviving; }
  void WaveEnd();
  bool IsAllianceHuntEnemy() const;
  void ShineSelf();
  void NormalSelf(bool battle_end);

  // -- States and targets
  void SwitchState(EnumCharacterState state, Callback call_back = nullptr, bool is_force_when_adjust = false);
  void SwitchToReadyState();
  void FindOrFollowTarget();
  void OnAttackStateEnter();
  bool CheckCanLeaveAttackState(EnumCharacterState state);
  bool IsInOutsideBattleState() const;
  void UpdateTargetAndFreshDir(bool goToTarget);
  bool IsHaveTargetInRange() const;
  bool CheckSkillMustWalkToNormalAttackRange(const RPGBattleSkill* skill) const;
  bool HasFollowTarget() const;  // that it walks after
  LogicCharacter* GetFollowTarget() const { return m_card->round_buff_impact.follow_target; }
  bool HasBuff(int32_t effect_id) const { return GetBuff(effect_id) != nullptr; }
  BSMBuffBase* GetBuff(int32_t effect_id) const;  // the latest

  // -- Positions
  const Vector3Fix& GetPosition() const { return m_move_obj->GetPosition(); }
  void SetPosition(const Vector3Fix& pos) { m_move_obj->SetPosition(pos); }
  Vector3Fix GetWeaponPosition() const { return GetPosition() + Vector3Fix(fp::_0, fp(11) / fp(10), fp::_0); }
  fp UpdateSqrDistance(const Vector3Fix& pos);
  fp CurrentMoveSpeedX() const;
  fp CurrentMoveSpeedY() const;
  void SetFaceDir(EnumTarget dir) { m_cur_target_dir = dir; }
  void LookAt(LogicCharacter* target);
  Vector3Fix FaceForward() const;
  bool IsAtFront(const LogicCharacter* target) const;

  // -- Casts
  bool IsAutoBattle() const;
  // Casts the ultimate when it can; false when that has changed nothing. What acts before a cast also acts when the
  // cast then fails, but only once in a frame of the battle, however often the player taps.
  bool CheckCastActiveSkill(int32_t battle_frame);
  bool CanCastUltimate() const;  // now, also if it has to free itself first
  bool CheckCanCastActiveSkill() const;
  bool CheckCanCastPassiveSkill(const RPGBattleSkill* skill);
  RPGBattleSkill* GetSkillByTypeAndIndex(bool is_normal_attack, int32_t index) const;  // of the current form
  void CastPassiveSkill(RPGBattleSkill* skill, RPGBattleSkill* calc_cd_skill);
  void CastActiveSkill();
  bool NeedFocus() const;
  void ForepartAttackEnd();
  bool StopCastCurrentSkill(EnumStopSkillType stop_type);
  bool HasSkillTargetNow();
  bool IsCannotStopSkill(const RPGBattleSkill* skill) const;
  bool IsPlayingSkill() const { return m_displayer != nullptr; }
  void Interrupt();
  void BeginSkillInitCD();
  void ResetSkillCD();
  void ResetCurWaveFirstAttackFlag();
  int32_t GetHardStraightTime() const;  // frames
  void BossDeform();

  // -- Moves. The first one may be refused: null. A forced move counts as control until it ends, however it does; it
  // has the mover's OnLost for that.
  LogicMoveObject* Move(const Vector3Fix& end_pos, fp duration, EnumLogicMovePathType path_type, bool is_force_move,
                        std::function<void()> complete);
  LogicMoveObject* Move(std::vector<Vector3Fix> path_list, fp duration, EnumLogicMovePathType path_type,
                        bool is_force_move, std::function<void()> complete);
  LogicMoveObject* Move(std::vector<Vector3Fix> path_list, fp duration, EnumLogicMovePathType path_type);
  LogicMoveObject* Move(const Vector3Fix& end_pos, fp duration, EnumLogicMovePathType path_type);
  void StopCurMove();
  void StopByControlled(bool play_dizzy_action);
  void BlowedUp(fp duration);
  void PlayAnimation(std::string_view name);  // attacks nobody meanwhile
  void DoMove(Callback on_complete, Callback after_domove, bool need_random, EnumWalkActionType action_type);
  void DelayDoMove(fp wait_time, Callback call_back, bool need_goback_addition);
  void ModifyInitPos(fp& duration, fp& extra_wait_time);
  void AdjustWhenWaveEnd(Callback callback);

  CharacterList summon_hero;
  RPGBattleCard* m_card = nullptr;
  bool m_in_focus = false;
  bool m_in_active_skill_forpart = false;
  EnumSkillStage m_cur_skill_stage{};
  bool m_cur_wave_first_attack = false;  // its cooldowns run in this wave
  bool m_need_break = false;             // the next way out of Attack may stop the running cast
  bool m_need_stop = false;
  bool just_one_shot = true;
  int32_t kill_enemy_num = 0;
  EnumTarget m_cur_target_dir{};
  bool need_to_light = true;
  bool m_cur_wave_entered_attack_state = false;
  Engine::Dictionary<EnumCharacterState, Vector3Fix> m_pos_dic;  // where each moving state leads
  Engine::Dictionary<EnumCharacterState, Vector3Fix> m_random_pos_dic;
  EnumCharacterState m_cur_state{};
  LogicCharacter* m_cur_target = nullptr;
  std::shared_ptr<LogicSkillPlayer> m_displayer;  // the running cast
  std::shared_ptr<LogicMoveObject> m_move_obj;
  std::string mName;  // for logs
  fp SqrDistance;     // the squared distance to the reference point of the current sort
  Shown m_show_character;
  int32_t CastActiveFrame = 0;
  std::vector<RPGBattleSkill*> m_all_passive_skill_list;  // those with cooldowns, the normal attack among them

 private:
  static constexpr int32_t kScriptedBoss = 1001;  // as an enemy

  BattleView& View() const;
  BattleRules& Rules() const;

  // Delays on the unit's own steps stand still while it is paused.
  int32_t DelayOwn(fp seconds, std::function<void()> callback);
  int32_t DelayBattle(int32_t frames, std::function<void()> callback);
  void CancelDelay(int32_t& timer_id);

  // Targets
  bool IsOnField() const;
  LogicCharacter* ChooseTarget();
  bool HasEnemies();
  bool IsTargetInRange(fp range_z) const;
  void Face(const Vector3Fix& place);
  Vector3Fix StepToward(const Vector3Fix& place) const;
  void FindTargetStep();
  void FollowStep();
  void JudgeAttackToFollow();
  void UpdateFollowFaceDir();
  void UpdateFollowTargetPosition();
  bool IsFollowTargetInRange();

  // Casts
  bool IsFightOver() const;
  bool IsUltimateReady() const;
  bool MayBreakOffCast() const;
  void EnterAttackToCast();
  void UpdateAllSkillCD();
  std::vector<RPGBattleSkill*> FindReadySkills();
  bool StartCast(RPGBattleSkill* skill, std::function<void()> ended, std::function<void()> released);
  void SpendUltimateEnergy();
  void SkillEnd(RPGBattleSkill* skill);
  void ActiveSkillEnd(RPGBattleSkill* skill);
  bool StopByMove(bool is_continuous, bool is_winding_up, bool has_target);
  void StopSkill(bool with_effects);
  void StopSkillWhenDie();
  int32_t EnergyOfCast(const RPGBattleSkill& skill) const;
  void TakeFocus(const RPGBattleSkill* skill);
  void GiveFocusBack();
  void FinishActiveSkillForepart();
  void ShrinkBack(bool had_focus);

  // HP and death
  void HoldScriptedBoss();
  void CountChange(int32_t change, LogicCharacter* attacker);
  void FallTo(LogicCharacter* attacker);
  void AddEnergyForDamage(int32_t damage);
  void LeaveOnHookBattle();

  // Moves
  struct Candidate {
    Vector3Fix place;
    EnumWalkActionType action_type;
  };
  Vector3Fix PlaceOfState() const;
  fp GetForwardDistance(const Vector3Fix& place) const;
  LogicMoveObject* Walk(const Vector3Fix& target, bool need_random);
  void WaitToWalk(std::function<void()> walk);
  void Spread();
  std::vector<Candidate> GetPlacesAside() const;
  bool AdjustToBetter(std::vector<Candidate>& candidates, const std::function<int64_t(const Vector3Fix&)>& badness);
  void AdjustToWaveEnd();

  EnumCharacterState m_ready_switch_state{};  // a switch that waits for the way out of Attack
  Callback m_ready_switch_callback;
  int32_t m_waitToSwitchId = -1;
  int32_t m_waitToWalkId = -1;
  int32_t m_revivals = 0;  // that have begun
  bool m_makesRoom = false;
  int32_t _mLastInterruptedFrame = -10000;
  int32_t m_before_ultimate_frame = -1;  // the battle's, in which what comes before the ultimate has acted last
  int32_t m_focus_time_out_timer_id = -1;
  bool m_finishing_active_skill_forepart = false;
  int32_t m_delay_end_focus_timer_id = -1;
  int32_t m_scale_back_timer_id = -1;
  RPGBattleSkill* m_last_cast_complete_skill = nullptr;  // no ultimate
  bool _mCantFollowFlag = false;
  Vector3Fix mFollowTargetPos;
  int32_t m_delay_follow_timer_id = -1;
};
