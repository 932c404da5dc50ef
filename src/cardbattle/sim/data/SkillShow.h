#pragma once

#include <functional>
#include <memory>
#include <string>

#include "cardbattle/sim/BattleTypes.h"
#include "cardbattle/sim/core/FixedPoint.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

// How skills and buffs are shown, and with it when a skill hits: records of the texts "skill_show", "buff_effect",
// "rpg_battle_music" and "skill_animation_time". Times and distances are whole ten-thousandths; the Fix functions give
// them in seconds and map units.

enum class EnumRPGBattleEffectActionType : int32_t {
  None = 0,
  Effect = 1,
  Bullet = 2,
  Damage = 3,
  Laser = 4,
  Bump = 5,
  Move = 6,
  CanReleaseNextSkill = 9,
  ReleaseSkill = 10,
  Teleport = 11,
  FaceSkillSegmentTarget = 12
};
enum class EnumRPGBattleEffectTargetType : int32_t {
  SkillSegmentTargets = 0,
  Self = 1,
  SelfCenter = 2,
  EnemeyCenter = 3,
  Effect = 4,
  EnemeyBackRow = 5,
  SkillSegmentTargetsCenter = 6,
  FurthestSkillSegmentTarget = 7,
  SkillSegmentTargetExceptSelf = 8
};
enum class EnumRPGBattleEffectFollowType : int32_t { NotFollow = 0, Follow = 1, FollowNotAsChild = 2 };
enum class EffectPlayTarget : int32_t { BufffTarget = 0, BuffGiver = 1 };
enum class EffectRotateType : int32_t { Rotate = 0, NotRotate = 1 };
enum class EnumRPGBattleEffectTrackType : int32_t { Line = 0, Curve = 1, Parabola = 2 };
enum class EnumRPGBattleEffectRoutineType : int32_t { Target = 0, AfterTarget = 1 };
enum class EnumBSMBulletTargetType : int32_t {
  Forward = 0,
  ClosestEnemy = 1,
  FarestEnemy = 2,
  SkillSegmentTarget = 3,
  EnemyCenter = 4
};
enum class EnumRPGBattleMoveShifterType : int32_t {
  SkillReleaser = 0,
  EnemiesAroundTarget = 1,
  PreviousSkillSegmentTarget = 2,
  Effect = 3,
  SkillReleaserAroundEnemies = 4,
  SkillSegmentTargets = 5
};
enum class EnumRPGBattleMoveTargetType : int32_t {
  SkillSegmentTarget = 0,
  Effect = 1,
  SkillReleaser = 2,
  PreviousPosition = 3,
  MoveShiftersCenter = 4,
  MoveShifter = 5,
  EnemyCenter = 6
};
enum class TeleportPlace : int32_t { TargetFront = 0, TargetBehind = 1 };
enum class EnumRPGBattleTeleportTargetType : int32_t { SkillSegmentTarget = 0, PreviousPosition = 1 };

// A visual effect that is played: of a skill, a bullet or a buff.
struct RPGBattleEffectInfo {
  std::string id;
  std::string fileName;
  std::string default_file_name;
  int32_t duration = 0;
  EnumRPGBattleEffectTargetType loaded_location{};
  std::string mount_point;
  EnumRPGBattleEffectFollowType is_follow{};
  bool show_on_top = false;
  EffectPlayTarget effect_play_target{};
  std::string mount_effect_name;
  bool need_z_mirror = false;
  EffectRotateType rotate_type{};
  bool need_to_delete = true;

  fp FixDuration() const { return fp(duration) / fp::_10000; }

  static void Describe(Engine::TypeInfo<RPGBattleEffectInfo>& type);
};
using EffectInfo = std::shared_ptr<RPGBattleEffectInfo>;  // may be absent

struct RPGBattleEffectBullet {
  std::string bullet_id;
  int32_t bullet_fly_time = 0;
  EffectInfo bullet_effect;
  EffectInfo bullet_hit_effect;
  int32_t is_penetrate = 0;
  bool penetrate_end_destroy = false;
  std::string enemy_mount_point;
  bool is_reentry = false;
  EnumRPGBattleEffectTrackType track_type{};
  int32_t ejection_count = 0;  // hops after the first; negative: not counted
  bool is_turn = false;
  bool is_hit_effect_rotate = false;
  int32_t turn_time = 0;
  std::vector<EnumRPGBattleEffectRoutineType> routine_list;
  int32_t termial_point = 0;
  int32_t target_over_move_distance = 0;
  int32_t penetratation_count = 0;
  EnumBSMBulletTargetType target_type{};
  int32_t waiting_time_before_fly = 0;
  int32_t waiting_time_before_damage = 0;
  int32_t waiting_time_after_fly = 0;
  int32_t parabola_height = 0;
  bool cant_damage = false;
  int32_t fly_distance = 0;
  EffectInfo bullet_delete_effect;

  fp FixBulletFlyTime() const { return fp(bullet_fly_time) / fp::_10000; }
  fp FixTurnTime() const { return fp(turn_time) / fp::_10000; }
  fp FixTargetOverMoveDistance() const { return fp(target_over_move_distance) / fp::_10000; }
  fp FixWaitingTimeBeforeFly() const { return fp(waiting_time_before_fly) / fp::_10000; }
  fp FixWaitingTimeBeforeDamage() const { return fp(waiting_time_before_damage) / fp::_10000; }
  fp FixWaitingTimeAfterFly() const { return fp(waiting_time_after_fly) / fp::_10000; }
  fp FixParabolaHeight() const { return fp(parabola_height) / fp::_10000; }
  fp FixFlyDistance() const { return fp(fly_distance) / fp::_10000; }
  fp ParabolaHeight() const { return parabola_height == 0 ? fp(3) / fp(2) : FixParabolaHeight(); }
  bool IsPenetrate() const { return is_penetrate == 1; }
  bool IsDamageTarget() const { return IsPenetrate() || target_type == EnumBSMBulletTargetType::SkillSegmentTarget; }
  bool IsCurved() const { return track_type != EnumRPGBattleEffectTrackType::Line; }
  // The rule that finds its targets; that of the segment where the bullet has none of its own.
  EnumBSMTargetType GetTargetType(EnumBSMTargetType skill_target_type) const;

  static void Describe(Engine::TypeInfo<RPGBattleEffectBullet>& type);
};

struct RPGBattleEffectBump {
  EffectInfo bump_effect;
  EffectInfo bumped_effect;
  bool firstTeleportToSameLine = false;
  int32_t bumpedDistance = -1;  // negative: as configured
  bool followBumpedTarget = false;
  bool doDamage = true;

  fp FixBumpedDistance() const { return fp(bumpedDistance) / fp::_10000; }

  static void Describe(Engine::TypeInfo<RPGBattleEffectBump>& type);
};

struct RPGBattleActionMove {
  std::string id;
  int32_t time = 0;
  EnumRPGBattleMoveShifterType shifter_type{};
  EnumRPGBattleMoveTargetType target_type{};
  EnumRPGBattleEffectTrackType track_type{};
  int32_t end_pos_target_distance = 0;
  std::string effect_name;
  int32_t parabola_track_height = 0;
  int32_t shifter_in_target_range = 0;
  std::string skill_releaser_mount_point;
  std::string skill_segement_target_mount_point;
  bool is_face_target = false;

  fp FixTime() const { return fp(time) / fp::_10000; }
  fp FixEndPosTargetDistance() const { return fp(end_pos_target_distance) / fp::_10000; }
  fp FixParabolaTrackHeight() const { return fp(parabola_track_height) / fp::_10000; }
  fp FixShifterInTargetRange() const { return fp(shifter_in_target_range) / fp::_10000; }

  static void Describe(Engine::TypeInfo<RPGBattleActionMove>& type);
};

struct RPGBattleActionTeleport {
  std::string id;
  int32_t disappear_time = 0;
  EffectInfo teleport_before_effect;
  EffectInfo teleport_after_effect;
  TeleportPlace teleport_place{};
  int32_t distance_from_target = 0;
  EnumRPGBattleTeleportTargetType target_type{};

  fp FixDisappearTime() const { return fp(disappear_time) / fp::_10000; }
  fp FixDistanceFromTarget() const { return fp(distance_from_target) / fp::_10000; }

  static void Describe(Engine::TypeInfo<RPGBattleActionTeleport>& type);
};

struct RPGBattleActionReleaseSkill {
  int32_t idx = 0;  // 0 the normal attack, n the n-th skill

  bool IsNormalAttackSkill() const { return idx == 0; }

  static void Describe(Engine::TypeInfo<RPGBattleActionReleaseSkill>& type);
};

// One entry of a skill's timeline, with the payload that its type wants.
struct RPGBattleEffectAction {
  int32_t trigger_time = 0;  // after the action before it
  EnumRPGBattleEffectActionType action_type{};
  EffectInfo effect;  // of effects, damage and lasers
  std::shared_ptr<RPGBattleEffectBullet> bullet;
  std::shared_ptr<RPGBattleEffectBump> bump;
  std::shared_ptr<RPGBattleActionMove> move;
  std::shared_ptr<RPGBattleActionTeleport> teleport;
  std::shared_ptr<RPGBattleActionReleaseSkill> release_skill;

  fp FixTriggerTime() const { return fp(trigger_time) / fp::_10000; }

  static void Describe(Engine::TypeInfo<RPGBattleEffectAction>& type);
};

struct RPGBattleSkillShow {
  std::string id;
  std::vector<RPGBattleEffectAction> action_list;
  bool faceToBattleField = false;

  static void Describe(Engine::TypeInfo<RPGBattleSkillShow>& type);
};

struct RPGBattleMusicConfig {
  int32_t max_die_music = 0;  // how many death sounds may play at once

  static void Describe(Engine::TypeInfo<RPGBattleMusicConfig>& type);
};
struct SkillMusic {
  std::string id, start, fire, forepart_end, hit;

  static void Describe(Engine::TypeInfo<SkillMusic>& type);
};
struct CharacterMusic {
  int32_t card_id = 0;
  std::vector<SkillMusic> skill;
  std::string die;

  static void Describe(Engine::TypeInfo<CharacterMusic>& type);
};
struct BuffMusicData {
  int32_t id = 0;  // a card type; 0: any
  std::string start, normal, special, end;

  static void Describe(Engine::TypeInfo<BuffMusicData>& type);
};
struct BuffMusic {
  int32_t buff_id = 0;
  std::vector<BuffMusicData> custom;
  std::string normal, special;

  static void Describe(Engine::TypeInfo<BuffMusic>& type);
};

// The four texts, each loaded at its first use, and the lookups. They stay for the life of the program,
// so what a lookup finds may be kept until the next ReloadData.
class RPGBattleSkillShowModel {
 public:
  // The newest text of that name; at once or later.
  static void InitJsonConfig(std::string_view json_name, bool syn, std::function<void(std::string_view)> call_back);
  static void InitData();  // all four, again, later
  static void ReloadData() { InitData(); }
  // Why one of those that change a battle or its record, so not the sounds, counts as empty.
  static std::optional<std::string> FindFault();
  // One of them: again when forced, else only when it isn't there yet.
  static void InitSkillShow(bool force, bool Asyn);
  static void InitBuffEffect(bool force, bool Asyn);
  static void InitSkillMusicEffect(bool force, bool Asyn);
  static void InitForepartEndTimeConfig(bool force, bool Asyn);

  static std::string GetSkillShowId(int32_t type_id, int32_t skill_index);
  static std::string GetSkillComboShowId(int32_t type_id, int32_t skill_index, int32_t combo_skill_index);
  static std::shared_ptr<RPGBattleSkillShow> GetRPGBattleSkillShowById(std::string_view skill_id);
  static EffectInfo GetBuffEffectInfoById(std::string_view buff_id);

  static const CharacterMusic* GetCharacterMusicById(int32_t card_id, bool is_titan);
  static const SkillMusic* GetSkillMusicById(int32_t card_id, std::string_view music_id, bool is_titan);
  static const BuffMusicData* GetBuffMusicById(int32_t card_id, int32_t buff_id);
  static const RPGBattleMusicConfig& GetMusicConfig();

  // Seconds; -1 when the text does not say.
  static fp GetSkillForpartEndTime(int32_t type_id, bool is_titan, std::string_view skill_trigger);
  static fp GetAnimationTime(int32_t type_id, bool is_titan, std::string_view skill_trigger);
  static fp GetAnimatonLength(int32_t typeId, std::string_view animName);  // 0 when the text does not say

  static int32_t GetSkillShowVersion();
  static int32_t GetBuffEffectVersion();
  static int32_t GetMusicConfigVersion();
  static int32_t GetSkillAnimationTimeVersion();
};
