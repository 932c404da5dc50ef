#pragma once

#include <memory>
#include <utility>
#include <vector>

// Owns the units, cards, skills and buffs of one battle until the battle is released. They know each other by plain
// pointers, which stay valid after a death, a removal or the end of a buff: timers and callbacks may still ask.
//
// Nothing is freed before the end, and an on-hook battle runs for hours. What comes and goes with every cast (skill
// players, movers, bullets) does not belong here: those are shared by whoever still needs them.
class BattleArena {
 public:
  BattleArena() = default;
  BattleArena(const BattleArena&) = delete;
  BattleArena& operator=(const BattleArena&) = delete;

  template <class T, class... Args>
  T* New(Args&&... args) {
    auto object = std::make_shared<T>(std::forward<Args>(args)...);
    T* place = object.get();
    m_objects.push_back(std::move(object));
    return place;
  }

 private:
  std::vector<std::shared_ptr<void>> m_objects;
};
