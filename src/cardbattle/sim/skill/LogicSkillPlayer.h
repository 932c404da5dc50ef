#pragma once

#include "cardbattle/sim/BattleCalculator.h"
#include "cardbattle/sim/core/Mover.h"
#include "cardbattle/sim/data/SkillShow.h"

class PenetratingBullet;

// A unit or an effect that a cast moves.
struct MoveShifter {
  LogicCharacter* logic_character = nullptr;
  std::string effect_name = {};  // of an effect that the cast has shown, when there is no unit
  bool is_player = false;        // the unit's side, or the caster's for an effect

  bool IsSame(const MoveShifter& other) const {
    return logic_character == other.logic_character && effect_name == other.effect_name;
  }
};

// Where an effect stands that a cast has shown. The simulation keeps that itself, so that a hidden battle moves things
// to the same positions. An effect that a cast moves is where its mover is. Any other one stands on its unit, or at its
// point when it has none.
struct EffectPlace {
  LogicCharacter* unit = nullptr;
  std::shared_ptr<LogicMoveObject> mover = {};
  Vector3Fix point = {};

  Vector3Fix Position() const;
};

// Plays one cast of one skill: a timeline of actions that move units, show effects, fly bullets and hand the skill's
// segments to the calculator. Three clocks run side by side: that of the actions, that of the animation and that of the
// wind-up, after which the caster gains its energy. When animation and effects have ended, and the bump if there is
// one, the cast has.
//
// The skill player manager makes and numbers players. Callbacks that outlive a cast share its player.
class LogicSkillPlayer : public LogicFrameUpdateObject {
 public:
  using EndCallback = std::function<void(bool has_bump)>;
  using ExtraData = std::shared_ptr<const DisPlaySkillExtraData>;

  explicit LogicSkillPlayer(LogicBattleManager* manager) : LogicFrameUpdateObject(manager) {}

  void PlaySkill(LogicCharacter* attacker, RPGBattleSkill* skill, EndCallback end_callback,
                 EndCallback can_release_next_skill_callback, ExtraData data);
  void FrameUpdate() override;
  void Pause() override;  // with all that it owns
  void Resume() override;
  void Break();    // the cast ends here and now, with its effects
  void Destroy();  // the same without notifications
  void Leave();    // and without touching the skill, which the caster may be using again
  // The caster goes on, but what is on its way still arrives: no more moves, notices or energy.
  void StopMoveAction();
  void StopAttackForepartEndEvent() { mSpellEnd = true; }

  bool HasTargetNow();  // asked of casts that last as long as they have a target
  void AddBreakCallBack(std::function<void()> callback) { m_break_callback_list.push_back(std::move(callback)); }
  void AddEndCallBack(std::function<void()> callback) { m_end_callback_list.push_back(std::move(callback)); }

  void DisplayAction(const RPGBattleEffectAction& action);
  CharacterList DamageSkillSegmentTargets(BSMSkillSegment* segment);
  CharacterList GetSkillEffectTargetList(BSMSkillSegment* segment, bool save_target_list, bool include_buff_target);
  CharacterList GetPreviousSegmentTargets(int32_t previous_segment) const;  // by card id
  void ClearSkillSegmentTarget();
  int32_t CurrentAction() const { return mCurActionIndex; }  // of the show: the next one

  // The centre of a list of units, and of the living on one side of a unit. The view and the buffs use them too.
  static Vector3Fix GetCharacterListCenter(const CharacterList& character_list);
  static Vector3Fix GetEnemyCenter(LogicCharacter* character);
  static Vector3Fix GetSelfCenter(LogicCharacter* character);
  static Vector3Fix GetEnemyBackrowCenter(LogicCharacter* character);

  int32_t Id = 0;
  std::function<void(int32_t)> DestroyCallback;
  bool m_damage_enabled = true;  // false once the battle has ended: no damage, moves or further hops
  BattleCalculator* Calculator = nullptr;
  std::shared_ptr<RPGBattleSkillShow> m_skillShow;
  bool HasLeft() const { return m_isDestroyed; }  // its bullets may still fly

  LogicCharacter* m_attacker = nullptr;
  RPGBattleSkill* m_skill = nullptr;
  int32_t m_attack_segment = 0;  // the next one
  CharacterList m_cur_target_list;
  bool m_is_callback_enable = true;
  SegmentTargets m_skill_segment_targets_dict;  // all units that a segment reached
  // The first of each of its blows. The calculator remembers those of the last cast.
  const std::shared_ptr<SegmentTargets> m_skill_segment_one_targets_dict = std::make_shared<SegmentTargets>();
  Shown m_displayer;  // what the view keeps for this cast
  ExtraData _mExtraData;
  // Buffs write these while the cast begins. They choose the show, and the show decides when damage falls.
  std::string animation_clip_name_suffix;
  std::string skill_show_id_suffix;
  std::string trigger_suffix;

 private:
  std::shared_ptr<LogicSkillPlayer> Self() { return std::static_pointer_cast<LogicSkillPlayer>(shared_from_this()); }

  // The beginning
  void ChooseShow();
  std::string GetShowSuffix() const;
  void PlaySkillAction(std::string trigger);
  void SetSkillFaceDir();
  void FaceBattleField(const RPGBattleSkillShow* show);
  void DisplayUltimateSkillStart();

  // The cast
  fp TotalAccerate() const;
  void UpdateActions();
  void UpdateAnimationTime();
  void UpdateSpellTime();
  void BumpEnd();
  void AnimationEnd();
  void EffectEnd();
  void SkillEnd();
  void InvokeEndCallback();
  bool NoNextAttackSegement() const;
  BSMSkillSegment* NextAttackSegement() const;
  int32_t GetSkillSegementIdx(const BSMSkillSegment* segment) const;
  CharacterList GetCurrentTargets();  // of the next segment; nobody when there is none
  CharacterList GetSkillSemgentDamageTargetList(BSMSkillSegment* segment);
  CharacterList GetTargetCardList(LogicCharacter* card, EnumBSMTargetType target_type);
  CharacterList GetTargetCardList(LogicCharacter* card, BSMSkillSegment* segment);
  void DisplayDamage(const EffectInfo& info);

  // Moves
  void DisplayMove(const RPGBattleActionMove& move);
  std::vector<MoveShifter> GetMoveShifters(const RPGBattleActionMove& move, const Vector3Fix& target_position);
  Vector3Fix GetMoveTargetPosition(const RPGBattleActionMove& move, const MoveShifter* shifter);
  Vector3Fix GetMoveBase(const RPGBattleActionMove& move, const MoveShifter* shifter);
  fp GetMoveOffset(const RPGBattleActionMove& move, const MoveShifter* shifter);
  Vector3Fix GetTransformsCenter(const std::vector<MoveShifter>& shifters) const;
  Vector3Fix PositionOf(const MoveShifter& shifter) const;
  Vector3Fix GetPreviousPosition(const MoveShifter& shifter) const;
  void MoveUnit(const RPGBattleActionMove& move, LogicCharacter* unit, const Vector3Fix& destination);
  void MoveEffect(const RPGBattleActionMove& move, const std::string& name, const Vector3Fix& destination);
  void LookAtSkillSegmentTarget(LogicCharacter* character);

  // Bumps and teleports
  struct Bump;
  void DisplayBump(const std::shared_ptr<RPGBattleEffectBump>& info);
  void BumpTarget(const Bump& bump);
  void MoveInBump(const Vector3Fix& destination, fp duration, std::function<void()> arrive);
  void DisplayTeleport(const std::shared_ptr<RPGBattleActionTeleport>& teleport);
  void ArriveByTeleport(const RPGBattleActionTeleport& teleport);
  void TeleportToTarget(const RPGBattleActionTeleport& teleport);
  void TeleportBack(const RPGBattleActionTeleport& teleport);
  void RememberOnlyCaster();

  // Effects
  Shown DisplayEffect(const EffectInfo& info, bool is_bullet);
  Shown ShowEffect(const EffectInfo& info, const CharacterList& targets, bool is_bullet);
  void RememberPlace(const RPGBattleEffectInfo& info, const CharacterList& targets);
  void DisplayLaser(const EffectInfo& info);
  void DisplayReleaseSkill(const RPGBattleActionReleaseSkill& release_skill);

  // Bullets. Each flies a path of its own; what happens on it outlives the cast.
  struct BulletHop;
  struct BulletPath;
  using PathStep = void (LogicSkillPlayer::*)(const BulletPath& path);
  void DisplayBullet(const std::shared_ptr<RPGBattleEffectBullet>& bullet_info);
  void DisplayBullet(const std::shared_ptr<RPGBattleEffectBullet>& bullet_info, int32_t left_ejection_count,
                     const Shown& last_bullet, bool is_first);
  std::vector<BulletPath> GetBulletPaths(const std::shared_ptr<BulletHop>& hop);
  bool HasRoomForPaths(size_t count);
  Shown DisplayNextBullet(const RPGBattleEffectBullet& bullet_info, const Shown& last_bullet);
  void FollowPath(const BulletPath& path, fp seconds, PathStep next);
  void PrepareBullet(const BulletPath& path);
  void FlyBullet(const BulletPath& path);
  void LandBullet(const BulletPath& path);
  void HitByBullet(const BulletPath& path);
  void HideBullet(const BulletPath& path);

  void ShootPenetratingBullet(const std::shared_ptr<RPGBattleEffectBullet>& bullet_info);
  std::vector<Vector3Fix> GetPenetrateBulletPathList(const RPGBattleEffectBullet& bullet_info,
                                                     int32_t& target_point_idx, LogicCharacter*& target);
  void PenetrateBulletHitCallback(const CharacterList& hit_character_list, const RPGBattleEffectBullet& bullet_info,
                                  int32_t hitted_count, PenetratingBullet& bullet);

  bool m_has_bump = false;
  bool m_bump_end = false;
  EndCallback m_end_callback;
  EndCallback m_can_release_next_skill_callback;
  bool m_animation_end = false;
  bool m_effect_end = false;
  bool m_isDestroyed = false;
  std::vector<std::pair<MoveShifter, Vector3Fix>> m_previousPositions;           // before the last move or teleport
  Engine::Dictionary<std::string, EffectPlace> m_effectPlaces;                   // by file name; of several the last
  std::vector<std::shared_ptr<LogicFrameUpdateObject>> m_frame_update_obj_list;  // what ends with the cast
  bool m_stop_move_action = false;
  bool m_hidesCaster = false;  // between the two ends of its teleport
  int32_t m_livePathCount = 0;
  bool m_tooManyPaths = false;
  int32_t mCurActionIndex = 0;
  fp mCurActionElapseFrame, mAnimationElapseFrame, mSpellElapseFrame;
  bool mSpellEnd = false;
  std::vector<std::function<void()>> m_break_callback_list;
  std::vector<std::function<void()>> m_end_callback_list;
  fp mAnimationTime, mSpellTime;  // seconds
};
