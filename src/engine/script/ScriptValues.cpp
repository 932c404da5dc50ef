#include "engine/script/ScriptValues.h"

#include <lauxlib.h>

#include <algorithm>

#include "engine/script/Collections.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

void PushText(lua_State* lua, std::string_view text) {
  lua_pushlstring(lua, text.data(), text.size());
}

template <class Reference>
void PushReference(lua_State* lua, const Reference& reference) {
  // Functions and tables of another state mean nothing here.
  if (!reference || reference.Anchor()->state != &ScriptState::Of(lua)) return lua_pushnil(lua);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, reference.Anchor()->number);
}

void PushRecord(lua_State* lua, const Record& record) {
  ScriptObjects& objects = ScriptObjects::Of(lua);
  if (record.type == &ClassOf<ClassInfo>()) {
    return objects.ClassFor(lua, *static_cast<const ClassInfo*>(record.object.get())).PushTable(lua);
  }
  // A state that held itself would never end.
  const bool isOwnState = record.object.get() == &ScriptState::Of(lua);
  objects.PushRecord(lua, *record.type,
                     isOwnState ? std::shared_ptr<void>(std::shared_ptr<void>(), record.object.get()) : record.object);
}

Value RecordAt(lua_State* lua, const Handle& handle) {
  const ClassInfo& info = handle.scriptClass->Info();
  if (info.asObject) return handle.place.guard.Get();
  void* address = handle.place.Get();
  if (!address) return {};
  if (&info == &ClassOf<Vector2>()) return *static_cast<Vector2*>(address);
  if (&info == &ClassOf<Vector3>()) return *static_cast<Vector3*>(address);
  if (&info == &ClassOf<Vector4>()) return *static_cast<Vector4*>(address);
  if (&info == &ClassOf<Quaternion>()) return *static_cast<Quaternion*>(address);
  if (&info == &ClassOf<Colour>()) return *static_cast<Colour*>(address);
  if (&info == &ClassOf<ListView>()) return static_cast<ListView*>(address)->ToValue();
  if (&info == &ClassOf<DictionaryView>()) return static_cast<DictionaryView*>(address)->ToValue();
  if (address == &ScriptState::Of(lua)) return Record{&info, ScriptState::Of(lua).weak_from_this().lock()};
  const std::shared_ptr<RecordKeeper>& keeper = handle.place.keeper;
  return Record{&info, std::shared_ptr<void>(keeper ? keeper->record : nullptr, address)};
}

// Calls visit(key) for each entry of the table, its value on top of the stack.
template <class Visit>
void ForEachEntry(lua_State* lua, int index, const Visit& visit) {
  for (const Value& key : SortedKeys(lua, index)) {
    PushValue(lua, key);
    lua_rawget(lua, index);
    visit(key);
    lua_pop(lua, 1);
  }
}

List ListFrom(lua_State* lua, int index) {
  std::vector<Value> items(lua_rawlen(lua, index));
  for (size_t i = 0; i < items.size(); ++i) {
    lua_rawgeti(lua, index, static_cast<lua_Integer>(i + 1));
    items[i] = ToValue(lua, -1);
    lua_pop(lua, 1);
  }
  return List(std::move(items));
}

void FillList(lua_State* lua, int index, const Type& type, void* place) {
  if (!type.at) return type.write(place, ListFrom(lua, index));
  const size_t count = lua_rawlen(lua, index);
  type.resize(place, 0);
  type.resize(place, count);
  for (size_t i = 0; i < count; ++i) {
    lua_rawgeti(lua, index, static_cast<lua_Integer>(i + 1));
    FillPlace(lua, -1, *type.element, type.at(place, i));
    lua_pop(lua, 1);
  }
}

void FillDictionary(lua_State* lua, int index, const Type& type, void* place) {
  for (const Value& key : type.keys(place)) type.remove(place, key);
  ForEachEntry(lua, index, [&](const Value& key) { FillPlace(lua, -1, *type.element, type.add(place, key)); });
}

void FillTable(lua_State* lua, int index, const Type& type, void* place) {
  Table table;
  ForEachEntry(lua, index, [&](const Value& key) { table.Set(key.Text(), ToValue(lua, -1)); });
  type.write(place, table);
}

void PushArray(lua_State* lua, const Type& type, const Place& place) {
  void* address = place.Get();
  const auto count = static_cast<int>(type.count(address));
  lua_createtable(lua, count, 0);
  for (int i = 0; i < count; ++i) {
    // The table is the script's own, so what stands by value is copied with it.
    PushValue(lua, type.element->read(type.at(address, i)));
    lua_rawseti(lua, -2, i + 1);
  }
}

GivenArgument LookAtObject(const Handle& handle) {
  const ClassInfo& info = handle.scriptClass->Info();
  GivenArgument given;
  given.classInfo = &info;
  if (info.asObject) {
    if (handle.place.Get()) given.kind = Type::Kind::Object;  // else it is nil
  } else if (&info == &ClassOf<EnumMember>()) {
    given.kind = Type::Kind::Enumeration;
    given.enumInfo = static_cast<const EnumMember*>(handle.place.address)->enumeration;
  } else {
    given.kind = Type::Kind::Record;
    for (const auto& [special, kind] : std::initializer_list<std::pair<const ClassInfo*, Type::Kind>>{
             {&ClassOf<Vector2>(), Type::Kind::Vector2},
             {&ClassOf<Vector3>(), Type::Kind::Vector3},
             {&ClassOf<Vector4>(), Type::Kind::Vector4},
             {&ClassOf<Quaternion>(), Type::Kind::Quaternion},
             {&ClassOf<Colour>(), Type::Kind::Colour},
             {&ClassOf<ListView>(), Type::Kind::List},
             {&ClassOf<DictionaryView>(), Type::Kind::Dictionary}}) {
      if (special == &info) given.kind = kind;
    }
  }
  return given;
}

}  // namespace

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

Value ToValue(lua_State* lua, int index) {
  switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL:
      return {};
    case LUA_TBOOLEAN:
      return static_cast<bool>(lua_toboolean(lua, index));
    case LUA_TNUMBER:
      return lua_isinteger(lua, index) ? Value(static_cast<int64_t>(lua_tointeger(lua, index)))
                                       : Value(static_cast<double>(lua_tonumber(lua, index)));
    case LUA_TSTRING: {
      size_t length;
      const char* text = lua_tolstring(lua, index, &length);
      return std::string(text, length);
    }
    case LUA_TFUNCTION:
      return ScriptFunction(ScriptState::Of(lua).References().Hold(lua, index));
    case LUA_TTABLE:
      if (const ScriptClass* named = ScriptObjects::Of(lua).ClassAt(lua, index)) {
        return Conversion<const ClassInfo*>::To(&named->Info());
      }
      return ScriptTable(ScriptState::Of(lua).References().Hold(lua, index));
    case LUA_TLIGHTUSERDATA:
      return {};  // the null of JSON
    case LUA_TUSERDATA:
      if (const Handle* handle = HandleAt(lua, index)) return RecordAt(lua, *handle);
      [[fallthrough]];
    default:
      throw InvalidCast(std::string("a ") + luaL_typename(lua, index) + " cannot leave the scripts");
  }
}

void PushMember(lua_State* lua, const EnumMember& member) {
  ScriptObjects::Of(lua).Push(lua, ClassOf<EnumMember>(), Place(const_cast<EnumMember*>(&member)));
}

std::vector<Value> SortedKeys(lua_State* lua, int index) {
  std::vector<Value> keys;
  lua_pushnil(lua);
  while (lua_next(lua, index)) {
    lua_pop(lua, 1);
    keys.push_back(ToValue(lua, -1));
  }
  const auto number = [](const Value& key) -> std::optional<double> {
    const EnumMember* member = MemberFrom(key);
    return member ? static_cast<double>(member->number) : key.AsDouble();
  };
  std::ranges::stable_sort(keys, [&](const Value& a, const Value& b) {
    const auto rank = [&](const Value& key) { return number(key) ? 0 : key.Is<std::string>() ? 1 : 2; };
    if (rank(a) != rank(b)) return rank(a) < rank(b);
    return rank(a) == 0 ? number(a) < number(b) : rank(a) == 1 && a.Get<std::string>() < b.Get<std::string>();
  });
  return keys;
}

bool PushPlain(lua_State* lua, const Type& type, const void* address) {
  if (!type.isPlain) return false;
  switch (type.kind) {
    case Type::Kind::Bool:
      lua_pushboolean(lua, *static_cast<const bool*>(address));
      return true;
    case Type::Kind::Integer:
      if (type.size == 4 && type.isSigned) {
        lua_pushinteger(lua, *static_cast<const int32_t*>(address));
        return true;
      }
      return false;
    case Type::Kind::Float:
      lua_pushnumber(lua, type.size == 4 ? *static_cast<const float*>(address) : *static_cast<const double*>(address));
      return true;
    case Type::Kind::Text:
      PushText(lua, *static_cast<const std::string*>(address));
      return true;
    default:
      return false;
  }
}

void PushPlace(lua_State* lua, const Type& type, const Place& place) {
  void* address = place.Get();
  if (!address) return lua_pushnil(lua);
  if (PushPlain(lua, type, address)) return;
  if (type.isArray) return PushArray(lua, type, place);
  if (type.kind == Type::Kind::Record && !type.isShared && type.classInfo) {
    return ScriptObjects::Of(lua).Push(lua, type.classInfo(), place);
  }
  if (type.kind == Type::Kind::List && type.count)
    return ScriptObjects::Of(lua).PushView(lua, ListView(type, place), place);
  if (type.kind == Type::Kind::Dictionary)
    return ScriptObjects::Of(lua).PushView(lua, DictionaryView(type, place), place);
  if (type.kind == Type::Kind::Listeners) return ScriptObjects::Of(lua).PushView(lua, EventView(type, place), place);
  PushValue(lua, type.read(address));
}

void FillPlace(lua_State* lua, int index, const Type& type, void* place) {
  index = lua_absindex(lua, index);
  if (lua_istable(lua, index)) {
    if (type.kind == Type::Kind::List) return FillList(lua, index, type, place);
    if (type.kind == Type::Kind::Dictionary) return FillDictionary(lua, index, type, place);
    if (type.kind == Type::Kind::Table) return FillTable(lua, index, type, place);
    if (type.kind == Type::Kind::Record && !type.isShared) return FillRecord(lua, index, type.classInfo(), place);
  }
  if (!type.write) throw ArgumentError("this cannot be set as a whole");
  type.write(place, ToValue(lua, index));
}

void FillRecord(lua_State* lua, int index, const ClassInfo& info, void* record) {
  for (const FieldInfo& field : info.Fields()) {
    if (field.isProperty || field.isStatic) continue;
    PushText(lua, field.name);
    if (lua_rawget(lua, index) != LUA_TNIL) FillPlace(lua, -1, *field.type, field.PlaceIn(record));
    lua_pop(lua, 1);
  }
}

void PutBack(lua_State* lua, int index, const Type& type, const void* place) {
  const Value content = type.read(place);
  if (const Handle* handle = HandleAt(lua, index)) return FillView(*handle, content);
  if (!lua_istable(lua, index)) return;
  lua_pushnil(lua);
  while (lua_next(lua, index)) {
    lua_pop(lua, 1);
    lua_pushvalue(lua, -1);
    lua_pushnil(lua);
    lua_rawset(lua, index);
  }
  if (type.kind == Type::Kind::List) {
    const std::vector<Value>& items = content.Get<List>().Items();
    for (size_t i = 0; i < items.size(); ++i) {
      PushValue(lua, items[i]);
      lua_rawseti(lua, index, static_cast<lua_Integer>(i + 1));
    }
  } else {
    for (const Value& key : type.keys(place)) {
      PushValue(lua, key);
      PushValue(lua, type.element->read(type.find(const_cast<void*>(place), key)));
      lua_rawset(lua, index);
    }
  }
}

GivenArgument LookAt(lua_State* lua, int index) {
  GivenArgument given;
  switch (lua_type(lua, index)) {
    case LUA_TBOOLEAN:
      given.kind = Type::Kind::Bool;
      break;
    case LUA_TNUMBER: {
      int isWhole;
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
