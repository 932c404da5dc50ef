#pragma once

#include <algorithm>
#include <cstddef>
#include <limits>
#include <memory_resource>
#include <vector>

#include "cardbattle/buffs/core/BuffHooks.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Walks over a unit's buffs whose hooks may add and remove buffs meanwhile. Which walk an event takes decides who hears
// it, so take the one that its rule names, and never a plain loop:
//
//   for (BSMBuffBase* buff : FixedWalk(unit, BuffHook::OnDead)) buff->OnDead(event);
//
// Without a hook a walk visits every buff, otherwise those that listen.

namespace Buffs {

// Passed instead of hook bits. It also takes the buffs that have no bits, because they only override hooks outside
// BuffHook.
inline constexpr uint32_t kEveryBuff = ~uint32_t{0};

inline bool IsVisited(const BSMBuffBase* buff, uint32_t hooks) {
  return hooks == kEveryBuff || (buff->hooks & hooks) != 0;
}

}  // namespace Buffs

// Upward by index, until the list's end as it is by then.
class UpwardWalk {
 public:
  UpwardWalk(const std::vector<BSMBuffBase*>& buffs, size_t count, uint32_t hooks)
      : m_buffs(&buffs), m_count(count), m_hooks(hooks) {
    SkipNonListeners();
  }

  struct End {};
  UpwardWalk begin() const { return *this; }
  End end() const { return {}; }
  BSMBuffBase* operator*() const { return (*m_buffs)[m_index]; }
  UpwardWalk& operator++() {
    ++m_index;
    SkipNonListeners();
    return *this;
  }
  bool operator!=(End) const { return m_index < std::min(m_count, m_buffs->size()); }

 private:
  void SkipNonListeners() {
    while (*this != End() && !Buffs::IsVisited((*m_buffs)[m_index], m_hooks)) ++m_index;
  }

  const std::vector<BSMBuffBase*>* m_buffs;
  size_t m_count;
  uint32_t m_hooks;
  size_t m_index = 0;
};

// What is added meanwhile does not hear the event. The rules call this walk "fixed" or "bounded".
inline UpwardWalk FixedWalk(const LogicCharacter* unit) {
  const auto& buffs = unit->m_card->buff_list;
  return {buffs, buffs.size(), Buffs::kEveryBuff};
}
inline UpwardWalk FixedWalk(const LogicCharacter* unit, BuffHook hook) {
  const auto& buffs = unit->m_card->buff_list;
  return {buffs, buffs.size(), Buffs::BitOf(hook)};
}
// What is added meanwhile hears it.
inline UpwardWalk LiveWalk(const LogicCharacter* unit) {
  return {unit->m_card->buff_list, std::numeric_limits<size_t>::max(), Buffs::kEveryBuff};
}
inline UpwardWalk LiveWalk(const LogicCharacter* unit, BuffHook hook) {
  return {unit->m_card->buff_list, std::numeric_limits<size_t>::max(), Buffs::BitOf(hook)};
}

// A copy of a list of pointers, which usually fits on the stack.
template <class T>
class StackList {
 public:
  StackList() = default;
  StackList(const StackList&) = delete;
  StackList& operator=(const StackList&) = delete;

  void Reserve(size_t count) { m_items.reserve(count); }
  void Add(T* item) { m_items.push_back(item); }
  auto begin() const { return m_items.begin(); }
  auto end() const { return m_items.end(); }

 private:
  static constexpr size_t kRoom = 32;
  alignas(T*) std::byte m_room[kRoom * sizeof(T*)];
  std::pmr::monotonic_buffer_resource m_memory{m_room, sizeof m_room};
  std::pmr::vector<T*> m_items{&m_memory};
};

// Those who are on the list when the walk begins, even when they have left it by their turn.
class CopyWalk : public StackList<BSMBuffBase> {
 public:
  explicit CopyWalk(const LogicCharacter* unit) : CopyWalk(unit, Buffs::kEveryBuff) {}
  CopyWalk(const LogicCharacter* unit, BuffHook hook) : CopyWalk(unit, Buffs::BitOf(hook)) {}

 private:
  CopyWalk(const LogicCharacter* unit, uint32_t hooks) {
    const auto& buffs = unit->m_card->buff_list;
    const auto hears = [hooks](const BSMBuffBase* buff) { return Buffs::IsVisited(buff, hooks); };
    Reserve(std::ranges::count_if(buffs, hears));
    for (BSMBuffBase* buff : buffs) {
      if (hears(buff)) Add(buff);
    }
  }
};

// From the last buff to the first, for removing them. Hooks may remove others, too; an index that is past the list's
// end by then is skipped, or ends the walk.
class DownwardWalk {
 public:
  enum class Behind { PassOver, End };

  DownwardWalk(const LogicCharacter* unit, Behind behind)
      : m_buffs(&unit->m_card->buff_list), m_behind(behind), m_left(m_buffs->size()) {}

  struct End {};
  DownwardWalk begin() const { return *this; }
  End end() const { return {}; }
  BSMBuffBase* operator*() const { return (*m_buffs)[m_left - 1]; }
  DownwardWalk& operator++() {
    --m_left;
    if (m_left > m_buffs->size()) m_left = m_behind == Behind::PassOver ? m_buffs->size() : 0;
    return *this;
  }
  bool operator!=(End) const { return m_left > 0; }

 private:
  const std::vector<BSMBuffBase*>* m_buffs;
  Behind m_behind;
  size_t m_left;  // the next index and all below it
};

// The units of both sides, the left one first, with the dead, as they stand when the walk begins: hooks may kill and
// summon, which changes the sides and sorts them again.
class BothSides : public StackList<LogicCharacter> {
 public:
  explicit BothSides(const LogicBattleManager& battle) {
    Reserve(battle.m_cur_left_wave_character.size() + battle.m_cur_right_wave_character->size());
    for (LogicCharacter* unit : battle.m_cur_left_wave_character) Add(unit);
    for (LogicCharacter* unit : *battle.m_cur_right_wave_character) Add(unit);
  }
};
