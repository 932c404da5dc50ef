#pragma once

#include <algorithm>
#include <span>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/StackList.h"

// A walk over both sides, the left one first, or over one, as they stand when it begins: what is done to a unit may
// kill and summon, which changes the sides and sorts them again. The dead are among them, without those who rest
// (LogicBattleManager::GetAwake). When one of these is woken meanwhile, the walk goes on with everybody.
class UnitWalk {
 public:
  explicit UnitWalk(const LogicBattleManager& battle) : UnitWalk(battle, {true, false}) {}
  UnitWalk(const LogicBattleManager& battle, std::initializer_list<bool> is_player)
      : m_battle(battle), m_wakings(battle.CountWakings()) {
    for (const bool side : is_player) {
      for (LogicCharacter* unit : battle.GetAwake(side)) m_awake.Add(unit);
      if (!battle.HasResting()) continue;
      const CharacterList& all = side ? battle.m_cur_left_wave_character : *battle.m_cur_right_wave_character;
      m_all.insert(m_all.end(), all.begin(), all.end());
    }
    m_left = m_awake;
  }

  struct End {};
  class Place {
   public:
    explicit Place(UnitWalk& walk) : m_walk(walk) {}
    LogicCharacter* operator*() const { return m_walk.m_left.front(); }
    Place& operator++() {
      m_walk.Next();
      return *this;
    }
    bool operator!=(End) const { return !m_walk.m_left.empty(); }

   private:
    UnitWalk& m_walk;
  };
  Place begin() { return Place(*this); }
  End end() const { return {}; }

 private:
  void Next() {
    const LogicCharacter* last = m_left.front();
    m_left = m_left.subspan(1);
    if (m_all.empty() || m_wakings == m_battle.CountWakings()) return;
    m_wakings = m_battle.CountWakings();
    m_left = {std::ranges::find(m_all, last) + 1, m_all.end()};
  }

  const LogicBattleManager& m_battle;
  int32_t m_wakings;
  StackList<LogicCharacter> m_awake;
  CharacterList m_all;  // empty when nobody rests
  std::span<LogicCharacter* const> m_left;
};
