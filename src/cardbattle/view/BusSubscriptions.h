#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/bus/Messenger.h"
#include "core/bus/MsgManager.h"

namespace CardView {

// The listeners that a component has on the bus.
class BusSubscriptions {
 public:
  void Add(std::string key, MsgManager::TableListener listener) {
    MsgManager::AddListener(key, listener);
    m_listeners.emplace_back(std::move(key), std::move(listener));
  }

  // A teardown of the bus may have removed them already.
  void RemoveAll() {
    for (const auto& [key, listener] : std::exchange(m_listeners, {})) {
      if (Messenger::HasListener(key, listener)) MsgManager::RemoveListener(key, listener);
    }
  }

 private:
  std::vector<std::pair<std::string, MsgManager::TableListener>> m_listeners;
};

}  // namespace CardView
