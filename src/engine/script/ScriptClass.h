#pragma once

#include <deque>
#include <optional>
#include <span>
#include <string_view>

#include "engine/script/Handle.h"
#include "engine/values/ClassInfo.h"

struct lua_State;

namespace Engine {

class ScriptClass;

// A member that a script has asked for.
struct ScriptMember {
  ScriptClass* scriptClass;
  std::string_view name;
  const FieldInfo* field = nullptr;
  std::span<const MethodInfo> ofObject, ofClass;  // the instance and static overloads
  bool isPlain = false;                           // one overload, with no optional argument
  bool isRoutine = false;
};

// What one described class is in one script state: a table that scripts know by its name, and the metatable of its
// objects. Members are looked up in the description when a script first asks for them, then stand in a Lua table, so a
// thousand classes cost nothing until they are used.
class ScriptClass {
 public:
  ScriptClass(lua_State* lua, const ClassInfo& info);

  const ClassInfo& Info() const { return m_info; }
  // The methods behind object[key] where key is no member's name; most classes have none.
  std::span<const MethodInfo> IndexReader() const { return m_indexReader; }
  std::span<const MethodInfo> IndexWriter() const { return m_indexWriter; }
  bool MayHoldScripts();  // see OwnershipGraph
  void PushMetatable(lua_State* lua);
  void PushTable(lua_State* lua) const;
  // A method as a function, a field as light userdata with its ScriptMember, nil for an unknown name.
  void PushMember(lua_State* lua, std::string_view name);
  // The object of a handle seen as this class; null when it is of another one or was destroyed.
  void* ObjectOf(const Handle& handle) const {
    void* object = handle.place.Get();
    return handle.scriptClass == this ? object : handle.scriptClass->m_info.Cast(object, m_info);
  }

 private:
  const ScriptMember* Resolve(std::string_view name);
  // Sets a C function in the table on top of the stack, with the members and this class as its upvalues.
  void SetFunction(lua_State* lua, const char* name, int (*function)(lua_State*));
  void SetOperators(lua_State* lua);

  const ClassInfo& m_info;
  const std::span<const MethodInfo> m_indexReader, m_indexWriter;
  std::deque<ScriptMember> m_resolved;
  std::optional<bool> m_mayHoldScripts;
  int m_table, m_members, m_metatable = 0;
};

}  // namespace Engine
