#pragma once

#include <variant>
#include <vector>

#include "base/runtime/FG_GameEvent.h"
#include "story/graph/EventManager.h"

namespace Story {

// What one node has registered on the stories' bus and on the fight game's, so that all of it can be removed at once.
class NodeListeners {
 public:
  using Key = std::variant<GameEvent, MavoGame::FG_GameEvent>;

  // A node has one listener for a key. One that is entered again before it has left keeps its place in the bus's list.
  void Add(Key key, MavoGame::FGEventDelegate listener);
  void Remove(Key key);
  void Clear();

 private:
  struct Entry {
    Key key;
    MavoGame::FGEventDelegate listener;
  };

  std::vector<Entry> m_entries;
};

}  // namespace Story
