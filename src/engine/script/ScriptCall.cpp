/*
 * Carries one call from Lua to C++: the getters read arguments from the Lua stack, and the Return
 * methods push results and count them in m_results. A getter asks for the stack index first; 0
 * means the argument wasn't given, and a default may take its place. What a getter has to make for
 * C++ is kept in m_made. An element of a list may be represented by a copy there, which UseElement
 * sets up, its destructor writes back, and ReturnPlace takes into account.
 */
#include "engine/script/ScriptCall.h"

#include <lauxlib.h>

#include <algorithm>

#include "engine/script/NamedMisfit.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptReferences.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

// A script object is named by its class, anything else by its Lua type. A table as the first
// argument may give "argument 1: integer expected, got table".
void ScriptCall::ThrowMisfit(size_t index, std::string_view wanted) const {
  const Handle* handle = HandleAt(m_lua, IndexOf(index));
  const std::string got(handle ? handle->scriptClass->Info().FullName() : luaL_typename(m_lua, IndexOf(index)));
  throw ArgumentError("argument " + std::to_string(index + 1) + ": " + std::string(wanted) + " expected, got " + got);
}

template <class Read>
void ScriptCall::NamingArgument(size_t index, const Read& read) const {
  if (!m_method) return read();  // the value of a property
  NamingMisfit([&] { return "argument " + std::to_string(index + 1); }, read);
}

// Wraps the default as a call with a single argument, so the getters of ValueCall can convert it.
// That is why callers ask it for index 0, whatever their own index.
ValueCall ScriptCall::Default(size_t index) const {
  const Value* value = DefaultOf(index);
  if (!value) ThrowMissing(index);
  return ValueCall({value, 1});
}

void ScriptCall::KeepDuringCall(std::shared_ptr<void> made) {
  // The vector is made on first use, so a call that keeps nothing allocates nothing for it.
  if (!m_made) m_made = std::make_unique<std::vector<std::shared_ptr<void>>>();
  m_made->push_back(std::move(made));
}

namespace {

// Stands in for an element during a call.
struct ElementCopy {
  explicit ElementCopy(const Place& element) : element(element), copy(element.type->read(element.Get())) {}
  // Runs when the call lets go of what it kept, also after an exception. If the element is gone by
  // then, the changes are dropped.
  ~ElementCopy() {
    if (void* place = element.Get()) element.type->write(place, copy);
  }

  const Place element;
  const Value copy;
};

}  // namespace

// Lua numbers its types so that those above the string are tables, functions, userdata and
// threads. Arguments beyond the parameters don't matter here. With the first at index 2 and the
// top at 4, three are given.
bool ScriptCall::HasPlainArguments() const {
  const auto given = static_cast<size_t>(lua_gettop(m_lua) - m_first + 1);
  for (size_t i = 0; i < std::min(m_count, given); ++i) {
    if (lua_type(m_lua, m_first + static_cast<int>(i)) > LUA_TSTRING) return false;
  }
  return true;
}

// No script runs while C++ reads plain values. Otherwise the list could grow and move its elements, so C++ gets a copy,
// which replaces the element at the end.
void* ScriptCall::UseElement(const Handle& handle, void* object) {
  if (HasPlainArguments()) return object;
  const Place& place = handle.place;
  if (!place.type->read) {
    throw ArgumentError("a " + std::string(handle.scriptClass->Info().FullName()) +
                        " of a list has no members to call");
  }
  // Kept with the call, so that it is written back only after C++ has finished with it.
  const auto element = std::make_shared<ElementCopy>(place);
  KeepDuringCall(element);
  char* const copy = static_cast<char*>(element->copy.Get<Record>().object.get());
  if (&place == m_self) m_copyOfSelf = copy;
  // The object may be a part of the element, such as a base. One that starts 8 bytes into the
  // element is found 8 bytes into the copy.
  return copy + (static_cast<char*>(object) - static_cast<char*>(place.Get()));
}

// Lua's stack indices start at 1, so 0 is free to mean that the argument wasn't given.
int ScriptCall::FindIndex(size_t index) const {
  return Has(index) ? m_first + static_cast<int>(PlaceOf(index)) : 0;
}

// An explicit nil stands for the default only where there is one; elsewhere each getter decides
// what nil means.
bool ScriptCall::IsDefault(size_t index, int at) const {
  return lua_isnil(m_lua, at) && DefaultOf(index);
}

bool ScriptCall::GetBool(size_t index) {
  const int at = IndexOf(index);
  if (!at || IsDefault(index, at)) return Default(index).GetBool(0);
  // Nil is false everywhere in a script.
  if (!lua_isboolean(m_lua, at) && !lua_isnil(m_lua, at)) ThrowMisfit(index, "boolean");
  return lua_toboolean(m_lua, at);
}

int64_t ScriptCall::GetInteger(size_t index, int64_t least, int64_t most) {
  const int at = IndexOf(index);
  if (!at) return Default(index).GetInteger(0, least, most);
  // Lua converts 3.0 and "3" as well, but not 3.5. What it refuses may still be nil for a default,
  // or a member of an enumeration.
  int isInteger;
  int64_t number = lua_tointegerx(m_lua, at, &isInteger);
  if (!isInteger) {
    if (IsDefault(index, at)) return Default(index).GetInteger(0, least, most);
    const Handle* handle = HandleAt(m_lua, at);
    if (!handle || &handle->scriptClass->Info() != &ClassOf<EnumMember>()) ThrowMisfit(index, "integer");
    CheckMemberArgument(index, at);
    number = static_cast<const EnumMember*>(handle->place.address)->number;
  }
  // Both bounds are allowed: for 0 to 255, 255 passes and 256 throws.
  if (number < least || number > most) {
    throw RangeError("argument " + std::to_string(index + 1) + ": " + std::to_string(number) +
                     " is outside the range " + std::to_string(least) + " to " + std::to_string(most));
  }
  return number;
}

// A parameter that is a plain number takes the members of every enumeration.
void ScriptCall::CheckMemberArgument(size_t index, int at) const {
  if (!m_method || index >= m_method->parameters.size()) return;
  const Type& wanted = *m_method->parameters[index].type;
  if (wanted.kind != Type::Kind::Enumeration) return;
  NamingArgument(index, [&] { CheckMember(m_lua, at, wanted.enumInfo()); });
}

// The short way for a number in its expected place. Everything else, including defaults and
// members, goes through GetOtherDouble.
double ScriptCall::GetDouble(size_t index) {
  if (IsInPlace(index)) {
    int isNumber;
    const double number = lua_tonumberx(m_lua, m_first + static_cast<int>(index), &isNumber);
    if (isNumber) return number;
  }
  return GetOtherDouble(index);
}

double ScriptCall::GetOtherDouble(size_t index) {
  const int at = IndexOf(index);
  if (!at || IsDefault(index, at)) return Default(index).GetDouble(0);
  // It isn't in its place when the caller has left out the out parameters.
  if (lua_isnumber(m_lua, at)) return lua_tonumber(m_lua, at);
  // What is left can only be a member of an enumeration; other values throw there. The widest
  // range keeps the bounds from refusing one.
  return static_cast<double>(GetInteger(index, INT64_MIN, INT64_MAX));
}

// The view points into a string that the call keeps. Null gives a view without data, which differs
// from an empty text.
std::string_view ScriptCall::KeptText(const Value& value) {
  if (value.IsNull()) return {};
  const auto text = std::make_shared<std::string>(TextFrom(value));
  KeepDuringCall(text);
  return *text;
}

std::string_view ScriptCall::GetText(size_t index) {
  const int at = IndexOf(index);
  if (!at || IsDefault(index, at)) {
    const Value* value = DefaultOf(index);
    if (!value) ThrowMissing(index);
    const std::string* text = value->Find<std::string>();
    // A default that is a string already is viewed where it lies; others are converted and kept.
    return text ? *text : KeptText(*value);
  }
  switch (lua_type(m_lua, at)) {
    case LUA_TNIL:
      return {};
    case LUA_TNUMBER:
      return KeptText(ToValue(m_lua, at));  // by the engine's rules, not by Lua's
    case LUA_TSTRING:
      break;
    default:
      ThrowMisfit(index, "string");
  }
  // The view points into Lua's own string, so it holds while the argument stays on the stack. The
  // length is taken along because the text may contain zero bytes.
  size_t length;
  const char* text = lua_tolstring(m_lua, at, &length);
  return {text, length};
}

Object* ScriptCall::GetObject(size_t index, const ClassInfo& info) {
  const int at = IndexOf(index);
  // Without a default, a missing object is null and not an error.
  if (!at) return DefaultOf(index) ? Default(index).GetObject(0, info) : nullptr;
  if (const Handle* handle = HandleAt(m_lua, at)) {
    Object* object = handle->place.guard.Get();
    const ClassInfo& own = handle->scriptClass->Info();
    // When the guard gives no object, null is passed on and the class isn't compared. The handle
    // must still be one of an object class.
    if (own.asObject && (!object || own.Is(info))) return object;
  } else if (lua_isnoneornil(m_lua, at)) {
    return nullptr;
  }
  ThrowMisfit(index, info.FullName());
}

void* ScriptCall::GetRecord(size_t index, const ClassInfo& info) {
  const int at = IndexOf(index);
  if (!at) return DefaultOf(index) ? Default(index).GetRecord(0, info) : nullptr;
  if (Handle* handle = HandleAt(m_lua, at)) {
    void* const object = handle->place.Get();
    if (!object) return nullptr;
    // A failed cast falls through to the error at the end.
    if (void* record = handle->scriptClass->Info().Cast(object, info)) return Use(*handle, record);
  } else if (lua_isnoneornil(m_lua, at)) {
    return nullptr;
  } else if (lua_istable(m_lua, at)) {
    // Where C++ wants a class itself, a script passes the table that stands for it.
    if (&info == &ClassOf<ClassInfo>()) {
      const ScriptClass* named = ScriptObjects::Of(m_lua).ClassAt(m_lua, at);
      if (named) return const_cast<ClassInfo*>(&named->Info());
    } else if (info.create && info.destroy) {
      void* record = info.create();
      // Kept before it is filled, so the record is destroyed even if a field doesn't fit and
      // FillRecord throws.
      KeepDuringCall({record, info.destroy});
      NamingArgument(index, [&] { FillRecord(m_lua, at, info, Place(record)); });
      return record;
    }
  }
  ThrowMisfit(index, info.FullName());
}

void ScriptCall::Fill(size_t index, const Type& wanted, void* place) {
  const ScriptReferences::Receiver receiver(ScriptState::Of(m_lua).References(), m_self);
  const int at = IndexOf(index);
  if (DefaultOf(index) && (!at || lua_isnil(m_lua, at))) return Default(index).Fill(0, wanted, place);
  if (!at) {
    // The comparison relies on the order of Type::Kind. Kinds from Vector2 to Colour must be
    // given; for others, the place keeps what it already holds.
    if (wanted.kind >= Type::Kind::Vector2 && wanted.kind <= Type::Kind::Colour) ThrowMissing(index);
    return;
  }
  NamingArgument(index, [&] { FillPlace(m_lua, at, wanted, place); });
}

void ScriptCall::PutBack(size_t index, const Type& type, const void* place) {
  // An argument that wasn't given has nothing to receive the value.
  if (const int at = IndexOf(index)) Engine::PutBack(m_lua, at, type, place);
}

// Like the other Return methods, this pushes exactly one value per count; m_results must stay in
// step with the stack.
void ScriptCall::ReturnBool(bool value) {
  lua_pushboolean(m_lua, value);
  ++m_results;
}

void ScriptCall::ReturnInteger(int64_t value, bool) {
  lua_pushinteger(m_lua, value);
  ++m_results;
}

void ScriptCall::ReturnDouble(double value, bool) {
  // A whole number stays a float in Lua: 3.0 doesn't turn into the integer 3.
  lua_pushnumber(m_lua, value);
  ++m_results;
}

void ScriptCall::ReturnText(std::string_view value) {
  // Mirrors GetText: a view without data is nil, while an empty text with data stays a string.
  if (value.data()) {
    lua_pushlstring(m_lua, value.data(), value.size());
  } else {
    lua_pushnil(m_lua);
  }
  ++m_results;
}

void ScriptCall::ReturnObject(Object* object) {
  ScriptObjects::Of(m_lua).PushObject(m_lua, object);
  ++m_results;
}

void ScriptCall::ReturnMember(const EnumMember& member) {
  PushMember(m_lua, member);
  ++m_results;
}

void ScriptCall::ReturnValue(const Value& value) {
  PushValue(m_lua, value);
  ++m_results;
}

// The place takes over the ownership, so the copy needs no other owner.
void ScriptCall::ReturnCopy(const Type& type, std::shared_ptr<void> copy) {
  ReturnInside(type, Place(std::move(copy)));
}

void ScriptCall::ReturnPlace(const Type& type, void* place) {
  if (m_self && m_self->element) {
    // The element has it at the same offset as the copy, unless it lies outside of them.
    char* const element = static_cast<char*>(m_self->Get());
    const std::ptrdiff_t offset = static_cast<char*>(place) - (m_copyOfSelf ? m_copyOfSelf : element);
    // With the copy at 1000 and a field at 1016, the offset is 16, and the script gets the field
    // 16 bytes into the real element. If the element is gone or the offset lies outside of it, the
    // script gets the value instead.
    if (!element || offset < 0 || offset >= m_self->type->size) return ReturnValue(type.read(place));
    return ReturnInside(type, m_self->FieldAt(element + offset, type));
  }
  // It lives as long as the object that gave it.
  ReturnInside(type, m_self ? Place(place, type, *m_self) : Place(place));
}

void ScriptCall::ReturnInside(const Type& type, const Place& place) {
  PushPlace(m_lua, type, place);
  ++m_results;
}

// Counts positions as the script passed them, from the first argument on, without the mapping that
// FindIndex applies.
GivenArgument ScriptCall::Look(size_t place) const {
  return LookAt(m_lua, m_first + static_cast<int>(place));
}

}  // namespace Engine
