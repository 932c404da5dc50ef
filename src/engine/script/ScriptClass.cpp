/*
 * Exposes described C++ classes to Lua through closures and metatables. The first use of a name
 * misses in the class's members table, whose own __index resolves it from the description and
 * stores the result, so later lookups stay inside Lua. A method is stored as a closure that finds
 * its receiver and runs an overload through a ScriptCall. A field is stored as light userdata,
 * which the index functions turn into a read or a write. Closures made by SetFunction carry the
 * members table and the ScriptClass as upvalues, whereas a method's closure carries its
 * ScriptMember alone. Misuse by a script is reported by throwing.
 */
#include "engine/script/ScriptClass.h"

#include <lauxlib.h>
#include <lua.h>

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Work.h"
#include "engine/scene/RoutineRunner.h"
#include "engine/script/Collections.h"
#include "engine/script/OwnershipGraph.h"
#include "engine/script/ScriptCall.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// One listener serves all script states of the process. While it is empty, Tell does nothing.
CallListener g_callListener;

// The argument count for calls that never check it.
constexpr int kAnyCount = INT32_MAX;

void Tell(const ScriptMember& member) {
  if (g_callListener) g_callListener(member.scriptClass->Info(), member.name);
}

[[noreturn]] void ThrowDestroyed(const ScriptClass& scriptClass) {
  throw NullReference(std::string(scriptClass.Info().FullName()) + " was destroyed");
}

// Works only in closures made by SetFunction, which puts the class at upvalue 2. ResolveMember and
// the method closures have a single upvalue and read it themselves.
ScriptClass& ClassOfClosure(lua_State* lua) {
  return *static_cast<ScriptClass*>(lua_touserdata(lua, lua_upvalueindex(2)));
}

// Runs one of the overloads on the arguments from stack index `first` up to the top. For
// object:Move(x, y) the top is 3 and `first` is 2, which gives 2 arguments. Choose is needed only
// when there is more than one form.
int Run(lua_State* lua, std::span<const MethodInfo> forms, int first, void* object, Handle* self) {
  ScriptCall call(lua, first, lua_gettop(lua) - first + 1, self);
  // Use may return another address for an element, so the pointer passed in must not be used after
  // this.
  if (self) object = call.Use(*self, object);
  call.Run(forms.size() == 1 ? forms.front() : call.Choose(forms), object);
  return call.Results();
}

// Tries the instance overloads if the first stack value is a living object of the class, with
// arguments from index 2. Otherwise the static overloads get all values from index 1, so a name
// that has both kinds can be called either way.
int CallMethod(lua_State* lua) {
  const auto& member = *static_cast<ScriptMember*>(lua_touserdata(lua, lua_upvalueindex(1)));
  Tell(member);
  if (!member.ofObject.empty()) {
    Handle* self = HandleAt(lua, 1);
    if (void* object = self ? member.scriptClass->ObjectOf(*self) : nullptr) {
      return Run(lua, member.ofObject, 2, object, self);
    }
    if (member.ofClass.empty()) {
      // ObjectOf gives null both for a destroyed object and for one of an unrelated class. The
      // handle still knows its class, which tells the two apart for the error.
      if (self && self->scriptClass->Info().Is(member.scriptClass->Info())) ThrowDestroyed(*self->scriptClass);
      throw ArgumentError(std::string(member.name) + " is called with a colon, on a " +
                          std::string(member.scriptClass->Info().FullName()));
    }
  }
  return Run(lua, member.ofClass, 1, nullptr, nullptr);
}

// The fast path of nearly all calls: a method with one overload, whose arguments map directly to its parameters.
int CallOnlyForm(lua_State* lua) {
  const auto& member = *static_cast<ScriptMember*>(lua_touserdata(lua, lua_upvalueindex(1)));
  Handle* self = static_cast<Handle*>(lua_touserdata(lua, 1));
  // The class must match exactly, because the address is then used without a cast. A handle of
  // another class goes to CallMethod, where ObjectOf converts it.
  const bool isOwn = self && self->mark == g_handleMark && self->scriptClass == member.scriptClass;
  void* object = isOwn ? self->place.Get() : nullptr;
  // Nothing on the stack has changed yet, so CallMethod can start over with the same arguments. It
  // also calls Tell itself, which is why Tell comes only after this line here.
  if (!object || self->hasWeakAnchors) return CallMethod(lua);
  Tell(member);
  ScriptCall call(lua, 2, kAnyCount, self);
  call.RunPlain(member.ofObject.front(), call.Use(*self, object));
  return call.Results();
}

// A routine that is only called does nothing, and scripts have no compiler that warns of that.
int CallRoutine(lua_State* lua) {
  const int results = CallMethod(lua);
  // The results are on top of the stack, so the first of them is at -results: with 2 results, at
  // -2.
  const Handle* made = HandleAt(lua, -results);
  if (!made || &made->scriptClass->Info() != &ClassOf<Routine>()) return results;
  const auto& member = *static_cast<ScriptMember*>(lua_touserdata(lua, lua_upvalueindex(1)));
  std::string name = std::string(member.scriptClass->Info().FullName()) + "." + std::string(member.name);
  // The check is posted instead of made here, because even a correct script can start the routine
  // only after this call has returned it. The task holds its own copy of the name and reports only
  // a routine whose status is still New.
  Post([routine = static_cast<Routine*>(made->place.Get())->State(), name = std::move(name)] {
    if (!routine || routine->status != RoutineState::Status::New) return;
    ReportMistake(name + " has done nothing yet: a component must start its routine, component:StartRoutine(routine)");
  });
  return results;
}

// The routine test comes first: a routine method may be plain too, but only CallRoutine checks
// that it gets started.
lua_CFunction CallerOf(const ScriptMember& member) {
  if (member.isRoutine) return Guarded<CallRoutine>;
  return member.isPlain ? Guarded<CallOnlyForm> : Guarded<CallMethod>;
}

// Pushes a field's value and returns the number of results. With no object, `object` and `self`
// are null, which is valid for static fields only; LivingObject and the callers see to that.
int ReadField(lua_State* lua, const FieldInfo& field, void* object, Handle* self) {
  if (!field.isProperty) {
    void* address = field.PlaceIn(object);
    if (PushPlain(lua, *field.type, address)) return 1;
    // A field held by value lives only as long as its object.
    PushPlace(lua, *field.type, self && !field.isStatic ? self->place.FieldAt(address, *field.type) : Place(address));
    return 1;
  }
  // A property is read by its getter, as a call without arguments. Use keeps the object alive,
  // since the getter may run scripts.
  ScriptCall call(lua, 1, 0, self);
  field.Read(self ? call.Use(*self, object) : object, call);
  return call.Results();
}

// Writes the value at stack index 3, where both __newindex functions get it. The receiver is set
// up before the value is converted and stays until the write is done.
void WriteField(lua_State* lua, const FieldInfo& field, void* object, Handle* self) {
  constexpr int value = 3;
  const ScriptReferences::Receiver receiver(ScriptState::Of(lua).References(), self ? &self->place : nullptr);
  if (field.isReadOnly) throw ArgumentError(field.name + " is read-only");
  // A table assigned to an object's own field takes the longer way below, where the ScriptCall can
  // keep the object in use while the table is converted. Other values, and static fields, are
  // filled in directly.
  const bool isAtOnce = !lua_istable(lua, value) || !self || field.isStatic;
  if (!field.isProperty && isAtOnce) return FillPlace(lua, value, *field.type, field.PlaceIn(object));
  ScriptCall call(lua, value, 1, self);
  if (field.isProperty) {
    // The value is checked against the enumeration before the setter gets to see it.
    if (field.type->kind == Type::Kind::Enumeration) CheckMember(lua, value, field.type->enumInfo());
    return field.Write(self ? call.Use(*self, object) : object, call);
  }
  // An element is left out because Use may return another address for it. The write goes through
  // the place of the field within the handle's own place.
  if (!self->place.element) call.Use(*self, object);
  FillPlace(lua, value, *field.type, self->place.FieldAt(field.PlaceIn(object), *field.type));
}

// Depends on the order of Type::Kind: each kind declared from Vector2 to Colour counts. A kind
// inserted between them would get no finalizer and would be printed by its value.
bool IsVector(const ClassInfo& info) {
  const Type::Kind kind = KindOf(info);
  return kind >= Type::Kind::Vector2 && kind <= Type::Kind::Colour;
}

// All index functions get (object, key) and have the table of members as their first upvalue. Reading that table
// replaces the key by the member: a function for a method, light userdata for a field, nil for an unknown name. Where
// the class has an index of its own, keys that are no member's name stay.
int ResolveMember(lua_State* lua) {
  // This is the __index of the members table itself, so it runs only for keys that are not stored
  // there yet. PushMember stores what it finds but not a nil, so an unknown name comes here each
  // time.
  ScriptClass& scriptClass = *static_cast<ScriptClass*>(lua_touserdata(lua, lua_upvalueindex(1)));
  if (lua_type(lua, 2) == LUA_TSTRING) {
    scriptClass.PushMember(lua, lua_tostring(lua, 2));
    if (!lua_isnil(lua, -1)) return 1;
  }
  // The null of JSON is no key of anything, and as light userdata it would be taken for a field.
  if (scriptClass.IndexReader().empty() || lua_islightuserdata(lua, 2)) return 0;
  // Drops the nil of a failed lookup, which leaves the key on top as the result. For object[5] the
  // answer is 5, and ReadFound hands that to the class's index methods.
  lua_settop(lua, 2);
  return 1;
}

// Returns null only for a static field, which needs no object. In all other cases a missing or
// destroyed object throws.
void* LivingObject(const ScriptClass& scriptClass, const Handle* self, const FieldInfo* field) {
  void* object = self ? scriptClass.ObjectOf(*self) : nullptr;
  if (!object && !(field && field->isStatic)) ThrowDestroyed(scriptClass);
  return object;
}

// What ReadMember found when it was no method: a field, or a key for the class's own index.
int ReadFound(lua_State* lua) {
  const ScriptClass& scriptClass = ClassOfClosure(lua);
  Handle* self = HandleAt(lua, 1);
  if (!lua_islightuserdata(lua, 2)) {
    // The key is still at index 2, where it serves as the first argument of the index method.
    return Run(lua, scriptClass.IndexReader(), 2, LivingObject(scriptClass, self, nullptr), self);
  }
  const auto& member = *static_cast<ScriptMember*>(lua_touserdata(lua, 2));
  Tell(member);
  if (void* object = self ? scriptClass.ObjectOf(*self) : nullptr) return ReadField(lua, *member.field, object, self);
  // A static field can be read through a handle even after its object was destroyed.
  if (member.field->isStatic) return ReadField(lua, *member.field, nullptr, nullptr);
  // Of a destroyed object's own fields, isDestroyed alone can still be read, and it is true. A
  // living object answers it from its described field above.
  if (member.name != "isDestroyed") ThrowDestroyed(scriptClass);
  lua_pushboolean(lua, true);
  return 1;
}

// lua_gettable replaces the key by what it finds, so a method or nil can be returned at once,
// without the cost of the guard. ReadFound is called as a C++ function, not through Lua, so it
// sees the same stack and the same upvalues.
int ReadMember(lua_State* lua) {
  const int kind = lua_gettable(lua, lua_upvalueindex(1));
  return kind == LUA_TFUNCTION || kind == LUA_TNIL ? 1 : Guarded<ReadFound>(lua);
}

[[noreturn]] void ThrowNoField(lua_State* lua, const ScriptClass& scriptClass) {
  throw ArgumentError(std::string(scriptClass.Info().FullName()) + " has no field '" + luaL_tolstring(lua, 2, nullptr) +
                      "' to be set");
}

int WriteMember(lua_State* lua) {
  const ScriptClass& scriptClass = ClassOfClosure(lua);
  Handle* self = HandleAt(lua, 1);
  // The lookup consumes its key, so it gets a copy: index 2 is needed again for the index writer
  // and for the error message.
  lua_pushvalue(lua, 2);
  if (lua_gettable(lua, lua_upvalueindex(1)) == LUA_TLIGHTUSERDATA) {
    const FieldInfo& field = *static_cast<ScriptMember*>(lua_touserdata(lua, -1))->field;
    WriteField(lua, field, LivingObject(scriptClass, self, &field), self);
    if (self && self->place.keeper) ScriptState::Of(lua).References().WeakenIfDue(lua);
    return 0;
  }
  const std::span<const MethodInfo> forms = scriptClass.IndexWriter();
  if (forms.empty()) ThrowNoField(lua, scriptClass);
  // Removes the result of the lookup, so that Run counts just the key and the value: 3 - 2 + 1 = 2
  // arguments. A method's name ends up here too, as it is no field.
  lua_settop(lua, 3);
  return Run(lua, forms, 2, LivingObject(scriptClass, self, nullptr), self);
}

int ReadStatic(lua_State* lua) {
  lua_pushvalue(lua, 2);
  const int kind = lua_gettable(lua, lua_upvalueindex(1));
  if (kind == LUA_TLIGHTUSERDATA) {
    const auto& member = *static_cast<ScriptMember*>(lua_touserdata(lua, -1));
    // Returning no value reads as nil in Lua, so an instance field asked of the class table looks
    // like an unknown name.
    if (!member.field->isStatic) return 0;
    Tell(member);
    return ReadField(lua, *member.field, nullptr, nullptr);
  }
  if (kind != LUA_TFUNCTION) return 0;
  // The next call finds it in the class's own table.
  lua_pushvalue(lua, 2);
  // Copies the key and the function for lua_rawset and leaves the function itself as the result.
  // The raw write is needed because a normal one would reach WriteStatic and throw. Fields are not
  // stored this way, since their values change.
  lua_pushvalue(lua, -2);
  lua_rawset(lua, 1);
  return 1;
}

int WriteStatic(lua_State* lua) {
  lua_pushvalue(lua, 2);
  const int kind = lua_gettable(lua, lua_upvalueindex(1));
  const auto* member = static_cast<ScriptMember*>(lua_touserdata(lua, -1));
  // The kind is tested before `member` is used, because lua_touserdata gives null for anything
  // that is no userdata.
  if (kind != LUA_TLIGHTUSERDATA || !member->field->isStatic) ThrowNoField(lua, ClassOfClosure(lua));
  WriteField(lua, *member->field, nullptr, nullptr);
  return 0;
}

int Construct(lua_State* lua) {
  const ClassInfo& info = ClassOfClosure(lua).Info();
  if (info.Constructors().empty()) throw ArgumentError("scripts cannot make a " + std::string(info.FullName()));
  // Lua passes the class table at index 1 and the arguments after it. The count is taken before
  // the call, as the results are pushed above: with 2 arguments this is 3, and the new object is
  // at 4.
  const int lastArgument = lua_gettop(lua);
  const int results = Run(lua, info.Constructors(), 2, nullptr, nullptr);
  const Handle* made = HandleAt(lua, lastArgument + 1);
  // Without a keeper the handle doesn't own what was made, and the arguments are not tied to it.
  if (!made || !made->place.keeper) return results;
  ScriptReferences& references = ScriptState::Of(lua).References();
  for (int i = 2; i <= lastArgument; ++i) {
    if (lua_isfunction(lua, i) || lua_istable(lua, i)) references.SetReceiver(lua, i, made->place);
  }
  references.WeakenIfDue(lua);
  return results;
}

// Anything that is no handle, nil included, counts as null, and so does a handle whose object was
// destroyed.
int IsNull(lua_State* lua) {
  const Handle* handle = HandleAt(lua, 1);
  lua_pushboolean(lua, !handle || !handle->place.Get());
  return 1;
}

// Lua asks this only for two different userdata. The class's own __eq runs only if both objects
// are alive and of the same class, and it gets both as ordinary arguments. Otherwise the addresses
// decide, so two handles of destroyed objects are not equal.
int AreEqual(lua_State* lua) {
  const Handle* a = HandleAt(lua, 1);
  const Handle* b = HandleAt(lua, 2);
  if (a && b && a->scriptClass == b->scriptClass && a->place.Get() && b->place.Get()) {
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
  // This case must come first, since the ones after it read the object.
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
  // A call still uses the object, for instance when the collector runs in the middle of a method.
  // The handle keeps its place and is registered for another finalization.
  if (handle->uses > 0) {
    FinalizeAgain(lua);
    return 0;
  }
  // Destructors that run here may call scripts.
  ScriptState& state = ScriptState::Of(lua);
  state.Enter();
  // The finalizer of a script may still use the handle, which then reads as destroyed. An empty place owns nothing.
  std::exchange(handle->place, Place());
  state.Leave();
  return 0;
}

}  // namespace

void SetCallListener(CallListener listener) {
  g_callListener = std::move(listener);
}

// Makes the members table and the table that scripts see; the metatable of objects waits for
// PushMetatable. The closures hold `this` as a bare pointer, so the ScriptClass must stay at its
// address while scripts can reach them.
ScriptClass::ScriptClass(lua_State* lua, const ClassInfo& info)
    : m_info(info), m_indexReader(info.FindMethods("__index")), m_indexWriter(info.FindMethods("__newindex")) {
  lua_createtable(lua, 0, 16);
  // The built-in IsNull gives way to a member of that name in the class's description.
  if (info.FindMethods("IsNull").empty() && !info.FindField("IsNull")) {
    lua_pushcfunction(lua, IsNull);
    lua_setfield(lua, -2, "IsNull");
  }
  lua_createtable(lua, 0, 1);
  lua_pushlightuserdata(lua, this);
  lua_pushcclosure(lua, Guarded<ResolveMember>, 1);
  lua_setfield(lua, -2, "__index");
  lua_setmetatable(lua, -2);
  // Must be stored before the first SetFunction, which fetches the members table by this
  // reference.
  m_members = luaL_ref(lua, LUA_REGISTRYINDEX);

  lua_newtable(lua);
  lua_createtable(lua, 0, 3);
  SetFunction(lua, "__index", Guarded<ReadStatic>);
  SetFunction(lua, "__newindex", Guarded<WriteStatic>);
  SetFunction(lua, "__call", Guarded<Construct>);
  HideMetatable(lua);
  lua_setmetatable(lua, -2);
  m_table = luaL_ref(lua, LUA_REGISTRYINDEX);
}

// The order of the two pushes fixes the upvalue numbers that the index functions rely on: 1 for
// the members, 2 for the class.
void ScriptClass::SetFunction(lua_State* lua, const char* name, int (*function)(lua_State*)) {
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_members);
  lua_pushlightuserdata(lua, this);
  lua_pushcclosure(lua, function, 2);
  lua_setfield(lua, -2, name);
}

void ScriptClass::PushTable(lua_State* lua) const {
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_table);
}

// Worked out at the first request and then remembered, as the description of a class doesn't
// change with its objects.
bool ScriptClass::MayHoldScripts() {
  if (!m_mayHoldScripts) m_mayHoldScripts = OwnershipGraph::MayHoldScripts(m_info);
  return *m_mayHoldScripts;
}

void ScriptClass::PushMetatable(lua_State* lua) {
  if (m_metatable) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, m_metatable);
    return;
  }
  // Preallocated, so that lookups rarely meet a hash collision.
  lua_createtable(lua, 0, 16);
  // Set without the guard, unlike its neighbours, because ReadMember applies it itself where it is
  // needed.
  SetFunction(lua, "__index", ReadMember);
  SetFunction(lua, "__newindex", Guarded<WriteMember>);
  SetFunction(lua, "__eq", Guarded<AreEqual>);
  SetFunction(lua, "__tostring", Guarded<ToText>);
  // Engine objects, vectors and members of enumerations hold nothing that needs a finalizer.
  if (!m_info.asObject && !IsVector(m_info) && &m_info != &ClassOf<EnumMember>()) SetFunction(lua, "__gc", End);
  // Comes after the metamethods above, because SetOperators leaves alone what is already set.
  SetOperators(lua);
  HideMetatable(lua);
  // luaL_ref pops the value it stores, so a copy keeps the metatable on the stack for the caller.
  lua_pushvalue(lua, -1);
  m_metatable = luaL_ref(lua, LUA_REGISTRYINDEX);
}

void ScriptClass::SetOperators(lua_State* lua) {
  for (const MethodInfo& method : m_info.Methods()) {
    // A name that is already set is skipped, so AreEqual and the index functions stay in charge,
    // and a second overload of an operator is not set again. lua_getfield has pushed something
    // only for names with the prefix, hence the second test before the pop.
    if (!method.name.starts_with("__") || lua_getfield(lua, -1, method.name.c_str()) != LUA_TNIL) {
      if (method.name.starts_with("__")) lua_pop(lua, 1);
      continue;
    }
    lua_pop(lua, 1);
    PushMember(lua, method.name);
    lua_setfield(lua, -2, method.name.c_str());
  }
  if (&m_info == &ClassOf<DictionaryView>()) {
    SetFunction(lua, "__pairs", IterateEntries);
  } else if (!m_indexReader.empty()) {
    SetFunction(lua, "__pairs", IterateItems);
  }
}

// Leaves one value on the stack: the member or nil. A found member is also written into the
// members table under its name, raw, so that the next lookup doesn't call ResolveMember.
void ScriptClass::PushMember(lua_State* lua, std::string_view name) {
  const ScriptMember* member = Resolve(name);
  if (!member) return lua_pushnil(lua);
  lua_pushlightuserdata(lua, const_cast<ScriptMember*>(member));
  if (!member->field) lua_pushcclosure(lua, CallerOf(*member), 1);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, m_members);
  lua_pushvalue(lua, -2);
  lua_pushlstring(lua, name.data(), name.size());
  lua_insert(lua, -2);
  lua_rawset(lua, -3);
  lua_pop(lua, 1);
}

// A visible field wins over methods of the same name. The pointers returned are kept in Lua
// closures and light userdata; they stay valid because a deque doesn't move its elements when it
// grows at the end.
const ScriptMember* ScriptClass::Resolve(std::string_view name) {
  if (const FieldInfo* field = m_info.FindField(name); field && !field->isHidden) {
    return &m_resolved.emplace_back(ScriptMember{this, field->name, field, {}, {}});
  }
  const std::span<const MethodInfo> all = m_info.FindMethods(name);
  // Cuts the overloads at the first hidden one, so this relies on hidden forms standing last.
  const auto forms = all.first(std::ranges::find(all, true, &MethodInfo::isHidden) - all.begin());
  if (forms.empty()) return nullptr;
  // The instance forms must stand before the static ones. With two instance forms and one static,
  // this is 2: the first two go to ofObject and the third to ofClass.
  const auto firstOfClass = std::ranges::find(forms, true, &MethodInfo::isStatic) - forms.begin();
  const MethodInfo& first = forms.front();
  // Lists what CallOnlyForm can't handle: static methods, a choice of overloads, out parameters,
  // defaults, raw methods and filled parameters.
  const bool isPlain = forms.size() == 1 && !first.isStatic && first.outs == 0 && first.defaults.empty() &&
                       !first.isRaw && std::ranges::none_of(first.parameters, &ParameterInfo::isFilled);
  return &m_resolved.emplace_back(ScriptMember{this, first.name, nullptr, forms.first(firstOfClass),
                                               forms.subspan(firstOfClass), isPlain, first.isRoutine});
}

}  // namespace Engine
