#pragma once

#include <lua.h>

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/values/ScriptReference.h"

namespace Engine {

struct Place;
struct RecordKeeper;
class OwnershipGraph;
class ScriptState;

// What C++ holds of a script state's functions and tables. Each Lua object has one anchor at a time, so two references
// are equal when they name the same object.
struct ScriptAnchor {
  ScriptState* state;  // outlives its anchors
  int number;          // in Lua's registry
  // Where a table was anchored; functions carry their own source position.
  std::string madeAt;
  std::vector<std::weak_ptr<void>> sharedBlocks;  // each holds one reference for all of its owners
  ~ScriptAnchor();

  // Pushes the function or table.
  void Push(lua_State* lua) const {
    if (lua_rawgeti(lua, LUA_REGISTRYINDEX, number) == LUA_TBOOLEAN) ReplaceWeak(lua);
  }

 private:
  [[gnu::cold]] void ReplaceWeak(lua_State* lua) const;
};

// The anchors of one script state.
//
// An anchor is strong: its object stands in Lua's registry. That would keep the usual cycle for ever, a record whose
// callback uses the record. So now and then the anchors that only records of the scripts hold (OwnershipGraph) are made
// weak: the object moves from the registry into the user values of the handles that lead to it, where the collector
// sees the cycle. They are strong again from the moment C++ touches such a handle, since it may then keep the record.
class ScriptReferences {
 public:
  explicit ScriptReferences(ScriptState& state);

  std::shared_ptr<ScriptAnchor> Hold(lua_State* lua, int index);
  // Any thread may drop the last reference; those of other threads are handled when the main thread next enters the
  // state.
  void Drop(int number);
  void DropWaiting() {
    if (m_hasWaiting) DropAll();
  }
  int Count() const { return static_cast<int>(m_numbers.size()); }
  // For scripts whose session is over, though they are still in memory: all that C++ holds of them is dead from now on,
  // so nobody calls them any more. One that runs comes to its end.
  void Silence() { m_isSilent = true; }
  bool IsSilent() const { return m_isSilent; }
  // Whether any anchor is held by something other than the scripts. They often give a function to an object that only
  // they hold, and that must not keep a state alive which was set aside.
  bool IsHeldOutside() const;
  // A line for each reference that is still held.
  std::string Report() const;

  // The handle on top of the stack owns a record whose fields may hold functions or tables.
  void AddHolder(lua_State* lua);
  // Both do nothing while a described member may be running, which could still take a record over.
  void Weaken(lua_State* lua);
  // Counts one step towards the next Weaken, which comes the more rarely the more holders it has to look at.
  void WeakenIfDue(lua_State* lua) {
    if (++m_steps >= m_stepsToWeaken) WeakenAndStep(lua);
  }
  void Strengthen(lua_State* lua, int handleIndex);
  void StrengthenAll(lua_State* lua);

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
  // The argument at that index was given to the record that a constructor has made of it.
  void SetReceiver(lua_State* lua, int index, const Place& record);

 private:
  struct Held {
    std::weak_ptr<ScriptAnchor> anchor;
    std::weak_ptr<RecordKeeper> receiver;  // the record that it was given to first
    const void* object = nullptr;          // null while the number is free
    long Holders() const;
  };

  void DropAll();
  void Release(int number);
  // Calls visit(handle) for each holder that still has its record, with the handle on top of the stack.
  template <class Visit>
  void ForEachHolder(lua_State* lua, const Visit& visit) const;
  void WeakenAndStep(lua_State* lua);
  std::vector<int> AttachToHolders(lua_State* lua, const OwnershipGraph& graph);

  ScriptState& m_state;
  std::unordered_map<const void*, int> m_numbers;  // by the address of the Lua object
  std::vector<Held> m_held;                        // by number
  int m_holders;                                   // a Lua table whose weak keys are the handles of AddHolder
  int m_newHolders = 0;                            // since the last Weaken
  int m_steps = 0, m_stepsToWeaken = 0;
  const Place* m_receiver = nullptr;
  const std::shared_ptr<void> m_life = std::make_shared<char>();
  std::mutex m_waitingMutex;
  std::vector<int> m_waiting;
  std::atomic<bool> m_hasWaiting = false;
  bool m_isSilent = false;
};

}  // namespace Engine
