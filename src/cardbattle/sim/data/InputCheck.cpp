/*
 * Looks for faults in a battle's input and in the table rows it refers to, and reports the first
 * one as text. The checks throw a Fault as soon as something is wrong, and FirstFault turns it
 * into the result of FindFault, so a second fault stays hidden behind the first. The order
 * matters: null pointers and list lengths are checked before the steps that index into them. Many
 * of the lengths asked for follow what the card-filling code reads by position.
 */
#include "cardbattle/sim/data/InputCheck.h"

#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/TableRows.h"

namespace {

// Carries the message from a failed check to FirstFault. It isn't derived from std::exception, and
// exceptions of other types pass through FirstFault.
struct Fault {
  std::string text;
};

// The text is built before the call, even if the check holds, so it must not read anything that
// the check has yet to prove present.
void Require(bool holds, const std::string& text) {
  if (!holds) throw Fault{text};
}

template <class Item>
void RequireCount(const std::vector<Item>& list, size_t least, const std::string& name) {
  if (list.size() >= least) return;
  throw Fault{name + " has " + std::to_string(list.size()) + " entries, not " + std::to_string(least)};
}

std::string Numbered(const std::string& name, int32_t id) {
  return name + " " + std::to_string(id);
}

void CheckConstants() {
  const std::vector<int32_t>* basic = BattleTables::Current().GetBasicCobra();
  // The pointer has to be tested before it is dereferenced below, and the length before entry 48
  // is read.
  Require(basic, "game_basic_cobra is missing");
  RequireCount(*basic, 193, "game_basic_cobra");
  Require(basic->at(48) > 0, "game_basic_cobra[48], the speed of the count-down, is not above 0");
  const BattleConstCobra* constants = BattleTables::Current().GetBattleConstCobra();
  Require(constants, "game_battle_const_cobra is missing");
  RequireCount(constants->a14, 3, "game_battle_const_cobra.a14");
  for (const auto& bracket : constants->a15) RequireCount(bracket, 4, "a row of game_battle_const_cobra.a15");
}

// -- Skills

void CheckEffects(const CardSkillCobra::SkillEffect& group, const std::string& name) {
  // A group with t of 0 or less is passed over, and its lists aren't looked at.
  if (group.t <= 0) return;
  for (const auto& entry : group.d.a1) RequireCount(entry, 1, "a damage entry of " + name);
  for (const auto& row : group.e) {
    // The length comes first, since row[3], the effect's id, is read without a bounds check. An id
    // without a row is no fault.
    RequireCount(row, 11, "an effect row of " + name);
    const SkillEffectCobra* effect = BattleTables::Current().GetSkillEffectCobraByID(row[3]);
    if (effect) RequireCount(effect->a, 9, Numbered("game_skill_effect_cobra", row[3]));
  }
}

void CheckSkill(int32_t id) {
  const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(id);
  if (!row) return;  // the unit gets a locked skill
  const std::string name = Numbered("game_card_skill_cobra", id);
  RequireCount(row->a, 12, name + ".a");
  CheckEffects(row->p, name);
  for (const auto& group : row->n) CheckEffects(group, name);
}

void CheckCombos(const std::vector<int32_t>& skill_id_list, const std::string& name) {
  std::vector<int32_t> places;
  for (int32_t id : skill_id_list) {
    const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(id);
    // Skills with no row, or with a combo of 0 or less, are skipped. Combos 2, 0, 2 are a fault,
    // because two skills would merge into position 2; 2, 0, 3 pass.
    if (!row || row->combo <= 0) continue;
    Require(std::find(places.begin(), places.end(), row->combo) == places.end(),
            name + " has two skills that join the same one");
    places.push_back(row->combo);
  }
}

// -- Units

// What the rows of heroes and titans have in common.
struct UnitRow {
  std::string name;
  // These refer to lists in the game tables, so a UnitRow must not outlive them.
  const std::vector<int32_t>&cooldown_init, &cooldown, &first_delays;
};

struct Side {
  bool is_player;
  EnumRPGBattleType battle_type;
  bool are_titans;
  size_t attack_orders;  // how many units may wait for their first attack

  // In a titan battle each unit counts as a titan, whatever its own flag says.
  bool IsTitan(const RPGBattleDataStruct& unit) const { return are_titans || unit.is_titan; }
};

void CheckTwin(const BattleTitan& titan, const RPGBattleDataStruct& unit, const std::string& name) {
  if (titan.twin_id == -1) return;
  const std::string twin_name = Numbered("game_titan_cobra", titan.twin_id);
  const BattleTitan* twin = BattleTables::Current().GetTitanByID(titan.twin_id);
  Require(twin, twin_name + ", a twin, is missing");
  RequireCount(twin->cooldown, 1, twin_name + ".cooldown");
  // AddTwinSkills reads one level for each of the twin's skills, and the first id of each list.
  RequireCount(unit.skill_level_list, twin->skills.size(), name + ".skill_level_list");
  for (const auto& skills : twin->skills) RequireCount(skills, 1, "a list in " + twin_name + ".s");
}

UnitRow FindRow(const RPGBattleDataStruct& unit, const Side& side, const std::string& name) {
  // Read without a bounds check, so CheckUnit has to test the length of a first.
  const int32_t type_id = unit.a[0];
  if (!side.IsTitan(unit)) {
    const GameMaxHero* hero = BattleTables::Current().GetMaxHeroByID(type_id);
    const std::string row_name = Numbered("game_max_hero", type_id);
    Require(hero, row_name + " is missing");
    const auto& sequence = hero->rpg.initial_sequence;
    return {row_name, hero->rpg.cooldown_init, hero->rpg.cooldown, side.is_player ? sequence.a : sequence.b};
  }
  const BattleTitan* titan = BattleTables::Current().GetTitanByID(type_id);
  const std::string row_name = Numbered("game_titan_cobra", type_id);
  Require(titan, row_name + " is missing");
  CheckTwin(*titan, unit, name);
  return {row_name, titan->cooldown_init, titan->cooldown,
          side.is_player ? titan->player_initial_sequence : titan->enemy_initial_sequence};
}

void CheckPlace(const RPGBattleDataStruct& unit, const Side& side, const std::string& name) {
  const RPGBattleMapData& settings = RPGBattleConfig::GetMapConfig();
  const bool is_hunt = side.battle_type == EnumRPGBattleType::AllianceHunt;
  // A slot needs an entry in both lists, so the shorter one sets the number. With 6 positions and
  // 5 offsets there are 5 slots: m_pos 5 passes and 6 is a fault, as is 0, since slots count from
  // 1.
  const size_t slots =
      side.is_player ? std::min(settings.left_initial_position.size(), settings.attackPointOffsetLeft.size())
      : is_hunt      ? std::min(settings.alliance_hunt_right_initial_position.size(),
                                settings.allianceHuntAttackPointOffsetRight.size())
                     : std::min(settings.right_initial_position.size(), settings.attackPointOffsetRight.size());
  Require(unit.m_pos >= 1 && static_cast<size_t>(unit.m_pos) <= slots,
          name + ".m_pos is " + std::to_string(unit.m_pos) + ", but there are " + std::to_string(slots) + " slots");
  if (unit.is_boss && !side.is_player) RequireCount(settings.boss_appear_pos, 2, "boss_appear_pos");
}

void CheckUnit(const RPGBattleDataStruct& unit, const Side& side, const std::string& name) {
  RequireCount(unit.a, 36, name + ".a");
  CheckPlace(unit, side, name);
  const UnitRow row = FindRow(unit, side, name);
  const bool is_titan = side.IsTitan(unit);
  // Merging comes next, so clashing combos have to be found first.
  if (!is_titan) CheckCombos(unit.skill_id_list, name);
  const std::vector<MergedSkill> skills = SkillsOfUnit(unit.skill_id_list, is_titan);
  // Entry 0 belongs to the normal attack, hence one more than there are skills after merging: 4
  // skills need 5 entries.
  RequireCount(row.cooldown, skills.size() + 1, row.name + ".cooldown");
  RequireCount(row.cooldown_init, skills.size() + 1, row.name + ".cooldown_init");
  RequireCount(row.first_delays, side.attack_orders, row.name + ".initial_sequence");
  for (const int32_t id : SkillIdsOf(unit, is_titan)) CheckSkill(id);
}

// Those who start without HP never take the field.
bool StartsAlive(const RPGBattleDataStruct& unit) {
  // CheckSide counts before CheckUnit has tested the lengths, so a short list must be caught here;
  // it counts as not alive. The formula is the one that AssignAttributeByDataStruct uses for the
  // starting HP, so both agree on who is dead.
  return unit.a.size() > 28 && (fp(unit.a[5]) * TableRows::Scaled(unit.a[28])).AsInt() > 0;
}

void CheckSide(const std::vector<RPGBattleDataStruct>& units, bool is_player, EnumRPGBattleType type,
               const std::string& name) {
  const auto alive = static_cast<size_t>(std::count_if(units.begin(), units.end(), StartsAlive));
  // The rows need as many first delays as there are living units on this side. Units without HP
  // don't raise that number but are still checked themselves.
  const Side side{is_player, type, LogicBattleManager::IsTitanBattle(type), alive};
  for (size_t i = 0; i < units.size(); ++i) CheckUnit(units[i], side, name + "[" + std::to_string(i) + "]");
}

void CheckMap(EnumMapType map_type, size_t waves) {
  const RPGBattleMapData& settings = RPGBattleConfig::GetMapConfig();
  Require(settings.unit_length > fp::_0 && settings.unit_width > fp::_0,
          "unit_length or unit_width of rpg_battle_config is not above 0");
  const bool is_pve = map_type == EnumMapType::PVE;
  RequireCount(settings.GetWavesReferenceCentrePoints(map_type), waves, "waves_reference_centre_points");
  RequireCount(settings.GetRightInitalPos(map_type), waves, "right_initial_coordinate_pos");
  // GetCurRightWaitTime returns a single entry, at(wave - 1), so the whole list is picked here by
  // the same rule to measure it.
  RequireCount(is_pve ? settings.pve_right_move_to_init_wait_time : settings.pvp_right_move_to_init_wait_time, waves,
               "right_move_to_init_wait_time");
}

void CheckRecordedInputs(const RPGBattleRecordedInputs& record) {
  for (const int32_t kind : record.record_input_order) {
    // Takes every number from UltimateSkill to JoinedMonster as a kind, so a kind added outside
    // that range would be refused.
    Require(kind >= static_cast<int32_t>(RecordedInput::UltimateSkill) &&
                kind <= static_cast<int32_t>(RecordedInput::JoinedMonster),
            "record_input_order has " + std::to_string(kind) + ", which is no kind of input");
  }
}

void CheckInput(const RPGBattleInput& input) {
  const auto type = static_cast<EnumRPGBattleType>(input.battle_type);
  const EnumMapType map_type = LogicBattleManager::GetMapType(type);
  RequireCount(input.players, 1, "players");
  RequireCount(input.enemies, 1, "enemies");
  // The lists for the waves are chosen by map type, so a battle type without a map has to stop
  // here.
  Require(map_type != EnumMapType::None, Numbered("no map for battle_type", input.battle_type));
  CheckConstants();
  CheckMap(map_type, input.enemies.size());
  CheckSide(input.players, true, type, "players");
  for (size_t wave = 0; wave < input.enemies.size(); ++wave) {
    const std::string name = "enemies[" + std::to_string(wave) + "].monster_list";
    CheckSide(input.enemies[wave].monster_list, false, type, name);
  }
  for (const RPGBattleRelic& relic : input.relic_list) CheckSkill(relic.skill_id);
  CheckRecordedInputs(input);
}

template <class Check>
std::optional<std::string> FirstFault(const Check& check) {
  try {
    check();
    return std::nullopt;
  } catch (const Fault& fault) {
    return fault.text;
  }
}

}  // namespace

// Gathers melee attacks, the twin's skills, own skills after merging, artifacts and equipment;
// repeated ids stay in. A missing titan or twin row is left out. The unit needs 36 entries in a,
// and each of the twin's skill lists needs one, or at() throws; CheckUnit has made sure of both
// before it calls this.
std::vector<int32_t> SkillIdsOf(const RPGBattleDataStruct& unit, bool is_titan) {
  std::vector<int32_t> ids;
  const BattleTitan* titan = is_titan ? BattleTables::Current().GetTitanByID(unit.a.at(0)) : nullptr;
  const BattleTitan* twin =
      titan && titan->twin_id != -1 ? BattleTables::Current().GetTitanByID(titan->twin_id) : nullptr;
  if (titan) ids.push_back(titan->melee);
  if (twin) ids.push_back(twin->melee);
  if (twin)
    std::ranges::transform(twin->skills, std::back_inserter(ids), [](const auto& levels) { return levels.at(0); });
  for (const MergedSkill& skill : SkillsOfUnit(unit.skill_id_list, is_titan)) ids.push_back(skill.skill_id);
  for (const MainArtifactSkillInput& artifact : unit.artifact_effect) ids.push_back(artifact.m_skill_id);
  ids.push_back(unit.a.at(35));
  std::erase(ids, -1);  // none
  return ids;
}

// An empty result means that no check failed. The input's recorded inputs are checked along with
// the rest.
std::optional<std::string> FindFault(const RPGBattleInput& input) {
  return FirstFault([&] { CheckInput(input); });
}

std::optional<std::string> FindFault(const RPGBattleRecordedInputs& record) {
  return FirstFault([&] { CheckRecordedInputs(record); });
}

// The newcomer is checked as an enemy: its own is_titan flag decides whether it is a titan, and
// its row needs at least 2 first delays.
std::optional<std::string> FindFault(const RPGBattleSpawnCharacter& request, EnumRPGBattleType battle_type) {
  // A unit that joins later waits as the second of its side does.
  return FirstFault([&] { CheckUnit(request.monster, {false, battle_type, false, 2}, "monster"); });
}
