/*
 * Tells the value engine which members of the show and sound records belong to the texts, so that
 * SkillShowModel.cpp can parse whole texts into them. The descriptions nest: a show leads to its
 * actions, an action to its payloads, and several payloads to visual effects. A new field has to
 * be added to its struct and to its list here. The member names serve as keys, so renaming one,
 * even a misspelt one, changes what it matches in the texts.
 */
#include "cardbattle/sim/data/SkillShow.h"
#include "engine/values/Fields.h"

// The keys of the texts about shows and sounds.

void RPGBattleEffectInfo::Describe(Engine::TypeInfo<RPGBattleEffectInfo>& type) {
  using R = RPGBattleEffectInfo;
  // The lists hold the raw whole numbers; the Fix functions convert them at each call. A duration
  // of 15000 stays so in the record, and FixDuration gives 1.5 seconds.
  Engine::DescribeFields<&R::id, &R::fileName, &R::default_file_name, &R::duration, &R::loaded_location,
                         &R::mount_point, &R::is_follow, &R::show_on_top, &R::effect_play_target, &R::mount_effect_name,
                         &R::need_z_mirror, &R::rotate_type, &R::need_to_delete>(type);
}
void RPGBattleEffectBullet::Describe(Engine::TypeInfo<RPGBattleEffectBullet>& type) {
  using R = RPGBattleEffectBullet;
  Engine::DescribeFields<&R::bullet_id, &R::bullet_fly_time, &R::bullet_effect, &R::bullet_hit_effect, &R::is_penetrate,
                         &R::penetrate_end_destroy, &R::enemy_mount_point, &R::is_reentry, &R::track_type,
                         &R::ejection_count, &R::is_turn, &R::is_hit_effect_rotate, &R::turn_time, &R::routine_list,
                         &R::termial_point, &R::target_over_move_distance, &R::penetratation_count, &R::target_type,
                         &R::waiting_time_before_fly, &R::waiting_time_before_damage, &R::waiting_time_after_fly,
                         &R::parabola_height, &R::cant_damage, &R::fly_distance, &R::bullet_delete_effect>(type);
}
void RPGBattleEffectBump::Describe(Engine::TypeInfo<RPGBattleEffectBump>& type) {
  using R = RPGBattleEffectBump;
  // The raw bumpedDistance must be tested for a negative value before it is converted, since
  // FixBumpedDistance would turn -1 into a tiny negative distance.
  Engine::DescribeFields<&R::bump_effect, &R::bumped_effect, &R::firstTeleportToSameLine, &R::bumpedDistance,
                         &R::followBumpedTarget, &R::doDamage>(type);
}
void RPGBattleActionMove::Describe(Engine::TypeInfo<RPGBattleActionMove>& type) {
  using R = RPGBattleActionMove;
  Engine::DescribeFields<&R::id, &R::time, &R::shifter_type, &R::target_type, &R::track_type,
                         &R::end_pos_target_distance, &R::effect_name, &R::parabola_track_height,
                         &R::shifter_in_target_range, &R::skill_releaser_mount_point,
                         &R::skill_segement_target_mount_point, &R::is_face_target>(type);
}
void RPGBattleActionTeleport::Describe(Engine::TypeInfo<RPGBattleActionTeleport>& type) {
  using R = RPGBattleActionTeleport;
  Engine::DescribeFields<&R::id, &R::disappear_time, &R::teleport_before_effect, &R::teleport_after_effect,
                         &R::teleport_place, &R::distance_from_target, &R::target_type>(type);
}
void RPGBattleActionReleaseSkill::Describe(Engine::TypeInfo<RPGBattleActionReleaseSkill>& type) {
  using R = RPGBattleActionReleaseSkill;
  Engine::DescribeFields<&R::idx>(type);
}
void RPGBattleEffectAction::Describe(Engine::TypeInfo<RPGBattleEffectAction>& type) {
  using R = RPGBattleEffectAction;
  // The payloads are separate pointers that may be null, and action_type is what tells which of
  // them matters. With trigger_time 3000 and then 2000 in a list, the second action comes 0.2
  // seconds after the first.
  Engine::DescribeFields<&R::trigger_time, &R::action_type, &R::effect, &R::bullet, &R::bump, &R::move, &R::teleport,
                         &R::release_skill>(type);
}
void RPGBattleSkillShow::Describe(Engine::TypeInfo<RPGBattleSkillShow>& type) {
  using R = RPGBattleSkillShow;
  // The id is what shows are looked up by, so of two shows with the same id the later one is
  // dropped.
  Engine::DescribeFields<&R::id, &R::action_list, &R::faceToBattleField>(type);
}
void RPGBattleMusicConfig::Describe(Engine::TypeInfo<RPGBattleMusicConfig>& type) {
  using R = RPGBattleMusicConfig;
  Engine::DescribeFields<&R::max_die_music>(type);
}
void SkillMusic::Describe(Engine::TypeInfo<SkillMusic>& type) {
  using R = SkillMusic;
  Engine::DescribeFields<&R::id, &R::start, &R::fire, &R::forepart_end, &R::hit>(type);
}
void CharacterMusic::Describe(Engine::TypeInfo<CharacterMusic>& type) {
  using R = CharacterMusic;
  Engine::DescribeFields<&R::card_id, &R::skill, &R::die>(type);
}
void BuffMusicData::Describe(Engine::TypeInfo<BuffMusicData>& type) {
  using R = BuffMusicData;
  // The id picks the entry for a card within one buff, with 0 as the fallback for cards that have
  // none.
  Engine::DescribeFields<&R::id, &R::start, &R::normal, &R::special, &R::end>(type);
}
void BuffMusic::Describe(Engine::TypeInfo<BuffMusic>& type) {
  using R = BuffMusic;
  Engine::DescribeFields<&R::buff_id, &R::custom, &R::normal, &R::special>(type);
}
