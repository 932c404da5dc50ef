/*
 * Creates what scripts hold of C++ things: handles to objects and records, and the global tables
 * of classes and enumerations. A weak table from address to handle makes an object that is pushed
 * again come out as the same userdata while scripts still hold it, so it also works as a table
 * key. ScriptClasses are made on demand and found by the number of their class, or from the class
 * table a script passes in. The functions at the end serve finalizers and turn C++ exceptions into
 * Lua error texts.
 */
#include "engine/script/ScriptObjects.h"

#include <lauxlib.h>

#include <algorithm>

#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptValues.h"

namespace Engine {
namespace {

// Scripts written for a newer app ask for members that this one may lack: those read as nil. Setting one is a mistake.
int RefuseWrite(lua_State* lua) {
  return luaL_error(lua, "there is no member '%s' to be set", luaL_tolstring(lua, 2, nullptr));
}

// Type(3) and Type("OBJECT") give the member.
int FindMember(lua_State* lua) {
  // Lua passes the enumeration's table at index 1, so the argument is at 2. A string is always
  // taken as a name: "3" is not the number 3, and an unknown name gives nil.
  const auto& info = *static_cast<const EnumInfo*>(lua_touserdata(lua, lua_upvalueindex(1)));
  if (lua_type(lua, 2) == LUA_TSTRING) {
    const EnumMember* member = info.Find(std::string_view(lua_tostring(lua, 2)));
    member ? PushMember(lua, *member) : lua_pushnil(lua);
  } else {
    PushMember(lua, info.At(IntegerFrom(ToValue(lua, 2), INT64_MIN, INT64_MAX)));
  }
  return 1;
}

void PushEnumeration(lua_State* lua, const EnumInfo& info) {
  lua_newtable(lua);
  for (const EnumMember& member : info.Members()) {
    PushMember(lua, member);
    lua_setfield(lua, -2, member.name.c_str());
  }
  lua_createtable(lua, 0, 2);
  lua_pushlightuserdata(lua, const_cast<EnumInfo*>(&info));
  lua_pushcclosure(lua, Guarded<FindMember>, 1);
  lua_setfield(lua, -2, "__call");
  lua_pushcfunction(lua, RefuseWrite);
  lua_setfield(lua, -2, "__newindex");
  HideMetatable(lua);
  lua_setmetatable(lua, -2);
}

// Puts the table on top of the stack where its name says: "MavoGame.CameraMgr" into the global table MavoGame.
void SetByName(lua_State* lua, std::string_view fullName) {
  lua_pushglobaltable(lua);
  size_t dot;
  // Each round steps one table deeper and cuts the name up to its dot. A '<' ends the walk, so the
  // dots within type arguments don't split: "A.List<B.C>" puts "List<B.C>" into the table A.
  while ((dot = std::min(fullName.find('.'), fullName.find('<'))) != fullName.npos && fullName[dot] == '.') {
    lua_pushlstring(lua, fullName.data(), dot);
    lua_pushvalue(lua, -1);
    // Raw access is needed, because the tables of classes have metamethods that throw for unknown
    // fields. Whatever is no table is replaced by a new one.
    if (lua_rawget(lua, -3) != LUA_TTABLE) {
      lua_pop(lua, 1);
      lua_newtable(lua);
      lua_pushvalue(lua, -2);
      lua_pushvalue(lua, -2);
      lua_rawset(lua, -5);
    }
    // The inner table takes the slot of the outer one, so the stack doesn't grow with the depth of
    // the name.
    lua_replace(lua, -3);
    lua_pop(lua, 1);
    fullName.remove_prefix(dot + 1);
  }
  lua_pushlstring(lua, fullName.data(), fullName.size());
  lua_pushvalue(lua, -3);
  lua_rawset(lua, -3);
  lua_pop(lua, 2);
}

}  // namespace

ScriptObjects::ScriptObjects(lua_State* lua) {
  lua_newtable(lua);
  lua_createtable(lua, 0, 1);
  // With weak values the table of identities doesn't keep handles from being collected.
  lua_pushstring(lua, "v");
  lua_setfield(lua, -2, "__mode");
  lua_setmetatable(lua, -2);
  m_identities = luaL_ref(lua, LUA_REGISTRYINDEX);
  lua_newtable(lua);
  m_classesByTable = luaL_ref(lua, LUA_REGISTRYINDEX);
}

ScriptObjects& ScriptObjects::Of(lua_State* lua) {
  return ScriptState::Of(lua).Objects();
}

void ScriptObjects::AddClasses(lua_State* lua) {
  const ClassRegistry& registry = ClassRegistry::Instance();
  // Outer classes first: the nested ones go into their tables.
  std::vector<const ClassInfo*> classes(registry.Classes().begin(), registry.Classes().end());
  // If a nested class came first, SetByName would make a plain table for the outer one, and the
  // outer class's own table would later replace it together with its contents.
  std::ranges::stable_sort(classes, {},
                           [](const ClassInfo* info) { return std::ranges::count(info->FullName(), '.'); });
  for (const ClassInfo* info : classes) {
    ClassFor(lua, *info).PushTable(lua);
    SetByName(lua, info->FullName());
  }
  for (const EnumInfo* info : registry.Enumerations()) {
    PushEnumeration(lua, *info);
    SetByName(lua, info->FullName());
  }
}

ScriptClass& ScriptObjects::ClassFor(lua_State* lua, const ClassInfo& info) {
  const auto number = static_cast<size_t>(info.Number());
  if (number < m_classes.size() && m_classes[number]) return *m_classes[number];
  auto made = std::make_unique<ScriptClass>(lua, info);
  // A finalizer may have run meanwhile, and have made this class or others.
  if (number >= m_classes.size()) m_classes.resize(number + 1);
  std::unique_ptr<ScriptClass>& scriptClass = m_classes[number];
  // The one made meanwhile wins, since its table may already be in use by scripts.
  if (scriptClass) return *scriptClass;
  scriptClass = std::move(made);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_classesByTable);
  scriptClass->PushTable(lua);
  lua_pushlightuserdata(lua, scriptClass.get());
  lua_rawset(lua, -3);
  lua_pop(lua, 1);
  return *scriptClass;
}

ScriptClass* ScriptObjects::ClassAt(lua_State* lua, int index) const {
  // The pushes below would shift a negative index, so it is made absolute first.
  index = lua_absindex(lua, index);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_classesByTable);
  lua_pushvalue(lua, index);
  lua_rawget(lua, -2);
  auto* found = static_cast<ScriptClass*>(lua_touserdata(lua, -1));
  lua_pop(lua, 2);
  return found;
}

// Leaves a new userdata on the stack with an empty place and `more` bytes after the Handle. It has
// one user value if the class may hold scripts, otherwise none. The Handle is constructed before
// the metatable is set, because from then on the finalizer may read it.
Handle& ScriptObjects::NewHandle(lua_State* lua, ScriptClass& scriptClass, size_t more) {
  void* block = lua_newuserdatauv(lua, sizeof(Handle) + more, scriptClass.MayHoldScripts());
  Handle* handle = new (block) Handle{g_handleMark, &scriptClass, Place()};
  scriptClass.PushMetatable(lua);
  lua_setmetatable(lua, -2);
  return *handle;
}

void ScriptObjects::PushNew(lua_State* lua, const ClassInfo& info, const Place& place) {
  SetPlace(lua, NewHandle(lua, ClassFor(lua, info)), place);
}

void ScriptObjects::SetPlace(lua_State* lua, Handle& handle, const Place& place) {
  handle.place = place;
  // True only for a handle to the whole record. One to a field inside has a different address, and
  // the handle of the record is the holder then.
  const bool ownsRecord = place.keeper && !place.element && place.keeper->record.get() == place.address;
  if (ownsRecord && handle.scriptClass->MayHoldScripts()) ScriptState::Of(lua).References().AddHolder(lua);
}

// Pushes the handle and returns true, or leaves the stack as it was and returns false.
bool ScriptObjects::PushKnown(lua_State* lua, const ScriptClass& scriptClass, void* address, Ref<Object> guard) {
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_identities);
  const bool isThere = lua_rawgetp(lua, -1, address) == LUA_TUSERDATA;
  lua_remove(lua, -2);
  const Handle* known = isThere ? static_cast<Handle*>(lua_touserdata(lua, -1)) : nullptr;
  // The address may have been reused by another object, and a subobject may share the address of the whole.
  if (known && known->scriptClass == &scriptClass && known->place.guard.IsSame(guard)) return true;
  lua_pop(lua, 1);
  return false;
}

void ScriptObjects::Push(lua_State* lua, const ClassInfo& info, const Place& place) {
  // Elements are never entered in the table of identities, so each push makes a new handle.
  if (place.element) return PushNew(lua, info, place);
  if (PushKnown(lua, ClassFor(lua, info), place.address, place.guard)) return;
  PushNew(lua, info, place);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_identities);
  lua_pushvalue(lua, -2);
  // Also replaces a stale entry left by an earlier object at the same address.
  lua_rawsetp(lua, -2, place.address);
  lua_pop(lua, 1);
}

void ScriptObjects::PushRecord(lua_State* lua, const ClassInfo& info, const std::shared_ptr<void>& record) {
  // A non-owning pointer has no use count.
  const bool isCounted = record.use_count() > 0;
  if (PushKnown(lua, ClassFor(lua, info), record.get(), {})) {
    Handle& handle = *HandleAt(lua, -1);
    // A record first pushed by bare address gets an owner as soon as a counted pointer to it
    // arrives, so the script's existing handle then keeps it alive.
    if (isCounted && !handle.place.keeper) SetPlace(lua, handle, Place(record));
  } else {
    Push(lua, info, isCounted ? Place(record) : Place(record.get()));
  }
}

void ScriptObjects::PushObject(lua_State* lua, Object* object) {
  if (!object || object->IsDestroyed()) return lua_pushnil(lua);
  // The object itself names its class, and fromObject turns the pointer into the address that this
  // class expects.
  const ClassInfo& info = object->Class();
  Push(lua, info, Place(info.fromObject(object), object));
}

// With this field set, getmetatable returns false to scripts and setmetatable raises an error.
void HideMetatable(lua_State* lua) {
  lua_pushboolean(lua, false);
  lua_setfield(lua, -2, "__metatable");
}

// Lua calls a finalizer once for each time an object is marked, and setting a metatable with __gc
// marks it. Setting the same one again thus brings another call in a later collection.
void FinalizeAgain(lua_State* lua) {
  lua_getmetatable(lua, 1);
  lua_setmetatable(lua, 1);
}

void StrengthenAnchors(lua_State* lua, int handleIndex) {
  ScriptState::Of(lua).References().Strengthen(lua, handleIndex);
}

// Leaves a single string on the stack: the script's position, the message and a stack trace. The
// trace carried by the error is preferred, because by now the inner script's own calls are gone.
void PushError(lua_State* lua, const std::exception& error) {
  const auto* own = dynamic_cast<const Error*>(&error);
  lua_settop(lua, 0);  // the function may have filled its part of the stack
  luaL_where(lua, 1);
  lua_pushstring(lua, error.what());
  lua_concat(lua, 2);
  if (own && !own->Stack().empty()) {
    // The error comes from a script that was called in between.
    lua_pushfstring(lua, "%s\n%s", lua_tostring(lua, -1), own->Stack().c_str());
  } else {
    luaL_traceback(lua, lua, lua_tostring(lua, -1), 1);
  }
  lua_remove(lua, -2);
}

}  // namespace Engine
