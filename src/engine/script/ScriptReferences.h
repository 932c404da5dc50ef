#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/values/ScriptReference.h"

struct lua_State;

namespace Engine {

class ScriptState;

// What C++ holds of a script state's functions and tables. Each Lua object has one anchor at a time, so two references
// are equal when they name the same object.
struct ScriptAnchor {
  std::shared_ptr<ScriptState> state;
  int number;          // in Lua's registry
  std::string madeAt;  // of tables; functions know it themselves
  ~ScriptAnchor();
};

class ScriptReferences {
 public:
  explicit ScriptReferences(ScriptState& state);

  std::shared_ptr<ScriptAnchor> Hold(lua_State* lua, int index);
  // Any thread may drop the last reference; those of other threads wait for the next visit of the main one.
  void Drop(int number);
  void DropWaiting() {
    if (m_hasWaiting) DropAll();
  }
  // A line for each reference that is still held.
  std::string Report() const;
  int Count() const { return m_count; }

 private:
  struct Held {
    std::weak_ptr<ScriptAnchor> anchor;
    bool isTaken = false;
  };

  void DropAll();
  void Release(int number);

  ScriptState& m_state;
  int m_numbers;             // the Lua table from objects to their numbers
  std::vector<Held> m_held;  // by number
  int m_count = 0;
  std::mutex m_waitingMutex;
  std::vector<int> m_waiting;
  std::atomic<bool> m_hasWaiting = false;
};

}  // namespace Engine
