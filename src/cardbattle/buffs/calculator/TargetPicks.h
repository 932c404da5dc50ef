#pragma once

#include <functional>
#include <limits>

#include "cardbattle/buffs/calculator/TargetRules.h"

// The building blocks of the target rules. Those that draw a random number say so.

CharacterList FilterOutForbidSelectedCharacter(CharacterList characters);
CharacterList RemoveCardFromList(CharacterList characters, const LogicCharacter* card);  // its first entry
namespace Buffs {

bool Contains(const CharacterList& characters, const LogicCharacter* card);

// As a list; none gives an empty one.
inline CharacterList One(LogicCharacter* unit) {
  return unit ? CharacterList{unit} : CharacterList();
}
inline CharacterList First(CharacterList characters, size_t most) {
  if (characters.size() > most) characters.resize(most);
  return characters;
}
inline CharacterList First(const CharacterList& characters) {
  return First(characters, 1);
}
inline CharacterList Last(const CharacterList& characters) {
  return characters.empty() ? characters : CharacterList{characters.back()};
}
template <class Condition>
CharacterList Where(CharacterList characters, Condition condition) {
  std::erase_if(characters, [&condition](const LogicCharacter* unit) { return !condition(unit); });
  return characters;
}
// The units that match, or all when none does.
template <class Condition>
CharacterList Preferring(const CharacterList& characters, Condition condition) {
  CharacterList preferred = Where(characters, condition);
  return preferred.empty() ? characters : preferred;
}

// -- The best by a value. The first of equals wins.

template <class Number>
constexpr Number kHighest = std::numeric_limits<Number>::max();
template <>
inline constexpr fp kHighest<fp> = fp::MaxValue;

// None when no value is below the limit.
template <class Value, class Number = std::invoke_result_t<Value, const LogicCharacter*>>
LogicCharacter* Lowest(const CharacterList& characters, Value value, Number limit = kHighest<Number>) {
  LogicCharacter* lowest = nullptr;
  for (LogicCharacter* unit : characters) {
    const Number number = value(unit);
    if (number >= limit) continue;
    limit = number;
    lowest = unit;
  }
  return lowest;
}
template <class Value>
LogicCharacter* Highest(const CharacterList& characters, Value value) {
  return Lowest(characters, [&value](const LogicCharacter* unit) { return -int64_t{value(unit)}; });
}

}  // namespace Buffs

int32_t GetHPShare(const LogicCharacter* unit);  // of its own maximum without buffs, per ten thousand
// None when all have more than that maximum.
LogicCharacter* GetMinHPPercentCard(const CharacterList& characters);
LogicCharacter* FindCardByPos(const CharacterList& characters, int32_t pos);

// -- By distance. Ranges are rounded, so more units count as equally far than for LogicBattleManager::SortByDistance.

void SortByRange(CharacterList& characters, const Vector3Fix& from);

// -- At random

// An empty list draws no random number.
LogicCharacter* DrawCard(const CharacterList& characters, LogicBattleManager& battle);
CharacterList GetRandomCardByCount(CharacterList characters, int32_t count, LogicBattleManager& battle);

// A segment remembers whom it has drawn, dead or alive, until the next cast. So it draws once, however often it is
// asked.
struct RememberedPick {
  LogicCharacter* unit;
  bool is_new;
};
RememberedPick PickOnce(const TargetQuery& query, const CharacterList& candidates);
CharacterList GetRandomTargetList(BSMSkillSegment* segment, const CharacterList& characters, int32_t count,
                                  LogicBattleManager& battle);
