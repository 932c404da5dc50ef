/*
 * Copies script values into C++ storage and pushes C++ storage to scripts, with a Type describing
 * what lies at each place. FillPlace hands a Lua table to the filler for its kind, and the fillers
 * of lists, dictionaries and records come back to it for the parts, so nesting is followed by
 * recursion. Whatever isn't filled part by part becomes one Value that the type writes. The other
 * way, PushPlace chooses between a plain value, a copied array, an object or view tied to the
 * place, and a converted Value.
 */
#include <lauxlib.h>

#include <algorithm>

#include "engine/script/Collections.h"
#include "engine/script/NamedMisfit.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/TypeInfo.h"

// Moves values between a Lua stack and C++ storage of a described type.
namespace Engine {

// Numbers and enumeration members come first, then strings, then the rest in the order of
// lua_next: the keys "b", 10, "a", 2 give 2, 10, "a", "b". `index` must be absolute, as the loop
// pushes onto the stack.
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

namespace {

// Calls visit(key) for each entry of the table, its value on top of the stack.
template <class Visit>
void ForEachEntry(lua_State* lua, int index, const Visit& visit) {
  // The keys are collected beforehand, so `visit` may change the table; a key removed meanwhile
  // comes with nil. `visit` must leave the stack as it found it.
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

// Scripts may run while a table is read, and may change or drop what is being filled. So each part of it is looked up
// again when it is written.

void FillList(lua_State* lua, int index, const Type& type, const Place& place) {
  // Without access to single elements the list can only be written whole.
  if (!type.at) return type.write(place.Find(), ListFrom(lua, index));
  const size_t count = lua_rawlen(lua, index);
  // Emptied first, so that no old element shows through: a record keeps the fields that its table
  // leaves out.
  type.resize(place.Find(), 0);
  type.resize(place.Find(), count);
  for (size_t i = 0; i < count; ++i) {
    lua_rawgeti(lua, index, static_cast<lua_Integer>(i + 1));
    // Errors count as Lua does: the third entry is named 3 but fills element 2.
    NamingMisfit([&] { return std::to_string(i + 1); },
                 [&] { FillElement(lua, -1, type, place, static_cast<int64_t>(i)); });
    lua_pop(lua, 1);
  }
}

void FillDictionary(lua_State* lua, int index, const Type& type, const Place& place) {
  for (const Value& key : type.keys(place.Find())) type.remove(place.Find(), key);
  ForEachEntry(lua, index, [&](const Value& key) {
    NamingMisfit([&] { return key.Text(); },
                 [&] {
                   // The element must exist before FillElement can look it up by its key.
                   type.add(place.Find(), key);
                   FillElement(lua, -1, type, place, key);
                 });
  });
}

void FillTable(lua_State* lua, int index, const Type& type, const Place& place) {
  Table table;
  ForEachEntry(lua, index, [&](const Value& key) { table.Set(key.Text(), ToValue(lua, -1)); });
  type.write(place.Find(), table);
}

// The table is the script's own, so elements held by value are copied into it. An optional array may be null.
void PushArray(lua_State* lua, const Value& array) {
  if (array.IsNull()) return lua_pushnil(lua);
  const std::vector<Value>& items = array.Get<List>().Items();
  lua_createtable(lua, static_cast<int>(items.size()), 0);
  for (size_t i = 0; i < items.size(); ++i) {
    PushValue(lua, items[i]);
    lua_rawseti(lua, -2, static_cast<lua_Integer>(i + 1));
  }
}

}  // namespace

// On false nothing has been pushed, and the caller must push the value another way. Integers other
// than signed 32-bit ones take that way.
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
  if (type.isArray) return PushArray(lua, type.read(address));
  if (type.kind == Type::Kind::Record && !type.isShared && type.classInfo) {
    return ScriptObjects::Of(lua).Push(lua, type.classInfo(), place);
  }
  if (type.kind == Type::Kind::List && type.count)
    return ScriptObjects::Of(lua).PushView(lua, ListView(type, place), place);
  if (type.kind == Type::Kind::Dictionary && type.count)
    return ScriptObjects::Of(lua).PushView(lua, DictionaryView(type, place), place);
  if (type.kind == Type::Kind::Listeners) return ScriptObjects::Of(lua).PushView(lua, EventView(type, place), place);
  PushValue(lua, type.read(address));
}

// Lets through whatever isn't an enumeration member, and members of another enumeration whose
// number the wanted one has too. If it has 0, 1 and 2, a foreign member 1 passes and a foreign 5
// throws, before anything is written.
void CheckMember(lua_State* lua, int index, const EnumInfo& wanted) {
  const Handle* handle = HandleAt(lua, index);
  if (!handle || &handle->scriptClass->Info() != &ClassOf<EnumMember>()) return;
  const auto& member = *static_cast<const EnumMember*>(handle->place.address);
  if (member.enumeration == &wanted || wanted.Find(member.number)) return;
  throw InvalidCast(std::string(wanted.FullName()) + " expected, got " + std::string(member.enumeration->FullName()) +
                    "." + member.name);
}

// A table is filled in many steps, so its element is passed as a place to be looked up by
// container and key each time. Any other value takes a single write, for which the address found
// now is enough.
void FillElement(lua_State* lua, int index, const Type& container, const Place& place, const Value& key) {
  if (lua_istable(lua, index)) return FillPlace(lua, index, *container.element, place.ElementAt(container, key));
  FillPlace(lua, index, *container.element, Element::FindIn(place.Find(), container, key));
}

void FillPlace(lua_State* lua, int index, const Type& type, const Place& place) {
  // Callers pass -1, which would mean another slot as soon as something is pushed.
  index = lua_absindex(lua, index);
  if (lua_istable(lua, index)) {
    static int depth = 0;  // tables may contain themselves
    const DepthGuard guard(depth);
    // Each level of nesting keeps its entry on the Lua stack while the next one is filled.
    luaL_checkstack(lua, LUA_MINSTACK, nullptr);
    if (type.kind == Type::Kind::List) return FillList(lua, index, type, place);
    if (type.kind == Type::Kind::Dictionary && type.keys) return FillDictionary(lua, index, type, place);
    if (type.kind == Type::Kind::Table || type.kind == Type::Kind::Dictionary)
      return FillTable(lua, index, type, place);
    if (type.kind == Type::Kind::Record && !type.isShared) return FillRecord(lua, index, type.classInfo(), place);
  }
  if (!type.write) throw ArgumentError("a value of this type cannot be assigned");
  if (type.kind == Type::Kind::Enumeration) CheckMember(lua, index, type.enumInfo());
  type.write(place.Find(), ToValue(lua, index));
}

// Goes by the fields of the class, not the keys of the table: a table with only x leaves y as it
// was, and keys that name no field are ignored. The raw read keeps inherited entries out.
void FillRecord(lua_State* lua, int index, const ClassInfo& info, const Place& record) {
  for (const FieldInfo& field : info.Fields()) {
    if (field.isProperty || field.isStatic || field.isHidden) continue;
    PushText(lua, field.name);
    const int kind = lua_rawget(lua, index);
    if (kind != LUA_TNIL) {
      void* const address = field.PlaceIn(record.Find());
      const Place place = kind == LUA_TTABLE ? record.FieldAt(address, *field.type) : Place(address);
      NamingMisfit([&] { return field.name; }, [&] { FillPlace(lua, -1, *field.type, place); });
    }
    lua_pop(lua, 1);
  }
}

// Makes the script's own view or table hold what the C++ container holds; any other value is left
// alone. The table is refilled rather than replaced, so other references to it see the change.
// `index` must be absolute.
void PutBack(lua_State* lua, int index, const Type& type, const void* place) {
  const Value content = type.read(place);
  if (const Handle* handle = HandleAt(lua, index)) return FillView(*handle, content);
  if (!lua_istable(lua, index)) return;
  lua_pushnil(lua);
  while (lua_next(lua, index)) {
    lua_pop(lua, 1);
    // One copy of the key is used up by the removal, the other leads lua_next on. Lua allows
    // entries to be cleared during a traversal, but not added.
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

}  // namespace Engine
