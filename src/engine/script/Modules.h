#pragma once

#include <lauxlib.h>

#include <initializer_list>
#include <string_view>

namespace Engine {

// What scripts may require without a file.
lua_CFunction NativeModule(std::string_view name);  // throws ArgumentError for an unknown one

int OpenJson(lua_State* lua);      // "rapidjson": encode, decode, null, marks for empty arrays and objects
int OpenMessages(lua_State* lua);  // "pb": Protocol Buffers messages as tables
int OpenArrays(lua_State* lua);    // "ffi": arrays of numbers, and nothing native
int OpenPatterns(lua_State* lua);  // "lpeg"

// The platform's own module, required before all others: `ipairs` for lists, and the table Engine as its result.
int OpenSupport(lua_State* lua);

// Replaces functions in the table on top of the stack. Each may call the one before it, with the arguments that it has.
void ReplaceFunctions(lua_State* lua, std::initializer_list<luaL_Reg> functions);
int CallReplaced(lua_State* lua);

// Replaces Lua's functions that load chunks.
void LoadTextAlone(lua_State* lua);

// Scripts are downloaded content. They load text only, find modules through the state's loaders alone, and neither run
// programs nor load native code.
void CloseDoors(lua_State* lua, lua_CFunction findModule);

}  // namespace Engine
