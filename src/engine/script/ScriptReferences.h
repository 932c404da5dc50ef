#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "engine/values/ScriptReference.h"

struct lua_State;

namespace Engine {

struct Place;
struct RecordKeeper;
class ScriptState;

// What C++ holds of a script state's functions and tables. Each Lua object has one anchor at a time, so two references
// are equal when they name the same object.
struct ScriptAnchor {
  ScriptState* state;  // outlives its anchors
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
  int Count() const { return m_count; }
  // Whether any is held by others than the scripts themselves. They often give a function to an object that only they
  // hold, and that must not keep a state alive which was set aside.
  bool IsHeldOutside() const;
  // A line for each reference that is still held.
  std::string Report() const;

  // While a call lasts, what is taken from the stack is given to the object whose member is called.
  class Receiver {
   public:
    Receiver(ScriptReferences& references, const Place* object)
        : m_references(references), m_before(std::exchange(references.m_receiver, object)) {}
    ~Receiver() { m_references.m_receiver = m_before; }

   private:
    ScriptReferences& m_references;
    const Place* m_before;
  };

 private:
  struct Held {
    std::weak_ptr<ScriptAnchor> anchor;
    std::weak_ptr<RecordKeeper> receiver;  // the record that it was given to first
    bool isTaken = false;
  };

  void DropAll();
  void Release(int number);

  ScriptState& m_state;
  int m_numbers;             // the Lua table from objects to their numbers
  std::vector<Held> m_held;  // by number
  int m_count = 0;
  const Place* m_receiver = nullptr;
  const std::shared_ptr<void> m_life = std::make_shared<char>();
  std::mutex m_waitingMutex;
  std::vector<int> m_waiting;
  std::atomic<bool> m_hasWaiting = false;
};

}  // namespace Engine
