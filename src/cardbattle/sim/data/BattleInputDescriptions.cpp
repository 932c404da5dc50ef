/*
 * Tells the serializer which fields each input record has, so that JSON texts can be turned into
 * records and back. Each Describe lists members by pointer, and nested records are covered by
 * their own Describe. A new field has to be added to its list here as well as to the struct, or it
 * takes no part in the transfer.
 */
#include "cardbattle/sim/data/BattleInput.h"
#include "engine/values/Fields.h"

void RPGBattleCastUltimateSkill::Describe(Engine::TypeInfo<RPGBattleCastUltimateSkill>& type) {
  using R = RPGBattleCastUltimateSkill;
  Engine::DescribeFields<&R::card_id, &R::cast_frame>(type);
}

void RPGBattleChangeAutoBattle::Describe(Engine::TypeInfo<RPGBattleChangeAutoBattle>& type) {
  using R = RPGBattleChangeAutoBattle;
  Engine::DescribeFields<&R::frame, &R::auto_battle>(type);
}

void RPGBattleChangePriorityList::Describe(Engine::TypeInfo<RPGBattleChangePriorityList>& type) {
  using R = RPGBattleChangePriorityList;
  Engine::DescribeFields<&R::frame, &R::priority_list>(type);
}

void MainArtifactSkillInput::Describe(Engine::TypeInfo<MainArtifactSkillInput>& type) {
  using R = MainArtifactSkillInput;
  Engine::DescribeFields<&R::m_skill_id, &R::m_id>(type);
}

// The place fields are listed here along with the unit's own, because RPGBattlePlace has no
// description that could supply them.
void RPGBattleDataStruct::Describe(Engine::TypeInfo<RPGBattleDataStruct>& type) {
  using R = RPGBattleDataStruct;
  Engine::DescribeFields<&R::a, &R::m_pos, &R::is_boss, &R::icon_name, &R::m_camp_icon, &R::stage_bg_icon, &R::star_num,
                         &R::skill_level_list, &R::skill_id_list, &R::artifact_effect, &R::is_titan, &R::init_pos,
                         &R::modelAngle, &R::faceAngle, &R::findTargetPos>(type);
}

void RPGBattleInputWaveMonster::Describe(Engine::TypeInfo<RPGBattleInputWaveMonster>& type) {
  using R = RPGBattleInputWaveMonster;
  Engine::DescribeFields<&R::monster_list>(type);
}

void RPGBattleRelic::Describe(Engine::TypeInfo<RPGBattleRelic>& type) {
  using R = RPGBattleRelic;
  Engine::DescribeFields<&R::skill_id, &R::camp_value, &R::property_value>(type);
}

// One record type serves both sides: the input uses it for tree_skill_list and for
// enemy_tree_skill_list.
void RPGBattleTreeSkill::Describe(Engine::TypeInfo<RPGBattleTreeSkill>& type) {
  using R = RPGBattleTreeSkill;
  Engine::DescribeFields<&R::tree_skill>(type);
}

void RPGBattleJoinedMonster::Describe(Engine::TypeInfo<RPGBattleJoinedMonster>& type) {
  using R = RPGBattleJoinedMonster;
  // The enemy number, the other unit and the place are left out on purpose: they travel packed
  // inside `monster`.
  Engine::DescribeFields<&R::frame, &R::monster>(type);
  // These two hooks do the packing and unpacking. Without them `monster` would be written empty,
  // and a loaded one would never reach the fields.
  type.Method<&R::OnBeforeSerialize>("OnBeforeSerialize").Method<&R::OnAfterDeserialize>("OnAfterDeserialize");
}

// The five record lists come from the base RPGBattleRecordedInputs, which has no Describe, so they
// must be named here for a replay to get its inputs. Defaults matter for fields that a text lacks:
// without players_soldier_factor it stays 10000, and attribute_factor_active stays true.
void RPGBattleInput::Describe(Engine::TypeInfo<RPGBattleInput>& type) {
  using R = RPGBattleInput;
  Engine::DescribeFields<&R::players, &R::enemies, &R::relic_list, &R::tree_skill_list, &R::enemy_tree_skill_list,
                         &R::battleCenterPos, &R::battleRotateAngle, &R::chapter_id, &R::floor_id, &R::battle_type,
                         &R::map_id, &R::is_auto_battle, &R::is_first, &R::battle_index, &R::random_seed, &R::is_test,
                         &R::isOriginalSkillTest, &R::is_record, &R::m_quit_battle_duration, &R::skip_show,
                         &R::record_cast_ultimate_skill_list, &R::record_change_auto_battle_list, &R::is_win_already,
                         &R::numeric_test_challenge_number, &R::isPvpTest, &R::EnergyRecoveryAddition, &R::finalResult,
                         &R::play_win_anim, &R::camp_restrain_off, &R::not_time_countdown, &R::attribute_factor_active,
                         &R::players_soldier_factor, &R::enemies_soldier_factor, &R::record_change_priority_list,
                         &R::record_joined_monster_list, &R::record_input_order>(type);
}

// The unit inside is read by the description of RPGBattleDataStruct, so a request spells it with
// the same keys as the units of a battle input.
void RPGBattleSpawnCharacter::Describe(Engine::TypeInfo<RPGBattleSpawnCharacter>& type) {
  using R = RPGBattleSpawnCharacter;
  Engine::DescribeFields<&R::is_player, &R::monster, &R::entity_handle_id>(type);
}
