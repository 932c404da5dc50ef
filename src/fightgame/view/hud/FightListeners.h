#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "base/runtime/FG_EventSystemMgr.h"

namespace MavoGame {

// A module's or screen's listeners on the fight's event bus. They leave the bus with their owner.
class FightListeners {
 public:
  FightListeners() = default;
  FightListeners(const FightListeners&) = delete;
  FightListeners& operator=(const FightListeners&) = delete;
  ~FightListeners() {
    for (const auto& [event, listener] : m_listeners) FG_EventSystemMgr::Instance()->RemoveListener(event, listener);
  }

  // Adding the same method again changes nothing, unless a reload has emptied the bus.
  void Add(FG_GameEvent event, const FGEventDelegate& listener) {
    FG_EventSystemMgr::Instance()->AddListener(event, listener);
    const std::pair entry(event, listener);
    if (std::ranges::find(m_listeners, entry) == m_listeners.end()) m_listeners.push_back(entry);
  }

 private:
  std::vector<std::pair<FG_GameEvent, FGEventDelegate>> m_listeners;
};

}  // namespace MavoGame
