/*
 * Matches relics to units, and keeps the record of units that joined late small. Such a unit is
 * stored as the number of an equal enemy in the input plus its own place, and FindJoined builds
 * the full unit from that again. Saving and loading pack these numbers into a JSON value and out
 * of it.
 */
#include "cardbattle/sim/data/BattleInput.h"

#include "engine/values/RecordJson.h"

// No value of a relic stands for the camp Fire.
bool RPGBattleRelic::IsFitCamp(EnumCampType camp_type) const {
  switch (camp_value) {
    case 0:
      return camp_type != EnumCampType::None;
    case 1:
      return camp_type == EnumCampType::Water;
    case 2:
      return camp_type == EnumCampType::Wind;
    case 3:
      return camp_type == EnumCampType::Ghost;
    default:
      return false;
  }
}

bool RPGBattleRelic::IsFitProperty(EnumMainProperty main_property) const {
  // Zero fits every property but None. Otherwise the value must equal the enum's number and lie
  // between 1 and 3, so a 4 fits nothing.
  if (property_value == 0) return main_property != EnumMainProperty::None;
  return property_value >= 1 && property_value <= 3 && property_value == static_cast<int32_t>(main_property);
}

bool RPGBattleRelic::IsFit(EnumMainProperty main_property, EnumCampType camp_type) const {
  return IsFitProperty(main_property) && IsFitCamp(camp_type);
}

bool RPGBattleDataStruct::IsLike(const RPGBattleDataStruct& other) const {
  // Giving a copy the same place and then comparing everything means that a field added to the
  // unit is taken into account without a change here.
  RPGBattleDataStruct moved = other;
  static_cast<RPGBattlePlace&>(moved) = *this;
  return *this == moved;
}

void RPGBattleJoinedMonster::OnBeforeSerialize() {
  if (other) {
    monster = Engine::Record{&Engine::ClassOf<RPGBattleDataStruct>(), other};
    return;
  }
  // Zeros are dropped from the end only, and the first two numbers stay in any case. Enemy 3 at
  // m_pos 2 with all else zero becomes [3, 2].
  std::vector<Engine::Value> numbers = {enemy,      m_pos,      modelAngle,      faceAngle,       init_pos.x,
                                        init_pos.y, init_pos.z, findTargetPos.x, findTargetPos.y, findTargetPos.z};
  while (numbers.size() > 2 && numbers.back().AsFloat() == 0) numbers.pop_back();
  monster = Engine::List(std::move(numbers));
}

void RPGBattleJoinedMonster::OnAfterDeserialize() {
  if (const auto* list = monster.Find<Engine::List>()) {
    // An index past the end reads as 0, which restores the dropped zeros: [3, 2] gives angles of 0
    // and two zero vectors.
    const auto at = [&](size_t index) {
      return index < list->Items().size() ? list->Items()[index] : Engine::Value(0);
    };
    const auto integer = [&](size_t index) { return at(index).AsInt32().value_or(-1); };
    const auto place = [&](size_t index) {
      const auto part = [&](size_t offset) { return at(index + offset).AsFloat().value_or(0); };
      return Engine::Vector3(part(0), part(1), part(2));
    };
    static_cast<RPGBattlePlace&>(*this) = {integer(1), integer(2), integer(3), place(4), place(7)};
    enemy = integer(0);
  } else if (monster.Is<Engine::Table>()) {
    other = std::make_shared<RPGBattleDataStruct>(Engine::FromJson<RPGBattleDataStruct>(Engine::ToJson(monster)));
  }
  // The value serves only for the transfer, so it is emptied once its content is in the fields.
  monster = {};
}

// Numbers run on from wave to wave: after a first wave of three, the second begins at 3. Among
// equal enemies the lowest number is returned. FindJoined must count in the same way.
int32_t RPGBattleInput::FindEnemyLike(const RPGBattleDataStruct& unit) const {
  int32_t number = 0;
  for (const RPGBattleInputWaveMonster& wave : enemies) {
    for (const RPGBattleDataStruct& enemy : wave.monster_list) {
      if (enemy.IsLike(unit)) return number;
      ++number;
    }
  }
  return -1;
}

std::shared_ptr<const RPGBattleDataStruct> RPGBattleInput::FindJoined(const RPGBattleJoinedMonster& joined) const {
  if (joined.other) return joined.other;
  // A negative number becomes the largest size_t, which no wave reaches, so the result is null.
  size_t number = joined.enemy < 0 ? SIZE_MAX : joined.enemy;
  for (const RPGBattleInputWaveMonster& wave : enemies) {
    if (number < wave.monster_list.size()) {
      // A copy, because the place is overwritten and the input must keep its own. With waves of
      // three and two, number 4 becomes 1 in the second wave.
      const auto unit = std::make_shared<RPGBattleDataStruct>(wave.monster_list[number]);
      static_cast<RPGBattlePlace&>(*unit) = joined;
      return unit;
    }
    number -= wave.monster_list.size();
  }
  return nullptr;
}

RPGBattleInput LogicBattleUtil::FromJsonToBattleInput(std::string_view text) {
  return Engine::FromJson<RPGBattleInput>(text);
}
