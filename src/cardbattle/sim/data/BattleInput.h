#pragma once

#include <memory>
#include <string>
#include <vector>

#include "cardbattle/sim/BattleTypes.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"
#include "engine/values/Vectors.h"

// What describes a battle completely: the JSON text that the scripts build, as records. The keys are the field names;
// what a text lacks keeps the value given here.

// The player's inputs, each with the frame in which a replay repeats it.
struct RPGBattleCastUltimateSkill {
  int32_t card_id = 0;
  int32_t cast_frame = 0;

  static void Describe(Engine::TypeInfo<RPGBattleCastUltimateSkill>& type);
};
struct RPGBattleChangeAutoBattle {
  int32_t frame = 0;
  int32_t auto_battle = 0;  // 1: on

  static void Describe(Engine::TypeInfo<RPGBattleChangeAutoBattle>& type);
};
struct RPGBattleChangePriorityList {
  int32_t frame = 0;
  std::vector<int32_t> priority_list;  // character types

  static void Describe(Engine::TypeInfo<RPGBattleChangePriorityList>& type);
};

struct MainArtifactSkillInput {
  int32_t m_skill_id = 0;
  int32_t m_id = 0;

  bool operator==(const MainArtifactSkillInput&) const = default;

  static void Describe(Engine::TypeInfo<MainArtifactSkillInput>& type);
};

// Where a unit begins, which scripts choose for those who join later.
struct RPGBattlePlace {
  int32_t m_pos = 1;  // its slot in the formation, from 1
  int32_t modelAngle = 0;
  int32_t faceAngle = 0;
  Engine::Vector3 init_pos;       // zero: none given
  Engine::Vector3 findTargetPos;  // zero: none given

  bool operator==(const RPGBattlePlace&) const = default;
};

// One unit.
struct RPGBattleDataStruct : RPGBattlePlace {
  std::vector<int32_t> a;  // attributes by position, at least 36
  bool is_boss = false;
  std::string icon_name;
  std::string m_camp_icon;
  std::string stage_bg_icon;
  int32_t star_num = 0;
  std::vector<int32_t> skill_level_list;
  std::vector<int32_t> skill_id_list;
  std::vector<MainArtifactSkillInput> artifact_effect;
  bool is_titan = false;

  bool operator==(const RPGBattleDataStruct&) const = default;
  bool IsLike(const RPGBattleDataStruct& other) const;  // the same but for the place

  static void Describe(Engine::TypeInfo<RPGBattleDataStruct>& type);
};

struct RPGBattleInputWaveMonster {
  std::vector<RPGBattleDataStruct> monster_list;

  static void Describe(Engine::TypeInfo<RPGBattleInputWaveMonster>& type);
};

struct RPGBattleRelic {
  int32_t skill_id = 0;
  int32_t camp_value = 0;
  int32_t property_value = 0;

  bool IsFitProperty(EnumMainProperty main_property) const;
  bool IsFitCamp(EnumCampType camp_type) const;
  bool IsFit(EnumMainProperty main_property, EnumCampType camp_type) const;

  static void Describe(Engine::TypeInfo<RPGBattleRelic>& type);
};

struct RPGBattleTreeSkill {
  std::vector<int32_t> tree_skill;

  static void Describe(Engine::TypeInfo<RPGBattleTreeSkill>& type);
};

// A unit that has joined the enemies during the battle. Hours of an on-hook battle bring thousands, which are all like
// enemies of its input: of these the record has only the number and the place.
struct RPGBattleJoinedMonster : RPGBattlePlace {
  int32_t frame = 0;
  int32_t enemy = -1;                          // counted from 0 through all waves of the input
  std::shared_ptr<RPGBattleDataStruct> other;  // any other unit, with its own place

  // The JSON text has the other unit here, or a list: the enemy, m_pos, modelAngle, faceAngle, init_pos and
  // findTargetPos, without the zeros at the end.
  Engine::Value monster;
  void OnBeforeSerialize();
  void OnAfterDeserialize();

  static void Describe(Engine::TypeInfo<RPGBattleJoinedMonster>& type);
};

// Which list of a record has the next input.
enum class RecordedInput : int32_t { UltimateSkill = 1, AutoBattle = 2, Priority = 3, JoinedMonster = 4 };

// All that was done from outside during a battle: what its record has, and what an input brings along to repeat it.
// Each list is in the order of time, and `record_input_order` says how they interlock, since all inputs of a pause have
// one frame. Records of older versions lack that.
struct RPGBattleRecordedInputs {
  std::vector<RPGBattleCastUltimateSkill> record_cast_ultimate_skill_list;
  std::vector<RPGBattleChangeAutoBattle> record_change_auto_battle_list;
  std::vector<RPGBattleChangePriorityList> record_change_priority_list;
  std::vector<RPGBattleJoinedMonster> record_joined_monster_list;
  std::vector<int32_t> record_input_order;  // RecordedInput
};

struct RPGBattleInput : RPGBattleRecordedInputs {
  std::vector<RPGBattleDataStruct> players;
  std::vector<RPGBattleInputWaveMonster> enemies;
  std::vector<RPGBattleRelic> relic_list;
  std::vector<RPGBattleTreeSkill> tree_skill_list;
  std::vector<RPGBattleTreeSkill> enemy_tree_skill_list;
  Engine::Vector3 battleCenterPos;
  int32_t battleRotateAngle = 0;
  int32_t chapter_id = 0;
  int32_t floor_id = 0;
  int32_t battle_type = 0;
  int32_t map_id = 0;
  bool is_auto_battle = false;
  bool is_first = false;
  int32_t battle_index = 0;
  int64_t random_seed = 0;
  bool is_test = false;
  bool isOriginalSkillTest = false;
  bool is_record = false;
  int32_t m_quit_battle_duration = 0;
  bool skip_show = false;
  bool is_win_already = false;
  int32_t numeric_test_challenge_number = 0;
  bool isPvpTest = false;
  int32_t EnergyRecoveryAddition = 0;  // per ten thousand
  bool finalResult = false;
  bool play_win_anim = false;
  bool camp_restrain_off = false;
  bool not_time_countdown = false;
  bool attribute_factor_active = true;
  int32_t players_soldier_factor = 10000;
  int32_t enemies_soldier_factor = 10000;

  int32_t FindEnemyLike(const RPGBattleDataStruct& unit) const;  // its number, or -1
  // Null for a number that no enemy of the input has.
  std::shared_ptr<const RPGBattleDataStruct> FindJoined(const RPGBattleJoinedMonster& joined) const;

  static void Describe(Engine::TypeInfo<RPGBattleInput>& type);
};

// The request for a unit that joins the enemies during a battle.
struct RPGBattleSpawnCharacter {
  bool is_player = false;
  RPGBattleDataStruct monster;
  int32_t entity_handle_id = 0;

  static void Describe(Engine::TypeInfo<RPGBattleSpawnCharacter>& type);
};

namespace LogicBattleUtil {

// Throws FormatError for a text that is not a valid battle input.
RPGBattleInput FromJsonToBattleInput(std::string_view text);

}  // namespace LogicBattleUtil
