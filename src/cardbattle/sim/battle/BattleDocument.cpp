/*
 * Turns the end of a battle into one JSON document. BuildBattleResultJSONObject has a fresh end
 * record built, writes its plain values itself and hands each nested part to a small writer. Those
 * writers rest on three shapes: a fixed set of named fields, an array in the order of its vector,
 * and an object keyed by id. BattleEnd calls it after StopBattle, so the document shows the state
 * that the stop has left behind.
 */
#include <initializer_list>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "core/json/JSONObject.h"
#include "engine/values/RecordJson.h"

// The result of a battle as a document.

namespace {

using Members = std::initializer_list<std::pair<std::string_view, JSONObject>>;

// Fields are added in the order in which the caller lists them. The names are views, so they must
// stay alive until this returns, as the literals used here do.
JSONObject Object(Members members) {
  JSONObject object(JSONObject::Type::OBJECT);
  for (const auto& [name, value] : members) object.AddField(name, value);
  return object;
}

// The writer turns one item into one value, so it alone decides the shape of an entry. An empty
// vector gives an empty array rather than no value.
template <class Item, class Write>
JSONObject List(const std::vector<Item>& items, Write write) {
  JSONObject list(JSONObject::Type::ARRAY);
  for (const Item& item : items) list.Add(write(item));
  return list;
}

// Heroes are found by their type there.
template <class Item, class Write>
JSONObject ByType(const std::vector<Item>& items, Write write) {
  // The key is the id as decimal text, so a hero with id 1203 is found under "1203". The ids
  // within one list must differ for each hero to have a key of its own.
  JSONObject object(JSONObject::Type::OBJECT);
  for (const Item& item : items) object.AddField(std::to_string(item.id), write(item));
  return object;
}

// One writer serves both sides, so left and right entries keep the same fields. The result appears
// twice in the document: as damage_statis and inside the brief result.
JSONObject Statistics(const RPGBattleStatis& statistics) {
  const auto write = [](const RPGBattleEndStatus& unit) {
    return Object({{"cure", unit.cure},
                   {"force", unit.force},
                   {"harm", unit.harm},
                   {"id", unit.id},
                   {"level", unit.level},
                   {"pos", unit.pos},
                   {"star", unit.star},
                   {"sustain", unit.sustain}});
  };
  return Object({{"left", List(statistics.left, write)}, {"right", List(statistics.right, write)}});
}

// A list without cards still appears here as an empty array, unlike the recorded inputs, which are
// dropped when empty.
JSONObject Status(const RPGEndStatus& status) {
  const auto write = [](const RPGCardStatus& card) {
    return Object({{"health", card.health}, {"energy", card.energy}, {"id", card.id}});
  };
  return Object({{"card_status_list", List(status.card_status_list, write)},
                 {"enemy_status_list", List(status.enemy_status_list, write)}});
}

// The version fields and the wave are written even when they are zero, so each brief result has
// the same set of keys.
JSONObject BriefResult(const RPGBattleResult& result) {
  const auto write = [](const RPGBattleCardJson& unit) {
    return Object(
        {{"energy", unit.energy}, {"hp", unit.hp}, {"id", unit.id}, {"pos", unit.pos}, {"type_id", unit.type_id}});
  };
  return Object({{"battle_type", result.battle_type},
                 {"enemy", List(result.enemy, write)},
                 {"player", List(result.player, write)},
                 {"result", result.result},
                 {"result_type", result.result_type},
                 {"statistics", Statistics(result.statistics)},
                 {"time", result.time},
                 {"version_buff_effect", result.version_buff_effect},
                 {"version_client_code", result.version_client_code},
                 {"version_rpg_battle_config", result.version_rpg_battle_config},
                 {"version_skill_animation_time", result.version_skill_animation_time},
                 {"version_skill_show", result.version_skill_show},
                 {"version_battle_numerical", result.version_battle_numerical},
                 {"wave", result.wave}});
}

JSONObject Places(const std::vector<RPGHeroDataJson>& heroes) {
  return ByType(heroes, [](const RPGHeroDataJson& hero) {
    return Object({{"pos", hero.pos}, {"x", hero.x}, {"y", hero.y}, {"z", hero.z}, {"ry", hero.ry}});
  });
}

// Uses the same kind of key as Places, so the place and the condition of a hero can be matched by
// id.
JSONObject Conditions(const std::vector<RPGHeroCardDataJson>& heroes) {
  return ByType(heroes, [](const RPGHeroCardDataJson& hero) {
    return Object({{"hp", hero.hp}, {"energy", hero.energy}, {"force", hero.force}});
  });
}

JSONObject Casts(const std::vector<RPGBattleCastUltimateSkill>& casts) {
  return List(casts, [](const RPGBattleCastUltimateSkill& cast) {
    return Object({{"card_id", cast.card_id}, {"cast_frame", cast.cast_frame}});
  });
}

JSONObject Switches(const std::vector<RPGBattleChangeAutoBattle>& switches) {
  return List(switches, [](const RPGBattleChangeAutoBattle& change) {
    return Object({{"frame", change.frame}, {"auto_battle", change.auto_battle}});
  });
}

JSONObject Priorities(const std::vector<RPGBattleChangePriorityList>& changes) {
  return List(changes, [](const RPGBattleChangePriorityList& change) {
    // Each number needs wrapping, since the list takes JSON values. A change at frame 120 to the
    // types 3 and 1 becomes {"frame": 120, "priority_list": [3, 1]}.
    const auto types = List(change.priority_list, [](int32_t type) { return JSONObject(type); });
    return Object({{"frame", change.frame}, {"priority_list", types}});
  });
}

// The field names come from the general record writer, so they are not spelled out here as those
// of the other inputs are.
JSONObject Joined(const std::vector<RPGBattleJoinedMonster>& monsters) {
  return List(monsters, [](const RPGBattleJoinedMonster& joined) { return JSONObject(Engine::ToJson(joined)); });
}

}  // namespace

// What does not apply is left out, and so are empty lists of inputs.
JSONObject LogicBattleManager::BuildBattleResultJSONObject(bool is_win, EnumRPGBattleResult result_type) const {
  // The record is copied into a local because the references bound on the next line point into it
  // and must stay valid until the document is finished.
  const RPGBattleEndDataModel record = *BuildBattleEndDataModel(is_win, result_type);
  // The cast narrows the record to its recorded inputs, and the five names bind to their members
  // by position. A member added there stops this from compiling, and a changed order gives the
  // names to other lists.
  const auto& [casts, switches, priorities, joined, order] = static_cast<const RPGBattleRecordedInputs&>(record);
  JSONObject document = Object({{"result", record.result},
                                {"dead_num", record.dead_num},
                                {"floor_id", record.floor_id},
                                {"damage_statis", Statistics(record.damage_statis)},
                                {"status", Status(record.status)},
                                {"battle_type", record.battle_type}});
  // The duration has a meaning only after a quit. The flag below is written either way, so it
  // tells whether the duration is to be expected.
  if (record.is_quit_game) document.AddField("m_quit_battle_duration", record.m_quit_battle_duration);
  document.AddField("is_quit_game", record.is_quit_game);
  document.AddField("is_skip_game", record.is_skip_game);
  document.AddField("is_challenge_again", record.is_challenge_again);
  if (!casts.empty()) document.AddField("record_cast_ultimate_skill_list", Casts(casts));
  if (!switches.empty()) document.AddField("record_change_auto_battle_list", Switches(switches));
  document.AddField("brief_battle_result", BriefResult(record.brief_battle_result));
  document.AddField("hero_data_dict", Places(record.hero_data_dict));
  document.AddField("hero_card_data_dict", Conditions(record.hero_card_data_dict));
  // This text comes from the manager itself and not from the end record.
  if (!mInputStr.empty()) document.AddField("battle_input", JSONObject::StringJson(mInputStr));
  if (!priorities.empty()) document.AddField("record_change_priority_list", Priorities(priorities));
  if (!joined.empty()) document.AddField("record_joined_monster_list", Joined(joined));
  // The kinds are written as plain numbers in recorded order, which the separate lists above
  // cannot show between them.
  if (!order.empty()) {
    document.AddField("record_input_order", List(order, [](int32_t kind) { return JSONObject(kind); }));
  }
  return document;
}
