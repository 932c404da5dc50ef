/*
 * Recycles the memory of a battle's retired objects: Retire takes a family from the living, Sweep
 * moves it to the idle lists by type, and FindPlace hands idle memory to New.
 */
#include "cardbattle/sim/BattleArena.h"

#include <algorithm>

void BattleArena::Join(const void* object, const void* head) {
  auto joining = m_families.extract(object);
  if (joining.empty()) return;
  Family& family = m_families[head];
  std::ranges::move(joining.mapped(), std::back_inserter(family));
}

void BattleArena::Retire(const void* head) {
  auto family = m_families.extract(head);
  if (!family.empty()) m_retired.push_back({std::move(family.mapped())});
}

void BattleArena::Sweep(const std::unordered_set<const void*>& needed) {
  const auto isNeeded = [&](const Object& object) { return needed.contains(object.share.get()); };
  std::erase_if(m_retired, [&](Retired& retired) {
    // The first sweep only marks a family, so the second is the earliest that can let it go.
    if (!std::exchange(retired.has_rested, true) || std::ranges::any_of(retired.family, isNeeded)) return false;
    for (Object& object : retired.family) m_idle[object.type].push_back(std::move(object.share));
    return true;
  });
}

// That of an idle object, which ends now, or a new one. The battle's schedule may still share a unit.
void* BattleArena::FindPlace(std::type_index type, size_t size) {
  auto& idle = m_idle[type];
  if (!idle.empty() && idle.back().use_count() == 1) {
    void* place = idle.back().get();
    // Ends the object; its deleter frees no memory, so `place` stays allocated by m_places.
    idle.pop_back();
    return place;
  }
  return m_places.emplace_back(new std::byte[size]).get();
}
