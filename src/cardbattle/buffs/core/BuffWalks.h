#pragma once

#include <algorithm>
#include <cstddef>
#include <limits>
#include <vector>

#include "cardbattle/buffs/core/BuffHooks.h"
#include "cardbattle/sim/battle/UnitWalk.h"
#include "cardbattle/sim/core/StackList.h"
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
