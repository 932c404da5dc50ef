#include "cardbattle/sim/battle/RecordCheck.h"

#include <rapidjson/memorystream.h>

#include <algorithm>
#include <set>
#include <vector>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "engine/values/Characters.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"
#include "engine/values/ParseJson.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"

namespace {

// A name as readers that ignore case compare it. Four letters beyond ASCII are one of ASCII in the other case.
std::string IgnoringCase(std::string_view name) {
  std::string text = Engine::ToLower(name);
  for (const auto& [letter, plain] : {std::pair("\u017F", "s"), {"\u212A", "k"}, {"\u0130", "i"}, {"\u0131", "i"}}) {
    text = Engine::Replace(text, letter, plain);
  }
  return text;
}

// The names of all members that a type has, and those of what it holds.
struct KnownNames {
  explicit KnownNames(const Engine::Type& type) { Add(type); }
  void Add(const Engine::Type& type) {
    if (type.element) Add(*type.element);
    if (type.kind != Engine::Type::Kind::Record || !records.insert(&type.classInfo()).second) return;
    for (const Engine::FieldInfo& field : type.classInfo().Fields()) {
      names.insert(field.name);
      ignoringCase.insert(IgnoringCase(field.name));
      Add(*field.type);
    }
  }

  std::set<const Engine::ClassInfo*> records;
  std::set<std::string, std::less<>> names, ignoringCase;
};

// Stops at a member that some JSON reader could take for another one.
class AmbiguousMember : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, AmbiguousMember> {
 public:
  bool StartObject() {
    m_objects.emplace_back();
    return true;
  }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    static const KnownNames known(Engine::TypeOf<RPGBattleEndDataModel>());
    const std::string name(text, length), plain = IgnoringCase(name);
    if (!m_objects.back().insert(plain).second) {
      fault = "the record has the member \"" + name + "\" twice";
    } else if (known.ignoringCase.contains(plain) && !known.names.contains(name)) {
      fault = "the record has the member \"" + name + "\" in other capitals than a game writes";
    }
    return fault.empty();
  }
  bool EndObject(rapidjson::SizeType) {
    m_objects.pop_back();
    return true;
  }

  std::string fault;

 private:
  std::vector<std::set<std::string>> m_objects;  // whose end has not come yet
};

// Of two equal members some JSON libraries take the first and some the last, and some ignore case. What a server has
// compared in the record before the check must be what counts here.
std::string FindAmbiguousMember(std::string_view record) {
  record = Engine::WithoutByteOrderMark(record);
  rapidjson::MemoryStream stream(record.data(), record.size());
  AmbiguousMember ambiguous;
  Engine::ParseJson(stream, ambiguous);
  return std::move(ambiguous.fault);
}

// Both texts from the beginning of the member in which they part.
std::string FindDifference(const std::string& name, const std::string& record, const std::string& battle) {
  if (record == battle) return "";
  constexpr size_t kLongest = 80;
  const auto parted = static_cast<size_t>(std::ranges::mismatch(record, battle).in1 - record.begin());
  const size_t comma = record.find_last_of(",{", parted == 0 ? 0 : parted - 1);
  const size_t start = comma == std::string::npos ? 0 : comma + 1;
  return name + " differs: the record has " + record.substr(start, kLongest) + ", the battle " +
         battle.substr(start, kLongest);
}

// Scripts choose the place of those who join. A player who could bring enemies of his choice would gather energy from
// them. In an on-hook battle, which nobody wins, the enemies of the input may come again and again.
std::string FindForeignMonster(const RPGBattleInput& kept, const RPGBattleEndDataModel& record) {
  if (record.record_joined_monster_list.empty()) return "";
  if (kept.battle_type != static_cast<int32_t>(EnumRPGBattleType::OnHook)) {
    return "record_joined_monster_list has enemies, but only an on-hook battle lets them join";
  }
  const auto isKnown = [&](const RPGBattleJoinedMonster& joined) {
    return joined.other ? kept.FindEnemyLike(*joined.other) >= 0 : kept.FindJoined(joined) != nullptr;
  };
  return std::ranges::all_of(record.record_joined_monster_list, isKnown)
             ? ""
             : "record_joined_monster_list has an enemy that the battle's input doesn't have";
}

}  // namespace

RecordCheck CheckRecord(std::shared_ptr<RPGBattleInput> kept, std::string_view text) {
  RPGBattleEndDataModel record;
  try {
    record = Engine::FromJson<RPGBattleEndDataModel>(text);
  } catch (const Engine::FormatError& error) {
    return {"the record can't be read: " + error.Message(), nullptr};
  }
  if (std::string ambiguous = FindAmbiguousMember(text); !ambiguous.empty()) return {std::move(ambiguous), nullptr};
  if (!record.battle_input) return {"battle_input is missing", nullptr};
  if (const auto fault = FindFault(record)) return {*fault, nullptr};
  if (std::string foreign = FindForeignMonster(*kept, record); !foreign.empty()) return {std::move(foreign), nullptr};

  const auto replay = LogicBattleManager::PlayRecord(kept, record)->m_result_record;
  const auto find = [](const std::string& name, const auto& own, const auto& other) {
    return FindDifference(name, Engine::ToJson(own), Engine::ToJson(other));
  };
  // The set-up makes titans of some battles' units, so the inputs are compared after it.
  std::string difference = find("battle_input", *record.battle_input, *replay->battle_input);
  if (difference.empty()) difference = find("result", record.result, replay->result);
  if (difference.empty()) difference = find("damage_statis", record.damage_statis, replay->damage_statis);
  if (difference.empty()) difference = find("status", record.status, replay->status);
  return {std::move(difference), replay};
}
