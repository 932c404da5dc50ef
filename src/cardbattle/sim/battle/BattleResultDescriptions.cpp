/*
 * Tells the engine's type descriptions which members make up each struct of a battle's result.
 * Each Describe names its members as template arguments, so a member that is renamed or removed
 * stops the build. A new member that is not added to its list stays out of the description without
 * any error.
 */
#include "cardbattle/sim/battle/BattleResult.h"
#include "engine/values/Fields.h"

void RPGBattleEndStatus::Describe(Engine::TypeInfo<RPGBattleEndStatus>& type) {
  using R = RPGBattleEndStatus;
  // The type of a pointer to member carries both the struct and the member's own type, so neither
  // has to be written beside it.
  Engine::DescribeFields<&R::id, &R::harm, &R::sustain, &R::cure, &R::level, &R::force, &R::pos, &R::star>(type);
}
void RPGBattleStatis::Describe(Engine::TypeInfo<RPGBattleStatis>& type) {
  using R = RPGBattleStatis;
  Engine::DescribeFields<&R::left, &R::right>(type);
}
void RPGCardStatus::Describe(Engine::TypeInfo<RPGCardStatus>& type) {
  using R = RPGCardStatus;
  Engine::DescribeFields<&R::health, &R::energy, &R::id>(type);
}
void RPGEndStatus::Describe(Engine::TypeInfo<RPGEndStatus>& type) {
  using R = RPGEndStatus;
  Engine::DescribeFields<&R::card_status_list, &R::enemy_status_list>(type);
}
void RPGBattleCardJson::Describe(Engine::TypeInfo<RPGBattleCardJson>& type) {
  using R = RPGBattleCardJson;
  Engine::DescribeFields<&R::energy, &R::hp, &R::id, &R::pos, &R::type_id>(type);
}
void RPGBattleResult::Describe(Engine::TypeInfo<RPGBattleResult>& type) {
  using R = RPGBattleResult;
  // The versions stand in the same flat list as the outcome and the statistics, so they are
  // described together with the result they belong to.
  Engine::DescribeFields<&R::battle_type, &R::enemy, &R::player, &R::result, &R::result_type, &R::statistics, &R::time,
                         &R::version_battle_numerical, &R::version_buff_effect, &R::version_client_code,
                         &R::version_rpg_battle_config, &R::version_skill_animation_time, &R::version_skill_show,
                         &R::wave>(type);
}
void RPGHeroDataJson::Describe(Engine::TypeInfo<RPGHeroDataJson>& type) {
  using R = RPGHeroDataJson;
  Engine::DescribeFields<&R::id, &R::pos, &R::x, &R::y, &R::z, &R::ry>(type);
}
void RPGHeroCardDataJson::Describe(Engine::TypeInfo<RPGHeroCardDataJson>& type) {
  using R = RPGHeroCardDataJson;
  Engine::DescribeFields<&R::id, &R::hp, &R::energy, &R::force>(type);
}
void RPGBattleEndDataModel::Describe(Engine::TypeInfo<RPGBattleEndDataModel>& type) {
  using R = RPGBattleEndDataModel;
  // The list is fixed at compile time and cannot depend on the battle's type or on a value. A
  // member that has no use in some battle is described all the same.
  Engine::DescribeFields<&R::result, &R::dead_num, &R::floor_id, &R::damage_statis, &R::status, &R::battle_type,
                         &R::m_quit_battle_duration, &R::is_quit_game, &R::is_skip_game, &R::is_challenge_again,
                         &R::record_cast_ultimate_skill_list, &R::record_change_auto_battle_list,
                         &R::brief_battle_result, &R::hero_data_dict, &R::hero_card_data_dict, &R::battle_input,
                         &R::cost_frame, &R::record_change_priority_list, &R::record_joined_monster_list,
                         &R::record_input_order>(type);
}
