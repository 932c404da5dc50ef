#include "engine/script/ScriptClass.h"

#include <lauxlib.h>
#include <lua.h>

#include <algorithm>

#include "engine/script/Collections.h"
#include "engine/script/ScriptCall.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

CallListener g_callListener;

void Tell(const ScriptMember& member) {
  if (g_callListener) g_callListener(member.scriptClass->Info(), member.name);
}

[[noreturn]] void ThrowDestroyed(const ScriptClass& scriptClass) {
  throw NullReference(std::string(scriptClass.Info().FullName()) + " was destroyed");
}

ScriptClass& ClassOfClosure(lua_State* lua) {
  return *static_cast<ScriptClass*>(lua_touserdata(lua, lua_upvalueindex(2)));
}

int Run(lua_State* lua, std::span<const MethodInfo> forms, int first, void* object, const Place* self) {
  ScriptCall call(lua, first, lua_gettop(lua) - first + 1, self);
  call.Run(forms.size() == 1 ? forms.front() : call.Choose(forms), object);
  return call.Results();
}

int CallMethod(lua_State* lua) {
  const auto& member = *static_cast<ScriptMember*>(lua_touserdata(lua, lua_upvalueindex(1)));
  Tell(member);
  if (!member.ofObject.empty()) {
    const Handle* self = HandleAt(lua, 1);
    if (self) {
      if (void* object = member.scriptClass->ObjectOf(*self)) return Run(lua, member.ofObject, 2, object, &self->place);
    }
    if (member.ofClass.empty()) {
      if (self && self->scriptClass->Info().Is(member.scriptClass->Info())) ThrowDestroyed(*self->scriptClass);
      throw ArgumentError(std::string(member.name) + " is called with a colon, on a " +
                          std::string(member.scriptClass->Info().FullName()));
    }
  }
  return Run(lua, member.ofClass, 1, nullptr, nullptr);
}

int ReadField(lua_State* lua, const FieldInfo& field, void* object, const Place* self) {
  if (field.place) {
    void* address = field.PlaceIn(object);
    // What stands in the object by value ends with it.
    PushPlace(lua, *field.type, self ? Place{address, self->guard, self->owner} : Place{address});
    return 1;
  }
  ScriptCall call(lua, 1, 0, self);
  field.read(static_cast<char*>(object) + field.baseOffset, call);
  return call.Results();
}

void WriteField(lua_State* lua, const FieldInfo& field, void* object) {
  constexpr int value = 3;
  if (field.isReadOnly) throw ArgumentError(field.name + " can only be read");
  if (field.place) return FillPlace(lua, value, *field.type, field.PlaceIn(object));
  ScriptCall call(lua, value, 1, nullptr);
  field.write(static_cast<char*>(object) + field.baseOffset, call);
}

// Both index functions get (object, key) and have the table of known members as their first upvalue. It gives the key's
// method, its ScriptMember when it is a field, or nil.
const ScriptMember* FindField(lua_State* lua, ScriptClass& scriptClass) {
  lua_pushvalue(lua, 2);
  const int kind = lua_rawget(lua, lua_upvalueindex(1));
  if (kind == LUA_TNIL && lua_type(lua, 2) == LUA_TSTRING) {
    lua_pop(lua, 1);
    lua_pushvalue(lua, 2);
    scriptClass.PushMember(lua);
  }
  return static_cast<ScriptMember*>(lua_touserdata(lua, -1));
}

bool IsVector(const ClassInfo& info) {
  return &info == &ClassOf<Vector2>() || &info == &ClassOf<Vector3>() || &info == &ClassOf<Vector4>() ||
         &info == &ClassOf<Quaternion>() || &info == &ClassOf<Colour>();
}

// The method of a class that serves every other key, like the index of a list.
bool RunIndexer(lua_State* lua, const ScriptClass& scriptClass, const char* name, int& results) {
  const std::span<const MethodInfo> forms = scriptClass.Info().FindMethods(name);
  if (forms.empty()) return false;
  const Handle* self = HandleAt(lua, 1);
  void* object = scriptClass.ObjectOf(*self);
  if (!object) ThrowDestroyed(scriptClass);
  lua_settop(lua, forms.front().name == "__index" ? 2 : 3);
  results = Run(lua, forms, 2, object, &self->place);
  return true;
}

int ReadMember(lua_State* lua) {
  ScriptClass& scriptClass = ClassOfClosure(lua);
  const ScriptMember* member = FindField(lua, scriptClass);
  int results = 1;
  if (!member) {
    // A method lies on the stack, or nil.
    if (lua_isnil(lua, -1)) RunIndexer(lua, scriptClass, "__index", results);
    return results;
  }
  Tell(*member);
  const Handle* self = HandleAt(lua, 1);
  void* object = self ? scriptClass.ObjectOf(*self) : nullptr;
  if (!object && !member->field->isStatic) ThrowDestroyed(scriptClass);
  return ReadField(lua, *member->field, object, &self->place);
}

int WriteMember(lua_State* lua) {
  ScriptClass& scriptClass = ClassOfClosure(lua);
  const ScriptMember* member = FindField(lua, scriptClass);
  int results = 0;
  if (!member) {
    if (RunIndexer(lua, scriptClass, "__newindex", results)) return 0;
    throw ArgumentError(std::string(scriptClass.Info().FullName()) + " has no field '" +
                        luaL_tolstring(lua, 2, nullptr) + "' to be set");
  }
  const Handle* self = HandleAt(lua, 1);
  void* object = self ? scriptClass.ObjectOf(*self) : nullptr;
  if (!object && !member->field->isStatic) ThrowDestroyed(scriptClass);
  WriteField(lua, *member->field, object);
  return 0;
}

int ReadStatic(lua_State* lua) {
  const ScriptMember* member = FindField(lua, ClassOfClosure(lua));
  if (member) {
    if (!member->field->isStatic) return 0;
    Tell(*member);
    return ReadField(lua, *member->field, nullptr, nullptr);
  }
  if (!lua_isnil(lua, -1)) {
    // The next call finds it in the class's own table.
    lua_pushvalue(lua, 2);
    lua_pushvalue(lua, -2);
    lua_rawset(lua, 1);
  }
  return 1;
}

int WriteStatic(lua_State* lua) {
  const ScriptClass& scriptClass = ClassOfClosure(lua);
  const ScriptMember* member = FindField(lua, ClassOfClosure(lua));
  if (!member || !member->field->isStatic) {
    throw ArgumentError(std::string(scriptClass.Info().FullName()) + " has no field '" +
                        luaL_tolstring(lua, 2, nullptr) + "' to be set");
  }
  WriteField(lua, *member->field, nullptr);
  return 0;
}

int Construct(lua_State* lua) {
  const ClassInfo& info = ClassOfClosure(lua).Info();
  if (info.Constructors().empty()) throw ArgumentError("scripts cannot make a " + std::string(info.FullName()));
  return Run(lua, info.Constructors(), 2, nullptr, nullptr);
}

int IsNull(lua_State* lua) {
  const Handle* handle = HandleAt(lua, 1);
  lua_pushboolean(lua, !handle || !handle->place.Get());
  return 1;
}

int AreEqual(lua_State* lua) {
  const Handle* a = HandleAt(lua, 1);
  const Handle* b = HandleAt(lua, 2);
  if (a && b && a->scriptClass == b->scriptClass) {
    const std::span<const MethodInfo> forms = a->scriptClass->Info().FindMethods("__eq");
    if (!forms.empty()) return Run(lua, forms, 1, nullptr, nullptr);
  }
  lua_pushboolean(lua, a && b && a->place.Get() && a->place.Get() == b->place.Get());
  return 1;
}

int ToText(lua_State* lua) {
  const Handle& handle = *HandleAt(lua, 1);
  const ClassInfo& info = handle.scriptClass->Info();
  std::string text(info.FullName());
  const void* object = handle.place.Get();
  if (!object) {
    text += " (destroyed)";
  } else if (IsVector(info)) {
    text = ToValue(lua, 1).Text();
  } else if (info.text) {
    text = info.text(object);
  } else if (info.asObject) {
    text += ": " + std::string(handle.place.guard->DisplayName());
  }
  lua_pushlstring(lua, text.data(), text.size());
  return 1;
}

int End(lua_State* lua) {
  Handle* handle = HandleAt(lua, 1);
  if (!handle) return 0;
  handle->mark = 0;
  std::destroy_at(&handle->place);
  return 0;
}

}  // namespace

void SetCallListener(CallListener listener) {
  g_callListener = std::move(listener);
}

ScriptClass::ScriptClass(lua_State* lua, const ClassInfo& info) : m_info(info) {
  lua_newtable(lua);
  if (info.FindMethods("IsNull").empty() && !info.FindField("IsNull")) {
    lua_pushcfunction(lua, IsNull);
    lua_setfield(lua, -2, "IsNull");
  }
  m_members = luaL_ref(lua, LUA_REGISTRYINDEX);

  lua_newtable(lua);
  lua_createtable(lua, 0, 3);
  SetFunction(lua, "__index", Guarded<ReadStatic>);
  SetFunction(lua, "__newindex", Guarded<WriteStatic>);
  SetFunction(lua, "__call", Guarded<Construct>);
  lua_setmetatable(lua, -2);
  m_table = luaL_ref(lua, LUA_REGISTRYINDEX);
}

void ScriptClass::SetFunction(lua_State* lua, const char* name, int (*function)(lua_State*)) {
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_members);
  lua_pushlightuserdata(lua, this);
  lua_pushcclosure(lua, function, 2);
  lua_setfield(lua, -2, name);
}

void ScriptClass::PushTable(lua_State* lua) const {
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_table);
}

void ScriptClass::PushMetatable(lua_State* lua) {
  if (m_metatable) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, m_metatable);
    return;
  }
  lua_newtable(lua);
  SetFunction(lua, "__index", Guarded<ReadMember>);
  SetFunction(lua, "__newindex", Guarded<WriteMember>);
  SetFunction(lua, "__eq", Guarded<AreEqual>);
  SetFunction(lua, "__tostring", Guarded<ToText>);
  // Engine objects and vectors hold nothing that must be given back.
  if (!m_info.asObject && !IsVector(m_info)) SetFunction(lua, "__gc", End);
  SetOperators(lua);
  lua_pushboolean(lua, false);
  lua_setfield(lua, -2, "__metatable");
  lua_pushvalue(lua, -1);
  m_metatable = luaL_ref(lua, LUA_REGISTRYINDEX);
}

void ScriptClass::SetOperators(lua_State* lua) {
  for (const MethodInfo& method : m_info.Methods()) {
    if (!method.name.starts_with("__") || lua_getfield(lua, -1, method.name.c_str()) != LUA_TNIL) {
      if (method.name.starts_with("__")) lua_pop(lua, 1);
      continue;
    }
    lua_pop(lua, 1);
    lua_pushstring(lua, method.name.c_str());
    PushMember(lua);
    lua_setfield(lua, -2, method.name.c_str());
  }
  if (&m_info == &ClassOf<DictionaryView>()) {
    SetFunction(lua, "__pairs", IterateEntries);
  } else if (!m_info.FindMethods("__index").empty()) {
    SetFunction(lua, "__pairs", IterateItems);
  }
}

void ScriptClass::PushMember(lua_State* lua) {
  const ScriptMember* member = Resolve(lua_tostring(lua, -1));
  lua_pop(lua, 1);
  if (!member) return lua_pushnil(lua);
  lua_pushlightuserdata(lua, const_cast<ScriptMember*>(member));
  if (!member->field) lua_pushcclosure(lua, Guarded<CallMethod>, 1);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_members);
  lua_pushvalue(lua, -2);
  lua_setfield(lua, -2, std::string(member->name).c_str());
  lua_pop(lua, 1);
}

const ScriptMember* ScriptClass::Resolve(std::string_view name) {
  if (const FieldInfo* field = m_info.FindField(name)) {
    return &m_resolved.emplace_back(ScriptMember{this, field->name, field, {}, {}});
  }
  const std::span<const MethodInfo> forms = m_info.FindMethods(name);
  if (forms.empty()) return nullptr;
  const auto firstOfClass = std::ranges::find(forms, true, &MethodInfo::isStatic) - forms.begin();
  return &m_resolved.emplace_back(
      ScriptMember{this, forms.front().name, nullptr, forms.first(firstOfClass), forms.subspan(firstOfClass)});
}

void* ScriptClass::ObjectOf(const Handle& handle) const {
  void* object = handle.place.Get();
  return handle.scriptClass == this ? object : handle.scriptClass->m_info.Cast(object, m_info);
}

}  // namespace Engine
