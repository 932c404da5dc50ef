#pragma once

#include <lua.h>

#include <memory>
#include <vector>

#include "engine/script/ScriptClass.h"

namespace Engine {

// All C++ classes and objects of one script state.
class ScriptObjects {
 public:
  explicit ScriptObjects(lua_State* lua);
  static ScriptObjects& Of(lua_State* lua);

  // Puts the tables of all registered classes and enumerations where their names say.
  void AddClasses(lua_State* lua);
  ScriptClass& ClassFor(lua_State* lua, const ClassInfo& info);
  // The class that a Lua table stands for, or null.
  ScriptClass* ClassAt(lua_State* lua, int index) const;

  // The same object is the same userdata for as long as a script holds it, so scripts compare it and use it as a key.
  void Push(lua_State* lua, const ClassInfo& info, const Place& place);
  // For an object that cannot have been pushed before.
  void PushNew(lua_State* lua, const ClassInfo& info, const Place& place);
  void PushRecord(lua_State* lua, const ClassInfo& info, const std::shared_ptr<void>& record);
  void PushObject(lua_State* lua, Object* object);  // nil for a destroyed one
  // Pushes a view of the container at this address.
  template <class View>
  void PushView(lua_State* lua, const View& view, const Place& place = Place()) {
    Place own(std::make_shared<View>(view));
    own.keeper->container = place.keeper;
    PushNew(lua, ClassOf<View>(), own);
  }
  // A vector or colour: a copy in the userdata itself.
  template <class T>
  void PushInline(lua_State* lua, const T& value) {
    Handle& handle = NewHandle(lua, ClassFor(lua, ClassOf<T>()), sizeof(T));
    handle.place.address = new (&handle + 1) T(value);
  }

 private:
  bool PushKnown(lua_State* lua, const ScriptClass& scriptClass, void* address, Ref<Object> guard);
  void SetPlace(lua_State* lua, Handle& handle, const Place& place);  // of the handle on top of the stack
  Handle& NewHandle(lua_State* lua, ScriptClass& scriptClass, size_t more = 0);

  std::vector<std::unique_ptr<ScriptClass>> m_classes;  // by the number of the class
  int m_identities;                                     // the Lua table from addresses to userdata
  int m_classesByTable;
};

// Keeps the metatable on top of the stack from scripts. Its functions trust Lua to call them with the right object.
void HideMetatable(lua_State* lua);

// Has Lua call the finalizer of the userdata at index 1 once more. Finalizers ask for it when their object is in use:
// scripts may still reach it, as the key of a weak table or through another finalizer.
void FinalizeAgain(lua_State* lua);

[[gnu::cold]] void StrengthenAnchors(lua_State* lua, int handleIndex);

// Null for anything but our own userdata. No library in our states makes a userdata too small for the mark.
inline Handle* HandleAt(lua_State* lua, int index) {
  Handle* handle = static_cast<Handle*>(lua_touserdata(lua, index));
  if (!handle || handle->mark != g_handleMark) return nullptr;
  if (handle->hasWeakAnchors) StrengthenAnchors(lua, index);
  return handle;
}

// For C functions: C++ errors must become the script's own before they reach Lua, which would lose their text. Errors
// of Lua pass through as they are.
void PushError(lua_State* lua, const std::exception& error);
template <int (*Function)(lua_State*)>
int Guarded(lua_State* lua) {
  try {
    return Function(lua);
  } catch (const std::exception& error) {
    PushError(lua, error);
  }
  return lua_error(lua);
}

}  // namespace Engine
