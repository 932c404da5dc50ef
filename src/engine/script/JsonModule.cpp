/*
 * Gives scripts JSON decoding and encoding. Decode() lets rapidjson's reader call a TableBuilder,
 * which grows the result on the Lua stack, while Encode() walks a value through WriteAny() and
 * WriteTable(), which call each other, into a string buffer. Both directions share the depth limit
 * and the two metatables that serve as marks, so OpenJson() has to register these before a table
 * is marked. Text that does not parse and values that JSON cannot express come back as nil and a
 * message.
 */
#include <lauxlib.h>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "engine/script/Modules.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/Error.h"
#include "engine/values/ParseJson.h"

// JSON to and from Lua tables. A table whose keys are the numbers from 1 to its length is an array, any other an object
// with all its entries. An empty one is ambiguous, so it may carry a marker; every decoded array and object has one.
namespace Engine {
namespace {

// Counts open tables in both directions: 128 nested arrays pass, and the 129th ends the parse in
// Open() or throws in WriteTable(), where the outermost has depth 0.
constexpr int kMostDepth = 128;
constexpr char kArrayMark[] = "json array", kObjectMark[] = "json object";
// A Lua table cannot hold nil, so a decoded null needs a value of its own to keep its place in an
// array or its key in an object.
void* const kNull = nullptr;  // as light userdata

// Marks the table on top of the stack and leaves it there. The mark is a metatable, so it replaces
// one that the table had.
void Mark(lua_State* lua, const char* mark) {
  luaL_getmetatable(lua, mark);
  lua_setmetatable(lua, -2);
}

bool HasMark(lua_State* lua, int index, const char* mark) {
  // Pushes nothing when there is no metatable, so this return leaves the stack as it was.
  if (!lua_getmetatable(lua, index)) return false;
  luaL_getmetatable(lua, mark);
  const bool isSame = lua_rawequal(lua, -1, -2);
  lua_pop(lua, 2);
  return isSame;
}

// ---- Reading ----

// Builds the tables on the Lua stack, where each open array or object lies below its next key and value.
class TableBuilder {
 public:
  explicit TableBuilder(lua_State* lua) : m_lua(lua) {}

  bool Null() {
    lua_pushlightuserdata(m_lua, kNull);
    return Put();
  }
  bool Bool(bool value) {
    lua_pushboolean(m_lua, value);
    return Put();
  }
  bool Int(int value) { return Int64(value); }
  bool Uint(unsigned value) { return Int64(value); }
  bool Int64(int64_t value) {
    lua_pushinteger(m_lua, value);
    return Put();
  }
  bool Uint64(uint64_t value) {
    // Lua's integers are signed: 9223372036854775807 stays exact, while 9223372036854775809
    // becomes a float and is rounded to 9223372036854775808.
    if (value <= INT64_MAX) return Int64(static_cast<int64_t>(value));
    return Double(static_cast<double>(value));
  }
  bool Double(double value) {
    lua_pushnumber(m_lua, value);
    return Put();
  }
  bool RawNumber(const char*, rapidjson::SizeType, bool) { return false; }
  bool String(const char* text, rapidjson::SizeType length, bool) {
    lua_pushlstring(m_lua, text, length);
    return Put();
  }
  // Leaves the key on the stack until the Put() of its value takes both away.
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    lua_pushlstring(m_lua, text, length);
    return true;
  }
  bool StartObject() { return Open(0); }
  bool EndObject(rapidjson::SizeType) { return Close(kObjectMark); }
  bool StartArray() { return Open(1); }
  bool EndArray(rapidjson::SizeType) { return Close(kArrayMark); }

 private:
  bool Open(lua_Integer next) {
    lua_newtable(m_lua);
    // Added before the test, so the size includes the table just opened. False makes the reader
    // stop, and Decode() then clears the stack.
    m_next.push_back(next);
    return m_next.size() <= kMostDepth && lua_checkstack(m_lua, 8);
  }
  bool Close(const char* mark) {
    // Taken off first, so that Put() stores the finished table in the one around it.
    m_next.pop_back();
    Mark(m_lua, mark);
    return Put();
  }
  bool Put() {
    // The outermost value has no table around it and stays on the stack as the result.
    if (m_next.empty()) return true;
    // Tells arrays from objects, as an array's count starts at 1 and grows: for [5, 6] the 5 goes
    // to 1, the 6 to 2, and 3 is left. In an object a repeated key overwrites the earlier value.
    if (lua_Integer& next = m_next.back()) {
      lua_rawseti(m_lua, -2, next++);
    } else {
      lua_rawset(m_lua, -3);
    }
    return true;
  }

  lua_State* m_lua;
  std::vector<lua_Integer> m_next;  // of each open array; 0 for objects
};

int Decode(lua_State* lua) {
  size_t length;
  const char* text = luaL_checklstring(lua, 1, &length);
  rapidjson::MemoryStream stream(text, length);
  TableBuilder builder(lua);
  const rapidjson::ParseResult result = ParseJson<rapidjson::kParseFullPrecisionFlag>(stream, builder);
  if (result) return 1;
  lua_settop(lua, 1);
  lua_pushnil(lua);
  lua_pushfstring(lua, "%s (%d)", rapidjson::GetParseError_En(result.Code()), static_cast<int>(result.Offset()));
  return 2;
}

// ---- Writing ----

using Writer = rapidjson::Writer<rapidjson::StringBuffer>;

void WriteAny(lua_State* lua, int index, Writer& writer, int depth);

void WriteText(lua_State* lua, int index, Writer& writer) {
  size_t length;
  const char* text = lua_tolstring(lua, index, &length);
  writer.String(text, static_cast<rapidjson::SizeType>(length));
}

// Whether no key lies outside 1 to `count`. There may be gaps, which are written as null.
bool HasOnlyItems(lua_State* lua, int index, lua_Integer count) {
  lua_pushnil(lua);
  while (lua_next(lua, index)) {
    // The key stays, since lua_next needs it to find the next one.
    lua_pop(lua, 1);
    // Lua itself stores a key such as 2.0 as the integer 2. Keys that are no integers count as 0,
    // which lies outside.
    const lua_Integer key = lua_isinteger(lua, -1) ? lua_tointeger(lua, -1) : 0;
    if (key >= 1 && key <= count) continue;
    lua_pop(lua, 1);
    return false;
  }
  return true;
}

void WriteTable(lua_State* lua, int index, Writer& writer, int depth) {
  if (depth == kMostDepth) throw FormatError("tables are nested too deeply, or one contains itself");
  if (!lua_checkstack(lua, 8)) throw FormatError("stack overflow");
  // An empty table becomes [] with the array mark and {} without it. {10, 20} has the count 2 and
  // becomes [10,20]; {10, 20, x = 1} has a key outside 1 to 2 and becomes an object, whatever its
  // mark.
  const auto count = static_cast<lua_Integer>(lua_rawlen(lua, index));
  if ((count > 0 || HasMark(lua, index, kArrayMark)) && HasOnlyItems(lua, index, count)) {
    writer.StartArray();
    for (lua_Integer i = 1; i <= count; ++i) {
      lua_rawgeti(lua, index, i);
      WriteAny(lua, lua_gettop(lua), writer, depth + 1);
      lua_pop(lua, 1);
    }
    writer.EndArray();
    return;
  }
  writer.StartObject();
  for (const Value& key : SortedKeys(lua, index)) {
    const std::string name = key.Text();
    writer.Key(name.data(), static_cast<rapidjson::SizeType>(name.size()));
    // The entry is fetched with the key itself, as the number 1 and the text "1" are different
    // keys in Lua.
    PushValue(lua, key);
    lua_rawget(lua, index);
    WriteAny(lua, lua_gettop(lua), writer, depth + 1);
    lua_pop(lua, 1);
  }
  writer.EndObject();
}

void WriteAny(lua_State* lua, int index, Writer& writer, int depth) {
  switch (lua_type(lua, index)) {
    case LUA_TNIL:
    case LUA_TLIGHTUSERDATA:
      writer.Null();
      return;
    case LUA_TBOOLEAN:
      writer.Bool(lua_toboolean(lua, index));
      return;
    case LUA_TNUMBER:
      // Keeps Lua's two kinds of number apart: 1 is written as 1, and 1.0 as 1.0.
      if (lua_isinteger(lua, index)) {
        writer.Int64(lua_tointeger(lua, index));
      } else if (!writer.Double(lua_tonumber(lua, index))) {
        throw FormatError("JSON has no infinity and no NaN");
      }
      return;
    case LUA_TSTRING:
      return WriteText(lua, index, writer);
    case LUA_TTABLE:
      return WriteTable(lua, index, writer, depth);
    default:
      throw FormatError(std::string("JSON has no ") + luaL_typename(lua, index));
  }
}

int Encode(lua_State* lua) {
  // A call without arguments thus encodes nil, which gives null.
  lua_settop(lua, 1);
  rapidjson::StringBuffer text;
  Writer writer(text);
  try {
    WriteAny(lua, 1, writer, 0);
  } catch (const Error& error) {
    // The throw may have left keys and values of several levels on the stack.
    lua_settop(lua, 0);
    lua_pushnil(lua);
    lua_pushstring(lua, error.what());
    return 2;
  }
  lua_pushlstring(lua, text.GetString(), text.GetSize());
  return 1;
}

// array(table) and object(table) put the mark on a table, or make an empty one.
template <const char* Name>
int MarkTable(lua_State* lua) {
  if (lua_isnoneornil(lua, 1)) {
    lua_settop(lua, 0);
    lua_newtable(lua);
  }
  luaL_checktype(lua, 1, LUA_TTABLE);
  lua_settop(lua, 1);
  Mark(lua, Name);
  return 1;
}

}  // namespace

int OpenJson(lua_State* lua) {
  // Both metatables stay on the stack below the module's table, which alone is returned.
  luaL_newmetatable(lua, kArrayMark);
  luaL_newmetatable(lua, kObjectMark);
  constexpr luaL_Reg functions[] = {{"decode", Guarded<Decode>},
                                    {"encode", Guarded<Encode>},
                                    {"array", MarkTable<kArrayMark>},
                                    {"object", MarkTable<kObjectMark>},
                                    {nullptr, nullptr}};
  luaL_newlib(lua, functions);
  lua_pushlightuserdata(lua, kNull);
  lua_setfield(lua, -2, "null");
  return 1;
}

}  // namespace Engine
