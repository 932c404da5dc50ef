/*
 * Carries values between C++ and a Lua stack, and classifies what a script passes without
 * converting it. PushValue turns a Value into one Lua value and ToValue goes the other way.
 * Numbers and texts are copied, objects, records and containers travel as handles, and functions
 * and tables as references to anchors of their own state. RecordAt unpacks a handle for ToValue,
 * as LookAtObject inspects one for LookAt. Both directions treat the Lua table of a described
 * class as its ClassInfo.
 */
#include "engine/script/ScriptValues.h"

#include <lauxlib.h>

#include "engine/script/Collections.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

template <class Reference>
void PushReference(lua_State* lua, const Reference& reference) {
  // Functions and tables of another state mean nothing here.
  if (!reference || reference.Anchor()->state != &ScriptState::Of(lua)) return lua_pushnil(lua);
  // Goes through Push because the registry holds only a boolean for an anchor that was made weak.
  reference.Anchor()->Push(lua);
}

void PushRecord(lua_State* lua, const Record& record) {
  ScriptObjects& objects = ScriptObjects::Of(lua);
  // A ClassInfo becomes the table of the class it describes, not a handle, so that ToValue
  // recognises it by ClassAt when it comes back.
  if (record.type == &ClassOf<ClassInfo>()) {
    return objects.ClassFor(lua, *static_cast<const ClassInfo*>(record.object.get())).PushTable(lua);
  }
  // A state that held itself would never end.
  const bool isOwnState = record.object.get() == &ScriptState::Of(lua);
  // The aliasing constructor with an empty owner gives a pointer that isn't null but counts no
  // reference.
  objects.PushRecord(lua, *record.type,
                     isOwnState ? std::shared_ptr<void>(std::shared_ptr<void>(), record.object.get()) : record.object);
}

Value RecordAt(lua_State* lua, const Handle& handle) {
  const ClassInfo& info = handle.scriptClass->Info();
  if (info.asObject) return handle.place.guard.Get();
  void* address = handle.place.Get();
  // The record is gone, so C++ gets null instead of a pointer to nothing.
  if (!address) return {};
  if (&info == &ClassOf<Vector2>()) return *static_cast<Vector2*>(address);
  if (&info == &ClassOf<Vector3>()) return *static_cast<Vector3*>(address);
  if (&info == &ClassOf<Vector4>()) return *static_cast<Vector4*>(address);
  if (&info == &ClassOf<Quaternion>()) return *static_cast<Quaternion*>(address);
  if (&info == &ClassOf<Colour>()) return *static_cast<Colour*>(address);
  if (&info == &ClassOf<ListView>()) return static_cast<ListView*>(address)->ToValue();
  if (&info == &ClassOf<DictionaryView>()) return static_cast<DictionaryView*>(address)->ToValue();
  // The handle that PushRecord made for the own state has no share in it, so a real one is taken
  // here. Once the last owner has let go, lock() gives an empty pointer, where shared_from_this()
  // would throw.
  if (address == &ScriptState::Of(lua)) return Record{&info, ScriptState::Of(lua).weak_from_this().lock()};
  if (handle.place.IsLoose()) {
    if (!handle.place.type->read) throw InvalidCast(std::string(info.FullName()) + " can't be taken from its owner");
    return handle.place.type->read(address);  // a copy, because C++ may keep the value
  }
  const std::shared_ptr<RecordKeeper>& keeper = handle.place.keeper;
  // Shares the count of the keeper's record but points at this address. A struct inside a larger
  // record thus keeps the whole of it alive. Without a keeper the pointer owns nothing, and the
  // memory must outlive it by other means.
  return Record{&info, std::shared_ptr<void>(keeper ? keeper->record : nullptr, address)};
}

GivenArgument LookAtObject(const Handle& handle) {
  const ClassInfo& info = handle.scriptClass->Info();
  GivenArgument given;
  given.classInfo = &info;
  if (!handle.place.Get()) return given;  // what was destroyed is nil
  if (info.asObject) {
    given.kind = Type::Kind::Object;
  } else if (&info == &ClassOf<EnumMember>()) {
    given.kind = Type::Kind::Enumeration;
    // PushMember put the address of an EnumMember there, which names its enumeration.
    given.enumInfo = static_cast<const EnumMember*>(handle.place.address)->enumeration;
  } else {
    given.kind = KindOf(info);
  }
  return given;
}

}  // namespace

Type::Kind KindOf(const ClassInfo& info) {
  // Comparing addresses is enough, since ClassOf gives the one ClassInfo of a type.
  static const std::pair<const ClassInfo*, Type::Kind> special[] = {
      {&ClassOf<Vector2>(), Type::Kind::Vector2},
      {&ClassOf<Vector3>(), Type::Kind::Vector3},
      {&ClassOf<Vector4>(), Type::Kind::Vector4},
      {&ClassOf<Quaternion>(), Type::Kind::Quaternion},
      {&ClassOf<Colour>(), Type::Kind::Colour},
      {&ClassOf<ListView>(), Type::Kind::List},
      {&ClassOf<DictionaryView>(), Type::Kind::Dictionary}};
  for (const auto& [known, kind] : special) {
    if (known == &info) return kind;
  }
  return Type::Kind::Record;
}

void PushText(lua_State* lua, std::string_view text) {
  lua_pushlstring(lua, text.data(), text.size());
}

// Exactly one value must be pushed for each kind, as callers such as SetGlobal address the stack
// relative to its top. The switch has no default, so a kind without a case would push nothing.
void PushValue(lua_State* lua, const Value& value) {
  ScriptObjects& objects = ScriptObjects::Of(lua);
  switch (value.GetKind()) {
    case Value::Kind::Null:
      return lua_pushnil(lua);
    case Value::Kind::Bool:
      return lua_pushboolean(lua, *value.Find<bool>());
    case Value::Kind::Int32:
      return lua_pushinteger(lua, *value.Find<int32_t>());
    case Value::Kind::Int64:
      return lua_pushinteger(lua, *value.Find<int64_t>());
    case Value::Kind::Float:
      return lua_pushnumber(lua, *value.Find<float>());
    case Value::Kind::Double:
      return lua_pushnumber(lua, *value.Find<double>());
    case Value::Kind::Text:
      return PushText(lua, *value.Find<std::string>());
    case Value::Kind::Bytes: {
      const Bytes& bytes = *value.Find<Bytes>();
      // The length goes along, so zero bytes survive in the Lua string.
      return PushText(lua, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    }
    case Value::Kind::Vector2:
      return objects.PushInline(lua, *value.Find<Vector2>());
    case Value::Kind::Vector3:
      return objects.PushInline(lua, *value.Find<Vector3>());
    case Value::Kind::Vector4:
      return objects.PushInline(lua, *value.Find<Vector4>());
    case Value::Kind::Quaternion:
      return objects.PushInline(lua, *value.Find<Quaternion>());
    case Value::Kind::Colour:
      return objects.PushInline(lua, *value.Find<Colour>());
    case Value::Kind::Object:
      return objects.PushObject(lua, value.AsObject());
    case Value::Kind::Record:
      return PushRecord(lua, *value.Find<Record>());
    case Value::Kind::List:
      return objects.PushView(lua, ListView(*value.Find<List>()));
    case Value::Kind::Table:
      return objects.PushView(lua, DictionaryView(*value.Find<Table>()));
    case Value::Kind::ScriptFunction:
      return PushReference(lua, *value.Find<ScriptFunction>());
    case Value::Kind::ScriptTable:
      return PushReference(lua, *value.Find<ScriptTable>());
  }
}

// Numbers return in the widest type: an Int32 of 5 comes back as Int64, and a Float of 0.1 as the
// Double 0.10000000149. Whoever needs the narrow type must convert.
Value ToValue(lua_State* lua, int index) {
  switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL:
      return {};
    case LUA_TBOOLEAN:
      return static_cast<bool>(lua_toboolean(lua, index));
    case LUA_TNUMBER:
      // Lua's subtype decides, not the amount: 3 becomes an Int64, 3.0 a Double.
      return lua_isinteger(lua, index) ? Value(static_cast<int64_t>(lua_tointeger(lua, index)))
                                       : Value(static_cast<double>(lua_tonumber(lua, index)));
    case LUA_TSTRING: {
      size_t length;
      // Called for real strings only. On a number, lua_tolstring would change the stack slot
      // itself into a string.
      const char* text = lua_tolstring(lua, index, &length);
      return std::string(text, length);
    }
    case LUA_TFUNCTION:
      return ScriptFunction(ScriptState::Of(lua).References().Hold(lua, index));
    case LUA_TTABLE:
      // Must come before Hold, or a class would arrive as an ordinary ScriptTable.
      if (const ScriptClass* named = ScriptObjects::Of(lua).ClassAt(lua, index)) {
        return Conversion<const ClassInfo*>::To(&named->Info());
      }
      return ScriptTable(ScriptState::Of(lua).References().Hold(lua, index));
    case LUA_TLIGHTUSERDATA:
      return {};  // the null of JSON
    case LUA_TUSERDATA:
      // A userdata of some other library has no handle and falls through to the error, as
      // coroutines do.
      if (const Handle* handle = HandleAt(lua, index)) return RecordAt(lua, *handle);
      [[fallthrough]];
    default:
      throw InvalidCast(std::string("a ") + luaL_typename(lua, index) + " cannot be passed to C++");
  }
}

void PushMember(lua_State* lua, const EnumMember& member) {
  // The cast is there because Place takes a pointer that isn't const.
  ScriptObjects::Of(lua).Push(lua, ClassOf<EnumMember>(), Place(const_cast<EnumMember*>(&member)));
}

// Nothing is anchored or thrown here. Nil, coroutines and foreign userdata leave the answer as it
// was constructed, although ToValue refuses the last two.
GivenArgument LookAt(lua_State* lua, int index) {
  GivenArgument given;
  switch (lua_type(lua, index)) {
    case LUA_TBOOLEAN:
      given.kind = Type::Kind::Bool;
      break;
    case LUA_TNUMBER: {
      int isWhole;
      // Tells whether the number fits an integer without loss: 3.0 gives 3 and whole, though its
      // kind stays Float, while 3.5 gives 0 and not whole.
      given.integer = lua_tointegerx(lua, index, &isWhole);
      given.isWhole = isWhole;
      given.kind = lua_isinteger(lua, index) ? Type::Kind::Integer : Type::Kind::Float;
      break;
    }
    case LUA_TSTRING:
      given.kind = Type::Kind::Text;
      break;
    case LUA_TFUNCTION:
      given.kind = Type::Kind::Function;
      break;
    case LUA_TTABLE:
      given.kind = Type::Kind::ScriptTable;
      if (ScriptObjects::Of(lua).ClassAt(lua, index)) {
        given.kind = Type::Kind::Record;
        given.classInfo = &ClassOf<ClassInfo>();
      } else {
        // The raw length calls no metamethod. {10, 20} has length 2 and counts as a sequence; {}
        // and {x = 1} have length 0 and don't, so an empty table can't be told from one with named
        // fields here.
        given.isSequence = lua_rawlen(lua, index) > 0;
      }
      break;
    case LUA_TUSERDATA:
      if (const Handle* handle = HandleAt(lua, index)) given = LookAtObject(*handle);
      break;
    default:
      break;
  }
  return given;
}

}  // namespace Engine
