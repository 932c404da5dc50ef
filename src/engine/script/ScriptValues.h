#pragma once

#include "engine/script/Handle.h"
#include "engine/values/Call.h"

struct lua_State;

namespace Engine {

// Values on their way between C++ and a Lua stack.
void PushValue(lua_State* lua, const Value& value);
Value ToValue(lua_State* lua, int index);  // nothing below nil

void PushText(lua_State* lua, std::string_view text);
void PushMember(lua_State* lua, const EnumMember& member);
// The keys of a table in an order that doesn't come from their hashes: numbers, then texts, then the rest.
std::vector<Value> SortedKeys(lua_State* lua, int index);

// What lies at a typed place: plain values as they are; lists, dictionaries and records live, so that scripts change them
// where they are.
void PushPlace(lua_State* lua, const Type& type, const Place& place);
// Numbers and texts without the way over a Value; false for all other types.
bool PushPlain(lua_State* lua, const Type& type, const void* address);
// The other way. Tables become lists, dictionaries and records.
void FillPlace(lua_State* lua, int index, const Type& type, void* place);
void FillRecord(lua_State* lua, int index, const ClassInfo& info, void* record);  // from a table, by field name
// The caller's table or list gets the content of a C++ one.
void PutBack(lua_State* lua, int index, const Type& type, const void* place);

GivenArgument LookAt(lua_State* lua, int index);
// What objects of a class are beyond C++: Record, but for vectors, colours, and the views of lists and dictionaries.
Type::Kind KindOf(const ClassInfo& info);

}  // namespace Engine
