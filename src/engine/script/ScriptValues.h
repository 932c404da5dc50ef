#pragma once

#include "engine/script/Handle.h"
#include "engine/values/Call.h"

struct lua_State;

namespace Engine {

// Values on their way between C++ and a Lua stack.
void PushValue(lua_State* lua, const Value& value);
Value ToValue(lua_State* lua, int index);  // a missing value reads as nil

void PushText(lua_State* lua, std::string_view text);
void PushMember(lua_State* lua, const EnumMember& member);
// The keys of a table in an order that doesn't come from their hashes: numbers, then texts, then the rest.
std::vector<Value> SortedKeys(lua_State* lua, int index);

// Pushes the C++ value at a typed address: plain values by copy; lists, dictionaries and records by reference, so that
// scripts change them in place.
void PushPlace(lua_State* lua, const Type& type, const Place& place);
// Pushes numbers and strings without going through a Value; false for all other types.
bool PushPlain(lua_State* lua, const Type& type, const void* address);
// The reverse: writes a Lua value to a typed address. Tables become lists, dictionaries and records.
void FillPlace(lua_State* lua, int index, const Type& type, const Place& place);
inline void FillPlace(lua_State* lua, int index, const Type& type, void* address) {
  FillPlace(lua, index, type, Place(address));
}
// Throws InvalidCast for a member of another enumeration whose number the wanted one doesn't have. Scripts also pass
// plain numbers, and members that only share their number, so those are accepted.
void CheckMember(lua_State* lua, int index, const EnumInfo& wanted);
// The same for an element of the list or dictionary at that place.
void FillElement(lua_State* lua, int index, const Type& container, const Place& place, const Value& key);
// From a table, by field name.
void FillRecord(lua_State* lua, int index, const ClassInfo& info, const Place& record);
// Copies a C++ container back into the caller's table or list.
void PutBack(lua_State* lua, int index, const Type& type, const void* place);

GivenArgument LookAt(lua_State* lua, int index);
// The kind that objects of a class have in scripts: Record, except for vectors, colours and container views.
Type::Kind KindOf(const ClassInfo& info);

}  // namespace Engine
