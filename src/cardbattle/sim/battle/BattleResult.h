/*
 * Plain data that BuildBattleEndDataModel fills and that is then written as JSON.
 * RPGBattleEndDataModel is the outermost record: it extends the recorded inputs and holds the
 * others, among them a brief result that repeats the statistics. Fields start at zero, false or
 * empty, so one that was not filled looks like a real zero.
 */
#pragma once

#include <memory>

#include "cardbattle/sim/data/BattleInput.h"

// The result of a battle as the scripts get it: JSON objects with these names in this order.

struct RPGBattleEndStatus {
  int32_t id = 0;  // the card type
  int32_t harm = 0;
  int32_t sustain = 0;
  int32_t cure = 0;
  int32_t level = 0;
  int32_t force = 0;
  int32_t pos = 0;
  int32_t star = 0;

  static void Describe(Engine::TypeInfo<RPGBattleEndStatus>& type);
};
struct RPGBattleStatis {
  // Each side is in the order of the card ids, which the entries themselves do not show.
  std::vector<RPGBattleEndStatus> left, right;

  static void Describe(Engine::TypeInfo<RPGBattleStatis>& type);
};

struct RPGCardStatus {
  int32_t health = 0;  // per ten thousand, rounded up
  // In the same measure as health. For a dead card it is the energy kept at m_die_energy.
  int32_t energy = 0;
  int32_t id = 0;

  static void Describe(Engine::TypeInfo<RPGCardStatus>& type);
};
struct RPGEndStatus {
  std::vector<RPGCardStatus> card_status_list, enemy_status_list;

  static void Describe(Engine::TypeInfo<RPGEndStatus>& type);
};

// Energy and hp are raw points here, without the maxima, and id is the single card while type_id
// is its type.
struct RPGBattleCardJson {
  int32_t energy = 0;
  int32_t hp = 0;
  int32_t id = 0;
  int32_t pos = 0;
  int32_t type_id = 0;

  static void Describe(Engine::TypeInfo<RPGBattleCardJson>& type);
};
struct RPGBattleResult {
  int32_t battle_type = 0;
  std::vector<RPGBattleCardJson> enemy;
  std::vector<RPGBattleCardJson> player;
  int32_t result = 0;  // 1: won
  int32_t result_type = 0;
  RPGBattleStatis statistics;
  int32_t time = 0;  // whole seconds
  int32_t version_battle_numerical = 0;
  int32_t version_buff_effect = 0;
  int32_t version_client_code = 0;
  int32_t version_rpg_battle_config = 0;
  int32_t version_skill_animation_time = 0;
  int32_t version_skill_show = 0;
  int32_t wave = 0;

  static void Describe(Engine::TypeInfo<RPGBattleResult>& type);
};

struct RPGHeroDataJson {
  int32_t id = 0;
  int32_t pos = 0;
  float x = 0, y = 0, z = 0;
  // Degrees from 0 to 359, with the turn of the field included.
  float ry = 0;

  static void Describe(Engine::TypeInfo<RPGHeroDataJson>& type);
};
struct RPGHeroCardDataJson {
  int32_t id = 0;
  // A dead hero has 1 here, not 0.
  float hp = 0;  // percent
  float energy = 0;
  int32_t force = 0;

  static void Describe(Engine::TypeInfo<RPGHeroCardDataJson>& type);
};

struct RPGBattleEndDataModel : RPGBattleRecordedInputs {
  bool result = false;
  int32_t dead_num = 0;
  int32_t floor_id = 0;
  RPGBattleStatis damage_statis;
  RPGEndStatus status;
  int32_t battle_type = 0;
  // Stays 0 unless is_quit_game is set.
  int32_t m_quit_battle_duration = 0;
  bool is_quit_game = false;
  bool is_skip_game = false;
  bool is_challenge_again = false;
  RPGBattleResult brief_battle_result;
  std::vector<RPGHeroDataJson> hero_data_dict;
  std::vector<RPGHeroCardDataJson> hero_card_data_dict;
  std::shared_ptr<RPGBattleInput> battle_input;
  // In frames, while the time in the brief result is in seconds: 3600 here is 60 there.
  int32_t cost_frame = 0;

  static void Describe(Engine::TypeInfo<RPGBattleEndDataModel>& type);
};
